/*
 * Draws a small picture of one page, or of two facing ones, from the document's measures alone.
 * Each page is recorded as paper with a shadow, then its header, columns and footer as grey
 * stripes, and last its binding. Measures stay on the scale of the paper until they are turned
 * into pixels, and patterns and colours are set back after use, since what is drawn next relies on
 * them.
 */
#include "graphics/VPainter.h"
#include "graphics/VPicture.h"
#include "layout/xVergoDocParams.h"

#include <algorithm>

using namespace oldpack;

// Lines that stand for text.
static void DrawZone(VPainter& ioPainter, VRect inZone, bool inFramed) {
    if (inFramed) {
        ioPainter.SetLinePattern(kDottedPattern);
        ioPainter.FrameRect(inZone);
        ioPainter.SetLinePattern(kSolidPattern);
        inZone.Inset(2, 2);
    }
    // The inset may have used up a small zone.
    if (inZone.IsEmpty()) return;
    ioPainter.SetLineColorDirect(0x999999);
    for (int32_t y = inZone.top; y < inZone.GetBottom(); y += 2)
        ioPainter.DrawLine(inZone.left, y, inZone.GetRight() - 1, y);
    ioPainter.SetLineColorDirect(0);
}

std::unique_ptr<VPicture> xVergoDocParams::MakePagePreview(int32_t inSize) const {
    constexpr int32_t gap = 60; // between two pages, on the scale of the paper
    const int32_t width = facingPages ? 2 * paperRect.width + gap : paperRect.width;
    // The longer side gets inSize pixels. Two pages of 595 by 842 are 1250 wide, so at a size of
    // 100 the scale is 0.08 and each page becomes 47 by 67. The 1 keeps an empty paper from
    // dividing by zero.
    const double scale = double(inSize) / std::max({width, paperRect.height, 1});
    const auto scaled = [&](int32_t left, int32_t top, int32_t zoneWidth, int32_t height) {
        return VRect(int32_t(left * scale), int32_t(top * scale), int32_t(zoneWidth * scale), int32_t(height * scale));
    };

    const VRect whole = scaled(0, 0, width, paperRect.height);
    // One pixel more each way, for the shadow lines lie just outside the paper.
    VPictureRecorder recorder(0, 0, whole.width + 1, whole.height + 1);
    for (int32_t page = 0; page <= int32_t(facingPages); page++) {
        // Margins, column places and binding go by side, but headers, footers and text height by
        // page, as these may differ on the first one.
        const int32_t side = page + (facingPages && firstPageRight); // a page that lies on that side of the two
        const int32_t left = page * (paperRect.width + gap), textLeft = left + GetPageLeftMargin(side);
        const VRect paper = scaled(left, 0, paperRect.width, paperRect.height);
        recorder.EraseRect(paper);
        recorder.FrameRect(paper);
        recorder.DrawLine(paper.GetRight(), 1, paper.GetRight(), paper.GetBottom());
        recorder.DrawLine(paper.left + 1, paper.GetBottom(), paper.GetRight(), paper.GetBottom());

        if (HasHeader(page))
            DrawZone(
                recorder,
                scaled(textLeft, GetHeaderTop(page), GetTextWidth(true), GetHeaderBodyTop(page) - GetHeaderTop(page)),
                framesShown);
        for (int32_t column = 0; column < columnCount; column++) {
            const int32_t columnLeft = left + GetColumnLeft(side, column);
            const VRect zone = scaled(columnLeft, GetTopMargin(page), GetTextWidth(false), GetTextHeight(page));
            DrawZone(recorder, zone, framesShown);
            // A separator stands in the middle of the space between two columns, so the last
            // column has none.
            if (!columnSeparator || column + 1 == columnCount) continue;
            const auto x = int32_t((columnLeft + GetTextWidth(false) + columnSpacing / 2) * scale);
            recorder.DrawLine(x, zone.top, x, zone.GetBottom() - 1);
        }
        // Footer measures count upwards from the bottom edge of the paper, hence the subtraction
        // for the top of the zone.
        if (HasFooter(page))
            DrawZone(recorder,
                     scaled(textLeft, paperRect.height - GetFooterBodyBottom(page), GetTextWidth(true),
                            GetFooterBodyBottom(page) - GetFooterBottom(page)),
                     framesShown);
        if (!binding) continue;
        recorder.SetFillPattern(kDottedPattern);
        // The binding lies on the left edge of a right page and on the right edge of a left one,
        // which is where two facing pages meet.
        recorder.FillRect(
            scaled(IsRightPage(side) ? left : left + paperRect.width - binding, 0, binding, paperRect.height));
        recorder.SetFillPattern(kSolidPattern);
    }
    return recorder.GetPicture();
}
