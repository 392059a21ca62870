// Titles in a row or a column, each with its menu. While one is open, the mouse and the arrow keys go on to its
// neighbours. Titles that a short bar has no room for are reached through a last one. With the option key, letters open
// menus: those that are underlined while it is held.
#pragma once

#include "controls/VMenu.h"

namespace oldpack {

class VMenuBar : public VFrame {
public:
    explicit VMenuBar(VView* inParent) : VFrame(inParent) {}
    VMenuBar(VView* inParent, VResourceFile& inFile, int16_t inID); // with the menus of an 'XMBR' resource

    void AddMenu(std::shared_ptr<VMenu> inMenu); // which belongs to the bar from then on
    VPoint GetNaturalSize(bool inUpright) const; // with room for all
    void SetUpright(bool inUpright);             // in a column

    // From the keyboard, which then walks through it.
    void Open() { Track(1, true); }
    bool OpenMenuOf(const VString& inLetter); // false when none has it

    void SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) override;
    void Draw(VPainter& ioPainter) override;
    void Idle(bool inPrepare) override;
    bool MouseDown(VClic& ioClick) override;

private:
    class Titles;
    struct Title {
        std::shared_ptr<VMenu> menu;
        VRect place;
    };

    void PlaceTitles();
    void ShowLetters(bool inShow);
    int32_t FindTitleAt(const VPoint& inPoint) const; // from 1; 0 for none
    void ShowOpen(int32_t inTitle);                   // 0 for none
    void Track(int32_t inTitle, bool inByKeys);

    std::vector<std::shared_ptr<VMenu>> fMenus;
    std::vector<Title> fTitles;
    std::vector<int32_t> fLetters; // the place of its own in each menu's title; -1 for none
    VPoint fPlacedSize;            // of all titles when they were placed
    int32_t fOpen = 0;             // from 1
    bool fIsUpright = false;
    bool fShowsLetters = false;
};

} // namespace oldpack
