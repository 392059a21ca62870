// Cooperative tasks: each has a queue of messages and the frames (windows, mostly) that it idles. Nothing here runs by
// itself; a task of the host's processes derives from VTask_Root and drives it.
#pragma once

#include "core/VListOf.h"

#include <deque>
#include <memory>

namespace oldpack {

class VFrame;

// What is posted to a task: up to three parameters and a kind. The receiver may leave an answer.
class VMessage : public VObject {
public:
    VMessage(intptr_t inParam1, intptr_t inParam2, intptr_t inParam3, uint8_t inKind)
        : fParams{inParam1, inParam2, inParam3}, fKind(inKind) {}

    intptr_t GetParam1() const { return fParams[0]; }
    intptr_t GetParam2() const { return fParams[1]; }
    intptr_t GetParam3() const { return fParams[2]; }
    uint8_t GetKind() const { return fKind; }

    void SetAnswer(uint8_t inAnswer) { fAnswer = inAnswer, fAnswered = true; }
    uint8_t GetAnswer() const { return fAnswer; }
    bool Answered() const { return fAnswered; }

private:
    intptr_t fParams[3];
    uint8_t fKind;
    uint8_t fAnswer = 0;
    bool fAnswered = false;
};

class VTask_Root : public VObject {
public:
    enum State : int32_t { kRunning = 0, kStopped = 5 };

    // A task without an event loop provides Step.
    VTask_Root(VObject* inOwner, int32_t inID, bool inHasLoop) : fOwner(inOwner), fID(inID), fHasLoop(inHasLoop) {}

    int32_t GetID() const { return fID; }
    bool HasLoop() const { return fHasLoop; }
    int32_t GetState() const { return fState; }

    virtual void Sleep(int32_t inMilliseconds) = 0;
    virtual void Wake() = 0;
    virtual void Run() = 0;
    virtual void Suspend() = 0;
    virtual void Stop() { fState = kStopped; }

    // Messages leave in the order in which they came; null when there is none.
    void PostMessage(std::unique_ptr<VMessage> inMessage);
    std::unique_ptr<VMessage> GetNextMessage();

    // The frames stay their owners'.
    virtual void AddObject(VFrame* inFrame) { fObjects.AddTail(inFrame); }
    virtual void RemoveObject(VFrame* inFrame) { fObjects.RemoveItem(inFrame, true); }
    int32_t CountObjects() const { return fObjects.GetCount(); }
    VFrame* FindObject(VFrame* inFrame) const { return fObjects.FindItem(inFrame); }
    virtual void IdleObjects(); // those that are shown; any of them may add, remove or end frames meanwhile

protected:
    // Called in the task's own process.
    virtual void OnStart() {}
    virtual bool Step(); // whether to go on
    virtual void OnNullEvent() {}
    virtual void OnEnd() {}

    VObject* fOwner;
    VChainListOf<VFrame*> fObjects;
    int32_t fState = kRunning;

private:
    std::deque<std::unique_ptr<VMessage>> fMessages;
    int32_t fID;
    bool fHasLoop;
};

} // namespace oldpack
