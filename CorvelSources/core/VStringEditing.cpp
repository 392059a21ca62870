/*
 * Edits a string in place, with positions that count from 1. Text from outside is first converted
 * to the string's own kind, and most changes then end in Splice, which takes an offset from 0.
 * Operands that may be the edited string itself are copied to a VText beforehand, because
 * StCharsAs can point straight into the characters being moved.
 */
#include "VStringConversion.h"

#include "system/VIntlMgr.h"

#include <algorithm>

namespace oldpack {

// A start beyond the end clears the text, while a start below 1 or a negative count leaves it
// alone.
void VString::Substring(int32_t inStart, int32_t inCount) {
    if (inStart > GetLength()) return Clear();
    if (inStart < 1 || inCount < 0) return;
    // The tail goes first, while inStart still fits. For "abcdef" with 2 and 3, Remove(5) leaves
    // "abcd" and Remove(1, 1) leaves "bcd". Limiting inCount to the length keeps the sum from
    // overflowing.
    Remove(inStart + std::min(inCount, GetLength()), INT32_MAX);
    Remove(1, inStart - 1);
}

void VString::Remove(int32_t inIndex, int32_t inCount) {
    if (inIndex < 1 || inIndex > GetLength() || inCount < 1) return;
    Splice(inIndex - 1, std::min(inCount, GetLength() - inIndex + 1), nullptr, 0);
}

void VString::InsertUniChar(UniChar inChar, int32_t inIndex) {
    if (inIndex < 1 || inIndex > GetLength() + 1) return;
    // One UniChar may become several units, so the converted count is used and not 1.
    const StConvertedChars chars(&inChar, 1, kUniChars, GetCharKind());
    if (chars) Splice(inIndex - 1, 0, chars.Data(), chars.Count());
}

// What does not fit is lost from the end.
void VString::Insert(const VString& inOther, int32_t inIndex) {
    if (&inOther == this) return Insert(VText(inOther), inIndex);
    const StCharsAs chars(inOther, GetCharKind());
    if (!chars) return;
    // A position out of range is moved to the nearer end, unlike in InsertUniChar, which then does
    // nothing.
    const int32_t offset = std::clamp(inIndex, 1, GetLength() + 1) - 1;
    const int32_t count = std::min(chars.Count(), fMaxLength - offset);
    // With room for 10, "abcdefgh" taking "XYZW" at 3 is first cut to 6 units and ends as
    // "abXYZWcdef". kept is never below offset, because count is at most fMaxLength - offset.
    const int32_t kept = std::min(GetLength(), fMaxLength - count);
    if (kept < GetLength() && !SetLength(kept)) return;
    Splice(offset, 0, chars.Data(), count);
}

void VString::Replace(const VString& inOther, int32_t inIndex, int32_t inCount) {
    if (&inOther == this) return Replace(VText(inOther), inIndex, inCount);
    if (inIndex < 1 || inIndex > GetLength() || inCount < 0) return;
    const StCharsAs chars(inOther, GetCharKind());
    if (chars) Splice(inIndex - 1, std::min(inCount, GetLength() - inIndex + 1), chars.Data(), chars.Count());
}

void VString::ReplaceAll(const VString& inPattern, const VString& inReplacement, int32_t inStart, int32_t inMaxCount) {
    if (inPattern.IsEmpty()) return;
    const VText pattern(inPattern), replacement(inReplacement); // either may be this text
    int32_t start = inStart;
    // A negative inMaxCount sets no practical limit.
    for (int32_t left = inMaxCount; left != 0; left--) {
        const int32_t found = Find(pattern, start);
        if (!found) return;
        Remove(found, pattern.GetLength());
        Insert(replacement, found);
        // The search goes on behind the replacement; otherwise turning "a" into "aa" would keep
        // finding its own result.
        start = found + replacement.GetLength();
    }
}

bool VString::RemoveLeadingChar(UniChar inChar) {
    if (IsEmpty() || GetUniCharAt(1) != inChar) return false;
    Remove(1, 1);
    return true;
}

static void MapChars(UniChar* ioChars, int32_t inCount, bool inUpper, bool inAccents) {
    if (gIntl)
        return inUpper ? gIntl->ToUpperCase(ioChars, inCount, inAccents)
                       : gIntl->ToLowerCase(ioChars, inCount, inAccents);
    for (UniChar& c : std::span(ioChars, size_t(inCount))) {
        const UniChar first = inUpper ? u'a' : u'A';
        // The two cases of a basic Latin letter differ only in bit 0x20. Without the manager other
        // letters stay, and inAccents has no effect.
        if (c >= first && c < first + 26) c ^= 0x20;
    }
}

void VString::MapCase(bool inUpper, bool inAccents) {
    if (IsUnicode()) {
        const StStringChars chars(*this);
        return MapChars(chars.Uni(), GetLength(), inUpper, inAccents);
    }
    // Byte strings are mapped as Unicode in a VText, whose own MapCase call must take the branch
    // above. The result is converted back and cut to fMaxLength; if that fails, the string is
    // unchanged.
    VText text;
    text.AppendString(*this);
    text.MapCase(inUpper, inAccents);
    const StCharsAs chars(text, GetCharKind());
    if (chars) Splice(0, GetLength(), chars.Data(), std::min(chars.Count(), fMaxLength));
}

void VString::ToUpperCase(bool inAccents) { MapCase(true, inAccents); }
void VString::ToLowerCase(bool inAccents) { MapCase(false, inAccents); }

} // namespace oldpack
