// Integers of any number of bytes: two's complement, the lowest byte first. VBigLongInMem works on bytes that belong to
// someone else, the classes below it hold their own.
#pragma once

#include "core/VValue.h"

#include <span>
#include <string>
#include <vector>

namespace oldpack {

class VBigLongInMem : public VValueSingle {
public:
    explicit VBigLongInMem(std::span<uint8_t> inBytes) : fBytes(inBytes) {}

    std::unique_ptr<VValue> Clone() const override;
    bool IsSortable() const override { return true; }
    bool IsNumeric() const override { return true; }
    void Clear(int32_t inIndex = -1) override { FromLong(0), SetNull(false); }
    int32_t GetValueKind() const override { return kBigLongValue; }

    // The low bits.
    bool GetBoolean(int32_t inIndex = -1) const override { return GetLong() != 0; }
    int16_t GetWord(int32_t inIndex = -1) const override { return int16_t(GetLong8()); }
    int32_t GetLong(int32_t inIndex = -1) const override { return int32_t(GetLong8()); }
    int64_t GetLong8(int32_t inIndex = -1) const override;
    int32_t GetHour(int32_t inIndex = -1) const override { return GetLong(); }
    double GetReal(int32_t inIndex = -1) const override;
    void GetValue(VValue& outTarget, int32_t inIndex = -1) const override;
    void GetString(VString& outText, const VValue* inFormat = nullptr, int32_t inIndex = -1) const override;

    // Numbers leave the null flag as it is, texts and other values bring theirs.
    void FromBoolean(bool inValue, int32_t inIndex = -1) override { FromLong8(inValue); }
    void FromWord(int16_t inValue, int32_t inIndex = -1) override { FromLong8(inValue); }
    void FromLong(int32_t inValue, int32_t inIndex = -1) override { FromLong8(inValue); }
    void FromLong8(int64_t inValue, int32_t inIndex = -1) override;
    void FromReal(double inValue, int32_t inIndex = -1) override; // cut towards zero, stops at the limits
    // The digits of a text; a "-" anywhere makes them negative, everything else is skipped.
    void FromString(const VValue& inText, int32_t inIndex = -1) override;
    void CopyFrom(const VValue& inSource, int32_t inIndex = -1) override; // a longer number gets zeros on top

    int32_t CompareTo(const VValue& inOther, int32_t inOptions = 0, int32_t inIndex = -1) const override;
    const void* LoadFromPtr(const void* inBytes, int32_t inIndex = -1) override;
    void* WriteToPtr(void* outBytes, int32_t inIndex = -1) const override;
    uint32_t GetSpace(int32_t inIndex = -1) const override { return uint32_t(fBytes.size()); }

    // Arithmetic in place; what does not fit is dropped from the top.
    bool IsNegative() const { return !fBytes.empty() && fBytes.back() & 0x80; }
    void Negate();
    void Add(const VBigLongInMem& inOther);
    void Subtract(const VBigLongInMem& inOther);
    void Multiply(const VBigLongInMem& inOther);
    void Divide(const VBigLongInMem& inOther); // cut towards zero; by zero, all bits of the quotient are set

protected:
    std::span<uint8_t> fBytes;

private:
    uint8_t ByteAt(size_t inIndex) const; // continued with the sign
    std::vector<uint8_t> GetMagnitude(size_t inSize) const;
    std::string GetDigits() const;
    void TakeBytes(const VBigLongInMem& inSource);
};

class VBigLong : public VBigLongInMem {
public:
    explicit VBigLong(size_t inSize, int32_t inValue = 0) : VBigLongInMem({}), fStorage(inSize) {
        fBytes = fStorage;
        FromLong(inValue);
    }
    explicit VBigLong(const VBigLongInMem& inOther) : VBigLong(inOther.GetSpace()) {
        inOther.WriteToPtr(fBytes.data());
    }
    VBigLong(const VBigLong& inOther) : VBigLong(static_cast<const VBigLongInMem&>(inOther)) {}
    VBigLong& operator=(const VBigLong&) = delete;

private:
    std::vector<uint8_t> fStorage;
};

class VLong12 : public VBigLong {
public:
    explicit VLong12(int32_t inValue) : VBigLong(12, inValue) {}
};

class VLong16 : public VBigLong {
public:
    VLong16() : VBigLong(16) {}
    explicit VLong16(const VValue& inValue) : VLong16() { CopyFrom(inValue); }
    VLong16(const VLong16&) = default;
};

} // namespace oldpack
