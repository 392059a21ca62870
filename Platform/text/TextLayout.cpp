#include "Platform/text/TextLayout.h"

#include "Platform/text/FontFaces.h"
#include "Platform/text/Fonts.h"
#include "Platform/text/Unicode.h"

#include <hb-ot.h>
#include <hb.h>
#include <unicode/uchar.h>

#include <cmath>
#include <unordered_map>

namespace platform {

static FontMetrics MetricsOf(const FontFace& inFace, double inSize) {
    const double scale = inSize / inFace.unitsPerEm;
    hb_font_extents_t extents{};
    hb_font_get_h_extents(inFace.font, &extents);
    hb_position_t offset = 0, thickness = 0;
    hb_ot_metrics_get_position_with_fallback(inFace.font, HB_OT_METRICS_TAG_UNDERLINE_OFFSET, &offset);
    hb_ot_metrics_get_position_with_fallback(inFace.font, HB_OT_METRICS_TAG_UNDERLINE_SIZE, &thickness);
    return {extents.ascender * scale, -extents.descender * scale, extents.line_gap * scale, -offset * scale,
            thickness * scale};
}

Font::Font(int16_t inFamily, double inSize, uint8_t inStyle) : fSize(inSize), fFamily(inFamily), fStyle(inStyle) {
    const std::u16string family = FontName(inFamily);
    fFace = &FindFace(family, inStyle);
    fSymbols = SymbolsOf(family);
    if (fSymbols) fFamily = FontNumber(ToUTF16(fFace->family));
    fMetrics = MetricsOf(*fFace, inSize);
}

const Font& Font::Get(int16_t inFamily, double inSize, uint8_t inStyle) {
    struct Key {
        double size;
        int16_t family;
        uint8_t style;
        bool operator==(const Key&) const = default;
    };
    struct Hash {
        size_t operator()(const Key& inKey) const {
            return std::hash<double>()(inKey.size) ^ size_t(uint16_t(inKey.family)) << 8 ^ inKey.style;
        }
    };
    static auto& fonts = *new std::unordered_map<Key, Font, Hash>;

    constexpr double kLargest = 32767;
    const Key key{inSize > 0 ? std::min(inSize, kLargest) : 0, inFamily, inStyle};
    const auto found = fonts.find(key);
    if (found != fonts.end()) return found->second;
    return fonts.emplace(key, Font(inFamily, key.size, inStyle)).first->second;
}

// The one script of a text that its font covers from left to right; kControl or kOther when it takes more to show it.
static uint8_t ScriptOf(std::u16string_view inText, const FontFace& inFace) {
    uint8_t script = FontFace::kAnyScript;
    for (char16_t c : inText) {
        const uint8_t own = inFace.ScriptOf(c);
        if (own == FontFace::kAnyScript || own == script) continue;
        if (script != FontFace::kAnyScript || own >= FontFace::kControl) return std::max(own, FontFace::kControl);
        script = own;
    }
    return script;
}

// Valid until the next text is shaped.
static hb_buffer_t* ShapeGlyphs(std::u16string_view inText, size_t inBegin, size_t inEnd, const FontFace& inFace,
                                uint32_t inScript, bool inRightToLeft) {
    static hb_buffer_t* const buffer = hb_buffer_create();
    hb_buffer_clear_contents(buffer);
    hb_buffer_add_utf16(buffer, reinterpret_cast<const uint16_t*>(inText.data()), int(inText.size()), unsigned(inBegin),
                        int(inEnd - inBegin));
    hb_buffer_set_direction(buffer, inRightToLeft ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_buffer_set_script(buffer, hb_script_t(inScript));
    hb_shape(inFace.font, buffer, nullptr, 0);
    return buffer;
}

static double AdvanceOf(const hb_glyph_position_t& inPosition, const FontFace& inFace) {
    return inPosition.x_advance ? inPosition.x_advance + inFace.boldness : 0;
}

void GlyphRun::Shape(std::u16string_view inText, const Font& inFont, uint8_t inLevel) {
    fFont = &inFont;
    fText.assign(inText);
    fParts.clear();
    fGlyphs.clear();
    fCarets.resize(inText.size() + 1);
    fRightToLeft = inLevel != kOwnOrder && inLevel & 1;

    constexpr char16_t kNoBreakHyphen = 0x2011;
    const FontFace& face = inFont.Face();
    if (inFont.fSymbols) ReadSymbols();
    uint8_t script = ScriptOf(fText, face);
    if (script >= FontFace::kControl) {
        for (char16_t& c : fText)
            if (face.ScriptOf(c) == FontFace::kControl)
                c = u'\u200B'; // takes no room
            else if (c == kNoBreakHyphen && face.ScriptOf(c) == FontFace::kOther)
                c = u'-';
        script = ScriptOf(fText, face);
    }
    if (script >= FontFace::kControl) {
        Itemise(inLevel);
        return;
    }
    fWidth = ShapePart(face, 0, inText.size(), ScriptTag(script), fRightToLeft).width;
    fCarets.back() = float(fRightToLeft ? 0 : fWidth);
}

void GlyphRun::ReadSymbols() {
    for (char16_t& c : fText) {
        const char16_t code = c >= 0xF000 && c <= 0xF0FF ? c & 0xFF : c;
        if (code <= 0xFF && fFont->fSymbols[code]) c = fFont->fSymbols[code];
    }
}

GlyphRun::Part& GlyphRun::ShapePart(const FontFace& inFace, size_t inBegin, size_t inEnd, uint32_t inScript,
                                    uint8_t inLevel) {
    const bool rightToLeft = inLevel & 1;
    hb_buffer_t* buffer = ShapeGlyphs(fText, inBegin, inEnd, inFace, inScript, rightToLeft);
    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, nullptr);
    const double scale = fFont->fSize / inFace.unitsPerEm, scaleX = scale * inFace.stretch;

    const size_t first = fGlyphs.size();
    fGlyphs.resize(first + count);
    Glyph* glyphs = fGlyphs.data() + first;
    double pen = 0;
    for (unsigned i = 0; i < count; i++) {
        glyphs[i] = {infos[i].codepoint, infos[i].cluster, float((pen + positions[i].x_offset) * scaleX),
                     float(-positions[i].y_offset * scale)};
        pen += AdvanceOf(positions[i], inFace);
    }
    const double width = pen * scaleX;

    // The same way again in the order of the text, from cluster to cluster.
    size_t cluster = inBegin;
    double start = rightToLeft ? width : 0, place = start;
    const double step = rightToLeft ? -scaleX : scaleX;
    float* carets = fCarets.data();
    for (unsigned n = 0; n < count; n++) {
        const unsigned i = rightToLeft ? count - 1 - n : n;
        const size_t next = infos[i].cluster;
        if (next != cluster) {
            carets[cluster] = float(start);
            if (next - cluster > 1) SpreadCluster(cluster, next, start, place);
            cluster = next;
            start = place;
        }
        place += AdvanceOf(positions[i], inFace) * step;
    }
    carets[cluster] = float(start);
    SpreadCluster(cluster, inEnd, start, place);

    fParts.push_back(
        {&inFace, uint32_t(inBegin), uint32_t(inEnd), uint32_t(first), uint32_t(fGlyphs.size()), inLevel, 0, width});
    return fParts.back();
}

// Whether a caret may stand before a character that shares its cluster with the one before it.
static bool IsCaretPlace(std::u16string_view inText, size_t inOffset) {
    const char16_t before = inText[inOffset - 1], c = inText[inOffset];
    constexpr char16_t kJoiner = 0x200D;
    constexpr uint8_t kVirama = 9;
    return !U16_IS_SURROGATE(c) && before != kJoiner && u_getCombiningClass(before) != kVirama &&
           u_getIntPropertyValue(c, UCHAR_GRAPHEME_CLUSTER_BREAK) == U_GCB_OTHER;
}

// Places the carets inside a cluster.
void GlyphRun::SpreadCluster(size_t inBegin, size_t inEnd, double inFrom, double inTo) {
    int places = 1;
    for (size_t i = inBegin + 1; i < inEnd; i++) places += IsCaretPlace(fText, i);
    int place = 0;
    for (size_t i = inBegin + 1; i < inEnd; i++) {
        place += IsCaretPlace(fText, i);
        fCarets[i] = float(inFrom + (inTo - inFrom) * place / places);
    }
}

double GlyphRun::PlaceIn(const Part& inPart, size_t inOffset) const {
    if (inOffset > inPart.begin && inOffset < inPart.end) return fCarets[inOffset];
    const bool atLeft = (inOffset <= inPart.begin) != (inPart.level & 1);
    return atLeft ? inPart.x : inPart.x + inPart.width;
}

void GlyphRun::Widen(std::span<const uint32_t> inCharacters, double inBy) {
    std::vector<double> edges; // what stands at the right of one moves
    for (const Part& part : fParts)
        for (const uint32_t i : inCharacters)
            if (i >= part.begin && i < part.end) edges.push_back(std::max(PlaceIn(part, i), PlaceIn(part, i + 1)));
    std::ranges::sort(edges);
    const auto moveAt = [&](double inX) {
        constexpr double tolerance = 0.01;
        return inBy * double(std::ranges::upper_bound(edges, inX + tolerance) - edges.begin());
    };

    for (Part& part : fParts) {
        for (uint32_t i = part.firstGlyph; i < part.endGlyph; i++) { // it may reach out of its character
            const size_t character = fGlyphs[i].character;
            fGlyphs[i].x += float(moveAt(std::min(PlaceIn(part, character), PlaceIn(part, character + 1))));
        }
        const double end = part.x + part.width;
        part.x += moveAt(part.x);
        part.width = end + moveAt(end) - part.x;
    }
    for (float& caret : fCarets) caret += float(moveAt(caret));
    fWidth += inBy * double(inCharacters.size());
}

size_t GlyphRun::OffsetAt(double inX) const {
    const auto nearest = std::ranges::min_element(fCarets, {}, [&](float inCaret) { return std::abs(inCaret - inX); });
    return size_t(nearest - fCarets.begin());
}

double MeasureText(std::u16string_view inText, const Font& inFont) {
    const FontFace& face = inFont.Face();
    const uint8_t script = inFont.HasSymbols() ? FontFace::kOther : ScriptOf(inText, face);
    if (script >= FontFace::kControl) {
        static auto& run = *new GlyphRun;
        run.Shape(inText, inFont);
        return run.Width();
    }
    unsigned count = 0;
    const hb_glyph_position_t* positions =
        hb_buffer_get_glyph_positions(ShapeGlyphs(inText, 0, inText.size(), face, ScriptTag(script), false), &count);
    double width = 0;
    for (unsigned i = 0; i < count; i++) width += AdvanceOf(positions[i], face);
    return width * (inFont.Size() / face.unitsPerEm * face.stretch);
}

} // namespace platform
