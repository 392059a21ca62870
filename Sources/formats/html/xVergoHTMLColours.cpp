/*
 * Translates between colours as pages write them and the numbers that properties hold, which have
 * red in the lowest byte where pages have it first. Reading cleans the text, looks it up in a
 * sorted table of names and, when no name fits, takes it as hexadecimal digits. Both ways of
 * reading give a value with red first, so the bytes are swapped once, as the last step before the
 * result leaves. Writing does the same swap before it prints. Nothing is kept between calls, and
 * text that names no colour gives an empty result and no default.
 */
#include "formats/html/xVergoHTMLColours.h"

#include "formats/html/xVergoHTMLScanner.h"
#include "formats/xVergoFormatData.h"

#include <algorithm>
#include <cstdio>

// One row of the table below. The name is in lower case and has no spaces, because the text that
// is looked up is brought into that form first; a row spelled otherwise would not be found.
struct ColourName {
    std::string_view name;
    // As in a page's own digits: orange is 0xFFA500 here, with red 0xFF, green 0xA5 and blue 0x00.
    // It must pass through TurnColour before it is used as a property.
    uint32_t colour; // red first
};

// Sorted. Gray is spelled in one way.
static constexpr ColourName kColourNames[] = {{"3dblack", 0x33CCCC},
                                              {"3dblue", 0x3399CC},
                                              {"3dgray", 0xCCCCCC},
                                              {"3dgreen", 0x33CC99},
                                              {"3dorange", 0xCC6633},
                                              {"3dpink", 0xCC3366},
                                              {"3dred", 0x333333},
                                              {"3dviolet", 0xCC33CC},
                                              {"3dwhite", 0x00FFFF},
                                              {"3dyellow", 0x66CC33},
                                              {"aliceblue", 0xF0F8FF},
                                              {"antiquewhite", 0xFAEBD7},
                                              {"aqua", 0x00FFFF},
                                              {"aquamarine", 0x7FFFD4},
                                              {"azure", 0xF0FFFF},
                                              {"beige", 0xF5F5DC},
                                              {"bisque", 0xFFE4C4},
                                              {"black", 0x000000},
                                              {"blanchedalmond", 0xFFEBCD},
                                              {"blue", 0x0000FF},
                                              {"blueviolet", 0x8A2BE2},
                                              {"brown", 0xA52A2A},
                                              {"burlywood", 0xDEB887},
                                              {"cadetblue", 0x5F9EA0},
                                              {"chartreuse", 0x7FFF00},
                                              {"chocolate", 0xD2691E},
                                              {"coral", 0xFF7F50},
                                              {"cornflowerblue", 0x6495ED},
                                              {"cornsilk", 0xFFF8DC},
                                              {"crimson", 0xDC143C},
                                              {"cyan", 0x00FFFF},
                                              {"darkblue", 0x00008B},
                                              {"darkcyan", 0x008B8B},
                                              {"darkgoldenrod", 0xB8860B},
                                              {"darkgray", 0xA9A9A9},
                                              {"darkgreen", 0x006400},
                                              {"darkkhaki", 0xBDB76B},
                                              {"darkmagenta", 0x8B008B},
                                              {"darkolivegreen", 0x556B2F},
                                              {"darkorange", 0xFF8C00},
                                              {"darkorchid", 0x9932CC},
                                              {"darkred", 0x8B0000},
                                              {"darksalmon", 0xE9967A},
                                              {"darkseagreen", 0x8FBC8F},
                                              {"darkslateblue", 0x483D8B},
                                              {"darkslategray", 0x2F4F4F},
                                              {"darkturquoise", 0x00CED1},
                                              {"darkviolet", 0x9400D3},
                                              {"deeppink", 0xFF1493},
                                              {"deepskyblue", 0x00BFFF},
                                              {"dimgray", 0x696969},
                                              {"dodgerblue", 0x1E90FF},
                                              {"firebrick", 0xB22222},
                                              {"floralwhite", 0xFFFAF0},
                                              {"forestgreen", 0x228B22},
                                              {"fuchsia", 0xFF00FF},
                                              {"gainsboro", 0xDCDCDC},
                                              {"ghostwhite", 0xF8F8FF},
                                              {"gold", 0xFFD700},
                                              {"goldenrod", 0xDAA520},
                                              {"gray", 0x808080},
                                              {"green", 0x008000},
                                              {"greenyellow", 0xADFF2F},
                                              {"honeydew", 0xF0FFF0},
                                              {"hotpink", 0xFF69B4},
                                              {"indianred", 0xCD5C5C},
                                              {"indigo", 0x4B0082},
                                              {"ivory", 0xFFFFF0},
                                              {"khaki", 0xF0E68C},
                                              {"lavender", 0xE6E6FA},
                                              {"lavenderblush", 0xFFF0F5},
                                              {"lawngreen", 0x7CFC00},
                                              {"lemonchiffon", 0xFFFACD},
                                              {"lightblue", 0xADD8E6},
                                              {"lightcoral", 0xF08080},
                                              {"lightcyan", 0xE0FFFF},
                                              {"lightgoldenrodyellow", 0xFAFAD2},
                                              {"lightgray", 0xD3D3D3},
                                              {"lightgreen", 0x90EE90},
                                              {"lightpink", 0xFFB6C1},
                                              {"lightsalmon", 0xFFA07A},
                                              {"lightseagreen", 0x20B2AA},
                                              {"lightskyblue", 0x87CEFA},
                                              {"lightslategray", 0x778899},
                                              {"lightsteelblue", 0xB0C4DE},
                                              {"lightyellow", 0xFFFFE0},
                                              {"lime", 0x00FF00},
                                              {"limegreen", 0x32CD32},
                                              {"linen", 0xFAF0E6},
                                              {"magenta", 0xFF00FF},
                                              {"maroon", 0x800000},
                                              {"mediumaquamarine", 0x66CDAA},
                                              {"mediumblue", 0x0000CD},
                                              {"mediumorchid", 0xBA55D3},
                                              {"mediumpurple", 0x9370DB},
                                              {"mediumseagreen", 0x3CB371},
                                              {"mediumslateblue", 0x7B68EE},
                                              {"mediumspringgreen", 0x00FA9A},
                                              {"mediumturquoise", 0x48D1CC},
                                              {"mediumvioletred", 0xC71585},
                                              {"midnightblue", 0x191970},
                                              {"mintcream", 0xF5FFFA},
                                              {"mistyrose", 0xFFE4E1},
                                              {"moccasin", 0xFFE4B5},
                                              {"navajowhite", 0xFFDEAD},
                                              {"navy", 0x000080},
                                              {"oldlace", 0xFDF5E6},
                                              {"olive", 0x808000},
                                              {"olivedrab", 0x6B8E23},
                                              {"orange", 0xFFA500},
                                              {"orangered", 0xFF4500},
                                              {"orchid", 0xDA70D6},
                                              {"palegoldenrod", 0xEEE8AA},
                                              {"palegreen", 0x98FB98},
                                              {"paleturquoise", 0xAFEEEE},
                                              {"palevioletred", 0xDB7093},
                                              {"papayawhip", 0xFFEFD5},
                                              {"peachpuff", 0xFFDAB9},
                                              {"peru", 0xCD853F},
                                              {"pink", 0xFFC0CB},
                                              {"plum", 0xDDA0DD},
                                              {"powderblue", 0xB0E0E6},
                                              {"purple", 0x800080},
                                              {"red", 0xFF0000},
                                              {"rosybrown", 0xBC8F8F},
                                              {"royalblue", 0x4169E1},
                                              {"saddlebrown", 0x8B4513},
                                              {"salmon", 0xFA8072},
                                              {"sandybrown", 0xF4A460},
                                              {"seagreen", 0x2E8B57},
                                              {"seashell", 0xFFF5EE},
                                              {"sienna", 0xA0522D},
                                              {"silver", 0xC0C0C0},
                                              {"skyblue", 0x87CEEB},
                                              {"slateblue", 0x6A5ACD},
                                              {"slategray", 0x708090},
                                              {"snow", 0xFFFAFA},
                                              {"springgreen", 0x00FF7F},
                                              {"steelblue", 0x4682B4},
                                              {"tan", 0xD2B48C},
                                              {"teal", 0x008080},
                                              {"thistle", 0xD8BFD8},
                                              {"tomato", 0xFF6347},
                                              {"turquoise", 0x40E0D0},
                                              {"violet", 0xEE82EE},
                                              {"wheat", 0xF5DEB3},
                                              {"white", 0xFFFFFF},
                                              {"whitesmoke", 0xF5F5F5},
                                              {"yellow", 0xFFFF00},
                                              {"yellowgreen", 0x9ACD32}};

// Swaps the lowest and the third byte and leaves green where it is. Doing it twice gives the first
// value back, which is why one function serves for reading and for writing. The order matters to
// whoever compares or stores these numbers: a value that was not turned still looks like a colour,
// but has red and blue exchanged.
static int32_t TurnColour(uint32_t inColour) { // red to the other end, either way
    // With 0x003366 the 0x66 moves up to 0x660000, 0x3300 stays, and the 0x00 comes down, which
    // makes 0x663300. A highest byte is dropped by the masks, so the result lies between 0 and
    // 0xFFFFFF and is not negative.
    return int32_t((inColour & 0xFF) << 16 | (inColour & 0xFF00) | (inColour >> 16 & 0xFF));
}

// Takes the digits without their "#" and gives a colour with red first, or nothing if the length
// is wrong or a character is no digit. There is no partial result: one bad character rejects the
// whole text.
static std::optional<uint32_t> ReadHexColour(std::string_view inDigits) {
    // This also keeps an empty text away from the division by the length below. The lengths that
    // pass, 3 and 6, both divide 6 without a rest, so six digits are gathered in either case.
    if (inDigits.size() != 3 && inDigits.size() != 6) return {};
    uint32_t colour = 0;
    for (const char c : inDigits) {
        // The cast comes first because char may be signed, and a byte above 0x7F would otherwise
        // be passed on as a negative number.
        const int32_t digit = GetHexDigit(uint8_t(c));
        if (digit < 0) return {};
        // Short colours have each digit doubled: for "f80" the loop runs 6 / 3 = 2 times per digit
        // and gives 0xFF8800. With six digits it runs once, so "ff8000" becomes 0xFF8000. Four
        // bits a digit make 24 bits in all, which fit the 32 of the number.
        for (size_t i = 0; i < 6 / inDigits.size(); i++) colour = colour << 4 | uint32_t(digit);
    }
    return colour;
}

// The result has red in the lowest byte, so "#ff8000" gives 0x0080FF. Names are tried before
// digits. Callers rely on the empty result for text that names no colour, an empty one included,
// since black is 0 and couldn't stand for it.
std::optional<int32_t> FindNamedColor(std::u16string_view inText) {
    // A cleaned copy in plain bytes, as the names in the table are. The view that is made of it
    // further down is used only while this string lives.
    std::string text;
    // Spaces are dropped wherever they stand, so "Light Blue" finds "lightblue". A character
    // beyond ASCII becomes a question mark, which is in no name and is no digit. Cutting it down
    // to a byte instead could turn it into a letter: U+0141 would end as 0x41, an "A".
    for (const char16_t c : inText)
        if (!IsHTMLSpace(c)) text += c < 0x80 ? char(ToHTMLLower(c)) : '?';
    // The table has the spelling with "a" alone, and the letter to change is the third of the
    // four: "darkslategrey" becomes "darkslategray". This has to come before the search, which
    // compares whole names.
    if (const size_t grey = text.find("grey"); grey != text.npos) text[grey + 2] = 'a';
    // A binary search by name, which works only while the table stays sorted by byte value. That
    // puts digits before letters, hence "3dblack" at the top. A new name in the wrong place could
    // be missed and could hide others.
    const auto* named = std::ranges::lower_bound(kColourNames, text, {}, &ColourName::name);
    // The search gives the first name that isn't less than the text, which need not be equal to
    // it, and gives the end if the text sorts behind "yellowgreen". So the end is checked before
    // the name is read.
    if (named != std::end(kColourNames) && named->name == text) return TurnColour(named->colour);
    // The comparison yields 1 or 0, so exactly one "#" is skipped if there is one. Digits without
    // it are accepted as well, and "ff8000" means the same as "#ff8000". A name behind a "#" is
    // not found, as "#red" fails on its "r".
    const auto colour = ReadHexColour(std::string_view(text).substr(text.starts_with('#')));
    return colour ? std::optional(TurnColour(*colour)) : std::nullopt;
}

// The reverse of FindNamedColor for values from 0 to 0xFFFFFF: 0x0080FF is written as "#ff8000".
// It doesn't look for a name, so red becomes "#ff0000". There is no form for "no colour" here: -1
// comes out as "#ffffff", the same as white.
std::string FormatColor(int32_t inColour) {
    // Room for "#", six digits and the zero that ends the text.
    char text[8];
    // Leading zeros are filled in, so pure blue is "#0000ff" and not "#ff". More than six digits
    // can't occur, because TurnColour leaves only 24 bits.
    snprintf(text, sizeof text, "#%06x", unsigned(TurnColour(uint32_t(inColour))));
    return text;
}
