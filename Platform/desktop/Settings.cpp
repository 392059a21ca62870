/*
 * Derives the user's habits with numbers, dates, times and paper from locale names, by asking ICU
 * for symbols and patterns and reading signs and order out of them. SettingsOfLocales does this
 * for three locales that may differ, and a part that fails keeps its default. Mutable runs it
 * once, at the first use, and holds the result that SetSettings may replace. DatePatternOf stands
 * apart: it follows ICU's default locale and remembers its patterns.
 */
#include "Platform/desktop/Settings.h"

#include "Platform/desktop/Locale.h"
#include "Platform/desktop/Papers.h"

#include <map>
#include <unicode/uchar.h>
#include <unicode/udat.h>
#include <unicode/udatpg.h>
#include <unicode/uloc.h>
#include <unicode/ulocdata.h>
#include <unicode/unum.h>

namespace platform {

// The locale without its encoding. The neutral locales say nothing of habits.
static std::string ToICU(const std::string& inLocale) {
    // "de_DE.UTF-8" becomes "de_DE", and "C.UTF-8" becomes "C" and then "en_US".
    const std::string name = inLocale.substr(0, inLocale.find('.'));
    return name.empty() || name == "C" || name == "POSIX" ? "en_US" : name;
}

static void ReadSeparator(const UNumberFormat* inFormat, UNumberFormatSymbol inSymbol, char16_t& outSeparator) {
    UErrorCode error = U_ZERO_ERROR;
    char16_t symbol[8] = {};
    // On failure the separator keeps the value that the caller put there. Of a longer symbol the
    // first UTF-16 unit is taken.
    if (unum_getSymbol(inFormat, inSymbol, symbol, 8, &error) > 0 && U_SUCCESS(error)) outSeparator = symbol[0];
}

static std::u16string DatePattern(UDateTimePatternGenerator* inGenerator, std::u16string_view inSkeleton) {
    UErrorCode error = U_ZERO_ERROR;
    char16_t pattern[64];
    // The skeleton names the fields, and the locale decides their order and signs: "yMd" gives
    // "M/d/y" for en_US. A pattern of more than 64 units fails and comes back empty.
    const int32_t length =
        udatpg_getBestPattern(inGenerator, inSkeleton.data(), int32_t(inSkeleton.size()), pattern, 64, &error);
    return U_SUCCESS(error) ? std::u16string(pattern, size_t(length)) : std::u16string();
}

// To find one takes long, and a document may have many dates.
const std::u16string& DatePatternOf(const std::u16string& inFields) {
    static std::map<std::pair<std::string, std::u16string>, std::u16string> patterns;
    // The locale is part of the key, so a new default doesn't get old patterns. The entry is made
    // before the search, so a failure stays as an empty pattern and isn't tried again. References
    // into a map survive later insertions, which lets callers keep the result.
    const auto [found, isNew] = patterns.try_emplace({uloc_getDefault(), inFields});
    if (!isNew) return found->second;
    UErrorCode error = U_ZERO_ERROR;
    const icu::LocalUDateTimePatternGeneratorPointer generator(udatpg_open(nullptr, &error));
    if (U_SUCCESS(error)) found->second = DatePattern(generator.getAlias(), inFields);
    return found->second;
}

static std::u16string HalfOfDay(const UDateFormat* inFormat, int32_t inIndex) {
    UErrorCode error = U_ZERO_ERROR;
    char16_t symbol[32];
    const int32_t length = udat_getSymbols(inFormat, UDAT_AM_PMS, inIndex, symbol, 32, &error);
    return U_SUCCESS(error) ? std::u16string(symbol, size_t(length)) : std::u16string();
}

// The sign that stands right behind the pattern's first field.
static void ReadSeparator(const std::u16string& inPattern, char16_t& outSeparator) {
    for (size_t i = 1; i < inPattern.size(); i++) {
        // Passes over the repeated letters of the first field: in "dd.MM.y" it stops at the point.
        // If a space, a letter or a quote stands there, the default stays, and later signs aren't
        // looked at.
        if (!u_isalpha(inPattern[i - 1]) || inPattern[i] == inPattern[i - 1]) continue;
        if (u_ispunct(inPattern[i]) && inPattern[i] != u'\'') outSeparator = inPattern[i];
        return;
    }
}

static DateOrder OrderOf(const std::u16string& inPattern) {
    // A missing field has the position npos and so counts as last. "d.M.y" has day 0, month 2 and
    // year 4, which falls through to kDayMonthYear.
    const size_t year = inPattern.find(u'y'), month = inPattern.find_first_of(u"ML"), day = inPattern.find(u'd');
    if (year < month && year < day) return month < day ? DateOrder::kYearMonthDay : DateOrder::kYearDayMonth;
    if (month < day) return day < year ? DateOrder::kMonthDayYear : DateOrder::kMonthYearDay;
    return month < year ? DateOrder::kDayMonthYear : DateOrder::kDayYearMonth;
}

static int16_t PaperOf(const std::string& inLocale) {
    UErrorCode error = U_ZERO_ERROR;
    int32_t height = 0, width = 0; // in millimetres
    ulocdata_getPaperSize(ToICU(inLocale).c_str(), &height, &width, &error);
    // Letter is 279 millimetres high. Other heights mean A4, as does the 0 that is left when ICU
    // fails.
    return height == 279 ? kLetterPaper : kA4Paper;
}

Settings SettingsOfLocales(const std::string& inNumbers, const std::string& inDates, const std::string& inPaper) {
    Settings settings;
    settings.paper = PaperOf(inPaper);
    UErrorCode error = U_ZERO_ERROR;
    const icu::LocalUNumberFormatPointer numbers(
        unum_open(UNUM_DECIMAL, nullptr, 0, ToICU(inNumbers).c_str(), nullptr, &error));
    if (U_SUCCESS(error)) {
        ReadSeparator(numbers.getAlias(), UNUM_DECIMAL_SEPARATOR_SYMBOL, settings.decimalSeparator);
        ReadSeparator(numbers.getAlias(), UNUM_GROUPING_SEPARATOR_SYMBOL, settings.thousandsSeparator);
    }

    // ICU's functions do nothing when they are handed an earlier error, so a failure with numbers
    // mustn't reach the dates. For the same reason one check covers both calls below.
    error = U_ZERO_ERROR;
    const std::string dates = ToICU(inDates);
    const icu::LocalUDateTimePatternGeneratorPointer patterns(udatpg_open(dates.c_str(), &error));
    const icu::LocalUDateFormatPointer names(
        udat_open(UDAT_SHORT, UDAT_SHORT, dates.c_str(), nullptr, 0, nullptr, 0, &error));
    if (U_FAILURE(error)) return settings;

    // The j stands for the hour as the locale prefers it, so the pattern may be "h:mm a" or
    // "HH:mm".
    const std::u16string date = DatePattern(patterns.getAlias(), u"yMd"),
                         timePattern = DatePattern(patterns.getAlias(), u"jm");
    settings.dateOrder = OrderOf(date);
    ReadSeparator(date, settings.dateSeparator);
    ReadSeparator(timePattern, settings.timeSeparator);
    // The letters h and K belong to twelve-hour clocks, H and k to those of 24 hours.
    settings.twelveHourClock = timePattern.find_first_of(u"hK") != std::u16string::npos;
    settings.morning = HalfOfDay(names.getAlias(), 0);
    settings.evening = HalfOfDay(names.getAlias(), 1);
    return settings;
}

static Settings& Mutable() {
    static Settings settings = SettingsOfLocales(LocaleFor("LC_NUMERIC"), LocaleFor("LC_TIME"), LocaleFor("LC_PAPER"));
    return settings;
}

// The reference is to the one shared object, so it shows what SetSettings assigns later.
const Settings& CurrentSettings() { return Mutable(); }
void SetSettings(const Settings& inSettings) { Mutable() = inSettings; }

} // namespace platform
