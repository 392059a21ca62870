#include "controls/VToolBar.h"

#include "BarItems.h"
#include "VToolbarDragger.h"
#include "controls/VClic.h"
#include "controls/VMenuBar.h"
#include "controls/VPushButton.h"
#include "controls/VSmallControls.h"
#include "controls/VTextMenu.h"
#include "graphics/VPainter.h"
#include "system/VResourceFile.h"
#include "system/VSystem.h"
#include "views/VWindow.h"

#include <algorithm>
#include <cmath>

namespace oldpack {

constexpr int32_t kBarMargin = 2, kGripSize = 8;

void VSpace::Draw(VPainter& ioPainter) {
    if (fIsSeparator) ioPainter.DrawFramedTextBox(kBarSeparatorElement, kNormalState, 0, 0, GetWidth(), GetHeight());
}

// ---- What has no room ----

class VToolBar::MoreButton : public VFrame {
public:
    static constexpr int32_t kSize = 14;

    explicit MoreButton(VToolBar* inBar) : VFrame(inBar), fBar(*inBar) {}

    void Draw(VPainter& ioPainter) override {
        const VStr<1> arrows(StandsUpright(fBar.GetDockSide()) ? u"\u02C5" : u"\u00BB");
        ioPainter.SetFont(kMenuFont);
        ioPainter.DrawFramedTextBox(kFlatButtonElement,
                                    fBar.fRest      ? kOnState
                                    : fIsUnderMouse ? kHotState
                                                    : kNormalState,
                                    0, 0, GetWidth(), GetHeight(), &arrows);
    }
    void MouseMoved(const VPoint& inPoint, bool inEntered) override {
        VFrame::MouseMoved(inPoint, inEntered);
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
        for (VFrame* item : fItems) item->SetParent(this);
        const BarPlaces places = PlaceInRows(fItems, margin, margin, widest);
        MoveAndResize(FindPlace(places.width + margin, places.height + margin));
        MoveToPlaces(fItems, places);
        SetVisible(true);
    }
    ~Rest() override {
        for (VFrame* item : fItems) {
            item->SetParent(&fBar);
            item->SetVisible(false);
        }
    }
    void Draw(VPainter& ioPainter) override {
        ioPainter.DrawFramedTextBox(kBackgroundElement, kNormalState, 0, 0, GetWidth(), GetHeight());
        ioPainter.DrawFramedTextBox(kGroupElement, kNormalState, 0, 0, GetWidth(), GetHeight());
    }

protected:
    void HandleEvent(const platform::Event& inEvent) override {
        const VPoint where(inEvent.where.x, inEvent.where.y);
        if (inEvent.kind == platform::Event::kMouseDown && !GetBounds().Contains(where)) return fBar.HideRest();
        VWindow::HandleEvent(inEvent);
    }

private:
    // Below the button, or beside it, as far as the screen goes.
    VRect FindPlace(int32_t inWidth, int32_t inHeight) const {
        const VPoint origin = fBar.fMore->GetScreenOrigin();
        const bool stands = StandsUpright(fBar.GetDockSide());
        VRect screen;
        if (!gSystem->GetDesktopBounds(screen, &origin)) screen = gSystem->GetMainScreenRect();
        const int32_t left = origin.x + (stands ? fBar.fMore->GetWidth() : fBar.fMore->GetWidth() - inWidth);
        const int32_t top = origin.y + (stands ? 0 : fBar.fMore->GetHeight());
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
    const std::unique_ptr<Rest> closed = std::move(fRest);
    fMore->Redraw(kRedrawLater);
}

// The button closes it itself.
void VToolBar::PressedElsewhere() {
    if (fRest && !VRect(0, 0, fMore->GetWidth(), fMore->GetHeight()).Contains(fMore->GetMouse())) HideRest();
}

// ---- The bar ----

VToolBar::VToolBar(VDockView& inDock, VResourceFile& inLayout, VResourceFile& inParts, int16_t inID)
    : VDockBar(inDock), fGrip(&Make<VDragArea>()), fMore(new MoreButton(this)) {
    enum Flags { kHasGrip = 0x20, kIsFullWidth = 0x10 };
    constexpr size_t items = 42;
    SetResourceID(inID);
    const StResource resource(inLayout, "XBAR"_code, inID);
    if (resource.Size() < items) return;
    const uint8_t* record = resource.Data();
    fHasGrip = record[1] & kHasGrip;
    fIsFullWidth = record[1] & kIsFullWidth;
    MakeItems(inParts, resource.Bytes().subspan(items));
}

VToolBar::~VToolBar() { HideRest(); }

// The items come home before they end.
void VToolBar::Close() {
    HideRest();
    VDockBar::Close();
}

void VToolBar::MakeItems(VResourceFile& inParts, std::span<const uint8_t> inList) {
    int16_t group = 0;
    for (const BarItemRecord& record : ReadBarItems(inList)) {
        if (record.type != "XBUT"_code) group = record.type == "XGRP"_code ? record.id : int16_t(0);
        VFrame* item = MakeBarItem(*this, inParts, record);
        if (!item) continue;
        if (group) static_cast<VPushButton*>(item)->SetGroupCommand(group);
        fItems.push_back(item);
    }
}

// ---- Sizes and places ----

VPoint VToolBar::Measure(VDockSide inSide) const {
    constexpr int32_t thinnest = 16, narrowest = 24;
    if (inSide == kFloatingBar) return GetFloatingSize();
    if (StandsUpright(inSide)) {
        const BarPlaces places = PlaceInColumn(fItems, kBarMargin, GetStart());
        return {std::max(places.width + kBarMargin, narrowest), places.height + kBarMargin};
    }
    const BarPlaces places = PlaceInRows(fItems, GetStart(), kBarMargin);
    return {fIsFullWidth ? kNoLimit : places.width + kBarMargin, std::max(places.height + kBarMargin, thinnest)};
}

// Of all ways to break the bar into rows, the one that looks most like a window.
VPoint VToolBar::GetFloatingSize() const {
    constexpr double ratio = 1.33;
    constexpr int32_t step = 5;
    VPoint best;
    const auto distance = [](VPoint size) { return std::abs(double(size.x) / std::max(size.y, 1) - ratio); };
    for (int32_t width = kNoLimit; width > 0;) {
        const BarPlaces places = PlaceInRows(fItems, GetStart(), kBarMargin, width);
        const VPoint size(places.width + kBarMargin, places.height + kBarMargin);
        if (width == kNoLimit || distance(size) < distance(best)) best = size;
        width = std::min(width, places.width) - step;
    }
    return best;
}

void VToolBar::LayOut() {
    HideRest();
    const VDockSide side = GetDockSide();
    const bool stands = StandsUpright(side);
    const int32_t width = GetWidth(), height = GetHeight(), start = GetStart();
    BarPlaces places = stands ? PlaceInColumn(fItems, kBarMargin, start)
                              : PlaceInRows(fItems, start, kBarMargin, side == kFloatingBar ? width : kNoLimit);
    const int32_t end = stands ? height : width;
    const auto endOf = [&](const VRect& place) { return stands ? place.GetBottom() : place.GetRight(); };
    const bool hasRoom = side == kFloatingBar || (stands ? places.height : places.width) <= end;
    const auto first =
        std::ranges::find_if(places.items, [&](const VRect& place) { return endOf(place) > end - MoreButton::kSize; });
    fRoomFor = hasRoom ? fItems.size() : size_t(first - places.items.begin());
    size_t shown = fRoomFor;
    while (shown && !hasRoom && IsSpace(*fItems[shown - 1])) shown--; // no line at the end
    for (size_t i = shown; i < fItems.size(); i++) places.items[i] = {};
    MoveToPlaces(fItems, places);

    fMore->SetVisible(!hasRoom);
    fMore->MoveAndResize(stands ? VRect(0, end - MoreButton::kSize, width, MoreButton::kSize)
                                : VRect(end - MoreButton::kSize, 0, MoreButton::kSize, height));
    fGrip->SetVisible(fHasGrip);
    fGrip->MoveAndResize(stands ? VRect(kBarMargin, kBarMargin, width - 2 * kBarMargin, kGripSize)
                                : VRect(kBarMargin, kBarMargin, kGripSize, height - 2 * kBarMargin));
}

void VToolBar::SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) {
    VDockBar::SetSize(inWidth, inHeight, kNoRedraw);
    LayOut();
    Redraw(inRedraw);
}

void VToolBar::SetHidden(bool inHidden) {
    VDockBar::SetHidden(inHidden);
    if (!IsShown()) HideRest();
}

void VToolBar::Draw(VPainter& ioPainter) {
    for (const VLookElement element : {kBackgroundElement, kRaisedElement})
        ioPainter.DrawFramedTextBox(element, kNormalState, 0, 0, GetWidth(), GetHeight());
}

// ---- What the user does with the bar itself ----

bool VToolBar::DispatchClick(VClic& ioClick) {
    const VFrameRef self(*this);
    if (VDockBar::DispatchClick(ioClick) || !self.Get()) return true;
    return ioClick.IsContext() && !ioClick.IsUp() && ContextClick(ioClick);
}

bool VToolBar::ContextClick(VClic& ioClick) {
    constexpr int16_t floatingMenu = 9000, dockedMenu = 9001;
    const bool floats = GetDockSide() == kFloatingBar;
    if (!IsCustomizable() || !(floats || fHasGrip)) return true;
    const VPoint origin = GetScreenOrigin();
    VTextMenu(*this, *gPlugInResFile, floats ? floatingMenu : dockedMenu)
        .PopUp(VPoint(origin.x + ioClick.x, origin.y + ioClick.y));
    return true;
}

intptr_t VToolBar::ReceiveMessage(VFrame* inSender, int32_t inCode, intptr_t inArgument) {
    VDockView& dock = GetDock();
    switch (inCode) {
    case kGripPressed: {
        VClic click = *reinterpret_cast<const VClic*>(inArgument);
        click.Offset(fGrip->GetBounds().left, fGrip->GetBounds().top);
        VToolbarDragger(dock, *this, click).Run();
        return true;
    }
    case kHideBar:
        if (GetDockSide() == kFloatingBar) dock.DockBarAgain(*this);
        dock.ShowBar(*this, false);
        return true;
    case kDockBar: dock.DockBarAgain(*this); return true;
    default: return dock.ReceiveMessage(inSender, inCode, inArgument);
    }
}

// ---- The menus ----

constexpr int32_t kMenuBarHeight = 24;

VMenuToolBar::VMenuToolBar(VDockView& inDock, VResourceFile& inLayout, VResourceFile& inParts, int16_t inID)
    : VDockBar(inDock) {
    constexpr uint8_t hasSpecialButton = 0x10;
    constexpr size_t items = 106;
    SetResourceID(inID);
    const StResource resource(inLayout, "XMBA"_code, inID);
    const std::vector<BarItemRecord> menus =
        resource.Size() > items ? ReadBarItems(resource.Bytes().subspan(items)) : std::vector<BarItemRecord>();
    fMenuBar = menus.empty() ? &Make<VMenuBar>() : &Make<VMenuBar>(inParts, menus[0].id);
    ShowSpecialButton(resource.Size() > 1 && resource.Data()[1] & hasSpecialButton);
}

void VMenuToolBar::ShowSpecialButton(bool inShow) {
    constexpr int16_t expandButton = 9054;
    constexpr int32_t expandCommand = 20;
    if (inShow == (fSpecialButton != nullptr)) return;
    if (inShow) {
        fSpecialButton = &Make<VPushButton>(*gPlugInResFile, expandButton, expandCommand);
        fSpecialButton->SetRollover(true);
    } else {
        delete std::exchange(fSpecialButton, nullptr);
    }
    SetSize(GetWidth(), GetHeight(), kRedrawLater);
}

VPoint VMenuToolBar::Measure(VDockSide) const { return {kNoLimit, kMenuBarHeight}; }

void VMenuToolBar::SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) {
    VDockBar::SetSize(inWidth, inHeight, inRedraw);
    constexpr int32_t margin = 4;
    int32_t room = inWidth;
    if (fSpecialButton) {
        room -= fSpecialButton->GetWidth() + 2 * margin;
        fSpecialButton->SetPosition(room + margin, (inHeight - fSpecialButton->GetHeight()) / 2, kRedrawLater);
    }
    fMenuBar->MoveAndResize({0, 0, std::max(room, 0), inHeight});
}

void VMenuToolBar::Draw(VPainter& ioPainter) {
    ioPainter.DrawFramedTextBox(kMenuBarElement, kNormalState, 0, 0, GetWidth(), GetHeight());
}

} // namespace oldpack
