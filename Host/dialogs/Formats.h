// The host's display formats, in the language of the user's settings.
//
//   dates   1 05/03/2026   2 Thu, March 5, 2026   3 Thursday, March 5, 2026   4 05/03/26
//           5 March 5, 2026   6 Mar 5, 2026   7 as 1      (0, and any other number: as 1)
//   times   1 14:05:09   2 14:05   3 14 hours 5 minutes 9 seconds   4 14 hours 5 minutes   5 2:05 PM
//           (0, and any other number: as 1)
//   numbers "###,##0.00": # is a digit that may be missing, 0 one that may not, with the user's separators, or with its
//           own in "#.##0,00" and "0,00"; what stands around the digits is written as it is, and after a semicolon
//           follows the form of negative numbers
//   texts   "(###) ###-####": each # takes a character, the last one first; what is left over stands in front
//
// A missing date (0/0/0) and a missing time (below 0) give an empty text.
#pragma once

#include "Interface/QoHost.h"

#include <string>

namespace host {

std::u16string FormatDate(const HostDate& date, int16_t format);
std::u16string FormatTime(int32_t seconds, int16_t format);
std::u16string FormatNumber(const std::u16string& number, std::u16string format); // unchanged when it is none
std::u16string FormatText(const std::u16string& text, const std::u16string& format);

// Seconds since midnight, or -1: "14:05", "2:05:09 PM".
int32_t ParseTime(std::u16string_view text);
HostDate ParseDate(const std::u16string& text); // 0/0/0 for none: "3/5/2026", "03/05/26", "2026-03-05"

} // namespace host
