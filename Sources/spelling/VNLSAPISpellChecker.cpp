/*
 * Takes a text through a spelling session piece by piece, and either marks the wrong words of a
 * range together or stops at each one. The stepwise walk keeps a copy of the current piece, its
 * start in the text and how far it is checked; offsets in fResult count from the start of that
 * piece. FindNextMisspelling leaves a word in fResult, and the methods that answer for the user
 * work on it, so they need a find that returned true before them. Begin must come first and End
 * last, since End brings back the selection that Begin saved.
 */
#include "spelling/VNLSAPISpellChecker.h"

#include "Platform/text/Unicode.h"
#include "text/xVergoWordCharacters.h"

namespace oldpack {

void VNLSAPISpellChecker::CheckRange(int32_t inFrom, int32_t inTo, const oldpack::VProgressCallBack& inProgress) {
    std::vector<xVergoCharacterRange> words;
    for (int32_t from = inFrom; from < inTo;) {
        const std::u16string text = fCom.GetText(from, inTo);
        // Marks are handed over once, after the last piece, so leaving early here or on a failure
        // keeps the old marks of the range.
        if (text.empty()) return;
        const auto size = int32_t(text.size());
        for (int32_t checked = 0; checked < size;) {
            if (!fSession.Check(text, checked, fResult)) return;
            if (fResult.status == kSpellAllRight) break;
            checked = fResult.offset + fResult.length;
            // Results count from the piece, marks from the text: in a piece at 100, offset 4 and
            // length 3 give the word 104 to 107, and checking goes on at 7.
            words.push_back({from + fResult.offset, from + checked});
        }
        from += size;
        if (inProgress) inProgress(from - inFrom);
    }
    fCom.MarkMisspelled(inFrom, inTo, words);
}

void VNLSAPISpellChecker::Begin() {
    fCom.SaveSelection();
    // An empty piece that is checked to its end makes FindNextMisspelling fetch the first real
    // one.
    fStart = fChecked = 0;
    fText.clear();
    fFailed = false;
}

bool VNLSAPISpellChecker::IsAtEnd() const { return fStart + int32_t(fText.size()) >= fCom.GetLength(); }

void VNLSAPISpellChecker::End() {
    fSession.ForgetChanges();
    // The text counts as finished only if the library didn't fail, this is the last piece and all
    // of it was passed. Stopping at a word gives false.
    fCom.RestoreSelection(!fFailed && IsAtEnd() && fChecked == int32_t(fText.size()));
}

// Takes the marks off everything between the old place and the new one. The end counts from the
// start of the piece.
void VNLSAPISpellChecker::PassTo(int32_t inEnd) {
    fCom.ClearMisspelled(fStart + fChecked, fStart + inEnd);
    fChecked = inEnd;
}

bool VNLSAPISpellChecker::FindNextMisspelling() {
    for (;;) {
        if (fChecked == int32_t(fText.size())) {
            if (IsAtEnd()) return false;
            // Moves on by the finished piece and starts the count again: 500 checked characters at
            // 1000 give a start of 1500 and 0 checked.
            fStart += std::exchange(fChecked, 0);
            fText = fCom.GetText(fStart, fCom.GetLength());
        }
        fFailed = !fSession.Check(fText, fChecked, fResult);
        if (fFailed) return false;
        if (fResult.status == kSpellAllRight) {
            PassTo(int32_t(fText.size()));
            continue;
        }
        PassTo(fResult.offset);
        fCom.SelectAndShow(fStart + fChecked, fStart + fChecked + fResult.length);
        if (fResult.status != kSpellReplace) return true;
        // A word with a change on record is replaced without stopping, and the loop looks for the
        // next.
        Replace(platform::ToUTF16(fResult.suggestions));
    }
}

// A word by itself, which what was written beside it hasn't become a part of.
static size_t FindWord(std::u16string_view inText, std::u16string_view inWord) {
    const auto isEdge = [&](size_t place) { return place >= inText.size() || !IsWordCharacter(inText[place]); };
    size_t place = inText.find(inWord);
    // Looking for "art" in "party art" rejects place 1, which has a letter before it, and accepts
    // 6.
    while (place != inText.npos && !((place == 0 || isEdge(place - 1)) && isEdge(place + inWord.size())))
        place = inText.find(inWord, place + 1);
    return place;
}

bool VNLSAPISpellChecker::FindWordAgain() {
    const int32_t start = fStart + fResult.offset;
    const xVergoCharacterRange shown = fCom.GetShown();
    // The selection may still be in place while text around it has changed, so the whole piece is
    // compared too.
    const bool isSame = shown == xVergoCharacterRange{start, start + fResult.length} &&
                        fCom.GetText(fStart, fStart + int32_t(fText.size())) == fText;
    if (isSame) return true;
    // A copy, because GetWord gives a view into fText, which is replaced below.
    const std::u16string word(GetWord());
    const xVergoCharacterRange around = fCom.Widen(shown);
    const size_t place = FindWord(fCom.GetText(around.start, around.end), word);
    const bool isThere = place != std::u16string::npos;
    fStart = around.start;
    fChecked = 0;
    fText = fCom.GetText(fStart, fCom.GetLength());
    // When the word is gone the result becomes empty at 0, so SkipWord passes nothing and the next
    // check starts at the widened range.
    fResult.offset = isThere ? int32_t(place) : 0;
    fResult.length = isThere ? int32_t(word.size()) : 0;
    return isThere;
}

void VNLSAPISpellChecker::SkipWord() {
    FindWordAgain();
    PassTo(fResult.offset + fResult.length);
}

void VNLSAPISpellChecker::ReplaceWord(std::u16string_view inText) {
    if (FindWordAgain()) Replace(inText);
}

void VNLSAPISpellChecker::Replace(std::u16string_view inText) {
    const int32_t start = fStart + fResult.offset;
    const int32_t length = fCom.ReplaceRange(inText, start, start + fResult.length);
    // Reads back what the text really holds now, so that the piece and the offsets after it stay
    // in step.
    fText.replace(size_t(fResult.offset), size_t(fResult.length), fCom.GetText(start, start + length));
    fChecked = fResult.offset + length;
}

bool VNLSAPISpellChecker::IgnoreAll() {
    // The word must be used before SkipWord, which may replace the piece it lies in.
    const bool done = fSession.Ignore(GetWord());
    SkipWord();
    return done;
}

bool VNLSAPISpellChecker::AddCurrentWord() {
    const bool done = fSession.Learn(GetWord());
    // A word that couldn't be learned stays the current one, so another answer can be given.
    if (done) SkipWord();
    return done;
}

bool VNLSAPISpellChecker::ChangeAll(std::u16string_view inText) {
    const bool done = fSession.ChangeAll(GetWord(), platform::ToUTF8(inText));
    ReplaceWord(inText);
    return done;
}

} // namespace oldpack
