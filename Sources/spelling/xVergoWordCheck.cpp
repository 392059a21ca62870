/*
 * Joins documents to their spelling checks, for ranges of text and for single words. StartSpelling
 * installs a checker that picks the host's service or the library for each range. The functions
 * below it find the word at the selection and suggest, correct, ignore or learn it, with the
 * session of the document's language. When a word is accepted and spelling is checked as typed,
 * the whole text is checked again.
 */
#include "spelling/xVergoWordCheck.h"

#include "document/xVergoDocumentHolder.h"
#include "document/xVergoEditing.h"
#include "document/xVergoSpelling.h"
#include "spelling/xVergoNLSAPI.h"
#include "text/xVergoResources.h"
#include "text/xVergoTextExtraction.h"

using namespace oldpack;

const xVergoSpeller& GetSpeller() {
    // Made on the first call, so the host is asked for its service once.
    static const xVergoSpeller speller;
    return speller;
}

static VSpellingSession& GetSession(const xVergoDocument& inDocument) {
    return VSpellingSession::Get(inDocument.GetParams().language);
}

// By the host's service when it wants to, else by its library.
class SpellChecker : public xVergoSpellChecker {
    bool IsAvailable(const xVergoDocument& inDocument) override {
        // The service is asked about first, so the library isn't fetched for a language when the
        // service does the work.
        return GetSpeller().ChecksAsTyped() || GetSession(inDocument).IsAvailable();
    }
    void CheckRange(xVergoDocument& ioDocument, int32_t inFrom, int32_t inTo) override {
        // Progress is shown only above this many characters; a range of exactly 100000 still goes
        // without.
        constexpr int32_t shortest = 100000;
        xVergoNLSAPI text(ioDocument);
        // The service knows a document by its area, so one without an area is checked by the
        // library even if the service checks as typed.
        if (!GetSpeller().ChecksAsTyped() || !ioDocument.GetOwner().GetAreaRef()) {
            const int32_t size = inTo - inFrom;
            return VNLSAPISpellChecker(text, GetSession(ioDocument))
                .CheckRange(inFrom, inTo,
                            size > shortest ? ioDocument.GetWork().NewProgress(kSpellingProgress, size) : nullptr);
        }
        const xVergoEngine& engine = ioDocument.GetEngine();
        // Widened to whole paragraphs, so that the marks cleared are those of the text the service
        // is about to read.
        const int32_t start = engine.DescribeCharacters(inFrom, inFrom).paragraphStart;
        const int32_t end = engine.Describe(inTo, inTo).paragraphEnd;
        text.ClearMisspelled(start, end);
        CheckByHost(ioDocument.GetEngine(), ioDocument.GetOwner().GetAreaRef(), start, end);
    }

    // The service reads whole paragraphs. It is told of a selection, and selects what it marks.
    static void CheckByHost(xVergoEngine& ioText, QoAreaRef inArea, int32_t inFrom, int32_t inTo) {
        int32_t start, end;
        ioText.GetSelection(start, end);
        // Read before the selection changes, and put back only for a caret, where they say how the
        // next typed character will look.
        const xVergoProperties typing = ioText.GetTypingProperties();
        ioText.Select(inFrom, inTo);
        GetSpeller().CheckRange(inArea, kQoSpellTyping);
        // If the document is gone, ioText is gone with it and must not be used any more.
        if (!FindDocument(inArea)) return; // it may have closed it
        ioText.SelectClipped(start, end);
        if (!ioText.HasRangeSelected()) ioText.SetTypingProperties(typing);
    }
};

void StartSpelling() {
    // Static, because the pointer is used after this function has returned.
    static SpellChecker checker;
    SetSpellChecker(&checker);
}

// ---- A marked word ----

// Without a mark, the word at the selection.
static xVergoCharacterRange FindWord(const xVergoEngine& inText) {
    // Subtracting the bool leaves a trailing space out: a word from 10 to 15 that ends in a space
    // becomes 10 to 14.
    return FindMarkedWord(inText).value_or(
        xVergoCharacterRange{inText.GetWordStart(), inText.GetWordEnd() - inText.HasTrailingSpace()});
}

static std::u16string GetWord(const xVergoEngine& inText) {
    const xVergoCharacterRange word = FindWord(inText);
    return GetTextToCheck(inText, word.start, word.end);
}

std::vector<std::u16string> GetSpellingSuggestions(xVergoDocument& ioDocument) {
    return GetSession(ioDocument).Suggest(GetWord(ioDocument.GetEngine()));
}

int32_t CorrectWord(xVergoDocument& ioDocument, std::u16string_view inText) {
    const xVergoCharacterRange word = FindWord(ioDocument.GetEngine());
    const std::u16string_view text = GetNewPart(ioDocument.GetEngine(), word, inText);
    // InsertCharacters writes over the selection, so the word has to be selected first.
    ioDocument.GetEngine().Select(word.start, word.end);
    return InsertCharacters(ioDocument, ConvertTextToData(text));
}

// What the library finds wrong at the selection. A selection of more than that is no word.
static std::u16string GetWrongWord(xVergoDocument& ioDocument) {
    const xVergoEngine& text = ioDocument.GetEngine();
    // A marked word was already found wrong, so it isn't checked again.
    if (FindMarkedWord(text)) return GetWord(text);
    const xVergoCharacterRange found = FindWord(text);
    const std::u16string around = GetTextToCheck(text, found.start, found.end + 1); // with the mark behind it
    SRS wrong;
    if (!GetSession(ioDocument).Check(around, 0, wrong) || wrong.status == kSpellAllRight) return {};
    const int32_t start = found.start + wrong.offset, end = start + wrong.length;
    // The selection must lie within the wrong word. Its end is first limited to the found word, so
    // a space selected along with it does no harm: for a word from 20 to 25, a selection from 20
    // to 26 counts as ending at 25.
    if (text.GetSelectionStart() < start || std::min(text.GetSelectionEnd(), found.end) > end) return {};
    return around.substr(size_t(wrong.offset), size_t(wrong.length));
}

static int32_t Accept(xVergoDocument& ioDocument, bool (VSpellingSession::*inAccept)(std::u16string_view)) {
    const std::u16string word = GetWrongWord(ioDocument);
    // With nothing wrong at the selection there is nothing to accept, which counts as done.
    if (word.empty()) return kDone;
    if (!(GetSession(ioDocument).*inAccept)(word)) return kNotWritten;
    // Checking everything again lets other places with the same word lose their marks too.
    if (ioDocument.GetOptions().spellAsTyped) CheckAllSpelling(ioDocument);
    return kDone;
}

int32_t IgnoreWord(xVergoDocument& ioDocument) { return Accept(ioDocument, &VSpellingSession::Ignore); }
int32_t LearnWord(xVergoDocument& ioDocument) {
    const int32_t result = Accept(ioDocument, &VSpellingSession::Learn);
    // Only a failure to learn is told to the user here; IgnoreWord just returns its result.
    if (result) ShowPlugInAlert(kNotLearnedAlert);
    return result;
}
