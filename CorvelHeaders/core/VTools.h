// Small tools for numbers: the other byte order, the reals of older stored data, hexadecimal digits.
#pragma once

#include "core/VTypes.h"

#include <algorithm>
#include <array>
#include <bit>
#include <limits>

namespace oldpack {

// An integer or a real with its bytes reversed.
template <typename T>
constexpr T SwapBytes(T inValue) {
    auto bytes = std::bit_cast<std::array<uint8_t, sizeof(T)>>(inValue);
    std::reverse(bytes.begin(), bytes.end());
    return std::bit_cast<T>(bytes);
}

// Cuts towards zero and stops at the integer's limits; what is no number becomes the lowest.
template <typename T>
constexpr T TruncateReal(double inValue) {
    constexpr double limit = -double(std::numeric_limits<T>::min()); // one above the highest
    if (inValue >= limit) return std::numeric_limits<T>::max();
    return inValue > -limit ? T(inValue) : std::numeric_limits<T>::min();
}

// Extended reals: 80 bits, big-endian, with an explicit integer bit.
constexpr uint32_t kExtendedSize = 10;
double ExtendedToDouble(const uint8_t* inExtended);
void DoubleToExtended(double inValue, uint8_t* outExtended);

int32_t HexDigitValue(UniChar inChar); // -1 for what is no digit

} // namespace oldpack
