#include "Platform/text/Collation.h"

#include <memory>
#include <string_view>
#include <unicode/coll.h>
#include <unicode/uchar.h>
#include <vector>

namespace platform {

static int32_t Sign(int32_t inDifference) { return (inDifference > 0) - (inDifference < 0); }

// By letters alone, whatever their case and marks.
static int32_t CollateLetters(char16_t inA, char16_t inB) {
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
    char16_t base = 0;
    bool same = false;
};

constexpr char16_t kSymbols = 0xFFFE;  // these follow all letters
constexpr char16_t kNoLetter = 0xFFFF; // halves of pairs and bare marks: equal to the collation, so they go by code

static Place FindPlace(char16_t inChar) {
    static constexpr std::u16string_view kBases = u"ZYXWVUTSRQPONMLKJIHGFEDCBA9876543210";
    if (inChar < 0xC0) return {inChar >= 'a' && inChar <= 'z' ? char16_t(inChar - 32) : inChar, true};
    if (U_IS_SURROGATE(inChar) || U_MASK(u_charType(inChar)) & (U_GC_M_MASK | U_GC_C_MASK)) return {kNoLetter, false};
    if (CollateLetters(inChar, kBases.back()) < 0) return {kSymbols, false};
    for (char16_t base : kBases) {
        const int32_t order = CollateLetters(inChar, base);
        if (order >= 0) return {base, order == 0};
    }
    return {kSymbols, false};
}

static Place PlaceOf(char16_t inChar) {
    static std::vector<Place> places(0x10000); // found once, when first asked for
    Place& place = places[inChar];
    if (!place.base) place = FindPlace(inChar);
    return place;
}

int32_t CompareCharacters(char16_t inA, char16_t inB, bool inExact) {
    if (inA == inB) return 0;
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

} // namespace platform
