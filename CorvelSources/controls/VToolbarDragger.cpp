/*
 * Follows the mouse with a bar and works out from its position where the bar would dock. DragTo
 * waits out the first few pixels, then keeps fFrame current for DrawFeedback; an empty frame means
 * that no side is in reach. EndDrag works out side and place afresh and either docks the bar or
 * leaves it floating.
 */
#include "VToolbarDragger.h"

#include "graphics/VPainter.h"
#include "system/VSystem.h"
#include "views/VCursor.h"
#include "views/VWindow.h"

#include <algorithm>

namespace oldpack {

// The bar is the source: it stays the same, docked or not.
VToolbarDragger::VToolbarDragger(VDockView& ioDock, VDockBar& ioBar, const VClic& inClick)
    : VDragger(ioBar, inClick), fDock(ioDock), fBar(ioBar), fHold(inClick) {
    SetCursor(VCursor::kPlus);
}

// A side reaches as far into the dock view as its bars and this one would.
VDockSide VToolbarDragger::FindSide() const {
    const VRect dock(0, 0, fDock.GetWidth(), fDock.GetHeight()), client = fDock.GetClientRect();
    const VPoint mouse = GetPointIn(fDock);
    // Outside the dock view no side counts, however near it is.
    if (!dock.Contains(mouse)) return kFloatingBar;
    const int32_t width = fBar.Measure(kLeftSide).x, height = fBar.Measure(kTopSide).y;
    // With the client area starting at 30 and a bar 26 high, the top reaches down to 55. Top and
    // bottom are asked first and so win in the corners.
    if (mouse.y < client.top + height) return kTopSide;
    if (mouse.y >= client.GetBottom() - height) return kBottomSide;
    if (mouse.x < client.left + width) return kLeftSide;
    return mouse.x >= client.GetRight() - width ? kRightSide : kFloatingBar;
}

VRect VToolbarDragger::GetPlace() const {
    const VDockSide side = FindSide();
    if (side == kFloatingBar) return {};
    const VPoint size = fBar.Measure(side), mouse = GetPointIn(fDock);
    // Less fHold, the bar stays under the mouse where it was gripped. The size is cut to the dock
    // view, as Measure may answer kNoLimit.
    return {mouse.x - fHold.x, mouse.y - fHold.y, std::min(size.x, fDock.GetWidth()),
            std::min(size.y, fDock.GetHeight())};
}

void VToolbarDragger::DragTo(int32_t inDX, int32_t inDY) {
    constexpr int32_t slack = 4;
    const VPoint start = GetStartPoint(), mouse = GetCurrentPoint();
    // Moves of 2 and 1 add up to 3 and are ignored; 2 and 2 start the drag. After that, coming
    // back to the start no longer counts as standing still.
    if (!fHasMoved && std::abs(mouse.x - start.x) + std::abs(mouse.y - start.y) < slack) return;
    fHasMoved = true;
    fFrame = GetPlace();
    // A docked bar stays put while a frame is shown and is floated when the mouse leaves the reach
    // of the sides. From then on its window is moved.
    if (fBar.GetDockSide() == kFloatingBar)
        fBar.GetParentWindow()->SetPosition(mouse.x - fHold.x, mouse.y - fHold.y, kNoRedraw);
    else if (fFrame.IsEmpty())
        fDock.FloatBar(fBar, mouse.x - fHold.x, mouse.y - fHold.y);
}

void VToolbarDragger::EndDrag() {
    const VRect place = GetPlace();
    // A mere click on the grip changes nothing.
    if (!fHasMoved) return;
    if (place.IsEmpty()) return fDock.KeepOnScreen(fBar, GetCurrentPoint());
    fDock.DockBar(fBar, FindSide(), place.left, place.top, true);
}

void VToolbarDragger::DrawFeedback() {
    if (fFrame.IsEmpty()) return;
    const StPainter painter(fDock);
    if (!painter) return;
    SetFeedbackPen(*painter, 2);
    painter->FrameRect(fFrame);
}

} // namespace oldpack
