/*
 * Sets the clock to a moment, lets ticks pass and reads date and ticks back.
 */
#include "Platform/desktop/Clock.h"

#include <gtest/gtest.h>

using namespace platform;

TEST(Clock, StandsWhereItIsSetAndMovesWhenTimeIsLetPass) {
    const int64_t before = Ticks();
    SetClock({2040, 2, 29, 23, 59, 59});
    const int64_t start = Ticks();
    EXPECT_GE(start, before);
    LetTimePass(59);
    EXPECT_EQ(LocalDateTime().second, 59);
    // Sixty ticks make a second, so 59 change nothing and this one carries over from 29 February
    // to 1 March.
    LetTimePass(1);
    const DateTime now = LocalDateTime();
    EXPECT_EQ(now.month, 3);
    EXPECT_EQ(now.day, 1);
    EXPECT_EQ(now.hour, 0);
    EXPECT_EQ(now.weekday, 4);
    EXPECT_EQ(SecondsSince1904(), 4297017600); // more than 32 bits hold
    EXPECT_EQ(Ticks(), start + 60);

    RunClock();
    EXPECT_GE(Ticks(), start + 60);
    EXPECT_LT(LocalDateTime().year, 2040);
}
