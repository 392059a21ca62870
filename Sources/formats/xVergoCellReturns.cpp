/*
 * While a row is read, this remembers its first line and the looks of the empty lines below.
 * EndLine() gathers them; GoBack() then puts the builder and the row's state back to the end of
 * that first line, if nothing but empty lines followed and its text fits the cells.
 * TakeEmptyLines() answers at the row's end which empty lines are still to be added, and clears
 * everything for the next row.
 */
#include "formats/xVergoCellReturns.h"

#include "layout/xVergoLineText.h"
#include "text/xVergoTextCursor.h"

#include <algorithm>

// Spaces are seen where a name is to be written: with a line, or a shade that isn't the cell's.
static bool IsSeen(std::u16string_view inText, const xVergoProperties& inLook, int32_t inCellShade) {
    const bool isMarked = inLook.GetProperty(PROP_UNDERLINE) || inLook.GetProperty(PROP_STRIKE) ||
                          inLook.GetProperty(PROP_BACK_COLOR) != inCellShade;
    return std::ranges::any_of(inText, [=](char16_t c) { return c != kRightToLeftMark[0] && (c != ' ' || isMarked); });
}

// Only the tabs that lead to its cell stand there.
static bool IsEmpty(const xVergoTextBuilder::Paragraph& inLine) {
    if (!inLine.marks.empty()) return false;
    xVergoProperties look = inLine.look;
    int32_t cellShade = look.GetProperty(PROP_BACK_COLOR);
    for (xVergoTextCursor cursor(inLine.text); cursor.Next();) {
        if (cursor.IsProperty()) look.SetProperty(cursor.GetTag(), cursor.GetValue());
        if (cursor.IsObject() && cursor.GetTag() != kTabObject) return false;
        // The shade in force at a tab is the cell's; one that begins behind it belongs to the text
        // and makes spaces visible.
        if (cursor.IsObject()) cellShade = look.GetProperty(PROP_BACK_COLOR);
        if (cursor.IsText() && IsSeen(cursor.GetText(), look, cellShade)) return false;
    }
    return true;
}

void xVergoCellReturns::EndLine(const xVergoTextBuilder& inText, const xVergoRowState& inState) {
    // Text on a later line drops the first one for good: fLines is no longer 0, so none is kept
    // again in this row.
    if (fLines++ == 0)
        fFirstLine = {&inText, inText.GetParagraph(), inState};
    else if (fFirstLine && IsEmpty(inText.GetParagraph()))
        fBehind.push_back(inText.format.properties);
    else
        fFirstLine.reset();
}

// Whether each cell has room for its text.
static bool Fits(const xVergoTextBuilder::Paragraph& inText, std::span<const int32_t> inAlignments,
                 const xVergoForeignRow& inRow, const xVergoLayoutSettings& inLayout) {
    const auto format = std::make_shared<xVergoFormat>();
    inRow.Format(inAlignments, inLayout.GetTextWidth(), *format);
    format->properties.CopyCharacter(inText.look);
    const auto order = xVergoTextOrder::Resolve(inText.text, format->tabs);
    xVergoLineText line(inLayout);
    line.Build(inText.text, format, order.get(), 0);

    const std::vector<xVergoColumn> columns = inRow.GetColumns(inAlignments, inLayout.GetTextWidth());
    const int32_t padding = inRow.GetPadding(format->properties);
    int32_t tabs = 0;
    double width = 0, spaces = 0; // those at the end need no room
    for (const xVergoAtom& atom : line.GetAtoms()) {
        if (atom.kind == xVergoAtom::kTab) {
            tabs++;
            width = spaces = 0;
        } else if (atom.kind == xVergoAtom::kSpace) {
            // Spaces wait until something follows: 40, a space of 5 and 20 make 65, but 40 and a
            // last space stay 40.
            spaces += atom.width;
        } else if (atom.kind != xVergoAtom::kSoftHyphen) {
            width += std::exchange(spaces, 0) + atom.width;
        }
        // With two tabs to a cell, tabs 1 and 2 belong to cell 0, 3 and 4 to cell 1. Text before
        // any tab counts for cell 0.
        const auto cell = size_t(std::max(tabs - 1, 0) / format->tabs.GetTabsOfCell());
        if (cell >= columns.size() || width > columns[cell].right - columns[cell].left - padding) return false;
    }
    return true;
}

bool xVergoCellReturns::GoBack(xVergoTextBuilder& ioText, xVergoRowState& ioState, const xVergoForeignRow& inRow,
                               const xVergoLayoutSettings& inLayout) {
    // Taken out even if the checks below fail, so a refused row isn't tried again at its next
    // cell.
    const std::optional<Line> line = std::exchange(fFirstLine, {});
    if (!line || line->builder != &ioText || !IsEmpty(ioText.GetParagraph())) return false;
    if (!Fits(line->text, line->state.alignments, inRow, inLayout)) return false;
    fBehind.push_back(ioText.format.properties);
    // The cell with the most empty lines decides: after cells with 1, 3 and 2, the three are kept.
    if (fBehind.size() > fTaken.size()) fTaken.swap(fBehind);
    fBehind.clear();
    fLines = 0;
    ioText.GoBackTo(line->text);
    ioState = line->state;
    return true;
}

std::vector<xVergoProperties> xVergoCellReturns::TakeEmptyLines() {
    if (fLines == 0 && fTaken.empty()) return {}; // as most rows
    std::vector<xVergoProperties> lines = std::move(fTaken);
    // Lines that still stand in the row count towards these: with three taken away and one ended
    // since, two are lacking.
    lines.erase(lines.begin(), lines.begin() + ptrdiff_t(std::min(fLines, lines.size())));
    *this = {};
    return lines;
}
