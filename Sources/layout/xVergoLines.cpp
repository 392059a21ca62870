/*
 * Keeps the line table of a text in step with its edits. Each edit only narrows the stretches at
 * both ends of the text that are known to be unchanged; Update then breaks lines from somewhat
 * before the first change until a new line begins just as an old one did, and ReplaceLines puts in
 * only those that differ. Until then the list still describes the text as it was, so positions
 * behind a change have to be shifted by the growth of the text before a line is looked up.
 */
#include "layout/xVergoLines.h"

#include <algorithm>
#include <cmath>

// Starts are compared by what they hold, not by pointer, since lines that are broken again may
// have new ones. A line without an order equals only another without one.
bool xVergoLine::operator==(const xVergoLine& inOther) const {
    return nbUnits == inOther.nbUnits && nbUnitsAfter == inOther.nbUnitsAfter && nbChars == inOther.nbChars &&
           availableWidth == inOther.availableWidth && height == inOther.height && ascent == inOther.ascent &&
           flags == inOther.flags && *start == *inOther.start &&
           (order && inOther.order ? *order == *inOther.order : order == inOther.order);
}

// The text is not laid out here: fIsChanged begins as true with nothing known to be the same, so
// the first Update breaks all of it.
xVergoLines::xVergoLines(const xVergoLayoutSettings& inSettings, xVergoEngine& ioText)
    : fSettings(inSettings), fText(ioText), fBreaker(fSettings), fMayTurn(xVergoTextOrder::MayTurn(ioText.GetData())) {
    fText.SetObserver(this);
}

// The text must outlive the table, which signs off here so that no later edit reaches a table that
// is gone.
xVergoLines::~xVergoLines() { fText.SetObserver(nullptr); }

// Runs when the text already holds the edit, so its former size is worked out first. With 5 of 100
// units replaced by 8 at 40, the size is now 103, the first 40 units and the last 100 - 40 - 5 =
// 55 are the same. Several edits before an Update add up to one stretch that covers them all.
void xVergoLines::TextChanged(int32_t inPosition, int32_t inRemoved, int32_t inInserted) {
    const int32_t sizeBefore = fText.GetDataSize() + inRemoved - inInserted;
    fSameBefore = std::min(fSameBefore, inPosition);
    fSameAfter = std::min(fSameAfter, sizeBefore - inPosition - inRemoved);
    fIsChanged = true;
    fMayTurn = fMayTurn || xVergoTextOrder::MayTurn(fText.GetData(inPosition, inPosition + inInserted));
}

// Whether pages see no difference between two lines.
static bool IsSameForPages(const xVergoLine& inA, const xVergoLine& inB) {
    constexpr int32_t flags = kLastOfParagraph | kEndsWithPageBreak | kEndsWithColumnBreak;
    return inA.height == inB.height && (inA.flags & flags) == (inB.flags & flags);
}

xVergoLines::Place xVergoLines::FindRestart(const Place& inParagraph, int32_t inChanged) const {
    constexpr int32_t few = 64, linesBefore = 4; // a line looks no further ahead, but for a paragraph's first ones
    const int32_t last = inChanged - linesBefore;
    for (int32_t back = few; last > inParagraph.index + few; back *= 2) {
        Place found = inParagraph;
        const int32_t from = std::max(last - back, inParagraph.index + few);
        for (Place line = GetLine(from); line.index <= last; fLines.Next(line))
            if (line->nbUnitsAfter == 0 && !line->MayBeJoined()) found = line;
        if (found.index > inParagraph.index || from == inParagraph.index + few) return found;
    }
    return inParagraph;
}

// Takes positions of the old lines, and answers an empty range, with its start at inTo and its end
// at inFrom, when they all agree. Otherwise the end may lie behind inTo, as the last line is taken
// whole.
xVergoLines::Turned xVergoLines::FindTurned(int32_t inParagraph, int32_t inFrom, int32_t inTo) const {
    Turned turned{inTo, inFrom};
    if (!fMayTurn) return turned;
    for (Place line = FindLine(inFrom); line && line.before.units < inTo; fLines.Next(line)) {
        if (fBreaker.HoldsOrder(*line, line.before.units - inParagraph)) continue;
        turned.start = std::min(turned.start, line.before.units);
        turned.end = line.before.units + line->nbUnits;
    }
    return turned;
}

// Puts lines in place of old ones. Those at their start and end that hold no change and came out as before don't count.
xVergoLines::Change xVergoLines::ReplaceLines(Place inFirst, int32_t inRemoved, std::span<xVergoLine> inLines) {
    Change change{.first = inFirst.index, .removed = inRemoved};
    Place& old = inFirst;
    for (; change.removed > 0 && !inLines.empty() && inLines.front() == *old; fLines.Next(old)) {
        // A line that reaches into the change counts as new even when it measures the same,
        // because its text may differ.
        if (old.before.units + old->nbUnits > fSameBefore) break;
        inLines = inLines.subspan(1);
        change.first++, change.removed--;
    }
    // Still in old positions, as the list is replaced only below.
    const int32_t sameBehind = fLines.GetTotal().units - fSameAfter;
    while (change.removed > 0 && !inLines.empty()) {
        const Place last = fLines.At(change.first + change.removed - 1);
        if (last.before.units < sameBehind || !(inLines.back() == *last)) break;
        inLines = inLines.first(inLines.size() - 1);
        change.removed--;
    }

    change.inserted = int32_t(inLines.size());
    change.sameHeights = change.inserted == change.removed;
    for (size_t i = 0; i < inLines.size() && change.sameHeights; i++, fLines.Next(old))
        change.sameHeights = IsSameForPages(inLines[i], *old);
    fLines.Replace(change.first, change.removed, inLines);
    return change;
}

xVergoLines::Change xVergoLines::Update(const oldpack::VProgressCallBack& inProgress) {
    if (!fIsChanged) return {};
    const int32_t size = fText.GetDataSize();
    // A position p behind the changes was p - growth in the old lines: with 3 units added, what is
    // now at 60 was at 57.
    const int32_t growth = size - fLines.GetTotal().units;

    int32_t position = 0;  // of the paragraph, then of lines
    int32_t sameOrder = 0; // from here to its end, lines have the order that they had
    bool endsText = false;
    const auto getStart = [](const Place& line) {
        return line ? xVergoLineStart(*line) : xVergoLineStart(std::make_shared<xVergoFormat>());
    };
    const auto beginParagraph = [&](const xVergoLineStart& start) {
        const int32_t end = fText.FindParagraphEnd(position, endsText);
        const std::u16string_view text = fText.GetData(position, end);
        fBreaker.SetParagraph(text, endsText,
                              fMayTurn ? xVergoTextOrder::Resolve(text, start.format->tabs, start.nbUnitsAfter)
                                       : nullptr);
        const int32_t behind = std::max(position, size - fSameAfter);
        sameOrder = FindTurned(position - growth, behind - growth, end - growth).end + growth;
    };
    const int32_t character = FindLine(fSameBefore).before.characters;
    const Place paragraph = FindLine(fText.DescribeCharacters(character, character).paragraphDataStart);
    position = paragraph.before.units;
    beginParagraph(getStart(paragraph));

    // An edit can also turn text that stands before it in the paragraph, so the restart is sought
    // from the first line whose order is no longer right. Up to fSameBefore old and new positions
    // are the same, and no growth is taken off.
    const Place changed = FindLine(FindTurned(position, position, fSameBefore).start);
    const Place first = FindRestart(paragraph, changed.index);
    xVergoLineStart start = getStart(first);
    start.position = first.before.units - position;
    position = first.before.units;

    // From there until an old line begins where a new one would, behind the last change and in the same way.
    int32_t removed = GetNbLines() - first.index;
    const auto goesOnAsBefore = [&](const xVergoLineStart& next) {
        const Place old = FindLine(position - growth);
        if (!old || old.before.units != position - growth || !next.ContinuesAs(xVergoLineStart(*old))) return false;
        // Even a line with the same start can't be kept while its order, or that of one behind it
        // in the paragraph, has changed.
        if (position < sameOrder || old->MayBeJoined()) return false;
        removed = old.index - first.index;
        return true;
    };
    std::vector<xVergoLine> lines;
    for (bool finished = false; !finished;) {
        size_t known = lines.size();
        const bool hasMore = fBreaker.BreakLines(start, lines);
        while (known < lines.size() && !finished) {
            position += lines[known++].nbUnits;
            if (position < size - fSameAfter) continue;
            // The next line's start is in the batch if it was broken already, or else in what the
            // breaker left in start. Lines broken beyond the meeting point are dropped below.
            if (known < lines.size())
                finished = goesOnAsBefore(xVergoLineStart(lines[known]));
            else
                finished = hasMore || !endsText ? goesOnAsBefore(start) : true;
        }
        lines.erase(lines.begin() + ptrdiff_t(known), lines.end());
        if (hasMore) continue;
        // This may throw: the list and the bounds of the change are still untouched, so a later
        // Update can begin anew.
        if (inProgress) inProgress(position - first.before.units);
        if (!finished) beginParagraph(start);
    }

    const Change change = ReplaceLines(first, removed, lines);
    fSameBefore = fSameAfter = size;
    fIsChanged = false;
    return change;
}

xVergoLines::Change xVergoLines::Rebuild(const oldpack::VProgressCallBack& inProgress) {
    const int32_t count = GetNbLines();
    List before = std::exchange(fLines, {});
    const std::tuple state(fSameBefore, fSameAfter, fIsChanged);
    // Nothing counts as the same, so that Update doesn't stop early or leave out a line.
    fSameBefore = fSameAfter = 0;
    fIsChanged = true;
    Change change;
    try {
        change = Update(inProgress);
    } catch (...) {
        fLines = std::move(before);
        std::tie(fSameBefore, fSameAfter, fIsChanged) = state;
        throw;
    }
    // Update saw an empty list and couldn't count the old lines.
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

void xVergoLines::FitPicture(xVergoPictureObject& ioPicture, const xVergoFormat& inFormat) const {
    const double scale = GetPictureScale(ioPicture, inFormat, fSettings);
    // Rounding never makes a side vanish: 3 at a scale of 0.1 gives 1 and not 0, while a side of 0
    // stays 0.
    for (int32_t* length : {&ioPicture.width, &ioPicture.height})
        *length = std::max(int32_t(std::lround(*length * scale)), std::min(*length, 1));
}

// Holds only after an Update, not between an edit and the next one.
bool xVergoLines::CheckConsistency() const {
    return VCHECK(fText.GetDataSize() == fLines.GetTotal().units) &&
           VCHECK(fText.GetNbChars() == fLines.GetTotal().characters);
}
