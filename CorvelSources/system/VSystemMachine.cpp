#include "Platform/Clock.h"
#include "Platform/Settings.h"
#include "system/VSystem.h"

#include <cstdlib>
#include <random>

namespace oldpack {

int64_t VSystem::GetTicks() const { return platform::Ticks(); }
uint32_t VSystem::GetDoubleClickTime() const { return uint32_t(platform::CurrentSettings().doubleClickTicks); }
uint32_t VSystem::GetCaretBlinkTime() const { return uint32_t(platform::CurrentSettings().caretBlinkTicks); }
int32_t VSystem::GetSystemFontSize() const { return platform::CurrentSettings().systemFontSize; }

int32_t VSystem::Random(int32_t inMinimum, int32_t inMaximum) const {
    static std::minstd_rand numbers(std::random_device{}());
    const int64_t range = std::abs(int64_t(inMaximum) - inMinimum);
    return int32_t(inMinimum + (range ? int64_t(numbers()) % range : 0));
}

void VSystem::GetLocalDateTime(VDateTimeRecord& outNow) const {
    const platform::DateTime now = platform::LocalDateTime();
    outNow = {uint16_t(now.year), uint16_t(now.month),  uint16_t(now.day),    uint16_t(now.weekday),
              uint16_t(now.hour), uint16_t(now.minute), uint16_t(now.second), 0};
}

void VSystem::GetDateTimeSeconds(uint32_t& outHigh, uint32_t& outLow) const {
    const int64_t seconds = platform::SecondsSince1904();
    outHigh = uint32_t(uint64_t(seconds) >> 32);
    outLow = uint32_t(seconds);
}

} // namespace oldpack
