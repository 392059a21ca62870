#include "view/xVergoSelectionDragger.h"

#include "document/xVergoGeometry.h"
#include "view/xVergoCaretMoves.h"
#include "view/xVergoFrame.h"

#include <algorithm>

using namespace oldpack;

xVergoSelectionDragger::xVergoSelectionDragger(xVergoFrame& ioView, const VClic& inClick, int32_t inAnchor,
                                               int32_t inEnd, int32_t inCaret, bool inByLines)
    : VDragger(ioView, inClick), fView(ioView), fAnchor(inAnchor), fEnd(inEnd), fCaret(inCaret), fByLines(inByLines) {
    SetAutoScroll(ioView);
}

void xVergoSelectionDragger::DragTo(int32_t, int32_t) {
    xVergoDocument& document = fView.GetDocument();
    const auto [x, y] = fView.ToDocument(GetPointIn(fView));
    const xVergoTextHit found = PositionFromPoint(document, x, y);
    SelectTo(document.GetEngine(), found);
    document.GetPresentation().RefreshView();
}

// What the press has selected stays so. Within a cell, the tabs around its text are left out.
void xVergoSelectionDragger::SelectTo(xVergoEngine& ioText, const xVergoTextHit& inFound) const {
    if (!fByLines && SelectInCell(ioText, fCaret, inFound.hit)) return;
    const auto [first, last] = std::minmax(fAnchor, fEnd);
    int32_t free = inFound.hit.character;
    if (fByLines) {
        const xVergoLines::Place& line = inFound.spot.line;
        free = line.before.characters + (line.before.characters < fAnchor ? 0 : line->nbChars);
    }
    if (free < first)
        ioText.SelectFromTo(last, free);
    else
        ioText.SelectFromTo(first, std::max(free, last));
}
