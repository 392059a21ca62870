// Menu and tool bar commands, run and looked at by host programs.
#include "commands/xVergoCommandResults.h"
#include "commands/xVergoCommands.h"

#include "area/xVergoMain.h"
#include "area/xVergoPlugIn.h"

#include <algorithm>

using namespace oldpack;

// What asks people, shows them something or follows the marks of their menus.
static bool IsForPeople(int32_t inCommand) {
    using N = xVergoCommandNumber;
    // Both ends belong to a range, and a pair of equal numbers is a single command. The ranges
    // rest on the order of the command numbers, so a new number between two ends is taken in as
    // well.
    static constexpr std::pair<int32_t, int32_t> ranges[] = {
        {N::kAbout, N::kExpandWindow},
        {N::kOpen, N::kZoom},
        {N::kFind, N::kReplaceAll},
        {N::kMenuBar, N::kStatusBar},
        {N::kToolBars, N::kHideToolBar4},
        {N::kInsertDateTime, N::kInsertPageNumber},
        {N::kExpression, N::kSpecialCharacter},
        {N::kHyperlink, N::kHTMLExpression},
        {N::kBold, N::kSmallCapitals},
        {N::kUnderlined, N::kUnderlined},
        {N::kOtherSpacing, N::kOtherSpacing},
        {N::kFontDialog, N::kStatistics},
        {N::kSpelling, N::kGoToPage},
        {N::kStyleSheet, N::kBottomBorders},
        {N::kBullets, N::kBullets},
        {N::kBorderAbove, N::kBorderBelow},
        {N::kOtherBullet, N::kBarTab},
    };
    return std::ranges::any_of(
        ranges, [&](const auto& range) { return inCommand >= range.first && inCommand <= range.second; });
}

static int32_t ExecuteMenuCommand(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    // An area runs any command itself. Without one, commands for people do nothing and count as
    // done, and the rest work on the document alone.
    if (xVergoPlugIn* area = FindPlugIn(inCall)) return area->ExecuteCommand(inCall.GetLong(1));
    if (IsForPeople(inCall.GetLong(1))) return kDone; // the area only shows its document
    // Made anew for each call, so nothing of a search carries over to the next command.
    xVergoFindReplace search;
    return RunMenuCommand({ioDocument, search}, inCall.GetLong(1));
}

static int32_t EnableMenuCommand(const xVergoCall& inCall, xVergoDocument&) {
    // Parameter 2 says whether to disable, hence the negation. Without an area nothing happens.
    if (xVergoPlugIn* area = FindPlugIn(inCall)) area->SetCommandEnabled(inCall.GetLong(1), !inCall.GetFlag(2));
    return kDone;
}

static int32_t GetMenuCommandInfo(const xVergoCall& inCall, xVergoDocument&) {
    xVergoPlugIn* area = FindPlugIn(inCall);
    if (!area) return kDone;
    // Brings the commands up to date before one is looked at, as its value and state would
    // otherwise be those of the last update.
    area->UpdateCommands();
    const VCommand* command = area->GetCommandMgr().FindCommand(inCall.GetLong(1));
    // For an unknown number, as without an area, parameters 2 to 5 stay untouched and the call
    // still counts as done.
    if (!command) return kDone;
    VText text;
    command->GetValueString(text);
    inCall.SetLong(2, command->GetValueLong());
    inCall.SetText(3, text);
    inCall.SetText(4, command->GetName());
    // Only a state above 0 is answered as 1; 0 and negative ones give 0.
    inCall.SetInteger(5, command->GetState() > 0);
    return kDone;
}

// The call with a document alone picks the overload for editing, not this function again.
static int32_t DeleteSelection(const xVergoCall&, xVergoDocument& ioDocument) { return DeleteSelection(ioDocument); }

// The dash in the letters holds the place of parameter 1, the command's number, which
// GetMenuCommandInfo only reads.
static constexpr xVergoCommand kInterfaceRows[] = {
    {113, "", xVergoCommand::kArea, ExecuteMenuCommand},
    {114, "", xVergoCommand::kArea, EnableMenuCommand},
    {115, "-ltti", xVergoCommand::kArea, GetMenuCommandInfo},
    {162, "", xVergoCommand::kArea, DeleteSelection},
};
constinit const std::span<const xVergoCommand> kInterfaceCommands(kInterfaceRows);
