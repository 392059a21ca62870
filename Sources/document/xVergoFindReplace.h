// Find and replace in the current text of a document.
#pragma once

#include "core/VArrays.h"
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

// What an area's dialogs for searching begin with and leave, for as long as the area lives.
class xVergoFindReplace : public oldpack::VObject {
public:
    // A text that was not there before becomes the first of its history.
    void SetSearchText(const oldpack::VString& inText) { SetText(parameters.searchText, fFindHistory, inText); }
    void SetReplacementText(const oldpack::VString& inText) {
        SetText(parameters.replacementText, fReplaceHistory, inText);
    }
    const oldpack::VArrayString& GetFindHistory() const { return fFindHistory; }
    const oldpack::VArrayString& GetReplaceHistory() const { return fReplaceHistory; }

    xVergoFindReplaceParameters parameters;

private:
    static void SetText(oldpack::VText& outText, oldpack::VArrayString& ioHistory, const oldpack::VString& inText);

    oldpack::VArrayString fFindHistory, fReplaceHistory; // the latest first
};

bool FindNext(xVergoDocument& ioDocument, const xVergoFindReplaceParameters& inParameters);
// The next match, or all. These tell how many there were, none when it failed.
int32_t Replace(xVergoDocument& ioDocument, const xVergoFindReplaceParameters& inParameters, int32_t& outCount);
int32_t ReplaceAll(xVergoDocument& ioDocument, const xVergoFindReplaceParameters& inParameters, int32_t& outCount);

// The same search in a stored document, without opening it: a character of its body, from 0; -1 for no match, -2 for
// data that are no document.
int32_t FindInNativeData(std::span<const uint8_t> inData, const oldpack::VString& inText, bool inWholeWord,
                         bool inMatchCase);
