// Pictures, BLOBs, scraps and drags of the host.
#include "HostCalls.h"
#include "core/VArrays.h"
#include "core/VMemoryMgr.h"
#include "graphics/VPicture.h"

namespace oldpack {

static QoCallBlock DataBlock(const void* inData, uint32_t inSize, QoPicture inObject = 0) {
    QoCallBlock block;
    block.object = inObject;
    block.pointer = const_cast<void*>(inData);
    block.param1 = int32_t(inSize);
    return block;
}

static QoCallBlock ObjectBlock(QoPicture inObject) {
    QoCallBlock block;
    block.object = inObject;
    return block;
}

// ---- Pictures ----

QoPicture VEngine::NewHostPicture(const void* inData, uint32_t inSize) {
    return Ask(kQoNewPicture, DataBlock(inData, inSize)).object;
}

QoPicture VEngine::CopyHostPicture(QoPicture inPicture) {
    const QoCallBlock answer = Ask(kQoCopyPicture, ObjectBlock(inPicture));
    return answer.error ? 0 : answer.object;
}

void VEngine::ReleaseHostPicture(QoPicture inPicture) { Ask(kQoReleasePicture, ObjectBlock(inPicture)); }

platform::Buffer VEngine::GetHostPictureData(QoPicture inPicture) {
    return platform::TakeBuffer(Ask(kQoGetPictureData, ObjectBlock(inPicture)).handle);
}

void VEngine::SetHostPictureData(QoPicture inPicture, const void* inData, uint32_t inSize) {
    Ask(kQoSetPictureData, DataBlock(inData, inSize, inPicture));
}

int32_t VEngine::GetHostPictureWidth(QoPicture inPicture) {
    return Ask(kQoGetPictureSize, ObjectBlock(inPicture)).param1;
}

int32_t VEngine::GetHostPictureHeight(QoPicture inPicture) {
    return Ask(kQoGetPictureSize, ObjectBlock(inPicture)).param2;
}

void VEngine::DrawHostPicture(QoPicture inPicture, platform::Port& ioPort, const platform::Rect& inTo) {
    QoCallBlock block = ObjectBlock(inPicture);
    block.pointer = &ioPort;
    block.param1 = inTo.left;
    block.param2 = inTo.top;
    block.param3 = inTo.Width();
    block.param4 = inTo.Height();
    Ask(kQoDrawPicture, block);
}

platform::Buffer VEngine::ExportHostPicture(QoPicture inPicture, VString& outFormat) {
    const QoCallBlock answer = Ask(kQoExportPicture, ObjectBlock(inPicture));
    outFormat.FromUniChars(answer.text, 0, int32_t(std::char_traits<char16_t>::length(answer.text)));
    return platform::TakeBuffer(answer.handle);
}

QoPicture VEngine::PictureToHost(const VValue* inPicture) {
    const auto* image = dynamic_cast<const VImageData*>(inPicture);
    if (!image) return 0;
    if (const auto* hosts = dynamic_cast<const CRVL_VPictureData*>(image)) return CopyHostPicture(hosts->GetPicture());
    const platform::PictureData picture = image->ToPict();
    return picture.empty() ? 0 : NewHostPicture(picture.data(), uint32_t(picture.size()));
}

QoPicture VEngine::MakeHostPicture(VImageData& ioPicture) {
    if (auto* hosts = dynamic_cast<CRVL_VPictureData*>(&ioPicture)) return hosts->DetachData();
    return PictureToHost(&ioPicture);
}

static std::unique_ptr<VImageData> OverHostPicture(QoPicture inPicture) {
    return inPicture ? std::make_unique<CRVL_VPictureData>(inPicture) : nullptr;
}

std::unique_ptr<VImageData> VEngine::GetPictureParameter(void* const* inParams, int32_t inIndex) {
    const QoPicture picture = *static_cast<const QoPicture*>(inParams[inIndex]);
    return picture ? OverHostPicture(CopyHostPicture(picture)) : nullptr;
}

std::unique_ptr<VImageData> VEngine::GetHostScrapPicture() { return OverHostPicture(Ask(kQoGetScrapPicture).object); }

bool VEngine::PutPictureInHostScrap(const VImageData& inPicture) {
    const auto* hosts = dynamic_cast<const CRVL_VPictureData*>(&inPicture);
    return hosts && !Ask(kQoPutPictureInScrap, ObjectBlock(hosts->GetPicture())).error;
}

// ---- Other data ----

void VEngine::SetBlobData(QoPicture inObject, const void* inData, uint32_t inSize) {
    Ask(kQoSetAttachedData, DataBlock(inData, inSize, inObject));
}

platform::Buffer VEngine::GetBlobData(QoPicture inObject) {
    return platform::TakeBuffer(Ask(kQoGetAttachedData, ObjectBlock(inObject)).handle);
}

platform::Buffer VEngine::GetParameterData(void* const* inParams, int32_t inIndex) {
    const QoPicture object = *static_cast<const QoPicture*>(inParams[inIndex]);
    return platform::TakeBuffer(Ask(kQoGetObjectData, ObjectBlock(object)).handle);
}

// ---- Drags and scraps ----

static QoCallBlock DragBlock(int32_t inDrag) {
    QoCallBlock block;
    block.object2 = inDrag;
    return block;
}

static QoCallBlock FlavourBlock(int32_t inScrap, const VString& inFlavour) {
    QoCallBlock block = NamedBlock(inFlavour);
    block.object2 = inScrap;
    return block;
}

int32_t VEngine::RunDrag(QoAreaRef inArea, int32_t inActions, platform::Port* inPicture) {
    return Ask(kQoRunDrag, {.pointer = inPicture, .param1 = inArea, .param2 = inActions}).param3;
}

int32_t VEngine::GetDragScrap(int32_t inDrag) {
    const QoCallBlock answer = Ask(kQoGetDragScrap, DragBlock(inDrag));
    return answer.error ? 0 : answer.object3;
}

int32_t VEngine::GetDragActions(int32_t inDrag) {
    const QoCallBlock answer = Ask(kQoGetDragActions, DragBlock(inDrag));
    return answer.error ? 0 : answer.param2;
}

bool VEngine::SetDragAction(int32_t inDrag, int32_t inAction) {
    QoCallBlock block = DragBlock(inDrag);
    block.param2 = inAction;
    return !Ask(kQoSetDragAction, block).error;
}

bool VEngine::HasScrapFlavour(int32_t inScrap, const VString& inFlavour) {
    return Ask(kQoHasFlavour, FlavourBlock(inScrap, inFlavour)).param2 > 0;
}

VBlockID VEngine::GetScrapFlavourData(int32_t inScrap, const VString& inFlavour) {
    const QoHandle data = Ask(kQoGetFlavourData, FlavourBlock(inScrap, inFlavour)).handle;
    return data ? gMemory->AttachHandle(data) : 0;
}

uint32_t VEngine::GetScrapFlavourSize(int32_t inScrap, const VString& inFlavour) {
    return uint32_t(std::max(Ask(kQoGetFlavourSize, FlavourBlock(inScrap, inFlavour)).param2, 0));
}

bool VEngine::CanAreaAcceptDrag(QoAreaRef inArea, int32_t inDrag) {
    return Ask(kQoCanAcceptDrag, {.param1 = inArea, .param2 = inDrag}).param3 > 0;
}

bool VEngine::SetAreaMarkers(QoAreaRef inArea, int32_t inList, const VArrayString& inMarkers) {
    HostValue markers{.type = kHostStringArray};
    ValueToHost(inMarkers, markers);
    const bool isTaken = !Ask(kQoSetAreaMarkers, {.value = &markers, .param1 = inArea, .param2 = inList}).error;
    ReleaseHostValue(markers);
    return isTaken;
}

bool VEngine::SetAreaOption(QoAreaRef inArea, int32_t inOption) {
    return !Ask(kQoSetAreaOption, {.param1 = inArea, .param2 = inOption}).error;
}

bool VEngine::PromiseScrapFlavour(int32_t inScrap, const VString& inFlavour,
                                  platform::OfferedFlavours::Writer inWrite) {
    QoCallBlock block = FlavourBlock(inScrap, inFlavour);
    block.pointer = &inWrite;
    return !Ask(kQoPromiseFlavour, block).error;
}

bool VEngine::PutScrapFlavourData(int32_t inScrap, const VString& inFlavour, const void* inData, uint32_t inSize) {
    QoCallBlock block = FlavourBlock(inScrap, inFlavour);
    block.pointer = const_cast<void*>(inData);
    block.param2 = int32_t(inSize);
    return !Ask(kQoPutFlavourData, block).error;
}

} // namespace oldpack
