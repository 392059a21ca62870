/*
 * Converts text between UTF-8 and UTF-16 piece by piece. Each converter takes whole characters
 * only: it stops before one that the input cuts off or the output has no room for, and reports
 * what it read and wrote, so that a caller can go on from there. Broken input becomes U+FFFD
 * instead of an error; only UTF-8 bytes that point beyond U+10FFFF make a conversion fail.
 */
#include "system/VIntlMgr.h"

#include <unicode/utf16.h>

#include <algorithm>

namespace oldpack {

constexpr char32_t kReplacement = 0xFFFD;

// How many bytes the first character takes; 0 when the input cuts it off. A broken sequence counts as one character.
static int32_t ReadUTF8(const uint8_t* inBytes, int32_t inCount, char32_t& outChar) {
    const uint8_t lead = inBytes[0];
    outChar = lead < 0x80 ? lead : kReplacement;
    // Besides ASCII this ends stray trailing bytes (0x80 to 0xBF) and 0xC0 and 0xC1, which could
    // only begin a longer form than needed.
    if (lead < 0xC2 || lead > 0xF4) return 1;

    const int32_t length = lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : 4;
    // The second byte keeps out longer forms than needed, halves of pairs, and what lies beyond the last character.
    uint8_t lowest = lead == 0xE0 ? 0xA0 : lead == 0xF0 ? 0x90 : 0x80;
    uint8_t highest = lead == 0xED ? 0x9F : lead == 0xF4 ? 0x8F : 0xBF;
    // The mask keeps the lead's own bits. For E2 82 AC it is 0x0F, and the character grows from
    // 0x2 to 0x82 to 0x20AC.
    char32_t character = lead & (0x7F >> length);
    for (int32_t i = 1; i < length; i++) {
        if (i == inCount) return 0;
        // The bad byte is not taken, since it may begin a character itself: E2 41 gives U+FFFD,
        // then A.
        if (inBytes[i] < lowest || inBytes[i] > highest) return i;
        character = character << 6 | (inBytes[i] & 0x3F);
        lowest = 0x80, highest = 0xBF;
    }
    outChar = character;
    return length;
}

// Bytes that name a number beyond the last character.
static bool IsBeyondUnicode(const uint8_t* inBytes, int32_t inCount) {
    return inBytes[0] > 0xF4 || (inBytes[0] == 0xF4 && inCount > 1 && inBytes[1] >= 0x90 && inBytes[1] <= 0xBF);
}

bool ConvertUTF8ToUTF16(const uint8_t* inBytes, int32_t inByteCount, int32_t& outBytesRead, UniChar* outChars,
                        int32_t inCapacity, int32_t& outCharsWritten) {
    int32_t& read = outBytesRead = 0;
    int32_t& written = outCharsWritten = 0;
    while (read < inByteCount) {
        if (IsBeyondUnicode(inBytes + read, inByteCount - read)) return false;
        char32_t character;
        const int32_t length = ReadUTF8(inBytes + read, inByteCount - read, character);
        // A pair needs room for both halves, so the output never ends in half a character.
        if (!length || written + (character > 0xFFFF ? 2 : 1) > inCapacity) break;
        if (character > 0xFFFF) outChars[written++] = U16_LEAD(character);
        outChars[written++] = character > 0xFFFF ? U16_TRAIL(character) : UniChar(character);
        read += length;
    }
    return true;
}

static int32_t WriteUTF8(char32_t inChar, uint8_t* outBytes) {
    const int32_t length = inChar < 0x80 ? 1 : inChar < 0x800 ? 2 : inChar < 0x10000 ? 3 : 4;
    // Fills from the back, six bits a byte, and leaves the lead's bits in inChar: U+20AC gives AC,
    // 82, then E0 | 2.
    for (int32_t i = length - 1; i > 0; i--, inChar >>= 6) outBytes[i] = uint8_t(0x80 | (inChar & 0x3F));
    constexpr uint8_t kLeads[] = {0, 0, 0xC0, 0xE0, 0xF0};
    outBytes[0] = uint8_t(kLeads[length] | inChar);
    return length;
}

bool ConvertUTF16ToUTF8(const UniChar* inChars, int32_t inCharCount, int32_t& outCharsRead, uint8_t* outBytes,
                        int32_t inSize, int32_t& outBytesWritten) {
    int32_t& read = outCharsRead = 0;
    int32_t& written = outBytesWritten = 0;
    while (read < inCharCount) {
        const UniChar unit = inChars[read];
        if (U16_IS_LEAD(unit) && read + 1 == inCharCount) break; // its other half may come in the next piece
        const bool pair = U16_IS_LEAD(unit) && U16_IS_TRAIL(inChars[read + 1]);
        char32_t character = U16_IS_SURROGATE(unit) ? kReplacement : unit;
        if (pair) character = char32_t(U16_GET_SUPPLEMENTARY(unit, inChars[read + 1]));
        uint8_t bytes[4];
        const int32_t length = WriteUTF8(character, bytes);
        // Written to a small buffer first, because the length must be known before outBytes is
        // touched.
        if (written + length > inSize) break;
        std::copy_n(bytes, length, outBytes + written);
        written += length;
        read += pair ? 2 : 1;
    }
    return true;
}

} // namespace oldpack
