/*
 * Converts small pieces of data between their stored and their working forms: byte order, ten-byte
 * floating-point numbers, hex digits, packed colours and key codes. The functions keep no state
 * and don't depend on each other, except that keys go through two steps: VirtualKeyToKeyCode gives
 * the key code that KeyCodeToKeyIndex takes.
 */
#include "core/VTools.h"

#include "Platform/Bytes.h"

#include <cmath>
#include <limits>

namespace oldpack {

constexpr uint16_t kExtendedSign = 0x8000, kExtendedSpecial = 0x7FFF; // the exponent of infinities and NaNs
constexpr int kExtendedBias = 16383;
constexpr uint64_t kIntegerBit = 1ull << 63;

template <typename T>
static void SwapArray(void* ioBytes, int32_t inCount) {
    // Working on single bytes, the swap needs no alignment of the array. A count of zero or less
    // changes nothing.
    auto* bytes = static_cast<uint8_t*>(ioBytes);
    for (int32_t i = 0; i < inCount; i++, bytes += sizeof(T)) std::reverse(bytes, bytes + sizeof(T));
}

void SwapWordArray(void* ioBytes, int32_t inCount) { SwapArray<uint16_t>(ioBytes, inCount); }
void SwapLongArray(void* ioBytes, int32_t inCount) { SwapArray<uint32_t>(ioBytes, inCount); }

// The ten bytes are big-endian: sign and exponent in two, then a 64-bit significand whose top bit
// is the integer part. For 1.0 the exponent is 16383 and the significand 2^63, which is scaled by
// 2^-63.
double ExtendedToDouble(const uint8_t* inExtended) {
    const uint16_t head = platform::GetU16(inExtended);
    const auto significand = platform::GetBE<uint64_t>(inExtended + 2);
    const int exponent = head & kExtendedSpecial;
    // Values beyond the range of a double become infinity or zero here.
    double value = std::ldexp(double(significand), exponent - kExtendedBias - 63);
    if (exponent == kExtendedSpecial) {
        // The integer bit is left out of the test, so infinity is recognised with or without it.
        const bool infinite = !(significand & ~kIntegerBit);
        value = infinite ? std::numeric_limits<double>::infinity() : std::numeric_limits<double>::quiet_NaN();
    }
    return head & kExtendedSign ? -value : value;
}

void DoubleToExtended(double inValue, uint8_t* outExtended) {
    uint16_t head = 0;
    uint64_t significand = 0;
    // Zero takes neither branch and keeps both parts 0; signbit below still preserves a negative
    // zero.
    if (!std::isfinite(inValue)) {
        head = kExtendedSpecial;
        significand = std::isnan(inValue) ? kIntegerBit | kIntegerBit >> 1 : kIntegerBit;
    } else if (inValue != 0) {
        int exponent;
        const double fraction = std::frexp(std::fabs(inValue), &exponent); // 0.5 to 1
        // frexp gives a fraction from 0.5 to 1, while the format counts from 1 to 2, hence the 1
        // less. For 2.0 it yields 0.5 and 2, so the head is 16384.
        head = uint16_t(exponent - 1 + kExtendedBias);
        // The fraction is below 1, so the product stays below 2^64, and the 53 bits of a double
        // fit without rounding.
        significand = uint64_t(std::ldexp(fraction, 64));
    }
    platform::PutU16(outExtended, std::signbit(inValue) ? head | kExtendedSign : head);
    platform::PutBE(outExtended + 2, significand);
}

int32_t HexDigitValue(UniChar inChar) {
    if (inChar >= '0' && inChar <= '9') return inChar - '0';
    // Setting this bit turns capitals into small letters: 'B', 0x42, becomes 0x62 and gives 11.
    const UniChar lower = inChar | 0x20;
    return lower >= 'a' && lower <= 'f' && inChar < 0x80 ? lower - 'a' + 10 : -1;
}

// Red is in the lowest byte: 0x112233 gives red 0x33, green 0x22 and blue 0x11.
void SplitRGB(uint32_t inColor, uint8_t& outRed, uint8_t& outGreen, uint8_t& outBlue) {
    outRed = uint8_t(inColor);
    outGreen = uint8_t(inColor >> 8);
    outBlue = uint8_t(inColor >> 16);
}

// The table goes by the place of a key, not by what the keyboard layout types with it. Keys
// without a code give 0, and bits above the lowest seven are ignored.
int32_t VirtualKeyToKeyCode(int32_t inVirtualKey) {
    // clang-format off
    static constexpr uint8_t kCodes[128] = {
        'A', 'S', 'D', 'F', 'H', 'G', 'Z', 'X', 'C', 'V', 0, 'B', 'Q', 'W', 'E', 'R',                        // 0
        'Y', 'T', '1', '2', '3', '4', '6', '5', 0, '9', '7', 0, '8', '0', 0, 'O',                            // 16
        'U', 0, 'I', 'P', kReturnKey, 'L', 'J', 0, 'K', 0, 0, 0, '=', 'N', 'M', 0,                           // 32
        kTabKey, kSpaceKey, 0, kBackspaceKey, kEnterKey, kEscapeKey, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0,           // 48
        0, '.', 0, '*', 0, '+', 0, 0, 0, 0, 0, '/', kEnterKey, 0, '-', 0,                                      // 64
        0, 0, kKeypad0, kKeypad0 + 1, kKeypad0 + 2, kKeypad0 + 3, kKeypad0 + 4, kKeypad0 + 5,                // 80
        kKeypad0 + 6, kKeypad0 + 7, 0, kKeypad0 + 8, kKeypad0 + 9, 0, 0, 0,                                  // 88
        kF1Key + 4, kF1Key + 5, kF1Key + 6, kF1Key + 2, kF1Key + 7, kF1Key + 8, 0, kF1Key + 10,              // 96
        0, kF13Key, 0, kF14Key, 0, kF1Key + 9, 0, kF12Key,                                                   // 104
        0, kF15Key, kHelpKey, kHomeKey, kPageUpKey, kForwardDeleteKey, kF1Key + 3, kEndKey,                  // 112
        kF1Key + 1, kPageDownKey, kF1Key, kLeftKey, kRightKey, kDownKey, kUpKey, 0,                          // 120
    };
    // clang-format on
    return kCodes[inVirtualKey & 127];
}

int32_t KeyCodeToKeyIndex(int32_t inKeyCode) {
    // Needs the codes of F1 to F12 to be consecutive; they fill the indices 5 to 16, so F3 gives
    // 7.
    if (inKeyCode >= kF1Key && inKeyCode <= kF12Key) return 5 + inKeyCode - kF1Key;
    switch (inKeyCode) {
    case kF13Key: return 17;
    case kF14Key: return 18;
    case kF15Key: return 19;
    case kHelpKey: return 20;
    case kForwardDeleteKey: return 21;
    case kHomeKey: return 22;
    case kEndKey: return 23;
    case kPageUpKey: return 24;
    case kPageDownKey: return 25;
    case kLeftKey: return 26;
    case kRightKey: return 27;
    case kUpKey: return 28;
    case kDownKey: return 29;
    case kTabKey: return 30;
    case kSpaceKey: return 31;
    case kBackspaceKey: return 33;
    case kEnterKey: return 34;
    case kEscapeKey: return 35;
    case kReturnKey: return 37;
    default: return 0;
    }
}

} // namespace oldpack
