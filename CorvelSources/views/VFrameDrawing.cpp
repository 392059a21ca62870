#include "graphics/VPainter.h"
#include "views/VView.h"

#include <cstdlib>

namespace oldpack {

// ---- Look ----

int16_t VFrame::GetResolvedLook() const {
    if (fLookKind > kInheritedLook || !fParent) return fLookKind;
    return fParent->GetResolvedLook();
}

VLookHandler& VFrame::GetLookHandler() const { return oldpack::GetLookHandler(GetResolvedLook()); }

// ---- Drawing ----

void VFrame::Draw(VPainter& ioPainter) {
    ioPainter.SetLineWidth(1);
    ioPainter.SetLineColor(10);
    ioPainter.SetFillColor(0);
    ioPainter.FillAndFrameRect(0, 0, fBounds.width, fBounds.height);
}

void VFrame::DrawTree(VPainter& ioPainter) {
    if (!IsShown() || !ioPainter.IsFrameVisible(*this)) return;
    ioPainter.PushClip(false);
    ioPainter.ClipToRect(*this, nullptr, true);
    if (fLookKind != kInheritedLook) ioPainter.SetLook(fLookKind);
    Draw(ioPainter);
    ioPainter.PopClip();
}

void VFrame::Redraw(VRedraw inWhen) {
    if (inWhen == kRedrawMerged)
        MergeRedraw(GetWindowBounds());
    else
        RedrawRect({0, 0, fBounds.width, fBounds.height}, inWhen);
}

void VFrame::MergeRedraw(const VRect& inWindowRect) {
    if (fParent) fParent->MergeRedraw(inWindowRect);
}

void VFrame::RedrawRect(const VRect& inRect, VRedraw inWhen) {
    if (inWhen == kNoRedraw || !GetWindowPort()) return;
    bool isDrawn = false;
    if (inWhen == kRedrawNow) {
        const VRegion visible = GetVisibleRegion();
        if (visible.IsEmpty()) return;
        isDrawn = DrawNow(visible);
    }
    VRect rect = inRect;
    rect.Offset(fOrigin.x, fOrigin.y);
    InvalidateWindowRect(rect, isDrawn);
}

// False when there is no painter to be had.
bool VFrame::DrawNow(const VRegion& inVisible) {
    VPainter* painter = GetPainter();
    if (!painter) return false;
    VFrame& drawn = fDrawThroughParent && fParent ? *fParent : *this;
    const VPoint origin = drawn.fOrigin;
    painter->PushOrigin(origin.x, origin.y);
    painter->PushClip(false);
    painter->ClipToRegion(inVisible, true);
    painter->BeginBuffering(drawn);
    if (&drawn != this) painter->ClipToRect(*this, nullptr, true);
    if (const int16_t look = drawn.GetResolvedLook(); look != kInheritedLook) painter->SetLook(look);
    drawn.DrawTree(*painter);
    if (&drawn == this)
        painter->FlushBuffer(false);
    else
        painter->FlushBufferRect(fBounds, false);
    painter->PopClip();
    painter->PopOrigin();
    ReleasePainter();
    PresentWindowRect(GetWindowBounds());
    return true;
}

void VFrame::InvalidateWindowRect(const VRect& inWindowRect, bool inIsDrawn) {
    if (fParent) fParent->InvalidateWindowRect(inWindowRect, inIsDrawn);
}

void VFrame::PresentWindowRect(const VRect& inWindowRect) {
    if (fParent) fParent->PresentWindowRect(inWindowRect);
}

VRegion VFrame::GetVisibleRegion() const {
    if (!fParent) return GetWindowBounds();
    VRegion region = fParent->GetVisibleRegion();
    region.Intersect(GetWindowBounds());
    fParent->SubtractChildrenAbove(*this, region);
    return region;
}

VRegion VFrame::Scroll(int32_t inDX, int32_t inDY) {
    platform::Port* port = GetWindowPort();
    const VRect all(0, 0, fBounds.width, fBounds.height);
    if (!port || std::abs(int64_t(inDX)) >= all.width || std::abs(int64_t(inDY)) >= all.height) return all;
    const VRegion visible = GetVisibleRegion();
    const platform::Region clip = port->Clip();
    port->SetClip(visible.ToPlatform());
    port->Scroll(GetWindowBounds().ToPlatform(), inDX, inDY, 0xFFFFFF);
    port->SetClip(clip);
    PresentWindowRect(GetWindowBounds());

    VRegion moved = visible; // shows pixels that were visible before
    moved.Offset(inDX, inDY);
    VRegion uncovered = visible;
    uncovered.Difference(moved);
    uncovered.Offset(-fOrigin.x, -fOrigin.y);
    return uncovered;
}

// ---- Painter ----

VPainter* VFrame::GetPainter() { return fParent ? fParent->GetPainter() : nullptr; }

void VFrame::ReleasePainter() {
    if (fParent) fParent->ReleasePainter();
}

StPainter::StPainter(VFrame& inFrame) : fFrame(inFrame), fPainter(inFrame.GetPainter()) {
    if (!fPainter) return;
    if (const int16_t look = inFrame.GetResolvedLook(); look != VFrame::kInheritedLook) fPainter->SetLook(look);
    const VPoint origin = inFrame.GetOrigin(), scrolled = inFrame.GetScrollOffset();
    fPainter->PushOrigin(origin.x - scrolled.x, origin.y - scrolled.y);
}

StPainter::~StPainter() {
    if (!fPainter) return;
    fPainter->PopOrigin();
    fFrame.ReleasePainter();
    fFrame.PresentWindowRect(fFrame.GetWindowBounds());
}

} // namespace oldpack
