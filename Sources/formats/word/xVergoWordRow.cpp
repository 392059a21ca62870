/*
 * Builds a table row by going once through its changes of formatting, each applied to what the
 * former ones left. A table definition makes the cells anew, with their edges and borders. Shades,
 * insertions, deletions, widths and merges work on the cells present at that moment, so what they
 * did before a definition is lost with the old cells.
 */
#include "formats/word/xVergoWordRow.h"

#include "formats/word/xVergoWordData.h"

constexpr size_t kMostCells = 64;

static int32_t ToCellPoints(int32_t inTwips) { return std::clamp(inTwips / kTwips, INT16_MIN, INT16_MAX); }

xVergoWordRow::xVergoWordRow(xVergoWordSprms inChanges) {
    while (inChanges.Next()) {
        const std::string_view operand = inChanges.GetOperand();
        switch (inChanges.GetCode()) {
        case kSprmRowAlignment: fAlignment = int32_t(inChanges.GetUnsigned()); break;
        case kSprmRowSide: fAlignment = inChanges.GetUnsigned() == 1 ? 1 : inChanges.GetUnsigned() == 2 ? 3 : -1; break;
        case kSprmRowRightToLeft: fIsRightToLeft = inChanges.GetUnsigned() != 0; break;
        case kSprmRowLeft:
            // The first cell begins a gap to the left of the given place: with 10 given, a gap of
            // 5 and the cell at 0, the distance is 5. This is the gap read so far; a later one
            // does not move the cells.
            if (!fCells.empty()) Shift(0, ToCellPoints(inChanges.GetNumber()) - fGap - fCells[0].left);
            break;
        case kSprmCellGap: fGap = ToCellPoints(inChanges.GetNumber()); break;
        case kSprmCellPadding:
            if (inChanges.GetUnsigned(2, 1) & 2) fGap = ToCellPoints(inChanges.GetNumber(4, 2)); // at the left
            break;
        // The sign is dropped, so -12 counts as 12.
        case kSprmRowHeight: fHeight = std::abs(ToCellPoints(inChanges.GetNumber())); break;
        case kSprmTableBorders:
        case kSprmExactTableBorders: {
            // An even split serves both codes, whatever the length of their lines.
            const size_t size = operand.size() / kSides;
            for (size_t i = 0; i < kSides; i++) fBorders[i] = ReadWordLine(operand.substr(i * size, size));
            break;
        }
        case kSprmOldTable:
        case kSprmTable: ReadTableDefinition(inChanges); break;
        case kSprmCellShadings:
        case kSprmExactCellShadings:
        case kSprmCellShading:
        case kSprmOddCellShading: ReadShades(inChanges); break;
        case kSprmInsertCells:
        case kSprmDeleteCells:
        case kSprmCellWidths:
        case kSprmMergeCells: ChangeCells(inChanges); break;
        default: break;
        }
    }
}

// The places between the cells, then what each has.
void xVergoWordRow::ReadTableDefinition(const xVergoWordSprms& inChange) {
    enum : uint16_t { kIsMerged = 2 };
    std::string_view data = inChange.GetOperand();
    const size_t count = std::min<size_t>(TakeWordNumber<uint8_t>(data), kMostCells);
    // There is one place more than there are cells. If some are missing, the row keeps the cells
    // it had.
    if (data.size() < (count + 1) * 2) return;
    fCells.assign(count, {});
    int32_t left = ToCellPoints(TakeWordNumber<int16_t>(data));
    for (Cell& cell : fCells) {
        cell.left = left;
        // Each place ends a cell and begins the next. One that goes back is raised to the last: 0,
        // 72 and 50 points make cells from 0 to 72 and from 72 to 72, so no width is negative.
        cell.right = left = std::max(left, ToCellPoints(TakeWordNumber<int16_t>(data)));
    }
    const bool isOld = inChange.GetCode() == kSprmOldTable;
    // Flags are as long as a border line, so a cell takes 20 bytes with lines of 4, and 10 with
    // lines of 2.
    const size_t lineSize = inChange.IsWord97() && !isOld ? 4 : 2, cellSize = lineSize * 5;
    for (size_t i = 0; i < count && data.size() >= cellSize; i++) {
        std::string_view cell = TakeWordBytes(data, cellSize);
        const std::string_view flags = TakeWordBytes(cell, lineSize);
        fCells[i].isMerged = i > 0 && flags[0] & kIsMerged;
        for (xVergoBorderLine& border : fCells[i].borders) {
            const std::string_view line = TakeWordBytes(cell, lineSize);
            border = isOld ? ReadOldWordLine(line) : ReadWordLine(line);
        }
    }
}

void xVergoWordRow::ReadShades(const xVergoWordSprms& inChange) {
    const std::string_view operand = inChange.GetOperand();
    if (inChange.GetCode() == kSprmCellShadings || inChange.GetCode() == kSprmExactCellShadings) {
        const size_t size = inChange.GetCode() == kSprmCellShadings ? 2 : 10;
        // A short list leaves the remaining cells as they are.
        for (size_t i = 0; i < fCells.size() && (i + 1) * size <= operand.size(); i++)
            fCells[i].shade = GetWordShading(operand.substr(i * size, size));
        return;
    }
    const size_t first = inChange.GetUnsigned(0, 1), end = inChange.GetUnsigned(1, 1);
    const bool onlyOdd = inChange.GetCode() == kSprmOddCellShading;
    // Cells count from zero here, so the odd ones are 0, 2, 4: a range from 1 to 4 shades just
    // cell 2.
    for (size_t i = first; i < std::min(end, fCells.size()); i++)
        if (!onlyOdd || i % 2 == 0)
            fCells[i].shade = GetWordShading(operand.substr(std::min<size_t>(2, operand.size())));
}

// Of the cells from a first to an end, or of a number of new ones.
void xVergoWordRow::ChangeCells(const xVergoWordSprms& inChange) {
    const size_t first = std::min<size_t>(inChange.GetUnsigned(0, 1), fCells.size());
    // A range that is reversed or lies behind the last cell becomes empty: of 3 cells, 2 and 1
    // give 2 and 2.
    const size_t number = inChange.GetUnsigned(1, 1), end = std::clamp(number, first, fCells.size());
    const int32_t width = std::max(ToCellPoints(inChange.GetNumber(2, 2)), 0);
    const auto place = fCells.begin() + std::ptrdiff_t(first);
    switch (inChange.GetCode()) {
    case kSprmInsertCells: {
        // Definitions keep to the same limit, so this difference cannot fall below zero.
        const size_t count = std::min(number, kMostCells - fCells.size());
        const int32_t left = first > 0 ? fCells[first - 1].right : fCells.empty() ? 0 : fCells[0].left;
        // Comes after left is read and before the insertion, while first still names the cells to
        // push aside. Two cells of 30 before one at 10 get 10 to 40 and 40 to 70, and the distance
        // is 60.
        Shift(first, int32_t(count) * width);
        fCells.insert(place, count, {});
        for (size_t i = 0; i < count; i++) {
            fCells[first + i].left = left + int32_t(i) * width;
            fCells[first + i].right = fCells[first + i].left + width;
        }
        break;
    }
    case kSprmDeleteCells: {
        if (first == end) break;
        // Measured before the cells go. Of cells at 0, 50 and 80, deleting the second takes 30
        // from those behind it.
        const int32_t removed = fCells[end - 1].right - fCells[first].left;
        fCells.erase(place, fCells.begin() + std::ptrdiff_t(end));
        Shift(first, -removed);
        break;
    }
    case kSprmCellWidths:
        for (size_t i = first; i < end; i++) {
            const int32_t change = width - (fCells[i].right - fCells[i].left);
            fCells[i].right += change;
            Shift(i + 1, change);
        }
        break;
    default:
        // The first cell of the range stays unmerged, for the others to join.
        for (size_t i = first + 1; i < end; i++) fCells[i].isMerged = true;
    }
}
