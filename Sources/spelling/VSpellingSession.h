// The spelling library that the host lends, at work in one language. It is asked for when a language is checked first,
// and stays for all documents.
#pragma once

#include "Interface/QoSpelling.h"
#include "core/VObject.h"

#include <string>
#include <string_view>
#include <unicode/uscript.h>
#include <vector>

namespace oldpack {

class VSpellingSession : public VObject {
public:
    static VSpellingSession& Get(int32_t inLanguage); // a Windows language identifier

    bool IsAvailable() const { return fCheck && fSession; } // there are a library and a dictionary

    // The first wrong word of a text from a place on; words in other scripts than the language's aren't wrong. False
    // when the library fails.
    bool Check(std::u16string_view inText, int32_t inFrom, SRS& outResult);
    std::vector<std::u16string> Suggest(std::u16string_view inWord); // the likeliest first

    // Words are ignored as long as the process lasts, and changed until that is forgotten. False when that can't be.
    bool Ignore(std::u16string_view inWord) { return Add(kSpellIgnored, inWord, nullptr); }
    bool ChangeAll(std::u16string_view inWord, const std::string& inReplacement) {
        return Add(kSpellChanges, inWord, inReplacement.c_str());
    }
    void ForgetChanges() {
        if (IsAvailable() && fClear) fClear(fSession, kSpellChanges);
    }
    bool Learn(std::u16string_view inWord) { return fUserDictionary && Add(fUserDictionary, inWord, nullptr); }

private:
    explicit VSpellingSession(int32_t inLanguage);
    void BindEntryPoints(void* inLibrary);
    bool IsInOtherScript(std::u16string_view inWord) const;
    bool Add(uint16_t inDictionary, std::u16string_view inWord, const char* inReplacement);

    decltype(&Spell_Check) fCheck = nullptr;
    decltype(&Spell_Add_User_Dictionary) fAdd = nullptr;
    decltype(&Spell_Clear_User_Dictionary) fClear = nullptr;
    std::vector<UScriptCode> fScripts; // of the language; none: not known
    uint32_t fSession = 0;
    uint16_t fUserDictionary = 0;
};

} // namespace oldpack
