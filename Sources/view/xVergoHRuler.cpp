/*
 * Draws the horizontal ruler of a document view and lets the mouse drag its marks. GetShown takes
 * a snapshot of what the document says at the caret, and GetPlaces turns a snapshot into positions
 * along the ruler, with zoom, scrolling and a running drag worked in. Drawing uses the snapshot
 * kept in fShown, while the mouse methods take a fresh one. A press goes through FindIndent and
 * FindEdge to one of the Move methods, which let TrackMark follow the mouse and write to the
 * document only after it has answered.
 */
#include "view/xVergoHRuler.h"

#include "Platform/drawing/Theme.h"
#include "controls/VFocusMgr.h"
#include "document/xVergoCommandNumber.h"
#include "document/xVergoEditing.h"
#include "document/xVergoGeometry.h"
#include "document/xVergoRanges.h"
#include "graphics/VPainter.h"
#include "text/xVergoTextExtraction.h"
#include "view/xVergoFrame.h"
#include "views/VCursor.h"

#include <algorithm>

using namespace oldpack;

constexpr int32_t kIndentIDs[] = {PROP_LEFT_INDENT, PROP_FIRST_INDENT, PROP_RIGHT_INDENT};
constexpr int32_t kFirstTop = 1, kIndentTop = 11, kBothTop = 16, kTabTop = 12; // of the marks
constexpr int32_t kFirstTip = 7;                                               // where that mark points to
constexpr int32_t kHalfMark = 4, kNear = 6;                                    // across; to catch an edge

// ---- What it shows ----

xVergoHRuler::Shown xVergoHRuler::GetShown() const {
    const xVergoEngine& text = fDocument.GetEngine();
    const xVergoCaretPosition caret = GetCaretPosition(fDocument);
    Shown shown;
    shown.page = caret.page, shown.column = caret.column;
    shown.isBody = fDocument.IsBodyCurrent();
    for (size_t i = 0; i < std::size(kIndentIDs); i++) {
        shown.indents[i] = text.GetCurrentProperty(kIndentIDs[i]);
        // A state of false counts as mixed: the mark is drawn grey, and MoveIndent then accepts
        // even an unchanged value.
        shown.isMixed[i] = !text.GetPropertyState(kIndentIDs[i]);
    }
    shown.isMirrored = IsMirrored(fDocument.GetLines().FindLine(GetCaretEnd(fDocument).position)->IsRightToLeft(),
                                  text.GetCurrentProperty(PROP_ALIGNMENT));
    shown.tabs = text.GetCurrentTabs();
    shown.tabsAreMixed = !text.GetPropertyState(PROP_TAB);
    return shown;
}

void xVergoHRuler::DocumentChanged(const xVergoDocumentChange& inChange) {
    // The new snapshot is stored even if nothing is redrawn, so the next comparison is with the
    // latest state. Zoom and margins are not in it, hence the separate test for changed
    // parameters.
    const Shown before = std::exchange(fShown, GetShown());
    if (inChange.parameters || before != fShown) Redraw(kRedrawLater);
}

double xVergoHRuler::GetStart() const {
    // Brings a position in the view into the ruler's own coordinates: scrolling takes it to the
    // left, and the difference of the two left bounds makes up for views that begin at different
    // places.
    return fView.GetPageOffset() - fView.GetScrollOffset().x + fView.GetBounds().left - GetBounds().left;
}

xVergoHRuler::Places xVergoHRuler::GetPlaces(const Shown& inShown) const {
    Places places;
    // A copy, because a running drag is worked into it below. Bands and marks then follow the
    // mouse while the document keeps its old values.
    places.params = fDocument.GetParams();
    places.isMirrored = inShown.isMirrored;
    xVergoDocParams& params = places.params;
    if (const auto& drag = GetDragMark()) {
        if (drag->mark == kLeftMargin) params.leftMargin = drag->value;
        if (drag->mark == kRightMargin) params.rightMargin = drag->value;
        if (drag->mark == kHalfColumnSpacing) params.columnSpacing = 2 * drag->value;
    }
    const bool hasPages = params.viewMode == xVergoDocParams::kPageView;
    const double zoom = params.zoom, start = GetStart();
    // The margin is in document points and has to be scaled; GetViewTextLeft is added as it is.
    const double left = hasPages ? params.GetPageLeftMargin(inShown.page) * zoom : params.GetViewTextLeft();
    const int32_t width = params.GetTextWidth(true), column = params.GetTextWidth(false);
    // Without pages, the page begins with the text and ends one right margin behind it.
    places.page = hasPages ? start : start + left;
    places.pageEnd =
        hasPages ? start + params.paperRect.width * zoom : start + left + (width + params.rightMargin) * zoom;
    places.text = places.column = start + left;
    places.textEnd = places.columnEnd = places.text + width * zoom;
    // Outside the body, or with one column, the column stays as wide as the text and there are no
    // gaps.
    if (!inShown.isBody || params.columnCount < 2) return places;

    const int32_t first = params.GetColumnLeft(inShown.page, 0);
    // Column places are taken relative to the first column, which lies at the start of the text.
    // With columns at 72 and 300 points and a zoom of 2, the second begins 456 pixels behind the
    // first.
    const auto at = [&](int32_t index) {
        return places.text + (params.GetColumnLeft(inShown.page, index) - first) * zoom;
    };
    if (hasPages) {
        places.column = at(inShown.column);
        // A gap reaches from the end of one column to the start of the next, so there is one less
        // than there are columns.
        for (int32_t i = 1; i < params.columnCount; i++) places.gaps.emplace_back(at(i - 1) + column * zoom, at(i));
    }
    places.columnEnd = places.column + column * zoom;
    // Without pages, only one column's width is shown, whatever the column count.
    if (!hasPages) places.textEnd = places.columnEnd;
    return places;
}

// ---- Drawing ----

void xVergoHRuler::Draw(VPainter& ioPainter) {
    // The places are worked out anew for each drawing, since scrolling and drags change them
    // without changing fShown.
    const Places places = GetPlaces(fShown);
    DrawBands(ioPainter, places);
    DrawTabs(ioPainter, fShown, places);
    DrawIndents(ioPainter, fShown, places);
}

void xVergoHRuler::DrawBands(VPainter& ioPainter, const Places& inPlaces) const {
    const auto fill = [&](platform::ThemeColor color, double from, double to) {
        ioPainter.SetFillColorDirect(GetThemeColor(color));
        // Both ends are cut to whole pixels before the width is taken, so that neighbouring bands
        // meet. From 10.6 to 20.4 gives 10 and a width of 10, ending where a band from 20.4
        // begins; cutting the difference would give 9 and leave a slit.
        ioPainter.FillRect(int32_t(from), kBandStart, int32_t(to) - int32_t(from), kBandSize);
    };
    DrawFramedTextBox(ioPainter, kBackgroundElement, kNormalState);
    // The order matters: the text covers the middle of the page band, the gaps then cover parts of
    // the text, and the graduations go on top.
    fill(platform::ThemeColor::kRulerMargin, inPlaces.page, inPlaces.pageEnd);
    fill(platform::ThemeColor::kField, inPlaces.text, inPlaces.textEnd);
    for (const auto& [from, to] : inPlaces.gaps) fill(platform::ThemeColor::kRulerMargin, from, to);
    DrawGraduations(ioPainter, false, inPlaces.FromStart(0), std::max(0, int32_t(inPlaces.page)),
                    std::min(GetWidth(), int32_t(inPlaces.pageEnd)));
    ioPainter.SetLineColor(kEdgeColor);
    ioPainter.DrawLine(0, GetHeight() - 1, GetWidth(), GetHeight() - 1);
}

void xVergoHRuler::DrawIndents(VPainter& ioPainter, const Shown& inShown, const Places& inPlaces) {
    const auto draw = [&](const std::array<int32_t, 3>& indents, const std::array<bool, 3>& isGrey) {
        fIcons.Draw(ioPainter, isGrey[2] ? "RightMarginGrayed" : "RightMargin",
                    inPlaces.FromEnd(indents[2]) - kHalfMark, kIndentTop);
        fIcons.Draw(ioPainter, isGrey[0] ? "LeftMarginGrayed" : "LeftMargin",
                    inPlaces.FromStart(indents[0]) - kHalfMark, kIndentTop);
        // The first indent is relative to the left one: with 36 and -18 its mark stands at 18
        // points.
        fIcons.Draw(ioPainter, isGrey[1] ? "FirstIndentGrayed" : "FirstIndent",
                    inPlaces.FromStart(indents[0] + indents[1]) - kHalfMark, kFirstTop);
    };
    const auto& drag = GetDragMark();
    // Marks behind kRightIndent are margins, gaps and tab stops. Dragging these leaves the indent
    // values alone, so one pass is enough.
    if (!drag || drag->mark > kRightIndent) return draw(inShown.indents, inShown.isMixed);

    // Those that move stay behind in grey.
    const bool movesLeft = drag->mark <= kLeftAndFirst;
    const bool movesFirst = drag->mark == kLeftAndFirst || drag->mark == kFirstIndent;
    draw(inShown.indents, {movesLeft, movesFirst, drag->mark == kRightIndent});
    std::array<int32_t, 3> moved = inShown.indents;
    // For kLeftAndFirst only the left value changes; the first indent follows because it is
    // counted from there.
    moved[movesLeft ? 0 : drag->mark == kFirstIndent ? 1 : 2] = drag->value;
    // The first line has to stay where it is. With a left indent of 36 dragged to 50, a first
    // indent of 0 becomes -14, and 50 - 14 is 36 again.
    if (drag->mark == kLeftIndent) moved[1] += inShown.indents[0] - drag->value;
    draw(moved, inShown.isMixed);
}

void xVergoHRuler::DrawTabs(VPainter& ioPainter, const Shown& inShown, const Places& inPlaces) {
    const auto draw = [&](uint8_t kind, bool isGrey, int32_t position) {
        fIcons.DrawTab(ioPainter, kind, isGrey, inPlaces.FromStart(position) - kHalfMark, kTabTop);
    };
    const auto& drag = GetDragMark();
    // Negative without a drag and for marks that are not tab stops, such as kRightIndent, which
    // gives 3 - 7 = -4.
    const int32_t dragged = drag ? drag->mark - kTabs : -1;
    for (int32_t i = 0; i < inShown.tabs.GetCount(); i++) {
        const xVergoTab& tab = inShown.tabs.GetTab(i);
        draw(tab.kind, inShown.tabsAreMixed || i == dragged, tab.position);
    }
    // Of a tab stop that is pulled off, only the grey mark at its old place remains.
    if (dragged < 0 || drag->isRemoved) return;
    // MoveTab numbers a new tab stop one behind the last, so it has no entry in the list and takes
    // the kind chosen for new ones.
    const bool isNew = dragged >= inShown.tabs.GetCount();
    draw(isNew ? fDocument.GetPresentation().newTabKind : inShown.tabs.GetTab(dragged).kind, false, drag->value);
}

// ---- The mouse ----

// The marks catch the mouse where they are drawn, from their tips on: between and beside those lies the margin.
std::optional<xVergoHRuler::Found> xVergoHRuler::FindIndent(const VPoint& inPoint, const Shown& inShown,
                                                            const Places& inPlaces) const {
    const double left = inPlaces.FromStart(inShown.indents[0]), right = inPlaces.FromEnd(inShown.indents[2]);
    const double first = inPlaces.FromStart(inShown.indents[0] + inShown.indents[1]);
    // How far the mouse is from the tip, which is also how far it may be to either side, up to
    // kHalfMark. At y = 5 the upper mark catches 2 pixels on each side. From 8 to 10 the value is
    // negative and nothing is caught, which leaves these rows to FindEdge.
    const int32_t fromTip = inPoint.y < kIndentTop ? kFirstTip - inPoint.y : inPoint.y - kIndentTop;
    const auto isAt = [&](double x) { return std::abs(inPoint.x - x) <= std::min(fromTip, kHalfMark); };
    if (inPoint.y < kIndentTop) return isAt(first) ? std::optional<Found>({kFirstIndent, first}) : std::nullopt;
    // The upper part of the left mark moves it alone, from kBothTop on the first indent goes with
    // it. Where left and right marks overlap, the left one wins.
    if (isAt(left)) return Found{inPoint.y < kBothTop ? kLeftIndent : kLeftAndFirst, left};
    return isAt(right) ? std::optional<Found>({kRightIndent, right}) : std::nullopt;
}

// Margins and gaps belong to pages. On left pages the margins are exchanged.
std::optional<xVergoHRuler::Found> xVergoHRuler::FindEdge(const VPoint& inPoint, const Shown& inShown,
                                                          const Places& inPlaces) const {
    const bool isInBand = inPoint.y >= kBandStart && inPoint.y < kBandStart + kBandSize;
    if (!isInBand || inPlaces.params.viewMode != xVergoDocParams::kPageView) return std::nullopt;
    const auto isAt = [&](double x) { return std::abs(inPoint.x - x) < kNear; };
    const bool isRightPage = inPlaces.params.IsRightPage(inShown.page);
    // The end is tried before the start, so it wins if the text is so narrow that both are near.
    if (isAt(inPlaces.textEnd)) return Found{isRightPage ? kRightMargin : kLeftMargin, inPlaces.textEnd};
    if (isAt(inPlaces.text)) return Found{isRightPage ? kLeftMargin : kRightMargin, inPlaces.text};
    // The place answered is copied from the gap unchanged; MoveGap finds the edge again by
    // comparing it.
    for (const auto& [from, to] : inPlaces.gaps)
        if (isAt(from) || isAt(to)) return Found{kHalfColumnSpacing, isAt(from) ? from : to};
    return std::nullopt;
}

void xVergoHRuler::AdjustCursor(const VPoint& inPoint) {
    const Shown shown = GetShown();
    const Places places = GetPlaces(shown);
    // An indent goes before an edge, in the same order as in MouseDown, so the cursor tells what a
    // press would take.
    const bool moves = !FindIndent(inPoint, shown, places) && FindEdge(inPoint, shown, places);
    gCursor->Set(moves ? VCursor::kMoveAcross : VCursor::kArrow);
}

bool xVergoHRuler::MouseDown(VClic& ioClick) {
    GetFocusManager()->ReturnFocus();
    if (!fDocument.IsEditable()) return true;
    // Hit testing and the drag's starting values must agree with the document as it is now, which
    // fShown need not do.
    const Shown shown = GetShown();
    const Places places = GetPlaces(shown);
    if (const auto indent = FindIndent(ioClick, shown, places))
        MoveIndent(ioClick, *indent, shown, places);
    else if (const auto edge = FindEdge(ioClick, shown, places))
        edge->mark == kHalfColumnSpacing ? MoveGap(ioClick, *edge, places) : MoveMargin(ioClick, *edge, shown);
    else if (ioClick.y >= kBandStart && ioClick.x > places.column && ioClick.x < places.columnEnd)
        MoveTab(ioClick, shown, places);
    return true;
}

void xVergoHRuler::MoveIndent(const VClic& inClick, const Found& inFound, const Shown& inShown,
                              const Places& inPlaces) {
    // The first three marks share two properties: kLeftIndent and kLeftAndFirst both write the
    // left indent and differ only in what happens to the first.
    const size_t indent = inFound.mark <= kLeftAndFirst ? 0 : inFound.mark == kFirstIndent ? 1 : 2;
    const int32_t old = inShown.indents[indent];
    const xVergoRange range = GetIndentRange(fDocument, kIndentIDs[indent]);
    // The direction is 1 if the value grows to the right. The right indent is counted from the
    // other end, so its sign is the opposite of that of the others.
    const std::optional<Drag> drag = TrackMark(
        inClick, {.start = {inFound.mark, old},
                  .least = range.min,
                  .most = range.max,
                  .place = inFound.place,
                  .direction = inFound.mark == kRightIndent ? -inPlaces.GetDirection() : inPlaces.GetDirection()});
    // Letting go at the old value changes nothing, except for a mixed indent: there it still sets
    // the one value shown.
    if (!drag || (drag->value == old && !inShown.isMixed[indent])) return;
    std::vector<xVergoSetting> settings{{kIndentIDs[indent], drag->value}};
    // Counters the move of the left indent, as DrawIndents did during the drag, so that the first
    // line stays.
    if (inFound.mark == kLeftIndent) settings.push_back({PROP_FIRST_INDENT, inShown.indents[1] + old - drag->value});
    SetProperties(fDocument, settings);
    PageSetupChanged();
}

void xVergoHRuler::MoveMargin(const VClic& inClick, const Found& inFound, const Shown& inShown) {
    const xVergoDocParams& params = fDocument.GetParams();
    const bool isLeft = inFound.mark == kLeftMargin;
    const xVergoRange range = GetMarginRange(fDocument, isLeft ? xVergoMargin::kLeft : xVergoMargin::kRight);
    const Drag start{inFound.mark, isLeft ? params.leftMargin : params.rightMargin};
    // A left margin on a right page lies at the page's left side and grows to the right. On a left
    // page it lies at the right side and grows to the left. The right margin does the opposite in
    // both cases.
    const std::optional<Drag> drag =
        TrackMark(inClick, {.start = start,
                            .least = range.min,
                            .most = range.max,
                            .place = inFound.place,
                            .direction = isLeft == params.IsRightPage(inShown.page) ? 1 : -1});
    if (!drag || *drag == start) return;
    ChangePage([&](xVergoDocParams& p) { (isLeft ? p.leftMargin : p.rightMargin) = drag->value; });
}

void xVergoHRuler::MoveGap(const VClic& inClick, const Found& inFound, const Places& inPlaces) {
    const xVergoDocParams& params = fDocument.GetParams();
    int32_t least, most;
    params.GetColumnSpacingRange(GetMaxIndentation(fDocument.GetText(kBody)), least, most);
    // An exact comparison of doubles works here because FindEdge answered one of these very
    // values.
    const bool isStart =
        std::ranges::find(inPlaces.gaps, inFound.place, &std::pair<double, double>::first) != inPlaces.gaps.end();
    // Half of an odd spacing is rounded down: 15 gives 7, which would be written back as 14. A
    // click without a move must therefore not write anything.
    const Drag start{kHalfColumnSpacing, params.columnSpacing / 2};
    const std::optional<Drag> drag = TrackMark(inClick, {.start = start,
                                                         .least = least / 2,
                                                         .most = most / 2,
                                                         .place = inFound.place,
                                                         .direction = isStart ? -1 : 1,
                                                         .hasGuide = false});
    if (drag && *drag != start) ChangePage([&](xVergoDocParams& p) { p.columnSpacing = 2 * drag->value; });
}

void xVergoHRuler::MoveTab(const VClic& inClick, const Shown& inShown, const Places& inPlaces) {
    constexpr int32_t kReach = 6;
    const double zoom = inPlaces.params.zoom;
    const std::span<const xVergoTab> tabs = inShown.tabs.GetTabs();
    const auto old = std::ranges::find_if(tabs, [&](const xVergoTab& tab) {
        const double distance = inPlaces.FromStart(tab.position) - inClick.x;
        // A tab stop is caught from 6 pixels left of the mouse to just under 6 right of it; the
        // first in the list wins.
        return distance >= -kReach && distance < kReach;
    });
    const bool isNew = old == tabs.end();
    if (inClick.IsDoubleClick() && !isNew) {
        fView.ReceiveMessage(this, xVergoCommandNumber::kTabDialog, old->position);
        return;
    }
    // With a full list, the existing tab stops can still be moved or removed.
    if (isNew && tabs.size() >= size_t(xVergoTabs::kMaxCount)) return;

    // From pixels to points along the reading direction: 90 pixels from the start at a zoom of 1.5
    // are 60 points, which are then snapped. An existing tab stop starts from its own position,
    // unsnapped.
    const int32_t clicked =
        SnapToUnit((inClick.x - inPlaces.FromStart(0)) * inPlaces.GetDirection() / zoom, inPlaces.params.unit);
    // For a new tab stop the index is the number of tab stops, by which DrawTabs knows it.
    const Drag start{kTabs + int32_t(old - tabs.begin()), isNew ? clicked : old->position};
    const std::optional<Drag> drag = TrackMark(inClick, {.start = start,
                                                         .least = 0,
                                                         .most = int32_t((inPlaces.columnEnd - inPlaces.column) / zoom),
                                                         .place = inPlaces.FromStart(start.value),
                                                         .direction = inPlaces.GetDirection(),
                                                         .comesOff = true});
    // A new tab stop is made even by a click without a move, unless it has been pulled off. An
    // existing one must have changed.
    if (!drag || (isNew ? drag->isRemoved : *drag == start)) return;

    xVergoTab tab = isNew ? xVergoTab{.kind = fDocument.GetPresentation().newTabKind} : *old;
    tab.position = int16_t(drag->value);
    Edit(fDocument, [&](xVergoEngine& text) {
        // Moving is removing at the old position and setting at the new one. Both happen within
        // one WithUndo, so that they are undone together.
        return text.WithUndo(kTabsAction, 0, [&] {
            const xVergoTab removed{.position = int16_t(start.value), .kind = xVergoTab::kRemoved};
            const int32_t result = isNew ? int32_t(kDone) : text.SetProperty(PROP_TAB, removed.ToValue());
            // A nonzero result of the removal is passed on and no tab stop is set. One that was
            // pulled off ends here, too.
            return result || drag->isRemoved ? result : text.SetProperty(PROP_TAB, tab.ToValue());
        });
    });
    PageSetupChanged();
}
