// Find and replace in the current text of a document.
#pragma once

#include "document/xVergoDocument.h"
#include "text/xVergoTextFind.h"

class xVergoFindReplaceParameters : public oldpack::VObject {
public:
    oldpack::VText searchText; // empty: formatting alone is sought
    xVergoProperties searchProperties;
    xVergoPropertiesStates searchStates; // which of them must match
    oldpack::VText replacementText;
    xVergoProperties replacementProperties;
    xVergoPropertiesStates replacementStates; // which of them to set
    bool wholeWord = false, matchCase = false, wrap = true;
};

bool FindNext(xVergoDocument& ioDocument, const xVergoFindReplaceParameters& inParameters);
bool Replace(xVergoDocument& ioDocument, const xVergoFindReplaceParameters& inParameters);       // the next match
int32_t ReplaceAll(xVergoDocument& ioDocument, const xVergoFindReplaceParameters& inParameters); // answers how many

// The same search in a stored document, without opening it: a character of its body, from 0; -1 for no match, -2 for
// data that are no document.
int32_t FindInNativeData(std::span<const uint8_t> inData, const oldpack::VString& inText, bool inWholeWord,
                         bool inMatchCase);
