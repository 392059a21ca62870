// Finds the words of a text, as spelling dictionaries take them: letters with their accents, an apostrophe between
// them, and what else the language counts to words, from the first letter or digit to the last. Paths and addresses of
// pages and mail hold none.
#pragma once

#include <bitset>
#include <string_view>

namespace spelling {

constexpr char16_t kApostrophe = '\'', kCurlyApostrophe = 0x2019;
constexpr bool IsApostrophe(char16_t c) { return c == kApostrophe || c == kCurlyApostrophe; }

class WordCharacters {
public:
    explicit WordCharacters(std::u16string_view others); // the language's own, beside letters

    bool Has(char16_t c) const { return fCharacters[c]; }
    bool HasApostrophe() const { return fHasApostrophe; }

private:
    std::bitset<0x10000> fCharacters;
    bool fHasApostrophe;
};

class Words {
public:
    // Those from a place on, which is the text's start or the end of a word.
    Words(const WordCharacters& characters, std::u16string_view text, size_t from = 0);

    bool Next(); // false when no word is left
    size_t GetStart() const { return fStart; }
    std::u16string_view GetWord() const { return fText.substr(fStart, fEnd - fStart); }

private:
    bool Has(size_t position) const { return position < fText.size() && fCharacters.Has(fText[position]); }
    bool IsWord(size_t position) const {
        return Has(position) || (Has(position + 1) && IsApostrophe(fText[position]) && Has(position - 1));
    }
    size_t FindPieceEnd(size_t position) const;
    bool IsAddress();

    const WordCharacters& fCharacters;
    std::u16string_view fText;
    size_t fStart = 0, fEnd = 0;
    size_t fPieceEnd = 0; // up to here it is known that there is no address
};

} // namespace spelling
