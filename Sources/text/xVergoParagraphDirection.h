// Whether a paragraph is read from right to left. The first strong character that somebody has typed tells that here,
// so that a letter reads alike whatever its fields show. Only where nothing else stands, these tell it. Other programs
// want to be told. Where its tabs count from the left, as in rows of tables, they must not be: they would turn its
// columns around.
#pragma once

#include "text/xVergoProperties.h"

#include <string_view>
#include <unicode/ubidi.h>
#include <utility>

class xVergoParagraphDirection {
public:
    void Add(std::u16string_view inText, bool inIsInField = false) {
        UBiDiDirection& direction = inIsInField ? fOfFields : fOfTyped;
        if (direction == UBIDI_NEUTRAL) direction = ubidi_getBaseDirection(inText.data(), int32_t(inText.size()));
    }
    bool IsRightToLeft() const { return (fOfTyped == UBIDI_NEUTRAL ? fOfFields : fOfTyped) == UBIDI_RTL; }

    // What other programs are told, at its end.
    void AddTab() { fHasTabs = true; }
    bool TakeRightToLeft(int32_t inAlignment) {
        const bool hasColumns = std::exchange(fHasTabs, false) && !IsMirrored(true, inAlignment);
        const bool isRightToLeft = IsRightToLeft();
        fOfTyped = fOfFields = UBIDI_NEUTRAL;
        return isRightToLeft && !hasColumns;
    }

private:
    UBiDiDirection fOfTyped = UBIDI_NEUTRAL, fOfFields = UBIDI_NEUTRAL;
    bool fHasTabs = false;
};
