// The commands of the host's language, in a table for each family. A command is one function.
//
// A command on an area is given its document, does its work and answers a code: 0, or why it could not. The frame
// around it finds the document, records the code and tells the host's error method. A command without an area, or one
// that was called for all areas, gets the call alone and records what it wants to.
#pragma once

#include "commands/xVergoCall.h"
#include "commands/xVergoHostFormats.h"
#include "document/xVergoGeometry.h"

class xVergoPlugIn;

struct xVergoCommand {
    enum Target : uint8_t { kArea, kAreaOrAll, kNoArea }; // "all" is what 0 stands for in place of an area

    int16_t number;
    const char* outputs = ""; // set before the area is looked for; see xVergoCall::Preset
    Target target = kArea;
    int32_t (*onArea)(const xVergoCall& inCall, xVergoDocument& ioDocument) = nullptr;
    void (*withoutArea)(const xVergoCall& inCall) = nullptr;
};

extern const std::span<const xVergoCommand> kAreaCommands, kTextCommands, kFormatCommands, kFontCommands,
    kStyleSheetCommands, kObjectCommands, kViewCommands, kOptionCommands, kMethodCommands, kDataCommands, kFileCommands,
    kPropertyCommands, kPlaceCommands, kComputedObjectCommands, kPagePictureCommands, kTabCommands, kStyleCommands,
    kExchangeCommands, kInfoCommands, kDropCommands, kInterfaceCommands, kActionCommands, kPrintCommands;

const xVergoCommand* FindCommand(int32_t inNumber); // null for a number that stands for nothing

xVergoPlugIn* FindPlugIn(const xVergoCall& inCall); // the area; null for one that only draws its document
