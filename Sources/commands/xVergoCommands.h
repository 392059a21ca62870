// The commands of the host's language, in a table for each family. A command is one function.
//
// A command on an area is given its document, does its work and answers a code: 0, or why it could not. The frame
// around it finds the document, records the code and tells the host's error method. A command without an area, or one
// that was called for all areas, gets the call alone and records what it wants to.
#pragma once

#include "commands/xVergoCall.h"
#include "commands/xVergoHostFormats.h"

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
    kExchangeCommands, kInfoCommands, kDropCommands, kMenuCommands, kActionCommands, kPrintCommands;

const xVergoCommand* FindCommand(int32_t inNumber); // null for a number that stands for nothing

xVergoPlugIn* FindPlugIn(const xVergoCall& inCall); // the area; null for one that only draws its document

// Changes the current text of a document and shows it.
template <typename Operation>
int32_t Edit(xVergoDocument& ioDocument, Operation inOperation) {
    int32_t result;
    {
        const xVergoUpdate update(ioDocument);
        result = inOperation(ioDocument.GetEngine());
    }
    ioDocument.Redraw();
    return result;
}

// Shows anew what is no text: pages, and the pictures on them.
inline void RedrawAll(xVergoDocument& ioDocument) {
    ioDocument.InvalidateViews();
    ioDocument.Redraw();
}

inline void StyleSheetsChanged(xVergoDocument& ioDocument) {
    ioDocument.SetModified(true);
    if (ioDocument.GetOwner()) ioDocument.GetOwner()->StyleSheetsChanged();
}

// The caret follows the selection only when somebody wants to know.
inline const xVergoDocument::CaretPosition& PlaceCaret(xVergoDocument& ioDocument) {
    ioDocument.UpdateCaret(false);
    return ioDocument.GetCaretPosition();
}

int32_t DeleteSelection(xVergoDocument& ioDocument); // a picture on a page, or text

// Formats the selection in one step, or not at all.
int32_t SetProperties(xVergoDocument& ioDocument, std::span<const xVergoSetting> inSettings);
