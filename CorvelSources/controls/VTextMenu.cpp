/*
 * Builds a menu of text rows, from calls to AddItem and AddSubMenu or from an 'XMNU' resource
 * whose records may load further menus in turn. ComputeSize measures the rows and leaves their
 * bottoms, the columns and the shortcut letters behind, and GetItemRect, FindItemOf and DrawItems
 * index these by item. It therefore has to run before them, and again once items are added.
 * SelectItem ends the path: it changes the command's value where that applies and sends the
 * message. Items are numbered from 1, and 0 means none.
 */
#include "controls/VTextMenu.h"

#include "Mnemonics.h"
#include "Platform/Bytes.h"
#include "controls/VValueMenus.h"
#include "graphics/VPainter.h"
#include "system/VResourceFile.h"

#include <algorithm>

namespace oldpack {

// ---- Items ----

VTextMenu::VTextMenu(VFrame& inOwner, VResourceFile& inFile, int16_t inID, int32_t inCommand)
    : VMenu(inOwner, inCommand) {
    // The IDs of the resources now being loaded, outermost first. It starts empty and guards
    // against menus that contain themselves.
    Ancestors ancestors;
    LoadFromResource(inFile, inID, ancestors);
}

void VTextMenu::SetOwner(VFrame& inOwner) {
    VMenu::SetOwner(inOwner);
    // Submenus keep an owner of their own, so the new one is handed down through the whole tree.
    for (const auto& item : fItems)
        if (VMenu* menu = item->GetSubMenu()) menu->SetOwner(inOwner);
}

VMenuItem& VTextMenu::AddItem(int32_t inCommand) {
    return *fItems.emplace_back(std::make_unique<VMenuItemName>(*this, inCommand));
}

void VTextMenu::AddSubMenu(std::shared_ptr<VMenu> inMenu, int32_t inCommand) {
    fItems.push_back(std::make_unique<VMenuItemSubText>(*this, inCommand, std::move(inMenu)));
}

void VTextMenu::SelectItem(int32_t inItem) {
    // This also takes care of the 0 that FindItemOf returns when nothing matches.
    if (inItem < 1 || inItem > CountItems()) return;
    const VMenuItem& item = GetItem(inItem);
    VCommand* command = FindCommand(item.GetCommandNumber());
    if (!command) return;
    int32_t number = item.GetCommandNumber();
    // With a leader, the item's own command takes the value 1 but the message goes out under the
    // leader's number. If command 12 is led by 10, 12 is set and 10 is sent.
    if (const VCommand* leader = command->GetLeader()) {
        command->SetValueLong(1, kRedrawLater); // the others lose it
        number = leader->GetNumber();
    } else if (item.IsCheckable()) {
        // A toggle: 1 becomes 0, and whatever else was there becomes 1.
        command->SetValueLong(command->GetValueLong() != 1, kRedrawLater);
    }
    SendMessage(number, item.GetArgument());
}

// ---- Resources ----

// An 'XMNU' resource: a title of 16 bytes, the menu's command, 18 spare bytes, a count, and then for each item its text
// (32 bytes), an icon, two spare bytes, a command, a kind, flags, and the message's argument.
constexpr size_t kHeaderSize = 38, kRecordSize = 48;

void VTextMenu::LoadFromResource(VResourceFile& inFile, int16_t inID, Ancestors& ioAncestors) {
    const StResource resource(inFile, "XMNU"_code, inID);
    const std::span<const uint8_t> bytes = resource.Bytes();
    // A resource too short for the header leaves the menu without title and items.
    if (bytes.size() < kHeaderSize) return;
    inFile.ResolveStringReference(fTitle, bytes.first(16));
    // A command given by the creator wins over the one in the resource.
    if (!fCommand) fCommand = platform::GetI16(&bytes[16]);
    // A negative count has to become 0 before the cast, or it would turn into a huge number.
    const size_t count = size_t(std::max<int16_t>(platform::GetI16(&bytes[36]), 0));
    ioAncestors.push_back(inID);
    // The count is held to the records that really fit: 192 bytes give (192 - 38) / 48 = 3, even
    // if the header says 10.
    for (size_t i = 0; i < std::min(count, (bytes.size() - kHeaderSize) / kRecordSize); i++)
        LoadItem(inFile, &bytes[kHeaderSize + i * kRecordSize], ioAncestors);
    // Taken off again, so that two items side by side may open the same submenu; just a menu
    // inside itself is refused.
    ioAncestors.pop_back();
}

void VTextMenu::LoadItem(VResourceFile& inFile, const uint8_t* inRecord, Ancestors& ioAncestors) {
    const int32_t command = platform::GetI32(inRecord + 36);
    VStr<255> text;
    inFile.ResolveStringReference(text, {inRecord, 32});
    std::unique_ptr<VMenuItemText> item;
    const auto open = [&](std::shared_ptr<VMenu> menu) {
        item = std::make_unique<VMenuItemSub>(*this, command, text, std::move(menu));
    };
    switch (platform::GetU32(inRecord + 40)) {
    case "LINE"_code: return AddLine();
    case "NAME"_code: item = std::make_unique<VMenuItemName>(*this, command); break;
    case "TEXT"_code: item = std::make_unique<VMenuItemText>(*this, command, text); break;
    case "HIER"_code: {
        const auto id = int16_t(text.GetLong());
        // If menu 5 holds 7 and 7 holds 5 again, the inner 5 is dropped here. Without this the
        // loading would never end.
        if (!command || std::ranges::count(ioAncestors, id)) return;
        auto menu = std::make_shared<VTextMenu>(*GetOwner(), command);
        menu->LoadFromResource(inFile, id, ioAncestors);
        item = std::make_unique<VMenuItemSubText>(*this, command, std::move(menu));
        break;
    }
    case "FONT"_code:
    case "FNTT"_code: open(std::make_shared<VFontMenu>(*GetOwner(), command)); break;
    case "HCOL"_code: open(std::make_shared<VColorMenu>(*GetOwner(), command)); break;
    case "HPAT"_code: open(std::make_shared<VPatternMenu>(*GetOwner(), command)); break;
    default: return;
    }
    if (const int16_t icon = platform::GetI16(inRecord + 32)) item->SetIcon(std::make_unique<VIcon>(icon, &inFile));
    // The flag is the top bit of the word, which makes the signed value negative. An item that
    // opens a submenu can't be checked.
    item->SetCheckable(!item->GetSubMenu() && platform::GetI16(inRecord + 44) < 0);
    item->SetArgument(platform::GetI16(inRecord + 46));
    fItems.push_back(std::move(item));
}

// ---- Layout and drawing ----

VPoint VTextMenu::ComputeSize(VPainter& ioPainter) {
    ioPainter.SetFont(kMenuFont);
    int32_t bottom = 0;
    VStr<255> text;
    std::vector<std::u16string> texts;
    fBottoms.clear();
    fColumns = {};
    for (const auto& item : fItems) {
        // Running sums: heights of 16, 6 and 16 are kept as 16, 22 and 38.
        fBottoms.push_back(bottom += item->Measure(ioPainter, fColumns));
        item->GetText(text);
        texts.push_back(text.CreateCFString());
    }
    fLetters = ChooseMnemonics(texts);
    // The width is asked for after the loop, when every item has been measured against the shared
    // columns.
    return {fColumns.GetWidth(), bottom};
}

VRect VTextMenu::GetItemRect(int32_t inItem) const {
    // The bottom of the item before is the top of this one. With bottoms 16, 22 and 38, item 2
    // starts at 16 and is 6 high.
    const int32_t top = inItem > 1 ? fBottoms[size_t(inItem - 2)] : 0;
    return {0, top, fColumns.GetWidth(), fBottoms[size_t(inItem - 1)] - top};
}

int32_t VTextMenu::FindItemOf(UniChar inLetter) const {
    VStr<255> text;
    for (int32_t item = 1; item <= CountItems(); item++) {
        const int32_t place = fLetters[size_t(item - 1)];
        GetItemText(item, text);
        // Places count from 0 and are negative for an item without a letter, while GetUniCharAt
        // counts from 1. Both letters are folded, and the first match wins.
        if (place >= 0 && FoldLetter(text.GetUniCharAt(place + 1)) == FoldLetter(inLetter)) return item;
    }
    return 0;
}

void VTextMenu::DrawItems(VPainter& ioPainter, int32_t inSelected) {
    for (int32_t item = 1; item <= CountItems(); item++) {
        const VRect row = GetItemRect(item);
        // A letter of -1 tells Draw that there is none to show.
        const int32_t letter = fShowsLetters ? fLetters[size_t(item - 1)] : -1;
        if (ioPainter.IsRectObjectVisible(row))
            GetItem(item).Draw(ioPainter, row, fColumns, item == inSelected, letter);
    }
}

} // namespace oldpack
