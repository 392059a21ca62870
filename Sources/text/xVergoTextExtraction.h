// Plain characters out of styled text, styled text out of plain characters, and what there is to count.
#pragma once

#include "core/VString.h"
#include "text/xVergoEngine.h"

// Tabs, soft hyphens and returns of all kinds become what they are in a text. Other control characters are dropped, or
// become cell marks.
std::u16string ConvertTextToData(std::u16string_view inText, bool inKeepControls = false);

void WritePlainText(const xVergoEngine& inText, oldpack::VString& ioText, bool inSelectionOnly, bool inAddLineFeed);
void WritePlainText(const xVergoEngine& inText, const xVergoTextRange& inRange, oldpack::VString& ioText,
                    bool inAddLineFeed);

// The selection with a character in place of each object. 0 for the last three leaves their shown text.
struct xVergoObjectCharacters {
    oldpack::UniChar pageBreak, columnBreak, softHyphen, noBreakSpace, picture; // not 0
    oldpack::UniChar pageNumber = 0, date = 0, expression = 0;
};
struct xVergoMappedText {
    struct Object {
        int32_t position; // in the text
        oldpack::UniChar character;
    };
    std::u16string text;
    std::vector<Object> objects; // pictures, page numbers, dates and expressions
};
xVergoMappedText WriteMappedText(const xVergoEngine& inText, const xVergoObjectCharacters& inCharacters);

// For spelling: the paragraph of the selection, the selection, or all when nothing is selected.
struct xVergoSpellingText {
    std::string text;             // Mac Roman
    std::vector<int32_t> objects; // where the text of each computed object begins and ends
    int32_t wordStart = 0, wordEnd = 0;
};
xVergoSpellingText GetSpellingText(const xVergoEngine& inText, bool inParagraph);

struct xVergoStatistics {
    int32_t characters = 0, words = 0, paragraphs = 1, pictures = 0, expressions = 0, softHyphens = 0, pageBreaks = 0,
            columnBreaks = 0, dates = 0, pageNumbers = 0, hyperlinks = 0, rtfExpressions = 0, htmlExpressions = 0;
};
xVergoStatistics CountStatistics(const xVergoEngine& inText);

// Formatting in use.
int32_t GetMaxIndentation(const xVergoEngine& inText); // left, first line and right together
enum class xVergoIndents { kFirstAndLeft, kFirstAndRight, kLeftAndRight };
int32_t GetSelectedIndentation(const xVergoEngine& inText, xVergoIndents inWhich);
int32_t GetPropertyExtreme(const xVergoEngine& inText, int32_t inID, bool inSelection, bool inLargest);
bool UsesPropertyValue(const xVergoEngine& inText, int32_t inID, int32_t inValue);
