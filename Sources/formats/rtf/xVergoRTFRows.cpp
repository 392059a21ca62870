/*
 * Writes the lines of a table row as paragraphs whose tabs lead to the cells. Define fills fRow,
 * BeginLine sets the tabs up to the current cell, EndCell moves on, and EndLine adds the tabs for
 * the rest, formats the paragraph and, at the end of the row, resets the cell, alignments and
 * height. The caller has to count the text and note the alignments in between, since EndLine works
 * from them.
 */
#include "formats/rtf/xVergoRTFRows.h"

#include "formats/xVergoLineSpace.h"

#include <algorithm>

void xVergoRTFRows::Define(xVergoRTFRowPart inPart, int32_t inNumber) {
    const bool isLine = inPart == kRowLine || inPart == kCellLine;
    fNamedLine = isLine ? &fRow.GetLine(inPart, inNumber) : nullptr;
    if (!isLine) fRow.Apply(inPart, inNumber);
}

int32_t xVergoRTFRows::GetCellLeft(int32_t inTextWidth) {
    fRow.Align(inTextWidth);
    return fRow.GetTextLeft(fCell, inTextWidth);
}

void xVergoRTFRows::AddCellTabs(xVergoTextBuilder& ioText, size_t inCell) {
    xVergoProperties& properties = ioText.format.properties;
    // The tabs take the shade of the cell but not the marks of the text, whose look is put back at
    // the end.
    const xVergoProperties text = properties;
    ClearTextMarks(properties);
    if (inCell == 0 && fRow.IsRightToLeft()) ioText.Append(kRightToLeftMark);
    fRow.AddTabs(inCell, [&](size_t shaded) {
        std::u16string tab;
        AppendTab(tab);
        properties.SetProperty(PROP_BACK_COLOR, fRow.GetShade(shaded));
        ioText.AppendObject(tab);
    });
    properties = text;
}

void xVergoRTFRows::BeginLine(xVergoTextBuilder& ioText) {
    fLineLength = 0;
    if (!fCellTabs.Take(fCell)) return;
    for (size_t cell = 0; cell <= fCell; cell++) AddCellTabs(ioText, cell);
}

void xVergoRTFRows::EndCell(xVergoTextBuilder& ioText) {
    if (fCell < fRow.CountCells()) AddCellTabs(ioText, ++fCell);
    fCellTop = fState.height;
}

void xVergoRTFRows::NoteAlignment(const xVergoProperties& inParagraph) {
    if (fCell >= fRow.CountCells()) return;
    fState.alignments.resize(fCell + 1);
    fState.alignments[fCell] = inParagraph.GetProperty(PROP_ALIGNMENT);
}

// The last line fills what the others have left.
void xVergoRTFRows::FillHeight(xVergoProperties& ioParagraph, int32_t inTextWidth, bool inEndsRow) {
    // 100 characters of size 12 make 600; in a width of 450 that is 600 / 450 + 1 = 2 lines.
    const int64_t width = int64_t(fLineLength) * ioParagraph.GetProperty(PROP_SIZE) / 2; // about
    const int32_t lines = int32_t(std::min<int64_t>(width / std::max(inTextWidth, 1), INT16_MAX)) + 1;
    fState.height += lines * GetUsualLineHeight(ioParagraph);
    if (inEndsRow) AddLineSpace(ioParagraph, ioParagraph, (fRow.GetHeight() - fState.height) * kTwips, lines);
}

void xVergoRTFRows::AddEmptyLines(xVergoTextBuilder& ioText, int32_t inTextWidth) {
    for (const xVergoProperties& look : fReturns.TakeEmptyLines()) {
        EndLine(ioText, inTextWidth, false);
        fReturns = {};
        ioText.format.properties = look;
        BeginLine(ioText);
    }
}

void xVergoRTFRows::EndLine(xVergoTextBuilder& ioText, int32_t inTextWidth, bool inEndsRow) {
    // Kept from before AddEmptyLines, which changes the format; its own calls of this method pass
    // false and so go no deeper.
    const xVergoFormat text = ioText.format;
    inEndsRow ? AddEmptyLines(ioText, inTextWidth) : fReturns.EndLine(ioText, fState);
    // fCell itself stays, so that the next line goes on in the same cell.
    for (size_t cell = fCell; cell < fRow.CountCells() && fCellTabs.Take(1);) AddCellTabs(ioText, ++cell);
    xVergoProperties& properties = ioText.format.properties;
    fRow.Align(inTextWidth);
    fRow.Format(fState.alignments, inTextWidth, ioText.format);
    // The lines of a row share one frame: the bottom border is left to the last line, and the top
    // border is dropped below another line of the row or below a row with a bottom border.
    if (fState.isBelowBorder) properties.SetProperty(PROP_BORDER_TOP, 0);
    if (!inEndsRow) properties.SetProperty(PROP_BORDER_BOTTOM, 0);
    FillHeight(properties, inTextWidth, inEndsRow);
    const bool isRightToLeft = std::exchange(ioText.isRightToLeft, fRow.IsRightToLeft()); // as a cell may be
    ioText.EndParagraph();
    ioText.isRightToLeft = isRightToLeft;
    ioText.format = text;
    fState.isBelowBorder = !inEndsRow || fRow.HasBottomBorder();
    if (!inEndsRow) return;
    fCell = 0;
    fState.alignments.clear();
    fState.height = fCellTop = 0;
}

void xVergoRTFRows::EndTable() {
    fState.isBelowBorder = false;
    fReturns = {};
}
