/*
 * Turns a part of a text into placed glyphs and caret positions. ShapeText has HarfBuzz shape the
 * part, then goes over the glyphs twice: from left to right to place them, and in text order to
 * set the carets. Clusters, which are offsets into the whole text, tie glyphs to characters, and a
 * cluster of several characters has its width shared out among its caret places.
 */
#include "Platform/text/Shaping.h"

#include <hb.h>
#include <unicode/uchar.h>

namespace platform {

size_t EndOfShapeable(std::u16string_view inText, size_t inBegin) {
    constexpr size_t most = 64;
    constexpr char16_t firstMark = 0x300;
    size_t marks = 0;
    for (size_t i = inBegin; i < inText.size();) {
        UChar32 c;
        U16_NEXT(inText, i, inText.size(), c);
        // Counts marks in a row, and anything else starts again from 0. After the 64th mark the
        // part ends, always behind a whole character, since U16_NEXT steps over both halves of a
        // pair.
        marks = c >= firstMark && U_GET_GC_MASK(c) & U_GC_M_MASK ? marks + 1 : 0;
        if (marks == most) return i;
    }
    return inText.size();
}

// Valid until the next text is shaped.
static hb_buffer_t* ShapeGlyphs(const FontFace& inFace, const ShapedText& inPart) {
    static hb_buffer_t* const buffer = hb_buffer_create();
    const auto add = [](std::u16string_view text, size_t begin, size_t end) {
        hb_buffer_add_utf16(buffer, reinterpret_cast<const uint16_t*>(text.data()), int(text.size()), unsigned(begin),
                            int(end - begin));
    };
    hb_buffer_clear_contents(buffer);
    // Adds no characters, only what HarfBuzz looks at on the left when it joins letters. It has to
    // come first, while the buffer is empty; the text after the part has to come last, as each
    // call replaces what stands on the right.
    if (inPart.begin == 0 && !inPart.before.empty()) add(inPart.before, inPart.before.size(), inPart.before.size());
    add(inPart.text, inPart.begin, inPart.end);
    if (inPart.end == inPart.text.size() && !inPart.after.empty()) add(inPart.after, 0, 0);
    hb_buffer_set_direction(buffer, inPart.rightToLeft ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_buffer_set_script(buffer, hb_script_t(inPart.script));
    hb_buffer_set_not_found_glyph(buffer, inFace.missingGlyph);
    hb_shape(inFace.font, buffer, nullptr, 0);
    return buffer;
}

static double AdvanceOf(const hb_glyph_position_t& inPosition, const FontFace& inFace) {
    // A glyph without advance, such as a mark on a letter, stays without one in bold faces too.
    return inPosition.x_advance ? inPosition.x_advance + inFace.boldness : 0;
}

// Whether a caret may stand before a character that shares its cluster with the one before it.
static bool IsCaretPlace(std::u16string_view inText, size_t inOffset) {
    const char16_t before = inText[inOffset - 1], c = inText[inOffset];
    constexpr char16_t kJoiner = 0x200D;
    constexpr uint8_t kVirama = 9;
    // Neither half of a pair, nor a mark, nor what a joiner or virama ties to the character
    // before, gets a place of its own.
    return !U16_IS_SURROGATE(c) && before != kJoiner && u_getCombiningClass(before) != kVirama &&
           u_getIntPropertyValue(c, UCHAR_GRAPHEME_CLUSTER_BREAK) == U_GCB_OTHER;
}

// Places the carets of a cluster.
static void SpreadCluster(std::u16string_view inText, size_t inBegin, size_t inEnd, double inFrom, double inTo,
                          float* outCarets) {
    // A cluster of "ffi" from 0 to 30 has three places, so its carets stand at 0, 10 and 20. A
    // character without a place shares the caret of the one before it. The caret at inEnd is left
    // to the next cluster.
    outCarets[0] = float(inFrom);
    int places = 1;
    for (size_t i = inBegin + 1; i < inEnd; i++) places += IsCaretPlace(inText, i);
    int place = 0;
    for (size_t i = inBegin + 1; i < inEnd; i++) {
        place += IsCaretPlace(inText, i);
        outCarets[i - inBegin] = float(inFrom + (inTo - inFrom) * place / places);
    }
}

// outCarets needs room for end - begin values.
double ShapeText(const FontFace& inFace, const ShapedText& inPart, double inScaleX, double inScaleY,
                 std::vector<Glyph>& ioGlyphs, float* outCarets) {
    hb_buffer_t* buffer = ShapeGlyphs(inFace, inPart);
    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, nullptr);
    double pen = 0;
    for (unsigned i = 0; i < count; i++) {
        // HarfBuzz's y grows upwards and the page's downwards.
        ioGlyphs.push_back({infos[i].codepoint, infos[i].cluster, float((pen + positions[i].x_offset) * inScaleX),
                            float(-positions[i].y_offset * inScaleY)});
        pen += AdvanceOf(positions[i], inFace);
    }
    const double width = pen * inScaleX;

    // The same way again in the order of the text, from cluster to cluster.
    size_t cluster = inPart.begin;
    // Carets of right-to-left text begin at the right edge. Advances of 10 and 20 for the first
    // and second letter at scale 0.5 give a width of 15 and carets at 15 and 10; from left to
    // right they would be at 0 and 5.
    double start = inPart.rightToLeft ? width : 0, place = start;
    const double step = inPart.rightToLeft ? -inScaleX : inScaleX;
    const auto endCluster = [&](size_t next) {
        SpreadCluster(inPart.text, cluster, next, start, place, outCarets + (cluster - inPart.begin));
        cluster = next;
        start = place;
    };
    for (unsigned n = 0; n < count; n++) {
        // HarfBuzz gives glyphs from left to right, so right-to-left ones are taken from the end,
        // which makes clusters rise.
        const unsigned i = inPart.rightToLeft ? count - 1 - n : n;
        if (infos[i].cluster != cluster) endCluster(infos[i].cluster);
        place += AdvanceOf(positions[i], inFace) * step;
    }
    // The last cluster has no follower to close it.
    endCluster(inPart.end);
    return width;
}

} // namespace platform
