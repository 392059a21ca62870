#include "document/xVergoSpelling.h"

#include "document/xVergoScopes.h"
#include "text/xVergoResources.h"
#include "text/xVergoSpellingMarks.h"

static xVergoSpellChecker* gChecker = nullptr;

void SetSpellChecker(xVergoSpellChecker* inChecker) { gChecker = inChecker; }
bool IsSpellingAvailable(const xVergoDocument& inDocument) { return gChecker && gChecker->IsAvailable(inDocument); }

// What was undone has the marks that it had, and new ones would end what can be done again.
static bool ChecksAsTyped(const xVergoDocument& inDocument) {
    return inDocument.GetOptions().spellAsTyped && !inDocument.GetUndo().CanRedo() && IsSpellingAvailable(inDocument);
}

// Whole paragraphs of the current text. What is typed next bears a mark when it belongs to a word that does.
static void CheckParagraphs(xVergoDocument& ioDocument, int32_t inFrom, int32_t inTo) {
    xVergoEngine& text = ioDocument.GetEngine();
    int32_t start, end;
    text.GetSelection(start, end);
    xVergoProperties typing = text.GetTypingProperties();
    const xVergoUpdate update(ioDocument);
    text.Select(inFrom, inTo);
    gChecker->CheckRange(ioDocument, text.GetParagraphStart(), text.GetParagraphEnd());
    text.Select(start, end);
    typing.SetProperty(PROP_SPELL_MARK, text.GetCurrentProperty(PROP_SPELL_MARK));
    if (start == end) text.SetTypingProperties(typing);
}

void CheckParagraphSpelling(xVergoDocument& ioDocument) {
    xVergoEngine& text = ioDocument.GetEngine();
    if (!text.GetUnchecked() || !ChecksAsTyped(ioDocument)) return;
    CheckParagraphs(ioDocument, text.GetSelectionStart(), text.GetSelectionEnd());
    const auto [before, behind] = *text.GetUnchecked();
    if (before >= text.GetParagraphDataStart() && text.GetDataSize() - behind <= text.GetParagraphDataEnd())
        text.SetUnchecked(std::nullopt);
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
    CheckParagraphs(ioDocument, from, to);
    text.SetUnchecked(std::nullopt);
    if (end < changeEnd) text.SetUnchecked({{text.GetDataSize() - left, behind}});
}

void CheckChangedText(xVergoDocument& ioDocument) {
    if (!ChecksAsTyped(ioDocument)) return;
    ioDocument.ForEachArea([&](xVergoTextArea& area) {
        if (area.engine.GetUnchecked()) CheckNextPart(ioDocument);
    });
}

void CheckAllSpelling(xVergoDocument& ioDocument) {
    constexpr int32_t noDictionaryAlert = 29;
    if (!IsSpellingAvailable(ioDocument)) {
        ClearAllSpellingMarks(ioDocument);
        return ShowPlugInAlert(noDictionaryAlert);
    }
    ioDocument.ForEachArea([&](xVergoTextArea& area) {
        CheckParagraphs(ioDocument, 0, area.engine.GetNbChars());
        area.engine.SetUnchecked(std::nullopt);
    });
}

void ClearAllSpellingMarks(xVergoDocument& ioDocument) {
    ioDocument.ForEachArea([&](xVergoTextArea& area) {
        const xVergoUpdate update(ioDocument);
        const StSelection selection(area.engine);
        MarkWords(area.engine, 0, area.engine.GetNbChars(), {});
    });
}
