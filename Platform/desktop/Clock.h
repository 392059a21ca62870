// Time as the machine tells it: the local date, and ticks, the sixtieths of a second by which everything that waits,
// blinks or repeats is measured. A program that plays the user sets the clock and lets time pass without waiting.
#pragma once

#include <cstdint>

namespace platform {

struct DateTime {
    int32_t year = 0, month = 0, day = 0;
    int32_t hour = 0, minute = 0, second = 0;
    int32_t weekday = 0; // 0 is Sunday
};

DateTime LocalDateTime();
int64_t SecondsSince1904(); // by the local clock

// Never goes back, never wraps; where it began means nothing.
int64_t Ticks();

// From now on the clock stands at the given local time and moves only when time is let pass. The weekday is not read.
void SetClock(const DateTime& inNow);
void RunClock(); // back to the machine's time; ticks go on from where they are

// Jumps ahead, ticks and date alike, whether the clock stands or runs.
void LetTimePass(int64_t inTicks);

} // namespace platform
