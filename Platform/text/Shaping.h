// Glyphs of text in one face, script and direction, as HarfBuzz finds them.
#pragma once

#include "Platform/text/FontFaces.h"
#include "Platform/text/TextLayout.h"

#include <vector>

namespace platform {

struct ShapedText {
    std::u16string_view text; // of which this is a part; what stands around it joins on
    size_t begin, end;
    uint32_t script;
    bool rightToLeft = false;
    std::u16string_view before = {}, after = {}; // what joins on in other looks, where this is the text's start or end
};

// Appends the glyphs from left to right, sets the carets before the part's characters, and answers the width. Scales
// are a pixel's share of a unit of the face.
double ShapeText(const FontFace& inFace, const ShapedText& inPart, double inScaleX, double inScaleY,
                 std::vector<Glyph>& ioGlyphs, float* outCarets);

// What can be shaped at once: HarfBuzz takes the square of the marks on a letter, and no letter has hundreds.
size_t EndOfShapeable(std::u16string_view inText, size_t inBegin);

} // namespace platform
