/*
 * Answers which font families fontconfig knows, and keeps the table that turns family names into
 * 16-bit numbers and back. The table is built on first use and starts with the families that
 * fontconfig puts behind "system-ui" and "sans-serif", so numbers 0 and 1 have names before anyone
 * asks. FontNumber appends names to it and FontName reads them by position, so a number stays good
 * because entries are never moved or removed.
 */
#include "Platform/text/Fonts.h"

#include "Platform/text/Fontconfig.h"
#include "Platform/text/Unicode.h"

#include <filesystem>
#include <map>

namespace platform {

// A font lists its family in several languages; the first one is its name.
static std::string FamilyIn(const FcPattern* inFont, const std::string& inLanguage) {
    // Family i and language i belong together. The first empty family ends the loop, and the
    // font's first name then serves for a language that it doesn't list.
    for (int i = 0;; i++) {
        const std::string family = PatternText(inFont, FC_FAMILY, i);
        if (family.empty()) return PatternText(inFont, FC_FAMILY);
        if (PatternText(inFont, FC_FAMILYLANG, i) == inLanguage) return family;
    }
}

static std::string UserLanguage() {
    const Owned<FcPattern> pattern(FcPatternCreate());
    FcDefaultSubstitute(pattern.get());
    const std::string language = PatternText(pattern.get(), FC_NAMELANG, 0);
    // Cuts "en-US" to "en"; without a hyphen, find gives npos and the tag stays whole.
    return language.substr(0, language.find('-'));
}

std::vector<FontFamily> InstalledFonts() {
    const Owned<FcPattern> all(FcPatternCreate());
    const Owned<FcObjectSet> properties(FcObjectSetBuild(FC_FAMILY, FC_FAMILYLANG, nullptr));
    const Owned<FcFontSet> fonts(FcFontList(nullptr, all.get(), properties.get()));
    const std::string language = UserLanguage();

    std::map<std::string, std::string> families;
    // The styles of a family come as fonts of their own. emplace keeps what the first of them gave
    // and ignores the rest.
    for (int i = 0; fonts && i < fonts->nfont; i++)
        families.emplace(PatternText(fonts->fonts[i], FC_FAMILY), FamilyIn(fonts->fonts[i], language));

    std::vector<FontFamily> answer;
    for (const auto& [name, displayName] : families)
        if (!name.empty()) answer.push_back({ToUTF16(name), ToUTF16(displayName)});
    return answer;
}

void ActivateApplicationFonts() {
    std::error_code error;
    // The link leads to the running program itself, so the working folder doesn't matter.
    const auto folder = std::filesystem::read_symlink("/proc/self/exe", error).parent_path() / "Fonts";
    if (!error && std::filesystem::is_directory(folder, error))
        FcConfigAppFontAddDir(nullptr, reinterpret_cast<const FcChar8*>(folder.c_str()));
}

// The family that stands behind a generic one on this machine.
static std::u16string FamilyBehind(const char* inGeneric) {
    const Owned<FcPattern> wanted(FcNameParse(reinterpret_cast<const FcChar8*>(inGeneric)));
    // FcFontMatch expects both substitutions to be done first; they bring in the user's
    // configuration and the defaults.
    FcConfigSubstitute(nullptr, wanted.get(), FcMatchPattern);
    FcDefaultSubstitute(wanted.get());
    FcResult result;
    const Owned<FcPattern> font(FcFontMatch(nullptr, wanted.get(), &result));
    return ToUTF16(font ? PatternText(font.get(), FC_FAMILY) : inGeneric);
}

namespace {
struct FontNumbers {
    // The places here are kSystemFont and kApplicationFont. These two names are not entered in
    // numbers, so asking for one of them by name gives it a further number.
    std::vector<std::u16string> names{FamilyBehind("system-ui"), FamilyBehind("sans-serif")};
    // std::less<> lets find take a view without making a string of it.
    std::map<std::u16string, int16_t, std::less<>> numbers;
};
} // namespace

static FontNumbers& Numbers() {
    static FontNumbers numbers;
    return numbers;
}

int16_t FontNumber(std::u16string_view inName) {
    FontNumbers& known = Numbers();
    const auto found = known.numbers.find(inName);
    if (found != known.numbers.end()) return found->second;
    // Numbers end at 32767. Once that is given away, new names share the application font, while
    // known ones still find their own number above.
    if (known.names.size() > INT16_MAX) return kApplicationFont;
    const auto number = int16_t(known.names.size());
    known.names.emplace_back(inName);
    known.numbers.emplace(inName, number);
    return number;
}

std::u16string FontName(int16_t inNumber) {
    const auto& names = Numbers().names;
    return inNumber >= 0 && size_t(inNumber) < names.size() ? names[size_t(inNumber)] : std::u16string();
}

} // namespace platform
