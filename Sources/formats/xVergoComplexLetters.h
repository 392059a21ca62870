// In other programs, Hebrew, Arabic and the letters of some more scripts have a font, a size, bold and italics of their
// own, beside those of all others. Digits and marks look like the letters before them.
#pragma once

#include "text/xVergoProperties.h"

#include <algorithm>
#include <string_view>
#include <unicode/uchar.h>

constexpr bool IsComplexLetter(char16_t inChar) {
    return (inChar >= 0x0590 && inChar <= 0x109F) || (inChar >= 0x1780 && inChar <= 0x18AF) ||
           (inChar >= 0xFB1D && inChar <= 0xFDFF) || (inChar >= 0xFE70 && inChar <= 0xFEFC);
}

// How much of a text has one look from its start on, and whether it is that of these letters. What is given is the look
// of what stands before it.
inline size_t FindLookEnd(std::u16string_view inText, bool& ioIsComplex) {
    const auto mayDiffer = [=](char16_t c) { return c >= 0x0590 || ioIsComplex; }; // most text is passed at once
    const auto start = std::find_if(inText.begin(), inText.end(), mayDiffer);
    for (auto i = size_t(start - inText.begin()); i < inText.size(); i++) {
        const bool isComplex = IsComplexLetter(inText[i]);
        if (isComplex == ioIsComplex || (!isComplex && !u_isalpha(inText[i]))) continue;
        if (i > 0) return i;
        ioIsComplex = isComplex;
    }
    return inText.size();
}

// The font is the caller's.
inline void CopyComplexLook(const xVergoProperties& inFrom, xVergoProperties& ioTo) {
    for (const int32_t id : {PROP_BOLD, PROP_ITALIC, PROP_SIZE}) ioTo.SetProperty(id, inFrom.GetProperty(id));
}
