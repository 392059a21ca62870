// Where a view splitter puts its frames. The side frames lie around the user frame, the bars outside of these:
//
//     corner    top      corner │ bar start
//     left   user frame  right  │ split area
//     corner   bottom    corner │ bar
//     ──────────────────────────┼────────────
//     bar start, split area, bar│ bars' corner
#include "views/VViewSplitter.h"

#include <algorithm>
#include <cmath>

namespace oldpack {

// Frames without a place lie where nobody sees them, and keep their size.
static void PutAside(VFrame& ioFrame) { ioFrame.SetPosition(-ioFrame.GetWidth(), -ioFrame.GetHeight(), kRedrawLater); }

// A missing or hidden frame counts as nothing, so the frames beside it close the gap. inAcross
// picks the width, otherwise the height is meant.
int32_t VViewSplitter::SizeOf(VSidePlace inPlace, bool inAcross) const {
    const VFrame* frame = fSides[inPlace];
    if (!frame || !frame->IsVisible()) return 0;
    return inAcross ? frame->GetWidth() : frame->GetHeight();
}

VViewSplitter::Margins VViewSplitter::GetMargins() const {
    return {SizeOf(kLeftSideFrame, true), SizeOf(kTopSideFrame, false), SizeOf(kRightSideFrame, true),
            SizeOf(kBottomSideFrame, false)};
}

void VViewSplitter::LayoutBars(VRedraw inRedraw) {
    // A split view has no user frame, bars or sides of its own to place: TakeOver has moved them
    // into the first pane.
    if (IsSplit()) return LayOutPanes(inRedraw);
    const Margins margins = GetMargins();
    const int32_t width = GetWidth() - GetBarWidth() - margins.left - margins.right;
    const int32_t height = GetHeight() - GetBarHeight() - margins.top - margins.bottom;
    if (fUserFrame)
        fUserFrame->SetBoundsRect({margins.left, margins.top, std::max(width, 0), std::max(height, 0)}, inRedraw);
    // The order matters from here on. Corners must be placed before the sides, since LayOutSides
    // reads from a corner's position whether it was put aside. The scroll limits come last,
    // because they depend on the sizes just set.
    PlaceBar(kSideBySide, inRedraw);
    PlaceBar(kStacked, inRedraw);
    LayOutCorners(margins, inRedraw);
    LayOutSides(margins, inRedraw);
    ContentResized(inRedraw);
}

void VViewSplitter::LayOutPanes(VRedraw inRedraw) {
    const int32_t width = GetWidth(), height = GetHeight(), room = std::max(GetExtent(fSplit) - kSplitThickness, 0);
    // The first pane gets the rounded share and the second the rest, so no pixel is lost: a share
    // of 0.5 in a room of 301 gives 151 and 150.
    const int32_t first = int32_t(std::lround(fShare * room)), second = room - first, bar = kSplitThickness;
    const auto place = [&](VFrame* frame, int32_t start, int32_t length) {
        if (!frame) return;
        frame->SetBoundsRect(fSplit == kSideBySide ? VRect(start, 0, length, height) : VRect(0, start, width, length),
                             inRedraw);
    };
    place(fPanes[0], 0, first);
    place(fSplitBar, first, bar);
    place(fPanes[1], first + bar, second);
}

// The row of the horizontal bar, or the column of the vertical one.
void VViewSplitter::PlaceBar(VSplit inSplit, VRedraw inRedraw) {
    const bool across = inSplit == kSideBySide;
    VScrollBar* const bar = across ? fHorizontalBar : fVerticalBar;
    const VSidePlace startPlace = across ? kHorizontalBarStart : kVerticalBarStart;
    // A reference to the slot itself, so making or deleting the handle below also updates the
    // member.
    VSplitArea*& area = fSplitAreas[inSplit];
    // The split area stands in the bar's row or column, so it goes when the bar goes, when it is
    // not wanted or when the halves would fall below the smallest pane size.
    const bool hasArea = bar && fWantsSplitArea[inSplit] && HasRoomFor(inSplit);
    if (hasArea && !area) area = new VSplitArea(*this, inSplit);
    if (!hasArea) delete std::exchange(area, nullptr);
    if (!bar && fSides[startPlace]) PutAside(*fSides[startPlace]);
    if (!bar) return;

    const int32_t thickness = bar->GetThickness();
    const int32_t depth = (across ? GetHeight() : GetWidth()) - thickness;
    // Either bar stops where the other one begins, which leaves the corner between them free.
    const int32_t end = across ? GetWidth() - GetBarWidth() : GetHeight() - GetBarHeight();
    int32_t at = 0;
    const auto place = [&](VFrame* frame, int32_t length) {
        if (!frame) return;
        const VRect box = across ? VRect(at, depth, length, thickness) : VRect(depth, at, thickness, length);
        frame->SetBoundsRect(box, inRedraw);
        at += length;
    };
    // The pieces follow one another and the bar takes what is left: with the end at 300 and a
    // start frame 40 wide, it gets 260 less the split area. A hidden start frame is given length
    // 0.
    place(fSides[startPlace], SizeOf(startPlace, across));
    place(area, kSplitThickness);
    place(bar, std::max(end - at, 0));
}

// inHorizontal tells that a top or bottom frame adjoins the corner, inVertical a left or right
// one. With neither, no rule shows the corner, and LayOutCorners relies on that for a size above
// zero.
static bool IsCornerShown(VCornerRule inRule, bool inHorizontal, bool inVertical) {
    switch (inRule) {
    case VCornerRule::kWithHorizontal: return inHorizontal;
    case VCornerRule::kWithVertical: return inVertical;
    case VCornerRule::kHorizontalAlone: return inHorizontal && !inVertical;
    case VCornerRule::kVerticalAlone: return inVertical && !inHorizontal;
    case VCornerRule::kWithAny: return inHorizontal || inVertical;
    case VCornerRule::kWithBoth: return inHorizontal && inVertical;
    }
    return false;
}

void VViewSplitter::LayOutCorners(const Margins& inMargins, VRedraw inRedraw) {
    const int32_t right = GetWidth() - GetBarWidth(), bottom = GetHeight() - GetBarHeight();
    const auto place = [&](VSidePlace corner, bool atRight, bool atBottom) {
        VFrame* const frame = fSides[corner];
        if (!frame || !frame->IsVisible()) return;
        const int32_t beside = atRight ? inMargins.right : inMargins.left;
        const int32_t above = atBottom ? inMargins.bottom : inMargins.top;
        // The rules are stored from the top left corner on, so the corner places must follow one
        // another in VSidePlace.
        const VCornerRule rule = fCornerRules[size_t(corner - kTopLeftCorner)];
        if (!IsCornerShown(rule, above > 0, beside > 0)) return PutAside(*frame);
        // At least one of the two is above zero here. With a top frame 20 high and no left frame,
        // the corner becomes 20 by 20.
        const int32_t width = beside ? beside : above, height = above ? above : beside; // alone it is a square
        frame->SetBoundsRect({atRight ? right - width : 0, atBottom ? bottom - height : 0, width, height}, inRedraw);
    };
    place(kTopLeftCorner, false, false);
    place(kTopRightCorner, true, false);
    place(kBottomLeftCorner, false, true);
    place(kBottomRightCorner, true, true);

    VFrame* const barsCorner = fSides[kBarsCorner];
    if (!barsCorner) return;
    // This corner fills the space that the two bars leave, which is there when both exist.
    if (fHorizontalBar && fVerticalBar)
        barsCorner->SetBoundsRect({right, bottom, GetBarWidth(), GetBarHeight()}, inRedraw);
    else
        PutAside(*barsCorner);
}

// They leave room for the corners even where the side frame beside a corner is missing.
void VViewSplitter::LayOutSides(const Margins& inMargins, VRedraw inRedraw) {
    const int32_t right = GetWidth() - GetBarWidth(), bottom = GetHeight() - GetBarHeight();
    const auto corner = [this](VSidePlace place, bool across) {
        const VFrame* frame = fSides[place];
        // PutAside moves a frame to a negative left, which is how a corner without a place is told
        // from one that shows. One put aside takes no room.
        return frame && frame->GetBounds().left >= 0 ? SizeOf(place, across) : 0;
    };
    const auto place = [&](VSidePlace side, VSidePlace first, VSidePlace last, int32_t start, int32_t end, int32_t at) {
        VFrame* const frame = fSides[side];
        if (!frame || !frame->IsVisible()) return;
        const bool across = side == kTopSideFrame || side == kBottomSideFrame;
        const int32_t all = across ? right : bottom;
        // The margin of the neighbouring side comes first; where it is 0, the corner itself is
        // measured. With no left frame but a corner 20 wide, the top frame starts at 20.
        const int32_t from = start ? start : corner(first, across);
        const int32_t length = std::max(all - from - (end ? end : corner(last, across)), 0);
        frame->SetBoundsRect(across ? VRect(from, at, length, frame->GetHeight())
                                    : VRect(at, from, frame->GetWidth(), length),
                             inRedraw);
    };
    const auto& [l, t, r, b] = inMargins;
    place(kTopSideFrame, kTopLeftCorner, kTopRightCorner, l, r, 0);
    place(kBottomSideFrame, kBottomLeftCorner, kBottomRightCorner, l, r, bottom - b);
    place(kLeftSideFrame, kTopLeftCorner, kBottomLeftCorner, t, b, 0);
    place(kRightSideFrame, kTopRightCorner, kBottomRightCorner, t, b, right - r);
}

// ---- Scrolling ----

constexpr VSidePlace kSidesAcross[] = {kTopSideFrame, kBottomSideFrame},
                     kSidesDown[] = {kLeftSideFrame, kRightSideFrame};

// A side that scrolls can go as far as the user frame, whatever its own length is.
void VViewSplitter::ContentResized(VRedraw inRedraw) {
    UpdateBars(inRedraw);
    if (!fUserFrame) return;
    const VPoint limit = fUserFrame->GetScrollLimit(), scrolled = fUserFrame->GetScrollOffset();
    for (const VSidePlace place : kSidesAcross)
        if (auto* side = dynamic_cast<VScrolledView*>(fSides[place])) {
            // This gives the side the same scroll limit as the user frame: a side 300 wide with a
            // limit of 500 gets a content of 800. The content is widened before the offset is set,
            // so the new offset lies within it.
            side->SetContentWidth(side->GetWidth() + limit.x, inRedraw);
            side->SetHorizontalScroll(scrolled.x, inRedraw);
        }
    for (const VSidePlace place : kSidesDown)
        if (auto* side = dynamic_cast<VScrolledView*>(fSides[place])) {
            side->SetContentHeight(side->GetHeight() + limit.y, inRedraw);
            side->SetVerticalScroll(scrolled.y, inRedraw);
        }
}

// Needs a user frame, which ScrollUserFrameBy checks before it calls this. The offset is read
// after the base class has moved the content, so the sides take the new position and do not add up
// steps of their own.
void VViewSplitter::MoveUserFrameContent(const VPoint& inStep, VRedraw inRedraw) {
    VViewScroller::MoveUserFrameContent(inStep, inRedraw);
    const VPoint scrolled = fUserFrame->GetScrollOffset();
    const auto follow = [&](VFrame* side, int32_t x, int32_t y) {
        if (auto* view = dynamic_cast<VScrolledView*>(side))
            view->SetScrollPosition(x, y, inRedraw);
        else if (side)
            side->Redraw(inRedraw);
    };
    // Top and bottom sides follow the horizontal part of the step, left and right ones the
    // vertical part. Sides along an axis that did not move are left alone, and a side that cannot
    // scroll is redrawn instead.
    for (const VSidePlace place : kSidesAcross)
        if (inStep.x) follow(fSides[place], scrolled.x, 0);
    for (const VSidePlace place : kSidesDown)
        if (inStep.y) follow(fSides[place], 0, scrolled.y);
}

} // namespace oldpack
