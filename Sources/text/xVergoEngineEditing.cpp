/*
 * Edits and formats the selected text, which lies in one run of data together with objects and
 * with property blocks that hold until a later block changes them. Insertions and deletions go
 * through ReplaceSelection, changes of properties and tab stops through ReplaceBlocks; both write
 * blocks around the changed part so that its surroundings keep their look. They work from
 * fSelection, whose character positions leave property blocks out while its data positions count
 * them. Data positions therefore go stale with a write, which is why writes run from back to front
 * and the selection is made again afterwards.
 */
#include "system/VIntlMgr.h"
#include "text/xVergoEngine.h"
#include "text/xVergoStyleSheet.h"
#include "text/xVergoWordCharacters.h"

#include <algorithm>

// Two formats count as the same when no block is needed to get from one to the other, so the
// answer agrees with what AppendParagraphChanges would write.
static bool IsSameParagraph(const xVergoFormat& inA, const xVergoFormat& inB) {
    std::u16string changes;
    AppendParagraphChanges(changes, inA, inB);
    return changes.empty();
}

// Replacing.

// Text to be inserted, with the formatting at both its ends.
struct InsertedText {
    std::u16string_view text; // without the properties at its start
    xVergoFormat first, last;
    size_t lastParagraph = 0; // where its text begins

    // Splits the text once, so that ReplaceSelection can put blocks before it and at the start of
    // its last paragraph. Properties it does not state itself come from the given format.
    InsertedText(std::u16string_view inText, const xVergoFormat& inFormat) : first(inFormat) {
        size_t start = 0;
        // The step that moves start runs only after a property was applied, so start stops behind
        // the last leading property and the first character or object stays in the text.
        for (xVergoTextCursor cursor(inText); cursor.Next() && cursor.IsProperty(); start = size_t(cursor.GetEnd()))
            first.Apply(cursor.GetTag(), cursor.GetValue());
        text = inText.substr(start);
        last = first;
        for (xVergoTextCursor cursor(text); cursor.Next();) {
            const auto position = size_t(cursor.GetPosition()), end = size_t(cursor.GetEnd());
            if (cursor.IsProperty()) {
                last.Apply(cursor.GetTag(), cursor.GetValue());
                // Blocks right at the start of a paragraph belong to it, so its text begins behind
                // them. ReplaceSelection then writes its own changes after these blocks, where
                // they win over them.
                if (cursor.GetTag() >= kFirstParagraphProperty && position == lastParagraph) lastParagraph = end;
            } else if (cursor.IsObject()) {
                if (IsBreakTag(cursor.GetTag())) lastParagraph = end;
            } else if (const size_t found = cursor.GetText().rfind(kReturn); found != std::u16string_view::npos) {
                // The last return counts, and the found index is relative to this run. A text of
                // "ab", a return and "cd" in one run gives 0 + 2 + 1 = 3, the place of the "c".
                // Without a return or break the value stays 0, which ReplaceSelection tests for.
                lastParagraph = position + found + 1;
            }
        }
    }
};

// The paragraph at a position is about to look different; the next one stays as it is.
int32_t xVergoEngine::KeepNextParagraph(int32_t inPosition, const xVergoFormat& inOld, const xVergoFormat& inNew) {
    bool isLast;
    const int32_t next = FindParagraphEnd(inPosition, isLast);
    // No paragraph follows whose look would have to be kept.
    if (isLast) return kDone;
    xVergoFormat format = inOld;
    // The next paragraph may state only what differs from the one before it. Applying its blocks
    // to the old format gives its full look, and the blocks written below lead to that same look
    // from the new format.
    const int32_t end = ApplyBlocksAt(next, kFirstParagraphProperty, format);
    std::u16string blocks;
    AppendParagraphChanges(blocks, inNew, format);
    return ReplaceData(next, end, blocks);
}

// Puts a text in place of the selection, in the formatting for typing or of the first character replaced, and writes
// what the text and paragraphs behind it need to look as before. Two paragraphs that become one look like the first,
// unless nothing of that is left. The caller selects anew.
int32_t xVergoEngine::ReplaceSelection(std::u16string_view inText) {
    const xVergoTextRange& at = fSelection;
    // A selection that begins at the start of a paragraph leaves none of that paragraph's text in
    // front of it, which is the case where the look of what follows wins.
    const bool startsParagraph = at.start == at.paragraphStart;

    xVergoFormat paragraph = fSelection.before; // the one it starts in, and the one that goes on behind it
    // Applies the blocks at the start of the paragraph to what holds before it, and remembers
    // where they end, because the last step may replace exactly these blocks.
    const int32_t paragraphBlocksEnd = ApplyBlocksAt(at.paragraphDataStart, kFirstParagraphProperty, paragraph);
    const xVergoFormat& rest = at.endsParagraph ? fSelection.after : fSelection.typing;
    xVergoFormat joined = startsParagraph ? rest : paragraph;

    int32_t end = at.dataEnd;
    // At an insertion point the property blocks standing there are taken into the replaced part.
    // Otherwise new blocks would pile up beside the old ones with each insertion.
    if (!HasRangeSelected()) {
        xVergoFormat after = fSelection.before;
        end = ApplyBlocksAt(end, 0, after);
    }
    const bool isLast = end == GetDataSize();
    // When deleting, the characters take the look of what follows, so that no change has to be
    // written behind the gap. At the end of the data nothing follows and the look in front is
    // kept.
    if (inText.empty())
        joined.properties.CopyCharacter(isLast ? fSelection.before.properties : fSelection.after.properties);
    else
        joined.properties.CopyCharacter(HasRangeSelected() ? GetFirstCharacterProperties()
                                                           : fSelection.typing.properties);
    InsertedText inserted(inText, joined);
    // Text without a paragraph end becomes part of an existing paragraph and has to take its look.
    // The exception is an insertion that makes up the whole last paragraph: there is nothing to
    // join, so the text keeps its own paragraph properties.
    if (inserted.lastParagraph == 0 && !(isLast && startsParagraph)) {
        inserted.first.CopyParagraph(joined);
        inserted.last.CopyParagraph(joined);
    }

    std::u16string paragraphBlocks, text, behind;
    const bool isNewParagraph = !IsSameParagraph(paragraph, inserted.first);
    if (isNewParagraph) AppendParagraphChanges(paragraphBlocks, fSelection.before, inserted.first);
    // If the paragraph gets a new look and begins here, its old blocks are replaced together with
    // the selection. Otherwise they lie further forward and are left for the last step.
    const int32_t start = isNewParagraph && startsParagraph ? at.paragraphDataStart : at.dataStart;
    if (startsParagraph) text = paragraphBlocks;
    AppendCharacterChanges(text, fSelection.before.properties, inserted.first.properties);
    text += inserted.text.substr(0, inserted.lastParagraph);
    // The last inserted paragraph runs on into the text behind the selection, so it is switched to
    // the joined look at its very start, before any of its characters.
    if (!isLast) AppendParagraphChanges(text, inserted.last, joined);
    text += inserted.text.substr(inserted.lastParagraph);
    if (!isLast) AppendCharacterChanges(behind, inserted.last.properties, fSelection.after.properties);
    // Typing in the middle of evenly formatted text mostly needs the same blocks behind it as
    // before. They are then left untouched by moving the end back in front of them.
    if (!HasRangeSelected() && behind == GetData(at.dataEnd, end))
        end = at.dataEnd; // what stands there will do
    else
        text += behind;

    // From back to front, so that positions hold.
    if (!isLast && !IsSameParagraph(rest, joined))
        if (const int32_t error = KeepNextParagraph(end, rest, joined)) return error;
    if (const int32_t error = ReplaceData(start, end, text)) return error;
    if (!isNewParagraph || startsParagraph) return kDone;
    // The paragraph begins in front of the selection, so its blocks are written last. Their length
    // may change without moving anything that is still needed.
    return ReplaceData(at.paragraphDataStart, paragraphBlocksEnd, paragraphBlocks);
}

// A surrogate pair is deleted whole.
void xVergoEngine::SelectWholeCharacters() {
    // True if a position lies between the two halves of a pair. The size is tested first because
    // there may be fewer than two units around a position at either end of the data.
    const auto isInPair = [&](int32_t position) {
        const std::u16string_view around = GetData(position - 1, position + 1);
        return around.size() == 2 && U16_IS_LEAD(around[0]) && U16_IS_TRAIL(around[1]);
    };
    const bool before = isInPair(fSelection.dataStart), after = isInPair(fSelection.dataEnd);
    // The flags count as 0 or 1. A selection from 5 to 8 whose start splits a pair becomes 4 to 8.
    // An insertion point inside a pair would grow to the whole pair, so callers ask for a range
    // first.
    if (before || after) Select(fSelection.start - before, fSelection.end + after);
}

int32_t xVergoEngine::DeleteSelection() {
    if (!HasRangeSelected()) return kDone;
    SelectWholeCharacters();
    // Taken before the text goes, since afterwards the first character can no longer be asked. It
    // is put back after Select, which would otherwise settle the look for typing, so that new text
    // looks like what was deleted.
    const xVergoProperties typing = GetFirstCharacterProperties();
    const int32_t start = fSelection.start, error = ReplaceSelection({});
    Select(start, start);
    fSelection.typing.properties.CopyCharacter(typing);
    return error;
}

int32_t xVergoEngine::Insert(std::u16string_view inText, bool inSelect) {
    if (inText.empty()) return DeleteSelection();
    // Only a range is widened; at an insertion point widening could select a character that the
    // new text would then replace.
    if (HasRangeSelected()) SelectWholeCharacters();
    const int32_t start = fSelection.start, error = ReplaceSelection(inText);
    // CountCharacters is used rather than the length, because the text may hold property blocks,
    // which take up data but no character positions. After an error the selection collapses to its
    // start.
    const int32_t end = error ? start : start + CountCharacters(inText);
    Select(inSelect ? start : end, end);
    return error;
}

int32_t xVergoEngine::InsertText(std::u16string_view inText) { return Insert(inText, true); }
int32_t xVergoEngine::InsertObject(std::u16string_view inBlock) { return Insert(inBlock, false); }
int32_t xVergoEngine::InsertSpecialChar(oldpack::UniChar inChar) {
    // The view points at the parameter itself, which lives until Insert returns. A zero character
    // inserts nothing and still counts as done.
    return VCHECK(inChar != 0) ? Insert({&inChar, 1}, false) : kDone;
}

int32_t xVergoEngine::InsertTab() {
    std::u16string block;
    AppendTab(block);
    return InsertObject(block);
}

int32_t xVergoEngine::InsertSoftHyphen() {
    std::u16string block;
    AppendSoftHyphen(block);
    return InsertObject(block);
}

int32_t xVergoEngine::InsertBreak(uint16_t inTag) {
    std::u16string block;
    AppendBreak(block, inTag);
    return InsertObject(block);
}

int32_t xVergoEngine::RemoveCellMarks() {
    std::vector<int32_t> marks;
    int32_t character = 0;
    // Counts as the selection does: one for each unit of text, one for an object, nothing for a
    // property.
    for (xVergoTextCursor cursor = Walk(0, GetDataSize()); cursor.Next(); character += cursor.IsObject()) {
        if (!cursor.IsText()) continue;
        for (const oldpack::UniChar c : cursor.GetText()) {
            if (c == kCellMark) marks.push_back(character);
            character++;
        }
    }
    // The marks were collected first because deleting changes the data under the cursor. Going
    // from the last to the first keeps the rest valid: with marks at 1 and 3, removing 3 leaves 1
    // where it was.
    for (; !marks.empty(); marks.pop_back()) {
        Select(marks.back(), marks.back() + 1);
        if (const int32_t error = DeleteSelection()) return error;
    }
    return kDone;
}

// Formatting.

// What a format has in place of a value: of the property, or of the tab stop at the value's position.
static int32_t GetValue(const xVergoFormat& inFormat, int32_t inID, int32_t inValue) {
    if (inID != PROP_TAB) return inFormat.properties.GetProperty(inID);
    const int16_t position = xVergoTab::FromValue(inValue).position;
    const xVergoTab* tab = inFormat.tabs.FindTabAtPosition(position);
    // A missing tab stop is given as a removed one, so asking to remove a stop that is not there
    // compares as equal and changes nothing.
    return tab ? tab->ToValue() : xVergoTab{position, 0, xVergoTab::kRemoved}.ToValue();
}

// Removes the blocks of a property between two places, of tab stops only those at one's position when that is given,
// and writes others there.
int32_t xVergoEngine::ReplaceBlocks(int32_t inID, const xVergoTab* inTab, int32_t inFrom, int32_t inTo,
                                    std::u16string_view inAtStart, std::u16string_view inAtEnd) {
    std::vector<int32_t> blocks;
    for (xVergoTextCursor cursor = Walk(inFrom, inTo); cursor.Next();) {
        if (!cursor.IsProperty() || cursor.GetTag() != inID) continue;
        if (inTab && xVergoTab::FromValue(cursor.GetValue()).position != inTab->position) continue;
        blocks.push_back(cursor.GetPosition());
    }
    // The positions of the old blocks are already known and lie before inTo, so writing here
    // neither moves them nor lets the new blocks be removed with them.
    if (!inAtEnd.empty())
        if (const int32_t error = ReplaceData(inTo, inTo, inAtEnd)) return error;
    for (; !blocks.empty(); blocks.pop_back()) ReplaceData(blocks.back(), blocks.back() + kPropertyBlockSize, {});
    return inAtStart.empty() ? kDone : ReplaceData(inFrom, inFrom, inAtStart);
}

// After the text around the selection was changed, but none of its characters. What typing at an insertion point looks
// like was perhaps chosen there.
void xVergoEngine::SelectAgain() {
    const xVergoProperties typing = fSelection.typing.properties;
    Select(fSelection.start, fSelection.end);
    if (!HasRangeSelected()) fSelection.typing.properties.CopyCharacter(typing);
}

int32_t xVergoEngine::SetProperty(int32_t inID, int32_t inValue) {
    const bool ofCharacters = IsCharacterProperty(inID);
    if (!ofCharacters && !IsParagraphProperty(inID) && inID != PROP_TAB) return kBadProperty;
    xVergoFormat format;
    format.Apply(inID, inValue);
    const xVergoTab tab = xVergoTab::FromValue(inValue);
    // Passing the value through a format first yields what would be read back later. Comparing
    // with the raw value could find a difference that can never go away.
    const int32_t value = GetValue(format, inID, inValue); // as it can be held
    if (fSelection.states[inID] && GetValue(fSelection.typing, inID, value) == value) return kDone;
    // There are no characters to change, so only the look for typing is set. ReplaceSelection
    // picks it up with the next insertion.
    if (ofCharacters && !HasRangeSelected()) {
        fSelection.typing.properties.SetProperty(inID, value);
        return kDone;
    }
    if (ofCharacters) SelectWholeCharacters();

    const int32_t from = ofCharacters ? fSelection.dataStart : fSelection.paragraphDataStart;
    const int32_t to = ofCharacters ? fSelection.dataEnd : fSelection.paragraphDataEnd;
    const bool isLast = ofCharacters ? to == GetDataSize() : fSelection.inLastParagraph;
    std::u16string atStart, atEnd;
    // A block is written only where the value changes. Setting 1 where 0 holds on both sides
    // writes 1 at the start and 0 at the end; if 1 already holds on both sides, only the blocks in
    // between are removed.
    if (GetValue(fSelection.before, inID, value) != value) AppendProperty(atStart, inID, value);
    if (const int32_t after = GetValue(fSelection.after, inID, value); !isLast && after != value)
        AppendProperty(atEnd, inID, after);
    const int32_t error = ReplaceBlocks(inID, inID == PROP_TAB ? &tab : nullptr, from, to, atStart, atEnd);
    SelectAgain();
    return error;
}

int32_t xVergoEngine::SetTabs(const xVergoTabs& inTabs) {
    if (fSelection.states[PROP_TAB] && fSelection.typing.tabs == inTabs) return kDone;
    std::u16string atStart, atEnd;
    // The set is replaced as a whole: all tab blocks in the paragraphs go, and the differences
    // from the stops before and to the stops behind are written instead.
    AppendTabChanges(atStart, fSelection.before.tabs, inTabs);
    if (!fSelection.inLastParagraph) AppendTabChanges(atEnd, inTabs, fSelection.after.tabs);
    const int32_t error =
        ReplaceBlocks(PROP_TAB, nullptr, fSelection.paragraphDataStart, fSelection.paragraphDataEnd, atStart, atEnd);
    SelectAgain();
    return error;
}

int32_t xVergoEngine::ApplyBorderProperties(const xVergoProperties& inProperties,
                                            const xVergoPropertiesStates& inStates, bool inWithInside, bool inInside) {
    const auto [start, end] = std::pair(fSelection.start, fSelection.end);
    int32_t error = kDone;
    const auto set = [&](int32_t id, int32_t value) {
        // After the first error nothing more is set, but the selections below still run, so the
        // caller gets the original one back.
        if (!error) error = SetProperty(id, value);
    };
    const auto apply = [&](std::initializer_list<int32_t> ids) {
        for (const int32_t id : ids)
            if (inStates[id]) set(id, inProperties.GetProperty(id));
    };
    apply({PROP_BORDER_LEFT, PROP_BORDER_RIGHT});
    const int32_t first = fSelection.paragraphStart;
    int32_t last = first;
    if (start < end) {
        // Looks at the last selected character, so that a selection ending just behind a return
        // does not count the next paragraph. With an end of 10 in 20 characters that is 9; at the
        // very end of the text the end itself is taken.
        const int32_t inLast = end - (end < fNbChars);
        Select(inLast, inLast);
        last = fSelection.paragraphStart;
        Select(start, end);
    }
    if (first == last) {
        apply({PROP_BORDER_TOP, PROP_BORDER_BOTTOM, PROP_BORDER_EACH_TOP, PROP_BORDER_EACH_BOTTOM});
        return error;
    }
    Select(first, first);
    if (inWithInside) {
        // Needs the selection at the first paragraph made just above. Borders do not change
        // character positions, so this start of the second paragraph holds through the steps
        // below.
        const int32_t second = fSelection.paragraphEnd;
        Select(start, end);
        set(PROP_BORDER_EACH_BOTTOM, inInside);
        set(PROP_BORDER_EACH_TOP, 0);
        Select(second, end);
        set(PROP_BORDER_TOP, 0);
        Select(first, last);
        set(PROP_BORDER_BOTTOM, 0);
        Select(first, first);
    }
    apply({PROP_BORDER_TOP});
    // Clears the bottom of the first paragraph even if the inside was not asked for, as the bottom
    // border belongs to the last one.
    if (inStates[PROP_BORDER_BOTTOM]) set(PROP_BORDER_BOTTOM, 0);
    Select(last, last);
    apply({PROP_BORDER_BOTTOM});
    Select(start, end);
    return error;
}

int32_t xVergoEngine::SetBorders(bool inOn, bool inInside) {
    xVergoProperties properties;
    xVergoPropertiesStates states;
    const auto mark = [&](std::initializer_list<int32_t> ids, bool on) {
        for (const int32_t id : ids) properties.SetProperty(id, on), states[id] = true;
    };
    mark({PROP_BORDER_LEFT, PROP_BORDER_RIGHT, PROP_BORDER_TOP, PROP_BORDER_BOTTOM}, inOn);
    mark({PROP_BORDER_EACH_TOP}, false);
    mark({PROP_BORDER_EACH_BOTTOM}, inInside);
    // All six border properties are marked as given, so turning borders off clears them too. For
    // three paragraphs with borders on, the first gets the top and the last the bottom.
    return WithUndo(kStyleAction, 0, [&] { return ApplyBorderProperties(properties, states, true, inInside); });
}

int32_t xVergoEngine::ApplyProperty(int32_t inID, int32_t inValue) {
    // This changes only the look for typing and no data, so there is nothing to undo.
    if (IsCharacterProperty(inID) && !HasRangeSelected()) return SetProperty(inID, inValue);
    return WithUndo(kPropertyAction, inID, [&] { return SetProperty(inID, inValue); });
}

int32_t xVergoEngine::SetTabsWithUndo(const xVergoTabs& inTabs) {
    return WithUndo(kTabsAction, 0, [&] { return SetTabs(inTabs); });
}

int32_t xVergoEngine::ApplyStyleSheet(int16_t inID, const xVergoStyleSheet& inStyleSheet) {
    return WithUndo(kStyleAction, 0, [&] {
        int32_t error = inStyleSheet.Gives(PROP_TAB) ? SetTabs(inStyleSheet.format.tabs) : kDone;
        if (!error) error = SetProperty(PROP_STYLE_SHEET, inID);
        // The style's ID is set before its single properties, and the first error ends the loop.
        // At an insertion point its character properties reach only the look for typing.
        for (int32_t id = 0; id < kEndOfParagraphProperties && !error; id++)
            if (inStyleSheet.Gives(id) && (IsCharacterProperty(id) || IsParagraphProperty(id)))
                error = SetProperty(id, inStyleSheet.format.properties.GetProperty(id));
        return error;
    });
}

// Changing characters in place.

static std::u16string ChangeLetters(const std::u16string& inText, int32_t inMode, bool inWordStart) {
    std::u16string lower = inText, upper = inText;
    const auto count = int32_t(inText.size());
    oldpack::gIntl->ToLowerCase(lower.data(), count);
    oldpack::gIntl->ToUpperCase(upper.data(), count);
    for (size_t i = 0; i < inText.size(); i++) {
        const bool isWordStart = i > 0 ? !IsWordCharacter(inText[i - 1]) : inWordStart;
        // Mode 0 leaves everything lower. In mode 3 a letter equal to its lower form is raised and
        // others stay lowered, so "aB" becomes "Ab".
        if (inMode == 1 || (inMode == 2 && isWordStart) || (inMode == 3 && lower[i] == inText[i])) lower[i] = upper[i];
    }
    return lower;
}

int32_t xVergoEngine::ChangeCase(int32_t inMode) {
    if (inMode < 0 || inMode > 3) return kDone;
    return WithUndo(kCaseAction, 0, [&] {
        bool isWordStart = fSelection.wordStart == fSelection.start;
        for (int32_t position = fSelection.dataStart; position < fSelection.dataEnd; isWordStart = true) {
            xVergoTextCursor cursor = Walk(position, fSelection.dataEnd);
            if (!cursor.Next()) break;
            // The position moves on before anything else, so that each continue makes progress. A
            // new cursor is made every round because ReplaceData may change the data the old one
            // reads; the changed text has the same length, so the end still holds.
            const int32_t start = std::exchange(position, cursor.GetEnd());
            if (!cursor.IsText()) continue;
            const std::u16string text(cursor.GetText()), changed = ChangeLetters(text, inMode, isWordStart);
            if (changed == text) continue;
            if (const int32_t error = ReplaceData(start, position, changed)) return error;
        }
        return int32_t(kDone);
    });
}

// A character as it reads when its byte in one set, 0 for Mac, is taken for one of another, 1 for Windows.
static oldpack::UniChar ConvertCharset(oldpack::UniChar inChar, int32_t inFrom, int32_t inTo) {
    oldpack::VIntlMgr& intl = *oldpack::gIntl;
    const oldpack::UniChar* source = &inChar;
    uint8_t bytes[2];
    uint8_t* end = bytes;
    const bool done =
        inFrom == 0 ? intl.UnicodeToMacStep(source, end, bytes + 2) : intl.UnicodeToWinStep(source, end, bytes + 2);
    // Room for two bytes lets a result longer than one be noticed. A question mark is taken as the
    // sign for no match, so it also stays as it is.
    if (!done || end != bytes + 1 || bytes[0] == '?') return inChar; // the set has no such byte
    const oldpack::UniChar converted = inTo == 1 ? intl.WinCharToUnicode(bytes[0]) : intl.MacCharToUnicode(bytes[0]);
    return converted ? converted : inChar;
}

void xVergoEngine::ConvertSelectionCharset(int32_t inFrom, int32_t inTo) {
    const auto isKnown = [](int32_t set) { return set != -1 && set != -2; };
    // The values -1 and -2 name no set to convert with. This opens no undo action itself, unlike
    // ChangeCase.
    if (!isKnown(inFrom) || !isKnown(inTo) || inFrom == inTo) return;
    for (int32_t position = fSelection.dataStart; position < fSelection.dataEnd;) {
        xVergoTextCursor cursor = Walk(position, fSelection.dataEnd, xVergoTextCursor::kShownText);
        if (!cursor.Next()) break;
        const int32_t start = std::exchange(position, cursor.GetEnd());
        if (!cursor.IsText()) continue;
        std::u16string text(cursor.GetText());
        for (oldpack::UniChar& c : text) c = ConvertCharset(c, inFrom, inTo);
        RestoreData(start, position, text);
    }
}

// With undo.

void xVergoEngine::RecordUndo(int32_t inKind, int32_t inSubkind) {
    if (fUndo) fUndo->BeginAction(*this, inKind, inSubkind);
}

int32_t xVergoEngine::EndUndo(int32_t inResult) {
    if (!fUndo) return inResult;
    // Only a finished change is kept as an action; any other result aborts it. The result is
    // passed on unchanged either way.
    if (inResult == kDone)
        fUndo->EndAction();
    else
        fUndo->AbortAction();
    return inResult;
}

int32_t xVergoEngine::DeleteSelectionWithUndo() {
    return WithUndo(kDeleteAction, 0, [&] { return DeleteSelection(); });
}
int32_t xVergoEngine::InsertSpecialCharWithUndo(oldpack::UniChar inChar) {
    return WithUndo(kTypingAction, 0, [&] { return InsertSpecialChar(inChar); });
}
int32_t xVergoEngine::InsertTabWithUndo() {
    return WithUndo(kObjectAction, kTabObject, [&] { return InsertTab(); });
}
int32_t xVergoEngine::InsertSoftHyphenWithUndo() {
    return WithUndo(kObjectAction, kSoftHyphenObject, [&] { return InsertSoftHyphen(); });
}
int32_t xVergoEngine::InsertBreakWithUndo(uint16_t inTag) {
    return WithUndo(kObjectAction, inTag, [&] { return InsertBreak(inTag); });
}
int32_t xVergoEngine::InsertObjectWithUndo(std::u16string_view inBlock) {
    xVergoTextCursor block(inBlock);
    // The check also moves the cursor onto the block, which GetTag below relies on.
    if (!VCHECK(block.Next() && block.IsObject())) return kDone;
    return WithUndo(kObjectAction, block.GetTag(), [&] { return InsertObject(inBlock); });
}
int32_t xVergoEngine::InsertTextWithUndo(std::u16string_view inText) {
    return WithUndo(kInsertAction, 0, [&] { return InsertText(inText); });
}
