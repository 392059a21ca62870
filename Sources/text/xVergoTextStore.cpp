/*
 * Keeps text in one buffer with a gap: fGap units stand at the front and the rest at the very end.
 * Reading across the gap moves it aside; replacing brings it to the place and fills it.
 */
#include "text/xVergoTextStore.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>

void xVergoTextStore::Free::operator()(char16_t* inUnits) const { std::free(inUnits); }

static void Move(char16_t* outTo, const char16_t* inFrom, int32_t inCount) {
    // The two places may overlap, and an empty store has a null pointer, which must not reach
    // memmove.
    if (inCount > 0) std::memmove(outTo, inFrom, size_t(inCount) * sizeof(char16_t));
}

std::u16string_view xVergoTextStore::Get(int32_t inFrom, int32_t inTo) const {
    inTo = std::clamp(inTo, 0, fSize);
    inFrom = std::clamp(inFrom, 0, inTo);
    // Goes to the nearer end: with the gap at 10, asking for 8 to 30 moves 2 units, not 20.
    if (inFrom < fGap && inTo > fGap) MoveGap(fGap - inFrom < inTo - fGap ? inFrom : inTo);
    const char16_t* begin = fUnits.get() + inFrom;
    return {inTo <= fGap ? begin : begin + (fCapacity - fSize), size_t(inTo - inFrom)};
}

bool xVergoTextStore::Replace(int32_t inFrom, int32_t inTo, std::u16string_view inText) {
    // Counted in 64 bits, so a sum that is too large is refused and does not overflow. Unlike in
    // Get, the places are not clamped and must lie within the text.
    const int64_t size = int64_t(fSize) - (inTo - inFrom) + int64_t(inText.size());
    if (size > fMaxSize || (size > fCapacity && !Grow(int32_t(size)))) return false;
    // What is removed joins the gap; only units between the two move.
    if (fGap < inFrom) MoveGap(inFrom);
    if (fGap > inTo) MoveGap(inTo);
    fGap = inFrom;
    fSize -= inTo - inFrom;
    Move(fUnits.get() + fGap, inText.data(), int32_t(inText.size()));
    fGap += int32_t(inText.size());
    fSize = int32_t(size);
    return true;
}

void xVergoTextStore::Clear() {
    fUnits.reset();
    fCapacity = fSize = fGap = 0;
}

void xVergoTextStore::MoveGap(int32_t inPosition) const {
    char16_t* units = fUnits.get();
    const int32_t room = fCapacity - fSize;
    if (inPosition < fGap)
        Move(units + inPosition + room, units + inPosition, fGap - inPosition);
    else
        Move(units + fGap, units + fGap + room, inPosition - fGap);
    fGap = inPosition;
}

bool xVergoTextStore::Grow(int32_t inSize) {
    // An eighth more and 64 units keep typing from growing the buffer each time: 800 gives 964.
    const int32_t capacity = int32_t(std::min<int64_t>(fMaxSize, int64_t(inSize) + inSize / 8 + 64));
    auto* units = static_cast<char16_t*>(std::malloc(size_t(capacity) * sizeof(char16_t)));
    if (!units) return false;
    const int32_t after = fSize - fGap;
    Move(units, fUnits.get(), fGap);
    Move(units + capacity - after, fUnits.get() + fCapacity - after, after);
    fUnits.reset(units);
    fCapacity = capacity;
    return true;
}
