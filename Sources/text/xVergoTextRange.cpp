/*
 * Finds out what holds at a range of characters by walking the data, where text, objects and
 * formatting blocks stand in one row. One walk leads to the start and yields the formatting,
 * paragraph and word there, a second passes the range itself, and a third goes on to the
 * paragraph's end. Each builds on what the one before left in the range, so their order is fixed.
 * The first resumes from checkpoints, which it adds while reading although it is const; they hold
 * only as long as the data before them stay the same.
 */
#include "text/xVergoEngine.h"
#include "text/xVergoWordCharacters.h"

#include <algorithm>

void xVergoEngine::Checkpoint::PassText(std::u16string_view inText) {
    const size_t paragraph = inText.rfind(kReturn) + 1; // 0 when there is none
    if (paragraph > 0) {
        position += int32_t(paragraph);
        character += int32_t(paragraph);
        EndParagraph();
        inText.remove_prefix(paragraph);
    }
    position += int32_t(inText.size());
    character += int32_t(inText.size());
    // Counts the word characters at the end of the text: after "one two" from character 0,
    // character is 7 and three of them follow the space, so the word starts at 4. Without another
    // character wordStart stays, so a word can run on through several pieces of text.
    const auto lastOther = std::find_if_not(inText.rbegin(), inText.rend(), IsWordCharacter);
    if (lastOther != inText.rend()) wordStart = character - int32_t(lastOther - inText.rbegin());
}

// An object is one character, however long its block is. Tags below kPageNumberObject end a word;
// the others stand inside it like a letter, unless they are breaks. ScanAfter has to draw the same
// line.
void xVergoEngine::Checkpoint::PassObject(uint16_t inTag, int32_t inEnd) {
    position = inEnd;
    character++;
    if (IsBreakTag(inTag))
        EndParagraph();
    else if (inTag < kPageNumberObject)
        wordStart = character;
}

// Expects position and character to be behind the paragraph's end already. Only here does start
// take over the paragraph formatting that running has gathered, so within a paragraph start still
// has that of the paragraph before.
void xVergoEngine::Checkpoint::EndParagraph() {
    start.CopyParagraph(running);
    paragraphPosition = position;
    paragraphStart = wordStart = character;
}

// Ends before the character, and before its own formatting, but behind the formatting of the paragraph that it begins.
void xVergoEngine::WalkTo(int32_t inCharacter, xVergoTextRange& ioRange) const {
    // Entry i stands at character (i + 1) * kDistance. For a character at two and a half
    // distances, known is at most 2, and entry 1, at two distances, is the one to start from.
    const size_t known = std::min(fCheckpoints.size(), size_t(inCharacter / Checkpoint::kDistance));
    Checkpoint at = known > 0 ? fCheckpoints[known - 1] : Checkpoint();
    while (!fNearby.empty() && fNearby.back().character > inCharacter) fNearby.pop_back();
    // The nearby ones lie between the checkpoint chosen above and the character. If the last of
    // them is no further on than that checkpoint, they belong to another part of the text and go.
    if (!fNearby.empty() && fNearby.back().character > at.character)
        at = fNearby.back();
    else
        fNearby.clear();
    // Runs directly behind a passed character, before the formatting there, so a walk that resumes
    // reads those blocks itself. The lasting checkpoints are added strictly in order, since their
    // index stands for their place; this needs kDistance to be a multiple of kShortDistance.
    const auto keep = [&] {
        if (at.character % Checkpoint::kShortDistance != 0) return;
        if (at.character % Checkpoint::kDistance != 0) return fNearby.push_back(at);
        fNearby.clear();
        if (at.character == int32_t(fCheckpoints.size() + 1) * Checkpoint::kDistance) fCheckpoints.push_back(at);
    };
    for (xVergoTextCursor cursor = WalkFrom(at.position); cursor.Next();) {
        if (cursor.IsProperty()) {
            const bool ofParagraph = cursor.GetTag() >= kFirstParagraphProperty;
            if (!ofParagraph && at.character == inCharacter) break;
            (ofParagraph ? at.running : at.start).Apply(cursor.GetTag(), cursor.GetValue());
            at.position = cursor.GetEnd();
        } else if (at.character == inCharacter) {
            break;
        } else if (cursor.IsObject()) {
            at.PassObject(cursor.GetTag(), cursor.GetEnd());
            keep();
        } else {
            std::u16string_view text = cursor.GetText();
            while (!text.empty() && at.character < inCharacter) {
                // Text is passed in pieces that end at the next short distance, or keep would miss
                // it. If that were 100, going from 130 to 250 would take 70 characters, then 50.
                const int32_t upToNext = Checkpoint::kShortDistance - at.character % Checkpoint::kShortDistance;
                const auto count = std::min(text.size(), size_t(std::min(upToNext, inCharacter - at.character)));
                at.PassText(text.substr(0, count));
                text.remove_prefix(count);
                keep();
            }
            // What is left over means that the character was reached within this text.
            if (!text.empty()) break;
        }
    }
    ioRange.dataStart = at.position;
    ioRange.paragraphStart = at.paragraphStart;
    ioRange.paragraphDataStart = at.paragraphPosition;
    ioRange.wordStart = at.wordStart;
    ioRange.typing.properties = at.start.properties;
    ioRange.typing.CopyParagraph(at.running);
    // Comes last because it empties at.start, from which typing was copied.
    ioRange.before = std::move(at.start);
}

static bool ShowsPicture(const xVergoObject& inObject) {
    if (inObject.tag == kPictureObject) return true;
    if (inObject.tag != kExpressionObject) return false;
    xVergoTextCursor shown(inObject.shown);
    // Only the first thing in the shown value counts.
    return shown.Next() && shown.IsObject() && shown.GetTag() == kPictureObject;
}

// Passes the selected characters and the formatting that stands directly behind them.
void xVergoEngine::WalkRange(xVergoTextRange& ioRange) const {
    int32_t left = ioRange.GetLength();
    const auto endAt = [&](int32_t inPosition) {
        ioRange.dataEnd = ioRange.paragraphDataEnd = inPosition;
        ioRange.after = ioRange.typing;
    };
    for (xVergoTextCursor cursor = WalkFrom(ioRange.dataStart); cursor.Next();) {
        if (cursor.IsProperty()) {
            const uint16_t id = cursor.GetTag();
            if (left > 0) {
                ioRange.typing.Apply(id, cursor.GetValue());
                // A block between two selected characters makes the property mixed, without
                // comparing values. One before the first character does not: with three selected,
                // left is still 3 there, and 2 before the second.
                if (left < ioRange.GetLength() && id < xVergoPropertiesStates::kCount) ioRange.states[id] = false;
                continue;
            }
            ioRange.after.Apply(id, cursor.GetValue());
            ioRange.dataEnd = cursor.GetEnd();
            if (id < kFirstParagraphProperty) continue;
            ioRange.paragraphDataEnd = cursor.GetEnd();
            // At the end of the text no character follows such a block, so it counts as a
            // difference in the range itself.
            if (ioRange.end == fNbChars && id < xVergoPropertiesStates::kCount) ioRange.states[id] = false;
        } else if (left == 0) {
            return;
        } else if (cursor.IsObject()) {
            const bool isBreak = IsBreakTag(cursor.GetTag());
            ioRange.breaks += isBreak;
            if (--left > 0) continue;
            ioRange.endsParagraph = ioRange.endsWithBreak = isBreak;
            ioRange.isPicture = ioRange.GetLength() == 1 && ShowsPicture(cursor.GetObject());
            endAt(cursor.GetEnd());
        } else {
            const std::u16string_view text = cursor.GetText().substr(0, size_t(left));
            ioRange.paragraphEnds += int32_t(std::ranges::count(text, kReturn));
            left -= int32_t(text.size());
            if (left > 0) continue;
            ioRange.endsParagraph = text.back() == kReturn;
            ioRange.trailingSpace = IsSpace(text.back());
            endAt(cursor.GetPosition() + int32_t(text.size()));
            // The text goes on, so no formatting can stand directly behind the range.
            if (text.size() < cursor.GetText().size()) return;
        }
    }
}

// Adds what belongs to the word at the selection's end, with one space. False when the word ends there. A character
// that belongs to no word is one of its own for the insertion point before it.
static bool ExtendWord(xVergoTextRange& ioRange, std::u16string_view inText) {
    // With the end at 2 in "one two", the "e" makes wordEnd 3 and the space makes it 4. An
    // insertion point at 1 in "a,b" meets the comma first and gets the word from 1 to 2, in place
    // of the "a" before it.
    for (const oldpack::UniChar c : inText) {
        if (IsWordCharacter(c)) {
            ioRange.wordEnd++;
            continue;
        }
        if (IsSpace(c)) {
            ioRange.trailingSpace = true;
            ioRange.wordEnd++;
        } else if (ioRange.IsEmpty() && ioRange.wordEnd == ioRange.end) {
            ioRange.wordStart = ioRange.start;
            ioRange.wordEnd = ioRange.start + 1;
        }
        return false;
    }
    return true;
}

// Goes on to the end of the paragraph, and over the paragraph formatting of the next one.
void xVergoEngine::ScanAfter(xVergoTextRange& ioRange) const {
    // A range that ends in a space already has the one that belongs to its word. Expects
    // paragraphEnd to equal end, as DescribeParagraphs sets it.
    bool inWord = !ioRange.trailingSpace;
    ioRange.paragraphDataEnd = ioRange.dataEnd;
    for (xVergoTextCursor cursor = WalkFrom(ioRange.dataEnd); cursor.Next();) {
        if (cursor.IsProperty()) {
            const bool ofParagraph = cursor.GetTag() >= kFirstParagraphProperty;
            if (!ofParagraph && !ioRange.inLastParagraph) return;
            // Character formatting counts only while no character has been passed since the
            // range's end; paragraph formatting counts up to the start of the next paragraph.
            if (ofParagraph || ioRange.paragraphEnd == ioRange.end)
                ioRange.after.Apply(cursor.GetTag(), cursor.GetValue());
        } else if (!ioRange.inLastParagraph) {
            return;
        } else if (cursor.IsObject()) {
            const bool isBreak = IsBreakTag(cursor.GetTag());
            if (isBreak || cursor.GetTag() < kPageNumberObject) inWord = false;
            ioRange.wordEnd += inWord;
            ioRange.paragraphEnd++;
            ioRange.inLastParagraph = !isBreak;
        } else {
            const std::u16string_view text = cursor.GetText();
            const size_t end = text.find(kReturn);
            if (inWord) inWord = ExtendWord(ioRange, text);
            ioRange.inLastParagraph = end == text.npos;
            const auto passed = int32_t(ioRange.inLastParagraph ? text.size() : end + 1);
            ioRange.paragraphEnd += passed;
            ioRange.paragraphDataEnd = cursor.GetPosition() + passed;
            // Text behind the return means that the next paragraph begins without formatting of
            // its own.
            if (size_t(passed) < text.size()) return;
            continue;
        }
        ioRange.paragraphDataEnd = cursor.GetEnd();
    }
}

xVergoTextRange xVergoEngine::DescribeCharacters(int32_t inStart, int32_t inEnd) const {
    // The -1 makes KnowsParagraphs false until DescribeParagraphs has run, and paragraphEnds
    // starts at 0 because WalkRange counts it up.
    xVergoTextRange range{.start = inStart, .end = inEnd, .paragraphEnd = -1, .paragraphEnds = 0, .wordEnd = inEnd};
    WalkTo(inStart, range);
    range.dataEnd = range.dataStart;
    range.after = range.typing;
    if (range.IsEmpty())
        CollectProperties(range.dataEnd, range.after);
    else
        WalkRange(range);
    // At the start of a paragraph, its first character tells how typing looks.
    if (range.IsEmpty() && inStart == range.paragraphStart)
        range.typing.properties.CopyCharacter(range.after.properties);
    return range;
}

xVergoTextRange xVergoEngine::Describe(int32_t inStart, int32_t inEnd) const {
    xVergoTextRange range = DescribeCharacters(inStart, inEnd);
    DescribeParagraphs(range);
    return range;
}

void xVergoEngine::DescribeParagraphs(xVergoTextRange& ioRange) const {
    ioRange.paragraphEnd = ioRange.end;
    const bool isLast = ioRange.end == fNbChars;
    // The range ends with its paragraph, so there is nothing to scan, and the word's end stays at
    // the range's end.
    if (ioRange.endsParagraph) {
        ioRange.inLastParagraph = isLast;
        return;
    }
    // The last paragraph has no return to be counted by: "a\rb", selected up to the end of the
    // text, has one return and gives 2.
    ioRange.paragraphEnds += isLast;
    ScanAfter(ioRange);
}

xVergoProperties xVergoEngine::GetFirstCharacterProperties(const xVergoTextRange& inRange) const {
    xVergoFormat format = inRange.before;
    CollectProperties(inRange.dataStart, format);
    return format.properties;
}

// Applies the blocks in a row from a position and returns the place behind the last one taken, or
// the position itself if there is none. A tag below inFirstID ends the row too.
int32_t xVergoEngine::CollectProperties(int32_t inPosition, xVergoFormat& ioFormat, int32_t inFirstID) const {
    for (xVergoTextCursor cursor = WalkFrom(inPosition); cursor.Next();) {
        if (!cursor.IsProperty() || cursor.GetTag() < inFirstID) break;
        ioFormat.Apply(cursor.GetTag(), cursor.GetValue());
        inPosition = cursor.GetEnd();
    }
    return inPosition;
}

static bool IsWanted(uint16_t inTag, uint16_t inWanted) {
    switch (inWanted) {
    case xVergoEngine::kDatesAndExpressions:
    case xVergoEngine::kExpressionsAndDates: return inTag == kDateObject || inTag == kExpressionObject;
    case xVergoEngine::kComputedObjects: return IsComputedTag(inTag);
    default: return inTag == inWanted;
    }
}

// Takes places in the data but answers with a character, or -1 when nothing fits.
int32_t xVergoEngine::FindObject(uint16_t inTag, int32_t inFrom, int32_t inTo) const {
    for (xVergoTextCursor cursor = Walk(inFrom, inTo); cursor.Next();)
        if (cursor.IsObject() && IsWanted(cursor.GetTag(), inTag)) return CountCharactersBefore(cursor.GetPosition());
    return -1;
}
