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

    static const auto newOptions = [](cairo_hint_style_t hints) {
        cairo_font_options_t* options = cairo_font_options_create();
        cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
        cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
        cairo_font_options_set_hint_style(options, hints);
        return options;
    };
    static cairo_font_options_t *const none = newOptions(CAIRO_HINT_STYLE_NONE), *const slight = newOptions(
                                                                                     CAIRO_HINT_STYLE_SLIGHT);
    cairo_set_font_options(ioContext, inHints == CAIRO_HINT_STYLE_NONE ? none : slight);
}

// Cairo draws nothing more once it was given a code that is no character.
static int AppendCharacters(std::u16string_view inText, std::string& ioText) {
    const size_t size = ioText.size();
    for (size_t i = 0; i < inText.size();) {
        if (inText[i] < 0x80) {
            ioText += char(inText[i++]);
            continue;
        }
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
    static auto& text = *new std::string; // these keep their memory
    static auto& clusters = *new std::vector<cairo_text_cluster_t>;
    text.clear();
    clusters.clear();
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
static void AddUnderline(cairo_t* ioContext, double inLeft, double inTop, double inWidth, double inThickness,
                         bool inOnPixels) {
    if (!inOnPixels) {
        cairo_rectangle(ioContext, inLeft, inTop, inWidth, inThickness);
        return;
    }
    double left = inLeft, right = inLeft + inWidth, top = inTop, bottom = 0;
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

// On images, where letters stand finely whatever their size: the largest as shapes.
static void ShowGlyphs(cairo_t* ioContext, const FontFace& inFace, double inSize,
                       std::span<const cairo_glyph_t> inGlyphs) {
    if (inFace.hasPictures) {
        cairo_show_glyphs(ioContext, inGlyphs.data(), int(inGlyphs.size()));
        return;
    }
    if (ShowGlyphImages(ioContext, inFace, FontMatrix(inFace, inSize), inGlyphs)) return;
    const cairo_antialias_t before = cairo_get_antialias(ioContext);
    cairo_set_antialias(ioContext, CAIRO_ANTIALIAS_GRAY);
    cairo_new_path(ioContext);
    cairo_glyph_path(ioContext, inGlyphs.data(), int(inGlyphs.size()));
    cairo_fill(ioContext);
    cairo_set_antialias(ioContext, before);
}

void DrawRun(cairo_t* ioContext, const GlyphRun& inRun, double inX, double inY, double inScale, double inDegrees) {
    constexpr double kSmallest = 0.01;
    const double size = inRun.GetFont().Size() * inScale;
    if (!inRun.Length() || !(size > kSmallest)) return;

    const bool asText = cairo_surface_has_show_text_glyphs(cairo_get_target(ioContext));
    const uint8_t style = inRun.GetFont().Style();
    if (inDegrees) {
        cairo_save(ioContext);
        cairo_translate(ioContext, inX, inY);
        cairo_rotate(ioContext, -inDegrees * std::numbers::pi / 180);
        cairo_translate(ioContext, -inX, -inY);
    }
    static auto& glyphs = *new std::vector<cairo_glyph_t>; // keeps its memory
    for (const GlyphRun::Part& part : inRun.Parts()) {
        glyphs.clear();
        for (const Glyph& glyph : inRun.Glyphs().subspan(part.firstGlyph, part.endGlyph - part.firstGlyph))
            glyphs.push_back({glyph.index, inX + glyph.x * inScale, inY + glyph.y * inScale});
        const bool hasPictures = part.face->hasPictures;
        if (asText && hasPictures) ShowTextOfPictures(ioContext, inRun, part, glyphs);
        SelectFace(ioContext, *part.face, size, asText ? CAIRO_HINT_STYLE_NONE : CAIRO_HINT_STYLE_SLIGHT);
        if (style & (kOutline | kShadow) && !hasPictures) {
            if (asText) ShowFaintText(ioContext, inRun, part, glyphs);
            ShowOutlines(ioContext, glyphs, size, style & kShadow);
        } else if (asText && !hasPictures) {
            ShowText(ioContext, inRun, part, glyphs);
        } else {
            ShowGlyphs(ioContext, *part.face, size, glyphs);
        }
    }
    if (style & kUnderline) {
        const FontMetrics& metrics = inRun.GetFont().Metrics();
        AddUnderline(ioContext, inX, inY + metrics.underlinePosition * inScale, inRun.Width() * inScale,
                     metrics.underlineThickness * inScale, !asText && !inDegrees);
        cairo_fill(ioContext);
    }
    if (inDegrees) cairo_restore(ioContext);
}

} // namespace platform
