#include "Platform/desktop/Events.h"

#include "Platform/desktop/Clock.h"

#include <algorithm>

namespace platform {

static std::unique_ptr<Desktop>& CurrentDesktop() {
    static std::unique_ptr<Desktop> desktop = std::make_unique<ScriptedDesktop>();
    return desktop;
}

Desktop& Desktop::Current() { return *CurrentDesktop(); }
void Desktop::SetCurrent(std::unique_ptr<Desktop> inDesktop) { CurrentDesktop() = std::move(inDesktop); }

void Desktop::Follow(const Event& inEvent) {
    fInput.mouse = inEvent.where;

    constexpr std::pair<Modifier, Key> kModifierKeys[] = {{kCommandModifier, kCommandKey},
                                                          {kShiftModifier, kShiftKey},
                                                          {kCapsLockModifier, kCapsLockKey},
                                                          {kOptionModifier, kOptionKey},
                                                          {kControlModifier, kControlKey}};
    for (const auto& [modifier, key] : kModifierKeys) fInput.keys[key] = (inEvent.modifiers & modifier) != 0;

    bool& button = inEvent.secondary ? fInput.secondaryDown : fInput.primaryDown;
    if (inEvent.kind == Event::kMouseDown || inEvent.kind == Event::kMouseUp)
        button = inEvent.kind == Event::kMouseDown;
    if (inEvent.kind == Event::kKeyDown || inEvent.kind == Event::kKeyUp)
        fInput.keys[inEvent.key % fInput.keys.size()] = inEvent.kind == Event::kKeyDown;
}

void ScriptedDesktop::Post(Event inEvent) {
    const int64_t earliest = fEvents.empty() ? Ticks() : fEvents.back().when;
    inEvent.when = std::max(inEvent.when, earliest);
    fEvents.push_back(std::move(inEvent));
}

// Whether an event lies within reach; the clock is then at its time, else at the end of the wait.
static bool WaitFor(const Event* inEvent, int64_t inTicks) {
    const int64_t missing = inEvent ? std::max<int64_t>(0, inEvent->when - Ticks()) : INT64_MAX;
    LetTimePass(std::min(missing, inTicks));
    return missing <= inTicks;
}

bool ScriptedDesktop::NextEvent(Event& outEvent, int64_t inTicks) {
    if (!WaitFor(fEvents.empty() ? nullptr : &fEvents.front(), inTicks)) return false;
    outEvent = std::move(fEvents.front());
    fEvents.pop_front();
    Follow(outEvent);
    return true;
}

void ScriptedDesktop::TrackMouse(int64_t inTicks) {
    const auto next = std::find_if(fEvents.begin(), fEvents.end(), [this](const Event& event) {
        // A release that was seen before is still waiting to be taken.
        const bool held = event.secondary ? fInput.secondaryDown : fInput.primaryDown;
        return event.kind == Event::kMouseMoved || (event.kind == Event::kMouseUp && held);
    });
    if (next == fEvents.end()) {
        // Nobody is left to release the button.
        WaitFor(nullptr, inTicks);
        fInput.primaryDown = fInput.secondaryDown = false;
        return;
    }
    if (!WaitFor(&*next, inTicks)) return;
    Follow(*next);
    if (next->kind == Event::kMouseMoved) fEvents.erase(next);
}

void ScriptedDesktop::FlushEvents() {
    std::erase_if(fEvents, [](const Event& event) {
        const bool pressed =
            event.kind == Event::kMouseDown || event.kind == Event::kKeyDown || event.kind == Event::kKeyUp;
        return pressed && event.when <= Ticks();
    });
}

std::optional<uint32_t> ScriptedDesktop::PickColor(uint32_t inStart) {
    return fPickColor ? fPickColor(inStart) : std::nullopt;
}

std::optional<FileAnswer> ScriptedDesktop::ChooseFile(const FileQuestion& inQuestion) {
    return fChooseFile ? fChooseFile(inQuestion) : std::nullopt;
}

} // namespace platform
