// The byte order of the resource types that only Vergo has.
#include "area/xVergoMain.h"
#include "core/VTools.h"

#include "Platform/Bytes.h"

#include <algorithm>

using namespace oldpack;

// Two numbers after a first one that stays, then eight lists of pairs behind their count.
static void SwapLists(bool inToStored, uint32_t inSize, uint8_t* ioData) {
    constexpr uint32_t kHeaderSize = 6;
    if (inSize < kHeaderSize) return;
    SwapWordArray(ioData + 2, 2);
    uint32_t at = kHeaderSize;
    for (int32_t list = 0; list < 8 && inSize - at >= 2; list++) {
        const uint16_t before = platform::GetU16(ioData + at);
        SwapWordArray(ioData + at, 1);
        const uint32_t count = inToStored ? platform::GetU16(ioData + at) : before;
        at += 2;
        const uint32_t numbers = std::min(2 * count, (inSize - at) / 4);
        SwapLongArray(ioData + at, int32_t(numbers));
        at += 4 * numbers;
    }
}

bool xVergoMain::SwapResource(int32_t inDirection, VCode inType, uint32_t inSize, void* ioData) {
    switch (inType) {
    case "LGCD"_code: SwapWordArray(ioData, int32_t(inSize / 2)); return true;
    case "XPPR"_code: SwapLongArray(ioData, int32_t(inSize / 4)); return true;
    case "mtwd"_code:
        if (inSize > 10) SwapWordArray(ioData, 5);
        return true;
    case "ARAY"_code: SwapLists(inDirection == 1, inSize, static_cast<uint8_t*>(ioData)); return true;
    default: return false;
    }
}
