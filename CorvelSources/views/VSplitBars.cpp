/*
 * Provides the handles of a splitter: an area from which a new bar is pulled, and the bar between
 * two parts. Both leave the work of a press to the splitter. VSplitDragger follows the mouse in
 * one direction and paints a band where the bar would stand.
 */
#include "views/VSplitBars.h"

#include "graphics/VPainter.h"
#include "views/VCursor.h"
#include "views/VViewSplitter.h"

#include <algorithm>

namespace oldpack {

static int32_t CursorFor(VSplit inSplit) { return inSplit == kSideBySide ? VCursor::kMoveAcross : VCursor::kMoveDown; }

VSplitArea::VSplitArea(VViewSplitter& inSplitter, VSplit inSplit)
    : VFrame(&inSplitter, VRect()), fSplitter(inSplitter), fSplit(inSplit) {
    SetCursorID(CursorFor(inSplit));
}

void VSplitArea::Draw(VPainter& ioPainter) {
    DrawFramedTextBox(ioPainter, fSplit == kSideBySide ? kHorizontalSplitElement : kVerticalSplitElement, kNormalState);
}

// Splitting ends the area.
bool VSplitArea::MouseDown(VClic& ioClick) {
    // No member may be touched after this call.
    fSplitter.DragSplitArea(*this, ioClick);
    return true;
}

VSplitBar::VSplitBar(VViewSplitter& inSplitter, VSplit inSplit)
    : VFrame(&inSplitter, VRect()), fSplitter(inSplitter), fSplit(inSplit) {
    SetCursorID(CursorFor(inSplit));
}

void VSplitBar::Draw(VPainter& ioPainter) {
    DrawFramedTextBox(ioPainter, fSplit == kSideBySide ? kVerticalSplitElement : kHorizontalSplitElement, kNormalState);
}

bool VSplitBar::MouseDown(VClic& ioClick) {
    ioClick.IsDoubleClick() ? fSplitter.Unsplit(true) : fSplitter.DragSplitBar(*this, ioClick);
    return true;
}

// std::clamp needs ordered limits, so a maximum below the minimum is raised to it: 100 and 80
// become 100 and 100, and the bar cannot move.
VSplitDragger::VSplitDragger(VView& inView, VFrame& inHandle, const VClic& inClick, VSplit inSplit, int32_t inStart,
                             int32_t inMinimum, int32_t inMaximum)
    : VDragger(inHandle, inClick), fView(inView), fSplit(inSplit), fStart(inStart), fPosition(inStart),
      fMinimum(inMinimum), fMaximum(std::max(inMinimum, inMaximum)) {}

void VSplitDragger::DragTo(int32_t, int32_t) {
    // Reckoned from the starting point each time. From 200 with limits of 0 and 394, a mouse 250
    // further on gives 394, and back at 150 gives 350.
    const int32_t moved = Along(fSplit, GetCurrentPoint()) - Along(fSplit, GetStartPoint());
    fPosition = std::clamp(fStart + moved, fMinimum, fMaximum);
}

void VSplitDragger::DrawFeedback() {
    const StPainter painter(fView);
    // Without a painter there is no band, but fPosition still counts.
    if (!painter) return;
    const VRect band = fSplit == kSideBySide ? VRect(fPosition, 0, kSplitThickness, fView.GetHeight())
                                             : VRect(0, fPosition, fView.GetWidth(), kSplitThickness);
    SetFeedbackPen(*painter);
    painter->FillRect(band.left, band.top, band.width, band.height);
}

} // namespace oldpack
