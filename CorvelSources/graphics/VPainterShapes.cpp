/*
 * Draws a painter's lines, rectangles, polygons and regions, and works out where a picture lies in
 * its box. Callers give coordinates relative to the painter, which are turned into the port's by
 * ToPort or by adding fOrigin. Interiors are painted with FillInk and outlines with LineInk and
 * fLineWidth, while erasing and scrolling use fBackColor. The line methods end in DrawPortLine,
 * which corrects the position for wide pens. ComputePictureRects only calculates; its two
 * rectangles are what DrawPicture draws and clips with.
 */
#include "core/VTools.h"
#include "graphics/VPainter.h"
#include "graphics/VPolygon.h"

#include <cmath>

namespace oldpack {

// The port's pen hangs below and to the right of a line; the line is moved and shortened so that the pen lies across
// it.
void VPainter::DrawPortLine(platform::Point inFrom, platform::Point inTo) {
    const int32_t pen = platform::PenPixels(fLineWidth);
    if (pen > 1) {
        // Taken in 64 bits, because the distance between two 32-bit coordinates may not fit into
        // 32.
        const int64_t across = std::abs(int64_t(inTo.x) - inFrom.x), down = std::abs(int64_t(inTo.y) - inFrom.y);
        // A line near the diagonal is both: 10 across and 10 down is flat and steep, 10 across and
        // 3 down only flat. A single point counts as steep.
        const bool flat = across && across >= down / 2, steep = !across || (down && down >= across / 2);
        // These refer to the ends themselves, so that shortening below changes the right or lower
        // end whichever way the line was given.
        int32_t& right = inTo.x >= inFrom.x ? inTo.x : inFrom.x;
        int32_t& lower = inTo.y >= inFrom.y ? inTo.y : inFrom.y;
        if (flat) {
            // With a pen of 5, a line from (0, 10) to (20, 10) becomes (0, 8) to (16, 8). The pen
            // then covers 0 to 20 across and 8 to 12 down.
            inFrom.y -= pen / 2, inTo.y -= pen / 2;
            right -= pen - 1;
        }
        if (steep) {
            inFrom.x -= pen / 2, inTo.x -= pen / 2;
            lower -= pen - 1;
        }
    }
    GetPort().DrawLine(inFrom, inTo, fLineWidth, LineInk());
}

void VPainter::DrawLine(int32_t inX1, int32_t inY1, int32_t inX2, int32_t inY2) {
    DrawPortLine({inX1 + fOrigin.x, inY1 + fOrigin.y}, {inX2 + fOrigin.x, inY2 + fOrigin.y});
}

// Each step is relative to the end of the one before. From (5, 5), the steps (10, 0) and (0, 4)
// draw to (15, 5) and then to (15, 9).
void VPainter::DrawLines(int32_t inX, int32_t inY, std::initializer_list<VPoint> inSteps) {
    for (const VPoint& step : inSteps) {
        DrawLine(inX, inY, inX + step.x, inY + step.y);
        inX += step.x, inY += step.y;
    }
}

// A line object is stored as a box, so IsDown tells which of its two diagonals is meant.
void VPainter::DrawLineObject(const VLine& inLine) {
    const int32_t top = inLine.top, bottom = inLine.GetBottom();
    DrawLine(inLine.left, inLine.IsDown() ? top : bottom, inLine.GetRight(), inLine.IsDown() ? bottom : top);
}

void VPainter::FillRect(int32_t inLeft, int32_t inTop, int32_t inWidth, int32_t inHeight) {
    GetPort().FillRect(ToPort(inLeft, inTop, inWidth, inHeight), FillInk());
}

void VPainter::FrameRect(int32_t inLeft, int32_t inTop, int32_t inWidth, int32_t inHeight) {
    GetPort().FrameRect(ToPort(inLeft, inTop, inWidth, inHeight), fLineWidth, LineInk());
}

void VPainter::EraseRect(int32_t inLeft, int32_t inTop, int32_t inWidth, int32_t inHeight) {
    GetPort().FillRect(ToPort(inLeft, inTop, inWidth, inHeight), {.fore = fBackColor});
}

void VPainter::FillAndFrameRect(int32_t inLeft, int32_t inTop, int32_t inWidth, int32_t inHeight) {
    // The fill comes first, as it covers the same rectangle and would paint over the frame.
    FillRect(inLeft, inTop, inWidth, inHeight);
    FrameRect(inLeft, inTop, inWidth, inHeight);
}

void VPainter::FillRectChecked(const VRect& inRect) {
    constexpr platform::Pattern kChecks = {0x0F, 0x0F, 0x0F, 0x0F, 0xF0, 0xF0, 0xF0, 0xF0};
    const VLookHandler& look = GetLookHandler();
    // Starts from the current fill ink and replaces its two colours and its pattern for this call
    // only; the painter's own settings stay.
    platform::Ink ink = FillInk();
    ink.fore = look.GetColor(2);
    ink.back = look.GetColor(kWhiteColor);
    ink.pattern = kChecks;
    GetPort().FillRect(ToPort(inRect), ink);
}

void VPainter::FillPolygon(const VPolygon& inPolygon) {
    std::vector<platform::Point> points;
    for (const VPoint& point : inPolygon.GetPoints()) points.push_back({point.x + fOrigin.x, point.y + fOrigin.y});
    GetPort().FillPolygon(points, FillInk());
}

void VPainter::FrameRegion(const VRegion& inRegion) {
    // The offset is applied to a local region, so the caller's stays where it is.
    platform::Region region = inRegion.ToPlatform();
    region.Offset(fOrigin.x, fOrigin.y);
    GetPort().FrameRegion(region, fLineWidth, LineInk());
}

void VPainter::EraseRegion(const VRegion& inRegion) {
    platform::Region region = inRegion.ToPlatform();
    region.Offset(fOrigin.x, fOrigin.y);
    GetPort().FillRegion(region, {.fore = fBackColor});
}

void VPainter::SetPixel(int32_t inX, int32_t inY, uint32_t inColor) {
    GetPort().FillRect(ToPort(inX, inY, 1, 1), {.fore = inColor});
}

void VPainter::ScrollRect(const VRect& inRect, int32_t inDX, int32_t inDY) {
    // The area is widened on the side the pixels move to: 0 to 100 scrolled by 10 becomes 0 to
    // 110, and by -10 it becomes -10 to 100.
    platform::Rect area = ToPort(inRect); // and where it goes
    (inDX < 1 ? area.left : area.right) += inDX;
    (inDY < 1 ? area.top : area.bottom) += inDY;
    GetPort().Scroll(area, inDX, inDY, fBackColor);
}

// Returns the picture's rectangle first and the box second, both in the port's coordinates. Modes
// 1 to 3 use the picture's own size, 4 and 6 keep its proportions, and the rest fill the box.
// Without a known size every mode fills the box.
VPainter::PictureRects VPainter::ComputePictureRects(const VShape& inBox, int32_t inWidth, int32_t inHeight,
                                                     int32_t inMode, double inScale) const {
    // 64 bits keep the products below from overflowing.
    int64_t width = inBox.width, height = inBox.height;
    if (inWidth > 0 && inHeight > 0) { // some pictures can't say how large they are
        if (inMode >= 1 && inMode <= 3)
            width = inWidth, height = inHeight;
        else if (inMode == 4 || inMode == 6) {
            // Cross products compare the proportions without division. A picture of 200 by 50 in a
            // box of 100 by 100 gives 5000 < 20000, so the width stays 100 and the height becomes
            // 100 * 50 / 200 = 25.
            if (width * inHeight < height * inWidth)
                height = width * inHeight / inWidth;
            else
                width = height * inWidth / inHeight;
        }
    }
    double left = inBox.left, top = inBox.top;
    // Modes 2 and 6 are centred. In a box 100 high, a height of 25 leaves 75 >> 1 = 37, which at a
    // scale of 1.5 moves the top by 55. The room is negative when the picture is larger than the
    // box.
    if (inMode == 2 || inMode == 6) {
        left += std::trunc(inScale * double((inBox.width - width) >> 1));
        top += std::trunc(inScale * double((inBox.height - height) >> 1));
    }
    const auto place = [&](double x, double y, double w, double h) {
        const auto whole = TruncateReal<int32_t>;
        // Only sizes are scaled; the box's left and top are taken as they are. The far edges are
        // cut to whole numbers after the sum, so the fraction of a scaled size isn't lost before
        // it is added.
        x += fOrigin.x, y += fOrigin.y;
        return platform::Rect{whole(x), whole(y), whole(w * inScale + x), whole(h * inScale + y)};
    };
    return {place(left, top, double(width), double(height)), place(inBox.left, inBox.top, inBox.width, inBox.height)};
}

} // namespace oldpack
