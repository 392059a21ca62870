// What menus and tool bars do, by the numbers of actions, and whether users may do it.
#include "commands/xVergoCommandResults.h"
#include "commands/xVergoCommands.h"
#include "menus/xVergoActions.h"

#include "area/xVergoPlugIn.h"
#include "core/VArrays.h"
#include "document/xVergoEditing.h"
#include "system/VSystem.h"

using namespace oldpack;

// ---- Running ----

static int32_t ChangeSize(xVergoDocument& ioDocument, int32_t inStep) {
    // The new size is the size now in force plus the step. A sum outside 5 to 255 is dropped, not
    // cut to the limit, and still answers kDone: from 250, a step of 5 gives 255 and is applied,
    // while a step of 10 gives 260 and changes nothing.
    constexpr int32_t least = 5, most = 255;
    const int32_t size = ioDocument.GetEngine().GetCurrentProperty(PROP_SIZE) + inStep;
    return size >= least && size <= most ? ApplyProperty(ioDocument, PROP_SIZE, size) : int32_t(kDone);
}

// The action holds a place in the list of style sheets, while ApplyStyleSheet wants an id. A place
// that has no style sheet changes nothing and is no error.
static int32_t ApplyStyleSheetAt(xVergoDocument& ioDocument, int32_t inPlace) {
    int16_t id;
    if (!ioDocument.GetStyleSheets().GetStyleSheetId(inPlace, id)) return kDone;
    return ApplyStyleSheet(ioDocument, id);
}

// The number in parameter 1 is looked up for this document, and the kind that is found decides how
// the action's value is read: as a command number, a size, a step, a color, or a place in a list.
static int32_t ExecuteAction(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const auto action = FindAction(ioDocument, inCall.GetInteger(1));
    if (!action) return kNoSuchAction;
    switch (action->kind) {
    case xVergoAction::kCommand:
        // Commands are run by the area, not by the document. Where FindPlugIn gives null there is
        // nothing to run them, and the answer is kDone.
        if (xVergoPlugIn* area = FindPlugIn(inCall)) return area->ExecuteCommand(action->value);
        return kDone;
    case xVergoAction::kSize: return ApplyProperty(ioDocument, PROP_SIZE, action->value);
    case xVergoAction::kSizeStep: return ChangeSize(ioDocument, action->value);
    case xVergoAction::kColor: return ApplyProperty(ioDocument, PROP_TEXT_COLOR, action->value);
    case xVergoAction::kStyleSheet: return ApplyStyleSheetAt(ioDocument, action->value);
    case xVergoAction::kFont:
        // The value is an index into the system's font names, but PROP_FONT takes the document's
        // own font number, so the name leads from one to the other.
        return ApplyProperty(ioDocument, PROP_FONT,
                             ioDocument.GetFonts().GetFontNumber(*gSystem->GetFontNames().GetStringRef(action->value)));
    case xVergoAction::kNothing: break;
    }
    return kDone;
}

// ---- Asking ----

static void DescribeCommand(const xVergoCall& inCall, const VCommand* inCommand) {
    // Without a command, parameters 2 to 4 keep what Preset wrote for "-iit": 0, 0 and an empty
    // text.
    if (!inCommand) return;
    inCall.SetInteger(2, inCommand->GetValueLong());
    inCall.SetInteger(3, inCommand->GetState() > 0);
    inCall.SetText(4, inCommand->GetName());
}

static void DescribeFont(const xVergoCall& inCall, const xVergoDocument& inDocument, const VString& inFont,
                         const VCommand* inMenu) {
    // The font counts as checked when its number leads to a name, the property has one value
    // throughout the selection, and that name compares equal to the action's font. In a selection
    // of mixed fonts no font is checked.
    const xVergoEngine& text = inDocument.GetEngine();
    VStr<255> current;
    const bool isInstalled = inDocument.GetFonts().GetFontName(text.GetCurrentProperty(PROP_FONT), current);
    inCall.SetInteger(2, isInstalled && text.GetPropertyState(PROP_FONT) && current.CompareText(inFont) == 0);
    inCall.SetInteger(3, inMenu && inMenu->GetState() > 0);
    inCall.SetText(4, inFont);
}

static int32_t GetActionState(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    xVergoPlugIn* area = FindPlugIn(inCall);
    if (!area) return kDone;
    const auto action = FindAction(ioDocument, inCall.GetInteger(1));
    if (!action) return kNoSuchAction;
    // Values and states of the commands are read just below, so the update has to come before
    // them.
    area->UpdateCommands();
    if (action->kind == xVergoAction::kCommand) DescribeCommand(inCall, area->GetCommand(action->value));
    // A font action has no command of its own, so whether it is enabled is taken from the command
    // for fonts as a whole.
    if (action->kind == xVergoAction::kFont)
        DescribeFont(inCall, ioDocument, *gSystem->GetFontNames().GetStringRef(action->value),
                     area->GetCommand(xVergoCommandNumber::kFont));
    return kDone;
}

// ---- Allowing ----

static int32_t DisableAction(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    xVergoPlugIn* area = FindPlugIn(inCall);
    if (!area) return kDone;
    // One number can stand for a whole group of commands. When it stands for no group, it is
    // looked up as a single action.
    std::vector<int32_t> commands = GetActionGroup(inCall.GetInteger(1));
    if (commands.empty()) {
        const auto action = FindAction(ioDocument, inCall.GetInteger(1));
        // Single fonts can't be disabled and answer as unknown actions. Sizes, colors and style
        // sheets are accepted, but they add no command to the list, so the loop below does nothing
        // for them.
        if (!action || action->kind == xVergoAction::kFont) return kNoSuchAction;
        if (action->kind == xVergoAction::kCommand) commands.push_back(action->value);
    }
    // The host's flag means "disable" and the area's means "enabled", hence the negation.
    for (const int32_t command : commands) area->SetCommandEnabled(command, !inCall.GetFlag(2));
    return kDone;
}

static int32_t DisablePictureCommand(const xVergoCall& inCall, xVergoDocument&) {
    if (xVergoPlugIn* area = FindPlugIn(inCall))
        area->SetCommandEnabled(xVergoCommandNumber::kExpression, !inCall.GetFlag(1));
    return kDone;
}

static int32_t LockInterface(const xVergoCall& inCall, xVergoDocument&) {
    if (xVergoPlugIn* area = FindPlugIn(inCall)) area->SetAreaLocked(inCall.GetFlag(1));
    return kDone;
}

// The "-" in "-iit" skips parameter 1, which is input and must not be overwritten. Row 91 has no
// function, so its whole effect is the result 0 that Preset writes.
static constexpr xVergoCommand kActionRows[] = {
    {25, "", xVergoCommand::kArea, ExecuteAction},
    {42, "", xVergoCommand::kArea, LockInterface},
    {43, "", xVergoCommand::kArea, DisablePictureCommand},
    {44, "-iit", xVergoCommand::kArea, GetActionState},
    {53, "", xVergoCommand::kArea, DisableAction},
    {91, "=l", xVergoCommand::kNoArea}, // has meant nothing for long
};
constinit const std::span<const xVergoCommand> kActionCommands(kActionRows);
