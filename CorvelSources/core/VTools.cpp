#include "core/VTools.h"

#include "Platform/Bytes.h"

#include <cmath>
#include <limits>

namespace oldpack {

constexpr uint16_t kExtendedSign = 0x8000, kExtendedSpecial = 0x7FFF; // the exponent of infinities and NaNs
constexpr int kExtendedBias = 16383;
constexpr uint64_t kIntegerBit = 1ull << 63;

double ExtendedToDouble(const uint8_t* inExtended) {
    const uint16_t head = platform::GetU16(inExtended);
    const auto significand = platform::GetBE<uint64_t>(inExtended + 2);
    const int exponent = head & kExtendedSpecial;
    double value = std::ldexp(double(significand), exponent - kExtendedBias - 63);
    if (exponent == kExtendedSpecial) {
        const bool infinite = !(significand & ~kIntegerBit);
        value = infinite ? std::numeric_limits<double>::infinity() : std::numeric_limits<double>::quiet_NaN();
    }
    return head & kExtendedSign ? -value : value;
}

void DoubleToExtended(double inValue, uint8_t* outExtended) {
    uint16_t head = 0;
    uint64_t significand = 0;
    if (!std::isfinite(inValue)) {
        head = kExtendedSpecial;
        significand = std::isnan(inValue) ? kIntegerBit | kIntegerBit >> 1 : kIntegerBit;
    } else if (inValue != 0) {
        int exponent;
        const double fraction = std::frexp(std::fabs(inValue), &exponent); // 0.5 to 1
        head = uint16_t(exponent - 1 + kExtendedBias);
        significand = uint64_t(std::ldexp(fraction, 64));
    }
    platform::PutU16(outExtended, std::signbit(inValue) ? head | kExtendedSign : head);
    platform::PutBE(outExtended + 2, significand);
}

int32_t HexDigitValue(UniChar inChar) {
    if (inChar >= '0' && inChar <= '9') return inChar - '0';
    const UniChar lower = inChar | 0x20;
    return lower >= 'a' && lower <= 'f' && inChar < 0x80 ? lower - 'a' + 10 : -1;
}

} // namespace oldpack
