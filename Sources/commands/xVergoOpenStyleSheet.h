// The style sheet that a command reads or changes: its place in the list, from 1, is the first parameter behind the
// area.
#pragma once

#include "commands/xVergoCommandResults.h"
#include "commands/xVergoCommands.h"

class xVergoOpenStyleSheet : public xVergoStyleSheet {
public:
    xVergoOpenStyleSheet(const xVergoCall& inCall, xVergoDocument& ioDocument) : fDocument(ioDocument) {
        xVergoStyleSheets& sheets = ioDocument.GetStyleSheets();
        fIsLoaded = sheets.GetStyleSheetId(inCall.GetLong(1), fID) && sheets.LoadResource(fID, *this);
    }
    explicit operator bool() const { return fIsLoaded; }
    int16_t GetID() const { return fID; }

    // Text that uses it stays as it is until it is given the style sheet again.
    int32_t Store(const oldpack::VString* inNewName = nullptr) {
        if (!fDocument.GetStyleSheets().UpdateResource(*this, fID, inNewName)) return kNoSuchStyleSheet;
        fDocument.GetFiling().SetModified(true);
        return kDone;
    }

private:
    xVergoDocument& fDocument;
    int16_t fID = 0;
    bool fIsLoaded;
};
