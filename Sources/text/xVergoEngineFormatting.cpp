// Changing the look of any place, and its letters.
#include "system/VIntlMgr.h"
#include "text/xVergoEngine.h"
#include "text/xVergoStyleSheet.h"
#include "text/xVergoWordCharacters.h"

// What a format has in place of a value: of the property, or of the tab stop at the value's position.
static int32_t GetValue(const xVergoFormat& inFormat, int32_t inID, int32_t inValue) {
    // The value matters only for tab stops, where it tells which position is meant; other
    // properties are looked up by ID alone.
    if (inID != PROP_TAB) return inFormat.properties.GetProperty(inID);
    const int16_t position = xVergoTab::FromValue(inValue).position;
    const xVergoTab* tab = inFormat.tabs.FindTabAtPosition(position);
    return tab ? tab->ToValue() : xVergoTab{position, 0, xVergoTab::kRemoved}.ToValue();
}

// Removes the blocks of a property between two places; of tab stops only those at one's position when that is given.
void xVergoEngine::RemoveBlocks(int32_t inID, const xVergoTab* inTab, int32_t inFrom, int32_t inTo) {
    // Positions are collected before anything is removed, since the cursor reads the data that
    // ReplaceData changes. Removing from the back keeps the earlier ones valid.
    std::vector<int32_t> blocks;
    for (xVergoTextCursor cursor = Walk(inFrom, inTo); cursor.Next();) {
        if (!cursor.IsProperty() || cursor.GetTag() != inID) continue;
        if (inTab && xVergoTab::FromValue(cursor.GetValue()).position != inTab->position) continue;
        blocks.push_back(cursor.GetPosition());
    }
    for (; !blocks.empty(); blocks.pop_back()) ReplaceData(blocks.back(), blocks.back() + kPropertyBlockSize, {});
}

// Writes blocks at two places, in place of those that stood between them.
int32_t xVergoEngine::ReplaceBlocks(int32_t inID, const xVergoTab* inTab, int32_t inFrom, int32_t inTo,
                                    std::u16string_view inAtStart, std::u16string_view inAtEnd) {
    // The blocks at the end go in first. They stand at inTo, just outside the stretch that
    // RemoveBlocks walks, so they survive it, and inFrom has not moved when the start is written.
    if (const int32_t error = InsertData(inTo, inAtEnd)) return error;
    RemoveBlocks(inID, inTab, inFrom, inTo);
    return InsertData(inFrom, inAtStart);
}

int32_t xVergoEngine::SetProperty(const xVergoTextRange& inRange, int32_t inID, int32_t inValue) {
    const bool ofCharacters = IsCharacterProperty(inID);
    if (!ofCharacters && !IsParagraphProperty(inID) && inID != PROP_TAB) return kBadProperty;
    xVergoFormat format;
    format.Apply(inID, inValue);
    const xVergoTab tab = xVergoTab::FromValue(inValue);
    // The value is compared and written in the form a format gives back, so setting the same value
    // twice finds nothing to do the second time.
    const int32_t value = GetValue(format, inID, inValue); // as it can be held
    if (inRange.states[inID] && GetValue(inRange.typing, inID, value) == value) return kDone;
    // An empty range has no characters to carry the property. The look for typing is not touched
    // here, so a caller has to see to that itself.
    if (ofCharacters && inRange.IsEmpty()) return kDone;
    // Paragraph properties need the places and formats around whole paragraphs. A range described
    // without them is described again in full, and the call relies on Describe giving a range that
    // knows its paragraphs.
    if (!ofCharacters && !inRange.KnowsParagraphs())
        return SetProperty(Describe(inRange.start, inRange.end), inID, inValue);

    // Half of a surrogate pair cannot have a look of its own, so a range that cuts into one is
    // widened. Paragraph ends need no such care.
    const xVergoTextRange range = ofCharacters ? WidenToPairs(inRange) : inRange;
    const int32_t from = ofCharacters ? range.dataStart : range.paragraphDataStart;
    const int32_t to = ofCharacters ? range.dataEnd : range.paragraphDataEnd;
    const bool isLast = ofCharacters ? to == GetDataSize() : range.inLastParagraph;
    std::u16string atStart, atEnd;
    if (GetValue(range.before, inID, value) != value) AppendProperty(atStart, inID, value);
    // What follows must keep its value: if 0 holds behind the range and 1 is set, a block with 0
    // goes to the end. Behind the last character or paragraph there is nothing to keep.
    if (const int32_t after = GetValue(range.after, inID, value); !isLast && after != value)
        AppendProperty(atEnd, inID, after);
    return ReplaceBlocks(inID, inID == PROP_TAB ? &tab : nullptr, from, to, atStart, atEnd);
}

int32_t xVergoEngine::SetProperties(const xVergoTextRange& inRange, const xVergoProperties& inProperties,
                                    const xVergoPropertiesStates& inStates) {
    const auto [start, end] = std::pair(inRange.start, inRange.end);
    int32_t error = kDone;
    for (int32_t id = 0; id < kEndOfParagraphProperties && !error; id++) {
        if (!inStates[id] || !(IsCharacterProperty(id) || IsParagraphProperty(id))) continue;
        // Each property may add or remove blocks and so move the data positions. The range is
        // therefore described anew from its character positions, which blocks do not change.
        error = SetProperty(DescribeCharacters(start, end), id, inProperties.GetProperty(id));
    }
    return error;
}

int32_t xVergoEngine::SetTabs(const xVergoTextRange& inRange, const xVergoTabs& inTabs) {
    if (inRange.states[PROP_TAB] && inRange.typing.tabs == inTabs) return kDone;
    // Comes after the comparison above, so that a range which already has these stops is not
    // described a second time.
    if (!inRange.KnowsParagraphs()) return SetTabs(Describe(inRange.start, inRange.end), inTabs);
    std::u16string atStart, atEnd;
    AppendTabChanges(atStart, inRange.before.tabs, inTabs);
    if (!inRange.inLastParagraph) AppendTabChanges(atEnd, inTabs, inRange.after.tabs);
    return ReplaceBlocks(PROP_TAB, nullptr, inRange.paragraphDataStart, inRange.paragraphDataEnd, atStart, atEnd);
}

int32_t xVergoEngine::FormatParagraph(int32_t inAt, const xVergoFormat& inFormat) {
    xVergoPropertiesStates ofParagraph;
    // Only paragraph properties are marked, so the characters of the paragraph keep their look
    // whatever the format says about them.
    for (int32_t id = kFirstParagraphProperty; id < kEndOfParagraphProperties; id++) ofParagraph[id] = true;
    // An empty range is enough, because tab stops and paragraph properties reach over the whole
    // paragraph around the position. The tab stops go in first, and the range is described again
    // for the rest.
    if (const int32_t error = SetTabs(Describe(inAt, inAt), inFormat.tabs)) return error;
    return SetProperties(DescribeCharacters(inAt, inAt), inFormat.properties, ofParagraph);
}

int32_t xVergoEngine::SetStyleSheet(const xVergoTextRange& inRange, int16_t inID,
                                    const xVergoStyleSheet& inStyleSheet) {
    const auto [start, end] = std::pair(inRange.start, inRange.end);
    // Nothing has been written yet, so the range can be used as given. After this its data
    // positions may be off, and only start and end are used further on.
    if (inStyleSheet.Gives(PROP_TAB))
        if (const int32_t error = SetTabs(inRange, inStyleSheet.format.tabs)) return error;
    const xVergoStyleSheet::Look look = inStyleSheet.GetLook(inID);
    return SetProperties(DescribeCharacters(start, end), look.properties, look.states);
}

// Borders around all the paragraphs together, and between them when that is asked for.
int32_t xVergoEngine::ApplyBorderProperties(const xVergoTextRange& inRange, const xVergoProperties& inProperties,
                                            const xVergoPropertiesStates& inStates, bool inWithInside, bool inInside) {
    const xVergoCharacterRange all{inRange.start, inRange.end};
    const xVergoCharacterRange first{inRange.paragraphStart, inRange.paragraphStart};
    // Steps back onto the last character in the range unless the range reaches the end of the
    // text. A range from 0 to 6, where a return is character 5, thus ends with the paragraph of
    // that return and not with the next one.
    const int32_t lastCharacter = all.end - (all.end < fNbChars);
    const int32_t lastStart =
        inRange.IsEmpty() ? first.start : DescribeCharacters(lastCharacter, lastCharacter).paragraphStart;
    const xVergoCharacterRange last{lastStart, lastStart};

    int32_t error = kDone;
    const auto set = [&](xVergoCharacterRange where, int32_t id, int32_t value) {
        // Ranges are kept as character positions and described for each change, because the blocks
        // written by one change move the data positions for the next. The first error turns all
        // later calls into nothing.
        if (!error) error = SetProperty(Describe(where.start, where.end), id, value);
    };
    const auto apply = [&](xVergoCharacterRange where, std::initializer_list<int32_t> ids) {
        for (const int32_t id : ids)
            if (inStates[id]) set(where, id, inProperties.GetProperty(id));
    };
    apply(all, {PROP_BORDER_LEFT, PROP_BORDER_RIGHT});
    // In a single paragraph the outer borders all fall on the same place, so the given values
    // apply as they are.
    if (first.start == last.start) {
        apply(all, {PROP_BORDER_TOP, PROP_BORDER_BOTTOM, PROP_BORDER_EACH_TOP, PROP_BORDER_EACH_BOTTOM});
        return error;
    }
    if (inWithInside) {
        // With paragraphs starting at 0, 4 and 9, this begins at 4 and beforeLast runs from 0 to
        // 9. Tops are cleared from the second on, bottoms up to the last, and what remains is the
        // outline.
        const xVergoCharacterRange fromSecond{Describe(first.start, first.start).paragraphEnd, all.end};
        const xVergoCharacterRange beforeLast{first.start, last.start};
        set(all, PROP_BORDER_EACH_BOTTOM, inInside);
        set(all, PROP_BORDER_EACH_TOP, 0);
        set(fromSecond, PROP_BORDER_TOP, 0);
        set(beforeLast, PROP_BORDER_BOTTOM, 0);
    }
    apply(first, {PROP_BORDER_TOP});
    // Runs after the inside was dealt with, and also when it was not asked for, so that the first
    // paragraph does not keep a bottom meant for the last.
    if (inStates[PROP_BORDER_BOTTOM]) set(first, PROP_BORDER_BOTTOM, 0);
    apply(last, {PROP_BORDER_BOTTOM});
    return error;
}

// Changing characters in place.

static std::u16string ChangeLetters(const std::u16string& inText, xVergoCase inCase, bool inWordStart) {
    std::u16string lower = inText, upper = inText;
    const auto count = int32_t(inText.size());
    oldpack::gIntl->ToLowerCase(lower.data(), count);
    oldpack::gIntl->ToUpperCase(upper.data(), count);
    for (size_t i = 0; i < inText.size(); i++) {
        // The character before the first one is not in this text, so the caller has to say whether
        // a word starts there.
        const bool isWordStart = i > 0 ? !IsWordCharacter(inText[i - 1]) : inWordStart;
        if (inCase == xVergoCase::kUpper || (inCase == xVergoCase::kWordStarts && isWordStart) ||
            (inCase == xVergoCase::kSwapped && lower[i] == inText[i]))
            lower[i] = upper[i];
    }
    return lower;
}

int32_t xVergoEngine::ChangeCase(const xVergoTextRange& inRange, xVergoCase inCase) {
    // Only the first stretch can begin inside a word known from the range; the loop step sets the
    // flag for the later ones.
    bool isWordStart = inRange.wordStart == inRange.start;
    for (int32_t position = inRange.dataStart; position < inRange.dataEnd; isWordStart = true) {
        xVergoTextCursor cursor = Walk(position, inRange.dataEnd);
        if (!cursor.Next()) break;
        const int32_t start = std::exchange(position, cursor.GetEnd());
        if (!cursor.IsText()) continue;
        const std::u16string text(cursor.GetText()), changed = ChangeLetters(text, inCase, isWordStart);
        // Stretches that already read as wanted are not written, which spares the data needless
        // changes.
        if (changed == text) continue;
        if (const int32_t error = ReplaceData(start, position, changed)) return error;
    }
    return kDone;
}

// A character as it reads when its byte in one set, 0 for Mac, is taken for one of another, 1 for Windows.
static oldpack::UniChar ConvertCharacter(oldpack::UniChar inChar, int32_t inFrom, int32_t inTo) {
    oldpack::VIntlMgr& intl = *oldpack::gIntl;
    const oldpack::UniChar* source = &inChar;
    uint8_t bytes[2];
    uint8_t* end = bytes;
    const bool done =
        inFrom == 0 ? intl.UnicodeToMacStep(source, end, bytes + 2) : intl.UnicodeToWinStep(source, end, bytes + 2);
    // Success alone is not enough: exactly one byte must have come out, as only a single byte can
    // be read again in the other set.
    if (!done || end != bytes + 1 || bytes[0] == '?') return inChar; // the set has no such byte
    const oldpack::UniChar converted = inTo == 1 ? intl.WinCharToUnicode(bytes[0]) : intl.MacCharToUnicode(bytes[0]);
    // A byte that gives zero in the target set keeps its old character, so no zero gets into the
    // text.
    return converted ? converted : inChar;
}

void xVergoEngine::ConvertCharset(const xVergoTextRange& inRange, int32_t inFrom, int32_t inTo) {
    const auto isKnown = [](int32_t set) { return set != -1 && set != -2; };
    if (!isKnown(inFrom) || !isKnown(inTo) || inFrom == inTo) return;
    for (int32_t position = inRange.dataStart; position < inRange.dataEnd;) {
        xVergoTextCursor cursor = Walk(position, inRange.dataEnd, xVergoTextCursor::kShownText);
        if (!cursor.Next()) break;
        const int32_t start = std::exchange(position, cursor.GetEnd());
        if (!cursor.IsText()) continue;
        // A copy is changed rather than the data itself. It keeps its length, one unit for one
        // unit, so the positions used by the loop stay right.
        std::u16string text(cursor.GetText());
        for (oldpack::UniChar& c : text) c = ConvertCharacter(c, inFrom, inTo);
        RestoreData(start, position, text);
    }
}
