/*
 * Edits a copy of a style sheet and its name, and leaves it to the caller to fetch both
 * afterwards. An event goes from ObjectEvent to Change, which alters fStyleSheet or fName;
 * LoadValues then writes the form anew from these two, so they hold the state and the controls
 * merely show it. The format itself is edited in further dialogs, run while this one is hidden.
 * What came in stays in fInitial and fInitialName, for reverting and for the check of the name.
 */
#include "dialogs/xVergoEditStyleSheetDialog.h"

#include "dialogs/xVergoBorderDialog.h"
#include "dialogs/xVergoFontDialog.h"
#include "dialogs/xVergoParagraphDialog.h"
#include "dialogs/xVergoTabulationsDialog.h"
#include "document/xVergoDescriptions.h"
#include "graphics/VPicture.h"
#include "system/VSystem.h"
#include "text/xVergoResources.h"

using namespace oldpack;

bool xVergoEditStyleSheetDialog::LoadValues() {
    SetObjectText("vStyleName", fName);
    SetObjectEnabled("vStyleName", !fStyleSheet.isDefault);
    VText shortcut;
    // A shortcut of 0 means there is none and leaves the field empty.
    if (fStyleSheet.shortcut) shortcut.FromUniChar(UniChar(fStyleSheet.shortcut));
    SetObjectText("vShortcut", shortcut);

    // Tabs count only for a paragraph style whose PROP_TAB state is set; the box and the button
    // both follow from that.
    const bool isParagraph = fStyleSheet.isParagraph, usesTabs = isParagraph && fStyleSheet.states[PROP_TAB];
    SetObjectLong("drAppliesTo", isParagraph ? 2 : 1);
    for (const char* name : {"butParagraphs", "butBorders", "ckbUseTabulations"}) SetObjectEnabled(name, isParagraph);
    SetObjectLong("ckbUseTabulations", usesTabs);
    SetObjectEnabled("butTabulations", usesTabs);
    ShowStyleSheet(fStyleSheet);
    return true;
}

// ---- Changing ----

template <typename Dialog>
void xVergoEditStyleSheetDialog::EditFormat() {
    // The dialog gets all properties and states and gives all of them back, so a state switched
    // off there is switched off here too.
    Dialog dialog(fDocument, {fStyleSheet.format.properties, fStyleSheet.states});
    WhileHidden([&] {
        if (!dialog.DoModal()) return;
        fStyleSheet.format.properties = dialog.GetFormat().properties;
        fStyleSheet.states = dialog.GetFormat().states;
    });
}

void xVergoEditStyleSheetDialog::EditTabs() {
    xVergoTabulationsDialog dialog(fDocument, fStyleSheet.format.tabs);
    WhileHidden([&] {
        if (dialog.DoModal()) fStyleSheet.format.tabs = dialog.GetTabs();
    });
}

void xVergoEditStyleSheetDialog::ChangeName() {
    constexpr int32_t maximum = 31;
    VText name;
    GetObjectText("vStyleName", name);
    // A name of 40 characters is cut to its first 31; the reload after the change puts the cut
    // name back into the field.
    if (name.GetLength() > maximum) {
        gSystem->Beep();
        name.SetLength(maximum);
    }
    fName = name;
}

// People know style sheets by their names alone.
bool xVergoEditStyleSheetDialog::CanValidate(std::string_view, int32_t) {
    // The name that the dialog opened with passes without asking the document, so a sheet can be
    // edited without being renamed.
    const bool isOwn = fName.CompareTextOptionOff(fInitialName) == 0;
    if (isOwn || fDocument.GetStyleSheets().CanBeNamed(fName)) return true;
    ShowPlugInAlert(kStyleSheetNameAlert);
    return false;
}

void xVergoEditStyleSheetDialog::SetIsParagraph(bool inIsParagraph) {
    fStyleSheet.isParagraph = inIsParagraph;
    // Going to characters drops the paragraph states, PROP_TAB included; going back to paragraphs
    // doesn't bring them back.
    for (int32_t id = kFirstParagraphProperty; !inIsParagraph && id <= PROP_TAB; id++) fStyleSheet.states[id] = false;
}

bool xVergoEditStyleSheetDialog::Change(std::string_view inName) {
    if (inName == "vStyleName") return ChangeName(), true;
    if (inName == "drAppliesTo") return SetIsParagraph(GetObjectLong(inName) == 2), true;
    if (inName == "butCharacters") return EditFormat<xVergoFontDialog>(), true;
    if (inName == "butParagraphs") return EditFormat<xVergoParagraphDialog>(), true;
    if (inName == "butBorders") return EditFormat<xVergoBorderDialog>(), true;
    if (inName == "butTabulations") return EditTabs(), true;
    if (inName == "butRevert") {
        fStyleSheet = fInitial;
        fName = fInitialName;
        return true;
    }
    if (inName == "ckbUseTabulations") {
        // The stops are cleared whether the box goes on or off, so ticking it begins with an empty
        // list.
        fStyleSheet.format.tabs.Clear();
        fStyleSheet.states[PROP_TAB] = GetObjectLong(inName) == 1;
        return true;
    }
    if (inName == "butNone") {
        fStyleSheet.Init();
        // Init covers the whole sheet, but whether it is the default one isn't the user's choice,
        // and LoadValues locks the name by it.
        fStyleSheet.isDefault = fInitial.isDefault;
        return true;
    }
    if (inName == "vShortcut") {
        VText text;
        GetObjectText(inName, text);
        fStyleSheet.shortcut = int16_t(text.GetUniCharAt(1));
        return true;
    }
    return false;
}

void xVergoEditStyleSheetDialog::ObjectEvent(std::string_view inName, int32_t) {
    if (Change(inName)) LoadValues();
}
