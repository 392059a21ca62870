// Follows the mouse while it selects text, beyond the edges of the view as well.
#pragma once

#include "views/VDragger.h"

class xVergoEngine;
class xVergoFrame;
struct xVergoTextHit;

class xVergoSelectionDragger : public oldpack::VDragger {
public:
    xVergoSelectionDragger(xVergoFrame& ioView, const oldpack::VClic& inClick, int32_t inAnchor, int32_t inEnd,
                           int32_t inCaret, bool inByLines);

private:
    void SelectTo(xVergoEngine& ioText, const xVergoTextHit& inFound) const;
    void DragTo(int32_t inDX, int32_t inDY) override;

    xVergoFrame& fView;
    int32_t fAnchor, fEnd; // what the press has selected: a place, or a line
    int32_t fCaret;        // the place, as a person writes there
    bool fByLines;
};
