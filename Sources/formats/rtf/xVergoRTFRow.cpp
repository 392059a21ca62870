/*
 * Collects the words of a row definition: those of a cell gather in fNext until kCellRight fixes
 * its right edge and adds it to fCells.
 */
#include "formats/rtf/xVergoRTFRow.h"

#include <algorithm>

constexpr size_t kMostCells = 64;

static int32_t ToPoints(int32_t inTwips) { return std::clamp(inTwips / kTwips, INT16_MIN, INT16_MAX); }

void xVergoRTFRow::Apply(xVergoRTFRowPart inPart, int32_t inNumber) {
    switch (inPart) {
    case kRowStart: *this = {}; break;
    case kRowLeft: fLeft = ToPoints(inNumber); break;
    case kRowHeight: fHeight = std::abs(ToPoints(inNumber)); break; // negative when text may not make it higher
    case kRowAlignment: fAlignment = inNumber; break;
    case kRowRightToLeft: fIsRightToLeft = inNumber != 0; break;
    case kCellGap: fGap = ToPoints(inNumber); break;
    case kCellMerged: fNext.isMerged = !fCells.empty(); break;
    case kCellShade: fNext.shade = inNumber; break;
    case kCellRight:
        // A cell starts where the last one ended and is not less than zero wide: from left 100, a
        // right edge of 80 gives 100 to 100. fNext is cleared even when the row is full, so
        // nothing carries over.
        fNext.left = fCells.empty() ? fLeft : fCells.back().right;
        fNext.right = std::max(fNext.left, ToPoints(inNumber));
        if (fCells.size() < kMostCells) fCells.push_back(fNext);
        fNext = {};
        break;
    default: break;
    }
}

xVergoBorderLine& xVergoRTFRow::GetLine(xVergoRTFRowPart inPart, int32_t inSide) {
    return inPart == kRowLine ? fBorders[size_t(inSide)] : fNext.borders[size_t(inSide)];
}
