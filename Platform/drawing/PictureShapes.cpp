// Lines and shapes of a picture.
#include "Platform/drawing/PictureReader.h"

#include <cairo.h>

namespace platform {

// The two low bits of the opcode give the layout: with neither, two whole points follow; the first
// starts the line where the pen was left, the second makes its end an offset. fPenPlace is kept in
// picture coordinates, ready for the next line.
void PictureReader::DrawLine(uint16_t inOpcode) {
    constexpr uint16_t kFromPen = 1, kShort = 2;
    if (!(inOpcode & kFromPen)) fPenPlace = fData.GetPoint();
    const Point from = fPenPlace;
    if (inOpcode & kShort) {
        // Offsets are signed bytes, x before y: 0xFE moves the pen back by 2.
        fPenPlace.x += int8_t(fData.Byte());
        fPenPlace.y += int8_t(fData.Byte());
    } else {
        fPenPlace = fData.GetPoint();
    }
    if (fData.IsDamaged()) return;

    const Point start = Map(from), end = Map(fPenPlace);
    const double width = PenWidth(fPenSize.x, fScaleX), height = PenWidth(fPenSize.y, fScaleY);
    const Rect bounds{std::min(start.x, end.x), std::min(start.y, end.y), std::max(start.x, end.x) + PenPixels(width),
                      std::max(start.y, end.y) + PenPixels(height)};
    const bool isStraight = start.x == end.x || start.y == end.y;
    Fill(kFrame, bounds, [&](Port& port, const Ink& ink) {
        // A port's line has one width. A straight line with an uneven pen covers just the bounds:
        // from (10, 20) to (30, 20) with a pen of 1 by 3, that is 10 to 31 across and 20 to 23
        // down. A slanted one makes do with the mean, here 2.
        if (width == height)
            port.DrawLine(start, end, width, ink);
        else if (isStraight)
            port.FillRect(bounds, ink);
        else
            port.DrawLine(start, end, (width + height) / 2, ink);
    });
}

// Rectangles, round ones, ovals, arcs, polygons and regions: each has an opcode for what is done with it, and one that
// takes the shape drawn before.
void PictureReader::DrawShape(uint16_t inOpcode) {
    // 0x5A splits into shape 0x50, verb 2 and the bit that takes the kept shape.
    const uint16_t shape = inOpcode & 0xF0, verb = inOpcode & 7;
    const bool isNew = !(inOpcode & 8);
    const double pen = (PenWidth(fPenSize.x, fScaleX) + PenWidth(fPenSize.y, fScaleY)) / 2;
    const bool frames = verb == kFrame;
    if (shape == kOpPolygon) {
        if (isNew) ReadPolygon();
        std::vector<Point> points;
        for (Point point : fPolygon) points.push_back(Map(point));
        return Fill(verb, Map(fPolygonBounds), [&](Port& port, const Ink& ink) {
            frames ? port.FramePolygon(points, pen, ink) : port.FillPolygon(points, ink);
        });
    }
    if (shape == kOpRegion) {
        if (isNew) fRegion = fData.GetRegion();
        const Region region = Map(fRegion);
        return Fill(verb, region.Bounds(), [&](Port& port, const Ink& ink) {
            frames ? port.FrameRegion(region, pen, ink) : port.FillRegion(region, ink);
        });
    }

    // Kinds are 16 apart from kOpRect on, and each keeps a rectangle of its own, unmapped, so a
    // repeated oval doesn't get the last arc's.
    Rect& kept = fRects[shape / 16 - kOpRect / 16];
    if (isNew) kept = fData.GetRect();
    const Rect rect = Map(kept);
    if (shape == kOpArc) {
        // The angles follow a kept rectangle too. They are read before an empty sweep returns, or
        // the next opcode would be looked for in the wrong place.
        const int16_t start = fData.Short(), sweep = fData.Short();
        if (!sweep) return;
        return Fill(verb, rect, [&](Port& port, const Ink& ink) {
            frames ? port.FrameArc(rect, start, sweep, pen, ink) : port.FillArc(rect, start, sweep, ink);
        });
    }
    const int32_t ovalWidth = int32_t(fOvalSize.x * fScaleX), ovalHeight = int32_t(fOvalSize.y * fScaleY);
    Fill(verb, rect, [&](Port& port, const Ink& ink) {
        switch (shape) {
        case kOpRect: return frames ? FrameRect(port, rect, ink) : port.FillRect(rect, ink);
        case kOpOval: return frames ? port.FrameArc(rect, 0, 360, pen, ink) : port.FillArc(rect, 0, 360, ink);
        default:
            return frames ? port.FrameRoundRect(rect, ovalWidth, ovalHeight, pen, ink)
                          : port.FillRoundRect(rect, ovalWidth, ovalHeight, ink);
        }
    });
}

void PictureReader::ReadPolygon() {
    // The size counts itself and the bounds, 10 bytes in all, then 4 for a point: 22 means three
    // points. Damage ends the loop, however large the size claims to be.
    const size_t size = fData.Word();
    fPolygonBounds = fData.GetRect();
    fPolygon.clear();
    for (size_t i = 10; i + 4 <= size && !fData.IsDamaged(); i += 4) fPolygon.push_back(fData.GetPoint());
}

void PictureReader::FrameRect(Port& ioPort, const Rect& inRect, const Ink& inInk) const {
    const double width = PenWidth(fPenSize.x, fScaleX), height = PenWidth(fPenSize.y, fScaleY);
    if (width == height) return ioPort.FrameRect(inRect, width, inInk);
    Region frame(inRect);
    const int32_t x = PenPixels(width), y = PenPixels(height);
    // A pen of 2 by 4 in a rectangle of 100 by 50 leaves a hole from (2, 4) to (98, 46).
    frame.Subtract(Region(Rect{inRect.left + x, inRect.top + y, inRect.right - x, inRect.bottom - y}));
    ioPort.FillRegion(frame, inInk);
}

Transfer PictureReader::ToTransfer(uint16_t inMode) {
    constexpr uint16_t kDithered = 64;
    // The dither bit is dropped, and 8 to 15 fold onto 0 to 7, which relies on the order of
    // Transfer: 10 and 66 both give kXor.
    const uint16_t mode = uint16_t(inMode & ~kDithered);
    if (mode == kModeTransparent) return Transfer::kTransparent;
    if (mode == kModeBlend) return Transfer::kBlend;
    return mode < 16 ? Transfer(mode % 8) : Transfer::kCopy;
}

// Draws a shape with what the verb says. Where that is an image, it shows through the shape.
template <typename F>
void PictureReader::Fill(uint16_t inVerb, const Rect& inBounds, F inDraw) {
    // Damage met while a shape was read is caught here, so DrawShape need not look for it.
    if (fData.IsDamaged() || inVerb > kFill) return;
    if (inVerb == kInvert) return inDraw(fPort, Ink{.transfer = Transfer::kXor});
    const Paint& paint = inVerb == kErase ? fBackPaint : inVerb == kFill ? fFillPaint : fPenPaint;
    if (!paint.image) {
        const Transfer transfer = inVerb == kFrame || inVerb == kPaint ? ToTransfer(fPenMode) : Transfer::kCopy;
        return inDraw(fPort, Ink{paint.color.value_or(fFore), fBack, paint.pattern, transfer});
    }
    const Rect area = Intersection(Intersection(inBounds, fPort.Clip().Bounds()), fPort.Bounds());
    if (area.IsEmpty() || area.left < 0 || area.top < 0) return;
    // The helpers start at 0 and reach to the area's far corner, so shape, tiles and port share
    // their coordinates.
    const auto mask = NewImagePort(area.right, area.bottom);
    const auto tiles = NewImagePort(area.right, area.bottom);
    if (!mask || !tiles) return;
    inDraw(*mask, Ink{});
    cairo_t* context = cairo_create(tiles->Image());
    // Tiles are laid from the origin, not from the shape, so the image runs on unbroken between
    // neighbouring shapes.
    cairo_set_source_surface(context, paint.image.get(), 0, 0);
    cairo_pattern_set_extend(cairo_get_source(context), CAIRO_EXTEND_REPEAT);
    cairo_paint(context);
    cairo_destroy(context);
    const Region shape = FindPixels(mask->Image(), area, 0xFFFFFFFF);
    fPort.CopyImage(tiles->Image(), area, area, {.mask = &shape});
}

} // namespace platform
