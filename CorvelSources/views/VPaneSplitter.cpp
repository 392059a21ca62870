/*
 * Divides a view into a grid of panes that show the same content and scroll together by column and
 * row. fPanes holds the panes, each with its column and row in fIndexes, while fSplits holds where
 * the columns and rows start and how long they are. Dragging a split area leads to InsertBar, and
 * dragging a bar leads to MoveBar, which may end in RemoveBar. Adding or removing a bar renumbers
 * the panes and fSplits together before LayoutGrid places them, because the two must agree.
 */
#include "views/VPaneSplitter.h"

#include "controls/VFocusMgr.h"
#include "graphics/VPainter.h"
#include "views/VCursor.h"

#include <algorithm>

namespace oldpack {

// ---- Panes ----

VSplittedPane::VSplittedPane(VPaneSplitter& inGrid) : VViewSplitter(&inGrid, kNoBars), fGrid(inGrid) {}

void VSplittedPane::SetFrozen(bool inFrozen) {
    fFrozen = inFrozen;
    for (VScrollBar* bar : {GetHorizontalBar(), GetVerticalBar()})
        if (bar) bar->SetActive(!inFrozen);
}

void VSplittedPane::ShowHorizontalBar(bool inShow) {
    VViewSplitter::ShowHorizontalBar(inShow);
    // A bar that has just appeared must take on the frozen state as well.
    SetFrozen(fFrozen);
}

void VSplittedPane::ShowVerticalBar(bool inShow) {
    VViewSplitter::ShowVerticalBar(inShow);
    SetFrozen(fFrozen);
}

void VSplittedPane::ScrollUserFrameBy(const VPoint& inStep, VRedraw inRedraw) {
    // The grid works out the step and hands it to all panes, this one included, so nothing is
    // scrolled here.
    if (!fFrozen && GetUserFrame()) fGrid.ScrollPanes(*this, inStep, inRedraw);
}

void VSplittedPane::DragSplitArea(VSplitArea& inArea, const VClic& inClick) {
    const VSplit split = inArea.GetSplit();
    const int32_t start = fGrid.fSplits.GetStart(split, GetIndex(split)),
                  length = fGrid.fSplits.GetLength(split, GetIndex(split));
    // The bar may travel from the pane's start to the last place where it still fits. With a start
    // of 100, a length of 300 and a thickness of 6 that is 100 to 394.
    VSplitDragger dragger(fGrid, inArea, inClick, split, start, start, start + length - kSplitThickness);
    // Both parts must reach their minimum, otherwise the drag leaves the grid as it was.
    const auto [least, leastBehind] = fGrid.GetMinimumPaneExtents(split, GetIndex(split));
    if (!dragger.Run() || dragger.GetDistance() < least) return;
    if (length - dragger.GetDistance() - kSplitThickness >= leastBehind)
        fGrid.InsertBar(split, GetIndex(split), dragger.GetDistance());
}

VFrame* VSplittedPane::Clone(VView& inParent, VPainter* inPainter) const {
    auto* copy = new VSplittedPane(static_cast<VPaneSplitter&>(inParent));
    copy->CopyFrom(*this, inPainter);
    // The copy claims the same cell as its source until Cut moves the source on by one.
    copy->fIndexes = fIndexes;
    copy->SetFrozen(fFrozen);
    return copy;
}

// ---- The grid ----

VPaneSplitter::VPaneSplitter(VView* inParent) : VView(inParent) {
    // One pane with both scroll bars. Cutting and removing hand the bars on, so that they stay
    // with the last column and row.
    fPanes.push_back(new VSplittedPane(*this));
    fPanes[0]->ShowHorizontalBar(true);
    fPanes[0]->ShowVerticalBar(true);
    LayoutGrid(kNoRedraw);
}

VSplittedPane& VPaneSplitter::FindPane(int32_t inColumn, int32_t inRow) const {
    const auto found = std::ranges::find_if(fPanes, [&](const VSplittedPane* pane) {
        return pane->fIndexes == std::array{inColumn, inRow};
    });
    // A cell that is not found gives the first pane, so the end iterator is not followed.
    return **(VCHECK(found != fPanes.end()) ? found : fPanes.begin());
}

std::vector<VSplittedPane*> VPaneSplitter::GetPanes(VSplit inSplit, int32_t inIndex) const {
    std::vector<VSplittedPane*> panes;
    std::ranges::copy_if(fPanes, std::back_inserter(panes),
                         [&](const VSplittedPane* pane) { return pane->fIndexes[inSplit] == inIndex; });
    return panes;
}

void VPaneSplitter::RemoveChild(VFrame& inChild) {
    VView::RemoveChild(inChild);
    // RemoveBar deletes panes without touching fPanes itself, so the list has to be kept up here.
    std::erase(fPanes, &inChild);
}

void VPaneSplitter::ScrollPanes(const VSplittedPane& inPane, const VPoint& inStep, VRedraw inRedraw) {
    // Clamped once, by the pane that was asked, so that all panes in a column or row move by the
    // same amount.
    const VPoint step = inPane.GetUserFrame()->ClampStep(inStep);
    for (VSplittedPane* pane : fPanes) {
        // A step of (10, 20) from column 0, row 1 moves column 0 by 10 across and row 1 by 20
        // down. The pane in column 1, row 0 stays.
        const bool sameColumn = pane->fIndexes[kSideBySide] == inPane.fIndexes[kSideBySide];
        const bool sameRow = pane->fIndexes[kStacked] == inPane.fIndexes[kStacked];
        // Named by its class to get past the override, which would come back to ScrollPanes
        // without end.
        pane->VViewSplitter::ScrollUserFrameBy({sameColumn ? step.x : 0, sameRow ? step.y : 0}, inRedraw);
    }
}

// ---- Columns and rows ----

// The last ones have the scroll bars.
std::array<int32_t, 2> VPaneSplitter::GetMinimumPaneExtents(VSplit inSplit, int32_t inBehind) const {
    const VSplittedPane& behind = *GetPanes(inSplit, inBehind)[0];
    // A vertical bar takes width from a column and a horizontal one height from a row. With a
    // minimum of 40 and a bar of 15 the answer is {40, 55}.
    const VScrollBar* bar = inSplit == kSideBySide ? behind.GetVerticalBar() : behind.GetHorizontalBar();
    return {fMinimumSize, fMinimumSize + (bar ? bar->GetThickness() : 0)};
}

// What belongs to the left or upper end, by split. Cut takes these from the second part.
constexpr std::array<std::array<VSidePlace, 4>, 2> kFirstSides{{
    {kTopLeftCorner, kLeftSideFrame, kBottomLeftCorner, kHorizontalBarStart},
    {kTopLeftCorner, kTopSideFrame, kTopRightCorner, kVerticalBarStart},
}};
// What belongs to the right or lower end. Cut takes these from the first part, and RemoveBar gives
// them back to the pane that stays.
constexpr std::array<std::array<VSidePlace, 4>, 2> kLastSides{{
    {kTopRightCorner, kRightSideFrame, kBottomRightCorner, kVerticalBarStart},
    {kBottomLeftCorner, kBottomSideFrame, kBottomRightCorner, kHorizontalBarStart},
}};

// A copy of each pane takes the first part. Both keep the side frames at their own end.
void VPaneSplitter::Cut(VSplittedPane& ioPane, VSplit inSplit) {
    auto& first = static_cast<VSplittedPane&>(*ioPane.Clone(*this, nullptr));
    fPanes.push_back(&first);
    // The original becomes the second part and the clone keeps the old index: cutting column 0
    // leaves the clone in 0 and the original in 1.
    ioPane.fIndexes[inSplit]++;
    // The last column or row keeps the scroll bar, so the first part gives up its own.
    inSplit == kSideBySide ? first.ShowVerticalBar(false) : first.ShowHorizontalBar(false);
    for (const VSidePlace place : kFirstSides[inSplit]) ioPane.SetSideFrame(place, nullptr);
    for (const VSidePlace place : kLastSides[inSplit]) first.SetSideFrame(place, nullptr);
}

bool VPaneSplitter::InsertBar(VSplit inSplit, int32_t inIndex, int32_t inLength, bool inFixed) {
    if (!VCHECK(inIndex >= 0 && inIndex < Count(inSplit))) return false;
    const int32_t length = FilterBarPosition(inSplit, inIndex, inLength), all = fSplits.GetLength(inSplit, inIndex);
    // A list of its own, because Cut appends to fPanes while these are gone through.
    const std::vector<VSplittedPane*> panes = GetPanes(inSplit, inIndex);
    // The second part needs at least one pixel: of 100, with a thickness of 6, a length of 93 is
    // accepted and 94 refused.
    const bool hasRoom = length > 0 && length + kSplitThickness < all && panes[0]->HasRoomFor(inSplit);
    if (!hasRoom || !panes[0]->GetUserFrame()) return false;

    std::vector<VPoint> places;
    for (const VSplittedPane* pane : panes) places.push_back(pane->GetUserFrame()->GetOrigin());
    // Done before the cut, to free an index. When column 0 of three is cut, 1 and 2 become 2 and
    // 3, and the originals then move to 1. The other way round they would be counted up twice.
    for (VSplittedPane* pane : fPanes)
        if (pane->fIndexes[inSplit] > inIndex) pane->fIndexes[inSplit]++;
    for (VSplittedPane* pane : panes) Cut(*pane, inSplit);

    fSplits.AddBar(inSplit, inIndex, length, inFixed);
    LayoutGrid(kRedrawLater);
    for (size_t i = 0; i < panes.size(); i++) { // what they show stays where it is
        const VPoint place = panes[i]->GetUserFrame()->GetOrigin();
        // The originals now start further right or down, and scrolling by the difference makes up
        // for it: an origin that went from 10 to 116 gives a step of 106. The base's version moves
        // just this pane, where ScrollPanes would move its neighbours once for each pane in the
        // list.
        panes[i]->VViewSplitter::ScrollUserFrameBy({place.x - places[i].x, place.y - places[i].y}, kRedrawLater);
    }
    return true;
}

// The first panes survive in either case; inKeepSecond only decides whether they take over the
// scroll position of the second ones.
void VPaneSplitter::RemoveBar(VSplit inSplit, int32_t inFirst, bool inKeepSecond) {
    if (!VCHECK(inFirst >= 0 && inFirst + 1 < Count(inSplit))) return;
    const std::vector<VSplittedPane*> kept = GetPanes(inSplit, inFirst), dropped = GetPanes(inSplit, inFirst + 1);
    for (VSplittedPane* pane : dropped) {
        const int32_t row = pane->fIndexes[!inSplit];
        // !inSplit is the other direction, so when a column goes the heir is the pane in the same
        // row. The search relies on the grid having no empty cells.
        VSplittedPane& heir = **std::ranges::find_if(kept, [&](auto* each) { return each->fIndexes[!inSplit] == row; });
        // Must come before Close, since it still reads the user frame, the bars and the side
        // frames of the pane that goes.
        heir.Inherit(*pane, kLastSides[inSplit], inKeepSecond);
        pane->Close();
        delete pane;
    }
    // Closes the gap: when the bar behind column 0 goes, column 2 becomes 1.
    for (VSplittedPane* pane : fPanes)
        if (pane->fIndexes[inSplit] > inFirst) pane->fIndexes[inSplit]--;
    fSplits.DeleteBar(inSplit, inFirst);
    LayoutGrid(kRedrawLater);
}

// From a neighbour that goes.
void VSplittedPane::Inherit(VSplittedPane& ioOther, std::span<const VSidePlace> inSides, bool inItsPosition) {
    if (VFocusMgr* manager = GetFocusManager()) manager->HandOver(ioOther, *GetUserFrame());
    if (inItsPosition) {
        const VPoint place = ioOther.GetUserFrame()->GetScrollOffset(), now = GetUserFrame()->GetScrollOffset();
        // With offsets of 50 here and 80 there the step is 30.
        VViewSplitter::ScrollUserFrameBy({place.x - now.x, place.y - now.y}, kRedrawLater);
    }
    for (const VSidePlace side : inSides) TakeSideFrame(ioOther, side);
    if (ioOther.GetHorizontalBar()) ShowHorizontalBar(true);
    if (ioOther.GetVerticalBar()) ShowVerticalBar(true);
}

void VPaneSplitter::MoveBar(VSplit inSplit, int32_t inFirst, int32_t inDistance) {
    if (!VCHECK(inFirst >= 0 && inFirst + 1 < Count(inSplit))) return;
    const int32_t before = fSplits.GetLength(inSplit, inFirst), both = before + fSplits.GetLength(inSplit, inFirst + 1);
    const int32_t first = FilterBarPosition(inSplit, inFirst, before + inDistance);
    const auto [least, leastBehind] = GetMinimumPaneExtents(inSplit, inFirst + 1);
    // A part dragged too small closes. With 400 for both, and minimums of 40 and 55, a first part
    // of 30 goes and the second's position is kept; at 350 only 50 are left behind, and the
    // first's position is kept.
    if (first < least) return RemoveBar(inSplit, inFirst, true);
    if (both - first < leastBehind) return RemoveBar(inSplit, inFirst);
    fSplits.MoveBar(inSplit, inFirst, first);
    LayoutGrid(kRedrawLater);
}

// ---- Layout ----

void VPaneSplitter::SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) {
    VView::SetSize(inWidth, inHeight, inRedraw);
    LayoutGrid(inRedraw);
}

void VPaneSplitter::LayoutGrid(VRedraw inRedraw) {
    // The lengths must fit the new size before LayoutPanes reads them.
    fSplits.Fit(kSideBySide, GetWidth());
    fSplits.Fit(kStacked, GetHeight());
    LayoutPanes(inRedraw);
    Redraw(inRedraw);
}

void VPaneSplitter::LayoutPanes(VRedraw inRedraw) {
    for (VSplittedPane* pane : fPanes) {
        const auto [column, row] = pane->fIndexes;
        pane->SetBoundsRect({fSplits.GetStart(kSideBySide, column), fSplits.GetStart(kStacked, row),
                             fSplits.GetLength(kSideBySide, column), fSplits.GetLength(kStacked, row)},
                            inRedraw);
    }
}

// ---- Splits: what the panes leave free ----

void VPaneSplitter::Draw(VPainter& ioPainter) {
    // Each bar lies just before the part it precedes, so the count starts at 1 and a single row
    // draws none.
    for (int32_t row = 1; row < Count(kStacked); row++)
        DrawFramedTextBoxInRect(ioPainter, kHorizontalSplitElement, kNormalState,
                                {0, fSplits.GetStart(kStacked, row) - kSplitThickness, GetWidth(), kSplitThickness});
    for (int32_t column = 1; column < Count(kSideBySide); column++)
        DrawFramedTextBoxInRect(
            ioPainter, kVerticalSplitElement, kNormalState,
            {fSplits.GetStart(kSideBySide, column) - kSplitThickness, 0, kSplitThickness, GetHeight()});
}

void VPaneSplitter::AdjustCursor(const VPoint& inPoint) {
    // The bars are gaps drawn by the grid and not frames with a cursor of their own, so the point
    // has to be looked up.
    const auto over = fSplits.FindBar(inPoint);
    gCursor->Set(!over ? VCursor::kArrow : over->split == kSideBySide ? VCursor::kMoveAcross : VCursor::kMoveDown);
}

bool VPaneSplitter::MouseDown(VClic& ioClick) {
    const auto over = fSplits.FindBar(ioClick);
    if (!over) return false;
    const auto [split, first] = *over;
    if (ioClick.IsDoubleClick()) {
        RemoveBar(split, first);
        return true;
    }
    // The bar may go from the start of the first part to the end of the second. With parts of 200
    // and 194 and a thickness of 6, it starts at 200, the end is 400 and the furthest place 394.
    const int32_t start = fSplits.GetStart(split, first + 1) - kSplitThickness;
    const int32_t end = start + kSplitThickness + fSplits.GetLength(split, first + 1);
    VSplitDragger dragger(*this, *this, ioClick, split, start, fSplits.GetStart(split, first), end - kSplitThickness);
    if (!dragger.Run()) return true;
    if (dragger.GetDistance()) MoveBar(split, first, dragger.GetDistance());
    // Reached after a completed drag even if the distance is zero, or if MoveBar has removed the
    // bar.
    BarDragFinished();
    return true;
}

} // namespace oldpack
