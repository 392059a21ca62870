/*
 * Draws the insertion bar by inverting pixels, so a second drawing at the same place removes it.
 * MoveTo keeps the two in pairs: it wipes the old bar before it takes over the new place. Blink
 * just keeps time and leaves showing and hiding to its caller.
 */
#include "view/xVergoCaret.h"

#include "graphics/VPainter.h"
#include "system/VSystem.h"

using namespace oldpack;

void xVergoCaret::Show(const VRect& inPlace, bool inSlanted) {
    fNextBlink = gSystem->GetTicks() + gSystem->GetCaretBlinkTime();
    MoveTo(inPlace, inSlanted);
}

void xVergoCaret::MoveTo(const VRect& inPlace, bool inSlanted) {
    if (inPlace == fPlace) return;
    const StPainter painter(fView);
    if (painter) {
        painter->ClipToRect(fView, nullptr, true);
        DrawIfOn(*painter);
    }
    // Without a painter nothing was drawn, so the place becomes empty and a later move finds
    // nothing to wipe.
    fPlace = painter ? inPlace : VRect();
    fIsSlanted = inSlanted;
    if (painter) DrawIfOn(*painter);
}

bool xVergoCaret::Blink() {
    const int64_t now = gSystem->GetTicks();
    if (now < fNextBlink) return false;
    fNextBlink = now + gSystem->GetCaretBlinkTime();
    return true;
}

void xVergoCaret::DrawIfOn(VPainter& ioPainter) const {
    if (!IsOn()) return;
    const int32_t slant = fIsSlanted ? fPlace.height / 8 : 0;
    ioPainter.SetLineColor(kBlackColor);
    ioPainter.SetLinePattern(kSolidPattern);
    ioPainter.SetLineWidth(1);
    const int16_t mode = ioPainter.SetDrawingMode(kInvertMode);
    ioPainter.DrawLine(fPlace.left + slant, fPlace.top, fPlace.left - slant, fPlace.GetBottom() - 1);
    ioPainter.SetDrawingMode(mode);
}
