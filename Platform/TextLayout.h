// Text as glyphs. A run of UTF-16 text in one font and style is shaped whole; its unhinted, unrounded advances are the
// only widths there are, so that measuring, drawing, hit testing and printing agree at every zoom.
//
// Runs that their font covers, left to right, are shaped directly; only others are itemised (fonts by fallback,
// directions by the bidirectional rules).
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

typedef struct hb_font_t hb_font_t;
typedef struct _cairo_scaled_font cairo_scaled_font_t;

namespace platform {

enum TextStyle : uint8_t {
    kBold = 1,
    kItalic = 2,
    kUnderline = 4,
    kOutline = 8,
    kShadow = 16,
    kCondensed = 32,
    kExtended = 64,
};

struct FontMetrics {
    double ascent = 0, descent = 0, leading = 0;
    double underlinePosition = 0, underlineThickness = 0; // below the baseline
};

// A face at a size and style. Fonts are shared: the same request answers the same object for as long as the process
// lives, and comparing addresses compares fonts. A family that is not installed gets a fitting substitute.
class Font {
public:
    static const Font& Get(int16_t inFamily, double inSize, uint8_t inStyle); // family numbers as in Fonts.h

    virtual ~Font() = default;
    virtual const FontMetrics& Metrics() const = 0;
    virtual double Size() const = 0;
    virtual uint8_t Style() const = 0;
};

struct Glyph {
    uint32_t index;
    float x, y;    // from the start of the run; y grows downwards
    uint32_t face; // into the run's list of faces
};

// A shaped run. Clusters are never split: positions inside one lie evenly between its edges, except that surrogate
// pairs and combining marks share the position of their base.
class GlyphRun {
public:
    GlyphRun();
    ~GlyphRun();
    GlyphRun(GlyphRun&&) noexcept;
    GlyphRun& operator=(GlyphRun&&) noexcept;

    void Shape(std::u16string_view inText, const Font& inFont); // reuses its memory

    double Width() const { return fWidth; }
    bool IsRightToLeft() const { return fRightToLeft; } // of its first strong character
    size_t Length() const { return fLength; }           // in UTF-16 units

    double CaretAt(size_t inOffset) const; // x of the caret before that character
    size_t OffsetAt(double inX) const;     // the nearest place between clusters
    std::vector<double> Carets() const;    // Length() + 1 of them

    std::span<const Glyph> Glyphs() const { return fGlyphs; }
    const Font& GetFont() const { return *fFont; }
    cairo_scaled_font_t* Face(uint32_t inIndex, double inScale) const;

private:
    struct Faces;

    const Font* fFont = nullptr;
    std::vector<Glyph> fGlyphs;
    std::vector<float> fCarets; // built on demand for what is not simple
    std::unique_ptr<Faces> fFaces;
    double fWidth = 0;
    size_t fLength = 0;
    bool fRightToLeft = false;
};

// The width alone, without keeping the glyphs.
double MeasureText(std::u16string_view inText, const Font& inFont);

} // namespace platform
