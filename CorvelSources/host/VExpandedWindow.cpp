/*
 * Moves an area out of its form into a window that fills most of the screen, and puts it back when
 * that window ends. The constructor notes the form and the old bounds before it takes the area
 * over, ShowAlone hides the other windows, and the destructor undoes both. In between, HandleEvent
 * turns the platform's events into the host's kind, and Send gives them to the package. Drags, and
 * keys that the area leaves alone, go to the form's window instead.
 */
#include "VExpandedWindow.h"

#include "host/VPackage.h"
#include "system/VSystem.h"

namespace oldpack {

// Most of the screen on which the form is, with room for the window's title.
static VRect FindExpandedPlace(const VPlugIn& inArea) {
    // A screen at 0, 0 of 1920 by 1080 gives left 5, top 28, width 1910 and height 1047, so 5 stay
    // free at the bottom as well.
    constexpr int32_t margin = 5, title = 28;
    const VPoint origin = inArea.GetScreenOrigin();
    const VRect screen = gSystem->GetDeviceAtPoint(origin);
    return {screen.left + margin, screen.top + title, screen.width - 2 * margin, screen.height - title - margin};
}

VExpandedWindow::VExpandedWindow(VPlugIn& ioArea)
    : VWindow(nullptr, {.title = ioArea.GetTitle().CreateCFString(), .bounds = FindExpandedPlace(ioArea).ToPlatform()}),
      fArea(ioArea), fForm(ioArea.GetParent()), fFormBounds(ioArea.GetBounds()) {
    SetFocusManager(ioArea.GetFocusManager());
    SetLookKind(ioArea.GetResolvedLook());
    // From here on GetParent and GetBounds of the area no longer tell of the form, which is why
    // fForm and fFormBounds were filled in the initializers.
    fArea.SetParent(this);
    fArea.SetBoundsRect({0, 0, GetWidth(), GetHeight()});
}

VExpandedWindow::~VExpandedWindow() {
    fArea.SetParent(fForm);
    fArea.SetBoundsRect(fFormBounds);
    // The references are looked up again because a window may have gone since it was hidden.
    for (const platform::WindowRef hidden : fHidden)
        if (platform::Window* window = platform::Desktop::Current().FindWindow(hidden)) window->SetVisible(true);
    if (VWindow* form = fArea.GetParentWindow(); form && !fHidden.empty()) form->BringToFront();
}

void VExpandedWindow::ShowAlone() {
    SetVisible(true);
    const platform::Desktop& desktop = platform::Desktop::Current();
    // Windows that are already invisible aren't noted, or the destructor would show them. Hiding
    // starts only when the list is complete.
    for (const platform::Window* window : desktop.GetWindows())
        if (window->IsVisible() && window->CanBeActive() && window->GetRef() != GetWindowRef())
            fHidden.push_back(window->GetRef());
    for (const platform::WindowRef hidden : fHidden) desktop.FindWindow(hidden)->SetVisible(false);
}

static void PassToHost(const platform::Event& inEvent, platform::WindowRef inForm) {
    if (platform::Window* form = platform::Desktop::Current().FindWindow(inForm))
        form->GetClient().HandleEvent(inEvent);
}

void VExpandedWindow::HandleEvent(const platform::Event& inEvent) {
    using platform::Event;
    switch (inEvent.kind) {
    case Event::kMouseDown: return Send(inEvent, kQoMouseDown);
    case Event::kMouseUp: return Send(inEvent, kQoMouseUp);
    case Event::kMouseMoved: return Send(inEvent, kQoMouseMoved);
    case Event::kWheel: return Send(inEvent, kQoWheel);
    case Event::kKeyDown: return Send(inEvent, inEvent.repeated ? kQoAutoKey : kQoKeyDown);
    case Event::kKeyUp: return Send(inEvent, kQoKeyUp);
    case Event::kCompose: return Send(inEvent, kQoCompose);
    case Event::kText: return Send(inEvent, kQoText);
    case Event::kActivated: return Send(inEvent, kQoActivate);
    case Event::kDeactivated: return Send(inEvent, kQoDeactivate);
    case Event::kDragOver:
    case Event::kDragLeft:
    case Event::kDropped: // what it carries is the host's
        return PassToHost(inEvent, fForm->GetParentWindow()->GetWindowRef());
    default: return VWindow::HandleEvent(inEvent);
    }
}

void VExpandedWindow::Send(const platform::Event& inEvent, QoAreaEvent inWhat) {
    const platform::WindowRef form = fForm->GetParentWindow()->GetWindowRef(); // the event may end this window
    const QoRect bounds{0, 0, GetWidth(), GetHeight()};
    QoAreaRef area = fArea.GetRef();
    QoEventRecord event;
    event.what = inWhat;
    event.message = inWhat == kQoWheel ? inEvent.steps : inEvent.caret;
    event.when = 1; // the whole window was activated, not only the area
    // The area fills this window from 0, 0, so the window's place is taken off: 300, 200 in a
    // window at 5, 28 becomes 295, 172.
    event.where = {inEvent.where.x - GetBounds().left, inEvent.where.y - GetBounds().top};
    event.modifiers = inEvent.modifiers;
    event.key = inEvent.key;
    // Only the pointer is passed on; the text stays inEvent's and lasts for this call.
    event.text = inEvent.text.c_str();
    event.secondary = inEvent.secondary;
    event.time = inEvent.when;
    QoAreaBlock block{.event = &event, .bounds = &bounds, .window = GetWindowRef(), .area = &area};
    // After this call only locals and inEvent may be used, since this object may be gone.
    gPackage->DispatchAreaEvent(block);
    // A key that the area doesn't want may be a shortcut of its host's.
    if (inEvent.kind == platform::Event::kKeyDown && event.message == kQoNotHandled) PassToHost(inEvent, form);
}

} // namespace oldpack
