#include "core/VArrays.h"

#include "core/VStream.h"
#include "core/VTools.h"

#include <type_traits>

namespace oldpack {

static int32_t Sign(std::partial_ordering inOrder) { return inOrder < 0 ? -1 : inOrder > 0; }

// What differs between the three kinds of numbers: how a value is read as one, and how a stream moves many.
template <typename T>
static T ReadAs(const VValue& inValue) {
    if constexpr (std::is_same_v<T, int16_t>)
        return inValue.GetWord();
    else if constexpr (std::is_same_v<T, int32_t>)
        return inValue.GetLong();
    else
        return inValue.GetReal();
}

static VResult GetMany(VStream& inStream, int16_t* outValues, int32_t inCount) {
    return inStream.GetWords(outValues, inCount);
}
static VResult GetMany(VStream& inStream, int32_t* outValues, int32_t inCount) {
    return inStream.GetLongs(outValues, inCount);
}
static VResult GetMany(VStream& inStream, double* outValues, int32_t inCount) {
    return inStream.GetReals(outValues, inCount);
}
static VResult PutMany(VStream& inStream, const int16_t* inValues, int32_t inCount) {
    return inStream.PutWords(inValues, inCount);
}
static VResult PutMany(VStream& inStream, const int32_t* inValues, int32_t inCount) {
    return inStream.PutLongs(inValues, inCount);
}
static VResult PutMany(VStream& inStream, const double* inValues, int32_t inCount) {
    return inStream.PutReals(inValues, inCount);
}

template <typename T>
int32_t VArrayNumberOf<T>::GetElementKind() const {
    return std::is_same_v<T, int16_t> ? kWordValue : std::is_same_v<T, int32_t> ? kLongValue : kRealValue;
}

template <typename T>
T VArrayNumberOf<T>::GetElement(int32_t inIndex) const {
    const int32_t at = this->ToOffset(inIndex);
    return at < 0 ? 0 : this->fElements[at];
}

template <typename T>
void VArrayNumberOf<T>::SetElement(T inValue, int32_t inIndex) {
    const int32_t at = this->ToOffset(inIndex);
    if (at < 0) return;
    this->fElements[at] = inValue;
    this->KeepSorted();
}

template <typename T>
void VArrayNumberOf<T>::FromElements(const T* inValues, int32_t inCount) {
    this->SetCount(inCount);
    std::copy_n(inValues, this->GetCount(), this->fElements.begin());
    this->KeepSorted();
}

template <typename T>
int32_t VArrayNumberOf<T>::GetLong(int32_t inIndex) const {
    if constexpr (std::is_same_v<T, double>)
        return TruncateReal<int32_t>(GetElement(inIndex));
    else
        return GetElement(inIndex);
}

template <typename T>
void VArrayNumberOf<T>::GetValue(VValue& outTarget, int32_t inIndex) const {
    if constexpr (std::is_same_v<T, double>)
        outTarget.FromReal(GetElement(inIndex));
    else
        outTarget.FromLong(GetElement(inIndex));
}

template <typename T>
void VArrayNumberOf<T>::CopyTo(VValue& outTarget, int32_t inIndex) const {
    if constexpr (std::is_same_v<T, int16_t>)
        outTarget.FromWord(GetElement(inIndex));
    else
        GetValue(outTarget, inIndex);
}

template <typename T>
void VArrayNumberOf<T>::GetString(VString& outText, const VValue* inFormat, int32_t inIndex) const {
    CopyTo(outText, inIndex);
    if (inFormat) outText.ApplyNumberFormat(this->TextOf(*inFormat));
}

template <typename T>
void VArrayNumberOf<T>::FromReal(double inValue, int32_t inIndex) {
    if constexpr (std::is_same_v<T, double>)
        SetElement(inValue, inIndex);
    else
        SetElement(T(TruncateReal<int32_t>(inValue)), inIndex);
}

template <typename T>
void VArrayNumberOf<T>::CopyFrom(const VValue& inSource, int32_t inIndex) {
    if constexpr (std::is_same_v<T, int16_t>)
        SetElement(T(inSource.GetLong()), inIndex);
    else
        FromValue(inSource, inIndex);
}

template <typename T>
void VArrayNumberOf<T>::FromValue(const VValue& inSource, int32_t inIndex) {
    SetElement(ReadAs<T>(inSource), inIndex);
}

template <typename T>
int32_t VArrayNumberOf<T>::CompareTo(const VValue& inOther, int32_t, int32_t inIndex) const {
    return Sign(GetElement(inIndex) <=> ReadAs<T>(inOther));
}

template <typename T>
int32_t VArrayNumberOf<T>::CompareElements(int32_t inA, int32_t inB) const {
    return Sign(this->fElements[inA] <=> this->fElements[inB]);
}

template <typename T>
int32_t VArrayNumberOf<T>::FindValue(const VValue& inValue, int32_t inStart, bool inForward, int32_t inMode) const {
    return Find(ReadAs<T>(inValue), inStart, inForward, inMode);
}

template <typename T>
int32_t VArrayNumberOf<T>::Find(T inValue, int32_t inStart, bool inForward, int32_t inMode) const {
    return this->Search(inStart, inForward, inMode, [&](int32_t i) { return this->fElements[i] <=> inValue; });
}

template <typename T>
VResult VArrayNumberOf<T>::ReadFromStream(VStream& inStream, intptr_t) {
    if (const VResult error = this->ReadCount(inStream, sizeof(T) * 8)) return error;
    return GetMany(inStream, this->fElements.data(), this->GetCount());
}

template <typename T>
VResult VArrayNumberOf<T>::WriteToStream(VStream& inStream, intptr_t inParam) const {
    this->PutKind(inStream, inParam);
    inStream.PutLong(this->GetCount());
    return PutMany(inStream, this->fElements.data(), this->GetCount());
}

template class VArrayNumberOf<int16_t>;
template class VArrayNumberOf<int32_t>;
template class VArrayNumberOf<double>;

int16_t VArrayWord::GetMax() const { return fElements.empty() ? INT16_MIN : *std::ranges::max_element(fElements); }

bool VArrayBoolean::GetBoolean(int32_t inIndex) const {
    const int32_t at = ToOffset(inIndex);
    return at >= 0 && fElements[at];
}

void VArrayBoolean::SetBoolean(bool inValue, int32_t inIndex) {
    const int32_t at = ToOffset(inIndex);
    if (at >= 0) fElements[at] = inValue;
}

int32_t VArrayBoolean::CompareTo(const VValue& inOther, int32_t, int32_t inIndex) const {
    return GetBoolean(inIndex) - inOther.GetBoolean();
}

int32_t VArrayBoolean::FindValue(const VValue& inValue, int32_t inStart, bool inForward, int32_t) const {
    return Find(inValue.GetBoolean(), inStart, inForward);
}

int32_t VArrayBoolean::Find(bool inValue, int32_t inStart, bool inForward) const {
    return Search(inStart, inForward, 0, [&](int32_t i) { return fElements[i] <=> inValue; });
}

// Eight flags a byte, the first in the lowest bit.
VResult VArrayBoolean::ReadFromStream(VStream& inStream, intptr_t) {
    if (const VResult error = ReadCount(inStream, 1)) return error;
    for (size_t i = 0, bits = 0; i < fElements.size(); i++, bits >>= 1) {
        if (i % 8 == 0) bits = inStream.GetByte();
        fElements[i] = bits & 1;
    }
    return inStream.GetLastError();
}

VResult VArrayBoolean::WriteToStream(VStream& inStream, intptr_t inParam) const {
    PutKind(inStream, inParam);
    inStream.PutLong(GetCount());
    std::vector<uint8_t> bytes((fElements.size() + 7) / 8);
    for (size_t i = 0; i < fElements.size(); i++) bytes[i / 8] |= uint8_t(fElements[i] << i % 8);
    return inStream.PutData(bytes.data(), uint32_t(bytes.size()));
}

VDateRecord VArrayDate::GetDate(int32_t inIndex) const {
    const int32_t at = ToOffset(inIndex);
    return at < 0 ? VDateRecord() : fElements[at];
}

void VArrayDate::FromDate(const VDateRecord& inDate, int32_t inIndex) {
    const int32_t at = ToOffset(inIndex);
    if (at >= 0) fElements[at] = inDate;
}

void VArrayDate::GetString(VString& outText, const VValue* inFormat, int32_t inIndex) const {
    outText.FromDate(GetDate(inIndex));
    if (inFormat) outText.ApplyTextFormat(TextOf(*inFormat));
}

int32_t VArrayDate::CompareTo(const VValue& inOther, int32_t, int32_t inIndex) const {
    return Sign(GetDate(inIndex) <=> inOther.GetDate());
}

int32_t VArrayDate::CompareElements(int32_t inA, int32_t inB) const { return Sign(fElements[inA] <=> fElements[inB]); }

int32_t VArrayDate::FindValue(const VValue& inValue, int32_t inStart, bool inForward, int32_t inMode) const {
    return Find(inValue.GetDate(), inStart, inForward, inMode);
}

int32_t VArrayDate::Find(const VDateRecord& inDate, int32_t inStart, bool inForward, int32_t inMode) const {
    return Search(inStart, inForward, inMode, [&](int32_t i) { return fElements[i] <=> inDate; });
}

VResult VArrayDate::ReadFromStream(VStream& inStream, intptr_t) {
    if (const VResult error = ReadCount(inStream, 48)) return error;
    for (VDateRecord& date : fElements) {
        date.day = inStream.GetWord();
        date.month = inStream.GetWord();
        date.year = inStream.GetWord();
    }
    return inStream.GetLastError();
}

VResult VArrayDate::WriteToStream(VStream& inStream, intptr_t inParam) const {
    PutKind(inStream, inParam);
    inStream.PutLong(GetCount());
    for (const VDateRecord& date : fElements)
        for (int16_t part : {date.day, date.month, date.year}) inStream.PutWord(part);
    return inStream.GetLastError();
}

std::unique_ptr<VValue> CopyElement(const std::unique_ptr<VValue>& inImage) {
    return inImage ? inImage->Clone() : nullptr;
}

VValue* VArrayImage::GetImageRef(int32_t inIndex) const {
    const int32_t at = ToOffset(inIndex);
    return at < 0 ? nullptr : fElements[at].get();
}

void VArrayImage::SetImageAt(std::unique_ptr<VValue> inImage, int32_t inIndex) {
    const int32_t at = ToOffset(inIndex);
    if (at >= 0) fElements[at] = std::move(inImage);
}

void VArrayImage::CopyTo(VValue& outTarget, int32_t inIndex) const {
    if (const VValue* image = GetImageRef(inIndex))
        outTarget.FromValue(*image);
    else
        outTarget.Clear();
}

void VArrayImage::FromValue(const VValue& inSource, int32_t inIndex) {
    SetImageAt(inSource.GetValueKind() == kImageValue ? inSource.Clone() : nullptr, inIndex);
}

} // namespace oldpack
