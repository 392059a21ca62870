/*
 * Keeps the selection of a text and carries out what is done to it. The selection is two places,
 * fStart and fEnd, each a count of characters with a position in the data. fSelected describes it,
 * fIsDescribed tells whether that is current, and fTyping holds formats meant for an insertion
 * point until the next Select. The functions that look for paragraphs, objects or runs walk the
 * data, count characters and end in Select. Changes to the text run inside WithUndo, where an
 * operation made of others becomes one action.
 */
#include "text/xVergoEngine.h"
#include "text/xVergoStyleSheet.h"

#include <algorithm>

// ---- What is selected ----

void xVergoEngine::Select(int32_t inStart, int32_t inEnd) {
    if (!VCHECK(inStart >= 0 && inStart <= inEnd && inEnd <= fNbChars)) return;
    fSelections++;
    fTyping.reset();
    fIsReversed = false;
    fMoved.reset();
    fColumn.reset();
    // The range may come back wider than asked, so both ends are taken from fSelected and not from
    // the arguments.
    fSelected = WidenToPairs(DescribeCharacters(inStart, inEnd));
    fIsDescribed = true;
    fStart = {fSelected.start, fSelected.dataStart};
    fEnd = {fSelected.end, fSelected.dataEnd};
}

void xVergoEngine::DescribeSelection() const {
    fSelected = DescribeCharacters(fStart.character, fEnd.character);
    fIsDescribed = true;
    // fTyping speaks for an insertion point alone; a selected range shows the formats that it has.
    if (!fTyping || !fSelected.IsEmpty()) return;
    xVergoProperties& typing = fSelected.typing.properties;
    const int32_t mark = typing.GetProperty(PROP_SPELL_MARK); // belongs to the word there
    typing.CopyCharacter(*fTyping);
    typing.SetProperty(PROP_SPELL_MARK, mark);
}

void xVergoEngine::SetTypingProperties(const xVergoProperties& inProperties) {
    GetSelectedCharacters();
    // Written to the description as well, so that the new format shows at once and not only after
    // DescribeSelection has run again.
    fSelected.typing.properties = inProperties;
    fTyping = inProperties;
}

void xVergoEngine::SelectFromTo(int32_t inAnchor, int32_t inFree, xVergoCharacterRange inSelected) {
    Select(inSelected.start, inSelected.end);
    // Select clears both of these, so they are set after it.
    fIsReversed = inFree < inAnchor;
    fMoved = {inAnchor, inFree};
}

static int32_t SkipCharacters(std::u16string_view inText, int32_t inCount) {
    xVergoTextCursor cursor(inText);
    // Turns a count of characters into a position in the data. Text has one for each unit, an
    // object counts as one and a property as none. In "ab", a tab and "cd", a count of 4 leaves 1
    // for "cd" and ends behind its "c". Properties behind the last character counted are not
    // passed, and a text that is too short gives its end.
    while (inCount > 0 && cursor.Next()) {
        if (cursor.IsText() && int32_t(cursor.GetText().size()) > inCount) return cursor.GetPosition() + inCount;
        inCount -= cursor.IsText() ? int32_t(cursor.GetText().size()) : cursor.IsObject();
    }
    return cursor.GetEnd();
}

// Text inserted at an end of a selected range belongs to it; an insertion point stays before it. What lies in replaced
// text keeps its distance from the start of that, as far as there is so much of the new one.
xVergoEngine::Place xVergoEngine::Follow(Place inPlace, const Change& inChange, bool inIsEnd) const {
    if (inPlace.position < inChange.from) return inPlace;
    const auto grown = int32_t(inChange.text.size()) - (inChange.to - inChange.from);
    if (inPlace.position > inChange.to)
        return {inPlace.character + inChange.inserted - inChange.removed, inPlace.position + grown};
    // Counts in the data that is being replaced, so this has to run while that is still in place.
    const int32_t before = CountNbChars(GetData(inChange.from, inPlace.position));
    // A place behind all that was removed goes behind all that is inserted. When nothing is
    // removed, only the end of a range does. If 3 characters replace 5, a place 2 into them stays
    // at 2, while 4 and 5 both become 3; if 10 replace 5, place 5 becomes 10.
    const bool isBehind = before == inChange.removed && (before > 0 || inIsEnd);
    const int32_t kept = isBehind ? inChange.inserted : std::min(before, inChange.inserted);
    return {inPlace.character - before + kept, inChange.from + SkipCharacters(inChange.text, kept)};
}

std::shared_ptr<const xVergoCharacterRange> xVergoEngine::Keep(int32_t inStart, int32_t inEnd) {
    const xVergoTextRange range = DescribeCharacters(inStart, inEnd);
    const auto kept = std::make_shared<xVergoCharacterRange>(xVergoCharacterRange{inStart, inEnd});
    // Both ends are stored with their positions in the data, the form in which Follow takes them.
    fKept.push_back({kept, {inStart, range.dataStart}, {inEnd, range.dataEnd}});
    return kept;
}

// ---- Selecting ----

bool xVergoEngine::SelectClipped(int32_t inStart, int32_t inEnd) {
    // A range beyond the text becomes an insertion point at its end: in 10 characters, 12 to 20
    // selects 10 to 10.
    inStart = std::min(inStart, fNbChars);
    inEnd = std::min(inEnd, fNbChars);
    if (inStart < 0 || inStart > inEnd) return false;
    Select(inStart, inEnd);
    return true;
}

bool xVergoEngine::SelectParagraphs(int32_t inFirst, int32_t inLast) {
    // Paragraphs are counted from 1, and each includes its return. In "ab", a return and "cd", the
    // first is 0 to 3 and the second 3 to 5.
    if (inFirst < 1 || inFirst > inLast) return false;
    int32_t paragraph = 1, character = 0, start = 0;
    for (xVergoTextCursor cursor = Walk(0, GetDataSize()); cursor.Next();) {
        if (cursor.IsObject()) character++;
        if (!cursor.IsText()) continue;
        const std::u16string_view text = cursor.GetText();
        for (size_t end = text.find(kReturn); end != text.npos; end = text.find(kReturn, end + 1)) {
            const int32_t next = character + int32_t(end) + 1;
            if (paragraph == inLast) {
                Select(start, next);
                return true;
            }
            if (++paragraph == inFirst) start = next;
        }
        character += int32_t(text.size());
    }
    // The last paragraph has no return to end it, so it is selected here. With a greater number
    // the selection stays as it was.
    if (paragraph != inLast) return false;
    Select(start, fNbChars);
    return true;
}

bool xVergoEngine::SelectObject(uint16_t inTag, int32_t inNumber) {
    int32_t character = 0;
    for (xVergoTextCursor cursor = Walk(0, GetDataSize()); cursor.Next();) {
        if (cursor.IsText()) character += int32_t(cursor.GetText().size());
        if (!cursor.IsObject()) continue;
        // Counted from 1 among objects of this tag alone. A number of 0 or less is never reached,
        // and nothing is selected.
        if (cursor.GetTag() == inTag && --inNumber == 0) {
            Select(character, character + 1);
            return true;
        }
        character++;
    }
    return false;
}

// Runs are the text between the places at which such properties stand.
bool xVergoEngine::SelectRuns(int32_t inFirst, int32_t inLast, int32_t inFirstID, int32_t inLastID) {
    if (inFirst < 1 || inFirst > inLast) return false;
    int32_t run = 1, runStart = 0, character = 0, start = 0;
    for (xVergoTextCursor cursor = Walk(0, GetDataSize()); cursor.Next();) {
        if (cursor.IsText()) character += int32_t(cursor.GetText().size());
        character += cursor.IsObject();
        if (!cursor.IsProperty() || cursor.GetTag() < inFirstID || cursor.GetTag() > inLastID) continue;
        // Several properties at one place make one boundary, and those at the very start or end of
        // the text make none, so no run is empty.
        if (character == runStart || character == fNbChars) continue;
        // The walk stops where the last run wanted ends, and character is that end. If the text
        // ends first, character is its length, which serves as well.
        if (run == inLast) break;
        runStart = character;
        if (++run == inFirst) start = character;
    }
    if (run != inLast) return false;
    Select(start, character);
    return true;
}

bool xVergoEngine::SelectCharacterRun(int32_t inNumber) {
    return SelectRuns(inNumber, inNumber, 0, kFirstParagraphProperty - 1);
}
bool xVergoEngine::SelectParagraphRun(int32_t inNumber) {
    return SelectRuns(inNumber, inNumber, kFirstParagraphProperty, PROP_TAB);
}
bool xVergoEngine::SelectPropertyRuns(int32_t inFirst, int32_t inLast) {
    return SelectRuns(inFirst, inLast, 0, PROP_TAB);
}

// 2 when one of these properties differs within the selection, even if another is on throughout; 1
// when all of them are 0; otherwise 0.
int32_t xVergoEngine::GetPlainState() const {
    bool isPlain = true;
    for (int32_t id = PROP_BOLD; id <= PROP_VERTICAL; id++) {
        if (!GetSelectedCharacters().states[id]) return 2;
        isPlain = isPlain && GetCurrentProperty(id) == 0;
    }
    return isPlain;
}

bool xVergoEngine::HasObjectInSelection(uint16_t inTag) const {
    xVergoTextCursor cursor = Walk(GetSelectionDataStart(), GetSelectionDataEnd(), xVergoTextCursor::kShownText);
    while (cursor.Next())
        if (cursor.IsObject() && cursor.GetTag() == inTag) return true;
    return false;
}

// ---- Formatting it ----

int32_t xVergoEngine::SetProperty(int32_t inID, int32_t inValue) {
    // A character property at an insertion point has no text to change, so it is kept for what is
    // typed next. Paragraph properties are applied even without a range.
    if (HasRangeSelected() || !IsCharacterProperty(inID)) return SetProperty(GetSelectedCharacters(), inID, inValue);
    xVergoProperties typing = GetTypingProperties();
    typing.SetProperty(inID, inValue);
    SetTypingProperties(typing);
    return kDone;
}

int32_t xVergoEngine::ApplyProperty(int32_t inID, int32_t inValue) {
    // The text stays as it is in this case, so no action is recorded.
    if (IsCharacterProperty(inID) && !HasRangeSelected()) return SetProperty(inID, inValue);
    const xVergoActionKind kind = inID == PROP_TAB ? kTabsAction : kPropertyAction;
    return WithUndo(kind, inID, [&] { return SetProperty(inID, inValue); });
}

xVergoTabs xVergoEngine::GetSharedTabs() const {
    if (GetPropertyState(PROP_TAB)) return GetCurrentTabs();
    const xVergoTextRange first = DescribeCharacters(fStart.character, fStart.character);
    // shared only shrinks, while tabs follows the stops from paragraph to paragraph. With 50 and
    // 100 in one and 100 and 150 in the next, 100 is left.
    xVergoTabs shared = first.typing.tabs, tabs = shared;
    bool isNew = false; // the paragraph, which may end before the selection reaches its text
    for (xVergoTextCursor cursor = Walk(first.dataStart, GetSelectionDataEnd()); cursor.Next();) {
        if (cursor.IsProperty()) {
            if (cursor.GetTag() != PROP_TAB) continue;
            tabs.AddTab(xVergoTab::FromValue(cursor.GetValue()));
            isNew = true;
        } else if (std::exchange(isNew, false)) {
            // Compared only when text or an object follows, because the stops of a paragraph may
            // be changed by several properties in a row and are incomplete between them. Going
            // backwards keeps the remaining indexes right while stops are removed.
            for (int32_t i = shared.GetCount(); i-- > 0;)
                if (!tabs.Contains(shared.GetTab(i))) shared.RemoveTabAt(i);
        }
    }
    return shared;
}

int32_t xVergoEngine::ChangeTabs(const xVergoTabs& inFrom, const xVergoTabs& inTo) {
    std::u16string changes;
    // Only the differences are applied, so stops that a paragraph has beyond inFrom and inTo are
    // left alone.
    AppendTabChanges(changes, inFrom, inTo);
    return WithUndo(kTabsAction, 0, [&] {
        int32_t error = kDone;
        for (xVergoTextCursor change(changes); change.Next() && !error;)
            error = SetProperty(PROP_TAB, change.GetValue());
        return error;
    });
}

int32_t xVergoEngine::SetBorders(bool inOn, bool inInside) {
    xVergoProperties properties;
    xVergoPropertiesStates states;
    const auto mark = [&](std::initializer_list<int32_t> ids, bool on) {
        for (const int32_t id : ids) properties.SetProperty(id, on), states[id] = true;
    };
    mark({PROP_BORDER_LEFT, PROP_BORDER_RIGHT, PROP_BORDER_TOP, PROP_BORDER_BOTTOM}, inOn);
    // Marked in states with a value of false, it is switched off and not merely left out. Lines
    // between paragraphs then come from PROP_BORDER_EACH_BOTTOM alone.
    mark({PROP_BORDER_EACH_TOP}, false);
    mark({PROP_BORDER_EACH_BOTTOM}, inInside);
    return WithUndo(kStyleAction, 0,
                    [&] { return ApplyBorderProperties(GetSelectedRange(), properties, states, true, inInside); });
}

int32_t xVergoEngine::ApplyStyleSheet(int16_t inID, const xVergoStyleSheet& inStyleSheet) {
    // Without a range, the character properties that the style sets go to what is typed next, by
    // way of SetProperty.
    if (!HasRangeSelected()) {
        const xVergoStyleSheet::Look look = inStyleSheet.GetLook(inID);
        for (int32_t id = 0; id < kCharacterProperties; id++)
            if (look.states[id]) SetProperty(id, look.properties.GetProperty(id));
    }
    return WithUndo(kStyleAction, 0, [&] { return SetStyleSheet(GetSelectedRange(), inID, inStyleSheet); });
}

// ---- Replacing text, with undo ----

bool xVergoEngine::BeginUndo(int32_t inKind, int32_t inSubkind) {
    // Within an open action this begins none, so inner operations join the outer one. EndUndo
    // closes whatever is open and therefore belongs only behind a true answer.
    if (!fUndo || fUndo->IsInAction()) return false;
    fUndo->BeginAction(*this, inKind, inSubkind);
    return true;
}

int32_t xVergoEngine::EndUndo(int32_t inResult) {
    if (!fUndo) return inResult;
    // Any other result, also one that stands for a partial success, gives up the action.
    if (inResult == kDone)
        fUndo->EndAction();
    else
        fUndo->AbortAction(inResult == kNoMemory);
    return inResult;
}

template <typename Operation>
int32_t xVergoEngine::WithUndo(std::u16string_view inInserted, Operation inOperation) {
    if (inInserted.empty()) return WithUndo(kDeleteAction, 0, inOperation);
    xVergoTextCursor first(inInserted);
    // Only an object that fills the whole insertion counts as one; with text or a property beside
    // it, this is a plain insertion.
    const bool isObject = first.Next() && first.IsObject() && first.GetEnd() == int32_t(inInserted.size());
    return isObject ? WithUndo(kObjectAction, first.GetTag(), inOperation) : WithUndo(kInsertAction, 0, inOperation);
}

int32_t xVergoEngine::Replace(const xVergoCharacterRange& inRange, std::u16string_view inText) {
    return WithUndo(inText, [&] { return ReplaceRange(DescribeCharacters(inRange.start, inRange.end), inText); });
}

int32_t xVergoEngine::Insert(std::u16string_view inText) {
    if (inText.empty() && !HasRangeSelected()) return kDone;
    return WithUndo(inText, [&] {
        const xVergoTextRange range = GetSelectedCharacters();
        const int32_t error = ReplaceRange(range, inText);
        // After an error the insertion point goes to where the range began, since nothing can be
        // said of an end of the new text.
        const int32_t end = error ? range.start : range.start + CountNbChars(inText);
        Select(end, end);
        return error;
    });
}

// What is typed next looks like the first character deleted.
int32_t xVergoEngine::DeleteSelection() {
    if (!HasRangeSelected()) return kDone;
    // Read before the text is gone. It is stored only after Insert, because Select, which that
    // calls, clears fTyping.
    const xVergoProperties first = GetFirstCharacterProperties(GetSelectedCharacters());
    if (const int32_t error = Insert({})) return error;
    fTyping = first;
    // Select has described the insertion point without fTyping, so that description must not be
    // used any longer.
    fIsDescribed = false;
    return kDone;
}

int32_t xVergoEngine::Type(std::u16string_view inText) {
    // The action is opened here with its own kind, and that of Insert joins it, so the whole
    // counts as typing.
    return WithUndo(kTypingAction, 0, [&] { return Insert(inText); });
}

int32_t xVergoEngine::ChangeCase(xVergoCase inCase) {
    return WithUndo(kCaseAction, 0, [&] { return ChangeCase(GetSelectedRange(), inCase); });
}
