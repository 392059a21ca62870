// What the elements of a page mean for a text. Elements that aren't listed mean nothing, their content does.
#pragma once

#include "text/xVergoProperties.h"

#include <string_view>

enum class xVergoHTMLMeaning : uint8_t {
    // Within lines. These may overlap others, and go on in the next block when they are not closed.
    kCharacters,
    kSpan, // which may be a tab, and ends with its block
    kFont,
    kLink,

    // Blocks.
    kBlock,
    kParagraph,
    kHeading,
    kQuote,
    kPreformatted,
    kWholePage,
    kList,
    kItem,
    kTerms,
    kTerm,
    kTable,
    kRow,
    kCell,

    // Without content.
    kLineBreak,
    kRule,
    kImage,

    kSkipped, // with its content
};

enum class xVergoHTMLBreak : uint8_t { kNone, kLine, kParagraph }; // the last one leaves some space

struct xVergoHTMLElement {
    std::string_view name;
    xVergoHTMLMeaning meaning;
    int8_t property = -1; // that the element sets
    int8_t value = 0;     // or a list's type, whether a description is indented, whether what is skipped is code
    int8_t size = 0;      // of its characters, from 1 to 7
    bool isFixed = false; // characters of one width

    bool IsInline() const { return meaning <= xVergoHTMLMeaning::kLink; }
    bool HasContent() const { return meaning < xVergoHTMLMeaning::kLineBreak; }
    xVergoHTMLBreak GetBreak() const; // before and behind it
};

enum xVergoHTMLListType : int8_t {
    kDiscs = 1,
    kSquares,
    kCircles,
    kNumbers,
    kLetters,
    kCapitals,
    kRoman,
    kRomanCapitals
};

const xVergoHTMLElement* FindHTMLElement(std::string_view inName); // null for one that means nothing

int32_t GetHTMLFontSize(int32_t inSize); // in points; sizes out of range are the nearest
int32_t GetHTMLSizeOf(int32_t inPoints); // the smallest size that is as large
