// The bars of a dock view as resources keep them.
#include "BarItems.h"
#include "Platform/Bytes.h"
#include "controls/VMenuToolBar.h"
#include "controls/VStatusBar.h"
#include "controls/VToolBar.h"
#include "system/VResourceFile.h"

#include <algorithm>

namespace oldpack {

using platform::GetI16;
using platform::GetI32;

// How an 'XBAR' and an 'XMBA' begin.
enum BarRecord : size_t { kBarSide = 0, kBarFlags = 1, kBarX = 2, kBarY = 6, kBarTitle = 10, kBarTitleEnd = 42 };
// One bit of the flags; the others are kept when it changes.
constexpr uint8_t kBarIsShown = 0x80;

// An 'XDOK': the menu tool bar, the status bar, and how many tool bars follow.
enum DockRecord : size_t { kDockMenuBar = 0, kDockStatusBar = 2, kDockCount = 4, kDockBars = 6 };

// Takes over the new bar: it goes into the dock or, if its record is missing or too short, is
// deleted. Callers must not use it afterwards.
static void PlaceBar(VDockView& ioDock, VDockBar& ioBar, VResourceFile& inLayout) {
    const StResource resource(inLayout, ioBar.GetKindCode(), int16_t(ioBar.GetResourceID()));
    if (resource.Size() < kBarTitleEnd) {
        delete &ioBar;
        return;
    }
    const uint8_t* record = resource.Data();
    // A side beyond the last known one is taken as the bottom.
    const auto side = VDockSide(std::min<uint8_t>(record[kBarSide], kBottomSide));
    // The first byte is a length and has to leave room in the 32 bytes of the field: 1 to 31 gives
    // a title, anything else leaves the title as it was.
    if (record[kBarTitle] && record[kBarTitle] < kBarTitleEnd - kBarTitle) {
        VStr<255> title;
        inLayout.ResolveStringReference(title, {record + kBarTitle, kBarTitleEnd - kBarTitle});
        ioBar.SetTitle(title);
    }
    ioBar.SetVisible(record[kBarFlags] & kBarIsShown);
    // Without arranging, which is left until the bars are all there.
    ioDock.DockBar(ioBar, side, GetI32(record + kBarX), GetI32(record + kBarY), false);
}

void VDockView::LoadDock(VResourceFile& inLayout, VResourceFile& inParts, int16_t inID) {
    const StResource resource(inLayout, "XDOK"_code, inID);
    const std::span<const uint8_t> record = resource.Bytes();
    if (record.size() < kDockBars) return;
    if (const int16_t bar = GetI16(&record[kDockMenuBar]))
        PlaceBar(*this, *new VMenuToolBar(*this, inLayout, inParts, bar), inLayout);
    if (const int16_t bar = GetI16(&record[kDockStatusBar])) SetStatusBar(&Make<VStatusBar>(inLayout, inParts, bar));
    // A dock that was stored once it had lost its tool bars still names them.
    const size_t named = (record.size() - kDockBars) / 2, stored = platform::GetU16(&record[kDockCount]);
    // A record of 12 bytes has room for (12 - 6) / 2 = 3 bars: a stored count of 2 gives 2, while
    // 0 or 9 gives 3.
    const size_t count = stored ? std::min(stored, named) : named;
    for (size_t i = 0; i < count; i++)
        PlaceBar(*this, *new VToolBar(*this, inLayout, inParts, GetI16(&record[kDockBars + 2 * i])), inLayout);
    // DockBar has marked each bar as moved. Without this reset SaveDock would take the loading
    // itself for a change.
    for (VDockBar* bar : GetBars()) bar->fWasVisible = bar->IsVisible(), bar->fWasMoved = false;
    fStatusBarWasVisible = fStatusBar && fStatusBar->IsVisible();
}

VMenuToolBar* VDockView::GetMenuToolBar() const {
    const Bars bars = GetBars();
    const auto found = std::ranges::find(bars, "XMBA"_code, &VDockBar::GetKindCode);
    return found == bars.end() ? nullptr : static_cast<VMenuToolBar*>(*found);
}

// Changes a resource in place and writes it back, but only if it exists and holds at least inSize
// bytes; a shorter one is left as it was, so inChange can't write past its end.
template <typename Change>
static void ChangeResource(VResourceFile& ioFile, VCode inType, int32_t inID, size_t inSize, Change inChange) {
    const VBlockID resource = ioFile.GetResource(inType, int16_t(inID));
    if (!resource) return;
    if (ioFile.GetResourceDataSize(resource) >= inSize) {
        inChange(static_cast<uint8_t*>(ioFile.LoadResource(resource)));
        ioFile.UnlockResource(resource);
        ioFile.WriteResource(resource);
    }
    ioFile.ReleaseResourceHandle(resource);
}

static void ShowInRecord(uint8_t* ioRecord, bool inShown) {
    ioRecord[kBarFlags] = uint8_t(inShown ? ioRecord[kBarFlags] | kBarIsShown : ioRecord[kBarFlags] & ~kBarIsShown);
}

// Floating bars come back where they were docked, if they ever were.
bool VDockView::SaveDock(VResourceFile& ioLayout, int16_t inID) const {
    // Gathered in the order of GetBars, which is the order in which they are loaded again.
    std::vector<int16_t> toolBars;
    bool isChanged = false, isMoved = false;
    for (const VDockBar* bar : GetBars()) {
        if (bar->GetKindCode() == "XBAR"_code) toolBars.push_back(int16_t(bar->GetResourceID()));
        const bool isSwitched = bar->IsVisible() != bar->fWasVisible;
        // The second test finds a floating window that the user has moved: GetHome then gives its
        // present place, while fHome still has the one it was put at.
        const bool hasOtherHome = bar->fWasMoved || bar->GetHome() != bar->fHome;
        if (!isSwitched && !hasOtherHome) continue;
        // Only the bytes before the title are needed, so kBarTitle serves as the least size.
        ChangeResource(ioLayout, bar->GetKindCode(), bar->GetResourceID(), kBarTitle, [&](uint8_t* record) {
            if (isSwitched) ShowInRecord(record, bar->IsVisible());
            // A bar that was merely shown or hidden keeps its stored place.
            if (!hasOtherHome) return;
            record[kBarSide] = bar->GetHomeSide();
            platform::PutU32(record + kBarX, uint32_t(bar->GetHome().x));
            platform::PutU32(record + kBarY, uint32_t(bar->GetHome().y));
        });
        isChanged = true;
        isMoved = isMoved || hasOtherHome;
    }
    if (fStatusBar && fStatusBar->IsVisible() != fStatusBarWasVisible) {
        ChangeResource(ioLayout, "XBAR"_code, fStatusBar->GetResourceID(), kBarTitle,
                       [&](uint8_t* record) { ShowInRecord(record, fStatusBar->IsVisible()); });
        isChanged = true;
    }
    // Three tool bars need 6 + 2 * 3 = 12 bytes. The count is written with them, so that LoadDock
    // ignores whatever numbers are left behind the last.
    if (isMoved) // and may have another place among the others
        ChangeResource(ioLayout, "XDOK"_code, inID, kDockBars + 2 * toolBars.size(), [&](uint8_t* record) {
            platform::PutU16(record + kDockCount, uint16_t(toolBars.size()));
            for (size_t i = 0; i < toolBars.size(); i++)
                platform::PutU16(record + kDockBars + 2 * i, uint16_t(toolBars[i]));
        });
    return isChanged;
}

} // namespace oldpack
