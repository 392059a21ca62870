// Values that the host bridge carries whole: they convert to nothing, have no order and no stored form.
#pragma once

#include "Interface/QoHost.h"
#include "Platform/Memory.h"
#include "core/VValue.h"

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

// A pointer of the host's language, to a variable or a field.
class VPointer : public VValueSingle {
public:
    explicit VPointer(const QoPointerRecord& inRecord) : fRecord(inRecord) {}

    platform::Handle ToNewHandle() const { return platform::NewHandle(&fRecord, sizeof fRecord); }
    virtual int32_t GetPointerKind() const {
        if (fRecord.nameLength) return 1;
        if (!fRecord.table) return 0;
        return fRecord.field ? 3 : 2;
    }

    std::unique_ptr<VValue> Clone() const override { return std::make_unique<VPointer>(*this); }
    bool IsSortable() const override { return false; }
    int32_t GetValueKind() const override { return kPointerValue; }
    int32_t CompareTo(const VValue&, int32_t = 0, int32_t = -1) const override { return kNotComparable; }

private:
    QoPointerRecord fRecord;
};

} // namespace oldpack
