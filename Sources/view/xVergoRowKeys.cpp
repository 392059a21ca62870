/*
 * Moves the caret from cell to cell of a table row, and adds text where a cell, a row or a free
 * line is needed. Cells are set apart by tabs in a paragraph, so a missing cell is made by adding
 * tabs, and a missing row by a return and tabs. Text changes go through Insert, which runs them as
 * an undoable action; plain moves go through PutCaret.
 */
#include "view/xVergoRowKeys.h"

#include "document/xVergoEditing.h"

static void PutCaret(xVergoEngine& ioText, int32_t inAt) {
    const int32_t place = FindPlaceToWrite(ioText, inAt, false);
    ioText.Select(place, place);
}

// Before or behind a row, and none itself.
static int32_t InsertPlainParagraph(xVergoEngine& ioText, int32_t inAt, bool inBefore) {
    ioText.Select(inAt, inAt);
    if (const int32_t error = ioText.InsertReturn()) return error;
    // The return has split the paragraph at inAt. Going back to inAt formats the upper half;
    // otherwise the caret is behind the return and the lower one becomes plain.
    if (inBefore) ioText.Select(inAt, inAt);
    return ioText.FormatParagraph(ioText.GetSelectionStart(), {});
}

static int32_t InsertWithTabs(xVergoEngine& ioText, int32_t inAt, std::u16string inText, int32_t inTabs) {
    for (int32_t i = 0; i < inTabs; i++) AppendTab(inText);
    ioText.Select(inAt, inAt);
    const int32_t error = ioText.InsertText(inText);
    ioText.Select(ioText.GetSelectionEnd(), ioText.GetSelectionEnd());
    return error;
}

template <typename Operation>
static void Insert(xVergoDocument& ioDocument, Operation inOperation) {
    Edit(ioDocument, [&](xVergoEngine& text) { return text.WithUndo(kInsertAction, 0, inOperation); });
}

void GoToNextCell(xVergoDocument& ioDocument, const xVergoRow& inRow) {
    xVergoEngine& text = ioDocument.GetEngine();
    const int32_t end = inRow.GetEnd(), cell = inRow.GetNextCell(text.GetSelectionStart());
    const int32_t missing = inRow.CountMissingTabs(cell);
    // Past the last stop the caret leaves the row: into a new plain paragraph if the text ends
    // here, or else to the paragraph behind it. Only a cell with a stop is filled up with tabs.
    if (!inRow.HasStopsFor(cell) && inRow.IsLastParagraph())
        Insert(ioDocument, [&] { return InsertPlainParagraph(text, end, false); });
    else if (!inRow.HasStopsFor(cell))
        PutCaret(text, end + 1);
    else if (missing)
        Insert(ioDocument, [&] { return InsertWithTabs(text, end, {}, missing); });
    else
        PutCaret(text, inRow.GetCellStart(cell));
}

void GoToCellBelow(xVergoDocument& ioDocument, const xVergoRow& inRow) {
    xVergoEngine& text = ioDocument.GetEngine();
    const int32_t here = text.GetSelectionStart(), end = inRow.GetEnd();
    const std::optional<xVergoRow> below = inRow.IsLastParagraph() ? std::nullopt : xVergoRow::FindAt(text, end + 1);
    if (inRow.GetStart() == 0 && here <= inRow.GetCellStart(0))
        return Insert(ioDocument, [&] { return InsertPlainParagraph(text, 0, true); });
    if (below) return PutCaret(text, below->GetCellStart(inRow.GetCellAt(here)));
    Insert(ioDocument, [&] { return InsertWithTabs(text, end, {kReturn}, inRow.CountTabs()); });
    // At the end of the text there is a place behind end only if the insertion succeeded.
    if (text.GetNbChars() > end) PutCaret(text, end + 1);
}
