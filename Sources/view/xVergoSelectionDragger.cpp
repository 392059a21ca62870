#include "view/xVergoSelectionDragger.h"

#include "document/xVergoGeometry.h"
#include "view/xVergoCaretMoves.h"
#include "view/xVergoFrame.h"

#include <algorithm>
#include <cstdlib>

using namespace oldpack;

xVergoSelectionDragger::xVergoSelectionDragger(xVergoFrame& ioView, const VClic& inClick, int32_t inAnchor,
                                               int32_t inEnd, int32_t inCaret, bool inByLines)
    : VDragger(ioView, inClick), fView(ioView), fScrolled(ioView.GetScrollOffset()), fAnchor(inAnchor), fEnd(inEnd),
      fCaret(inCaret), fByLines(inByLines) {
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
    fIsMoving = true;
    xVergoDocument& document = fView.GetDocument();
    const auto [x, y] = fView.ToDocument(GetPointIn(fView));
    const xVergoTextHit found = PositionFromPoint(document, x, y);
    int32_t free = found.hit.character;
    if (fByLines) {
        const xVergoLines::Place& line = found.spot.line;
        free = line.before.characters + (line.before.characters < fAnchor ? 0 : line->nbChars);
    }
    if (!fByLines && SelectInCell(document.GetEngine(), fCaret, found.hit))
        ; // without the tabs around its text
    else if (free < std::min(fAnchor, fEnd))
        document.GetEngine().SelectFromTo(std::max(fAnchor, fEnd), free);
    else
        document.GetEngine().SelectFromTo(std::min(fAnchor, fEnd), std::max(free, std::max(fAnchor, fEnd)));
    document.GetPresentation().RefreshView();
}
