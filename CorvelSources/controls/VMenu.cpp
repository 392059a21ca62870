/*
 * Holds what menus have in common: running them through the tracker, finding items, reaching
 * commands and shortcuts through the owner, and drawing parts of a row. The owner is held by a
 * reference that can turn null, so each lookup tests it first.
 */
#include "controls/VMenu.h"

#include "VMenuTracker.h"
#include "graphics/VPainter.h"

namespace oldpack {

VMenuChoice VMenu::Ask(const VRect& inBeside, VMenuSide inSide) { return VMenuTracker().Run(*this, inBeside, inSide); }

bool VMenu::PopUpSelect(const VRect& inBeside, VMenuSide inSide) {
    const VMenuChoice choice = Ask(inBeside, inSide);
    // The choice may come from a submenu, so the item is selected in the menu that the tracker
    // names, not in this one.
    if (choice.menu) choice.menu->SelectItem(choice.item);
    return choice.menu;
}

int32_t VMenu::FindItemAt(const VPoint& inPoint) const {
    // Items count from 1, and 0 means none. Going from the last to the first lets the later item
    // win where two overlap.
    for (int32_t item = CountItems(); item; item--)
        if (GetItemRect(item).Contains(inPoint)) return item;
    return 0;
}

VCommand* VMenu::FindCommand(int32_t inNumber) const {
    const VFrame* owner = fOwner.Get();
    // Number 0 stands for an item without a command.
    return owner && inNumber ? owner->GetCommand(inNumber) : nullptr;
}

bool VMenu::IsCommandEnabled(int32_t inNumber) const {
    const VCommand* command = FindCommand(inNumber);
    return command && command->GetState();
}

const VShortcut* VMenu::FindShortcut(int32_t inCommand) const {
    const VFrame* owner = fOwner.Get();
    return owner && inCommand ? owner->GetShortcutForCommand(inCommand) : nullptr;
}

void VMenu::SendMessage(int32_t inCommand, int32_t inArgument) {
    if (VFrame* owner = fOwner.Get()) owner->ReceiveMessage(owner, inCommand, inArgument);
}

// Font and text colour stay set for the caller to draw the row with. A selected row takes the
// selected colour even when disabled.
void VMenu::BeginRow(VPainter& ioPainter, const VRect& inRow, bool inSelected, bool inEnabled) {
    if (inSelected)
        ioPainter.GetLookHandler().DrawElement(ioPainter, kMenuItemElement, kPressedState, inRow.left, inRow.top,
                                               inRow.width, inRow.height, nullptr, 0);
    ioPainter.SetFont(kMenuFont);
    ioPainter.SetTextColor(inSelected ? kSelectedMenuTextColor : inEnabled ? kMenuTextColor : kDisabledTextColor);
}

void VMenu::DrawSymbol(VPainter& ioPainter, UniChar inSymbol, const VRect& inBox) {
    // The font is saved and restored, so the rest of the row keeps the one set before.
    ioPainter.PushFont();
    ioPainter.SetFontName(VStr<80>("%Menu"));
    const VStr<1> text(std::u16string_view(&inSymbol, 1));
    ioPainter.DrawTextInRect(text, kCentered, kCentered, inBox, true);
    ioPainter.PopFont();
}

} // namespace oldpack
