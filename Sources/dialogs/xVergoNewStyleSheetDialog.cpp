/*
 * Builds fStyleSheet anew at each choice: empty, from the text at the selection, or loaded from
 * the style sheet chosen in the list, which is open only for a copy.
 */
#include "dialogs/xVergoNewStyleSheetDialog.h"

bool xVergoNewStyleSheetDialog::FillLists() {
    ShowStyleSheetNames("droStyleSheet");
    return true;
}

bool xVergoNewStyleSheetDialog::LoadValues() {
    SetObjectLong("rbChoice1", 1);
    SetObjectEnabled("droStyleSheet", false);
    return true;
}

void xVergoNewStyleSheetDialog::ObjectEvent(std::string_view inName, int32_t) {
    const bool isCopy = inName == "rbChoice3", isChosen = inName == "droStyleSheet";
    const bool isFromText = inName == "rbChoice2";
    if (!isCopy && !isChosen && !isFromText && inName != "rbChoice1") return;
    if (!isChosen) {
        SetObjectLong("droStyleSheet", isCopy);
        SetObjectEnabled("droStyleSheet", isCopy);
    }
    // Clears what an earlier choice had filled in.
    fStyleSheet.Init();
    if (isFromText) {
        const xVergoEngine& text = fDocument.GetEngine();
        fStyleSheet.states.SetAll();
        for (int32_t id = PROP_HIGHLIGHT; id <= PROP_SPELL_MARK; id++) fStyleSheet.states[id] = false; // of that text
        fStyleSheet.format = {text.GetTypingProperties(), text.GetCurrentTabs()};
    }
    int16_t id;
    const xVergoStyleSheets& styleSheets = fDocument.GetStyleSheets();
    // Without a valid item in the list no id is found, and fStyleSheet stays as built above.
    if (styleSheets.GetStyleSheetId(GetObjectLong("droStyleSheet"), id)) styleSheets.LoadResource(id, fStyleSheet);
    // A copy of the default style sheet must not be a second default.
    fStyleSheet.isDefault = false;
}
