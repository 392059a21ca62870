/*
 * Tells the local date and the ticks, either from the machine or from a clock that stands. The
 * offsets in gClock are added to the machine's time while it runs; while it stands, the machine
 * counts as zero and they are the time itself. So LetTimePass can add to them in both states.
 */
#include "Platform/desktop/Clock.h"

#include <algorithm>
#include <chrono>
#include <ctime>

namespace platform {

using namespace std::chrono;
using TickCount = duration<int64_t, std::ratio<1, 60>>;

// What a standing clock shows, or how far a running one is ahead of the machine's.
static struct {
    bool stands = false;
    TickCount ticks{};
    TickCount date{}; // local, since 1970
} gClock;

static TickCount MachineTicks() { return duration_cast<TickCount>(steady_clock::now().time_since_epoch()); }

static seconds MachineDate() {
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    // With the zone's offset added, the count reads as local time when it is split up as if it
    // were UTC.
    localtime_r(&now, &local);
    return seconds(now + local.tm_gmtoff);
}

static sys_seconds LocalDate() {
    return sys_seconds(floor<seconds>(gClock.date) + (gClock.stands ? seconds(0) : MachineDate()));
}

DateTime LocalDateTime() {
    const sys_seconds now = LocalDate();
    const sys_days today = floor<days>(now);
    const year_month_day date(today);
    const hh_mm_ss time(now - today);
    return {int32_t(date.year()),
            int32_t(unsigned(date.month())),
            int32_t(unsigned(date.day())),
            int32_t(time.hours().count()),
            int32_t(time.minutes().count()),
            int32_t(time.seconds().count()),
            int32_t(weekday(today).c_encoding())};
}

int64_t SecondsSince1904() { return (LocalDate() - sys_days(year(1904) / 1 / 1)).count(); }

int64_t Ticks() { return (gClock.ticks + (gClock.stands ? TickCount(0) : MachineTicks())).count(); }

void SetClock(const DateTime& inNow) {
    const sys_days today = year(inNow.year) / inNow.month / inNow.day;
    // Must be read before stands changes, or the ticks would jump.
    gClock.ticks = TickCount(Ticks());
    gClock.date = today.time_since_epoch() + hours(inNow.hour) + minutes(inNow.minute) + seconds(inNow.second);
    gClock.stands = true;
}

void RunClock() {
    // Standing at 1000 with the machine at 400 leaves 600 ahead; with the machine at 1500 it
    // leaves 0, and the ticks jump forward, not back.
    gClock.ticks = std::max(TickCount(0), TickCount(Ticks()) - MachineTicks());
    gClock.date = {};
    gClock.stands = false;
}

void LetTimePass(int64_t inTicks) {
    gClock.ticks += TickCount(inTicks);
    gClock.date += TickCount(inTicks);
}

} // namespace platform
