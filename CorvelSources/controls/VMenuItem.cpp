/*
 * Measures and draws the rows of a menu: separators, texts, and texts that lead to a sub-menu. It
 * takes two passes: Measure widens one shared VMenuColumns to the largest icon, text and end part,
 * and Draw then lines each row up by the result. Draw therefore needs columns that have seen the
 * whole menu. The right end of a text row is left to MeasureEnd and DrawEnd, which serve a
 * shortcut or, in a sub-menu's row, an arrow, and have to agree on the room.
 */
#include "controls/VMenuItem.h"

#include "Mnemonics.h"
#include "controls/VKeySwitch.h"
#include "graphics/VPainter.h"

#include <algorithm>

namespace oldpack {

// ---- Columns: marks, icons, texts, and shortcuts or arrows ----

constexpr int32_t kIconGap = 8, kPadding = 10, kColumnGap = 28, kArrowWidth = 12;

int32_t VMenuColumns::GetTextLeft() const { return VMenu::kMarkWidth + icon; }
// Widths of text can be fractions. Adding 1 before cutting off leaves enough room: 40.5 and 40
// both become 41.
int32_t VMenuColumns::GetWidth() const { return GetTextLeft() + int32_t(text + 1) + int32_t(end + 1) + kPadding; }

// ---- Lines ----

int32_t VMenuItemLine::Measure(VPainter&, VMenuColumns&) const {
    // A fixed height whatever the font, and the columns stay as they are, since a line fits any
    // width.
    constexpr int32_t height = 9;
    return height;
}

void VMenuItemLine::Draw(VPainter& ioPainter, const VRect& inRow, const VMenuColumns&, bool, int32_t) const {
    ioPainter.GetLookHandler().DrawElement(ioPainter, kMenuSeparatorElement, kNormalState, kPadding,
                                           inRow.top + inRow.height / 2, inRow.width - 2 * kPadding, 0, nullptr, 0);
}

// ---- Texts ----

int32_t VMenuItemText::Measure(VPainter& ioPainter, VMenuColumns& ioColumns) const {
    constexpr int32_t space = 8;
    int32_t height = ioPainter.GetFontLineHeight() + space;
    if (fIcon) {
        // The gap belongs to the column, so a menu without icons has neither. An icon 16 wide
        // makes the column 24.
        ioColumns.icon = std::max(ioColumns.icon, fIcon->width + kIconGap);
        // The taller of text and icon decides. With a font line of 14 the row is 22; an icon 24
        // high raises it to 26.
        height = std::max(height, fIcon->height + 2);
    }
    VStr<255> text;
    GetText(text);
    ioColumns.text = std::max(ioColumns.text, ioPainter.GetStringWidth(text));
    ioColumns.end = std::max(ioColumns.end, MeasureEnd(ioPainter));
    return height;
}

UniChar VMenuItemText::GetMark() const {
    constexpr UniChar check = u'0', mixed = u'2';
    const VCommand* command = fMenu.FindCommand(GetCommandNumber());
    // Only a checkable item, or one whose command has a leader, may bear a mark; other commands
    // can have a value of 1 that means something else. 0 stands for no mark.
    if (!command || !(IsCheckable() || command->GetLeader())) return 0;
    const int32_t value = command->GetValueLong();
    return value == 1 ? check : value == 2 ? mixed : UniChar(0);
}

void VMenuItemText::Draw(VPainter& ioPainter, const VRect& inRow, const VMenuColumns& inColumns, bool inSelected,
                         int32_t inLetter) const {
    const bool isEnabled = IsEnabled();
    VMenu::BeginRow(ioPainter, inRow, inSelected, isEnabled);
    const int32_t left = inColumns.GetTextLeft();
    // Text and shortcut share this box, one at its left and one at its right. They stay apart
    // because the measured end includes a gap.
    const VRect box(left, inRow.top, inRow.GetRight() - kPadding - left, inRow.height);
    VStr<255> text;
    GetText(text);
    ioPainter.DrawTextInRect(text, kAtLeft, kCentered, box, true);
    const int32_t color = inSelected ? kSelectedMenuTextColor : isEnabled ? kMenuTextColor : kDisabledTextColor;
    UnderlineLetter(ioPainter, text, inLetter, color, kAtLeft, box);
    DrawEnd(ioPainter, box);
    if (fIcon) {
        // Centred in the row: an icon 16 high in a row of 22 starts 3 down.
        ioPainter.PushOrigin(VMenu::kMarkWidth, inRow.top + (inRow.height - fIcon->height) / 2);
        ioPainter.DrawIcon(*fIcon, inSelected ? kSelectedIcon : isEnabled ? kPlainIcon : kFadedIcon);
        ioPainter.PopOrigin();
    }
    if (const UniChar mark = GetMark())
        VMenu::DrawSymbol(ioPainter, mark, {0, inRow.top, VMenu::kMarkWidth, inRow.height});
}

double VMenuItemText::MeasureEnd(VPainter& ioPainter) const {
    const VShortcut* shortcut = fMenu.FindShortcut(GetCommandNumber());
    if (!shortcut) return 0;
    VStr<255> keys;
    shortcut->GetText(keys);
    // The gap is counted only along with a shortcut, so a menu that has none isn't widened.
    return ioPainter.GetStringWidth(keys) + kColumnGap;
}

void VMenuItemText::DrawEnd(VPainter& ioPainter, const VRect& inBox) const {
    const VShortcut* shortcut = fMenu.FindShortcut(GetCommandNumber());
    if (!shortcut) return;
    VStr<255> keys;
    shortcut->GetText(keys);
    ioPainter.DrawTextInRect(keys, kAtRight, kCentered, inBox, true);
}

void VMenuItemText::GetCommandName(VString& outText) const {
    // Cleared first, so that an unknown command gives an empty text and not what the caller had in
    // it.
    outText.ClearText(false);
    if (const VCommand* command = fMenu.FindCommand(GetCommandNumber())) outText.FromString(command->GetName());
}

// ---- Sub-menus ----

void VMenuItemSubText::GetText(VString& outText) const {
    outText.FromString(GetSubMenu()->GetTitle());
    // The sub-menu's own title comes first; the command's name only fills in for an empty one.
    if (outText.IsEmpty()) GetCommandName(outText);
}

// With no command of its own to ask, the row follows the menu it stands in.
bool VMenuItemSub::IsEnabled() const { return GetCommandNumber() ? VMenuItem::IsEnabled() : fMenu.IsEnabled(); }

// Always 14 + 12 = 26, as the arrow takes the place of a shortcut here. DrawEnd uses the last 12.
double VMenuItemSub::MeasureEnd(VPainter&) const { return kColumnGap / 2 + kArrowWidth; }

void VMenuItemSub::DrawEnd(VPainter& ioPainter, const VRect& inBox) const {
    VMenu::DrawSymbol(ioPainter, 1, {inBox.GetRight() - kArrowWidth, inBox.top, kArrowWidth, inBox.height});
}

} // namespace oldpack
