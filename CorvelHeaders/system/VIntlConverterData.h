// The Mac and the Windows character set of one encoding, each with its tables from and to Unicode.
#pragma once

#include "core/VObject.h"

#include <array>
#include <span>
#include <vector>

namespace oldpack {

using VTableBytes = std::span<const uint8_t>; // a table as it is stored, big-endian

// A set of characters of one or two bytes. ASCII stands for itself in all of them.
class VCharSet {
public:
    // Reads one character and advances; a byte that means nothing gives none. A lead byte at the end stands alone.
    void Decode(const uint8_t*& ioSource, const uint8_t* inEnd, UniChar*& ioDest) const;

    // Writes one character, "?" for one that the set lacks. False, and nothing written, when there is no room.
    bool Encode(UniChar inChar, uint8_t*& ioDest, const uint8_t* inDestEnd) const;

    // Tables have one of three layouts. Indexed ones, of one-byte or of two-byte characters, tell in a header which;
    // searched ones hold only the characters that there are. False for a table that is damaged.
    bool ReadIndexed(VTableBytes inToUnicode, VTableBytes inFromUnicode);
    bool ReadSearched(VTableBytes inToUnicode, VTableBytes inFromUnicode);
    bool IsTwoByte() const { return fTwoByte; }

private:
    static constexpr size_t kCodes = 0x10000;

    bool ReadEntries(VTableBytes inTable);
    bool ReadRanges(VTableBytes inTable);
    void SetCharacter(uint16_t inCode, UniChar inChar);

    bool fTwoByte = false;
    std::array<bool, 256> fLeadBytes{};
    std::vector<UniChar> fCharacters = std::vector<UniChar>(256); // by code; 0: means nothing
    std::vector<uint16_t> fCodes = std::vector<uint16_t>(kCodes); // by character: one byte, two bytes, or 0
};

class VIntlConverterData : public VObject, public IRefCountable {
public:
    // The tables come from the host, else from a conversion file beside it, else from the resources.
    explicit VIntlConverterData(int32_t inEncodingCode);

    bool IsTwoByte() const { return fMac.IsTwoByte(); }
    const VCharSet& Mac() const { return fMac; }
    const VCharSet& Win() const { return fWin; }

    // The bytes of a whole conversion file. False when they are none, are damaged, or serve another encoding.
    bool ReadFile(VTableBytes inFile);

private:
    bool LoadFromHost();
    bool LoadFromFiles();
    bool LoadFromResources();

    int32_t fEncodingCode;
    VCharSet fMac, fWin;
};

} // namespace oldpack
