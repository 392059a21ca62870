// The Mac and the Windows character set of one encoding, each with its tables from and to Unicode.
#pragma once

#include "core/VObject.h"

#include <array>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

namespace oldpack {

// A set of characters of one or two bytes. ASCII stands for itself in all of them.
class VCharSet {
public:
    // Reads one character and advances; a byte that means nothing gives none. A lead byte at the end stands alone.
    void Decode(const uint8_t*& ioSource, const uint8_t* inEnd, UniChar*& ioDest) const;

    // Writes one character, "?" for one that the set lacks. False, and nothing written, when there is no room.
    bool Encode(UniChar inChar, uint8_t*& ioDest, const uint8_t* inDestEnd) const;

    bool Has(UniChar inChar) const { return inChar < 0x80 || CodeOf(inChar); }
    bool IsLeadByte(uint8_t inByte) const { return inByte >= 0x80 && fLeadBytes[inByte]; }

    void FromICU(const char* inName);

private:
    uint16_t CodeOf(UniChar inChar) const { return fCodes.empty() ? 0 : fCodes[inChar]; }

    std::array<UniChar, 256> fSingle{}; // 0: means nothing
    std::array<bool, 256> fLeadBytes{};
    std::vector<UniChar> fPairs;  // by lead and trail byte; empty when there are none
    std::vector<uint16_t> fCodes; // by character: one byte, two bytes, or 0
};

class VIntlConverterData : public VObject, public IRefCountable {
public:
    explicit VIntlConverterData(int32_t inEncodingCode);

    int32_t GetEncodingCode() const { return fEncodingCode; }
    bool IsTwoByte() const { return fTwoByte; }
    const VCharSet& Mac() const { return fMac; }
    const VCharSet& Win() const { return fWin; }

private:
    int32_t fEncodingCode;
    bool fTwoByte = false;
    VCharSet fMac, fWin;
};

} // namespace oldpack
