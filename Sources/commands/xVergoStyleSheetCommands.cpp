// Style sheets, by their place in the list. These commands know their names and the look that they give to characters.
#include "commands/xVergoCommandResults.h"
#include "commands/xVergoCommands.h"

#include "document/xVergoEditing.h"

using namespace oldpack;

// The commands here count without the first style sheet of the list, so the caller's place is one
// less than the real one: 1 reaches the second sheet. CountStyleSheets and CreateStyleSheet rest
// on the same shift. outID may be used only after true.
static bool FindStyleSheet(const xVergoCall& inCall, const xVergoDocument& inDocument, int16_t& outID) {
    return inDocument.GetStyleSheets().GetStyleSheetId(inCall.GetInteger(1) + 1, outID);
}

static int32_t CountStyleSheets(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    // The first sheet is left out to agree with FindStyleSheet: of 5 sheets the caller sees 4, and
    // places 1 to 4 lead to 2 to 5.
    inCall.AnswerLong(ioDocument.GetStyleSheets().CountStyleSheets() - 1);
    return kDone;
}

static int32_t GetStyleSheet(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    int16_t id;
    xVergoStyleSheet styleSheet;
    // The order matters: LoadResource needs the ID that FindStyleSheet fills, and isn't called
    // when there is none.
    if (!FindStyleSheet(inCall, ioDocument, id) || !ioDocument.GetStyleSheets().LoadResource(id, styleSheet))
        return kNoSuchStyleSheet;
    VStr<255> name;
    ioDocument.GetStyleSheets().GetStyleSheetName(id, name, false);
    // Only the properties are handed over, not the states, so the caller isn't told which parts of
    // the look the sheet really gives. GetStyleSheetProperty tells that.
    const xVergoCharacterStyle style = GetCharacterStyle(ioDocument, styleSheet.format.properties);
    inCall.SetText(2, name);
    inCall.SetInteger(3, style.font);
    inCall.SetInteger(4, style.size);
    inCall.SetInteger(5, style.bits);
    inCall.SetLong(6, style.color);
    return kDone;
}

// All else that a style sheet gave is gone.
static xVergoStyleSheet MakeStyleSheet(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    xVergoStyleSheet styleSheet;
    // These eight are marked as given whatever their values. A bold bit that is clear thus means
    // "not bold", not "left as the text has it".
    for (const int32_t id :
         {PROP_BOLD, PROP_ITALIC, PROP_SHADOW, PROP_UNDERLINE, PROP_VERTICAL, PROP_FONT, PROP_SIZE, PROP_TEXT_COLOR})
        styleSheet.states[id] = true;
    // Parameters 3 to 6 are font, size, style bits and colour, in the order in which GetStyleSheet
    // sets them. The mask keeps the low 24 bits of the colour: 0xFF123456 becomes 0x123456.
    for (const auto& [id, value] : GetSettings(ioDocument, {.font = inCall.GetInteger(3),
                                                           .size = inCall.GetInteger(4),
                                                           .bits = inCall.GetInteger(5),
                                                           .color = inCall.GetLong(6) & 0xFFFFFF}))
        styleSheet.format.properties.SetProperty(id, value);
    return styleSheet;
}

// Replaces the sheet instead of merging into it: a new one is built from the parameters and
// written under the old ID, so the ID stays valid.
static int32_t ModifyStyleSheet(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    int16_t id;
    xVergoStyleSheet old;
    if (!FindStyleSheet(inCall, ioDocument, id)) return kNoSuchStyleSheet;
    xVergoStyleSheet styleSheet = MakeStyleSheet(inCall, ioDocument);
    // MakeStyleSheet starts afresh and knows nothing of the old sheet. Without this line a
    // modified default sheet would lose its mark, and DeleteStyleSheet would no longer refuse it.
    styleSheet.isDefault = ioDocument.GetStyleSheets().LoadResource(id, old) && old.isDefault;
    const VText name = inCall.GetText(2);
    if (!ioDocument.GetStyleSheets().CanBeNamed(name, id)) return kNoSuchStyleSheet;
    // The name is passed on each time; there is no way here to keep the old one by leaving it out,
    // as SetStyleSheetInfo allows.
    if (!ioDocument.GetStyleSheets().UpdateResource(styleSheet, id, &name)) return kNoSuchStyleSheet;
    ioDocument.GetFiling().SetModified(true);
    return kDone;
}

static int32_t DeleteStyleSheet(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    int16_t id;
    xVergoStyleSheet styleSheet;
    if (!FindStyleSheet(inCall, ioDocument, id)) return kNoSuchStyleSheet;
    // The refusal needs a sheet that loads and is the default. One that can't be loaded isn't held
    // back and is removed by its ID.
    if (ioDocument.GetStyleSheets().LoadResource(id, styleSheet) && styleSheet.isDefault) return kProtectedStyleSheet;
    RemoveStyleSheet(ioDocument, id);
    return kDone;
}

// The index must be one, or the next; the new style sheet stands last whatever it is.
static int32_t CreateStyleSheet(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const int32_t index = inCall.GetInteger(1);
    // The full count is the right upper limit, because the caller sees one sheet less. With 5
    // sheets the caller knows 4, so 1 to 5 pass and 5 is the next.
    if (index < 1 || index > ioDocument.GetStyleSheets().CountStyleSheets()) return kNoSuchStyleSheet;
    const VText name = inCall.GetText(2);
    if (!ioDocument.GetStyleSheets().CanBeNamed(name)) return kNoSuchStyleSheet;
    xVergoStyleSheet styleSheet = MakeStyleSheet(inCall, ioDocument);
    // AddResource answers -1 when it fails. The document is marked as modified only after a sheet
    // has really been added.
    if (ioDocument.GetStyleSheets().AddResource(styleSheet, name) == -1) return kNoSuchStyleSheet;
    ioDocument.GetFiling().SetModified(true);
    return kDone;
}

// All five share the numbering of FindStyleSheet. A command that counts from the true start of the
// list, as those of kStyleCommands do, doesn't belong among them.
static constexpr xVergoCommand kStyleSheetRows[] = {
    {72, "=l", xVergoCommand::kArea, CountStyleSheets}, {73, "", xVergoCommand::kArea, GetStyleSheet},
    {74, "", xVergoCommand::kArea, ModifyStyleSheet},   {75, "", xVergoCommand::kArea, DeleteStyleSheet},
    {76, "", xVergoCommand::kArea, CreateStyleSheet},
};
constinit const std::span<const xVergoCommand> kStyleSheetCommands(kStyleSheetRows);
