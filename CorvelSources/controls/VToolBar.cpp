/*
 * Lays out the items of a tool bar and moves those without room into a pop-up window that a small
 * button opens. Measure tells the size the bar would take on a side, and LayoutItems fits the
 * items into the size it has and notes in fRoomFor where the overflow starts. Rest borrows the
 * items from there on: while it is open it is their parent, and its destructor gives them back.
 * For this reason HideRest comes first in a new layout, in Close and in the destructor.
 */
#include "controls/VToolBar.h"

#include "BarItems.h"
#include "controls/VFocusMgr.h"
#include "graphics/VPainter.h"
#include "system/VResourceFile.h"
#include "system/VSystem.h"
#include "views/VWindow.h"

#include <algorithm>
#include <cmath>

namespace oldpack {

void VSpace::Draw(VPainter& ioPainter) {
    if (fIsSeparator) DrawFramedTextBox(ioPainter, kBarSeparatorElement, kNormalState);
}

// ---- What has no room ----

class VToolBar::MoreButton : public VFrame {
public:
    static constexpr int32_t kSize = 14;

    explicit MoreButton(VToolBar* inBar) : VFrame(inBar), fBar(*inBar) {}

    void Draw(VPainter& ioPainter) override {
        // The arrow points down on an upright bar, where the button sits at the bottom end, and to
        // the right on a lying one.
        const VStr<1> arrows(StandsUpright(fBar.GetDockSide()) ? u"\u02C5" : u"\u00BB");
        ioPainter.SetFont(kMenuFont);
        DrawFramedTextBox(ioPainter, kFlatButtonElement,
                          fBar.fRest      ? kOnState
                          : fIsUnderMouse ? kHotState
                                          : kNormalState,
                          &arrows);
    }
    void MouseMoved(const VPoint& inPoint, bool inEntered) override {
        VFrame::MouseMoved(inPoint, inEntered);
        // The old state is swapped out, so a redraw is asked for on the first move over the button
        // and not on those that follow.
        if (!std::exchange(fIsUnderMouse, true)) Redraw(kRedrawLater);
    }
    void MouseLeft() override {
        fIsUnderMouse = false;
        Redraw(kRedrawLater);
    }
    bool MouseDown(VClic&) override {
        fBar.ToggleRest();
        return true;
    }

private:
    VToolBar& fBar;
    bool fIsUnderMouse = false;
};

// The items move into it while it is open.
class VToolBar::Rest : public VWindow {
public:
    explicit Rest(VToolBar& inBar)
        : VWindow(&inBar, {.kind = platform::WindowKind::kPopUp}), fBar(inBar),
          fItems(inBar.fItems.begin() + ptrdiff_t(inBar.fRoomFor), inBar.fItems.end()) {
        constexpr int32_t margin = 5, widest = 320;
        SetFocusManager(inBar.GetFocusManager());
        SetLookKind(inBar.GetResolvedLook());
        // The items become children of this window before they are moved, as their places are
        // counted from its corner.
        for (VFrame* item : fItems) item->SetParent(this);
        // Rows break at 320. The places begin 5 from the top left, and the same margin is added
        // right and below: rows reaching to 200 by 30 make a window of 205 by 35.
        const BarPlaces places = PlaceInRows(fItems, margin, margin, widest);
        SetBoundsRect(FindPlace(places.width + margin, places.height + margin));
        MoveToPlaces(fItems, places);
        // Shown last, when size and contents are settled.
        SetVisible(true);
    }
    ~Rest() override {
        for (VFrame* item : fItems) {
            item->SetParent(&fBar);
            // They go back hidden, since the bar still has no room for them. The next LayoutItems
            // decides anew.
            item->SetVisible(false);
        }
    }
    void Draw(VPainter& ioPainter) override {
        DrawFramedTextBox(ioPainter, kBackgroundElement, kNormalState);
        DrawFramedTextBox(ioPainter, kGroupElement, kNormalState);
    }

protected:
    void HandleEvent(const platform::Event& inEvent) override {
        const VPoint where(inEvent.where.x, inEvent.where.y);
        // HideRest destroys this very window, so nothing of it may be touched afterwards and the
        // function returns at once. The click isn't handed on to VWindow.
        if (inEvent.kind == platform::Event::kMouseDown && !GetBounds().Contains(where)) return fBar.HideRest();
        VWindow::HandleEvent(inEvent);
    }

private:
    // Below the button, or beside it, as far as the screen goes.
    VRect FindPlace(int32_t inWidth, int32_t inHeight) const {
        const VPoint origin = fBar.fMore->GetScreenOrigin();
        const bool stands = StandsUpright(fBar.GetDockSide());
        const VRect screen = gSystem->GetDeviceAtPoint(origin);
        // Beside an upright bar the window starts at the button's right edge. Under a lying one
        // the right edges meet: a button at 500, 14 wide, and a window of 200 give 500 + 14 - 200
        // = 314.
        const int32_t left = origin.x + (stands ? fBar.fMore->GetWidth() : fBar.fMore->GetWidth() - inWidth);
        const int32_t top = origin.y + (stands ? 0 : fBar.fMore->GetHeight());
        // The window is pushed back from the right and bottom edges first and from the left and
        // top last, so one larger than the screen still shows its top left corner.
        return {std::max(std::min(left, screen.GetRight() - inWidth), screen.left),
                std::max(std::min(top, screen.GetBottom() - inHeight), screen.top), inWidth, inHeight};
    }

    VToolBar& fBar;
    std::vector<VFrame*> fItems;
};

void VToolBar::ToggleRest() {
    if (fRest) return HideRest();
    fRest = std::make_unique<Rest>(*this);
    fMore->Redraw(kRedrawLater);
}

void VToolBar::HideRest() {
    if (!fRest) return;
    // fRest is emptied before the window goes, so a HideRest called while it is being destroyed
    // finds nothing to do. The items return to the bar when this variable goes out of scope.
    const std::unique_ptr<Rest> closed = std::move(fRest);
    fMore->Redraw(kRedrawLater);
}

void VToolBar::Idle(bool inPrepare) {
    if (fRest) fRest->IdleTree(inPrepare);
}

// The button closes it itself.
void VToolBar::PressedElsewhere() {
    // If a press on the button closed the window here as well, ToggleRest would then find it
    // closed and open it again.
    if (fRest && !fMore->ContainsLocalPoint(fMore->GetMouseLocal())) HideRest();
}

void VToolBar::KeyTyped() {
    const VFrame* const focus = GetFocusManager()->GetFocus();
    // Typing into an item inside the window keeps it open; with the focus elsewhere, or nowhere, a
    // key closes it.
    if (fRest && !(focus && fRest->IsAncestorOf(*focus))) HideRest();
}

// ---- The bar ----

VToolBar::VToolBar(VDockView& inDock, VResourceFile& inLayout, VResourceFile& inParts, int16_t inID)
    : VDockBar(inDock), fMore(new MoreButton(this)) {
    enum Flags { kHasGrip = 0x20, kIsFullWidth = 0x10 };
    constexpr size_t items = 42;
    SetResourceID(inID);
    const StResource resource(inLayout, "XBAR"_code, inID);
    // A resource that ends before the item records leaves a bar with its ID and button but no
    // items.
    if (resource.Size() < items) return;
    const uint8_t* record = resource.Data();
    // Both flags sit in the second byte: 0x30 there means a grip and full width.
    SetHasGrip(record[1] & kHasGrip);
    fIsFullWidth = record[1] & kIsFullWidth;
    fItems = CreateItems(*this, inLayout, inParts, ReadBarItems(resource.Bytes().subspan(items)));
}

// Rest's destructor works on the bar and its items, so it has to run while the bar's members still
// exist.
VToolBar::~VToolBar() { HideRest(); }

// The items come home before they end.
void VToolBar::Close() {
    HideRest();
    VDockBar::Close();
}

// ---- Sizes and places ----

VPoint VToolBar::Measure(VDockSide inSide) const {
    constexpr int32_t thinnest = 16, narrowest = 24;
    if (inSide == kFloatingBar) return FloatingSize();
    if (StandsUpright(inSide)) {
        const BarPlaces places = PlaceInColumn(fItems, kMargin, GetStart());
        // Even an empty bar keeps some thickness, 24 when upright and 16 when lying, so that it
        // can still be seen.
        return {std::max(places.width + kMargin, narrowest), places.height + kMargin};
    }
    const BarPlaces places = PlaceInRows(fItems, GetStart(), kMargin);
    // A full-width bar answers kNoLimit, which callers have to cut down to the room there is.
    return {fIsFullWidth ? kNoLimit : places.width + kMargin, std::max(places.height + kMargin, thinnest)};
}

// Of all ways to break the bar into rows, the one that looks most like a window.
VPoint VToolBar::FloatingSize() const {
    constexpr double ratio = 1.33;
    constexpr int32_t step = 5;
    VPoint best;
    // The height is at least 1 here, which keeps an empty bar from dividing by zero. A size of 266
    // by 200 has a distance of 0.
    const auto distance = [](VPoint size) { return std::abs(double(size.x) / std::max(size.y, 1) - ratio); };
    // The first pass has no limit and gives a single row. Each later limit is 5 less than the
    // width just needed, so a result of 300 leads to a try at 295. Taking the smaller of limit and
    // result keeps the limit falling even when one wide item can't get narrower, and so the loop
    // ends.
    for (int32_t width = kNoLimit; width > 0;) {
        const BarPlaces places = PlaceInRows(fItems, GetStart(), kMargin, width);
        const VPoint size(places.width + kMargin, places.height + kMargin);
        // The first size is taken as it is, since there is nothing to compare it with yet.
        if (width == kNoLimit || distance(size) < distance(best)) best = size;
        width = std::min(width, places.width) - step;
    }
    return best;
}

void VToolBar::LayoutItems() {
    // Items still in the pop-up window have to come home before they are placed on the bar.
    HideRest();
    const VDockSide side = GetDockSide();
    const bool stands = StandsUpright(side);
    const int32_t width = GetWidth(), height = GetHeight(), start = GetStart();
    // A floating bar wraps at its width. A docked one stays in one row or column, and what sticks
    // out goes to the button.
    BarPlaces places = stands ? PlaceInColumn(fItems, kMargin, start)
                              : PlaceInRows(fItems, start, kMargin, side == kFloatingBar ? width : kNoLimit);
    const int32_t end = stands ? height : width;
    const auto endOf = [&](const VRect& place) { return stands ? place.GetBottom() : place.GetRight(); };
    const bool hasRoom = side == kFloatingBar || (stands ? places.height : places.width) <= end;
    // The first item that would run under the button. On a bar of 200 the limit is 186, so an item
    // ending at 190 moves out once the button is needed. If everything fits, the result isn't
    // used.
    const auto first =
        std::ranges::find_if(places.items, [&](const VRect& place) { return endOf(place) > end - MoreButton::kSize; });
    // This stays as it is when spaces are dropped below, so a space hidden at the end of the bar
    // doesn't turn up in the pop-up window either.
    fRoomFor = hasRoom ? fItems.size() : size_t(first - places.items.begin());
    size_t shown = fRoomFor;
    while (shown && !hasRoom && IsSpace(*fItems[shown - 1])) shown--; // no line at the end
    // An empty place for what isn't shown; without it these items would keep the places worked out
    // beyond the end.
    for (size_t i = shown; i < fItems.size(); i++) places.items[i] = {};
    MoveToPlaces(fItems, places);

    fMore->SetVisible(!hasRoom);
    fMore->SetBoundsRect(stands ? VRect(0, end - MoreButton::kSize, width, MoreButton::kSize)
                                : VRect(end - MoreButton::kSize, 0, MoreButton::kSize, height));
}

void VToolBar::SetHidden(bool inHidden) {
    VDockBar::SetHidden(inHidden);
    // The pop-up window is a window of its own, so it has to be closed when the bar is no longer
    // shown.
    if (!IsShown()) HideRest();
}

void VToolBar::Draw(VPainter& ioPainter) {
    for (const VLookElement element : {kBackgroundElement, kRaisedElement})
        DrawFramedTextBox(ioPainter, element, kNormalState);
}

} // namespace oldpack
