/*
 * Gives the Unicode characters that stand behind the codes of symbol fonts. Four tables of 256
 * entries are built while compiling, from strings and ranges laid over each other, where later
 * ones win. SymbolsOf picks a table by the name of the family, and its caller indexes it with a
 * code.
 */
#include "Platform/text/FontFaces.h"

#include <algorithm>
#include <cstddef>
#include <initializer_list>
#include <utility>

namespace platform {

using Symbols = std::array<char16_t, 256>;

// Each unit of the string takes one code, so a character of two units would push the rest out of
// place. A string that runs past the table doesn't compile.
static constexpr void Put(Symbols& ioSymbols, size_t inFirst, std::u16string_view inChars) {
    std::copy(inChars.begin(), inChars.end(), ioSymbols.begin() + std::ptrdiff_t(inFirst));
}

// Both ends are included: from 0x21 with U+2701, the code 0x23 gets U+2703.
static constexpr void PutRange(Symbols& ioSymbols, size_t inFirst, size_t inLast, char16_t inChar) {
    while (inFirst <= inLast) ioSymbols[inFirst++] = inChar++;
}

// Rows start at their first code, so "A" at 0x41 becomes a capital alpha and "a" at 0x61 a small
// one. Codes that no row reaches, such as 0x7F to 0x9F and 0xF0, stay 0.
static constexpr Symbols kGreekAndMath = [] {
    Symbols symbols{};
    Put(symbols, 0x20, u" !∀#∃%&∋()∗+,−./0123456789:;<=>?");
    Put(symbols, 0x40, u"≅ΑΒΧΔΕΦΓΗΙϑΚΛΜΝΟΠΘΡΣΤΥςΩΞΨΖ[∴]⊥_");
    Put(symbols, 0x60, u"‾αβχδεφγηιϕκλµνοπθρστυϖωξψζ{|}∼");
    Put(symbols, 0xA0, u"€ϒ′≤⁄∞ƒ♣♦♥♠↔←↑→↓°±″≥×∝∂•÷≠≡≈…⏐⎯↵");
    Put(symbols, 0xC0, u"ℵℑℜ℘⊗⊕∅∩∪⊃⊇⊄⊂⊆∈∉∠∇®©™∏√⋅¬∧∨⇔⇐⇑⇒⇓");
    Put(symbols, 0xE0, u"◊⟨®©™∑⎛⎜⎝⎡⎢⎣⎧⎨⎩⎪");
    Put(symbols, 0xF1, u"⟩∫⌠⎮⌡⎞⎟⎠⎤⎥⎦⎫⎬⎭");
    return symbols;
}();

static constexpr Symbols kDingbats = [] {
    Symbols symbols{};
    // Unicode took over these symbols mostly in the order of their codes, so ranges give nearly
    // the whole table.
    PutRange(symbols, 0x21, 0x7E, u'✁');
    PutRange(symbols, 0x80, 0x8D, u'❨');
    PutRange(symbols, 0xA1, 0xFE, u'❡');
    // Must follow the range above, which covers these codes too. It puts the circled 1 to 10 on
    // 0xAC to 0xB5, and 0xB6 goes on with U+2776 from that range.
    PutRange(symbols, 0xAC, 0xB5, u'①');
    // The exceptions come last, because they overwrite single codes within the ranges. 0xF0 goes
    // back to 0, for no symbol.
    for (auto [code, symbol] : std::initializer_list<std::pair<size_t, char16_t>>{{0x20, u' '},
                                                                                  {0x25, u'☎'},
                                                                                  {0x2A, u'☛'},
                                                                                  {0x2B, u'☞'},
                                                                                  {0x48, u'★'},
                                                                                  {0x6C, u'●'},
                                                                                  {0x6E, u'■'},
                                                                                  {0x73, u'▲'},
                                                                                  {0x74, u'▼'},
                                                                                  {0x75, u'◆'},
                                                                                  {0x77, u'◗'},
                                                                                  {0xA8, u'♣'},
                                                                                  {0xA9, u'♦'},
                                                                                  {0xAA, u'♥'},
                                                                                  {0xAB, u'♠'},
                                                                                  {0xD5, u'→'},
                                                                                  {0xD6, u'↔'},
                                                                                  {0xD7, u'↕'},
                                                                                  {0xF0, 0}})
        symbols[code] = symbol;
    return symbols;
}();

// Where there is no such symbol, or it lies where a character takes two units, a similar one stands for it.
static constexpr Symbols kWingdings = [] {
    Symbols symbols{};
    // Fills first, so that codes which the strings leave out, such as 0x24 to 0x27, show the
    // replacement character rather than 0. The space at 0x20 comes with the next line.
    for (size_t code = 0x21; code <= 0xFF; code++) symbols[code] = u'\uFFFD';
    Put(symbols, 0x20, u" ✏✂✁");
    // Repeated characters hold the places of symbols that have no closer match. Taking one out
    // would shift what follows: the keyboard at the end belongs to 0x37.
    Put(symbols, 0x28, u"☎✆✉✉✉✉✉✉▭▭▯▯▯▯⌛⌨");
    Put(symbols, 0x3E, u"✇✍✍✌");
    Put(symbols, 0x45, u"☜☞☝☟✋☺");
    Put(symbols, 0x4C, u"☹");
    Put(symbols, 0x4E, u"☠⚐⚑✈☼");
    Put(symbols, 0x54, u"❄✝✞✠✠✡☪☯ॐ☸♈♉♊♋♌♍♎♏♐♑♒♓&&●❍■□□❑❒♦⧫◆❖◆☒⍓⌘❀✿❝❞▯");
    Put(symbols, 0x80, u"⓪➀➁➂➃➄➅➆➇➈➉⓿➊➋➌➍➎➏➐➑➒➓❧☙❧☙❧☙❧☙·•");
    Put(symbols, 0xA0, u"▪○○○◉◎○▪◻▲✦★✶✴✹✵⌖⌖⟡⌑");
    Put(symbols, 0xB5, u"✪✰◷◷◷◷◷◷◷◷◷◷◷◷↲↳↰↱↵↴↶↷❧☙❧☙❧☙❧☙❧☙⌫⌦◁➢△▽⇐➲⇑⇓");
    Put(symbols, 0xDF, u"←→↑↓↖↗↙↘⬅➔⬆⬇⬉⬈⬋⬊⇦⇨⇧⇩⬄⇳⬁⬀⬃⬂▭▫✗✔☒☑⊞");
    return symbols;
}();

// The marks and keys of menus.
static constexpr Symbols kMenuSymbols = [] {
    Symbols symbols{};
    Put(symbols, 1, u"▸⌘⇧⌥");
    // Code 5 is the circled 1 and code 19 the circled 15.
    PutRange(symbols, 5, 19, u'①'); // the function keys
    // Twelve characters, for the codes 20 to 31. Codes 32 and 36 stay 0, which is why the next
    // ones are put separately.
    Put(symbols, 20, u"?⌦↖↘⇞⇟←→↑↓⇥␣");
    Put(symbols, 33, u"⌫⌤⎋");
    symbols[37] = u'↩';
    // Here the code is that of the digit character, 48, not the number 0.
    symbols['0'] = u'✓';
    symbols['2'] = u'–';
    Put(symbols, 0x40, u"▴▾");
    return symbols;
}();

// Names must match exactly, capitals included. The answer points to 256 entries that live as long
// as the program, or is null for a family without a table.
const char16_t* SymbolsOf(std::u16string_view inFamily) {
    if (inFamily == u"Symbol") return kGreekAndMath.data();
    for (const std::u16string_view name : {u"Zapf Dingbats", u"ZapfDingbats", u"ITC Zapf Dingbats", u"Monotype Sorts"})
        if (inFamily == name) return kDingbats.data();
    if (inFamily == u"Wingdings") return kWingdings.data();
    if (inFamily == u"%Menu") return kMenuSymbols.data();
    return nullptr;
}

} // namespace platform
