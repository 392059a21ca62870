#include "core/VMemoryMgr.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <unistd.h>

namespace oldpack {

VMemoryMgr* gMemory = nullptr;

void VMemoryMgr::FillBlock(void* outData, size_t inSize, uint8_t inByte) {
    if (inSize) std::memset(outData, inByte, inSize);
}

void VMemoryMgr::CopyBlock(const void* inSource, void* outDest, int64_t inSize) {
    if (inSize > 0) std::memmove(outDest, inSource, size_t(inSize));
}

constexpr VBlockID kFirstBlock = 0x7FFFFFFE;

// With a granule there is always room for a little more than was asked for.
static uint64_t PhysicalSize(uint32_t inSize, uint16_t inGranule) {
    return inGranule ? uint64_t(inGranule) * (inSize / inGranule + 1) : inSize;
}

VMemoryMgr_Slot::Slot* VMemoryMgr_Slot::Find(VBlockID inBlock) {
    const uint32_t index = kFirstBlock - inBlock;
    const bool found = inBlock && inBlock <= kFirstBlock && index < fSlots.size() && fSlots[index].used;
    fLastError = found ? VE_OK : VE_BAD_BLOCK;
    return found ? &fSlots[index] : nullptr;
}

VBlockID VMemoryMgr_Slot::Store(platform::Buffer inBuffer, uint32_t inSize, uint16_t inGranule) {
    if (fFree.empty()) {
        fFree.push_back(uint32_t(fSlots.size()));
        fSlots.emplace_back();
    }
    std::pop_heap(fFree.begin(), fFree.end());
    const uint32_t index = fFree.back();
    fFree.pop_back();
    fSlots[index] = {std::move(inBuffer), inSize, inGranule, 0, true};
    fLastError = VE_OK;
    return kFirstBlock - index;
}

VBlockID VMemoryMgr_Slot::NewHandle(uint32_t inSize, uint16_t inGranule) { return NewClearedHandle(inSize, inGranule); }

VBlockID VMemoryMgr_Slot::NewClearedHandle(uint32_t inSize, uint16_t inGranule) {
    platform::Buffer buffer;
    if (!buffer.Resize(PhysicalSize(inSize, inGranule))) {
        fLastError = VE_NO_MEMORY;
        return 0;
    }
    return Store(std::move(buffer), inSize, inGranule);
}

VBlockID VMemoryMgr_Slot::NewHandleFromData(const void* inData, uint32_t inSize) {
    const VBlockID block = NewClearedHandle(inSize, 0);
    if (block) CopyBlock(inData, Find(block)->buffer.Data(), inSize);
    return block;
}

VBlockID VMemoryMgr_Slot::DuplicateHandle(VBlockID inBlock) {
    const Slot* source = Find(inBlock);
    if (!source) return 0;
    const VBlockID copy = NewClearedHandle(source->size, source->granule);
    if (copy) CopyBlock(Find(inBlock)->buffer.Data(), Find(copy)->buffer.Data(), Find(inBlock)->size);
    return copy;
}

void VMemoryMgr_Slot::DisposeHandle(VBlockID inBlock) {
    Slot* slot = Find(inBlock);
    if (!slot) return;
    *slot = {};
    fFree.push_back(kFirstBlock - inBlock);
    std::push_heap(fFree.begin(), fFree.end());
}

void* VMemoryMgr_Slot::LockHandle(VBlockID inBlock) {
    Slot* slot = Find(inBlock);
    if (!slot || !slot->size) return nullptr;
    slot->locks++;
    return slot->buffer.Data();
}

void VMemoryMgr_Slot::UnlockHandle(VBlockID inBlock) {
    Slot* slot = Find(inBlock);
    if (slot && slot->locks) slot->locks--;
}

uint32_t VMemoryMgr_Slot::GetHandleSize(VBlockID inBlock) {
    const Slot* slot = Find(inBlock);
    return slot ? slot->size : 0;
}

bool VMemoryMgr_Slot::IsLocked(VBlockID inBlock) {
    const Slot* slot = Find(inBlock);
    return slot && slot->locks;
}

bool VMemoryMgr_Slot::SetHandleSize(VBlockID inBlock, uint32_t inSize) {
    Slot* slot = Find(inBlock);
    if (!slot) return false;
    if (slot->locks) {
        fLastError = VE_BLOCK_LOCKED;
        return false;
    }
    const uint64_t physical = slot->buffer.Size();
    const bool fits = inSize < slot->size ? uint64_t(inSize) + slot->granule >= physical : inSize <= physical;
    if (!fits && !slot->buffer.Resize(PhysicalSize(inSize, slot->granule))) {
        fLastError = VE_NO_MEMORY;
        return false;
    }
    slot->size = inSize;
    return true;
}

bool VMemoryMgr_Slot::SetHandleSizeClear(VBlockID inBlock, uint32_t inSize) {
    const uint32_t before = GetHandleSize(inBlock);
    if (!SetHandleSize(inBlock, inSize)) return false;
    // What an earlier, larger use left behind is cleared too.
    if (inSize > before) std::memset(Find(inBlock)->buffer.Data() + before, 0, inSize - before);
    return true;
}

platform::Handle VMemoryMgr_Slot::DetachHandle(VBlockID inBlock) {
    Slot* slot = Find(inBlock);
    if (!slot) return 0;
    platform::Buffer buffer = std::move(slot->buffer);
    buffer.Resize(slot->size);
    DisposeHandle(inBlock);
    return platform::AdoptBuffer(std::move(buffer));
}

VBlockID VMemoryMgr_Slot::AttachHandle(platform::Handle inHandle) {
    if (!platform::IsHandle(inHandle)) return 0;
    platform::Buffer buffer = platform::TakeBuffer(inHandle);
    const uint32_t size = uint32_t(buffer.Size());
    return Store(std::move(buffer), size, 0);
}

void* VMemoryMgr_Slot::NewPtrFromHandle(VBlockID inBlock) {
    const Slot* slot = Find(inBlock);
    void* copy = slot ? NewPtr(slot->size) : nullptr;
    if (copy) CopyBlock(slot->buffer.Data(), copy, slot->size);
    return copy;
}

void* VMemoryMgr_Slot::NewPtr(uint32_t inSize) { return std::malloc(inSize ? inSize : 1); }
void* VMemoryMgr_Slot::NewPtrClear(uint32_t inSize) { return std::calloc(inSize ? inSize : 1, 1); }
void VMemoryMgr_Slot::DisposePtr(void* inPointer) { std::free(inPointer); }

uint64_t VMemoryMgr_Slot::FreeMem() { return uint64_t(sysconf(_SC_AVPHYS_PAGES)) * uint64_t(sysconf(_SC_PAGESIZE)); }

} // namespace oldpack
