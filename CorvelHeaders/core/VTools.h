// Small tools: the other byte order, the reals of older stored data, hexadecimal digits, packed colours, and keys.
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

// Reverses each number of an array that lies in stored bytes.
void SwapWordArray(void* ioBytes, int32_t inCount);
void SwapLongArray(void* ioBytes, int32_t inCount);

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

// A packed colour is 0x00BBGGRR.
void SplitRGB(uint32_t inColor, uint8_t& outRed, uint8_t& outGreen, uint8_t& outBlue);

// The library's codes for keys. Those of digits and upper-case letters are their characters, the keypad's digits and
// the function keys follow one another.
enum VKeyCode : int32_t {
    kTabKey = 9,
    kReturnKey = 13,
    kSpaceKey = 32,
    kKeypad0 = 128,
    kHomeKey = 138,
    kEndKey,
    kPageUpKey,
    kPageDownKey,
    kLeftKey,
    kRightKey,
    kUpKey,
    kDownKey,
    kBackspaceKey = 149,
    kForwardDeleteKey,
    kEnterKey = 152,
    kEscapeKey,
    kHelpKey,
    kF13Key,
    kF14Key,
    kF15Key,
    kF1Key,
    kF12Key = 169,
};

// The code of a hardware key, as key events name it (the numbering of Apple keyboards); 0 for keys without one.
int32_t VirtualKeyToKeyCode(int32_t inVirtualKey);

// Where the key's name stands in the list of key names; 0 when it has none.
int32_t KeyCodeToKeyIndex(int32_t inKeyCode);

} // namespace oldpack
