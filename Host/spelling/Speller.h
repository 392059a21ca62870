// Checks the words of one language with a Hunspell dictionary. What it has seen once it knows at once.
#pragma once

#include "Host/spelling/Words.h"

#include <hunspell.hxx>
#include <map>
#include <string>
#include <unordered_map>
#include <vector>

namespace spelling {

class Speller {
public:
    explicit Speller(const std::string& dictionary); // its files' path, without .aff and .dic

    const WordCharacters& GetWordCharacters() const { return fCharacters; }
    bool IsRight(std::u16string_view word);
    std::vector<std::u16string> Suggest(std::u16string_view word); // the likeliest first
    void Accept(std::u16string_view word);                         // from now on

    // What the user wants put in place of a word, wherever it stands.
    std::map<std::u16string, std::string, std::less<>> replacements;

private:
    bool Check(std::u16string_view word);
    // Empty when the dictionary can't have it. Most have the straight apostrophe.
    std::string Encode(std::u16string_view word, char16_t apostrophe = kApostrophe) const;
    std::u16string Decode(const std::string& word) const;

    struct Hash {
        using is_transparent = void;
        size_t operator()(std::u16string_view word) const { return std::hash<std::u16string_view>()(word); }
    };

    Hunspell fHunspell;
    std::string fCharset;
    WordCharacters fCharacters;
    std::unordered_map<std::u16string, bool, Hash, std::equal_to<>> fSeen;
};

} // namespace spelling
