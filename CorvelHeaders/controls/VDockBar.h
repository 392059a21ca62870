// A bar along an edge of a dock view, or in a window of its own. The user drags it by its grip to another side, or out
// to float, and has a menu of its own to hide it.
#pragma once

#include "views/VView.h"

namespace oldpack {

class VDockView;

enum VDockSide : uint8_t { kFloatingBar, kLeftSide, kTopSide, kRightSide, kBottomSide };

// The commands that a bar's own menu has.
enum VBarCommand : int32_t { kHideBar = 31, kDockBar, kChooseBars };

inline bool StandsUpright(VDockSide inSide) { return inSide == kLeftSide || inSide == kRightSide; }

class VDockBar : public VView {
public:
    explicit VDockBar(VDockView& inDock);

    // It gets as much room as it wants, or as there is.
    virtual VPoint Measure(VDockSide inSide) const = 0; // the size that it wants there
    virtual void PressedElsewhere() {}                  // something that it has open closes
    virtual void KeyTyped() {}                          // the same, unless the keys are there

    // Its user can hide it, and choose others instead.
    void SetCustomizable(bool inCustomizable) { fIsCustomizable = inCustomizable; }
    bool IsCustomizable() const { return fIsCustomizable; }

    VDockView& GetDock() const { return fDock; }
    VDockSide GetDockSide() const { return fFloats ? kFloatingBar : fSide; }
    // Where a floating one comes back to. One that was never docked belongs where it floats.
    VDockSide GetHomeSide() const { return fSide; }
    VPoint GetHome() const;

    void SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) override;
    bool DispatchClick(VClic& ioClick) override;
    void DispatchWheel(VClic&) override {}
    bool ContextClick(VClic& ioClick) override;
    intptr_t ReceiveMessage(VFrame* inSender, int32_t inCode, intptr_t inArgument) override;

protected:
    static constexpr int32_t kMargin = 2;

    void SetHasGrip(bool inHasGrip) { fHasGrip = inHasGrip; }
    int32_t GetStart() const { return fHasGrip ? 14 : kMargin; } // of what stands behind the grip
    virtual void LayoutItems() {}                                // in the size that it has

private:
    friend class VDockView;

    void DragBar(const VClic& inOnGrip); // until the button is released

    VDockView& fDock;
    VFrame* fGrip;
    VDockSide fSide = kTopSide;
    bool fFloats = false, fIsCustomizable = true, fHasGrip = false;
    bool fWasVisible = false, fWasMoved = false; // when it was loaded, and since
    VPoint fHome; // along its side, where it was put, whatever keeps it from standing there now
};

} // namespace oldpack
