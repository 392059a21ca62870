/*
 * Puts a menu bar and other items together on one bar that can be docked on any side. The
 * constructor makes the menu bar first, then the items, and then moves the menus of titled menu
 * buttons into the menu bar, so fItems keeps just what still stands by itself. Measure gives the
 * size wanted for a side and LayoutItems fills the size received, both using the same placing
 * functions. In a row the items take the right end, otherwise the bottom, and the menu bar has the
 * rest.
 */
#include "controls/VMenuToolBar.h"

#include "BarItems.h"
#include "controls/VMenuBar.h"
#include "controls/VMenuButton.h"
#include "controls/VPushButton.h"
#include "graphics/VPainter.h"
#include "system/VResourceFile.h"

#include <algorithm>

namespace oldpack {

constexpr int32_t kMenuBarHeight = 24;

VMenuToolBar::VMenuToolBar(VDockView& inDock, VResourceFile& inLayout, VResourceFile& inParts, int16_t inID)
    : VDockBar(inDock) {
    enum Flags { kHasGrip = 0x20, kHasSpecialButton = 0x10 };
    constexpr size_t items = 106;
    SetResourceID(inID);
    const StResource resource(inLayout, "XMBA"_code, inID);
    // The records start at byte 106. A resource that ends there or sooner gives a bar without
    // items.
    const std::vector<BarItemRecord> records =
        resource.Size() > items ? ReadBarItems(resource.Bytes().subspan(items)) : std::vector<BarItemRecord>();
    const auto menus = std::ranges::find(records, "XMBR"_code, &BarItemRecord::type);
    // Without a record for it, an empty menu bar is made, so that TakeMenu and the layout can rely
    // on fMenuBar.
    fMenuBar = menus == records.end()
                   ? &Make<VMenuBar>()
                   : &Make<VMenuBar>(ChooseFile(menus->type, menus->id, inLayout, inParts), menus->id);
    fItems = CreateItems(*this, inLayout, inParts, records);
    // Needs the menu bar from above, as TakeMenu adds to it.
    std::erase_if(fItems, [this](VFrame* item) { return TakeMenu(item); });
    const uint8_t flags = resource.Size() > 1 ? resource.Data()[1] : 0;
    SetHasGrip(flags & kHasGrip);
    SetSpecialButton(flags & kHasSpecialButton);
}

// A menu button with a title is one more menu. With an icon in its place, it stays a button.
bool VMenuToolBar::TakeMenu(VFrame* ioItem) {
    const auto* button = dynamic_cast<VMenuButton*>(ioItem);
    if (!button || !button->GetMenu() || button->GetTitle().IsEmpty()) return false;
    // The button's title becomes the menu's, and the menu is handed over before the button is
    // deleted. The result of true then makes erase_if drop the pointer, which no longer leads
    // anywhere.
    button->GetMenu()->SetTitle(button->GetTitle());
    fMenuBar->AddMenu(button->GetMenu());
    delete button;
    return true;
}

void VMenuToolBar::SetSpecialButton(bool inShow) {
    constexpr int16_t expandButton = 9054;
    constexpr int32_t expandCommand = 20;
    if (inShow == (fSpecialButton != nullptr)) return;
    if (inShow) {
        fSpecialButton = &Make<VPushButton>(*gPlugInResFile, expandButton, expandCommand);
        fSpecialButton->SetRollover(true);
    } else {
        // The member is null before the button's destructor runs, so nothing called from there
        // finds a button half gone.
        delete std::exchange(fSpecialButton, nullptr);
    }
    SetSize(GetWidth(), GetHeight(), kRedrawLater);
}

static bool IsRow(VDockSide inSide) { return inSide == kTopSide || inSide == kBottomSide; }

VPoint VMenuToolBar::Measure(VDockSide inSide) const {
    // A row asks for all the width there is, and for a height of 24 or that of its items if they
    // are higher.
    if (IsRow(inSide)) return {kNoLimit, std::max(kMenuBarHeight, PlaceInRows(fItems, 0, 0).height)};
    const VPoint menus = fMenuBar->GetNaturalSize(true);
    const BarPlaces places = PlaceInColumn(fItems, 0, menus.y);
    const VPoint column(std::max(menus.x, places.width), places.height);
    // GetStart takes its room along the bar: from the height if the bar stands upright, else from
    // the width.
    return StandsUpright(inSide) ? VPoint(column.x, GetStart() + column.y) : VPoint(GetStart() + column.x, column.y);
}

void VMenuToolBar::LayoutItems() {
    constexpr int32_t margin = 4;
    const VDockSide side = GetDockSide();
    const bool isRow = IsRow(side);
    const int32_t left = StandsUpright(side) ? 0 : GetStart(), top = StandsUpright(side) ? GetStart() : 0;
    int32_t right = GetWidth(), bottom = GetHeight();
    // Only a row shows the special button; Measure leaves it out for the other sides.
    if (fSpecialButton) fSpecialButton->SetVisible(isRow);
    if (fSpecialButton && isRow) {
        // In a row 800 wide, a button 20 wide leaves 772 and stands at 776. Items 100 wide then
        // start at 672, where the menu bar ends.
        right -= fSpecialButton->GetWidth() + 2 * margin;
        fSpecialButton->SetPosition(right + margin, (GetHeight() - fSpecialButton->GetHeight()) / 2, kRedrawLater);
    }
    if (isRow) {
        // Placed twice: first from 0 to learn the size, then for good from the place that follows
        // from it.
        const BarPlaces size = PlaceInRows(fItems, 0, 0);
        right -= size.width;
        BarPlaces places = PlaceInRows(fItems, right, (GetHeight() - size.height) / 2);
        for (VRect& place : places.items)
            if (place.left < left) place = {}; // no room
        MoveToPlaces(fItems, places);
    } else {
        bottom -= PlaceInColumn(fItems, 0, 0).height;
        MoveToPlaces(fItems, PlaceInColumn(fItems, left, bottom));
    }
    fMenuBar->SetUpright(!isRow);
    // Items may need more than the bar has, and the limit of 0 keeps the menu bar's size from
    // going negative.
    fMenuBar->SetBoundsRect({left, top, std::max(right - left, 0), std::max(bottom - top, 0)});
}

void VMenuToolBar::Draw(VPainter& ioPainter) {
    const VLookElement element = IsRow(GetDockSide()) ? kMenuBarElement : kBackgroundElement;
    DrawFramedTextBox(ioPainter, element, kNormalState);
}

} // namespace oldpack
