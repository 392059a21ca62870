#include "system/VIntlConverterData.h"

#include "Platform/Text.h"

namespace oldpack {

void VCharSet::Decode(const uint8_t*& ioSource, const uint8_t* inEnd, UniChar*& ioDest) const {
    const uint8_t byte = *ioSource++;
    UniChar character = byte;
    if (byte >= 0x80) {
        const bool pair = fLeadBytes[byte] && ioSource < inEnd;
        character = pair ? fPairs[byte << 8 | *ioSource++] : fSingle[byte];
        if (!character) return;
    }
    *ioDest++ = character;
}

bool VCharSet::Encode(UniChar inChar, uint8_t*& ioDest, const uint8_t* inDestEnd) const {
    uint16_t code = inChar < 0x80 ? inChar : CodeOf(inChar);
    if (!code && inChar) code = '?';
    if (inDestEnd - ioDest < (code > 0xFF ? 2 : 1)) return false;
    if (code > 0xFF) *ioDest++ = uint8_t(code >> 8);
    *ioDest++ = uint8_t(code);
    return true;
}

void VCharSet::FromICU(const char* inName) {
    fCodes.assign(0x10000, 0);
    for (int byte = 0x80; byte < 0x100; byte++) {
        const char bytes[] = {char(byte)};
        fSingle[byte] = platform::FromCharset({bytes, 1}, inName)->front();
        fCodes[fSingle[byte]] = uint16_t(byte);
    }
}

VIntlConverterData::VIntlConverterData(int32_t inEncodingCode) : fEncodingCode(inEncodingCode) {
    fMac.FromICU("macintosh");
    fWin.FromICU("windows-1252");
}

} // namespace oldpack
