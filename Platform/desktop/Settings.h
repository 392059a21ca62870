// How this machine's user writes numbers, dates and times, on which paper they print, and how fast their hand is.
// From the environment's locale, whether its data are installed or not; without one, as in the United States.
#pragma once

#include <cstdint>
#include <string>

namespace platform {

enum class DateOrder : int32_t {
    kMonthDayYear,
    kDayMonthYear,
    kYearMonthDay,
    kMonthYearDay,
    kDayYearMonth,
    kYearDayMonth
};

struct Settings {
    char16_t decimalSeparator = u'.';
    char16_t thousandsSeparator = u',';
    char16_t dateSeparator = u'/';
    char16_t timeSeparator = u':';
    DateOrder dateOrder = DateOrder::kMonthDayYear;
    bool twelveHourClock = true;
    std::u16string morning = u"AM";
    std::u16string evening = u"PM";

    int16_t paper = 1; // its number in Papers.h

    int32_t doubleClickTicks = 30;
    int32_t caretBlinkTicks = 32;
    int32_t menuBarHeight = 22;
};

const Settings& CurrentSettings();
void SetSettings(const Settings& inSettings);

// What a locale ("de_DE.UTF-8") says of numbers, dates and paper; each may be another one.
Settings SettingsOfLocales(const std::string& inNumbers, const std::string& inDates, const std::string& inPaper);

// How a date with these fields ("yMMMMd") is written in the language of the user, in the letters of Unicode's patterns.
const std::u16string& DatePatternOf(const std::u16string& inFields);

} // namespace platform
