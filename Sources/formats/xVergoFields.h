// Fields as RTF and Word have them: an instruction, and its last result as text. Some become objects that compute it.
#pragma once

#include "text/xVergoObjects.h"

#include <optional>

// ---- Reading ----

struct xVergoFieldInstruction {
    std::u16string word;     // in small letters
    std::u16string argument; // the first text in quotes, or what follows an asterisk
    std::u16string link;     // the address to which the result leads
    char16_t symbol = 0;     // shown in place of the result, in the font that the argument names
    bool IsDate() const { return word == u"date" || word == u"time"; } // which stays as it is where it is locked
};
xVergoFieldInstruction ReadFieldInstruction(std::u16string_view inText);

// In place of the result. None: that stays as text. Page numbers have the style given where the field has none.
std::optional<xVergoComputedObject> MakeFieldObject(const xVergoFieldInstruction& inField, int32_t inNumbering);
xVergoComputedObject MakeFieldDate(uint16_t inFormat); // today, now
xVergoComputedObject MakeFieldLink(std::u16string_view inAddress, std::u16string_view inLabel);
uint16_t GetFieldDateFormat(std::u16string_view inPicture); // 0: another than those below

// ---- Writing ----

// By the styles of page numbers, from 0.
constexpr std::u16string_view kFieldNumberings[] = {u"Arabic", u"alphabetic", u"ALPHABETIC", u"roman", u"ROMAN"};

// By the format of its object.
std::u16string MakePageNumberInstruction(uint32_t inFormat);

// For formats of the host, in the user's order.
std::u16string GetFieldDatePicture(int16_t inFormat);

// For 1 to 5. Those that spell hours and minutes out have the words in quotes.
std::u16string GetFieldTimePicture(int16_t inFormat);
