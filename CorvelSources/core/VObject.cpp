#include "core/VObject.h"

#include "core/VMemoryStreams.h"

namespace oldpack {

// The object's own failure counts before that of closing the stream.
static VResult ReadAll(VObject& ioObject, VStream& inStream, intptr_t inParam) {
    if (const VResult opened = inStream.DoOpenReading()) return opened;
    const VResult read = ioObject.ReadFromStream(inStream, inParam);
    const VResult closed = inStream.DoCloseReading();
    return read ? read : closed;
}

VResult VObject::ReadFromStream(VStream&, intptr_t) { return VE_NOT_IMPLEMENTED; }
VResult VObject::WriteToStream(VStream&, intptr_t) const { return VE_NOT_IMPLEMENTED; }

VResult VObject::LoadFromHandle(VBlockID inBlock, intptr_t inParam) {
    if (!inBlock) return VE_NOT_FOUND;
    VHandleStream stream(&inBlock);
    return ReadAll(*this, stream, inParam);
}

VResult VObject::LoadFromMemory(const void* inData, uint32_t inSize, intptr_t inParam) {
    VPtrStream stream(inData, inSize);
    return ReadAll(*this, stream, inParam);
}

VResult VObject::SaveToHandle(VBlockID& ioBlock, intptr_t inParam) const {
    VHandleStream stream(&ioBlock);
    if (const VResult opened = stream.DoOpenWriting()) return opened;
    const VResult written = WriteToStream(stream, inParam);
    const VResult closed = stream.DoCloseWriting(true);
    return written ? written : closed;
}

VResult VObject::QueryInfo(int32_t, int32_t, int32_t& outInfo) { return outInfo = 0; }

void IRefCountable::Release() {
    if (--fCount > 0) return;
    fCount++; // the destructor may retain and release once more
    delete this;
}

} // namespace oldpack
