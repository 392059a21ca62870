/*
 * Turns a number into the text of a numbering style: digits, letters, Roman numerals, or names of
 * days and months. Numbers below 1 and unknown styles give an empty text.
 */
#include "text/xVergoObjects.h"
#include "text/xVergoResources.h"

#include <algorithm>

// As 1 = a, 26 = z, 27 = aa.
static std::u16string FormatLetters(int32_t inNumber, char16_t inFirst) {
    std::u16string text;
    // Digits come out last first, hence the reversal: 28 gives b, then a, and so "ab".
    for (; inNumber > 0; inNumber = (inNumber - 1) / 26) text += char16_t(inFirst + (inNumber - 1) % 26);
    std::ranges::reverse(text);
    return text;
}

static std::u16string FormatRoman(int32_t inNumber, std::u16string_view inLetters) {
    static constexpr std::string_view kDigits[] = {"", "0", "00", "000", "01", "1", "10", "100", "1000", "02"};
    // 4000 would need a letter beyond the seven given.
    if (inNumber > 3999) return {};
    std::u16string text;
    // Each pattern digit counts letters up from the one for its place: in 1994, the 9 hundreds are
    // "02" from c, so "cm".
    for (int32_t place = 1000, letter = 6; place > 0; place /= 10, letter -= 2)
        for (const char digit : kDigits[inNumber / place % 10]) text += inLetters[size_t(letter + digit - '0')];
    return text;
}

std::u16string FormatNumber(int32_t inNumber, int32_t inStyle) {
    if (inNumber < 1) return {};
    switch (inStyle) {
    case 0: {
        const std::string digits = std::to_string(inNumber);
        return {digits.begin(), digits.end()};
    }
    case 1: return FormatLetters(inNumber, 'a');
    case 2: return FormatLetters(inNumber, 'A');
    case 3: return FormatRoman(inNumber, u"ivxlcdm");
    case 4: return FormatRoman(inNumber, u"IVXLCDM");
    case 5:
    case 6: {
        oldpack::VText name;
        // Names repeat in a cycle: day 8 is name 1 again.
        GetPlugInText(inStyle == 5 ? kDayNames : kMonthNames, (inNumber - 1) % (inStyle == 5 ? 7 : 12) + 1, name);
        return std::u16string(oldpack::StStringChars(name).View());
    }
    default: return {};
    }
}
