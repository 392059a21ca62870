/*
 * Tests the host that stands in for the real one: service calls through a call block, the
 * formatting and parsing of dates, times, numbers and texts, and processes that take turns.
 * Service calls go through StartBlock().call with a QoCallBlock, while the formatting functions
 * are called directly and depend on settings shared by the whole program, which a fixture sets and
 * puts back. Process bodies are plain functions that capture nothing, so they report through
 * static variables and reach the host through StandInHost::Current().
 */
#include "Host/StandInHost.h"
#include "Host/dialogs/Formats.h"
#include "Platform/desktop/Clock.h"
#include "Platform/desktop/Settings.h"

#include <gmock/gmock.h>

using namespace host;
using testing::ElementsAre;

TEST(Services, WhatIsLeftBehindIsToldOnce) {
    {
        StandInHost host;
        QoCallBlock block;
        host.StartBlock().call(-4711, &block);
        EXPECT_NE(block.error, 0);
        block = {};
        block.pointer = const_cast<char16_t*>(u"lost");
        // The length of the text in 16-bit units, matching the four letters of "lost".
        block.param1 = 4;
        host.StartBlock().call(kQoMakeText, &block);
        EXPECT_EQ(View(block.textValue), u"lost");
        // The made text is deliberately not given back, which is what the second complaint counts.
        // Taking the complaints also empties the list, so the same call after the host has gone
        // must find nothing.
        EXPECT_THAT(StandInHost::TakeComplaints(),
                    ElementsAre("the host has no service -4711", "1 texts did not come back"));
    }
    EXPECT_THAT(StandInHost::TakeComplaints(), ElementsAre());
}

class FormatsTest : public testing::Test {
protected:
    void SetUp() override { platform::SetSettings({}); }
    void TearDown() override { platform::SetSettings(fOld); }

    // Initialised when the fixture is constructed, before SetUp runs, so it holds the settings
    // from before the test and TearDown can restore them.
    const platform::Settings fOld = platform::CurrentSettings();
};

TEST_F(FormatsTest, DatesAndTimes) {
    const HostDate date{5, 3, 2026};
    const char16_t* dates[] = {u"03/05/2026", u"03/05/2026",    u"Thu, March 5, 2026", u"Thursday, March 5, 2026",
                               u"03/05/26",   u"March 5, 2026", u"Mar 5, 2026",        u"03/05/2026"};
    for (int16_t format = 0; format < 8; format++) EXPECT_EQ(FormatDate(date, format), dates[format]) << format;
    EXPECT_EQ(FormatDate({}, 3), u"");

    // This is 14:05:09 as seconds since midnight: 50400 + 300 + 9 = 50709.
    const int32_t time = 14 * 3600 + 5 * 60 + 9;
    const char16_t* times[] = {u"14:05:09",           u"14:05:09", u"14:05", u"14 hours 5 minutes 9 seconds",
                               u"14 hours 5 minutes", u"2:05 PM"};
    for (int16_t format = 0; format < 6; format++) EXPECT_EQ(FormatTime(time, format), times[format]) << format;
    EXPECT_EQ(FormatTime(0, 5), u"12:00 AM");
    EXPECT_EQ(FormatTime(-1, 1), u"");

    // Missing parts count as zero, so "7 AM" is 7 * 3600 = 25200. A minute of 60, a colon with
    // nothing after it and a fourth part are refused with -1, the value that FormatTime turns into
    // an empty text.
    const std::pair<const char16_t*, int32_t> texts[] = {{u"14:05:09", time}, {u"2:05:09 PM", time}, {u"12:00 AM", 0},
                                                         {u"7 AM", 25200},    {u"1:60", -1},         {u"1:", -1},
                                                         {u"", -1},           {u"1:2:3:4", -1},      {u"noon", -1}};
    for (const auto& [text, seconds] : texts) EXPECT_EQ(ParseTime(text), seconds);
}

TEST_F(FormatsTest, NumbersAndTexts) {
    platform::Settings german;
    german.decimalSeparator = u',';
    german.thousandsSeparator = u'.';
    platform::SetSettings(german);
    // The number is read with the separators of the settings, whereas this pattern uses a comma
    // for groups and a point for decimals. The result has the separators of the settings again.
    EXPECT_EQ(FormatNumber(u"1234567,891", u"###,##0.00"), u"1.234.567,89");
    EXPECT_EQ(FormatNumber(u"-5", u"0.0 €;(0.0 €)"), u"(5,0 €)");
    // Halves are rounded away from zero on the decimal digits. A double holds 1.005 as slightly
    // less, so rounding that would give 1,00.
    EXPECT_EQ(FormatNumber(u"1,005", u"0.00") + FormatNumber(u"-2,665", u"0.00"), u"1,01-2,67");
    // A minus sign goes when rounding leaves only zeros, but -0,01 keeps it.
    EXPECT_EQ(FormatNumber(u"-0,001", u"0.00") + FormatNumber(u"-0,01", u"0.00"), u"0,00-0,01");
    EXPECT_EQ(FormatNumber(u"1234567,891", u"### ##0.00"), u"1 234 567,89");
    // Digits and commas between quotes are copied as they stand and must not be taken for
    // placeholders.
    EXPECT_EQ(FormatNumber(u"1234,5", u"# ##0,00 '0,0' €;-0;free"), u"1 234,50 0,0 €");
    for (const auto& [number, text] : {std::pair{u"7", u"7 €"}, {u"-7", u"(7 €)"}, {u"0", u"free"}})
        EXPECT_EQ(FormatNumber(number, u"0 €;(0 €);free"), text);
    for (const char16_t* format : {u"0", u"0;-0;free"}) EXPECT_EQ(FormatNumber(u"no number", format), u"no number");

    EXPECT_EQ(FormatText(u"2125551234", u"(###) ###-####"), u"(212) 555-1234");
    // Digits fill the pattern from the right. Seven digits leave the bracketed group empty, so its
    // brackets and space go too; in the next case the four digits too many stay in front.
    EXPECT_EQ(FormatText(u"5551234", u"(###) ###-####"), u"555-1234");
    EXPECT_EQ(FormatText(u"12125551234", u"###-####"), u"1212555-1234");
    EXPECT_EQ(FormatText(u"", u"###-####"), u"");
}

TEST_F(FormatsTest, NumbersWithADecimalComma) {
    // The settings are the default ones here, so the pattern alone tells what a comma means.
    // Before two final digits it marks decimals, before three it marks groups, unless a point
    // stands earlier, as in "#.##0,000". Group sizes also follow the pattern, giving 12,34,568.
    const std::pair<const char16_t*, const char16_t*> formats[] = {
        {u"0,00 €", u"1234567,50 €"},     {u"#.##0,00 €;(#.##0,00 €)", u"1.234.567,50 €"},
        {u"#.##0,000", u"1.234.567,500"}, {u"#,##0", u"1,234,568"},
        {u"#,##0.00", u"1,234,567.50"},   {u"#,##,##0", u"12,34,568"},
    };
    for (const auto& [format, text] : formats) EXPECT_EQ(FormatNumber(u"1234567.5", format), text);
}

TEST(Processes, SwitchOnlyWhenTheyCall) {
    StandInHost host;
    Processes& processes = host.GetProcesses();
    static std::string gTrace;
    gTrace.clear();
    const auto body = [](void* name) {
        char room[100000]; // more than old plug-ins ask for
        std::fill_n(room, sizeof room, *static_cast<const char*>(name));
        for (int32_t i = 0; i < 3; i++) {
            // Reads 0, 40000 and 80000 bytes into the array, after other processes have run in
            // between, so each process must keep its own stack intact.
            gTrace += room[i * 40000];
            StandInHost::Current()->GetProcesses().Yield();
        }
    };
    processes.Start(body, const_cast<char*>("a"), u"a");
    processes.Start(body, const_cast<char*>("b"), u"b");
    gTrace += '-';
    // The test itself counts as a process, so one remains when both bodies have returned.
    while (processes.Count() > 1) {
        processes.Yield();
        gTrace += '-';
    }
    // Start runs nothing by itself, hence the leading dash. Three yields each give both processes
    // a turn; the fourth lets them return without writing a letter, which makes the double dash.
    EXPECT_EQ(gTrace, "-ab-ab-ab--");
}

TEST(Processes, SleepAndWake) {
    StandInHost host;
    Processes& processes = host.GetProcesses();
    const int64_t start = platform::Ticks();
    static int32_t gAwake;
    gAwake = 0;
    const QoProcess sleeper = processes.Start(
        [](void*) {
            StandInHost::Current()->GetProcesses().Suspend(0);
            gAwake++;
        },
        nullptr, u"sleeper");
    // The delay also lets the sleeper run as far as its Suspend, so that Wake finds it asleep.
    processes.Delay(0, 6000);
    EXPECT_GE(platform::Ticks(), start + 6000); // without waiting for it
    EXPECT_EQ(gAwake, 0);
    processes.Wake(sleeper);
    processes.Yield();
    EXPECT_EQ(gAwake, 1);
    EXPECT_GE(processes.FreeStack(), 16000);
}
