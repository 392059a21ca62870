/*
 * Lays out a row or column of menu titles, draws them and opens their menus by mouse or letter.
 * fMenus holds the menus in order, while fTitles holds what is on show: the leading menus that fit
 * and, if some do not, one extra title for the rest. PlaceTitles rebuilds fTitles and fLetters and
 * has to run after a change of menus, size or direction. Track hands the titles to the tracker
 * through the Titles adapter and then selects the chosen item. Title numbers count from 1, with 0
 * for none.
 */
#include "controls/VMenuBar.h"

#include "Mnemonics.h"
#include "Platform/Bytes.h"
#include "VMenuTracker.h"
#include "controls/VClic.h"
#include "controls/VTextMenu.h"
#include "graphics/VPainter.h"
#include "system/VResourceFile.h"

#include <algorithm>

namespace oldpack {

constexpr int32_t kTitleSpace = 20, kTitleHeight = 24;

VMenuBar::VMenuBar(VView* inParent, VResourceFile& inFile, int16_t inID) : VFrame(inParent) {
    // Two texts for a menu that the desktop has no place for, a count, and the numbers of the menus.
    constexpr size_t kCount = 64, kMenus = 66;
    const StResource resource(inFile, "XMBR"_code, inID);
    const std::span<const uint8_t> bytes = resource.Bytes();
    if (bytes.size() < kMenus) return;
    // The stored count cannot lead past the end of the data: 72 bytes hold (72 - 66) / 2 = 3 menu
    // numbers at most.
    const size_t count = std::min<size_t>(platform::GetU16(&bytes[kCount]), (bytes.size() - kMenus) / 2);
    for (size_t i = 0; i < count; i++)
        AddMenu(std::make_shared<VTextMenu>(*this, inFile, platform::GetI16(&bytes[kMenus + 2 * i])));
}

void VMenuBar::AddMenu(std::shared_ptr<VMenu> inMenu) {
    inMenu->SetOwner(*this);
    fMenus.push_back(std::move(inMenu));
    PlaceTitles();
    Redraw(kRedrawLater);
}

static int32_t MeasureTitle(VPainter& ioPainter, const VString& inTitle) {
    ioPainter.SetFont(kMenuFont);
    // Adding 1 before cutting off the fraction keeps the text from being too wide for its title:
    // 30.4 becomes 31, and with the space around it 51.
    return int32_t(ioPainter.GetStringWidth(inTitle) + 1) + kTitleSpace;
}

VPoint VMenuBar::GetNaturalSize(bool inUpright) const {
    VComputingPainter painter;
    painter.SetLook(GetResolvedLook());
    VPoint size(0, kTitleHeight);
    for (const auto& menu : fMenus) {
        const int32_t width = MeasureTitle(painter, menu->GetTitle());
        // Upright, the widest title sets the width and each one adds 24 to the height, so three
        // menus need 72. Lying, the widths add up and the height is 24.
        size.x = inUpright ? std::max(size.x, width) : size.x + width;
    }
    if (inUpright) size.y *= int32_t(fMenus.size());
    return size;
}

void VMenuBar::SetUpright(bool inUpright) {
    if (std::exchange(fIsUpright, inUpright) == inUpright) return;
    PlaceTitles();
    Redraw(kRedrawLater);
}

// What has no room goes into a menu of its own at the end.
void VMenuBar::PlaceTitles() {
    VComputingPainter painter;
    painter.SetLook(GetResolvedLook());
    const VStr<4> more(fIsUpright ? u"˅" : u"»");
    const auto measure = [&](const VString& title) { return fIsUpright ? kTitleHeight : MeasureTitle(painter, title); };
    // Remembered so that Draw can tell when the titles have come to need another size.
    fPlacedSize = GetNaturalSize(fIsUpright);
    const bool hasRoom = fIsUpright ? fPlacedSize.y <= GetHeight() : fPlacedSize.x <= GetWidth();
    const int32_t room = (fIsUpright ? GetHeight() : GetWidth()) - (hasRoom ? 0 : measure(more));
    int32_t end = 0;
    const auto place = [&](std::shared_ptr<VMenu> menu, int32_t length) {
        const VRect box = fIsUpright ? VRect(0, end, GetWidth(), length) : VRect(end, 0, length, GetHeight());
        fTitles.push_back({std::move(menu), box});
        end += length;
    };
    std::vector<std::u16string> texts;
    for (const auto& menu : fMenus) texts.push_back(menu->GetTitle().CreateCFString());
    // Letters are chosen for all menus, including those without room, so fLetters has the same
    // indexes as fMenus. An entry below 0 means that the menu has no letter.
    fLetters = ChooseMnemonics(texts);
    fTitles.clear();
    for (const auto& menu : fMenus) {
        const int32_t length = measure(menu->GetTitle());
        // Stopping at the first title that does not fit, rather than trying shorter ones behind
        // it, keeps fTitles[i] and fMenus[i] the same menu for those placed.
        if (end + length > room) break;
        place(menu, length);
    }
    if (fTitles.size() == fMenus.size()) return;
    auto rest = std::make_shared<VTextMenu>(*this);
    rest->SetTitle(more);
    // The menus are shared with the extra menu, not copied, and keep their own command numbers
    // there.
    for (size_t i = fTitles.size(); i < fMenus.size(); i++) rest->AddSubMenu(fMenus[i], fMenus[i]->GetCommandNumber());
    place(std::move(rest), measure(more));
}

void VMenuBar::SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) {
    VFrame::SetSize(inWidth, inHeight, inRedraw);
    PlaceTitles();
}

void VMenuBar::Draw(VPainter& ioPainter) {
    // Must come before the loop, which draws from the places stored in fTitles.
    if (GetNaturalSize(fIsUpright) != fPlacedSize) PlaceTitles(); // the desktop has another font
    VLookHandler& look = ioPainter.GetLookHandler();
    look.DrawElement(ioPainter, fIsUpright ? kBackgroundElement : kMenuBarElement, kNormalState, 0, 0, GetWidth(),
                     GetHeight(), nullptr, 0);
    for (size_t i = 0; i < fTitles.size(); i++) {
        const VRect& place = fTitles[i].place;
        const VMenu& menu = *fTitles[i].menu;
        // fOpen counts from 1, the loop from 0. An open title is drawn pressed even if its menu is
        // disabled.
        const int32_t state = int32_t(i) + 1 == fOpen ? kPressedState
                              : menu.IsEnabled()      ? kNormalState
                                                      : kDisabledState;
        look.DrawElement(ioPainter, kMenuTitleElement, state, place.left, place.top, place.width, place.height,
                         &menu.GetTitle(), 0);
        // The extra title has no letter of its own: its menu differs from the one at the same
        // index. That index exists, since the extra title stands for at least one menu.
        if (!fShowsLetters || &menu != fMenus[i].get()) continue;
        const int32_t color = state == kPressedState    ? kSelectedMenuTextColor
                              : state == kDisabledState ? kDisabledTextColor
                                                        : kMenuTextColor;
        UnderlineLetter(ioPainter, menu.GetTitle(), fLetters[i], color, kCentered, place);
    }
}

// ---- Letters ----

void VMenuBar::ShowLetters(bool inShow) {
    if (std::exchange(fShowsLetters, inShow) != inShow) Redraw(kRedrawLater);
}

void VMenuBar::Idle(bool) {
    // The letters appear while the Option key is held and vanish when it is let go or the window
    // is no longer active.
    ShowLetters(IsWindowActive() && platform::Desktop::Current().Input().keys[platform::kOptionKey]);
}

// One without room is reached through the last title.
bool VMenuBar::OpenMenuOf(const VString& inLetter) {
    for (size_t i = 0; i < fMenus.size(); i++) {
        if (fLetters[i] < 0) continue;
        // The stored position counts from 0, but GetUniCharAt counts from 1. Both letters are
        // folded before they are compared.
        const UniChar letter = fMenus[i]->GetTitle().GetUniCharAt(fLetters[i] + 1);
        if (FoldLetter(letter) != FoldLetter(inLetter.GetUniCharAt(1))) continue;
        // With two placed titles and the extra one, the menu at index 4 gives min(4, 2) + 1 = 3,
        // the extra title. The menu itself is not opened any further from here.
        Track(int32_t(std::min(i, fTitles.size() - 1)) + 1, true);
        return true;
    }
    return false;
}

// ---- Opening ----

int32_t VMenuBar::FindTitleAt(const VPoint& inPoint) const {
    for (size_t i = 0; i < fTitles.size(); i++)
        if (fTitles[i].place.Contains(inPoint)) return int32_t(i) + 1;
    return 0;
}

void VMenuBar::ShowOpen(int32_t inTitle) {
    fOpen = inTitle;
    // Drawn at once, because the tracker is still running and Track has not yet returned.
    Redraw(kRedrawNow);
}

// Shows the bar to the tracker as a list of numbered titles. The tracker works in desktop
// coordinates and the bar in its own, so points and boxes are converted here. It refers to the bar
// and lives only as long as one call of Track.
class VMenuBar::Titles : public VMenuTitles {
public:
    explicit Titles(VMenuBar& inBar) : fBar(inBar) {}
    int32_t CountTitles() const override { return int32_t(fBar.fTitles.size()); }
    int32_t FindTitle(const VPoint& inOnDesktop) const override {
        return fBar.FindTitleAt(fBar.FromScreen(inOnDesktop));
    }
    VMenu& OpenTitle(int32_t inTitle, VRect& outOnDesktop) override {
        // The number must lie between 1 and CountTitles, as it is not checked here.
        const Title& title = fBar.fTitles[size_t(inTitle - 1)];
        const VPoint origin = fBar.GetScreenOrigin();
        outOnDesktop = title.place;
        outOnDesktop.Offset(origin.x, origin.y);
        fBar.ShowOpen(inTitle);
        return *title.menu;
    }

    void CloseTitle() override { fBar.ShowOpen(0); }
    VMenuSide GetSide() const override { return fBar.fIsUpright ? VMenuSide::kRight : VMenuSide::kBelow; }

private:
    VMenuBar& fBar;
};

void VMenuBar::Track(int32_t inTitle, bool inByKeys) {
    // A click beside the titles arrives as 0 and ends here.
    if (inTitle < 1 || inTitle > int32_t(fTitles.size())) return;
    Titles titles(*this);
    // Opened by key, the bar shows its letters; opened by mouse, it hides them.
    ShowLetters(inByKeys);
    const VMenuChoice choice = VMenuTracker().Run(titles, inTitle, inByKeys);
    // The item is selected only after the tracker is done. The menu in the choice can be another
    // than that of the title, and it is null if nothing was chosen.
    if (choice.menu) choice.menu->SelectItem(choice.item);
}

bool VMenuBar::MouseDown(VClic& ioClick) {
    Track(FindTitleAt(ioClick), false);
    // The click counts as handled even where there is no title.
    return true;
}

} // namespace oldpack
