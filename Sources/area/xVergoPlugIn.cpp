#include "area/xVergoPlugIn.h"

#include "area/xVergoMain.h"
#include "commands/xVergoExecutor.h"
#include "document/xVergoDocumentFiles.h"
#include "system/VResourceFile.h"
#include "system/VSystem.h"
#include "text/xVergoResources.h"

using namespace oldpack;

xVergoPlugIn::xVergoPlugIn() : VArea(kOffscreenArea) {
    fCommandMgr.LoadCommands(*gPlugInResFile, int16_t(GetResourceBase() + 1));
}

static int32_t Found(xVergoDocument& ioDocument, bool inFound) {
    if (inFound)
        ioDocument.Redraw();
    else
        gSystem->Beep();
    return kDone;
}

int32_t xVergoPlugIn::ExecuteCommand(int32_t inCommand) {
    if (!fDocument.IsInCommand() && xVergoMain::Current().CallCommandMethod(GetRef(), inCommand)) return kDone;
    switch (inCommand) {
    case 102: OpenDocumentWithDialog(fDocument); return kDone;
    case 103: SaveDocument(fDocument); return kDone;
    case 104: SaveAsDialog(fDocument); return kDone;
    case 209: return Found(fDocument, FindNext(fDocument, fSearch));
    case 211: return Found(fDocument, Replace(fDocument, fSearch));
    case 212: return Found(fDocument, ReplaceAll(fDocument, fSearch) > 0);
    default: return ::ExecuteCommand(fDocument, inCommand);
    }
}

bool xVergoPlugIn::CallEventMethod(int32_t inEvent, int32_t inArgument) {
    return xVergoMain::Current().CallEventMethod(GetRef(), int16_t(inEvent), int16_t(inArgument));
}

void xVergoPlugIn::PageSetupChanged() {
    constexpr int32_t kPageSetupEvent = 8;
    CallEventMethod(kPageSetupEvent, 0);
}
