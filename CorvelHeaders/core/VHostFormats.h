// What the values of the library ask of the host program: how people write dates and times there.
#pragma once

#include "Interface/QoHost.h"

#include <cstdint>

namespace oldpack {

class VString;

class VHostFormats {
public:
    virtual ~VHostFormats() = default;
    virtual int32_t StringToTime(const VString& inText) = 0;
    virtual int32_t GetTwoDigitYearSettings(int32_t& outPivot, int32_t& outCentury) = 0;
    virtual const QoFormatters& GetFormatters() = 0; // asked for once; the host may have none
};

extern VHostFormats* gHostFormats; // while the library runs

} // namespace oldpack
