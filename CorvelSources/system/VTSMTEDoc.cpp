/*
 * Switches the platform's text input on and off for a document, remembering in gActiveDocument
 * which one has it.
 */
#include "system/VTSMTEDoc.h"

#include "Platform/desktop/Events.h"

namespace oldpack {

static const VTSMTEDoc* gActiveDocument = nullptr;

void VTSMTEDoc::Activate() {
    platform::Desktop::Current().BeginTextInput(fUseInputWindow);
    gActiveDocument = this;
}

void VTSMTEDoc::Deactivate() {
    // A document that is no longer the active one must not end the input of its successor.
    if (gActiveDocument != this) return;
    platform::Desktop::Current().EndTextInput();
    gActiveDocument = nullptr;
}

void VTSMTEDoc::SetUseInputWindow(bool inUse, bool inApply) {
    fUseInputWindow = inUse;
    // Activating again passes the new setting on at once; otherwise it waits for the next
    // Activate.
    if (inApply && gActiveDocument == this) Activate();
}

} // namespace oldpack
