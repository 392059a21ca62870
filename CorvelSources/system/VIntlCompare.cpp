// Comparison. Characters below U+00C0 compare by code, and that road is kept short: lists and searches live on it.
// All others have their place among them by the Unicode collation: an accented letter stands with its plain one.
#include "system/VIntlMgr.h"

#include <memory>
#include <unicode/coll.h>
#include <unicode/uchar.h>

namespace oldpack {

constexpr UniChar kFirstCollated = 0xC0;

static int32_t Sign(int32_t inDifference) { return (inDifference > 0) - (inDifference < 0); }
static UniChar Weight(UniChar inChar) { return inChar >= 'a' && inChar <= 'z' ? inChar - 32 : inChar; }

// By letters alone, whatever their case and marks.
static int32_t CollateLetters(UniChar inA, UniChar inB) {
    static const std::unique_ptr<icu::Collator> collator = [] {
        UErrorCode error = U_ZERO_ERROR;
        std::unique_ptr<icu::Collator> made(icu::Collator::createInstance(icu::Locale::getRoot(), error));
        if (made) made->setStrength(icu::Collator::PRIMARY);
        return made;
    }();
    if (!collator) return Sign(inA - inB);
    UErrorCode error = U_ZERO_ERROR;
    return collator->compare(&inA, 1, &inB, 1, error);
}

// Where a character stands: after which digit or capital, and whether it is that one but for case and marks.
struct Place {
    UniChar base;
    bool same;
};

constexpr UniChar kSymbols = 0xFFFE;  // these follow all letters
constexpr UniChar kNoLetter = 0xFFFF; // halves of pairs and bare marks: equal to the collation, so they go by code

static Place FindPlace(UniChar inChar) {
    static constexpr std::u16string_view kBases = u"ZYXWVUTSRQPONMLKJIHGFEDCBA9876543210";
    if (U_IS_SURROGATE(inChar) || U_MASK(u_charType(inChar)) & (U_GC_M_MASK | U_GC_C_MASK)) return {kNoLetter, false};
    if (CollateLetters(inChar, kBases.back()) < 0) return {kSymbols, false};
    for (UniChar base : kBases) {
        const int32_t order = CollateLetters(inChar, base);
        if (order >= 0) return {base, order == 0};
    }
    return {kSymbols, false};
}

static Place PlaceOf(UniChar inChar) {
    if (inChar < kFirstCollated) return {Weight(inChar), true};
    static std::array<Place, 0x10000> places; // each is sought once
    Place& place = places[inChar];
    if (!place.base) place = FindPlace(inChar);
    return place;
}

static int32_t CompareCollated(UniChar inA, UniChar inB, bool inExact) {
    Place a = PlaceOf(inA), b = PlaceOf(inB);
    if (inExact) {
        // Small letters follow all capitals, as they do by code.
        if (a.base < kSymbols && u_islower(inA)) a.base += 32;
        if (b.base < kSymbols && u_islower(inB)) b.base += 32;
    }
    if (a.base != b.base) return Sign(a.base - b.base);
    if (a.base == kNoLetter) return Sign(inA - inB);
    if (a.same != b.same) return a.same ? -1 : 1;
    const int32_t order = a.same ? 0 : CollateLetters(inA, inB);
    return order || !inExact ? order : Sign(inA - inB);
}

int32_t VIntlMgr::CompareUniChar(UniChar inA, UniChar inB, bool inExact) {
    if (inA == inB) return 0;
    if (inA >= kFirstCollated || inB >= kFirstCollated) return CompareCollated(inA, inB, inExact);
    return inExact ? Sign(inA - inB) : Sign(Weight(inA) - Weight(inB));
}

int32_t VIntlMgr::CompareChars(std::u16string_view inA, std::u16string_view inB, bool inExact) {
    if (fWildcardOn && inB.ends_with(fWildcard) && inB.size() - 1 <= inA.size()) {
        if (inB.size() == 1) return CompareUniChar(inA.empty() ? u'\0' : inA[0], inB[0], inExact);
        inB.remove_suffix(1);
        inA = inA.substr(0, inB.size());
    }
    const size_t common = std::min(inA.size(), inB.size());
    for (size_t i = 0; i < common; i++)
        if (const int32_t order = CompareUniChar(inA[i], inB[i], inExact)) return order;
    return Sign(int32_t(inA.size()) - int32_t(inB.size()));
}

int32_t VIntlMgr::CompareUniStrings(const VString& inA, const VString& inB, bool inExact) {
    const StStringChars a(inA), b(inB);
    return CompareChars(a.View(), b.View(), inExact);
}

static std::u16string UnicodeOf(const VString& inText, VIntlMgr& inIntl) {
    const StStringChars chars(inText);
    if (inText.IsUnicode()) return std::u16string(chars.View());
    std::u16string text(size_t(inText.GetLength()), u'\0');
    const uint8_t* source = chars.Bytes();
    UniChar* dest = text.data();
    const auto convert = inText.IsMac() ? &VIntlMgr::ConvertMacToUnicode : &VIntlMgr::ConvertWinToUnicode;
    (inIntl.*convert)(source, dest, text.data() + text.size(), inText.GetLength());
    text.resize(size_t(dest - text.data()));
    return text;
}

int32_t VIntlMgr::CompareStrings(const VString& inA, const VString& inB, bool inExact) {
    if (inA.IsUnicode() && inB.IsUnicode()) return CompareUniStrings(inA, inB, inExact);
    return CompareChars(UnicodeOf(inA, *this), UnicodeOf(inB, *this), inExact);
}

} // namespace oldpack
