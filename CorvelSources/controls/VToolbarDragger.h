// A drag of a tool bar by its grip. The bar floats along with the mouse, a frame shows where it would dock, and there
// it goes when it is released.
#pragma once

#include "controls/VDockView.h"
#include "views/VDragger.h"

namespace oldpack {

class VToolbarDragger : public VDragger {
public:
    VToolbarDragger(VDockView& ioDock, VDockBar& ioBar, const VClic& inClick);

protected:
    void DragTo(int32_t inDX, int32_t inDY) override;
    void EndDrag() override;
    void DrawFeedback() override;

private:
    VDockSide FindSide() const; // kFloatingBar for none
    VRect GetPlace() const;     // there

    VDockView& fDock;
    VDockBar& fBar;
    VPoint fHold; // of the mouse on the bar
    bool fHasMoved = false;
    VRect fFrame; // as it is drawn
};

} // namespace oldpack
