/*
 * Works out the frame of a picture while the mouse moves or resizes it, and draws that frame as
 * feedback. DragTo computes fFrame afresh from the original frame and the press, DrawFeedback
 * outlines it, and GetFrame hands out the result; the document itself is not changed here.
 */
#include "view/xVergoPictureDragger.h"

#include "graphics/VPainter.h"
#include "system/VSystem.h"
#include "view/xVergoFrame.h"

#include <algorithm>

using namespace oldpack;

xVergoPictureDragger::xVergoPictureDragger(xVergoFrame& ioView, const VClic& inClick, int32_t inHorizontalEdge,
                                           int32_t inVerticalEdge, const VRect& inFrame)
    : VDragger(ioView, inClick), fView(ioView), fHorizontalEdge(inHorizontalEdge), fVerticalEdge(inVerticalEdge),
      fPress(inClick), fOriginal(inFrame), fFrame(inFrame) {
    SetAutoScroll(ioView);
}

// One side of a frame follows the mouse, the other stays.
static void Pull(int32_t& ioStart, int32_t& ioSize, int32_t inMove, bool inAtStart, int32_t inMost) {
    constexpr int32_t kLeast = 8;
    const int32_t end = ioStart + ioSize;
    // From 100 with a size of 50, a start pulled by 60 would leave -10. The size stays at 8, and
    // the start stops at 142.
    ioSize = std::clamp(ioSize + (inAtStart ? -inMove : inMove), kLeast, std::max(kLeast, inMost));
    if (inAtStart) ioStart = end - ioSize;
}

void xVergoPictureDragger::DragTo(int32_t, int32_t) {
    const VPoint mouse = GetPointIn(fView);
    const int32_t dx = mouse.x - fPress.x, dy = mouse.y - fPress.y;
    // Starting from the original each time keeps rounding from adding up.
    fFrame = fOriginal;
    if (!fHorizontalEdge && !fVerticalEdge) return fFrame.Offset(dx, dy);

    const xVergoDocParams& params = fView.GetDocument().GetParams();
    const auto most = [&](int32_t points) { return int32_t(points * params.zoom); };
    if (fHorizontalEdge) Pull(fFrame.left, fFrame.width, dx, fHorizontalEdge == 1, most(params.paperRect.width));
    if (fVerticalEdge) Pull(fFrame.top, fFrame.height, dy, fVerticalEdge == 2, most(params.paperRect.height));
    if (!gSystem->IsShiftKeyDown() || fOriginal.IsEmpty()) return;

    const double ratio = double(fOriginal.width) / fOriginal.height;
    const VRect pulled = fFrame;
    // The side that is too long is shortened: at a ratio of 2, 300 by 120 becomes 240 by 120.
    if (fFrame.width > ratio * fFrame.height)
        fFrame.width = std::max(1, int32_t(fFrame.height * ratio));
    else
        fFrame.height = std::max(1, int32_t(fFrame.width / ratio));
    // Shortening moved the right edge, which has to stay when the left one is pulled.
    if (fHorizontalEdge == 1) fFrame.left = pulled.GetRight() - fFrame.width;
    if (fVerticalEdge == 2) fFrame.top = pulled.GetBottom() - fFrame.height;
}

void xVergoPictureDragger::DrawFeedback() {
    const StPainter painter(fView);
    if (!painter) return;
    painter->ClipToRect(fView, nullptr, true);
    SetFeedbackPen(*painter);
    painter->FrameRect(fFrame.left, fFrame.top, fFrame.width, fFrame.height);
}
