// Pasting by hand: tables stay whole, whatever comes into them or out of them.
#include "document/xVergoEditing.h"
#include "document/xVergoSpelling.h"
#include "formats/xVergoCopiedText.h"
#include "formats/xVergoScrapData.h"

#include <algorithm>

using namespace oldpack;

static bool HasText(VScrap& ioScrap) {
    constexpr VCode types[] = {"xVg7"_code, "RTF "_code, "utxt"_code, "TEXT"_code};
    return std::ranges::any_of(types, [&](VCode type) { return ioScrap.HasFlavor(type); });
}

// Whole rows find no room in a cell.
static int32_t PasteAbove(xVergoDocument& ioDocument, xVergoCopiedText& ioCopied, const xVergoRow& inRow) {
    xVergoEngine& text = ioDocument.GetEngine();
    text.Select(inRow.GetStart(), inRow.GetStart());
    const int32_t result = ioCopied.InsertAll(ioDocument);
    // What is typed next needs a place that takes text, so the caret doesn't simply stay at the
    // end of what came.
    const int32_t place = FindPlaceToWrite(text, text.GetSelectionEnd(), false);
    text.Select(place, place);
    return result;
}

static int32_t PasteIntoRow(xVergoDocument& ioDocument, xVergoCopiedText& ioCopied) {
    const int32_t result = Edit(ioDocument, [&](xVergoEngine& text) {
        return text.WithUndo(kInsertAction, 0, [&] {
            // Runs within the same undo step as the insertion, so that one undo takes both back.
            // Its error ends the paste before anything is inserted.
            const int32_t error = PrepareToWrite(text);
            return error ? error : ioCopied.InsertIntoRow(ioDocument);
        });
    });
    CheckParagraphSpelling(ioDocument);
    return result;
}

static int32_t PasteOutsideTables(xVergoDocument& ioDocument, VScrap& ioScrap) {
    xVergoEngine& text = ioDocument.GetEngine();
    VText copied;
    ioScrap.GetText(copied);
    const std::u16string characters = copied.CreateCFString();
    const bool hasLines = characters.find_first_of(u"\r\n") != characters.npos;
    if (!hasLines) SelectReplaced(text);
    // Only text with tabs and line ends can be a table, such as "a\tb\r". When CompleteRows finds
    // no rows in it, it is pasted like any other text.
    if (hasLines && characters.find(u'\t') != characters.npos) {
        xVergoCopiedText rows(ioScrap, ioDocument);
        if (rows.CompleteRows(text, {})) return rows.InsertAll(ioDocument);
    }
    return PasteFromScrap(ioDocument, ioScrap);
}

// Rows, perhaps with text below them, are selected.
static int32_t ReplaceRows(xVergoDocument& ioDocument, xVergoCopiedText& ioCopied) {
    xVergoEngine& text = ioDocument.GetEngine();
    const int32_t start = text.GetSelectionStart(), end = text.GetSelectionEnd();
    // The end of the selection lies behind its last character, so that one is looked up at end -
    // 1. When it stands in no row, or what is copied is whole, no row needs to be kept for it.
    if (ioCopied.IsWhole() || !xVergoRow::FindAt(text, end - 1)) return ioCopied.InsertAll(ioDocument);
    text.Select(start, end - 1); // the last one stays, for what comes
    return PasteIntoRow(ioDocument, ioCopied);
}

int32_t PasteByHand(xVergoDocument& ioDocument, VScrap& ioScrap) {
    xVergoEngine& text = ioDocument.GetEngine();
    ioDocument.GetPicturesInPage().Deselect(); // the next keys are for what is pasted
    // Pictures alone, and documents that can't be edited, take the plain way, without any care for
    // rows.
    if (!ioDocument.IsEditable() || !HasText(ioScrap)) return PasteFromScrap(ioDocument, ioScrap);
    const xVergoCharacterRange selected{text.GetSelectionStart(), text.GetSelectionEnd()};
    // Whole means that FindDeletable gives back the very same range, in one piece.
    const bool isWhole = std::ranges::equal(FindDeletable(text, selected), std::span(&selected, 1));
    std::optional<xVergoRow> row = xVergoRow::FindAt(text, selected.start);
    // The selection begins outside of tables but can't be deleted in one piece. It is deleted
    // first, and the row is looked up again, since other text may stand at its start now.
    if (!row && text.HasRangeSelected() && !isWhole && DeleteByHand(ioDocument, selected))
        row = xVergoRow::FindAt(text, text.GetSelectionStart());
    if (!row) return PasteOutsideTables(ioDocument, ioScrap);

    xVergoCopiedText copied(ioScrap, ioDocument);
    // The order counts: MakeRows is tried only when CompleteRows has returned false.
    const bool hasRows = copied.CompleteRows(text, row) || copied.MakeRows(text, *row);
    // Only a selection from the very start of the row to somewhere beyond it replaces rows. With
    // one that ends within the row, the row stays.
    if (isWhole && selected.start == row->GetStart() && !row->Contains(selected.end))
        return ReplaceRows(ioDocument, copied);
    const bool hasParagraphs = copied.IsWhole() && !copied.IsOneLine();
    // Rows and whole paragraphs go above the row. A single line goes into the cell, even if it was
    // copied whole.
    return hasRows || hasParagraphs ? PasteAbove(ioDocument, copied, *row) : PasteIntoRow(ioDocument, copied);
}
