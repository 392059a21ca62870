// A view that carries bars along its edges, and in what they leave free one client view. Bars stand in rows on their
// side, ordered by where they were put, and never cover each other. There may be a status bar below them all.
#pragma once

#include "views/VView.h"

#include <array>

namespace oldpack {

class VResourceFile;

enum VDockSide : uint8_t { kFloatingBar, kLeftSide, kTopSide, kRightSide, kBottomSide };

// A bar as the dock view sees it: its view, its place, and what it keeps of both.
class VDockBar : public VView {
public:
    using VView::VView;

    VDockSide GetDockSide() const { return fDockSide; }
    VDockSide GetPreviousSide() const { return fPreviousSide; }
    void SetDockSide(VDockSide inSide) { fPreviousSide = std::exchange(fDockSide, inSide); }
    virtual void FitToSide() = 0;                      // takes the size that its side asks for
    virtual void SaveState(VResourceFile& ioFile) = 0; // side, position and whether it is shown
    virtual void Float(int32_t inX, int32_t inY) = 0;  // opens its window, at a place on the screen
    virtual void CloseFloatingWindow() = 0;

private:
    VDockSide fDockSide = kFloatingBar, fPreviousSide = kFloatingBar;
};

class VDockView : public VView {
public:
    static constexpr int32_t kAtEnd = -10000; // as both coordinates of a bar

    using VView::VView;

    // Bars. Changes are arranged at once, or together at the next idle pass.
    void DockBar(VDockBar& inBar, VDockSide inSide, int32_t inX, int32_t inY, bool inArrange);
    void UndockBar(VDockBar& inBar, bool inArrange);
    VDockBar* FindBar(int32_t inResourceID) const;
    std::vector<VDockBar*> GetBars() const; // those of the top, the bottom, the left, the right, then the floating ones
    int32_t CountBars() const { return int32_t(GetBars().size()) + (fStatusBar != nullptr); }
    void ArrangeBars();

    // These two replace what there was, which is deleted.
    void SetStatusBar(VDockBar* inBar);
    VDockBar* GetStatusBar() const { return fStatusBar; }
    void SetClientView(VFrame* inView);
    VFrame* GetClientView() const { return fClientView; }

    void SetBackground(bool inOn) { fHasBackground = inOn; }
    bool HasBackground() const { return fHasBackground; }

    void SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) override;
    void SetHidden(bool inHidden) override;
    void IdleTree(bool inPrepare) override;
    void Draw(VPainter& ioPainter) override;

protected:
    void RemoveChild(VFrame& inChild) override;

private:
    using Bars = std::vector<VDockBar*>;

    Bars& BarsOf(VDockSide inSide) { return fBars[inSide]; }
    void ArrangeTop();
    void ArrangeBottom(int32_t inGrowBox);
    void ArrangeLeft();
    void ArrangeRight(int32_t inGrowBox);
    int32_t KeepInHeight(int32_t inY) const;
    VRect GetClientRect() const;
    void LayOutClientView();

    std::array<Bars, 5> fBars; // by VDockSide
    VDockBar* fStatusBar = nullptr;
    VFrame* fClientView = nullptr;
    int32_t fStatusHeight = 0;
    int32_t fTop = 0, fBottom = 0, fLeft = 0, fRight = 0; // taken by the bars; the bottom with the status bar
    bool fHasBackground = true;
    bool fArrangementPending = false;
};

} // namespace oldpack
