// Whether a paragraph is read from right to left. Its first strong character tells that here; other programs want to be
// told.
#pragma once

#include <string_view>
#include <unicode/ubidi.h>
#include <utility>

class xVergoParagraphDirection {
public:
    void Add(std::u16string_view inText) {
        if (fDirection == UBIDI_NEUTRAL) fDirection = ubidi_getBaseDirection(inText.data(), int32_t(inText.size()));
    }
    bool TakeRightToLeft() { return std::exchange(fDirection, UBIDI_NEUTRAL) == UBIDI_RTL; } // at its end

private:
    UBiDiDirection fDirection = UBIDI_NEUTRAL;
};
