/*
 * Checks the settings taken from locale names, then how typed numbers are read under them. The
 * current settings are shared by the whole program, so the second test sets them for each locale
 * and puts the old ones back at the end.
 */
#include "Platform/desktop/Settings.h"
#include "Platform/desktop/TypedNumber.h"

#include <gtest/gtest.h>

using namespace platform;

TEST(Settings, FollowTheLocaleAndAreAmericanWithoutOne) {
    const struct {
        const char* locale;
        std::u16string separators; // decimal, thousands, date, time
        DateOrder order;
        bool twelveHours;
        std::u16string morning;
    } cases[] = {
        {"", u".,/:", DateOrder::kMonthDayYear, true, u"AM"},
        {"C.UTF-8", u".,/:", DateOrder::kMonthDayYear, true, u"AM"},
        {"de_DE.UTF-8", u",..:", DateOrder::kDayMonthYear, false, u"AM"},
        {"en_GB", u".,/:", DateOrder::kDayMonthYear, false, u"am"},
        {"fi_FI.UTF-8", u",\u00A0..", DateOrder::kDayMonthYear, false, u"ap."},
        {"sv_SE.UTF-8@euro", u",\u00A0-:", DateOrder::kYearMonthDay, false, u"fm"},
        {"ja_JP.UTF-8", u".,/:", DateOrder::kYearMonthDay, false, u"午前"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.locale);
        // All parts are taken from the same locale here. A name may lack its encoding or end in a
        // modifier such as @euro.
        const Settings s = SettingsOfLocales(c.locale, c.locale, c.locale);
        EXPECT_EQ((std::u16string{s.decimalSeparator, s.thousandsSeparator, s.dateSeparator, s.timeSeparator}),
                  c.separators);
        EXPECT_EQ(s.dateOrder, c.order);
        EXPECT_EQ(s.twelveHourClock, c.twelveHours);
        EXPECT_EQ(s.morning, c.morning);
    }
}

TEST(TypedNumbers, AreUnderstoodWhateverTheLocale) {
    const struct {
        const char16_t *typed, *format;
        std::optional<double> american, german;
    } cases[] = {
        {u"10.5", u"0.0 cm", 10.5, 10.5},
        {u"10,5 cm", u"0.0 cm", 10.5, 10.5},
        {u"-7.125 in", u"0.0## in", -7.125, -7.125},
        {u"1,50 CM", u"0.0 in", 1.5 / 2.54, 1.5 / 2.54},
        {u"2\"", u"0.0 cm", 5.08, 5.08},
        {u"36pt", u"0.0 in", 0.5, 0.5},
        {u"25 mm", u"0 %", 25, 25}, // no length is asked for
        {u"1.000", u"0.###", 1, 1},
        {u"1.000", u"#####0", 1, 1000},
        {u"1,000", u"#####0", 1000, 1},
        {u"0.125", u"0", 0.125, 0.125},
        {u"1.234,5", u"0.0 cm", 1234.5, 1234.5},
        {u"1,234,567", u"0.0 cm", 1234567, 1234567},
        {u".5", u"0.0 cm", 0.5, 0.5},
        {u"3.", u"0.0 cm", 3, 3},
        {u"page 4", u"0", 4, 4},
        {u"", u"0", {}, {}},
        {u"-,", u"0", {}, {}},
        {u"abc", u"0", {}, {}},
    };
    const Settings before = CurrentSettings();
    for (const auto& [typed, format, american, german] : cases) {
        // Each 16-bit character is cut down to a char, which works because the typed texts are
        // plain ASCII.
        SCOPED_TRACE(std::string(typed, typed + std::u16string_view(typed).size()));
        for (const auto& [locale, expected] : {std::pair("en_US", american), std::pair("de_DE", german)}) {
            SetSettings(SettingsOfLocales(locale, locale, locale));
            const std::optional<double> number = ReadTypedNumber(typed, format);
            ASSERT_EQ(number.has_value(), expected.has_value()) << locale;
            if (number) EXPECT_DOUBLE_EQ(*number, *expected) << locale;
        }
    }
    SetSettings(before);
}
