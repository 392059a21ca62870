// The text of a field with its formats, for other programs.
#include "Platform/desktop/TextField.h"

#include <algorithm>

namespace platform {

static void AddText(std::string& ioRTF, std::u16string_view inText) {
    for (const char16_t unit : inText) {
        if (unit == u'\r')
            ioRTF += "\\par\n";
        else if (unit == u'\t')
            ioRTF += "\\tab ";
        else if (unit >= 0x80)
            ioRTF += "\\u" + std::to_string(int16_t(unit)) + "?";
        else if (unit >= u' ')
            ioRTF += (unit == u'\\' || unit == u'{' || unit == u'}' ? "\\" : "") + std::string(1, char(unit));
    }
}

// The number of an entry, which is made when it is missing.
template <typename T>
static size_t Number(std::vector<T>& ioEntries, const T& inEntry) {
    const auto found = std::ranges::find(ioEntries, inEntry);
    // Taken before push_back, which may move the entries and invalidate found.
    const auto number = size_t(found - ioEntries.begin());
    if (found == ioEntries.end()) ioEntries.push_back(inEntry);
    return number;
}

// The body comes first because writing it collects the fonts and colors that the tables in the
// header list. A password field gives nothing away.
std::string TextField::GetRTF(TextRange inRange) const {
    if (fOptions.password) return {};
    std::vector<int16_t> fonts;
    std::vector<Color> colors;
    std::string body;
    int32_t begin = 0;
    for (const Run& run : fRuns) {
        // A run stores just its end, so begin carries the end of the run before. Runs that end at
        // 5 and 12, with a range of 3 to 8, give 3 to 5 and 5 to 8.
        const int32_t from = std::max(begin, inRange.begin), to = std::min(run.end, inRange.end);
        begin = run.end;
        if (from >= to) continue;
        const TextFormat& format = run.format;
        body += "{\\f" + std::to_string(Number(fonts, format.family));
        // RTF counts in half points: 10.5 becomes \fs21.
        body += "\\fs" + std::to_string(int32_t(format.size * 2));
        // Color 0 is the automatic one, the empty entry that opens the table, so the first own
        // color is 1.
        body += "\\cf" + std::to_string(Number(colors, format.color) + 1);
        if (format.style & kBold) body += "\\b";
        if (format.style & kItalic) body += "\\i";
        if (format.style & kUnderline) body += "\\ul";
        body += ' ';
        AddText(body, std::u16string_view(fText).substr(size_t(from), size_t(to - from)));
        body += '}';
    }
    std::string rtf = "{\\rtf1\\ansi\\uc1\\deff0{\\fonttbl";
    for (size_t i = 0; i < fonts.size(); i++) {
        rtf += "{\\f" + std::to_string(i) + " ";
        AddText(rtf, FontName(fonts[i]));
        rtf += ";}";
    }
    rtf += "}{\\colortbl;";
    for (const Color color : colors) // 0x00BBGGRR
        rtf += "\\red" + std::to_string(color & 0xFF) + "\\green" + std::to_string(color >> 8 & 0xFF) + "\\blue" +
               std::to_string(color >> 16 & 0xFF) + ";";
    return rtf + "}\n" + body + "}";
}

} // namespace platform
