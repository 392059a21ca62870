// Sizes of paper by their numbers, which are those that Windows uses and documents keep.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>

namespace platform {

struct Paper {
    int16_t number = 0;
    int32_t width = 0, height = 0; // in hundredths of a millimetre
    std::u16string_view name{};
};

enum PaperNumber : int16_t { kLetterPaper = 1, kA4Paper = 9 };

std::span<const Paper> Papers();          // by number
const Paper* FindPaper(int16_t inNumber); // null when there is none

} // namespace platform
