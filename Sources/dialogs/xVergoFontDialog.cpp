/*
 * Describes the form for characters as tables and adds what they can't express: font, size and the
 * sample. xVergoFormatDialog handles the boxes and menus from the tables, and calls ShowOthers and
 * ChangeOther here for the remaining objects. Both work on the shared fFormat, in which a
 * property's state tells whether its value counts. ShowFontDialog starts from the selection and
 * applies only what was changed.
 */
#include "dialogs/xVergoFontDialog.h"

#include "dialogs/xVergoDialogCommands.h"
#include "document/xVergoDescriptions.h"
#include "graphics/VPicture.h"
#include "system/VSystem.h"
#include "text/xVergoResources.h"

using namespace oldpack;

// What a document or its host keeps in characters isn't the dialog's to change.
static constexpr int32_t kFontProperties[] = {
    PROP_BOLD,
    PROP_ITALIC,
    PROP_SHADOW,
    PROP_STRIKE,
    PROP_UNDERLINE,
    PROP_VERTICAL,
    PROP_CAPS,
    PROP_FONT,
    PROP_SIZE,
    PROP_TEXT_COLOR,
    PROP_BACK_COLOR,
    PROP_STRIKE_COLOR,
    PROP_UNDERLINE_COLOR,
    PROP_SHADOW_COLOR,
    PROP_HIGHLIGHT,
    PROP_STYLE_SHEET,
};
// Superscript and subscript share PROP_VERTICAL with the values 1 and 2, so setting one shows the
// other as off. Capitals and small capitals do the same with PROP_CAPS.
static constexpr xVergoFormatBox kFontBoxes[] = {
    {"chkBold", PROP_BOLD},         {"chkItalic", PROP_ITALIC},          {"chkShadowed", PROP_SHADOW},
    {"chkStrikedOut", PROP_STRIKE}, {"rbSuperScript", PROP_VERTICAL, 1}, {"rbSubScript", PROP_VERTICAL, 2},
    {"brCapitals", PROP_CAPS, 1},   {"brSmallCapitals", PROP_CAPS, 2},
};
// Item n of the menu stands for entry n - 1, so the order has to match kUnderlineNames.
static constexpr int32_t kUnderlineKinds[] = {0, 1, 2, 3, 4};
// -1: as the text
static constexpr int32_t kLineColors[] = {0x0000FF, 0x0099FF, 0x00E6FF, 0x19CC00, 0xFF9933, 0xFF00CC,
                                          0xFFFFFF, 0xCCCCCC, 0x999999, 0x666666, kNoColor};
// With three values here, item 4 of the menu is beyond them and opens the colour picker.
static constexpr int32_t kShadowColors[] = {0xCCCCCC, 0x999999, 0x666666};
static constexpr xVergoFormatMenu kFontMenus[] = {
    {"droUnderline", PROP_UNDERLINE, kUnderlineKinds},
    {"popTextColor", PROP_TEXT_COLOR, kInkColors, xVergoFormatMenu::kColors},
    {"popBackColor", PROP_BACK_COLOR, kPaperColors, xVergoFormatMenu::kColors},
    {"popUnderlineColor", PROP_UNDERLINE_COLOR, kLineColors, xVergoFormatMenu::kLineColors},
    {"popStrikeOutColor", PROP_STRIKE_COLOR, kLineColors, xVergoFormatMenu::kLineColors},
    {"popShadowColor", PROP_SHADOW_COLOR, kShadowColors, xVergoFormatMenu::kColors},
};
// The dialog keeps a reference to this form, and the form has spans over the tables, so all of
// them need static storage.
static constexpr xVergoFormatForm kFontForm{"vgChooseFont", kFontProperties, kFontBoxes, kFontMenus};

xVergoFontDialog::xVergoFontDialog(xVergoDocument& ioDocument, const xVergoFormatChoice& inFormat)
    : xVergoFormatDialog(ioDocument, kFontForm, inFormat) {}

bool xVergoFontDialog::FillLists() {
    SetObjectListFromArray("ListFont", gSystem->GetFontNames());
    FillList("droUnderline", kUnderlineNames);
    return xVergoFormatDialog::FillLists();
}

// As much of a long name as the field has room for.
static VText ShortenFontName(const VString& inName) {
    constexpr int32_t longest = 25;
    std::u16string name = inName.CreateCFString();
    // A name of 30 characters keeps its first 22 and gets three dots, 25 in all; one of exactly 25
    // stays whole.
    if (name.size() > longest) name.replace(longest - 3, name.npos, u"...");
    return VText(name);
}

void xVergoFontDialog::ShowOthers() {
    VText font, size;
    // A property that isn't set leaves its text empty, which is how the fields show several values
    // or none.
    if (fFormat.Has(PROP_FONT)) fDocument.GetFonts().GetFontName(fFormat.properties.GetProperty(PROP_FONT), font);
    if (fFormat.Has(PROP_SIZE)) size.FromLongFormatted(fFormat.properties.GetProperty(PROP_SIZE), 0);
    // The field gets the shortened name, the list the full one.
    SetObjectText("vFont", ShortenFontName(font));
    SetObjectText("ListFont", font);
    for (const char* name : {"vSize", "ListSize"}) SetObjectText(name, size);
    constexpr int32_t edges = 8; // what the form leaves free around a picture
    VRect frame = GetObjectRect("vCharactersPreview");
    // A preview object 208 wide gets a picture 200 wide.
    frame.width -= edges;
    frame.height -= edges;
    ShowPicture("vCharactersPreview",
                MakeSamplePicture(fDocument, fFormat.properties, fFormat.states, xVergoSample::kCharacters, frame));
}

bool xVergoFontDialog::ChangeOther(std::string_view inName) {
    const bool isFont = inName == "vFont" || inName == "ListFont";
    // False passes the event on as unknown. For the four names here the answer is true even if the
    // text was refused, so that the fields are shown anew with the value that holds.
    if (!isFont && inName != "vSize" && inName != "ListSize") return false;
    VText text;
    GetObjectText(inName, text);
    if (isFont)
        ChangeFont(text);
    else
        ChangeSize(text);
    return true;
}

// One that isn't installed leaves the fonts alone.
void xVergoFontDialog::ChangeFont(const VString& inName) {
    const VArrayString& fonts = gSystem->GetFontNames();
    // Zero stands for not found, for an empty name as well. The state then goes off and the font
    // is left out of the changes.
    const int32_t found = inName.IsEmpty() ? 0 : fonts.Find(inName);
    fFormat.states[PROP_FONT] = found > 0;
    // The number is looked up by the name as the list has it, not as it was typed.
    if (found > 0) fFormat.Set(PROP_FONT, fDocument.GetFonts().GetFontNumber(*fonts.GetStringRef(found)));
}

void xVergoFontDialog::ChangeSize(const VString& inText) {
    // An emptied field means no size of its own: the state goes off while the old value stays in
    // the properties.
    if (inText.IsEmpty()) fFormat.states[PROP_SIZE] = false;
    if (const auto size = ReadFontSize(inText)) fFormat.Set(PROP_SIZE, *size); // else the one from before comes back
}

int32_t ShowFontDialog(xVergoDocument& ioDocument) {
    xVergoFontDialog dialog(ioDocument, GetSelectedFormat(ioDocument));
    // Only the changes are applied, so properties in which the selection is mixed stay mixed
    // unless the user set them.
    return dialog.RunCommand() ? SetProperties(ioDocument, dialog.GetChanges().GetSettings()) : int32_t(kDone);
}
