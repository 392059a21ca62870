/*
 * Joins one scrolled frame with up to two scroll bars. A request to scroll is limited by the
 * frame, carried out in a step that VViewSplitter extends, and then shown in the bars, so that
 * frame and bars agree. The scroller owns the frame it is given, and a layout pass also brings the
 * bars' ranges up to date.
 */
#include "views/VViewScroller.h"

#include "graphics/VPainter.h"

namespace oldpack {

VViewScroller::VViewScroller(VView* inParent, VScrollBars inBars) : VViewScroller(inParent, inBars, {}) {}

VViewScroller::VViewScroller(VView* inParent, VScrollBars inBars, const Options& inOptions)
    : VScrollingView(inParent), fOptions(inOptions) {
    SetBars(inBars);
}

void VViewScroller::SetUserFrame(VScrolledView* inFrame) {
    // Setting the same frame again must do nothing, or the frame would be deleted while in use.
    if (fUserFrame == inFrame) return;
    // The member is cleared and the back pointer cut first, so the old frame has no scroller to
    // reach while it closes.
    if (VScrolledView* old = std::exchange(fUserFrame, nullptr)) {
        old->fScroller = nullptr;
        old->Close();
        delete old;
    }
    if (inFrame) Adopt(*inFrame);
    LayoutBars();
}

void VViewScroller::Adopt(VScrolledView& inFrame) {
    fUserFrame = &inFrame;
    inFrame.SetParent(this);
    inFrame.fScroller = this;
}

VScrolledView* VViewScroller::ReleaseUserFrame() {
    // Ownership passes to the caller. The frame's parent stays the same until someone sets
    // another, as Adopt does.
    if (fUserFrame) fUserFrame->fScroller = nullptr;
    return std::exchange(fUserFrame, nullptr);
}

// ---- Bars ----

void VViewScroller::ShowBar(VScrollBar*& ioBar, bool inHorizontal, bool inShow) {
    if (inShow == (ioBar != nullptr)) return;
    if (inShow)
        ioBar = new VScrollBar(*this, inHorizontal, fOptions.small);
    else
        delete std::exchange(ioBar, nullptr);
}

// Makes or deletes bars but does not place them; a layout has to follow.
void VViewScroller::SetBars(VScrollBars inBars) {
    ShowBar(fHorizontalBar, true, inBars & kHorizontalBar);
    ShowBar(fVerticalBar, false, inBars & kVerticalBar);
}

void VViewScroller::ShowHorizontalBar(bool inShow) {
    ShowBar(fHorizontalBar, true, inShow);
    LayoutBars();
}

void VViewScroller::ShowVerticalBar(bool inShow) {
    ShowBar(fVerticalBar, false, inShow);
    LayoutBars();
}

void VViewScroller::UpdateBars(VRedraw inRedraw) {
    if (!fUserFrame) return;
    const VPoint limit = fUserFrame->GetScrollLimit(), scrolled = fUserFrame->GetScrollOffset();
    if (fHorizontalBar) fHorizontalBar->SetRange(scrolled.x, limit.x, fUserFrame->GetWidth(), inRedraw);
    if (fVerticalBar) fVerticalBar->SetRange(scrolled.y, limit.y, fUserFrame->GetHeight(), inRedraw);
}

// ---- Scrolling ----

void VViewScroller::RequestScroll(int32_t inDX, int32_t inDY) {
    if (fUserFrame) ScrollUserFrameBy(fUserFrame->GetAllowedStep({inDX, inDY}));
}

void VViewScroller::ScrollUserFrameBy(const VPoint& inStep, VRedraw inRedraw) {
    if (!fUserFrame) return;
    // A frame at its limit gives an empty step, which ends here without moving or redrawing
    // anything.
    const VPoint step = fUserFrame->ClampStep(inStep);
    if (step == VPoint()) return;
    MoveUserFrameContent(step, inRedraw);
    UpdateBars(inRedraw);
}

void VViewScroller::MoveUserFrameContent(const VPoint& inStep, VRedraw inRedraw) {
    fUserFrame->ScrollContent(inStep, inRedraw);
}

// ---- Layout ----

void VViewScroller::SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) {
    VView::SetSize(inWidth, inHeight, inRedraw);
    LayoutBars(inRedraw);
}

// The bars leave the corner between them free.
void VViewScroller::LayoutBars(VRedraw inRedraw) {
    const int32_t width = std::max(GetWidth() - GetBarWidth(), 0), height = std::max(GetHeight() - GetBarHeight(), 0);
    // With a bar 15 wide on the left of a view 200 wide, the frame and the horizontal bar start at
    // 15 and are 185 wide.
    const int32_t left = fOptions.barOnLeft ? GetBarWidth() : 0;
    if (fUserFrame) fUserFrame->SetBoundsRect({left, 0, width, height}, inRedraw);
    if (fVerticalBar) fVerticalBar->SetBoundsRect({fOptions.barOnLeft ? 0 : width, 0, GetBarWidth(), height}, inRedraw);
    if (fHorizontalBar) fHorizontalBar->SetBoundsRect({left, height, width, GetBarHeight()}, inRedraw);
    UpdateBars(inRedraw);
}

void VViewScroller::Draw(VPainter& ioPainter) {
    ioPainter.SetFillPattern(kSolidPattern);
    ioPainter.SetFillColor(kGroundColor);
    ioPainter.FillRect(0, 0, GetWidth(), GetHeight());
}

void VViewScroller::RemoveChild(VFrame& inChild) {
    VView::RemoveChild(inChild);
    // A bar can also go by being deleted as a child, not just through ShowBar, so its pointer is
    // cleared here.
    for (VScrollBar** bar : {&fHorizontalBar, &fVerticalBar})
        if (*bar == &inChild) *bar = nullptr;
}

} // namespace oldpack
