/*
 * Converts a table row of another program into the format of a paragraph with tab stops. Cells
 * have left and right edges, and these are first moved to where the row stands on the page or in
 * the cell of an outer row. Format then derives indents, borders, shade and stops from them. A
 * negative border style means no line, a shade of -1 none for the row, and a merged cell belongs
 * to the one before it.
 */
#include "formats/xVergoForeignRow.h"

#include <algorithm>

void ClearTextMarks(xVergoProperties& ioTab) {
    ioTab.SetProperty(PROP_UNDERLINE, 0);
    ioTab.SetProperty(PROP_STRIKE, 0);
    ioTab.SetProperty(PROP_BACK_COLOR, -1);
}

void xVergoForeignRow::Shift(size_t inFirst, int32_t inBy) {
    for (size_t i = inFirst; i < fCells.size(); i++) {
        fCells[i].left += inBy;
        fCells[i].right += inBy;
    }
}

void xVergoForeignRow::Align(int32_t inTextWidth) {
    const int32_t room = fCells.empty() ? 0 : inTextWidth - (fCells.back().right - fCells[0].left);
    const bool isAtEnd = fAlignment == 3 || fAlignment == (fIsRightToLeft ? 0 : 2);
    // The row is shifted so that its first cell begins at half the room, or at all of it. A
    // centred row from 10 to 310 in a text of 400 has a room of 100 and moves by 40, to 50. A row
    // that is too wide stays where it is.
    if (room > 0 && (fAlignment == 1 || isAtEnd)) Shift(0, room / (fAlignment == 1 ? 2 : 1) - fCells[0].left);
}

void xVergoForeignRow::MoveInto(const xVergoForeignRow& inRow, size_t inCell) {
    if (inCell < inRow.fCells.size()) Shift(0, std::max(inRow.fCells[inCell].left, 0) + inRow.fGap);
}

int32_t xVergoForeignRow::GetTextLeft(size_t inCell, int32_t inTextWidth) const {
    if (inCell >= fCells.size()) return 0;
    // Rows from right to left count their cells from the right edge, so the place is mirrored: a
    // right of 150 in a text of 400 begins at 250.
    return std::max(fIsRightToLeft ? inTextWidth - fCells[inCell].right : fCells[inCell].left, 0) + fGap;
}

bool xVergoForeignRow::HasBorder(Side inSide) const {
    const auto has = [=](const Cell& cell) { return cell.borders[inSide].style >= 0; };
    if (fCells.empty()) return false;
    if (fBorders[inSide].style >= 0) return true;
    // The outer sides belong to the first and last cell alone, while a line above or below any
    // cell counts for the whole row.
    return inSide == kLeft    ? has(fCells.front())
           : inSide == kRight ? has(fCells.back())
                              : std::ranges::any_of(fCells, has);
}

bool xVergoForeignRow::HasRule(size_t inCell) const {
    const size_t next = inCell + 1;
    // No rule follows the last cell, nor lies within merged ones.
    if (next >= fCells.size() || IsMerged(next)) return false;
    return fCells[inCell].borders[kRight].style >= 0 || fCells[next].borders[kLeft].style >= 0 ||
           fBorders[kInsideVertical].style >= 0;
}

bool xVergoForeignRow::HasOneShade() const {
    // An empty row passes as well, so callers check for cells before they read the first one.
    return std::ranges::all_of(fCells,
                               [&](const Cell& cell) { return cell.isMerged || cell.shade == fCells[0].shade; });
}

int32_t xVergoForeignRow::GetShade() const { return !fCells.empty() && HasOneShade() ? fCells[0].shade : -1; }

bool xVergoForeignRow::EndsCells() const {
    for (size_t i = 0; i < fCells.size(); i++)
        if (HasRule(i)) return true;
    // Cells of different shades need their ends marked even without rules.
    return !HasOneShade();
}

int32_t xVergoForeignRow::GetShade(size_t inCell) const {
    // A shade common to the row is set for the paragraph by Format, so no cell has one of its own
    // then.
    if (inCell >= fCells.size() || HasOneShade()) return -1;
    while (IsMerged(inCell)) inCell--;
    return fCells[inCell].shade;
}

xVergoTab::Kind xVergoForeignRow::GetAlignment(std::span<const int32_t> inAlignments, size_t inCell) const {
    const int32_t alignment = inCell < inAlignments.size() ? inAlignments[inCell] : fIsRightToLeft ? 2 : 0;
    if (alignment == 1) return xVergoTab::kCentred;
    // Left and right here mean the start and the end of the line, so both change places in rows
    // from right to left. An alignment of 3 goes to the start in either.
    return (alignment == 2) != fIsRightToLeft && alignment != 3 ? xVergoTab::kRight : xVergoTab::kLeft;
}

// Lines that begin at the right have their columns counted from there.
std::vector<xVergoColumn> xVergoForeignRow::GetColumns(std::span<const int32_t> inAlignments,
                                                       int32_t inTextWidth) const {
    std::vector<xVergoColumn> columns;
    const int32_t width = fCells.empty() ? 1 : std::max(fCells.back().right, 1);
    const auto fit = [&](int32_t place) { // into the text
        // Rows wider than the text are scaled down: in one of 600, the place 300 comes to 200 when
        // the text has 400. The product is taken in 64 bits, as it could overflow 32.
        return std::max(width > inTextWidth ? int32_t(int64_t(place) * inTextWidth / width) : place, 0);
    };
    for (size_t i = 0; i < fCells.size(); i++) {
        // A merged cell adds no column but moves the end of the last one, and its rule replaces
        // that one's. The first cell must not be merged, since there would be no column to extend.
        if (!IsMerged(i)) columns.push_back({.left = fit(fCells[i].left), .alignment = GetAlignment(inAlignments, i)});
        columns.back().right = fit(fCells[i].right);
        columns.back().hasRule = HasRule(i);
    }
    return columns;
}

void xVergoForeignRow::Format(std::span<const int32_t> inAlignments, int32_t inTextWidth,
                              xVergoFormat& ioFormat) const {
    if (fCells.empty()) return;
    const std::vector<xVergoColumn> columns = GetColumns(inAlignments, inTextWidth);
    xVergoProperties& properties = ioFormat.properties;
    properties.SetProperty(PROP_ALIGNMENT, fIsRightToLeft ? 2 : 0);
    properties.SetProperty(PROP_LEFT_INDENT, std::max(columns.front().left - 1, 0));
    properties.SetProperty(PROP_FIRST_INDENT, 0);
    properties.SetProperty(PROP_RIGHT_INDENT, std::max(inTextWidth - columns.back().right, 0));
    if (GetShade() != -1) properties.SetProperty(PROP_PARA_BACK_COLOR, GetShade());

    static constexpr std::pair<Side, xVergoProperty> kBorders[] = {
        {kTop, PROP_BORDER_TOP}, {kLeft, PROP_BORDER_LEFT}, {kBottom, PROP_BORDER_BOTTOM}, {kRight, PROP_BORDER_RIGHT}};
    properties.SetProperty(PROP_BORDER_SPACING, 0);
    for (const auto& [side, property] : kBorders) properties.SetProperty(property, HasBorder(side));
    // A paragraph has one style and one colour for its lines, so the last line found wins, and
    // those of cells go before those of the row.
    const auto use = [&](const xVergoBorderLine& line) {
        if (line.style < 0) return;
        properties.SetProperty(PROP_BORDER_STYLE, line.style);
        properties.SetProperty(PROP_BORDER_COLOR, line.colour);
    };
    std::ranges::for_each(fBorders, use);
    for (const Cell& cell : fCells) std::ranges::for_each(cell.borders, use);

    // The stops come last, because the padding is computed from the properties set above.
    ioFormat.tabs = xVergoRow::MakeStops(columns, GetPadding(properties), EndsCells());
}
