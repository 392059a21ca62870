/*
 * Binds one language to its script, text encoding, converter and case tables, then converts, cases
 * and compares text with them. Init comes first, since the text converters use fConverterData
 * without a test. They take source and destination pointers by reference and move both, so that a
 * caller can go on where a full buffer stopped them. The static questions look up a manager
 * through gIntlRoot and answer false when there is none.
 */
#include "system/VIntlMgr.h"

#include "system/VLanguageTables.h"
#include "system/VLanguages.h"

#include "Platform/text/Collation.h"
#include "Platform/text/Unicode.h"

#include <algorithm>

namespace oldpack {

// Needed because callers get -1, 0 or 1 whatever the distance: 37 gives 1 - 0 = 1.
static int32_t Sign(int32_t inDifference) { return (inDifference > 0) - (inDifference < 0); }

// Zero or a negative language becomes the system language. All fields are set even when a case
// table is missing and kMissingTable is returned.
int32_t VIntlMgr::Init(int32_t inLanguage) {
    fLanguage = ResolveLanguage(inLanguage);
    // fScript keeps its earlier value when neither the language nor its default country has an
    // entry.
    ScriptForLanguage(fLanguage, fScript);
    fTextEncoding = uint32_t(TextEncodingForLanguage(fLanguage));
    fConverterData = gIntlRoot->GetConverterData(EncodingOfLanguage(fLanguage));

    // The low ten bits hold the primary language, so all countries of one language are treated
    // alike: 1025 & 0x3FF is 1, Arabic.
    const int32_t primary = fLanguage & 0x3FF;
    fRightToLeft = primary == 1 || primary == 13 || primary == 32 || primary == 41; // Arabic, Hebrew, Urdu, Farsi
    fComplexScript = fRightToLeft || primary == 57;                                 // Hindi

    // The order of each pair matters: ToLowerCase and ToUpperCase use their inAccents flag as the
    // index.
    fLower = {gIntlRoot->GetCaseTable("lwrn"_code, fLanguage), gIntlRoot->GetCaseTable("lwra"_code, fLanguage)};
    fUpper = {gIntlRoot->GetCaseTable("uprn"_code, fLanguage), gIntlRoot->GetCaseTable("upra"_code, fLanguage)};
    return fLower[0] && fLower[1] && fUpper[0] && fUpper[1] ? 0 : kMissingTable;
}

// The reference is empty while gIntlRoot is null, so callers must test it before use.
VRef<VIntlMgr> VIntlMgr::GetManager(int32_t inLanguage) {
    return gIntlRoot ? gIntlRoot->GetManager(inLanguage) : VRef<VIntlMgr>();
}

bool VIntlMgr::IsTwoByteEncoding(int32_t inLanguage) {
    const VRef<VIntlMgr> manager = GetManager(inLanguage);
    return manager && manager->fConverterData->IsTwoByte();
}

bool VIntlMgr::IsRightToLeft(int32_t inLanguage) {
    const VRef<VIntlMgr> manager = GetManager(inLanguage);
    return manager && manager->fRightToLeft;
}

bool VIntlMgr::IsComplexScript(int32_t inLanguage) {
    const VRef<VIntlMgr> manager = GetManager(inLanguage);
    return manager && manager->fComplexScript;
}

// Decode moves both pointers, which is what ends the loop. Room is tested before each character; a
// destination that fills up exactly with the last one still counts as success.
static bool ToUnicode(const VCharSet& inSet, const uint8_t*& ioSource, UniChar*& ioDest, const UniChar* inDestEnd,
                      int32_t inByteCount) {
    const uint8_t* end = ioSource + inByteCount;
    while (ioSource < end) {
        if (ioDest >= inDestEnd) return false;
        inSet.Decode(ioSource, end, ioDest);
    }
    return true;
}

bool VIntlMgr::ConvertMacToUnicode(const uint8_t*& ioSource, UniChar*& ioDest, const UniChar* inDestEnd,
                                   int32_t inByteCount) {
    return ToUnicode(fConverterData->Mac(), ioSource, ioDest, inDestEnd, inByteCount);
}

bool VIntlMgr::ConvertWinToUnicode(const uint8_t*& ioSource, UniChar*& ioDest, const UniChar* inDestEnd,
                                   int32_t inByteCount) {
    return ToUnicode(fConverterData->Win(), ioSource, ioDest, inDestEnd, inByteCount);
}

constexpr bool IsLineSeparator(UniChar inChar) { return inChar == 0x2028 || inChar == 0x2029; }

// The source moves on only after Encode has succeeded, so a failed step can be repeated with more
// room.
bool VIntlMgr::UnicodeToMacStep(const UniChar*& ioSource, uint8_t*& ioDest, const uint8_t* inDestEnd) {
    const UniChar character = IsLineSeparator(*ioSource) ? u'\r' : *ioSource;
    if (!fConverterData->Mac().Encode(character, ioDest, inDestEnd)) return false;
    ioSource++;
    return true;
}

bool VIntlMgr::UnicodeToWinStep(const UniChar*& ioSource, uint8_t*& ioDest, const uint8_t* inDestEnd) {
    if (IsLineSeparator(*ioSource)) {
        // Both bytes are asked for at once, so that a return is never written without its line
        // feed.
        if (inDestEnd - ioDest < 2) return false;
        *ioDest++ = '\r';
        *ioDest++ = '\n';
    } else if (!fConverterData->Win().Encode(*ioSource, ioDest, inDestEnd)) {
        return false;
    }
    ioSource++;
    return true;
}

// On false, what was written so far stays valid and ioSource points at the first character not yet
// converted.
bool VIntlMgr::ConvertUnicodeToMac(const UniChar*& ioSource, uint8_t*& ioDest, const uint8_t* inDestEnd,
                                   int32_t inCharCount) {
    for (const UniChar* end = ioSource + inCharCount; ioSource < end;)
        if (!UnicodeToMacStep(ioSource, ioDest, inDestEnd)) return false;
    return true;
}

bool VIntlMgr::ConvertUnicodeToWin(const UniChar*& ioSource, uint8_t*& ioDest, const uint8_t* inDestEnd,
                                   int32_t inCharCount) {
    for (const UniChar* end = ioSource + inCharCount; ioSource < end;)
        if (!UnicodeToWinStep(ioSource, ioDest, inDestEnd)) return false;
    return true;
}

// The end at source + 1 tells Decode that no second byte follows. The result is 0 if Decode writes
// nothing.
static UniChar SingleChar(const VCharSet& inSet, uint8_t inChar) {
    const uint8_t* source = &inChar;
    UniChar character = 0;
    UniChar* dest = &character;
    inSet.Decode(source, source + 1, dest);
    return character;
}

UniChar VIntlMgr::MacCharToUnicode(uint8_t inChar) { return SingleChar(fConverterData->Mac(), inChar); }
UniChar VIntlMgr::WinCharToUnicode(uint8_t inChar) { return SingleChar(fConverterData->Win(), inChar); }

// Takes no end for the destination, so the caller must have made sure of the room.
void VIntlMgr::WinToUnicodeStep(const uint8_t*& ioSource, const uint8_t* inEnd, UniChar*& ioDest) {
    fConverterData->Win().Decode(ioSource, inEnd, ioDest);
}

// If the platform cannot convert the bytes, outText stays as it was and the length returned is
// that of its old text.
int32_t VIntlMgr::FromWindowsCodePage(const void* inBytes, int32_t inLength, int32_t inCodePage, VString& outText) {
    if (const auto text = platform::FromCodePage({static_cast<const char*>(inBytes), size_t(inLength)}, inCodePage))
        outText.FromCFString(*text);
    return outText.GetLength();
}

// Works in place, one unit for one unit, so the length never changes. Without a table the text is
// left alone.
static void MapCase(const std::shared_ptr<const VCaseTable>& inTable, UniChar* ioChars, int32_t inCount) {
    if (!inTable) return;
    for (int32_t i = 0; i < inCount; i++) ioChars[i] = (*inTable)[ioChars[i]];
}

void VIntlMgr::ToUpperCase(UniChar* ioChars, int32_t inCount, bool inAccents) {
    MapCase(fUpper[inAccents], ioChars, inCount);
}

void VIntlMgr::ToLowerCase(UniChar* ioChars, int32_t inCount, bool inAccents) {
    MapCase(fLower[inAccents], ioChars, inCount);
}

// Lists and searches live on comparing, and mostly on plain characters.
int32_t VIntlMgr::CompareUniChar(UniChar inA, UniChar inB, bool inExact) {
    constexpr UniChar kFirstCollated = 0xC0;
    // One character from U+00C0 upwards is enough to hand the pair to the platform; the short way
    // below is for two plain ones.
    if (inA >= kFirstCollated || inB >= kFirstCollated) return platform::CompareCharacters(inA, inB, inExact);
    // Small letters weigh as capitals unless inExact is set: 'b' is 98 - 32 = 66, the same as 'B',
    // so the two compare equal.
    const auto weight = [inExact](UniChar c) { return !inExact && c >= 'a' && c <= 'z' ? c - 32 : int32_t(c); };
    return Sign(weight(inA) - weight(inB));
}

int32_t VIntlMgr::CompareStrings(std::u16string_view inA, std::u16string_view inB, bool inExact) {
    // With the wildcard at its end, inB is only a prefix, and inA is cut to the same length: with
    // an asterisk as wildcard, "Cor*" against "Corvel" compares "Cor" with "Cor" and gives 0. If
    // inA is shorter than the prefix, the wildcard counts as an ordinary character.
    if (fWildcardOn && inB.ends_with(fWildcard) && inB.size() - 1 <= inA.size()) {
        if (inB.size() == 1) return CompareUniChar(inA.empty() ? u'\0' : inA[0], inB[0], inExact);
        inB.remove_suffix(1);
        inA = inA.substr(0, inB.size());
    }
    const size_t common = std::min(inA.size(), inB.size());
    for (size_t i = 0; i < common; i++)
        if (const int32_t order = CompareUniChar(inA[i], inB[i], inExact)) return order;
    // Reached when the common part is equal; the shorter text then sorts first, so lengths 3 and 5
    // give -1.
    return Sign(int32_t(inA.size()) - int32_t(inB.size()));
}

} // namespace oldpack
