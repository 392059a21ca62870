/*
 * Shows a content that may be larger than the view and keeps fScrolled, the offset into it,
 * between zero and the scroll limit. Changes of either size end in StayWithinContent, which brings
 * the offset back into range. With an fScroller the step goes through it, otherwise straight to
 * ScrollContent. ScrollContent does not clamp, so its callers must limit the step first.
 */
#include "views/VScrolledView.h"

#include "controls/VKeySwitch.h"
#include "views/VViewScroller.h"

#include <algorithm>

namespace oldpack {

VScrolledView::~VScrolledView() {
    // The scroller may live on and must not keep a pointer to a view that is gone.
    if (fScroller) fScroller->fUserFrame = nullptr;
}

// What stands beside it moves along.
void VScrolledView::StayWithinContent(VRedraw inRedraw) {
    // Clamping a step of zero gives the way back into range: -50 when the offset is 300 and the
    // limit has shrunk to 250.
    const VPoint step = ClampStep({});
    if (step == VPoint()) return;
    fScroller ? fScroller->MoveUserFrameContent(step, inRedraw) : ScrollContent(step, inRedraw);
}

void VScrolledView::SetContentSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) {
    if (fContentWidth == inWidth && fContentHeight == inHeight) return;
    fContentWidth = inWidth;
    fContentHeight = inHeight;
    // The limit is reckoned from the sizes just stored, and the scroller hears of them once the
    // offset is valid again.
    StayWithinContent(inRedraw);
    if (fScroller) fScroller->ContentResized(inRedraw);
}

void VScrolledView::SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) {
    VView::SetSize(inWidth, inHeight, inRedraw);
    StayWithinContent(inRedraw);
}

// ---- Scrolling ----

VPoint VScrolledView::GetScrollLimit() const {
    // A content smaller than the view has a limit of 0 and cannot scroll.
    return {std::max(GetContentWidth() - GetWidth(), 0), std::max(GetContentHeight() - GetHeight(), 0)};
}

static int32_t Clamp(int32_t inStart, int32_t inStep, int32_t inMost) {
    // Added in 64 bits so that a huge step does not overflow. From 30, with at most 100, a step of
    // 90 becomes 70.
    return int32_t(std::clamp<int64_t>(int64_t(inStart) + inStep, 0, inMost) - inStart);
}

int32_t VScrolledView::ClampHorizontalStep(int32_t inStep) const {
    return Clamp(fScrolled.x, inStep, GetScrollLimit().x);
}

int32_t VScrolledView::ClampVerticalStep(int32_t inStep) const {
    return Clamp(fScrolled.y, inStep, GetScrollLimit().y);
}

VPoint VScrolledView::GetAllowedStep(const VPoint& inStep) const {
    // The filter sees a step that is possible, and since it may change it, the result is clamped
    // again.
    return {ClampHorizontalStep(inStep.x), ClampVerticalStep(FilterVerticalStep(ClampVerticalStep(inStep.y)))};
}

void VScrolledView::SetScrollPosition(int32_t inX, int32_t inY, VRedraw inRedraw) {
    const VPoint step(inX - fScrolled.x, inY - fScrolled.y);
    fScroller ? fScroller->ScrollUserFrameBy(step, inRedraw) : ScrollContent(ClampStep(step), inRedraw);
}

// Pixels are moved only to be completed at once: nobody sees a content in pieces.
void VScrolledView::ScrollContent(const VPoint& inStep, VRedraw inRedraw) {
    if (inStep == VPoint()) return;
    fScrolled.Offset(inStep.x, inStep.y);
    UpdateOrigin();
    if (inRedraw == kRedrawNow && IsShown()) {
        // Scroll moves the pixels against the step and returns what is left to draw: going down by
        // 20 shifts the picture up by 20.
        RedrawRegion(Scroll(-inStep.x, -inStep.y), kRedrawNow);
        PresentWindowRect(GetWindowBounds());
    } else {
        Redraw(inRedraw);
    }
}

bool VScrolledView::HandleScrollKey(const VKeySwitch& inKey) {
    const auto ask = [this](int32_t dx, int32_t dy) {
        RequestScroll(dx, dy);
        // The key counts as used even if the view already stands at the end.
        return true;
    };
    switch (inKey.GetKeyCode()) {
    // The whole height is never less than the way to either end.
    case kHomeKey: return ask(0, -GetContentHeight());
    case kEndKey: return ask(0, GetContentHeight());
    case kPageUpKey: return ask(0, -GetVerticalPageStep(true));
    case kPageDownKey: return ask(0, GetVerticalPageStep(false));
    case kLeftKey: return ask(-GetHorizontalLineStep(true), 0);
    case kRightKey: return ask(GetHorizontalLineStep(false), 0);
    case kUpKey: return ask(0, -GetVerticalLineStep(true));
    case kDownKey: return ask(0, GetVerticalLineStep(false));
    default: return false;
    }
}

// ---- Copies ----

VFrame* VScrolledView::Clone(VView& inParent, VPainter* inPainter) const {
    VScrolledView& copy = inParent.Make<VScrolledView>();
    copy.CopyFrom(*this, inPainter);
    return &copy;
}

void VScrolledView::CopyFrom(const VFrame& inSource, VPainter* inPainter) {
    VView::CopyFrom(inSource, inPainter);
    const auto& source = static_cast<const VScrolledView&>(inSource);
    fContentWidth = source.fContentWidth;
    fContentHeight = source.fContentHeight;
    fScrolled = source.fScrolled;
    // The origin follows from the offset and has to be renewed after fScrolled is copied.
    UpdateOrigin();
}

} // namespace oldpack
