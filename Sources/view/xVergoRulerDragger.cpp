/*
 * Turns the way of the mouse into a new value for a ruler's mark. Distances are measured in the
 * view's content, so scrolling during the drag counts too. DragTo passes its value to the ruler at
 * once, and DrawFeedback places the guide line by that same value, so that the line jumps with the
 * mark rather than following the mouse.
 */
#include "view/xVergoRulerDragger.h"

#include "graphics/VPainter.h"
#include "system/VSystem.h"
#include "view/xVergoFrame.h"

#include <algorithm>

using namespace oldpack;

xVergoRulerDragger::xVergoRulerDragger(xVergoRuler& ioRuler, const VClic& inClick, const xVergoRuler::Move& inMove)
    : VDragger(ioRuler, inClick), fRuler(ioRuler), fMove(inMove), fPress(GetPointIn(ioRuler.fView)),
      fDrag(inMove.start) {
    const VRect &ruler = ioRuler.GetBounds(), &view = ioRuler.fView.GetBounds();
    const VPoint scrolled = ioRuler.fView.GetScrollOffset();
    // A place of 50 on a ruler that starts level with the view, with the view scrolled by 100, is
    // at 150 in the content.
    fGuide = inMove.place + (inMove.isDown ? ruler.top - view.top + scrolled.y : ruler.left - view.left + scrolled.x);
    SetAutoScroll(ioRuler.fView, !inMove.isDown, inMove.isDown);
}

void xVergoRulerDragger::DragTo(int32_t, int32_t) {
    constexpr int32_t kAway = 21;
    const VPoint mouse = GetPointIn(fRuler.fView);
    const xVergoDocParams& params = fRuler.fDocument.GetParams();
    const int32_t along = fMove.isDown ? mouse.y - fPress.y : mouse.x - fPress.x;
    const double value = fMove.start.value + fMove.direction * along / params.zoom;
    const int32_t place = gSystem->IsCommandKeyDown() ? int32_t(value) : SnapToUnit(value, params.unit);
    // Without a move the value stays unsnapped: a mere press on 71 points would make 72 in inches.
    // The inner max keeps the limits in order, which std::clamp requires.
    fDrag.value = along ? std::clamp(place, fMove.least, std::max(fMove.least, fMove.most)) : fMove.start.value;
    fDrag.isRemoved = fMove.comesOff && std::abs(GetCurrentPoint().y - GetStartPoint().y) >= kAway;
    fRuler.SetDragMark(fDrag);
}

void xVergoRulerDragger::DrawFeedback() {
    if (!fMove.hasGuide || fDrag.isRemoved) return;
    xVergoFrame& view = fRuler.fView;
    const StPainter painter(view);
    if (!painter) return;
    const double moved = fMove.direction * (fDrag.value - fMove.start.value) * fRuler.fDocument.GetZoom();
    const VPoint scrolled = view.GetScrollOffset();
    const auto at = int32_t(fGuide + moved);
    painter->ClipToRect(view, nullptr, true);
    SetFeedbackPen(*painter);
    fMove.isDown ? painter->DrawLine(scrolled.x, at, scrolled.x + view.GetWidth(), at)
                 : painter->DrawLine(at, scrolled.y, at, scrolled.y + view.GetHeight());
}
