// Shapes: every pattern, thick lines, regions, polygons, and inversion.
#include "Gallery.h"
#include "graphics/VPolygon.h"
#include "graphics/VRegion.h"

using namespace oldpack;

// Blue is in the high byte and red in the low one: kAmber has red 0xF0, green 0xA8 and blue 0x38.
constexpr uint32_t kBlue = 0xB0602A, kAmber = 0x38A8F0, kInk = 0x303030;

static void DrawPatterns(VPainter& ioPainter, int32_t inTop) {
    constexpr int32_t kWidth = 52, kStep = 60;
    for (uint32_t pattern = 0; pattern <= 12; pattern++) {
        const int32_t x = Page::kMargin + int32_t(pattern) * kStep;
        ioPainter.SetFillColorDirect(kBlue);
        ioPainter.SetFillPattern(pattern);
        ioPainter.SetLineColorDirect(kInk);
        ioPainter.FillAndFrameRect(x, inTop, kWidth, 44);
        // Always two digits: 12 gives 12 / 10 = 1 and 12 % 10 = 2, and 3 gives "03". The first is
        // made a string so that + appends the second instead of adding two numbers.
        DrawNote(ioPainter, x, inTop + 58,
                 std::u16string(1, char16_t(u'0' + pattern / 10)) + char16_t(u'0' + pattern % 10));
    }
}

static void DrawFan(VPainter& ioPainter, int32_t inLeft, int32_t inTop, double inWidth) {
    // The ends go down the right edge of a square of 120 and back along its bottom, so the lines
    // turn from level through the diagonal to upright.
    constexpr VPoint kEnds[] = {{120, 0}, {120, 40}, {120, 80}, {120, 120}, {80, 120}, {40, 120}, {0, 120}};
    ioPainter.SetLineWidth(inWidth);
    ioPainter.SetLineColorDirect(kInk);
    for (const VPoint& end : kEnds) ioPainter.DrawLine(inLeft, inTop, inLeft + end.x, inTop + end.y);
}

static VPolygon Star(int32_t inLeft, int32_t inTop) {
    // Tips and notches take turns, clockwise from the top. The polygon joins its points in this
    // order, so another order would cross its edges.
    constexpr VPoint kCorners[] = {{60, 0},  {74, 42},  {120, 42}, {83, 69}, {97, 112},
                                   {60, 86}, {23, 112}, {37, 69},  {0, 42},  {46, 42}};
    VPolygon star;
    for (const VPoint& corner : kCorners) star.AddPoint(inLeft + corner.x, inTop + corner.y);
    return star;
}

static void DrawShapes(VPainter& ioPainter) {
    DrawPatterns(ioPainter, Page::kTop);
    // DrawPatterns leaves pattern 12 behind, and the star and the strip would be filled with it.
    ioPainter.SetFillPattern(6);

    constexpr int32_t kRow = 190;
    for (int32_t i = 0; i < 3; i++) DrawFan(ioPainter, Page::kMargin + i * 150, kRow, 1 + 2 * i);
    DrawNote(ioPainter, Page::kMargin, kRow + 144, u"Lines of 1, 3 and 5 points, centred on their ends");

    ioPainter.SetLineWidth(1);
    ioPainter.SetFillColorDirect(kAmber);
    ioPainter.FillPolygon(Star(500, kRow));
    DrawNote(ioPainter, 500, kRow + 144, u"A polygon");

    VRegion region(VRect(660, kRow, 90, 80));
    region.Union(VRegion(VRect(700, kRow + 40, 90, 80)));
    // The piece cut out runs from (690, 220) to (730, 260), wholly within the first rectangle, so
    // it becomes a hole with an outline of its own. It has to be cut after the union, as the
    // second rectangle would fill part of it again.
    region.Difference(VRegion(VRect(690, kRow + 30, 40, 40)));
    ioPainter.SetLineColorDirect(kBlue);
    ioPainter.SetLineWidth(2);
    ioPainter.FrameRegion(region);
    DrawNote(ioPainter, 660, kRow + 144, u"A region");

    constexpr int32_t kLast = 380;
    ioPainter.SetLineWidth(1);
    for (int32_t i = 0; i < 64; i++) {
        // Red rises while green falls: from 0xC0FF00 at i = 0 to 0xC042FC at i = 63. The largest
        // values, 252 and 255, fit in a byte, so neither spills into the next colour.
        ioPainter.SetFillColorDirect(uint32_t(i * 4) | uint32_t(255 - i * 3) << 8 | 0xC00000);
        ioPainter.FillRect(Page::kMargin + i * 6, kLast, 6, 100);
    }
    // This mode inverts what is already there, so the strip must be drawn first. The second of two
    // equal fills brings the old colours back.
    ioPainter.SetDrawingMode(2);
    ioPainter.SetFillColorDirect(0);
    ioPainter.FillRect(Page::kMargin + 40, kLast + 20, 140, 60);
    ioPainter.FillRect(Page::kMargin + 220, kLast + 20, 140, 60);
    ioPainter.FillRect(Page::kMargin + 220, kLast + 20, 140, 60);
    ioPainter.SetDrawingMode(0);
    DrawNote(ioPainter, Page::kMargin, kLast + 116, u"Inverted once on the left, twice on the right");
}

static const Page kShapes("Shapes", DrawShapes);
