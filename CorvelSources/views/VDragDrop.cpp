/*
 * Connects frames with the host's drags. The scrap and the allowed actions are reached through
 * gEngine by number, with four-character codes turned into names first. VDropTracker finds the
 * frame under the mouse on each move and remembers it, so that it can send DragLeft before another
 * frame takes over or the drop is delivered.
 */
#include "views/VDragDrop.h"

#include "host/VEngine.h"
#include "system/VSystem.h"

#include <algorithm>

namespace oldpack {

static VStr<4> NameOf(VCode inType) {
    VStr<4> name;
    name.FromFourCharCode(inType);
    return name;
}

bool VDragScrap::HasFlavour(const VString& inName) const { return gEngine->HasScrapFlavour(fScrap, inName); }

VBlockID VDragScrap::GetFlavourData(const VString& inName) const {
    return gEngine->GetScrapFlavourData(fScrap, inName);
}

bool VDragScrap::PutFlavourData(const VString& inName, const void* inData, uint32_t inSize) {
    return gEngine->PutScrapFlavourData(fScrap, inName, inData, inSize);
}

bool VDragScrap::HasFlavor(VCode inType) { return HasFlavour(NameOf(inType)); }
VBlockID VDragScrap::GetFlavorData(VCode inType) { return GetFlavourData(NameOf(inType)); }
uint32_t VDragScrap::GetFlavorSize(VCode inType) { return gEngine->GetScrapFlavourSize(fScrap, NameOf(inType)); }
bool VDragScrap::PutFlavor(VCode inType, const void* inData, uint32_t inSize) {
    return PutFlavourData(NameOf(inType), inData, inSize);
}

bool VDragScrap::PromiseFlavors(std::span<const VCode> inTypes, Writer inWrite) {
    // Stops at the first type the host refuses; the ones before it are not taken back here.
    return std::ranges::all_of(inTypes,
                               [&](VCode type) { return gEngine->PromiseScrapFlavour(fScrap, NameOf(type), inWrite); });
}

VDragDropDragger::VDragDropDragger(int32_t inDrag)
    : fDrag(inDrag), fScrap(gEngine->GetDragScrap(inDrag)), fActions(uint8_t(gEngine->GetDragActions(inDrag))) {}

void VDragDropDragger::SetAction(VDragActions inAction) { gEngine->SetDragAction(fDrag, inAction); }

VDragActions VDragDropDragger::ChooseAction() {
    const bool asksForCopy = gSystem->IsOptionKeyDown() || gSystem->IsCommandKeyDown();
    // A move is the default where it is allowed. Option or Command turns it into a copy, but only
    // if the drag allows copying too.
    const bool moves = fActions & kMoveAction && !(asksForCopy && fActions & kCopyAction);
    const VDragActions action = moves ? kMoveAction : kCopyAction;
    SetAction(action);
    return action;
}

bool VDragDropProperties::CanAccept(const VDragDropDragger& inDrag) const {
    const auto isOffered = [&](const VText& flavour) { return inDrag.GetDragScrap().HasFlavour(flavour); };
    return inDrag.GetActions() & actions && std::ranges::any_of(flavours, isOffered);
}

// ---- On its way ----

static VPoint In(const VFrame& inFrame, const VFrame& inRoot, const VPoint& inPoint) {
    // The point is relative to the root, so the root's origin makes it a window point before the
    // target converts it.
    return inFrame.FromWindow({inPoint.x + inRoot.GetOrigin().x, inPoint.y + inRoot.GetOrigin().y});
}

bool VDropTracker::Move(VFrame& ioRoot, VDragDropDragger& ioDrag, const VPoint& inPoint) {
    VFrame* const target = ioRoot.FindDropTarget(ioDrag, inPoint);
    // The old frame must hear DragLeft before fOver is replaced.
    if (target != fOver.Get()) Leave();
    if (!target) return false;
    fOver = VFrameRef(*target);
    target->DragOver(ioDrag, In(*target, ioRoot, inPoint));
    return true;
}

void VDropTracker::Leave() {
    // Emptied before the call, so a DragLeft that leads back here finds nothing left to leave.
    if (VFrame* left = std::exchange(fOver, {}).Get()) left->DragLeft();
}

void VDropTracker::Drop(VFrame& ioRoot, VDragDropDragger& ioDrag, const VPoint& inPoint) {
    VFrame* const target = ioRoot.FindDropTarget(ioDrag, inPoint);
    // A tracked target ends its drag feedback before it receives the data.
    Leave();
    if (target) target->ReceiveDrop(ioDrag, In(*target, ioRoot, inPoint));
}

} // namespace oldpack
