/*
 * Paints the PNG pictures that a font carries for its glyphs. ReadPicture decodes one through
 * HarfBuzz and Cairo, FindPicture keeps the result for the life of the process under font and
 * glyph, and ShowGlyphPictures stretches it over the box that the font states for the glyph.
 */
#include "Platform/text/GlyphPictures.h"

#include <hb-ot.h>
#include <hb.h>

#include <cstring>
#include <map>
#include <string_view>

namespace platform {

static cairo_surface_t* ReadPicture(hb_font_t* inFont, hb_codepoint_t inGlyph) {
    hb_blob_t* png = hb_ot_color_glyph_reference_png(inFont, inGlyph);
    unsigned size = 0;
    const char* data = hb_blob_get_data(png, &size);
    // Cairo reads in pieces, and this view shrinks from the front with each. A glyph without a PNG
    // has no bytes, so the first read fails and the surface is an error with width 0.
    std::string_view rest(data, size);
    cairo_surface_t* picture = cairo_image_surface_create_from_png_stream(
        [](void* from, unsigned char* bytes, unsigned length) {
            auto& left = *static_cast<std::string_view*>(from);
            if (length > left.size()) return CAIRO_STATUS_READ_ERROR;
            std::memcpy(bytes, left.data(), length);
            left.remove_prefix(length);
            return CAIRO_STATUS_SUCCESS;
        },
        &rest);
    hb_blob_destroy(png);
    return picture;
}

// Always the same surface for a glyph: a document takes that once. Glyphs without a picture have one without pixels.
static cairo_surface_t* FindPicture(hb_font_t* inFont, hb_codepoint_t inGlyph) {
    // The font's address is part of the key, so pictures belong to that font object.
    static auto& pictures = *new std::map<std::pair<hb_font_t*, hb_codepoint_t>, cairo_surface_t*>;
    const auto [found, isNew] = pictures.try_emplace({inFont, inGlyph});
    if (isNew) found->second = ReadPicture(inFont, inGlyph);
    return found->second;
}

void ShowGlyphPictures(cairo_t* ioContext, const FontFace& inFace, double inSize,
                       std::span<const cairo_glyph_t> inGlyphs) {
    const double scale = inSize / inFace.unitsPerEm;
    for (const cairo_glyph_t& glyph : inGlyphs) {
        cairo_surface_t* picture = FindPicture(inFace.font, hb_codepoint_t(glyph.index));
        const int width = cairo_image_surface_get_width(picture), height = cairo_image_surface_get_height(picture);
        hb_glyph_extents_t extents;
        // Also keeps the scales below from dividing by 0.
        if (!width || !hb_font_get_glyph_extents(inFace.font, hb_codepoint_t(glyph.index), &extents)) continue;
        cairo_save(ioContext);
        cairo_translate(ioContext, glyph.x + extents.x_bearing * scale * inFace.stretch,
                        glyph.y - extents.y_bearing * scale);
        // HarfBuzz measures upwards from the baseline, so a height is negative and is turned
        // round. With 1000 units to the em, a width of 1000 at size 20 makes a picture of 100
        // pixels scale by 0.2.
        cairo_scale(ioContext, extents.width * scale * inFace.stretch / width, -extents.height * scale / height);
        cairo_set_source_surface(ioContext, picture, 0, 0);
        cairo_paint(ioContext);
        cairo_restore(ioContext);
    }
}

} // namespace platform
