/*
 * Places the cells of a table row across the text width and turns them into the frame, indents and
 * tab stops of one paragraph. Align and MoveInto shift the cells, so they belong before Format,
 * which reads their final positions. Format asks HasBorder for the frame, and HasRule and
 * GetCellSide for the stops.
 */
#include "formats/xVergoTableRow.h"

#include <algorithm>

void ClearTextMarks(xVergoProperties& ioTab) {
    ioTab.SetProperty(PROP_UNDERLINE, 0);
    ioTab.SetProperty(PROP_STRIKE, 0);
    ioTab.SetProperty(PROP_BACK_COLOR, -1);
}

void xVergoTableRow::Shift(size_t inFirst, int32_t inBy) {
    for (size_t i = inFirst; i < fCells.size(); i++) {
        fCells[i].left += inBy;
        fCells[i].right += inBy;
    }
}

// An empty row has no room, so fCells[0] is not reached. Taking off the first cell's left makes
// the old position irrelevant: cells from 10 to 210 in a width of 400 leave 200, and centring
// shifts them by 100 - 10, to 100 and 300.
void xVergoTableRow::Align(int32_t inTextWidth) {
    const int32_t room = fCells.empty() ? 0 : inTextWidth - (fCells.back().right - fCells[0].left);
    const bool isAtEnd = fAlignment == 3 || fAlignment == (fIsRightToLeft ? 0 : 2);
    if (room > 0 && (fAlignment == 1 || isAtEnd)) Shift(0, room / (fAlignment == 1 ? 2 : 1) - fCells[0].left);
}

void xVergoTableRow::MoveInto(const xVergoTableRow& inRow, size_t inCell) {
    if (inCell < inRow.fCells.size()) Shift(0, std::max(inRow.fCells[inCell].left, 0) + inRow.fGap);
}

// Cells have only the four outer sides, so the inside ones must not be asked for here.
bool xVergoTableRow::HasBorder(Side inSide) const {
    const auto has = [=](const Cell& cell) { return cell.borders[inSide].style >= 0; };
    if (fCells.empty()) return false;
    if (fBorders[inSide].style >= 0) return true;
    return inSide == kLeft    ? has(fCells.front())
           : inSide == kRight ? has(fCells.back())
                              : std::ranges::any_of(fCells, has);
}

// The first cell has no rule because its left edge is the frame's.
bool xVergoTableRow::HasRule(size_t inCell) const {
    if (inCell == 0 || inCell >= fCells.size() || IsMerged(inCell)) return false;
    return fCells[inCell].borders[kLeft].style >= 0 || fCells[inCell - 1].borders[kRight].style >= 0 ||
           fBorders[kInsideVertical].style >= 0;
}

bool xVergoTableRow::ShowsCells() const {
    for (size_t i = 0; i < fCells.size(); i++)
        if (HasRule(i) || GetShade(i) != -1) return true;
    return false;
}

int32_t xVergoTableRow::GetCellSide(std::span<const int32_t> inAlignments, size_t inCell) const {
    const int32_t alignment = inCell < inAlignments.size() ? inAlignments[inCell] : fIsRightToLeft ? 2 : 0;
    if (alignment == 1) return 1;
    // In a row from right to left the sides swap: 0 gives 2 and 2 gives 0. An alignment of 3
    // stands where the row begins.
    return (alignment == 2) != fIsRightToLeft && alignment != 3 ? 2 : 0;
}

// Lines that begin at the right have their columns counted from there.
void xVergoTableRow::Format(std::span<const int32_t> inAlignments, int32_t inTextWidth, xVergoFormat& ioFormat) const {
    if (fCells.empty()) return;
    xVergoProperties& properties = ioFormat.properties;
    const int32_t end = std::max(fCells.back().right, 1);
    properties.SetProperty(PROP_ALIGNMENT, fIsRightToLeft ? 2 : 0);
    properties.SetProperty(PROP_LEFT_INDENT, std::max(fCells[0].left - 1, 0));
    properties.SetProperty(PROP_FIRST_INDENT, 0);
    properties.SetProperty(PROP_RIGHT_INDENT, std::max(inTextWidth - end, 0));

    static constexpr std::pair<Side, xVergoProperty> kBorders[] = {
        {kTop, PROP_BORDER_TOP}, {kLeft, PROP_BORDER_LEFT}, {kBottom, PROP_BORDER_BOTTOM}, {kRight, PROP_BORDER_RIGHT}};
    properties.SetProperty(PROP_BORDER_SPACING, 0);
    for (const auto& [side, property] : kBorders) properties.SetProperty(property, HasBorder(side));
    // A paragraph has one border style and colour, so the last border that has a style wins, and
    // those of cells go over those of the row.
    const auto use = [&](const xVergoBorderLine& line) {
        if (line.style < 0) return;
        properties.SetProperty(PROP_BORDER_STYLE, line.style);
        properties.SetProperty(PROP_BORDER_COLOR, line.colour);
    };
    std::ranges::for_each(fBorders, use);
    for (const Cell& cell : fCells) std::ranges::for_each(cell.borders, use);

    ioFormat.tabs.Clear();
    const int32_t gap = std::max(fGap, properties.GetBorderWidth() + 1);
    const auto add = [&](int32_t position, xVergoTab::Kind kind) {
        ioFormat.tabs.AddTab({int16_t(position), 0, kind});
    };
    // A merged run counts as one cell: with a gap of 5, a centred cell from 100 to 200 and a
    // merged one up to 300 share a stop at 200, and the closing stop stands at 295.
    for (size_t i = 0; i < fCells.size(); i++) {
        if (IsMerged(i)) continue;
        size_t last = i;
        while (IsMerged(last + 1)) last++;
        const int32_t left = std::max(fCells[i].left, 1), right = std::max(fCells[last].right, 1);
        if (HasRule(i)) add(left, xVergoTab::kBar);
        const int32_t side = GetCellSide(inAlignments, i);
        if (side == 1)
            add((left + right) / 2, xVergoTab::kCentred);
        else if (side == 2)
            add(right - gap, xVergoTab::kRight);
        else
            add(left + gap, xVergoTab::kLeft);
    }
    add(end - gap, xVergoTab::kRight);
}
