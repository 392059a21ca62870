#include "core/VString.h"

#include "Platform/text/Unicode.h"
#include "VStringConversion.h"
#include "core/VStream.h"
#include "system/VResourceFile.h"

#include <algorithm>
#include <cstring>

namespace oldpack {

std::unique_ptr<VString> CreateString(int32_t inClassCode) {
    switch (inClassCode) {
    case 1: return std::make_unique<VStr<255>>();
    case 2: return std::make_unique<VText>();
    case 3: return std::make_unique<VMacStr<255>>();
    case 4: return std::make_unique<VMacText>();
    case 5: return std::make_unique<VAnsiStr<255>>();
    case 6: return std::make_unique<VAnsiText>();
    default: return nullptr;
    }
}

void VString::Clear(int32_t) {
    ClearText(true);
    SetNull(false);
}

void VString::Terminate() {
    const StStringChars chars(*this);
    if (IsUnicode())
        chars.Uni()[GetLength()] = 0;
    else
        chars.Bytes()[GetLength()] = 0;
}

bool VString::IsBlank() const {
    int32_t index = GetLength();
    while (index > 0 && GetUniCharAt(index) == u' ') index--;
    return index == 0;
}

UniChar VString::GetUniCharAt(int32_t inIndex) const {
    if (inIndex < 1 || inIndex > GetLength()) return 0;
    const StStringChars chars(*this);
    if (IsUnicode()) return chars.Uni()[inIndex - 1];
    UniChar character = 0;
    ConvertChars(chars.Bytes() + inIndex - 1, 1, GetCharKind(), &character, 1, kUniChars);
    return character;
}

void VString::SetUniCharAt(int32_t inIndex, UniChar inChar) {
    if (inIndex < 1 || inIndex > GetLength()) return;
    const StConvertedChars converted(&inChar, 1, kUniChars, GetCharKind());
    if (!converted || !converted.Count()) return;
    const StStringChars chars(*this);
    std::memcpy(chars.Bytes() + (inIndex - 1) * GetCharSize(), converted.Data(), size_t(GetCharSize()));
}

// The one way in which a text changes: characters of its own kind take the place of others. Nothing changes when there
// is no room, or while someone holds the characters.
bool VString::Splice(int32_t inOffset, int32_t inRemoved, const void* inChars, int32_t inCount) {
    const int32_t before = GetLength();
    const int64_t after = int64_t(before) - inRemoved + inCount;
    if (after > fMaxLength || !SetLength(std::max(before, int32_t(after)))) return false;
    {
        const StStringChars chars(*this);
        const size_t unit = size_t(GetCharSize());
        uint8_t* gap = chars.Bytes() + size_t(inOffset) * unit;
        const size_t tail = size_t(before - inOffset - inRemoved) * unit;
        std::memmove(gap + size_t(inCount) * unit, gap + size_t(inRemoved) * unit, tail);
        if (inCount) std::memmove(gap, inChars, size_t(inCount) * unit);
    }
    return after >= before || SetLength(int32_t(after));
}

void VString::AppendChars(const void* inChars, int32_t inCount, int32_t inKind) {
    const StConvertedChars chars(inChars, inCount, inKind, GetCharKind());
    if (chars) Splice(GetLength(), 0, chars.Data(), std::min(chars.Count(), fMaxLength - GetLength()));
}

void VString::SetChars(const void* inChars, int32_t inCount, int32_t inKind, VIntlMgr* inIntl) {
    const StConvertedChars chars(inChars, inCount, inKind, GetCharKind(), inIntl);
    if (!chars && inCount > 0) return;
    Splice(0, GetLength(), chars.Data(), std::min(chars.Count(), fMaxLength));
    SetNull(false);
}

int32_t VString::ToByteKind(int32_t inKind) const {
    if (inKind == kOwnChars) return IsAnsi() ? kAnsiChars : kMacChars;
    return inKind == kMacChars ? kMacChars : kAnsiChars;
}

void VString::FromUniChars(const UniChar* inChars, int32_t inOffset, int32_t inCount, VIntlMgr* inIntl) {
    SetChars(inChars + inOffset, inCount, kUniChars, inIntl);
}

void VString::FromBytes(const void* inBytes, int32_t inOffset, int32_t inCount, int32_t inKind, VIntlMgr* inIntl) {
    const int32_t kind = inKind == kOwnChars ? GetCharKind() : inKind;
    if (kind != kMacChars && kind != kAnsiChars && kind != kUTF8Chars) return;
    SetChars(static_cast<const uint8_t*>(inBytes) + inOffset, inCount, kind, inIntl);
}

void VString::AppendUniCString(const UniChar* inText) { AppendUniChars(inText, UniCStringLength(inText)); }

void VString::AppendBytes(const void* inBytes, int32_t inCount, int32_t inKind) {
    AppendChars(inBytes, inCount, ToByteKind(inKind));
}

void VString::AppendCString(const char* inText, int32_t inKind) {
    if (inText) AppendBytes(inText, CStringLength(inText), inKind);
}

void VString::AppendString(const VString& inOther) {
    if (&inOther == this) return AppendString(VText(inOther)); // its characters could not be held meanwhile
    const StStringChars chars(inOther);
    AppendChars(chars.Bytes(), inOther.GetLength(), inOther.GetCharKind());
}

void VString::AppendValue(const VValue& inValue) {
    VText text;
    text.FromValue(inValue);
    AppendString(text);
}

void VString::FromUniChar(UniChar inChar) { SetChars(&inChar, 1, kUniChars); }
void VString::FromChar(uint8_t inChar, int32_t inKind) { SetChars(&inChar, 1, ToByteKind(inKind)); }
void VString::FromUniCString(const UniChar* inText) { SetChars(inText, UniCStringLength(inText), kUniChars); }
void VString::FromUniPString(const UniChar* inText) { SetChars(inText + 1, *inText, kUniChars); }

void VString::FromPStringWithKind(const uint8_t* inText, int32_t inKind) {
    SetChars(inText + 1, *inText, ToByteKind(inKind));
}

void VString::FromCString(const char* inText, int32_t inKind) {
    SetChars(inText, inText ? CStringLength(inText) : 0, ToByteKind(inKind));
}

void VString::FromMacCString(const char* inText) {
    const bool wasNull = IsNull();
    FromCString(inText, kMacChars);
    if (wasNull) SetNull(true);
}

void VString::FromBlock(const void* inChars, int32_t inCount, int32_t inKind) {
    if (inKind == kUniChars)
        SetChars(inChars, inCount, kUniChars);
    else
        FromBytes(inChars, 0, inCount, inKind);
}

void VString::FromStringResource(VResourceFile& inFile, int16_t inList, int32_t inIndex, const VString* inName) {
    Clear();
    const int16_t list = inName ? inFile.GetIDFromName("STR#"_code, *inName) : inList;
    if (!inName || list != -1) inFile.GetString(*this, list, inIndex);
}

void VString::FromCFString(std::u16string_view inText) {
    const std::u16string text = platform::Compose(inText);
    SetChars(text.data(), int32_t(text.size()), kUniChars);
}

void VString::FromUTF8(std::string_view inText) {
    const std::u16string text = platform::ToUTF16(inText);
    SetChars(text.data(), int32_t(text.size()), kUniChars);
}

// As a value.

void VString::GetString(VString& outText, const VValue* inFormat, int32_t) const {
    outText.FromString(*this);
    if (!inFormat) return;
    VStr<255> format;
    format.FromValue(*inFormat);
    outText.ApplyTextFormat(format);
}

void VString::CopyFrom(const VValue& inSource, int32_t) { FromValue(inSource); }

void VString::FromString(const VValue& inText, int32_t) {
    if (&inText == this) return;
    if (inText.GetValueKind() != kStringValue) return FromValue(inText);
    SetNull(inText.IsNull());
    if (IsNull()) return;
    ClearText(false);
    AppendString(static_cast<const VString&>(inText));
}

void VString::FromValue(const VValue& inSource, int32_t) {
    SetNull(inSource.IsNull());
    if (!IsNull()) inSource.GetString(*this);
}

int32_t VString::CompareTo(const VValue& inOther, int32_t inOptions, int32_t) const {
    if (inOther.GetValueKind() == kStringValue) return CompareText(static_cast<const VString&>(inOther), inOptions);
    VStr<255> text;
    inOther.GetString(text);
    return CompareText(text, inOptions);
}

// The stored form: a length, and for a text that is not empty its kind, its characters and a 0.

VResult VString::WriteToStream(VStream& inStream, intptr_t inParam) const {
    PutKind(inStream, inParam);
    if (VCode(inParam) == kTag) inStream.PutLong(GetClassCode());
    const int32_t length = GetLength();
    inStream.PutLong(length);
    if (!length) return inStream.GetLastError();
    inStream.PutLong(GetCharKind());
    const StStringChars chars(*this);
    if (IsUnicode()) return inStream.PutWords(reinterpret_cast<const int16_t*>(chars.Uni()), length + 1);
    return inStream.PutData(chars.Bytes(), uint32_t(length) + 1);
}

// Fills a text of the given length, and keeps what came when the data end early.
static void ReadChars(VStream& inStream, VString& ioText, int32_t inLength) {
    int32_t count = inLength + 1;
    {
        const StStringChars chars(ioText);
        if (ioText.IsUnicode()) {
            inStream.GetWords(reinterpret_cast<int16_t*>(chars.Uni()), count);
        } else {
            uint32_t bytes = uint32_t(count);
            inStream.GetData(chars.Bytes(), bytes);
            count = int32_t(bytes);
        }
    }
    ioText.SetLength(std::min(count, inLength));
}

VResult VString::ReadFromStream(VStream& inStream, intptr_t) {
    const int32_t stored = inStream.GetLong();
    if (const VResult error = inStream.GetLastError()) return error;
    if (stored < 1) {
        Clear();
        return kEmptyText;
    }
    const int32_t kind = inStream.GetLong();
    const int32_t unit = kind == kUniChars ? 2 : 1;
    const uint32_t remaining = inStream.GetRemaining();
    // A damaged length claims no more than there is; reading the 0 behind it then meets the end of the data.
    const int32_t length = int32_t(std::min<int64_t>(stored, remaining / unit));
    if (!SetLength(length)) {
        inStream.DoMovePos(std::min<int64_t>((int64_t(stored) + 1) * unit, remaining));
        return VE_NO_MEMORY;
    }
    if (kind == GetCharKind()) {
        ReadChars(inStream, *this, length);
        return inStream.GetLastError();
    }
    ClearText(false);
    const std::unique_ptr<VString> text = CreateString(kind == kUniChars ? 2 : kind == kAnsiChars ? 6 : 4);
    if (!text->SetLength(length)) return VE_NO_MEMORY;
    ReadChars(inStream, *text, length);
    AppendString(*text);
    return inStream.GetLastError();
}

// The raw form: a count and at most 255 characters, bytes always in Mac Roman.

void* VString::WriteToPtr(void* outBytes, int32_t) const {
    if (IsUnicode()) {
        UniChar text[256];
        ToUniPString(text, 255);
        std::memcpy(outBytes, text, (size_t(text[0]) + 1) * sizeof(UniChar));
    } else {
        ToPString(static_cast<uint8_t*>(outBytes), 255, kMacChars);
    }
    return static_cast<uint8_t*>(outBytes) + GetSpace();
}

const void* VString::LoadFromPtr(const void* inBytes, int32_t) {
    if (IsUnicode()) {
        UniChar text[256];
        std::memcpy(text, inBytes, sizeof(UniChar));
        text[0] = std::min<UniChar>(text[0], 255);
        std::memcpy(text + 1, static_cast<const UniChar*>(inBytes) + 1, text[0] * sizeof(UniChar));
        FromUniPString(text);
    } else {
        FromPString(static_cast<const uint8_t*>(inBytes));
    }
    return static_cast<const uint8_t*>(inBytes) + GetSpace();
}

uint32_t VString::GetSpace(int32_t) const { return (uint32_t(GetLength()) + 2) * uint32_t(GetCharSize()); }

// Plain buffers.

int32_t CStringLength(const char* inText) { return int32_t(std::strlen(inText)); }
int32_t UniCStringLength(const UniChar* inText) { return int32_t(std::char_traits<UniChar>::length(inText)); }
void CopyCString(const char* inSource, char* outText) { std::strcpy(outText, inSource); }

static uint8_t FittingCount(size_t inCount, int32_t inSize) {
    return uint8_t(std::min<size_t>(inCount, size_t(std::min(inSize - 1, 255))));
}

void CStringToPString(const char* inText, uint8_t* outText, int32_t inSize) {
    if (inSize <= 0) return;
    outText[0] = FittingCount(std::strlen(inText), inSize);
    std::memcpy(outText + 1, inText, outText[0]);
}

void PStringToCString(const uint8_t* inText, char* outText, int32_t inSize) {
    if (inSize <= 0) return;
    const uint8_t count = FittingCount(inText[0], inSize);
    std::memcpy(outText, inText + 1, count);
    outText[count] = 0;
}

void CopyPStringToBuffer(const uint8_t* inText, uint8_t* outText, int32_t inSize) {
    if (inSize <= 0) return;
    outText[0] = FittingCount(inText[0], inSize);
    std::memcpy(outText + 1, inText + 1, outText[0]);
}

} // namespace oldpack
