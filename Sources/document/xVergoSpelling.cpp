#include "document/xVergoSpelling.h"

#include "document/xVergoScopes.h"

static xVergoSpellChecker* gChecker = nullptr;

void SetSpellChecker(xVergoSpellChecker* inChecker) { gChecker = inChecker; }

static bool HasMarks(const xVergoEngine& inText) {
    return !inText.GetPropertyState(PROP_SPELL_MARK) || inText.GetCurrentProperty(PROP_SPELL_MARK);
}

void CheckParagraphSpelling(xVergoDocument& ioDocument) {
    xVergoEngine& text = ioDocument.GetEngine();
    if (!gChecker || !gChecker->IsAvailable() || !ioDocument.GetOptions().spellAsTyped || !text.IsChanged()) return;
    bool changed;
    {
        const xVergoUpdate update(ioDocument);
        const StSelection selection(text);
        text.Select(text.GetParagraphStart(), text.GetParagraphEnd());
        changed = HasMarks(text);
        if (changed) text.SetProperty(PROP_SPELL_MARK, 0);
        changed |= gChecker->CheckRange(ioDocument);
    }
    text.SetChanged(false);
}

void ClearSpellingMarks(xVergoDocument& ioDocument) {
    const xVergoUpdate update(ioDocument);
    xVergoEngine& text = ioDocument.GetEngine();
    const StSelection selection(text);
    text.SelectAll();
    if (HasMarks(text)) text.SetSpellingMark(0);
}

void CheckAreaSpelling(xVergoDocument& ioDocument) {
    if (!gChecker || !gChecker->IsAvailable()) return;
    const xVergoUpdate update(ioDocument);
    ClearSpellingMarks(ioDocument);
    const StSelection selection(ioDocument.GetEngine());
    ioDocument.GetEngine().SelectAll();
    gChecker->CheckRange(ioDocument);
}

void CheckAllSpelling(xVergoDocument& ioDocument) {
    ioDocument.ForEachArea([&](auto&) { CheckAreaSpelling(ioDocument); });
}

void ClearAllSpellingMarks(xVergoDocument& ioDocument) {
    ioDocument.ForEachArea([&](auto&) { ClearSpellingMarks(ioDocument); });
}
