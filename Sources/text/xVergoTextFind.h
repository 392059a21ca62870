// Searching a text for characters, for formatting, or for both.
#pragma once

#include "text/xVergoEngine.h"

struct xVergoSearch {
    std::u16string text = {}; // empty: formatting alone
    const xVergoProperties* properties = nullptr;
    const xVergoPropertiesStates* states = nullptr; // which of them must match
    bool wholeWord = false;
    bool matchCase = false;
};

// The first match between two characters of the text.
std::optional<xVergoCharacterRange> Find(const xVergoEngine& inText, int32_t inFrom, int32_t inTo,
                                         const xVergoSearch& inSearch);

// The same in text that no engine holds.
std::optional<xVergoCharacterRange> FindInText(std::u16string_view inText, const xVergoSearch& inSearch);
