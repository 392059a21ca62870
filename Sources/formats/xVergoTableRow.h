// A row of a table. Texts here have none: a row becomes a paragraph whose tab stops stand where the cells begin. A tab
// leads to each cell, and one more to the rule before it.
#pragma once

#include "text/xVergoFormat.h"

#include <array>
#include <span>
#include <vector>

struct xVergoBorderLine {
    int32_t style = -1; // -1: none
    int32_t colour = 0;
    int32_t spacing = 0; // of a paragraph's border
};

// Tabs that lead to where the lines of cells go on. A damaged table may have endless lines: what its file is long
// enough for, and some more, is all that it gets.
class xVergoCellTabs {
public:
    explicit xVergoCellTabs(size_t inLength) : fLeft(100'000 + inLength) {}
    bool Take(size_t inCount) { return fLeft >= inCount && (fLeft -= inCount, true); }

private:
    size_t fLeft;
};

// Lines under text, through it and behind it end with the text: the tabs between cells have none.
void ClearTextMarks(xVergoProperties& ioTab);

class xVergoTableRow {
public:
    enum Side : size_t { kTop, kLeft, kBottom, kRight, kInsideHorizontal, kInsideVertical, kSides };

    void Align(int32_t inTextWidth);
    void MoveInto(const xVergoTableRow& inRow, size_t inCell); // of a row around

    size_t CountCells() const { return fCells.size(); }
    int32_t GetShade(size_t inCell) const {
        return inCell < fCells.size() ? fCells[GetFirstOfMerged(inCell)].shade : -1;
    }
    bool HasRule(size_t inCell) const; // before it, which takes a tab of its own
    // With the one before.
    bool IsMerged(size_t inCell) const { return inCell < fCells.size() && fCells[inCell].isMerged; }
    size_t GetFirstOfMerged(size_t inCell) const {
        while (IsMerged(inCell)) inCell--;
        return inCell;
    }
    bool ShowsCells() const; // by rules or shades: every line of the row has all its tabs then
    bool HasBottomBorder() const { return HasBorder(kBottom); }
    bool IsRightToLeft() const { return fIsRightToLeft; } // its first cell stands at the right
    int32_t GetHeight() const { return fHeight; }         // in points; 0: that of its text

    // At which side of a cell its text stands: where the row begins (0), in the middle (1), or where it ends (2).
    int32_t GetCellSide(std::span<const int32_t> inAlignments, size_t inCell) const;

    // The formatting of the row's paragraphs, from the alignments of its cells.
    void Format(std::span<const int32_t> inAlignments, int32_t inTextWidth, xVergoFormat& ioFormat) const;

protected:
    struct Cell {
        int32_t left = 0, right = 0; // in points
        std::array<xVergoBorderLine, 4> borders = {};
        int32_t shade = -1;
        bool isMerged = false;
    };
    void Shift(size_t inFirst, int32_t inBy);

    std::vector<Cell> fCells;
    std::array<xVergoBorderLine, kSides> fBorders{}; // of all cells without their own
    int32_t fGap = 0, fHeight = 0;
    bool fIsRightToLeft = false;
    int32_t fAlignment = -1; // of the whole row: 0 left, 1 centred, 2 right; 3 where rows end, -1 where they begin

private:
    bool HasBorder(Side inSide) const;
};
