// What the host tells an area.
#include "host/VEngine.h"
#include "host/VPlugIn.h"
#include "system/VSystem.h"

namespace oldpack {

void VPlugIn::Open(QoEventRecord& ioEvent) {
    const bool isRestored = ioEvent.what == kQoRestoreArea;
    const int32_t look = isRestored && ioEvent.savedState ? ioEvent.savedState->look - 1 : gEngine->GetCurrentPort();
    SetLookKind(int16_t(look));
    InitArea();
    if (isRestored) {
        ioEvent.modifiers = kQoReadyToLoad;
        return;
    }
    ActivateTree(true);
    LoadDocument();
    ScheduleRedraw();
}

void VPlugIn::LoadDocument() {
    if (GetDocMgr().IsBound()) GetDocMgr().OpenDocument();
}

// What is kept in a field was saved before.
void VPlugIn::RequestClose(QoEventRecord& ioEvent) {
    IdleTree(true);
    fFocusMgr.Deactivate();
    if (ioEvent.message != kQoMustClose && !GetDocMgr().IsBound() && !MayClose()) {
        ioEvent.message = kQoStays;
        return;
    }
    CloseArea();
    Close();
}

void VPlugIn::HandleIdle() {
    if (IsBelowMinimumSize()) return;
    if (IsWindowActive() && HasFocus()) fFocusMgr.EnsureFocus();
    IdleTree(false);
    if (!fRedrawTime || gSystem->GetTicks() < fRedrawTime) return;
    fRedrawTime = 0;
    if (HasFocus()) UpdateEditCommands(false);
    const VRegion region = std::exchange(fToRedraw, {});
    for (const platform::Rect& rect : region.ToPlatform().Rects()) InvalidateWindowRect(VRect(rect), false);
}

void VPlugIn::HandleActivation(QoEventRecord& ioEvent, bool inActive) {
    if (IsBelowMinimumSize()) {
        ioEvent.message = kQoNotHandled;
        return;
    }
    IdleTree(true);
    if (ioEvent.when == 1) ActivateTree(inActive);
    if (inActive && !HasFocus()) CanTakeFocus() ? GainFocus() : void(ioEvent.message = kQoNotHandled);
    if (!inActive) CanFocusLeave() ? LoseFocus(nullptr) : void(ioEvent.message = kQoKeepsFocus);
}

void VPlugIn::HandleAreaEvent(QoAreaBlock& ioBlock) {
    QoEventRecord& event = *ioBlock.event;
    switch (event.what) {
    case kQoIdle: return HandleIdle();
    case kQoInitArea:
    case kQoRestoreArea: return Open(event);
    case kQoCloseArea: return RequestClose(event);
    case kQoCanTakeFocus: event.message = CanTakeFocus() ? kQoTakesFocus : 0; return;
    case kQoActivate:
    case kQoDeactivate: return HandleActivation(event, event.what == kQoActivate);
    case kQoFocusChange:
        if (event.modifiers == 1) return GainFocus();
        CanFocusLeave() ? LoseFocus(nullptr) : void(event.message = kQoKeepsFocus);
        return;
    case kQoGetEditState: event.when = int32_t(GetEditState().commands); return;
    case kQoMarkModified: return fFocusMgr.MarkFocusModified();
    case kQoLoad:
        LoadDocument();
        event.modifiers = 1;
        return;
    case kQoReload:
        GetDocMgr().OpenDocument();
        event.modifiers = kQoReady;
        return;
    case kQoSave:
        if (GetDocMgr().IsBound()) GetDocMgr().SaveDocument();
        return;
    case kQoPageChange:
        if (fTable && fPage) SetVisible(fPage == int16_t(event.when));
        return;
    default: event.message = kQoNotHandled;
    }
}

} // namespace oldpack
