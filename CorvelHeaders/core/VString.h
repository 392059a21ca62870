// The library's text: a value that holds characters of one kind (Mac Roman, ANSI or UTF-16), converts others on the way
// in, and is edited, searched and compared in place. Callers hold a VString&; the classes below it choose the storage:
// VText and its 8-bit kin grow to any length, VStr<N> and its kin hold N characters and allocate nothing.
//
// Positions count from 1. A string never exceeds its maximum length: appending drops the excess, replacing refuses.
#pragma once

#include "core/VValue.h"

#include <string>
#include <string_view>

namespace oldpack {

class VIntlMgr;
class VResourceFile;

class VString : public VValueSingle {
public:
    ~VString() override;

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
    virtual bool IsUnicode() const = 0;
    virtual bool IsAnsi() const = 0;
    virtual bool IsMac() const = 0;
    virtual bool IsDynamic() const = 0;
    virtual VCharKind GetCharKind() const = 0;
    virtual int32_t GetCharSize() const = 0;
    virtual int32_t GetClassCode() const = 0; // for CreateString
    int32_t GetMaxLength() const { return fMaxLength; }

    // Its characters. A pointer that was taken is given back before the length changes; StStringChars does both.
    virtual void ClearText(bool inShrink) = 0;
    virtual int32_t GetLength() const = 0;
    bool IsEmpty() const { return GetLength() == 0; }
    virtual void Terminate() = 0;
    virtual void* GetCharsPtr() const = 0;
    virtual void ReleaseCharsPtr() const = 0;
    virtual bool GetStringFlag() const { return true; }
    virtual UniChar GetUniCharAt(int32_t inIndex) const = 0; // 0 outside
    virtual void SetUniCharAt(int32_t inIndex, UniChar inChar) = 0;
    virtual bool SetLength(int32_t inLength) = 0; // false, and nothing changed, when there is no room

    // Setting it from characters that lie inOffset units after the pointer.
    virtual void FromUniChars(const UniChar* inChars, int32_t inOffset, int32_t inCount, VIntlMgr* inIntl = nullptr) = 0;
    virtual void FromBytes(const void* inBytes, int32_t inOffset, int32_t inCount, int32_t inKind,
                           VIntlMgr* inIntl = nullptr) = 0;

    // Appending. "P" texts begin with their count, "C" texts end with 0.
    virtual void AppendUniCString(const UniChar* inText) = 0;
    virtual void AppendUniPString(const UniChar* inText) = 0;
    virtual void AppendPString(const uint8_t* inText, int32_t inKind) = 0;
    virtual void AppendCString(const char* inText, int32_t inKind) = 0;
    virtual void AppendChar(uint8_t inChar, int32_t inKind) = 0;
    virtual void AppendUniChar(UniChar inChar) = 0;
    void AppendString(const VString& inOther);
    void AppendValue(const VValue& inValue);

    // Editing.
    virtual void Substring(int32_t inStart, int32_t inCount) = 0;
    virtual void InsertUniChar(UniChar inChar, int32_t inIndex) = 0;
    virtual void Insert(const VString& inOther, int32_t inIndex) = 0;
    virtual void Replace(const VString& inOther, int32_t inIndex, int32_t inCount) = 0;
    virtual void Remove(int32_t inIndex, int32_t inCount) = 0;
    void ReplaceAll(const VString& inPattern, const VString& inReplacement, int32_t inStart = 1, int32_t inMaxCount = -1);
    bool RemoveLeadingChar(UniChar inChar);
    void ToUpperCase(bool inAccents = false);
    void ToLowerCase(bool inAccents = false);

    // Searching: positions, or 0. Options as for comparing; a pattern that ends with the wildcard character ("@")
    // matches whatever begins with the rest.
    virtual int32_t Find(const VString& inPattern, int32_t inStart = 1, int32_t inOptions = 0) const;
    virtual bool BeginsWith(const VString& inOther, int32_t inOptions = 0) const;
    virtual bool EndsWith(const VString& inOther, int32_t inOptions = 0) const;
    virtual int32_t FindUniChar(UniChar inChar, int32_t inStart = 1, bool inBackwards = false) const = 0;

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
    bool FromStringResource(VResourceFile& inFile, int16_t inList, int32_t inIndex, const VString* inName = nullptr);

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
    VString(const VString& inOther) : VValueSingle(inOther), fMaxLength(inOther.fMaxLength), fIntl(nullptr) {}
    VString& operator=(const VString&) = delete;

    VIntlMgr* GetIntl(VIntlMgr* inGiven = nullptr) const; // the given one, its own, the global one

    int32_t fMaxLength;
    VIntlMgr* fIntl = nullptr; // counted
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
    bool IsUnicode() const override { return true; }
    bool IsAnsi() const override { return false; }
    bool IsMac() const override { return false; }
    VCharKind GetCharKind() const override { return kUniChars; }
    int32_t GetCharSize() const override { return 2; }
    void Terminate() override;
    UniChar GetUniCharAt(int32_t inIndex) const override;
    void SetUniCharAt(int32_t inIndex, UniChar inChar) override;
    void FromUniChars(const UniChar* inChars, int32_t inOffset, int32_t inCount, VIntlMgr* inIntl = nullptr) override;
    void FromBytes(const void* inBytes, int32_t inOffset, int32_t inCount, int32_t inKind,
                   VIntlMgr* inIntl = nullptr) override;
    void AppendUniCString(const UniChar* inText) override;
    void AppendUniPString(const UniChar* inText) override;
    void AppendPString(const uint8_t* inText, int32_t inKind) override;
    void AppendCString(const char* inText, int32_t inKind) override;
    void AppendChar(uint8_t inChar, int32_t inKind) override;
    void AppendUniChar(UniChar inChar) override;
    void AppendUniChars(const UniChar* inChars, int32_t inCount); // the one way in which it grows
    void Substring(int32_t inStart, int32_t inCount) override;
    void InsertUniChar(UniChar inChar, int32_t inIndex) override;
    void Insert(const VString& inOther, int32_t inIndex) override;
    void Replace(const VString& inOther, int32_t inIndex, int32_t inCount) override;
    void Remove(int32_t inIndex, int32_t inCount) override;
    int32_t Find(const VString& inPattern, int32_t inStart = 1, int32_t inOptions = 0) const override;
    int32_t FindUniChar(UniChar inChar, int32_t inStart = 1, bool inBackwards = false) const override;

protected:
    using VString::VString;
};

class VText : public VUniString {
public:
    VText();
    VText(const VText& inOther);
    explicit VText(const VString& inOther);
    explicit VText(std::u16string_view inText);
    ~VText() override;
    VText& operator=(const VText& inOther) { return DuplicateFrom(inOther), *this; }

    void DuplicateFrom(const VText& inOther);

    std::unique_ptr<VValue> Clone() const override { return std::make_unique<VText>(*this); }
    bool IsDynamic() const override { return true; }
    int32_t GetClassCode() const override { return 2; }
    void ClearText(bool inShrink) override;
    int32_t GetLength() const override { return fLength; }
    void* GetCharsPtr() const override;
    void ReleaseCharsPtr() const override;
    bool SetLength(int32_t inLength) override;

private:
    int32_t fLength = 0;
    VBlockID fBlock;
};

// Over a buffer that belongs to others: a length, the characters, a terminating 0; capacity + 2 units.
class VStrInMem : public VUniString {
public:
    VStrInMem(UniChar* inBuffer, int32_t inCapacity, bool inEmpty);

    std::unique_ptr<VValue> Clone() const override; // over the same buffer
    bool IsDynamic() const override { return false; }
    int32_t GetClassCode() const override { return 1; }
    void ClearText(bool inShrink) override;
    int32_t GetLength() const override { return fBuffer[0]; }
    void* GetCharsPtr() const override { return fBuffer + 1; }
    void ReleaseCharsPtr() const override {}
    bool SetLength(int32_t inLength) override;

protected:
    UniChar* fBuffer;
};

template <int32_t N>
class VStr : public VStrInMem {
public:
    VStr() : VStrInMem(fStorage, N, true) {}
    VStr(const VStr& inOther) : VStr() { FromString(inOther); }
    explicit VStr(const VString& inOther) : VStr() { FromString(inOther); }
    explicit VStr(const char* inText) : VStr() { FromCString(inText, kMacChars); }
    explicit VStr(const uint8_t* inPString) : VStr() { FromPString(inPString); }
    explicit VStr(std::u16string_view inText) : VStr() { AppendUniChars(inText.data(), int32_t(inText.size())); }
    VStr& operator=(const VStr& inOther) { return FromString(inOther), *this; }

    std::unique_ptr<VValue> Clone() const override { return std::make_unique<VStr>(*this); }

private:
    UniChar fStorage[N + 2];
};

// The 8-bit side: one byte a character, in one of the two sets.
class VByteString : public VString {
public:
    bool IsUnicode() const override { return false; }
    int32_t GetCharSize() const override { return 1; }
    void Terminate() override;
    UniChar GetUniCharAt(int32_t inIndex) const override;
    void SetUniCharAt(int32_t inIndex, UniChar inChar) override;
    void FromUniChars(const UniChar* inChars, int32_t inOffset, int32_t inCount, VIntlMgr* inIntl = nullptr) override;
    void FromBytes(const void* inBytes, int32_t inOffset, int32_t inCount, int32_t inKind,
                   VIntlMgr* inIntl = nullptr) override;
    void AppendUniCString(const UniChar* inText) override;
    void AppendUniPString(const UniChar* inText) override;
    void AppendPString(const uint8_t* inText, int32_t inKind) override;
    void AppendCString(const char* inText, int32_t inKind) override;
    void AppendChar(uint8_t inChar, int32_t inKind) override;
    void AppendUniChar(UniChar inChar) override;
    void AppendBytes(const void* inBytes, int32_t inCount); // already of its own kind; the one way in which it grows
    void Substring(int32_t inStart, int32_t inCount) override;
    void InsertUniChar(UniChar inChar, int32_t inIndex) override;
    void Insert(const VString& inOther, int32_t inIndex) override;
    void Replace(const VString& inOther, int32_t inIndex, int32_t inCount) override;
    void Remove(int32_t inIndex, int32_t inCount) override;
    int32_t FindUniChar(UniChar inChar, int32_t inStart = 1, bool inBackwards = false) const override;

protected:
    using VString::VString;
};

class VMacString : public VByteString {
public:
    bool IsAnsi() const override { return false; }
    bool IsMac() const override { return true; }
    VCharKind GetCharKind() const override { return kMacChars; }

protected:
    using VByteString::VByteString;
};

class VAnsiString : public VByteString {
public:
    bool IsAnsi() const override { return true; }
    bool IsMac() const override { return false; }
    VCharKind GetCharKind() const override { return kAnsiChars; }

protected:
    using VByteString::VByteString;
};

// Growing storage, alike for both sets.
template <typename Base, int32_t kClassCode>
class VByteTextOf : public Base {
public:
    VByteTextOf();
    VByteTextOf(const VByteTextOf& inOther);
    explicit VByteTextOf(const VString& inOther);
    ~VByteTextOf() override;
    VByteTextOf& operator=(const VByteTextOf& inOther) { return this->FromString(inOther), *this; }

    std::unique_ptr<VValue> Clone() const override { return std::make_unique<VByteTextOf>(*this); }
    bool IsDynamic() const override { return true; }
    int32_t GetClassCode() const override { return kClassCode; }
    void ClearText(bool inShrink) override;
    int32_t GetLength() const override { return fLength; }
    void* GetCharsPtr() const override;
    void ReleaseCharsPtr() const override;
    bool SetLength(int32_t inLength) override;

private:
    int32_t fLength = 0;
    VBlockID fBlock;
};

using VMacText = VByteTextOf<VMacString, 4>;
using VAnsiText = VByteTextOf<VAnsiString, 6>;

// Over a buffer of others: a count byte, the characters, a terminating 0; at most 255 characters.
template <typename Base, int32_t kClassCode>
class VByteStrInMemOf : public Base {
public:
    VByteStrInMemOf(uint8_t* inBuffer, int32_t inCapacity, bool inEmpty);

    std::unique_ptr<VValue> Clone() const override;
    bool IsDynamic() const override { return false; }
    int32_t GetClassCode() const override { return kClassCode; }
    void ClearText(bool inShrink) override;
    int32_t GetLength() const override { return fBuffer[0]; }
    void* GetCharsPtr() const override { return fBuffer + 1; }
    void ReleaseCharsPtr() const override {}
    bool SetLength(int32_t inLength) override;
    const uint8_t* GetPString() const { return fBuffer; }

protected:
    uint8_t* fBuffer;
};

using VMacStrInMem = VByteStrInMemOf<VMacString, 3>;
using VAnsiStrInMem = VByteStrInMemOf<VAnsiString, 5>;

template <typename InMem, int32_t N>
class VByteStrOf : public InMem {
public:
    static_assert(N <= 255, "the count is one byte");
    VByteStrOf() : InMem(fStorage, N, true) {}
    VByteStrOf(const VByteStrOf& inOther) : VByteStrOf() { this->FromString(inOther); }
    explicit VByteStrOf(const VString& inOther) : VByteStrOf() { this->FromString(inOther); }
    explicit VByteStrOf(const char* inText) : VByteStrOf() { this->FromCString(inText, kMacChars); }
    explicit VByteStrOf(const uint8_t* inPString) : VByteStrOf() { this->FromPString(inPString); }
    VByteStrOf& operator=(const VByteStrOf& inOther) { return this->FromString(inOther), *this; }

    std::unique_ptr<VValue> Clone() const override { return std::make_unique<VByteStrOf>(*this); }

private:
    uint8_t fStorage[N + 2];
};

template <int32_t N>
using VMacStr = VByteStrOf<VMacStrInMem, N>;
template <int32_t N>
using VAnsiStr = VByteStrOf<VAnsiStrInMem, N>;

// Plain buffers.
int32_t CStringLength(const char* inText);
int32_t UniCStringLength(const UniChar* inText);
void CopyCString(const char* inSource, char* outText);
void CStringToPString(const char* inText, uint8_t* outText, int32_t inSize);
void PStringToCString(const uint8_t* inText, char* outText, int32_t inSize);
void CopyPStringToBuffer(const uint8_t* inText, uint8_t* outText, int32_t inSize);

} // namespace oldpack
