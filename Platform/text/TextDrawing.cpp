#include "Platform/text/FontFaces.h"
#include "Platform/text/GlyphImages.h"
#include "Platform/text/TextLayout.h"

#include <cairo.h>
#include <hb.h>
#include <unicode/utf16.h>
#include <unicode/utf8.h>

#include <cmath>
#include <numbers>

namespace platform {

static cairo_matrix_t FontMatrix(const FontFace& inFace, double inSize) {
    return {inSize * inFace.stretch, 0, -inSize * inFace.slant, inSize, 0, 0};
}

static void SelectFace(cairo_t* ioContext, const FontFace& inFace, double inSize, cairo_hint_style_t inHints) {
    const cairo_matrix_t matrix = FontMatrix(inFace, inSize);
    cairo_set_font_face(ioContext, inFace.drawing);
    cairo_set_font_matrix(ioContext, &matrix);

    cairo_font_options_t* options = cairo_font_options_create();
    cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
    cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
    cairo_font_options_set_hint_style(options, inHints);
    cairo_set_font_options(ioContext, options);
    cairo_font_options_destroy(options);
}

// Cairo draws nothing more once it was given a code that is no character.
static int AppendCharacters(std::u16string_view inText, std::string& ioText) {
    const size_t size = ioText.size();
    for (size_t i = 0; i < inText.size();) {
        UChar32 c;
        U16_NEXT(inText, i, inText.size(), c);
        if (U_IS_UNICODE_NONCHAR(c) || U_IS_SURROGATE(c)) c = 0xFFFD;
        char bytes[U8_MAX_LENGTH];
        int32_t length = 0;
        U8_APPEND_UNSAFE(bytes, length, c);
        ioText.append(bytes, size_t(length));
    }
    return int(ioText.size() - size);
}

// Glyphs together with the text that they stand for, cluster by cluster from left to right: that is how readers of such
// text put words together again, whatever their direction.
static void ShowText(cairo_t* ioContext, const GlyphRun& inRun, const GlyphRun::Part& inPart,
                     std::span<const cairo_glyph_t> inGlyphs) {
    const auto glyphs = inRun.Glyphs().subspan(inPart.firstGlyph, inGlyphs.size());
    const bool rightToLeft = inPart.level & 1;
    std::string text;
    std::vector<cairo_text_cluster_t> clusters;
    uint32_t before = inPart.end; // where the cluster to the left begins
    for (size_t i = 0; i < glyphs.size();) {
        const uint32_t begin = glyphs[i].character;
        size_t next = i;
        while (next < glyphs.size() && glyphs[next].character == begin) next++;
        const uint32_t after = next < glyphs.size() ? glyphs[next].character : inPart.end;
        const std::u16string_view characters = inRun.Text().substr(begin, (rightToLeft ? before : after) - begin);
        clusters.push_back({AppendCharacters(characters, text), int(next - i)});
        before = begin;
        i = next;
    }
    cairo_show_text_glyphs(ioContext, text.data(), int(text.size()), inGlyphs.data(), int(inGlyphs.size()),
                           clusters.data(), int(clusters.size()), cairo_text_cluster_flags_t(0));
}

// On an image the line covers whole pixels, so that those of neighbouring runs join.
static void AddUnderline(cairo_t* ioContext, double inWidth, double inTop, double inThickness, bool inOnPixels) {
    if (!inOnPixels) {
        cairo_rectangle(ioContext, 0, inTop, inWidth, inThickness);
        return;
    }
    double left = 0, right = inWidth, top = inTop, bottom = 0;
    cairo_user_to_device(ioContext, &left, &top);
    cairo_user_to_device(ioContext, &right, &bottom);
    left = std::round(left);
    top = std::round(top);
    right = std::round(right);
    bottom = top + std::max(1.0, std::round(inThickness));
    cairo_device_to_user(ioContext, &left, &top);
    cairo_device_to_user(ioContext, &right, &bottom);
    cairo_rectangle(ioContext, left, top, right - left, bottom - top);
}

// For what is drawn as pictures or outlines, which can't stand for text. Cairo leaves out what is quite invisible.
static void ShowFaintText(cairo_t* ioContext, const GlyphRun& inRun, const GlyphRun::Part& inPart,
                          std::span<const cairo_glyph_t> inGlyphs) {
    cairo_save(ioContext);
    cairo_set_source_rgba(ioContext, 1, 1, 1, 0.005);
    ShowText(ioContext, inRun, inPart, inGlyphs);
    cairo_restore(ioContext);
}

// The text of pictures is dots under them.
static void ShowTextOfPictures(cairo_t* ioContext, const GlyphRun& inRun, const GlyphRun::Part& inPart,
                               std::vector<cairo_glyph_t> inGlyphs) {
    const FontFace& face = inRun.GetFont().Face();
    hb_codepoint_t dot = 0;
    hb_font_get_nominal_glyph(face.font, '.', &dot);
    for (cairo_glyph_t& glyph : inGlyphs) glyph.index = dot;
    SelectFace(ioContext, face, inRun.GetFont().Size(), CAIRO_HINT_STYLE_NONE);
    ShowFaintText(ioContext, inRun, inPart, inGlyphs);
}

// Hollow letters; a shadow lies behind them to the right and below, and leaves them hollow.
static void ShowOutlines(cairo_t* ioContext, std::span<const cairo_glyph_t> inGlyphs, double inSize, bool inShadow) {
    const double line = inSize / 24;
    const auto addGlyphs = [&] { cairo_glyph_path(ioContext, inGlyphs.data(), int(inGlyphs.size())); };
    cairo_save(ioContext);
    cairo_set_antialias(ioContext, CAIRO_ANTIALIAS_GRAY);
    cairo_new_path(ioContext);
    if (inShadow) {
        double left, top, right, bottom;
        cairo_save(ioContext);
        cairo_clip_extents(ioContext, &left, &top, &right, &bottom);
        cairo_rectangle(ioContext, left, top, right - left, bottom - top);
        addGlyphs();
        cairo_set_fill_rule(ioContext, CAIRO_FILL_RULE_EVEN_ODD);
        cairo_clip(ioContext);
        cairo_set_fill_rule(ioContext, CAIRO_FILL_RULE_WINDING);
        cairo_translate(ioContext, 2 * line, 2 * line);
        addGlyphs();
        cairo_fill(ioContext);
        cairo_restore(ioContext);
    }
    addGlyphs();
    cairo_set_line_width(ioContext, line);
    cairo_stroke(ioContext);
    cairo_restore(ioContext);
}

void DrawRun(cairo_t* ioContext, const GlyphRun& inRun, double inX, double inY, double inScale, double inDegrees) {
    constexpr double kSmallest = 0.01;
    if (!inRun.Length() || !(inRun.GetFont().Size() * inScale > kSmallest)) return;

    const bool asText = cairo_surface_has_show_text_glyphs(cairo_get_target(ioContext));
    const uint8_t style = inRun.GetFont().Style();
    cairo_save(ioContext);
    cairo_translate(ioContext, inX, inY);
    cairo_rotate(ioContext, -inDegrees * std::numbers::pi / 180);
    std::vector<cairo_glyph_t> glyphs;
    for (const GlyphRun::Part& part : inRun.Parts()) {
        glyphs.clear();
        for (const Glyph& glyph : inRun.Glyphs().subspan(part.firstGlyph, part.endGlyph - part.firstGlyph))
            glyphs.push_back({glyph.index, glyph.x * inScale, glyph.y * inScale});
        const bool hasPictures = part.face->hasPictures;
        if (asText && hasPictures) ShowTextOfPictures(ioContext, inRun, part, glyphs);
        SelectFace(ioContext, *part.face, inRun.GetFont().Size() * inScale,
                   asText ? CAIRO_HINT_STYLE_NONE : CAIRO_HINT_STYLE_SLIGHT);
        if (style & (kOutline | kShadow) && !hasPictures) {
            if (asText) ShowFaintText(ioContext, inRun, part, glyphs);
            ShowOutlines(ioContext, glyphs, inRun.GetFont().Size() * inScale, style & kShadow);
        } else if (asText && !hasPictures) {
            ShowText(ioContext, inRun, part, glyphs);
        } else if (!ShowGlyphImages(ioContext, *part.face, FontMatrix(*part.face, inRun.GetFont().Size() * inScale),
                                    glyphs)) {
            cairo_show_glyphs(ioContext, glyphs.data(), int(glyphs.size()));
        }
    }
    if (style & kUnderline) {
        const FontMetrics& metrics = inRun.GetFont().Metrics();
        AddUnderline(ioContext, inRun.Width() * inScale, metrics.underlinePosition * inScale,
                     metrics.underlineThickness * inScale, !asText && !inDegrees);
        cairo_fill(ioContext);
    }
    cairo_restore(ioContext);
}

} // namespace platform
