// Text for what is measured: the same paragraphs of real words each time, two in three of them English, one German.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace words {

// Makes repeatable sample text from two word lists. MakeParagraphs draws a language for each
// paragraph, then its length, its words and their punctuation, from one generator that starts at
// the same number in each call; the same count thus gives the same text. Sentences end in a full
// stop and no word contains one, so callers can split the text there.
constexpr std::array kEnglish = std::to_array<std::u16string_view>(
    {u"the",      u"of",       u"and",     u"to",      u"a",         u"in",      u"that",       u"it",
     u"was",      u"for",      u"with",    u"office",  u"letter",    u"page",    u"every",      u"could",
     u"between",  u"first",    u"people",  u"water",   u"through",   u"their",   u"important",  u"government",
     u"question", u"morning",  u"against", u"another", u"different", u"company", u"definition", u"available",
     u"year",     u"wavelet",  u"traffic", u"history", u"together",  u"voyage",  u"customer",   u"example",
     u"table",    u"document", u"printed", u"without", u"yesterday", u"five",    u"afternoon",  u"I",
     u"London",   u"Thursday", u"Victor",  u"Africa",  u"offer",     u"shelf",   u"knowledge",  u"responsibility"});

// New words must stay below U+0100, since the RTF sample writes letters beyond ASCII as two hex
// digits.
constexpr std::array kGerman = std::to_array<std::u16string_view>(
    {u"der",       u"die",        u"und",     u"in",        u"den",           u"von",          u"zu",
     u"das",       u"mit",        u"sich",    u"des",       u"auf",           u"für",          u"ist",
     u"nicht",     u"ein",        u"über",    u"schön",     u"Straße",        u"Größe",        u"Brief",
     u"Schiff",    u"Häuser",     u"Wörter",  u"Abend",     u"Rechnung",      u"Gesellschaft", u"Vertrag",
     u"Auflage",   u"zwischen",   u"während", u"Übersicht", u"Tür",           u"Anschrift",    u"Geschwindigkeit",
     u"Lieferung", u"freundlich", u"Grüße",   u"jährlich",  u"Zusammenarbeit"});

// Paragraphs of 40 to 160 words, without their returns.
inline std::vector<std::u16string> MakeParagraphs(size_t inWords) {
    uint32_t state = 1;
    const auto random = [&](size_t inLimit) {
        state = state * 1664525 + 1013904223;
        // The lowest bits of such a generator repeat after few steps, so eight are dropped before
        // the remainder is taken.
        return size_t(state >> 8) % inLimit;
    };
    std::vector<std::u16string> paragraphs;
    while (inWords) {
        std::u16string text;
        // The first draw makes the state 1015568748, which is 3967065 without its low bits; 3
        // divides that, so the first paragraph is German.
        const bool german = random(3) == 0;
        // What is left of inWords caps the length, so the last paragraph can have fewer than 40
        // words.
        for (size_t left = std::min(inWords, 40 + random(121)); left; left--, inWords--) {
            // Asked before the space is added, which would hide the full stop.
            const bool begins = text.empty() || text.back() == u'.';
            if (!text.empty()) text += u' ';
            const size_t start = text.size();
            text += german ? kGerman[random(kGerman.size())] : kEnglish[random(kEnglish.size())];
            // Only a to z change: "über" keeps its small letter.
            if (begins && text[start] >= u'a' && text[start] <= u'z') text[start] -= u'a' - u'A';
            // The last word gets its full stop without a draw. MakeRuns in ShapeText.cpp would
            // never finish a paragraph that lacks one.
            if (left == 1 || random(12) == 0)
                text += u'.';
            else if (random(10) == 0)
                text += u',';
        }
        paragraphs.push_back(std::move(text));
    }
    return paragraphs;
}

} // namespace words
