// How a document keeps its views, its caret and the area around them up to date.
#include "document/xVergoGeometry.h"
#include "text/xVergoResults.h"

#include <algorithm>
#include <cmath>

using namespace oldpack;

// ---- What has to be drawn anew ----

void xVergoDocument::MarkToRedraw(const Band& inBand) {
    // What has to be drawn is a single band that only grows until RedrawViews takes it. The first
    // mark starts it: with none pending, value_or yields the new band itself. Heights are in the
    // document's units, before the zoom.
    const Band band = fToRedraw.value_or(inBand);
    fToRedraw = {std::min(band.top, inBand.top), std::max(band.bottom, inBand.bottom)};
}

// Line numbers beyond either end are clamped, so callers may pass first - 2 or INT32_MAX. With
// several columns a later line can stand higher on the page than an earlier one, so whole pages
// are marked.
void xVergoDocument::MarkLines(int32_t inFirst, int32_t inLast) {
    const xVergoLines& lines = GetArea(kBody).lines;
    const xVergoLineSpot first = LocateBodyLine(*this, lines.GetLine(std::max(inFirst, 0)));
    const xVergoLineSpot last = LocateBodyLine(*this, lines.GetLine(std::min(inLast, lines.GetNbLines() - 1)));
    if (fParams.viewMode == xVergoDocParams::kPageView && fParams.columnCount > 1)
        MarkToRedraw({GetPageTop(*this, first.page), GetPageTop(*this, last.page + 1)});
    else
        MarkToRedraw({first.top, last.top + last.line->height});
}

void xVergoDocument::MarkChange(const xVergoLines::Change& inChange) {
    if (inChange.sameHeights) return MarkLines(inChange.first, inChange.first + inChange.inserted - 1);
    MarkLines(inChange.first - 2, INT32_MAX); // a line above may go with one that leaves its page
    // The text may have become shorter, so what stood below its last line must go too. MarkLines
    // has just set fToRedraw, which makes the dereference valid.
    MarkToRedraw({fToRedraw->top, INT32_MAX});
}

// Marks the selection as last drawn and forgets it, so that MarkSelection does not later compare
// its old offsets with new ones.
void xVergoDocument::MarkShownSelection() {
    const int32_t start = std::exchange(fShownSelection.start, 0), end = std::exchange(fShownSelection.end, 0);
    if (start == end) return;
    if (fShownSelection.area != kBody) return MarkToRedraw({});
    const xVergoLines& lines = GetArea(kBody).lines;
    MarkLines(lines.FindLineOfCharacter(start).index, lines.FindLineOfCharacter(end).index);
}

// Marks just what differs between the selection last drawn and the present one, which is then
// remembered as drawn. Two empty selections need nothing, as UpdateCaret takes care of the caret.
void xVergoDocument::MarkSelection() {
    ShownSelection selection{.area = fCurArea->number, .pictureInPage = fPicturesInPage.GetSelection()};
    GetEngine().GetSelection(selection.start, selection.end);
    if (trackedSelection) selection.start = trackedSelection->start, selection.end = trackedSelection->end;
    const ShownSelection shown = std::exchange(fShownSelection, selection);
    if (shown.pictureInPage != selection.pictureInPage) return MarkToRedraw({});
    if (shown == selection || (shown.start == shown.end && selection.start == selection.end)) return;
    if (shown.area != kBody || selection.area != kBody) return MarkToRedraw({});

    const auto mark = [this](int32_t from, int32_t to) {
        const xVergoLines& lines = GetLines();
        if (from < to) MarkLines(lines.FindLineOfCharacter(from).index, lines.FindLineOfCharacter(to - 1).index);
    };
    if (shown.start == shown.end) return mark(selection.start, selection.end);
    if (selection.start == selection.end) return mark(shown.start, shown.end);
    // Each pair of ends bounds what changed: from 10-20 to 10-30 the first call marks nothing and
    // the second covers characters 20 to 29.
    mark(std::min(shown.start, selection.start), std::max(shown.start, selection.start));
    mark(std::min(shown.end, selection.end), std::max(shown.end, selection.end));
}

// Needs an owner once something is marked; the callers here check for one. The selection is marked
// first so that its change joins the band, and the band is cleared even if the owner is not shown.
void xVergoDocument::RedrawViews(xVergoRedraw inWhen) {
    MarkSelection();
    const std::optional<Band> band = std::exchange(fToRedraw, std::nullopt);
    if (!band || !fOwner->IsShown()) return;
    if (fOwner->IsBelowMinimumSize()) return fOwner->Invalidate();
    constexpr double reach = 5; // letters reach out of their line a little, and so do the handles of a picture
    const double top = std::floor(band->top * fParams.zoom - reach);
    // The limit is applied before the cast because INT32_MAX times the zoom need not fit an
    // int32_t. At zoom 1.5 a band from 100 to 120 becomes 145 to 185.
    const double bottom = std::min(std::ceil(band->bottom * fParams.zoom + reach), double(INT32_MAX));
    for (xVergoView* view : fViews) view->RedrawBand(int32_t(top), int32_t(bottom), inWhen);
}

// Does nothing during an update. When a command draws later, the caret is left alone too; the
// owner's commands are updated even for a silent document.
void xVergoDocument::Redraw(bool inCaret, xVergoRedraw inWhen) {
    if (!fOwner || IsInUpdate()) return;
    const bool later = IsInCommand() && DrawsLater();
    if (!IsSilent()) {
        RedrawViews(later ? xVergoRedraw::kLater : inWhen);
        if (inCaret && !later) UpdateCaret();
    }
    fOwner->UpdateAllCommands();
}

void xVergoDocument::InvalidateViews() {
    MarkToRedraw({});
    for (xVergoView* view : fViews) view->Redraw(xVergoRedraw::kLater);
}

// ---- The caret ----

void xVergoDocument::UpdateCaret(bool inScroll) {
    if (IsInUpdate()) return;
    const xVergoEngine& text = GetEngine();
    // A range that ends with a break uses its start, since its end already lies beyond the break.
    const bool atStart = !text.HasRangeSelected() || fSelectionReversed || text.SelectionEndsWithBreak();
    const int32_t position = atStart ? text.GetSelectionDataStart() : text.GetSelectionDataEnd();
    const int32_t character = atStart ? text.GetSelectionStart() : text.GetSelectionEnd();
    const xVergoLineSpot spot = LocateLine(*this, position);
    // Kept even without an owner, and ShowHeaderOrFooter relies on its page. Lines and characters
    // count from 1: character 57 on a line with 50 before it is number 8.
    fCaretPosition = {spot.page, spot.column, spot.lineInColumn + 1, character - spot.line.before.characters + 1};
    if (!fOwner) return;

    const bool fits = FitsInCurrentArea(*this, spot.line.before.height + spot.line->height);
    if (!fits || fPicturesInPage.HasSelection()) return fOwner->ShowCaret(nullptr);
    const xVergoLineLayout::Caret caret = Measure(*this, spot).MeasureToOffset(position);
    const xVergoCaretPlace place{(spot.left + caret.x) * fParams.zoom, (spot.top + caret.top) * fParams.zoom,
                                 caret.height * fParams.zoom, text.GetCurrentProperty(PROP_ITALIC) != 0};
    if (inScroll) fOwner->ScrollToCaret(place);
    fOwner->ShowCaret(fOwner->IsEnterable() && !text.HasRangeSelected() ? &place : nullptr);
}

void xVergoDocument::UpdateCaretAndCommands() {
    UpdateCaret();
    if (fOwner) fOwner->UpdateAllCommands();
}

// ---- Sizes, rulers and bars ----

void xVergoDocument::UpdateViewSizes() {
    if (fViews.empty()) return;
    const VPoint size = GetDocumentSize(*this);
    for (xVergoView* view : fViews)
        view->SetContentSize(int32_t(size.x * fParams.zoom), int32_t(size.y * fParams.zoom));
}

// While rulers are hidden fShownParams keeps its old state, so page changes made meanwhile are
// reported at the next update that shows them.
void xVergoDocument::UpdateRulers() {
    if (!fOwner || !fParams.marginsShown) return;
    const bool pageChanged = !fParams.Equals(fShownParams);
    fShownParams = fParams;
    for (xVergoView* view : fViews) view->UpdateRulers(fParams.zoom, pageChanged);
}

// Hiding works for every owner, showing only for one that is enterable. ApplyViewOptions passes
// false for inArrange because it arranges the bars itself afterwards.
void xVergoDocument::ShowRulers(bool inShow, bool inArrange) {
    if (!fOwner || (inShow && !fOwner->IsEnterable())) return;
    for (xVergoView* view : fViews) view->ShowRulers(inShow, inShow && fParams.viewMode == xVergoDocParams::kPageView);
    if (inArrange) fOwner->ArrangeBars();
    if (fViews.empty()) return;
    UpdateViewSizes();
    UpdateCaret(false);
}

void xVergoDocument::PageSetupChanged() {
    if (!fOwner || IsSilent()) return;
    UpdateViewSizes();
    MarkToRedraw({});
    RedrawViews(xVergoRedraw::kNow);
    UpdateCaret();
    UpdateRulers();
    fOwner->PageSetupChanged();
}

void xVergoDocument::ApplyViewOptions(bool inKeepTitle) {
    if (!fOwner) return;
    InvalidateViews();
    for (xVergoView* view : fViews) view->ShowScrollBars(fParams.horizontalBarShown, fParams.verticalBarShown);
    if (fOwner->IsEnterable()) ShowRulers(fParams.marginsShown, false);
    fOwner->UpdateEditingLock();
    fOwner->ArrangeBars();
    if (!inKeepTitle) fOwner->TitleChanged();
    fOwner->StyleSheetsChanged();
    fOwner->UpdateAllCommands();
}

void xVergoDocument::SetDisplayMode(xVergoDocParams::ViewMode inMode) {
    if (std::exchange(fParams.viewMode, inMode) != inMode) SetModified(true);
    // Normal view has only the body, so a selected picture or a header being edited must be left
    // before the redraw.
    if (inMode == xVergoDocParams::kNormalView) {
        fPicturesInPage.Deselect();
        SelectBodyArea();
    }
    MarkToRedraw({});
    ShowRulers(fParams.marginsShown, true);
}

void xVergoDocument::SetZoom(double inZoom) {
    if (!VCHECK(inZoom >= 0.25 && inZoom <= 5)) return;
    fParams.zoom = inZoom;
    if (!fOwner) return;
    fOwner->ZoomChanged(inZoom);
    UpdateRulers();
    UpdateViewSizes();
    MarkToRedraw({});
    Redraw();
}

// ---- Headers and footers ----

void xVergoDocument::SetZoneShown(bool inHeader, bool inFirstPage, bool inShow) {
    xVergoDocParams& p = fParams;
    bool& shown =
        inHeader ? (inFirstPage ? p.firstHasHeader : p.hasHeader) : (inFirstPage ? p.firstHasFooter : p.hasFooter);
    int32_t& margin = inHeader ? (inFirstPage ? p.firstTopMargin : p.topMargin)
                               : (inFirstPage ? p.firstBottomMargin : p.bottomMargin);
    const int32_t zone =
        inHeader ? p.GetHeaderBodyTop(inFirstPage ? 0 : 1) : p.GetFooterBodyBottom(inFirstPage ? 0 : 1);
    if (std::exchange(shown, inShow) != inShow) SetModified(true);
    MarkToRedraw({});
    // Text must not run into a zone just shown: with a margin of 40 and a header ending at 60, the
    // margin becomes 60. Hiding the zone later does not give the space back.
    if (!inShow || margin >= zone) return;
    margin = zone;
    SetModified(true);
    UpdatePages();
}

void xVergoDocument::ShowHeaderOrFooter(xVergoAreaNumber inWhich, bool inShow) {
    const bool header = IsHeader(inWhich);
    SetZoneShown(header, fParams.IsFirstPageSpecial(fCaretPosition.page), inShow);
    // Hiding the kind of zone that is being edited moves the caret to the body, so it never stays
    // in a hidden one.
    if (!inShow && !IsBodyCurrent() && IsHeaderCurrent() == header) SelectBodyArea();
}

// All refusals come before the first change, so a wrong number leaves the view and the zones as
// they are.
int32_t xVergoDocument::SelectAreaByNumber(int32_t inNumber) {
    if (inNumber == kBody) {
        SelectBodyArea();
        return kDone;
    }
    if (inNumber < kBody || inNumber >= kAreaCount) return kNoSuchTextArea;
    const auto number = xVergoAreaNumber(inNumber);
    const bool first = number == kFirstHeader || number == kFirstFooter;
    const bool left = number == kLeftHeader || number == kLeftFooter;
    if ((first && !fParams.firstPageSpecial) || (left && !fParams.leftRightDifferent) ||
        GetFirstPageOf(number) > GetPages().GetPageCount())
        return kNoSuchTextArea;
    // Normal view works on the body alone, so page view has to come before the area is selected.
    if (fParams.viewMode == xVergoDocParams::kNormalView) SetDisplayMode(xVergoDocParams::kPageView);
    SetZoneShown(IsHeader(number), first, true);
    SetCurrentArea(number);
    return kDone;
}
