// Some characters of a text, perhaps none, with all that holds there. xVergoEngine::Describe answers it for any place;
// the selection is one that is kept.
#pragma once

#include "text/xVergoFormat.h"

struct xVergoCharacterRange {
    int32_t start, end;
    bool operator==(const xVergoCharacterRange&) const = default;
};

struct xVergoTextRange {
    int32_t start = 0, end = 0;         // characters
    int32_t dataStart = 0, dataEnd = 0; // in the data

    // The paragraphs that hold it, and the word.
    int32_t paragraphStart = 0, paragraphEnd = 0;
    int32_t paragraphDataStart = 0, paragraphDataEnd = 0; // with the blocks of the next one's start
    int32_t paragraphEnds = 1, breaks = 0;
    int32_t wordStart = 0, wordEnd = 0;
    bool trailingSpace = false; // the word's end includes it

    bool endsParagraph = false, endsWithBreak = false;
    bool inLastParagraph = true; // no paragraph end follows
    bool isPicture = false;

    xVergoFormat before = {}; // at the start; its paragraph part is that of the paragraph before
    xVergoFormat typing = {}; // what is typed there gets
    xVergoFormat after = {};
    xVergoPropertiesStates states{true}; // which properties have one value throughout

    // False for characters alone, of which paragraphEnd and wordEnd say nothing.
    bool KnowsParagraphs() const { return paragraphEnd >= end; }
    bool IsEmpty() const { return start == end; }
    int32_t GetLength() const { return end - start; }
};
