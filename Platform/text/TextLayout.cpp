/*
 * Keeps the shared fonts and turns text into runs of placed glyphs and carets. Shape tries the
 * quickest way first: words already known, then the whole text in the font's own face, and last
 * Itemise for what needs several faces, scripts or directions. Each way fills the same glyphs,
 * carets and parts, on which cutting, widening and hit testing rely. The table of fonts and the
 * run for measuring are static and have no locks.
 */
#include "Platform/text/TextLayout.h"

#include "Platform/text/FontFaces.h"
#include "Platform/text/Fonts.h"
#include "Platform/text/Shaping.h"
#include "Platform/text/Unicode.h"
#include "Platform/text/WordShapes.h"

#include <hb-ot.h>
#include <hb.h>

#include <cmath>
#include <unordered_map>

namespace platform {

// HarfBuzz measures upwards from the baseline, so descender and underline offset are negated to
// count downwards. In a face of 1000 units per em at size 10, a descender of -200 gives a descent
// of 2.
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
    // The characters of a symbol font are replaced in ReadSymbols, so the family has to be that of
    // the face in which the replacements are found.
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
            // The shift binds before the exclusive or: the style fills the low byte and the family
            // the two above it. The cast keeps a negative family from filling the higher bits.
            return std::hash<double>()(inKey.size) ^ size_t(uint16_t(inKey.family)) << 8 ^ inKey.style;
        }
    };
    // References to the elements of an unordered_map outlive its growth, so fonts handed out
    // earlier stay valid. It is never destroyed, not even at exit.
    static auto& fonts = *new std::unordered_map<Key, Font, Hash>;

    constexpr double kLargest = 32767;
    // Zero, negative sizes and NaN all become 0, and 40000 becomes 32767. A NaN in a key would
    // never equal itself, and every such request would add a font.
    const Key key{inSize > 0 ? std::min(inSize, kLargest) : 0, inFamily, inStyle};
    const auto found = fonts.find(key);
    if (found != fonts.end()) return found->second;
    return fonts.emplace(key, Font(inFamily, key.size, inStyle)).first->second;
}

GlyphRun::GlyphRun(const GlyphRun& inWhole, size_t inBegin, size_t inEnd)
    : fFont(inWhole.fFont), fText(inWhole.fText, inBegin, inEnd - inBegin), fRightToLeft(inWhole.fRightToLeft) {
    // Both start at the opposite extremes, so that the first part that overlaps the piece sets
    // them.
    double left = inWhole.fWidth, right = 0;
    for (const Part& part : inWhole.fParts) {
        const size_t begin = std::max<size_t>(part.begin, inBegin), end = std::min<size_t>(part.end, inEnd);
        if (begin >= end) continue;
        // From right to left the place of the beginning is the greater one. The braces matter:
        // std::minmax of a list returns values, that of two arguments references to temporaries.
        const auto [from, to] = std::minmax({inWhole.PlaceIn(part, begin), inWhole.PlaceIn(part, end)});
        left = std::min(left, from);
        right = std::max(right, to);
        const auto first = uint32_t(fGlyphs.size());
        for (uint32_t i = part.firstGlyph; i < part.endGlyph; i++)
            if (const Glyph& glyph = inWhole.fGlyphs[i]; glyph.character >= begin && glyph.character < end)
                fGlyphs.push_back({glyph.index, uint32_t(glyph.character - inBegin), glyph.x, glyph.y});
        fParts.push_back({part.face, uint32_t(begin - inBegin), uint32_t(end - inBegin), first,
                          uint32_t(fGlyphs.size()), part.level, from, to - from});
    }
    fWidth = right - left;
    // The caret at the end is left out, as it may belong to a following part, and is added anew
    // below: a piece from 3 to 7 copies four and gets a fifth.
    fCarets.assign(inWhole.fCarets.begin() + ptrdiff_t(inBegin), inWhole.fCarets.begin() + ptrdiff_t(inEnd));
    for (Part& part : fParts) part.x -= left;
    for (Glyph& glyph : fGlyphs) glyph.x -= float(left);
    for (float& caret : fCarets) caret -= float(left);
    fCarets.push_back(float(fRightToLeft ? 0 : fWidth));
}

void GlyphRun::Shape(std::u16string_view inText, const Font& inFont, uint8_t inLevel, const Neighbours& inNeighbours) {
    fFont = &inFont;
    fText.assign(inText);
    fParts.clear();
    fGlyphs.clear();
    fWidened.clear();
    fCarets.resize(inText.size() + 1);
    // kOwnOrder is itself odd and has to be excluded before the lowest bit is read.
    fRightToLeft = inLevel != kOwnOrder && inLevel & 1;

    constexpr char16_t kNoBreakHyphen = 0x2011;
    const FontFace& face = inFont.Face();
    if (inFont.fSymbols) ReadSymbols();
    // Words are put together from left to right only. If this fails, it leaves no glyphs or parts
    // behind, and the carets it wrote are overwritten by the ways below.
    if (!fRightToLeft && ShapeWords()) return;

    uint8_t script = face.ScriptOf(fText);
    if (script >= FontFace::kControl) {
        // Each replacement is one unit for one, so offsets stay the same. The script is asked for
        // again because the font's own face may now do for the whole text.
        for (char16_t& c : fText)
            if (face.ScriptOf(c) == FontFace::kControl)
                c = u'\u200B'; // takes no room
            else if (c == kNoBreakHyphen && face.ScriptOf(c) == FontFace::kOther)
                c = u'-';
        script = face.ScriptOf(fText);
    }
    if (script >= FontFace::kControl || EndOfShapeable(fText, 0) < fText.size()) {
        Itemise(inLevel, inNeighbours);
        return;
    }
    // A single part begins at 0, so its glyphs and carets are already in place and PlaceParts
    // isn't needed.
    fWidth = ShapePart(face, 0, inText.size(), ScriptTag(script), fRightToLeft, inNeighbours);
    fCarets.back() = float(fRightToLeft ? 0 : fWidth);
}

void GlyphRun::ReadSymbols() {
    for (char16_t& c : fText) {
        // U+F041 and U+0041 both read entry 0x41 of the table. Characters beyond one byte and
        // those whose entry is zero stay as they are.
        const char16_t code = c >= 0xF000 && c <= 0xF0FF ? c & 0xFF : c;
        if (code <= 0xFF && fFont->fSymbols[code]) c = fFont->fSymbols[code];
    }
}

double GlyphRun::ShapePart(const FontFace& inFace, size_t inBegin, size_t inEnd, uint32_t inScript, uint8_t inLevel,
                           const Neighbours& inNeighbours) {
    const size_t first = fGlyphs.size();
    const double scale = fFont->fSize / inFace.unitsPerEm;
    // Only the horizontal scale has the stretch. Glyphs are appended and carets written from the
    // part's beginning, both measured from its left edge; the part's x stays 0 until PlaceParts
    // moves it.
    const double width =
        ShapeText(inFace, {fText, inBegin, inEnd, inScript, bool(inLevel & 1), inNeighbours.before, inNeighbours.after},
                  scale * inFace.stretch, scale, fGlyphs, &fCarets[inBegin]);
    fParts.push_back(
        {&inFace, uint32_t(inBegin), uint32_t(inEnd), uint32_t(first), uint32_t(fGlyphs.size()), inLevel, 0, width});
    return width;
}

// The next word and the space behind it.
static size_t EndOfWord(std::u16string_view inText, size_t inBegin) {
    // Each space ends a word, so two in a row give a word that is only a space: "ab  c" is cut at
    // 3, 4 and 5.
    const size_t space = inText.find(u' ', inBegin);
    return space == inText.npos ? inText.size() : space + 1;
}

// Text from left to right, put together from words. False for what has to be shaped as a whole.
bool GlyphRun::ShapeWords() {
    const FontFace& face = fFont->Face();
    WordShapes* known = WordShapes::Of(face);
    if (!known) return false;
    const double scaleY = fFont->fSize / face.unitsPerEm, scaleX = scaleY * face.stretch;
    const std::u16string_view text = fText;
    fGlyphs.reserve(text.size());
    // The pen moves in font units and in double precision; places are scaled and rounded to float
    // only when stored, so that rounding doesn't add up along the text.
    double pen = 0;
    for (size_t begin = 0, end; begin < text.size(); begin = end) {
        end = EndOfWord(text, begin);
        const WordShape* word =
            end - begin <= WordShapes::kLongest ? known->Find(text.substr(begin, end - begin)) : nullptr;
        if (!word) {
            fGlyphs.clear();
            return false;
        }
        if (begin > 0) pen += word->spaceBefore;
        const size_t first = fGlyphs.size();
        fGlyphs.resize(first + word->glyphs.size());
        Glyph* place = fGlyphs.data() + first;
        for (const WordGlyph& glyph : word->glyphs)
            *place++ = {glyph.index, uint32_t(begin + glyph.character), float((pen + glyph.x) * scaleX),
                        float(glyph.y * scaleY)};
        float* carets = &fCarets[begin];
        // A word gives the carets before its characters. The one behind it is the first of the
        // next word, or the last of the run, which is set after the loop.
        for (const float caret : word->carets) *carets++ = float((pen + caret) * scaleX);
        pen += word->width;
    }
    fWidth = pen * scaleX;
    fCarets.back() = float(fWidth);
    fParts.push_back({&face, 0, uint32_t(text.size()), 0, uint32_t(fGlyphs.size()), 0, 0, fWidth});
    return true;
}

double GlyphRun::PlaceIn(const Part& inPart, size_t inOffset) const {
    // At its ends the part's own edges count, not fCarets: PlaceParts may have moved the caret at
    // the beginning, and the one at the end belongs to what follows. A part of level 1 from 4 to
    // 8, at x 10 and 6 wide, has 16 for offset 4 and 10 for offset 8.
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
    // Gives how far a place moves: inBy for each widened character whose right edge is at or left
    // of it. With carets 0, 5, 10 and 15, widening character 1 by 2 leaves 5 and moves 10 to 12
    // and 15 to 17. The tolerance is there because carets are floats while edges are partly
    // computed in double.
    auto moveAt = [&, passed = size_t(0)](double inX) mutable { // each place is near the one before
        constexpr double tolerance = 0.01;
        while (passed < edges.size() && edges[passed] <= inX + tolerance) passed++;
        while (passed > 0 && edges[passed - 1] > inX + tolerance) passed--;
        return inBy * double(passed);
    };

    for (Part& part : fParts) {
        // Glyphs go before their part and carets last, since PlaceIn reads the old places of both.
        // A glyph moves with the left edge of its character, so its own offset from there is kept.
        for (uint32_t i = part.firstGlyph; i < part.endGlyph; i++) { // it may reach out of its character
            const size_t character = fGlyphs[i].character;
            fGlyphs[i].x += float(moveAt(std::min(PlaceIn(part, character), PlaceIn(part, character + 1))));
        }
        const double end = part.x + part.width;
        part.x += moveAt(part.x);
        part.width = end + moveAt(end) - part.x;
    }
    for (float& caret : fCarets) caret += float(moveAt(caret));
    // Counts each entry, so every index must lie within the text, or the width would grow without
    // anything having moved.
    fWidth += inBy * double(inCharacters.size());
    fWidened.assign(inCharacters.begin(), inCharacters.end());
}

size_t GlyphRun::OffsetAt(double inX) const {
    // All carets are searched, as they neither rise nor fall throughout in text of mixed
    // direction. Of equal ones the first wins, which is the beginning of a cluster: for carets 0,
    // 5, 5, 9 and x 6 the answer is 1.
    const auto nearest = std::ranges::min_element(fCarets, {}, [&](float inCaret) { return std::abs(inCaret - inX); });
    return size_t(nearest - fCarets.begin());
}

// Each call overwrites the shared run, so only the width, a plain number, leaves it.
double MeasureText(std::u16string_view inText, const Font& inFont) {
    static auto& run = *new GlyphRun; // keeps its memory
    run.Shape(inText, inFont);
    return run.Width();
}

} // namespace platform
