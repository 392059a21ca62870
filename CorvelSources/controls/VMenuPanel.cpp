/*
 * Sizes and places the window of one menu, and finds, selects and scrolls to its items. Item
 * rectangles are in the menu's own coordinates, starting at 0 for the whole list; adding kEdge and
 * taking off fTop leads to the window, and the window's bounds lead on to the desktop. fTop
 * changes only in ScrollTo, which keeps it within the list. Items count from 1, and 0 stands for
 * none throughout.
 */
#include "VMenuPanel.h"

#include "system/VSystem.h"

#include <algorithm>

namespace oldpack {

VMenuPanel::VMenuPanel(VMenu& inMenu, const VRect& inBeside, VMenuSide inSide, bool inShowsLetters)
    : VWindow(nullptr, {.kind = platform::WindowKind::kPopUp}), fMenu(inMenu) {
    if (const VFrame* owner = inMenu.GetOwner()) SetLookKind(owner->GetResolvedLook());
    VComputingPainter painter;
    if (GetLookKind() != kInheritedLook) painter.SetLook(GetLookKind());
    fMenu.ShowLetters(inShowsLetters);
    // The order matters: the look and the letters are set before measuring, Place needs the size,
    // and ScrollTo needs the height that Place has set.
    fSize = fMenu.ComputeSize(painter);
    Place(inBeside, inSide, {fSize.x + 2 * kEdge, fSize.y + 2 * kEdge});
    if (const int32_t current = fMenu.GetCurrentItem()) {
        const VRect rect = fMenu.GetItemRect(current);
        // Brings the current item to the middle: one at 300, 20 high, in 200 that can be seen,
        // asks for a top of 210. ScrollTo corrects this near the ends.
        ScrollTo(rect.top - (GetSeenHeight() - rect.height) / 2);
    }
    SetVisible(true);
}

// On the side that was asked for, or the other if only that has room. A menu too long for both fills the larger one.
void VMenuPanel::Place(const VRect& inBeside, VMenuSide inSide, const VPoint& inSize) {
    constexpr int32_t kMargin = 2;
    const VPoint corner(inBeside.left, inBeside.top);
    VRect screen = gSystem->GetDeviceAtPoint(corner);
    screen.Inset(kMargin, kMargin);

    const bool isBelow = inSide == VMenuSide::kBelow;
    const int32_t above = inBeside.top - screen.top, below = screen.GetBottom() - inBeside.GetBottom();
    // Only a menu below something must leave that thing uncovered. One that opens beside it, or at
    // a mere point, may use the full height of the screen and is shifted to fit.
    const bool keepsClear = isBelow && !inBeside.IsEmpty();
    const int32_t height = std::min(inSize.y, keepsClear ? std::max(above, below) : screen.height);
    VPoint place(inBeside.left, inBeside.GetBottom());
    // On a screen from 2 to 1078, a box from 900 to 920 has 158 below and 898 above. A menu 300
    // high then goes above it, at 600.
    if (isBelow && height > below && height <= above) place.y = inBeside.top - height;
    if (!isBelow) {
        place = {inBeside.GetRight(), inBeside.top};
        if (place.x + inSize.x > screen.GetRight()) place.x = inBeside.left - inSize.x;
    }
    // The left and top limits are applied last, so a menu wider than the screen loses its right
    // part and not its beginning.
    place.x = std::max(std::min(place.x, screen.GetRight() - inSize.x), screen.left);
    place.y = std::max(std::min(place.y, screen.GetBottom() - height), screen.top);
    SetBoundsRect({place.x, place.y, inSize.x, height});
}

// ---- Items ----

VRect VMenuPanel::GetItemBounds(int32_t inItem) const {
    VRect rect = fMenu.GetItemRect(inItem);
    // The reverse of FindItem. With the window at 100 and a list scrolled by 40, an item at 60
    // stands at 125.
    rect.Offset(GetBounds().left + kEdge, GetBounds().top + kEdge - fTop);
    return rect;
}

int32_t VMenuPanel::FindItem(const VPoint& inWhere) const {
    const VPoint here(inWhere.x - GetBounds().left - kEdge, inWhere.y - GetBounds().top - kEdge);
    // Items can lie hidden under an arrow or scrolled out of sight; neither kind may be hit.
    if (!VRect(0, 0, fSize.x, GetSeenHeight()).Contains(here) || GetArrowSpeed(inWhere)) return 0;
    return fMenu.FindItemAt({here.x, here.y + fTop});
}

void VMenuPanel::Select(int32_t inItem, bool inShow) {
    if (fSelected == inItem) return;
    fSelected = inItem;
    Redraw(kRedrawLater);
    if (!inItem || !inShow) return;
    const VRect rect = fMenu.GetItemRect(inItem);
    // Keeps the room of an arrow free on both sides, so that the item isn't covered. If 200 can be
    // seen from 0, an item from 300 to 320 scrolls the list to 136.
    if (rect.top - kArrow < fTop) ScrollTo(rect.top - kArrow);
    if (rect.GetBottom() + kArrow > fTop + GetSeenHeight()) ScrollTo(rect.GetBottom() + kArrow - GetSeenHeight());
}

int32_t VMenuPanel::FindNeighbour(int32_t inDX, int32_t inDY) const {
    // Without a selection there is no place to go sideways from; the tracker then looks to
    // sub-menus or titles.
    if (inDX && !fSelected) return 0;
    const auto center = [&](int32_t item) {
        const VRect rect = fMenu.GetItemRect(item);
        return VPoint(rect.left + rect.width / 2, rect.top + rect.height / 2);
    };
    // From outside, the way leads in over the edge.
    const auto search = [&](const VPoint& from) {
        int32_t nearest = 0;
        int64_t least = INT64_MAX;
        for (int32_t item = 1; item <= fMenu.CountItems(); item++) {
            const VPoint to = center(item);
            const int64_t ahead = int64_t(to.x - from.x) * inDX + int64_t(to.y - from.y) * inDY;
            const int64_t aside = std::abs(inDX ? to.y - from.y : to.x - from.x);
            // Sideways, an item must lie more ahead than aside. Up and down have no such limit, so
            // a shifted column can still be reached.
            if (ahead <= 0 || (inDX && aside > ahead) || !fMenu.IsItemEnabled(item)) continue;
            // Being aside costs four times as much: an item 40 straight below beats one 20 below
            // and 10 aside, which costs 60. On equal cost the earlier item stays.
            if (const int64_t way = ahead + 4 * aside; way < least) least = way, nearest = item;
        }
        return nearest;
    };
    const VPoint from = fSelected ? center(fSelected) : VPoint(0, inDY < 0 ? fSize.y : -1);
    const int32_t next = search(from);
    // Going round means searching once more from beyond the opposite edge, at the same x.
    // Sideways, 0 is left for the caller to deal with.
    return next || !inDY ? next : search({from.x, inDY < 0 ? fSize.y : -1});
}

int32_t VMenuPanel::FindByText(const VString& inBeginning, bool inAfterSelected) const {
    const int32_t count = fMenu.CountItems(), first = std::max(fSelected, 1) + (inAfterSelected && fSelected ? 1 : 0);
    VStr<255> text;
    for (int32_t i = 0; i < count; i++) {
        // Goes round once from the start. Of 5 items with 4 selected and inAfterSelected set, the
        // order is 5, 1, 2, 3, 4. An empty menu never gets here, so there is no division by 0.
        const int32_t item = (first - 1 + i) % count + 1;
        fMenu.GetItemText(item, text);
        if (fMenu.IsItemEnabled(item) && text.BeginsWith(inBeginning)) return item;
    }
    return 0;
}

// ---- Scrolling ----

void VMenuPanel::ScrollTo(int32_t inTop) {
    // The limit of 0 comes last, since a list shorter than the window makes the other one
    // negative.
    inTop = std::max(std::min(inTop, fSize.y - GetSeenHeight()), 0);
    if (std::exchange(fTop, inTop) != inTop) Redraw(kRedrawLater);
}

void VMenuPanel::ScrollBy(int32_t inRows) { ScrollTo(fTop + inRows * kRow); }

int32_t VMenuPanel::GetArrowSpeed(const VPoint& inWhere) const {
    constexpr int32_t kFast = 3; // in the outer half
    if (!GetBounds().Contains(inWhere)) return 0;
    // The outer 8 of an arrow's 16 scroll three rows at a time, the inner 8 one. Points on the
    // window's edge count as outer.
    const int32_t fromTop = inWhere.y - GetBounds().top - kEdge, fromBottom = GetSeenHeight() - fromTop;
    if (HasMoreAbove() && fromTop < kArrow) return fromTop < kArrow / 2 ? -kFast : -1;
    if (HasMoreBelow() && fromBottom <= kArrow) return fromBottom <= kArrow / 2 ? kFast : 1;
    return 0;
}

// ---- Drawing ----

void VMenuPanel::Draw(VPainter& ioPainter) {
    DrawBackground(ioPainter);
    ioPainter.PushClip(false);
    // Half-seen items are cut off here before they reach the frame. The arrows come after the clip
    // and origin are restored, as they use the window's coordinates and must cover the items.
    ioPainter.SetClipRect({kEdge, kEdge, fSize.x, GetSeenHeight()}, true);
    ioPainter.PushOrigin(kEdge, kEdge - fTop);
    fMenu.DrawItems(ioPainter, fSelected);
    ioPainter.PopOrigin();
    ioPainter.PopClip();

    if (HasMoreAbove()) DrawScrollArrow(ioPainter, u'@', kEdge);
    if (HasMoreBelow()) DrawScrollArrow(ioPainter, u'A', GetHeight() - kEdge - kArrow);
}

void VMenuPanel::DrawBackground(VPainter& ioPainter) {
    ioPainter.SetFillColor(kMenuColor);
    ioPainter.SetLineColor(kEdgeColor);
    ioPainter.SetLineWidth(1);
    ioPainter.FillAndFrameRect(0, 0, GetWidth(), GetHeight());
}

void VMenuPanel::DrawScrollArrow(VPainter& ioPainter, UniChar inSymbol, int32_t inTop) {
    ioPainter.SetFillColor(kMenuColor);
    ioPainter.FillRect(1, inTop, GetWidth() - 2, kArrow);
    ioPainter.SetFont(kMenuFont);
    ioPainter.SetFontName(VStr<80>("%Menu"));
    ioPainter.SetTextColor(kMenuTextColor);
    ioPainter.DrawTextInBox(VStr<1>(std::u16string_view(&inSymbol, 1)), kCentered, kCentered, 0, inTop, GetWidth(),
                            kArrow, true);
}

} // namespace oldpack
