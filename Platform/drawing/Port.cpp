/*
 * Provides the ports that hold pixels in memory and the one that shows nothing, and builds images
 * from plain colours. An image port draws through cairo in units, on a surface whose device scale
 * turns them into pixels; scrolling and bitwise transfers go to the bytes directly, so they
 * multiply by the scale themselves, flush the surface before and mark it dirty after. Cairo
 * reports a failed surface by its status, not by null, so that status is checked before a port is
 * handed out. Copies that combine bits are first scaled onto a temporary image port and then
 * merged into the real one.
 */
#include "Platform/drawing/CairoPort.h"
#include "Platform/drawing/Pictures.h"

#include <cairo.h>

#include <cmath>
#include <cstring>

namespace platform {

namespace {

// Works in pixels, not units. inSourceOrigin is the place in the destination where the source's
// first pixel lies. Nothing is checked against the surfaces, so the rectangle must lie inside
// both.
template <typename F>
void CombinePixels(cairo_surface_t* ioImage, const Rect& inRect, cairo_surface_t* inSource, Point inSourceOrigin,
                   F inCombine) {
    const auto row = [](cairo_surface_t* image, int32_t x, int32_t y) {
        uint8_t* data = cairo_image_surface_get_data(image);
        return reinterpret_cast<uint32_t*>(data + ptrdiff_t(y) * cairo_image_surface_get_stride(image)) + x;
    };
    for (int32_t y = inRect.top; y < inRect.bottom; y++) {
        const uint32_t* source = row(inSource, inRect.left - inSourceOrigin.x, y - inSourceOrigin.y);
        uint32_t* dest = row(ioImage, inRect.left, y);
        // The operations touch the alpha byte too: two opaque pixels under exclusive or would come
        // out transparent. Setting it again keeps the image opaque.
        for (int32_t x = 0; x < inRect.Width(); x++) dest[x] = inCombine(dest[x], source[x]) | 0xFF000000;
    }
}

// The caller owns the surface and must check its status. The sizes are multiplied in 64 bits, so
// the product can't overflow before Limited sees it.
cairo_surface_t* NewSurface(int32_t inWidth, int32_t inHeight, int32_t inScale) {
    cairo_surface_t* image = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, Limited(int64_t(inWidth) * inScale),
                                                        Limited(int64_t(inHeight) * inScale));
    cairo_surface_set_device_scale(image, inScale, inScale);
    return image;
}

class ImagePort : public CairoPort {
public:
    // The image is sized in pixels, the port in units.
    ImagePort(cairo_surface_t* inImage, int32_t inWidth, int32_t inHeight, Color inBack)
        : CairoPort(inImage, {0, 0, inWidth, inHeight}) {
        cairo_set_antialias(fContext, CAIRO_ANTIALIAS_NONE);
        // Cairo's new surfaces are transparent; this gives the image an opaque ground.
        FillRect(fBounds, {.fore = inBack});
    }

    PortKind Kind() const override { return PortKind::kImage; }
    cairo_surface_t* Image() const override { return fSurface; }
    int32_t Scale() const override { return ImageScale(fSurface); }

    void Scroll(const Rect& inRect, int32_t inDX, int32_t inDY, Color inBack) override {
        const Region clip = fClip;
        Region scrolled(Intersection(inRect, fBounds));
        scrolled.Intersect(clip);
        // What is kept is the part whose source also lies in the scrolled area. Moving 100 units
        // by 10 to the right keeps 10 to 100, taken from 0 to 90, and 0 to 10 is filled with the
        // background.
        Region kept = scrolled;
        kept.Offset(inDX, inDY);
        kept.Intersect(scrolled);
        const Rect to = kept.Bounds();
        const Rect from{to.left - inDX, to.top - inDY, to.right - inDX, to.bottom - inDY};
        // A plain rectangle can be moved as rows of bytes; a clip of another form needs the copy
        // with a mask, or pixels outside it would change.
        if (kept.IsRect())
            MoveRows(from, to);
        else
            CopyImage(fSurface, from, to, {.mask = &kept});
        scrolled.Subtract(kept);
        FillRegion(scrolled, {.fore = inBack});
    }

protected:
    // Both lie inside the image. Rows are taken from the side to which they move, so that none is overwritten before.
    void MoveRows(const Rect& inFrom, const Rect& inTo) {
        // Cairo may hold drawing back; it must reach the bytes before they are moved.
        cairo_surface_flush(fSurface);
        const int32_t scale = Scale(), height = inTo.Height() * scale;
        const ptrdiff_t stride = cairo_image_surface_get_stride(fSurface), size = ptrdiff_t(inTo.Width()) * scale * 4;
        const auto rowOf = [&](const Rect& rect, int32_t row) {
            return cairo_image_surface_get_data(fSurface) + (ptrdiff_t(rect.top) * scale + row) * stride +
                   ptrdiff_t(rect.left) * scale * 4;
        };
        // Moving down by one row from the top would overwrite row 1 before it was copied to row 2,
        // so the bottom row goes first.
        const bool isDown = inTo.top > inFrom.top;
        for (int32_t i = 0; i < height; i++) {
            const int32_t row = isDown ? height - 1 - i : i;
            // In a sideways move the two rows are the same one and overlap, which memmove allows
            // and memcpy doesn't.
            std::memmove(rowOf(inTo, row), rowOf(inFrom, row), size_t(size));
        }
        cairo_surface_mark_dirty(fSurface);
    }

    // Rounds a fraction up, with a little tolerance: 1.2 becomes 2, while 1.005 stays 1.
    double PenWidth(double inPen) const override { return PenPixels(inPen); }

    // A square of pixels for each step along the longer side, in runs. Both directions cover the same pixels.
    void AddLine(Point inFrom, Point inTo, double inPen) override {
        const int32_t pen = int32_t(inPen);
        const Rect clip = fClip.Bounds();
        const bool steep = std::abs(double(inTo.y) - inFrom.y) > std::abs(double(inTo.x) - inFrom.x);
        // Steep lines swap x and y, so the loop below runs along the longer side in either case;
        // the rectangles swap them back.
        const auto turn = [steep](Point p) { return steep ? Point{p.y, p.x} : p; };
        Point from = turn(inFrom), to = turn(inTo);
        // With the ends in order, rounding is the same whichever way the line was drawn.
        if (from.x > to.x) std::swap(from, to);
        const double slope = from.x == to.x ? 0 : (double(to.y) - from.y) / (double(to.x) - from.x);
        // Halves round up. Heights are reckoned from the line's true start, so clipping doesn't
        // shift it. From (0, 0) to (4, 2) they are 0, 1, 1, 2, 2, which makes three runs.
        const auto heightAt = [&](int32_t x) { return from.y + int32_t(std::floor((x - from.x) * slope + 0.5)); };

        // Steps outside the clip are skipped, which keeps far-reaching lines cheap. A square that
        // starts up to a pen's width before the clip can still reach into it.
        const int32_t first = std::max(from.x, (steep ? clip.top : clip.left) - pen);
        const int32_t last = std::min(to.x, steep ? clip.bottom : clip.right);
        for (int32_t x = first, next; x <= last; x = next) {
            const int32_t y = heightAt(x);
            // A level line is a single run, with no need to step through it.
            next = slope ? x + 1 : last + 1;
            while (next <= last && heightAt(next) == y) next++;
            if (steep)
                cairo_rectangle(fContext, y, x, pen, next - 1 - x + pen);
            else
                cairo_rectangle(fContext, x, y, next - 1 - x + pen, pen);
        }
    }

    // As bits combine, black being set.
    void CombineImage(cairo_surface_t* inImage, const Rect& inFrom, const Rect& inTo,
                      const CopyOptions& inOptions) override {
        Region area = fClip;
        area.Intersect(Region(Intersection(inTo, fBounds)));
        const Rect bounds = area.Bounds();
        if (bounds.IsEmpty()) return;
        // The source is drawn at its final size onto white, so its transparent parts count as
        // unset bits. The image covers just the visible area, and its corner stands for
        // bounds.left and bounds.top.
        ImagePort scaled(NewSurface(bounds.Width(), bounds.Height(), Scale()), bounds.Width(), bounds.Height(),
                         0xFFFFFF);
        if (cairo_surface_status(scaled.fSurface)) return;
        const Rect to{inTo.left - bounds.left, inTo.top - bounds.top, inTo.right - bounds.left,
                      inTo.bottom - bounds.top};
        scaled.PaintImage(inImage, inFrom, to, 1);

        cairo_surface_flush(fSurface);
        const auto combine = [&](auto operation) {
            for (const Rect& rect : area.Rects())
                CombinePixels(fSurface, Scaled(rect, Scale()), scaled.fSurface,
                              {bounds.left * Scale(), bounds.top * Scale()}, operation);
        };
        // Black is 0 in a pixel, so the operators look reversed: "or" is &, under which a black
        // source gives black and a white one leaves the old pixel. The kNot cases do the same with
        // the source inverted.
        switch (inOptions.transfer) {
        case Transfer::kOr: combine([](uint32_t old, uint32_t source) { return old & source; }); break;
        case Transfer::kXor: combine([](uint32_t old, uint32_t source) { return ~(old ^ source); }); break;
        case Transfer::kClear: combine([](uint32_t old, uint32_t source) { return old | ~source; }); break;
        case Transfer::kNotCopy: combine([](uint32_t, uint32_t source) { return ~source; }); break;
        case Transfer::kNotOr: combine([](uint32_t old, uint32_t source) { return old & ~source; }); break;
        case Transfer::kNotXor: combine([](uint32_t old, uint32_t source) { return old ^ source; }); break;
        case Transfer::kNotClear: combine([](uint32_t old, uint32_t source) { return old | source; }); break;
        default: break;
        }
        cairo_surface_mark_dirty(fSurface);
    }
};

// Has a place and a clip, and shows nothing.
class MeasuringPort : public Port {
public:
    // Code that cuts its work down to Clip() finds the whole range here.
    MeasuringPort() { fClip = Region(Bounds()); }

    PortKind Kind() const override { return PortKind::kMeasuring; }
    Rect Bounds() const override { return {-32768, -32768, 32767, 32767}; }
    void FillRect(const Rect&, const Ink&) override {}
    void FrameRect(const Rect&, double, const Ink&) override {}
    void DrawLine(Point, Point, double, const Ink&) override {}
    void FillPolygon(std::span<const Point>, const Ink&) override {}
    void FramePolygon(std::span<const Point>, double, const Ink&) override {}
    void FillRegion(const Region&, const Ink&) override {}
    void FrameRegion(const Region&, double, const Ink&) override {}
    void FillArc(const Rect&, double, double, const Ink&) override {}
    void FrameArc(const Rect&, double, double, double, const Ink&) override {}
    void FillRoundRect(const Rect&, int32_t, int32_t, const Ink&) override {}
    void FrameRoundRect(const Rect&, int32_t, int32_t, double, const Ink&) override {}
    void DrawGlyphs(const GlyphRun&, double, double, Color, Transfer, double, double) override {}
    void CopyImage(cairo_surface_t*, const Rect&, const Rect&, const CopyOptions&) override {}
    // The inherited version would replay the whole picture to no effect.
    void DrawPicture(std::span<const uint8_t>, const Rect&) override {}
};

} // namespace

// Drops one reference; a surface that cairo or others still hold lives on.
void DestroySurface::operator()(cairo_surface_t* inSurface) const { cairo_surface_destroy(inSurface); }

ImagePtr NewImage(int32_t inWidth, std::span<const Color> inPixels) {
    // Only whole rows count: 10 pixels at width 4 make 2 rows, and the last 2 are dropped. A width
    // of 0 or less makes no rows.
    const int32_t height = inWidth > 0 ? int32_t(inPixels.size() / size_t(inWidth)) : 0;
    ImagePtr image(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, inWidth, height));
    uint8_t* data = cairo_image_surface_get_data(image.get());
    // The data are null when the surface failed; the loop is then skipped, and the caller gets an
    // image with an error status. Rows are a stride apart, which may be more than their width.
    for (int32_t y = 0; data && y < height; y++, data += cairo_image_surface_get_stride(image.get())) {
        const auto row = inPixels.subspan(size_t(y) * size_t(inWidth), size_t(inWidth));
        std::transform(row.begin(), row.end(), reinterpret_cast<uint32_t*>(data),
                       [](Color color) { return color == kNoColor ? 0 : ToPixel(color); });
    }
    cairo_surface_mark_dirty(image.get());
    return image;
}

void Port::DrawPicture(std::span<const uint8_t> inPicture, const Rect& inTo) {
    // The qualifier is needed, as the member hides the free function of the same name.
    platform::DrawPicture(inPicture, *this, inTo);
}

std::unique_ptr<Port> NewImagePort(int32_t inWidth, int32_t inHeight, Color inBack, int32_t inScale) {
    cairo_surface_t* image = NewSurface(inWidth, inHeight, inScale);
    if (cairo_surface_status(image)) {
        // No port has taken the surface yet, so it is released here.
        cairo_surface_destroy(image);
        return nullptr;
    }
    return std::make_unique<ImagePort>(image, inWidth, inHeight, inBack);
}

std::unique_ptr<Port> NewMeasuringPort() { return std::make_unique<MeasuringPort>(); }

bool WritePNG(const Port& inPort, const std::string& inPath) {
    // A port without pixels gives false, as does a failed write.
    return inPort.Image() && cairo_surface_write_to_png(inPort.Image(), inPath.c_str()) == CAIRO_STATUS_SUCCESS;
}

} // namespace platform
