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

// Selects the first match between two characters of the text. False, and the selection stays, when there is none.
bool Find(xVergoEngine& ioText, int32_t inFrom, int32_t inTo, const xVergoSearch& inSearch);

// The same in text that no engine holds: the character at which a match begins, or -1.
int32_t FindInText(std::u16string_view inText, const xVergoSearch& inSearch);
