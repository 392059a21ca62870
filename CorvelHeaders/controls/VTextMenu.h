// A menu of rows, each with its command: the pull-down menus of a bar, and those that pop up in documents. It comes
// from an 'XMNU' resource, or is put together:
//
//     VTextMenu menu(view);
//     menu.AddItem(kCutCommand);
//     menu.AddLine();
//     menu.AddItem(kBoldCommand).isCheckable = true;
#pragma once

#include "controls/VMenu.h"
#include "graphics/VIcon.h"

namespace oldpack {

struct VMenuItem {
    VStr<255> text{};         // empty: the command's name
    int32_t command = 0;      // without one that exists, the item is disabled
    int32_t argument = 0;     // of the command's message
    bool isCheckable = false; // shows the command's value, and flips it; members of a group always do
    bool isLine = false;
    std::shared_ptr<const VIcon> icon{};
    std::shared_ptr<VMenu> subMenu{};
};

class VTextMenu : public VMenu {
public:
    explicit VTextMenu(VFrame& inOwner, int32_t inCommand = 0) : VMenu(inOwner, inCommand) {}
    // A missing resource leaves it empty. The resource's command counts when no other is given.
    VTextMenu(VFrame& inOwner, VResourceFile& inFile, int16_t inID, int32_t inCommand = 0);
    void SetOwner(VFrame& inOwner) override;

    VMenuItem& AddItem(int32_t inCommand, const VString* inText = nullptr);
    void AddLine() { fItems.push_back({.isLine = true}); }
    void AddSubMenu(std::shared_ptr<VMenu> inMenu, int32_t inCommand); // its title is the item's text
    const std::vector<VMenuItem>& GetItems() const { return fItems; }

    VPoint LayOut(VPainter& ioPainter) override;
    void Draw(VPainter& ioPainter, int32_t inSelected) override;
    int32_t CountItems() const override { return int32_t(fItems.size()); }
    VRect GetItemRect(int32_t inItem) const override;
    bool IsItemEnabled(int32_t inItem) const override;
    void GetItemText(int32_t inItem, VString& outText) const override;
    int32_t FindItemOf(UniChar inLetter) const override;
    VMenu* GetSubMenu(int32_t inItem) const override { return fItems[size_t(inItem - 1)].subMenu.get(); }
    void SelectItem(int32_t inItem) override;

private:
    using Ancestors = std::vector<int16_t>; // the resources of the menus that it lies in

    void Load(VResourceFile& inFile, int16_t inID, Ancestors& ioAncestors);
    void LoadItem(VResourceFile& inFile, const uint8_t* inRecord, Ancestors& ioAncestors);
    void DrawRow(VPainter& ioPainter, int32_t inItem, const VRect& inRow, bool inSelected) const;
    UniChar GetMark(const VMenuItem& inItem) const; // of the font "%Menu"; 0 for none
    void GetShortcutText(const VMenuItem& inItem, VString& outText) const;

    std::vector<VMenuItem> fItems;
    std::vector<int32_t> fBottoms; // of the rows
    std::vector<int32_t> fLetters; // the place of its own in each item's text; -1 for none
    int32_t fWidth = 0;
    int32_t fTextLeft = 0; // behind marks and icons
};

} // namespace oldpack
