/*
 * Converts between UTF-16 and the one-byte Mac Roman set with a single table, indexed one way and
 * searched the other.
 */
#include "Platform/text/Unicode.h"

#include <algorithm>
#include <cstdint>

namespace platform {

// The upper half of the set; the lower one is ASCII.
constexpr std::u16string_view kUpperHalf = u"ÄÅÇÉÑÖÜáàâäãåçéèêëíìîïñóòôöõúùûü"
                                           u"†°¢£§•¶ß®©™´¨≠ÆØ∞±≤≥¥µ∂∑∏π∫ªºΩæø"
                                           u"¿¡¬√ƒ≈∆«»…\u00A0ÀÃÕŒœ–—“”‘’÷◊ÿŸ⁄€‹›ﬁﬂ"
                                           u"‡·‚„‰ÂÊÁËÈÍÎÏÌÓÔ\uF8FFÒÚÛÙıˆ˜¯˘˙˚¸˝˛ˇ";
// A byte from 0x80 to 0xFF less 0x80 is then a valid index.
static_assert(kUpperHalf.size() == 128);

std::u16string FromMacRoman(std::string_view inBytes) {
    std::u16string text(inBytes.size(), 0);
    std::transform(inBytes.begin(), inBytes.end(), text.begin(), [](char c) {
        const auto byte = uint8_t(c);
        return byte < 0x80 ? char16_t(byte) : kUpperHalf[byte - 0x80];
    });
    return text;
}

// False if something had no place in the set and became "?". A character of two units gives two of
// them, as each half is looked up alone.
bool ToMacRoman(std::u16string_view inText, std::string& outBytes) {
    bool complete = true;
    outBytes.clear();
    for (char16_t c : inText) {
        const size_t upper = kUpperHalf.find(c);
        const bool known = c < 0x80 || upper != kUpperHalf.npos;
        // "Ä" is at 0 in the table and becomes 0x80.
        outBytes += c < 0x80 ? char(c) : known ? char(0x80 + upper) : '?';
        complete &= known;
    }
    return complete;
}

} // namespace platform
