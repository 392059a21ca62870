// Texts and values on their way between the library and the host.
#include "HostCalls.h"
#include "core/VArrays.h"
#include "core/VBlob.h"
#include "core/VScalars.h"
#include "graphics/VPicture.h"

#include <algorithm>
#include <cstring>

namespace oldpack {

void VEngine::HostTextToString(const HostText& inText, VString& outText) {
    outText.Clear();
    if (inText.length > 0) outText.FromUniChars(inText.characters, 0, inText.length);
}

// Makes a new text of the host, or fills the one that ioText names.
static void PutText(QoCallSelector inSelector, const VValue* inText, HostText& ioText) {
    const auto* string = dynamic_cast<const VString*>(inText);
    VText converted;
    if (!string || !string->IsUnicode()) {
        if (inText) inText->GetString(converted);
        string = &converted;
    }
    const StStringChars chars(*string);
    QoCallBlock block;
    block.textValue = ioText;
    block.pointer = chars.Uni();
    block.param1 = string->GetLength();
    ioText = Ask(inSelector, block).textValue;
}

void VEngine::StringToHostText(const VValue* inText, HostText& outText) { PutText(kQoMakeText, inText, outText); }
void VEngine::StringToHostResult(const VString& inText, HostText& ioText) { PutText(kQoRefillText, &inText, ioText); }

void VEngine::ReleaseHostText(HostText& ioText) {
    Ask(kQoReleaseText, {.textValue = ioText});
    ioText = {};
}

void VEngine::GetParameterText(VString& outText, void* const* inParams, int32_t inIndex) {
    HostTextToString(*static_cast<const HostText*>(inParams[inIndex]), outText);
}

void VEngine::SetParameterText(const VString& inText, void* const* inParams, int32_t inIndex) {
    SetTextResult(inParams[inIndex], inText);
}

void VEngine::SetTextResult(void* outResult, const VString& inText) {
    StringToHostResult(inText, *static_cast<HostText*>(outResult));
}

void VEngine::ReleaseHostValue(HostValue& ioValue) { Ask(kQoReleaseValue, {.value = &ioValue}); }

static HostDate ToHostDate(const VDateRecord& inDate) { return {inDate.day, inDate.month, inDate.year}; }
static VDateRecord FromHostDate(const HostDate& inDate) { return {inDate.day, inDate.month, inDate.year}; }

// ---- To the host ----

static void PutShortText(const VValue& inValue, HostText& ioText) {
    VStr<255> text;
    inValue.GetString(text);
    gEngine->StringToHostResult(text, ioText);
}

// Makes room in the value's handle; null when memory is out.
static uint8_t* ResizeHandle(QoHandle& ioHandle, size_t inSize) {
    if (!ioHandle) ioHandle = platform::NewHandle(inSize);
    return platform::SetHandleSize(ioHandle, inSize) ? platform::HandleData(ioHandle) : nullptr;
}

constexpr int32_t kLongestOldText = 32000;

static void PutOldText(const VString& inText, HostOldText& ioText) {
    const int32_t room = std::min(inText.GetLength() * int64_t(2) + 1, int64_t(kLongestOldText));
    uint8_t* bytes = ResizeHandle(ioText.handle, size_t(room));
    if (!bytes) return;
    ioText.size = inText.ToBytes(bytes, room - 1, kMacChars);
    platform::SetHandleSize(ioText.handle, size_t(ioText.size));
}

// An array's elements are numbered like the host's, with one in front that is no item of it.
template <typename T, typename F>
static void PutElements(const VArrayValue& inArray, HostValue& ioValue, F inPut) {
    const int32_t count = inArray.GetCount();
    T* elements = reinterpret_cast<T*>(ResizeHandle(ioValue.handle, (size_t(count) + 1) * sizeof(T)));
    if (!elements) return;
    ioValue.size = count;
    ioValue.current = int16_t(inArray.GetCurrent());
    for (int32_t i = 0; i <= count; i++) inPut(elements[i], i);
}

constexpr int16_t kNewSlotSize = 256;

// Slots begin at even places and hold what fits.
static void PutStringArray(const VArrayValue& inArray, HostValue& ioValue) {
    const bool isNew = platform::HandleSize(ioValue.handle) < sizeof(int16_t);
    int16_t slotSize = kNewSlotSize;
    if (!isNew) std::memcpy(&slotSize, platform::HandleData(ioValue.handle), sizeof slotSize);
    if (slotSize < 1) return;
    const size_t stride = (size_t(slotSize) + 1) & ~size_t(1), count = size_t(inArray.GetCount());
    uint8_t* bytes = ResizeHandle(ioValue.handle, sizeof slotSize + (count + 1) * stride);
    if (!bytes) return;
    std::memcpy(bytes, &slotSize, sizeof slotSize);
    bytes += sizeof slotSize;
    VText text;
    for (size_t i = 0; i <= count; i++, bytes += stride) {
        inArray.GetString(text, nullptr, int32_t(i));
        text.ToPString(bytes, std::min<int32_t>(slotSize - 1, 255), kMacChars);
    }
    ioValue.size = inArray.GetCount();
    ioValue.current = int16_t(inArray.GetCurrent());
}

static void PutBooleanArray(const VArrayValue& inArray, HostValue& ioValue) {
    const int32_t count = inArray.GetCount();
    uint8_t* bits = ResizeHandle(ioValue.handle, (size_t(count) + 8) / 8);
    if (!bits) return;
    std::fill_n(bits, platform::HandleSize(ioValue.handle), uint8_t(0));
    for (int32_t i = 1; i <= count; i++)
        if (inArray.GetBoolean(i)) bits[i / 8] |= uint8_t(1 << i % 8);
    ioValue.size = count;
    ioValue.current = int16_t(inArray.GetCurrent());
}

static void PutArray(const VArrayValue& inArray, HostValue& ioValue) {
    VText text;
    switch (ioValue.type) {
    case kHostRealArray:
        PutElements<double>(inArray, ioValue, [&](double& out, int32_t i) { out = inArray.GetReal(i); });
        break;
    case kHostIntegerArray:
        PutElements<int16_t>(inArray, ioValue, [&](int16_t& out, int32_t i) { out = inArray.GetWord(i); });
        break;
    case kHostLongArray:
        PutElements<int32_t>(inArray, ioValue, [&](int32_t& out, int32_t i) { out = inArray.GetLong(i); });
        break;
    case kHostOldTextArray:
    case kHostTextArray: {
        // The texts of the old elements go first.
        HostValue old{.type = ioValue.type, .handle = std::exchange(ioValue.handle, 0)};
        gEngine->ReleaseHostValue(old);
        const auto putText = [&](auto& out, int32_t i) {
            inArray.GetString(text, nullptr, i);
            if constexpr (std::is_same_v<decltype(out), HostText&>)
                gEngine->StringToHostText(&text, out);
            else
                PutOldText(text, out);
        };
        if (ioValue.type == kHostTextArray)
            PutElements<HostText>(inArray, ioValue, putText);
        else
            PutElements<HostOldText>(inArray, ioValue, putText);
        break;
    }
    case kHostStringArray: PutStringArray(inArray, ioValue); break;
    case kHostBooleanArray: PutBooleanArray(inArray, ioValue); break;
    default: break;
    }
}

static uint8_t TypeForKind(int32_t inKind) {
    switch (inKind) {
    case kBooleanValue: return kHostBoolean;
    case kWordValue: return kHostInteger;
    case kLongValue:
    case kBigLongValue: return kHostLong;
    case kRealValue: return kHostReal;
    case kHourValue: return kHostTime;
    case kDateValue: return kHostDate;
    case kStringValue: return kHostTextValue;
    case kBlobValue: return kHostBlob;
    case kImageValue: return kHostPicture;
    case kArrayValue + kBooleanValue: return kHostBooleanArray;
    case kArrayValue + kWordValue: return kHostIntegerArray;
    case kArrayValue + kLongValue:
    case kArrayValue + kBigLongValue:
    case kArrayValue + kHourValue: return kHostLongArray;
    case kArrayValue + kRealValue: return kHostRealArray;
    case kArrayValue + kDateValue: return kHostDateArray;
    case kArrayValue + kStringValue: return kHostTextArray;
    case kArrayValue + kBlobValue:
    case kArrayValue + kImageValue: return kHostPictureArray;
    default: return kHostUndefined;
    }
}

void VEngine::ValueToHost(const VValue& inValue, HostValue& ioValue) {
    if (ioValue.type == kHostUndefined) {
        if (KeepsVariableNames()) return;
        ioValue = {.type = TypeForKind(inValue.GetValueKind())};
    }
    switch (ioValue.type) {
    case kHostString:
    case kHostFixedString: PutShortText(inValue, ioValue.text); break;
    case kHostReal: ioValue.real = inValue.GetReal(); break;
    case kHostDate: ioValue.date = ToHostDate(inValue.GetDate()); break;
    case kHostBoolean: ioValue.number = inValue.GetBoolean(); break;
    case kHostInteger:
    case kHostLong: ioValue.number = inValue.GetLong(); break;
    case kHostTime: ioValue.number = inValue.GetHour(); break;
    case kHostTextValue: {
        ReleaseHostText(ioValue.text);
        StringToHostText(&inValue, ioValue.text);
        break;
    }
    case kHostOldText: {
        VText text;
        inValue.GetString(text);
        HostOldText old{ioValue.size, ioValue.handle};
        PutOldText(text, old);
        ioValue.size = old.size;
        ioValue.handle = old.handle;
        break;
    }
    case kHostPicture:
        if (inValue.GetValueKind() != kImageValue) break;
        if (ioValue.picture) ReleaseHostPicture(ioValue.picture);
        ioValue.picture = PictureToHost(&inValue);
        break;
    default:
        if (inValue.IsArray()) PutArray(static_cast<const VArrayValue&>(inValue), ioValue);
    }
}

void VEngine::ScalarToHost(const VValue& inValue, HostValue& outValue) {
    outValue = {};
    switch (inValue.GetValueKind()) {
    case kBooleanValue: outValue = {.type = kHostBoolean, .number = inValue.GetBoolean()}; break;
    case kWordValue:
    case kLongValue: outValue = {.type = kHostLong, .number = inValue.GetLong()}; break;
    case kRealValue: outValue = {.type = kHostReal, .real = inValue.GetReal()}; break;
    case kHourValue: outValue = {.type = kHostTime, .number = inValue.GetHour()}; break;
    case kDateValue: outValue = {.type = kHostDate, .date = ToHostDate(inValue.GetDate())}; break;
    case kStringValue:
        outValue.type = kHostTextValue;
        StringToHostText(&inValue, outValue.text);
        break;
    case kImageValue: outValue = {.type = kHostPicture, .picture = PictureToHost(&inValue)}; break;
    case kPointerValue:
        outValue = {.type = kHostPointer, .handle = static_cast<const VPointer&>(inValue).ToNewHandle()};
        break;
    default: break;
    }
}

// ---- From the host ----

// The elements that the handle really has, without the one that is no item.
template <typename T>
static std::span<const T> Items(const HostValue& inValue) {
    const size_t stored = platform::HandleSize(inValue.handle) / sizeof(T);
    if (stored < 2 || inValue.size < 1) return {};
    return {reinterpret_cast<const T*>(platform::HandleData(inValue.handle)) + 1,
            std::min(stored - 1, size_t(inValue.size))};
}

static std::unique_ptr<VString> FromOldText(const HostOldText& inText) {
    auto text = std::make_unique<VText>();
    const size_t size = std::min(platform::HandleSize(inText.handle), size_t(std::max(inText.size, 0)));
    if (size) text->FromBytes(platform::HandleData(inText.handle), 0, int32_t(size), kMacChars);
    return text;
}

template <int32_t N>
static std::unique_ptr<VString> NewFixedString(const uint8_t* inPString) {
    return std::make_unique<VStr<N>>(inPString);
}

// The smallest string that holds the characters.
static std::unique_ptr<VString> FromPString(const uint8_t* inPString) {
    const uint8_t length = inPString[0];
    if (length < 8) return NewFixedString<7>(inPString);
    if (length < 16) return NewFixedString<15>(inPString);
    if (length < 32) return NewFixedString<31>(inPString);
    if (length < 64) return NewFixedString<63>(inPString);
    if (length < 128) return NewFixedString<127>(inPString);
    return NewFixedString<255>(inPString);
}

static std::unique_ptr<VArrayValue> FromStringArray(const HostValue& inValue) {
    auto array = std::make_unique<VArrayString>();
    const uint8_t* bytes = platform::HandleData(inValue.handle);
    const size_t size = platform::HandleSize(inValue.handle);
    int16_t slotSize = 0;
    if (size < sizeof slotSize) return array;
    std::memcpy(&slotSize, bytes, sizeof slotSize);
    if (slotSize < 1) return array;
    const size_t stride = (size_t(slotSize) + 1) & ~size_t(1);
    for (int32_t i = 1; i <= inValue.size && sizeof slotSize + (size_t(i) + 1) * stride <= size; i++) {
        uint8_t text[256];
        const uint8_t* slot = bytes + sizeof slotSize + size_t(i) * stride;
        text[0] = uint8_t(std::min<int32_t>(slot[0], slotSize - 1));
        std::copy_n(slot + 1, text[0], text + 1);
        array->AdoptString(FromPString(text));
    }
    return array;
}

template <typename Array, typename T>
static std::unique_ptr<VArrayValue> FromNumbers(const HostValue& inValue, void (Array::*inSet)(const T*, int32_t)) {
    auto array = std::make_unique<Array>();
    const std::span<const T> items = Items<T>(inValue);
    (array.get()->*inSet)(items.data(), int32_t(items.size()));
    return array;
}

static std::unique_ptr<VValue> CopyOfPicture(QoPicture inPicture) {
    const QoPicture copy = inPicture ? gEngine->CopyHostPicture(inPicture) : 0;
    return copy ? std::make_unique<CRVL_VPictureData>(copy) : nullptr;
}

static std::unique_ptr<VArrayValue> ToArray(const HostValue& inValue) {
    switch (inValue.type) {
    case kHostRealArray: return FromNumbers(inValue, &VArrayReal::FromReals);
    case kHostIntegerArray: return FromNumbers(inValue, &VArrayWord::FromWords);
    case kHostLongArray: return FromNumbers(inValue, &VArrayLong::FromLongs);
    case kHostEmptyRealArray: return std::make_unique<VArrayReal>(std::max(inValue.size, 0));
    case kHostStringArray: return FromStringArray(inValue);
    case kHostDateArray: {
        const auto items = Items<HostDate>(inValue);
        auto array = std::make_unique<VArrayDate>(int32_t(items.size()));
        for (size_t i = 0; i < items.size(); i++) array->FromDate(FromHostDate(items[i]), int32_t(i) + 1);
        return array;
    }
    case kHostOldTextArray: {
        auto array = std::make_unique<VArrayString>();
        for (const HostOldText& item : Items<HostOldText>(inValue)) array->AdoptString(FromOldText(item));
        return array;
    }
    case kHostTextArray: {
        auto array = std::make_unique<VArrayString>();
        for (const HostText& item : Items<HostText>(inValue)) {
            auto text = std::make_unique<VText>();
            VEngine::HostTextToString(item, *text);
            array->AdoptString(std::move(text));
        }
        return array;
    }
    case kHostPictureArray: {
        const auto items = Items<QoPicture>(inValue);
        auto array = std::make_unique<VArrayImage>(int32_t(items.size()));
        for (size_t i = 0; i < items.size(); i++) array->SetImageAt(CopyOfPicture(items[i]), int32_t(i) + 1);
        return array;
    }
    case kHostBooleanArray: {
        const uint8_t* bits = platform::HandleData(inValue.handle);
        const int64_t stored = int64_t(platform::HandleSize(inValue.handle)) * 8 - 1;
        const auto count = int32_t(std::clamp<int64_t>(inValue.size, 0, std::max<int64_t>(stored, 0)));
        auto array = std::make_unique<VArrayBoolean>(count);
        for (int32_t i = 1; i <= count; i++) array->SetBoolean(bits[i / 8] >> i % 8 & 1, i);
        return array;
    }
    default: return nullptr;
    }
}

static std::unique_ptr<VValue> FromBlob(QoHandle inHandle, int32_t inSize) {
    const size_t size = std::min(platform::HandleSize(inHandle), size_t(std::max(inSize, 0)));
    if (!size) return nullptr;
    return std::make_unique<VBlob>(platform::HandleData(inHandle), uint32_t(size));
}

template <typename String>
static std::unique_ptr<VValue> FromText(const HostText& inText) {
    auto text = std::make_unique<String>();
    VEngine::HostTextToString(inText, *text);
    return text;
}

std::unique_ptr<VValue> VEngine::HostToValue(const HostValue& inValue) {
    switch (inValue.type) {
    case kHostUndefined: return std::make_unique<VEmpty>();
    case kHostString:
    case kHostFixedString: return FromText<VStr<255>>(inValue.text);
    case kHostTextValue: return FromText<VText>(inValue.text);
    case kHostOldText: return FromOldText({inValue.size, inValue.handle});
    case kHostReal:
    case kHostReal2: return std::make_unique<VReal>(inValue.real);
    case kHostDate: return std::make_unique<VDate>(FromHostDate(inValue.date));
    case kHostBoolean: return std::make_unique<VBoolean>(inValue.number != 0);
    case kHostInteger: return std::make_unique<VWord>(int16_t(inValue.number));
    case kHostLong: return std::make_unique<VLong>(inValue.number);
    case kHostTime: return std::make_unique<VHour>(inValue.number);
    case kHostBlob: return FromBlob(inValue.handle, inValue.size);
    case kHostPicture: return CopyOfPicture(inValue.picture);
    default: break;
    }
    auto array = ToArray(inValue);
    if (array) array->SetCurrent(inValue.current);
    return array;
}

std::unique_ptr<VValue> VEngine::FieldToValue(QoCallBlock& ioBlock) {
    switch (ioBlock.param1) {
    case kQoAlphaField:
    case kQoTextField:
    case kQoFixedTextField: {
        auto text = FromText<VText>(ioBlock.textValue);
        ReleaseHostText(ioBlock.textValue);
        return text;
    }
    case kQoRealField: return std::make_unique<VReal>(ioBlock.real);
    case kQoDateField: return std::make_unique<VDate>(FromHostDate(ioBlock.date));
    case kQoBooleanField: return std::make_unique<VBoolean>(ioBlock.number != 0);
    case kQoIntegerField: return std::make_unique<VWord>(int16_t(ioBlock.number));
    case kQoLongField: return std::make_unique<VLong>(ioBlock.number);
    case kQoTimeField: return std::make_unique<VHour>(ioBlock.number);
    case kQoPictureField: {
        const QoPicture picture = std::exchange(ioBlock.object, 0);
        return picture ? std::make_unique<CRVL_VPictureData>(picture) : nullptr;
    }
    case kQoBlobField: {
        auto blob = FromBlob(ioBlock.blobHandle, ioBlock.blobSize == -1 ? INT32_MAX : ioBlock.blobSize);
        platform::DisposeHandle(std::exchange(ioBlock.blobHandle, 0));
        return blob;
    }
    default: return nullptr;
    }
}

} // namespace oldpack
