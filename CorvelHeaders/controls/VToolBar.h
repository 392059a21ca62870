// A bar of controls. What doesn't fit into a short one is reached through a button at its end.
#pragma once

#include "controls/VDockView.h"

namespace oldpack {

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
    void KeyTyped() override;
    void Idle(bool inPrepare) override;
    void Close() override;

    VCode GetKindCode() const override { return "XBAR"_code; }
    void SetHidden(bool inHidden) override;
    void Draw(VPainter& ioPainter) override;

protected:
    void LayoutItems() override;

private:
    class MoreButton;
    class Rest; // the window of what has no room

    VPoint FloatingSize() const;
    void ToggleRest();
    void HideRest();

    std::vector<VFrame*> fItems; // in their order; those that fRest shows, too
    MoreButton* fMore;
    size_t fRoomFor = 0;         // so many items
    std::unique_ptr<Rest> fRest; // while it is open
    bool fIsFullWidth = false;
};

} // namespace oldpack
