/*
 * Draws shaped runs with Cairo, in one of two ways. Surfaces that can hold text, such as PDF, get
 * glyphs together with their characters, and images get pixels or shapes. DrawRun goes through a
 * run part by part, picks the way by surface, style and face, and draws the underline last.
 * PageText instead gathers plain runs of one face and size through Add, so that Show can write
 * them as one piece of text. Both rely on Pieces to match glyphs to characters.
 */
#include "Platform/text/FontFaces.h"
#include "Platform/text/GlyphImages.h"
#include "Platform/text/GlyphPictures.h"
#include "Platform/text/TextLayout.h"

#include <cairo.h>
#include <hb.h>
#include <unicode/utf16.h>
#include <unicode/utf8.h>

#include <cmath>
#include <numbers>

namespace platform {

constexpr double kSmallest = 0.01; // of sizes that Cairo can draw

// The slant is negative because y grows downwards: at size 10 and slant 0.2, a point one em above
// the baseline moves 2 to the right.
static cairo_matrix_t FontMatrix(const FontFace& inFace, double inSize) {
    return {inSize * inFace.stretch, 0, -inSize * inFace.slant, inSize, 0, 0};
}

// Must come before the functions here that show glyphs or take their outlines, since they use
// whatever face the context has.
static void SelectFace(cairo_t* ioContext, const FontFace& inFace, double inSize, cairo_hint_style_t inHints) {
    const cairo_matrix_t matrix = FontMatrix(inFace, inSize);
    cairo_set_font_face(ioContext, inFace.drawing);
    cairo_set_font_matrix(ioContext, &matrix);

    static const auto newOptions = [](cairo_hint_style_t hints) {
        cairo_font_options_t* options = cairo_font_options_create();
        cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
        // Keeps advances unrounded.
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
        // Half a pair without its partner becomes U+FFFD as well.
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
struct PageText::Pieces {
    // Face and size are set by PageText::Add for what has been gathered; ShowText leaves them
    // unused.
    const FontFace* face = nullptr;
    double size = 0;
    std::string text;
    std::vector<cairo_glyph_t> glyphs;
    std::vector<cairo_text_cluster_t> clusters;

    // Adds characters and clusters but no glyphs. The caller must put in exactly the part's
    // glyphs, in the same order, because Cairo wants the clusters to cover them completely.
    void AddText(const GlyphRun& inRun, const GlyphRun::Part& inPart) {
        const Glyph* const first = inRun.Glyphs().data() + inPart.firstGlyph;
        const Glyph* const end = inRun.Glyphs().data() + inPart.endGlyph;
        uint32_t before = inPart.end; // where the cluster to the left begins
        for (const Glyph *glyph = first, *next; glyph != end; glyph = next) {
            const uint32_t begin = glyph->character;
            next = glyph + 1;
            while (next != end && next->character == begin) next++;
            // A cluster ends where the next one in the text begins. In right-to-left parts, whose
            // level is odd, that is the one to the left: glyphs of the characters 2, 1, 0 in a
            // part that ends at 3 give the ranges 2-3, 1-2 and 0-1.
            const uint32_t after = inPart.level & 1 ? before : next != end ? next->character : inPart.end;
            clusters.push_back({AppendCharacters(inRun.Text().substr(begin, after - begin), text), int(next - glyph)});
            before = begin;
        }
    }

    // Leaves everything empty, so the same object can gather again. Clearing a vector keeps its
    // memory.
    void Show(cairo_t* ioContext) {
        cairo_show_text_glyphs(ioContext, text.data(), int(text.size()), glyphs.data(), int(glyphs.size()),
                               clusters.data(), int(clusters.size()), cairo_text_cluster_flags_t(0));
        text.clear();
        glyphs.clear();
        clusters.clear();
    }
};

// Appends after what is already there, so that PageText can gather the glyphs of several runs.
static void PlaceGlyphs(const GlyphRun& inRun, const GlyphRun::Part& inPart, double inX, double inY, double inScale,
                        std::vector<cairo_glyph_t>& ioGlyphs) {
    const size_t first = ioGlyphs.size();
    ioGlyphs.resize(first + inPart.endGlyph - inPart.firstGlyph);
    cairo_glyph_t* place = ioGlyphs.data() + first;
    for (const Glyph& glyph : inRun.Glyphs().subspan(inPart.firstGlyph, inPart.endGlyph - inPart.firstGlyph))
        *place++ = {glyph.index, inX + glyph.x * inScale, inY + glyph.y * inScale};
}

PageText::PageText() : fPieces(std::make_unique<Pieces>()) {}
PageText::~PageText() = default;

bool PageText::IsEmpty() const { return fPieces->glyphs.empty(); }

// False leaves what was gathered untouched: the run either needs DrawRun or has another face or
// size, in which case Show has to come first. A run without parts is accepted and adds nothing.
bool PageText::Add(const GlyphRun& inRun, double inX, double inY, double inScale) {
    const double size = inRun.GetFont().Size() * inScale;
    if (inRun.Parts().empty()) return true;
    const GlyphRun::Part& part = inRun.Parts().front();
    // Styles other than bold and italic, such as an underline or outline, need more than glyphs.
    // The last test also refuses a size that is no number.
    if (inRun.Parts().size() > 1 || part.face->hasPictures || inRun.GetFont().Style() & ~(kBold | kItalic) ||
        !(size > kSmallest))
        return false;
    // One call to Cairo has one face and one size. Once shown, the pieces are empty and take any
    // face again.
    if (!IsEmpty() && (fPieces->face != part.face || fPieces->size != size)) return false;
    fPieces->face = part.face;
    fPieces->size = size;
    fPieces->AddText(inRun, part);
    PlaceGlyphs(inRun, part, inX, inY, inScale, fPieces->glyphs);
    return true;
}

void PageText::Show(cairo_t* ioContext) {
    if (IsEmpty()) return;
    SelectFace(ioContext, *fPieces->face, fPieces->size, CAIRO_HINT_STYLE_NONE);
    fPieces->Show(ioContext);
}

static void ShowText(cairo_t* ioContext, const GlyphRun& inRun, const GlyphRun::Part& inPart,
                     std::span<const cairo_glyph_t> inGlyphs) {
    // Shared by all calls and empty between them, because Show clears it.
    static auto& pieces = *new PageText::Pieces; // keep their memory
    pieces.AddText(inRun, inPart);
    pieces.glyphs.assign(inGlyphs.begin(), inGlyphs.end());
    pieces.Show(ioContext);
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
    // bottom only serves as the second coordinate here; its real value comes from top below.
    cairo_user_to_device(ioContext, &right, &bottom);
    // A run that ends where the next one starts rounds to the same column, so the two lines
    // neither overlap nor leave a gap.
    left = std::round(left);
    top = std::round(top);
    right = std::round(right);
    // At least one pixel: with its top at 10.4 and a thickness of 0.6, the line covers the row
    // from 10 to 11.
    bottom = top + std::max(1.0, std::round(inThickness));
    // Back to the context's units, as the rectangle goes through its matrix again.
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

// The text of pictures is dots under them, as wide as they are, so that readers see no gap behind one.
static void ShowTextOfPictures(cairo_t* ioContext, const GlyphRun& inRun, const GlyphRun::Part& inPart, double inSize,
                               std::span<const cairo_glyph_t> inGlyphs) {
    // The face of the run's font, not that of the part, whose glyphs are the pictures.
    const FontFace& face = inRun.GetFont().Face();
    hb_codepoint_t dot = 0;
    hb_font_get_nominal_glyph(face.font, '.', &dot);
    // As many dots as there were glyphs, in the same places, so the clusters of the part still fit
    // and the text stays that of the pictures.
    std::vector<cairo_glyph_t> dots(inGlyphs.begin(), inGlyphs.end());
    for (cairo_glyph_t& glyph : dots) glyph.index = dot;
    SelectFace(ioContext, face, inSize, CAIRO_HINT_STYLE_NONE);
    cairo_matrix_t matrix = FontMatrix(face, inSize);
    const double dotWidth = double(hb_font_get_glyph_h_advance(face.font, dot)) / face.unitsPerEm;
    // The mean width of a picture in ems.
    const double width = inPart.width / inRun.GetFont().Size() / double(inGlyphs.size());
    // Stretches dots sideways only. If a dot is 0.25 em wide and a picture 1 em, size 12 gives 48,
    // and 48 * 0.25 is the 12 that the picture takes. Without a width the plain matrix stays.
    if (dotWidth > 0 && width > 0) matrix.xx = inSize * width / dotWidth;
    // Has to follow SelectFace, which sets a matrix of its own.
    cairo_set_font_matrix(ioContext, &matrix);
    ShowFaintText(ioContext, inRun, inPart, dots);
}

// Hollow letters; a shadow lies behind them to the right and below, and leaves them hollow.
static void ShowOutlines(cairo_t* ioContext, std::span<const cairo_glyph_t> inGlyphs, double inSize, bool inShadow) {
    // The pen grows with the letters: 1 at size 24, and the shadow lies 2 away.
    const double line = inSize / 24;
    const auto addGlyphs = [&] { cairo_glyph_path(ioContext, inGlyphs.data(), int(inGlyphs.size())); };
    cairo_save(ioContext);
    cairo_set_antialias(ioContext, CAIRO_ANTIALIAS_GRAY);
    cairo_new_path(ioContext);
    if (inShadow) {
        double left, top, right, bottom;
        cairo_save(ioContext);
        cairo_clip_extents(ioContext, &left, &top, &right, &bottom);
        // A rectangle around everything visible, with the letters in it. By the even-odd rule the
        // inside of the letters is crossed twice and falls out of the clip, so the shadow can't
        // fill them.
        cairo_rectangle(ioContext, left, top, right - left, bottom - top);
        addGlyphs();
        cairo_set_fill_rule(ioContext, CAIRO_FILL_RULE_EVEN_ODD);
        cairo_clip(ioContext);
        // Back to the usual rule, so that overlapping strokes of a letter leave no holes in the
        // shadow.
        cairo_set_fill_rule(ioContext, CAIRO_FILL_RULE_WINDING);
        cairo_translate(ioContext, 2 * line, 2 * line);
        // Clipping, filling and stroking use up the path, so the letters are added anew for each.
        addGlyphs();
        cairo_fill(ioContext);
        // Takes away the clip and the shift before the letters themselves are drawn.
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
    // Cairo paints coloured glyphs itself; as masks or shapes they would lose their colours.
    if (inFace.hasPictures) {
        cairo_show_glyphs(ioContext, inGlyphs.data(), int(inGlyphs.size()));
        return;
    }
    // False means that nothing was drawn yet, so filling the outlines below doesn't paint twice.
    if (ShowGlyphImages(ioContext, inFace, FontMatrix(inFace, inSize), inGlyphs)) return;
    const cairo_antialias_t before = cairo_get_antialias(ioContext);
    cairo_set_antialias(ioContext, CAIRO_ANTIALIAS_GRAY);
    cairo_new_path(ioContext);
    cairo_glyph_path(ioContext, inGlyphs.data(), int(inGlyphs.size()));
    cairo_fill(ioContext);
    cairo_set_antialias(ioContext, before);
}

void DrawRun(cairo_t* ioContext, const GlyphRun& inRun, double inX, double inY, double inScale, double inDegrees) {
    const double size = inRun.GetFont().Size() * inScale;
    // Returns before anything is saved, so the context is left as it was.
    if (!inRun.Length() || !(size > kSmallest)) return;

    const bool asText = cairo_surface_has_show_text_glyphs(cairo_get_target(ioContext));
    const uint8_t style = inRun.GetFont().Style();
    if (inDegrees) {
        cairo_save(ioContext);
        cairo_translate(ioContext, inX, inY);
        // Cairo turns clockwise where y grows downwards. The minus makes 90 degrees run upwards,
        // and the moves before and after keep (inX, inY) in place.
        cairo_rotate(ioContext, -inDegrees * std::numbers::pi / 180);
        cairo_translate(ioContext, -inX, -inY);
    }
    static auto& glyphs = *new std::vector<cairo_glyph_t>; // keeps its memory
    for (const GlyphRun::Part& part : inRun.Parts()) {
        glyphs.clear();
        PlaceGlyphs(inRun, part, inX, inY, inScale, glyphs);
        const bool hasPictures = part.face->hasPictures;
        if (asText && hasPictures) {
            // The faint dots go first, so that the pictures lie over them.
            ShowTextOfPictures(ioContext, inRun, part, size, glyphs);
            ShowGlyphPictures(ioContext, *part.face, size, glyphs);
            continue;
        }
        // Text on a page keeps its shapes for any resolution, while letters on an image may be
        // fitted to its pixels.
        SelectFace(ioContext, *part.face, size, asText ? CAIRO_HINT_STYLE_NONE : CAIRO_HINT_STYLE_SLIGHT);
        // Glyphs with pictures have no outlines to draw, so on images they keep their usual look
        // in these styles.
        if (style & (kOutline | kShadow) && !hasPictures) {
            if (asText) ShowFaintText(ioContext, inRun, part, glyphs);
            ShowOutlines(ioContext, glyphs, size, style & kShadow);
        } else if (asText) {
            ShowText(ioContext, inRun, part, glyphs);
        } else {
            ShowGlyphs(ioContext, *part.face, size, glyphs);
        }
    }
    // One line for the whole run, so that it doesn't jump where parts change their face. It is
    // drawn before the restore and turns with the letters.
    if (style & kUnderline) {
        const FontMetrics& metrics = inRun.GetFont().Metrics();
        // Whole pixels make sense only on images, and only for level lines: rounding the ends of a
        // turned one would bend it out of place.
        AddUnderline(ioContext, inX, inY + metrics.underlinePosition * inScale, inRun.Width() * inScale,
                     metrics.underlineThickness * inScale, !asText && !inDegrees);
        cairo_fill(ioContext);
    }
    if (inDegrees) cairo_restore(ioContext);
}

} // namespace platform
