/*
 * Moves tagged parts of a document between streams, memory and resources. WriteChunk lets its
 * caller write to a block in memory and stores the bytes as a resource; ReadChunk hands the bytes
 * of a resource to its caller as a stream. The tag has to be read before the numbers behind it,
 * because it decides their byte order.
 */
#include "text/xVergoChunks.h"

#include "core/VMemoryStreams.h"
#include "system/VResourceFile.h"

using namespace oldpack;

bool ReadTag(VStream& ioStream, VCode inTag) {
    const auto tag = VCode(ioStream.GetLong());
    if (tag == inTag) return true;
    if (tag != __builtin_bswap32(inTag)) return false;
    // The tag came out backwards, as 0x44434241 for 0x41424344, so the stream is turned to the
    // order that it didn't have, and stays so for what follows.
    ioStream.SetByteOrders(ioStream.NeedsSwap() ? kBigEndian : kLittleEndian, kBigEndian);
    return true;
}

bool ReadTag(VStream& ioStream, VCode inTag, xVergoByteOrder& outOrder) {
    const bool found = ReadTag(ioStream, inTag);
    // With another tag this is the order that the stream had before.
    outOrder = ioStream.NeedsSwap() ? xVergoByteOrder::kLittle : xVergoByteOrder::kBig;
    return found;
}

bool ReadHead(VStream& ioStream, VCode inTag, VCode inVersion) {
    return ReadTag(ioStream, inTag) && VCode(ioStream.GetLong()) == inVersion;
}

void WriteHead(VStream& ioStream, VCode inTag, VCode inVersion) {
    ioStream.PutLong(int32_t(inTag));
    ioStream.PutLong(int32_t(inVersion));
}

std::vector<uint8_t> WriteToMemory(const std::function<void(VStream&)>& inWrite) {
    VBlockID block = 0;
    VHandleStream stream(&block);
    std::vector<uint8_t> bytes;
    if (stream.DoOpenWriting() == VE_OK) {
        inWrite(stream);
        if (stream.DoCloseWriting(true) == VE_OK) {
            // The lock has to end before the block is disposed of, hence the inner scope.
            const VBlockLock lock(block);
            bytes.assign(lock.Bytes().begin(), lock.Bytes().end());
        }
    }
    gMemory->DisposeHandle(block);
    return bytes;
}

bool ReadFromMemory(std::span<const uint8_t> inBytes, const std::function<bool(VStream&)>& inRead) {
    if (inBytes.size() > UINT32_MAX) return false;
    VPtrStream stream(inBytes.data(), uint32_t(inBytes.size()));
    return stream.DoOpenReading() == VE_OK && inRead(stream);
}

static bool PutResource(VResourceFile& ioContainer, VCode inType, int16_t inID, std::span<const uint8_t> inBytes) {
    const auto size = uint32_t(inBytes.size());
    const VBlockID resource = ioContainer.GetResource(inType, inID);
    if (!resource) return ioContainer.AddResource(inType, inID, nullptr, inBytes.data(), size) == inID;
    // The address is asked for after the resizing, when there is room for the new data; the handle
    // is released whether or not that worked.
    const bool resized = ioContainer.SetResourceSize(resource, size);
    if (resized) {
        VMemoryMgr::CopyBlock(inBytes.data(), ioContainer.LoadResource(resource), size);
        ioContainer.UnlockResource(resource);
        ioContainer.WriteResource(resource);
    }
    ioContainer.ReleaseResourceHandle(resource);
    return resized;
}

bool WriteChunk(VResourceFile& ioContainer, VCode inType, int16_t inID, const std::function<void(VStream&)>& inWrite) {
    const std::vector<uint8_t> bytes = WriteToMemory(inWrite);
    // Nothing written counts as a failure, and leaves a resource that is already there as it was.
    return !bytes.empty() && PutResource(ioContainer, inType, inID, bytes);
}

bool ReadChunk(VResourceFile& inContainer, VCode inType, int16_t inID, const std::function<bool(VStream&)>& inRead) {
    const StResource resource(inContainer, inType, inID);
    return resource && ReadFromMemory(resource.Bytes(), inRead);
}
