// A row of a table as readers find it in files of other programs. Texts here have none: each line of it becomes a
// paragraph that people see as a row (xVergoRow).
#pragma once

#include "text/xVergoRow.h"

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

// With which the lines of rows begin that are read from the right, so that they stay so whatever is written in them.
constexpr std::u16string_view kRightToLeftMark = u"\u200F";

class xVergoForeignRow {
public:
    enum Side : size_t { kTop, kLeft, kBottom, kRight, kInsideHorizontal, kInsideVertical, kSides };

    void Align(int32_t inTextWidth);
    void MoveInto(const xVergoForeignRow& inRow, size_t inCell); // of a row around

    size_t CountCells() const { return fCells.size(); }
    bool HasColumnBehind(size_t inCell) const { return inCell + 1 < fCells.size() && !fCells[inCell + 1].isMerged; }
    int32_t GetTextLeft(size_t inCell, int32_t inTextWidth) const; // of a cell, in the text around
    int32_t GetShade() const;                                      // of the whole row; -1 when its cells differ
    int32_t GetShade(size_t inCell) const;                         // its own, where they do

    // The tabs that lead to a cell from the one before, and behind the last one to where its shade ends. Each has the
    // shade of the cell that is named to the function.
    template <typename AddTab>
    void AddTabs(size_t inCell, AddTab inAddTab) const {
        if (IsMerged(inCell)) return;
        const bool isBehind = inCell == CountCells();
        if (inCell > 0 && EndsCells() && (!isBehind || GetShade(inCell - 1) != -1)) inAddTab(inCell - 1);
        if (inCell < CountCells() || CountCells() == 0) inAddTab(inCell); // of a damaged row nobody knows the cells
    }

    bool HasBottomBorder() const { return HasBorder(kBottom); }
    bool IsRightToLeft() const { return fIsRightToLeft; } // its first cell stands at the right
    int32_t GetHeight() const { return fHeight; }         // in points; 0: that of its text

    // From the alignments of its cells: its columns as they are shown, and the formatting of its paragraphs.
    std::vector<xVergoColumn> GetColumns(std::span<const int32_t> inAlignments, int32_t inTextWidth) const;
    int32_t GetPadding(const xVergoProperties& inParagraph) const { // between text and the edges of its cell
        return std::max(fGap, inParagraph.GetBorderWidth() + 1);
    }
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
    bool HasOneShade() const;
    // With the one before.
    bool IsMerged(size_t inCell) const { return inCell < fCells.size() && fCells[inCell].isMerged; }
    bool HasRule(size_t inCell) const; // at its end
    bool EndsCells() const;            // with a tab, for rules and shades
    xVergoTab::Kind GetAlignment(std::span<const int32_t> inAlignments, size_t inCell) const;
};
