// A stream over a file, buffered. It opens the file when that has not been done, and then also closes it. Open for
// writing it must be closed with DoCloseWriting: what is buffered is lost otherwise.
#pragma once

#include "core/VStream.h"

#include <vector>

namespace oldpack {

class VFile;

class VFileStream : public VStream {
public:
    explicit VFileStream(VFile* inFile) : fFile(inFile) {} // stays the caller's
    ~VFileStream() override;

    VResult DoOpenReading() override;
    VResult DoOpenWriting() override; // from the start; the old tail stays
    VResult DoCloseReading() override;
    VResult DoCloseWriting(bool inSetSize) override; // the first failure of all writing and closing
    VResult DoPutData(const void* inBytes, uint32_t inCount) override;
    VResult DoGetData(void* outBytes, uint32_t& ioCount) override;
    uint32_t DoGetSize() override { return fSize; }
    int64_t DoGetPos() override;
    VResult DoSetSize(uint32_t inSize) override;
    VResult DoSetPos(int64_t inPos) override; // beyond the end: extends the file when writing
    VResult DoMovePos(int64_t inOffset) override { return DoSetPos(fPos + inOffset); }
    uint32_t FindByte(uint8_t inValue) override;
    uint32_t FindWord(int16_t inValue) override;
    uint32_t FindLong(int32_t inValue) override;

    VResult WriteBuffer(); // hands everything written so far to the file

private:
    VResult Open(bool inWriting);
    VResult Close(VResult inResult);
    VResult WriteToFile(const void* inBytes, uint32_t inCount, uint32_t inPos);
    template <typename T>
    uint32_t Find(T inValue);

    VFile* fFile;
    bool fOpenedFile = false;
    bool fIsOpen = false;
    bool fIsWriting = false;
    uint32_t fPos = 0;
    uint32_t fSize = 0;
    std::vector<uint8_t> fBuffer;
    uint32_t fBufferPos = 0; // where in the file it begins
    uint32_t fBufferCount = 0;
};

} // namespace oldpack
