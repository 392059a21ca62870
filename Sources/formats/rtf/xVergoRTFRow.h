// A row of a table in RTF, as its words define it: first what a cell has, then where the cell ends.
#pragma once

#include "formats/rtf/xVergoRTFWords.h"
#include "formats/xVergoTableRow.h"

class xVergoRTFRow : public xVergoTableRow {
public:
    void Apply(xVergoRTFRowPart inPart, int32_t inNumber);
    xVergoBorderLine& GetLine(xVergoRTFRowPart inPart, int32_t inSide); // of the next cell, or of all
    int32_t GetShade() const;                                           // -1 when its cells differ
    // Its own, where they do.
    int32_t GetShade(size_t inCell) const { return GetShade() == -1 ? xVergoTableRow::GetShade(inCell) : -1; }

private:
    Cell fNext;
    int32_t fLeft = 0;
};
