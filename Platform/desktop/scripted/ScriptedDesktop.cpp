/*
 * Plays posted events back on a clock that is moved forward instead of waited for. Post keeps the
 * queue in order of time, and NextEvent and TrackMouse advance the clock to the event they want,
 * or by the whole wait if it is too far off. NextEvent puts activations before the press that
 * caused them, and updates before events that aren't due yet. TrackMouse looks ahead for the mouse
 * alone and leaves the rest queued.
 */
#include "Platform/desktop/scripted/ScriptedDesktop.h"

#include "Platform/desktop/Clock.h"

#include <algorithm>

namespace platform {

namespace {

class ImageWindow : public Window {
public:
    ImageWindow(Desktop& inDesktop, const WindowSetup& inSetup, WindowClient& inClient, int32_t inScale)
        : Window(inDesktop, inSetup, inClient, inScale) {}
};

} // namespace

std::unique_ptr<Window> ScriptedDesktop::NewWindow(const WindowSetup& inSetup, WindowClient& inClient) {
    return std::make_unique<ImageWindow>(*this, inSetup, inClient, fScale);
}

void ScriptedDesktop::Post(Event inEvent) {
    // Times never go back along the queue: after an event at 500, one posted with 0 gets 500 and
    // one with 800 keeps it.
    const int64_t earliest = fEvents.empty() ? Ticks() : fEvents.back().when;
    inEvent.when = std::max(inEvent.when, earliest);
    fEvents.push_back(std::move(inEvent));
}

// Whether an event lies within reach; the clock is then at its time, else at the end of the wait.
static bool WaitFor(const Event* inEvent, int64_t inTicks) {
    // With the clock at 100 and an event at 120, a wait of 50 passes 20 and succeeds; a wait of 10
    // passes 10 and fails.
    const int64_t missing = inEvent ? std::max<int64_t>(0, inEvent->when - Ticks()) : INT64_MAX;
    LetTimePass(std::min(missing, inTicks));
    return missing <= inTicks;
}

// A press on a window that isn't active makes it so, before the window hears of the press.
bool ScriptedDesktop::PressActivates(const Event& inEvent) {
    Window* window = inEvent.kind == Event::kMouseDown && !fPressed ? FindWindowAt(inEvent.where) : nullptr;
    if (!window || !window->CanBeActive() || window->IsActive() || !TakesInput(*window)) return false;
    window->BringToFront();
    return true;
}

bool ScriptedDesktop::NextEvent(Event& outEvent, int64_t inTicks) {
    const bool isDue = !fEvents.empty() && fEvents.front().when <= Ticks();
    if (isDue) PressActivates(fEvents.front());
    if (NextActivation(outEvent) || (!isDue && NextUpdate(outEvent))) return true;
    if (!WaitFor(fEvents.empty() ? nullptr : &fEvents.front(), inTicks)) return false;
    // The press became due during the wait. It stays in the queue while the activation is
    // returned, and a later call delivers it.
    if (PressActivates(fEvents.front()) && NextActivation(outEvent)) return true;
    outEvent = std::move(fEvents.front());
    fEvents.pop_front();
    Follow(outEvent);
    Address(outEvent);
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
    // A move is used up here, but a release stays for NextEvent, which passes it to Follow once
    // more.
    if (next->kind == Event::kMouseMoved) fEvents.erase(next);
}

void ScriptedDesktop::FlushEvents() {
    std::erase_if(fEvents, [](const Event& event) {
        const bool pressed =
            event.kind == Event::kMouseDown || event.kind == Event::kKeyDown || event.kind == Event::kKeyUp;
        // Releases and moves stay, so a held button still gets its release; so do events that lie
        // ahead.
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
