// Reads the numbers that people type: with a comma or a point, whatever their settings prefer, and in other units than
// the one that is asked for.
//
//     ReadTypedNumber(u"1,50 cm", u"0.0 in")     // 0.59, in inches
#pragma once

#include <optional>
#include <string_view>

namespace platform {

// The first number in a text; none when it has no digit. The format is the one in which the number is shown: its unit
// is that of the answer. Where it shows whole numbers without a unit, "1,000" can be a thousand.
std::optional<double> ReadTypedNumber(std::u16string_view text, std::u16string_view format);

// Whether a character can be a part of what is read for that format.
bool IsOfTypedNumber(char16_t character, std::u16string_view format);

} // namespace platform
