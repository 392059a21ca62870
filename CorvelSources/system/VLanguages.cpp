/*
 * Leads from language numbers to scripts, keyboard layouts, Mac languages and text encodings, and
 * works out the language of the user. Scripts and layouts are read from the XDLC resource 128 at
 * each question; the other answers come from built-in tables. ResolveLanguage is the way in for
 * callers without a definite language, and falls back on SystemLanguage.
 */
#include "system/VLanguages.h"

#include "system/VLanguageTables.h"

#include "Platform/Bytes.h"
#include "Platform/desktop/Locale.h"
#include "Platform/files/Resources.h"

#include <algorithm>
#include <optional>
#include <strings.h>

namespace oldpack {

// The first file of the chain that has the resource wins. The span borrows the resource's own
// bytes, so it must not outlive them; it is empty if nothing is found.
std::span<const uint8_t> FindLanguageResource(VCode inType, int32_t inID) {
    for (platform::ResourceFileRef file : platform::ResourceChain(platform::CurrentResourceFile()))
        if (const platform::Resource* found = platform::ResourcesOf(file)->Find(inType, int16_t(inID)))
            return {reinterpret_cast<const uint8_t*>(found->data.data()), found->data.size()};
    return {};
}

struct LanguageEntry {
    int32_t language;
    int16_t script; // -1: none
    int16_t layoutNumber;
};

// The table is a two-byte count and then entries of 22 bytes, with the language at 0, the script
// at 4 and the layout at 8.
template <typename Predicate>
static std::optional<LanguageEntry> FindEntry(Predicate inMatches) {
    constexpr size_t kEntrySize = 22;
    const std::span<const uint8_t> table = FindLanguageResource("XDLC"_code, 128);
    if (table.size() < 2) return std::nullopt;
    // The count is held to what the data can contain: 46 bytes have room for (46 - 2) / 22 = 2
    // entries, even if the count says 5.
    const size_t count = std::min<size_t>(platform::GetU16(&table[0]), (table.size() - 2) / kEntrySize);
    for (size_t i = 0; i < count; i++) {
        const uint8_t* bytes = &table[2 + i * kEntrySize];
        const LanguageEntry entry{platform::GetI32(bytes), platform::GetI16(bytes + 4), platform::GetI16(bytes + 8)};
        if (inMatches(entry)) return entry;
    }
    return std::nullopt;
}

static std::optional<LanguageEntry> FindLanguage(int32_t inLanguage) {
    return FindEntry([&](const LanguageEntry& entry) { return entry.language == inLanguage && entry.script != -1; });
}

// outScript is not written on failure, so a caller sets its default beforehand, as SystemScript
// does.
bool ScriptForLanguage(int32_t inLanguage, int16_t& outScript) {
    auto entry = FindLanguage(inLanguage);
    if (!entry) entry = FindLanguage(DefaultCountry(inLanguage));
    if (entry) outScript = entry->script;
    return entry.has_value();
}

int32_t LanguageForScript(int16_t inScript) {
    const auto entry = FindEntry([&](const LanguageEntry& candidate) { return candidate.script == inScript; });
    return entry ? DefaultCountry(entry->language) : kNoLanguage;
}

// Unlike ScriptForLanguage, this does not try the default country.
bool KeyboardForLanguage(int32_t inLanguage, int16_t& outLayoutNumber) {
    const auto entry = FindLanguage(inLanguage);
    if (entry) outLayoutNumber = entry->layoutNumber;
    return entry.has_value();
}

int16_t MacLanguageForLanguage(int32_t inLanguage) {
    const int32_t known = ResolveLanguage(inLanguage);
    // The whole table is searched for the exact language before its default country gets a turn.
    for (int32_t language : {known, DefaultCountry(known)})
        for (const VMacLanguage& row : kMacLanguages)
            if (row.language == language) return row.macLanguage;
    return kNoMacLanguage;
}

// The encoding serves as an index, so kMacEncodings must stay in the order of those values.
int32_t TextEncodingForLanguage(int32_t inLanguage) {
    return kMacEncodings[EncodingOfLanguage(inLanguage)].textEncoding;
}

// A locale may also be an English name ("german").
static int32_t UserLanguage() {
    const std::string& locale = platform::UserLocale();
    const int32_t language = platform::LanguageOfLocale(locale);
    return language ? language : platform::LanguageOfLocale(std::string(ISOCodeForLanguageName(locale)));
}

int32_t SystemLanguage() {
    const int32_t user = UserLanguage();
    // Zero must not be passed on: MacLanguageForLanguage would resolve it through SystemLanguage
    // and the two would call each other without end.
    const int16_t macLanguage = user ? MacLanguageForLanguage(user) : kNoMacLanguage;
    for (const VMacLanguage& row : kMacLanguages)
        if (row.macLanguage == macLanguage) return user == 2074 ? user : row.language; // Serbian keeps its script
    return 1033;
}

int32_t ResolveLanguage(int32_t inLanguage) { return inLanguage > 0 ? inLanguage : SystemLanguage(); }

int16_t SystemScript() {
    int16_t script = 0;
    ScriptForLanguage(SystemLanguage(), script);
    return script;
}

std::string_view ISOCodeForLanguageName(std::string_view inName) {
    // strcasecmp needs a closing zero, which a string_view does not promise; hence the copy.
    const std::string name(inName);
    for (const VLanguageName& row : kLanguageNames)
        if (strcasecmp(row.name, name.c_str()) == 0) return row.isoCode;
    return {};
}

} // namespace oldpack
