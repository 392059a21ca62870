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
    const auto lastOther = std::find_if_not(inText.rbegin(), inText.rend(), IsWordCharacter);
    if (lastOther != inText.rend()) wordStart = character - int32_t(lastOther - inText.rbegin());
}

void xVergoEngine::Checkpoint::PassObject(uint16_t inTag, int32_t inEnd) {
    position = inEnd;
    character++;
    if (IsBreakTag(inTag))
        EndParagraph();
    else if (inTag < kPageNumberObject)
        wordStart = character;
}

void xVergoEngine::Checkpoint::EndParagraph() {
    start.CopyParagraph(running);
    paragraphPosition = position;
    paragraphStart = wordStart = character;
}

// Ends before the character, and before its own formatting, but behind the formatting of the paragraph that it begins.
void xVergoEngine::WalkTo(int32_t inCharacter) {
    const size_t known = std::min(fCheckpoints.size(), size_t(inCharacter / Checkpoint::kDistance));
    Checkpoint at = known > 0 ? fCheckpoints[known - 1] : Checkpoint();
    const auto keep = [&] {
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
                const int32_t upToNext = Checkpoint::kDistance - at.character % Checkpoint::kDistance;
                const auto count = std::min(text.size(), size_t(std::min(upToNext, inCharacter - at.character)));
                at.PassText(text.substr(0, count));
                text.remove_prefix(count);
                keep();
            }
            if (!text.empty()) break;
        }
    }
    fSelection.dataStart = at.position;
    fSelection.paragraphStart = at.paragraphStart;
    fSelection.paragraphDataStart = at.paragraphPosition;
    fSelection.wordStart = at.wordStart;
    fTyping.properties = at.start.properties;
    fTyping.CopyParagraph(at.running);
    fStart = std::move(at.start);
}

static bool ShowsPicture(const xVergoObject& inObject) {
    if (inObject.tag == kPictureObject) return true;
    if (inObject.tag != kExpressionObject) return false;
    const auto expression = xVergoComputedObject::Read(inObject);
    if (!expression) return false;
    xVergoTextCursor value(expression->value);
    return value.Next() && value.IsObject() && value.GetTag() == kPictureObject;
}

// Passes the selected characters and the formatting that stands directly behind them.
void xVergoEngine::WalkSelection() {
    int32_t left = GetSelectionLength();
    const auto endAt = [&](int32_t inPosition) {
        fSelection.dataEnd = fSelection.paragraphDataEnd = inPosition;
        fAfter = fTyping;
    };
    for (xVergoTextCursor cursor = WalkFrom(fSelection.dataStart); cursor.Next();) {
        if (cursor.IsProperty()) {
            const uint16_t id = cursor.GetTag();
            if (left > 0) {
                fTyping.Apply(id, cursor.GetValue());
                if (left < GetSelectionLength() && id < xVergoPropertiesStates::kCount) fStates[id] = false;
                continue;
            }
            fAfter.Apply(id, cursor.GetValue());
            fSelection.dataEnd = cursor.GetEnd();
            if (id >= kFirstParagraphProperty) fSelection.paragraphDataEnd = cursor.GetEnd();
        } else if (left == 0) {
            return;
        } else if (cursor.IsObject()) {
            const bool isBreak = IsBreakTag(cursor.GetTag());
            fSelection.breaks += isBreak;
            if (--left > 0) continue;
            fSelection.endsParagraph = fSelection.endsWithBreak = isBreak;
            fSelection.isPicture = GetSelectionLength() == 1 && ShowsPicture(cursor.GetObject());
            endAt(cursor.GetEnd());
        } else {
            const std::u16string_view text = cursor.GetText().substr(0, size_t(left));
            fSelection.paragraphEnds += int32_t(std::ranges::count(text, kReturn));
            left -= int32_t(text.size());
            if (left > 0) continue;
            fSelection.endsParagraph = text.back() == kReturn;
            fSelection.trailingSpace = IsSpace(text.back());
            endAt(cursor.GetPosition() + int32_t(text.size()));
            if (text.size() < cursor.GetText().size()) return;
        }
    }
}

// Goes on to the end of the paragraph, and over the paragraph formatting of the next one.
void xVergoEngine::ScanAfterSelection() {
    Selection& selection = fSelection;
    bool inWord = !selection.trailingSpace;
    selection.paragraphDataEnd = selection.dataEnd;
    for (xVergoTextCursor cursor = WalkFrom(selection.dataEnd); cursor.Next();) {
        if (cursor.IsProperty()) {
            const bool ofParagraph = cursor.GetTag() >= kFirstParagraphProperty;
            if (!ofParagraph && !selection.inLastParagraph) return;
            if (ofParagraph || selection.paragraphEnd == selection.end)
                fAfter.Apply(cursor.GetTag(), cursor.GetValue());
        } else if (!selection.inLastParagraph) {
            return;
        } else if (cursor.IsObject()) {
            const bool isBreak = IsBreakTag(cursor.GetTag());
            if (isBreak || cursor.GetTag() < kPageNumberObject) inWord = false;
            selection.wordEnd += inWord;
            selection.paragraphEnd++;
            selection.inLastParagraph = !isBreak;
        } else {
            const std::u16string_view text = cursor.GetText();
            const size_t end = text.find(kReturn);
            if (inWord) inWord = ExtendWord(text);
            selection.inLastParagraph = end == text.npos;
            const auto passed = int32_t(selection.inLastParagraph ? text.size() : end + 1);
            selection.paragraphEnd += passed;
            selection.paragraphDataEnd = cursor.GetPosition() + passed;
            if (size_t(passed) < text.size()) return;
            continue;
        }
        selection.paragraphDataEnd = cursor.GetEnd();
    }
}

// Adds what belongs to the word at the selection's end, with one space. False when the word ends there. A character
// that belongs to no word is one of its own for the insertion point before it.
bool xVergoEngine::ExtendWord(std::u16string_view inText) {
    for (const oldpack::UniChar c : inText) {
        if (IsWordCharacter(c)) {
            fSelection.wordEnd++;
            continue;
        }
        if (IsSpace(c)) {
            fSelection.trailingSpace = true;
            fSelection.wordEnd++;
        } else if (!HasRangeSelected() && fSelection.wordEnd == fSelection.end) {
            fSelection.wordStart = fSelection.start;
            fSelection.wordEnd = fSelection.start + 1;
        }
        return false;
    }
    return true;
}

void xVergoEngine::Select(int32_t inStart, int32_t inEnd) {
    if (!VCHECK(inStart >= 0 && inStart <= inEnd && inEnd <= fNbChars)) return;
    fSelection = {.start = inStart, .end = inEnd, .paragraphEnd = inEnd, .wordEnd = inEnd, .paragraphEnds = 0};
    WalkTo(inStart);
    fSelection.dataEnd = fSelection.dataStart;
    fAfter = fTyping;
    fStates.SetAll();
    if (HasRangeSelected()) WalkSelection();
    if (fSelection.endsParagraph)
        fSelection.inLastParagraph = inEnd == fNbChars;
    else {
        if (inEnd == fNbChars) fSelection.paragraphEnds++;
        ScanAfterSelection();
    }
    // At the start of a paragraph, its first character tells how typing looks.
    if (!HasRangeSelected() && inStart == fSelection.paragraphStart)
        fTyping.properties.CopyCharacter(fAfter.properties);
}

bool xVergoEngine::SelectClipped(int32_t inStart, int32_t inEnd) {
    inStart = std::min(inStart, fNbChars);
    inEnd = std::min(inEnd, fNbChars);
    if (inStart < 0 || inStart > inEnd) return false;
    Select(inStart, inEnd);
    return true;
}

bool xVergoEngine::SelectParagraphs(int32_t inFirst, int32_t inLast) {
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
    if (paragraph != inLast) return false;
    Select(start, fNbChars);
    return true;
}

bool xVergoEngine::SelectObject(uint16_t inTag, int32_t inNumber) {
    int32_t character = 0;
    for (xVergoTextCursor cursor = Walk(0, GetDataSize()); cursor.Next();) {
        if (cursor.IsText()) character += int32_t(cursor.GetText().size());
        if (!cursor.IsObject()) continue;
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
        if (character == runStart || character == fNbChars) continue;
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

void xVergoEngine::SaveSelection() { fSaved = {fSelection.start, fSelection.end, fTyping.properties}; }

void xVergoEngine::RestoreSelection() {
    if (SelectClipped(fSaved.start, fSaved.end)) fTyping.properties = fSaved.typing;
}

int32_t xVergoEngine::GetPlainState() const {
    bool isPlain = true;
    for (int32_t id = PROP_BOLD; id <= PROP_VERTICAL; id++) {
        if (!fStates[id]) return 2;
        isPlain = isPlain && GetCurrentProperty(id) == 0;
    }
    return isPlain;
}

xVergoProperties xVergoEngine::GetFirstCharacterProperties() const {
    xVergoFormat format = fStart;
    ApplyBlocksAt(fSelection.dataStart, 0, format);
    return format.properties;
}

int32_t xVergoEngine::ApplyBlocksAt(int32_t inPosition, int32_t inFirstID, xVergoFormat& ioFormat) const {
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

int32_t xVergoEngine::FindObject(uint16_t inTag, Where inWhere) const {
    const bool everywhere = inWhere == Where::kEverywhere, inSelection = inWhere == Where::kInSelection;
    int32_t character = everywhere ? 0 : inSelection ? fSelection.start : fSelection.end;
    const int32_t from = everywhere ? 0 : inSelection ? fSelection.dataStart : fSelection.dataEnd;
    for (xVergoTextCursor cursor = Walk(from, inSelection ? fSelection.dataEnd : GetDataSize()); cursor.Next();) {
        if (cursor.IsText()) character += int32_t(cursor.GetText().size());
        if (!cursor.IsObject()) continue;
        if (IsWanted(cursor.GetTag(), inTag)) return character;
        character++;
    }
    return -1;
}

bool xVergoEngine::HasObjectInSelection(uint16_t inTag) const {
    xVergoTextCursor cursor = Walk(fSelection.dataStart, fSelection.dataEnd, xVergoTextCursor::kShownText);
    while (cursor.Next())
        if (cursor.IsObject() && cursor.GetTag() == inTag) return true;
    return false;
}
