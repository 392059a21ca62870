// Text as glyphs. A run of UTF-16 text in one font and style is shaped whole; its unhinted, unrounded advances are the
// only widths there are, so that measuring, drawing, hit testing and printing agree at every zoom.
//
// Runs that their font covers, left to right and in one script, are shaped directly; only others are itemised (fonts by
// fallback, directions by the bidirectional rules). All of this belongs to one thread.
#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

typedef struct _cairo cairo_t;

namespace platform {

struct FontFace; // a font file, as FontFaces.h prepares it

enum TextStyle : uint8_t {
    kBold = 1,
    kItalic = 2,
    kUnderline = 4,
    kOutline = 8, // hollow letters
    kShadow = 16, // hollow, too
    kCondensed = 32,
    kExtended = 64,
};

struct FontMetrics {
    double ascent = 0, descent = 0, leading = 0;
    double underlinePosition = 0, underlineThickness = 0; // below the baseline
};

// A face at a size and style. Fonts are shared: the same request answers the same object for as long as the process
// lives, and comparing addresses compares fonts. A family that is not installed gets a fitting substitute; what a face
// lacks of a style is made from it.
class Font {
public:
    static const Font& Get(int16_t inFamily, double inSize, uint8_t inStyle); // family numbers as in Fonts.h

    const FontMetrics& Metrics() const { return fMetrics; }
    // As asked for; for a symbol font, the family in which its characters, as GlyphRun::Text has them, are found.
    int16_t Family() const { return fFamily; }
    double Size() const { return fSize; }
    uint8_t Style() const { return fStyle; }
    const FontFace& Face() const { return *fFace; }

private:
    friend class GlyphRun;
    Font(int16_t inFamily, double inSize, uint8_t inStyle);

    const FontFace* fFace;
    const char16_t* fSymbols; // what the character codes of a symbol font stand for, null for a font of letters
    double fSize;
    int16_t fFamily;
    uint8_t fStyle;
    FontMetrics fMetrics;
};

struct Glyph {
    uint32_t index;
    uint32_t character; // where its cluster begins in the text
    float x, y;         // from the start of the run; y grows downwards
};

// A shaped run. Clusters are never split: places inside one lie evenly between its edges, except that the second half
// of a surrogate pair, a combining mark and what is joined to a character share that character's place.
class GlyphRun {
public:
    GlyphRun() = default;
    // A part of a run of one direction. Its letters stand as they do there; no glyph reaches over its ends.
    GlyphRun(const GlyphRun& inWhole, size_t inBegin, size_t inEnd);

    // Letters of other runs that are joined to a piece.
    struct Neighbours {
        std::u16string_view before, after;
    };

    // Both reuse its memory. Text that stands by itself is ordered by its own characters; a piece of a longer one has
    // the level that the whole gives it, and one direction.
    void Shape(std::u16string_view inText, const Font& inFont) { Shape(inText, inFont, kOwnOrder); }
    void Shape(std::u16string_view inText, const Font& inFont, uint8_t inLevel, const Neighbours& inNeighbours = {});

    // Makes each of these characters so much wider.
    void Widen(std::span<const uint32_t> inCharacters, double inBy);
    std::span<const uint32_t> Widened() const { return fWidened; }

    double Width() const { return fWidth; }
    bool IsRightToLeft() const { return fRightToLeft; } // of its first strong character
    size_t Length() const { return fText.size(); }      // in UTF-16 units

    // Where the caret stands before each character and, last, after the text: Length() + 1 places. Those of text from
    // right to left descend. Between two directions it stands where text in the direction of the run would go on.
    std::span<const float> Carets() const { return fCarets; }
    double CaretAt(size_t inOffset) const { return fCarets[std::min(inOffset, Length())]; }
    size_t OffsetAt(double inX) const; // the nearest place between clusters

    // What is drawn: glyphs in parts of one face and one direction, in the order of the text.
    struct Part {
        const FontFace* face;
        uint32_t begin, end; // in the text
        uint32_t firstGlyph, endGlyph;
        uint8_t level; // odd from right to left: the glyphs stand in the opposite order of their characters
        double x, width;
    };
    std::span<const Part> Parts() const { return fParts; }
    double PlaceIn(const Part& inPart, size_t inOffset) const; // of a caret that belongs to that part, at its ends too
    std::span<const Glyph> Glyphs() const { return fGlyphs; }
    const Font& GetFont() const { return *fFont; }
    std::u16string_view Text() const { return fText; } // as drawn: control characters are U+200B

private:
    static constexpr uint8_t kOwnOrder = 255;
    void ReadSymbols();
    void Itemise(uint8_t inLevel, const Neighbours& inNeighbours);
    void PlaceParts();
    bool ShapeWords();
    double ShapePart(const FontFace& inFace, size_t inBegin, size_t inEnd, uint32_t inScript, uint8_t inLevel,
                     const Neighbours& inNeighbours);

    const Font* fFont = nullptr;
    std::u16string fText;
    std::vector<Part> fParts;
    std::vector<Glyph> fGlyphs;
    std::vector<float> fCarets{0};
    std::vector<uint32_t> fWidened;
    double fWidth = 0;
    bool fRightToLeft = false;
};

double MeasureText(std::u16string_view inText, const Font& inFont);

// Draws a run with the source and the operator that the context has, its baseline beginning at a point. The scale
// enlarges glyphs and distances alike; degrees turn it counter-clockwise about that point. What a page or a vector
// picture gets is real text that can be read back.
void DrawRun(cairo_t* ioContext, const GlyphRun& inRun, double inX, double inY, double inScale = 1,
             double inDegrees = 0);

// Text for a page. Runs in one face and size go to Cairo together, which takes it less time than one by one.
class PageText {
public:
    PageText();
    ~PageText();

    // Joins a run to those before it. False when it differs from them, and when it has to be drawn by itself.
    bool Add(const GlyphRun& inRun, double inX, double inY, double inScale);
    bool IsEmpty() const;
    void Show(cairo_t* ioContext); // and begins anew

    struct Pieces; // as Cairo takes them

private:
    std::unique_ptr<Pieces> fPieces;
};

} // namespace platform
