// The typed value: numbers, times, dates, strings, pictures, and the lists and arrays of them share one interface of
// conversions, comparison, null handling and stored form.
#pragma once

#include "core/VObject.h"

#include <compare>
#include <memory>
#include <tuple>

namespace oldpack {

class VString;

enum VValueKind : int32_t {
    kEmptyValue = 0, // and every list
    kBooleanValue = 1,
    kWordValue = 2,
    kLongValue = 3,
    kBigLongValue = 4,
    kRealValue = 5,
    kHourValue = 6,
    kDateValue = 7,
    kStringValue = 8,
    kBlobValue = 9,
    kImageValue = 10,
    kLong8Value = 12,
    kPointerValue = 13,
    kArrayValue = 99, // plus the kind of its elements
};

struct VDateRecord {
    int16_t day = 0, month = 0, year = 0;
    bool operator==(const VDateRecord&) const = default;
    auto operator<=>(const VDateRecord& inOther) const {
        return std::tie(year, month, day) <=> std::tie(inOther.year, inOther.month, inOther.day);
    }
};

constexpr int32_t kNotComparable = -1000;

// The last argument of most operations is the index of an element: arrays read it (-1 is their current element),
// single values don't.
class VValue : public VObject {
public:
    static constexpr VCode kTag = "VVAL"_code; // given to WriteToStream, puts the value's kind before it

    virtual std::unique_ptr<VValue> Clone() const = 0;
    virtual bool IsSortable() const = 0;
    virtual bool IsArray() const { return false; }
    virtual bool IsNumeric() const { return false; }
    virtual void Touch(bool inTouched, int32_t inIndex = -1) {}
    virtual bool IsTouched() const { return false; }

    // Being null says nothing of the bytes: they stay.
    virtual void SetNull(bool inNull, int32_t inIndex = -1) { fNull = inNull, Touch(true, inIndex); }
    virtual bool IsNull(int32_t inIndex = -1) const { return fNull; }
    virtual void Clear(int32_t inIndex = -1) {}
    virtual int32_t GetValueKind() const = 0;

    virtual bool GetBoolean(int32_t inIndex = -1) const { return false; }
    virtual int16_t GetWord(int32_t inIndex = -1) const { return 0; }
    virtual int32_t GetLong(int32_t inIndex = -1) const { return 0; }
    virtual int64_t GetLong8(int32_t inIndex = -1) const { return 0; }
    virtual int32_t GetHour(int32_t inIndex = -1) const { return 0; } // seconds since midnight
    virtual double GetReal(int32_t inIndex = -1) const { return 0; }
    virtual void GetValue(VValue& outTarget, int32_t inIndex = -1) const { outTarget.FromValue(*this); }
    virtual VDateRecord GetDate(int32_t inIndex = -1) const { return {}; }
    virtual void GetString(VString& outText, const VValue* inFormat = nullptr, int32_t inIndex = -1) const;
    virtual void CopyTo(VValue& outTarget, int32_t inIndex = -1) const { outTarget.Clear(); }

    virtual void FromBoolean(bool inValue, int32_t inIndex = -1) {}
    virtual void FromWord(int16_t inValue, int32_t inIndex = -1) {}
    virtual void FromLong(int32_t inValue, int32_t inIndex = -1) {}
    virtual void FromLong8(int64_t inValue, int32_t inIndex = -1) {}
    virtual void FromHour(int32_t inSeconds, int32_t inIndex = -1) {}
    virtual void FromReal(double inValue, int32_t inIndex = -1) {}
    virtual void CopyFrom(const VValue& inSource, int32_t inIndex = -1) {}
    virtual void FromDate(const VDateRecord& inDate, int32_t inIndex = -1) {}
    virtual void FromString(const VValue& inText, int32_t inIndex = -1) {}
    virtual void FromValue(const VValue& inSource, int32_t inIndex = -1) {}

    // 1, 0, -1, or kNotComparable. Only strings read the option: 0 ignores case and marks, anything else does not.
    virtual int32_t CompareTo(const VValue& inOther, int32_t inOptions = 0, int32_t inIndex = -1) const = 0;

    // The raw form, for use within the process: the bytes as they lie in memory.
    virtual const void* LoadFromPtr(const void* inBytes, int32_t inIndex = -1) { return inBytes; }
    virtual void* WriteToPtr(void* outBytes, int32_t inIndex = -1) const { return outBytes; }
    virtual uint32_t GetSpace(int32_t inIndex = -1) const { return 0; }

protected:
    void PutKind(VStream& inStream, intptr_t inParam) const; // the kind's code, when inParam is the tag

    bool fNull = false;
};

class VValueSingle : public VValue {};

class VEmpty : public VValueSingle {
public:
    VEmpty() { fNull = true; }
    std::unique_ptr<VValue> Clone() const override { return std::make_unique<VEmpty>(); }
    bool IsSortable() const override { return false; }
    void SetNull(bool, int32_t = -1) override {}
    int32_t GetValueKind() const override { return kEmptyValue; }
    int32_t CompareTo(const VValue&, int32_t = 0, int32_t = -1) const override { return kNotComparable; }
    VResult ReadFromStream(VStream& inStream, intptr_t inParam = 0) override;
    VResult WriteToStream(VStream& inStream, intptr_t inParam = 0) const override;
};

// Pictures come from the graphics part of the library, which says here how a new one of a kind is made.
using VImageValueFactory = std::unique_ptr<VValue> (*)(int32_t inImageKind);
void SetImageValueFactory(VImageValueFactory inFactory);

} // namespace oldpack
