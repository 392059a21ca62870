/*
 * Extends a selection from what a press has selected to the text under the mouse. DragTo finds the
 * text position at the mouse, lets SelectTo join it to the pressed range, and has the view
 * refreshed. If the view scrolled at the press, the selection is left alone until the mouse really
 * moves.
 */
#include "view/xVergoSelectionDragger.h"

#include "document/xVergoGeometry.h"
#include "document/xVergoWriting.h"
#include "view/xVergoFrame.h"

#include <algorithm>
#include <cstdlib>

using namespace oldpack;

xVergoSelectionDragger::xVergoSelectionDragger(xVergoFrame& ioView, const VClic& inClick, int32_t inAnchor,
                                               int32_t inEnd, bool inByLines)
    : VDragger(ioView, inClick), fView(ioView), fScrolled(ioView.GetScrollOffset()), fAnchor(inAnchor), fEnd(inEnd),
      fByLines(inByLines) {
    SetAutoScroll(ioView);
}

// The press may have scrolled other text under the mouse. A hand that trembles doesn't mean that.
bool xVergoSelectionDragger::WasOnlyPressed() const {
    constexpr int32_t kTremble = 4;
    const VPoint from = GetStartPoint(), to = GetCurrentPoint();
    return fView.GetScrollOffset() != fScrolled && std::abs(to.x - from.x) < kTremble &&
           std::abs(to.y - from.y) < kTremble;
}

void xVergoSelectionDragger::DragTo(int32_t, int32_t) {
    if (!fIsMoving && WasOnlyPressed()) return;
    // Stays set, so that coming back to the point of the press still selects.
    fIsMoving = true;
    xVergoDocument& document = fView.GetDocument();
    const auto [x, y] = fView.ToDocument(GetPointIn(fView));
    const xVergoTextHit found = PositionFromPoint(document, x, y);
    SelectTo(document.GetEngine(), found);
    document.GetPresentation().RefreshView();
}

// What the press has selected stays so.
void xVergoSelectionDragger::SelectTo(xVergoEngine& ioText, const xVergoTextHit& inFound) const {
    const auto [first, last] = std::minmax(fAnchor, fEnd);
    const xVergoLineLayout::Hit& hit = inFound.hit;
    // With a line from 10 to 20 pressed, the line from 0 to 10 gives 0 and selects from 20 back to
    // 0, while one from 20 to 35 selects 10 to 35.
    const int32_t edge = hit.lineStart < fAnchor ? hit.lineStart : hit.lineEnd;
    const int32_t free = fByLines ? edge : FindPlaceToWrite(ioText, hit);
    if (free < first)
        SelectByHand(ioText, last, free);
    else
        SelectByHand(ioText, first, std::max(free, last));
}
