#include "controls/VDockView.h"

#include "graphics/VPainter.h"

#include <algorithm>

namespace oldpack {

// How far two bars may lie over one another and still stand side by side, and how much of a bar always shows.
constexpr int32_t kOverlap = 16, kShown = 30;
constexpr int32_t kGrowBoxSize = 17;

// ---- The bars ----

void VDockView::DockBar(VDockBar& inBar, VDockSide inSide, int32_t inX, int32_t inY, bool inArrange) {
    Bars& bars = BarsOf(inSide);
    auto before = bars.end();
    if (inSide == kFloatingBar) {
        inBar.Float(inX, inY);
    } else {
        inBar.SetDockSide(inSide);
        inBar.FitToSide();
        const bool atEnd = inX == kAtEnd && inY == kAtEnd;
        inBar.SetPosition(atEnd ? 0 : inX, atEnd ? 0 : inY, kRedrawLater);
        const VRect& place = inBar.GetBounds();
        if (!atEnd)
            before = std::ranges::find_if(bars, [&](const VDockBar* bar) {
                const VRect& other = bar->GetBounds();
                switch (inSide) {
                case kLeftSide: return other.left > place.left;
                case kTopSide: return other.top > place.top;
                case kRightSide: return other.GetRight() < place.GetRight();
                default: return other.GetBottom() < place.GetBottom();
                }
            });
    }
    bars.insert(before, &inBar);
    fArrangementPending = true;
    if (inArrange) ArrangeBars();
}

void VDockView::UndockBar(VDockBar& inBar, bool inArrange) {
    inBar.Redraw(kRedrawLater);
    if (inBar.GetDockSide() == kFloatingBar) inBar.CloseFloatingWindow();
    std::erase(BarsOf(inBar.GetDockSide()), &inBar);
    fArrangementPending = true;
    if (inArrange) ArrangeBars();
}

std::vector<VDockBar*> VDockView::GetBars() const {
    Bars all;
    for (const VDockSide side : {kTopSide, kBottomSide, kLeftSide, kRightSide, kFloatingBar})
        all.insert(all.end(), fBars[side].begin(), fBars[side].end());
    return all;
}

VDockBar* VDockView::FindBar(int32_t inResourceID) const {
    const Bars bars = GetBars();
    const auto found = std::ranges::find(bars, inResourceID, &VDockBar::GetResourceID);
    return found == bars.end() ? nullptr : *found;
}

// Whoever ends a bar or the client view doesn't have to tell.
void VDockView::RemoveChild(VFrame& inChild) {
    for (Bars& bars : fBars) fArrangementPending |= std::erase(bars, &inChild) > 0;
    if (fStatusBar == &inChild) fStatusBar = nullptr;
    if (fClientView == &inChild) fClientView = nullptr;
    VView::RemoveChild(inChild);
}

static void End(VFrame* inFrame) {
    if (!inFrame) return;
    inFrame->Close();
    delete inFrame;
}

void VDockView::SetStatusBar(VDockBar* inBar) {
    if (inBar == fStatusBar) return;
    End(fStatusBar);
    fStatusBar = inBar;
    ArrangeBars();
}

void VDockView::SetClientView(VFrame* inView) {
    if (inView == fClientView) return;
    End(fClientView);
    fClientView = inView;
    LayOutClientView();
}

// ---- Arranging ----

void VDockView::ArrangeBars() {
    fArrangementPending = true;
    if (!IsShown()) return;
    fArrangementPending = false;
    int32_t growBox = HasGrowBox() ? kGrowBoxSize : 0;
    fTop = fBottom = fLeft = fRight = fStatusHeight = 0;
    if (fStatusBar && fStatusBar->IsVisible()) {
        growBox = 0;
        fBottom = fStatusHeight = fStatusBar->GetHeight();
        fStatusBar->MoveAndResize({0, GetHeight() - fStatusHeight, GetWidth(), fStatusHeight});
    }
    ArrangeTop();
    ArrangeBottom(growBox);
    ArrangeLeft();
    ArrangeRight(growBox);

    for (const VDockSide side : {kLeftSide, kRightSide, kTopSide, kBottomSide})
        for (VDockBar* bar : BarsOf(side)) MoveToTop(*bar);
    if (fStatusBar) MoveToTop(*fStatusBar);
    LayOutClientView();
    Redraw(kRedrawLater);
}

// Places the shown bars of a side one after the other: where inPlace puts each, and away from those before it.
template <typename Place, typename Avoid, typename Note>
static void Arrange(const std::vector<VDockBar*>& inBars, Place inPlace, Avoid inAvoid, Note inNote) {
    std::vector<VDockBar*> placed;
    for (VDockBar* bar : inBars) {
        if (!bar->IsVisible()) continue;
        VRect place = bar->GetBounds();
        inPlace(place);
        for (const VDockBar* earlier : placed)
            if (earlier->GetBounds().Intersects(place)) inAvoid(place, earlier->GetBounds());
        bar->SetPosition(place.left, place.top, kRedrawLater);
        placed.push_back(bar);
        inNote(place);
    }
}

// In a row, a bar goes behind the one that it touches with its beginning.
static bool GoesBehind(VRect& ioPlace, const VRect& inEarlier) {
    const bool goes = inEarlier.GetRight() < ioPlace.left + kOverlap;
    if (goes) ioPlace.left = inEarlier.GetRight() + 1;
    return goes;
}

static bool GoesBelow(VRect& ioPlace, const VRect& inEarlier) {
    const bool goes = inEarlier.GetBottom() < ioPlace.top + kOverlap;
    if (goes) ioPlace.top = inEarlier.GetBottom() + 1;
    return goes;
}

void VDockView::ArrangeTop() {
    int32_t row = 0;
    Arrange(
        BarsOf(kTopSide),
        [&](VRect& place) { place.SetPosition(std::max(std::min(place.left, GetWidth() - kShown), 0), row); },
        [](VRect& place, const VRect& earlier) {
            if (!GoesBehind(place, earlier)) place.top = earlier.GetBottom();
        },
        [&](const VRect& place) {
            fTop = std::max(fTop, place.GetBottom());
            row = std::max(row, place.top);
        });
}

void VDockView::ArrangeBottom(int32_t inGrowBox) {
    int32_t row = fStatusHeight; // from the bottom edge
    Arrange(
        BarsOf(kBottomSide),
        [&](VRect& place) {
            const int32_t furthest = GetWidth() - (inGrowBox ? inGrowBox + place.width : kShown);
            place.SetPosition(std::max(std::min(place.left, furthest), 0), GetHeight() - row - place.height);
        },
        [](VRect& place, const VRect& earlier) {
            if (!GoesBehind(place, earlier)) place.top = earlier.top - place.height;
        },
        [&](const VRect& place) {
            fBottom = std::max(fBottom, GetHeight() - place.top);
            row = std::max(row, GetHeight() - place.GetBottom());
        });
}

int32_t VDockView::KeepInHeight(int32_t inY) const {
    return std::max(std::min(inY, GetHeight() - fBottom - kShown), fTop);
}

void VDockView::ArrangeLeft() {
    int32_t column = 0;
    Arrange(
        BarsOf(kLeftSide), [&](VRect& place) { place.SetPosition(column, KeepInHeight(place.top)); },
        [](VRect& place, const VRect& earlier) {
            if (!GoesBelow(place, earlier)) place.left = earlier.GetRight();
        },
        [&](const VRect& place) {
            fLeft = std::max(fLeft, place.GetRight());
            column = std::max(column, place.left);
        });
}

void VDockView::ArrangeRight(int32_t inGrowBox) {
    int32_t column = 0; // from the right edge
    Arrange(
        BarsOf(kRightSide),
        [&](VRect& place) {
            int32_t top = place.top;
            if (inGrowBox && !fBottom) top = std::min(top, GetHeight() - inGrowBox - place.height);
            place.SetPosition(GetWidth() - column - place.width, KeepInHeight(top));
        },
        [](VRect& place, const VRect& earlier) {
            if (!GoesBelow(place, earlier)) place.left = earlier.left - place.width;
        },
        [&](const VRect& place) {
            fRight = std::max(fRight, GetWidth() - place.left);
            column = std::max(column, GetWidth() - place.GetRight());
        });
}

VRect VDockView::GetClientRect() const {
    return {fLeft, fTop, std::max(GetWidth() - fLeft - fRight, 0), std::max(GetHeight() - fTop - fBottom, 0)};
}

void VDockView::LayOutClientView() {
    if (fClientView) fClientView->MoveAndResize(GetClientRect());
}

void VDockView::SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) {
    VView::SetSize(inWidth, inHeight, kNoRedraw);
    ArrangeBars();
    Redraw(inRedraw);
}

void VDockView::SetHidden(bool inHidden) {
    VView::SetHidden(inHidden);
    if (fArrangementPending) ArrangeBars();
}

void VDockView::IdleTree(bool inPrepare) {
    const VFrameRef self(*this);
    VView::IdleTree(inPrepare);
    if (self.Get() && fArrangementPending) ArrangeBars();
}

void VDockView::Draw(VPainter& ioPainter) {
    if (!fHasBackground) return;
    for (const VLookElement element : {kBackgroundElement, kSunkenElement})
        ioPainter.DrawFramedTextBox(element, kNormalState, 0, 0, GetWidth(), GetHeight());
    if (CountBars()) {
        const VRect client = GetClientRect();
        ioPainter.DrawFramedTextBox(kEditFieldElement, kNormalState, client.left, client.top, client.width,
                                    client.height);
    }
    if (fBottom != fStatusHeight)
        ioPainter.DrawFramedTextBox(kSeparatorElement, kNormalState, -2, GetHeight() - fStatusHeight, GetWidth() + 4,
                                    0);
}

} // namespace oldpack
