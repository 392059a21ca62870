// Walks through the wrong words of a text: marks them, or stops at each so that the user can say what becomes of it.
//
//     VNLSAPISpellChecker checker(text, VSpellingSession::Get(language));
//     checker.Begin();
//     while (checker.FindNextMisspelling()) checker.SkipWord();
//     checker.End();
#pragma once

#include "core/VProgressCallBack.h"
#include "spelling/VSpellingSession.h"
#include "text/xVergoSpellingMarks.h"

namespace oldpack {

// A text that can be checked. Positions are counted in characters.
class VNLSAPISpellCheckerCom : public VObject {
public:
    virtual int32_t GetLength() const = 0;
    virtual std::u16string GetText(int32_t inFrom, int32_t inTo) = 0; // from its start on, cut between words
    virtual void MarkMisspelled(int32_t inFrom, int32_t inTo,
                                std::span<const xVergoCharacterRange> inWords) = 0; // no others
    void ClearMisspelled(int32_t inFrom, int32_t inTo) { MarkMisspelled(inFrom, inTo, {}); }
    virtual int32_t ReplaceRange(std::u16string_view inText, int32_t inFrom, int32_t inTo) = 0; // its new length
    virtual void SelectAndShow(int32_t inFrom, int32_t inTo) = 0;
    virtual xVergoCharacterRange GetShown() const = 0; // where that is now: programs may have written since
    virtual xVergoCharacterRange Widen(const xVergoCharacterRange& inRange) const = 0; // to whole words
    virtual void SaveSelection() = 0;
    virtual void RestoreSelection(bool inFinished) = 0; // finished: the text was checked to its end
};

class VNLSAPISpellChecker : public VObject {
public:
    VNLSAPISpellChecker(VNLSAPISpellCheckerCom& ioText, VSpellingSession& ioSession)
        : fCom(ioText), fSession(ioSession) {}

    // Marks them all, at the end. Progress is told in characters.
    void CheckRange(int32_t inFrom, int32_t inTo, const oldpack::VProgressCallBack& inProgress = {});

    // Word by word. What the user has said of words like it is done on the way.
    void Begin();
    void End();
    bool FindNextMisspelling(); // selects it; false when there is none, or the library fails

    // The word that was found. Each of the following passes it; the last three hold for all of its kind,
    // changes until the end.
    std::u16string_view GetWord() const {
        return std::u16string_view(fText).substr(size_t(fResult.offset), size_t(fResult.length));
    }
    std::vector<std::u16string> GetSuggestions() { return fSession.Suggest(GetWord()); }
    void SkipWord();
    void ReplaceWord(std::u16string_view inText);
    bool IgnoreAll();
    bool AddCurrentWord(); // to the user's dictionary
    bool ChangeAll(std::u16string_view inText);

private:
    bool FindWordAgain(); // false when it is gone; then what stands there is checked next
    void Replace(std::u16string_view inText);
    void PassTo(int32_t inEnd); // what lies before it is right
    bool IsAtEnd() const;       // there is no further piece

    VNLSAPISpellCheckerCom& fCom;
    VSpellingSession& fSession;
    SRS fResult;
    std::u16string fText;             // the piece that is being checked
    int32_t fStart = 0, fChecked = 0; // where it begins, and how far it was checked
    bool fFailed = false;
};

} // namespace oldpack
