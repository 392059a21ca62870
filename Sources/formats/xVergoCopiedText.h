// Text from the clipboard or a drag, in a document of its own: what of it goes into the rows of tables, and how.
#pragma once

#include "document/xVergoDocument.h"
#include "system/VScrap.h"
#include "text/xVergoRow.h"

class xVergoCopiedText {
public:
    xVergoCopiedText(oldpack::VScrap& ioScrap, const xVergoDocument& inReceiver);

    bool IsWhole() const { // its last line has ended
        return fLines.size() > 1 && fLines.back().size() == 1 && IsEmpty(fLines.back()[0]);
    }
    bool IsOneLine() const { return CountLines() == 1; }

    // Rows that lack some cells at their ends get them, so that they can be inserted between others. False when these
    // are no rows. Those of the same table tell how many tabs there should be.
    bool CompleteRows(const xVergoEngine& inReceiver, const std::optional<xVergoRow>& inRow);
    // Lines with tabs become rows like that one; a single one doesn't, since it may find free cells.
    bool MakeRows(const xVergoEngine& inReceiver, const xVergoRow& inRow);
    int32_t InsertAll(xVergoDocument& ioDocument); // in place of the selection, with undo

    // At the selection, without undo: each into a cell of its own when these are free, else all into that one.
    int32_t InsertIntoRow(xVergoDocument& ioDocument);

private:
    static bool IsEmpty(const xVergoCharacterRange& inPart) { return inPart.start == inPart.end; }
    size_t CountLines() const { return fLines.size() - IsWhole(); }
    void FindParts();
    std::vector<xVergoCharacterRange> FindCells() const;
    void InsertTabs(int32_t inAt, int32_t inCount, std::u16string inBehind = {});
    void FitRows(int32_t inWidth);

    xVergoDocument fDocument;
    std::vector<std::vector<xVergoCharacterRange>> fLines; // in the parts between their tabs
};
