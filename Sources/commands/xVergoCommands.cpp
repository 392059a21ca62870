#include "commands/xVergoCommands.h"

#include "area/xVergoMain.h"
#include "area/xVergoPlugIn.h"
#include "text/xVergoResults.h"

#include <algorithm>
#include <exception>

const xVergoCommand* FindCommand(int32_t inNumber) {
    for (const std::span<const xVergoCommand> family :
         {kAreaCommands,   kTextCommands,     kFormatCommands,   kFontCommands,           kStyleSheetCommands,
          kObjectCommands, kViewCommands,     kOptionCommands,   kMethodCommands,         kDataCommands,
          kFileCommands,   kPropertyCommands, kPlaceCommands,    kComputedObjectCommands, kPagePictureCommands,
          kTabCommands,    kStyleCommands,    kExchangeCommands, kInfoCommands,           kDropCommands,
          kMenuCommands,   kActionCommands,   kPrintCommands}) {
        const auto command = std::ranges::find(family, inNumber, &xVergoCommand::number);
        if (command != family.end()) return &*command;
    }
    return nullptr;
}

xVergoPlugIn* FindPlugIn(const xVergoCall& inCall) {
    return dynamic_cast<xVergoPlugIn*>(inCall.GetPackage().FindArea(inCall.GetLong(0)));
}

int32_t SetProperties(xVergoDocument& ioDocument, std::span<const xVergoSetting> inSettings) {
    return Edit(ioDocument, [&](xVergoEngine& text) {
        const auto set = [&] {
            int32_t result = kDone;
            for (const auto& [id, value] : inSettings)
                if (!result) result = text.SetProperty(id, value);
            return result;
        };
        const auto isForTyping = [&](const xVergoSetting& setting) { return IsCharacterProperty(setting.id); };
        const bool changesText = text.HasRangeSelected() || !std::ranges::all_of(inSettings, isForTyping);
        return changesText ? text.WithUndo(kStyleAction, 0, set) : set();
    });
}

void xVergoMain::DoCommand(int32_t inNumber, void* const* inParams, void* outResult) {
    const xVergoCommand* command = FindCommand(inNumber);
    if (!command) return;
    const xVergoCall call(*this, inParams, outResult);
    call.Preset(command->outputs);
    const bool forAll = command->target == xVergoCommand::kAreaOrAll && call.GetLong(0) == 0;
    if (!forAll && command->target != xVergoCommand::kNoArea)
        RunOnArea(call.GetLong(0), [&](xVergoDocument& document) { return command->onArea(call, document); });
    else if (command->withoutArea)
        command->withoutArea(call);
}

static int32_t Run(const std::function<int32_t(xVergoDocument&)>& inCommand, xVergoDocument& ioDocument) try {
    return inCommand(ioDocument);
} catch (const std::exception&) {
    return kNoMemory;
}

void xVergoMain::RunOnArea(QoAreaRef inArea, const std::function<int32_t(xVergoDocument&)>& inCommand) {
    xVergoDocument* document = ResolveArea(inArea);
    if (!document) return;
    document->GetUndo().ClosePending(); // what a program does is no typing
    document->BeginCommand();
    const int32_t code = Run(inCommand, *document);
    fCurrentArea = inArea; // a method that ran meanwhile may have used commands itself
    SetError(code);
    document->EndCommand();
}
