/*
 * Finds and compares texts of any two kinds by viewing both as UniChars. Find, BeginsWith and
 * EndsWith share FindChars, with positions from 1 and 0 for nothing found, while the comparisons
 * all end in CompareText. Case counts only when inOptions is not 0. The global manager gIntl
 * supplies the wildcard and the rules for letters beyond basic Latin; without it only a to z are
 * folded.
 */
#include "VStringConversion.h"

#include "system/VIntlMgr.h"

#include <algorithm>

namespace oldpack {

// Without regard to case; marks are a matter of the international manager.
static UniChar FoldLatin(UniChar inChar) { return inChar >= 'a' && inChar <= 'z' ? inChar - 32 : inChar; }

static bool IsSameLetter(UniChar inA, UniChar inB) {
    if (inA == inB) return true;
    // The manager is asked only when one of the two is 0xC0 or above, where the accented letters
    // of Latin-1 begin; all else is settled by the cheap fold.
    if (!gIntl || (inA < 0xC0 && inB < 0xC0)) return FoldLatin(inA) == FoldLatin(inB);
    return gIntl->CompareUniChar(inA, inB, false) == 0;
}

// 1-based, as Find answers.
static int32_t FindChars(std::u16string_view inText, std::u16string_view inPattern, int32_t inStart, bool inExact) {
    if (inPattern.size() > inText.size()) return 0;
    if (gIntl && gIntl->IsWildcardOn() && inPattern.size() > 1 && inPattern.back() == gIntl->GetWildcard()) {
        inPattern.remove_suffix(1); // it stands for one character, whichever
        // The text gives up its last character too, so that one is left for the wildcard. With "@"
        // as wildcard, "bc@" is found at 2 in "abcd" but not in "abc".
        inText.remove_suffix(1);
    }
    // A failed find returns the largest size_t, and adding 1 wraps it to 0.
    if (inExact) return int32_t(inText.find(inPattern, size_t(inStart - 1)) + 1);
    const auto found =
        std::search(inText.begin() + inStart - 1, inText.end(), inPattern.begin(), inPattern.end(), IsSameLetter);
    return found == inText.end() ? 0 : int32_t(found - inText.begin()) + 1;
}

int32_t VString::Find(const VString& inPattern, int32_t inStart, int32_t inOptions) const {
    const int32_t start = std::max(inStart, 1);
    if (start > GetLength() || inPattern.IsNull()) return 0;
    const StCharsAs text(*this, kUniChars), pattern(inPattern, kUniChars);
    return FindChars(text.View(), pattern.View(), start, inOptions != 0);
}

bool VString::BeginsWith(const VString& inOther, int32_t inOptions) const {
    if (IsEmpty() || inOther.IsNull()) return false;
    const StCharsAs text(*this, kUniChars), start(inOther, kUniChars);
    // The text is cut to the length of the pattern first, so the search does not run through all
    // of a long text for a match that would not count.
    return FindChars(text.View().substr(0, start.View().size()), start.View(), 1, inOptions != 0) == 1;
}

bool VString::EndsWith(const VString& inOther, int32_t inOptions) const {
    if (inOther.IsEmpty()) return true;
    // ".jpg" in "photo.jpg" can only start at 9 - 4 + 1 = 6. A pattern longer than the text gives
    // 0 or less and is refused.
    const int32_t start = GetLength() - inOther.GetLength() + 1;
    return start > 0 && Find(inOther, start, inOptions) == start;
}

// Compares exact units, so case matters here without any option. Backwards, inStart is the last
// position looked at, and one beyond the end means the whole text.
int32_t VString::FindUniChar(UniChar inChar, int32_t inStart, bool inBackwards) const {
    if (inBackwards && inStart < 1) return 0;
    const StCharsAs chars(*this, kUniChars);
    const size_t start = size_t(std::max(inStart, 1)) - 1;
    const size_t found = inBackwards ? chars.View().rfind(inChar, start) : chars.View().find(inChar, start);
    return int32_t(found + 1); // nothing found is -1
}

// What is null stands before everything else.
int32_t VString::CompareText(const VString& inOther, int32_t inOptions) const {
    // A null text against one that is not gives 0 - 1 = -1, the reverse gives 1, and two nulls are
    // equal.
    if (IsNull() || inOther.IsNull()) return inOther.IsNull() - IsNull();
    const StCharsAs mine(*this, kUniChars), others(inOther, kUniChars);
    const std::u16string_view a = mine.View(), b = others.View();
    if (gIntl) return gIntl->CompareStrings(a, b, inOptions != 0);
    const auto fold = [inOptions](UniChar c) { return inOptions ? c : FoldLatin(c); };
    const auto order = std::lexicographical_compare_three_way(
        a.begin(), a.end(), b.begin(), b.end(), [&](UniChar x, UniChar y) { return fold(x) <=> fold(y); });
    // Reduces the ordering to -1, 0 or 1. Where one text begins with the other, the shorter stands
    // first.
    return (order > 0) - (order < 0);
}

int32_t VString::CompareTextOptionOff(const VString& inOther, int32_t inOptions) const {
    if (!gIntl) return CompareText(inOther, inOptions);
    const bool wasOn = gIntl->IsWildcardOn();
    // The switch belongs to the shared manager, so it is off for everyone during the comparison
    // and must be put back before returning.
    gIntl->SetWildcardOn(false);
    const int32_t order = CompareText(inOther, inOptions);
    gIntl->SetWildcardOn(wasOn);
    return order;
}

int32_t VString::CompareToBytes(const void* inBytes, int32_t inCount, int32_t inKind, int32_t inOptions) const {
    // Up to 255 bytes fit a string of fixed size; only longer ones need a VText.
    if (inCount > 255) {
        VText text;
        text.AppendBytes(inBytes, inCount, ToByteKind(inKind));
        return CompareText(text, inOptions);
    }
    VStr<255> text;
    text.AppendBytes(inBytes, inCount, ToByteKind(inKind));
    return CompareText(text, inOptions);
}

int32_t VString::CompareToPString(const uint8_t* inText, int32_t inKind, int32_t inOptions) const {
    // The first byte is the length, so the characters start behind it.
    return CompareToBytes(inText + 1, *inText, inKind, inOptions);
}

int32_t VString::CompareToCString(const char* inText, int32_t inKind, int32_t inOptions) const {
    return CompareToBytes(inText, CStringLength(inText), inKind, inOptions);
}

} // namespace oldpack
