// What spelling is checked in, and the marks that wrong words get.
#pragma once

#include "text/xVergoEngine.h"

#include <span>

// The text from a character on, at most to another one, with one unit for each character. It is cut where a word ends.
std::u16string GetTextToCheck(const xVergoEngine& inText, int32_t inFrom, int32_t inTo);

// With the rest of what stands without a gap at both ends: whether a word is right depends on nothing else.
xVergoCharacterRange WidenToWords(const xVergoEngine& inText, xVergoCharacterRange inRange);

// Of the words between two characters, these are marked, and no others. Where that is so, nothing changes.
void MarkWords(xVergoEngine& ioText, int32_t inFrom, int32_t inTo, std::span<const xVergoCharacterRange> inWords);

// What is new of a word's replacement: "etc." in front of a full stop has that already.
std::u16string_view GetNewPart(const xVergoEngine& inText, const xVergoCharacterRange& inWord,
                               std::u16string_view inReplacement);

// The marked word that the selection lies in or touches.
std::optional<xVergoCharacterRange> FindMarkedWord(const xVergoEngine& inText);
