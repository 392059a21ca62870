// The colours of text that other programs choose as they draw it, so that it can be read on what is behind it.
#pragma once

#include <cstdint>

constexpr int32_t GetAutomaticColour(int32_t inBehind) { return inBehind == 0 ? 0xFFFFFF : 0; }

// Embossed and engraved text has shadows, which show white text on white.
constexpr int32_t GetReliefColour(int32_t inColour, int32_t inBehind) {
    constexpr int32_t none = -1, white = 0xFFFFFF, grey = 0x999999;
    return inColour == white && (inBehind == none || inBehind == white) ? grey : inColour;
}
