/*
 * Tests the single values: booleans, integers, reals, hours and dates. They share the VValue
 * interface, so one table can ask each kind for its value in the others, and assignment and
 * comparison can mix kinds. Hours are a count of seconds, dates a record of day, month and year.
 * Calendar arithmetic is compared with Python's, and the clock test sets the platform's clock
 * before it reads it.
 */
#include "core/VScalars.h"

#include "Platform/desktop/Clock.h"
#include "core/VString.h"
#include "support/RunCommand.h"

#include <gmock/gmock.h>

#include <cmath>
#include <sstream>

using namespace oldpack;

TEST(Scalars, AnswerInEveryKindOfNumber) {
    const VBoolean yes(true);
    const VWord word(-2);
    const VLong number(-1), large(70000);
    const VLong8 wide(0x1'0000'0002);
    const VReal real(2.9), negative(-2.9), huge(1e10), none(NAN);
    const VHour hour(3725);
    // Integers are cut to their low bits: 70000 - 65536 = 4464 as a word. Reals are first limited
    // to the range of a long: 1e10 becomes INT32_MAX, whose low 16 bits are -1, and NaN becomes
    // INT32_MIN, whose low bits are 0.
    const struct {
        const VValue& value;
        bool boolean;
        int16_t word;
        int32_t number;
        int64_t wide;
        double real;
    } cases[] = {
        {yes, true, 1, 1, 1, 1},
        {word, true, -2, -2, -2, -2},
        {number, true, -1, -1, -1, -1},
        {large, true, 4464, 70000, 70000, 70000},
        {wide, true, 2, 2, 0x1'0000'0002, 4294967298.0},
        {real, true, 2, 2, 2, 2.9},
        {negative, true, -2, -2, -2, -2.9},
        {huge, true, -1, INT32_MAX, 10000000000, 1e10},
        {none, true, 0, INT32_MIN, INT64_MIN, NAN},
        {hour, false, 3725, 3725, 3725, 3725},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.real);
        EXPECT_EQ(each.value.GetBoolean(), each.boolean);
        EXPECT_EQ(each.value.GetWord(), each.word);
        EXPECT_EQ(each.value.GetLong(), each.number);
        EXPECT_EQ(each.value.GetHour(), each.number);
        EXPECT_EQ(each.value.GetLong8(), each.wide);
        EXPECT_THAT(each.value.GetReal(), testing::NanSensitiveDoubleEq(each.real));
        EXPECT_EQ(each.value.GetDate(), VDateRecord());
    }
}

TEST(Scalars, TakeValuesOfOtherKindsWithTheirNull) {
    VBoolean boolean;
    // Truncating to an integer first would turn 0.5 into false.
    boolean.FromReal(0.5);
    EXPECT_TRUE(boolean.GetBoolean());
    VLong source(7), target(1);
    source.SetNull(true);
    // CopyFrom takes over the null and leaves the old 1 in place, while FromValue below brings the
    // 7 along with the null.
    target.CopyFrom(source);
    EXPECT_TRUE(target.IsNull());
    EXPECT_EQ(target.GetLong(), 1);
    target.FromValue(source);
    EXPECT_TRUE(target.IsNull());
    EXPECT_EQ(target.GetLong(), 7);
    EXPECT_FALSE(target.Clone()->IsNull());
    target.FromReal(5.7);
    EXPECT_FALSE(target.IsNull());
    // The argument is converted to the kind of the object asked: as a long, 5.7 is 5 and equal,
    // but the real 5.7 is greater than 5.
    EXPECT_EQ(target.CompareTo(VReal(5.7)), 0);
    EXPECT_EQ(VReal(5.7).CompareTo(target), 1);
    EXPECT_EQ(VReal(5).CompareTo(VReal(NAN)), -1);

    int32_t variable = 3;
    // The view keeps its number in variable, so copying into it changes the variable itself.
    VLongInMem view(&variable);
    VLong copy(4);
    copy.CopyTo(view);
    EXPECT_EQ(variable, 4);
    const VLong twin(copy);
    copy.FromLong(5);
    EXPECT_EQ(twin.GetLong(), 4);
}

TEST(Scalars, BecomeText) {
    VText text;
    VReal(2.5).GetString(text);
    EXPECT_EQ(text.ToUTF8(), "2.5");
    VLong(-12).GetString(text);
    EXPECT_EQ(text.ToUTF8(), "-12");
    VLong number;
    number.FromString(text);
    EXPECT_EQ(number.GetLong(), -12);
}

TEST(Hour, ChangesItsPartsAndReadsTheClock) {
    // 3725 seconds are 1:02:05. Each setter replaces one part: 1:00:05 is 3605, 2:00:05 is 7205
    // and 2:00:59 is 7259.
    VHour hour(3725);
    hour.SetMinutes(0);
    EXPECT_EQ(hour.GetLong(), 3605);
    hour.SetHours(2);
    EXPECT_EQ(hour.GetLong(), 7205);
    hour.SetSeconds(59);
    EXPECT_EQ(hour.GetLong(), 7259);
    platform::SetClock({2024, 2, 29, 13, 1, 2, 0});
    // Both values are read between SetClock and RunClock, so they belong to the moment set above.
    hour.FromNow();
    VDate date;
    date.FromToday();
    platform::RunClock();
    EXPECT_EQ(hour.GetLong(), 13 * 3600 + 62);
    EXPECT_EQ(date.GetDate(), (VDateRecord{29, 2, 2024}));
}

TEST(Hour, IsReadByTheHost) {
    VHour hour;
    hour.FromString(VText(u"2:05:09 PM"));
    EXPECT_EQ(hour.GetLong(), 14 * 3600 + 5 * 60 + 9);
}

TEST(Date, CarriesDaysAndMonthsAsTheCalendarDoes) {
    // Months are carried before days. For (0, 14, 2000), month 14 becomes February 2001, and day 0
    // is the day before its first, 31 January 2001.
    std::istringstream samples(RunPython(R"(
import random
from datetime import date, timedelta
random.seed(2)
edges = [(0, 1, 2001), (29, 2, 1900), (29, 2, 2000), (1, 13, 2000), (1, 0, 2000), (1, -1, 2000), (1, -12, 2000), (0, 14, 2000), (30, 2, 2001)]
for d, m, y in edges + [(random.randint(-800, 800), random.randint(-40, 40), random.randint(20, 9900)) for i in range(200)]:
    r = date(y + (m - 1) // 12, (m - 1) % 12 + 1, 1) + timedelta(d - 1)
    print(d, m, y, r.day, r.month, r.year)
)"));
    VDateRecord given, expected;
    int count = 0;
    for (; samples >> given.day >> given.month >> given.year >> expected.day >> expected.month >> expected.year;
         count++) {
        VDate date;
        date.FromDate(given);
        EXPECT_EQ(date.GetDate(), expected) << given.day << "/" << given.month << "/" << given.year;
    }
    // 9 edges and 200 random dates; without the count, an empty or broken output from Python would
    // pass.
    EXPECT_EQ(count, 209);
    VDate date;
    // An all-zero record is not carried back into the year before but becomes day 1 of month 1.
    date.FromDate({});
    EXPECT_EQ(date.GetDate(), (VDateRecord{1, 1, 0}));
}

TEST(Date, IsOrderedByYearFirst) {
    // The earlier date has the larger day and month, so comparing those first would reverse the
    // result.
    const VDateRecord earlier{31, 12, 2000}, later{1, 1, 2001};
    EXPECT_EQ(VDate(earlier).CompareTo(VDate(later)), -1);
    EXPECT_EQ(VDate(later).CompareDate(earlier), 1);
    EXPECT_EQ(VDate(later).CompareDate(later), 0);
}
