// The colours of text that other programs choose as they draw it, so that it can be read on what is behind it.
#pragma once

#include <algorithm>
#include <cstdint>

constexpr int32_t GetAutomaticColour(int32_t inBehind) {
    constexpr int32_t white = 0xFFFFFF, dark = 62; // of 255
    const int32_t red = inBehind & 0xFF, green = inBehind >> 8 & 0xFF, blue = inBehind >> 16 & 0xFF;
    return inBehind != -1 && (red * 76 + green * 151 + blue * 29) / 256 <= dark ? white : 0;
}

// Embossed and engraved text has shadows, which show white text on white.
constexpr int32_t GetReliefColour(int32_t inColour, int32_t inBehind) {
    constexpr int32_t none = -1, white = 0xFFFFFF, grey = 0x999999;
    return inColour == white && (inBehind == none || inBehind == white) ? grey : inColour;
}

// How many times as light as the darker colour the other one is, as eyes see it.
constexpr double GetContrast(int32_t inColour, int32_t inBehind) {
    constexpr auto getLight = [](int32_t colour) { // from 0 to 1, with what any screen and paper reflect
        const int32_t red = colour & 0xFF, green = colour >> 8 & 0xFF, blue = colour >> 16 & 0xFF;
        return (red * red * 0.21 + green * green * 0.72 + blue * blue * 0.07) / (255 * 255) + 0.05;
    };
    const auto [dark, light] = std::minmax({getLight(inColour), getLight(inBehind)});
    return light / dark;
}
constexpr bool CanBeRead(int32_t inColour, int32_t inBehind) { return GetContrast(inColour, inBehind) >= 3; }
