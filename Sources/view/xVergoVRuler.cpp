/*
 * Draws the page with the caret as a band and lets the two ends of its text be dragged. The area
 * being edited picks a pair of edges, and GetMarkPositions turns their lengths into places on the
 * ruler for drawing, for the cursor and for the mouse alike. While a mark is dragged, its value
 * comes from the base class's drag mark; the document's parameters change only after the drag, in
 * MouseDown.
 */
#include "view/xVergoVRuler.h"

#include "Platform/drawing/Theme.h"
#include "controls/VFocusMgr.h"
#include "document/xVergoGeometry.h"
#include "document/xVergoRanges.h"
#include "graphics/VPainter.h"
#include "view/xVergoFrame.h"
#include "views/VCursor.h"

#include <algorithm>

using namespace oldpack;

// Where a text begins and ends on its page. Some are counted from the bottom.
struct xVergoTextEdge {
    xVergoMargin margin;
    // Through this pointer the same field is read for drawing and written after a drag.
    int32_t xVergoPageZones::*length;
    bool isFromBottom;
};
using Edges = std::array<xVergoTextEdge, 2>;
// First where the text begins, then where it ends; the index is also the number of the mark in a
// drag.
static constexpr Edges kBodyEdges{{{xVergoMargin::kTop, &xVergoPageZones::topMargin, false},
                                   {xVergoMargin::kBottom, &xVergoPageZones::bottomMargin, true}}};
static constexpr Edges kHeaderEdges{{{xVergoMargin::kHeaderTop, &xVergoPageZones::headerTopMargin, false},
                                     {xVergoMargin::kHeaderBodyTop, &xVergoPageZones::headerBodyTop, false}}};
static constexpr Edges kFooterEdges{{{xVergoMargin::kFooterBodyBottom, &xVergoPageZones::footerBodyBottom, true},
                                     {xVergoMargin::kFooterBottom, &xVergoPageZones::footerBottomMargin, true}}};

static const Edges& GetEdges(xVergoAreaNumber inArea) {
    return inArea == kBody ? kBodyEdges : IsHeader(inArea) ? kHeaderEdges : kFooterEdges;
}

// ---- What it shows ----

xVergoVRuler::Shown xVergoVRuler::GetShown() const {
    return {GetCaretPosition(fDocument).page, fDocument.GetCurrentAreaNumber()};
}

void xVergoVRuler::DocumentChanged(const xVergoDocumentChange& inChange) {
    // Kept up to date even when nothing is redrawn, as Draw relies on it.
    const Shown before = std::exchange(fShown, GetShown());
    if (inChange.parameters || before != fShown) Redraw(kRedrawLater);
}

xVergoVRuler::MarkPositions xVergoVRuler::GetMarkPositions(const Shown& inShown) const {
    const xVergoDocParams& params = fDocument.GetParams();
    // From points of the document to pixels of the ruler: a page at 800 points, at full size and
    // scrolled by 600, begins at 200 if view and ruler start at the same height.
    const double top = GetPageTop(fDocument, inShown.page) * params.zoom - fView.GetScrollOffset().y +
                       fView.GetBounds().top - GetBounds().top;
    MarkPositions places{top, top + params.paperRect.height * params.zoom, {}};
    for (size_t i = 0; i < places.marks.size(); i++) {
        const xVergoTextEdge& edge = GetEdges(inShown.area)[i];
        const bool isDragged = GetDragMark() && GetDragMark()->mark == int32_t(i);
        const int32_t length = isDragged ? GetDragMark()->value : params.GetZonesOf(inShown.page).*edge.length;
        // A bottom margin of 72 on a page that ends at 842 gives 770 at full size.
        places.marks[i] =
            edge.isFromBottom ? places.pageEnd - length * params.zoom : places.page + length * params.zoom;
    }
    return places;
}

void xVergoVRuler::Draw(VPainter& ioPainter) {
    const MarkPositions places = GetMarkPositions(fShown);
    const auto fill = [&](platform::ThemeColor color, double from, double to) {
        ioPainter.SetFillColorDirect(GetThemeColor(color));
        // Cutting both ends before subtracting keeps the lower edge at the whole pixel of to,
        // whatever the fraction of from.
        ioPainter.FillRect(kBandStart, int32_t(from), kBandSize, int32_t(to) - int32_t(from));
    };
    DrawFramedTextBox(ioPainter, kBackgroundElement, kNormalState);
    if (places.pageEnd > 0 && places.page < GetHeight()) {
        fill(platform::ThemeColor::kRulerMargin, places.page, places.pageEnd);
        fill(platform::ThemeColor::kField, places.marks[0], places.marks[1]);
        // Zero is where the text begins, not the page, so the numbers above it count the margin.
        DrawGraduations(ioPainter, true, places.marks[0], std::max(0, int32_t(places.page)),
                        std::min(GetHeight(), int32_t(places.pageEnd)));
    }
    ioPainter.SetLineColor(kEdgeColor);
    ioPainter.DrawLine(GetWidth() - 1, 0, GetWidth() - 1, GetHeight());
}

// ---- The mouse ----

// When both are near, it is the end of a header that moves.
std::optional<size_t> xVergoVRuler::FindMark(const VPoint& inPoint, const Shown& inShown,
                                             const MarkPositions& inPlaces) const {
    constexpr double kNear = 4;
    const auto isAt = [&](size_t mark) { return std::abs(inPoint.y - inPlaces.marks[mark]) < kNear; };
    if (IsHeader(inShown.area) && isAt(1)) return 1;
    if (isAt(0)) return 0;
    return isAt(1) ? std::optional<size_t>(1) : std::nullopt;
}

void xVergoVRuler::AdjustCursor(const VPoint& inPoint) {
    // Asks afresh instead of using fShown, which is as old as the last change.
    const Shown shown = GetShown();
    gCursor->Set(FindMark(inPoint, shown, GetMarkPositions(shown)) ? VCursor::kMoveDown : VCursor::kArrow);
}

bool xVergoVRuler::MouseDown(VClic& ioClick) {
    GetFocusManager()->ReturnFocus();
    if (!fDocument.IsEditable()) return true;
    const Shown shown = GetShown();
    const MarkPositions places = GetMarkPositions(shown);
    const std::optional<size_t> mark = FindMark(ioClick, shown, places);
    if (!mark) return true;

    const xVergoTextEdge& edge = GetEdges(shown.area)[*mark];
    // The first page can have zones of its own, so the same flag serves for reading, for the
    // limits and for writing.
    const bool isFirstPage = fDocument.GetParams().IsFirstPageSpecial(shown.page);
    const Drag start{int32_t(*mark), fDocument.GetParams().GetZones(isFirstPage).*edge.length};
    const xVergoRange range = GetMarginRange(fDocument, edge.margin, isFirstPage);
    // A length counted from the bottom grows upwards, hence -1. The answer is empty if the ruler
    // has gone, and then no member is used below.
    const std::optional<Drag> drag = TrackMark(ioClick, {.start = start,
                                                         .least = range.min,
                                                         .most = range.max,
                                                         .place = places.marks[*mark],
                                                         .direction = edge.isFromBottom ? -1 : 1,
                                                         .isDown = true});
    // A mark put back where it was leaves the document unmodified.
    if (drag && *drag != start)
        ChangePage([&](xVergoDocParams& params) { params.GetZones(isFirstPage).*edge.length = drag->value; });
    return true;
}
