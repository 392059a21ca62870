/*
 * Splits styled text into items: a unit of 0 begins a block, anything else is text up to the next
 * 0. Next sets the range and kind of an item and leaves blocks to ReadBlock, which checks their
 * sizes before it uses them. After a block that doesn't fit, each further call answers false.
 */
#include "text/xVergoTextCursor.h"

#include <algorithm>
#include <cstring>

bool xVergoTextCursor::Next() {
    fPosition = fNext;
    fKind = kNothing;
    if (fPosition >= fText.size() || fDamaged) return false;
    if (fText[fPosition] == 0) return !(fDamaged = !ReadBlock());
    const size_t end = fPosition < fObjectEnd ? fObjectEnd : fText.size(); // what an object shows is an item of its own
    const std::u16string_view text = fText.substr(fPosition, std::min(end - fPosition, fLongest));
    fNext = fPosition + std::min(text.find(u'\0'), text.size());
    // A limit may fall between the halves of a surrogate pair; the piece then gets one unit more
    // than fLongest.
    if (fNext < end && U16_IS_LEAD(fText[fNext - 1]) && U16_IS_TRAIL(fText[fNext])) fNext++;
    fKind = kText;
    return true;
}

bool xVergoTextCursor::ReadBlock() {
    const bool inObject = fPosition < fObjectEnd;
    // A block inside an object has to end within that object, not just within the text.
    const std::u16string_view rest = fText.substr(0, inObject ? fObjectEnd : fText.size()).substr(fPosition);
    const auto getLong = [&](size_t inAt) {
        uint32_t value;
        std::memcpy(&value, rest.data() + inAt, sizeof value);
        return value;
    };
    if (rest.size() < kPropertyBlockSize) return false;
    fTag = rest[1];
    if (fTag < kFirstObjectTag) {
        fValue = int32_t(getLong(2));
        fNext = fPosition + kPropertyBlockSize;
        fKind = kProperty;
        return true;
    }
    if (rest.size() < kObjectHeaderSize) return false;
    const uint32_t size = getLong(2), hidden = getLong(4);
    if (size > rest.size() - kObjectHeaderSize || hidden > size) return false;
    fObject = {fTag, rest.substr(kObjectHeaderSize, size), {}};
    if (fTag >= kPageNumberObject) fObject.shown = fObject.data.substr(hidden);
    const size_t end = fPosition + kObjectHeaderSize + size;
    // With 10 units of data, 6 of them hidden, the next item begins at the last 4.
    fNext = fWalk == kShownText ? end - fObject.shown.size() : end;
    // Objects inside another one leave this alone, so that IsInField asks for the outer one.
    if (!inObject) fObjectStart = fPosition, fObjectEnd = end, fOuterTag = fTag;
    fKind = kObject;
    return true;
}
