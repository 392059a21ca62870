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

// Whole paragraphs of the current text.
static void CheckParagraphs(xVergoDocument& ioDocument, const xVergoTextRange& inRange) {
    const xVergoUpdate update(ioDocument);
    gChecker->CheckRange(ioDocument, inRange.paragraphStart, inRange.paragraphEnd);
}

void CheckParagraphSpelling(xVergoDocument& ioDocument, xVergoCharacterRange inRange) {
    xVergoEngine& text = ioDocument.GetEngine();
    if (!text.GetUnchecked() || !ChecksAsTyped(ioDocument)) return;
    const xVergoTextRange range = text.Describe(inRange.start, inRange.end);
    const auto [before, behind] = *text.GetUnchecked();
    const bool isAll = before >= range.paragraphDataStart && text.GetDataSize() - behind <= range.paragraphDataEnd;
    CheckParagraphs(ioDocument, range);
    if (isAll) text.SetUnchecked(std::nullopt);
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
    const int32_t changeEnd = text.GetDataSize() - behind;
    int32_t end = std::min(before + partSize, changeEnd);
    bool isLast;
    if (end < changeEnd) end = std::min(text.FindParagraphEnd(end, isLast), changeEnd);
    const int32_t left = text.GetDataSize() - end;
    const int32_t from = text.CountCharactersBefore(before), to = text.CountCharactersBefore(end);
    CheckParagraphs(ioDocument, text.Describe(from, to));
    text.SetUnchecked(std::nullopt);
    if (end < changeEnd) text.SetUnchecked({{text.GetDataSize() - left, behind}});
}

void CheckChangedText(xVergoDocument& ioDocument) {
    if (!ChecksAsTyped(ioDocument)) return;
    ioDocument.ForEachArea([&](xVergoTextArea& area) {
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
    ioDocument.RunStoppable([&] {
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
