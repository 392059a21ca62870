/*
 * Draws glyphs straight into the pixels of a Cairo image surface: FreeType renders masks, a pixman
 * cache keeps them, and pixman composites them in the context's colour. ShowGlyphImages first
 * checks size, operator, source, surface and clip, and gives up before touching a pixel if one of
 * them doesn't suit. It then records the face with its pixel matrix in a set whose element
 * addresses serve as cache keys, rounds positions to quarters of a pixel and fetches a mask for
 * each place. The cache stays frozen from the first lookup until the glyphs are composited.
 */
#include "Platform/text/GlyphImages.h"

#include <ft2build.h>
#include <pixman.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <algorithm>
#include <cmath>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <tuple>
#include <vector>

namespace platform {

namespace {

struct UnrefImage {
    void operator()(pixman_image_t* inImage) const { pixman_image_unref(inImage); }
};
using PixmanImage = std::unique_ptr<pixman_image_t, UnrefImage>;

// Must be a power of two, because ShowGlyphImages takes the phase with the mask kPhases - 1.
constexpr int kPhases = 4; // places of a glyph within a pixel

// A face as it is drawn at one size, slant and angle. Its address is the key of its images.
struct SizedFace {
    const FontFace* face;
    double xx, yx, xy, yy; // from a square of size 1, whose y grows upwards, to pixels, whose y grows downwards

    // A slant, which is xy, still counts as upright: it moves points along the rows and leaves the
    // rows where they are.
    bool IsUpright() const { return yx == 0 && xx > 0 && yy > 0; }
    auto operator<=>(const SizedFace&) const = default;
};

FT_Face OpenFace(const FontFace& inFace) {
    static FT_Library library = [] {
        FT_Library opened = nullptr;
        FT_Init_FreeType(&opened);
        return opened;
    }();
    // Faces stay open as long as the process lives. A file that can't be opened is kept as null,
    // so it isn't tried again for each glyph.
    static auto& faces = *new std::map<std::pair<std::string, int>, FT_Face>;
    const auto [found, isNew] = faces.try_emplace({inFace.file, inFace.index});
    if (isNew && FT_New_Face(library, inFace.file.c_str(), inFace.index, &found->second)) found->second = nullptr;
    return found->second;
}

// The outline in pixels. Upright letters are fitted to the rows of pixels, never to the columns: their widths stay.
FT_GlyphSlot LoadOutline(const SizedFace& inFace, uint32_t inGlyph) {
    const FT_Face face = OpenFace(*inFace.face);
    if (!face) return nullptr;
    const bool upright = inFace.IsUpright();
    // For upright letters the size is the vertical scale itself. The matrix below then has yy /
    // size = 1 and yx = 0, so it leaves the heights that hinting fitted to the rows as they are.
    const double size = upright ? inFace.yy : std::hypot(inFace.xy, inFace.yy);
    const auto toFixed = [](double number) { return FT_Fixed(std::lround(number * 0x10000)); };
    // At 72 dots per inch a point is a pixel, and sizes are in 64ths: 12.5 pixels become 800. The
    // width 0 means the same as the height.
    FT_Set_Char_Size(face, 0, std::max<FT_F26Dot6>(std::lround(size * 64), 1), 72, 72);
    // Bitmaps inside the font are passed over, since what follows works on outlines.
    if (FT_Load_Glyph(face, inGlyph, FT_LOAD_NO_BITMAP | (upright ? FT_LOAD_TARGET_LIGHT : FT_LOAD_NO_HINTING)))
        return nullptr;
    FT_GlyphSlot glyph = face->glyph;
    if (glyph->format != FT_GLYPH_FORMAT_OUTLINE) return nullptr;
    // A 24th of the size, so one pixel at 24. It is added before the transformation, so that the
    // extra weight is slanted and turned with the letter.
    if (inFace.face->boldness) FT_Outline_Embolden(&glyph->outline, std::lround(size * 64 / 24));
    // The size is already in the outline and is divided out again. The mixed terms change sign
    // because FreeType's y grows upwards.
    const FT_Matrix matrix{toFixed(inFace.xx / size), toFixed(-inFace.xy / size), toFixed(-inFace.yx / size),
                           toFixed(inFace.yy / size)};
    FT_Outline_Transform(&glyph->outline, &matrix);
    return glyph;
}

PixmanImage NewMask(int inWidth, int inHeight) {
    return PixmanImage(pixman_image_create_bits(PIXMAN_a8, inWidth, inHeight, nullptr, 0));
}

// Holds the cache frozen while it lives. pixman takes new glyphs only in that state and throws
// none out, so what Find returned stays valid until the object goes.
class GlyphImages {
public:
    GlyphImages() { pixman_glyph_cache_freeze(fCache); }
    ~GlyphImages() { pixman_glyph_cache_thaw(fCache); } // which makes room when there are many
    GlyphImages(const GlyphImages&) = delete;
    GlyphImages& operator=(const GlyphImages&) = delete;

    // A place is given in parts of a pixel.
    const void* Find(const SizedFace& inFace, uint32_t inGlyph, int inPhaseX, int inPhaseY) {
        // NOLINTNEXTLINE: the cache only compares its keys
        void* const font = const_cast<SizedFace*>(&inFace);
        // Glyph and both phases in one number: glyph 5 with phases 2 and 1 gives (5 * 4 + 2) * 4 +
        // 1 = 89. Phases from 0 to 3 keep the numbers apart.
        void* const key = reinterpret_cast<void*>((uintptr_t(inGlyph) * kPhases + inPhaseX) * kPhases + inPhaseY);
        if (const void* found = pixman_glyph_cache_lookup(fCache, font, key)) return found;

        int left = 0, top = 0;
        PixmanImage mask;
        if (FT_GlyphSlot glyph = LoadOutline(inFace, inGlyph)) {
            // Outlines are in 64ths of a pixel, so phase 3 moves by 48. Phases count downwards and
            // outlines upwards, hence the minus.
            FT_Outline_Translate(&glyph->outline, inPhaseX * 64 / kPhases, -inPhaseY * 64 / kPhases);
            if (!FT_Render_Glyph(glyph, FT_RENDER_MODE_NORMAL) && glyph->bitmap.width && glyph->bitmap.rows) {
                mask = CopyMask(glyph->bitmap);
                left = glyph->bitmap_left, top = glyph->bitmap_top;
            }
        }
        // An empty mask is cached as well, also for a glyph that couldn't be loaded, so the next
        // lookup is quick.
        if (!mask) mask = NewMask(1, 1); // a space
        // pixman subtracts the origin from the place. With left 1 and top 9, a glyph at (20, 30)
        // has its upper left corner at (21, 21).
        return mask ? pixman_glyph_cache_insert(fCache, font, key, -left, top, mask.get()) : nullptr;
    }

    pixman_glyph_cache_t* Cache() const { return fCache; }

private:
    static PixmanImage CopyMask(const FT_Bitmap& inBitmap) {
        PixmanImage mask = NewMask(int(inBitmap.width), int(inBitmap.rows));
        if (!mask) return mask;
        auto* to = reinterpret_cast<uint8_t*>(pixman_image_get_data(mask.get()));
        const uint8_t* from = inBitmap.buffer;
        // Row by row, because the two images may pad their rows differently. Pitch and stride are
        // both in bytes.
        for (unsigned row = 0; row < inBitmap.rows; row++) {
            std::copy_n(from, inBitmap.width, to);
            from += inBitmap.pitch;
            to += pixman_image_get_stride(mask.get());
        }
        return mask;
    }

    static inline pixman_glyph_cache_t* const fCache = pixman_glyph_cache_create();
};

// Empty for other operators, which sends the caller to its other way of drawing.
std::optional<pixman_op_t> OperatorOf(cairo_t* inContext) {
    switch (cairo_get_operator(inContext)) {
    case CAIRO_OPERATOR_OVER: return PIXMAN_OP_OVER;
    case CAIRO_OPERATOR_DIFFERENCE: return PIXMAN_OP_DIFFERENCE;
    default: return {};
    }
}

PixmanImage ColorOf(cairo_t* inContext) {
    double red, green, blue, alpha;
    // Fails for anything but a plain colour, such as a gradient or a surface.
    if (cairo_pattern_get_rgba(cairo_get_source(inContext), &red, &green, &blue, &alpha)) return nullptr;
    // pixman wants colours multiplied by their alpha: red 1 at alpha 0.5 becomes 32768, and
    // component(1) is the alpha itself.
    const auto component = [&](double value) { return uint16_t(std::lround(value * alpha * 0xFFFF)); };
    const pixman_color_t color{component(red), component(green), component(blue), component(1)};
    return PixmanImage(pixman_image_create_solid_fill(&color));
}

// From the context's units to pixels.
cairo_matrix_t ToPixels(cairo_t* inContext, const cairo_matrix_t& inMatrix) {
    double scaleX = 1, scaleY = 1;
    cairo_surface_get_device_scale(cairo_get_group_target(inContext), &scaleX, &scaleY);
    const cairo_matrix_t scale{scaleX, 0, 0, scaleY, 0, 0};
    cairo_matrix_t matrix;
    cairo_matrix_multiply(&matrix, &inMatrix, &scale);
    return matrix;
}

// The context's pixels with its clip.
PixmanImage TargetOf(cairo_t* ioContext) {
    cairo_surface_t* surface = cairo_get_group_target(ioContext);
    if (cairo_surface_get_type(surface) != CAIRO_SURFACE_TYPE_IMAGE) return nullptr;
    const cairo_format_t format = cairo_image_surface_get_format(surface);
    if (format != CAIRO_FORMAT_ARGB32 && format != CAIRO_FORMAT_RGB24) return nullptr;

    cairo_save(ioContext);
    // Without a matrix the rectangles come in the surface's own units, which the scale below turns
    // into pixels.
    cairo_identity_matrix(ioContext);
    cairo_rectangle_list_t* clip = cairo_copy_clip_rectangle_list(ioContext);
    cairo_restore(ioContext);
    const cairo_matrix_t scale = ToPixels(ioContext, {1, 0, 0, 1, 0, 0});
    std::vector<pixman_box32_t> boxes;
    // The list carries an error if the clip isn't made of rectangles.
    bool fits = clip->status == CAIRO_STATUS_SUCCESS;
    for (int i = 0; i < clip->num_rectangles; i++) {
        cairo_rectangle_t rect = clip->rectangles[i];
        cairo_matrix_transform_point(&scale, &rect.x, &rect.y);
        cairo_matrix_transform_distance(&scale, &rect.width, &rect.height);
        boxes.push_back({int(rect.x), int(rect.y), int(rect.x + rect.width), int(rect.y + rect.height)});
        // The clip must lie on whole pixels, as a region can't hold parts of one: a right edge at
        // 20.5 is cut to 20, differs, and the drawing is refused. An empty clip passes and simply
        // lets nothing through.
        fits &= rect.x == boxes.back().x1 && rect.y == boxes.back().y1 && rect.x + rect.width == boxes.back().x2 &&
                rect.y + rect.height == boxes.back().y2;
    }
    cairo_rectangle_list_destroy(clip);
    if (!fits) return nullptr;

    // Cairo must finish its own drawing before others write to the pixels. The image made here
    // borrows that memory, so it must not outlive the surface.
    cairo_surface_flush(surface);
    PixmanImage image(pixman_image_create_bits(
        format == CAIRO_FORMAT_ARGB32 ? PIXMAN_a8r8g8b8 : PIXMAN_x8r8g8b8, cairo_image_surface_get_width(surface),
        cairo_image_surface_get_height(surface), reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(surface)),
        cairo_image_surface_get_stride(surface)));
    pixman_region32_t region;
    pixman_region32_init_rects(&region, boxes.data(), int(boxes.size()));
    pixman_image_set_clip_region32(image.get(), &region);
    pixman_region32_fini(&region);
    return image;
}

} // namespace

bool ShowGlyphImages(cairo_t* ioContext, const FontFace& inFace, const cairo_matrix_t& inFontMatrix,
                     std::span<const cairo_glyph_t> inGlyphs) {
    constexpr double kLargest = 200;
    cairo_matrix_t toDevice, matrix;
    cairo_get_matrix(ioContext, &toDevice);
    toDevice = ToPixels(ioContext, toDevice);
    cairo_matrix_multiply(&matrix, &inFontMatrix, &toDevice);
    const double size = std::max(std::hypot(matrix.xx, matrix.yx), std::hypot(matrix.xy, matrix.yy));
    const std::optional<pixman_op_t> operation = OperatorOf(ioContext);
    // Written so that a size that is no number is refused too.
    if (!(size <= kLargest) || !operation) return false;
    const PixmanImage color = ColorOf(ioContext), target = color ? TargetOf(ioContext) : nullptr;
    if (!target) return false;

    // Elements of a set never move, so an address can be a key for good. Erasing one would let a
    // later face at the same address find the wrong images.
    static auto& sizes = *new std::set<SizedFace>;
    const SizedFace& face = *sizes.insert({&inFace, matrix.xx, matrix.yx, matrix.xy, matrix.yy}).first;

    // Must live until the glyphs are composited, since they point into the cache.
    GlyphImages images;
    std::vector<pixman_glyph_t> glyphs;
    glyphs.reserve(inGlyphs.size());
    for (const cairo_glyph_t& glyph : inGlyphs) {
        double x = glyph.x, y = glyph.y;
        cairo_matrix_transform_point(&toDevice, &x, &y);
        constexpr double kFarthest = 1 << 20;
        // Keeps the products below within an int, and skips places that are no numbers.
        if (!(std::abs(x) < kFarthest && std::abs(y) < kFarthest)) continue;
        // Rounded to the nearest quarter: 10.3 gives 41, which is pixel 10 and phase 1. floor and
        // the mask hold below zero as well: -0.3 gives -1, which is pixel -1 and phase 3, or
        // -0.25.
        const auto partX = int(std::floor(x * kPhases + 0.5));
        // Upright letters were fitted to the rows, so their baseline goes to a whole one and their
        // vertical phase is 0.
        const auto partY = int(face.IsUpright() ? std::floor(y + 0.5) * kPhases : std::floor(y * kPhases + 0.5));
        const auto phase = [](int part) { return part & (kPhases - 1); };
        if (const void* image = images.Find(face, uint32_t(glyph.index), phase(partX), phase(partY)))
            glyphs.push_back({(partX - phase(partX)) / kPhases, (partY - phase(partY)) / kPhases, image});
    }
    pixman_composite_glyphs_no_mask(*operation, color.get(), target.get(), 0, 0, 0, 0, images.Cache(),
                                    int(glyphs.size()), glyphs.data());
    // Tells Cairo that its pixels were changed behind its back.
    cairo_surface_mark_dirty(cairo_get_group_target(ioContext));
    return true;
}

} // namespace platform
