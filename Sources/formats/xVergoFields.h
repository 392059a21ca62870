// Fields as RTF and Word have them: an instruction, and its last result as text. Some become objects that compute it.
#pragma once

#include "text/xVergoObjects.h"

#include <optional>
#include <vector>

// ---- Reading ----

struct xVergoFieldInstruction {
    std::u16string word;     // in small letters
    std::u16string argument; // the first text in quotes, or what follows an asterisk
    std::u16string link;     // the address to which the result leads
    char16_t symbol = 0;     // shown in place of the result, in the font that the argument names
    bool IsDate() const { return word == u"date" || word == u"time"; }    // which stays as it is where it is locked
    bool HidesResult() const { return word == u"ask" || word == u"set"; } // it is for other fields
};
xVergoFieldInstruction ReadFieldInstruction(std::u16string_view inText);

// In place of the result. None: that stays as text. Page numbers have the style given where the field has none.
std::optional<xVergoComputedObject> MakeFieldObject(const xVergoFieldInstruction& inField, int32_t inNumbering);
xVergoComputedObject MakeFieldDate(uint16_t inFormat); // today, now
xVergoComputedObject MakeFieldLink(std::u16string_view inAddress, std::u16string_view inLabel);
uint16_t GetFieldDateFormat(std::u16string_view inPicture); // 0: another than those below

// Without a result, buttons show a part of their instruction, and so do words with a reading aid. Fields within it are
// marked by a character below a space. Empty: it shows nothing.
std::u16string_view FindShownPart(std::u16string_view inInstruction);

// What somebody has chosen in a form.
struct xVergoFormField {
    static constexpr int32_t kNotChosen = 25;
    int32_t chosen = kNotChosen, standard = 0; // the entry of a list, or whether a box is ticked
    std::vector<std::u16string> entries = {};
    std::u16string GetText(std::u16string_view inWord) const; // empty for other fields
};

// ---- Writing ----

// By the styles of page numbers, from 0.
constexpr std::u16string_view kFieldNumberings[] = {u"Arabic", u"alphabetic", u"ALPHABETIC", u"roman", u"ROMAN"};

// By the format of its object.
std::u16string MakePageNumberInstruction(uint32_t inFormat);

// For formats of the host, in the user's order.
std::u16string GetFieldDatePicture(int16_t inFormat);

// For 1 to 5. Those that spell hours and minutes out have the words in quotes.
std::u16string GetFieldTimePicture(int16_t inFormat);
