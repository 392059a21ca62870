/*
 * Implements the spelling functions that plug-ins call, over one Speller for each dictionary in
 * use. OpenSession gives out a number, and the Spell_ functions find the session again by it. A
 * check reports the first wrong word from a place on; suggestions are made once and handed out in
 * portions that fit the result. The sessions and the user dictionary's path are shared by all
 * callers, and the path has to be set before the first session opens.
 */
#include "Host/spelling/Library.h"

#include "Host/spelling/Dictionaries.h"
#include "Host/spelling/Speller.h"
#include "Interface/QoSpelling.h"
#include "Platform/text/Unicode.h"

#include <fstream>
#include <memory>
#include <unicode/uchar.h>

namespace spelling {

// The order of the members matters: the speller is built from the dictionary's path, which must be
// there first.
struct Session {
    std::string dictionary;
    Speller speller{dictionary};
    std::vector<std::u16string> suggestions = {}; // those that are still to be told
};

// By number, from 1. A dictionary takes megabytes, and stays.
static std::vector<std::unique_ptr<Session>> gSessions;
static std::string gUserDictionary;

// Number 0 wraps round to the largest value and so fails the same test as a number that is too
// high.
static Session* FindSession(unsigned long number) {
    return number - 1 < gSessions.size() ? gSessions[number - 1].get() : nullptr;
}

int32_t OpenSession(int32_t language) {
    const std::string dictionary = FindDictionary(language);
    if (dictionary.empty()) return 0;
    // Sessions are matched by dictionary, not by language: two identifiers that lead to the same
    // files share a number, and with it ignored words and replacements.
    for (size_t i = 0; i < gSessions.size(); i++)
        if (gSessions[i]->dictionary == dictionary) return int32_t(i + 1);
    Speller& speller = gSessions.emplace_back(new Session{dictionary})->speller;
    // The file is read only when a session is made; later words reach it through Learn. A file
    // that doesn't exist yet gives no words.
    std::ifstream words(gUserDictionary);
    for (std::string word; std::getline(words, word);) speller.Accept(platform::ToUTF16(word));
    return int32_t(gSessions.size());
}

void SetUserDictionary(const std::string& path) { gUserDictionary = path; }

static bool Learn(std::string_view word) {
    std::ofstream words(gUserDictionary, std::ios::app);
    // The flush brings write errors out before the test, so a word that could not be stored isn't
    // accepted in any session either.
    words << word << '\n' << std::flush;
    if (!words) return false;
    // The user's words belong to no language, so every open session takes them.
    for (const auto& session : gSessions) session->speller.Accept(platform::ToUTF16(word));
    return true;
}

// ---- Checking ----

static void SetSuggestion(SRS& result, const std::string& suggestion) {
    result.count = 1;
    // copy answers how many bytes it wrote, at most one less than the array holds, so the closing
    // 0 has its place. A longer text is cut.
    result.suggestions[suggestion.copy(result.suggestions, sizeof result.suggestions - 1)] = 0;
}

// Alone, with the mark behind it ("etc."), or with that in front ("'tis").
static bool IsKnown(Speller& speller, std::u16string_view text, size_t start, size_t end) {
    // At the start of the text, start - 1 wraps to a huge place, which the comparison with the
    // size turns down.
    const auto isMark = [&](size_t place) { return place < text.size() && u_ispunct(text[place]); };
    return speller.IsRight(text.substr(start, end - start)) ||
           (isMark(end) && speller.IsRight(text.substr(start, end + 1 - start))) ||
           (isMark(start - 1) && speller.IsRight(text.substr(start - 1, end + 1 - start)));
}

// Where the language has no apostrophe, the parts of a name may be known.
static bool IsRight(Speller& speller, std::u16string_view text, size_t start, size_t end) {
    if (IsKnown(speller, text, start, end)) return true;
    if (speller.GetWordCharacters().HasApostrophe()) return false;
    // Tests each part between apostrophes, and the last one when i reaches the end: "O'Brien"
    // passes when both "O" and "Brien" are known.
    for (size_t i = start; i <= end; i++) {
        if (i < end && !IsApostrophe(text[i])) continue;
        if (!IsKnown(speller, text, start, i)) return false;
        start = i + 1;
    }
    return true;
}

static void FindWrongWord(Speller& speller, std::u16string_view text, size_t from, SRS& result) {
    result.status = kSpellAllRight;
    for (Words words(speller.GetWordCharacters(), text, from); words.Next();) {
        const std::u16string_view word = words.GetWord();
        // Looked up before the dictionary is asked, so that a correctly spelled word is replaced
        // too.
        const auto replacement = speller.replacements.find(word);
        const size_t start = words.GetStart();
        if (replacement == speller.replacements.end() && IsRight(speller, text, start, start + word.size())) continue;
        // Counted in UTF-16 units from the start of the whole text, not from the place where the
        // search began.
        result.offset = int32_t(start);
        result.length = int32_t(word.size());
        result.status = kSpellWrong;
        if (replacement == speller.replacements.end()) return;
        result.status = kSpellReplace;
        return SetSuggestion(result, replacement->second);
    }
}

// As many as the result holds.
static void TellSuggestions(std::vector<std::u16string>& suggestions, SRS& result) {
    result.status = suggestions.empty() ? kSpellNoSuggestions : kSpellWrong;
    result.count = 0;
    size_t told = 0;
    for (size_t end = 0; told < suggestions.size(); told++, result.count++) {
        const std::string suggestion = platform::ToUTF8(suggestions[told]);
        // The comparison leaves a byte for the closing 0. With 10 bytes, "abcd" takes 5 and
        // another "abcd" just fits (5 + 4 < 10), but "abcde" has to wait.
        if (end + suggestion.size() >= sizeof result.suggestions) break;
        end += suggestion.copy(result.suggestions + end, suggestion.size());
        result.suggestions[end++] = 0;
    }
    // What was told goes, so that the next call begins with the first one left; once the list is
    // empty, the status says that there are none.
    suggestions.erase(suggestions.begin(), suggestions.begin() + ptrdiff_t(told));
}

} // namespace spelling

// ---- The library's functions ----

using namespace spelling;

constexpr int32_t kDone = 0, kRefused = 1;

int32_t Spell_Check(unsigned long number, unsigned long mode, SIS* input, SRS* result) {
    Session* session = FindSession(number);
    if (!session || mode > kSpellSuggestFurther) return kRefused;
    const std::u16string_view text(input->text, size_t(input->length));
    if (mode == kSpellCheck) {
        FindWrongWord(session->speller, text, size_t(input->from), *result);
        return kDone;
    }
    // A new request drops what was left of the last one. kSpellSuggestFurther goes on with the
    // stored list and doesn't look at the text.
    if (mode == kSpellSuggest) session->suggestions = session->speller.Suggest(text);
    TellSuggestions(session->suggestions, *result);
    return kDone;
}

int32_t Spell_Add_User_Dictionary(unsigned long number, unsigned short dictionary, const unsigned char* word,
                                  const unsigned char* replacement) {
    Session* session = FindSession(number);
    if (!session) return kRefused;
    const std::string added(reinterpret_cast<const char*>(word));
    switch (dictionary) {
    // Holds for this session only and is written to no file, unlike a word for kUserDictionary.
    case kSpellIgnored: session->speller.Accept(platform::ToUTF16(added)); return kDone;
    case kSpellChanges:
        session->speller.replacements[platform::ToUTF16(added)] = reinterpret_cast<const char*>(replacement);
        return kDone;
    case kUserDictionary: return Learn(added) ? kDone : kRefused;
    default: return kRefused;
    }
}

int32_t Spell_Clear_User_Dictionary(unsigned long number, unsigned short dictionary) {
    Session* session = FindSession(number);
    // Only replacements can be cleared; Speller has no way to take back an accepted word.
    if (!session || dictionary != kSpellChanges) return kRefused;
    session->speller.replacements.clear();
    return kDone;
}
