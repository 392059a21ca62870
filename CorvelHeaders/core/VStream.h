// Serialisation. Every stored format is read and written through a VStream: bytes, numbers in either byte order, reals,
// arrays, blocks, objects and typed values. Subclasses supply the raw transfers over memory, files and host data.
#pragma once

#include "core/VFileError.h"
#include "core/VObject.h"

#include <memory>

namespace oldpack {

class VString;
class VValue;

// Is told how many bytes are about to move, and may refuse them.
class VStreamListener : public VObject {
public:
    virtual bool RefusesTransfer(uint32_t inByteCount) = 0;
};

// The order of stored data. A stream knows its data's order and converts; the caller's side always says kBigEndian,
// which stands for plain variables.
enum VByteOrder : int16_t {
    k68kOrder = 0, // big-endian, reals of 10 bytes
    kBigEndian = 1,
    kLittleEndian = 2,
};

// The first error sticks: later transfers move nothing and answer it, until the stream is positioned anew (end of
// data) or closed.
class VStream : public VObject {
public:
    VStream() = default;
    VStream(const VStream&) = delete;
    VStream& operator=(const VStream&) = delete;

    // -1 and -2 stand for 1 and 2; -3 keeps the order that is set.
    void SetByteOrders(int16_t inFrom, int16_t inTo);
    void GetByteOrders(int16_t& outFrom, int16_t& outTo) const { outFrom = fByteOrderFrom, outTo = fByteOrderTo; }
    bool NeedsSwap() const { return (fByteOrderFrom == kLittleEndian) != (fByteOrderTo == kLittleEndian); }

    VResult GetLastError() const { return fLastError; }
    VFileErrorStack& GetErrorStack() { return fErrorStack; }
    void SetListener(VStreamListener* inListener) { fListener = inListener; }

    // Reading. Single values answer 0 when nothing could be read.
    uint8_t GetByte();
    int16_t GetWord();
    int32_t GetLong();
    int64_t GetLong8();
    double GetReal();
    VResult GetByteInto(uint8_t& outValue);
    VResult GetWordInto(int16_t& outValue);
    VResult GetLongInto(int32_t& outValue);
    // The count becomes the number of whole elements read.
    VResult GetWords(int16_t* outValues, int32_t& ioCount);
    VResult GetLongs(int32_t* outValues, int32_t& ioCount);
    VResult GetReals(double* outValues, int32_t& ioCount);
    VResult GetData(void* outBytes, uint32_t& ioCount);
    VResult GetBytes(void* outBytes, uint32_t& ioCount) { return GetData(outBytes, ioCount); }
    VBlockID GetBlock(); // a length and that many bytes, as a new block; 0 on failure
    VResult GetObject(VObject& ioObject);
    std::unique_ptr<VValue> GetValue(); // null for a kind that has no stored form
    // Pairs of hexadecimal digits up to the terminator, as a new block.
    VResult ReadHexData(VBlockID& outBlock, uint8_t inTerminator);

    // Writing.
    VResult PutByte(uint8_t inValue);
    VResult PutWord(int16_t inValue);
    VResult PutLong(int32_t inValue);
    VResult PutLong8(int64_t inValue);
    VResult PutReal(double inValue);
    VResult PutWords(const int16_t* inValues, int32_t inCount);
    VResult PutLongs(const int32_t* inValues, int32_t inCount);
    VResult PutReals(const double* inValues, int32_t inCount);
    VResult PutData(const void* inBytes, uint32_t inCount);
    VResult PutBlock(VBlockID inBlock);
    VResult PutHexDump(const void* inBytes, uint32_t inCount);
    VResult PutCString(const char* inText);
    VResult PutValue(const VValue& inValue, bool inTagged);

    // The raw transfers.
    virtual VResult DoOpenReading() = 0;
    virtual VResult DoOpenWriting() = 0;
    virtual VResult DoCloseReading() = 0;
    virtual VResult DoCloseWriting(bool inSetSize) = 0;
    virtual VResult DoPutData(const void* inBytes, uint32_t inCount) = 0;
    virtual VResult DoGetData(void* outBytes, uint32_t& ioCount) = 0;
    virtual uint32_t DoGetSize() = 0;
    virtual int64_t DoGetPos() = 0; // -1 when there is none
    virtual VResult DoSetSize(uint32_t inSize) = 0;
    virtual VResult DoSetPos(int64_t inPos) = 0;
    virtual VResult DoMovePos(int64_t inOffset) = 0;
    // Offset from the start of the data plus 1, or 0. Values are sought as they are stored; the position stays.
    virtual uint32_t FindByte(uint8_t inValue) = 0;
    virtual uint32_t FindWord(int16_t inValue) = 0;
    virtual uint32_t FindLong(int32_t inValue) = 0;

    // How many bytes lie between the position and the end: what a count in the data may at most claim.
    uint32_t GetRemaining();

protected:
    VResult SetError(VResult inError) { return fLastError = int16_t(inError); }

    int16_t fByteOrderFrom = kBigEndian;
    int16_t fByteOrderTo = kBigEndian;
    int16_t fLastError = VE_NOT_OPEN;

private:
    bool Accepts(uint64_t inByteCount); // asks the listener
    template <typename T>
    T GetNumber();
    template <typename T>
    VResult GetNumbers(T* outValues, int32_t& ioCount);
    template <typename T>
    VResult PutNumbers(const T* inValues, int32_t inCount);

    VFileErrorStack fErrorStack;
    VStreamListener* fListener = nullptr;
};

} // namespace oldpack
