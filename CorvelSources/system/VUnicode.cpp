#include "system/VIntlMgr.h"

#include <unicode/utf16.h>
#include <unicode/utf8.h>

namespace oldpack {

constexpr UChar32 kReplacement = 0xFFFD;

// Four bytes or more that name a number beyond the last character.
static bool IsBeyondUnicode(const uint8_t* inBytes, int32_t inCount) {
    return inBytes[0] > 0xF4 || (inBytes[0] == 0xF4 && inCount > 1 && inBytes[1] >= 0x90 && inBytes[1] <= 0xBF);
}

bool ConvertUTF8ToUTF16(const uint8_t* inBytes, int32_t inByteCount, int32_t& outBytesRead, UniChar* outChars,
                        int32_t inCapacity, int32_t& outCharsWritten) {
    int32_t& read = outBytesRead = 0;
    int32_t& written = outCharsWritten = 0;
    while (read < inByteCount) {
        if (IsBeyondUnicode(inBytes + read, inByteCount - read)) return false;
        int32_t next = read;
        UChar32 character;
        U8_NEXT(inBytes, next, inByteCount, character);
        // A character that the input cuts off is left for the next piece.
        if (character < 0 && next == inByteCount && next - read <= U8_COUNT_TRAIL_BYTES(inBytes[read])) break;
        if (character < 0) character = kReplacement;
        if (written + U16_LENGTH(character) > inCapacity) break;
        U16_APPEND_UNSAFE(outChars, written, character);
        read = next;
    }
    return true;
}

bool ConvertUTF16ToUTF8(const UniChar* inChars, int32_t inCharCount, int32_t& outCharsRead, uint8_t* outBytes,
                        int32_t inSize, int32_t& outBytesWritten) {
    int32_t& read = outCharsRead = 0;
    int32_t& written = outBytesWritten = 0;
    while (read < inCharCount) {
        if (read + 1 == inCharCount && U16_IS_LEAD(inChars[read])) break; // its other half may come in the next piece
        int32_t next = read;
        UChar32 character;
        U16_NEXT(inChars, next, inCharCount, character);
        if (U_IS_SURROGATE(character)) character = kReplacement;
        if (written + U8_LENGTH(character) > inSize) break;
        U8_APPEND_UNSAFE(outBytes, written, character);
        read = next;
    }
    return true;
}

} // namespace oldpack
