// Tasks that run as processes of the host, beside everything else: only inside calls of the host does another one get
// its turn.
#pragma once

#include "core/VTask_Root.h"
#include "host/VEngine.h"

#include <memory>

namespace oldpack {

class VWindow;

class VTask : public VTask_Root {
public:
    static constexpr int32_t kStackSize = 16000;

    // A local task has a "$" before its name in the host's list. One with a loop takes the host's events, any other one
    // provides Step.
    VTask(VObject* inOwner, const VString* inName, int32_t inStackSize = kStackSize, bool inLocal = false,
          bool inHasLoop = false);
    ~VTask() override { *fProcess = 0; }

    void Run() override;  // returns when the task has begun
    void Stop() override; // returns when it has ended, unless it stops itself
    void Sleep(int32_t inMilliseconds) override;
    void Wake() override;
    void Suspend() override;
    void AddObject(VFrame* inFrame) override; // whose window then belongs to the task's process
    void ShowOwnedWindows(bool inShow);

    void SetDeleteWhenDone(bool inDelete) { fDeleteWhenDone = inDelete; }
    QoProcess GetProcess() const { return *fProcess; } // 0 before and after

protected:
    // Idles the task's frames when nothing happened.
    virtual void HandleEvent(const QoEventRecord& inEvent);

    int32_t fEventDelay = 0; // how many ticks to wait for an event at most

private:
    void TakeWindow(const VFrame& inFrame);
    static void RunProcess(void* inRunner);
    void TakeEvent();

    VStr<255> fName;
    bool fDeleteWhenDone = false;
    std::shared_ptr<QoProcess> fProcess; // 0 also tells those who wait that the task is gone
};

// Idles a floating window in a process of its own, until the window is taken out of it.
class VFloaterTask : public VTask {
public:
    explicit VFloaterTask(VWindow& inWindow);

protected:
    void OnNullEvent() override;
};

// Hands a task over to its new process. There is one at a time: a second one waits until the first is gone.
class VEngineTaskRunner : public VObject {
public:
    explicit VEngineTaskRunner(VTask& inTask);
    ~VEngineTaskRunner() override { gCurrent = nullptr; }

private:
    friend class VTask;

    static VEngineTaskRunner* gCurrent;
    VTask& fTask;
    bool fStarted = false;
};

} // namespace oldpack
