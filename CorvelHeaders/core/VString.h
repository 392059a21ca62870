// The library's text: a value that holds characters of one kind (Mac Roman, ANSI or UTF-16), converts others on the way
// in, and is edited, searched and compared in place. Callers hold a VString&; the classes below it choose the storage:
// VText and its 8-bit kin grow to any length, VStr<N> and its kin hold N characters and allocate nothing.
//
// Positions count from 1. A string never exceeds its maximum length: appending drops the excess, replacing refuses.
#pragma once

#include "core/VValue.h"

#include <limits>
#include <string>
#include <string_view>

namespace oldpack {

class VIntlMgr;
class VResourceFile;

class VString : public VValueSingle {
public:
    static constexpr VResult kEmptyText = -3; // what reading a stored empty text answers

    // As a value.
    VResult ReadFromStream(VStream& inStream, intptr_t inParam = 0) override;
    VResult WriteToStream(VStream& inStream, intptr_t inParam = 0) const override;
    bool IsSortable() const override { return true; }
    void Clear(int32_t inIndex = -1) override;
    int32_t GetValueKind() const override { return kStringValue; }
    bool GetBoolean(int32_t inIndex = -1) const override;
    int16_t GetWord(int32_t inIndex = -1) const override;
    int32_t GetLong(int32_t inIndex = -1) const override;
    int64_t GetLong8(int32_t inIndex = -1) const override;
    int32_t GetHour(int32_t inIndex = -1) const override; // kNoHour for a text that is no time
    double GetReal(int32_t inIndex = -1) const override;
    void GetValue(VValue& outTarget, int32_t inIndex = -1) const override { outTarget.FromString(*this); }
    VDateRecord GetDate(int32_t inIndex = -1) const override;
    void GetString(VString& outText, const VValue* inFormat = nullptr, int32_t inIndex = -1) const override;
    void CopyTo(VValue& outTarget, int32_t inIndex = -1) const override { outTarget.FromString(*this); }
    void FromBoolean(bool inValue, int32_t inIndex = -1) override;
    void FromWord(int16_t inValue, int32_t inIndex = -1) override { FromLong(inValue); }
    void FromLong(int32_t inValue, int32_t inIndex = -1) override;
    void FromLong8(int64_t inValue, int32_t inIndex = -1) override;
    void FromHour(int32_t inSeconds, int32_t inIndex = -1) override { FromHourSeconds(inSeconds, 0); }
    void FromReal(double inValue, int32_t inIndex = -1) override { FromRealFormatted(inValue, 3, -1); }
    void CopyFrom(const VValue& inSource, int32_t inIndex = -1) override;
    void FromDate(const VDateRecord& inDate, int32_t inIndex = -1) override { FromDateFormatted(inDate, 0); }
    void FromString(const VValue& inText, int32_t inIndex = -1) override; // any value: its text
    void FromValue(const VValue& inSource, int32_t inIndex = -1) override;
    int32_t CompareTo(const VValue& inOther, int32_t inOptions = 0, int32_t inIndex = -1) const override;
    const void* LoadFromPtr(const void* inBytes, int32_t inIndex = -1) override;
    void* WriteToPtr(void* outBytes, int32_t inIndex = -1) const override;
    uint32_t GetSpace(int32_t inIndex = -1) const override;

    static constexpr int32_t kNoHour = INT32_MIN;

    // What kind of string it is.
    virtual VCharKind GetCharKind() const = 0;
    virtual bool IsDynamic() const = 0;
    virtual int32_t GetClassCode() const = 0; // for CreateString
    bool IsUnicode() const { return GetCharKind() == kUniChars; }
    bool IsAnsi() const { return GetCharKind() == kAnsiChars; }
    bool IsMac() const { return GetCharKind() == kMacChars; }
    int32_t GetCharSize() const { return IsUnicode() ? 2 : 1; }
    int32_t GetMaxLength() const { return fMaxLength; }

    // Its characters. A pointer that was taken is given back before the length changes; StStringChars does both.
    virtual int32_t GetLength() const = 0;
    virtual bool SetLength(int32_t inLength) = 0; // false, and nothing changed, when there is no room
    virtual void ClearText(bool inShrink) = 0;
    virtual void* GetCharsPtr() const = 0;
    virtual void ReleaseCharsPtr() const = 0;
    bool IsEmpty() const { return GetLength() == 0; }
    bool IsBlank() const; // nothing but spaces, if that
    void Terminate();
    UniChar GetUniCharAt(int32_t inIndex) const; // 0 outside
    void SetUniCharAt(int32_t inIndex, UniChar inChar);

    // Setting it from characters that lie inOffset units after the pointer. What can't be converted changes nothing.
    void FromUniChars(const UniChar* inChars, int32_t inOffset, int32_t inCount, VIntlMgr* inIntl = nullptr);
    void FromBytes(const void* inBytes, int32_t inOffset, int32_t inCount, int32_t inKind, VIntlMgr* inIntl = nullptr);

    // Appending. "P" texts begin with their count, "C" texts end with 0. Bytes are Mac Roman or ANSI; kOwnChars
    // stands for the string's own set, and for Mac Roman where that is no set of bytes.
    void AppendUniChars(const UniChar* inChars, int32_t inCount) { AppendChars(inChars, inCount, kUniChars); }
    void AppendUniCString(const UniChar* inText);
    void AppendUniPString(const UniChar* inText) { AppendUniChars(inText + 1, *inText); }
    void AppendUniChar(UniChar inChar) { AppendUniChars(&inChar, 1); }
    void AppendBytes(const void* inBytes, int32_t inCount, int32_t inKind);
    void AppendCString(const char* inText, int32_t inKind);
    void AppendPString(const uint8_t* inText, int32_t inKind) { AppendBytes(inText + 1, *inText, inKind); }
    void AppendChar(uint8_t inChar, int32_t inKind) { AppendBytes(&inChar, 1, inKind); }
    void AppendString(const VString& inOther);
    void AppendValue(const VValue& inValue);

    // Editing.
    void Substring(int32_t inStart, int32_t inCount);
    void InsertUniChar(UniChar inChar, int32_t inIndex);
    void Insert(const VString& inOther, int32_t inIndex);
    void Replace(const VString& inOther, int32_t inIndex, int32_t inCount);
    void Remove(int32_t inIndex, int32_t inCount);
    void ReplaceAll(const VString& inPattern, const VString& inReplacement, int32_t inStart = 1,
                    int32_t inMaxCount = -1);
    bool RemoveLeadingChar(UniChar inChar);
    void ToUpperCase(bool inAccents = false);
    void ToLowerCase(bool inAccents = false);

    // Searching: positions, or 0. Options as for comparing; a pattern that ends with the wildcard character ("@")
    // matches whatever begins with the rest.
    int32_t Find(const VString& inPattern, int32_t inStart = 1, int32_t inOptions = 0) const;
    bool BeginsWith(const VString& inOther, int32_t inOptions = 0) const;
    bool EndsWith(const VString& inOther, int32_t inOptions = 0) const;
    int32_t FindUniChar(UniChar inChar, int32_t inStart = 1, bool inBackwards = false) const;

    // Comparing: -1, 0 or 1. Options 0 ignores case and marks, anything else compares exactly.
    int32_t CompareText(const VString& inOther, int32_t inOptions = 0) const;
    int32_t CompareTextOptionOff(const VString& inOther, int32_t inOptions = 0) const; // without the wildcard
    int32_t CompareToPString(const uint8_t* inText, int32_t inKind, int32_t inOptions = 0) const;
    int32_t CompareToCString(const char* inText, int32_t inKind, int32_t inOptions = 0) const;

    // Setting it from one piece of text; the result is not null.
    void FromUniChar(UniChar inChar);
    void FromChar(uint8_t inChar, int32_t inKind);
    void FromPStringWithKind(const uint8_t* inText, int32_t inKind);
    void FromPString(const uint8_t* inText) { FromPStringWithKind(inText, kMacChars); }
    void FromUniCString(const UniChar* inText);
    void FromUniPString(const UniChar* inText);
    void FromCString(const char* inText, int32_t inKind);
    void FromMacCString(const char* inText); // leaves the null flag as it was
    void FromAnsiCString(const char* inText) { FromCString(inText, kAnsiChars); }
    void FromBlock(const void* inChars, int32_t inCount, int32_t inKind);
    void FromStringResource(VResourceFile& inFile, int16_t inList, int32_t inIndex, const VString* inName = nullptr);

    // The platform's own strings. FromCFString composes the characters canonically.
    void FromCFString(std::u16string_view inText);
    std::u16string CreateCFString() const;
    void FromUTF8(std::string_view inText);
    std::string ToUTF8() const;

    // Copying out: cut at the buffer's size, converted to the kind asked for.
    void ToCString(char* outText, int32_t inSize, int32_t inKind, VIntlMgr* inIntl = nullptr) const;
    void ToPString(uint8_t* outText, int32_t inSize, int32_t inKind) const; // the buffer holds inSize + 1 bytes
    void ToUniPString(UniChar* outText, int32_t inCapacity) const;
    void ToUniChars(UniChar* outText, int32_t inCapacity) const;
    int32_t GetUniChars(UniChar* outChars, int32_t inOffset, int32_t inCapacity, VIntlMgr* inIntl = nullptr) const;
    int32_t ToBytes(void* outBytes, int32_t inSize, int32_t inKind) const;
    void ToBlock(VBlockID inBlock, int32_t inKind, bool inTerminate) const;
    VBlockID ToNewBlock(int32_t inKind, bool inTerminate) const;

    // Numbers, times and dates. Integer codes: 0 decimal, 16 four-character code, 17 hexadecimal, 18 to 21 hexadecimal
    // with 2, 4, 8, 16 digits. Real codes: 0 integer part, 1 fixed, 2 exponent, 3 the shorter of both.
    void FromLongFormatted(int32_t inValue, int32_t inCode);
    void FromLong8Formatted(int64_t inValue, int32_t inCode);
    void FromFourCharCode(VCode inCode) { FromLongFormatted(int32_t(inCode), 16); }
    void AppendLongFormatted(int32_t inValue, int32_t inCode);
    void AppendLong8Formatted(int64_t inValue, int32_t inCode);
    void FromRealFormatted(double inValue, int32_t inCode, int32_t inPrecision);
    void AppendRealFormatted(double inValue, int32_t inCode, int32_t inPrecision);
    void AppendRealWithSeparator(double inValue, int32_t inCode, UniChar inSeparator, int32_t inPrecision);
    void FromHourSeconds(int32_t inSeconds, int16_t inFormat);
    void FromHourFormatted(const VValue& inHour, int16_t inFormat);
    void AppendHourFormatted(const VValue& inHour, int16_t inFormat);
    void FromDateFormatted(const VDateRecord& inDate, int16_t inFormat);
    void FromDateValue(const VValue& inDate, int16_t inFormat);
    void AppendDateFormatted(const VDateRecord& inDate, int16_t inFormat);
    void ApplyNumberFormat(const VString& inFormat); // the host's display formats
    void ApplyTextFormat(const VString& inFormat);
    VCode GetOSType() const;
    double ParseReal(UniChar inSeparator) const;

protected:
    explicit VString(int32_t inMaxLength) : fMaxLength(inMaxLength) {}
    VString(const VString&) = default;
    VString& operator=(const VString&) = delete;

private:
    void AppendChars(const void* inChars, int32_t inCount, int32_t inKind);
    void SetChars(const void* inChars, int32_t inCount, int32_t inKind, VIntlMgr* inIntl = nullptr);
    bool Splice(int32_t inOffset, int32_t inRemoved, const void* inChars, int32_t inCount);
    int32_t ToByteKind(int32_t inKind) const;
    int32_t CopyOut(void* outChars, int32_t inRoom, int32_t inKind, VIntlMgr* inIntl = nullptr) const;
    int32_t CompareToBytes(const void* inBytes, int32_t inCount, int32_t inKind, int32_t inOptions) const;
    void MapCase(bool inUpper, bool inAccents);

    int32_t fMaxLength;
};

// A new empty string of a class code (1 to 6), or null.
std::unique_ptr<VString> CreateString(int32_t inClassCode);

// Holds a string's characters for a scope.
class StStringChars {
public:
    explicit StStringChars(const VString& inString) : fString(inString), fChars(inString.GetCharsPtr()) {}
    StStringChars(const StStringChars&) = delete;
    StStringChars& operator=(const StStringChars&) = delete;
    ~StStringChars() { fString.ReleaseCharsPtr(); }

    UniChar* Uni() const { return static_cast<UniChar*>(fChars); }
    uint8_t* Bytes() const { return static_cast<uint8_t*>(fChars); }
    std::u16string_view View() const { return {Uni(), size_t(fString.GetLength())}; }

private:
    const VString& fString;
    void* fChars;
};

class VUniString : public VString {
public:
    VCharKind GetCharKind() const override { return kUniChars; }

protected:
    using VString::VString;
};

class VMacString : public VString {
public:
    VCharKind GetCharKind() const override { return kMacChars; }

protected:
    using VString::VString;
};

class VAnsiString : public VString {
public:
    VCharKind GetCharKind() const override { return kAnsiChars; }

protected:
    using VString::VString;
};

// Characters in a block that grows; there is none until the first character comes.
template <typename Base, typename Unit, int32_t kClassCode>
class VTextOf : public Base {
public:
    VTextOf() : Base(INT32_MAX) {}
    VTextOf(const VTextOf& inOther);
    explicit VTextOf(const VString& inOther) : VTextOf() { this->FromString(inOther); }
    explicit VTextOf(std::u16string_view inText) : VTextOf() {
        this->AppendUniChars(inText.data(), int32_t(inText.size()));
    }
    ~VTextOf() override;
    VTextOf& operator=(const VTextOf& inOther) { return this->FromString(inOther), *this; }

    std::unique_ptr<VValue> Clone() const override { return std::make_unique<VTextOf>(*this); }
    bool IsDynamic() const override { return true; }
    int32_t GetClassCode() const override { return kClassCode; }
    int32_t GetLength() const override { return fLength; }
    bool SetLength(int32_t inLength) override;
    void ClearText(bool inShrink) override;
    void* GetCharsPtr() const override;
    void ReleaseCharsPtr() const override;

private:
    int32_t fLength = 0;
    VBlockID fBlock = 0;
};

class VText : public VTextOf<VUniString, UniChar, 2> { // a class of its own, so that headers can name it
public:
    using VTextOf::VTextOf;
    std::unique_ptr<VValue> Clone() const override { return std::make_unique<VText>(*this); }
};

using VMacText = VTextOf<VMacString, uint8_t, 4>;
using VAnsiText = VTextOf<VAnsiString, uint8_t, 6>;

// Characters in a buffer that belongs to others: a length, the characters, a terminating 0; capacity + 2 units.
template <typename Base, typename Unit, int32_t kClassCode>
class VStrInMemOf : public Base {
public:
    VStrInMemOf(Unit* inBuffer, int32_t inCapacity, bool inEmpty) : Base(inCapacity), fBuffer(inBuffer) {
        if (inEmpty) ClearText(false);
    }

    std::unique_ptr<VValue> Clone() const override { // over the same buffer
        return std::make_unique<VStrInMemOf>(fBuffer, this->GetMaxLength(), false);
    }
    bool IsDynamic() const override { return false; }
    int32_t GetClassCode() const override { return kClassCode; }
    int32_t GetLength() const override { return fBuffer[0]; }
    bool SetLength(int32_t inLength) override {
        if (inLength < 0 || inLength > this->GetMaxLength()) return false;
        fBuffer[0] = Unit(inLength);
        fBuffer[1 + inLength] = 0;
        return true;
    }
    void ClearText(bool) override { fBuffer[0] = fBuffer[1] = 0; }
    void* GetCharsPtr() const override { return fBuffer + 1; }
    void ReleaseCharsPtr() const override {}
    const Unit* GetPString() const { return fBuffer; } // the characters behind their count

private:
    Unit* fBuffer;
};

using VStrInMem = VStrInMemOf<VUniString, UniChar, 1>;
using VMacStrInMem = VStrInMemOf<VMacString, uint8_t, 3>;
using VAnsiStrInMem = VStrInMemOf<VAnsiString, uint8_t, 5>;

// N characters inside the object itself.
template <typename InMem, typename Unit, int32_t N>
class VStrOf : public InMem {
public:
    static_assert(N <= std::numeric_limits<Unit>::max(), "the length is one unit");

    VStrOf() : InMem(fStorage, N, true) {}
    VStrOf(const VStrOf& inOther) : VStrOf() { this->FromString(inOther); }
    explicit VStrOf(const VString& inOther) : VStrOf() { this->FromString(inOther); }
    explicit VStrOf(const char* inText) : VStrOf() { this->AppendCString(inText, kMacChars); }
    explicit VStrOf(const uint8_t* inPString) : VStrOf() { this->AppendPString(inPString, kMacChars); }
    explicit VStrOf(std::u16string_view inText) : VStrOf() {
        this->AppendUniChars(inText.data(), int32_t(inText.size()));
    }
    VStrOf& operator=(const VStrOf& inOther) { return this->FromString(inOther), *this; }

    std::unique_ptr<VValue> Clone() const override { return std::make_unique<VStrOf>(*this); }

private:
    Unit fStorage[N + 2];
};

template <int32_t N>
using VStr = VStrOf<VStrInMem, UniChar, N>;
template <int32_t N>
using VMacStr = VStrOf<VMacStrInMem, uint8_t, N>;
template <int32_t N>
using VAnsiStr = VStrOf<VAnsiStrInMem, uint8_t, N>;

// Plain buffers.
int32_t CStringLength(const char* inText);
int32_t UniCStringLength(const UniChar* inText);
void CopyCString(const char* inSource, char* outText);
void CStringToPString(const char* inText, uint8_t* outText, int32_t inSize);
void PStringToCString(const uint8_t* inText, char* outText, int32_t inSize);
void CopyPStringToBuffer(const uint8_t* inText, uint8_t* outText, int32_t inSize);

} // namespace oldpack
