/*
 * Keeps owned byte buffers on the C heap and hands them out by number. One registry for the whole
 * process holds every handle's buffer, and a number that has ended finds nothing there. No call
 * takes a lock, so threads that share handles must take turns.
 */
#include "Platform/Memory.h"

#include "Platform/Registry.h"

#include <cstdlib>
#include <cstring>
#include <malloc.h>

namespace platform {

Buffer::~Buffer() { std::free(fBytes); }

bool Buffer::Resize(size_t inSize) {
    // An empty buffer keeps an address: only an absent one has none.
    auto* bytes = static_cast<uint8_t*>(std::realloc(fBytes, inSize ? inSize : 1));
    // A failed realloc leaves the old block alive, so both fields must stay as they are.
    if (!bytes) return false;
    // Growing from 4 to 10 bytes clears bytes 4 to 9, which realloc leaves undefined.
    if (inSize > fSize) std::memset(bytes + fSize, 0, inSize - fSize);
    fBytes = bytes;
    fSize = inSize;
    return true;
}

static Registry<Buffer>& Handles() {
    static Registry<Buffer> handles;
    return handles;
}

Handle NewHandle(size_t inSize) {
    Buffer buffer;
    return buffer.Resize(inSize) ? AdoptBuffer(std::move(buffer)) : 0;
}

Handle NewHandle(const void* inData, size_t inSize) {
    const Handle handle = NewHandle(inSize);
    if (handle && inSize) std::memcpy(HandleData(handle), inData, inSize);
    return handle;
}

Handle AdoptBuffer(Buffer inBuffer) { return Handles().Add(std::move(inBuffer)); }
Buffer TakeBuffer(Handle inHandle) { return Handles().Remove(inHandle); }
void DisposeHandle(Handle inHandle) { Handles().Remove(inHandle); }

uint8_t* HandleData(Handle inHandle) {
    const Buffer* buffer = Handles().Find(inHandle);
    return buffer ? buffer->Data() : nullptr;
}

size_t HandleSize(Handle inHandle) {
    const Buffer* buffer = Handles().Find(inHandle);
    return buffer ? buffer->Size() : 0;
}

bool SetHandleSize(Handle inHandle, size_t inSize) {
    Buffer* buffer = Handles().Find(inHandle);
    return buffer && buffer->Resize(inSize);
}

bool IsHandle(Handle inHandle) { return Handles().Find(inHandle) != nullptr; }
size_t CountHandles() { return Handles().Count(); }

void ReturnMemory() {
    // 32 MiB: up to that much free heap stays with malloc for later requests.
    constexpr size_t kMuch = 1 << 25;
    if (mallinfo2().fordblks > kMuch) malloc_trim(0);
}

} // namespace platform
