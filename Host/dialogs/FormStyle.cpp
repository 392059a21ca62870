/*
 * Measures, wraps and draws the texts of forms in the theme's fonts. Widths and heights are
 * rounded up to whole units, so that a box made from them holds its text. Title takes the marks
 * out of a text once and remembers where the letter stands; DrawLine later underlines that place
 * while the mnemonic key is down.
 */
#include "Host/dialogs/FormStyle.h"

#include "Platform/desktop/Events.h"

#include <cmath>
#include <unicode/uchar.h>

namespace host {

using platform::Font;
using platform::Rect;

const Font& FormFont(bool bold, bool small) {
    const platform::ThemeFontSettings font =
        GetThemeFont(small ? platform::ThemeFont::kSmall : platform::ThemeFont::kButton);
    return Font::Get(font.family, font.size, bold ? font.style | platform::kBold : font.style);
}

// An ascent of 11.2 and a descent of 3.1 give 15, and 2 more as space between lines.
int32_t LineHeight(const Font& font) { return int32_t(std::ceil(font.Metrics().ascent + font.Metrics().descent)) + 2; }

int32_t TextWidth(std::u16string_view text, const Font& font) { return int32_t(std::ceil(MeasureText(text, font))); }

std::vector<std::u16string> WrapText(std::u16string_view text, const Font& font, int32_t width) {
    // Starts with one empty line, so that back() is valid and an empty text still counts as a
    // line.
    std::vector<std::u16string> lines(1);
    while (!text.empty()) {
        const size_t end = std::min(text.find_first_of(u" \r\n"), text.size());
        const std::u16string_view word = text.substr(0, end);
        std::u16string& line = lines.back();
        const std::u16string longer = line.empty() ? std::u16string(word) : line + u" " + std::u16string(word);
        // A word wider than the width stays whole on a line of its own.
        if (line.empty() || TextWidth(longer, font) <= width)
            line = longer;
        else
            lines.emplace_back(word);
        // A line break opens a line even at the end of the text: "a\n" gives two.
        if (end < text.size() && text[end] != u' ') lines.emplace_back();
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return lines;
}

Title::Title(std::u16string_view marked) : text(marked) {
    for (size_t at = 0; (at = text.find(u'&', at)) != text.npos; at++) {
        // The search goes on behind the character that moved up here, so the second of two marks
        // stays. "Save && E&xit" becomes "Save & Exit" with the mnemonic at 8; only the first
        // marked letter counts.
        text.erase(at, 1); // a doubled mark is a character
        if (at < text.size() && text[at] != u'&' && mnemonic == text.npos) mnemonic = at;
    }
}

char16_t Title::Letter() const { return mnemonic < text.size() ? char16_t(u_tolower(text[mnemonic])) : u'\0'; }

// Drops characters from the end until the rest fits with the ellipsis. If nothing fits, the
// ellipsis alone is left.
static std::u16string Shortened(std::u16string_view text, const Font& font, int32_t width) {
    std::u16string shorter(text);
    while (!shorter.empty() && TextWidth(shorter + u"…", font) > width) shorter.pop_back();
    return shorter + u"…";
}

void DrawLine(platform::Port& port, std::u16string_view text, const Rect& box, platform::Color color, Align align,
              const Font& font, size_t underlined) {
    if (text.empty()) return;
    const bool fits = TextWidth(text, font) <= box.Width();
    platform::GlyphRun run;
    run.Shape(fits ? text : Shortened(text, font, box.Width()), font);
    const double room = std::max(box.Width() - run.Width(), 0.0);
    const double x = box.left + (align == Align::kLeft ? 0 : align == Align::kRight ? room : std::floor(room / 2));
    const platform::FontMetrics& metrics = font.Metrics();
    // The baseline that centers ascent and descent together: in a box from 0 to 20, with 11 and 3,
    // it is 14, which leaves 3 above and below.
    const double y = std::round((box.top + box.bottom + metrics.ascent - metrics.descent) / 2.0);
    port.DrawGlyphs(run, x, y, color, platform::Transfer::kOr);
    // The default of -1 is the largest size_t, so it lies past any run and nothing is underlined.
    if (underlined >= run.Length() || !ShowsMnemonics()) return;
    port.FillRect({int32_t(x + run.CaretAt(underlined)), int32_t(y) + 2, int32_t(x + run.CaretAt(underlined + 1)),
                   int32_t(y) + 3},
                  {.fore = color});
}

bool ShowsMnemonics() { return platform::Desktop::Current().Input().keys[platform::kOptionKey]; }

} // namespace host
