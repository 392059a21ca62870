// The rows of tables on their way into a text. Each line of a row becomes a paragraph, with tabs that lead to its
// cells.
//
//     rows.Define(kCellRight, 2500);   // what its words say
//     rows.BeginLine(text);            // before anything is shown
//     text.Append(u"Item");
//     rows.EndCell(text);
//     rows.EndLine(text, width, true); // and the row with it
#pragma once

#include "formats/rtf/xVergoRTFRow.h"
#include "formats/xVergoCellReturns.h"
#include "text/xVergoTextBuilder.h"

class xVergoRTFRows {
public:
    explicit xVergoRTFRows(size_t inDataSize) : fCellTabs(inDataSize / 16) {}

    // What words say of the row. Those of a border belong to the line that was named last, if any.
    void Define(xVergoRTFRowPart inPart, int32_t inNumber);
    xVergoBorderLine* GetNamedLine() const { return fNamedLine; }
    void EndNamedLine() { fNamedLine = nullptr; }
    bool HasCells() const { return fRow.CountCells() > 0; }

    // Where the text stands.
    bool IsInFirstCell() const { return fCell == 0; }
    bool IsAtStart() const { return fState.alignments.empty(); } // of the row
    int32_t GetShade() const { return fRow.GetShade(); }         // of the whole row
    int32_t GetCellShade() const { return fRow.GetShade(fCell); }
    int32_t GetCellLeft(int32_t inTextWidth);
    int32_t GetCellTop() const { return fCellTop; } // where it begins, from the row's top

    void BeginLine(xVergoTextBuilder& ioText); // of the cell, below the one before
    void CountText(size_t inLength) { fLineLength += inLength; }
    void NoteAlignment(const xVergoProperties& inParagraph); // of the cell
    void EndCell(xVergoTextBuilder& ioText);
    void EndLine(xVergoTextBuilder& ioText, int32_t inTextWidth, bool inEndsRow);
    void EndTable();

    // Whether the Returns at the end of the cell were taken away, so that the next one goes on beside its text.
    bool MayGoBack() const { return fReturns.MayGoBack(fRow, fCell); }
    bool GoBack(xVergoTextBuilder& ioText, const xVergoLayoutSettings& inLayout) {
        return fReturns.GoBack(ioText, fState, fRow, inLayout);
    }
    void EndReturns() { fReturns = {}; } // where a row ends without a cell

private:
    void AddCellTabs(xVergoTextBuilder& ioText, size_t inCell); // that lead to it
    void AddEmptyLines(xVergoTextBuilder& ioText, int32_t inTextWidth);
    void FillHeight(xVergoProperties& ioParagraph, int32_t inTextWidth, bool inEndsRow);

    xVergoRTFRow fRow;
    xVergoBorderLine* fNamedLine = nullptr; // of the row
    size_t fCell = 0;
    xVergoRowState fState;
    xVergoCellReturns fReturns;
    size_t fLineLength = 0; // of its text
    int32_t fCellTop = 0;
    xVergoCellTabs fCellTabs;
};
