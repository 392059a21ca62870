// How a document counts and binds its pages, its unit and default tabs, and whether it is checked as it is written.
#include "dialogs/xVergoDialogCommands.h"
#include "dialogs/xVergoPageDialog.h"
#include "dialogs/xVergoPreferences.h"
#include "document/xVergoDocumentProperties.h"
#include "document/xVergoSpelling.h"

#include <algorithm>

using namespace oldpack;

// Choices gather in fParams and reach the document through Apply, which is called only after the
// dialog is confirmed. Checking the spelling is the exception.
class xVergoDocumentPreferencesDialog : public xVergoPageDialog {
public:
    explicit xVergoDocumentPreferencesDialog(xVergoDocument& ioDocument)
        : xVergoPageDialog(ioDocument, "vgDocumentPreferences") {}

private:
    void ShowValues() override;
    void Change(std::string_view inName) override;
    void SwitchSpelling(bool inOn);
};

// ShowValues and Change both go through this table, so a box added here is shown and read back.
static constexpr struct {
    std::string_view name;
    bool xVergoDocParams::*flag;
} kPreferenceBoxes[] = {
    {"ckbWidowsOrphans", &xVergoDocParams::widowControl},
    {"ckbFirstPageHeaderAndFooter", &xVergoDocParams::firstPageSpecial},
    {"ckbLeftRightHeaderAndFooter", &xVergoDocParams::leftRightDifferent},
    {"ckbOppositePages", &xVergoDocParams::facingPages},
};

void xVergoDocumentPreferencesDialog::ShowValues() {
    for (const auto& [name, flag] : kPreferenceBoxes) SetObjectLong(name, fParams.*flag);
    // Menu items count from 1 and units from 0: unit 0 is item 1. Change subtracts the 1 again.
    SetObjectLong("droUnit", fParams.unit + 1);
    SetObjectMinValue("vFirstPage", 1);
    SetObjectMaxValue("vFirstPage", 3000); // as for host programs
    ShowCount("vFirstPage", fParams.firstPageNumber);
    SetObjectLong("droFirstPage", fParams.firstPageRight ? 1 : 2);
    ShowLength("vBinding", fParams.binding);
    // The limit is given in the unit that shows, so it has to be set anew whenever the unit
    // changes.
    SetObjectMinValue("vDefTab", fParams.GetSmallestLength());
    ShowLength("vDefTab", fParams.defaultTab);
    SetObjectVisible("ckbLineSpell", IsSpellingAvailable(fDocument));
    SetObjectLong("ckbLineSpell", fDocument.GetOptions().spellAsTyped);
}

void xVergoDocumentPreferencesDialog::Change(std::string_view inName) {
    // Read as a whole number for whichever object changed. The two lengths can have fractions, so
    // their branches read the object again with GetLength.
    const int32_t value = GetObjectLong(inName);
    for (const auto& [name, flag] : kPreferenceBoxes)
        if (inName == name) fParams.*flag = value != 0;
    // A menu without a choice gives 0, which would become unit -1; the limits make it the first
    // unit.
    if (inName == "droUnit") fParams.unit = std::clamp<int32_t>(value - 1, 0, xVergoDocParams::kPoints);
    if (inName == "vFirstPage") fParams.firstPageNumber = value;
    if (inName == "droFirstPage") fParams.firstPageRight = value != 2;
    // At least one point, as a tab of no width would never advance, and no wider than the paper.
    if (inName == "vDefTab") fParams.defaultTab = std::clamp(GetLength(inName), 1, fParams.paperRect.width);
    if (inName == "vBinding") {
        int32_t min, max;
        fParams.GetBindingRange(fParams.paperRect.width, min, max);
        // std::clamp is undefined when its upper limit lies below the lower one, which may happen
        // on narrow paper. With a range from 10 to 5, both limits become 10 and so does the
        // binding.
        fParams.binding = std::clamp(GetLength(inName), min, std::max(min, max));
    }
    if (inName == "ckbLineSpell") SwitchSpelling(value != 0);
}

// At once, for this document and for new ones: cancelling doesn't take it back.
void xVergoDocumentPreferencesDialog::SwitchSpelling(bool inOn) {
    // The option is for the open document, the preference for those to come.
    SetOption(fDocument, xVergoOption::kSpellAsTyped, inOn, VStr<1>());
    xVergoPreferences::Current().SaveSpellPreference(inOn);
}

int32_t ShowPreferencesDialog(xVergoDocument& ioDocument) {
    xVergoDocumentPreferencesDialog dialog(ioDocument);
    // The order matters: nothing is applied after Cancel, and the selection moves to the body only
    // once the new parameters have been taken.
    if (dialog.RunCommand() && dialog.Apply()) ioDocument.SelectBodyArea(); // the header may be gone
    return kDone;
}
