// How the reader of RTF shows tables: each row as a paragraph, with tabs that lead to its cells.
#include "formats/rtf/xVergoImportRTF.h"
#include "formats/xVergoLineSpace.h"

void xVergoImportRTF::DefineRow(const xVergoRTFWord& inWord, int32_t inNumber) {
    const auto part = xVergoRTFRowPart(inWord.code);
    const bool isLine = part == kRowLine || part == kCellLine;
    // The side comes from the word itself, not from the number in the document. Words of another
    // kind clear fRowLine.
    fRowLine = isLine ? &fRow.GetLine(part, inWord.number) : nullptr;
    if (!isLine) fRow.Apply(part, part == kCellShade ? GetColour(inNumber, -1) : inNumber);
}

void xVergoImportRTF::AddCellTabs(size_t inCell) {
    const xVergoProperties text = Properties();
    ClearTextMarks(Properties());
    if (inCell == 0 && fRow.IsRightToLeft()) Text().Append(kRightToLeftMark);
    fRow.AddTabs(inCell, [this](size_t shaded) {
        std::u16string tab;
        AppendTab(tab);
        Properties().SetProperty(PROP_BACK_COLOR, fRow.GetShade(shaded));
        Text().AppendObject(tab);
    });
    Properties() = text;
}

// A paragraph of a cell goes on below the one before.
void xVergoImportRTF::BeginCellLine() {
    // The paragraph end after a nested row is put off until more of the cell follows. The flag is
    // cleared first, so EndParagraph finds it unset.
    if (std::exchange(fNestedRowEnded, false) && IsInTable()) EndParagraph();
    SetColours(); // the cell's may be behind the text
    if (!Text().IsAtParagraphStart()) return;
    fLineLength = 0;
    // A new line needs the tabs of the cells before it again: with fCell at 2, the loop runs for
    // 0, 1 and 2. Where fCellTabs refuses, the line goes without them.
    if (!IsInTable() || !fCellTabs.Take(fCell)) return;
    for (size_t cell = 0; cell <= fCell; cell++) AddCellTabs(cell);
}

void xVergoImportRTF::CompleteCellLine() {
    // Even a line without text needs the tabs that lead to its cell. The loop below leaves fCell
    // alone, so a further line stays in that cell.
    BeginCellLine();
    for (size_t cell = fCell; cell < fRow.CountCells() && fCellTabs.Take(1);) AddCellTabs(++cell);
}

void xVergoImportRTF::EndCell() {
    if (!IsInTable()) return InsertTab();
    if (!TakesText()) return;
    EndLink();
    fNestedRowEnded = false;
    BeginSection();
    BeginCellLine();
    // Must come before fCell moves on, or the alignment would go to the next cell.
    NoteAlignment();
    if (fCell < fRow.CountCells()) AddCellTabs(++fCell);
    fCellTop = fRowHeight;
}

void xVergoImportRTF::NoteAlignment() {
    if (fCell >= fRow.CountCells()) return;
    fAlignments.resize(fCell + 1);
    fAlignments[fCell] = Properties().GetProperty(PROP_ALIGNMENT);
}

void xVergoImportRTF::EndRow() {
    if (!TakesText()) return;
    if (fCell == 0) return EndParagraph();
    // Works from the alignments and the height, so they are cleared afterwards.
    EndRowLine(true);
    fCell = 0;
    fAlignments.clear();
    fRowHeight = fCellTop = 0;
}

// The last line fills what the others have left.
void xVergoImportRTF::FillRowHeight(int32_t inTextWidth, bool inEndsRow) {
    // 80 characters of size 10 make 800 / 2 = 400; in a width of 200 that is 3 lines, as one is
    // added to the quotient.
    const int64_t width = int64_t(fLineLength) * Properties().GetProperty(PROP_SIZE) / 2; // about
    const int32_t lines = int32_t(std::min<int64_t>(width / std::max(inTextWidth, 1), INT16_MAX)) + 1;
    fRowHeight += lines * GetUsualLineHeight(Properties());
    if (inEndsRow) AddLineSpace(Properties(), Properties(), (fRow.GetHeight() - fRowHeight) * kTwips, lines);
}

void xVergoImportRTF::EndRowLine(bool inEndsRow) {
    CompleteCellLine();
    const xVergoFormat cell = Text().format;
    xVergoDocParams page = fSettings.page;
    SetPage(page);
    const int32_t width = page.GetTextWidth(false);
    fRow.Align(width);
    fRow.Format(fAlignments, width, Text().format);
    if (fIsBelowLine) Properties().SetProperty(PROP_BORDER_TOP, 0);
    if (!inEndsRow) Properties().SetProperty(PROP_BORDER_BOTTOM, 0);
    FillRowHeight(width, inEndsRow);
    const bool isRightToLeft = std::exchange(Text().isRightToLeft, fRow.IsRightToLeft()); // as a cell may be
    Text().EndParagraph();
    Text().isRightToLeft = isRightToLeft;
    Text().format.CopyParagraph(cell);
    // Tells the next line to leave out its top border, so that one edge does not get two lines.
    fIsBelowLine = !inEndsRow || fRow.HasBottomBorder();
}
