// Titles in a row, each with its menu. While one is open, the mouse and the arrow keys go on to its neighbours. Titles
// that a narrow bar has no room for are reached through a last one.
#pragma once

#include "controls/VMenu.h"

namespace oldpack {

class VMenuBar : public VFrame {
public:
    explicit VMenuBar(VView* inParent) : VFrame(inParent) {}
    VMenuBar(VView* inParent, VResourceFile& inFile, int16_t inID); // with the menus of an 'XMBR' resource

    void AddMenu(std::shared_ptr<VMenu> inMenu); // which belongs to the bar from then on
    const std::vector<std::shared_ptr<VMenu>>& GetMenus() const { return fMenus; }
    int32_t GetNaturalWidth() const; // with room for all

    // From the keyboard, which then walks through it.
    void Open() { Track(1, true); }
    bool OpenMenuWith(const VString& inInitial); // false when no title begins with it

    void SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) override;
    void Draw(VPainter& ioPainter) override;
    bool MouseDown(VClic& ioClick) override;

private:
    class Titles;
    struct Title {
        std::shared_ptr<VMenu> menu;
        int32_t left, width;
    };

    void PlaceTitles();
    int32_t FindTitleAt(const VPoint& inPoint) const; // from 1; 0 for none
    void ShowOpen(int32_t inTitle);                   // 0 for none
    void Track(int32_t inTitle, bool inByKeys);

    std::vector<std::shared_ptr<VMenu>> fMenus;
    std::vector<Title> fTitles;
    int32_t fPlacedWidth = 0; // of all titles when they were placed
    int32_t fOpen = 0;        // from 1
};

} // namespace oldpack
