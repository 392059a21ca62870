/*
 * Gives a bar of a dock view its grip, its context menu and its answers to them. A press on the
 * grip starts a drag; hiding and docking are handed to the dock, as are messages the bar doesn't
 * know.
 */
#include "controls/VDockBar.h"

#include "VToolbarDragger.h"
#include "controls/VClic.h"
#include "controls/VSmallControls.h"
#include "controls/VTextMenu.h"
#include "system/VResourceFile.h"

namespace oldpack {

VDockBar::VDockBar(VDockView& inDock) : VView(&inDock), fDock(inDock), fGrip(&Make<VDragArea>()) {}

VPoint VDockBar::GetHome() const {
    // A window may have been moved since, so its present place counts; a bar that floats but
    // belongs to a side keeps its docked home.
    const bool isOnDesktop = fFloats && fSide == kFloatingBar;
    return isOnDesktop ? GetWindowPosition() : fHome;
}

void VDockBar::SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) {
    constexpr int32_t gripSize = 8;
    VView::SetSize(inWidth, inHeight, kNoRedraw);
    fGrip->SetVisible(fHasGrip);
    fGrip->SetBoundsRect(StandsUpright(GetDockSide()) ? VRect(kMargin, kMargin, inWidth - 2 * kMargin, gripSize)
                                                      : VRect(kMargin, kMargin, gripSize, inHeight - 2 * kMargin));
    LayoutItems();
    Redraw(inRedraw);
}

bool VDockBar::DispatchClick(VClic& ioClick) {
    // The click may end this bar, and then no member may be read.
    const VFrameRef self(*this);
    if (VView::DispatchClick(ioClick) || !self.Get()) return true;
    return ioClick.IsContext() && !ioClick.IsUp() && ContextClick(ioClick);
}

bool VDockBar::ContextClick(VClic& ioClick) {
    constexpr int16_t floatingMenu = 9000, dockedMenu = 9001;
    const bool floats = GetDockSide() == kFloatingBar;
    // A bar that can't be customized, or is docked without a grip, uses up the click without a
    // menu.
    if (!IsCustomizable() || !(floats || fHasGrip)) return true;
    const VPoint origin = GetScreenOrigin();
    VTextMenu(*this, *gPlugInResFile, floats ? floatingMenu : dockedMenu)
        .PopUpSelect(VPoint(origin.x + ioClick.x, origin.y + ioClick.y));
    return true;
}

void VDockBar::DragBar(const VClic& inOnGrip) {
    VClic click = inOnGrip;
    // The click comes in the grip's coordinates, and the dragger gets it in those of the bar.
    click.Offset(fGrip->GetBounds().left, fGrip->GetBounds().top);
    VToolbarDragger(fDock, *this, click).Run();
}

intptr_t VDockBar::ReceiveMessage(VFrame* inSender, int32_t inCode, intptr_t inArgument) {
    switch (inCode) {
    case kGripPressed: DragBar(*reinterpret_cast<const VClic*>(inArgument)); return true;
    case kHideBar: fDock.HideBar(*this); return true;
    case kDockBar: fDock.DockBarAgain(*this); return true;
    default: return fDock.ReceiveMessage(inSender, inCode, inArgument);
    }
}

} // namespace oldpack
