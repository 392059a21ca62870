/*
 * Turns text properties into platform fonts and whole-point heights. The constructor settles the
 * size first, since the fonts, the small capitals and the room for an underline depend on it.
 * GetBulletWidth builds such a font to measure a bullet before the text.
 */
#include "layout/xVergoFont.h"

#include "Platform/text/Fonts.h"

#include <algorithm>
#include <cmath>

// Superscripts and subscripts get two thirds of the size: 12 becomes 8.
static int32_t ComputeFontSize(const xVergoProperties& inProperties) {
    const int32_t size = inProperties.GetProperty(PROP_SIZE);
    return std::max(inProperties.GetProperty(PROP_VERTICAL) ? size * 2 / 3 : size, 1);
}

xVergoFont::xVergoFont(const xVergoProperties& inProperties, const xVergoFontTable& inFonts) {
    const int16_t family = inFonts.GetFamily(inProperties.GetProperty(PROP_FONT));
    const int32_t style = (inProperties.GetProperty(PROP_BOLD) ? platform::kBold : 0) |
                          (inProperties.GetProperty(PROP_ITALIC) ? platform::kItalic : 0);
    fSize = ComputeFontSize(inProperties);
    fFont = &platform::Font::Get(family, fSize, uint8_t(style));
    fSmall = inProperties.GetProperty(PROP_CAPS) == 2
                 ? &platform::Font::Get(family, std::max(fSize * 4 / 5, 1), uint8_t(style))
                 : fFont;

    const platform::FontMetrics& metrics = fFont->Metrics();
    // The height is rounded once and then divided, so that the parts add up to it: 9.5 and 2.5
    // give 9 and 3, not 10 and 3.
    const auto height = int32_t(std::lround(metrics.ascent + metrics.leading + metrics.descent));
    fDescent = int32_t(std::lround(metrics.descent));
    fAscent = height - fDescent;
    if (const int32_t underline = inProperties.GetProperty(PROP_UNDERLINE)) {
        // A 24th of the size, rounded up: 24 gives 1, 25 gives 2.
        const int32_t thickness = (fSize + 23) / 24;
        fDescent = std::max(fDescent, thickness * (underline == 3 ? 5 : underline == 4 ? 4 : 3));
    }
}

int32_t xVergoFont::GetBulletWidth(const xVergoProperties& inProperties, const xVergoFontTable& inFonts) {
    const xVergoFont font(inProperties, inFonts);
    const auto bullet = char16_t(inProperties.GetProperty(PROP_BULLET));
    if (bullet == 'l') return int32_t(font.MeasureChar(u'\u2022') + 5);
    return int32_t(platform::MeasureText({&bullet, 1}, GetBulletFont(font.GetSize())) + 5);
}

const platform::Font& xVergoFont::GetBulletFont(int32_t inSize) {
    return platform::Font::Get(platform::FontNumber(u"Zapf Dingbats"), inSize, 0);
}
