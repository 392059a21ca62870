/*
 * Converts between a character set of one or two bytes and UniChar. ReadIndexed or ReadSearched
 * first fills the tables from one of two layouts; Decode then uses fCharacters and fLeadBytes, and
 * Encode uses fCodes. Codes below 0x80 stand for themselves in both directions and bypass the
 * tables.
 */
#include "system/VIntlConverterData.h"

#include "Platform/Bytes.h"

namespace oldpack {

using platform::GetU16;

void VCharSet::Decode(const uint8_t*& ioSource, const uint8_t* inEnd, UniChar*& ioDest) const {
    const uint8_t byte = *ioSource++;
    if (byte < 0x80) {
        *ioDest++ = byte;
        return;
    }
    UniChar character = 0;
    if (fLeadBytes[byte] && ioSource < inEnd) {
        // Lead byte 0x81 followed by 0x40 looks up 0x8140. A lead byte at the very end has no
        // partner and is looked up alone.
        character = fCharacters[byte << 8 | *ioSource];
        // After a pair that means nothing, a plain letter is still one.
        if (character || *ioSource >= 0x80) ioSource++;
    } else {
        character = fCharacters[byte];
    }
    // A code without a character is dropped, so the output may be shorter than the input.
    if (character) *ioDest++ = character;
}

bool VCharSet::Encode(UniChar inChar, uint8_t*& ioDest, const uint8_t* inDestEnd) const {
    uint16_t code = inChar < 0x80 ? inChar : fCodes[inChar];
    // 0 in fCodes means that there is no code, and a question mark is written; only character 0
    // itself may give 0.
    if (!code && inChar) code = '?';
    // The room is checked before anything is written, so a pair is never cut in half.
    if (inDestEnd - ioDest < (code > 0xFF ? 2 : 1)) return false;
    if (code > 0xFF) *ioDest++ = uint8_t(code >> 8);
    *ioDest++ = uint8_t(code);
    return true;
}

void VCharSet::SetCharacter(uint16_t inCode, UniChar inChar) {
    if (inCode > 0xFF) {
        fLeadBytes[inCode >> 8] = true;
        // The table grows to full size with the first two-byte code; a one-byte set never needs
        // that.
        fCharacters.resize(kCodes);
    }
    fCharacters[inCode] = inChar;
}

bool VCharSet::ReadIndexed(VTableBytes inToUnicode, VTableBytes inFromUnicode) {
    constexpr size_t kKind = 8, kHeader = 12, kFlags = 256;
    if (inToUnicode.size() < kHeader || inFromUnicode.size() < kHeader) return false;
    const uint16_t kind = GetU16(&inToUnicode[kKind]);
    if (kind < 1 || kind > 2 || GetU16(&inFromUnicode[kKind]) != kind) return false;
    fTwoByte = kind == 2;

    const VTableBytes flags = inToUnicode.subspan(kHeader);
    const size_t skipped = fTwoByte ? 2 * kFlags : 0; // the second block is for other readers
    if (flags.size() < skipped + 512 || inFromUnicode.size() < kHeader + kCodes * kind) return false;
    const VTableBytes characters = flags.subspan(skipped);
    const size_t codes = fTwoByte ? std::min(characters.size() / 2, kCodes) : 256;
    for (size_t code = 0x80; code < codes; code++) {
        // The flags are indexed by lead byte: without a flag at 0x81, the codes 0x8100 to 0x81FF
        // are skipped.
        if (code > 0xFF && !flags[code >> 8]) continue;
        if (const UniChar character = GetU16(&characters[2 * code])) SetCharacter(uint16_t(code), character);
    }
    const uint8_t* outputs = &inFromUnicode[kHeader];
    for (size_t c = 0; c < kCodes; c++) fCodes[c] = fTwoByte ? GetU16(outputs + 2 * c) : outputs[c];
    return true;
}

bool VCharSet::ReadSearched(VTableBytes inToUnicode, VTableBytes inFromUnicode) {
    return ReadEntries(inToUnicode) && ReadRanges(inFromUnicode);
}

bool VCharSet::ReadEntries(VTableBytes inTable) {
    if (inTable.size() < 4) return false;
    const uint16_t keyLength = GetU16(&inTable[0]);
    if (keyLength == 1) {
        const VTableBytes characters = inTable.subspan(2);
        if (characters.size() < 512) return false;
        for (size_t byte = 0x80; byte < 0x100; byte++) fCharacters[byte] = GetU16(&characters[2 * byte]);
        return true;
    }
    const size_t count = GetU16(&inTable[2]);
    const VTableBytes entries = inTable.subspan(4);
    if (keyLength != 2 || entries.size() < 4 * count) return false;
    for (size_t i = 0; i < count; i++) {
        const uint8_t* entry = &entries[4 * i];
        // An entry is the character, then its key: key bytes 0x81 0x40 give 0x8140, while 0x85
        // 0x00 gives 0x85.
        const uint16_t code = entry[3] ? GetU16(entry + 2) : entry[2]; // a shorter key ends with 0
        if (entry[2] >= 0x80) SetCharacter(code, GetU16(entry));
    }
    return true;
}

bool VCharSet::ReadRanges(VTableBytes inTable) {
    if (inTable.size() < 4) return false;
    const uint16_t width = GetU16(&inTable[0]);
    if (width < 1 || width > 2) return false;
    fTwoByte = width == 2;
    VTableBytes rest = inTable.subspan(4);
    for (int ranges = GetU16(&inTable[2]); ranges > 0; ranges--) {
        if (rest.size() < 4) return false;
        const uint32_t first = GetU16(&rest[0]), last = GetU16(&rest[2]);
        rest = rest.subspan(4);
        // Checked before the loop reads: a range from 0x41 to 0x43 needs 6 bytes.
        if (last < first || rest.size() < 2 * (last - first + 1)) return false;
        // The counter is wider than 16 bits, since a range ending at 0xFFFF would otherwise never
        // end. As above, a second byte of 0 marks a one-byte code.
        for (uint32_t character = first; character <= last; character++, rest = rest.subspan(2))
            fCodes[character] = rest[1] ? GetU16(&rest[0]) : rest[0];
    }
    return true;
}

} // namespace oldpack
