// Follows the mouse with a mark of a ruler. The mark goes from one place of the user's unit to the next, with the
// command key wherever the mouse is; a dotted line shows its place in the document.
#pragma once

#include "view/xVergoRuler.h"
#include "views/VDragger.h"

class xVergoRulerDragger : public oldpack::VDragger {
public:
    xVergoRulerDragger(xVergoRuler& ioRuler, const oldpack::VClic& inClick, const xVergoRuler::Move& inMove);

    const xVergoRuler::Drag& GetDrag() const { return fDrag; }

private:
    void BeginDrag() override { fRuler.SetDragMark(fDrag); }
    void DragTo(int32_t inDX, int32_t inDY) override;
    void DrawFeedback() override;

    xVergoRuler& fRuler;
    const xVergoRuler::Move fMove;
    const oldpack::VPoint fPress; // in the view's content
    double fGuide;                // the line at the start, in the view's content
    xVergoRuler::Drag fDrag;
};
