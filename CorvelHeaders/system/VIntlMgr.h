// Conversions between character sets, case, and comparison, for one language. Managers are made on demand by the
// international root and shared by count; gIntl is the default one, used wherever no other is given.
// Languages are Windows language identifiers; 0 and -2 stand for the system's.
#pragma once

#include "core/VObject.h"
#include "core/VString.h"
#include "system/VIntlConverterData.h"
#include "system/VKeyboards.h"

#include <array>
#include <map>
#include <memory>

namespace oldpack {

// What each character becomes in the other case, by character.
using VCaseTable = std::vector<UniChar>;

class VIntlMgr : public VObject, public IRefCountable {
public:
    static constexpr int32_t kMissingTable = -8232;

    int32_t Init(int32_t inLanguage); // 0, or kMissingTable
    int32_t GetLanguage() const { return fLanguage; }
    int16_t GetScript() const { return fScript; }
    uint32_t GetTextEncoding() const { return fTextEncoding; }
    bool IsComplexScript() const { return fComplexScript; }
    bool IsRightToLeft() const { return fRightToLeft; }

    const VIntlConverterData& GetConverterData() const { return *fConverterData; }

    // The same questions about any language; none and false before start-up.
    static VRef<VIntlMgr> GetManager(int32_t inLanguage);
    static bool IsTwoByteEncoding(int32_t inLanguage);
    static bool IsRightToLeft(int32_t inLanguage);
    static bool IsComplexScript(int32_t inLanguage);

    // Texts between the sets. Each advances both pointers; false when the destination filled before the source ended.
    bool ConvertMacToUnicode(const uint8_t*& ioSource, UniChar*& ioDest, const UniChar* inDestEnd, int32_t inByteCount);
    bool ConvertWinToUnicode(const uint8_t*& ioSource, UniChar*& ioDest, const UniChar* inDestEnd, int32_t inByteCount);
    bool ConvertUnicodeToMac(const UniChar*& ioSource, uint8_t*& ioDest, const uint8_t* inDestEnd, int32_t inCharCount);
    bool ConvertUnicodeToWin(const UniChar*& ioSource, uint8_t*& ioDest, const uint8_t* inDestEnd, int32_t inCharCount);
    // A single byte or character. The steps write what one character becomes, nothing when there is no room.
    UniChar MacCharToUnicode(uint8_t inChar);
    UniChar WinCharToUnicode(uint8_t inChar);
    void WinToUnicodeStep(const uint8_t*& ioSource, const uint8_t* inEnd, UniChar*& ioDest);
    bool UnicodeToMacStep(const UniChar*& ioSource, uint8_t*& ioDest, const uint8_t* inDestEnd);
    bool UnicodeToWinStep(const UniChar*& ioSource, uint8_t*& ioDest, const uint8_t* inDestEnd);
    static bool ConvertMacToWin(const uint8_t*& ioSource, uint8_t*& ioDest, const uint8_t* inDestEnd,
                                int32_t inByteCount);
    static bool ConvertWinToMac(const uint8_t*& ioSource, uint8_t*& ioDest, const uint8_t* inDestEnd,
                                int32_t inByteCount);
    static int32_t FromWindowsCodePage(const void* inBytes, int32_t inLength, int32_t inCodePage, VString& outText);

    // Case, in place. inAccents changes them too: it takes them off.
    void ToUpperCase(UniChar* ioChars, int32_t inCount, bool inAccents = false);
    void ToLowerCase(UniChar* ioChars, int32_t inCount, bool inAccents = false);

    // -1, 0 or 1. Not exact means: without regard to case and marks. A second text that ends with the wildcard
    // character equals whatever begins with the rest of it, while wildcards are on.
    int32_t CompareUniChar(UniChar inA, UniChar inB, bool inExact);
    int32_t CompareStrings(std::u16string_view inA, std::u16string_view inB, bool inExact);

    UniChar GetWildcard() const { return fWildcard; }
    bool IsWildcardOn() const { return fWildcardOn; }
    void SetWildcardOn(bool inOn) { fWildcardOn = inOn; }

private:
    VRef<VIntlConverterData> fConverterData;
    int32_t fLanguage = -2;
    int16_t fScript = 0;
    uint32_t fTextEncoding = 0;
    bool fComplexScript = false;
    bool fRightToLeft = false;
    UniChar fWildcard = u'@';
    bool fWildcardOn = true;
    std::array<std::shared_ptr<const VCaseTable>, 2> fLower, fUpper; // the second ones take off accents
};

class VIntlManagerRoot : public VObject {
public:
    static void Create(int32_t inLanguage);
    static void Shutdown();

    explicit VIntlManagerRoot(int32_t inLanguage);
    ~VIntlManagerRoot() override;

    void Init();
    void SelectLanguage(int32_t inLanguage, bool inForce);
    VRef<VIntlMgr> GetCurrentManager() const { return fCurrent; }
    VRef<VIntlMgr> GetManager(int32_t inLanguage);
    VRef<VIntlConverterData> GetConverterData(int32_t inEncodingCode); // none for a number that is no encoding
    // The table of the language, else the one for all; null when there is neither.
    std::shared_ptr<const VCaseTable> GetCaseTable(VCode inType, int32_t inLanguage);
    int32_t GetApplicationLanguage() const { return fApplicationLanguage; }
    bool IsDoubleByteSystem() const { return fDoubleByteSystem; }

    int32_t ComposeUnicode(UniChar* ioChars, int32_t inByteCount); // the new count of bytes

private:
    VIntlManagerRoot();

    std::map<int32_t, VRef<VIntlMgr>> fManagers;
    VRef<VIntlMgr> fCurrent;
    VKeyboardManager fKeyboards;
    bool fDoubleByteSystem = false;
    int32_t fApplicationLanguage = -2;
    std::array<VRef<VIntlConverterData>, 17> fConverterData;
    std::map<std::pair<VCode, int32_t>, std::shared_ptr<const VCaseTable>> fCaseTables;
};

extern VIntlManagerRoot* gIntlRoot;
extern VIntlMgr* gIntl;

// UTF-8 and UTF-16. The counts are always reported; false for what is no text at all.
bool ConvertUTF8ToUTF16(const uint8_t* inBytes, int32_t inByteCount, int32_t& outBytesRead, UniChar* outChars,
                        int32_t inCapacity, int32_t& outCharsWritten);
bool ConvertUTF16ToUTF8(const UniChar* inChars, int32_t inCharCount, int32_t& outCharsRead, uint8_t* outBytes,
                        int32_t inSize, int32_t& outBytesWritten);

} // namespace oldpack
