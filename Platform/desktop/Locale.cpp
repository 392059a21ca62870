/*
 * Finds the user's locale in the environment, at the first call that needs it, and turns locale
 * names into language identifiers.
 */
#include "Platform/desktop/Locale.h"

#include <cstdlib>
#include <unicode/uloc.h>

namespace platform {

std::string LocaleFor(const char* inCategory) {
    // An empty variable counts as unset, and the next one is asked.
    for (const char* name : {"LC_ALL", inCategory, "LANG"}) {
        const char* value = std::getenv(name);
        if (value && *value) return value;
    }
    return {};
}

int32_t LanguageOfLocale(const std::string& inLocale) {
    const std::string name = inLocale.substr(0, inLocale.find_first_of(".@"));
    // Serbian has an identifier for each of its scripts, which the locale may leave open.
    if (name == "sr" || name.starts_with("sr_"))
        return inLocale.find("Latn") != inLocale.npos || inLocale.ends_with("@latin") ? 2074 : 3098;
    const auto identifier = int32_t(uloc_getLCID(name.c_str()));
    // A language without a country gets the default one: 7 for de becomes 0x407. An unknown locale
    // stays 0.
    return identifier && identifier < 0x400 ? identifier | 0x400 : identifier;
}

static std::string& Current() {
    static std::string locale = LocaleFor("LC_MESSAGES");
    return locale;
}

const std::string& UserLocale() { return Current(); }
void SetUserLocale(const std::string& inLocale) { Current() = inLocale; }

} // namespace platform
