/*
 * Maps a Windows language identifier to the path of a Hunspell dictionary on this machine.
 * FindDictionary has ICU turn the identifier into a locale, adds the user's own country where that
 * applies, and goes through the folders in order. The first folder with any dictionary of the
 * language wins, even if a later one has a closer country.
 */
#include "Host/spelling/Dictionaries.h"

#include "Platform/desktop/Locale.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <set>
#include <unicode/uloc.h>
#include <vector>

namespace spelling {

namespace fs = std::filesystem;

// As Hunspell itself looks for them.
static std::vector<fs::path> GetFolders() {
    std::vector<fs::path> folders;
    const char* own = std::getenv("DICPATH");
    for (std::string rest = own ? own : ""; !rest.empty();) {
        // The last part has no colon behind it, so its end is the size, and erase stops there.
        // Empty parts are skipped: "a::b" gives a and b.
        const size_t end = std::min(rest.find(':'), rest.size());
        if (end) folders.emplace_back(rest.substr(0, end));
        rest.erase(0, end + 1);
    }
    folders.insert(folders.end(), {"/usr/share/hunspell", "/usr/share/myspell", "/usr/share/myspell/dicts"});
    return folders;
}

// The user's country, when he writes that language.
static std::string FindOwnCountry(int32_t language, const std::string& code) {
    constexpr int32_t ofAllCountries[] = {1033, 1031, 2070, 3082, 1053}; // what a document has in any of them
    const std::string& user = platform::UserLocale();
    // With identifier 1031, code "de" and the user's locale "de_AT.UTF-8", the result is "de_AT".
    const bool isOwn = std::ranges::count(ofAllCountries, language) && user.starts_with(code + "_");
    return isOwn ? user.substr(0, user.find_first_of(".@")) : "";
}

static std::string FindIn(const fs::path& folder, const std::string& own, const std::string& country,
                          const std::string& language) {
    std::error_code error;
    std::set<std::string> names; // in their order, so that the choice is the same each time
    // A folder that is missing or can't be read sets the error and counts as empty, without an
    // exception. A name needs both of its files.
    for (fs::directory_iterator files(folder, error), end; !error && files != end; files.increment(error))
        if (files->path().extension() == ".aff" && fs::exists(fs::path(files->path()).replace_extension(".dic"), error))
            names.insert(files->path().stem());
    for (const std::string& name : {own, country, language})
        if (names.contains(name)) return folder / name;
    // The first name not below "de_" is the first country of that language, if there is one: de_AT
    // comes before de_CH.
    const auto other = names.lower_bound(language + "_");
    return other != names.end() && other->starts_with(language + "_") ? folder / *other : "";
}

std::string FindDictionary(int32_t language) {
    char name[64] = {};
    UErrorCode error = U_ZERO_ERROR;
    uloc_getLocaleForLCID(uint32_t(language), name, sizeof name, &error);
    if (U_FAILURE(error)) return {};
    char code[16] = {};
    uloc_getLanguage(name, code, sizeof code, &error);
    if (!*code) return {};
    const std::string own = FindOwnCountry(language, code);
    // Countries alone tell dictionaries apart, but for Serbian.
    for (const fs::path& folder : GetFolders())
        if (std::string found = FindIn(folder, own, name, code); !found.empty()) return found;
    return {};
}

} // namespace spelling
