// A method of the host's language that a program asked to be called: at a command, an event, an error.
#pragma once

#include "core/VString.h"

#include <array>
#include <initializer_list>

class xVergoMethod {
public:
    void SetName(const oldpack::VString& inName) { fName.FromString(inName); } // empty: none
    const oldpack::VString& GetName() const { return fName; }

    bool CanRun() const { return !fName.IsEmpty() && !fRunning; } // it is never entered again while it runs

    void Call(std::initializer_list<const oldpack::VValue*> inParameters);
    bool Ask(std::initializer_list<const oldpack::VValue*> inParameters); // whether it answered something but 0

private:
    oldpack::VStr<31> fName;
    bool fRunning = false;
};

// One method for every event, then one for each event, from event 0.
class xVergoEventMethods {
public:
    static constexpr int32_t kEveryEvent = -1, kLastEvent = 14;

    static bool HasEvent(int32_t inEvent) { return inEvent >= kEveryEvent && inEvent <= kLastEvent; }
    xVergoMethod& operator[](int32_t inEvent) { return fMethods[size_t(inEvent + 1)]; }

    // The one to call: the event's own, or the one for every event. Null when there is none that can run.
    xVergoMethod* Find(int32_t inEvent) {
        for (const int32_t event : {inEvent, kEveryEvent})
            if ((*this)[event].CanRun()) return &(*this)[event];
        return nullptr;
    }

private:
    std::array<xVergoMethod, kLastEvent + 2> fMethods;
};

// What a program may install for one area, or for all.
struct xVergoMethods {
    xVergoMethod action, command; // are offered the user's menu and tool bar commands
    xVergoEventMethods events;
};
