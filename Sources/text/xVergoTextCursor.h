// The one way to read styled text. A cursor steps over it item by item: characters, as many as stand together; a
// property block; an object block.
//
//     for (xVergoTextCursor cursor(text); cursor.Next();)
//         if (cursor.IsText()) count += cursor.GetText().size();
//
// A cursor over whole objects passes an object in one step. One over the shown text goes on inside it: a break yields
// its return, a computed object what it shows. It never leaves the text it was given: at a block that runs past the end
// it stops, and says so.
#pragma once

#include "text/xVergoBlocks.h"

#include <algorithm>

class xVergoTextCursor {
public:
    enum Walk : uint8_t { kWholeObjects, kShownText };

    // Positions are counted from inOrigin, the place of the text's first unit in a longer one. The text may begin
    // inside what an object shows, which goes on for inUnitsAfter.
    explicit xVergoTextCursor(std::u16string_view inText, Walk inWalk = kWholeObjects, int32_t inOrigin = 0,
                              int32_t inUnitsAfter = 0)
        : fText(inText), fObjectEnd(std::min(inText.size(), size_t(inUnitsAfter))), fOrigin(inOrigin), fWalk(inWalk) {}

    // Text comes in pieces of at most that size, so that nobody reads far ahead who may stop soon.
    void LimitText(size_t inUnits) { fLongest = inUnits; }

    bool Next(); // to the next item; false at the end
    bool IsDamaged() const { return fDamaged; }

    bool IsText() const { return fKind == kText; }
    bool IsProperty() const { return fKind == kProperty; }
    bool IsObject() const { return fKind == kObject; }

    int32_t GetPosition() const { return fOrigin + int32_t(fPosition); } // of the item
    int32_t GetEnd() const { return fOrigin + int32_t(fNext); }          // where the next one begins

    std::u16string_view GetText() const { return fText.substr(fPosition, fNext - fPosition); }
    uint16_t GetTag() const { return fTag; }    // of a block: the property's number, or the object's tag
    int32_t GetValue() const { return fValue; } // of the property
    const xVergoObject& GetObject() const { return fObject; }

    // The item lies in the text that an object shows: none of its characters counts, the object does.
    bool IsInObject() const { return fPosition < fObjectEnd && fPosition != fObjectStart; }
    bool IsInField() const { return IsInObject() && fOuterTag != kHyperlinkObject; } // nobody has typed it

private:
    enum Kind : uint8_t { kNothing, kText, kProperty, kObject };

    bool ReadBlock();

    std::u16string_view fText;
    size_t fPosition = 0, fNext = 0;
    size_t fObjectStart = SIZE_MAX, fObjectEnd; // of the last object whose text was entered
    size_t fLongest = SIZE_MAX;
    int32_t fOrigin;
    int32_t fValue = 0;
    uint16_t fTag = 0, fOuterTag = 0; // that of the same object
    Walk fWalk;
    Kind fKind = kNothing;
    bool fDamaged = false;
    xVergoObject fObject;
};
