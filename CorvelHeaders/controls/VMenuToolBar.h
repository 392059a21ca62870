// The menus of an area, over its whole width on top or at the bottom, in a column elsewhere. At the end of the row
// there may be other items, as on a tool bar, and the button that shows the area in a window of its own.
#pragma once

#include "controls/VDockView.h"

namespace oldpack {

class VMenuBar;
class VPushButton;

class VMenuToolBar : public VDockBar {
public:
    VMenuToolBar(VDockView& inDock, VResourceFile& inLayout, VResourceFile& inParts, int16_t inID); // from an 'XMBA'

    VMenuBar& GetMenuBar() const { return *fMenuBar; }
    void SetSpecialButton(bool inShow);

    VPoint Measure(VDockSide inSide) const override;
    VCode GetKindCode() const override { return "XMBA"_code; }
    void Draw(VPainter& ioPainter) override;

protected:
    void LayoutItems() override;

private:
    bool TakeMenu(VFrame* ioItem); // whether it was one

    VMenuBar* fMenuBar;
    std::vector<VFrame*> fItems;           // besides the menus
    VPushButton* fSpecialButton = nullptr; // null for none
};

} // namespace oldpack
