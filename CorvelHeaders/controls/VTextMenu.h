// A menu of rows, each with its command: the pull-down menus of a bar, and those that pop up in documents. It comes
// from an 'XMNU' resource, or is put together:
//
//     VTextMenu menu(view);
//     menu.AddItem(kCutCommand);
//     menu.AddLine();
//     menu.AddItem(kBoldCommand).SetCheckable(true);
#pragma once

#include "controls/VMenuItem.h"

namespace oldpack {

class VTextMenu : public VMenu {
public:
    explicit VTextMenu(VFrame& inOwner, int32_t inCommand = 0) : VMenu(inOwner, inCommand) {}
    // A missing resource leaves it empty. The resource's command counts when no other is given.
    VTextMenu(VFrame& inOwner, VResourceFile& inFile, int16_t inID, int32_t inCommand = 0);
    void SetOwner(VFrame& inOwner) override;

    VMenuItem& AddItem(int32_t inCommand); // with the command's name
    void AddLine() { fItems.push_back(std::make_unique<VMenuItemLine>(*this)); }
    void AddSubMenu(std::shared_ptr<VMenu> inMenu, int32_t inCommand); // its title is the item's text
    const VMenuItem& GetItem(int32_t inItem) const { return *fItems[size_t(inItem - 1)]; }

    VPoint ComputeSize(VPainter& ioPainter) override;
    void DrawItems(VPainter& ioPainter, int32_t inSelected) override;
    int32_t CountItems() const override { return int32_t(fItems.size()); }
    VRect GetItemRect(int32_t inItem) const override;
    bool IsItemEnabled(int32_t inItem) const override { return GetItem(inItem).IsEnabled(); }
    void GetItemText(int32_t inItem, VString& outText) const override { GetItem(inItem).GetText(outText); }
    int32_t FindItemOf(UniChar inLetter) const override;
    VMenu* GetSubMenu(int32_t inItem) const override { return GetItem(inItem).GetSubMenu(); }
    void SelectItem(int32_t inItem) override;

private:
    using Ancestors = std::vector<int16_t>; // the resources of the menus that it lies in

    void LoadFromResource(VResourceFile& inFile, int16_t inID, Ancestors& ioAncestors);
    void LoadItem(VResourceFile& inFile, const uint8_t* inRecord, Ancestors& ioAncestors);

    std::vector<std::unique_ptr<VMenuItem>> fItems;
    std::vector<int32_t> fBottoms; // of the rows
    std::vector<int32_t> fLetters; // the place of its own in each item's text; -1 for none
    VMenuColumns fColumns;
};

} // namespace oldpack
