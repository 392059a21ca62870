/*
 * Collects marks for what must be drawn anew and turns them into one message. Every mark widens a
 * single band, fToRedraw, which RefreshView takes and empties once the document can be seen.
 * RefreshView also compares selection, parameters, style sheets and caret with the values kept
 * from the last time, and stores the new ones as it goes. The owner is told first, then the views.
 * Marks are made from the lines as they are at that moment, so those for old text must come before
 * it changes.
 */
#include "document/xVergoPresentation.h"

#include "document/xVergoGeometry.h"

#include <algorithm>

using namespace oldpack;

void xVergoPresentation::AttachView(xVergoView& inView) {
    fViews.push_back(&inView);
    // A new view has drawn nothing yet; the band is shared, so the others are drawn anew as well.
    InvalidateViews();
}

// Nobody sees what a program does to an area without a window.
bool xVergoPresentation::IsSeen() const { return HasViews() && !fDocument.GetOwner().IsOffscreen(); }

bool xVergoPresentation::AreRulersShown() const {
    return fDocument.GetParams().marginsShown && fDocument.GetOwner().IsEnterable();
}

// ---- What has to be drawn anew ----

void xVergoPresentation::InvalidateViews(const xVergoBand& inBand) {
    // One band is kept, not a list: 100 to 200 and 400 to 450 become 100 to 450. The default band
    // covers everything.
    const xVergoBand band = fToRedraw.value_or(inBand);
    fToRedraw = {std::min(band.top, inBand.top), std::max(band.bottom, inBand.bottom)};
}

// Both numbers are limited to existing lines, so callers may pass -2 or INT32_MAX.
void xVergoPresentation::MarkLines(int32_t inFirst, int32_t inLast) {
    const xVergoDocParams& params = fDocument.GetParams();
    const xVergoLines& lines = fDocument.GetArea(kBody).lines;
    const xVergoLineSpot first = LocateBodyLine(fDocument, lines.GetLine(std::max(inFirst, 0)));
    const xVergoLineSpot last = LocateBodyLine(fDocument, lines.GetLine(std::min(inLast, lines.GetNbLines() - 1)));
    // With columns side by side, a later line can stand higher than an earlier one, and their
    // heights would not enclose what lies between. Whole pages are marked instead.
    if (params.viewMode == xVergoDocParams::kPageView && params.columnCount > 1)
        InvalidateViews({GetPageTop(fDocument, first.page), GetPageTop(fDocument, last.page + 1)});
    else
        InvalidateViews({first.top, last.top + last.line->height});
}

void xVergoPresentation::MarkChange(const xVergoLines::Change& inChange) {
    if (!HasViews()) return;
    if (inChange.sameHeights) return MarkLines(inChange.first, inChange.first + inChange.inserted - 1);
    MarkLines(inChange.first - 2, INT32_MAX); // a line above may go with one that leaves its page
    // MarkLines ends at the last line there is now; what was drawn below it before has to go too.
    // fToRedraw surely has a value here, because MarkLines has just set it.
    InvalidateViews({fToRedraw->top, INT32_MAX});
}

void xVergoPresentation::MarkRange(int32_t inFrom, int32_t inTo) {
    if (inFrom >= inTo) return;
    const xVergoLines& lines = fDocument.GetArea(kBody).lines;
    xVergoLines::Place first = lines.FindLineOfCharacter(inFrom);
    while (first.index && first->nbUnitsAfter && first.before.characters == inFrom) // one that began further above
        first = lines.GetLine(first.index - 1);
    // inTo is behind the range, so the last line is that of the character before it.
    MarkLines(first.index, lines.FindLineOfCharacter(inTo - 1).index);
}

void xVergoPresentation::MarkShownSelection() {
    // Emptied at once, because these positions mean nothing in the changed text. The next
    // RefreshView then finds no old range and marks just the new one.
    const int32_t start = std::exchange(fShown.start, 0), end = std::exchange(fShown.end, 0);
    if (!HasViews() || start == end) return;
    fShown.area == kBody ? MarkRange(start, end + 1) : InvalidateViews();
}

void xVergoPresentation::MarkSelection(const Shown& inOld, const Shown& inNew) {
    // Pictures may stand on many pages, so everything is drawn anew.
    if (inOld.pictureInPage != inNew.pictureInPage) return InvalidateViews();
    const bool hadRange = inOld.start != inOld.end, hasRange = inNew.start != inNew.end;
    if (!hadRange && !hasRange) return;
    if (inOld.area != kBody || inNew.area != kBody) return InvalidateViews();
    if (!hadRange) return MarkRange(inNew.start, inNew.end);
    if (!hasRange) return MarkRange(inOld.start, inOld.end);
    // Only what differs between the two ranges is marked. From 10–20 to 10–25 the first call gets
    // an empty range and the second 20–25. Ranges far apart are covered as well: 10–20 to 50–60
    // marks 10–50 and 20–60.
    MarkRange(std::min(inOld.start, inNew.start), std::max(inOld.start, inNew.start));
    MarkRange(std::min(inOld.end, inNew.end), std::max(inOld.end, inNew.end));
}

void xVergoPresentation::MarkDrop(const std::optional<Drop>& inDrop) {
    if (inDrop) inDrop->area == kBody ? MarkRange(inDrop->position, inDrop->position + 1) : InvalidateViews();
}

// ---- The caret ----

std::optional<xVergoCaretPlace> xVergoPresentation::FindCaret() const {
    const xVergoEngine& text = fDocument.GetEngine();
    const int32_t position = GetCaretEnd(fDocument).position;
    const xVergoLineSpot spot = LocateLine(fDocument, position);
    const bool fits = FitsInCurrentArea(fDocument, spot.line.before.height + spot.line->height - 1); // or fills it
    // A selected picture takes the place of the caret. For a range a place is still given, with
    // isShown false, so that views can follow its moving end.
    if (!fits || fDocument.GetPicturesInPage().HasSelection()) return std::nullopt;
    const xVergoLineLayout::Caret caret = Measure(fDocument, spot).MeasureToOffset(position);
    return xVergoCaretPlace{spot.left + caret.x,       double(spot.top + caret.top),
                            double(caret.height),      text.GetCurrentProperty(PROP_ITALIC) != 0,
                            caret.isBehindRightToLeft, fDocument.GetOwner().IsEnterable() && !text.HasRangeSelected()};
}

xVergoPresentation::Range xVergoPresentation::GetRange() const {
    return {fDocument.GetEngine().GetSelectionStart(), fDocument.GetEngine().GetSelectionEnd()};
}

bool xVergoPresentation::UpdateCaret() {
    const std::optional<xVergoCaretPlace> caret = FindCaret();
    // The place is kept only for the very range it was asked for; any other one ends that.
    if (fKeptRange != GetRange()) fKeptRange.reset();
    // The new caret is stored even if the views are not to follow, so the same move isn't reported
    // later.
    return std::exchange(fCaret, caret) != caret && !fKeptRange;
}

void xVergoPresentation::KeepPlace() { fKeptRange = GetRange(); }

// ---- Telling the views ----

xVergoPresentation::Shown xVergoPresentation::GetShown() const {
    Shown shown{.area = fDocument.GetCurrentAreaNumber(),
                .isReversed = fDocument.GetEngine().IsSelectionReversed(),
                .pictureInPage = fDocument.GetPicturesInPage().GetSelection(),
                .drop = drop};
    fDocument.GetEngine().GetSelection(shown.start, shown.end);
    // While the mouse draws a selection, its range is shown and the text's own is left as it is.
    if (trackedSelection) shown.start = trackedSelection->start, shown.end = trackedSelection->end;
    return shown;
}

void xVergoPresentation::RefreshView() {
    // Nothing is lost: the marks and old values stay until a call after the update.
    if (fDocument.IsInUpdate()) return;
    const xVergoDocParams& params = fDocument.GetParams();
    const bool isEnterable = fDocument.GetOwner().IsEnterable();
    const uint32_t styleSheets = fDocument.GetStyleSheets().GetLastChange();
    const uint32_t selections = fDocument.GetEngine().GetSelections();
    const Shown before = std::exchange(fShown, GetShown());
    // The counter also tells of a selection made anew at the same place, which a comparison of
    // positions would miss.
    const bool isSelected = std::exchange(fShownSelections, selections) != selections || before.area != fShown.area;
    // Text was selected while the same picture stayed selected, so the picture gives way. If the
    // picture itself has just changed, it stays. fShown was already taken and has to be corrected
    // by hand.
    if (isSelected && before.pictureInPage == fShown.pictureInPage) { // the keys go along
        fDocument.GetPicturesInPage().Deselect();
        fShown.pictureInPage = -1;
    }

    xVergoDocumentChange change;
    change.isLater = fDocument.IsInCommand() && fDocument.DrawsLater();
    change.styleSheets = std::exchange(fShownStyleSheets, styleSheets) != styleSheets;
    change.parameters = std::exchange(fWasEnterable, isEnterable) != isEnterable || !params.Equals(fShownParams);
    // The exchange stands first so that it runs in any case; behind the comparison it could be
    // skipped and the touch reported twice.
    change.selection = std::exchange(fIsTouched, false) || before != fShown;
    if (change.parameters) fShownParams = params;

    // While nobody sees the document, the band is left to grow and is handed over when it is seen
    // again.
    if (IsSeen()) {
        if (change.parameters) InvalidateViews();
        if (before != fShown) MarkSelection(before, fShown);
        if (before.drop != fShown.drop) MarkDrop(before.drop), MarkDrop(fShown.drop);
        // After the marks above, which belong to this message.
        change.redraw = std::exchange(fToRedraw, std::nullopt);
        const bool isMoved = change.redraw || change.selection || fCaretIsDue;
        if (change.redraw) {
            const VPoint size = GetDocumentSize(fDocument);
            change.size = std::exchange(fShownSize, size) != size;
        }
        // UpdateCaret stands first, as it must store the caret even when one is due anyway.
        if (isMoved && !change.isLater) change.caret = UpdateCaret() || fCaretIsDue;
        // If drawing is put off, so is the caret: the next call finds it due and reports it, even
        // if nothing else has moved.
        fCaretIsDue = isMoved && change.isLater;
        change.picture = std::exchange(fPictureIsDue, false) && fDocument.GetPicturesInPage().HasSelection();
    }
    if (!change.redraw && !change.parameters && !change.styleSheets && !change.selection && !change.caret) return;
    // The owner hears of changes even when no view can be seen; RedrawViews tests that for the
    // views.
    fDocument.GetOwner().DocumentChanged(change);
    RedrawViews(change);
}

void xVergoPresentation::RedrawViews(const xVergoDocumentChange& inChange) {
    if (!IsSeen()) return;
    for (xVergoView* view : fViews) view->DocumentChanged(inChange);
}
