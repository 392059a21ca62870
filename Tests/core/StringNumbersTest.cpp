/*
 * Tests how strings turn into numbers, times and dates and back. Reading is tolerant for numbers
 * but strict for times and dates, which answer kNoHour or an empty record when the form is wrong.
 * Separators and the order of dates come from the user's settings, so tests that depend on them
 * hold a RestartedLibrary with their own settings for as long as they need it. Formatted reals are
 * compared with Python's output while the process runs under a locale with a decimal comma, which
 * must not show in the result.
 */
#include "core/VScalars.h"
#include "core/VString.h"
#include "support/Folders.h"
#include "support/RestartedLibrary.h"
#include "support/RunCommand.h"

#include <clocale>
#include <cmath>
#include <cstdlib>
#include <gtest/gtest.h>
#include <limits>

using namespace oldpack;

// The three readers differ. GetLong applies an exponent to the whole part, so "1.5e1" gives 1 * 10
// = 10; beyond its range it is limited with an exponent but wraps without one: 3000000000 - 2^32 =
// -1294967296. GetLong8 collects digits up to the decimal point and passes over other characters,
// so "3e10" gives 310 and "1e-999" gives 1999. GetReal reads the number as written and stops at a
// second point.
TEST(StringNumbers, AreReadFromWhateverStandsThere) {
    const struct {
        const char* text;
        int32_t number;
        int64_t longNumber;
        double real;
    } cases[] = {
        {"12.7", 12, 12, 12.7},
        {"1.5e1", 10, 1, 15},
        {"-7", -7, -7, -7},
        {"3e", 3, 3, 3},
        {"abc", 0, 0, 0},
        {"", 0, 0, 0},
        {"3e10", INT32_MAX, 310, 3e10},
        {"3000000000", -1294967296, 3000000000, 3e9},
        {"12345678901", -539222987, 12345678901, 12345678901.},
        {"3.25%", 3, 3, 3.25},
        {"1,234.5", 1234, 1234, 1234.5},
        {"12.", 12, 12, 12},
        {"1.2.3e4", 10000, 1, 1.2},
        {"+1.5E-3", 0, 1, 0.0015},
        {"1E+20", INT32_MAX, 120, 1e20},
        {"0.12345678901234", 0, 0, 0.12345678901234},
        {"2.5000000000", 2, 2, 2.5},
        {"September 2024", 0, 2024, 0},
        {"1e999", INT32_MAX, 1999, HUGE_VAL},
        {"1e-999", 0, 1999, 0},
    };
    for (const auto& each : cases) {
        const VStr<31> text(each.text);
        EXPECT_EQ(text.GetLong(), each.number) << each.text;
        EXPECT_EQ(text.GetLong8(), each.longNumber) << each.text;
        EXPECT_EQ(text.GetReal(), each.real) << each.text;
    }
    // A code of four characters is filled up with blanks.
    EXPECT_EQ(VStr<8>("ab").GetOSType(), "ab  "_code);
    EXPECT_TRUE(VStr<8>("TRUE").GetBoolean() && VStr<8>("1").GetBoolean());
    EXPECT_FALSE(VStr<8>("yes").GetBoolean() || VStr<8>("").GetBoolean());
}

TEST(StringNumbers, IntegersAreWrittenByCode) {
    // Code 17 writes as many hexadecimal digits as are needed, none for 0; 18 to 21 write 2, 4, 8
    // and 16. Higher digits are cut off: 74565 is 0x12345, and 18 leaves "45". Code 21 fills up
    // with zeros from the low 32 bits, even for -1. Code 16 writes the four characters of the
    // number.
    const struct {
        int64_t number;
        int32_t code;
        const char* text;
    } cases[] = {{0, 0, "0"},
                 {-5, 0, "-5"},
                 {INT32_MIN, 0, "-2147483648"},
                 {INT64_MIN, 0, "-9223372036854775808"},
                 {255, 18, "FF"},
                 {255, 19, "00FF"},
                 {74565, 18, "45"},
                 {0, 17, ""},
                 {48879, 17, "BEEF"},
                 {-1, 20, "FFFFFFFF"},
                 {-1, 21, "00000000FFFFFFFF"},
                 {"TEXT"_code, 16, "TEXT"},
                 {5, 1, "5.00000000000000"}};
    for (const auto& each : cases) {
        // The old text makes sure that an empty result really replaces what was there.
        VMacStr<31> text("old");
        text.FromLong8Formatted(each.number, each.code);
        EXPECT_EQ(text.ToUTF8(), each.text) << each.number << " by " << each.code;
    }
}

// A process under a locale that writes a comma, for a scope.
class CommaLocale {
public:
    // Builds the locale in a temporary folder, so it need not be installed. LOCPATH must point
    // there before setlocale looks for it, and IsSet tells whether that worked.
    CommaLocale() {
        RunCommand("localedef -i de_DE -f UTF-8 " + fFolder.Ref().Path() + "/de_DE.UTF-8 2>&1");
        setenv("LOCPATH", fFolder.Ref().Path().c_str(), 1);
        fSet = std::setlocale(LC_ALL, "de_DE.UTF-8") != nullptr;
    }
    ~CommaLocale() {
        // The locale is switched off while its files still exist, since fFolder is destroyed after
        // this body.
        std::setlocale(LC_ALL, "C");
        unsetenv("LOCPATH");
    }
    bool IsSet() const { return fSet; }

private:
    TemporaryFolder fFolder;
    bool fSet;
};

TEST(StringNumbers, RealsAreWrittenAsEverywhereWhateverTheLocale) {
    const double numbers[] = {0.1, -2.5, 1234567.891, 1e20, -1e-7, 1e300, 123456789012345678., 5e-324, 0.5};
    // The six Python formats stand in the same order as the pairs of code and precision below; a
    // precision of -1 leaves the number of digits to the code, 14 decimals for code 1.
    const std::string expected =
        RunPython("for x in 0.1,-2.5,1234567.891,1e20,-1e-7,1e300,123456789012345678.,5e-324,0.5:\n"
                  "  print(\"%d|%.2f|%.14f|%E|%.14G|%.3G\" % (x, x, x, x, x, x))")
            .str();
    const CommaLocale locale;
    ASSERT_TRUE(locale.IsSet()) << "is the package locales installed?";
    // Shows that the comma is really in force; without it the comparison below would prove nothing
    // about locales.
    ASSERT_EQ(std::to_string(0.5), "0,500000");
    std::string written;
    for (const double number : numbers) {
        const std::pair<int32_t, int32_t> forms[] = {{0, -1}, {1, 2}, {1, -1}, {2, -1}, {3, -1}, {3, 3}};
        for (const auto& [code, precision] : forms) {
            VText text;
            text.FromRealFormatted(number, code, precision);
            // The last form ends the line, as Python's print does.
            written += text.ToUTF8() + (code == 3 && precision == 3 ? "\n" : "|");
        }
        VText text;
        text.FromReal(number);
        // A quotient measures the error relative to the number, so one tolerance serves 1e300 and
        // 5e-324 alike.
        EXPECT_NEAR(text.GetReal() / number, 1, 1e-13);
    }
    EXPECT_EQ(written, expected);
}

TEST(StringNumbers, SpecialRealsAndTheUsersSeparator) {
    platform::Settings settings;
    settings.decimalSeparator = u',';
    const RestartedLibrary library(settings);
    const struct {
        double number;
        int32_t code, precision;
        const char* text;
    } cases[] = {{2.5, 1, 2, "2,50"},     {-0.0, 3, -1, "0"},  {-0.5, 0, -1, "0"},    {HUGE_VAL, 3, -1, "+∞"},
                 {-HUGE_VAL, 1, 2, "-∞"}, {NAN, 3, -1, "NaN"}, {255.9, 18, -1, "FF"}, {1e300, 1, INT32_MAX, "1000000"}};
    for (const auto& each : cases) {
        VStr<7> text;
        text.FromRealFormatted(each.number, each.code, each.precision);
        EXPECT_EQ(text.ToUTF8(), each.text) << each.number;
    }
    // The user's comma is understood in reading as well.
    EXPECT_EQ(VStr<8>("2,5").GetReal(), 2.5);
}

TEST(StringDates, TimesAreRead) {
    // A time needs a colon or AM/PM, so "10" alone is none. PM adds 12 hours: 10 PM is 22 * 3600 =
    // 79200. Hours may pass 24, but minutes stop at 59, and a total beyond 32 bits, such as
    // 99999999 hours, is refused.
    const std::pair<const char*, int32_t> cases[] = {{"1:30", 5400},
                                                     {"1:30:15", 5415},
                                                     {"-1:30", -5400},
                                                     {"10 PM", 79200},
                                                     {"12:00 PM", 86400},
                                                     {"12:00 AM", 43200},
                                                     {"100:00", 360000},
                                                     {"1:60", VString::kNoHour},
                                                     {"10", VString::kNoHour},
                                                     {"", VString::kNoHour},
                                                     {"1:2:3:4", VString::kNoHour},
                                                     {"1:", VString::kNoHour},
                                                     {" PM", VString::kNoHour},
                                                     {"99999999:00", VString::kNoHour},
                                                     {"noon", VString::kNoHour}};
    for (const auto& [text, seconds] : cases) EXPECT_EQ(VStr<15>(text).GetHour(), seconds) << text;
}

TEST(StringDates, DatesAreReadInTheUsersOrder) {
    // The same text gives different dates by order: "3/4/2005" is 4 March with the month first and
    // 3 April with the day first. Three positive parts with the expected separator are required,
    // and anything else gives the empty record.
    const struct {
        const char* text;
        platform::DateOrder order;
        VDateRecord date;
    } cases[] = {
        {"3/4/2005", platform::DateOrder::kMonthDayYear, {4, 3, 2005}},
        {"3/4/2005", platform::DateOrder::kDayMonthYear, {3, 4, 2005}},
        {"2005/4/3", platform::DateOrder::kYearMonthDay, {3, 4, 2005}},
        {"4/2005/3", platform::DateOrder::kMonthYearDay, {3, 4, 2005}},
        {"3/2005/4", platform::DateOrder::kDayYearMonth, {3, 4, 2005}},
        {"2005/3/4", platform::DateOrder::kYearDayMonth, {3, 4, 2005}},
        {"3/4/05", platform::DateOrder::kMonthDayYear, {4, 3, 2005}}, // the host's century turns at 30
        {"3/4/30", platform::DateOrder::kMonthDayYear, {4, 3, 1930}},
        {"3-4-2005", platform::DateOrder::kMonthDayYear, {}},
        {"3/4", platform::DateOrder::kMonthDayYear, {}},
        {"3/4/", platform::DateOrder::kMonthDayYear, {}},
        {"0/4/2005", platform::DateOrder::kMonthDayYear, {}},
        {"-3/4/2005", platform::DateOrder::kMonthDayYear, {}},
        {"3/4/-5", platform::DateOrder::kMonthDayYear, {}},
        {"3/4/99999", platform::DateOrder::kMonthDayYear, {}},
        {"1/2/3/4", platform::DateOrder::kMonthDayYear, {}},
    };
    for (const auto& each : cases) {
        platform::Settings settings;
        settings.dateOrder = each.order;
        // The settings are taken in when the library starts, so each row needs a start of its own.
        const RestartedLibrary library(settings);
        EXPECT_EQ(VStr<15>(each.text).GetDate(), each.date) << each.text;
    }
}

// Twice: a library that starts again asks the host again.
TEST(StringDates, TheHostWritesDatesTimesAndDisplayFormats) {
    for (int32_t start = 0; start < 2; start++) {
        const RestartedLibrary library;
        VText text(u"on ");
        text.AppendDateFormatted({5, 3, 2026}, 5);
        text.AppendUniCString(u" at ");
        text.AppendHourFormatted(VHour(14 * 3600 + 300), 2);
        EXPECT_EQ(text.ToUTF8(), "on March 5, 2026 at 14:05");
        // The text in between is the host's, so this checks that the library can read what the
        // host writes, down to the seconds of 1:01:01.
        text.FromDate({5, 3, 2026});
        EXPECT_EQ(text.GetDate(), (VDateRecord{5, 3, 2026}));
        text.FromHour(3661);
        EXPECT_EQ(text.GetHour(), 3661);

        const VStr<31> format("###,##0.00");
        text.FromReal(1234567.891);
        text.ApplyNumberFormat(format);
        EXPECT_EQ(text.ToUTF8(), "1,234,567.89");
        VMacStr<31> phone;
        const VStr<31> digits("5551234567"), display("(###) ###-####");
        digits.GetString(phone, &display);
        EXPECT_EQ(phone.ToUTF8(), "(555) 123-4567");
        // An empty format leaves the text as it is.
        phone.ApplyTextFormat(VStr<4>());
        EXPECT_EQ(phone.ToUTF8(), "(555) 123-4567");
    }
}
