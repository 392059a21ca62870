// What is sought, by its text and its formatting, and what takes its place. All of it stays for the next time.
//
// The dialog stays open while its user goes from one match to the next, so that Return never reaches the text that was
// found.
#include "dialogs/xVergoBorderDialog.h"
#include "dialogs/xVergoChooseStyleSheetDialog.h"
#include "dialogs/xVergoDialogCommands.h"
#include "dialogs/xVergoFontDialog.h"
#include "dialogs/xVergoParagraphDialog.h"
#include "document/xVergoDescriptions.h"
#include "system/VSystem.h"
#include "text/xVergoResources.h"

#include <array>

using namespace oldpack;

// Searches with the parameters in fSearch, which belong to the caller and outlive the dialog.
// Formats are written there at once, texts and flags by SaveValues. The replace dialog reuses all
// this by adding a second half and overriding what a step and an acceptance do.
class xVergoFindDialog : public xVergoDocumentDialog {
public:
    xVergoFindDialog(xVergoDocument& ioDocument, xVergoFindReplace& ioSearch, std::string_view inForm = "vgFind")
        : xVergoDocumentDialog(ioDocument, inForm), fSearch(ioSearch) {}

    void Run(); // until its user has found what was sought

protected:
    // A text with its formatting. The objects of each have the same names but for this word.
    struct Half {
        // Forms the names of the objects: "Find" gives cboFindList, txtFind and butFindCharacters.
        std::string name;
        const VText& text;
        const VArrayString& history;
        // The references lead into the search parameters, so a change through even a const Half
        // alters the search itself.
        xVergoProperties& properties;
        xVergoPropertiesStates& states;

        std::string GetList() const { return "cbo" + name + "List"; }
    };
    // Made afresh at each call; loading, events and lists loop over it, so a half added by an
    // override is served without more code.
    virtual std::vector<Half> GetHalves() {
        xVergoFindReplaceParameters& search = fSearch.parameters;
        return {{"Find", search.searchText, fSearch.GetFindHistory(), search.searchProperties, search.searchStates}};
    }
    virtual bool GoToNext() { return FindNext(fDocument, fSearch.parameters); } // false when there is none
    virtual void Accepted(); // who hasn't used its button goes to one match

    void SaveValues() override;
    void ObjectEvent(std::string_view inName, int32_t inPage) override;

    xVergoFindReplace& fSearch;

private:
    // Ties a check box to its parameter by reference, so that loading and saving can share one
    // table.
    struct Flag {
        std::string_view name;
        bool& value;
    };
    std::array<Flag, 3> GetFlags() {
        xVergoFindReplaceParameters& search = fSearch.parameters;
        return {{{"chkFullWord", search.wholeWord}, {"chkCaseSensitive", search.matchCase}, {"chkWrap", search.wrap}}};
    }

    bool LoadValues() override;
    void ShowText(const Half& inHalf);
    void ShowFormat(const Half& inHalf);
    void ChooseFormat(const Half& inHalf, std::string_view inButton);
    template <typename Dialog>
    void EditFormat(const Half& inHalf);
    void GoOn();

    bool fHasGoneOn = false; // to a match at least, by its button
};

void xVergoFindDialog::ShowText(const Half& inHalf) {
    SetObjectListFromArray(inHalf.GetList(), inHalf.history);
    SetObjectText(inHalf.GetList(), inHalf.text);
}

void xVergoFindDialog::ShowFormat(const Half& inHalf) {
    VText description;
    DescribeProperties(fDocument, inHalf.properties, inHalf.states, description);
    SetObjectText("txt" + inHalf.name, description);
    // An empty description means there is no format to tell of, and its text object is hidden.
    SetObjectVisible("txt" + inHalf.name, !description.IsEmpty());
}

bool xVergoFindDialog::LoadValues() {
    for (const Half& half : GetHalves()) {
        ShowText(half);
        ShowFormat(half);
    }
    for (const auto& [name, value] : GetFlags()) SetObjectLong(name, value);
    return true;
}

void xVergoFindDialog::SaveValues() {
    VText text;
    GetObjectText("cboFindList", text);
    fSearch.SetSearchText(text);
    for (const auto& [name, value] : GetFlags()) value = GetObjectLong(name) != 0;
}

void xVergoFindDialog::ObjectEvent(std::string_view inName, int32_t) {
    // The fields are read before the search, which works from the parameters. The lists are filled
    // again afterwards because saving the texts may alter the histories.
    if (inName == "butFind" || inName == "butReplace") {
        SaveValues();
        for (const Half& half : GetHalves()) SetObjectListFromArray(half.GetList(), half.history);
        GoOn();
        return ShowSelection();
    }
    for (const Half& half : GetHalves()) {
        const std::string buttons = "but" + half.name;
        // What follows the half's name tells the dialog: "butFindBorders" leaves "Borders" for the
        // half "Find". A name with another ending opens nothing.
        if (inName.starts_with(buttons)) ChooseFormat(half, inName.substr(buttons.size()));
    }
}

void xVergoFindDialog::ChooseFormat(const Half& inHalf, std::string_view inButton) {
    if (inButton == "Characters") EditFormat<xVergoFontDialog>(inHalf);
    if (inButton == "Paragraphs") EditFormat<xVergoParagraphDialog>(inHalf);
    if (inButton == "StyleSheet") EditFormat<xVergoChooseStyleSheetDialog>(inHalf);
    if (inButton == "Borders") EditFormat<xVergoBorderDialog>(inHalf);
}

template <typename Dialog>
void xVergoFindDialog::EditFormat(const Half& inHalf) {
    // The dialog is made, run and read while this one is hidden. When cancelled it returns before
    // the assignments, so the half keeps its format.
    WhileHidden([&] {
        Dialog dialog(fDocument, {inHalf.properties, inHalf.states});
        if (!dialog.DoModal()) return;
        inHalf.properties = dialog.GetFormat().properties;
        inHalf.states = dialog.GetFormat().states;
    });
    ShowFormat(inHalf);
}

// ---- Searching ----

void xVergoFindDialog::GoOn() {
    // The flag is set after a search without a match too, so accepting the dialog then doesn't
    // search once more.
    if (!GoToNext()) gSystem->Beep();
    fHasGoneOn = true;
}

void xVergoFindDialog::Accepted() {
    if (!fHasGoneOn) GoOn();
}

void xVergoFindDialog::Run() {
    const bool isAccepted = DoModal();
    // A user who went on by the button and then cancelled has still used the command, so this
    // counts as done.
    fDocument.SetStatusVariable(isAccepted || fHasGoneOn);
    if (isAccepted) Accepted();
}

int32_t ShowFindDialog(xVergoDocument& ioDocument, xVergoFindReplace& ioSearch) {
    xVergoFindDialog(ioDocument, ioSearch).Run();
    return kDone;
}

// ---- Replacing ----

class xVergoReplaceDialog : public xVergoFindDialog {
public:
    xVergoReplaceDialog(xVergoDocument& ioDocument, xVergoFindReplace& ioSearch)
        : xVergoFindDialog(ioDocument, ioSearch, "vgReplace") {}

private:
    std::vector<Half> GetHalves() override;
    bool GoToNext() override {
        int32_t count;
        // Replace runs before count is read. A failure answers true, as a match does, so that GoOn
        // doesn't beep on top of the message; only success with a count of 0 beeps.
        return Replace(fDocument, fSearch.parameters, count) || count; // a failure was told
    }
    // Runs once the dialog has closed: either all matches are replaced or, if the button wasn't
    // used, one step is made.
    void Accepted() override { fReplacesAll ? ReplaceAllAndTell() : xVergoFindDialog::Accepted(); }
    void SaveValues() override;
    void ObjectEvent(std::string_view inName, int32_t inPage) override;
    void ReplaceAllAndTell();

    bool fReplacesAll = false;
};

std::vector<xVergoFindDialog::Half> xVergoReplaceDialog::GetHalves() {
    xVergoFindReplaceParameters& search = fSearch.parameters;
    // The find half comes from the base, so both forms treat it alike.
    std::vector<Half> halves = xVergoFindDialog::GetHalves();
    halves.push_back({"Replace", search.replacementText, fSearch.GetReplaceHistory(), search.replacementProperties,
                      search.replacementStates});
    return halves;
}

void xVergoReplaceDialog::SaveValues() {
    VText text;
    // The base saves the sought text and the flags; only the replacement is left to do here.
    xVergoFindDialog::SaveValues();
    GetObjectText("cboReplaceList", text);
    fSearch.SetReplacementText(text);
}

void xVergoReplaceDialog::ObjectEvent(std::string_view inName, int32_t inPage) {
    if (inName != "butAll") return xVergoFindDialog::ObjectEvent(inName, inPage);
    // Must be set before Accept, since Accepted chooses by it after the dialog has ended.
    fReplacesAll = true;
    Accept();
}

void xVergoReplaceDialog::ReplaceAllAndTell() {
    int32_t count;
    if (ReplaceAll(fDocument, fSearch.parameters, count)) return; // which was told, or wanted
    if (!count) return gSystem->Beep();
    VText message, label;
    // For 12 the message is the number followed by the label for many; for 1 it is the other label
    // alone, without a number.
    if (count > 1) message.FromLongFormatted(count, 0);
    GetPlugInText(kLabelTexts, count > 1 ? kManyReplacedLabel : kOneReplacedLabel, label);
    message.AppendString(label);
    gSystem->Alert(message);
}

int32_t ShowReplaceDialog(xVergoDocument& ioDocument, xVergoFindReplace& ioSearch) {
    xVergoReplaceDialog(ioDocument, ioSearch).Run();
    return kDone;
}
