/*
 * Keeps a rectangle that follows the mouse while a picture is moved or resized. The press fixes
 * the original frame and the starting point; DragTo then builds the rectangle anew from these two,
 * so clamping in one step doesn't distort the next. DrawFeedback outlines whatever DragTo has left
 * in the rectangle, and GetFinalRect hands it out at the end.
 */
#include "view/xVergoPictureDraggers.h"

#include "graphics/VPainter.h"
#include "system/VSystem.h"
#include "view/xVergoFrame.h"

#include <algorithm>

using namespace oldpack;

xVergoPictureDragger::xVergoPictureDragger(xVergoFrame& ioView, const VClic& inClick, const VRect& inFrame)
    : VDragger(ioView, inClick), fView(ioView), fOriginal(inFrame), fRect(inFrame), fPress(inClick) {
    SetAutoScroll(ioView);
}

VPoint xVergoPictureDragger::GetWay() const {
    const VPoint mouse = GetPointIn(fView);
    return {mouse.x - fPress.x, mouse.y - fPress.y};
}

void xVergoPictureDragger::DrawFeedback() {
    const StPainter painter(fView);
    if (!painter) return;
    painter->ClipToRect(fView, nullptr, true);
    SetFeedbackPen(*painter);
    painter->FrameRect(fRect.left, fRect.top, fRect.width, fRect.height);
}

void xVergoPagePictDragger::DragTo(int32_t, int32_t) {
    const VPoint way = GetWay();
    fRect = fOriginal;
    fRect.Offset(way.x, way.y);
}

// One side of a frame follows the mouse, the other stays.
static void Pull(int32_t& ioStart, int32_t& ioSize, int32_t inMove, bool inAtStart, int32_t inMost) {
    constexpr int32_t kLeast = 8;
    const int32_t end = ioStart + ioSize;
    // Never below 8, even where the paper is smaller, as std::clamp needs its limits in order. A
    // start edge pulled 60 to the right on a frame from 100 to 150 gives 50 - 60 = -10, hence 8,
    // and the start becomes 150 - 8 = 142.
    ioSize = std::clamp(ioSize + (inAtStart ? -inMove : inMove), kLeast, std::max(kLeast, inMost));
    if (inAtStart) ioStart = end - ioSize;
}

void xVergoPictResizeDragger::DragTo(int32_t, int32_t) {
    const auto [dx, dy] = GetWay();
    fRect = fOriginal;
    const xVergoDocParams& params = fView.GetDocument().GetParams();
    const auto most = [&](int32_t points) { return int32_t(points * params.zoom); };
    if (fHorizontalEdge) Pull(fRect.left, fRect.width, dx, fHorizontalEdge == 1, most(params.paperRect.width));
    if (fVerticalEdge) Pull(fRect.top, fRect.height, dy, fVerticalEdge == 2, most(params.paperRect.height));
    if (!gSystem->IsShiftKeyDown() || fOriginal.IsEmpty()) return;

    const double ratio = double(fOriginal.width) / fOriginal.height;
    const VRect pulled = fRect;
    // Shift shortens the side that is too long, so 200 by 100 pulled to 300 by 120 becomes 240 by
    // 120.
    if (fRect.width > ratio * fRect.height)
        fRect.width = std::max(1, int32_t(fRect.height * ratio));
    else
        fRect.height = std::max(1, int32_t(fRect.width / ratio));
    // A shortened side would otherwise come loose from the edge that stays.
    if (fHorizontalEdge == 1) fRect.left = pulled.GetRight() - fRect.width;
    if (fVerticalEdge == 2) fRect.top = pulled.GetBottom() - fRect.height;
}
