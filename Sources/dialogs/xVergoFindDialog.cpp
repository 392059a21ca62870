// What is sought, by its text and its formatting, and what takes its place. All of it stays for the next time.
//
// The dialog stays open while its user goes from one match to the next, so that Return never reaches the text that was
// found.
#include "dialogs/xVergoBorderDialog.h"
#include "dialogs/xVergoChooseStyleSheetDialog.h"
#include "dialogs/xVergoFontDialog.h"
#include "dialogs/xVergoInsertCommands.h"
#include "dialogs/xVergoParagraphDialog.h"
#include "document/xVergoDescriptions.h"
#include "system/VSystem.h"
#include "text/xVergoResources.h"

#include <array>

using namespace oldpack;

class xVergoFindDialog : public xVergoDocumentDialog {
public:
    xVergoFindDialog(xVergoDocument& ioDocument, xVergoFindReplace& ioSearch, bool inReplaces)
        : xVergoDocumentDialog(ioDocument, inReplaces ? "vgReplace" : "vgFind"), fSearch(ioSearch),
          fReplaces(inReplaces) {}

    bool HasGoneOn() const { return fHasGoneOn; } // to a match at least, by its button
    bool ReplacesAll() const { return fReplacesAll; }
    void GoOn(); // to the next match, which is replaced when that is what the dialog does

private:
    // One of its halves, whose objects have the same names but for this word.
    struct Half {
        std::string name;
        const VText& text;
        const VArrayString& history;
        xVergoProperties& properties;
        xVergoPropertiesStates& states;

        std::string GetList() const { return "cbo" + name + "List"; }
    };
    struct Flag {
        std::string_view name;
        bool& value;
    };
    std::vector<Half> GetHalves() {
        xVergoFindReplaceParameters& search = fSearch.parameters;
        std::vector<Half> halves{
            {"Find", search.searchText, fSearch.GetFindHistory(), search.searchProperties, search.searchStates}};
        if (fReplaces)
            halves.push_back({"Replace", search.replacementText, fSearch.GetReplaceHistory(),
                              search.replacementProperties, search.replacementStates});
        return halves;
    }
    std::array<Flag, 3> GetFlags() {
        xVergoFindReplaceParameters& search = fSearch.parameters;
        return {{{"chkFullWord", search.wholeWord}, {"chkCaseSensitive", search.matchCase}, {"chkWrap", search.wrap}}};
    }

    bool LoadValues() override;
    void SaveValues() override;
    void ObjectEvent(std::string_view inName, int32_t inPage) override;
    void ShowText(const Half& inHalf);
    void ShowFormat(const Half& inHalf);
    void ChooseFormat(const Half& inHalf, std::string_view inButton);
    template <typename Dialog>
    void EditFormat(const Half& inHalf);

    xVergoFindReplace& fSearch;
    const bool fReplaces;
    bool fHasGoneOn = false, fReplacesAll = false;
};

void xVergoFindDialog::ShowText(const Half& inHalf) {
    SetObjectListFromArray(inHalf.GetList(), inHalf.history);
    SetObjectText(inHalf.GetList(), inHalf.text);
}

void xVergoFindDialog::ShowFormat(const Half& inHalf) {
    VText description;
    DescribeProperties(fDocument, inHalf.properties, inHalf.states, description);
    SetObjectText("txt" + inHalf.name, description);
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
    if (!fReplaces) return;
    GetObjectText("cboReplaceList", text);
    fSearch.SetReplacementText(text);
}

void xVergoFindDialog::ObjectEvent(std::string_view inName, int32_t) {
    if (inName == "butAll") {
        fReplacesAll = true;
        return Accept();
    }
    if (inName == "butFind" || inName == "butReplace") {
        SaveValues();
        for (const Half& half : GetHalves()) SetObjectListFromArray(half.GetList(), half.history);
        GoOn();
        return ShowSelection();
    }
    for (const Half& half : GetHalves()) {
        const std::string buttons = "but" + half.name;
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
    const auto search = fReplaces ? Replace : FindNext;
    if (!search(fDocument, fSearch.parameters)) gSystem->Beep();
    fHasGoneOn = true;
}

static void ReplaceAllAndTell(xVergoDocument& ioDocument, const xVergoFindReplace& inSearch) {
    enum Label { kManyReplaced = 17, kOneReplaced = 38 };
    const int32_t count = ReplaceAll(ioDocument, inSearch.parameters);
    if (!count) return gSystem->Beep();
    VText message, label;
    if (count > 1) message.FromLongFormatted(count, 0);
    GetPlugInText(kLabelTexts, count > 1 ? kManyReplaced : kOneReplaced, label);
    message.AppendString(label);
    gSystem->Alert(message);
}

// Who accepts the dialog without having used its button goes to one match.
static int32_t SearchWithDialog(xVergoDocument& ioDocument, xVergoFindReplace& ioSearch, bool inReplaces) {
    xVergoFindDialog dialog(ioDocument, ioSearch, inReplaces);
    const bool isAccepted = dialog.DoModal();
    ioDocument.SetStatusVariable(isAccepted || dialog.HasGoneOn());
    if (isAccepted && dialog.ReplacesAll())
        ReplaceAllAndTell(ioDocument, ioSearch);
    else if (isAccepted && !dialog.HasGoneOn())
        dialog.GoOn();
    return kDone;
}

int32_t ShowFindDialog(xVergoDocument& ioDocument, xVergoFindReplace& ioSearch) {
    return SearchWithDialog(ioDocument, ioSearch, false);
}
int32_t ShowReplaceDialog(xVergoDocument& ioDocument, xVergoFindReplace& ioSearch) {
    return SearchWithDialog(ioDocument, ioSearch, true);
}
