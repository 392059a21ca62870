// Words as they were shaped, by face and in its units: text is made of the same words over and over, and is shaped for
// its lines, for the screen and for paper.
#pragma once

#include "Platform/text/FontFaces.h"

#include <span>

namespace platform {

struct WordGlyph {
    uint16_t index;
    uint16_t character; // where its cluster begins in the word
    float x, y;         // y grows downwards
};

struct WordShape {
    std::span<const WordGlyph> glyphs;
    std::span<const float> carets; // before each character
    float width;
    float spaceBefore; // by which a space becomes wider that stands before it
};

// Null for a face in which spaces change the words around them.
struct WordShapes;
WordShapes* GetWordShapes(const FontFace& inFace);

// A word is what lies between spaces, with the one behind it. It is read from left to right, and its face covers it.
// Valid until the next word is asked for.
constexpr size_t kLongestWord = 64;
WordShape FindWord(const FontFace& inFace, WordShapes& ioKnown, std::u16string_view inWord, uint32_t inScript);

} // namespace platform
