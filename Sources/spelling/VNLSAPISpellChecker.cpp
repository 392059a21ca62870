#include "spelling/VNLSAPISpellChecker.h"

#include "Platform/text/Unicode.h"

namespace oldpack {

void VNLSAPISpellChecker::CheckRange(int32_t inFrom, int32_t inTo, const oldpack::VProgressCallBack& inProgress) {
    std::vector<xVergoCharacterRange> words;
    for (int32_t from = inFrom; from < inTo;) {
        const std::u16string text = fCom.GetText(from, inTo);
        if (text.empty()) return;
        const auto size = int32_t(text.size());
        for (int32_t checked = 0; checked < size;) {
            if (!fSession.Check(text, checked, fResult)) return;
            if (fResult.status == kSpellAllRight) break;
            checked = fResult.offset + fResult.length;
            words.push_back({from + fResult.offset, from + checked});
        }
        from += size;
        if (inProgress) inProgress(from - inFrom);
    }
    fCom.MarkMisspelled(inFrom, inTo, words);
}

void VNLSAPISpellChecker::Begin() {
    fCom.SaveSelection();
    fStart = fChecked = 0;
    fText.clear();
    fFailed = false;
}

bool VNLSAPISpellChecker::IsAtEnd() const { return fStart + int32_t(fText.size()) >= fCom.GetLength(); }

void VNLSAPISpellChecker::End() {
    fSession.ForgetChanges();
    fCom.RestoreSelection(!fFailed && IsAtEnd() && fChecked == int32_t(fText.size()));
}

void VNLSAPISpellChecker::PassTo(int32_t inEnd) {
    fCom.ClearMisspelled(fStart + fChecked, fStart + inEnd);
    fChecked = inEnd;
}

bool VNLSAPISpellChecker::FindNextMisspelling() {
    for (;;) {
        if (fChecked == int32_t(fText.size())) {
            if (IsAtEnd()) return false;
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
        ReplaceWord(platform::ToUTF16(fResult.suggestions));
    }
}

void VNLSAPISpellChecker::SkipWord() { PassTo(fResult.offset + fResult.length); }

void VNLSAPISpellChecker::ReplaceWord(std::u16string_view inText) {
    const int32_t start = fStart + fResult.offset;
    const int32_t length = fCom.ReplaceRange(inText, start, start + fResult.length);
    fText.replace(size_t(fResult.offset), size_t(fResult.length), size_t(length), u'*');
    fChecked = fResult.offset + length;
}

bool VNLSAPISpellChecker::IgnoreAll() {
    const bool done = fSession.Ignore(GetWord());
    SkipWord();
    return done;
}

bool VNLSAPISpellChecker::AddCurrentWord() {
    const bool done = fSession.Learn(GetWord());
    if (done) SkipWord();
    return done;
}

bool VNLSAPISpellChecker::ChangeAll(std::u16string_view inText) {
    const bool done = fSession.ChangeAll(GetWord(), platform::ToUTF8(inText));
    ReplaceWord(inText);
    return done;
}

} // namespace oldpack
