/*
 * Reads or writes a file through a buffer that mirrors the stretch of it starting at fBufferPos,
 * of which fBufferCount bytes are valid. Reading fills it from the current position; writing
 * gathers bytes in it until a write falls outside, and WriteBuffer then sends them on. An open
 * writer registers with the file, so that the file can flush it before a read and reading streams
 * can tell that their buffer may be out of date. fLastError sticks: data calls stop at it until
 * DoSetPos clears an end of stream, and Close sets it to VE_NOT_OPEN.
 */
#include "system/VFileStream.h"

#include "Platform/Bytes.h"
#include "core/VMemoryMgr.h"
#include "system/VFile.h"

#include <algorithm>
#include <string_view>

namespace oldpack {

constexpr uint32_t kBufferSize = 65536;

VFileStream::~VFileStream() {
    if (fIsOpen) Close(VE_OK);
}

VResult VFileStream::Open(bool inWriting) {
    if (!fFile->IsOpen()) {
        if (SetError(fFile->Open(inWriting ? 2 : 1))) return fLastError;
        // Remembers who opened the file: Close closes it only when this stream did, and a file
        // that was already open stays so.
        fOpenedFile = true;
    }
    const int64_t size = fFile->GetSize();
    if (size < 0 || size > UINT32_MAX) return Close(VE_OPEN_FAILED); // positions have 32 bits
    fIsOpen = true;
    fIsWriting = inWriting;
    fPos = fBufferPos = fBufferCount = 0;
    fSize = uint32_t(size);
    fBuffer.resize(inWriting ? kBufferSize : std::min(kBufferSize, fSize));
    return SetError(VE_OK);
}

VResult VFileStream::DoOpenReading() {
    if (fIsOpen) return VE_IN_USE;
    return fFile ? Open(false) : VResult(VE_NOT_FOUND);
}

VResult VFileStream::DoOpenWriting() {
    if (fIsOpen) return VE_IN_USE;
    if (!fFile) return VE_OPEN_FAILED;
    if (fFile->GetWriter()) return VE_IN_USE;
    if (fFile->GetStatus() == FS_OPEN_R) return VE_READ_ONLY;
    if (const VResult error = Open(true)) return error;
    return fFile->SetWriter(this);
}

// Answers the given failure, else that of closing the file.
VResult VFileStream::Close(VResult inResult) {
    if (fIsWriting) fFile->SetWriter(nullptr);
    const VResult closed = fOpenedFile ? fFile->Close() : VResult(VE_OK);
    fOpenedFile = fIsOpen = fIsWriting = false;
    fBuffer = {};
    fPos = fBufferPos = fBufferCount = 0;
    SetError(VE_NOT_OPEN);
    return inResult ? inResult : closed;
}

VResult VFileStream::DoCloseReading() {
    if (!fIsOpen) return fLastError;
    if (fIsWriting) return VE_WRITING;
    // When the stream opened the file itself, earlier read errors are dropped and just the close
    // counts.
    return Close(fOpenedFile ? VResult(VE_OK) : fLastError);
}

VResult VFileStream::DoCloseWriting(bool inSetSize) {
    if (!fIsOpen) return fLastError;
    if (!fIsWriting) return VE_NOT_WRITING;
    WriteBuffer();
    if (!fLastError && inSetSize) SetError(fFile->SetSize(fSize));
    return Close(fLastError);
}

VResult VFileStream::WriteToFile(const void* inBytes, uint32_t inCount, uint32_t inPos) {
    if (SetError(fFile->WriteAt(inBytes, inCount, inPos))) {
        const VFileErrorStack& errors = fFile->GetErrorStack();
        if (const VFileError* newest = errors.GetNth(errors.GetCount())) GetErrorStack().PushCopy(*newest);
    }
    return fLastError;
}

VResult VFileStream::WriteBuffer() {
    if (!fLastError && fIsWriting && fBufferCount) WriteToFile(fBuffer.data(), fBufferCount, fBufferPos);
    fBufferCount = 0;
    fBufferPos = fPos;
    return fLastError;
}

VResult VFileStream::DoPutData(const void* inBytes, uint32_t inCount) {
    if (fLastError) return fLastError;
    if (!fIsWriting) return VE_NOT_WRITING;
    const uint64_t end = uint64_t(fPos) + inCount;
    if (end > UINT32_MAX) return SetError(VE_FULL);
    // With 65000 bytes buffered from 0, 1000 more would end at 66000, past 65536, so the buffer is
    // written and starts again at 65000.
    if ((fPos < fBufferPos || end > uint64_t(fBufferPos) + fBuffer.size()) && WriteBuffer()) return fLastError;
    if (!fBufferCount) fBufferPos = fPos;

    // More than a buffer's worth goes straight to the file. The test above has then already
    // flushed, so the bytes stay in order.
    if (inCount > fBuffer.size()) {
        if (WriteToFile(inBytes, inCount, fPos)) return fLastError;
    } else {
        const uint32_t offset = fPos - fBufferPos;
        VMemoryMgr::CopyBlock(inBytes, fBuffer.data() + offset, inCount);
        fBufferCount = std::max(fBufferCount, offset + inCount);
    }
    fPos = uint32_t(end);
    fSize = std::max(fSize, fPos);
    return VE_OK;
}

VResult VFileStream::DoGetData(void* outBytes, uint32_t& ioCount) {
    const uint32_t wanted = std::exchange(ioCount, 0);
    if (!VCHECK(!fIsWriting)) return VE_WRITING;
    if (fLastError) return fLastError;

    const bool othersWrite = fFile->GetWriter() != nullptr;
    if (othersWrite) fSize = uint32_t(fFile->GetSize());
    // Another writer makes this buffer unreliable, and a request above its size can't fit, so both
    // read directly; ReadAt flushes that writer first.
    if (othersWrite || wanted > fBuffer.size()) {
        ioCount = wanted;
        SetError(fFile->ReadAt(outBytes, ioCount, fPos));
    } else {
        const bool buffered = fPos >= fBufferPos && uint64_t(fPos) + wanted <= uint64_t(fBufferPos) + fBufferCount;
        if (!buffered) {
            fBufferPos = fPos;
            fBufferCount = std::min(uint32_t(fBuffer.size()), fSize - fPos);
            const VResult error = fFile->ReadAt(fBuffer.data(), fBufferCount, fPos);
            if (error && error != VE_STREAM_EOF) return SetError(error);
        }
        // With 10 bytes left and 16 wanted, 10 are copied and the position moves by 10, while the
        // caller learns of the end through VE_STREAM_EOF.
        ioCount = std::min(wanted, fBufferPos + fBufferCount - fPos);
        VMemoryMgr::CopyBlock(fBuffer.data() + (fPos - fBufferPos), outBytes, ioCount);
        if (ioCount < wanted) SetError(VE_STREAM_EOF);
    }
    fPos += ioCount;
    return fLastError;
}

int64_t VFileStream::DoGetPos() { return fIsOpen && (!fLastError || fLastError == VE_STREAM_EOF) ? int64_t(fPos) : -1; }

VResult VFileStream::DoSetSize(uint32_t inSize) {
    if (fLastError) return fLastError;
    if (!fIsWriting) return VE_NOT_WRITING;
    fSize = inSize;
    fPos = std::min(fPos, inSize);
    // Bytes past the new end leave the buffer, or a later flush would lengthen the file again.
    // With 500 buffered from 1000, a size of 1200 keeps 200 and one of 800 keeps none.
    fBufferCount = std::min(fBufferCount, inSize - std::min(inSize, fBufferPos));
    return SetError(fFile->SetSize(inSize));
}

VResult VFileStream::DoSetPos(int64_t inPos) {
    if (fLastError && fLastError != VE_STREAM_EOF) return fLastError;
    if (inPos < 0 || inPos > UINT32_MAX) return SetError(VE_STREAM_EOF);
    SetError(VE_OK);
    if (!fIsWriting) {
        if (inPos > fSize) return SetError(VE_STREAM_EOF);
        fPos = uint32_t(inPos);
        return VE_OK;
    }
    // A jump beyond the buffered bytes would leave a gap of old contents in the buffer, so it is
    // written out first.
    if (inPos > int64_t(fBufferPos) + fBufferCount && WriteBuffer()) return fLastError;
    if (inPos > fSize) {
        if (SetError(fFile->SetSize(inPos))) return fLastError;
        fSize = uint32_t(inPos);
    }
    fPos = uint32_t(inPos);
    return VE_OK;
}

// Answers the offset plus 1, so that 0 can mean not found: a match at the first byte of the file
// gives 1. The position of the stream stays put.
template <typename T>
uint32_t VFileStream::Find(T inValue) {
    if (!VCHECK(!fIsWriting) || fLastError || !VCHECK(!fFile->GetWriter())) return 0;
    char sought[sizeof(T)], window[1024];
    platform::PutBE(sought, inValue);
    // Windows overlap by a value less one byte, so that none is missed between two.
    for (uint64_t pos = fPos; pos + sizeof(T) <= fSize; pos += sizeof window - (sizeof(T) - 1)) {
        uint32_t count = sizeof window;
        const VResult error = fFile->ReadAt(window, count, int64_t(pos));
        if (error && error != VE_STREAM_EOF) return 0;
        const size_t found = std::string_view(window, count).find({sought, sizeof sought});
        if (found != std::string_view::npos) return uint32_t(pos + found + 1);
    }
    return 0;
}

uint32_t VFileStream::FindByte(uint8_t inValue) { return Find(inValue); }
uint32_t VFileStream::FindWord(int16_t inValue) { return Find(inValue); }
uint32_t VFileStream::FindLong(int32_t inValue) { return Find(inValue); }

} // namespace oldpack
