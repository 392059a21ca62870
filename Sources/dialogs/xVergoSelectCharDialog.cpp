/*
 * Lets the user pick characters in the grid of a font and types them into the document, or gives
 * back the code of one symbol. The grid reports to the dialog through the listener methods, the
 * other controls through ObjectEvent, and both work on the same current character and collected
 * text. When the dialog is accepted, the text counts if there is any, otherwise the current
 * character. For symbols the text and font controls are hidden, and the caller reads the current
 * character alone.
 */
#include "dialogs/xVergoSelectCharDialog.h"

#include "dialogs/xVergoDialogCommands.h"
#include "dialogs/xVergoFormView.h"
#include "document/xVergoWriting.h"
#include "system/VSystem.h"
#include "text/xVergoTextExtraction.h"

using namespace oldpack;

xVergoSelectCharDialog::xVergoSelectCharDialog(xVergoDocument& ioDocument, const VString& inFont, UniChar inFirst,
                                               bool inSymbols)
    : xVergoDocumentDialog(ioDocument, "vgSpecialChar"), fFont(inFont), fCurrent(inFirst), fSymbols(inSymbols) {
    SetGrows(true);
}

std::unique_ptr<VArea> xVergoSelectCharDialog::CreateUserArea(std::string_view, const QoAreaBlock& inBlock) {
    return MakeFormView(inBlock, kVerticalBar, fGrid, static_cast<xVergoCharacterListener&>(*this), fFont, fCurrent,
                        fSymbols);
}

bool xVergoSelectCharDialog::FillLists() {
    InstallUserObject("usrChar");
    SetObjectListFromArray("droFont", gSystem->GetFontNames());
    SetObjectText("droFont", fFont);
    fText.AppendUniChar(fCurrent);
    return true;
}

bool xVergoSelectCharDialog::LoadValues() {
    if (fSymbols) HideForSymbols();
    SetObjectText("vCurText", fText);
    ShowCharacter(fCurrent);
    return true;
}

void xVergoSelectCharDialog::HideForSymbols() {
    for (const char* name : {"droFont", "droSubset", "vCurText", "butClear", "vUniChar", "vUnicode"})
        SetObjectVisible(name, false);
}

void xVergoSelectCharDialog::ObjectEvent(std::string_view inName, int32_t) {
    if (inName == "droFont") {
        GetObjectText(inName, fFont);
        fGrid->SetFontName(fFont);
    }
    // The list counts from 1 and the table of blocks from 0: item 3 shows the first character of
    // kCharacterBlocks[2]. Item 0 is no choice.
    if (const int32_t subset = GetObjectLong("droSubset"); inName == "droSubset" && subset > 0) {
        ShowCharacter(kCharacterBlocks[size_t(subset) - 1].first);
        // ShowCharacter only updates the fields of the dialog, so the grid has to be moved as
        // well.
        fGrid->GoToChar(fCurrent);
    }
    if (inName == "vCurText") {
        GetObjectText(inName, fText);
        // Once the user has typed here the text is their own: the next character from the grid is
        // added to it and no longer replaces it.
        fIsSuggested = false;
    }
    if (inName != "butClear") return;
    fText.Clear();
    SetObjectText("vCurText", fText);
}

// ---- What was chosen ----

std::u16string xVergoSelectCharDialog::GetText() const {
    return fText.IsEmpty() ? std::u16string(1, fCurrent) : fText.CreateCFString();
}

// Half of a surrogate pair is no character by itself, so with an empty text it is refused. A
// collected text is accepted whatever the current character is.
bool xVergoSelectCharDialog::CanValidate(std::string_view, int32_t) {
    const bool isCharacter = !fText.IsEmpty() || !U16_IS_SURROGATE(fCurrent);
    if (!isCharacter) gSystem->Beep();
    return isCharacter;
}

void xVergoSelectCharDialog::ShowCharacter(UniChar inCharacter) {
    fCurrent = inCharacter;
    VStr<15> text;
    text.AppendUniChar(U16_IS_SURROGATE(fCurrent) ? u' ' : fCurrent);
    SetObjectText("vUniChar", text);
    text.FromCFString(u"U+");
    // Four bits at a time from the top: 0x00E9 gives 0, 0, E and 9, thus "U+00E9".
    for (int32_t shift = 12; shift >= 0; shift -= 4) text.AppendUniChar(u"0123456789ABCDEF"[fCurrent >> shift & 0xF]);
    SetObjectText("vUnicode", text);
    SetObjectLong("droSubset", FindCharacterBlock(fCurrent) + 1);
}

// The character that it began with makes way for the first one that the user takes.
void xVergoSelectCharDialog::CollectCharacter(UniChar inCharacter) {
    if (U16_IS_SURROGATE(inCharacter)) return gSystem->Beep();
    if (std::exchange(fIsSuggested, false)) fText.Clear();
    fText.AppendUniChar(inCharacter);
    SetObjectText("vCurText", fText);
}

void xVergoSelectCharDialog::DropLastCharacter() {
    std::u16string text = fText.CreateCFString();
    // pop_back must not be called on an empty string.
    if (text.empty()) return;
    text.pop_back();
    fText.FromCFString(text);
    SetObjectText("vCurText", fText);
}

// ---- The commands ----

// In the font of the grid; what is typed behind them has the font from before.
int32_t ShowSelectCharDialog(xVergoDocument& ioDocument) {
    xVergoEngine& text = ioDocument.GetEngine();
    const int32_t font = text.GetCurrentProperty(PROP_FONT);
    VStr<255> name;
    if (!ioDocument.GetFonts().GetFontName(font, name)) ioDocument.GetFonts().GetFontName(1, name);
    xVergoSelectCharDialog dialog(ioDocument, name, u' ');
    if (!dialog.RunCommand()) return kDone;
    const int32_t chosen = ioDocument.GetFonts().GetFontNumber(dialog.GetFontName());
    // Both objects live until the function returns, so the typing and the return to the former
    // font happen while they hold.
    const xVergoUpdate update(ioDocument);
    const StRoomToWrite room(ioDocument);
    std::u16string characters;
    // The font goes in front of the characters, so that it already holds for the first of them.
    AppendProperty(characters, PROP_FONT, chosen);
    const int32_t error = text.Type(characters + ConvertTextToData(dialog.GetText()));
    return error ? error : text.SetProperty(PROP_FONT, font);
}

bool ShowSymbolDialog(xVergoDocument& ioDocument, int32_t& ioCode) {
    xVergoSelectCharDialog dialog(ioDocument, VStr<31>(u"Zapf Dingbats"), UniChar(ioCode), true);
    const bool isChosen = dialog.RunCommand();
    // A cancelled dialog leaves the caller's code as it was.
    if (isChosen) ioCode = dialog.GetChar();
    return isChosen;
}
