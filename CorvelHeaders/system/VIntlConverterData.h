// The four tables between the Mac and Windows character sets of one encoding and Unicode.
#pragma once

#include "core/VObject.h"

#include <string>
#include <vector>

namespace oldpack {

class VIntlConverterData : public VObject, public IRefCountable {
public:
    // Tables come from the host, else from a conversion file beside it, else from the library's resources.
    explicit VIntlConverterData(int32_t inEncodingCode);
    ~VIntlConverterData() override;

    bool IsTwoByte() const { return fTwoByte; }
    int32_t GetEncodingCode() const { return fEncodingCode; }

    // One character; both pointers advance. inEnd bounds the source: a lead byte at the end stands alone.
    void MacIn(const uint8_t*& ioSource, const uint8_t* inEnd, UniChar*& ioDest) const;
    void WinIn(const uint8_t*& ioSource, const uint8_t* inEnd, UniChar*& ioDest) const;
    void MacOut(const UniChar*& ioSource, uint8_t*& ioDest, const uint8_t* inDestEnd) const;
    void WinOut(const UniChar*& ioSource, uint8_t*& ioDest, const uint8_t* inDestEnd) const;

private:
    int32_t fEncodingCode;
    bool fTwoByte = false;
};

} // namespace oldpack
