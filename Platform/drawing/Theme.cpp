#include "Platform/drawing/Theme.h"

#include "Platform/desktop/Settings.h"
#include "Platform/drawing/ThemeDrawing.h"
#include "Platform/text/Fonts.h"

namespace platform {

Color GetThemeColor(ThemeColor inColor) {
    switch (inColor) {
    case ThemeColor::kBackground: return RGB(0xF6F5F4);
    case ThemeColor::kMenuBackground: return RGB(0xFFFFFF);
    case ThemeColor::kBorder: return kBorder;
    case ThemeColor::kText: return RGB(0x000000);
    case ThemeColor::kDisabledText: return RGB(0x888888);
    case ThemeColor::kSelectedMenuText: return RGB(0xFFFFFF);
    case ThemeColor::kHighlight: return RGB(0xBBD6F5);
    case ThemeColor::kInactiveHighlight: return RGB(0xDAD9D7);
    case ThemeColor::kStrongHighlight: return GetThemeAccents()[4];
    }
    return 0;
}

const std::array<Color, 8>& GetThemeAccents() {
    static constexpr std::array<Color, 8> accents = {RGB(0xEAF2FC), RGB(0xBBD6F5), RGB(0x8AB7EC), RGB(0x5796E0),
                                                     RGB(0x2F74D0), RGB(0x245DA9), RGB(0x183F74), RGB(0x0C2140)};
    return accents;
}

ThemeFontSettings GetThemeFont(ThemeFont inFont) {
    const auto size = int16_t(CurrentSettings().systemFontSize);
    switch (inFont) {
    case ThemeFont::kLabel: return {kSystemFont, int16_t(size - 2), 0};
    case ThemeFont::kSmall: return {kSystemFont, int16_t(size - 1), 0};
    case ThemeFont::kApplication: return {kApplicationFont, size, 0};
    default: return {kSystemFont, size, 0};
    }
}

int32_t GetThemeMetric(ThemeMetric inMetric) {
    switch (inMetric) {
    case ThemeMetric::kScrollBarWidth: return 15;
    case ThemeMetric::kSmallScrollBarWidth: return 11;
    case ThemeMetric::kSmallestThumb: return 28;
    case ThemeMetric::kDisclosureWidth: return 13;
    case ThemeMetric::kListHeaderHeight: return 20;
    }
    return 0;
}

bool IsHorizontal(const Rect& inRect) { return inRect.Height() < inRect.Width(); }

// Arrows and track overlap by a pixel, so that their frames join.
ScrollBarPlaces PlaceThemeScrollBar(const Rect& inRect, const ThemeScrollBar& inBar) {
    const bool across = IsHorizontal(inRect);
    const int32_t length = across ? inRect.Width() : inRect.Height(),
                  thickness = across ? inRect.Height() : inRect.Width();
    ScrollBarPlaces places{thickness, length - thickness, 0, 0};
    const int32_t track = length - 2 * thickness + 2;
    const double maximum = inBar.maximum, visible = inBar.visible;
    const int32_t least = inBar.smallestThumb ? inBar.smallestThumb : GetThemeMetric(ThemeMetric::kSmallestThumb);
    int32_t thumb = std::min(least, track / 2);
    if (visible > 0) thumb = std::max(thumb, int32_t(track * (visible / (visible + std::max(maximum, 0.0)))));
    if (inBar.maximum <= 0 || track < thickness) return places;
    places.thumb = thickness - 1 + int32_t((track - thumb) * std::clamp(inBar.value / maximum, 0.0, 1.0));
    places.thumbEnd = places.thumb + thumb;
    return places;
}

ScrollPart FindThemeScrollPart(const Rect& inRect, const ThemeScrollBar& inBar, Point inWhere) {
    if (!inRect.Contains(inWhere)) return ScrollPart::kNone;
    const ScrollBarPlaces places = PlaceThemeScrollBar(inRect, inBar);
    const int32_t where = IsHorizontal(inRect) ? inWhere.x - inRect.left : inWhere.y - inRect.top;
    if (where < places.track) return ScrollPart::kLineBack;
    if (where >= places.trackEnd) return ScrollPart::kLineForward;
    if (!places.thumbEnd) return ScrollPart::kNone;
    if (where < places.thumb) return ScrollPart::kPageBack;
    return where < places.thumbEnd ? ScrollPart::kThumb : ScrollPart::kPageForward;
}

} // namespace platform
