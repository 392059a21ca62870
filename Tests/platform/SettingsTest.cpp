#include "Platform/desktop/Settings.h"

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
        const Settings s = SettingsOfLocales(c.locale, c.locale, c.locale);
        EXPECT_EQ((std::u16string{s.decimalSeparator, s.thousandsSeparator, s.dateSeparator, s.timeSeparator}),
                  c.separators);
        EXPECT_EQ(s.dateOrder, c.order);
        EXPECT_EQ(s.twelveHourClock, c.twelveHours);
        EXPECT_EQ(s.morning, c.morning);
    }
}
