// One order for all characters: digits, letters and signs of ASCII stand as they do by code, and every other letter
// beside the one that it is a form of, or after them by the Unicode collation.
#pragma once

#include <cstdint>

namespace platform {

// -1, 0 or 1. Not exact means: without regard to case and marks.
int32_t CompareCharacters(char16_t inA, char16_t inB, bool inExact);

} // namespace platform
