// Booleans, integers, reals, times of day and dates as values. Each kind comes twice: VLongInMem works on a variable
// that belongs to someone else, VLong holds its own; they behave alike. A value without a variable (null) reads as 0
// and drops what is set.
//
// A number answers every getter and takes every setter of a number: integers keep their low bits, reals are cut towards
// zero and stop at the limits. Setting a value makes it not null.
#pragma once

#include "core/VValue.h"

namespace oldpack {

// Gives a value of either kind above a variable of its own.
template <typename InMem>
class VOwned : public InMem {
public:
    using Storage = typename InMem::Storage;

    explicit VOwned(const Storage& inValue = {}) : InMem(&fStorage, false), fStorage(inValue) {}
    VOwned(const VOwned& inOther) : VOwned(inOther.fStorage) { this->fNull = inOther.fNull; }
    VOwned& operator=(const VOwned& inOther) {
        fStorage = inOther.fStorage;
        this->fNull = inOther.fNull;
        return *this;
    }

private:
    Storage fStorage;
};

template <typename T, VValueKind kKind>
class VNumberInMem : public VValueSingle {
public:
    using Storage = T;

    explicit VNumberInMem(T* inVariable, bool inClear = false) : fData(inVariable) {
        if (inClear) Set(0);
    }

    std::unique_ptr<VValue> Clone() const override { return std::make_unique<VOwned<VNumberInMem>>(Value()); }
    bool IsSortable() const override { return true; }
    bool IsNumeric() const override { return kKind != kBooleanValue && kKind != kHourValue; }
    void Clear(int32_t inIndex = -1) override { Take(0); }
    int32_t GetValueKind() const override { return kKind; }

    bool GetBoolean(int32_t inIndex = -1) const override; // a time is never true
    int16_t GetWord(int32_t inIndex = -1) const override;
    int32_t GetLong(int32_t inIndex = -1) const override;
    int64_t GetLong8(int32_t inIndex = -1) const override;
    int32_t GetHour(int32_t inIndex = -1) const override { return GetLong(); }
    double GetReal(int32_t inIndex = -1) const override { return double(Value()); }
    void GetValue(VValue& outTarget, int32_t inIndex = -1) const override;
    void GetString(VString& outText, const VValue* inFormat = nullptr, int32_t inIndex = -1) const override;
    void CopyTo(VValue& outTarget, int32_t inIndex = -1) const override;

    void FromBoolean(bool inValue, int32_t inIndex = -1) override;
    void FromWord(int16_t inValue, int32_t inIndex = -1) override { Take(T(inValue)); }
    void FromLong(int32_t inValue, int32_t inIndex = -1) override { Take(T(inValue)); }
    void FromLong8(int64_t inValue, int32_t inIndex = -1) override { Take(T(inValue)); }
    void FromHour(int32_t inSeconds, int32_t inIndex = -1) override { Take(T(inSeconds)); }
    void FromReal(double inValue, int32_t inIndex = -1) override;
    void CopyFrom(const VValue& inSource, int32_t inIndex = -1) override;
    void FromString(const VValue& inText, int32_t inIndex = -1) override;
    void FromValue(const VValue& inSource, int32_t inIndex = -1) override;

    int32_t CompareTo(const VValue& inOther, int32_t inOptions = 0, int32_t inIndex = -1) const override;
    const void* LoadFromPtr(const void* inBytes, int32_t inIndex = -1) override;
    void* WriteToPtr(void* outBytes, int32_t inIndex = -1) const override;
    uint32_t GetSpace(int32_t inIndex = -1) const override { return sizeof(T); }
    VResult ReadFromStream(VStream& inStream, intptr_t inParam = 0) override;
    VResult WriteToStream(VStream& inStream, intptr_t inParam = 0) const override;

protected:
    T Value() const { return fData ? *fData : T(0); }
    void Set(T inValue) {
        if (fData) *fData = inValue;
    }

private:
    void Take(T inValue) { Set(inValue), SetNull(false); }

    T* fData;
};

using VBoolInMem = VNumberInMem<bool, kBooleanValue>;
using VWordInMem = VNumberInMem<int16_t, kWordValue>;
using VLongInMem = VNumberInMem<int32_t, kLongValue>;
using VLong8InMem = VNumberInMem<int64_t, kLong8Value>;
using VRealInMem = VNumberInMem<double, kRealValue>;

using VBoolean = VOwned<VBoolInMem>;
using VWord = VOwned<VWordInMem>;
using VLong = VOwned<VLongInMem>;
using VLong8 = VOwned<VLong8InMem>;
using VReal = VOwned<VRealInMem>;

// A time of day, in seconds since midnight.
class VHourInMem : public VNumberInMem<int32_t, kHourValue> {
public:
    using VNumberInMem::VNumberInMem;

    std::unique_ptr<VValue> Clone() const override;
    void FromNow();

    // Each replaces one part and keeps the two others.
    void SetHours(int32_t inHours);
    void SetMinutes(int32_t inMinutes);
    void SetSeconds(int32_t inSeconds);
};

class VHour : public VOwned<VHourInMem> {
public:
    using VOwned::VOwned;
    void FromString(const VValue& inText, int32_t inIndex = -1) override; // as the host reads times
};

// A date. Days and months that are out of range are carried over: 32 January becomes 1 February, day 0 the last day of
// the month before.
class VDateInMem : public VValueSingle {
public:
    using Storage = VDateRecord;

    explicit VDateInMem(VDateRecord* inVariable, bool inClear = false) : fData(inVariable) {
        if (inClear) Set({});
    }

    std::unique_ptr<VValue> Clone() const override;
    bool IsSortable() const override { return true; }
    void Clear(int32_t inIndex = -1) override { Set({}), SetNull(false); }
    int32_t GetValueKind() const override { return kDateValue; }

    VDateRecord GetDate(int32_t inIndex = -1) const override { return fData ? *fData : VDateRecord(); }
    void GetValue(VValue& outTarget, int32_t inIndex = -1) const override { outTarget.FromValue(*this); }
    void GetString(VString& outText, const VValue* inFormat = nullptr, int32_t inIndex = -1) const override;
    void CopyTo(VValue& outTarget, int32_t inIndex = -1) const override { outTarget.FromDate(GetDate()); }

    void FromDate(const VDateRecord& inDate, int32_t inIndex = -1) override;
    void FromString(const VValue& inText, int32_t inIndex = -1) override;
    void FromValue(const VValue& inSource, int32_t inIndex = -1) override;
    void FromToday();

    int32_t CompareTo(const VValue& inOther, int32_t inOptions = 0, int32_t inIndex = -1) const override;
    int32_t CompareDate(const VDateRecord& inOther) const;
    const void* LoadFromPtr(const void* inBytes, int32_t inIndex = -1) override;
    void* WriteToPtr(void* outBytes, int32_t inIndex = -1) const override;
    uint32_t GetSpace(int32_t inIndex = -1) const override { return sizeof(VDateRecord); }
    VResult ReadFromStream(VStream& inStream, intptr_t inParam = 0) override;
    VResult WriteToStream(VStream& inStream, intptr_t inParam = 0) const override;

private:
    void Set(const VDateRecord& inDate) {
        if (fData) *fData = inDate;
    }

    VDateRecord* fData;
};

using VDate = VOwned<VDateInMem>;

} // namespace oldpack
