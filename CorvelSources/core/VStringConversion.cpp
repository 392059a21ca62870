/*
 * Turns characters of one kind into another, with Unicode as the hub. ConvertChars picks the
 * route: a plain copy for equal kinds, a direct step to or from UniChar, a byte table between the
 * two byte sets, and a detour through a temporary UniChar text when UTF-8 meets a byte set.
 * StConvertedChars reserves room for the worst case and fills it through ConvertChars, which uses
 * StConvertedChars in turn for the detour. That recursion ends because both legs of the detour
 * have kUniChars on one side.
 */
#include "VStringConversion.h"

#include "system/VIntlMgr.h"

#include <algorithm>
#include <cstring>
#include <new>

namespace oldpack {

// Before the library has started there are no tables: texts then pass as Latin-1.
static UniChar LatinToUnicode(uint8_t inByte, int32_t inKind) {
    // A Latin-1 byte equals its code point, so only Mac bytes go through the table first.
    if (inKind != kMacChars) return inByte;
    uint8_t latin = 0;
    const uint8_t* source = &inByte;
    uint8_t* dest = &latin;
    VIntlMgr::ConvertMacToWin(source, dest, dest + 1, 1);
    return latin;
}

static uint8_t UnicodeToLatin(UniChar inChar, int32_t inKind) {
    // What lies above 0xFF has no Latin-1 byte and becomes a question mark, before the Mac table
    // is asked.
    const uint8_t latin = inChar > 0xFF ? '?' : uint8_t(inChar);
    if (inKind != kMacChars) return latin;
    uint8_t mac = 0;
    const uint8_t* source = &latin;
    uint8_t* dest = &mac;
    VIntlMgr::ConvertWinToMac(source, dest, dest + 1, 1);
    return mac;
}

// ioDest is moved past the last unit written; ToUnicode takes its count from that distance, so
// each branch has to advance it.
static bool BytesToUnicode(const uint8_t* inBytes, int32_t inCount, int32_t inKind, UniChar*& ioDest, int32_t inRoom,
                           VIntlMgr* inIntl) {
    const UniChar* end = ioDest + inRoom;
    if (inIntl && inKind == kMacChars) return inIntl->ConvertMacToUnicode(inBytes, ioDest, end, inCount);
    if (inIntl) return inIntl->ConvertWinToUnicode(inBytes, ioDest, end, inCount);
    const int32_t count = std::min(inCount, inRoom);
    for (int32_t i = 0; i < count; i++) *ioDest++ = LatinToUnicode(inBytes[i], inKind);
    return count == inCount;
}

static bool UnicodeToBytes(const UniChar* inChars, int32_t inCount, int32_t inKind, uint8_t*& ioDest, int32_t inRoom,
                           VIntlMgr* inIntl) {
    const uint8_t* end = ioDest + inRoom;
    if (inIntl && inKind == kMacChars) return inIntl->ConvertUnicodeToMac(inChars, ioDest, end, inCount);
    if (inIntl) return inIntl->ConvertUnicodeToWin(inChars, ioDest, end, inCount);
    const int32_t count = std::min(inCount, inRoom);
    for (int32_t i = 0; i < count; i++) *ioDest++ = UnicodeToLatin(inChars[i], inKind);
    return count == inCount;
}

static VConversion ToUnicode(const uint8_t* inBytes, int32_t inCount, int32_t inFrom, UniChar* outChars, int32_t inRoom,
                             VIntlMgr* inIntl) {
    if (inFrom == kUTF8Chars) {
        int32_t read, written;
        const bool all = ConvertUTF8ToUTF16(inBytes, inCount, read, outChars, inRoom, written);
        return {written, all};
    }
    UniChar* dest = outChars;
    const bool all = BytesToUnicode(inBytes, inCount, inFrom, dest, inRoom, inIntl);
    return {int32_t(dest - outChars), all};
}

static VConversion FromUnicode(const UniChar* inChars, int32_t inCount, int32_t inTo, uint8_t* outBytes, int32_t inRoom,
                               VIntlMgr* inIntl) {
    if (inTo == kUTF8Chars) {
        int32_t read, written;
        const bool all = ConvertUTF16ToUTF8(inChars, inCount, read, outBytes, inRoom, written);
        return {written, all};
    }
    uint8_t* dest = outBytes;
    const bool all = UnicodeToBytes(inChars, inCount, inTo, dest, inRoom, inIntl);
    return {int32_t(dest - outBytes), all};
}

VConversion ConvertChars(const void* inChars, int32_t inCount, int32_t inFrom, void* outChars, int32_t inRoom,
                         int32_t inTo, VIntlMgr* inIntl) {
    // An empty text succeeds even without room, while a text without room fails.
    if (inCount <= 0 || inRoom <= 0) return {0, inCount <= 0};
    if (inFrom == inTo) {
        const int32_t count = std::min(inCount, inRoom);
        // Source and destination may overlap here. The count is in units, so UniChars need twice
        // as many bytes.
        std::memmove(outChars, inChars, size_t(count) * (inTo == kUniChars ? sizeof(UniChar) : 1));
        return {count, count == inCount};
    }
    VIntlMgr* intl = inIntl ? inIntl : gIntl;
    const auto* bytes = static_cast<const uint8_t*>(inChars);
    auto* outBytes = static_cast<uint8_t*>(outChars);
    if (inTo == kUniChars) return ToUnicode(bytes, inCount, inFrom, static_cast<UniChar*>(outChars), inRoom, intl);
    if (inFrom == kUniChars)
        return FromUnicode(static_cast<const UniChar*>(inChars), inCount, inTo, outBytes, inRoom, intl);
    // No direct path joins UTF-8 and a byte set: the whole text becomes UniChars first, and only
    // the second leg is limited by inRoom.
    if (inFrom == kUTF8Chars || inTo == kUTF8Chars) {
        const StConvertedChars chars(inChars, inCount, inFrom, kUniChars, intl);
        if (!chars) return {0, false};
        return ConvertChars(chars.Data(), chars.Count(), kUniChars, outChars, inRoom, inTo, intl);
    }
    const auto convert = inFrom == kMacChars ? VIntlMgr::ConvertMacToWin : VIntlMgr::ConvertWinToMac;
    uint8_t* dest = outBytes;
    const bool all = convert(bytes, dest, outBytes + inRoom, inCount);
    return {int32_t(dest - outBytes), all};
}

// One character becomes at most one UniChar, two bytes of a set, or three of UTF-8.
static constexpr int64_t RoomFor(int32_t inCount, int32_t inKind) {
    // Ten characters get room for 10 UniChars, 20 bytes of a set or 30 bytes of UTF-8. The product
    // is 64 bits wide because three times a large count exceeds int32_t.
    return int64_t(inCount) * (inKind == kUniChars ? 1 : inKind == kUTF8Chars ? 3 : 2);
}

StConvertedChars::StConvertedChars(const void* inChars, int32_t inCount, int32_t inFrom, int32_t inTo,
                                   VIntlMgr* inIntl) {
    // fChars points at the caller's own characters here, so they must outlive this object.
    if (inFrom == inTo || inCount <= 0) {
        fChars = inChars;
        fCount = std::max(inCount, 0);
        return;
    }
    const int64_t room = RoomFor(inCount, inTo);
    const size_t size = size_t(room) * (inTo == kUniChars ? sizeof(UniChar) : 1);
    if (room > INT32_MAX) return;
    // The 1024 bytes of fStack hold 512 converted UniChars; beyond that the heap is used, and a
    // failed allocation leaves fChars null.
    if (size > sizeof fStack) fHeap.reset(new (std::nothrow) uint8_t[size]);
    uint8_t* chars = size > sizeof fStack ? fHeap.get() : fStack;
    if (!chars) return;
    const VConversion done = ConvertChars(inChars, inCount, inFrom, chars, int32_t(room), inTo, inIntl);
    // A partial result is never shown: fChars stays null and the count 0.
    if (!done.all) return;
    fChars = chars;
    fCount = done.count;
}

} // namespace oldpack
