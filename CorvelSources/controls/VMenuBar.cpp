#include "controls/VMenuBar.h"

#include "Platform/Bytes.h"
#include "VMenuTracker.h"
#include "controls/VClic.h"
#include "controls/VTextMenu.h"
#include "graphics/VPainter.h"
#include "system/VResourceFile.h"

#include <algorithm>

namespace oldpack {

constexpr int32_t kTitleSpace = 20;
constexpr std::u16string_view kMoreTitles = u"»";

VMenuBar::VMenuBar(VView* inParent, VResourceFile& inFile, int16_t inID) : VFrame(inParent) {
    // Two texts for a menu that the desktop has no place for, a count, and the numbers of the menus.
    constexpr size_t kCount = 64, kMenus = 66;
    const StResource resource(inFile, "XMBR"_code, inID);
    const std::span<const uint8_t> bytes = resource.Bytes();
    if (bytes.size() < kMenus) return;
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
    return int32_t(ioPainter.GetStringWidth(inTitle) + 1) + kTitleSpace;
}

int32_t VMenuBar::GetNaturalWidth() const {
    VComputingPainter painter;
    painter.SetLook(GetResolvedLook());
    int32_t width = 0;
    for (const auto& menu : fMenus) width += MeasureTitle(painter, menu->GetTitle());
    return width;
}

// What has no room goes into a menu of its own at the end.
void VMenuBar::PlaceTitles() {
    VComputingPainter painter;
    painter.SetLook(GetResolvedLook());
    const VStr<4> more(kMoreTitles);
    const int32_t moreWidth = MeasureTitle(painter, more);
    fPlacedWidth = GetNaturalWidth();
    const int32_t room = fPlacedWidth <= GetWidth() ? GetWidth() : GetWidth() - moreWidth;
    int32_t x = 0;
    fTitles.clear();
    for (const auto& menu : fMenus) {
        const int32_t width = MeasureTitle(painter, menu->GetTitle());
        if (x + width > room) break;
        fTitles.push_back({menu, x, width});
        x += width;
    }
    if (fTitles.size() == fMenus.size()) return;
    auto rest = std::make_shared<VTextMenu>(*this);
    rest->SetTitle(more);
    for (size_t i = fTitles.size(); i < fMenus.size(); i++) rest->AddSubMenu(fMenus[i], fMenus[i]->GetCommandNumber());
    fTitles.push_back({std::move(rest), x, moreWidth});
}

void VMenuBar::SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) {
    VFrame::SetSize(inWidth, inHeight, inRedraw);
    PlaceTitles();
}

void VMenuBar::Draw(VPainter& ioPainter) {
    if (GetNaturalWidth() != fPlacedWidth) PlaceTitles(); // the desktop has another font
    VLookHandler& look = ioPainter.GetLookHandler();
    look.DrawElement(ioPainter, kMenuBarElement, kNormalState, 0, 0, GetWidth(), GetHeight(), nullptr, 0);
    for (size_t i = 0; i < fTitles.size(); i++) {
        const Title& title = fTitles[i];
        const int32_t state = int32_t(i) + 1 == fOpen   ? kPressedState
                              : title.menu->IsEnabled() ? kNormalState
                                                        : kDisabledState;
        look.DrawElement(ioPainter, kMenuTitleElement, state, title.left, 0, title.width, GetHeight(),
                         &title.menu->GetTitle(), 0);
    }
}

// ---- Opening ----

int32_t VMenuBar::FindTitleAt(const VPoint& inPoint) const {
    for (size_t i = 0; i < fTitles.size(); i++)
        if (VRect(fTitles[i].left, 0, fTitles[i].width, GetHeight()).Contains(inPoint)) return int32_t(i) + 1;
    return 0;
}

void VMenuBar::ShowOpen(int32_t inTitle) {
    fOpen = inTitle;
    Redraw(kRedrawNow);
}

class VMenuBar::Titles : public VMenuTitles {
public:
    explicit Titles(VMenuBar& inBar) : fBar(inBar) {}
    int32_t CountTitles() const override { return int32_t(fBar.fTitles.size()); }
    int32_t FindTitle(const VPoint& inOnDesktop) const override {
        return fBar.FindTitleAt(fBar.FromScreen(inOnDesktop));
    }
    VMenu& OpenTitle(int32_t inTitle, VRect& outOnDesktop) override {
        const Title& title = fBar.fTitles[size_t(inTitle - 1)];
        const VPoint origin = fBar.GetScreenOrigin();
        outOnDesktop = {origin.x + title.left, origin.y, title.width, fBar.GetHeight()};
        fBar.ShowOpen(inTitle);
        return *title.menu;
    }

private:
    VMenuBar& fBar;
};

void VMenuBar::Track(int32_t inTitle, bool inByKeys) {
    if (inTitle < 1 || inTitle > int32_t(fTitles.size())) return;
    const VFrameRef self(*this);
    Titles titles(*this);
    const VMenuChoice choice = VMenuTracker().Run(titles, inTitle, inByKeys);
    if (!self.Get()) return;
    ShowOpen(0);
    if (choice.menu) choice.menu->SelectItem(choice.item);
}

static UniChar FoldedInitial(const VString& inText) {
    VStr<1> initial;
    initial.AppendUniChar(inText.GetUniCharAt(1));
    initial.ToLowerCase();
    return initial.GetUniCharAt(1);
}

bool VMenuBar::OpenMenuWith(const VString& inInitial) {
    const auto found = std::ranges::find_if(fTitles, [&](const Title& title) {
        return FoldedInitial(title.menu->GetTitle()) == FoldedInitial(inInitial);
    });
    if (found == fTitles.end()) return false;
    Track(int32_t(found - fTitles.begin()) + 1, true);
    return true;
}

bool VMenuBar::MouseDown(VClic& ioClick) {
    Track(FindTitleAt(ioClick), false);
    return true;
}

} // namespace oldpack
