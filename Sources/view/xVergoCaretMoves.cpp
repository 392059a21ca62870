/*
 * Works out where a step from a given position leads, and leaves it to SelectWord and
 * SelectParagraph to set a selection. Steps by character hand a short stretch of text to a
 * platform function; word steps take the engine's word bounds and correct them by NextCharacter.
 * Paragraph and line steps go to the edge of the current stretch first, and to that of its
 * neighbour when they start at the edge.
 */
#include "view/xVergoCaretMoves.h"

#include "Platform/text/Unicode.h"
#include "document/xVergoGeometry.h"
#include "document/xVergoWriting.h"

#include <algorithm>

// By a function of texts: the letters around a place are enough to tell which of them belong together.
template <typename Find>
static int32_t FindBeside(const xVergoEngine& inText, int32_t inFrom, Find inFind) {
    constexpr int32_t kAround = 32;
    const int32_t first = std::max(0, inFrom - kAround), last = std::min(inText.GetNbChars(), inFrom + kAround);
    const xVergoTextRange range = inText.Describe(first, last);
    std::u16string characters;
    for (xVergoTextCursor cursor = inText.Walk(range.dataStart, range.dataEnd); cursor.Next();) {
        if (cursor.IsText()) characters += cursor.GetText();
        // An object takes one position in the text, so it must add one unit here, or the index
        // found would not fit when first is added.
        if (cursor.IsObject()) characters += u'\xFFFC';
    }
    return first + int32_t(inFind(characters, size_t(inFrom - first)));
}

int32_t NextCharacter(const xVergoEngine& inText, int32_t inFrom, bool inBackwards) {
    return FindBeside(inText, inFrom, [&](const std::u16string& text, size_t place) {
        return platform::NextCaretPlace(text, place, inBackwards);
    });
}

int32_t PlaceOfBackspace(const xVergoEngine& inText, int32_t inFrom) {
    return FindBeside(inText, inFrom, platform::PlaceOfBackspace);
}

// Where the words around a range begin or end, and never within a letter or an emoji.
static int32_t FindWordEdge(const xVergoEngine& inText, const xVergoTextRange& inRange, bool inBackwards) {
    const int32_t edge = inBackwards ? inRange.wordStart : inRange.wordEnd;
    // One letter back and one forward again returns to the edge if it lies between letters. An
    // edge at 5 within a letter from 4 to 6 gives 4 and 6, and the range grows outwards to one of
    // them.
    const int32_t start = NextCharacter(inText, edge, true), end = NextCharacter(inText, start, false);
    return edge == 0 || edge == end ? edge : inBackwards ? start : end;
}

int32_t NextWord(const xVergoEngine& inText, int32_t inFrom, bool inBackwards) {
    const int32_t next = FindWordEdge(inText, inText.Describe(inFrom, inFrom), inBackwards);
    if (next != inFrom) return next;
    // Already at an edge: one letter further lies in the neighbouring word, whose far edge is the
    // answer. The min and max below guarantee at least that one letter.
    const int32_t beside = NextCharacter(inText, inFrom, inBackwards);
    const int32_t edge = FindWordEdge(inText, inText.Describe(beside, beside), inBackwards);
    return inBackwards ? std::min(beside, edge) : std::max(beside, edge);
}

// Before the return that ends it.
static int32_t GetParagraphTextEnd(const xVergoEngine& inText, int32_t inAt) {
    const xVergoTextRange range = inText.Describe(inAt, inAt);
    return range.inLastParagraph ? inText.GetNbChars() : range.paragraphEnd - 1;
}

int32_t NextParagraph(const xVergoEngine& inText, int32_t inFrom, bool inBackwards) {
    if (inBackwards) {
        const int32_t start = inText.Describe(inFrom, inFrom).paragraphStart;
        // At a start already, the position before it is the return of the previous paragraph. With
        // paragraphs from 0 and 10, going back from 14 gives 10, and from 10 gives 0.
        return start < inFrom || !start ? start : inText.Describe(start - 1, start - 1).paragraphStart;
    }
    const int32_t end = GetParagraphTextEnd(inText, inFrom);
    return end > inFrom || end >= inText.GetNbChars() ? end : GetParagraphTextEnd(inText, inFrom + 1);
}

int32_t NextLineEnd(const xVergoDocument& inDocument, int32_t inFrom, bool inBackwards) {
    const xVergoEngine& text = inDocument.GetEngine();
    const xVergoLines& lines = inDocument.GetLines();
    const int32_t line = lines.FindLineOfCharacter(inFrom).index;
    const auto edge = [&](int32_t index) {
        const xVergoLines::Place place = lines.GetLine(index);
        const int32_t start = place.before.characters, end = start + place->nbChars;
        if (inBackwards || !place->nbChars) return start;
        // The end of a line is the start of the next, where the caret would show a line too low.
        return index + 1 == lines.GetNbLines() ? end : NextCharacter(text, end, true); // its space or return
    };
    const int32_t here = edge(line), next = line + (inBackwards ? -1 : 1);
    return here != inFrom || next < 0 || next >= lines.GetNbLines() ? here : edge(next);
}

void SelectWord(xVergoDocument& ioDocument) {
    xVergoEngine& text = ioDocument.GetEngine();
    const xVergoTextRange range = text.GetSelectedRange();
    // The paragraph's end keeps the return out; the max below keeps what was selected beyond it.
    const int32_t end = std::min(FindWordEdge(text, range, false), GetParagraphTextEnd(text, range.end));
    text.Select(FindWordEdge(text, range, true), std::max(range.end, end));
}

void SelectParagraph(xVergoDocument& ioDocument) {
    xVergoEngine& text = ioDocument.GetEngine();
    text.Select(text.GetParagraphStart(), text.GetParagraphEnd());
}
