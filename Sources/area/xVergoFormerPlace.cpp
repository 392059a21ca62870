/*
 * Brings a caret back after the letter around it was read anew. The constructor copies the current
 * area's text, the caret and the word around it. Select returns to that area if it can, and FindIn
 * compares the old characters with the new ones to place the caret.
 */
#include "area/xVergoFormerPlace.h"

#include "text/xVergoSpellingMarks.h"

#include <algorithm>

static std::u16string GetCharacters(const xVergoEngine& inText) { // an object is one
    std::u16string characters;
    for (xVergoTextCursor cursor = inText.Walk(0, inText.GetDataSize()); cursor.Next();) {
        if (cursor.IsText()) characters += cursor.GetText();
        if (cursor.IsObject()) characters += char16_t(cursor.GetTag());
    }
    return characters;
}

// The initializer of fWord reads fPlace, so fPlace must stay declared before it.
xVergoFormerPlace::xVergoFormerPlace(const xVergoDocument& inDocument)
    : fArea(inDocument.GetCurrentAreaNumber()), fPage(inDocument.GetCurrentAreaPage()),
      fText(GetCharacters(inDocument.GetEngine())), fPlace(inDocument.GetEngine().GetFreeEnd()),
      fWord(WidenToWords(inDocument.GetEngine(), {fPlace, fPlace})) {}

void xVergoFormerPlace::Select(xVergoDocument& ioDocument) const {
    if (fArea != kBody) {
        // The letter may have fewer pages now: with 3 left, a former page 5 becomes 2, the last
        // one counted from 0.
        const int32_t page = std::min(fPage, ioDocument.GetPages().GetPageCount() - 1);
        const xVergoTextArea& area = IsHeader(fArea) ? ioDocument.GetHeaderArea(page) : ioDocument.GetFooterArea(page);
        if (area.number != fArea) return;
        ioDocument.SetCurrentArea(fArea, page);
        if (!ioDocument.IsCurrentAreaShown()) return ioDocument.SelectBodyArea();
    }
    xVergoEngine& text = ioDocument.GetEngine();
    const int32_t place = FindIn(text);
    text.Select(place, place);
}

// If "one two" with the caret at 5, in the word from 4 to 7, becomes "new one two", the start
// differs but the end still matches "two", so the caret moves by 4 to 9.
int32_t xVergoFormerPlace::FindIn(const xVergoEngine& inText) const {
    const std::u16string now = GetCharacters(inText);
    const std::u16string_view before = fText;
    const auto moved = int32_t(now.size()) - int32_t(before.size());
    if (fPlace == int32_t(before.size())) return fPlace + moved;
    if (now.starts_with(before.substr(0, size_t(fWord.end)))) return fPlace;
    return now.ends_with(before.substr(size_t(fWord.start))) ? fPlace + moved : inText.GetFreeEnd();
}
