#include "core/VMemoryStreams.h"

#include "Platform/Bytes.h"

#include <algorithm>
#include <cstring>
#include <string_view>

namespace oldpack {

constexpr uint32_t kRoomToGrow = 1024;

static VResult Read(std::span<const uint8_t> inData, uint32_t& ioPos, void* outBytes, uint32_t& ioCount) {
    const uint32_t left = ioPos < inData.size() ? uint32_t(inData.size()) - ioPos : 0;
    const VResult result = ioCount > left ? VE_STREAM_EOF : VE_OK;
    ioCount = std::min(ioCount, left);
    VMemoryMgr::CopyBlock(inData.data() + ioPos, outBytes, ioCount);
    ioPos += ioCount;
    return result;
}

template <typename T>
static uint32_t Find(std::span<const uint8_t> inData, uint32_t inPos, T inValue) {
    char bytes[sizeof(T)];
    platform::PutBE(bytes, inValue);
    const std::string_view data(reinterpret_cast<const char*>(inData.data()), inData.size());
    return uint32_t(data.find({bytes, sizeof bytes}, inPos) + 1); // not found is the largest number of all
}

VHandleStream::VHandleStream(VBlockID* ioBlock) : fBlock(ioBlock ? *ioBlock : 0) {
    if (!fBlock) fBlock = gMemory->NewHandle();
    if (ioBlock) *ioBlock = fBlock;
    fDataSize = fCapacity = gMemory->GetHandleSize(fBlock);
}

VHandleStream::~VHandleStream() { Unlock(); }

void VHandleStream::Unlock() {
    if (fData) gMemory->UnlockHandle(fBlock);
    fData = nullptr;
}

void VHandleStream::Open(bool inWriting) {
    fOpen = true;
    fWriting = inWriting;
    fPos = 0;
    fDataSize = fCapacity = gMemory->GetHandleSize(fBlock);
    SetError(VE_OK);
}

VResult VHandleStream::DoOpenReading() {
    if (fOpen) return VE_IN_USE;
    if (!fBlock) return VE_NOT_FOUND;
    fData = static_cast<uint8_t*>(gMemory->LockHandle(fBlock));
    if (!fData) return SetError(VE_BLOCK_EMPTY);
    Open(false);
    return VE_OK;
}

VResult VHandleStream::DoOpenWriting() {
    if (fOpen) return VE_IN_USE;
    if (!fBlock) return VE_NOT_FOUND;
    if (gMemory->IsLocked(fBlock)) return VE_LOCKED;
    fData = static_cast<uint8_t*>(gMemory->LockHandle(fBlock)); // none while the block is empty
    Open(true);
    return VE_OK;
}

VResult VHandleStream::Close() {
    Unlock();
    fOpen = fWriting = false;
    fPos = fDataSize = fCapacity = 0;
    return std::exchange(fLastError, int16_t(VE_NOT_OPEN));
}

VResult VHandleStream::DoCloseReading() {
    if (!fOpen) return fLastError;
    return fWriting ? VResult(VE_WRITING) : Close();
}

VResult VHandleStream::DoCloseWriting(bool inSetSize) {
    if (!fOpen) return fLastError;
    if (!fWriting) return VE_NOT_WRITING;
    Unlock();
    if (inSetSize && !gMemory->SetHandleSize(fBlock, fDataSize) && !fLastError) SetError(VE_FULL);
    return Close();
}

bool VHandleStream::Resize(uint64_t inSize) {
    Unlock();
    const bool resized = inSize <= UINT32_MAX && gMemory->SetHandleSize(fBlock, uint32_t(inSize));
    fData = static_cast<uint8_t*>(gMemory->LockHandle(fBlock));
    fCapacity = gMemory->GetHandleSize(fBlock);
    if (!resized) SetError(VE_FULL);
    return resized;
}

VResult VHandleStream::DoPutData(const void* inBytes, uint32_t inCount) {
    if (fLastError) return fLastError;
    if (!fWriting) return VE_NOT_WRITING;
    if (!inCount) return VE_OK;
    const uint64_t end = uint64_t(fPos) + inCount;
    if (end > fCapacity && !Resize(end + kRoomToGrow)) return fLastError;
    if (fPos > fDataSize) std::memset(fData + fDataSize, 0, fPos - fDataSize); // a jump past the end leaves zeros
    VMemoryMgr::CopyBlock(inBytes, fData + fPos, inCount);
    fPos = uint32_t(end);
    fDataSize = std::max(fDataSize, fPos);
    return VE_OK;
}

VResult VHandleStream::DoGetData(void* outBytes, uint32_t& ioCount) {
    if (!fLastError && !fWriting) return SetError(Read({fData, fDataSize}, fPos, outBytes, ioCount));
    ioCount = 0;
    return fLastError ? VResult(fLastError) : VResult(VE_WRITING);
}

int64_t VHandleStream::DoGetPos() { return VCHECK(fOpen) ? int64_t(fPos) : -1; }

VResult VHandleStream::DoSetSize(uint32_t inSize) {
    if (fLastError || !fWriting) return VE_NOT_WRITING;
    if (Resize(inSize)) fDataSize = std::min(fDataSize, inSize);
    return fLastError;
}

VResult VHandleStream::DoSetPos(int64_t inPos) {
    if (fLastError >= VE_NOT_OPEN) return fLastError;
    if (inPos < 0 || inPos > UINT32_MAX) return SetError(VE_STREAM_EOF);
    fPos = uint32_t(inPos);
    return SetError(VE_OK);
}

VResult VHandleStream::DoMovePos(int64_t inOffset) { return DoSetPos(fPos + inOffset); }

uint32_t VHandleStream::FindByte(uint8_t inValue) { return fLastError ? 0 : Find({fData, fDataSize}, fPos, inValue); }
uint32_t VHandleStream::FindWord(int16_t inValue) { return fLastError ? 0 : Find({fData, fDataSize}, fPos, inValue); }
uint32_t VHandleStream::FindLong(int32_t inValue) { return fLastError ? 0 : Find({fData, fDataSize}, fPos, inValue); }

VResult VPtrStream::DoOpenReading() {
    if (fOpen) return VE_IN_USE;
    fOpen = true;
    fPos = 0;
    return SetError(VE_OK);
}

VResult VPtrStream::DoCloseReading() {
    if (!fOpen) return fLastError;
    fOpen = false;
    const VResult error = std::exchange(fLastError, int16_t(VE_NOT_OPEN));
    return error < VE_NOT_OPEN ? VE_OK : error; // having met the end is no failure here
}

VResult VPtrStream::DoGetData(void* outBytes, uint32_t& ioCount) {
    if (fLastError <= 0) return SetError(Read({fData, fSize}, fPos, outBytes, ioCount));
    ioCount = 0;
    return fLastError;
}

int64_t VPtrStream::DoGetPos() { return fOpen && fLastError < VE_NOT_OPEN ? int64_t(fPos) : -1; }

VResult VPtrStream::DoSetPos(int64_t inPos) {
    if (fLastError >= VE_NOT_OPEN) return fLastError;
    if (inPos < 0 || inPos > UINT32_MAX) return SetError(VE_STREAM_EOF);
    fPos = uint32_t(inPos);
    return SetError(fPos > fSize ? VE_STREAM_EOF : VE_OK);
}

VResult VPtrStream::DoMovePos(int64_t inOffset) { return DoSetPos(fPos + inOffset); }

uint32_t VPtrStream::FindByte(uint8_t inValue) { return fLastError ? 0 : Find({fData, fSize}, fPos, inValue); }
uint32_t VPtrStream::FindWord(int16_t inValue) { return fLastError ? 0 : Find({fData, fSize}, fPos, inValue); }
uint32_t VPtrStream::FindLong(int32_t inValue) { return fLastError ? 0 : Find({fData, fSize}, fPos, inValue); }

} // namespace oldpack
