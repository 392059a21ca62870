#include "views/VDragDrop.h"

#include "host/VEngine.h"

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

VDragDropDragger::VDragDropDragger(int32_t inDrag)
    : fDrag(inDrag), fScrap(gEngine->GetDragScrap(inDrag)), fActions(uint8_t(gEngine->GetDragActions(inDrag))) {}

void VDragDropDragger::SetAction(VDragActions inAction) { gEngine->SetDragAction(fDrag, inAction); }

bool VDragDropDragger::IsAcceptedBy(const VDragDropProperties& inProperties) const {
    return fActions & inProperties.actions &&
           std::ranges::any_of(inProperties.flavours, [this](const VText& each) { return fScrap.HasFlavour(each); });
}

} // namespace oldpack
