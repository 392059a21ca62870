/*
 * Holds the desktop's current theme and answers the colours, fonts, sizes and scroll bar places
 * that follow from it. The theme is kept together with eight accent shades, which are computed
 * once when it is set and then only read. Fixed colours come from a table with a light and a dark
 * column, the others from the accent. Scroll bar geometry is worked out in one place, which hit
 * testing here shares with the drawing code, so both agree on where the parts lie.
 */
#include "Platform/drawing/Theme.h"

#include "Platform/drawing/ThemeDrawing.h"
#include "Platform/text/Fonts.h"

namespace platform {

namespace {

struct Appearance {
    Theme theme;
    // Has to stay below theme, because members are initialised in order and this one reads it.
    std::array<Color, 8> accents = MixAccents(theme);

    static std::array<Color, 8> MixAccents(const Theme& inTheme);
};

// A part of another colour, in hundredths, goes into the first one.
Color Mix(Color inColor, Color inOther, int32_t inPart) {
    Color mixed = 0;
    for (const int shift : {0, 8, 16}) {
        // Signed, because the difference may be negative: from 200 to 100 with a part of 25 gives
        // 200 - 25 = 175.
        const auto from = int32_t(inColor >> shift & 0xFF), to = int32_t(inOther >> shift & 0xFF);
        mixed |= Color(from + (to - from) * inPart / 100) << shift;
    }
    return mixed;
}

// Written as 0xRRGGBB, whereas a Color has red in its lowest byte; Get converts.
struct ColorPair {
    uint32_t light, dark;
};

// In the order of ThemeColor.
constexpr ColorPair kColors[] = {
    {0xF6F5F4, 0x2D2D30}, // kBackground
    {0xFFFFFF, 0x38383B}, // kMenuBackground
    {0xFFFFFF, 0x222224}, // kField
    {0xC6C0BB, 0x5C5C61}, // kBorder
    {0xD9D5D1, 0x46464A}, // kLine
    {0x000000, 0xEDEDEE}, // kText
    {0x888888, 0x88888C}, // kDisabledText
    {0xFFFFFF, 0xFFFFFF}, // kSelectedMenuText
    {0xDAD9D7, 0x4A4A4E}, // kInactiveHighlight
    {0x404040, 0x55555A}, // kTip
    {0xFFFFFF, 0xFFFFFF}, // kTipText
    {0xE4E2E0, 0x1E1E20}, // kDesk
    {0xD6D3D0, 0x4A4A4E}, // kRulerMargin
    {0xB5B1AD, 0x000000}, // kPaperEdge
    {0xCCC9C6, 0x111112}, // kPaperShadow
    {0xDAD9D7, 0xDAD9D7}, // kInactivePaperHighlight

    {0xFFFFFF, 0x47474B}, // kButton
    {0xF1EFED, 0x3E3E42}, // kFace
    {0xFAF9F8, 0x313134}, // kPaleFace
    {0xE8E6E3, 0x3D3D41}, // kHotFace
    {0xD3D0CD, 0x1E1E20}, // kPressedButton
    {0xDEDCD9, 0x252527}, // kPressedFace
    {0xDCD8D4, 0x47474B}, // kPaleBorder
    {0xB5B0AB, 0x6B6B70}, // kPressedBorder
    {0xB5AEA8, 0x7C7C82}, // kBoxBorder
    {0x4A4F52, 0xCDCFD1}, // kGlyph
    {0xB4B1AE, 0x6A6A6E}, // kPaleGlyph
    {0xE9E7E5, 0x262628}, // kTrack
    {0xB0ACA8, 0x707075}, // kThumb
    {0xCCC9C6, 0x4A4A4E}, // kPaleThumb
    {0x7F7B78, 0xA0A0A6}, // kPressedThumb
};
// Checks the number of rows, not their order. Colours from kHighlight on are mixed from the accent
// and have no row.
static_assert(std::size(kColors) == size_t(ThemeColor::kHighlight));

// Takes only colours before kHighlight; a later one would read past the table.
Color Get(ThemeColor inColor, bool inIsDark) {
    const ColorPair& pair = kColors[size_t(inColor)];
    return RGB(inIsDark ? pair.dark : pair.light);
}

// Works from its parameter and not from CurrentTheme(), as it runs while Current() is still
// building its static or before a new theme is stored. Entries 0 to 3 lean towards the background,
// 4 to 7 towards the text. In a light theme entry 4 is the accent itself, and entry 1 takes a
// channel of 47 to 47 + 208 * 70 / 100 = 192.
std::array<Color, 8> Appearance::MixAccents(const Theme& inTheme) {
    constexpr Color kBlack = 0, kWhite = 0xFFFFFF;
    constexpr int32_t kLight[] = {90, 70, 45, 20, 0, 20, 45, 70}, kDark[] = {80, 60, 45, 20, 10, 30, 45, 70};
    const Color back = inTheme.isDark ? Get(ThemeColor::kBackground, true) : kWhite;
    std::array<Color, 8> accents;
    for (size_t i = 0; i < accents.size(); i++)
        accents[i] = Mix(inTheme.accent,
                         i < 4            ? back
                         : inTheme.isDark ? kWhite
                                          : kBlack,
                         (inTheme.isDark ? kDark : kLight)[i]);
    return accents;
}

} // namespace

static Appearance& Current() {
    static Appearance appearance;
    return appearance;
}

const Theme& CurrentTheme() { return Current().theme; }
// Builds a whole new Appearance, which mixes the accents again. References handed out earlier stay
// valid and show the new values.
void SetTheme(const Theme& inTheme) { Current() = {inTheme}; }

Color GetThemeColor(ThemeColor inColor) {
    const Theme& theme = CurrentTheme();
    switch (inColor) {
    case ThemeColor::kHighlight: return GetThemeAccents()[1];
    case ThemeColor::kStrongHighlight: return GetThemeAccents()[4];
    // Mixed with white even in a dark theme, since pages stay white.
    case ThemeColor::kPaperHighlight: return Mix(theme.accent, 0xFFFFFF, 70);
    case ThemeColor::kFocus: return GetThemeAccents()[theme.isDark ? 6 : 3];
    default: return Get(inColor, theme.isDark);
    }
}

const std::array<Color, 8>& GetThemeAccents() { return Current().accents; }

ThemeFontSettings GetThemeFont(ThemeFont inFont) {
    const Theme& theme = CurrentTheme();
    const int16_t family = theme.font.empty() ? kSystemFont : FontNumber(theme.font), size = theme.fontSize;
    switch (inFont) {
    case ThemeFont::kLabel: return {family, int16_t(size - 2), 0};
    case ThemeFont::kSmall: return {family, int16_t(size - 1), 0};
    // Follows the theme's size but not its font.
    case ThemeFont::kApplication: return {kApplicationFont, size, 0};
    default: return {family, size, 0};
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

// A square counts as upright.
bool IsHorizontal(const Rect& inRect) { return inRect.Height() < inRect.Width(); }

// Arrows and track overlap by a pixel, so that their frames join.
ScrollBarPlaces PlaceThemeScrollBar(const Rect& inRect, const ThemeScrollBar& inBar) {
    const bool across = IsHorizontal(inRect);
    const int32_t length = across ? inRect.Width() : inRect.Height(),
                  thickness = across ? inRect.Height() : inRect.Width();
    ScrollBarPlaces places{thickness, length - thickness, 0, 0};
    // Includes the pixel shared with each arrow. A bar of 15 x 200 has a track of 172; with
    // maximum 100, visible 100 and value 50 the thumb is 86 long and lies from 14 + 43 = 57 to
    // 143.
    const int32_t track = length - 2 * thickness + 2;
    const double maximum = inBar.maximum, visible = inBar.visible;
    const int32_t least = inBar.smallestThumb ? inBar.smallestThumb : GetThemeMetric(ThemeMetric::kSmallestThumb);
    // At most half the track, so that the thumb of a short bar can still move.
    int32_t thumb = std::min(least, track / 2);
    if (visible > 0) thumb = std::max(thumb, int32_t(track * (visible / (visible + std::max(maximum, 0.0)))));
    // Also keeps a maximum of 0 out of the division below.
    if (inBar.maximum <= 0 || track < thickness) return places;
    places.thumb = thickness - 1 + int32_t((track - thumb) * std::clamp(inBar.value / maximum, 0.0, 1.0));
    places.thumbEnd = places.thumb + thumb;
    return places;
}

ScrollPart FindThemeScrollPart(const Rect& inRect, const ThemeScrollBar& inBar, Point inWhere) {
    if (!inRect.Contains(inWhere)) return ScrollPart::kNone;
    const ScrollBarPlaces places = PlaceThemeScrollBar(inRect, inBar);
    const int32_t where = IsHorizontal(inRect) ? inWhere.x - inRect.left : inWhere.y - inRect.top;
    // The arrows are tested first, so they win the pixel that the thumb may share with them.
    if (where < places.track) return ScrollPart::kLineBack;
    if (where >= places.trackEnd) return ScrollPart::kLineForward;
    if (!places.thumbEnd) return ScrollPart::kNone;
    if (where < places.thumb) return ScrollPart::kPageBack;
    return where < places.thumbEnd ? ScrollPart::kThumb : ScrollPart::kPageForward;
}

} // namespace platform
