// A row of a table. Texts here have none: a row becomes a paragraph whose tab stops stand where the cells begin.
#pragma once

#include "formats/word/xVergoWordFormatting.h"

class xVergoWordRow {
public:
    explicit xVergoWordRow(xVergoWordSprms inChanges); // those of the row's end

    void Align(int32_t inTextWidth);
    void MoveInto(const xVergoWordRow& inRow, size_t inCell); // of a row around

    size_t CountCells() const { return fCells.size(); }
    int32_t GetShade(size_t inCell) const { return inCell < fCells.size() ? fCells[inCell].shade : -1; }
    bool HasRule(size_t inCell) const; // before it, which takes a tab of its own
    bool IsMerged(size_t inCell) const {
        return inCell < fCells.size() && fCells[inCell].isMerged;
    } // with the one before
    bool HasBottomBorder() const { return HasBorder(kBottom); }
    int32_t GetHeight() const { return fHeight; } // in points; 0: that of its text

    // The formatting of the row's paragraphs, from the alignments of its cells.
    void Format(std::span<const int32_t> inAlignments, int32_t inTextWidth, xVergoFormat& ioFormat) const;

private:
    enum Side : size_t { kTop, kLeft, kBottom, kRight, kInsideHorizontal, kInsideVertical, kSides };
    struct Cell {
        int32_t left = 0, right = 0; // in points
        std::array<xVergoWordLine, 4> borders = {};
        int32_t shade = -1;
        bool isMerged = false;
    };
    void ReadTableDefinition(const xVergoWordSprms& inChange);
    void ReadShades(const xVergoWordSprms& inChange);
    void ChangeCells(const xVergoWordSprms& inChange);
    void Shift(size_t inFirst, int32_t inBy);
    bool HasBorder(Side inSide) const;

    std::vector<Cell> fCells;
    std::array<xVergoWordLine, kSides> fBorders{}; // of all cells without their own
    int32_t fGap = 0, fHeight = 0;
    uint32_t fAlignment = 0; // of the whole row: 1 centred, 2 right
};
