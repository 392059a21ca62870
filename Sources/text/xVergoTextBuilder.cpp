/*
 * Builds styled text in one string while the caller changes the format between calls. Character
 * blocks are written just ahead of the text that needs them, as the difference from fBefore.
 * Paragraph blocks wait until the paragraph ends and are then inserted at its start, fParagraph,
 * because only then is its format final. What is inserted ahead of existing text moves the marks
 * behind it along.
 */
#include "text/xVergoTextBuilder.h"

#include "text/xVergoParagraphDirection.h"
#include "text/xVergoTextCursor.h"

#include <algorithm>

void xVergoTextBuilder::WriteCharacterChanges() {
    // Comes ahead of the early return: the callers append something next, changes or not, and a
    // return is then no longer the end.
    fEndsWithReturn = false;
    if (format.properties.HasCharactersOf(fBefore.properties)) return;
    AppendCharacterChanges(fText, fBefore.properties, format.properties);
    fBefore.properties.CopyCharacter(format.properties);
}

// Where its own first letter would have it read from the left, a mark comes before that.
void xVergoTextBuilder::MarkRightToLeft() {
    constexpr char16_t mark = 0x200F;
    size_t start = fText.size();
    xVergoParagraphDirection direction;
    const std::u16string_view paragraph = std::u16string_view(fText).substr(fParagraph);
    for (xVergoTextCursor cursor(paragraph, xVergoTextCursor::kShownText, int32_t(fParagraph)); cursor.Next();) {
        // The first item that is no property block gives the place, so the mark goes behind the
        // blocks in front. If there is none, start stays at the end and nothing is inserted.
        if (!cursor.IsProperty()) start = std::min(start, size_t(cursor.GetPosition()));
        if (cursor.IsText()) direction.Add(cursor.GetText(), cursor.IsInField());
    }
    if (direction.IsRightToLeft() || start == fText.size()) return;
    fText.insert(start, 1, mark);
    MoveMarks(start, 1);
}

void xVergoTextBuilder::MoveMarks(size_t inFrom, size_t inBy) {
    // Goes back from the newest mark and ends at the first one before inFrom. A mark right at
    // inFrom moves, too.
    for (size_t i = fMarks.size(); i-- > 0 && fMarks[i] >= inFrom;) fMarks[i] += inBy;
}

void xVergoTextBuilder::WriteParagraphChanges() {
    if (isRightToLeft) MarkRightToLeft();
    const bool countsFromLeft = isRightToLeft && !IsMirrored(true, format.properties.GetProperty(PROP_ALIGNMENT));
    // Exchanged for the writing only. fBefore copies the exchanged indents, as the text now has
    // them; the second exchange gives the caller's format back.
    if (countsFromLeft) format.properties.ExchangeIndents();
    std::u16string blocks;
    AppendParagraphChanges(blocks, fBefore, format);
    fText.insert(fParagraph, blocks);
    MoveMarks(fParagraph, blocks.size());
    fBefore.CopyParagraph(format);
    if (countsFromLeft) format.properties.ExchangeIndents();
}

void xVergoTextBuilder::Append(std::u16string_view inCharacters) {
    if (inCharacters.empty()) return;
    WriteCharacterChanges();
    fHasText = true;
    for (size_t hyphen; (hyphen = inCharacters.find(kSoftHyphen)) != inCharacters.npos;) {
        fText += inCharacters.substr(0, hyphen);
        AppendSoftHyphen(fText);
        inCharacters.remove_prefix(hyphen + 1);
    }
    fText += inCharacters;
}

void xVergoTextBuilder::AppendObject(std::u16string_view inBlock) {
    WriteCharacterChanges();
    fHasText = true;
    fText += inBlock;
}

void xVergoTextBuilder::BeginParagraph() {
    fParagraph = fText.size();
    fLook = fBefore.properties;
}

void xVergoTextBuilder::EndParagraph() {
    // Done for an empty paragraph as well, so that its return has the current look.
    WriteCharacterChanges();
    WriteParagraphChanges();
    fText += kReturn;
    BeginParagraph();
    fEndsWithReturn = true;
}

void xVergoTextBuilder::EndParagraphWithBreak(uint16_t inTag) {
    WriteCharacterChanges();
    WriteParagraphChanges();
    AppendBreak(fText, inTag);
    BeginParagraph();
    fHasText = true;
}

void xVergoTextBuilder::BreakBeforeParagraph(uint16_t inTag) {
    if (!fEndsWithReturn) return;
    fText.pop_back();
    AppendBreak(fText, inTag);
    // The break takes the place of the return before fParagraph: when it has n units, the next
    // paragraph begins n - 1 further on, and marks there follow.
    MoveMarks(fParagraph, fText.size() - fParagraph);
    fParagraph = fText.size();
    fEndsWithReturn = false;
    fHasText = true;
}

xVergoTextBuilder::Paragraph xVergoTextBuilder::GetParagraph() const {
    const auto marks = std::ranges::find_if(fMarks, [this](size_t mark) { return mark >= fParagraph; });
    return {fParagraph, fText.substr(fParagraph), {marks, fMarks.end()}, fBefore, fLook};
}

void xVergoTextBuilder::GoBackTo(const Paragraph& inParagraph) {
    fParagraph = inParagraph.start;
    fText.replace(fParagraph, fText.npos, inParagraph.text);
    // The saved places go over the last marks, as many as were saved. The format and what HasText
    // answers stay as they are.
    std::ranges::copy(inParagraph.marks, fMarks.end() - ptrdiff_t(inParagraph.marks.size()));
    fBefore = inParagraph.before;
    fLook = inParagraph.look;
    fEndsWithReturn = false;
}

std::u16string xVergoTextBuilder::Finish(bool inDropLastReturn) {
    // A dropped return takes the empty paragraph behind it along, so that one needs no blocks.
    // Otherwise the open paragraph still gets its own here.
    if (inDropLastReturn && fEndsWithReturn && !fBefore.tabs.GetTabsOfCell()) // one writes on below a table
        fText.pop_back();
    else
        WriteParagraphChanges();
    return std::move(fText);
}
