/*
 * Draws shapes, text and images with cairo, either into an image in memory or onto a page. Shape
 * methods add to the context's current path and end in Fill, which turns the ink into a colour or
 * pattern and an operator, and uses the path up. On a page, plain text is gathered in fText first,
 * so whatever draws or changes the clip must call ShowPageText before it touches the context, or
 * the order of drawing would change. Each method puts the operator and fill rule back to cairo's
 * defaults, which the others count on.
 */
#include "Platform/drawing/CairoPort.h"

#include "Platform/drawing/ImageCache.h"
#include "Platform/text/TextLayout.h"

#include <cairo.h>

#include <cmath>
#include <numbers>
#include <utility>

namespace platform {

// Cairo's coordinates end at eight million.
constexpr double kFarthest = 4e6;

// Pixels per unit of the image's own coordinates, cut to a whole number and at least 1, so that it
// can be divided by.
int32_t ImageScale(cairo_surface_t* inImage) {
    double x = 1, y = 1;
    cairo_surface_get_device_scale(inImage, &x, &y);
    return std::max(int32_t(x), 1);
}

Rect ImageBounds(cairo_surface_t* inImage) {
    const int32_t scale = ImageScale(inImage);
    // An image of 200 by 100 pixels with a scale of 2 measures 100 by 50 here.
    return {0, 0, cairo_image_surface_get_width(inImage) / scale, cairo_image_surface_get_height(inImage) / scale};
}

Rect Scaled(const Rect& inRect, int32_t inScale) {
    return {inRect.left * inScale, inRect.top * inScale, inRect.right * inScale, inRect.bottom * inScale};
}

// Half of cairo's range, so that the distance between two limited edges, at most 8e6, still fits
// as well.
static double Limit(double inValue) { return std::clamp(inValue, -kFarthest, kFarthest); }

static void SetColor(cairo_t* ioContext, Color inColor, double inAlpha = 1) {
    // Red is in the lowest byte: 0x0000FF is pure red, 0xFF0000 pure blue.
    cairo_set_source_rgba(ioContext, (inColor & 0xFF) / 255.0, (inColor >> 8 & 0xFF) / 255.0,
                          (inColor >> 16 & 0xFF) / 255.0, inAlpha);
}

// The port takes over the caller's reference to the surface, which the destructor gives back; the
// context holds one of its own.
CairoPort::CairoPort(cairo_surface_t* inSurface, const Rect& inBounds)
    : fSurface(inSurface), fContext(cairo_create(inSurface)), fBounds(inBounds) {
    fClip = Region(inBounds);
}

CairoPort::~CairoPort() {
    // Text that is still waiting needs the context, so it goes out first.
    ShowPageText();
    cairo_destroy(fContext);
    cairo_surface_destroy(fSurface);
}

void CairoPort::AddRects(const Region& inRegion) {
    for (const Rect& rect : inRegion.Rects()) {
        // The size comes from the limited edges, not from the rectangle's own: from -5000000 to 10
        // becomes -4000000 with a width of 4000010.
        const double left = Limit(rect.left), top = Limit(rect.top);
        cairo_rectangle(fContext, left, top, Limit(rect.right) - left, Limit(rect.bottom) - top);
    }
}

void CairoPort::SetClip(const Region& inClip) {
    if (inClip == fClip) return;
    // The waiting text was drawn under the old clip and has to be shown with it.
    ShowPageText();
    fClip = inClip;
    // cairo_clip can only narrow the clip, so the old one is dropped first. An empty region leaves
    // an empty path, which clips everything away.
    cairo_reset_clip(fContext);
    AddRects(fClip);
    cairo_clip(fContext);
}

// The set bits of a pattern in one colour, on a page as shapes: readers that shrink an image darken its clear parts. A
// colour behind them is drawn first.
static void SetPattern(cairo_t* ioContext, const Pattern& inPattern, Color inColor, std::optional<Color> inBack,
                       bool inOnPage) {
    constexpr cairo_rectangle_t kTile = {0, 0, 8, 8};
    cairo_surface_t* tile = inOnPage ? cairo_recording_surface_create(CAIRO_CONTENT_COLOR_ALPHA, &kTile)
                                     : cairo_image_surface_create(CAIRO_FORMAT_ARGB32, 8, 8);
    cairo_t* context = cairo_create(tile);
    if (inBack) {
        SetColor(context, *inBack);
        cairo_paint(context);
    }
    // The highest bit is the leftmost pixel: a row of 0x81 fills x = 0 and x = 7.
    for (int y = 0; y < 8; y++)
        for (int x = 0; x < 8; x++)
            if (inPattern[size_t(y)] & 0x80 >> x) cairo_rectangle(context, x, y, 1, 1);
    SetColor(context, inColor);
    cairo_fill(context);
    cairo_destroy(context);
    cairo_set_source_surface(ioContext, tile, 0, 0);
    // The context's source holds its own reference to the tile.
    cairo_surface_destroy(tile);
    // The tile repeats from the origin of the coordinates, not of the shape, so patterns of
    // neighbouring shapes join without a seam.
    cairo_pattern_set_extend(cairo_get_source(ioContext), CAIRO_EXTEND_REPEAT);
    cairo_pattern_set_filter(cairo_get_source(ioContext), CAIRO_FILTER_NEAREST);
}

// Where nothing was drawn a page is clear, not white: a colour that is blended with it would stay as it is.
void CairoPort::NeedWhitePaper() {
    ShowPageText();
    if (Image() || std::exchange(fIsWhite, true)) return;
    // Fill calls this with its source already set, and restoring brings that back along with clip
    // and operator. The path isn't part of the saved state, but painting leaves it alone.
    cairo_save(fContext);
    // This happens once for the page, so it must reach beyond the present clip.
    cairo_reset_clip(fContext);
    cairo_set_operator(fContext, CAIRO_OPERATOR_MULTIPLY); // which keeps what was drawn
    SetColor(fContext, 0xFFFFFF);
    cairo_paint(fContext);
    cairo_restore(fContext);
}

void CairoPort::Fill(const Ink& inInk) {
    ShowPageText();
    Transfer transfer = inInk.transfer;
    Pattern pattern = inInk.pattern;
    // The kNot kinds are the plain ones with the pattern inverted: a row of 0xF0 becomes 0x0F. The
    // subtraction relies on Transfer listing them in the same order as the plain kinds, which
    // begin at 0.
    if (transfer >= Transfer::kNotCopy && transfer <= Transfer::kNotClear) {
        for (uint8_t& row : pattern) row = uint8_t(~row);
        transfer = Transfer(int(transfer) - int(Transfer::kNotCopy));
    }
    const bool inverts = transfer == Transfer::kXor;
    // White with the difference operator turns each part c of a colour into 1 - c, whatever the
    // ink's colour. Clearing draws the set bits in the back colour.
    const Color color = inverts ? 0xFFFFFF : transfer == Transfer::kClear ? inInk.back : inInk.fore;
    // The comparison comes after the inversion, so an empty pattern with a kNot kind counts as
    // solid. Of the others, kCopy alone also paints the clear bits.
    if (pattern == kSolid)
        SetColor(fContext, color, transfer == Transfer::kBlend ? 0.5 : 1);
    else
        SetPattern(fContext, pattern, color, transfer == Transfer::kCopy ? std::optional(inInk.back) : std::nullopt,
                   !Image());
    if (inverts) {
        NeedWhitePaper();
        cairo_set_operator(fContext, CAIRO_OPERATOR_DIFFERENCE);
    }
    cairo_fill(fContext);
    cairo_set_operator(fContext, CAIRO_OPERATOR_OVER);
}

void CairoPort::FillRect(const Rect& inRect, const Ink& inInk) { FillRegion(Region(inRect), inInk); }

void CairoPort::FillRegion(const Region& inRegion, const Ink& inInk) {
    AddRects(inRegion);
    Fill(inInk);
}

void CairoPort::FrameRegion(const Region& inRegion, double inPen, const Ink& inInk) {
    FillRegion(inRegion.Border(PenPixels(inPen)), inInk);
}

void CairoPort::FrameRect(const Rect& inRect, double inPen, const Ink& inInk) {
    // Ovals without a size give square corners.
    FrameRoundRect(inRect, 0, 0, inPen, inInk);
}

// The area between the pen's square at one end and at the other.
void CairoPort::AddLine(Point inFrom, Point inTo, double inPen) {
    // Afterwards the line runs downwards, or to the right if it is level, which leaves two
    // outlines to tell apart.
    if (inFrom.y > inTo.y || (inFrom.y == inTo.y && inFrom.x > inTo.x)) std::swap(inFrom, inTo);
    const double left = Limit(inFrom.x), top = Limit(inFrom.y), left2 = Limit(inTo.x), top2 = Limit(inTo.y);
    // Six corners enclose both squares. From (0, 0) to (10, 5) with a pen of 1 they are (0, 0),
    // (1, 0), (11, 5), (11, 6), (10, 6) and (0, 1).
    if (left <= left2) {
        cairo_move_to(fContext, left, top);
        cairo_line_to(fContext, left + inPen, top);
        cairo_line_to(fContext, left2 + inPen, top2);
        cairo_line_to(fContext, left2 + inPen, top2 + inPen);
        cairo_line_to(fContext, left2, top2 + inPen);
        cairo_line_to(fContext, left, top + inPen);
    } else {
        // The same for a line that runs down to the left. It goes round in the same direction as
        // the other outline, so overlapping lines of one path don't cancel each other.
        cairo_move_to(fContext, left, top);
        cairo_line_to(fContext, left + inPen, top);
        cairo_line_to(fContext, left + inPen, top + inPen);
        cairo_line_to(fContext, left2 + inPen, top2 + inPen);
        cairo_line_to(fContext, left2, top2 + inPen);
        cairo_line_to(fContext, left2, top2);
    }
    cairo_close_path(fContext);
}

void CairoPort::DrawLine(Point inFrom, Point inTo, double inPen, const Ink& inInk) {
    AddLine(inFrom, inTo, PenWidth(inPen));
    Fill(inInk);
}

void CairoPort::FramePolygon(std::span<const Point> inPoints, double inPen, const Ink& inInk) {
    // The lines are filled as one path, so joints that overlap are inverted once with kXor, not
    // twice. The last point isn't joined to the first, and fewer than two points draw nothing.
    for (size_t i = 1; i < inPoints.size(); i++) AddLine(inPoints[i - 1], inPoints[i], PenWidth(inPen));
    Fill(inInk);
}

void CairoPort::FillPolygon(std::span<const Point> inPoints, const Ink& inInk) {
    // Without a current point the first cairo_line_to just moves there, and filling closes the
    // outline.
    for (Point point : inPoints) cairo_line_to(fContext, Limit(point.x), Limit(point.y));
    // Parts that the outline surrounds twice stay open.
    cairo_set_fill_rule(fContext, CAIRO_FILL_RULE_EVEN_ODD);
    Fill(inInk);
    cairo_set_fill_rule(fContext, CAIRO_FILL_RULE_WINDING);
}

namespace {

struct Oval {
    double x, y, radiusX, radiusY;
};

// Continues the path along an oval, from one angle in degrees to another.
void AddArc(cairo_t* ioContext, const Oval& inOval, double inFrom, double inTo) {
    // Scaling by zero would put the context into an error state for good. The oval shrinks to its
    // centre instead, which AddRoundRect uses for square corners.
    if (inOval.radiusX <= 0 || inOval.radiusY <= 0) {
        cairo_line_to(ioContext, inOval.x, inOval.y);
        return;
    }
    // The path keeps its points when the scale is restored; only the unit circle's coordinates are
    // temporary.
    cairo_save(ioContext);
    cairo_translate(ioContext, inOval.x, inOval.y);
    cairo_scale(ioContext, inOval.radiusX, inOval.radiusY);
    constexpr double degree = std::numbers::pi / 180;
    // Angles start at the top and run clockwise, while cairo's start at the right: 0 becomes -90
    // degrees, 90 becomes 0. An arc that runs back needs cairo_arc_negative, as cairo_arc would
    // add full turns to the end until it lies beyond the start.
    const double from = (inFrom - 90) * degree, to = (inTo - 90) * degree;
    (from <= to ? cairo_arc : cairo_arc_negative)(ioContext, 0, 0, 1, from, to);
    cairo_restore(ioContext);
}

Oval InsetOval(const Rect& inRect, double inInset) {
    const double left = Limit(inRect.left), top = Limit(inRect.top);
    const double radiusX = (Limit(inRect.right) - left) / 2, radiusY = (Limit(inRect.bottom) - top) / 2;
    // A rectangle of 10 by 20 at the origin with an inset of 2 gives the centre (5, 10) and radii
    // of 3 and 8. A large inset makes radii negative, which AddArc accepts.
    return {left + radiusX, top + radiusY, radiusX - inInset, radiusY - inInset};
}

// 0 also stands for a sweep that isn't a number; FillArc and FrameArc take it as the whole oval.
double LimitSweep(double inSweep) { return std::isfinite(inSweep) ? std::clamp(inSweep, -360.0, 360.0) : 0; }

} // namespace

void CairoPort::FillArc(const Rect& inRect, double inStart, double inSweep, const Ink& inInk) {
    const Oval oval = InsetOval(inRect, 0);
    const double start = std::isfinite(inStart) ? std::fmod(inStart, 360) : 0, sweep = LimitSweep(inSweep);
    // Beginning at the centre makes a wedge: a start of 0 and a sweep of 90 fill the upper right
    // quarter.
    if (std::abs(sweep) < 360) cairo_move_to(fContext, oval.x, oval.y);
    AddArc(fContext, oval, start, start + (sweep ? sweep : 360));
    Fill(inInk);
}

void CairoPort::FrameArc(const Rect& inRect, double inStart, double inSweep, double inPen, const Ink& inInk) {
    const double start = std::isfinite(inStart) ? std::fmod(inStart, 360) : 0, sweep = LimitSweep(inSweep);
    const double end = start + (sweep ? sweep : 360);
    AddArc(fContext, InsetOval(inRect, 0), start, end);
    // The inner edge runs back, so both make one band, and a whole turn keeps its hole under the
    // winding rule. A pen wider than the radius brings the inner edge to the centre, which fills
    // the wedge.
    AddArc(fContext, InsetOval(inRect, PenWidth(inPen)), end, start);
    Fill(inInk);
}

void CairoPort::AddRoundRect(const Rect& inRect, double inInset, double inOvalWidth, double inOvalHeight) {
    const double left = Limit(inRect.left) + inInset, top = Limit(inRect.top) + inInset;
    const double right = Limit(inRect.right) - inInset, bottom = Limit(inRect.bottom) - inInset;
    // An inset that leaves nothing adds no outline; a frame with such a thick pen is then filled
    // entirely.
    if (left >= right || top >= bottom) return;
    // The radius is half the oval less the inset, and at most half the side. With a width of 100,
    // an oval of 20 and an inset of 3 give 7, and an oval of 300 without inset gives 50.
    const double x = std::clamp(inOvalWidth / 2 - inInset, 0.0, (right - left) / 2);
    const double y = std::clamp(inOvalHeight / 2 - inInset, 0.0, (bottom - top) / 2);
    // If either radius is 0, AddArc goes to the oval's centre, so the centre has to be the corner
    // itself in both directions.
    const double cornerX = x && y ? x : 0, cornerY = x && y ? y : 0;
    // Otherwise a line would join this outline to the one before it in the path.
    cairo_new_sub_path(fContext);
    AddArc(fContext, {left + cornerX, top + cornerY, x, y}, -90, 0);
    AddArc(fContext, {right - cornerX, top + cornerY, x, y}, 0, 90);
    AddArc(fContext, {right - cornerX, bottom - cornerY, x, y}, 90, 180);
    AddArc(fContext, {left + cornerX, bottom - cornerY, x, y}, 180, 270);
    cairo_close_path(fContext);
}

void CairoPort::FillRoundRect(const Rect& inRect, int32_t inOvalWidth, int32_t inOvalHeight, const Ink& inInk) {
    AddRoundRect(inRect, 0, inOvalWidth, inOvalHeight);
    Fill(inInk);
}

void CairoPort::FrameRoundRect(const Rect& inRect, int32_t inOvalWidth, int32_t inOvalHeight, double inPen,
                               const Ink& inInk) {
    const double pen = PenWidth(inPen);
    if (pen <= 0) return;
    AddRoundRect(inRect, 0, inOvalWidth, inOvalHeight);
    AddRoundRect(inRect, pen, inOvalWidth, inOvalHeight);
    // Both outlines run the same way, so the winding rule would fill the inside too.
    cairo_set_fill_rule(fContext, CAIRO_FILL_RULE_EVEN_ODD);
    Fill(inInk);
    cairo_set_fill_rule(fContext, CAIRO_FILL_RULE_WINDING);
}

void CairoPort::ShowPageText() {
    if (fText.IsEmpty()) return;
    // This replaces the context's source, so callers show the text before they set their own.
    SetColor(fContext, fTextColor);
    fText.Show(fContext);
}

void CairoPort::DrawGlyphs(const GlyphRun& inRun, double inX, double inY, Color inColor, Transfer inTransfer,
                           double inScale, double inDegrees) {
    const bool inverts = inTransfer == Transfer::kXor;
    // Inverted or turned text, and text on images, is drawn at once.
    if (!Image() && !inverts && !inDegrees) {
        // The waiting text has a single colour, so another one sends it out first.
        if (fTextColor != inColor) ShowPageText();
        fTextColor = inColor;
        if (fText.Add(inRun, Limit(inX), Limit(inY), inScale)) return;
        // A run may be refused because of what already waits, so it gets a second try after that
        // is shown; if it is refused again, it is drawn directly below.
        ShowPageText();
        if (fText.Add(inRun, Limit(inX), Limit(inY), inScale)) return;
    }
    ShowPageText();
    if (inverts) NeedWhitePaper();
    SetColor(fContext, inverts ? 0xFFFFFF : inColor);
    if (inverts) cairo_set_operator(fContext, CAIRO_OPERATOR_DIFFERENCE);
    DrawRun(fContext, inRun, Limit(inX), Limit(inY), inScale, inDegrees);
    cairo_set_operator(fContext, CAIRO_OPERATOR_OVER);
}

namespace {

// The pixels of a part of an image, transparent where they have the given colour.
ImagePtr CopyPart(cairo_surface_t* inImage, const Rect& inPart, std::optional<Color> inLeftOut) {
    const int32_t scale = ImageScale(inImage);
    const Rect part = Scaled(inPart, scale);
    ImagePtr copy(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, part.Width(), part.Height()));
    uint8_t* data = cairo_image_surface_get_data(copy.get());
    // The image couldn't be made; the caller gets the surface in its error state.
    if (!data) return copy;
    cairo_surface_set_device_scale(copy.get(), scale, scale);
    const bool opaque = cairo_image_surface_get_format(inImage) == CAIRO_FORMAT_RGB24;
    // Without a colour to leave out this is 0, and replacing 0 by 0 changes nothing.
    const uint32_t leftOut = inLeftOut ? ToPixel(*inLeftOut) : 0;
    // Cairo may hold back drawing, so it is flushed before the pixels are read directly; after
    // direct writing the copy is marked dirty for the same reason.
    cairo_surface_flush(inImage);
    for (int32_t y = 0; y < part.Height(); y++) {
        // The stride counts bytes, so the row is found before the cast, and the left edge is added
        // in pixels. Nothing here checks the part, which must lie within the image.
        const auto* from =
            reinterpret_cast<const uint32_t*>(cairo_image_surface_get_data(inImage) +
                                              ptrdiff_t(part.top + y) * cairo_image_surface_get_stride(inImage)) +
            part.left;
        auto* to = reinterpret_cast<uint32_t*>(data + ptrdiff_t(y) * cairo_image_surface_get_stride(copy.get()));
        for (int32_t x = 0; x < part.Width(); x++) {
            // The top byte of an RGB24 pixel is undefined, so it is set to opaque before the
            // comparison and for the copy.
            const uint32_t pixel = opaque ? from[x] | 0xFF000000 : from[x];
            to[x] = pixel == leftOut ? 0 : pixel;
        }
    }
    cairo_surface_mark_dirty(copy.get());
    return copy;
}

void InvertImage(cairo_surface_t* ioImage) {
    cairo_t* context = cairo_create(ioImage);
    // The difference from white inverts opaque pixels: 0x20 becomes 0xDF.
    cairo_set_operator(context, CAIRO_OPERATOR_DIFFERENCE);
    SetColor(context, 0xFFFFFF);
    cairo_paint(context);
    cairo_destroy(context);
}

ImagePtr ViewPart(cairo_surface_t* inImage, const Rect& inPart) {
    const int32_t scale = ImageScale(inImage), stride = cairo_image_surface_get_stride(inImage);
    const Rect part = Scaled(inPart, scale);
    cairo_surface_flush(inImage);
    // The view shares the image's memory and keeps its stride, so the image has to outlive it.
    // Four bytes per pixel limit it to the 32-bit formats.
    uint8_t* data = cairo_image_surface_get_data(inImage) + ptrdiff_t(part.top) * stride + part.left * 4;
    ImagePtr view(cairo_image_surface_create_for_data(data, cairo_image_surface_get_format(inImage), part.Width(),
                                                      part.Height(), stride));
    cairo_surface_set_device_scale(view.get(), scale, scale);
    return view;
}

} // namespace

void CairoPort::PaintImage(cairo_surface_t* inImage, const Rect& inFrom, const Rect& inTo, double inAlpha) {
    ShowPageText();
    // A surface can't well be read while it is drawn on, so a part of the port's own is copied.
    // Other images are used without copying pixels, whole or as a view.
    const ImagePtr source = inImage == fSurface              ? CopyPart(inImage, inFrom, {})
                            : inFrom == ImageBounds(inImage) ? ImagePtr(cairo_surface_reference(inImage))
                                                             : ViewPart(inImage, inFrom);
    // The part must not be empty, or this divides by zero; CopyImage sees to that.
    const double scaleX = double(inTo.Width()) / inFrom.Width(), scaleY = double(inTo.Height()) / inFrom.Height();

    if (!Image()) NameImage(source.get());

    cairo_save(fContext);
    // Painting covers the whole clip, and the padding set below would smear the image's edge
    // pixels across it.
    AddRects(Region(inTo));
    cairo_clip(fContext);
    cairo_translate(fContext, inTo.left, inTo.top);
    cairo_scale(fContext, scaleX, scaleY);
    cairo_set_source_surface(fContext, source.get(), 0, 0);
    if (Image()) {
        const bool scaled = scaleX != 1 || scaleY != 1;
        cairo_pattern_set_filter(cairo_get_source(fContext), scaled ? CAIRO_FILTER_GOOD : CAIRO_FILTER_NEAREST);
        cairo_pattern_set_extend(cairo_get_source(fContext), CAIRO_EXTEND_PAD); // no soft edges
    }
    // This uses whatever operator is set, which is how CombineImage gets its effects.
    cairo_paint_with_alpha(fContext, inAlpha);
    cairo_restore(fContext);
}

// Bits combine as blended colours do, black being set.
void CairoPort::CombineImage(cairo_surface_t* inImage, const Rect& inFrom, const Rect& inTo,
                             const CopyOptions& inOptions) {
    struct Way {
        bool inverted;
        cairo_operator_t operation;
    };
    // With kXor a black source pixel is inverted to white, whose difference flips what is below,
    // while a white one becomes black and changes nothing. With kClear the black pixel, now white,
    // lightens the paper to white. The default darkens, so black stays black on either side.
    const Way way = [&]() -> Way {
        switch (inOptions.transfer) {
        case Transfer::kXor: return {true, CAIRO_OPERATOR_DIFFERENCE};
        case Transfer::kClear: return {true, CAIRO_OPERATOR_LIGHTEN};
        case Transfer::kNotCopy: return {true, CAIRO_OPERATOR_OVER};
        case Transfer::kNotOr: return {true, CAIRO_OPERATOR_DARKEN};
        case Transfer::kNotXor: return {false, CAIRO_OPERATOR_DIFFERENCE};
        case Transfer::kNotClear: return {false, CAIRO_OPERATOR_LIGHTEN};
        default: return {false, CAIRO_OPERATOR_DARKEN};
        }
    }();
    // Inverting changes the pixels, so it works on a copy, whose coordinates begin at 0.
    const ImagePtr source = CopyPart(inImage, inFrom, {});
    if (way.inverted) InvertImage(source.get());

    // This also shows waiting text, which must happen before the operator changes, or the text
    // would be drawn with it.
    NeedWhitePaper();
    cairo_set_operator(fContext, way.operation);
    PaintImage(source.get(), {0, 0, inFrom.Width(), inFrom.Height()}, inTo, 1);
    cairo_set_operator(fContext, CAIRO_OPERATOR_OVER);
}

void CairoPort::CopyImage(cairo_surface_t* inImage, const Rect& inFrom, const Rect& inTo,
                          const CopyOptions& inOptions) {
    const Rect from = Intersection(inFrom, ImageBounds(inImage));
    if (from.IsEmpty() || inTo.IsEmpty()) return;
    // What was cut from the part is cut from the target in proportion: of a part from 0 to 100 in
    // an image 50 wide, a target from 0 to 200 keeps 0 to 100.
    const Rect to = from == inFrom ? inTo : MapRect(from, inFrom, inTo);
    if (!fClip.Intersects(to)) return;
    if (inOptions.mask) {
        // A copy, because SetClip overwrites fClip and the old clip is needed again at the end.
        const Region clip = fClip;
        Region masked = clip;
        masked.Intersect(*inOptions.mask);
        SetClip(masked);
        CopyOptions options = inOptions;
        // Without a mask the call below goes straight to the drawing, so this recurses just once.
        options.mask = nullptr;
        CopyImage(inImage, from, to, options);
        SetClip(clip);
        return;
    }
    switch (inOptions.transfer) {
    case Transfer::kCopy: PaintImage(inImage, from, to, 1); break;
    case Transfer::kBlend: PaintImage(inImage, from, to, inOptions.blend / 255.0); break;
    case Transfer::kTransparent:
        // Pixels of the back colour become clear in the copy, so the paper shows through them.
        PaintImage(CopyPart(inImage, from, inOptions.back).get(), {0, 0, from.Width(), from.Height()}, to, 1);
        break;
    default: CombineImage(inImage, from, to, inOptions);
    }
}

} // namespace platform
