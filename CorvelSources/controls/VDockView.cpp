/*
 * Arranges bars along the four sides of a view, lets others float in windows of their own, and
 * gives what remains to a client view. Each side has an ordered list of bars, and each bar a home,
 * the side and place where it belongs. DockBar, FloatBar and TakeOut change the lists and mark the
 * arrangement as pending; ArrangeBars then places everything at once, when asked to or from
 * IdleTree. Its passes share the margins fTop, fBottom, fLeft and fRight, so their order matters.
 */
#include "controls/VDockView.h"

#include "controls/VClic.h"
#include "controls/VStatusBar.h"
#include "graphics/VPainter.h"
#include "system/VSystem.h"
#include "views/VTip.h"
#include "views/VWindow.h"

#include <algorithm>

namespace oldpack {

// How far two bars may lie over one another and still stand side by side, and how much of a bar always shows.
constexpr int32_t kOverlap = 16, kShown = 30;
constexpr int32_t kGrowBoxSize = 17;

// ---- The bars ----

// The window of a bar that floats. It is moved by its title, and closed by its box.
class VToolBarWindow : public VWindow {
public:
    VToolBarWindow(VDockView& inDock, VDockBar& inBar, const VRect& inPlace)
        : VWindow(&inDock, {.kind = platform::WindowKind::kFloating,
                            .title = inBar.GetTitle().CreateCFString(),
                            .bounds = inPlace.ToPlatform(),
                            .grows = false,
                            .over = inDock.GetParentWindow() ? inDock.GetParentWindow()->GetWindowRef() : 0}),
          bar(inBar) {
        SetFocusManager(inDock.GetFocusManager());
        SetLookKind(inDock.GetResolvedLook());
        // The bar becomes a child of the window and fills it; TakeOut gives it back to the dock.
        bar.SetParent(this);
        bar.SetBoundsRect({0, 0, inPlace.width, inPlace.height});
    }

    VDockBar& bar;

protected:
    void CloseRequested() override { // which may end this window
        // Both are taken from the member first, since it is gone once HideBar has ended this
        // window.
        VDockBar& closed = bar;
        VDockView& dock = closed.GetDock();
        dock.HideBar(closed);
        dock.ReceiveMessage(&dock, kFloatingBarClosed, closed.GetResourceID());
    }
};

VDockView::VDockView(VView* inParent) : VView(inParent) {}
VDockView::VDockView(VView* inParent, const VRect& inBounds) : VView(inParent, inBounds) {}
VDockView::~VDockView() { fFloaters.clear(); }

void VDockView::Close() {
    BarsOf(kFloatingBar).clear();
    fFloaters.clear();
    VView::Close();
}

void VDockView::TakeOut(VDockBar& inBar) {
    std::erase(BarsOf(inBar.GetDockSide()), &inBar);
    // A docked bar has no window, and leaving its list is enough.
    if (!std::exchange(inBar.fFloats, false)) return;
    const auto window = std::ranges::find_if(fFloaters, [&](const auto& floater) { return &floater->bar == &inBar; });
    // Held until the end of the function, so that the window goes only when the bar has its old
    // parent again.
    const std::unique_ptr<VToolBarWindow> closed = std::move(*window); // after the bar has left it
    fFloaters.erase(window);
    inBar.SetParent(this);
}

void VDockView::DockBar(VDockBar& inBar, VDockSide inSide, int32_t inX, int32_t inY, bool inArrange) {
    if (inSide == kFloatingBar) {
        FloatBar(inBar, inX, inY);
        KeepOnScreen(inBar, {inX, inY});
        // GetHome gives the window's place only for a bar whose side is kFloatingBar, so the side
        // comes first. The place is read after KeepOnScreen may have moved it.
        inBar.fSide = kFloatingBar;
        inBar.fHome = inBar.GetHome();
        inBar.fWasMoved = true;
        return;
    }
    TakeOut(inBar);
    const bool atEnd = inX == kAtEnd && inY == kAtEnd;
    const VPoint size = inBar.Measure(inSide);
    const VRect place(atEnd ? 0 : inX, atEnd ? 0 : inY, size.x, size.y);
    inBar.fSide = inSide;
    inBar.fHome = {place.left, place.top};
    inBar.fWasMoved = true;
    inBar.SetBoundsRect(place);
    Bars& bars = BarsOf(inSide);
    // Looks only at the distance from the edge of the dock, so a bar goes behind those of its own
    // row and before the first that lies further in. With left edges at 0, 0 and 30 on the left
    // side, a new bar at 0 becomes the third. On the right and at the bottom the outer edges are
    // compared, as bars there differ in size towards the middle.
    const auto before = std::ranges::find_if(bars, [&](const VDockBar* bar) {
        const VRect other(bar->fHome.x, bar->fHome.y, bar->GetWidth(), bar->GetHeight());
        switch (inSide) {
        case kLeftSide: return other.left > place.left;
        case kTopSide: return other.top > place.top;
        case kRightSide: return other.GetRight() < place.GetRight();
        default: return other.GetBottom() < place.GetBottom();
        }
    });
    bars.insert(atEnd ? bars.end() : before, &inBar);
    // Without inArrange, IdleTree does it later, so several bars can be docked for one
    // arrangement.
    fArrangementPending = true;
    if (inArrange) ArrangeBars();
}

void VDockView::DockBarAgain(VDockBar& inBar) {
    // A bar at home on the desktop has no docked place to go back to, and goes to the end of the
    // top side.
    if (inBar.fSide == kFloatingBar) return DockBar(inBar, kTopSide, kAtEnd, kAtEnd, false);
    DockBar(inBar, inBar.fSide, inBar.fHome.x, inBar.fHome.y, false);
}

void VDockView::HideBar(VDockBar& inBar) {
    // A bar that floats away from its docked home returns there first, so that it will reappear in
    // the dock.
    if (inBar.GetDockSide() != inBar.fSide) DockBarAgain(inBar);
    ShowBar(inBar, false);
}

// Leaves fSide and fHome alone, so that a bar pulled out of the dock still knows where it was;
// DockBar changes them if the bar is to live on the desktop.
void VDockView::FloatBar(VDockBar& inBar, int32_t inX, int32_t inY) {
    TakeOut(inBar);
    const VPoint size = inBar.Measure(kFloatingBar);
    inBar.fFloats = true;
    fFloaters.push_back(std::make_unique<VToolBarWindow>(*this, inBar, VRect(inX, inY, size.x, size.y)));
    BarsOf(kFloatingBar).push_back(&inBar); // now that it has left the dock view
    ShowFloatingBars(fShowsFloaters);
    fArrangementPending = true;
}

// With its title, by which it can be moved again.
void VDockView::KeepOnScreen(VDockBar& ioBar, const VPoint& inNear) {
    constexpr int32_t margin = 5, title = 28;
    VWindow& window = *ioBar.GetParentWindow();
    const VRect screen = gSystem->GetDeviceAtPoint(inNear);
    const VRect& bounds = window.GetBounds();
    // The outer limit wins, so a bar too large for the screen keeps its left and upper edges in
    // sight. On a screen from 0 to 1000, a bar 200 wide at 950 moves to 1000 - 5 - 200 = 795.
    window.SetPosition(std::max(std::min(bounds.left, screen.GetRight() - margin - bounds.width), screen.left + margin),
                       std::max(std::min(bounds.top, screen.GetBottom() - margin - bounds.height), screen.top + title),
                       kNoRedraw);
}

void VDockView::UndockBar(VDockBar& inBar, bool inArrange) {
    inBar.Redraw(kRedrawLater);
    // The bar stays a child of the dock with its old home, but stands in no list until it is
    // docked or floated again.
    TakeOut(inBar);
    fArrangementPending = true;
    if (inArrange) ArrangeBars();
}

void VDockView::ShowBar(VDockBar& inBar, bool inShow) {
    if (inBar.IsVisible() == inShow) return;
    gTip->Hide(); // it may be about that bar
    inBar.SetVisible(inShow);
    ShowFloatingBars(fShowsFloaters);
    fArrangementPending = true;
    ReceiveMessage(this, kBarsChanged, 0);
}

void VDockView::ShowStatusBar(bool inShow) {
    if (!fStatusBar || fStatusBar->IsVisible() == inShow) return;
    fStatusBar->SetVisible(inShow);
    fArrangementPending = true;
    ReceiveMessage(this, kBarsChanged, 0);
}

void VDockView::ShowFloatingBars(bool inShow) {
    // Remembered as a wish: a window shows only if the dock and its bar do too. Others pass the
    // same value again to apply it after one of those has changed.
    fShowsFloaters = inShow;
    for (const auto& floater : fFloaters) floater->SetVisible(inShow && IsShown() && floater->bar.IsVisible());
}

void VDockView::FloatBarsAgain() {
    // Goes through a copy, since FloatBar takes each bar out of the list and puts it back. The new
    // windows take title, look and window below from the dock as it is now.
    for (VDockBar* bar : Bars(BarsOf(kFloatingBar))) {
        const VPoint place = bar->GetParentWindow()->GetWindowPosition();
        FloatBar(*bar, place.x, place.y);
    }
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
    // Each list is searched, and a bar that was found leaves a gap for the next arrangement to
    // close.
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

void VDockView::SetStatusBar(VStatusBar* inBar) {
    if (inBar == fStatusBar) return;
    End(fStatusBar);
    // Set only after the old one has ended, as RemoveChild clears this pointer when the bar it
    // names goes away.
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
    // Stays pending while hidden; SetHidden or IdleTree makes up for it.
    if (!IsShown()) return;
    fArrangementPending = false;
    int32_t growBox = HasGrowBox() ? kGrowBoxSize : 0;
    fTop = fBottom = fLeft = fRight = fStatusHeight = 0;
    if (fStatusBar && fStatusBar->IsVisible()) {
        // The status bar takes the corner itself, so the other bars needn't keep clear of the grow
        // box.
        growBox = 0;
        fBottom = fStatusHeight = fStatusBar->GetHeight();
        fStatusBar->SetBoundsRect({0, GetHeight() - fStatusHeight, GetWidth(), fStatusHeight});
    }
    // Top and bottom come first, because the bars at the left and right have to fit between fTop
    // and fBottom.
    ArrangeTop();
    ArrangeBottom(growBox);
    ArrangeLeft();
    ArrangeRight(growBox);

    for (const VDockSide side : {kLeftSide, kRightSide, kTopSide, kBottomSide})
        for (VDockBar* bar : BarsOf(side)) MoveToTop(*bar);
    // Raised last, so that the status bar lies over the others.
    if (fStatusBar) MoveToTop(*fStatusBar);
    LayOutClientView();
    Redraw(kRedrawLater);
}

// A hidden bar goes along with the one before it, so that it will be sorted behind that.
void VDockView::KeepOrder(VDockBar& ioBar, const VPoint& inSize, const VRect& inBefore) {
    if (inBefore.IsEmpty()) return;
    switch (ioBar.fSide) {
    case kLeftSide: ioBar.fHome.x = inBefore.left; return;
    case kTopSide: ioBar.fHome.y = inBefore.top; return;
    // Bars on this side are sorted by their right edges: behind one that ends at 800, a hidden bar
    // 60 wide gets 740.
    case kRightSide: ioBar.fHome.x = inBefore.GetRight() - inSize.x; return;
    default: ioBar.fHome.y = inBefore.GetBottom() - inSize.y;
    }
}

// Places the shown bars of a side one after the other: where inPlace puts each, and away from those before it. One that
// reaches beyond the end of its side becomes shorter.
template <typename Place, typename Avoid, typename Note>
void VDockView::Arrange(VDockSide inSide, Place inPlace, Avoid inAvoid, Note inNote) {
    const bool stands = StandsUpright(inSide);
    const int32_t end = stands ? GetHeight() - fBottom : GetWidth();
    std::vector<VRect> placed;
    for (VDockBar* bar : BarsOf(inSide)) {
        const VPoint size = bar->Measure(inSide);
        if (!bar->IsVisible()) {
            KeepOrder(*bar, size, placed.empty() ? VRect() : placed.back());
            continue;
        }
        VRect place(bar->fHome.x, bar->fHome.y, size.x, size.y);
        int32_t& start = stands ? place.top : place.left;
        int32_t& length = stands ? place.height : place.width;
        // One that is longer than its side gets all of it, from the beginning.
        if (length >= end) start = 0, length = end;
        inPlace(place);
        // Moving away from one bar may bring it upon the next, so each test uses the place as it
        // is by then.
        for (const VRect& earlier : placed)
            if (earlier.Intersects(place)) inAvoid(place, earlier);
        // On a side 500 long, a bar of 100 that starts at 450 keeps 50.
        length = std::max(std::min(length, end - start), 0);
        // Only the row or column goes back into the home. The place along the side stays as it was
        // asked for, so a bar pushed aside in a narrow window returns when there is room.
        bar->SetBoundsRect(place);
        (stands ? bar->fHome.x : bar->fHome.y) = stands ? place.left : place.top;
        placed.push_back(place);
        inNote(place);
    }
}

// In a row, a bar goes behind the one that it touches with its beginning.
static bool GoesBehind(VRect& ioPlace, const VRect& inEarlier) {
    // An earlier bar that ends at 200 lets one at 190 follow at 201, for 200 is less than 206; one
    // at 150 overlaps too far and has to take another row.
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
    // The upper edge of the row reached so far; later bars don't go back above it.
    int32_t row = 0;
    Arrange(
        kTopSide, [&](VRect& place) { place.SetPosition(std::max(std::min(place.left, GetWidth() - kShown), 0), row); },
        [](VRect& place, const VRect& earlier) {
            // The next row begins right below the bar that was in the way.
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
        kBottomSide,
        [&](VRect& place) {
            // A grow box keeps the whole bar to its left: in a width of 600, with a box of 17, a
            // bar of 200 starts at 383 at most. Otherwise it may reach over the end, as long as 30
            // of it show.
            const int32_t furthest = GetWidth() - (inGrowBox ? inGrowBox + place.width : kShown);
            place.SetPosition(std::max(std::min(place.left, furthest), 0), GetHeight() - row - place.height);
        },
        [](VRect& place, const VRect& earlier) {
            if (!GoesBehind(place, earlier)) place.top = earlier.top - place.height;
        },
        [&](const VRect& place) {
            // Has begun with the height of the status bar, so it covers both.
            fBottom = std::max(fBottom, GetHeight() - place.top);
            row = std::max(row, GetHeight() - place.GetBottom());
        });
}

int32_t VDockView::KeepInHeight(int32_t inY) const {
    // fTop wins if there is too little room. In a height of 400 with 40 taken at the bottom, a bar
    // starts at 330 at the lowest.
    return std::max(std::min(inY, GetHeight() - fBottom - kShown), fTop);
}

void VDockView::ArrangeLeft() {
    int32_t column = 0;
    Arrange(
        kLeftSide, [&](VRect& place) { place.SetPosition(column, KeepInHeight(place.top)); },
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
        kRightSide,
        [&](VRect& place) {
            int32_t top = place.top;
            // With anything at the bottom, the bars end above the corner anyway.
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
    // In a dock smaller than its bars the client becomes empty, not negative.
    return {fLeft, fTop, std::max(GetWidth() - fLeft - fRight, 0), std::max(GetHeight() - fTop - fBottom, 0)};
}

void VDockView::LayOutClientView() {
    if (fClientView) fClientView->SetBoundsRect(GetClientRect());
}

void VDockView::SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) {
    VView::SetSize(inWidth, inHeight, kNoRedraw);
    ArrangeBars();
    Redraw(inRedraw);
}

void VDockView::SetHidden(bool inHidden) {
    VView::SetHidden(inHidden);
    ShowFloatingBars(fShowsFloaters);
    // Makes up for arrangements that were put off while the dock was hidden.
    if (fArrangementPending) ArrangeBars();
}

void VDockView::IdleTree(bool inPrepare) {
    const VFrameRef self(*this);
    VView::IdleTree(inPrepare);
    std::vector<VFrameRef> floaters;
    // Gathered as references first, since the idle call of one window may end others or the dock
    // itself.
    for (size_t i = 0; self.Get() && i < fFloaters.size(); i++) floaters.emplace_back(*fFloaters[i]);
    for (const VFrameRef& floater : floaters)
        if (floater.Get()) floater.Get()->IdleTree(inPrepare);
    if (self.Get() && fArrangementPending) ArrangeBars();
}

bool VDockView::DispatchClick(VClic& ioClick) {
    const VFrameRef self(*this);
    if (!ioClick.IsUp())
        for (VDockBar* bar : GetBars()) bar->PressedElsewhere();
    // If that has ended the dock, the click counts as handled.
    return !self.Get() || VView::DispatchClick(ioClick);
}

void VDockView::Draw(VPainter& ioPainter) {
    if (!fHasBackground) return;
    DrawFramedTextBox(ioPainter, kBackgroundElement, kNormalState);
    if (!CountBars()) {
        DrawFramedTextBox(ioPainter, kSunkenElement, kNormalState);
    } else {
        const VRect client = GetClientRect();
        DrawFramedTextBoxInRect(ioPainter, kEditFieldElement, kNormalState, client);
    }
    // A line between the lower bars and the status bar, needed only if there are such bars; it
    // runs 2 beyond either edge.
    if (fBottom != fStatusHeight)
        DrawFramedTextBoxInRect(ioPainter, kSeparatorElement, kNormalState,
                                {-2, GetHeight() - fStatusHeight, GetWidth() + 4, 0});
}

} // namespace oldpack
