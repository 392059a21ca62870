#include "spelling/xVergoWordCheck.h"

#include "document/xVergoEditing.h"
#include "document/xVergoScopes.h"
#include "document/xVergoSpelling.h"
#include "spelling/xVergoNLSAPI.h"
#include "text/xVergoTextExtraction.h"

using namespace oldpack;

const xVergoSpeller& GetSpeller() {
    static const xVergoSpeller speller;
    return speller;
}

static VSpellingSession& GetSession(const xVergoDocument& inDocument) {
    return VSpellingSession::Get(inDocument.GetParams().language);
}

// By the host's service when it wants to, else by its library.
class SpellChecker : public xVergoSpellChecker {
    bool IsAvailable(const xVergoDocument& inDocument) override {
        return GetSpeller().ChecksAsTyped() || GetSession(inDocument).IsAvailable();
    }
    bool CheckRange(xVergoDocument& ioDocument, int32_t inFrom, int32_t inTo) override {
        xVergoNLSAPI text(ioDocument);
        if (GetSpeller().ChecksAsTyped() && ioDocument.GetOwner()) {
            text.MarkMisspelled(inFrom, inTo, {});
            ioDocument.GetEngine().Select(inFrom, inTo);
            GetSpeller().CheckRange(ioDocument.GetOwner()->GetAreaRef(), kQoSpellTyping);
            return true;
        }
        VNLSAPISpellChecker(text, GetSession(ioDocument)).CheckRange(inFrom, inTo);
        return text.HasChangedMarks();
    }
};

void StartSpelling() {
    static SpellChecker checker;
    SetSpellChecker(&checker);
}

// ---- A marked word ----

static std::u16string GetWord(xVergoDocument& ioDocument, const xVergoCharacterRange& inWord) {
    const StSelection selection(ioDocument.GetEngine());
    return GetTextToCheck(ioDocument.GetEngine(), inWord.start, inWord.end);
}

std::vector<std::u16string> GetSpellingSuggestions(xVergoDocument& ioDocument) {
    return GetSession(ioDocument).Suggest(GetWord(ioDocument, FindMarkedWord(ioDocument.GetEngine())));
}

int32_t CorrectWord(xVergoDocument& ioDocument, std::u16string_view inText) {
    const xVergoCharacterRange word = FindMarkedWord(ioDocument.GetEngine());
    ioDocument.GetEngine().Select(word.start, word.end);
    const int32_t result = InsertCharacters(ioDocument, TextToEngineData(inText));
    ioDocument.Redraw();
    return result;
}

static int32_t Accept(xVergoDocument& ioDocument, bool (VSpellingSession::*inAccept)(std::u16string_view)) {
    const std::u16string word = GetWord(ioDocument, FindMarkedWord(ioDocument.GetEngine()));
    if (word.empty()) return kDone;
    if (!(GetSession(ioDocument).*inAccept)(word)) return kNotWritten;
    if (ioDocument.GetOptions().spellAsTyped) CheckAllSpelling(ioDocument);
    return kDone;
}

int32_t IgnoreWord(xVergoDocument& ioDocument) { return Accept(ioDocument, &VSpellingSession::Ignore); }
int32_t LearnWord(xVergoDocument& ioDocument) { return Accept(ioDocument, &VSpellingSession::Learn); }
