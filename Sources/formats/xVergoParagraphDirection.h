// Whether a paragraph is read from right to left. Its first strong character tells that here; other programs want to be
// told. Where its tabs count from the left, as in rows of tables, they must not be: they would turn its columns around.
#pragma once

#include "text/xVergoProperties.h"

#include <string_view>
#include <unicode/ubidi.h>
#include <utility>

class xVergoParagraphDirection {
public:
    void Add(std::u16string_view inText) {
        if (fDirection == UBIDI_NEUTRAL) fDirection = ubidi_getBaseDirection(inText.data(), int32_t(inText.size()));
        fHasTabs = fHasTabs || inText.find(u'\t') != inText.npos;
    }
    bool TakeRightToLeft(int32_t inAlignment) { // at its end
        const bool hasColumns = std::exchange(fHasTabs, false) && !IsMirrored(true, inAlignment);
        return std::exchange(fDirection, UBIDI_NEUTRAL) == UBIDI_RTL && !hasColumns;
    }

private:
    UBiDiDirection fDirection = UBIDI_NEUTRAL;
    bool fHasTabs = false;
};
