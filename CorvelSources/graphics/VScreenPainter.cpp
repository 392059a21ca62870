/*
 * Lets a frame be drawn into an image first and then copied to the window in one go.
 * BeginBuffering puts the buffer in the place of fPort and shifts fOrigin, so that drawing code
 * needs no change; Flush copies to the window, and EndBuffering puts port and origin back. The
 * grow icon is held back meanwhile and painted straight into the window after the copy.
 */
#include "Platform/drawing/Theme.h"
#include "graphics/VPainter.h"
#include "views/VFrame.h"

namespace oldpack {

static platform::Rect Moved(const platform::Rect& inRect, const VPoint& inMove) {
    return {inRect.left + inMove.x, inRect.top + inMove.y, inRect.right + inMove.x, inRect.bottom + inMove.y};
}

// Only what the clip lets through is buffered.
void VScreenPainter::BeginBuffering(const VFrame& inFrame) {
    // A second call while buffering does nothing, so the outermost frame's buffer stays in use.
    if (fBuffer || !fPort) return;
    VRect place = inFrame.GetWindowBounds();
    place.Intersect(VRect(fPort->Clip().Bounds()));
    if (place.IsEmpty()) return;
    fBuffer = platform::NewImagePort(place.width, place.height, 0xFFFFFF, fPort->Scale());
    if (!fBuffer) return;
    // What nobody draws over stays as it is in the window.
    if (fPort->Image()) fBuffer->CopyImage(fPort->Image(), place.ToPlatform(), fBuffer->Bounds(), {});
    // The window's clip is carried over into the buffer's coordinates, where the corner of place
    // is 0, 0.
    platform::Region clip = fPort->Clip();
    clip.Offset(-place.left, -place.top);
    clip.Intersect(platform::Region(fBuffer->Bounds()));
    fBuffer->SetClip(clip);

    fWindow = std::exchange(fPort, fBuffer.get());
    // Flush asks this frame for its scroll offset, so the frame has to outlive the buffering.
    fFrame = &inFrame;
    fBufferOrigin = {place.left, place.top};
    fOrigin.Offset(-place.left, -place.top);
}

void VScreenPainter::Flush(const VRect* inRect, const VRegion* inRegion, bool inKeep) {
    if (!fBuffer) return;
    const platform::Rect all = fBuffer->Bounds();
    platform::Region area(all);
    if (inRect || inRegion) {
        const VPoint scrolled = fFrame->GetScrollOffset();
        platform::Region drawn = inRect ? platform::Region(inRect->ToPlatform()) : inRegion->ToPlatform();
        // From the frame's coordinates to the buffer's: with fOrigin.x 20 and a scroll offset of
        // 10, a left edge at 30 comes to 40. Adding a fBufferOrigin.x of 100 below makes it 140 in
        // the window.
        drawn.Offset(fOrigin.x - scrolled.x, fOrigin.y - scrolled.y);
        area.Intersect(drawn);
    }
    area.Offset(fBufferOrigin.x, fBufferOrigin.y);
    fWindow->CopyImage(fBuffer->Image(), all, Moved(all, fBufferOrigin), {.mask = &area});

    const bool growIcon = std::exchange(fGrowIconPending, false);
    if (!inKeep) EndBuffering();
    if (!growIcon) return;
    // EndBuffering has already put the window back into fPort; when the buffer is kept, the window
    // is swapped in just for the icon.
    platform::Port* const port = std::exchange(fPort, inKeep ? fWindow : fPort);
    PaintGrowIcon();
    fPort = port;
}

void VScreenPainter::EndBuffering() {
    if (!fBuffer) return;
    // fPort points to the buffer's port, so it must be set back before the buffer is destroyed.
    // Nothing is copied here: what was drawn since the last Flush is lost.
    fPort = fWindow;
    fOrigin.Offset(fBufferOrigin.x, fBufferOrigin.y);
    fBufferOrigin = {};
    fBuffer.reset();
}

void VScreenPainter::ResetPort() {
    EndBuffering();
    VPainter::ResetPort();
}

void VPainter::DrawGrowIcon() {
    // The icon is placed by the bounds of the port, and the buffer's corner need not be the
    // window's.
    if (IsBuffering())
        fGrowIconPending = true;
    else
        PaintGrowIcon();
}

void VPainter::PaintGrowIcon() {
    constexpr int32_t kSize = 15;
    const platform::Rect bounds = GetPort().Bounds();
    const int32_t right = bounds.right, bottom = bounds.bottom;
    PushClip(false);
    GetPort().SetClip(platform::Region({right - kSize, bottom - kSize, right, bottom}));
    // Three diagonals, with reach 4, 8 and 12.
    for (int32_t reach = 4; reach < kSize; reach += 4)
        GetPort().DrawLine({right - reach, bottom - 2}, {right - 2, bottom - reach}, 1,
                           {.fore = GetThemeColor(platform::ThemeColor::kThumb)});
    PopClip();
}

} // namespace oldpack
