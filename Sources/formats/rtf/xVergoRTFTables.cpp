// How the reader of RTF shows tables: each row as a paragraph, with tabs that lead to its cells.
#include "formats/rtf/xVergoImportRTF.h"

void xVergoImportRTF::DefineRow(const xVergoRTFWord& inWord, int32_t inNumber) {
    const auto part = xVergoRTFRowPart(inWord.code);
    const bool isLine = part == kRowLine || part == kCellLine;
    fRowLine = isLine ? &fRow.GetLine(part, inWord.number) : nullptr;
    if (!isLine) fRow.Apply(part, part == kCellShade ? GetColour(inNumber, -1) : inNumber);
}

void xVergoImportRTF::AddCellTabs(size_t inCell) {
    std::u16string tabs;
    if (!fRow.IsMerged(inCell)) AppendTab(tabs);
    if (fRow.HasRule(inCell)) AppendTab(tabs);
    if (!tabs.empty()) Text().AppendObject(tabs);
}

// A paragraph of a cell goes on below the one before.
void xVergoImportRTF::BeginCellLine() {
    if (!IsInTable() || !Text().IsAtParagraphStart() || fTabsLeft < fCell) return;
    fTabsLeft -= fCell; // a damaged table may have endless lines
    for (size_t cell = 0; cell <= fCell; cell++) AddCellTabs(cell);
}

void xVergoImportRTF::EndCell() {
    if (!IsInTable()) return InsertTab();
    if (!TakesText()) return;
    EndLink();
    BeginSection();
    BeginCellLine();
    NoteAlignment();
    if (++fCell < fRow.CountCells()) AddCellTabs(fCell);
    fCell = std::min(fCell, fRow.CountCells());
}

void xVergoImportRTF::NoteAlignment() {
    if (fCell >= fRow.CountCells()) return;
    fAlignments.resize(fCell + 1);
    fAlignments[fCell] = Properties().GetProperty(PROP_ALIGNMENT);
}

void xVergoImportRTF::EndRow() {
    if (!TakesText()) return;
    if (fCell == 0) return EndParagraph();
    EndRowLine(true);
    fCell = 0;
    fAlignments.clear();
}

void xVergoImportRTF::EndRowLine(bool inEndsRow) {
    const xVergoFormat cell = Text().format;
    xVergoDocParams page = fSettings.page;
    SetPage(page);
    const int32_t width = page.GetTextWidth(false);
    fRow.Align(width);
    fRow.Format(fAlignments, width, Text().format);
    if (fIsBelowLine) Properties().SetProperty(PROP_BORDER_TOP, 0);
    if (!inEndsRow) Properties().SetProperty(PROP_BORDER_BOTTOM, 0);
    if (const int32_t shade = fRow.GetShade(); shade != -1) Properties().SetProperty(PROP_PARA_BACK_COLOR, shade);
    const bool isRightToLeft = std::exchange(Text().isRightToLeft, false); // as a cell may be
    Text().EndParagraph();
    Text().isRightToLeft = isRightToLeft;
    Text().format.CopyParagraph(cell);
    fIsBelowLine = !inEndsRow || fRow.HasBottomBorder();
}
