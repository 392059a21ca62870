/*
 * Gives a spelling checker its text and keeps the marks of wrong words in the data. GetTextToCheck
 * puts one sign for each object, so that an offset in its result is a count of characters from
 * where it began; WidenToWords and GetNewPart build on that. MarkWords walks a range once, while
 * SpellingMarker compares the marks found with those wanted, and changes the text only after the
 * walk. FindMarkedWord reads the marks back.
 */
#include "text/xVergoSpellingMarks.h"

#include <algorithm>

// What no word and no address goes beyond.
constexpr std::u16string_view kSeparators = u"\r \t";

static oldpack::UniChar GetSign(uint16_t inTag) {
    if (IsBreakTag(inTag)) return kReturn;
    // Objects without a sign of their own become a star, which is no separator and so doesn't end
    // a word.
    return inTag == kTabObject ? u'\t' : inTag == kSoftHyphenObject ? kSoftHyphen : u'*';
}

std::u16string GetTextToCheck(const xVergoEngine& inText, int32_t inFrom, int32_t inTo) {
    constexpr int32_t longest = 32000;
    const int32_t to = std::min({inTo, inText.GetNbChars(), inFrom + longest});
    std::u16string text;
    if (inFrom >= to) return text;
    const xVergoTextRange range = inText.DescribeCharacters(inFrom, to);
    text.reserve(size_t(to - inFrom));
    for (auto cursor = inText.Walk(range.dataStart, range.dataEnd); cursor.Next();) {
        if (cursor.IsText()) text += cursor.GetText();
        if (cursor.IsObject()) text += GetSign(cursor.GetTag());
    }
    // Only a text cut short by the limit comes this far. It ends behind its last separator, so
    // that no word is split; a word longer than the limit is returned as far as it was read.
    if (to == inTo || to == inText.GetNbChars()) return text;
    const size_t end = text.find_last_of(kSeparators) + 1; // 0 when there is none
    return end ? text.substr(0, end) : text;
}

xVergoCharacterRange WidenToWords(const xVergoEngine& inText, xVergoCharacterRange inRange) {
    constexpr int32_t step = 1000;
    auto [start, end] = inRange;
    // Looks back in steps until a separator is found or the text begins. From 2500, the first step
    // reads 1500 to 2500; a separator at offset 700 there gives 701, and the start becomes 2201.
    // The step is far below the limit of GetTextToCheck, so nothing is cut off.
    for (size_t found = 0; start > 0 && found == 0;) {
        const int32_t from = std::max(start - step, 0);
        found = GetTextToCheck(inText, from, start).find_last_of(kSeparators) + 1; // 0 when there is none
        start = from + int32_t(found);
    }
    for (size_t found = std::u16string::npos; end < inText.GetNbChars() && found == std::u16string::npos;) {
        const std::u16string text = GetTextToCheck(inText, end, end + step);
        found = text.find_first_of(kSeparators);
        end += int32_t(std::min(found, text.size()));
    }
    return {start, end};
}

// Brings the marks of a text in order, gap by gap between its characters, without touching what is right.
class SpellingMarker {
public:
    SpellingMarker(std::span<const xVergoCharacterRange> inWords, int32_t inCharacter, int32_t inMark)
        : fWords(inWords), fCharacter(inCharacter), fShown(inMark), fWritten(inMark) {}

    void PassMark(const xVergoTextCursor& inBlock) {
        fShown = inBlock.GetValue();
        fFound.push_back(inBlock.GetPosition());
    }
    void PassCharacters(int32_t inPosition, int32_t inCount) {
        // Splits the characters at the edges of words, which must be in order and apart, as they
        // are dropped from the front. For 6 characters from 0 and a word from 2 to 4, the pieces
        // are 0 to 2, 2 to 4 and 4 to 6, and only the middle one is marked.
        for (const int32_t end = fCharacter + inCount; fCharacter < end;) {
            while (!fWords.empty() && fWords.front().end <= fCharacter) fWords = fWords.subspan(1);
            const bool isWrong = !fWords.empty() && fWords.front().start <= fCharacter;
            EndGap(inPosition, isWrong);
            const int32_t next = fWords.empty() ? end : isWrong ? fWords.front().end : fWords.front().start;
            const int32_t count = std::min(next, end) - fCharacter;
            inPosition += count;
            fCharacter += count;
        }
    }
    // What follows the range must look as before, so the mark that it has had is restored there.
    // At the end of the text nothing follows, and blocks left over are removed.
    void Finish(int32_t inPosition, bool inIsLast) { EndGap(inPosition, inIsLast ? fWritten : fShown); }

    void Apply(xVergoEngine& ioText) {
        if (fChanges.empty()) return;
        ioText.WithUndo(kPropertyAction, PROP_SPELL_MARK, [&] {
            // Backwards, as each change moves the data behind it and the positions were all taken
            // before the first one.
            for (auto change = fChanges.rbegin(); change != fChanges.rend(); ++change) {
                std::u16string block;
                if (change->mark >= 0) AppendProperty(block, PROP_SPELL_MARK, change->mark);
                const int32_t end = change->position + (change->mark < 0) * kPropertyBlockSize;
                if (const int32_t error = ioText.ReplaceData(change->position, end, block)) return error;
            }
            return int32_t(kDone);
        });
    }

private:
    struct Change {
        int32_t position, mark; // a mark to be written, or below 0 one to be removed
    };

    // The text that begins here is marked or not.
    void EndGap(int32_t inPosition, int32_t inMark) {
        // Right is no block where the mark stays the same, or a single one with the new value
        // where it changes. Otherwise all blocks of the gap go, and at most one is written.
        const bool isRight = inMark == fWritten ? fFound.empty() : fFound.size() == 1 && fShown == inMark;
        if (!isRight) {
            for (const int32_t position : fFound) fChanges.push_back({position, -1});
            if (inMark != fWritten) fChanges.push_back({inPosition, inMark});
        }
        fFound.clear();
        fWritten = inMark;
    }

    std::span<const xVergoCharacterRange> fWords;
    int32_t fCharacter;
    int32_t fShown;              // the mark that the text has had here
    int32_t fWritten;            // and the one that it gets
    std::vector<int32_t> fFound; // blocks since the last character
    std::vector<Change> fChanges;
};

void MarkWords(xVergoEngine& ioText, int32_t inFrom, int32_t inTo, std::span<const xVergoCharacterRange> inWords) {
    if (inFrom >= inTo) return;
    const xVergoTextRange range = ioText.DescribeCharacters(inFrom, inTo);
    // The walk starts inside the text, so the mark in force there comes from what stands before
    // the range.
    SpellingMarker marker(inWords, inFrom, range.before.properties.GetProperty(PROP_SPELL_MARK));
    for (auto cursor = ioText.Walk(range.dataStart, range.dataEnd); cursor.Next();) {
        if (cursor.IsProperty() && cursor.GetTag() == PROP_SPELL_MARK) marker.PassMark(cursor);
        if (cursor.IsText()) marker.PassCharacters(cursor.GetPosition(), int32_t(cursor.GetText().size()));
        if (cursor.IsObject()) marker.PassCharacters(cursor.GetPosition(), 1);
    }
    marker.Finish(range.dataEnd, range.dataEnd == ioText.GetDataSize());
    marker.Apply(ioText);
}

std::u16string_view GetNewPart(const xVergoEngine& inText, const xVergoCharacterRange& inWord,
                               std::u16string_view inReplacement) {
    const std::u16string before = GetTextToCheck(inText, std::max(inWord.start - 1, 0), inWord.start);
    const std::u16string behind = GetTextToCheck(inText, inWord.end, inWord.end + 1);
    // A sign that already stands beside the word is not written twice: if a full stop follows it,
    // "etc." becomes "etc". At the start or end of the text the neighbour is empty, and nothing is
    // removed.
    if (inReplacement.ends_with(behind)) inReplacement.remove_suffix(behind.size());
    if (inReplacement.starts_with(before)) inReplacement.remove_prefix(before.size());
    return inReplacement;
}

// No word goes beyond its paragraph.
std::optional<xVergoCharacterRange> FindMarkedWord(const xVergoEngine& inText) {
    const int32_t from = inText.GetSelectionStart(), to = inText.GetSelectionEnd();
    xVergoCharacterRange marked{-1, inText.GetParagraphStart()}; // from -1: what was passed last bears no mark
    // Both edges count, so an insertion point right behind a marked word finds it: with marks from
    // 14 to 19, place 19 gives that word.
    const auto isSought = [&] { return marked.start >= 0 && marked.start <= from && to <= marked.end; };
    for (auto cursor = inText.Walk(inText.GetParagraphDataStart(), inText.GetParagraphDataEnd()); cursor.Next();) {
        if (cursor.IsText()) marked.end += int32_t(cursor.GetText().size());
        if (cursor.IsObject()) marked.end++;
        if (!cursor.IsProperty() || cursor.GetTag() != PROP_SPELL_MARK) continue;
        // This property ends the run before it, so that run is tested before a new one begins.
        if (isSought()) return marked;
        marked.start = cursor.GetValue() ? marked.end : -1;
    }
    return isSought() ? std::optional(marked) : std::nullopt;
}
