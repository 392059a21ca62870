/*
 * Draws one page as a stretched picture, centred on a desk, and derives its scale and scrolling
 * size from the paper and the frame. A new page, zoom or frame size leads to FitContent(), which
 * sets fScale; GetPageRect() and Draw() build on that. The view does not choose pages itself: it
 * asks fTurn, and whoever owns that function answers by calling ShowPage().
 */
#include "dialogs/xVergoPageDisplayer.h"

#include "Platform/drawing/Theme.h"
#include "controls/VKeySwitch.h"
#include "document/xVergoPageDrawing.h"
#include "graphics/VPainter.h"
#include "graphics/VPicture.h"
#include "views/VCursor.h"
#include "views/VDragger.h"

#include <algorithm>

using namespace oldpack;
using platform::ThemeColor;

static constexpr int32_t kPageMargin = 14;

void xVergoPageDisplayer::ShowPage(int32_t inPage) {
    fPage = inPage;
    fPicture = std::make_unique<VPicture>(MakePagePicture(fDocument, inPage));
    fPicture->SetDisplayMode(5); // stretched
    FitContent();
}

void xVergoPageDisplayer::SetZoom(int32_t inPercent) {
    fZoom = inPercent;
    FitContent();
}

// The whole-page scale takes the tighter side. With a frame of 428 x 628 and paper of 800 x 1000,
// the sides allow 400 / 800 = 0.5 and 600 / 1000 = 0.6, so 0.5 wins. The content is then 428 x
// 528, no larger than the frame, and neither side scrolls.
void xVergoPageDisplayer::FitContent() {
    const VRect& paper = fDocument.GetParams().paperRect;
    const double widthScale = double(GetWidth() - 2 * kPageMargin) / paper.width;
    const double heightScale = double(GetHeight() - 2 * kPageMargin) / paper.height;
    // A frame smaller than its two margins would give a zero or negative scale; 0.01 keeps it
    // positive.
    fScale = fZoom == kWholePage ? std::max(std::min(widthScale, heightScale), 0.01) : fZoom / 100.0;
    const int32_t width = int32_t(paper.width * fScale) + 2 * kPageMargin;
    const int32_t height = int32_t(paper.height * fScale) + 2 * kPageMargin;
    SetContentSize(width > GetWidth() ? width : kAsFrame, height > GetHeight() ? height : kAsFrame);
    Redraw(kRedrawLater);
}

// Must use the same rounding as FitContent(), or the margins around the page would no longer come
// out even.
VRect xVergoPageDisplayer::GetPageRect() const {
    const VRect& paper = fDocument.GetParams().paperRect;
    const auto width = int32_t(paper.width * fScale), height = int32_t(paper.height * fScale);
    return {(GetContentWidth() - width) / 2, (GetContentHeight() - height) / 2, width, height};
}

void xVergoPageDisplayer::Draw(VPainter& ioPainter) {
    ioPainter.SetFillColorDirect(GetThemeColor(ThemeColor::kDesk));
    ioPainter.FillRect(0, 0, GetContentWidth(), GetContentHeight());
    if (!fPicture) return;
    const VRect page = GetPageRect();
    fPicture->left = page.left, fPicture->top = page.top, fPicture->width = page.width, fPicture->height = page.height;
    ioPainter.EraseRect(page);
    ioPainter.DrawPicture(*fPicture, 1);
    ioPainter.SetLineColorDirect(GetThemeColor(ThemeColor::kPaperEdge));
    ioPainter.FrameRect(page);
    ioPainter.SetLineColorDirect(GetThemeColor(ThemeColor::kPaperShadow));
    ioPainter.DrawLine(page.GetRight(), page.top + 1, page.GetRight(), page.GetBottom());
    ioPainter.DrawLine(page.left + 1, page.GetBottom(), page.GetRight(), page.GetBottom());
}

void xVergoPageDisplayer::SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) {
    VScrolledView::SetSize(inWidth, inHeight, inRedraw);
    // The whole-page scale and the choice between scrolling and kAsFrame depend on the frame, so
    // both are worked out again.
    FitContent();
}

// ---- Moving the pages ----

namespace {

class xVergoPreviewDragger : public VDragger {
public:
    xVergoPreviewDragger(VScrolledView& ioView, const VClic& inClick)
        : VDragger(ioView, inClick), fView(ioView), fStart(ioView.GetScrollOffset()) {}

private:
    void DragTo(int32_t, int32_t) override {
        // Counts from the offset at the click, not from the last step, so that rounding or limits
        // cannot add up. The content follows the mouse: from offset 100, a move of 30 to the right
        // gives 70.
        fView.SetScrollPosition(fStart.x + GetStartPoint().x - GetCurrentPoint().x,
                                fStart.y + GetStartPoint().y - GetCurrentPoint().y);
    }

    VScrolledView& fView;
    const VPoint fStart;
};

} // namespace

bool xVergoPageDisplayer::MouseDown(VClic& ioClick) {
    RequestFocus();
    if (GetScrollLimit() != VPoint()) xVergoPreviewDragger(*this, ioClick).Run();
    return true;
}

VFrame::KeyAnswer xVergoPageDisplayer::KeyDown(VKeySwitch& ioKey) {
    const int32_t all = fDocument.GetPages().GetPageCount();
    switch (ioKey.GetKeyCode()) {
    // A turn by the full page count reaches the first or last page from anywhere, provided that
    // fTurn stops at the ends.
    case kHomeKey: return fTurn(-all), kKeyHandled;
    case kEndKey: return fTurn(all), kKeyHandled;
    default: break;
    }
    return HandleScrollKey(ioKey) ? kKeyHandled : kKeyPassedOn;
}

void xVergoPageDisplayer::RequestScroll(int32_t inDX, int32_t inDY) {
    const VPoint before = GetScrollOffset();
    VScrolledView::RequestScroll(inDX, inDY);
    // A vertical request that moved nothing means that the page has ended in that direction.
    if (!inDY || GetScrollOffset() != before) return;
    const int32_t page = fPage;
    fTurn(inDY > 0 ? 1 : -1);
    // ShowPage() has changed fPage by now if there was a page to turn to. Going down continues at
    // the top of the new page, going up at its bottom; at the ends of the document nothing moves.
    if (fPage != page) SetScrollPosition(before.x, inDY > 0 ? 0 : GetScrollLimit().y);
}

int32_t xVergoPageDisplayer::GetCursorID() const {
    return GetScrollLimit() != VPoint() ? VCursor::kGrab : VCursor::kArrow;
}
