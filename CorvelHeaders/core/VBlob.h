// Values that the host bridge carries whole: they convert to nothing, have no order and no stored form.
#pragma once

#include "Platform/Memory.h"
#include "core/VValue.h"

#include <array>
#include <cstring>
#include <span>
#include <vector>

namespace oldpack {

// A run of bytes.
class VBlob : public VValueSingle {
public:
    VBlob() = default;
    VBlob(const void* inData, uint32_t inSize)
        : fBytes(static_cast<const uint8_t*>(inData), static_cast<const uint8_t*>(inData) + inSize) {}

    std::span<const uint8_t> GetBytes() const { return fBytes; }

    std::unique_ptr<VValue> Clone() const override { return std::make_unique<VBlob>(*this); }
    bool IsSortable() const override { return false; }
    int32_t GetValueKind() const override { return kBlobValue; }
    int32_t CompareTo(const VValue&, int32_t = 0, int32_t = -1) const override { return kNotComparable; }

private:
    std::vector<uint8_t> fBytes;
};

// A pointer of the host's language: a record whose layout is the host's.
class VPointer : public VValueSingle {
public:
    using Record = std::array<uint8_t, 42>;

    explicit VPointer(const Record& inRecord) : fRecord(inRecord) {}

    platform::Handle ToNewHandle() const { return platform::NewHandle(fRecord.data(), fRecord.size()); }
    virtual int32_t GetPointerKind() const {
        if (fRecord[0]) return 1;
        if (!NumberAt(4)) return 0;
        return NumberAt(2) ? 3 : 2;
    }

    std::unique_ptr<VValue> Clone() const override { return std::make_unique<VPointer>(*this); }
    bool IsSortable() const override { return false; }
    int32_t GetValueKind() const override { return kPointerValue; }
    int32_t CompareTo(const VValue&, int32_t = 0, int32_t = -1) const override { return kNotComparable; }

private:
    int16_t NumberAt(size_t inOffset) const {
        int16_t number;
        std::memcpy(&number, &fRecord[inOffset], sizeof number);
        return number;
    }

    Record fRecord;
};

} // namespace oldpack
