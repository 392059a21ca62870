/*
 * Runs the spell checker over what a text reports as changed, and clears that report as far as it
 * was checked. After a command, CheckParagraphSpelling takes the change within the paragraphs
 * given; CheckChangedText takes one part of the change in each area at a time, until nothing is
 * left. Reports count data units while the checker counts characters, so places are converted
 * between the two. The checker is shared by all documents and must be set before a range is
 * checked.
 */
#include "document/xVergoSpelling.h"

#include "text/xVergoResources.h"
#include "text/xVergoSpellingMarks.h"

static xVergoSpellChecker* gChecker = nullptr;

void SetSpellChecker(xVergoSpellChecker* inChecker) { gChecker = inChecker; }
bool IsSpellingAvailable(const xVergoDocument& inDocument) { return gChecker && gChecker->IsAvailable(inDocument); }

// What was undone has the marks that it had, and new ones would end what can be done again.
static bool ChecksAsTyped(const xVergoDocument& inDocument) {
    return inDocument.GetOptions().spellAsTyped && !inDocument.GetUndo().CanRedo() && IsSpellingAvailable(inDocument);
}

// Some of the current text, with the words that it begins and ends in; answers where these end.
static int32_t CheckWords(xVergoDocument& ioDocument, xVergoCharacterRange inRange) {
    // A change within a word can make the whole word right or wrong.
    const xVergoCharacterRange words = WidenToWords(ioDocument.GetEngine(), inRange);
    const xVergoUpdate update(ioDocument);
    gChecker->CheckRange(ioDocument, words.start, words.end);
    return words.end;
}

void CheckParagraphSpelling(xVergoDocument& ioDocument, xVergoCharacterRange inRange) {
    xVergoEngine& text = ioDocument.GetEngine();
    if (!text.GetUnchecked() || !ChecksAsTyped(ioDocument)) return;
    const auto [before, behind] = *text.GetUnchecked();
    // before and behind are lengths that didn't change: with 100 units of data, 40 before and 50
    // behind, the change lies from 40 to 50.
    const int32_t changeEnd = text.GetDataSize() - behind;
    const xVergoTextRange range = text.DescribeCharacters(inRange.start, inRange.end);
    bool isLast;
    const int32_t paragraphEnd = range.endsParagraph ? range.dataEnd : text.FindParagraphEnd(range.dataEnd, isLast);
    const int32_t from = std::max(before, range.paragraphDataStart), to = std::min(changeEnd, paragraphEnd);
    if (from > to) return;
    CheckWords(ioDocument, {text.CountCharactersBefore(from), text.CountCharactersBefore(to)});
    // Just when the whole change lay in these paragraphs; otherwise a report stays for
    // CheckChangedText.
    if (from == before && to == changeEnd) text.SetUnchecked(std::nullopt);
}

void CheckParagraphSpelling(xVergoDocument& ioDocument) {
    const xVergoEngine& text = ioDocument.GetEngine();
    CheckParagraphSpelling(ioDocument, {text.GetSelectionStart(), text.GetSelectionEnd()});
}

// Begins with what was changed first.
static void CheckNextPart(xVergoDocument& ioDocument) {
    constexpr int32_t partSize = 20000;
    xVergoEngine& text = ioDocument.GetEngine();
    const auto [before, behind] = *text.GetUnchecked();
    const int32_t changeEnd = text.GetDataSize() - behind, start = text.CountCharactersBefore(before);
    // A change of 50000 units is checked in parts of about 20000 characters, one for each call.
    const bool isLast = changeEnd - before <= partSize;
    const int32_t end = isLast ? text.CountCharactersBefore(changeEnd) : std::min(start + partSize, text.GetNbChars());
    const int32_t checked = CheckWords(ioDocument, {start, end});
    const auto marked = text.GetUnchecked(); // marks are changes, too
    text.SetUnchecked(std::nullopt);
    if (isLast || !marked) return;
    // Goes on behind the last word checked. The end of the change is worked out anew, because
    // marks have altered the size of the data.
    const int32_t next = text.DescribeCharacters(checked, checked).dataStart;
    if (next < text.GetDataSize() - marked->behind) text.SetUnchecked({{next, marked->behind}});
}

void CheckChangedText(xVergoDocument& ioDocument) {
    if (!ChecksAsTyped(ioDocument)) return;
    ioDocument.ForEachArea([&](xVergoTextArea& area) {
        // CheckNextPart works on the current text, so ForEachArea has to make each area current
        // before this call.
        if (area.engine.GetUnchecked()) CheckNextPart(ioDocument);
    });
}

static void CheckAreaSpelling(xVergoDocument& ioDocument, xVergoEngine& ioText) {
    const xVergoUpdate update(ioDocument);
    gChecker->CheckRange(ioDocument, 0, ioText.GetNbChars());
    ioText.SetUnchecked(std::nullopt);
}

void CheckAllSpelling(xVergoDocument& ioDocument) {
    if (!IsSpellingAvailable(ioDocument)) {
        ClearAllSpellingMarks(ioDocument);
        return ShowPlugInAlert(kNoDictionaryAlert);
    }
    ioDocument.GetWork().Run([&] {
        ioDocument.ForEachArea([&](xVergoTextArea& area) { CheckAreaSpelling(ioDocument, area.engine); });
        return kDone;
    });
}

static void ClearSpellingMarks(xVergoDocument& ioDocument, xVergoEngine& ioText) {
    const xVergoUpdate update(ioDocument);
    MarkWords(ioText, 0, ioText.GetNbChars(), {});
}

void ClearAllSpellingMarks(xVergoDocument& ioDocument) {
    ioDocument.ForEachArea([&](xVergoTextArea& area) { ClearSpellingMarks(ioDocument, area.engine); });
}
