/*
 * Surrounds a scrolled frame with side frames and corners and can split the whole in two. A split
 * view keeps no content itself: everything moves into a first pane, a copy of that becomes the
 * second, and a pane is a splitter that can be split again. Undoing the split drops one pane and
 * takes back the content of the other. Pointers to children are cleared when a child leaves, so a
 * layout pass does not meet a deleted frame.
 */
#include "views/VViewSplitter.h"

#include "controls/VFocusMgr.h"

#include <algorithm>

namespace oldpack {

VViewSplitter::VViewSplitter(VView* inParent, VScrollBars inBars) : VViewScroller(inParent, inBars) {
    fCornerRules.fill(VCornerRule::kWithBoth);
}

// ---- Side frames ----

void VViewSplitter::SetSideFrame(VSidePlace inPlace, VFrame* inFrame) {
    // The slot is filled before the old frame closes, so the old pointer is no longer found there.
    // The splitter owns the frame it is given; null just empties the place.
    VFrame* old = std::exchange(fSides[inPlace], inFrame);
    if (old == inFrame) return;
    if (old) {
        old->Close();
        delete old;
    }
    if (inFrame) inFrame->SetParent(this);
    LayoutBars();
}

void VViewSplitter::TakeSideFrame(VViewSplitter& ioOther, VSidePlace inPlace) {
    // The other splitter's slot is emptied before the frame gets its new parent. If there was no
    // frame, the place here keeps what it has.
    if (VFrame* frame = std::exchange(ioOther.fSides[inPlace], nullptr)) SetSideFrame(inPlace, frame);
}

void VViewSplitter::ShowSideFrame(VSidePlace inPlace, bool inShow) {
    VFrame* frame = fSides[inPlace];
    if (!frame || frame->IsVisible() == inShow) return;
    frame->SetVisible(inShow);
    LayoutBars();
}

void VViewSplitter::SetCornerRule(VSidePlace inCorner, VCornerRule inRule) {
    VCornerRule& rule = fCornerRules[size_t(inCorner - kTopLeftCorner)];
    if (std::exchange(rule, inRule) != inRule) LayoutBars();
}

// ---- Split areas ----

void VViewSplitter::ShowSplitArea(VSplit inSplit, bool inShow) {
    if (IsSplit())
        for (VViewSplitter* pane : fPanes) pane->ShowSplitArea(inSplit, inShow);
    if (std::exchange(fWantsSplitArea[inSplit], inShow) != inShow) LayoutBars();
}

void VViewSplitter::SetMinimumPaneSize(int32_t inWidth, int32_t inHeight) {
    fMinimumSize = {inWidth, inHeight};
    LayoutBars();
}

bool VViewSplitter::HasRoomFor(VSplit inSplit) const {
    // Both halves must reach the smallest size: with a minimum of 100, the extent must be at least
    // 200 plus the bar.
    return (GetExtent(inSplit) - kSplitThickness) / 2 >= fMinimumSize[inSplit];
}

void VViewSplitter::ShowHorizontalBar(bool inShow) {
    if (!IsSplit()) return VViewScroller::ShowHorizontalBar(inShow);
    for (VViewSplitter* pane : fPanes) pane->ShowHorizontalBar(inShow);
}

void VViewSplitter::ShowVerticalBar(bool inShow) {
    if (!IsSplit()) return VViewScroller::ShowVerticalBar(inShow);
    for (VViewSplitter* pane : fPanes) pane->ShowVerticalBar(inShow);
}

void VViewSplitter::RemoveChild(VFrame& inChild) {
    VViewScroller::RemoveChild(inChild);
    const auto forget = [&](auto& place) {
        if (place == &inChild) place = nullptr;
    };
    std::ranges::for_each(fSides, forget);
    std::ranges::for_each(fSplitAreas, forget);
    std::ranges::for_each(fPanes, forget);
    forget(fSplitBar);
}

// ---- Splitting ----

// Takes everything out of a splitter and leaves it empty. Its handles belong to it and are made anew.
void VViewSplitter::TakeOver(VViewSplitter& ioOther) {
    // This splitter must be empty, as its slots are overwritten without deleting what they held.
    // The other one's slot is cleared before the frame changes its parent.
    const auto take = [this](auto*& ioFrom, auto*& outTo) {
        outTo = std::exchange(ioFrom, nullptr);
        if (outTo) outTo->SetParent(this);
    };
    for (size_t place = 0; place < fSides.size(); place++) take(ioOther.fSides[place], fSides[place]);
    for (size_t pane = 0; pane < fPanes.size(); pane++) take(ioOther.fPanes[pane], fPanes[pane]);
    fSplit = ioOther.fSplit;
    fShare = ioOther.fShare;
    // This speaks of the panes just moved in, so a split inside a pane survives and gets a new bar
    // here.
    if (IsSplit()) fSplitBar = new VSplitBar(*this, fSplit);
    if (VScrolledView* frame = ioOther.ReleaseUserFrame()) Adopt(*frame);
    // The settings include which bars there are, so they are copied before the other splitter
    // loses its bars.
    CopySettings(ioOther);
    ioOther.SetBars(kNoBars);
    for (VSplitArea*& area : ioOther.fSplitAreas) delete std::exchange(area, nullptr);
}

void VViewSplitter::CopySettings(const VViewSplitter& inOther) {
    fCornerRules = inOther.fCornerRules;
    fWantsSplitArea = inOther.fWantsSplitArea;
    fMinimumSize = inOther.fMinimumSize;
    SetBars(inOther.GetBars());
}

// The first takes everything, the second is its copy.
void VViewSplitter::CreatePanes() {
    VViewSplitter& first = Make<VViewSplitter>(kNoBars);
    // The first pane must have taken the content before it is cloned, or the second would be an
    // empty copy.
    first.TakeOver(*this);
    fPanes = {&first, static_cast<VViewSplitter*>(first.Clone(*this, nullptr))};
}

bool VViewSplitter::Split(VSplit inSplit, int32_t inPosition) {
    if (IsSplit() || !GetUserFrame() || inPosition < 0 || !HasRoomFor(inSplit)) return false;
    CreatePanes();
    fSplit = inSplit;
    fSplitBar = new VSplitBar(*this, inSplit);
    // Placing needs the panes and fSplit, and the frame size read below is right once the panes
    // are laid out.
    PlaceSplit(inPosition);

    // The second pane goes on where the first one ends.
    const VScrolledView& shown = *fPanes[0]->GetUserFrame();
    // With a first frame 300 wide, the second is scrolled 300 further, as far as its limit allows.
    fPanes[1]->ScrollUserFrameBy(inSplit == kSideBySide ? VPoint(shown.GetWidth(), 0) : VPoint(0, shown.GetHeight()),
                                 kRedrawLater);
    fPanes[1]->ActivateTree(IsWindowActive());
    return true;
}

void VViewSplitter::Unsplit(bool inKeepSecond) {
    if (!IsSplit()) return;
    // The pane slots are emptied first, so this view no longer counts as split and is empty when
    // TakeOver fills it.
    VViewSplitter* const kept = std::exchange(fPanes[inKeepSecond], nullptr);
    VViewSplitter* const dropped = std::exchange(fPanes[!inKeepSecond], nullptr);
    delete std::exchange(fSplitBar, nullptr);
    // The focus moves on while the dropped pane still exists, since the manager is handed a
    // reference to it.
    if (VFocusMgr* manager = GetFocusManager()) manager->HandOver(*dropped, *kept->GetFirstUserFrame());
    dropped->Close();
    delete dropped;
    TakeOver(*kept);
    delete kept;
    LayoutBars();
    Redraw(kRedrawNow);
}

// Puts the split there, as near as the panes' smallest sizes allow.
void VViewSplitter::PlaceSplit(int32_t inPosition) {
    // The room is at least 1 because the share is divided by it.
    const int32_t room = std::max(GetExtent(fSplit) - kSplitThickness, 1), smallest = fMinimumSize[fSplit];
    // Where the room cannot hold two smallest panes, both limits meet in the middle, so the lower
    // one does not pass the upper. A room of 300 with a minimum of 100 allows 100 to 200; with a
    // minimum of 200 it allows just 150.
    const int32_t position = std::clamp(inPosition, std::min(smallest, room / 2), std::max(room - smallest, room / 2));
    // Kept as a share, so the split holds its proportion when the view is resized.
    fShare = double(position) / room;
    LayoutBars();
}

void VViewSplitter::MoveSplitBar(int32_t inDistance) {
    if (!IsSplit()) return;
    PlaceSplit(fPanes[0]->GetExtent(fSplit) + inDistance);
    Redraw(kRedrawNow);
}

VScrolledView* VViewSplitter::GetFirstUserFrame() const {
    // Goes down through the first panes until one is not split.
    return IsSplit() ? fPanes[0]->GetFirstUserFrame() : GetUserFrame();
}

VScrolledView* VViewSplitter::GetFocusedUserFrame() const {
    if (!IsSplit()) return GetUserFrame() && GetUserFrame()->HasFocus() ? GetUserFrame() : nullptr;
    VScrolledView* found = fPanes[0]->GetFocusedUserFrame();
    return found ? found : fPanes[1]->GetFocusedUserFrame();
}

// ---- Handles ----

void VViewSplitter::DragSplitArea(VSplitArea& inArea, const VClic& inClick) {
    constexpr int32_t least = 5;
    const VSplit split = inArea.GetSplit();
    const int32_t start = split == kSideBySide ? inArea.GetBounds().left : inArea.GetBounds().top;
    VSplitDragger dragger(*this, inArea, inClick, split, start, 0, GetExtent(split) - kSplitThickness);
    // A drag of 5 or less, or one backwards, does nothing. Splitting deletes inArea along with the
    // old handles, so nothing may use it after this call.
    if (dragger.Run() && dragger.GetDistance() > least) Split(split, start + dragger.GetDistance());
}

// Pushed against an edge, a pane disappears.
void VViewSplitter::DragSplitBar(VSplitBar& inBar, const VClic& inClick) {
    constexpr int32_t smallest = 16;
    const int32_t start = fPanes[0]->GetExtent(fSplit);
    VSplitDragger dragger(*this, inBar, inClick, fSplit, start, 0, GetExtent(fSplit) - kSplitThickness);
    if (!dragger.Run() || !dragger.GetDistance()) return;
    const int32_t first = start + dragger.GetDistance();
    const int32_t second = GetExtent(fSplit) - kSplitThickness - first;
    const VViewSplitter& last = *fPanes[1];
    const int32_t bar = fSplit == kSideBySide ? last.GetBarWidth() : last.GetBarHeight();
    // The direction tells which pane to keep: dragging the bar from 200 back to 10 drops the first
    // and keeps the second. The second pane must also have room for its scroll bar. Unsplit
    // deletes inBar, so the method returns at once.
    if (first < smallest || second < smallest + bar) return Unsplit(dragger.GetDistance() < 0);
    MoveSplitBar(dragger.GetDistance());
}

// ---- Copies ----

VFrame* VViewSplitter::Clone(VView& inParent, VPainter* inPainter) const {
    VViewSplitter& copy = inParent.Make<VViewSplitter>(kNoBars);
    copy.CopyFrom(*this, inPainter);
    return &copy;
}

// Without a view's children: bars and handles are its own.
void VViewSplitter::CopyFrom(const VFrame& inSource, VPainter* inPainter) {
    // The frame's part is copied directly, because VView::CopyFrom would also clone the bars and
    // handles as children.
    VFrame::CopyFrom(inSource, inPainter);
    const auto& source = static_cast<const VViewSplitter&>(inSource);
    CopySettings(source);
    if (source.GetUserFrame())
        SetUserFrame(static_cast<VScrolledView*>(source.GetUserFrame()->Clone(*this, inPainter)));
    // Places already filled here are left alone. The clones go straight into their slots, so one
    // layout at the end does for them together.
    for (size_t place = 0; place < fSides.size(); place++)
        if (source.fSides[place] && !fSides[place]) fSides[place] = source.fSides[place]->Clone(*this, inPainter);
    LayoutBars();
}

} // namespace oldpack
