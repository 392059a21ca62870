#include "controls/VTextMenu.h"

#include "Mnemonics.h"
#include "Platform/Bytes.h"
#include "controls/VKeySwitch.h"
#include "controls/VValueMenus.h"
#include "graphics/VPainter.h"
#include "system/VResourceFile.h"

#include <algorithm>

namespace oldpack {

// ---- Items ----

VTextMenu::VTextMenu(VFrame& inOwner, VResourceFile& inFile, int16_t inID, int32_t inCommand)
    : VMenu(inOwner, inCommand) {
    Ancestors ancestors;
    Load(inFile, inID, ancestors);
}

void VTextMenu::SetOwner(VFrame& inOwner) {
    VMenu::SetOwner(inOwner);
    for (const VMenuItem& item : fItems)
        if (item.subMenu) item.subMenu->SetOwner(inOwner);
}

VMenuItem& VTextMenu::AddItem(int32_t inCommand, const VString* inText) {
    VMenuItem& item = fItems.emplace_back(VMenuItem{.command = inCommand});
    if (inText) item.text.FromString(*inText);
    return item;
}

void VTextMenu::AddSubMenu(std::shared_ptr<VMenu> inMenu, int32_t inCommand) {
    VMenuItem& item = AddItem(inCommand, &inMenu->GetTitle());
    item.subMenu = std::move(inMenu);
}

bool VTextMenu::IsItemEnabled(int32_t inItem) const {
    const VMenuItem& item = fItems[size_t(inItem - 1)];
    if (item.isLine || !IsEnabled()) return false;
    return item.command ? IsCommandEnabled(item.command) : bool(item.subMenu);
}

void VTextMenu::GetItemText(int32_t inItem, VString& outText) const {
    const VMenuItem& item = fItems[size_t(inItem - 1)];
    outText.FromString(item.text);
    if (const VCommand* command = item.text.IsEmpty() ? FindCommand(item.command) : nullptr)
        outText.FromString(command->GetName());
}

UniChar VTextMenu::GetMark(const VMenuItem& inItem) const {
    constexpr UniChar kCheck = u'0', kMixed = u'2';
    const VCommand* command = FindCommand(inItem.command);
    if (!command || !(inItem.isCheckable || command->GetLeader())) return 0;
    const int32_t value = command->GetLong();
    return value == 1 ? kCheck : value == 2 ? kMixed : UniChar(0);
}

void VTextMenu::GetShortcutText(const VMenuItem& inItem, VString& outText) const {
    outText.ClearText(false);
    const VFrame* owner = GetOwner();
    if (!owner || !inItem.command || inItem.subMenu) return;
    if (const VShortcut* shortcut = owner->GetShortcutForCommand(inItem.command)) shortcut->GetText(outText);
}

void VTextMenu::SelectItem(int32_t inItem) {
    if (inItem < 1 || inItem > CountItems()) return;
    const VMenuItem& item = fItems[size_t(inItem - 1)];
    VCommand* command = FindCommand(item.command);
    if (!command) return;
    int32_t number = item.command;
    if (const VCommand* leader = command->GetLeader()) {
        command->SetLong(1, kRedrawLater); // the others lose it
        number = leader->GetNumber();
    } else if (item.isCheckable) {
        command->SetLong(command->GetLong() != 1, kRedrawLater);
    }
    Send(number, item.argument);
}

// ---- Resources ----

// An 'XMNU' resource: a title of 16 bytes, the menu's command, 18 spare bytes, a count, and then for each item its text
// (32 bytes), an icon, two spare bytes, a command, a kind, flags, and the message's argument.
constexpr size_t kHeaderSize = 38, kRecordSize = 48;

void VTextMenu::Load(VResourceFile& inFile, int16_t inID, Ancestors& ioAncestors) {
    const StResource resource(inFile, "XMNU"_code, inID);
    const std::span<const uint8_t> bytes = resource.Bytes();
    if (bytes.size() < kHeaderSize) return;
    inFile.ResolveStringReference(fTitle, bytes.first(16));
    if (!fCommand) fCommand = platform::GetI16(&bytes[16]);
    const size_t count = size_t(std::max<int16_t>(platform::GetI16(&bytes[36]), 0));
    ioAncestors.push_back(inID);
    for (size_t i = 0; i < std::min(count, (bytes.size() - kHeaderSize) / kRecordSize); i++)
        LoadItem(inFile, &bytes[kHeaderSize + i * kRecordSize], ioAncestors);
    ioAncestors.pop_back();
}

void VTextMenu::LoadItem(VResourceFile& inFile, const uint8_t* inRecord, Ancestors& ioAncestors) {
    VMenuItem item{.command = platform::GetI32(inRecord + 36), .argument = platform::GetI16(inRecord + 46)};
    const int16_t icon = platform::GetI16(inRecord + 32);
    if (icon) item.icon = std::make_shared<VIcon>(icon, &inFile);
    inFile.ResolveStringReference(item.text, {inRecord, 32});
    switch (platform::GetU32(inRecord + 40)) {
    case "LINE"_code: return AddLine();
    case "NAME"_code: item.text.ClearText(false); [[fallthrough]];
    case "TEXT"_code: item.isCheckable = platform::GetI16(inRecord + 44) < 0; break;
    case "HIER"_code: {
        const auto id = int16_t(item.text.GetLong());
        if (!item.command || std::ranges::count(ioAncestors, id)) return;
        auto menu = std::make_shared<VTextMenu>(*GetOwner(), item.command);
        menu->Load(inFile, id, ioAncestors);
        item.text.FromString(menu->GetTitle());
        item.subMenu = std::move(menu);
        break;
    }
    case "FONT"_code:
    case "FNTT"_code: item.subMenu = std::make_shared<VFontMenu>(*GetOwner(), item.command); break;
    case "HCOL"_code: item.subMenu = std::make_shared<VColorMenu>(*GetOwner(), item.command); break;
    case "HPAT"_code: item.subMenu = std::make_shared<VPatternMenu>(*GetOwner(), item.command); break;
    default: return;
    }
    fItems.push_back(std::move(item));
}

// ---- Layout and drawing ----

constexpr int32_t kMarkWidth = 22, kIconGap = 8, kPadding = 10, kColumnGap = 28, kArrowWidth = 12;
constexpr int32_t kRowSpace = 8, kLineHeight = 9;

VPoint VTextMenu::LayOut(VPainter& ioPainter) {
    ioPainter.SetFont(kMenuFont);
    const int32_t lineHeight = ioPainter.GetFontLineHeight() + kRowSpace;
    double text = 0, shortcut = 0;
    int32_t icon = 0, bottom = 0;
    VStr<255> label;
    std::vector<std::u16string> texts;
    fBottoms.clear();
    for (const VMenuItem& item : fItems) {
        int32_t height = item.isLine ? kLineHeight : lineHeight;
        if (item.icon) {
            icon = std::max(icon, item.icon->width + kIconGap);
            height = std::max(height, item.icon->height + 2);
        }
        fBottoms.push_back(bottom += height);
        texts.emplace_back();
        if (item.isLine) continue;
        GetItemText(int32_t(fBottoms.size()), label);
        texts.back() = label.CreateCFString();
        text = std::max(text, ioPainter.GetStringWidth(label));
        GetShortcutText(item, label);
        if (!label.IsEmpty()) shortcut = std::max(shortcut, ioPainter.GetStringWidth(label) + kColumnGap);
        if (item.subMenu) shortcut = std::max<double>(shortcut, kColumnGap / 2 + kArrowWidth);
    }
    fLetters = ChooseMnemonics(texts);
    fTextLeft = kMarkWidth + icon;
    fWidth = fTextLeft + int32_t(text + 1) + int32_t(shortcut + 1) + kPadding;
    return {fWidth, bottom};
}

VRect VTextMenu::GetItemRect(int32_t inItem) const {
    const int32_t top = inItem > 1 ? fBottoms[size_t(inItem - 2)] : 0;
    return {0, top, fWidth, fBottoms[size_t(inItem - 1)] - top};
}

int32_t VTextMenu::FindItemOf(UniChar inLetter) const {
    VStr<255> text;
    for (int32_t item = 1; item <= CountItems(); item++) {
        const int32_t place = fLetters[size_t(item - 1)];
        GetItemText(item, text);
        if (place >= 0 && FoldLetter(text.GetUniCharAt(place + 1)) == FoldLetter(inLetter)) return item;
    }
    return 0;
}

void VTextMenu::Draw(VPainter& ioPainter, int32_t inSelected) {
    for (int32_t item = 1; item <= CountItems(); item++) {
        const VRect row = GetItemRect(item);
        if (ioPainter.IsRectVisible(row)) DrawRow(ioPainter, item, row, item == inSelected);
    }
}

void VTextMenu::DrawRow(VPainter& ioPainter, int32_t inItem, const VRect& inRow, bool inSelected) const {
    const VMenuItem& item = fItems[size_t(inItem - 1)];
    if (item.isLine) {
        ioPainter.GetLookHandler().DrawElement(ioPainter, kMenuSeparatorElement, kNormalState, kPadding,
                                               inRow.top + inRow.height / 2, inRow.width - 2 * kPadding, 0, nullptr, 0);
        return;
    }
    const bool isEnabled = IsItemEnabled(inItem);
    BeginRow(ioPainter, inRow, inSelected, isEnabled);
    const int32_t right = inRow.GetRight() - kPadding;
    const auto draw = [&](const VString& text, int32_t align, int32_t left, int32_t end) {
        ioPainter.DrawTextInBox(text, align, kCentered, left, inRow.top, end - left, inRow.height, true);
    };
    VStr<255> text;
    GetItemText(inItem, text);
    draw(text, kAtLeft, fTextLeft, right);
    if (fShowsLetters)
        UnderlineLetter(ioPainter, text, fLetters[size_t(inItem - 1)],
                        inSelected  ? kSelectedMenuTextColor
                        : isEnabled ? kMenuTextColor
                                    : kDisabledTextColor,
                        kAtLeft, {fTextLeft, inRow.top, right - fTextLeft, inRow.height});
    GetShortcutText(item, text);
    draw(text, kAtRight, fTextLeft, right);
    if (item.icon) {
        ioPainter.PushOrigin(kMarkWidth, inRow.top + (inRow.height - item.icon->height) / 2);
        ioPainter.DrawIcon(*item.icon, isEnabled ? kPlainIcon : kFadedIcon);
        ioPainter.PopOrigin();
    }
    if (item.subMenu) DrawSymbol(ioPainter, 1, {right - kArrowWidth, inRow.top, kArrowWidth, inRow.height});
    if (const UniChar mark = GetMark(item)) DrawSymbol(ioPainter, mark, {0, inRow.top, kMarkWidth, inRow.height});
}

} // namespace oldpack
