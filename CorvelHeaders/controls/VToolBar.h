// Bars of controls. A tool bar is a strip that the user drags by its grip to another side of its dock view, or out of
// it to float. What doesn't fit into a short one is reached through a button at its end.
#pragma once

#include "controls/VDockView.h"

namespace oldpack {

class VMenuBar;
class VPushButton;

// Room between items, empty or with a line in it.
class VSpace : public VFrame {
public:
    static constexpr int32_t kSize = 8;

    VSpace(VView* inParent, bool inIsSeparator)
        : VFrame(inParent, VRect(0, 0, kSize, kSize)), fIsSeparator(inIsSeparator) {}
    VCode GetKindCode() const override { return "XSPC"_code; }
    void Draw(VPainter& ioPainter) override;

private:
    bool fIsSeparator;
};

class VToolBar : public VDockBar {
public:
    // From an 'XBAR' of the layout; its items are resources of the parts. LoadDock docks it.
    VToolBar(VDockView& inDock, VResourceFile& inLayout, VResourceFile& inParts, int16_t inID);
    ~VToolBar() override;

    VPoint Measure(VDockSide inSide) const override;
    void PressedElsewhere() override;
    void Close() override;

    VCode GetKindCode() const override { return "XBAR"_code; }
    void SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) override;
    void SetHidden(bool inHidden) override;
    void Draw(VPainter& ioPainter) override;
    bool DispatchClick(VClic& ioClick) override;
    void DispatchWheel(VClic&) override {}
    bool ContextClick(VClic& ioClick) override;
    intptr_t ReceiveMessage(VFrame* inSender, int32_t inCode, intptr_t inArgument) override;

private:
    class MoreButton;
    class Rest; // the window of what has no room

    void MakeItems(VResourceFile& inParts, std::span<const uint8_t> inList);
    int32_t GetStart() const { return fHasGrip ? 14 : 2; } // of the items
    VPoint GetFloatingSize() const;
    void LayOut();
    void ToggleRest();
    void HideRest();

    std::vector<VFrame*> fItems; // in their order; those that fRest shows, too
    VFrame* fGrip;
    MoreButton* fMore;
    size_t fRoomFor = 0;         // so many items
    std::unique_ptr<Rest> fRest; // while it is open
    bool fHasGrip = false, fIsFullWidth = false;
};

// The menus of an area in a row, over its whole width, and at the end perhaps the button that shows the area in a
// window of its own.
class VMenuToolBar : public VDockBar {
public:
    VMenuToolBar(VDockView& inDock, VResourceFile& inLayout, VResourceFile& inParts, int16_t inID); // from an 'XMBA'

    VMenuBar& GetMenuBar() const { return *fMenuBar; }
    void ShowSpecialButton(bool inShow);

    VPoint Measure(VDockSide inSide) const override;
    VCode GetKindCode() const override { return "XMBA"_code; }
    void SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) override;
    void Draw(VPainter& ioPainter) override;

private:
    VMenuBar* fMenuBar;
    VPushButton* fSpecialButton = nullptr; // null for none
};

} // namespace oldpack
