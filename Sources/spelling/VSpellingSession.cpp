/*
 * Works the host's spelling library through function pointers that are looked up by name. Get
 * makes one session for each language on first use, and its constructor asks the host for the
 * library, the session and the user's dictionary. If that yields nothing the pointers stay null,
 * IsAvailable is false, and checks fail while suggestions come back empty. Check brings the
 * library's answers within the text and passes over words in foreign scripts before callers see
 * them.
 */
#include "spelling/VSpellingSession.h"

#include "Platform/text/Unicode.h"
#include "host/VEngine.h"

#include <algorithm>
#include <dlfcn.h>
#include <map>
#include <unicode/uloc.h>
#include <unicode/utf16.h>

namespace oldpack {

VSpellingSession& VSpellingSession::Get(int32_t inLanguage) {
    static std::map<int32_t, VSpellingSession> sessions;
    // A session that found no library is kept as well, so the host isn't asked again for that
    // language. Entries of a std::map don't move, so references handed out stay valid when others
    // are added.
    const auto found = sessions.find(inLanguage);
    return found != sessions.end() ? found->second
                                   : sessions.emplace(inLanguage, VSpellingSession(inLanguage)).first->second;
}

template <typename Function>
static void FindSymbolByName(void* inLibrary, const char* inName, Function& outFunction) {
    // dlsym gives null for a name that is missing, which is why the pointers are tested before
    // they are called.
    outFunction = reinterpret_cast<Function>(dlsym(inLibrary, inName));
}

void VSpellingSession::BindEntryPoints(void* inLibrary) {
    // These are mangled C++ names, which include the parameter types. They have to change along
    // with the declared signatures.
    FindSymbolByName(inLibrary, "_Z11Spell_CheckmmP3SISP3SRS", fCheck);
    FindSymbolByName(inLibrary, "_Z25Spell_Add_User_DictionarymtPKhS0_", fAdd);
    FindSymbolByName(inLibrary, "_Z27Spell_Clear_User_Dictionarymt", fClear);
}

static std::vector<UScriptCode> FindScripts(int32_t inLanguage) {
    char locale[ULOC_FULLNAME_CAPACITY] = {};
    UErrorCode error = U_ZERO_ERROR;
    uloc_getLocaleForLCID(uint32_t(inLanguage), locale, sizeof locale, &error);
    std::vector<UScriptCode> scripts(8);
    const int32_t count = uscript_getCode(locale, scripts.data(), int32_t(scripts.size()), &error);
    // An error from either ICU call, also one for more than 8 scripts, leaves the list empty,
    // which stands for unknown.
    scripts.resize(U_SUCCESS(error) ? size_t(count) : 0);
    return scripts;
}

VSpellingSession::VSpellingSession(int32_t inLanguage) {
    QoCallExBlock block;
    block.param3 = inLanguage;
    QoCallEx(kQoGetSpellingLibrary, &block);
    if (block.error || !block.pointer) return;
    fSession = uint32_t(block.param1);
    fUserDictionary = uint16_t(block.param2);
    fScripts = FindScripts(inLanguage);
    BindEntryPoints(block.pointer);
}

bool VSpellingSession::Check(std::u16string_view inText, int32_t inFrom, SRS& outResult) {
    SIS input{inText.data(), int32_t(inText.size()), inFrom};
    // Set beforehand, so that an empty text or a start at its end counts as all right without a
    // call to the library.
    outResult.status = kSpellAllRight;
    while (input.from < input.length) {
        if (!IsAvailable() || fCheck(fSession, kSpellCheck, &input, &outResult)) return false;
        // A word lies in the text and has letters, whatever the library says.
        outResult.offset = std::clamp(outResult.offset, input.from, input.length - 1);
        // A length of at least 1 makes each turn of the loop advance. In a text of 10, offset 12
        // with length 5 becomes offset 9 with length 1.
        outResult.length = std::clamp(outResult.length, 1, input.length - outResult.offset);
        const std::u16string_view word = inText.substr(size_t(outResult.offset), size_t(outResult.length));
        // Only words reported as wrong are excused for their script; a replacement is returned
        // whatever its script.
        if (outResult.status != kSpellWrong || !IsInOtherScript(word)) return true;
        outResult.status = kSpellAllRight;
        input.from = outResult.offset + outResult.length;
    }
    return IsAvailable();
}

// True if a word has characters of other scripts and none of the language's own. For English a
// Greek word passes, while one that mixes Greek and Latin letters doesn't. Digits and other common
// characters don't count, so a word of digits alone gives false, as does any word when the scripts
// are unknown.
bool VSpellingSession::IsInOtherScript(std::u16string_view inWord) const {
    bool hasOthers = false;
    for (size_t i = 0; i < inWord.size() && !fScripts.empty();) {
        UChar32 c;
        // Moves i past a whole character, two units for a surrogate pair, so the loop has no step
        // of its own.
        U16_NEXT(inWord, i, inWord.size(), c);
        UErrorCode error = U_ZERO_ERROR;
        const UScriptCode script = uscript_getScript(c, &error);
        if (std::ranges::find(fScripts, script) != fScripts.end()) return false;
        hasOthers = hasOthers || script > USCRIPT_INHERITED;
    }
    return hasOthers;
}

std::vector<std::u16string> VSpellingSession::Suggest(std::u16string_view inWord) {
    std::vector<std::u16string> suggestions;
    if (!IsAvailable()) return suggestions;
    SIS input{inWord.data(), int32_t(inWord.size())};
    SRS result;
    // The first call asks for suggestions and the later ones for more, until the library returns
    // an error or says there are none.
    for (uint32_t mode = kSpellSuggest; !fCheck(fSession, mode, &input, &result); mode = kSpellSuggestFurther) {
        if (result.status == kSpellNoSuggestions) break;
        // The suggestions lie one behind another, each ended by a zero. The view keeps the search
        // within the buffer even if the last zero is absent or the count is too high.
        std::string_view texts(result.suggestions, sizeof result.suggestions);
        for (int32_t i = 0; i < result.count && !texts.empty(); i++) {
            const std::string_view text = texts.substr(0, texts.find('\0'));
            suggestions.push_back(platform::ToUTF16(text));
            texts.remove_prefix(std::min(text.size() + 1, texts.size()));
        }
    }
    return suggestions;
}

bool VSpellingSession::Add(uint16_t inDictionary, std::u16string_view inWord, const char* inReplacement) {
    const auto bytes = [](const char* text) { return reinterpret_cast<const unsigned char*>(text); };
    // The converted word is a temporary that lives until the whole expression ends, so its bytes
    // last for the call.
    return IsAvailable() && fAdd &&
           fAdd(fSession, inDictionary, bytes(platform::ToUTF8(inWord).c_str()), bytes(inReplacement)) == 0;
}

} // namespace oldpack
