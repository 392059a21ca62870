// What readers and writers of all formats need from streams.
#pragma once

#include "core/VStream.h"

#include <optional>
#include <string>

std::optional<std::string> ReadRest(oldpack::VStream& ioStream); // none: it could not be read

std::string DecodePercents(std::string_view inAddress);

constexpr int32_t GetHexDigit(char16_t inChar) { // -1: none
    if (inChar >= '0' && inChar <= '9') return inChar - '0';
    const char16_t letter = inChar | 0x20;
    return letter >= 'a' && letter <= 'f' ? letter - 'a' + 10 : -1;
}
