// A menu on the desktop: its window, the item that is selected, and what of a long menu is seen. Where there is more
// above or below, an arrow covers the edge.
#pragma once

#include "controls/VMenu.h"
#include "views/VWindow.h"

namespace oldpack {

class VMenuPanel : public VWindow {
public:
    VMenuPanel(VMenu& inMenu, const VRect& inBeside, VMenuSide inSide, bool inShowsLetters);

    VMenu& GetMenu() const { return fMenu; }
    int32_t GetSelected() const { return fSelected; }
    void Select(int32_t inItem, bool inShow);
    VRect GetItemBounds(int32_t inItem) const;     // on the desktop
    int32_t FindItem(const VPoint& inWhere) const; // there; 0 for none, and on the arrows

    // The next item that can be chosen, from the selected one; 0 when nothing lies there. Up and down go round.
    int32_t FindNeighbour(int32_t inDX, int32_t inDY) const;
    int32_t FindByText(const VString& inBeginning, bool inAfterSelected) const;

    int32_t GetArrowSpeed(const VPoint& inWhere) const; // in rows, above 0 on the lower arrow
    void ScrollBy(int32_t inRows);

    void Draw(VPainter& ioPainter) override;

private:
    static constexpr int32_t kEdge = 5, kArrow = 16, kRow = 20;

    void Place(const VRect& inBeside, VMenuSide inSide, const VPoint& inSize);
    int32_t GetSeenHeight() const { return GetHeight() - 2 * kEdge; }
    bool HasMoreAbove() const { return fTop > 0; }
    bool HasMoreBelow() const { return fTop + GetSeenHeight() < fSize.y; }
    void ScrollTo(int32_t inTop);
    void DrawBackground(VPainter& ioPainter);
    void DrawScrollArrow(VPainter& ioPainter, UniChar inSymbol, int32_t inTop);

    VMenu& fMenu;
    VPoint fSize; // of all items
    int32_t fTop = 0;
    int32_t fSelected = 0;
};

} // namespace oldpack
