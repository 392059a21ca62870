// Memory that changes hands: a buffer of exactly the size that was asked for, and handles, the 32-bit ids by which
// host and plug-in pass such buffers to each other.
#pragma once

#include <cstddef>
#include <cstdint>
#include <utility>

namespace platform {

// Owned bytes. Failing to grow is an answer, not an exception; the old bytes stay.
class Buffer {
public:
    Buffer() = default;
    Buffer(Buffer&& inOther) noexcept { *this = std::move(inOther); }
    Buffer& operator=(Buffer&& inOther) noexcept {
        std::swap(fBytes, inOther.fBytes);
        std::swap(fSize, inOther.fSize);
        return *this;
    }
    ~Buffer();

    uint8_t* Data() const { return fBytes; }
    size_t Size() const { return fSize; }

    // New bytes are zero.
    bool Resize(size_t inSize);

private:
    uint8_t* fBytes = nullptr;
    size_t fSize = 0;
};

using Handle = int32_t; // 0 is none

// 0 when memory is out.
Handle NewHandle(size_t inSize);
Handle NewHandle(const void* inData, size_t inSize);
Handle AdoptBuffer(Buffer inBuffer);

// Ends the handle; an empty buffer for an id that is none.
Buffer TakeBuffer(Handle inHandle);
void DisposeHandle(Handle inHandle);

// The bytes stay where they are until the handle is resized or ended. Null and 0 for an id that is none.
uint8_t* HandleData(Handle inHandle);
size_t HandleSize(Handle inHandle);
bool SetHandleSize(Handle inHandle, size_t inSize);
bool IsHandle(Handle inHandle);

// How many handles are alive; tests of the host interface end where they began.
size_t CountHandles();

// To the system, when there is much that nobody uses any more: photos leave hundreds of megabytes.
void ReturnMemory();

} // namespace platform
