/*
 * Turns typed text into a number in the unit of a format. ReadTypedNumber finds the first digit,
 * TakeNumber cuts the number off the text and settles for each separator whether it groups
 * thousands or starts the fraction, and FindUnit reads the unit that is left over. It has to run
 * in that order, since TakeNumber moves the start of the text that FindUnit then sees. The
 * separators come from the current settings, besides point and comma, which count everywhere.
 */
#include "Platform/desktop/TypedNumber.h"

#include "Platform/desktop/Settings.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <string>

namespace platform {

static bool IsDigit(char16_t character) { return character >= u'0' && character <= u'9'; }

static bool IsSeparator(char16_t character) {
    const Settings& settings = CurrentSettings();
    return character == u'.' || character == u',' || character == settings.decimalSeparator ||
           character == settings.thousandsSeparator;
}

// ---- Units ----

struct LengthUnit {
    std::u16string_view name;
    double points;
};
static constexpr LengthUnit kLengthUnits[] = {
    {u"cm", 72 / 2.54}, {u"mm", 72 / 25.4}, {u"inches", 72}, {u"inch", 72}, {u"in", 72},
    {u"\"", 72},        {u"″", 72},         {u"points", 1},  {u"pt", 1},
};

// The unit at the end of a format, or behind a number, in points; 0 for none.
static double FindUnit(std::u16string_view text) {
    // Skips the digits' placeholders of a format or the space behind a number, so "0.0 in" and "
    // IN, wide" both come down to "in". The word must then match a name in full, after ASCII
    // capitals are made small.
    const size_t start = text.find_first_not_of(u"#0., \u00A0\u202F");
    if (start == text.npos) return 0;
    text.remove_prefix(start);
    std::u16string word(text.substr(0, text.find_first_of(u" .,;0123456789")));
    for (char16_t& character : word)
        if (character >= u'A' && character <= u'Z') character += u'a' - u'A';
    const auto unit = std::ranges::find(kLengthUnits, word, &LengthUnit::name);
    return unit == std::end(kLengthUnits) ? 0 : unit->points;
}

// ---- Numbers ----

// Only before three digits, and where that can't be a fraction.
static bool IsThousands(std::u16string_view number, size_t place, bool isCount) {
    constexpr size_t group = 3;
    const std::u16string_view behind = number.substr(place + 1);
    const size_t digits = size_t(std::ranges::find_if_not(behind, IsDigit) - behind.begin());
    if (digits != group) return false;
    const char16_t separator = number[place];
    // Three digits group when more follows them, as in "1,000.5", or when the same separator stood
    // before, as at the second comma of "1,000,000". A lone "1,000" groups just for counts and
    // with the settings' own separator; "0,500" stays a fraction, as nothing but zeros stands
    // before it.
    return digits < behind.size() || number.substr(0, place).find(separator) != number.npos ||
           (isCount && separator == CurrentSettings().thousandsSeparator && number.find_first_not_of(u'0') < place);
}

// With its unit left over.
static double TakeNumber(std::u16string_view& text, bool isCount) {
    size_t end = 0;
    // A separator belongs to the number just when a digit follows, so "3, 4" ends behind the 3.
    while (end < text.size() &&
           (IsDigit(text[end]) || (IsSeparator(text[end]) && end + 1 < text.size() && IsDigit(text[end + 1]))))
        end++;
    const std::u16string_view number = text.substr(0, end);
    text.remove_prefix(end);
    // The leading zero turns ".5" into "0.5" and does no harm elsewhere.
    std::string digits = "0";
    for (size_t i = 0; i < number.size(); i++) {
        if (IsDigit(number[i])) {
            digits += char(number[i]);
        } else if (!IsThousands(number, i, isCount)) {
            // A second fraction ends the number: "1.2.3" reads as 1.2.
            if (digits.find('.') != digits.npos) break;
            digits += '.';
        }
    }
    double value = 0;
    const auto read = std::from_chars(digits.data(), digits.data() + digits.size(), value);
    // from_chars leaves the value alone when it is out of range, so a number too large would
    // otherwise read as 0.
    return read.ec == std::errc::result_out_of_range ? HUGE_VAL : value;
}

std::optional<double> ReadTypedNumber(std::u16string_view text, std::u16string_view format) {
    size_t start = size_t(std::ranges::find_if(text, IsDigit) - text.begin());
    if (start == text.size()) return std::nullopt;
    const bool isNegative = text.substr(0, start).find_first_of(u"-−") != text.npos;
    // Takes back a separator right before the first digit, so that "-.5" is a half and not 5.
    if (start > 0 && IsSeparator(text[start - 1])) start--;
    text.remove_prefix(start);
    const double asked = FindUnit(format);
    double value = TakeNumber(text, !asked && format.find(u'.') == format.npos);
    // Goes through points: "10 mm" for a format in cm is 10 * 2.83 / 28.3, or 1. With a unit on
    // one side alone the number stays as typed.
    if (const double typed = FindUnit(text); asked && typed) value *= typed / asked;
    return isNegative ? -value : value;
}

bool IsOfTypedNumber(char16_t character, std::u16string_view format) {
    if (IsDigit(character) || IsSeparator(character) || character == u'-') return true;
    // In a format # holds the place of a digit and isn't typed itself.
    if (character != u'#' && format.find(character) != format.npos) return true;
    return FindUnit(format) && std::ranges::any_of(kLengthUnits, [character](const LengthUnit& unit) {
               return character == u' ' || unit.name.find(character) != unit.name.npos;
           });
}

} // namespace platform
