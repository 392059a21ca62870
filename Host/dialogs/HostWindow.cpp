/*
 * Turns what a platform window reports into calls of the handlers that a derived class supplies.
 * HandleEvent moves the point into the window's coordinates, then picks a handler by the event's
 * kind. Redraw only marks the window; the painting is done on kUpdate, when DrawUpdate calls Draw.
 */
#include "Host/dialogs/HostWindow.h"

#include "Platform/desktop/scripted/ScriptedDesktop.h"

#include <algorithm>

namespace host {

using platform::Event;

bool HasPerson() { return !dynamic_cast<platform::ScriptedDesktop*>(&platform::Desktop::Current()); }

platform::Rect CenteredOnScreen(int32_t width, int32_t height) {
    const platform::Rect screen = platform::Desktop::Current().Screens().front();
    // A window larger than the screen keeps its left and top edges in view. On a screen from 0 to
    // 1080, a height of 1060 gives max(30, 10) = 30, so the bottom lies at 1090.
    const int32_t left = std::max(screen.left, (screen.left + screen.right - width) / 2);
    const int32_t top = std::max(screen.top + 30, (screen.top + screen.bottom - height) / 2);
    return {left, top, left + width, top + height};
}

void HostWindow::DrawUpdate() {
    const platform::Region update = fWindow->TakeUpdate();
    platform::Port& port = fWindow->GetPort();
    // Confines Draw to the stale part, whatever it paints; afterwards the clip is the whole port
    // again.
    port.SetClip(update);
    platform::DrawThemeBackground(port, port.Bounds());
    Draw(port);
    port.SetClip(platform::Region(port.Bounds()));
    fWindow->Present(update);
}

void HostWindow::Redraw() {
    if (fWindow) fWindow->Invalidate(platform::Region(fWindow->GetPort().Bounds()));
}

void HostWindow::HandleEvent(const Event& event) {
    const platform::Rect& bounds = fWindow->GetBounds();
    const platform::Point where{event.where.x - bounds.left, event.where.y - bounds.top};
    switch (event.kind) {
    case Event::kMouseDown:
    case Event::kMouseUp:
    case Event::kMouseMoved:
    case Event::kWheel: return HandleMouse(event, where);
    case Event::kKeyDown:
    case Event::kKeyUp:
    case Event::kCompose:
    case Event::kText: return HandleKey(event);
    case Event::kUpdate: return DrawUpdate();
    case Event::kActivated:
    case Event::kDeactivated: return HandleActivation(event.kind == Event::kActivated);
    case Event::kResized: return HandleSize();
    case Event::kCloseRequested: return HandleCloseBox();
    case Event::kDragOver:
    case Event::kDragLeft:
    case Event::kDropped: return HandleDrag(event, where);
    }
}

} // namespace host
