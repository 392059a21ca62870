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

// As far as eyes tell light from dark: how many times as light the one is. Paper is white.
constexpr bool CanBeRead(int32_t inColour, int32_t inBehind, double inContrast = 3) {
    constexpr auto getLight = [](int32_t colour) { // from 0 to 1, with what any screen and paper reflect
        const int32_t red = colour & 0xFF, green = colour >> 8 & 0xFF, blue = colour >> 16 & 0xFF;
        return (red * red * 0.21 + green * green * 0.72 + blue * blue * 0.07) / (255 * 255) + 0.05;
    };
    const auto [dark, light] = std::minmax({getLight(inColour), getLight(inBehind)});
    return light >= dark * inContrast;
}

constexpr bool IsNearlyWhite(int32_t inColour) {
    return (inColour & 0xFF) + (inColour >> 8 & 0xFF) + (inColour >> 16 & 0xFF) >= 3 * 0xE0;
}

// Whoever chose the colour for that shade meant it to be seen there, though others read better.
constexpr bool IsHidden(int32_t inColour, int32_t inBehind) { return !CanBeRead(inColour, inBehind, 1.8); }

// Whether white can be read better there than black. Near the middle, eyes need to be followed more closely.
constexpr bool IsForWhiteText(int32_t inBehind) {
    constexpr auto getLight = [](int32_t part) {
        const double value = (part & 0xFF) / 255.0;
        return value * (value * (value * 0.305306 + 0.682171) + 0.012523);
    };
    const double light = getLight(inBehind) * 0.21 + getLight(inBehind >> 8) * 0.72 + getLight(inBehind >> 16) * 0.07;
    return (light + 0.05) * (light + 0.05) < 0.05 * 1.05;
}
