/*
 * Turns the platform's events for a window into calls of its handlers and repaints what became
 * invalid. Mouse and drag events go on with a point relative to the window's corner, the others
 * without one. Redraw just marks the whole window, and the drawing is done in DrawUpdate, on an
 * update event.
 */
#include "Host/HostWindow.h"

namespace host {

using platform::Event;

void HostWindow::DrawUpdate() {
    const platform::Region update = fWindow->TakeUpdate();
    platform::Port& port = fWindow->GetPort();
    port.SetClip(update);
    platform::DrawThemeBackground(port, port.Bounds());
    Draw(port);
    // The clip is widened again so that later drawing isn't confined to the region of this update.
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
