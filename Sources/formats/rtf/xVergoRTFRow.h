// A row of a table in RTF, as its words define it: first what a cell has, then where the cell ends.
#pragma once

#include "formats/rtf/xVergoRTFWords.h"
#include "formats/xVergoForeignRow.h"

class xVergoRTFRow : public xVergoForeignRow {
public:
    void Apply(xVergoRTFRowPart inPart, int32_t inNumber);
    xVergoBorderLine& GetLine(xVergoRTFRowPart inPart, int32_t inSide); // of the next cell, or of all

private:
    Cell fNext;
    int32_t fLeft = 0;
};
