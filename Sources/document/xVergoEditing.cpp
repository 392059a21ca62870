// Typing, inserting and formatting.
#include "document/xVergoEditing.h"

#include "document/xVergoExchange.h"
#include "document/xVergoSpelling.h"
#include "text/xVergoObjects.h"
#include "text/xVergoResources.h"

using namespace oldpack;

void TypeCharacter(xVergoDocument& ioDocument, UniChar inChar) {
    xVergoEngine& text = ioDocument.GetEngine();
    const bool replaces = text.HasRangeSelected();
    if (replaces) ioDocument.GetUndo().ClosePending();
    ioDocument.BeginUpdate();
    const int32_t result = text.InsertSpecialCharWithUndo(inChar);
    // A word that is marked as wrong may be right now; others are checked when typing pauses.
    if (text.GetCurrentProperty(PROP_SPELL_MARK))
        CheckParagraphSpelling(ioDocument);
    else if (ioDocument.GetOwner())
        ioDocument.GetOwner()->ScheduleSpellCheck();
    ioDocument.EndUpdate();
    if (replaces) ioDocument.GetUndo().ClosePending();
    if (result) ShowPlugInAlert(1);
    ioDocument.Redraw();
}

// What was inserted shows its computed objects as the others do, and the insertion point stands behind it.
static int32_t FinishInsertion(xVergoDocument& ioDocument, int32_t inResult) {
    if (inResult) return inResult;
    xVergoEngine& text = ioDocument.GetEngine();
    ApplyObjectDisplayMode(text, text.GetSelectionDataStart(), text.GetSelectionDataEnd());
    CheckParagraphSpelling(ioDocument);
    text.Select(text.GetSelectionEnd(), text.GetSelectionEnd());
    return kDone;
}

int32_t InsertCharacters(xVergoDocument& ioDocument, std::u16string_view inText) {
    const xVergoUpdate update(ioDocument);
    return FinishInsertion(ioDocument, ioDocument.GetEngine().InsertTextWithUndo(inText));
}

int32_t InsertNative(xVergoDocument& ioDocument, std::span<const uint8_t> inData) {
    const xVergoUpdate update(ioDocument);
    const int32_t result = FinishInsertion(ioDocument, ImportNativeWithUndo(ioDocument, inData));
    if (ioDocument.GetOwner()) ioDocument.GetOwner()->StyleSheetsChanged();
    return result;
}

void InsertBreak(xVergoDocument& ioDocument, uint16_t inTag) {
    if (!ioDocument.IsBodyCurrent()) return;
    const xVergoUpdate update(ioDocument);
    ioDocument.GetEngine().InsertBreakWithUndo(inTag);
}

// ---- Formatting ----

int32_t SetBorders(xVergoDocument& ioDocument, bool inOn, bool inInside) {
    const xVergoUpdate update(ioDocument);
    return ioDocument.GetEngine().SetBorders(inOn, inInside);
}

int32_t SetTabs(xVergoDocument& ioDocument, const xVergoTabs& inTabs) {
    const xVergoUpdate update(ioDocument);
    return ioDocument.GetEngine().SetTabsWithUndo(inTabs);
}
