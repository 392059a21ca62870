/*
 * Answers the host's events for areas that are only shown or printed and never take the focus.
 * Answers go back in the event record itself, in message or modifiers, depending on the event. The
 * printing class handles its own events first and leaves the rest to the output class.
 */
#include "host/VOutputPlugIn.h"

#include "graphics/VPainter.h"

namespace oldpack {

VOutputPlugIn::VOutputPlugIn(VAreaKind inKind, int32_t inRoutine, const QoAreaBlock& inBlock)
    : VFormArea(inKind, inRoutine, inBlock), fBounds(BoundsIn(inBlock)) {}

void VOutputPlugIn::Open(QoEventRecord& ioEvent) {
    InitArea(GetSavedData(ioEvent));
    // InitArea has taken the saved data before a bound document is opened.
    if (GetDocMgr().IsBound()) GetDocMgr().OpenDocument();
    ioEvent.modifiers = kQoReady;
}

void VOutputPlugIn::HandleAreaEvent(QoAreaBlock& ioBlock) {
    QoEventRecord& event = *ioBlock.event;
    switch (event.what) {
    case kQoInitArea:
    case kQoRestoreArea: return Open(event);
    case kQoCloseArea: return Close();
    case kQoCanTakeFocus: event.message = kQoCantTakeFocus; return;
    case kQoSave:
        if (GetDocMgr().IsBound()) GetDocMgr().SaveDocument(!event.message);
        return;
    case kQoDraw:
        // The bounds are taken anew at each drawing, as the area may have moved since it was made.
        fBounds = BoundsIn(ioBlock);
        if (const auto painter = NewPainter(ioBlock)) Draw(*painter);
        return;
    default: event.modifiers = kQoNotHandled;
    }
}

void VPrintingPlugIn::HandleAreaEvent(QoAreaBlock& ioBlock) {
    QoEventRecord& event = *ioBlock.event;
    switch (event.what) {
    case kQoBeginPrinting:
        fIsFirstSlice = true;
        event.message = BeginPrintArea() ? kQoPrints : 0;
        return;
    // Only the first question after kQoBeginPrinting passes true; the exchange makes the following
    // ones pass false.
    case kQoGetPrintHeight: event.message = GetPrintHeight(std::exchange(fIsFirstSlice, false)); return;
    case kQoPrint:
        if (const auto painter = NewPainter(ioBlock)) Print(*painter, BoundsIn(ioBlock).height);
        return;
    // Refused here, so that the base class doesn't draw it.
    case kQoDraw: event.modifiers = kQoNotHandled; return;
    default: VOutputPlugIn::HandleAreaEvent(ioBlock);
    }
}

} // namespace oldpack
