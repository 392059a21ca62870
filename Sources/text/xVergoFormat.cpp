/*
 * Writes the difference between two formattings as property blocks appended to a text; equal
 * formattings add nothing, which callers can use as a test for equality.
 */
#include "text/xVergoFormat.h"

#include "text/xVergoBlocks.h"

void AppendCharacterChanges(std::u16string& ioText, const xVergoProperties& inFrom, const xVergoProperties& inTo) {
    for (int32_t id = 0; id < kCharacterProperties; id++)
        if (inFrom.GetProperty(id) != inTo.GetProperty(id)) AppendProperty(ioText, id, inTo.GetProperty(id));
}

void AppendTabChanges(std::u16string& ioText, const xVergoTabs& inFrom, const xVergoTabs& inTo) {
    // Stops without a successor at their position are removed by a block of their own. One that
    // merely changes at its position is left to the loop below, which writes its new form.
    for (const xVergoTab& tab : inFrom.GetStored())
        if (!inTo.FindTabAtPosition(tab.position))
            AppendProperty(ioText, PROP_TAB, xVergoTab{tab.position, 0, xVergoTab::kRemoved}.ToValue());
    for (const xVergoTab& tab : inTo.GetStored())
        if (!inFrom.Contains(tab)) AppendProperty(ioText, PROP_TAB, tab.ToValue());
}

void AppendParagraphChanges(std::u16string& ioText, const xVergoFormat& inFrom, const xVergoFormat& inTo) {
    for (int32_t id = kFirstParagraphProperty; id < kEndOfParagraphProperties; id++) {
        const int32_t value = inTo.properties.GetProperty(id);
        if (inFrom.properties.GetProperty(id) != value) AppendProperty(ioText, id, value);
    }
    AppendTabChanges(ioText, inFrom.tabs, inTo.tabs);
}
