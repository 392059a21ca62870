/*
 * Tests one bit for each character code, 65 being bit 1 of byte 8; a shorter table leaves the rest
 * unchanged.
 */
#include "text/xVergoWordCharacters.h"

#include <algorithm>
#include <array>

static std::array<uint8_t, 8192> gWordCharacters;

bool IsWordCharacter(oldpack::UniChar inChar) { return gWordCharacters[inChar / 8] >> inChar % 8 & 1; }

void SetWordCharacters(std::span<const uint8_t> inBits) {
    std::ranges::copy(inBits.first(std::min(inBits.size(), gWordCharacters.size())), gWordCharacters.begin());
}
