// A person at the scripted desktop. What they do happens at Work(), with all that follows from it.
#pragma once

#include "Platform/desktop/Clock.h"
#include "Platform/desktop/scripted/ScriptedDesktop.h"

// Do() stamps an event with fTime and posts it to the desktop's queue, from which Work() takes the
// events and dispatches them. The current desktop must be a ScriptedDesktop and has to outlive
// this object, which keeps a reference to it.
class DesktopUser {
public:
    using Event = platform::Event;
    enum Keys : uint8_t {
        kReturn = platform::kReturnKey,
        kTab = platform::kTabKey,
        kSpace = platform::kSpaceKey,
        kBackspace = platform::kBackspaceKey,
        kEscape = platform::kEscapeKey,
        kLeft = platform::kLeftKey,
        kRight = platform::kRightKey,
        kDown = platform::kDownKey,
        kUp = platform::kUpKey,
        kSomeKey = platform::kUnknownKey,
    };

    // A fixed date makes what depends on the clock come out alike in each run; the destructor lets
    // the clock run again.
    DesktopUser() { platform::SetClock({2020, 1, 1}); }
    ~DesktopUser() { platform::RunClock(); }

    void Press(platform::Point inWhere) { Do({.kind = Event::kMouseDown, .where = inWhere}); }
    void Move(platform::Point inWhere) { Do({.kind = Event::kMouseMoved, .where = inWhere}); }
    void Release(platform::Point inWhere) { Do({.kind = Event::kMouseUp, .where = inWhere}); }
    void Wheel(platform::Point inWhere, int32_t inSteps, uint16_t inModifiers = 0) {
        Do({.kind = Event::kWheel, .where = inWhere, .modifiers = inModifiers, .steps = inSteps});
    }
    void Click(platform::Point inWhere) {
        Press(inWhere);
        Release(inWhere);
    }
    // Unlike Click, this works off the queue itself.
    void Drag(platform::Point inFrom, platform::Point inTo) {
        Press(inFrom);
        Move(inTo);
        Release(inTo);
        Work();
    }
    void Key(uint8_t inKey, uint16_t inModifiers = 0) {
        Do({.kind = Event::kKeyDown, .modifiers = inModifiers, .key = inKey});
    }
    void LetGo(uint8_t inKey, const char16_t* inText) { Do({.kind = Event::kKeyUp, .key = inKey, .text = inText}); }
    void Type(std::u16string_view inText) {
        for (const char16_t unit : inText)
            Do({.kind = Event::kKeyDown, .key = unit == u' ' ? kSpace : kSomeKey, .text = std::u16string(1, unit)});
    }
    // Counts from now or from the last planned time, whichever is later, so that waits add up: at
    // tick 100, two waits of 10 give 110 and then 120.
    void Wait(int64_t inTicks) { fTime = std::max(fTime, platform::Ticks()) + inTicks; } // before what comes next

    void Work(int64_t inTicks = 600) { // and waits as long for more to happen
        // The loop ends when NextEvent has nothing more within inTicks, so events posted by a
        // handler are dispatched too.
        for (Event event; fDesktop.NextEvent(event, inTicks);) fDesktop.Dispatch(event);
    }

private:
    void Do(Event inEvent) {
        inEvent.when = fTime;
        fDesktop.Post(std::move(inEvent));
    }

    platform::ScriptedDesktop& fDesktop = static_cast<platform::ScriptedDesktop&>(platform::Desktop::Current());
    int64_t fTime = 0;
};
