// Variable-size data live in blocks that are named by id and locked for the time of an access. VMemoryMgr is the
// interface, VMemoryMgr_Slot the one implementation, gMemory its one instance.
#pragma once

#include "Platform/Memory.h"
#include "core/VObject.h"

#include <span>
#include <vector>

namespace oldpack {

// Every operation that is given an id records VE_BAD_BLOCK and answers 0, false or null when the id names no block.
class VMemoryMgr {
public:
    virtual ~VMemoryMgr() = default;

    virtual VBlockID NewHandle() = 0;
    virtual VBlockID NewHandleFromData(const void* inData, uint32_t inSize) = 0;
    virtual VBlockID DuplicateHandle(VBlockID inBlock) = 0;
    // A block with a granule grows and shrinks in steps of that many bytes.
    virtual VBlockID NewHandle(uint32_t inSize, uint16_t inGranule) = 0;
    virtual VBlockID NewClearedHandle(uint32_t inSize, uint16_t inGranule) = 0;
    virtual void DisposeHandle(VBlockID inBlock) = 0;

    // Locks nest. An empty block can't be locked: null, and there is nothing to unlock.
    virtual void* LockHandle(VBlockID inBlock) = 0;
    virtual void UnlockHandle(VBlockID inBlock) = 0;
    virtual uint32_t GetHandleSize(VBlockID inBlock) = 0;
    virtual bool SetHandleSize(VBlockID inBlock, uint32_t inSize) = 0; // not while it is locked
    virtual bool SetHandleSizeClear(VBlockID inBlock, uint32_t inSize) = 0;
    virtual bool IsLocked(VBlockID inBlock) = 0;

    // Blocks become the platform's handles, and the other way round, without a copy.
    virtual platform::Handle DetachHandle(VBlockID inBlock) = 0;
    virtual VBlockID AttachHandle(platform::Handle inHandle) = 0;

    virtual void* NewPtrFromHandle(VBlockID inBlock) = 0;
    virtual void* NewPtr(uint32_t inSize) = 0;
    virtual void* NewPtrClear(uint32_t inSize) = 0;
    virtual void DisposePtr(void* inPointer) = 0;
    virtual uint64_t FreeMem() = 0;

    VResult GetLastError() const { return fLastError; } // of the operation just before
    static void FillBlock(void* outData, size_t inSize, uint8_t inByte);
    static void CopyBlock(const void* inSource, void* outDest, int64_t inSize); // the two may overlap

protected:
    VResult fLastError = VE_OK;
};

class VMemoryMgr_Slot : public VMemoryMgr {
public:
    VBlockID NewHandle() override { return NewHandle(0, 0); }
    VBlockID NewHandleFromData(const void* inData, uint32_t inSize) override;
    VBlockID DuplicateHandle(VBlockID inBlock) override;
    VBlockID NewHandle(uint32_t inSize, uint16_t inGranule) override;
    VBlockID NewClearedHandle(uint32_t inSize, uint16_t inGranule) override;
    void DisposeHandle(VBlockID inBlock) override;
    void* LockHandle(VBlockID inBlock) override;
    void UnlockHandle(VBlockID inBlock) override;
    uint32_t GetHandleSize(VBlockID inBlock) override;
    bool SetHandleSize(VBlockID inBlock, uint32_t inSize) override;
    bool SetHandleSizeClear(VBlockID inBlock, uint32_t inSize) override;
    bool IsLocked(VBlockID inBlock) override;
    platform::Handle DetachHandle(VBlockID inBlock) override;
    VBlockID AttachHandle(platform::Handle inHandle) override;
    void* NewPtrFromHandle(VBlockID inBlock) override;
    void* NewPtr(uint32_t inSize) override;
    void* NewPtrClear(uint32_t inSize) override;
    void DisposePtr(void* inPointer) override;
    uint64_t FreeMem() override;

    size_t CountBlocks() const { return fSlots.size() - fFree.size(); }

private:
    struct Slot {
        platform::Buffer buffer; // its size is the physical size
        uint32_t size = 0;       // what the owner asked for
        uint16_t granule = 0;
        uint16_t locks = 0;
        bool used = false;
    };

    Slot* Find(VBlockID inBlock);
    VBlockID Store(platform::Buffer inBuffer, uint32_t inSize, uint16_t inGranule);

    std::vector<Slot> fSlots;    // slot i holds the block 0x7FFFFFFE - i
    std::vector<uint32_t> fFree; // a heap: the highest slot is used again first
};

extern VMemoryMgr* gMemory;

// Keeps a block locked for a scope.
class VBlockLock {
public:
    explicit VBlockLock(VBlockID inBlock) : fBlock(inBlock), fData(gMemory->LockHandle(inBlock)) {}
    VBlockLock(const VBlockLock&) = delete;
    VBlockLock& operator=(const VBlockLock&) = delete;
    ~VBlockLock() {
        if (fData) gMemory->UnlockHandle(fBlock);
    }

    uint8_t* Data() const { return static_cast<uint8_t*>(fData); }
    uint32_t Size() const { return fData ? gMemory->GetHandleSize(fBlock) : 0; }
    std::span<uint8_t> Bytes() const { return {Data(), Size()}; }
    explicit operator bool() const { return fData != nullptr; }

private:
    VBlockID fBlock;
    void* fData;
};

} // namespace oldpack
