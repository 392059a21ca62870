// The arrays of values, one class for each kind of element. Strings and pictures are owned by their array; an element
// may have none.
#pragma once

#include "core/VArrayValue.h"

namespace oldpack {

// What arrays of plain numbers share: elements of T, read and written through every getter and setter of a value.
template <typename T>
class VArrayNumberOf : public VArrayValue {
public:
    explicit VArrayNumberOf(int32_t inCount = 0);
    VArrayNumberOf(const VArrayNumberOf& inOther);

    std::unique_ptr<VValue> Clone() const override;
    bool IsNumeric() const override { return true; }
    int32_t GetValueKind() const override { return kArrayValue + GetElementKind(); }
    int32_t GetElementKind() const override;
    bool GetBoolean(int32_t inIndex = -1) const override { return GetElement(inIndex) != 0; }
    int16_t GetWord(int32_t inIndex = -1) const override;
    int32_t GetLong(int32_t inIndex = -1) const override;
    int32_t GetHour(int32_t inIndex = -1) const override { return GetLong(inIndex); }
    double GetReal(int32_t inIndex = -1) const override { return GetElement(inIndex); }
    void GetValue(VValue& outTarget, int32_t inIndex = -1) const override;
    void CopyTo(VValue& outTarget, int32_t inIndex = -1) const override;
    void GetString(VString& outText, const VValue* inFormat = nullptr, int32_t inIndex = -1) const override;
    void FromBoolean(bool inValue, int32_t inIndex = -1) override { SetElement(inValue, inIndex); }
    void FromWord(int16_t inValue, int32_t inIndex = -1) override { SetElement(T(inValue), inIndex); }
    void FromLong(int32_t inValue, int32_t inIndex = -1) override { SetElement(T(inValue), inIndex); }
    void FromHour(int32_t inSeconds, int32_t inIndex = -1) override { SetElement(T(inSeconds), inIndex); }
    void FromReal(double inValue, int32_t inIndex = -1) override;
    void CopyFrom(const VValue& inSource, int32_t inIndex = -1) override;
    void FromString(const VValue& inText, int32_t inIndex = -1) override { FromValue(inText, inIndex); }
    void FromValue(const VValue& inSource, int32_t inIndex = -1) override;
    int32_t CompareTo(const VValue& inOther, int32_t inOptions = 0, int32_t inIndex = -1) const override;
    int32_t CompareElements(const void* inA, const void* inB) const override;
    int32_t FindValue(const VValue& inValue, int32_t inStart = 1, bool inForward = true, int32_t inMode = 0) const override;
    VResult ReadFromStream(VStream& inStream, intptr_t inParam = 0) override;
    VResult WriteToStream(VStream& inStream, intptr_t inParam = 0) const override;

    // Modes: -2 at least the value, -1 above, 0 equal, 1 below, 2 at most.
    int32_t Find(T inValue, int32_t inStart = 1, bool inForward = true, int32_t inMode = 0) const;
    T GetElement(int32_t inIndex) const; // 0 outside
    void SetElement(T inValue, int32_t inIndex);
    void FromElements(const T* inValues, int32_t inCount);
};

class VArrayWord : public VArrayNumberOf<int16_t> {
public:
    using VArrayNumberOf::VArrayNumberOf;
    std::unique_ptr<VValue> Clone() const override { return std::make_unique<VArrayWord>(*this); }
    void SetWord(int16_t inValue, int32_t inIndex) { SetElement(inValue, inIndex); }
    void FromWords(const int16_t* inValues, int32_t inCount) { FromElements(inValues, inCount); }
    int16_t GetMax() const; // -32768 for an empty array
};

class VArrayLong : public VArrayNumberOf<int32_t> {
public:
    using VArrayNumberOf::VArrayNumberOf;
    std::unique_ptr<VValue> Clone() const override { return std::make_unique<VArrayLong>(*this); }
    void SetLong(int32_t inValue, int32_t inIndex) { SetElement(inValue, inIndex); }
    void FromLongs(const int32_t* inValues, int32_t inCount) { FromElements(inValues, inCount); }
};

class VArrayReal : public VArrayNumberOf<double> {
public:
    using VArrayNumberOf::VArrayNumberOf;
    std::unique_ptr<VValue> Clone() const override { return std::make_unique<VArrayReal>(*this); }
    void FromReals(const double* inValues, int32_t inCount) { FromElements(inValues, inCount); }
};

class VArrayBoolean : public VArrayValue {
public:
    explicit VArrayBoolean(int32_t inCount = 0);
    VArrayBoolean(const VArrayBoolean& inOther);

    std::unique_ptr<VValue> Clone() const override { return std::make_unique<VArrayBoolean>(*this); }
    int32_t GetValueKind() const override { return kArrayValue + kBooleanValue; }
    int32_t GetElementKind() const override { return kBooleanValue; }
    void SetCount(int32_t inCount, bool inForce = false) override;
    void Sort(bool = false) override {}
    void Reverse() override {}
    void Reorder(std::span<const int32_t> inSources) override;
    void MoveElements(int32_t inFrom, int32_t inTo, int32_t inCount) override;
    bool GetBoolean(int32_t inIndex = -1) const override;
    int16_t GetWord(int32_t inIndex = -1) const override { return GetBoolean(inIndex); }
    int32_t GetLong(int32_t inIndex = -1) const override { return GetBoolean(inIndex); }
    int32_t GetHour(int32_t inIndex = -1) const override { return GetBoolean(inIndex); }
    double GetReal(int32_t inIndex = -1) const override { return GetBoolean(inIndex); }
    void GetValue(VValue& outTarget, int32_t inIndex = -1) const override { outTarget.FromLong(GetBoolean(inIndex)); }
    void CopyTo(VValue& outTarget, int32_t inIndex = -1) const override { outTarget.FromBoolean(GetBoolean(inIndex)); }
    void SetBoolean(bool inValue, int32_t inIndex);
    void FromBoolean(bool inValue, int32_t inIndex = -1) override { SetBoolean(inValue, inIndex); }
    void FromWord(int16_t inValue, int32_t inIndex = -1) override { SetBoolean(inValue != 0, inIndex); }
    void FromLong(int32_t inValue, int32_t inIndex = -1) override { SetBoolean(inValue != 0, inIndex); }
    void FromHour(int32_t inSeconds, int32_t inIndex = -1) override { SetBoolean(inSeconds != 0, inIndex); }
    void FromReal(double inValue, int32_t inIndex = -1) override { SetBoolean(inValue != 0, inIndex); }
    void CopyFrom(const VValue& inSource, int32_t inIndex = -1) override { SetBoolean(inSource.GetLong() != 0, inIndex); }
    void FromString(const VValue& inText, int32_t inIndex = -1) override { SetBoolean(inText.GetBoolean(), inIndex); }
    void FromValue(const VValue& inSource, int32_t inIndex = -1) override { SetBoolean(inSource.GetBoolean(), inIndex); }
    int32_t CompareTo(const VValue& inOther, int32_t inOptions = 0, int32_t inIndex = -1) const override;
    int32_t CompareElements(const void*, const void*) const override { return 0; }
    int32_t FindValue(const VValue& inValue, int32_t inStart = 1, bool inForward = true, int32_t inMode = 0) const override;
    int32_t Find(bool inValue, int32_t inStart = 1, bool inForward = true, int32_t inMode = 0) const;
    VResult ReadFromStream(VStream& inStream, intptr_t inParam = 0) override;
    VResult WriteToStream(VStream& inStream, intptr_t inParam = 0) const override;
};

class VArrayDate : public VArrayValue {
public:
    explicit VArrayDate(int32_t inCount = 0);
    VArrayDate(const VArrayDate& inOther);

    std::unique_ptr<VValue> Clone() const override { return std::make_unique<VArrayDate>(*this); }
    int32_t GetValueKind() const override { return kArrayValue + kDateValue; }
    int32_t GetElementKind() const override { return kDateValue; }
    VDateRecord GetDate(int32_t inIndex = -1) const override;
    void GetString(VString& outText, const VValue* inFormat = nullptr, int32_t inIndex = -1) const override;
    void CopyTo(VValue& outTarget, int32_t inIndex = -1) const override { outTarget.FromDate(GetDate(inIndex)); }
    void FromDate(const VDateRecord& inDate, int32_t inIndex = -1) override;
    void FromString(const VValue& inText, int32_t inIndex = -1) override { FromDate(inText.GetDate(), inIndex); }
    void FromValue(const VValue& inSource, int32_t inIndex = -1) override { FromDate(inSource.GetDate(), inIndex); }
    int32_t CompareTo(const VValue& inOther, int32_t inOptions = 0, int32_t inIndex = -1) const override;
    int32_t CompareElements(const void* inA, const void* inB) const override;
    int32_t FindValue(const VValue& inValue, int32_t inStart = 1, bool inForward = true, int32_t inMode = 0) const override;
    int32_t Find(const VDateRecord& inDate, int32_t inStart = 1, bool inForward = true, int32_t inMode = 0) const;
    VResult ReadFromStream(VStream& inStream, intptr_t inParam = 0) override;
    VResult WriteToStream(VStream& inStream, intptr_t inParam = 0) const override;
};

// Arrays of objects that they own.
class VArrayObject : public VArrayValue {
public:
    ~VArrayObject() override;
    void SetCount(int32_t inCount, bool inForce = false) override;
    void DuplicateElements() override;
    void DestroyElements(int32_t inFrom, int32_t inCount) override;

protected:
    VArrayObject();
    VArrayObject(const VArrayObject& inOther);

    VValue* GetObjectAt(int32_t inIndex) const;                          // null outside
    void SetObjectAt(std::unique_ptr<VValue> inObject, int32_t inIndex); // an object for an index outside is deleted
};

class VArrayString : public VArrayObject {
public:
    explicit VArrayString(int32_t inCount = 0);
    VArrayString(const VArrayString& inOther);

    std::unique_ptr<VValue> Clone() const override { return std::make_unique<VArrayString>(*this); }
    int32_t GetValueKind() const override { return kArrayValue + kStringValue; }
    int32_t GetElementKind() const override { return kStringValue; }

    VString* GetStringRef(int32_t inIndex) const { return static_cast<VString*>(GetObjectAt(inIndex)); }
    void SetStringAt(std::unique_ptr<VString> inText, int32_t inIndex) { SetObjectAt(std::move(inText), inIndex); }
    int32_t AdoptString(std::unique_ptr<VString> inText, bool inAll = false); // appends the object itself
    void FromStringListResource(VResourceFile& inFile, int16_t inID);

    bool GetBoolean(int32_t inIndex = -1) const override;
    int16_t GetWord(int32_t inIndex = -1) const override;
    int32_t GetLong(int32_t inIndex = -1) const override;
    int32_t GetHour(int32_t inIndex = -1) const override;
    double GetReal(int32_t inIndex = -1) const override { return GetLong(inIndex); }
    VDateRecord GetDate(int32_t inIndex = -1) const override;
    void GetValue(VValue& outTarget, int32_t inIndex = -1) const override { CopyTo(outTarget, inIndex); }
    void CopyTo(VValue& outTarget, int32_t inIndex = -1) const override;
    void GetString(VString& outText, const VValue* inFormat = nullptr, int32_t inIndex = -1) const override;
    void FromBoolean(bool inValue, int32_t inIndex = -1) override;
    void FromWord(int16_t inValue, int32_t inIndex = -1) override;
    void FromLong(int32_t inValue, int32_t inIndex = -1) override;
    void FromHour(int32_t inSeconds, int32_t inIndex = -1) override;
    void FromReal(double inValue, int32_t inIndex = -1) override;
    void CopyFrom(const VValue& inSource, int32_t inIndex = -1) override;
    void FromDate(const VDateRecord& inDate, int32_t inIndex = -1) override;
    void FromString(const VValue& inText, int32_t inIndex = -1) override;
    void FromValue(const VValue& inSource, int32_t inIndex = -1) override;
    int32_t CompareTo(const VValue& inOther, int32_t inOptions = 0, int32_t inIndex = -1) const override;
    int32_t CompareElements(const void* inA, const void* inB) const override;
    int32_t FindValue(const VValue& inValue, int32_t inStart = 1, bool inForward = true, int32_t inMode = 0) const override;
    // Modes: -2 at most the text, -1 below, 0 equal, 1 above, 2 at least.
    int32_t Find(const VString& inText, int32_t inStart = 1, bool inForward = true, int32_t inMode = 0) const;
    VResult ReadFromStream(VStream& inStream, intptr_t inParam = 0) override;
    VResult WriteToStream(VStream& inStream, intptr_t inParam = 0) const override;
};

class VArrayImage : public VArrayObject {
public:
    explicit VArrayImage(int32_t inCount = 0);
    VArrayImage(const VArrayImage& inOther);

    std::unique_ptr<VValue> Clone() const override { return std::make_unique<VArrayImage>(*this); }
    bool IsSortable() const override { return false; }
    int32_t GetValueKind() const override { return kArrayValue + kImageValue; }
    int32_t GetElementKind() const override { return kImageValue; }

    VValue* GetImageRef(int32_t inIndex) const { return GetObjectAt(inIndex); }
    void SetImageAt(std::unique_ptr<VValue> inImage, int32_t inIndex) { SetObjectAt(std::move(inImage), inIndex); }

    void CopyTo(VValue& outTarget, int32_t inIndex = -1) const override;
    void FromValue(const VValue& inSource, int32_t inIndex = -1) override;
    int32_t CompareTo(const VValue&, int32_t = 0, int32_t = -1) const override { return kNotComparable; }
    int32_t CompareElements(const void*, const void*) const override { return kNotComparable; }
    int32_t FindValue(const VValue&, int32_t = 1, bool = true, int32_t = 0) const override { return -1; }
};

} // namespace oldpack
