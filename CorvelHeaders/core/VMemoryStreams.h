// Streams over memory: VHandleStream reads and writes a block and grows it, VPtrStream reads fixed memory.
#pragma once

#include "core/VMemoryMgr.h"
#include "core/VStream.h"

namespace oldpack {

class VHandleStream : public VStream {
public:
    // Works on the block that ioBlock names; makes one, and says which, when it names none. The block stays the
    // caller's, and must be left alone while the stream is open.
    explicit VHandleStream(VBlockID* ioBlock);
    ~VHandleStream() override;

    VResult DoOpenReading() override;
    VResult DoOpenWriting() override; // from the start; the old tail stays
    VResult DoCloseReading() override;
    VResult DoCloseWriting(bool inSetSize) override;
    VResult DoPutData(const void* inBytes, uint32_t inCount) override;
    VResult DoGetData(void* outBytes, uint32_t& ioCount) override;
    uint32_t DoGetSize() override { return fDataSize; }
    int64_t DoGetPos() override;
    VResult DoSetSize(uint32_t inSize) override;
    VResult DoSetPos(int64_t inPos) override;
    VResult DoMovePos(int64_t inOffset) override;
    uint32_t FindByte(uint8_t inValue) override;
    uint32_t FindWord(int16_t inValue) override;
    uint32_t FindLong(int32_t inValue) override;

protected:
    bool IsOpen() const { return fOpen; }
    bool IsWriting() const { return fWriting; }

    VBlockID fBlock = 0;

private:
    void Open(bool inWriting);
    VResult Close();
    void Unlock();
    bool Resize(uint64_t inSize);

    bool fOpen = false;
    bool fWriting = false;
    uint8_t* fData = nullptr; // locked while the stream is open
    uint32_t fPos = 0;
    uint32_t fDataSize = 0;
    uint32_t fCapacity = 0;
};

class VPtrStream : public VStream {
public:
    VPtrStream(const void* inData, uint32_t inSize) : fData(static_cast<const uint8_t*>(inData)), fSize(inSize) {}

    VResult DoOpenReading() override;
    VResult DoOpenWriting() override { return VE_FIXED_SIZE; }
    VResult DoCloseReading() override;
    VResult DoCloseWriting(bool) override { return VE_FIXED_SIZE; }
    VResult DoPutData(const void*, uint32_t) override { return VE_FIXED_SIZE; }
    VResult DoGetData(void* outBytes, uint32_t& ioCount) override;
    uint32_t DoGetSize() override { return fSize; }
    int64_t DoGetPos() override;
    VResult DoSetSize(uint32_t) override { return VE_FIXED_SIZE; }
    VResult DoSetPos(int64_t inPos) override;
    VResult DoMovePos(int64_t inOffset) override;
    uint32_t FindByte(uint8_t inValue) override;
    uint32_t FindWord(int16_t inValue) override;
    uint32_t FindLong(int32_t inValue) override;

private:
    bool fOpen = false;
    const uint8_t* fData;
    uint32_t fPos = 0;
    uint32_t fSize;
};

} // namespace oldpack
