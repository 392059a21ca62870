/*
 * Leads a command number from the host to its table row and runs the function there. DoCommand
 * finds the row, presets what comes out, and then hands the work either to DoAreaCommand, which
 * supplies the document for onArea, or straight to withoutArea. An unknown number returns before
 * any parameter or the result is touched.
 */
#include "commands/xVergoCommands.h"

#include "area/xVergoMain.h"
#include "area/xVergoPlugIn.h"

#include <algorithm>

const xVergoCommand* FindCommand(int32_t inNumber) {
    for (const std::span<const xVergoCommand> family :
         {kAreaCommands,      kTextCommands,     kFormatCommands,   kFontCommands,           kStyleSheetCommands,
          kObjectCommands,    kViewCommands,     kOptionCommands,   kMethodCommands,         kDataCommands,
          kFileCommands,      kPropertyCommands, kPlaceCommands,    kComputedObjectCommands, kPagePictureCommands,
          kTabCommands,       kStyleCommands,    kExchangeCommands, kInfoCommands,           kDropCommands,
          kInterfaceCommands, kActionCommands,   kPrintCommands}) {
        // The first match wins, so a number used in two families would reach just the earlier one.
        // The pointer leads into a constant table and stays valid.
        const auto command = std::ranges::find(family, inNumber, &xVergoCommand::number);
        if (command != family.end()) return &*command;
    }
    return nullptr;
}

xVergoPlugIn* FindPlugIn(const xVergoCall& inCall) {
    return dynamic_cast<xVergoPlugIn*>(inCall.GetPackage().FindArea(inCall.GetLong(0)));
}

void xVergoMain::DoCommand(int32_t inNumber, void* const* inParams, void* outResult) {
    const xVergoCommand* command = FindCommand(inNumber);
    if (!command) return;
    const xVergoCall call(*this, inParams, outResult);
    call.Preset(command->outputs);
    // Parameter 0 is read as an area only for targets that have one there; for kNoArea it may hold
    // something else, such as data.
    const bool forAll = command->target == xVergoCommand::kAreaOrAll && call.GetLong(0) == 0;
    if (!forAll && command->target != xVergoCommand::kNoArea)
        DoAreaCommand(call.GetLong(0), [&](xVergoDocument& document) { return command->onArea(call, document); });
    else if (command->withoutArea)
        command->withoutArea(call);
}
