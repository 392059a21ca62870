/*
 * Says what a tag name means for the text, from one constant table, and converts between the seven
 * sizes of a page and points. A lookup gives a pointer to a row, and the row then answers how much
 * of a break belongs around the element. Nothing here changes at run time, so rows can be kept and
 * compared by address.
 */
#include "formats/html/xVergoHTMLElements.h"

#include <algorithm>

using enum xVergoHTMLMeaning;

// The order is that of bytes and the search depends on it. The columns behind the meaning are
// property, value, size and fixed width. A row that needs a later column but sets no property has
// -1 in the first, as "big" does to reach its size 4.
static constexpr xVergoHTMLElement kElements[] = {
    // sorted by name
    {"a", kLink},
    {"address", kBlock, PROP_ITALIC, 1},
    {"annotation", kSkipped}, // formulas once more, as code
    {"annotation-xml", kSkipped},
    {"applet", kSkipped},
    {"article", kBlock},
    {"aside", kBlock},
    {"b", kCharacters, PROP_BOLD, 1},
    {"big", kCharacters, -1, 0, 4},
    {"blockquote", kQuote},
    {"body", kWholePage},
    {"br", kLineBreak},
    {"caption", kBlock},
    {"center", kBlock, PROP_ALIGNMENT, 1},
    {"cite", kCharacters, PROP_ITALIC, 1},
    {"code", kCharacters, -1, 0, 0, true},
    {"datalist", kSkipped},
    {"dd", kTerm, -1, 1},
    {"del", kCharacters, PROP_STRIKE, 1},
    {"details", kBlock},
    {"dfn", kCharacters, PROP_ITALIC, 1},
    {"dir", kList, -1, kDiscs},
    {"div", kBlock},
    {"dl", kTerms},
    {"dt", kTerm},
    {"em", kCharacters, PROP_ITALIC, 1},
    {"fieldset", kBlock},
    {"figcaption", kBlock},
    {"figure", kBlock},
    {"font", kFont},
    {"footer", kBlock},
    {"form", kBlock},
    {"h1", kHeading, PROP_BOLD, 1, 6},
    {"h2", kHeading, PROP_BOLD, 1, 5},
    {"h3", kHeading, PROP_BOLD, 1, 4},
    {"h4", kHeading, PROP_BOLD, 1, 3},
    {"h5", kHeading, PROP_BOLD, 1, 2},
    {"h6", kHeading, PROP_BOLD, 1, 1},
    {"header", kBlock},
    {"hr", kRule},
    {"i", kCharacters, PROP_ITALIC, 1},
    {"iframe", kSkipped},
    {"img", kImage},
    {"ins", kCharacters, PROP_UNDERLINE, 1},
    {"kbd", kCharacters, -1, 0, 0, true},
    {"legend", kBlock},
    {"li", kItem},
    {"main", kBlock},
    {"menu", kList, -1, kDiscs},
    {"nav", kBlock},
    {"ol", kList, -1, kNumbers},
    {"p", kParagraph},
    {"pre", kPreformatted, -1, 0, 2, true},
    {"s", kCharacters, PROP_STRIKE, 1},
    {"samp", kCharacters, -1, 0, 0, true},
    {"script", kSkipped, -1, 1},
    {"section", kBlock},
    {"select", kSkipped},
    {"small", kCharacters, -1, 0, 2},
    {"span", kSpan},
    {"strike", kCharacters, PROP_STRIKE, 1},
    {"strong", kCharacters, PROP_BOLD, 1},
    {"style", kSkipped, -1, 1},
    {"sub", kCharacters, PROP_VERTICAL, 2},
    {"summary", kBlock},
    {"sup", kCharacters, PROP_VERTICAL, 1},
    {"svg", kSkipped},
    {"table", kTable},
    {"td", kCell},
    {"template", kSkipped},
    {"th", kCell, PROP_BOLD, 1},
    {"title", kSkipped},
    {"tr", kRow},
    {"tt", kCharacters, -1, 0, 0, true},
    {"u", kCharacters, PROP_UNDERLINE, 1},
    {"ul", kList, -1, kDiscs},
    {"var", kCharacters, PROP_ITALIC, 1},
};

// Compares exactly, and the names are in lower case, so "B" is not found where "b" is. The row
// belongs to the table and must not be freed.
const xVergoHTMLElement* FindHTMLElement(std::string_view inName) {
    const auto* found = std::ranges::lower_bound(kElements, inName, {}, &xVergoHTMLElement::name);
    return found != std::end(kElements) && found->name == inName ? found : nullptr;
}

// A meaning that isn't named here gives no break, cells and the whole page among them. One that is
// added to the enum lands there too until it gets a case.
xVergoHTMLBreak xVergoHTMLElement::GetBreak() const {
    switch (meaning) {
    case kBlock:
    case kParagraph:
    case kHeading:
    case kQuote:
    case kPreformatted:
    case kList:
    case kTerms:
    case kTable: return xVergoHTMLBreak::kParagraph;
    case kItem:
    case kTerm:
    case kRow: return xVergoHTMLBreak::kLine;
    default: return xVergoHTMLBreak::kNone;
    }
}

// In points, for sizes 1 to 7. It must keep rising, as GetHTMLSizeOf searches it.
static constexpr int32_t kSizes[] = {8, 10, 12, 14, 18, 24, 36};

// Size 3 is 12 points; 0 gives the 8 of size 1 and 9 the 36 of size 7.
int32_t GetHTMLFontSize(int32_t inSize) { return kSizes[std::clamp<int32_t>(inSize, 1, std::size(kSizes)) - 1]; }

int32_t GetHTMLSizeOf(int32_t inPoints) {
    // The search stops before the last entry and returns it when nothing earlier is large enough.
    // So 13 points give size 4, whose 14 is the first that suffices, and 48 points give 7 rather
    // than an index past the table.
    const auto* last = std::end(kSizes) - 1;
    return int32_t(std::lower_bound(std::begin(kSizes), last, inPoints) - kSizes) + 1;
}
