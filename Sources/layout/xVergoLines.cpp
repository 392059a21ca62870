#include "layout/xVergoLines.h"

#include <algorithm>

bool xVergoLine::operator==(const xVergoLine& inOther) const {
    return nbUnits == inOther.nbUnits && nbUnitsAfter == inOther.nbUnitsAfter && nbChars == inOther.nbChars &&
           availableWidth == inOther.availableWidth && height == inOther.height && ascent == inOther.ascent &&
           flags == inOther.flags && *start == *inOther.start &&
           (order && inOther.order ? *order == *inOther.order : order == inOther.order);
}

xVergoLines::xVergoLines(const xVergoLayoutSettings& inSettings, xVergoEngine& ioText)
    : fSettings(inSettings), fText(ioText), fBreaker(fSettings) {
    fText.SetObserver(this);
}

xVergoLines::~xVergoLines() { fText.SetObserver(nullptr); }

void xVergoLines::TextChanged(int32_t inPosition, int32_t inRemoved, int32_t inInserted) {
    const int32_t sizeBefore = fText.GetDataSize() + inRemoved - inInserted;
    fSameBefore = std::min(fSameBefore, inPosition);
    fSameAfter = std::min(fSameAfter, sizeBefore - inPosition - inRemoved);
    fIsChanged = true;
}

// Whether pages see no difference between two lines.
static bool IsSameForPages(const xVergoLine& inA, const xVergoLine& inB) {
    constexpr int32_t flags = kLastOfParagraph | kEndsWithPageBreak | kEndsWithColumnBreak;
    return inA.height == inB.height && (inA.flags & flags) == (inB.flags & flags);
}

xVergoLines::Change xVergoLines::Update(const Progress& inProgress) {
    if (!fIsChanged) return {};
    const int32_t size = fText.GetDataSize();
    const int32_t growth = size - fLines.GetTotal().units;

    // From the start of the paragraph in which the first change lies ...
    Place first = FindLine(fSameBefore);
    while (first && first.index > 0 && !(first->Has(kFirstOfParagraph) && first->nbUnitsAfter == 0))
        first = fLines.At(first.index - 1);
    int32_t position = first.before.units;
    std::shared_ptr<const xVergoFormat> format = first ? first->start : std::make_shared<xVergoFormat>();

    // ... until an old line begins where a new one would, behind the last change and with the same formatting.
    Change change{.first = first.index, .removed = GetNbLines() - first.index};
    std::vector<xVergoLine> lines;
    for (bool endsText = false; !endsText;) {
        const int32_t end = fText.FindParagraphEnd(position, endsText);
        fBreaker.BreakLines(fText.GetData(position, end), endsText, format, lines);
        position = end;
        if (inProgress) inProgress(position - first.before.units);
        if (endsText || position < size - fSameAfter) continue;
        const Place next = FindLine(position - growth);
        if (!next || next.before.units != position - growth || !next->Has(kFirstOfParagraph)) continue;
        if (next->start != format && *next->start != *format) continue;
        change.removed = next.index - first.index;
        break;
    }

    // Of these, the first and last that hold no change and came out as before are kept.
    Place old = first;
    std::span<xVergoLine> inserted = lines;
    for (; change.removed > 0 && !inserted.empty() && inserted.front() == *old; fLines.Next(old)) {
        if (old.before.units + old->nbUnits > fSameBefore) break;
        inserted = inserted.subspan(1);
        change.first++, change.removed--;
    }
    while (change.removed > 0 && !inserted.empty()) {
        const Place last = fLines.At(change.first + change.removed - 1);
        if (last.before.units < size - growth - fSameAfter || !(inserted.back() == *last)) break;
        inserted = inserted.first(inserted.size() - 1);
        change.removed--;
    }

    for (const xVergoLine& line : inserted) // closely spaced lines are lower than their letters
        fLetterReach = std::max(fLetterReach, line.ascent * 3 / 2 - line.height);
    change.inserted = int32_t(inserted.size());
    change.sameHeights = change.inserted == change.removed;
    for (size_t i = 0; i < inserted.size() && change.sameHeights; i++, fLines.Next(old))
        change.sameHeights = IsSameForPages(inserted[i], *old);
    fLines.Replace(change.first, change.removed, inserted);
    fSameBefore = fSameAfter = size;
    fIsChanged = false;
    return change;
}

xVergoLines::Change xVergoLines::Rebuild(const Progress& inProgress) {
    const int32_t count = GetNbLines();
    fLines.Clear();
    fSameBefore = fSameAfter = 0;
    fIsChanged = true;
    Change change = Update(inProgress);
    change.removed = count;
    change.sameHeights = false;
    return change;
}

xVergoLines::Place xVergoLines::FindLine(int32_t inPosition) const {
    const Place line = fLines.Find([=](const xVergoLineExtent& upToEnd) { return upToEnd.units > inPosition; });
    return line ? line : fLines.At(GetNbLines() - 1);
}

xVergoLines::Place xVergoLines::FindLineOfCharacter(int32_t inCharacter) const {
    const Place line = fLines.Find([=](const xVergoLineExtent& upToEnd) { return upToEnd.characters > inCharacter; });
    return line ? line : fLines.At(GetNbLines() - 1);
}

xVergoLines::Place xVergoLines::FindLineAtHeight(int32_t inY) const {
    const Place line = fLines.Find([=](const xVergoLineExtent& upToEnd) { return upToEnd.height > inY; });
    return line ? line : fLines.At(GetNbLines() - 1);
}

bool xVergoLines::CheckConsistency() const {
    return VCHECK(fText.GetDataSize() == fLines.GetTotal().units) &&
           VCHECK(fText.GetNbChars() == fLines.GetTotal().characters);
}
