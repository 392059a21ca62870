// Glyphs on images, placed at quarters of a pixel. Cairo puts them on whole pixels there, which makes letters of small
// text stand unevenly.
#pragma once

#include "Platform/text/FontFaces.h"

#include <cairo.h>

#include <span>

namespace platform {

// Draws with the colour, operator and clip of the context. False, and nothing drawn, for letters that are too large to
// be kept, and for sources and clips of other kinds.
bool ShowGlyphImages(cairo_t* ioContext, const FontFace& inFace, const cairo_matrix_t& inFontMatrix,
                     std::span<const cairo_glyph_t> inGlyphs);

} // namespace platform
