// The arrays of values, one class for each kind of element. Strings and pictures are owned by their array; an element
// may have none.
#pragma once

#include "core/VArrayValue.h"
#include "core/VString.h"

#include <algorithm>
#include <new>
#include <stdexcept>

namespace oldpack {

// Stores the elements of value arrays in a std::vector and gives each kind of element its
// conversions. VArrayOf supplies the storage steps that VArrayValue asks for, inserting,
// destroying and reordering by offsets from 0, whereas the getters and setters count from 1. The
// classes built on it turn a call for a boolean, number, date or text into a read or write of one
// element. Copying goes through CopyElement, since owned objects cannot be shared between two
// arrays. Insertion reports a lack of memory as false; copying and reordering let the exception
// out.
class VResourceFile;

// Serves elements that can be copied by plain assignment: numbers, flags and dates. For owned
// objects the two overloads below are chosen, as an ordinary function is preferred to an equally
// good template; this one would not compile for a unique_ptr.
template <typename T>
T CopyElement(const T& inElement) {
    return inElement;
}
// Must accept null, because DuplicateElements also passes on elements that have no text.
std::unique_ptr<VString> CopyElement(const std::unique_ptr<VString>& inText);
std::unique_ptr<VValue> CopyElement(const std::unique_ptr<VValue>& inImage);

// Where the elements lie.
template <typename T>
class VArrayOf : public VArrayValue {
public:
    int32_t GetCount() const override { return int32_t(fElements.size()); }
    // Offset 0 here is index 1 elsewhere. Inserting, deleting or reordering invalidates iterators
    // into it.
    const std::vector<T>& GetElements() const { return fElements; }
    void Assign(const VArrayOf& inSource); // its elements and its current one

protected:
    // During this call virtual functions stop at VArrayOf: its own InsertElements is reached, but
    // CompareElements is still pure, so nothing may sort here.
    explicit VArrayOf(int32_t inCount) { SetCount(inCount); }
    // The base is built before fElements exists, so it can learn the count from inOther only, not
    // from the new array. The elements are duplicated one by one because a vector of unique_ptr
    // has no copy.
    VArrayOf(const VArrayOf& inOther) : VArrayValue(inOther), fElements(DuplicateElements(inOther)) {}

    bool InsertElements(int32_t inAt, int32_t inCount) override;
    void DestroyElements(int32_t inAt, int32_t inCount) override;
    void Reorder(std::span<const int32_t> inSources) override;

    // Its size is the count of the array; no other counter has to be kept in step. Derived classes
    // that change it directly bypass sorting.
    std::vector<T> fElements;

private:
    static std::vector<T> DuplicateElements(const VArrayOf& inSource);
};

// Plain numbers, read and written through every getter and setter of a value.
template <typename T>
class VArrayNumberOf : public VArrayOf<T> {
public:
    bool IsNumeric() const override { return true; }
    int32_t GetElementKind() const override;
    // Tests the element itself and not its whole number, so 0.5 in an array of reals is true.
    bool GetBoolean(int32_t inIndex = -1) const override { return GetElement(inIndex) != 0; }
    // Keeps the low 16 bits of a larger number: 70000 is read as 70000 - 65536 = 4464.
    int16_t GetWord(int32_t inIndex = -1) const override { return int16_t(GetLong(inIndex)); }
    int32_t GetLong(int32_t inIndex = -1) const override;
    int32_t GetHour(int32_t inIndex = -1) const override { return GetLong(inIndex); }
    double GetReal(int32_t inIndex = -1) const override { return GetElement(inIndex); }
    void GetValue(VValue& outTarget, int32_t inIndex = -1) const override;
    void CopyTo(VValue& outTarget, int32_t inIndex = -1) const override;
    void GetString(VString& outText, const VValue* inFormat = nullptr, int32_t inIndex = -1) const override;
    void FromBoolean(bool inValue, int32_t inIndex = -1) override { SetElement(inValue, inIndex); }
    void FromWord(int16_t inValue, int32_t inIndex = -1) override { SetElement(T(inValue), inIndex); }
    // Converts to the type of the element without a range check. An array of words keeps the low
    // 16 bits, so 70000 is stored as 4464; longs and reals hold each int32_t exactly.
    void FromLong(int32_t inValue, int32_t inIndex = -1) override { SetElement(T(inValue), inIndex); }
    void FromHour(int32_t inSeconds, int32_t inIndex = -1) override { SetElement(T(inSeconds), inIndex); }
    void FromReal(double inValue, int32_t inIndex = -1) override;
    void CopyFrom(const VValue& inSource, int32_t inIndex = -1) override;
    void FromString(const VValue& inText, int32_t inIndex = -1) override { FromValue(inText, inIndex); }
    void FromValue(const VValue& inSource, int32_t inIndex = -1) override;
    int32_t CompareTo(const VValue& inOther, int32_t inOptions = 0, int32_t inIndex = -1) const override;
    int32_t FindValue(const VValue& inValue, int32_t inStart = 1, bool inForward = true,
                      int32_t inMode = 0) const override;
    int32_t Find(T inValue, int32_t inStart = 1, bool inForward = true, int32_t inMode = 0) const;
    VResult ReadFromStream(VStream& inStream, intptr_t inParam = 0) override;
    VResult WriteToStream(VStream& inStream, intptr_t inParam = 0) const override;

protected:
    using VArrayOf<T>::VArrayOf;

    T GetElement(int32_t inIndex) const;
    void SetElement(T inValue, int32_t inIndex);
    // The caller vouches that inCount values can be read at inValues; a bare pointer carries no
    // length.
    void FromElements(const T* inValues, int32_t inCount);
    int32_t CompareElements(int32_t inA, int32_t inB) const override;
};

class VArrayWord : public VArrayNumberOf<int16_t> {
public:
    explicit VArrayWord(int32_t inCount = 0) : VArrayNumberOf(inCount) {}
    // Uses the copy constructor, so the clone stands in no group and has its last element as the
    // current one, whatever the source had.
    std::unique_ptr<VValue> Clone() const override { return std::make_unique<VArrayWord>(*this); }
    // Unlike FromWord it has no default index, so the element must be named.
    void SetWord(int16_t inValue, int32_t inIndex) { SetElement(inValue, inIndex); }
    void FromWords(const int16_t* inValues, int32_t inCount) { FromElements(inValues, inCount); }
    int16_t GetMax() const; // -32768 for an empty array
};

class VArrayLong : public VArrayNumberOf<int32_t> {
public:
    explicit VArrayLong(int32_t inCount = 0) : VArrayNumberOf(inCount) {}
    std::unique_ptr<VValue> Clone() const override { return std::make_unique<VArrayLong>(*this); }
    void SetLong(int32_t inValue, int32_t inIndex) { SetElement(inValue, inIndex); }
    void FromLongs(const int32_t* inValues, int32_t inCount) { FromElements(inValues, inCount); }
};

class VArrayReal : public VArrayNumberOf<double> {
public:
    explicit VArrayReal(int32_t inCount = 0) : VArrayNumberOf(inCount) {}
    std::unique_ptr<VValue> Clone() const override { return std::make_unique<VArrayReal>(*this); }
    void FromReals(const double* inValues, int32_t inCount) { FromElements(inValues, inCount); }
};

// std::vector<bool> packs its flags, so there is no reference or pointer to a single one; they are
// read and written by value. The numeric getters answer 0 or 1.
class VArrayBoolean : public VArrayOf<bool> {
public:
    explicit VArrayBoolean(int32_t inCount = 0) : VArrayOf(inCount) {}
    std::unique_ptr<VValue> Clone() const override { return std::make_unique<VArrayBoolean>(*this); }
    int32_t GetElementKind() const override { return kBooleanValue; }
    void Reverse() override {} // flags are in no order that sorting or reversing could change
    bool GetBoolean(int32_t inIndex = -1) const override;
    int16_t GetWord(int32_t inIndex = -1) const override { return GetBoolean(inIndex); }
    int32_t GetLong(int32_t inIndex = -1) const override { return GetBoolean(inIndex); }
    int32_t GetHour(int32_t inIndex = -1) const override { return GetBoolean(inIndex); }
    double GetReal(int32_t inIndex = -1) const override { return GetBoolean(inIndex); }
    // Hands the flag over as the number 0 or 1, whereas CopyTo hands it over as a boolean. A
    // target that tells the two apart ends up with different contents.
    void GetValue(VValue& outTarget, int32_t inIndex = -1) const override { outTarget.FromLong(GetBoolean(inIndex)); }
    void CopyTo(VValue& outTarget, int32_t inIndex = -1) const override { outTarget.FromBoolean(GetBoolean(inIndex)); }
    // The other setters of this class all end here, after reducing their value to a flag.
    void SetBoolean(bool inValue, int32_t inIndex);
    void FromBoolean(bool inValue, int32_t inIndex = -1) override { SetBoolean(inValue, inIndex); }
    void FromWord(int16_t inValue, int32_t inIndex = -1) override { SetBoolean(inValue != 0, inIndex); }
    void FromLong(int32_t inValue, int32_t inIndex = -1) override { SetBoolean(inValue != 0, inIndex); }
    void FromHour(int32_t inSeconds, int32_t inIndex = -1) override { SetBoolean(inSeconds != 0, inIndex); }
    // Compares before any rounding, so 0.25 gives true.
    void FromReal(double inValue, int32_t inIndex = -1) override { SetBoolean(inValue != 0, inIndex); }
    // Asks the source for its number, while FromValue asks for its boolean. The results differ for
    // a source whose two getters disagree.
    void CopyFrom(const VValue& inSource, int32_t inIndex = -1) override {
        SetBoolean(inSource.GetLong() != 0, inIndex);
    }
    void FromString(const VValue& inText, int32_t inIndex = -1) override { SetBoolean(inText.GetBoolean(), inIndex); }
    void FromValue(const VValue& inSource, int32_t inIndex = -1) override {
        SetBoolean(inSource.GetBoolean(), inIndex);
    }
    int32_t CompareTo(const VValue& inOther, int32_t inOptions = 0, int32_t inIndex = -1) const override;
    int32_t FindValue(const VValue& inValue, int32_t inStart = 1, bool inForward = true,
                      int32_t inMode = 0) const override;
    // Has no mode, unlike the Find of the other arrays: it looks for equal flags only.
    int32_t Find(bool inValue, int32_t inStart = 1, bool inForward = true) const;
    VResult ReadFromStream(VStream& inStream, intptr_t inParam = 0) override;
    VResult WriteToStream(VStream& inStream, intptr_t inParam = 0) const override;

protected:
    // All flags count as equal, so sorting this array leaves them in place. Reorder is not
    // overridden, however: the flags still move along when another array of the group is sorted.
    int32_t CompareElements(int32_t, int32_t) const override { return 0; }
};

// Texts and other values are written by asking them for their date and passing it to FromDate, so
// a change to how a date is stored belongs there.
class VArrayDate : public VArrayOf<VDateRecord> {
public:
    explicit VArrayDate(int32_t inCount = 0) : VArrayOf(inCount) {}
    std::unique_ptr<VValue> Clone() const override { return std::make_unique<VArrayDate>(*this); }
    int32_t GetElementKind() const override { return kDateValue; }
    VDateRecord GetDate(int32_t inIndex = -1) const override;
    void GetString(VString& outText, const VValue* inFormat = nullptr, int32_t inIndex = -1) const override;
    void CopyTo(VValue& outTarget, int32_t inIndex = -1) const override { outTarget.FromDate(GetDate(inIndex)); }
    void FromDate(const VDateRecord& inDate, int32_t inIndex = -1) override;
    void FromString(const VValue& inText, int32_t inIndex = -1) override { FromDate(inText.GetDate(), inIndex); }
    void FromValue(const VValue& inSource, int32_t inIndex = -1) override { FromDate(inSource.GetDate(), inIndex); }
    int32_t CompareTo(const VValue& inOther, int32_t inOptions = 0, int32_t inIndex = -1) const override;
    int32_t FindValue(const VValue& inValue, int32_t inStart = 1, bool inForward = true,
                      int32_t inMode = 0) const override;
    int32_t Find(const VDateRecord& inDate, int32_t inStart = 1, bool inForward = true, int32_t inMode = 0) const;
    VResult ReadFromStream(VStream& inStream, intptr_t inParam = 0) override;
    VResult WriteToStream(VStream& inStream, intptr_t inParam = 0) const override;

protected:
    int32_t CompareElements(int32_t inA, int32_t inB) const override;
};

// An element without a text is a null pointer, as are those that SetCount and Insert create; code
// that walks over fElements must check for it.
class VArrayString : public VArrayOf<std::unique_ptr<VString>> {
public:
    explicit VArrayString(int32_t inCount = 0) : VArrayOf(inCount) {}
    std::unique_ptr<VValue> Clone() const override { return std::make_unique<VArrayString>(*this); }
    int32_t GetElementKind() const override { return kStringValue; }

    // The pointer survives insertions and sorting, which move only the unique_ptr and not the
    // string. It dangles once the element is deleted or its object replaced, as by Assign.
    VString* GetStringRef(int32_t inIndex) const; // still the array's; null when there is none
    // The caller gives up the text in any case, even when the index lies outside the array.
    void SetStringAt(std::unique_ptr<VString> inText, int32_t inIndex);
    int32_t AdoptString(std::unique_ptr<VString> inText, bool inAll = false); // appends the object itself
    void FromStringListResource(VResourceFile& inFile, int16_t inID);

    bool GetBoolean(int32_t inIndex = -1) const override;
    int16_t GetWord(int32_t inIndex = -1) const override;
    int32_t GetLong(int32_t inIndex = -1) const override;
    int32_t GetHour(int32_t inIndex = -1) const override;
    // Goes through the whole number, so a fraction in the text is not returned.
    double GetReal(int32_t inIndex = -1) const override { return GetLong(inIndex); }
    VDateRecord GetDate(int32_t inIndex = -1) const override;
    void GetValue(VValue& outTarget, int32_t inIndex = -1) const override { CopyTo(outTarget, inIndex); }
    void CopyTo(VValue& outTarget, int32_t inIndex = -1) const override;
    void GetString(VString& outText, const VValue* inFormat = nullptr, int32_t inIndex = -1) const override;
    // An array that keeps itself sorted sorts anew after FromString, and after a number that replaces a text.
    void FromBoolean(bool inValue, int32_t inIndex = -1) override;
    void FromWord(int16_t inValue, int32_t inIndex = -1) override { FromLong(inValue, inIndex); }
    void FromLong(int32_t inValue, int32_t inIndex = -1) override;
    void FromHour(int32_t inSeconds, int32_t inIndex = -1) override;
    void FromReal(double inValue, int32_t inIndex = -1) override;
    void CopyFrom(const VValue& inSource, int32_t inIndex = -1) override;
    void FromDate(const VDateRecord& inDate, int32_t inIndex = -1) override;
    void FromString(const VValue& inText, int32_t inIndex = -1) override;
    void FromValue(const VValue& inSource, int32_t inIndex = -1) override;
    int32_t CompareTo(const VValue& inOther, int32_t inOptions = 0, int32_t inIndex = -1) const override;
    int32_t FindValue(const VValue& inValue, int32_t inStart = 1, bool inForward = true,
                      int32_t inMode = 0) const override;
    int32_t Find(const VString& inText, int32_t inStart = 1, bool inForward = true, int32_t inMode = 0) const;
    VResult ReadFromStream(VStream& inStream, intptr_t inParam = 0) override;
    VResult WriteToStream(VStream& inStream, intptr_t inParam = 0) const override;

protected:
    int32_t CompareElements(int32_t inA, int32_t inB) const override;

private:
    // Hands the element's text, a new one when it had none, to inSet, and says whether it had one.
    template <typename Set>
    bool Change(int32_t inIndex, Set inSet);
};

// Holds pictures as values of any class, each owned by its element. They have no order: sorting,
// comparing and finding are all answered with a refusal, so a picture can be reached by index
// only.
class VArrayImage : public VArrayOf<std::unique_ptr<VValue>> {
public:
    explicit VArrayImage(int32_t inCount = 0) : VArrayOf(inCount) {}
    std::unique_ptr<VValue> Clone() const override { return std::make_unique<VArrayImage>(*this); }
    bool IsSortable() const override { return false; }
    int32_t GetElementKind() const override { return kImageValue; }

    // Remains the property of the array: the caller must not delete it, nor keep it after the
    // element is deleted or replaced.
    VValue* GetImageRef(int32_t inIndex) const;
    void SetImageAt(std::unique_ptr<VValue> inImage, int32_t inIndex);

    void CopyTo(VValue& outTarget, int32_t inIndex = -1) const override;
    void FromValue(const VValue& inSource, int32_t inIndex = -1) override;
    int32_t CompareTo(const VValue&, int32_t = 0, int32_t = -1) const override { return kNotComparable; }
    // Gives the answer that the other arrays give when nothing is found, without looking at the
    // elements.
    int32_t FindValue(const VValue&, int32_t = 1, bool = true, int32_t = 0) const override { return -1; }

protected:
    int32_t CompareElements(int32_t, int32_t) const override { return kNotComparable; }
};

// Keeps the order and the count, so an index means the same element in the copy.
template <typename T>
std::vector<T> VArrayOf<T>::DuplicateElements(const VArrayOf& inSource) {
    std::vector<T> elements;
    elements.reserve(inSource.fElements.size());
    for (const T& element : inSource.fElements) elements.push_back(CopyElement(element));
    return elements;
}

// Replaces the contents only. Neither the group nor the setting for keeping sorted is touched, and
// nothing is sorted here, so the elements stand in the order of the source.
template <typename T>
void VArrayOf<T>::Assign(const VArrayOf& inSource) {
    // Without this, an array assigned to itself would swap its owned objects for copies, and
    // pointers from GetStringRef would dangle.
    if (&inSource == this) return;
    // The duplicate is complete before the old elements go, so an exception while copying leaves
    // the array as it was.
    fElements = DuplicateElements(inSource);
    // Follows the new elements, because the index belongs to them and may exceed the old count.
    SetCurrent(inSource.GetCurrent());
}

// Expects inAt between 0 and the count, and inCount not negative; neither is checked. The try
// covers the whole body, and false means that the array is unchanged.
template <typename T>
bool VArrayOf<T>::InsertElements(int32_t inAt, int32_t inCount) try {
    // New elements are appended first, as 0, false or null. If this throws, the vector keeps its
    // old contents; the rotation after it needs no memory.
    fElements.resize(fElements.size() + inCount);
    // Moves the new elements from the end to their place. With a b c, inAt 1 and inCount 2, the
    // vector is a b c 0 0 and becomes a 0 0 b c.
    std::rotate(fElements.begin() + inAt, fElements.end() - inCount, fElements.end());
    return true;
} catch (const std::bad_alloc&) {
    return false;
} catch (const std::length_error&) {
    // Thrown when the size asked for exceeds what a vector can ever hold, which is treated like a
    // lack of memory.
    return false;
}

// The range must lie within the array, as it isn't checked. Owned strings and pictures are deleted
// with their elements.
template <typename T>
void VArrayOf<T>::DestroyElements(int32_t inAt, int32_t inCount) {
    fElements.erase(fElements.begin() + inAt, fElements.begin() + inAt + inCount);
}

// inSources must name each old offset exactly once. For a b c, the sources 2, 0, 1 give c a b. An
// offset left out loses its element, and a repeated one yields null the second time for owned
// objects.
template <typename T>
void VArrayOf<T>::Reorder(std::span<const int32_t> inSources) {
    std::vector<T> elements;
    // Takes all the memory before the first element is moved. If it fails, fElements is still
    // whole; afterwards push_back has no need to allocate.
    elements.reserve(inSources.size());
    for (int32_t source : inSources) elements.push_back(std::move(fElements[source]));
    fElements.swap(elements);
}

} // namespace oldpack
