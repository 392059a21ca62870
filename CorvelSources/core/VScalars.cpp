#include "core/VScalars.h"

#include "Platform/desktop/Clock.h"
#include "core/VHostFormats.h"
#include "core/VStream.h"
#include "core/VString.h"
#include "core/VTools.h"

#include <chrono>
#include <cstring>
#include <tuple>
#include <type_traits>

namespace oldpack {

template <typename To, typename From>
static To Convert(From inValue) {
    if constexpr (std::is_same_v<To, bool>)
        return inValue != 0;
    else if constexpr (std::is_same_v<From, double> && std::is_integral_v<To>)
        return To(TruncateReal<std::conditional_t<sizeof(To) == 8, int64_t, int32_t>>(inValue));
    else
        return To(inValue);
}

// What another value is worth in the terms of a kind.
template <VValueKind kKind>
static auto Read(const VValue& inSource) {
    if constexpr (kKind == kBooleanValue) return inSource.GetBoolean();
    if constexpr (kKind == kWordValue) return inSource.GetWord();
    if constexpr (kKind == kLongValue) return inSource.GetLong();
    if constexpr (kKind == kLong8Value) return inSource.GetLong8();
    if constexpr (kKind == kRealValue) return inSource.GetReal();
    if constexpr (kKind == kHourValue) return inSource.GetHour();
}

template <typename T, VValueKind kKind>
bool VNumberInMem<T, kKind>::GetBoolean(int32_t) const {
    return kKind != kHourValue && Value() != 0;
}

template <typename T, VValueKind kKind>
int16_t VNumberInMem<T, kKind>::GetWord(int32_t) const {
    return Convert<int16_t>(Value());
}

template <typename T, VValueKind kKind>
int32_t VNumberInMem<T, kKind>::GetLong(int32_t) const {
    return Convert<int32_t>(Value());
}

template <typename T, VValueKind kKind>
int64_t VNumberInMem<T, kKind>::GetLong8(int32_t) const {
    return Convert<int64_t>(Value());
}

template <typename T, VValueKind kKind>
void VNumberInMem<T, kKind>::GetValue(VValue& outTarget, int32_t) const {
    if (kKind == kBooleanValue || kKind == kHourValue)
        outTarget.FromLong(GetLong());
    else
        CopyTo(outTarget);
}

template <typename T, VValueKind kKind>
void VNumberInMem<T, kKind>::CopyTo(VValue& outTarget, int32_t) const {
    if constexpr (kKind == kBooleanValue) outTarget.FromBoolean(Value());
    if constexpr (kKind == kWordValue) outTarget.FromWord(Value());
    if constexpr (kKind == kLongValue) outTarget.FromLong(Value());
    if constexpr (kKind == kLong8Value) outTarget.FromLong8(Value());
    if constexpr (kKind == kRealValue) outTarget.FromReal(Value());
    if constexpr (kKind == kHourValue) outTarget.FromHour(Value());
}

template <typename T, VValueKind kKind>
void VNumberInMem<T, kKind>::GetString(VString& outText, const VValue* inFormat, int32_t) const {
    if (kKind == kHourValue) return outText.FromHourSeconds(GetLong(), int16_t(inFormat ? inFormat->GetLong() : 0));
    CopyTo(outText);
    if (!inFormat) return;
    VStr<255> format;
    inFormat->GetString(format);
    if (kKind == kBooleanValue)
        outText.ApplyTextFormat(format);
    else
        outText.ApplyNumberFormat(format);
}

template <typename T, VValueKind kKind>
void VNumberInMem<T, kKind>::FromBoolean(bool inValue, int32_t) {
    if (kKind != kHourValue) Take(T(inValue));
}

template <typename T, VValueKind kKind>
void VNumberInMem<T, kKind>::FromReal(double inValue, int32_t) {
    Take(Convert<T>(inValue));
}

template <typename T, VValueKind kKind>
void VNumberInMem<T, kKind>::CopyFrom(const VValue& inSource, int32_t) {
    constexpr bool throughLong = kKind == kBooleanValue || kKind == kWordValue || kKind == kHourValue;
    SetNull(inSource.IsNull());
    if (!inSource.IsNull()) Set(throughLong ? T(inSource.GetLong()) : Read<kKind>(inSource));
}

template <typename T, VValueKind kKind>
void VNumberInMem<T, kKind>::FromString(const VValue& inText, int32_t) {
    SetNull(inText.IsNull());
    if (!inText.IsNull()) Set(kKind == kHourValue ? Convert<T>(inText.GetReal()) : Read<kKind>(inText));
}

template <typename T, VValueKind kKind>
void VNumberInMem<T, kKind>::FromValue(const VValue& inSource, int32_t) {
    Set(Read<kKind>(inSource));
    SetNull(inSource.IsNull());
}

template <typename T, VValueKind kKind>
int32_t VNumberInMem<T, kKind>::CompareTo(const VValue& inOther, int32_t, int32_t) const {
    const T own = Value(), other = Read<kKind>(inOther);
    return own == other ? 0 : own > other ? 1 : -1;
}

template <typename T, VValueKind kKind>
const void* VNumberInMem<T, kKind>::LoadFromPtr(const void* inBytes, int32_t) {
    std::conditional_t<std::is_same_v<T, bool>, uint8_t, T> value;
    std::memcpy(&value, inBytes, sizeof value);
    Take(T(value));
    return static_cast<const uint8_t*>(inBytes) + sizeof value;
}

template <typename T, VValueKind kKind>
void* VNumberInMem<T, kKind>::WriteToPtr(void* outBytes, int32_t) const {
    const T value = Value();
    std::memcpy(outBytes, &value, sizeof value);
    return static_cast<uint8_t*>(outBytes) + sizeof value;
}

template <typename T, VValueKind kKind>
VResult VNumberInMem<T, kKind>::ReadFromStream(VStream& inStream, intptr_t) {
    if constexpr (sizeof(T) <= 2) Set(T(inStream.GetWord()));
    if constexpr (sizeof(T) == 4) Set(inStream.GetLong());
    if constexpr (kKind == kLong8Value) Set(inStream.GetLong8());
    if constexpr (kKind == kRealValue) Set(inStream.GetReal());
    return inStream.GetLastError();
}

template <typename T, VValueKind kKind>
VResult VNumberInMem<T, kKind>::WriteToStream(VStream& inStream, intptr_t inParam) const {
    PutKind(inStream, inParam);
    if constexpr (sizeof(T) <= 2) return inStream.PutWord(Value());
    if constexpr (sizeof(T) == 4) return inStream.PutLong(Value());
    if constexpr (kKind == kLong8Value) return inStream.PutLong8(Value());
    if constexpr (kKind == kRealValue) return inStream.PutReal(Value());
}

template class VNumberInMem<bool, kBooleanValue>;
template class VNumberInMem<int16_t, kWordValue>;
template class VNumberInMem<int32_t, kLongValue>;
template class VNumberInMem<int64_t, kLong8Value>;
template class VNumberInMem<double, kRealValue>;
template class VNumberInMem<int32_t, kHourValue>;

std::unique_ptr<VValue> VHourInMem::Clone() const { return std::make_unique<VHour>(Value()); }

void VHourInMem::FromNow() {
    const platform::DateTime now = platform::LocalDateTime();
    FromLong(now.hour * 3600 + now.minute * 60 + now.second);
}

void VHourInMem::SetHours(int32_t inHours) { Set(int32_t(int64_t(inHours) * 3600 + Value() % 3600)); }

void VHourInMem::SetMinutes(int32_t inMinutes) {
    Set(int32_t(Value() / 3600 * 3600 + int64_t(inMinutes) * 60 + Value() % 60));
}

void VHourInMem::SetSeconds(int32_t inSeconds) { Set(int32_t(int64_t(Value() / 60 * 60) + inSeconds)); }

void VHour::FromString(const VValue& inText, int32_t) {
    VText text;
    inText.GetString(text);
    FromLong(gHostFormats->StringToTime(text));
}

// Three zeros stand for the first day of all.
static VDateRecord Normalised(const VDateRecord& inDate) {
    using namespace std::chrono;
    if (inDate == VDateRecord()) return {1, 1, 0};
    const year_month month = year(inDate.year) / January + months(inDate.month - 1);
    const year_month_day date = sys_days(month / 1) + days(inDate.day - 1);
    return {int16_t(unsigned(date.day())), int16_t(unsigned(date.month())), int16_t(int(date.year()))};
}

std::unique_ptr<VValue> VDateInMem::Clone() const { return std::make_unique<VDate>(GetDate()); }

void VDateInMem::GetString(VString& outText, const VValue* inFormat, int32_t) const {
    outText.FromDateFormatted(GetDate(), int16_t(inFormat ? inFormat->GetLong() : 0));
}

void VDateInMem::FromDate(const VDateRecord& inDate, int32_t) {
    Set(Normalised(inDate));
    SetNull(false);
}

void VDateInMem::FromString(const VValue& inText, int32_t) {
    SetNull(inText.IsNull());
    if (!inText.IsNull()) Set(Normalised(inText.GetDate()));
}

void VDateInMem::FromValue(const VValue& inSource, int32_t) {
    const VDateRecord date = inSource.GetDate();
    SetNull(inSource.IsNull());
    Set(inSource.IsNull() ? date : Normalised(date));
}

void VDateInMem::FromToday() {
    const platform::DateTime now = platform::LocalDateTime();
    Set({int16_t(now.day), int16_t(now.month), int16_t(now.year)});
    SetNull(false);
}

int32_t VDateInMem::CompareTo(const VValue& inOther, int32_t, int32_t) const { return CompareDate(inOther.GetDate()); }

int32_t VDateInMem::CompareDate(const VDateRecord& inOther) const {
    const VDateRecord own = GetDate();
    const auto order = std::tie(own.year, own.month, own.day) <=> std::tie(inOther.year, inOther.month, inOther.day);
    return order == 0 ? 0 : order > 0 ? 1 : -1;
}

const void* VDateInMem::LoadFromPtr(const void* inBytes, int32_t) {
    VDateRecord date;
    std::memcpy(&date, inBytes, sizeof date);
    Set(date);
    SetNull(false);
    return static_cast<const uint8_t*>(inBytes) + sizeof date;
}

void* VDateInMem::WriteToPtr(void* outBytes, int32_t) const {
    const VDateRecord date = GetDate();
    std::memcpy(outBytes, &date, sizeof date);
    return static_cast<uint8_t*>(outBytes) + sizeof date;
}

VResult VDateInMem::ReadFromStream(VStream& inStream, intptr_t) {
    VDateRecord date;
    date.year = inStream.GetWord();
    date.month = inStream.GetWord();
    date.day = inStream.GetWord();
    Set(date);
    return inStream.GetLastError();
}

VResult VDateInMem::WriteToStream(VStream& inStream, intptr_t inParam) const {
    const VDateRecord date = GetDate();
    PutKind(inStream, inParam);
    const int16_t words[] = {date.year, date.month, date.day};
    return inStream.PutWords(words, 3);
}

} // namespace oldpack
