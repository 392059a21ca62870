// Follows the mouse while it selects text, beyond the edges of the view as well.
#pragma once

#include "views/VDragger.h"

class xVergoEngine;
class xVergoFrame;
struct xVergoTextHit;

class xVergoSelectionDragger : public oldpack::VDragger {
public:
    xVergoSelectionDragger(xVergoFrame& ioView, const oldpack::VClic& inClick, int32_t inAnchor, int32_t inEnd,
                           bool inByLines);

private:
    void SelectTo(xVergoEngine& ioText, const xVergoTextHit& inFound) const;
    void DragTo(int32_t inDX, int32_t inDY) override;

    bool WasOnlyPressed() const;

    xVergoFrame& fView;
    const oldpack::VPoint fScrolled; // when it was pressed
    int32_t fAnchor, fEnd;           // what the press has selected: a place, or a line
    bool fByLines;
    bool fIsMoving = false;
};
