/*
 * Draws frames and tells the window which parts are drawn and which still wait. A redraw request
 * becomes a window region that is drawn at once, marked for later, or merged and handed up the
 * parents. Painter and port come from the parents as well, so a frame outside a window draws
 * nothing. A painter once obtained has to be released, with its origins and clips popped first;
 * DrawNow and StPainter then present the area they touched.
 */
#include "graphics/VPainter.h"
#include "views/VWindow.h"

namespace oldpack {

// ---- Look ----

int16_t VFrame::GetResolvedLook() const {
    // The nearest frame with a look of its own decides. At the top the result may still be
    // kInheritedLook, which is why callers compare with it.
    if (fLookKind > kInheritedLook || !fParent) return fLookKind;
    return fParent->GetResolvedLook();
}

VLookHandler& VFrame::GetLookHandler() const { return oldpack::GetLookHandler(GetResolvedLook()); }

// ---- Drawing ----

void VFrame::Draw(VPainter& ioPainter) {
    ioPainter.SetLineWidth(1);
    ioPainter.SetLineColor(kTextColor);
    ioPainter.SetFillColor(kFieldColor);
    ioPainter.FillAndFrameRect(0, 0, fBounds.width, fBounds.height);
}

void VFrame::DrawTree(VPainter& ioPainter) {
    if (!IsShown() || !ioPainter.IsFrameVisible(*this)) return;
    ioPainter.PushClip(false);
    ioPainter.ClipToRect(*this, nullptr, true);
    // An inherited look needs no call, since DrawNow has set the resolved one before the tree is
    // drawn.
    if (fLookKind != kInheritedLook) ioPainter.SetLook(fLookKind);
    Draw(ioPainter);
    ioPainter.PopClip();
}

void VFrame::DrawFramedTextBox(VPainter& ioPainter, int32_t inElement, int32_t inState, const VString* inLabel,
                               intptr_t inInfo) const {
    DrawFramedTextBoxInRect(ioPainter, inElement, inState, {0, 0, GetWidth(), GetHeight()}, inLabel, inInfo);
}

void VFrame::DrawFramedTextBoxInRect(VPainter& ioPainter, int32_t inElement, int32_t inState, const VRect& inRect,
                                     const VString* inLabel, intptr_t inInfo) const {
    ioPainter.DrawFramedTextBox(inElement, inState, inRect.left, inRect.top, inRect.width, inRect.height, inLabel,
                                inInfo);
}

void VFrame::Redraw(VRedraw inWhen) { RedrawRegion(GetWindowBounds(), inWhen); }

void VFrame::RequestRedrawRect(const VRect& inWindowRect) {
    if (fParent) fParent->RequestRedrawRect(inWindowRect);
}

void VFrame::RedrawRect(const VRect& inRect, VRedraw inWhen) {
    const VPoint scrolled = GetScrollOffset();
    VRect rect = inRect;
    // From content to window coordinates: with an origin of 70 and a scroll of 30, place 60
    // becomes 100.
    rect.Offset(fOrigin.x - scrolled.x, fOrigin.y - scrolled.y);
    RedrawRegion(rect, inWhen);
}

void VFrame::RedrawRegion(const VRegion& inWindowRegion, VRedraw inWhen) {
    // A hidden frame is refused only for drawing at once. Later requests must pass, because
    // SetVisible uses one to repaint the place a frame has just left.
    if (inWhen == kNoRedraw || (inWhen == kRedrawNow && !IsShown())) return;
    VRegion region = inWindowRegion;
    region.Intersect(GetWindowBounds());
    if (inWhen == kRedrawMerged) return region.IsEmpty() ? void() : RequestRedrawRect(region.GetBounds());
    if (!GetWindowPort()) return;
    bool isDrawn = false;
    if (inWhen == kRedrawNow) {
        region.Intersect(GetVisibleRegion());
        // If no painter is to be had, isDrawn stays false and the region is left to a later
        // update.
        isDrawn = !region.IsEmpty() && DrawNow(region);
    }
    for (const platform::Rect& rect : region.ToPlatform().Rects()) InvalidateWindowRect(VRect(rect), isDrawn);
}

// False when there is no painter to be had.
bool VFrame::DrawNow(const VRegion& inVisible) {
    VPainter* painter = GetPainter();
    if (!painter) return false;
    // A frame without a ground of its own is drawn by its parent, which paints what lies behind it
    // first. The clip to inVisible keeps that to the frame's own area.
    VFrame& drawn = fDrawThroughParent && fParent ? *fParent : *this;
    const VPoint origin = drawn.fOrigin;
    painter->PushOrigin(origin.x, origin.y);
    painter->PushClip(false);
    painter->ClipToRegion(inVisible, true);
    painter->BeginBuffering(drawn);
    if (const int16_t look = drawn.GetResolvedLook(); look != kInheritedLook) painter->SetLook(look);
    drawn.DrawTree(*painter);
    painter->FlushBuffer(false);
    painter->PopClip();
    painter->PopOrigin();
    ReleasePainter();
    PresentWindowRect(inVisible.GetBounds());
    return true;
}

void VFrame::InvalidateWindowRect(const VRect& inWindowRect, bool inIsDrawn) {
    if (fParent) fParent->InvalidateWindowRect(inWindowRect, inIsDrawn);
}

void VFrame::PresentWindowRect(const VRect& inWindowRect) {
    if (fParent) fParent->PresentWindowRect(inWindowRect);
}

VRegion VFrame::GetVisibleRegion() const {
    if (!IsShown()) return {};
    if (!fParent) return GetWindowBounds();
    // Each level cuts the region down to its own bounds and takes away the siblings that lie above
    // it.
    VRegion region = fParent->GetVisibleRegion();
    region.Intersect(GetWindowBounds());
    fParent->SubtractChildrenAbove(*this, region);
    return region;
}

// Pixels that wait for an update are as good as none.
VRegion VFrame::Scroll(int32_t inDX, int32_t inDY) {
    const VRegion visible = GetVisibleRegion();
    platform::Port* port = GetWindowPort();
    if (!port) return {};
    VRegion kept = visible;
    const platform::Window* window = GetParentWindow() ? GetParentWindow()->GetDesktopWindow() : nullptr;
    if (window) kept.Difference(VRegion(window->GetUpdate()));
    // Only good pixels that also land inside can be kept. In a frame 100 wide, a scroll by -10
    // keeps columns 0 to 89 and returns 90 to 99 as uncovered.
    kept.Offset(inDX, inDY);
    kept.Intersect(visible);
    if (!kept.IsEmpty()) {
        const platform::Region clip = port->Clip();
        port->SetClip(visible.ToPlatform());
        port->Scroll(GetWindowBounds().ToPlatform(), inDX, inDY, 0xFFFFFF);
        port->SetClip(clip);
        // Moved pixels have to reach the screen too, so the whole visible area is reported as
        // drawn.
        for (const platform::Rect& rect : visible.ToPlatform().Rects()) InvalidateWindowRect(VRect(rect), true);
    }
    // Nothing draws this part here; that is left to the caller.
    VRegion uncovered = visible;
    uncovered.Difference(kept);
    return uncovered;
}

// ---- Painter ----

VPainter* VFrame::GetPainter() { return fParent ? fParent->GetPainter() : nullptr; }

void VFrame::ReleasePainter() {
    if (fParent) fParent->ReleasePainter();
}

StPainter::StPainter(VFrame& inFrame) : fFrame(inFrame), fPainter(inFrame.GetPainter()) {
    // Without a painter the object does nothing, and the destructor has nothing to undo.
    if (!fPainter) return;
    if (const int16_t look = inFrame.GetResolvedLook(); look != VFrame::kInheritedLook) fPainter->SetLook(look);
    const VPoint origin = inFrame.GetOrigin(), scrolled = inFrame.GetScrollOffset();
    // The frame's own scrolling is taken off here, so drawing happens in content coordinates.
    fPainter->PushOrigin(origin.x - scrolled.x, origin.y - scrolled.y);
}

StPainter::~StPainter() {
    if (!fPainter) return;
    fPainter->PopOrigin();
    fFrame.ReleasePainter();
    // The frame is used once more here, so it must outlive this object.
    fFrame.PresentWindowRect(fFrame.GetWindowBounds());
}

} // namespace oldpack
