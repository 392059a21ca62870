/*
 * Finds the nearest match by constant tables and fixed limits: a number of Word's palette for an
 * exact colour, and one of our border styles for a Word border.
 */
#include "formats/word/xVergoWordFormat.h"

#include <algorithm>

uint8_t FindWordColour(int32_t inColour) {
    static constexpr struct {
        uint32_t colour;
        uint8_t number;
    } kLikeOnes[] = {{0x0099FF, 14}, {0xA6D9FF, 14}, {0xB3B3FF, 6}, {0xB3FFB3, 4},
                     {0xCCFFFF, 7},  {0xFFC0FF, 5},  {0xFFE6B3, 2}};
    const auto colour = uint32_t(inColour);
    // The search skips entry 0, which is automatic but holds the same value as black: 0x000000
    // gives 1.
    const auto* same = std::find(std::begin(kWordPalette) + 1, std::end(kWordPalette), colour);
    if (same != std::end(kWordPalette)) return uint8_t(same - kWordPalette);
    const auto* like = std::ranges::find(kLikeOnes, colour, [](const auto& row) { return row.colour; });
    return like == std::end(kLikeOnes) ? 0 : like->number;
}

int32_t GetWordBorderStyle(xVergoWordBorder inBorder) {
    constexpr uint8_t thick = 2, hairline = 5, triple = 10;
    switch (inBorder.type) {
    case 0: return -1;
    case hairline: return 10;
    case triple: return 7;
    default: break;
    }
    for (int32_t style = 6; style <= 9; style++)
        if (kWordBorders[style].type == inBorder.type) return style;
    if (inBorder.type > thick) return 1;
    // Types 1 and 2 go by width alone: 12 eighths of a point give style 1.
    return inBorder.width <= 1 ? 10 : inBorder.width <= 3 ? 11 : inBorder.width <= 8 ? 0 : inBorder.width <= 15 ? 1 : 2;
}
