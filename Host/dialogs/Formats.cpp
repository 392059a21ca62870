/*
 * Writes dates, times, numbers and texts for display, and reads dates and times back. Separators,
 * the order of dates and the words for the halves of the day come from the platform's settings at
 * each call, while ICU supplies names, plurals and rounding. When ICU reports an error, the
 * writers fall back to plain digits or to the number as it came in, so they never throw for it.
 * The only state kept between calls is the store of date formats in FindDateFormat.
 */
#include "Host/dialogs/Formats.h"

#include "Platform/desktop/Settings.h"

#include <algorithm>
#include <map>
#include <memory>
#include <unicode/decimfmt.h>
#include <unicode/gregocal.h>
#include <unicode/measfmt.h>
#include <unicode/measunit.h>
#include <unicode/numberformatter.h>
#include <unicode/smpdtfmt.h>

namespace host {

static std::u16string FromICU(const icu::UnicodeString& text) { return {text.getBuffer(), size_t(text.length())}; }

// Fills up with zeros but never cuts: 5 with at least 2 gives "05", and 2026 gives "2026". The
// comparison keeps the unsigned difference from wrapping round for long numbers.
static std::u16string Digits(int32_t number, size_t least) {
    const std::string digits = std::to_string(number);
    return std::u16string(least > digits.size() ? least - digits.size() : 0, u'0') +
           std::u16string(digits.begin(), digits.end());
}

static std::u16string ShortDate(const HostDate& date, bool longYear) {
    const platform::Settings& settings = platform::CurrentSettings();
    const std::u16string day = Digits(date.day, 2), month = Digits(date.month, 2),
                         year = longYear ? Digits(date.year, 4) : Digits(date.year % 100, 2);
    // The rows follow the values of dateOrder, and kOrders in ParseDate lists the same six in the
    // same order. A change to one needs the same change in the other, or dates are read
    // differently from how they are written.
    const std::u16string orders[][3] = {{month, day, year}, {day, month, year}, {year, month, day},
                                        {month, year, day}, {day, year, month}, {year, day, month}};
    const auto& order = orders[size_t(settings.dateOrder)];
    return order[0] + settings.dateSeparator + order[1] + settings.dateSeparator + order[2];
}

// A mailing writes the same kind of date again and again, and to make its format takes long. Null when there is none.
static const icu::SimpleDateFormat* FindDateFormat(const std::u16string& fields) {
    const icu::Locale& locale = icu::Locale::getDefault();
    static std::map<std::pair<std::string, std::u16string>, std::unique_ptr<icu::SimpleDateFormat>> formats;
    // The entry is made with a null first and filled only on success. A combination that fails
    // therefore stays null and is not tried again. The locale is part of the key, so another
    // language gets formats of its own.
    const auto [found, isNew] = formats.try_emplace({locale.getName(), fields});
    if (!isNew) return found->second.get();
    const std::u16string& pattern = platform::DatePatternOf(fields);
    if (pattern.empty()) return nullptr;
    UErrorCode error = U_ZERO_ERROR;
    auto format = std::make_unique<icu::SimpleDateFormat>(pattern.c_str(), locale, error);
    if (U_SUCCESS(error)) found->second = std::move(format);
    return found->second.get();
}

static std::u16string WordyDate(const HostDate& date, const char16_t* fields) {
    const icu::SimpleDateFormat* format = FindDateFormat(fields);
    UErrorCode error = U_ZERO_ERROR;
    // ICU counts months from 0, so March is 2. Noon keeps clear of changes to daylight saving time
    // around midnight, which could move the date to another day.
    const icu::GregorianCalendar calendar(date.year, date.month - 1, date.day, 12, 0, error);
    icu::UnicodeString text;
    if (format && U_SUCCESS(error)) format->format(calendar.getTime(error), text);
    return format && U_SUCCESS(error) ? FromICU(text) : ShortDate(date, true);
}

std::u16string FormatDate(const HostDate& date, int16_t format) {
    // Only a date with all three parts 0 is missing; one with a single part set is still written.
    if (!date.day && !date.month && !date.year) return {};
    switch (format) {
    // The letters only say which parts are wanted and how long: MMMM is the full month and MMM the
    // short one, EEEE the full weekday and EEE the short one. Their order in the text comes from
    // the pattern.
    case 2: return WordyDate(date, u"yMMMMEEEd");
    case 3: return WordyDate(date, u"yMMMMEEEEd");
    case 4: return ShortDate(date, false);
    case 5: return WordyDate(date, u"yMMMMd");
    case 6: return WordyDate(date, u"yMMMd");
    default: return ShortDate(date, true);
    }
}

// "14 hours", "1 minute".
static std::u16string Amount(int32_t amount, icu::MeasureUnit* unit) {
    UErrorCode error = U_ZERO_ERROR;
    const icu::MeasureFormat format(icu::Locale::getDefault(), UMEASFMT_WIDTH_WIDE, error);
    // The measure takes ownership of the unit, so callers pass a newly created one and do not
    // delete it.
    const icu::Measure measure(amount, unit, error);
    icu::UnicodeString text;
    icu::FieldPosition position;
    if (U_SUCCESS(error)) format.formatMeasures(&measure, 1, text, position, error);
    return U_SUCCESS(error) ? FromICU(text) : Digits(amount, 1);
}

std::u16string FormatTime(int32_t seconds, int16_t format) {
    if (seconds < 0) return {};
    const platform::Settings& settings = platform::CurrentSettings();
    const char16_t separator = settings.timeSeparator;
    // 50709 seconds give 14, 5 and 9. Hours are not wrapped at 24, so 90000 seconds are written as
    // "25:00".
    const int32_t hour = seconds / 3600, minute = seconds / 60 % 60, second = seconds % 60;
    UErrorCode error = U_ZERO_ERROR;
    switch (format) {
    case 2: return Digits(hour, 2) + separator + Digits(minute, 2);
    case 3: return FormatTime(seconds, 4) + u' ' + Amount(second, icu::MeasureUnit::createSecond(error));
    case 4:
        return Amount(hour, icu::MeasureUnit::createHour(error)) + u' ' +
               Amount(minute, icu::MeasureUnit::createMinute(error));
    case 5:
        // Maps hours to 1 through 12: 0 and 12 both give 12, and 13 gives 1.
        return Digits((hour + 11) % 12 + 1, 1) + separator + Digits(minute, 2) + u' ' +
               (hour % 24 < 12 ? settings.morning : settings.evening);
    default: return Digits(hour, 2) + separator + Digits(minute, 2) + separator + Digits(second, 2);
    }
}

// What parts thousands has three digits behind it, or another separator further on.
static bool IsDecimalComma(std::u16string_view format, size_t place) {
    constexpr size_t group = 3;
    const size_t end = std::min(format.find_first_not_of(u"#0", place + 1), format.size());
    const bool isLast = end == format.size() || (format[end] != u',' && format[end] != u'.');
    // In "0,00" two digits follow, so the comma is a decimal one. In "#,##0" three follow, and in
    // "#,##0.00" a point comes later, so there it parts thousands.
    return isLast && end - place - 1 != group;
}

// Groups may be parted by spaces or points, with a decimal comma behind them, and a third part is for zero.
std::u16string FormatNumber(const std::u16string& number, std::u16string format) {
    const platform::Settings& settings = platform::CurrentSettings();
    UErrorCode error = U_ZERO_ERROR;
    icu::DecimalFormatSymbols symbols(icu::Locale::getUS(), error);
    symbols.setSymbol(icu::DecimalFormatSymbols::kDecimalSeparatorSymbol,
                      icu::UnicodeString(settings.decimalSeparator));
    symbols.setSymbol(icu::DecimalFormatSymbols::kGroupingSeparatorSymbol,
                      icu::UnicodeString(settings.thousandsSeparator));

    icu::Formattable value;
    // This format copies the symbols as they are now, so the number is read with the user's
    // separators, whatever the loop below sets for display. Text that is no number leaves an error
    // behind, and the number is returned unchanged further down.
    const icu::DecimalFormat plain(u"0.#", symbols, error);
    plain.parse(icu::UnicodeString(number.data(), int32_t(number.size())), value, error);
    const auto isDigit = [](char16_t character) { return character == u'#' || character == u'0'; };
    bool isQuoted = format.starts_with(u'\''), hasGroups = false;
    // Starts at 1 and stops before the last character, because both neighbors are looked at; a
    // quote in first place is covered by the start value of isQuoted.
    for (size_t i = 1; i + 1 < format.size(); i++) {
        if (format[i] == u'\'') isQuoted = !isQuoted;
        const size_t next = format.find_first_not_of(u"#0.", i);
        // Rewrites the format's own separators as those that ICU patterns use, and remembers the
        // originals as symbols. "#.##0,00" becomes "#,##0.00" with a point for groups and a comma
        // for decimals, so 1234.5 comes out as "1.234,50". A format such as "#,##0.00" is not
        // touched and gets the user's separators.
        const bool isGroup = format[i] == u' ' || (format[i] == u'.' && next != format.npos && format[next] == u',');
        const bool isPoint = format[i] == u',' && (hasGroups || IsDecimalComma(format, i));
        if (isQuoted || !(isGroup || isPoint) || !isDigit(format[i - 1]) || !isDigit(format[i + 1])) continue;
        symbols.setSymbol(isGroup ? icu::DecimalFormatSymbols::kGroupingSeparatorSymbol
                                  : icu::DecimalFormatSymbols::kDecimalSeparatorSymbol,
                          icu::UnicodeString(format[i]));
        format[i] = isGroup ? u',' : u'.';
        hasGroups |= isGroup;
    }
    const size_t negative = format.find(u';');
    // ICU knows only the parts for positive and negative numbers, so the third is cut off here, or
    // used alone when the value is 0. With "0;-0;none" a zero gives "none" as it stands, since
    // that part has no digits to fill. A number that could not be read does not count as zero.
    if (const size_t zero = negative == format.npos ? negative : format.find(u';', negative + 1); zero != format.npos) {
        const bool isZero = value.getDouble(error) == 0 && U_SUCCESS(error);
        format = isZero ? format.substr(zero + 1) : format.substr(0, zero);
        if (isZero && format.find_first_of(u"#0") == format.npos) return format;
    }
    icu::DecimalFormat display(icu::UnicodeString(format.data(), int32_t(format.size())), symbols, error);
    display.setMultiplier(1);                                  // a percent sign is a sign like others
    // ICU would otherwise round halves to the even digit: with "0", 2.5 would become 2 instead of
    // 3.
    display.setRoundingMode(icu::DecimalFormat::kRoundHalfUp); // away from zero
    if (U_FAILURE(error)) return number;
    // A value that rounds to zero loses its minus, so -0.004 with "0.00" gives "0.00". The decimal
    // string goes in rather than a double, so long numbers keep their digits.
    const icu::UnicodeString text = display.toNumberFormatter(error)
                                        ->sign(UNUM_SIGN_NEGATIVE) // which zero has none of
                                        .formatDecimal(value.getDecimalNumber(error), error)
                                        .toString(error);
    return U_SUCCESS(error) ? FromICU(text) : number;
}

std::u16string FormatText(const std::u16string& text, const std::u16string& format) {
    if (format.find(u'#') == std::u16string::npos) return text;
    std::u16string result = format;
    size_t left = text.size(), begin = result.size();
    // Fills from the end. With "(###) ###-####", "5551234567" gives "(555) 123-4567", while
    // "5551234" runs out at the next # and returns from the last filled place on, "555-1234". An
    // empty text gives an empty result, as begin still lies at the end.
    for (size_t i = result.size(); i-- > 0;) {
        if (result[i] != u'#') continue;
        // What stands before the first character has nothing to part.
        if (!left) return result.substr(begin);
        result[i] = text[--left];
        begin = i;
    }
    // Characters without a # of their own go in front: "15551234567" gives "1(555) 123-4567".
    return text.substr(0, left) + result;
}

int32_t ParseTime(std::u16string_view text) {
    const platform::Settings& settings = platform::CurrentSettings();
    bool evening = false, twelveHours = false;
    for (const std::u16string* half : {&settings.morning, &settings.evening}) {
        // An empty word has to be skipped, because every text ends with it and would then count as
        // a time of twelve hours.
        if (half->empty() || !text.ends_with(*half)) continue;
        text.remove_suffix(half->size());
        evening = half == &settings.evening;
        twelveHours = true;
    }
    while (text.ends_with(u' ')) text.remove_suffix(1);

    int32_t parts[3] = {}, part = 0;
    bool digits = false;
    for (const char16_t character : text) {
        // A separator needs digits before it, and at most two are taken, so ":30" and "1:2:3:4"
        // are refused.
        if (character == settings.timeSeparator && digits && part < 2) {
            part++;
            digits = false;
        } else if (character >= u'0' && character <= u'9' && parts[part] < 10000) {
            // The limit of 10000 before each step lets no part grow beyond 99999, so the sum of
            // seconds below stays within 32 bits.
            parts[part] = parts[part] * 10 + character - u'0';
            digits = true;
        } else {
            return -1;
        }
    }
    // digits is false for an empty text and after a trailing separator, as in "14:". A lone "14"
    // is fine and means 14:00.
    if (!digits || parts[1] > 59 || parts[2] > 59) return -1;
    // 12 counts as 0 before the half of the day is added: 12 AM gives 0, 12 PM gives 12 and 2 PM
    // gives 14.
    if (twelveHours) parts[0] = parts[0] % 12 + (evening ? 12 : 0);
    return parts[0] * 3600 + parts[1] * 60 + parts[2];
}

static HostDate ParseDate(const std::u16string& text, const std::u16string& pattern) {
    UErrorCode error = U_ZERO_ERROR;
    icu::SimpleDateFormat format(pattern.c_str(), icu::Locale::getUS(), error);
    icu::GregorianCalendar date(error);
    icu::ParsePosition end(0);
    // Strict, so that February 30 is refused instead of rolling over into March. Clearing removes
    // the current date and time that a new calendar starts with.
    date.setLenient(false);
    date.clear();
    format.parse(text.c_str(), date, end);
    const int32_t day = date.get(UCAL_DATE, error), month = date.get(UCAL_MONTH, error) + 1;
    // The whole text must have been used; anything behind the date makes it none.
    if (U_FAILURE(error) || end.getIndex() != int32_t(text.size())) return {};
    return {int16_t(day), int16_t(month), int16_t(date.get(UCAL_YEAR, error))};
}

HostDate ParseDate(const std::u16string& text) {
    static constexpr const char16_t* kOrders[] = {u"M/d/yy", u"d/M/yy", u"yy/M/d", u"M/yy/d", u"d/yy/M", u"yy/d/M"};
    const platform::Settings& settings = platform::CurrentSettings();
    std::u16string pattern = kOrders[size_t(settings.dateOrder)];
    // Patterns are written with slashes and get the user's separator here. ICU takes a year of
    // four digits for "yy" as it is, so "3/5/2026" and "3/5/26" share one pattern.
    std::ranges::replace(pattern, u'/', settings.dateSeparator);
    constexpr size_t year = 4;
    // A first hyphen at index 4 means that a year of four digits leads, as in "2026-03-05", which
    // is read in that order whatever the settings say.
    return ParseDate(text, text.find(u'-') == year ? u"yyyy-MM-dd" : pattern);
}

} // namespace host
