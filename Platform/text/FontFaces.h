// Font files as text is shaped and drawn with them: found once, kept for as long as the process lives.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

typedef struct hb_font_t hb_font_t;
typedef struct _cairo_font_face cairo_font_face_t;
typedef struct _FcPattern FcPattern;

namespace platform {

struct FontFace {
    // What a character needs to be shaped, beside a glyph: a script (an index for ScriptTag), or one of these.
    static constexpr uint8_t kAnyScript = 0, kControl = 254, kOther = 255; // others need itemising

    uint8_t ScriptOf(char16_t inChar) const { return scripts[inChar >> 8][inChar & 255]; }
    uint8_t ScriptOf(std::u16string_view inText) const; // kOther for more than one

    hb_font_t* font = nullptr; // in the units of the file
    cairo_font_face_t* drawing = nullptr;
    std::string file;
    int index = 0; // in the file
    std::string family;
    bool hasPictures = false;  // coloured ones in place of outlines
    bool hasLetters = true;    // from A to Z, as names are written in
    uint32_t missingGlyph = 0; // drawn for characters that no font has
    double unitsPerEm = 1000;
    double slant = 0;    // what the glyphs still need to be italic,
    double stretch = 1;  // condensed or extended,
    double boldness = 0; // and bold, in units
    std::array<const uint8_t*, 256> scripts{};
};

// The face for a family name, or for a font that Pango chose; the style is that of TextStyle.
const FontFace& FindFace(std::u16string_view inFamily, uint8_t inStyle);
const FontFace& FaceOf(const FcPattern* inFont, uint8_t inStyle);

// Which of "serif", "sans-serif" and "monospace" it is, for machines that don't have it. Of several names, the first
// counts.
const std::string& KindOfFont(const std::string& inFamily);

// Old systems had a font for each character set, such as "Arial CE"; its letters are those of the family.
std::string WithoutCharacterSet(std::string inFamily);

uint32_t ScriptTag(uint8_t inScript); // for HarfBuzz

// For a font whose characters are symbols by code: what the codes from 0 to 255 stand for. Null for any other.
const char16_t* SymbolsOf(std::u16string_view inFamily);

} // namespace platform
