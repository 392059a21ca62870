/*
 * Translates the look of characters between the numbers of the older commands and the properties
 * of a document. GetCharacterStyle leads from properties to numbers and GetSettings back to a list
 * of settings, which the caller has to apply. Both rely on SplitStyleBits for what a bit means,
 * and both carry fonts over by name, since the system and the document number them separately.
 */
#include "commands/xVergoHostFormats.h"

#include "system/VSystem.h"

using namespace oldpack;

int32_t FindFont(xVergoDocument& ioDocument, const VString& inName) {
    const int32_t found = gSystem->GetFontNames().Find(inName);
    // Positions in the list start at 1. The document is asked with the system's own spelling of
    // the name.
    return found > 0 ? ioDocument.GetFonts().GetFontNumber(*gSystem->GetFontNames().GetStringRef(found)) : 0;
}

std::array<xVergoSetting, 5> SplitStyleBits(int32_t inBits) {
    const auto has = [&](int32_t bit) { return (inBits & bit) != 0; };
    return {{
        {PROP_BOLD, has(kBoldBit)},
        {PROP_ITALIC, has(kItalicBit)},
        {PROP_UNDERLINE, has(kUnderlineBit)},
        {PROP_SHADOW, has(kShadowBit)},
        {PROP_VERTICAL, has(kSuperscriptBit) ? 1
                        : has(kSubscriptBit) ? 2
                                             : 0},
    }};
}

xVergoCharacterStyle GetCharacterStyle(const xVergoDocument& inDocument, const xVergoProperties& inProperties) {
    VStr<255> font;
    inDocument.GetFonts().GetFontName(inProperties.GetProperty(PROP_FONT), font);
    int32_t bits = 0;
    for (const int32_t bit : {kBoldBit, kItalicBit, kUnderlineBit, kShadowBit, kSuperscriptBit, kSubscriptBit})
        for (const auto& [id, value] : SplitStyleBits(bit)) {
            const int32_t current = inProperties.GetProperty(id);
            // Any kind of underline sets its bit, but the others need the exact value, which tells
            // superscript, 1, from subscript, 2.
            if (value && (id == PROP_UNDERLINE ? current != 0 : current == value)) bits |= bit;
        }
    return {
        .font = gSystem->GetFontNumber(font),
        .size = inProperties.GetProperty(PROP_SIZE),
        .bits = bits,
        .color = SwapColor(inProperties.GetProperty(PROP_TEXT_COLOR)),
    };
}

std::vector<xVergoSetting> GetSettings(xVergoDocument& ioDocument, const xVergoCharacterStyle& inStyle) {
    std::vector<xVergoSetting> settings;
    VStr<255> font;
    if (inStyle.font >= 0) gSystem->GetFontName(int16_t(inStyle.font), font);
    // The name stays empty when no font is given, and then no font is set.
    if (!font.IsEmpty()) settings.push_back({PROP_FONT, ioDocument.GetFonts().GetFontNumber(font)});
    if (inStyle.size >= 1 && inStyle.size <= 254) settings.push_back({PROP_SIZE, inStyle.size});
    if (inStyle.bits >= 0)
        for (const xVergoSetting& setting : SplitStyleBits(inStyle.bits)) settings.push_back(setting);
    if (inStyle.color >= 0) settings.push_back({PROP_TEXT_COLOR, SwapColor(inStyle.color)});
    return settings;
}
