/*
 * Keeps the order of the windows and the state of mouse and keys, and brings events to their
 * windows. Follow records an event's input, Address chooses its window, and Dispatch hands it to
 * that window's client. fWindows runs from back to front, so searches for the topmost go in
 * reverse. Events name windows by id, so one that has closed meanwhile is simply not found.
 * Activations wait in a queue, while updates are read off the windows' update regions on request.
 */
#include "Platform/desktop/Events.h"

#include "Platform/Registry.h"
#include "Platform/desktop/Clock.h"
#include "Platform/desktop/scripted/ScriptedDesktop.h"

#include <algorithm>
#include <dlfcn.h>
#include <filesystem>
#include <stdexcept>

namespace platform {

static std::unique_ptr<Desktop>& CurrentDesktop() {
    static std::unique_ptr<Desktop> desktop = std::make_unique<ScriptedDesktop>();
    return desktop;
}

Desktop& Desktop::Current() { return *CurrentDesktop(); }
void Desktop::SetCurrent(std::unique_ptr<Desktop> inDesktop) { CurrentDesktop() = std::move(inDesktop); }

bool Desktop::OpenReal() try {
    // The address of a function in this code tells which binary holds it; the desktop's library is
    // looked for in the same folder. It is not closed again, since the desktop's code lives in it.
    Dl_info self{};
    dladdr(reinterpret_cast<void*>(&CurrentDesktop), &self);
    const std::string library = std::filesystem::path(self.dli_fname).replace_filename("vergo-gtk.so");
    void* const loaded = dlopen(library.c_str(), RTLD_NOW | RTLD_GLOBAL);
    const auto create = reinterpret_cast<Desktop* (*)()>(loaded ? dlsym(loaded, "NewDesktop") : nullptr);
    if (!create) return false;
    SetCurrent(std::unique_ptr<Desktop>(create()));
    return true;
} catch (const std::runtime_error&) {
    return false;
}

bool Desktop::TakeEscapeFrom(std::deque<Event>& ioEvents) {
    // Escapes whose time is still to come stay in the queue. The number removed becomes the
    // answer: none is false.
    return std::erase_if(ioEvents, [](const Event& event) {
        return event.kind == Event::kKeyDown && event.key == kEscapeKey && event.when <= Ticks();
    });
}

void Desktop::Follow(const Event& inEvent) {
    const bool isDrag = inEvent.kind == Event::kDragOver || inEvent.kind == Event::kDropped;
    // Relies on the order of the kinds: those after kKeyUp, other than the two drag kinds, leave
    // the input state alone.
    if (inEvent.kind > Event::kKeyUp && !isDrag) return;
    fInput.mouse = inEvent.where;

    constexpr std::pair<Modifier, Key> kModifierKeys[] = {{kCommandModifier, kCommandKey},
                                                          {kShiftModifier, kShiftKey},
                                                          {kCapsLockModifier, kCapsLockKey},
                                                          {kOptionModifier, kOptionKey},
                                                          {kControlModifier, kControlKey}};
    // Set afresh from every event that gets here, so a modifier released unnoticed doesn't stay
    // down.
    for (const auto& [modifier, key] : kModifierKeys) fInput.keys[key] = (inEvent.modifiers & modifier) != 0;

    bool& button = inEvent.secondary ? fInput.secondaryDown : fInput.primaryDown;
    if (inEvent.kind == Event::kMouseDown || inEvent.kind == Event::kMouseUp)
        button = inEvent.kind == Event::kMouseDown;
    // Comes after the modifiers, so that for a modifier key the event itself has the last word.
    if (inEvent.kind == Event::kKeyDown || inEvent.kind == Event::kKeyUp)
        fInput.keys[inEvent.key % fInput.keys.size()] = inEvent.kind == Event::kKeyDown;
}

// Menus and lists take keys that are addressed to the active window.
bool Desktop::HasPopUp() const {
    return std::ranges::any_of(
        fWindows, [](const Window* window) { return window->GetKind() == WindowKind::kPopUp && window->IsVisible(); });
}

void Desktop::Address(Event& ioEvent) {
    if (ioEvent.kind > Event::kText) return;
    const bool isMouse = ioEvent.kind <= Event::kWheel;
    // A pressed button holds the mouse to the window where it went down, even outside its bounds.
    // Otherwise the window named in the event goes first, then the one under the mouse or, for
    // keys, the active one.
    const Window* window = isMouse && fPressed ? FindWindow(fPressed)
                           : ioEvent.window    ? FindWindow(ioEvent.window)
                           : isMouse           ? FindWindowAt(ioEvent.where)
                                               : GetActiveWindow();
    if (ioEvent.kind == Event::kKeyDown && !ioEvent.repeated) {
        fTyped = window ? window->GetRef() : 0;
        fTypedIntoPopUp = HasPopUp();
    }
    // A held key repeats only into the window that got its first press, and no longer once the
    // list it was typed into has closed. So a key that closes a list doesn't go on to work on the
    // window below.
    if (ioEvent.repeated && window && (window->GetRef() != fTyped || (fTypedIntoPopUp && !HasPopUp())))
        window = nullptr;
    if (window && !TakesInput(*window)) {
        if (ioEvent.kind == Event::kMouseDown) Beep();
        window = nullptr;
    }
    ioEvent.window = window ? window->GetRef() : 0;
    // Takes the window as decided above: a refused press stores 0 and holds nothing.
    if (ioEvent.kind == Event::kMouseDown) fPressed = ioEvent.window;
    if (ioEvent.kind == Event::kMouseUp) fPressed = 0;
}

void Desktop::ChangeTheme(const Theme& inTheme) {
    if (inTheme == CurrentTheme()) return;
    SetTheme(inTheme);
    for (Window* window : fWindows) window->Invalidate(Region(window->GetPort().Bounds()));
}

// ---- Windows ----

// One for all desktops, so that the window of one that is gone is never taken for another's.
static Registry<Window*>& Windows() {
    static Registry<Window*> windows;
    return windows;
}

void Desktop::Add(Window& inWindow) {
    inWindow.fRef = Windows().Add(&inWindow);
    fWindows.push_back(&inWindow);
}

void Desktop::Remove(Window& inWindow) {
    Windows().Remove(inWindow.fRef);
    std::erase(fWindows, &inWindow);
    // Only now that the window is out of the list, or it could be chosen again. The deactivation
    // queued for it is dropped by NextActivation, as its id is dead.
    if (fActive == inWindow.fRef) ActivateFrontmost();
}

Rect Desktop::ScreenOf(const Rect& inPlace) const {
    const std::vector<Rect> screens = Screens();
    // A place that lies on no screen has area 0 with each of them, and the first screen is taken.
    // There must be at least one.
    return *std::ranges::max_element(screens, {},
                                     [&](const Rect& screen) { return Intersection(screen, inPlace).Area(); });
}

Window* Desktop::FindWindow(WindowRef inWindow) const {
    Window** window = Windows().Find(inWindow);
    return window ? *window : nullptr;
}

Window* Desktop::FindWindowAt(Point inWhere) const {
    const auto found = std::find_if(fWindows.rbegin(), fWindows.rend(), [&](const Window* window) {
        return window->IsVisible() && window->GetBounds().Contains(inWhere);
    });
    return found == fWindows.rend() ? nullptr : *found;
}

// Bars stay above windows, and lists above bars. A window that lies over another comes with it.
void Desktop::MoveToFront(Window& inWindow) {
    const auto level = [](const Window* window) { return window->CanBeActive() ? 0 : int32_t(window->GetKind()); };
    std::erase(fWindows, &inWindow);
    // upper_bound puts the window behind all of its own level, so it is the topmost there but
    // stays below higher levels. The others must already be sorted by level.
    fWindows.insert(std::ranges::upper_bound(fWindows, level(&inWindow), {}, level), &inWindow);
    // A copy, because the recursive calls reorder fWindows.
    const std::vector<Window*> windows = fWindows;
    for (Window* window : windows)
        if (window->fSetup.over == inWindow.fRef && window->fVisible) MoveToFront(*window);
}

bool Desktop::TakesInput(const Window& inWindow) const {
    // Looks only at what lies above the window. A visible dialog there shuts out windows that can
    // be active; those that can't still take input.
    for (auto window = fWindows.rbegin(); window != fWindows.rend() && *window != &inWindow; ++window)
        if ((*window)->IsVisible() && (*window)->GetKind() == WindowKind::kDialog) return !inWindow.CanBeActive();
    return true;
}

void Desktop::Activate(WindowRef inWindow) {
    if (fActive == inWindow) return;
    if (fActive) fActivations.push_back({.kind = Event::kDeactivated, .window = fActive});
    fActive = inWindow;
    if (fActive) fActivations.push_back({.kind = Event::kActivated, .window = fActive});
}

Window* Desktop::FindFrontWindow() const {
    if (Window* active = GetActiveWindow()) return active;
    const auto front = std::find_if(fWindows.rbegin(), fWindows.rend(),
                                    [](const Window* window) { return window->IsVisible() && window->CanBeActive(); });
    return front == fWindows.rend() ? nullptr : *front;
}

void Desktop::ActivateFrontmost() {
    // fActive is emptied first, so that the search goes by order and Activate doesn't queue a
    // second deactivation.
    fActivations.push_back({.kind = Event::kDeactivated, .window = std::exchange(fActive, 0)});
    const Window* front = FindFrontWindow();
    Activate(front ? front->GetRef() : 0);
}

bool Desktop::NextActivation(Event& outEvent) {
    while (!fActivations.empty()) {
        outEvent = std::move(fActivations.front());
        fActivations.pop_front();
        if (FindWindow(outEvent.window)) return true;
    }
    return false;
}

bool Desktop::NextUpdate(Event& outEvent) {
    const auto next = std::find_if(fWindows.rbegin(), fWindows.rend(), [](const Window* window) {
        return window->IsVisible() && !window->GetUpdate().IsEmpty();
    });
    if (next == fWindows.rend()) return false;
    outEvent = {.kind = Event::kUpdate, .window = (*next)->GetRef(), .where = fInput.mouse};
    return true;
}

void Desktop::Dispatch(const Event& inEvent) {
    Window* window = FindWindow(inEvent.window);
    if (!window) return;
    if (inEvent.kind == Event::kActivated && !window->IsActive()) return; // a question has come meanwhile
    if (inEvent.kind >= Event::kKeyDown && inEvent.kind <= Event::kText) return DispatchKey(inEvent);
    if (inEvent.kind != Event::kUpdate) return window->GetClient().HandleEvent(inEvent);
    const Region update = window->GetUpdate();
    window->GetClient().HandleEvent(inEvent);
    // The client may have closed the window, so the old pointer can't be used. If the update
    // region is unchanged, it is cleared here, or NextUpdate would offer the same window again and
    // again.
    window = FindWindow(inEvent.window);
    if (window && window->GetUpdate() == update) window->Validate(update); // it draws nothing: it is asked once
}

// What a key does may take other events meanwhile. The next keys for the same window wait for its end.
void Desktop::DispatchKey(const Event& inEvent) {
    // The reference is held while clients run, and they may cause keys for other windows to be
    // queued: fKeys must keep its references valid when entries are added.
    std::deque<Event>& keys = fKeys[inEvent.window];
    keys.push_back(inEvent);
    // More than one means that an outer call is busy with this window, and its loop will take the
    // new key.
    if (keys.size() > 1) return;
    const struct Done { // a program's error may end it early
        ~Done() { desktop.fKeys.erase(window); }
        Desktop& desktop;
        WindowRef window;
    } done{*this, inEvent.window};
    while (!keys.empty()) {
        const Event next = keys.front();
        if (Window* const window = FindWindow(next.window)) window->GetClient().HandleEvent(next);
        // Removed only after it was handled: until then it marks the window as busy for nested
        // calls.
        keys.pop_front();
    }
}

// ---- Drags ----

Drag::Action Desktop::RunDrag(const std::shared_ptr<Drag>& inDrag, const Port*) {
    constexpr int64_t kRound = 2; // ticks
    WindowRef over = 0;
    const auto tell = [&](Event::Kind what, WindowRef window) {
        // Each message starts from a refusal, so the window has to accept anew every time, and a
        // place without a window refuses.
        inDrag->action = Drag::kRefused;
        Dispatch({.kind = what, .window = window, .where = fInput.mouse, .drag = inDrag, .when = Ticks()});
    };
    const auto follow = [&] {
        const Window* window = FindWindowAt(fInput.mouse);
        const WindowRef now = window ? window->GetRef() : 0;
        if (over && over != now) tell(Event::kDragLeft, over);
        over = now;
        tell(Event::kDragOver, over);
    };
    // Follows once more after the button is released, so the answer tested below belongs to the
    // final place.
    for (follow(); fInput.primaryDown; follow()) TrackMouse(kRound);
    // Telling the drop resets the action too: what is returned is the answer to the drop, not to
    // the hovering before it.
    if (inDrag->action) tell(Event::kDropped, over);
    return Drag::Action(inDrag->action);
}

} // namespace platform
