// A view that carries bars along its edges, and in what they leave free one client view. Bars stand in rows on their
// side, ordered by where they were put, and never cover each other. There may be a status bar below them all. A bar can
// also float, in a window of its own.
#pragma once

#include "controls/VDockBar.h"

#include <array>
#include <memory>

namespace oldpack {

class VResourceFile;
class VMenuToolBar;
class VStatusBar;
class VToolBarWindow;

class VDockView : public VView {
public:
    static constexpr int32_t kAtEnd = -10000; // as both coordinates of a bar

    explicit VDockView(VView* inParent);
    VDockView(VView* inParent, const VRect& inBounds);
    ~VDockView() override;

    // Makes the bars of an 'XDOK' resource. What is on them comes from the other file, unless the layout has it, too.
    void LoadDock(VResourceFile& inLayout, VResourceFile& inParts, int16_t inID);
    bool SaveDock(VResourceFile& ioLayout, int16_t inID) const; // what has changed since; false for nothing

    // An item for a bar, of a type that the library doesn't know; null for none.
    virtual VFrame* CreateCustomItem(VView& ioBar, VResourceFile& inFile, VCode inType, int16_t inID) {
        return nullptr;
    }

    // Bars. Changes are arranged at once, or together at the next idle pass.
    void DockBar(VDockBar& inBar, VDockSide inSide, int32_t inX, int32_t inY, bool inArrange);
    void DockBarAgain(VDockBar& inBar);                       // where it was before it floated
    void HideBar(VDockBar& inBar);                            // and it will show where it belongs
    void FloatBar(VDockBar& inBar, int32_t inX, int32_t inY); // on the desktop
    void KeepOnScreen(VDockBar& ioBar, const VPoint& inNear); // one that floats, on the screen that has the point
    void UndockBar(VDockBar& inBar, bool inArrange);
    void ShowBar(VDockBar& inBar, bool inShow);
    void ShowFloatingBars(bool inShow); // while the dock view is worked with
    void FloatBarsAgain();              // over the window to which the dock view has moved
    VDockBar* FindBar(int32_t inResourceID) const;
    std::vector<VDockBar*> GetBars() const; // those of the top, the bottom, the left, the right, then the floating ones
    int32_t CountBars() const { return int32_t(GetBars().size()) + (fStatusBar != nullptr); }
    void ArrangeBars();

    VMenuToolBar* GetMenuToolBar() const; // null for none

    // These two replace what there was, which is deleted.
    void SetStatusBar(VStatusBar* inBar);
    VStatusBar* GetStatusBar() const { return fStatusBar; }
    void ShowStatusBar(bool inShow);
    void SetClientView(VFrame* inView);

    VRect GetClientRect() const; // what the bars leave free

    void SetBackground(bool inOn) { fHasBackground = inOn; }
    bool HasBackground() const { return fHasBackground; }

    void SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) override;
    void SetHidden(bool inHidden) override;
    void IdleTree(bool inPrepare) override;
    void Close() override;
    bool DispatchClick(VClic& ioClick) override;
    void Draw(VPainter& ioPainter) override;

protected:
    void RemoveChild(VFrame& inChild) override;

private:
    using Bars = std::vector<VDockBar*>;

    Bars& BarsOf(VDockSide inSide) { return fBars[inSide]; }
    void TakeOut(VDockBar& inBar); // of its side or its window
    template <typename Place, typename Avoid, typename Note>
    void Arrange(VDockSide inSide, Place inPlace, Avoid inAvoid, Note inNote);
    static void KeepOrder(VDockBar& ioBar, const VPoint& inSize, const VRect& inBefore);
    void ArrangeTop();
    void ArrangeBottom(int32_t inGrowBox);
    void ArrangeLeft();
    void ArrangeRight(int32_t inGrowBox);
    int32_t KeepInHeight(int32_t inY) const;
    void LayOutClientView();

    std::array<Bars, 5> fBars; // by VDockSide
    std::vector<std::unique_ptr<VToolBarWindow>> fFloaters;
    VStatusBar* fStatusBar = nullptr;
    bool fStatusBarWasVisible = false; // when it was loaded
    VFrame* fClientView = nullptr;
    int32_t fStatusHeight = 0;
    int32_t fTop = 0, fBottom = 0, fLeft = 0, fRight = 0; // taken by the bars; the bottom with the status bar
    bool fHasBackground = true;
    bool fShowsFloaters = true;
    bool fArrangementPending = false;
};

} // namespace oldpack
