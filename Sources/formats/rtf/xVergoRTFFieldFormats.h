// How fields of RTF give the formats of page numbers and times.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// By the styles of page numbers, from 0.
constexpr std::u16string_view kRTFNumberings[] = {u"Arabic", u"alphabetic", u"ALPHABETIC", u"roman", u"ROMAN"};

// The instruction of a page number, by the format of its object; Word documents have the same.
std::u16string MakePageNumberInstruction(uint32_t inFormat);

// For formats of the host. Short dates, 1, 4 and 7, are in the user's order.
std::u16string GetRTFDatePicture(int16_t inFormat);

// For 1 to 5. Those that spell hours and minutes out have the words in quotes.
std::u16string GetRTFTimePicture(int16_t inFormat);
