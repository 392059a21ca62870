#include "core/VStream.h"

#include "Platform/Bytes.h"
#include "core/VMemoryStreams.h"
#include "core/VTools.h"
#include "core/VValue.h"

#include <algorithm>
#include <cstring>
#include <type_traits>

namespace oldpack {

constexpr uint32_t kChunk = 512; // elements of an array that are converted at a time

// The stored form of one number. Data are big-endian unless the two orders say that they differ.
template <typename T>
static T Decode(const uint8_t* inBytes, uint32_t inSize, bool inSwap) {
    T value;
    if constexpr (std::is_same_v<T, double>)
        value = inSize == kExtendedSize ? ExtendedToDouble(inBytes) : platform::GetF64(inBytes);
    else
        value = platform::GetBE<T>(inBytes);
    return inSwap ? SwapBytes(value) : value;
}

template <typename T>
static void Encode(T inValue, uint8_t* outBytes, uint32_t inSize, bool inSwap) {
    const T value = inSwap ? SwapBytes(inValue) : inValue;
    if constexpr (!std::is_same_v<T, double>)
        platform::PutBE(outBytes, value);
    else if (inSize == kExtendedSize)
        DoubleToExtended(value, outBytes);
    else
        platform::PutF64(outBytes, value);
}

template <typename T>
static uint32_t StoredSize(int16_t inOrder) {
    return std::is_same_v<T, double> && inOrder == k68kOrder ? kExtendedSize : sizeof(T);
}

void VStream::SetByteOrders(int16_t inFrom, int16_t inTo) {
    const auto set = [](int16_t& outOrder, int16_t inOrder) {
        if (inOrder != -3) outOrder = inOrder == -1 || inOrder == -2 ? int16_t(-inOrder) : inOrder;
    };
    set(fByteOrderFrom, inFrom);
    set(fByteOrderTo, inTo);
}

bool VStream::Accepts(uint64_t inByteCount) {
    if (!fListener || !fListener->RefusesTransfer(uint32_t(std::min<uint64_t>(inByteCount, UINT32_MAX)))) return true;
    SetError(VE_REFUSED);
    return false;
}

uint32_t VStream::GetRemaining() {
    if (fLastError) return 0;
    const int64_t pos = DoGetPos(), size = DoGetSize();
    return pos < 0 || pos > size ? 0 : uint32_t(size - pos);
}

// Single values are read on after a system's error, which is negative; everything else stops at any.
template <typename T>
T VStream::GetNumber() {
    uint8_t bytes[kExtendedSize] = {};
    const uint32_t size = StoredSize<T>(fByteOrderFrom);
    if (fLastError > 0 || !Accepts(size)) return 0;
    uint32_t count = size;
    SetError(DoGetData(bytes, count));
    return count == size ? Decode<T>(bytes, size, NeedsSwap()) : 0;
}

uint8_t VStream::GetByte() { return GetNumber<uint8_t>(); }
int16_t VStream::GetWord() { return GetNumber<int16_t>(); }
int32_t VStream::GetLong() { return GetNumber<int32_t>(); }
int64_t VStream::GetLong8() { return GetNumber<int64_t>(); }
double VStream::GetReal() { return GetNumber<double>(); }

VResult VStream::GetByteInto(uint8_t& outValue) {
    outValue = fLastError ? 0 : GetByte();
    return fLastError;
}

VResult VStream::GetWordInto(int16_t& outValue) {
    outValue = fLastError ? 0 : GetWord();
    return fLastError;
}

VResult VStream::GetLongInto(int32_t& outValue) {
    outValue = fLastError ? 0 : GetLong();
    return fLastError;
}

template <typename T>
VResult VStream::GetNumbers(T* outValues, int32_t& ioCount) {
    const uint32_t size = StoredSize<T>(fByteOrderFrom);
    const int64_t wanted = std::exchange(ioCount, 0);
    if (fLastError || wanted < 1 || !Accepts(uint64_t(wanted) * size)) return fLastError;
    uint8_t bytes[kChunk * kExtendedSize];
    while (!fLastError && ioCount < wanted) {
        const uint32_t asked = uint32_t(std::min<int64_t>(wanted - ioCount, kChunk)) * size;
        uint32_t count = asked;
        SetError(DoGetData(bytes, count));
        for (uint32_t at = 0; at + size <= count; at += size)
            outValues[ioCount++] = Decode<T>(bytes + at, size, NeedsSwap());
        if (count < asked) break;
    }
    return fLastError;
}

VResult VStream::GetWords(int16_t* outValues, int32_t& ioCount) { return GetNumbers(outValues, ioCount); }
VResult VStream::GetLongs(int32_t* outValues, int32_t& ioCount) { return GetNumbers(outValues, ioCount); }
VResult VStream::GetReals(double* outValues, int32_t& ioCount) { return GetNumbers(outValues, ioCount); }

VResult VStream::GetData(void* outBytes, uint32_t& ioCount) {
    if (fLastError || !Accepts(ioCount)) {
        ioCount = 0;
        return fLastError;
    }
    return SetError(DoGetData(outBytes, ioCount));
}

VBlockID VStream::GetBlock() {
    const auto size = uint32_t(GetLong());
    if (fLastError) return 0;
    if (size > GetRemaining()) {
        SetError(VE_STREAM_EOF);
        return 0;
    }
    if (!Accepts(uint64_t(size) + 4)) return 0;
    const VBlockID block = gMemory->NewHandle(size, 0);
    if (!block) {
        SetError(VE_NO_MEMORY);
        return 0;
    }
    uint32_t count = size;
    SetError(DoGetData(VBlockLock(block).Data(), count));
    if (!fLastError) return block;
    gMemory->DisposeHandle(block);
    return 0;
}

VResult VStream::GetObject(VObject& ioObject) {
    if (fLastError <= 0) ioObject.ReadFromStream(*this);
    return fLastError;
}

VResult VStream::ReadHexData(VBlockID& outBlock, uint8_t inTerminator) {
    outBlock = 0;
    VHandleStream bytes(&outBlock);
    VResult written = bytes.DoOpenWriting();
    int32_t high = -1; // the first digit of a pair
    while (!written) {
        const uint8_t character = GetByte();
        if (fLastError || character == inTerminator) break;
        const int32_t digit = HexDigitValue(character);
        if (digit < 0) continue; // line ends, mostly
        if (high >= 0) written = bytes.PutByte(uint8_t(high << 4 | digit));
        high = high < 0 ? digit : -1;
    }
    const VResult closed = bytes.DoCloseWriting(true);
    return fLastError ? fLastError : closed;
}

template <typename T>
VResult VStream::PutNumbers(const T* inValues, int32_t inCount) {
    const uint32_t size = StoredSize<T>(fByteOrderTo);
    if (fLastError || inCount < 1 || !Accepts(uint64_t(inCount) * size)) return fLastError;
    uint8_t bytes[kChunk * kExtendedSize];
    for (int32_t done = 0; !fLastError && done < inCount;) {
        uint32_t filled = 0;
        for (; done < inCount && filled < kChunk * size; filled += size)
            Encode(inValues[done++], bytes + filled, size, NeedsSwap());
        SetError(DoPutData(bytes, filled));
    }
    return fLastError;
}

VResult VStream::PutByte(uint8_t inValue) { return PutNumbers(&inValue, 1); }
VResult VStream::PutWord(int16_t inValue) { return PutNumbers(&inValue, 1); }
VResult VStream::PutLong(int32_t inValue) { return PutNumbers(&inValue, 1); }
VResult VStream::PutLong8(int64_t inValue) { return PutNumbers(&inValue, 1); }
VResult VStream::PutReal(double inValue) { return PutNumbers(&inValue, 1); }

VResult VStream::PutWords(const int16_t* inValues, int32_t inCount) { return PutNumbers(inValues, inCount); }
VResult VStream::PutLongs(const int32_t* inValues, int32_t inCount) { return PutNumbers(inValues, inCount); }
VResult VStream::PutReals(const double* inValues, int32_t inCount) { return PutNumbers(inValues, inCount); }

VResult VStream::PutData(const void* inBytes, uint32_t inCount) {
    if (fLastError || !Accepts(inCount)) return fLastError;
    return SetError(DoPutData(inBytes, inCount));
}

VResult VStream::PutBlock(VBlockID inBlock) {
    const VBlockLock block(inBlock);
    uint8_t size[4];
    Encode(block.Size(), size, sizeof size, NeedsSwap());
    if (fLastError || !Accepts(uint64_t(block.Size()) + sizeof size)) return fLastError;
    if (SetError(DoPutData(size, sizeof size))) return fLastError;
    return SetError(DoPutData(block.Data(), block.Size()));
}

VResult VStream::PutHexDump(const void* inBytes, uint32_t inCount) {
    static constexpr char kDigits[] = "0123456789ABCDEF";
    if (fLastError || !Accepts(uint64_t(inCount) * 2)) return fLastError;
    const auto* bytes = static_cast<const uint8_t*>(inBytes);
    for (uint32_t i = 0; i < inCount && !fLastError; i++) {
        const char pair[] = {kDigits[bytes[i] >> 4], kDigits[bytes[i] & 15]};
        SetError(DoPutData(pair, sizeof pair));
    }
    return fLastError;
}

VResult VStream::PutCString(const char* inText) { return DoPutData(inText, uint32_t(std::strlen(inText))); }

VResult VStream::PutValue(const VValue& inValue, bool inTagged) {
    if (!fLastError) inValue.WriteToStream(*this, inTagged ? VValue::kTag : 0);
    return fLastError;
}

} // namespace oldpack
