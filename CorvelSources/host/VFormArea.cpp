/*
 * Holds what areas on a form have in common: where the area belongs, its name, its saved data and
 * the painter for a draw event. The constructor reads the place and the name from the first
 * event's block. GetDocMgr relies on both when it makes and binds the document manager at its
 * first use.
 */
#include "host/VFormArea.h"

#include "graphics/VPainter.h"
#include "host/VEngine.h"
#include "host/VPackage.h"

namespace oldpack {

VFormArea::VFormArea(VAreaKind inKind, int32_t inRoutine, const QoAreaBlock& inBlock) : VFormArea(inKind, inRoutine) {
    const QoEventRecord& event = *inBlock.event;
    fIsTiedToField = event.where.y == 0;
    fTable = int16_t(event.savedState ? event.savedState->table : event.when);
    // Without a table the area has neither page nor object name, and its document manager is bound
    // to table 0.
    if (fTable < 1) {
        fTable = 0;
        return;
    }
    fPage = int16_t(event.savedState ? event.savedState->page : event.where.x);
    if (!inBlock.name) return;
    VText name;
    VEngine::HostTextToString(*inBlock.name, name);
    VEngine::ParseVariableName(fObjectName, name, VEngine::kFromName);
}

VRect VFormArea::BoundsIn(const QoAreaBlock& inBlock) {
    const QoRect& r = *inBlock.bounds;
    // The block has edges, VRect has sizes: left 10, top 20, right 110, bottom 70 become a width
    // of 100 and a height of 50.
    return {r.left, r.top, r.right - r.left, r.bottom - r.top};
}

std::unique_ptr<VPainter> VFormArea::NewPainter(const QoAreaBlock& inBlock) {
    auto* port = static_cast<platform::Port*>(inBlock.port);
    if (!port) return nullptr;
    std::unique_ptr<VPainter> painter;
    switch (port->Kind()) {
    case platform::PortKind::kPicture: painter = std::make_unique<VPictureRecorder>(port); break;
    case platform::PortKind::kPrinter: painter = std::make_unique<VPrinterPainter>(port); break;
    default: painter = std::make_unique<VScreenPainter>(port);
    }
    painter->SetLook(gEngine->GetCurrentPort());
    // With the origin moved, areas draw from 0, 0 wherever they lie in the port.
    painter->PushOrigin(inBlock.bounds->left, inBlock.bounds->top);
    return painter;
}

int16_t VFormArea::GetInterfaceID() const { return int16_t(gPackage->GetResourceBaseID() + fRoutine); }

void VFormArea::GetAreaKindName(VString& outName) const {
    gPlugInResFile->GetString(outName, gPackage->GetResourceBaseID(), fRoutine);
    // The first character is the mark by which ReadDescription knows an area's routine; it isn't
    // part of the name.
    outName.Remove(1, 1);
}

std::span<const uint8_t> VFormArea::GetSavedData(const QoEventRecord& inEvent) {
    const QoHandle handle = inEvent.savedState ? inEvent.savedState->data : 0;
    const std::span<const uint8_t> data(platform::HandleData(handle), platform::HandleSize(handle));
    // The span points into the handle's memory and is no copy, so it must not outlive the handle.
    // Data that the document manager can't read count as none.
    return !data.empty() && GetDocMgr().CanRead(data) ? data : std::span<const uint8_t>();
}

VPlugInDocMgr& VFormArea::GetDocMgr() {
    if (!fDocMgr) {
        fDocMgr = CreateDocMgr();
        fDocMgr->Bind(fIsTiedToField ? fTable : int16_t(0), fObjectName);
    }
    return *fDocMgr;
}

} // namespace oldpack
