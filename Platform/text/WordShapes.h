// Words as they were shaped, by face and in its units: text is made of the same words over and over, and is shaped for
// its lines, for the screen and for paper.
#pragma once

#include "Platform/text/FontFaces.h"

#include <span>
#include <vector>

namespace platform {

struct WordGlyph {
    uint16_t index;
    uint16_t character; // where its cluster begins in the word
    float x, y;         // y grows downwards
};

struct WordShape {
    std::span<const WordGlyph> glyphs;
    std::span<const float> carets; // before each character
    float width = 0;
    float spaceBefore = 0; // by which a space becomes wider that stands before it
};

class WordShapes {
public:
    // Null for a face in which spaces change the words around them.
    static WordShapes* Of(const FontFace& inFace);

    // A word is what lies between spaces, with the one behind it, and no longer than this. None when it has more than
    // one script, is not read from left to right, or isn't covered by the face. Valid until the next one is asked for.
    static constexpr size_t kLongest = 64;
    const WordShape* Find(std::u16string_view inWord);

private:
    explicit WordShapes(const FontFace& inFace);

    // Words lie behind each other; a table finds them by their hash.
    struct Entry {
        uint32_t hash = 0;
        uint32_t text = 0, length = 0; // 0: the place is free
        uint32_t glyphs = 0, glyphCount = 0, carets = 0;
        float width = 0, spaceBefore = 0;
        bool isShaped = false;
    };
    Entry& FindPlace(std::u16string_view inWord, uint32_t inHash);
    void Shape(Entry& outEntry, std::u16string_view inWord);
    void MakeRoom();
    void Clear();

    const FontFace& fFace;
    float fSpace = 0; // the width of one by itself
    std::vector<Entry> fTable;
    size_t fCount = 0;
    std::u16string fTexts;
    std::vector<WordGlyph> fGlyphs;
    std::vector<float> fCarets;
    WordShape fFound;
};

} // namespace platform
