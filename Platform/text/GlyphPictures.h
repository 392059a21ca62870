// Coloured glyphs on a page, with all the pixels that their font has for them.
#pragma once

#include "Platform/text/FontFaces.h"

#include <cairo.h>

#include <span>

namespace platform {

void ShowGlyphPictures(cairo_t* ioContext, const FontFace& inFace, double inSize,
                       std::span<const cairo_glyph_t> inGlyphs);

} // namespace platform
