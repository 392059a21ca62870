// Stops at each wrong word of a text, and does with it what the user says.
#include "dialogs/xVergoDialogCommands.h"
#include "dialogs/xVergoDocumentDialog.h"
#include "spelling/xVergoNLSAPI.h"
#include "spelling/xVergoWordCheck.h"
#include "system/VSystem.h"
#include "text/xVergoBlocks.h"
#include "text/xVergoResources.h"

#include <algorithm>

using namespace oldpack;

// Shows one wrong word at a time. FillLists finds the first, LoadValues shows it with its
// suggestions, and ObjectEvent passes each button to Treat. When Treat is done with a word, the
// next is sought, and the dialog accepts itself once none is left. The place in the text is kept
// by the checker, not here.
class VNLSAPISpellingDialog : public xVergoDocumentDialog {
public:
    VNLSAPISpellingDialog(xVergoDocument& ioDocument, VNLSAPISpellChecker& ioChecker)
        : xVergoDocumentDialog(ioDocument, "Spelling"), fChecker(ioChecker) {}

private:
    bool FillLists() override { return fChecker.FindNextMisspelling(); } // a text without mistakes shows no dialog
    bool LoadValues() override;
    void ObjectEvent(std::string_view inName, int32_t inPage) override;
    bool Treat(std::string_view inButton);

    // Not owned: RunSpellingDialog makes the checker and must keep it alive longer than the
    // dialog.
    VNLSAPISpellChecker& fChecker;
};

bool VNLSAPISpellingDialog::LoadValues() {
    SetObjectText("vWrongWord", VText(std::u16string(fChecker.GetWord())));
    const std::vector<std::u16string> suggestions = fChecker.GetSuggestions();
    // LoadValues runs again for each word, so the list is emptied first; a shorter list would
    // otherwise leave old suggestions at its end. Its items count from 1.
    ClearObjectList("ListSuggestions");
    for (size_t i = 0; i < suggestions.size(); i++)
        SetObjectListItem("ListSuggestions", int32_t(i) + 1, VText(suggestions[i]));
    // The first suggestion is proposed. With none the field is empty, and Treat then refuses a
    // change until the user types something.
    SetObjectText("vCorrectWord", VText(suggestions.empty() ? std::u16string() : suggestions[0]));
    ShowSelection();
    return true;
}

// Answers whether the word is done with.
bool VNLSAPISpellingDialog::Treat(std::string_view inButton) {
    // The comma operator does the work first and then answers true.
    if (inButton == "butIgnore") return fChecker.SkipWord(), true;
    if (inButton == "butIgnoreAll") return fChecker.IgnoreAll(), true;
    if (inButton == "butAdd") {
        const bool isAdded = fChecker.AddCurrentWord();
        if (!isAdded) ShowPlugInAlert(kNotLearnedAlert);
        // A word that couldn't be learned isn't done with: it stays on show after the alert, and
        // the user can choose another button.
        return isAdded;
    }
    // Everything else in the dialog, the list too, ends here with false, so ObjectEvent stays at
    // the same word.
    if (inButton != "butChange" && inButton != "butChangeAll") return false;
    VText text;
    GetObjectText("vCorrectWord", text);
    const std::u16string word = text.CreateCFString();
    // all_of is true for an empty word as well, so neither nothing nor mere spaces can replace a
    // word.
    if (std::ranges::all_of(word, IsSpace)) return gSystem->Beep(), false;
    if (inButton == "butChange") return fChecker.ReplaceWord(word), true;
    return fChecker.ChangeAll(word), true;
}

void VNLSAPISpellingDialog::ObjectEvent(std::string_view inName, int32_t) {
    // A chosen suggestion is only copied into the field. The text changes when a change button
    // follows, which also lets the user edit the suggestion first.
    if (inName == "ListSuggestions") {
        VText text;
        GetObjectText(inName, text);
        SetObjectText("vCorrectWord", text);
    }
    if (!Treat(inName)) return;
    if (fChecker.FindNextMisspelling())
        LoadValues();
    else
        Accept();
}

static void RunSpellingDialog(xVergoDocument& ioDocument, VSpellingSession& ioSession) {
    // The checker uses text, so text is declared first and destroyed last.
    xVergoNLSAPI text(ioDocument);
    VNLSAPISpellChecker checker(text, ioSession);
    // Begin must come before RunCommand, whose FillLists already asks the checker for a wrong
    // word. End follows however the dialog was left.
    checker.Begin();
    VNLSAPISpellingDialog(ioDocument, checker).RunCommand();
    checker.End();
}

int32_t CheckSpelling(xVergoDocument& ioDocument) {
    // The speller of GetSpeller has precedence: if it is available, it gets the area and this
    // dialog isn't used.
    if (GetSpeller().IsAvailable()) {
        GetSpeller().CheckRange(ioDocument.GetOwner().GetAreaRef(), kQoSpellCommand);
        return kDone;
    }
    // The session depends on the language of the document. Without a dictionary for it the user
    // gets an alert, and kNotRun tells the caller that nothing was checked.
    VSpellingSession& session = VSpellingSession::Get(ioDocument.GetParams().language);
    if (!session.IsAvailable()) {
        ShowPlugInAlert(kNoDictionaryAlert);
        return kNotRun;
    }
    RunSpellingDialog(ioDocument, session);
    return kDone;
}
