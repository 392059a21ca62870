// One line of a text, as its table keeps it: which part of the text it holds, and how high and wide that is. Where each
// character stands is worked out when the line is drawn or measured (xVergoLineLayout.h).
#pragma once

#include "layout/xVergoTextOrder.h"
#include "text/xVergoFormat.h"

#include <memory>

enum xVergoLineFlag : uint16_t {
    kFirstOfParagraph = 0x0001,
    kLastOfParagraph = 0x0002, // it ends with a return or a break
    // How the line was broken, at most one of these:
    kBrokenAnywhere = 0x0004,
    kBrokenAfterSpace = 0x0008,
    kBrokenAfterTab = 0x0010,
    kBrokenAfterHyphen = 0x0020,  // or a dash or an ideographic character
    kBrokenAtSoftHyphen = 0x0040, // which is shown; all others are not
    kBeginsInWord = 0x0080,       // the line before has kBrokenAnywhere or kBrokenAtSoftHyphen
    kEndsWithPageBreak = 0x0100,
    kEndsWithColumnBreak = 0x0200,
    kHasPageNumber = 0x0800, // its widths depend on the page
    kLastOfText = 0x1000,    // and no return ends it
};

struct xVergoLine {
    std::shared_ptr<const xVergoFormat> start; // in force at its first unit; lines share it until something changes
    std::shared_ptr<const xVergoTextOrder> order{}; // null: from left to right
    int32_t nbUnits = 0;
    int32_t nbUnitsAfter = 0; // to the end of the object in whose text it begins; 0 when it begins in none
    int32_t nbChars = 0;
    int32_t availableWidth = 0;
    int32_t height = 0;
    int32_t ascent = 0; // from the top to the baseline, without a border
    uint16_t flags = 0;

    bool Has(int32_t inFlags) const { return flags & inFlags; }
    bool IsRightToLeft() const { return order && order->IsRightToLeft(); }
    bool MayBeJoined() const { return order && Has(kBeginsInWord); } // to the letter before, and look different for it
    bool operator==(const xVergoLine& inOther) const;
};

// How far lines reach together.
struct xVergoLineExtent {
    int32_t units = 0, characters = 0, height = 0;

    xVergoLineExtent& operator+=(const xVergoLine& inLine) {
        return *this += {inLine.nbUnits, inLine.nbChars, inLine.height};
    }
    xVergoLineExtent& operator+=(const xVergoLineExtent& inOther) {
        units += inOther.units, characters += inOther.characters, height += inOther.height;
        return *this;
    }
    bool operator==(const xVergoLineExtent&) const = default;
};
