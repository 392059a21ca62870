#include "core/VBigLong.h"

#include "core/VString.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace oldpack {

std::unique_ptr<VValue> VBigLongInMem::Clone() const { return std::make_unique<VBigLong>(*this); }

uint8_t VBigLongInMem::ByteAt(size_t inIndex) const {
    if (inIndex < fBytes.size()) return fBytes[inIndex];
    return IsNegative() ? 0xFF : 0;
}

std::vector<uint8_t> VBigLongInMem::GetMagnitude(size_t inSize) const {
    VBigLong number(inSize);
    for (size_t i = 0; i < inSize; i++) number.fBytes[i] = ByteAt(i);
    if (IsNegative()) number.Negate();
    return {number.fBytes.begin(), number.fBytes.end()};
}

int64_t VBigLongInMem::GetLong8(int32_t) const {
    uint64_t value = 0;
    for (size_t i = sizeof value; i-- > 0;) value = value << 8 | ByteAt(i);
    return int64_t(value);
}

double VBigLongInMem::GetReal(int32_t) const {
    const std::vector<uint8_t> magnitude = GetMagnitude(fBytes.size());
    double value = 0;
    for (size_t i = magnitude.size(); i-- > 0;) value = value * 256 + magnitude[i];
    return IsNegative() ? -value : value;
}

void VBigLongInMem::GetValue(VValue& outTarget, int32_t) const {
    if (outTarget.GetValueKind() == kBigLongValue)
        static_cast<VBigLongInMem&>(outTarget).TakeBytes(*this);
    else
        outTarget.FromValue(*this);
}

std::string VBigLongInMem::GetDigits() const {
    std::vector<uint8_t> rest = GetMagnitude(fBytes.size());
    std::string digits;
    do {
        unsigned remainder = 0;
        for (size_t i = rest.size(); i-- > 0; remainder %= 10) {
            remainder = remainder << 8 | rest[i];
            rest[i] = uint8_t(remainder / 10);
        }
        digits += char('0' + remainder);
    } while (std::any_of(rest.begin(), rest.end(), [](uint8_t byte) { return byte != 0; }));
    if (IsNegative()) digits += '-';
    return {digits.rbegin(), digits.rend()};
}

void VBigLongInMem::GetString(VString& outText, const VValue* inFormat, int32_t) const {
    outText.FromCString(GetDigits().c_str(), kMacChars);
    if (!inFormat) return;
    VStr<255> format;
    inFormat->GetString(format);
    outText.ApplyNumberFormat(format);
}

void VBigLongInMem::FromLong8(int64_t inValue, int32_t) {
    for (uint8_t& byte : fBytes) {
        byte = uint8_t(inValue);
        inValue >>= 8;
    }
}

void VBigLongInMem::FromReal(double inValue, int32_t) {
    double rest = std::trunc(std::fabs(inValue));
    if (fBytes.empty()) return;
    if (!(rest < std::ldexp(1, int(fBytes.size()) * 8 - 1))) {
        const bool high = inValue > 0;
        std::fill(fBytes.begin(), fBytes.end(), high ? 0xFF : 0);
        fBytes.back() = high ? 0x7F : 0x80;
        return;
    }
    for (uint8_t& byte : fBytes) {
        byte = uint8_t(std::fmod(rest, 256));
        rest = std::trunc(rest / 256);
    }
    if (inValue < 0) Negate();
}

void VBigLongInMem::FromString(const VValue& inText, int32_t) {
    SetNull(inText.IsNull());
    if (inText.IsNull()) return;
    VText text;
    inText.GetString(text);
    FromLong(0);
    bool negative = false;
    for (const UniChar character : StStringChars(text).View()) {
        negative |= character == '-';
        if (character < '0' || character > '9') continue;
        unsigned carry = character - '0';
        for (uint8_t& byte : fBytes) {
            carry += byte * 10u;
            byte = uint8_t(carry);
            carry >>= 8;
        }
    }
    if (negative) Negate();
}

void VBigLongInMem::CopyFrom(const VValue& inSource, int32_t) {
    SetNull(inSource.IsNull());
    if (!inSource.IsNull()) inSource.GetValue(*this);
}

void VBigLongInMem::TakeBytes(const VBigLongInMem& inSource) {
    const size_t count = std::min(fBytes.size(), inSource.fBytes.size());
    std::copy_n(inSource.fBytes.begin(), count, fBytes.begin());
    std::fill(fBytes.begin() + ptrdiff_t(count), fBytes.end(), 0);
}

int32_t VBigLongInMem::CompareTo(const VValue& inOther, int32_t, int32_t) const {
    if (inOther.GetValueKind() != kBigLongValue) return CompareTo(VLong16(inOther));
    const auto& other = static_cast<const VBigLongInMem&>(inOther);
    if (IsNegative() != other.IsNegative()) return IsNegative() ? -1 : 1;
    for (size_t i = std::max(fBytes.size(), other.fBytes.size()); i-- > 0;)
        if (ByteAt(i) != other.ByteAt(i)) return ByteAt(i) > other.ByteAt(i) ? 1 : -1;
    return 0;
}

const void* VBigLongInMem::LoadFromPtr(const void* inBytes, int32_t) {
    std::copy_n(static_cast<const uint8_t*>(inBytes), fBytes.size(), fBytes.begin());
    return static_cast<const uint8_t*>(inBytes) + fBytes.size();
}

void* VBigLongInMem::WriteToPtr(void* outBytes, int32_t) const {
    return std::copy(fBytes.begin(), fBytes.end(), static_cast<uint8_t*>(outBytes));
}

void VBigLongInMem::Negate() {
    unsigned carry = 1;
    for (uint8_t& byte : fBytes) {
        carry += uint8_t(~byte);
        byte = uint8_t(carry);
        carry >>= 8;
    }
}

void VBigLongInMem::Add(const VBigLongInMem& inOther) {
    unsigned carry = 0;
    for (size_t i = 0; i < fBytes.size(); i++) {
        carry += fBytes[i] + inOther.ByteAt(i);
        fBytes[i] = uint8_t(carry);
        carry >>= 8;
    }
}

void VBigLongInMem::Subtract(const VBigLongInMem& inOther) {
    unsigned carry = 1;
    for (size_t i = 0; i < fBytes.size(); i++) {
        carry += fBytes[i] + uint8_t(~inOther.ByteAt(i));
        fBytes[i] = uint8_t(carry);
        carry >>= 8;
    }
}

void VBigLongInMem::Multiply(const VBigLongInMem& inOther) {
    const size_t size = fBytes.size();
    std::vector<uint8_t> product(size);
    for (size_t i = 0; i < size; i++) {
        unsigned carry = 0;
        for (size_t j = 0; i + j < size; j++) {
            carry += product[i + j] + fBytes[i] * inOther.ByteAt(j);
            product[i + j] = uint8_t(carry);
            carry >>= 8;
        }
    }
    std::copy(product.begin(), product.end(), fBytes.begin());
}

void VBigLongInMem::Divide(const VBigLongInMem& inOther) {
    // One byte more than either, so that every magnitude is positive.
    const size_t size = std::max(fBytes.size(), inOther.fBytes.size()) + 1;
    const std::vector<uint8_t> dividend = GetMagnitude(size);
    std::vector<uint8_t> divisorBytes = inOther.GetMagnitude(size);
    const VBigLongInMem divisor(divisorBytes);
    const bool negative = IsNegative() != inOther.IsNegative();
    VBigLong remainder(size);
    for (size_t bit = fBytes.size() * 8; bit-- > 0;) {
        remainder.Add(remainder);
        remainder.fBytes[0] |= dividend[bit / 8] >> bit % 8 & 1;
        const uint8_t mask = uint8_t(1 << bit % 8);
        fBytes[bit / 8] &= uint8_t(~mask);
        if (remainder.CompareTo(divisor) < 0) continue;
        remainder.Subtract(divisor);
        fBytes[bit / 8] |= mask;
    }
    if (negative) Negate();
}

} // namespace oldpack
