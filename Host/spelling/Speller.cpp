/*
 * Puts a Hunspell dictionary behind UTF-16 words. Encode brings a word into the dictionary's
 * character set, and Decode brings suggestions back. IsRight remembers each answer of Check, and
 * Accept has to drop these answers because a new word can change them.
 */
#include "Host/spelling/Speller.h"

#include "Platform/text/Unicode.h"

#include <algorithm>

namespace spelling {

constexpr size_t kMostSeen = 100000;

// The members depend on each other in the order of their declaration: Decode needs fCharset, and
// that needs the loaded dictionary.
Speller::Speller(const std::string& dictionary)
    : fHunspell((dictionary + ".aff").c_str(), (dictionary + ".dic").c_str()), fCharset(fHunspell.get_dict_encoding()),
      fCharacters(Decode(fHunspell.get_wordchars_cpp())) {}

std::string Speller::Encode(std::u16string_view word, char16_t apostrophe) const {
    constexpr char16_t softHyphen = 0xAD;
    std::u16string text(word);
    // Soft hyphens only mark where a word may break, so they must not make it unknown.
    std::erase(text, softHyphen);
    std::ranges::replace_if(text, IsApostrophe, apostrophe);
    if (fCharset == "UTF-8") return platform::ToUTF8(text);
    // A character that the set lacks makes the whole word empty; Check then calls it unknown, and
    // Suggest and Accept leave it alone.
    return platform::ToCharset(text, fCharset).value_or("");
}

std::u16string Speller::Decode(const std::string& word) const {
    return fCharset == "UTF-8" ? platform::ToUTF16(word) : platform::FromCharset(word, fCharset).value_or(u"");
}

bool Speller::Check(std::u16string_view word) {
    const auto isKnown = [&](char16_t apostrophe) {
        const std::string encoded = Encode(word, apostrophe);
        return !encoded.empty() && fHunspell.spell(encoded);
    };
    // The second try, with the curly form, is for dictionaries that list their words so; without
    // an apostrophe it would repeat the first.
    return isKnown(kApostrophe) || (std::ranges::any_of(word, IsApostrophe) && isKnown(kCurlyApostrophe));
}

bool Speller::IsRight(std::u16string_view word) {
    if (const auto seen = fSeen.find(word); seen != fSeen.end()) return seen->second;
    // Bounds the memory by starting over, not by dropping single words.
    if (fSeen.size() >= kMostSeen) fSeen.clear();
    return fSeen.emplace(word, Check(word)).first->second;
}

std::vector<std::u16string> Speller::Suggest(std::u16string_view word) {
    std::vector<std::u16string> suggestions;
    const std::string encoded = Encode(word);
    if (encoded.empty()) return suggestions;
    const bool isCurly = word.find(kCurlyApostrophe) != word.npos;
    for (const std::string& suggestion : fHunspell.suggest(encoded)) {
        std::u16string& text = suggestions.emplace_back(Decode(suggestion));
        // Encode made the apostrophe straight, so suggestions get back the form that the text
        // uses.
        if (isCurly) std::ranges::replace(text, kApostrophe, kCurlyApostrophe);
    }
    return suggestions;
}

void Speller::Accept(std::u16string_view word) {
    if (const std::string encoded = Encode(word); !encoded.empty()) fHunspell.add(encoded);
    fSeen.clear();
}

} // namespace spelling
