// Where the growing strings keep their characters: a block of the memory manager.
#include "core/VMemoryMgr.h"
#include "core/VString.h"

namespace oldpack {

constexpr uint16_t kGranule = 32; // appending one by one moves the block every 16 or 32 characters

template <typename Unit>
static Unit gNoChars = 0; // what an empty text without a block shows

// The copy gets a block of its own, and takes over the length only once it has one; a failed
// duplication leaves an empty text.
template <typename Base, typename Unit, int32_t kClassCode>
VTextOf<Base, Unit, kClassCode>::VTextOf(const VTextOf& inOther) : Base(inOther) {
    if (!inOther.fLength) return;
    fBlock = gMemory->DuplicateHandle(inOther.fBlock);
    if (fBlock) fLength = inOther.fLength;
}

template <typename Base, typename Unit, int32_t kClassCode>
VTextOf<Base, Unit, kClassCode>::~VTextOf() {
    if (fBlock && gMemory) gMemory->DisposeHandle(fBlock);
}

// Asks for one unit more than the length, for the terminator: 10 UniChars need 22 bytes. The size
// is computed in 64 bits so that a large length cannot wrap before it is compared. fLength changes
// only after the block has its new size.
template <typename Base, typename Unit, int32_t kClassCode>
bool VTextOf<Base, Unit, kClassCode>::SetLength(int32_t inLength) {
    const uint64_t size = (uint64_t(inLength) + 1) * sizeof(Unit);
    if (inLength < 0 || size > UINT32_MAX || !gMemory) return false;
    if (fBlock) {
        if (!gMemory->SetHandleSize(fBlock, uint32_t(size))) return false;
    } else {
        fBlock = gMemory->NewHandle(uint32_t(size), kGranule);
        if (!fBlock) return false;
    }
    fLength = inLength;
    this->Terminate();
    return true;
}

// Without inShrink the block keeps its size; with it, room for the terminator alone is left.
template <typename Base, typename Unit, int32_t kClassCode>
void VTextOf<Base, Unit, kClassCode>::ClearText(bool inShrink) {
    fLength = 0;
    this->Terminate();
    if (inShrink && fBlock) gMemory->SetHandleSize(fBlock, sizeof(Unit));
}

// Locks the block, so each call needs a ReleaseCharsPtr. The zero shown without a block is shared
// between strings and must not be written to.
template <typename Base, typename Unit, int32_t kClassCode>
void* VTextOf<Base, Unit, kClassCode>::GetCharsPtr() const {
    void* chars = fBlock ? gMemory->LockHandle(fBlock) : nullptr;
    return chars ? chars : &gNoChars<Unit>;
}

template <typename Base, typename Unit, int32_t kClassCode>
void VTextOf<Base, Unit, kClassCode>::ReleaseCharsPtr() const {
    if (fBlock) gMemory->UnlockHandle(fBlock);
}

// The bodies are in this file, so a further string class needs its own line here.
template class VTextOf<VUniString, UniChar, 2>;
template class VTextOf<VMacString, uint8_t, 4>;
template class VTextOf<VAnsiString, uint8_t, 6>;

} // namespace oldpack
