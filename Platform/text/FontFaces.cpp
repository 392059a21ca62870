/*
 * Finds the font file nearest to a family name and style and prepares it for shaping with HarfBuzz
 * and drawing with cairo. FindFace lets fontconfig choose among the usable fonts and hands the
 * match to FaceOf, which works out what the file lacks of the style and builds one face for each
 * file and set of lacks. FindScripts then gives the face a table with the script of each 16-bit
 * character. The table holds indexes into the one list behind Scripts, which all faces share and
 * which grows as new scripts turn up.
 */
#include "Platform/text/FontFaces.h"

#include "Platform/text/Fontconfig.h"
#include "Platform/text/TextLayout.h"
#include "Platform/text/Unicode.h"

#include <cairo-ft.h>
#include <hb-ot.h>
#include <hb.h>
#include <unicode/uchar.h>

#include <algorithm>
#include <iterator>
#include <map>
#include <tuple>
#include <vector>

namespace platform {

// Nothing here is ever freed: fonts are used until the very end.

static std::vector<hb_script_t>& Scripts() {
    // The common script stands first, so that its index is 0, the same as kAnyScript. Entries must
    // keep their places, since the tables of all faces hold these indexes.
    static auto& scripts = *new std::vector<hb_script_t>{HB_SCRIPT_COMMON};
    return scripts;
}

uint32_t ScriptTag(uint8_t inScript) {
    return inScript == FontFace::kAnyScript ? HB_SCRIPT_LATIN : Scripts()[inScript];
}

// Characters of any script are passed over, so "a1" in a font with both goes by its letter. The
// walk stops at a second script or a special value, with a result of kControl or more.
uint8_t FontFace::ScriptOf(std::u16string_view inText) const {
    uint8_t script = kAnyScript;
    for (const char16_t c : inText) {
        const uint8_t own = ScriptOf(c);
        if (own == kAnyScript || own == script) continue;
        if (script != kAnyScript || own >= kControl) return std::max(own, kControl);
        script = own;
    }
    return script;
}

static uint8_t IndexOfScript(hb_script_t inScript) {
    if (inScript == HB_SCRIPT_INHERITED) return FontFace::kAnyScript;
    auto& scripts = Scripts();
    const auto found = std::find(scripts.begin(), scripts.end(), inScript);
    const auto index = size_t(found - scripts.begin());
    // 254 and 255 are taken by kControl and kOther, so the list stops at 254 entries and further
    // scripts become kOther.
    if (index >= FontFace::kControl) return FontFace::kOther;
    if (found == scripts.end()) scripts.push_back(inScript);
    return uint8_t(index);
}

static uint8_t ScriptOfCovered(hb_codepoint_t inChar) {
    if (u_hasBinaryProperty(UChar32(inChar), UCHAR_EMOJI_PRESENTATION)) return FontFace::kOther;
    switch (u_charDirection(UChar32(inChar))) {
    case U_RIGHT_TO_LEFT:
    case U_RIGHT_TO_LEFT_ARABIC:
    case U_ARABIC_NUMBER:
    case U_BLOCK_SEPARATOR:
    case U_LEFT_TO_RIGHT_EMBEDDING:
    case U_LEFT_TO_RIGHT_OVERRIDE:
    case U_RIGHT_TO_LEFT_EMBEDDING:
    case U_RIGHT_TO_LEFT_OVERRIDE:
    case U_POP_DIRECTIONAL_FORMAT:
    case U_FIRST_STRONG_ISOLATE:
    case U_LEFT_TO_RIGHT_ISOLATE:
    case U_RIGHT_TO_LEFT_ISOLATE:
    case U_POP_DIRECTIONAL_ISOLATE: return FontFace::kOther;
    default: return IndexOfScript(hb_unicode_script(hb_unicode_funcs_get_default(), inChar));
    }
}

// Looks up by high and low byte: U+4E2D is entry 0x2D of page 0x4E. Other pages than the two made
// in advance share one filled with kOther when the font has nothing in them.
static void FindScripts(FontFace& ioFace) {
    using Page = std::array<uint8_t, 256>;
    static const Page none = [] {
        Page page;
        page.fill(FontFace::kOther);
        return page;
    }();
    // These two must be there, since at() below throws for a missing page.
    std::map<size_t, Page> pages{{0, none}, {0x20, none}};

    hb_set_t* covered = hb_set_create();
    hb_face_collect_unicodes(hb_font_get_face(ioFace.font), covered);
    // The invalid value starts the walk, which rises, so it can end at the first character past 16
    // bits.
    for (hb_codepoint_t c = HB_SET_VALUE_INVALID; hb_set_next(covered, &c) && c <= 0xFFFF;)
        pages.try_emplace(c >> 8, none).first->second[c & 255] = ScriptOfCovered(c);
    hb_set_destroy(covered);

    Page& latin = pages.at(0);
    std::fill(latin.begin(), latin.begin() + 0x20, FontFace::kControl);
    std::fill(latin.begin() + 0x7F, latin.begin() + 0xA0, FontFace::kControl);

    pages.at(0x20)[0x0B] = FontFace::kAnyScript; // what control characters are replaced by; it needs no glyph

    ioFace.scripts.fill(none.data());
    for (const auto& [number, page] : pages) ioFace.scripts[number] = (new Page(page))->data();
}

// The pattern names the file, so cairo opens that one and doesn't match by family. Slant and
// stretch aren't asked for here; the face just records them.
static cairo_font_face_t* NewDrawingFace(const std::string& inFile, int inIndex, bool inBolder, bool inPictures) {
    const Owned<FcPattern> pattern(FcPatternCreate());
    FcPatternAddString(pattern.get(), FC_FILE, reinterpret_cast<const FcChar8*>(inFile.c_str()));
    FcPatternAddInteger(pattern.get(), FC_INDEX, inIndex);
    if (inBolder) FcPatternAddBool(pattern.get(), FC_EMBOLDEN, FcTrue);
    if (inPictures) FcPatternAddBool(pattern.get(), FC_EMBEDDED_BITMAP, FcTrue);
    return cairo_ft_font_face_create_for_pattern(pattern.get());
}

static double Number(const FcPattern* inFont, const char* inProperty, double inDefault) {
    double number = inDefault;
    FcPatternGetDouble(inFont, inProperty, 0, &number);
    return number;
}

// Asks for presence alone; a property set to false counts too.
static bool Has(const FcPattern* inFont, const char* inProperty) {
    FcValue value;
    return FcPatternGet(inFont, inProperty, 0, &value) == FcResultMatch;
}

// Some fonts have symbols where others have letters, without saying so: their "a" is an "alpha", or an "a60".
static bool HasLetters(hb_font_t* inFont) {
    char name[32];
    hb_codepoint_t glyph;
    if (!hb_font_get_nominal_glyph(inFont, 'a', &glyph)) return false;
    // Passes "a", names such as "uni0061" and fonts without glyph names; "alpha" and "a60" fail.
    return !hb_font_get_glyph_name(inFont, glyph, name, sizeof name) || name[0] != 'a' || !name[1];
}

// A box. Some fonts have nothing to see where theirs should be, but one as a character.
static uint32_t FindMissingGlyph(hb_font_t* inFont) {
    constexpr hb_codepoint_t kWhiteSquare = 0x25A1;
    hb_glyph_extents_t extents{};
    hb_codepoint_t square = 0;
    // Glyph 0 is what a font shows for a character it lacks. The square is sought when that has no
    // width; if it is missing too, the result is still 0.
    if (!hb_font_get_glyph_extents(inFont, 0, &extents) || !extents.width)
        hb_font_get_nominal_glyph(inFont, kWhiteSquare, &square);
    return square;
}

// Styles that need the same additions share a face: bold from a bold file is the same entry as
// plain from that file. The map's entries don't move, so the reference stays good.
const FontFace& FaceOf(const FcPattern* inFont, uint8_t inStyle) {
    const std::string file = PatternText(inFont, FC_FILE);
    const int index = PatternNumber(inFont, FC_INDEX, 0);
    // What the file does not bring along has to be made. fontconfig has often planned the same already.
    const double width = Number(inFont, FC_WIDTH, FC_WIDTH_NORMAL);
    // Where fontconfig plans to embolden or to slant by a matrix, the pattern may say bold or
    // italic although the file isn't, so the file counts as lacking it.
    const bool isBold = Number(inFont, FC_WEIGHT, FC_WEIGHT_REGULAR) >= FC_WEIGHT_DEMIBOLD && !Has(inFont, FC_EMBOLDEN);
    const bool isItalic = PatternNumber(inFont, FC_SLANT, FC_SLANT_ROMAN) != FC_SLANT_ROMAN && !Has(inFont, FC_MATRIX);
    const bool bolder = inStyle & kBold && !isBold, slanted = inStyle & kItalic && !isItalic;
    // Condensed and extended together cancel out. A file of width 100 asked to be condensed is
    // narrowed; one of 75 stays as it is.
    const bool narrower = inStyle & kCondensed && !(inStyle & kExtended) && width > FC_WIDTH_SEMICONDENSED;
    const bool wider = inStyle & kExtended && !(inStyle & kCondensed) && width < FC_WIDTH_SEMIEXPANDED;

    static auto& faces = *new std::map<std::tuple<std::string, int, bool, bool, bool, bool>, FontFace>;
    const auto [place, isNew] = faces.try_emplace({file, index, bolder, slanted, narrower, wider});
    FontFace& face = place->second;
    if (!isNew) return face;

    hb_blob_t* blob = hb_blob_create_from_file(file.c_str());
    // fontconfig packs two numbers into the index: the low 16 bits choose the face in the file,
    // the high ones a named instance counted from 1. 0x20001 means face 1 and, counted from 0 as
    // HarfBuzz does, instance 1.
    hb_face_t* table = hb_face_create(blob, unsigned(index) & 0xFFFF);
    hb_blob_destroy(blob);
    face.font = hb_font_create(table);
    // The font holds its own reference to the face, so table can still be used below.
    hb_face_destroy(table);
    if (index >> 16) hb_font_set_var_named_instance(face.font, unsigned(index >> 16) - 1);
    face.unitsPerEm = hb_face_get_upem(table);
    face.hasPictures = hb_ot_color_has_png(table);
    face.missingGlyph = FindMissingGlyph(face.font);
    face.hasLetters = HasLetters(face.font);
    face.drawing = NewDrawingFace(file, index, bolder, face.hasPictures);
    face.file = file;
    face.index = index;
    face.family = PatternText(inFont, FC_FAMILY);
    if (bolder) face.boldness = face.unitsPerEm / 24; // as much as FreeType adds
    if (slanted) face.slant = 0.2;
    if (narrower) face.stretch = 0.8;
    if (wider) face.stretch = 1.2;
    FindScripts(face);
    return face;
}

// Files that can be shaped, which leaves out old formats.
static FcFontSet* UsableFonts() {
    static FcFontSet* const usable = [] {
        FcFontSet* fonts = FcFontSetCreate();
        for (FcSetName name : {FcSetSystem, FcSetApplication}) {
            const FcFontSet* all = FcConfigGetFonts(nullptr, name);
            for (int i = 0; all && i < all->nfont; i++) {
                const std::string format = PatternText(all->fonts[i], FC_FONTFORMAT);
                FcBool scalable = FcFalse, variable = FcFalse;
                FcPatternGetBool(all->fonts[i], FC_SCALABLE, 0, &scalable);
                FcPatternGetBool(all->fonts[i], FC_VARIABLE, 0, &variable);
                // A variable font is listed as a whole and by its named instances; the whole is
                // left out and the instances stay.
                if (scalable && !variable && (format == "TrueType" || format == "CFF"))
                    FcFontSetAdd(fonts, FcPatternDuplicate(all->fonts[i]));
            }
        }
        return fonts;
    }();
    return usable;
}

// Fonts of old machines that fontconfig has no substitute for.
static const char* KindOfOldFont(const std::string& inFamily) {
    static constexpr std::pair<std::string_view, const char*> kKinds[] = {
        {"Monaco", "monospace"}, {"New York", "serif"}, {"Hoefler Text", "serif"}, {"Toronto", "serif"}};
    const auto* found = std::ranges::find(kKinds, inFamily, [](const auto& inRow) { return inRow.first; });
    return found == std::end(kKinds) ? nullptr : found->second;
}

// The leading space counts, so "Arial CE" becomes "Arial", but a name that merely ends in CE
// stays. One suffix is taken off.
std::string WithoutCharacterSet(std::string inFamily) {
    static constexpr std::string_view kSets[] = {" CE",     " Cyr",      " CYR",      " Greek",        " Tur",   " TUR",
                                                 " Baltic", " (Hebrew)", " (Arabic)", " (Vietnamese)", " (Thai)"};
    for (const std::string_view set : kSets)
        if (inFamily.ends_with(set)) return inFamily.substr(0, inFamily.size() - set.size());
    return inFamily;
}

static std::string FindKind(const std::string& inFamily) {
    if (const char* kind = KindOfOldFont(inFamily)) return kind;
    // Of these, fontconfig knows few.
    if (inFamily.find("Serif") != inFamily.npos && inFamily.find("Sans") == inFamily.npos) return "serif";
    const Owned<FcPattern> names(FcPatternCreate());
    FcPatternAddString(names.get(), FC_FAMILY, reinterpret_cast<const FcChar8*>(inFamily.c_str()));
    FcConfigSubstitute(nullptr, names.get(), FcMatchPattern);
    // The substitution adds related and generic names, and the first generic one decides. Past the
    // last name PatternText gives an empty text, which ends the loop.
    for (int i = 0;; i++) {
        const std::string name = PatternText(names.get(), FC_FAMILY, i);
        if (name == "serif" || name == "monospace") return name;
        if (name == "sans-serif" || name.empty()) return "sans-serif";
    }
}

const std::string& KindOfFont(const std::string& inFamily) {
    static auto& kinds = *new std::map<std::string, std::string>;
    // An empty text marks a family not looked up yet; FindKind doesn't return one.
    std::string& kind = kinds[inFamily];
    if (kind.empty()) kind = FindKind(WithoutCharacterSet(inFamily.substr(0, inFamily.find(','))));
    return kind;
}

const FontFace& FindFace(std::u16string_view inFamily, uint8_t inStyle) {
    const std::string family = SymbolsOf(inFamily) ? "DejaVu Sans" : WithoutCharacterSet(ToUTF8(inFamily));
    const Owned<FcPattern> wanted(FcPatternCreate());
    FcPatternAddString(wanted.get(), FC_FAMILY, reinterpret_cast<const FcChar8*>(family.c_str()));
    if (const char* kind = KindOfOldFont(family))
        FcPatternAddString(wanted.get(), FC_FAMILY, reinterpret_cast<const FcChar8*>(kind));
    FcPatternAddInteger(wanted.get(), FC_WEIGHT, inStyle & kBold ? FC_WEIGHT_BOLD : FC_WEIGHT_REGULAR);
    FcPatternAddInteger(wanted.get(), FC_SLANT, inStyle & kItalic ? FC_SLANT_ITALIC : FC_SLANT_ROMAN);
    // Alone, extended gives 125 and condensed 100 - 25 = 75; both give 125 - 25 = 100, the normal
    // width.
    const int width = (inStyle & kExtended ? FC_WIDTH_EXPANDED : FC_WIDTH_NORMAL) -
                      (inStyle & kCondensed ? FC_WIDTH_NORMAL - FC_WIDTH_CONDENSED : 0);
    FcPatternAddInteger(wanted.get(), FC_WIDTH, width);
    // The match expects a pattern with the configuration's rules and the defaults already filled
    // in.
    FcConfigSubstitute(nullptr, wanted.get(), FcMatchPattern);
    FcDefaultSubstitute(wanted.get());

    FcFontSet* fonts = UsableFonts();
    FcResult result;
    const Owned<FcPattern> font(FcFontSetMatch(nullptr, &fonts, 1, wanted.get(), &result));
    return FaceOf(font ? font.get() : wanted.get(), inStyle);
}

} // namespace platform
