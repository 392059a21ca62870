// Style sheets with everything that they give. What older programs know of them is in xVergoStyleSheetCommands.cpp.
#include "commands/xVergoOpenStyleSheet.h"

#include "document/xVergoDocumentProperties.h"
#include "document/xVergoEditing.h"

using namespace oldpack;

// ---- The text that uses them ----

static int32_t ApplyStyleSheet(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    // The place comes from parameter 1 and id is filled only when the list has such a place. A
    // miss answers kNoStyleSheetToApply here, where the other commands of this table answer
    // kNoSuchStyleSheet.
    int16_t id;
    if (!ioDocument.GetStyleSheets().GetStyleSheetId(inCall.GetLong(1), id)) return kNoStyleSheetToApply;
    return ApplyStyleSheet(ioDocument, id);
}

// Takes the same place as ApplyStyleSheet, but hands the ID to UpdateStyleSheetUsers and needs no
// selection from the caller. Once the sheet is found the answer is kDone.
static int32_t ReapplyStyleSheet(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    int16_t id;
    if (!ioDocument.GetStyleSheets().GetStyleSheetId(inCall.GetLong(1), id)) return kNoSuchStyleSheet;
    UpdateStyleSheetUsers(ioDocument, id);
    return kDone;
}

// ---- The list ----

// The name is set by the one who stores the style sheet.
static void TakeInfo(const xVergoCall& inCall, int32_t inFirst, xVergoStyleSheet& ioSheet) {
    // A negative number keeps the kind that ioSheet has: -1 changes nothing, 0 clears isParagraph,
    // 1 sets it. For a new sheet that means the default of the structure.
    if (inCall.GetInteger(inFirst) >= 0) ioSheet.isParagraph = inCall.GetFlag(inFirst);
    // The shortcut has no value for "keep": it is replaced at each call, so a caller who changes
    // only the name must pass it again. GetStyleSheetInfo casts it back to UniChar, so a character
    // such as 0x8000 survives the signed field.
    ioSheet.shortcut = int16_t(inCall.GetText(inFirst + 1).GetUniCharAt(1));
}

static int32_t GetStyleSheetInfo(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const xVergoOpenStyleSheet sheet(inCall, ioDocument);
    if (!sheet) return kNoSuchStyleSheet;
    VText name;
    VStr<1> shortcut;
    ioDocument.GetStyleSheets().GetStyleSheetName(sheet.GetID(), name, false);
    // A shortcut of 0 means none. Without the test the text would hold a null character instead of
    // being empty.
    if (sheet.shortcut) shortcut.AppendUniChar(UniChar(sheet.shortcut));
    inCall.SetText(2, name);
    inCall.SetInteger(3, sheet.isParagraph);
    inCall.SetInteger(4, sheet.isDefault);
    inCall.SetText(5, shortcut);
    return kDone;
}

static int32_t SetStyleSheetInfo(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    xVergoOpenStyleSheet sheet(inCall, ioDocument);
    if (!sheet) return kNoSuchStyleSheet;
    // This changes the opened sheet only; Store at the end writes it. So a name that is refused
    // below leaves the document as it was.
    TakeInfo(inCall, 3, sheet);
    const VText name = inCall.GetText(2);
    // An empty name means keep the present one: it skips the test, and Store gets a null pointer.
    // The sheet's own ID goes with the test, since the name may be the one that it has already.
    if (!name.IsEmpty() && !ioDocument.GetStyleSheets().CanBeNamed(name, sheet.GetID())) return kNoSuchStyleSheet;
    return sheet.Store(name.IsEmpty() ? nullptr : &name);
}

static int32_t AddStyleSheet(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    xVergoStyleSheet sheet;
    TakeInfo(inCall, 2, sheet);
    const VText name = inCall.GetText(1);
    xVergoStyleSheets& sheets = ioDocument.GetStyleSheets();
    // The ID -1 stands for both failures, a name that can't be used and a resource that wasn't
    // added, so one test below covers them.
    const int16_t id = sheets.CanBeNamed(name) ? sheets.AddResource(sheet, name) : int16_t(-1);
    if (id == -1) return kNoSuchStyleSheet;
    ioDocument.GetFiling().SetModified(true);
    // Callers know style sheets by their place in the list, not by ID, so the place of the new one
    // is looked up after it has been added.
    inCall.AnswerLong(ioDocument.GetStyleSheets().FindStyleSheetIndex(id));
    return kDone;
}

static int32_t RemoveStyleSheet(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const xVergoOpenStyleSheet sheet(inCall, ioDocument);
    if (!sheet) return kNoSuchStyleSheet;
    // The default style sheet can't be removed. DeleteStyleSheet, the older command, keeps the
    // same rule, so a change here belongs there too.
    if (sheet.isDefault) return kProtectedStyleSheet;
    // Not a recursion: the document and an ID choose the other RemoveStyleSheet, which does the
    // work.
    RemoveStyleSheet(ioDocument, sheet.GetID());
    return kDone;
}

// ---- What they give ----

static int32_t GetStyleSheetProperty(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const xVergoOpenStyleSheet sheet(inCall, ioDocument);
    if (!sheet) return kNoSuchStyleSheet;
    const int32_t id = inCall.GetInteger(2);
    // Tab stops aren't in the property table but in a list of their own, so for PROP_TAB the
    // number of stops serves as the current value.
    const int32_t current = id == PROP_TAB ? sheet.format.tabs.GetCount() : sheet.format.properties.GetProperty(id);
    double value;
    const int32_t result = GetSelectionProperty(ioDocument, id, current, value);
    // Parameter 3 tells whether the sheet gives the property. It is 0 as well when
    // GetSelectionProperty answers an error, and states isn't asked then.
    inCall.SetInteger(3, !result && sheet.states[id]);
    inCall.AnswerReal(value);
    return result;
}

// To take a property away answers an error, as it always has: programs expect it.
static int32_t SetStyleSheetProperty(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    xVergoOpenStyleSheet sheet(inCall, ioDocument);
    if (!sheet) return kNoSuchStyleSheet;
    const int32_t id = inCall.GetInteger(2);
    if (!inCall.GetFlag(4)) {
        // The number is used as an index into states just below, so it must lie from 0 to PROP_TAB
        // - 1. Tabs and the highlight can't be taken away by this command.
        if (id < 0 || id >= PROP_TAB || id == PROP_HIGHLIGHT) return kBadProperty;
        // Only the mark goes; the old value stays in format.properties. Code that reads a property
        // must therefore look at states first, as GetStyleSheetFont does.
        sheet.states[id] = false;
        sheet.Store();
        return kNoSuchStyleSheet;
    }
    int32_t value = 0;
    // The value is converted before anything in the sheet changes, so an error returns with the
    // sheet neither altered nor stored.
    if (const int32_t error = ConvertPropertyValue(ioDocument, id, inCall.GetReal(3), value, &sheet.format.properties))
        return error;
    // Value and mark belong together: a value whose state is false counts as not given.
    sheet.format.properties.SetProperty(id, value);
    sheet.states[id] = true;
    return sheet.Store();
}

static int32_t GetStyleSheetFont(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const xVergoOpenStyleSheet sheet(inCall, ioDocument);
    if (!sheet) return kNoSuchStyleSheet;
    VStr<255> name;
    // A style sheet that gives no font answers an empty name, which SetStyleSheetFont in turn
    // takes as "no font".
    if (sheet.states[PROP_FONT])
        ioDocument.GetFonts().GetFontName(sheet.format.properties.GetProperty(PROP_FONT), name);
    inCall.AnswerText(name);
    return kDone;
}

static int32_t SetStyleSheetFont(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    xVergoOpenStyleSheet sheet(inCall, ioDocument);
    if (!sheet) return kNoSuchStyleSheet;
    const VText name = inCall.GetText(2);
    // Font 0 comes from an empty name and also from a name that isn't found. The next line tells
    // them apart: only the second is an error, the first takes the font away.
    const int32_t font = name.IsEmpty() ? 0 : FindFont(ioDocument, name);
    if (!name.IsEmpty() && !font) return kFontNotInstalled;
    if (font) sheet.format.properties.SetProperty(PROP_FONT, font);
    sheet.states[PROP_FONT] = font != 0;
    return sheet.Store();
}

// Ties each command number to its function. The functions are static, so this table is their way
// out of the file: a new one can't be reached until it has a row.
static constexpr xVergoCommand kStyleRows[] = {
    {107, "", xVergoCommand::kArea, ApplyStyleSheet},
    {148, "-tiit", xVergoCommand::kArea, GetStyleSheetInfo},
    {149, "", xVergoCommand::kArea, SetStyleSheetInfo},
    {150, "", xVergoCommand::kArea, RemoveStyleSheet},
    {151, "=L", xVergoCommand::kArea, AddStyleSheet},
    {152, "", xVergoCommand::kArea, SetStyleSheetProperty},
    {153, "--i=r", xVergoCommand::kArea, GetStyleSheetProperty},
    {154, "", xVergoCommand::kArea, SetStyleSheetFont},
    {155, "", xVergoCommand::kArea, GetStyleSheetFont},
    {161, "", xVergoCommand::kArea, ReapplyStyleSheet},
};
// With constinit the span is ready before any dynamic initialisation, so start-up code elsewhere
// can't meet it empty.
constinit const std::span<const xVergoCommand> kStyleCommands(kStyleRows);
