// Writes the resources that hold what the library knows of characters and languages: conversion tables, case tables,
// word characters, and scripts and keyboards by language.
//
//     language-tables CHARACTER-SETS RESOURCE-BASE OUTPUT
#include "CharacterSets.h"
#include "Platform/files/Resources.h"
#include "core/VTypes.h"
#include "system/VLanguageTables.h"

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <functional>
#include <memory>
#include <stdexcept>
#include <unicode/normalizer2.h>
#include <unicode/uchar.h>
#include <unicode/unistr.h>
#include <unicode/uscript.h>

using namespace oldpack;

// Every Put function adds to this one map, and main writes it out once at the end. The output file
// is opened only after all tables are built, so a failure before that leaves an older output as it
// was.
static platform::ResourceMap gResources;

// The number is cut to 16 bits without a check, so inID has to fit int16_t.
static void PutResource(VCode inType, int32_t inID, std::string inData) {
    gResources.Put({inType, int16_t(inID), 0, {}, std::move(inData)});
}

// High byte first, whatever the machine; only the low 16 bits go in. AppendLong relies on this
// when it passes its whole value for the lower half.
static void AppendWord(std::string& ioData, int32_t inValue) { ioData += {char(inValue >> 8), char(inValue)}; }

static void AppendLong(std::string& ioData, int32_t inValue) {
    AppendWord(ioData, inValue >> 16);
    AppendWord(ioData, inValue);
}

// A code as its bytes, filled up with 0 to an even length.
static void AppendCode(std::string& ioData, uint16_t inCode) {
    // 0x41 becomes the bytes 41 00, and 0x8140 becomes 81 40.
    AppendWord(ioData, inCode > 0xFF ? inCode : inCode << 8);
}

// Ranges of characters, each followed by what the function appends for every character of it.
static std::string Ranges(const std::function<bool(char16_t)>& inIsMember,
                          const std::function<void(std::string&, char16_t)>& inAppend) {
    // The members a to c give the words 1, 0x61, 0x63 and then three entries. With entries of
    // equal size, that of a character is found at its distance from the first of its range.
    std::string ranges;
    int32_t count = 0;
    // The counter is wider than char16_t, which would wrap to 0 after 0xFFFF and never end the
    // loop.
    for (int32_t first = 0; first < 0x10000; first++) {
        if (!inIsMember(char16_t(first))) continue;
        int32_t last = first;
        while (last < 0xFFFF && inIsMember(char16_t(last + 1))) last++;
        AppendWord(ranges, first);
        AppendWord(ranges, last);
        for (int32_t character = first; character <= last; character++) inAppend(ranges, char16_t(character));
        first = last;
        count++;
    }
    // The count goes in front but is known only after the loop, so the ranges are gathered apart
    // from it.
    std::string data;
    AppendWord(data, count);
    return data + ranges;
}

static std::string ToUnicodeTable(const CharacterSet& inSet) {
    // The last key is the highest code, so one look tells whether any code has two bytes. An empty
    // set counts as one of single bytes.
    const bool twoByte = !inSet.characters.empty() && inSet.characters.rbegin()->first > 0xFF;
    std::string data;
    AppendWord(data, twoByte ? 2 : 1);
    if (!twoByte) {
        // The table is indexed by code: 256 words, with 0 where the set has no character. Codes
        // below 0x80 stand for themselves whatever the set says.
        for (int32_t code = 0; code < 0x100; code++) {
            const auto found = inSet.characters.find(uint16_t(code));
            AppendWord(data, code < 0x80 ? code : found == inSet.characters.end() ? 0 : found->second);
        }
        return data;
    }
    std::string entries;
    // Shifting the single bytes puts 0xA1 as 0xA100 behind 0x8140, in the order of their first
    // bytes; as plain numbers it would come first.
    std::vector<std::pair<uint16_t, char16_t>> sorted; // by their bytes
    for (const auto& [code, character] : inSet.characters)
        sorted.emplace_back(code > 0xFF ? code : uint16_t(code << 8), character);
    std::sort(sorted.begin(), sorted.end());
    AppendWord(data, int32_t(sorted.size()));
    for (const auto& [key, character] : sorted) {
        AppendWord(data, character);
        AppendWord(data, key);
    }
    return data;
}

static std::string FromUnicodeTable(const CharacterSet& inSet) {
    const bool twoByte =
        std::any_of(inSet.codes.begin(), inSet.codes.end(), [](const auto& c) { return c.second > 0xFF; });
    std::string data;
    // This word tells the widest code in the set. The entries have two bytes either way, since
    // AppendCode fills up the short ones.
    AppendWord(data, twoByte ? 2 : 1);
    return data + Ranges([&](char16_t c) { return inSet.codes.contains(c); },
                         [&](std::string& ranges, char16_t c) { AppendCode(ranges, inSet.codes.at(c)); });
}

static void PutConversionTables(const char* inDescription) {
    std::ifstream description(inDescription);
    if (!description) throw std::runtime_error(std::string("can't read ") + inDescription);
    // The number of the encoding becomes the resource number of all four tables, which differ only
    // in type.
    for (const auto& [number, encoding] : ReadEncodings(description)) {
        PutResource("macu"_code, number, ToUnicodeTable(encoding.mac));
        PutResource("umac"_code, number, FromUnicodeTable(encoding.mac));
        PutResource("winu"_code, number, ToUnicodeTable(encoding.windows));
        PutResource("uwin"_code, number, FromUnicodeTable(encoding.windows));
    }
}

using CaseMap = std::function<char16_t(char16_t)>;

// These ICU functions map one character to one, so ß, whose capital form is two letters, stays as
// it is.
static char16_t Upper(char16_t inChar) { return char16_t(u_toupper(inChar)); }
static char16_t Lower(char16_t inChar) { return char16_t(u_tolower(inChar)); }

// Turkish and Azerbaijani have an i with a dot and one without, each with its capital.
static char16_t TurkicUpper(char16_t inChar) { return inChar == u'i' ? u'İ' : Upper(inChar); }
// ı needs no case in TurkicUpper, because the general rule already makes it I.
static char16_t TurkicLower(char16_t inChar) { return inChar == u'I' ? u'ı' : inChar == u'İ' ? u'i' : Lower(inChar); }

// Marks are accents in the Latin and the Greek script only; elsewhere they make other letters.
static char16_t WithoutAccent(char16_t inChar) {
    UErrorCode error = U_ZERO_ERROR;
    const UScriptCode script = uscript_getScript(inChar, &error);
    if (script != USCRIPT_LATIN && script != USCRIPT_GREEK) return inChar;
    icu::UnicodeString parts;
    // The decomposition is the full one, so ế comes apart into e and two marks, and the first part
    // is the bare letter. A character without a decomposition comes back unchanged, and й was
    // returned above although it has one.
    return icu::Normalizer2::getNFDInstance(error)->getDecomposition(inChar, parts) ? parts[0] : inChar;
}

// A table lists only the characters that its map changes; one that is missing stands for itself.
static void PutCaseTables(int32_t inLanguage, const CaseMap& inLower, const CaseMap& inUpper) {
    const auto put = [&](VCode type, const CaseMap& map) {
        PutResource(type, inLanguage,
                    Ranges([&](char16_t c) { return map(c) != c; },
                           [&](std::string& ranges, char16_t c) { AppendWord(ranges, map(c)); }));
    };
    put("lwrn"_code, inLower);
    put("uprn"_code, inUpper);
    // Case comes first, then the accent: É becomes é and then e. é itself is missing from the
    // plain lower table but stands in this one as e.
    put("lwra"_code, [&](char16_t c) { return WithoutAccent(inLower(c)); });
    put("upra"_code, [&](char16_t c) { return WithoutAccent(inUpper(c)); });
}

// An apostrophe belongs to the word that it stands in, and no half of a pair ends a word.
static bool IsWordCharacter(char16_t inChar) {
    // These are punctuation and format characters, which the categories below leave out.
    static constexpr std::u16string_view kJoiners = u"'\u2019\u00AD\u200C\u200D";
    return U_MASK(u_charType(inChar)) & (U_GC_L_MASK | U_GC_M_MASK | U_GC_N_MASK | U_GC_CS_MASK) ||
           kJoiners.find(inChar) != kJoiners.npos;
}

static void PutWordCharacters(int32_t inResourceBase) {
    // One bit for each character, lowest bit first: A, 0x41, is bit 1 of byte 8.
    std::string bits(0x10000 / 8, '\0');
    for (int32_t c = 0; c < 0x10000; c++)
        if (IsWordCharacter(char16_t(c))) bits[size_t(c >> 3)] |= char(1 << (c & 7));
    PutResource("UchA"_code, inResourceBase, bits);
}

// Every language that has an encoding or a keyboard. Of a script's languages the one that stands for it comes first.
static void PutLanguages() {
    // The order here is the order in the resource. Since add skips what is already listed, these
    // two keep their place at the front even if the tables below name them again.
    std::vector<int32_t> languages = {1033, 1049};
    const auto add = [&](int32_t language) {
        if (std::find(languages.begin(), languages.end(), language) == languages.end()) languages.push_back(language);
    };
    for (const VLanguageEncoding& row : kLanguageEncodings) add(row.language);
    for (const VBuiltInKeyboard& row : kBuiltInKeyboards) add(row.language);

    std::string data;
    AppendWord(data, int32_t(languages.size()));
    for (int32_t language : languages) {
        const auto keyboard = std::find_if(std::begin(kBuiltInKeyboards), std::end(kBuiltInKeyboards),
                                           [&](const VBuiltInKeyboard& row) { return row.language == language; });
        const int32_t number = keyboard == std::end(kBuiltInKeyboards) ? 0 : keyboard->number;
        // A record has 22 bytes: the language as a long, three words and 12 bytes of 0. A language
        // without a built-in keyboard has keyboard number 0.
        AppendLong(data, language);
        AppendWord(data, kMacEncodings[EncodingOfLanguage(language)].script);
        AppendWord(data, 0);
        AppendWord(data, number);
        data.append(12, '\0');
    }
    PutResource("XDLC"_code, 128, data);
}

// The handler covers the whole body, so an argument that std::stoi refuses also ends in a message
// and exit code 1.
int main(int argc, char** argv) try {
    if (argc != 4) throw std::runtime_error("usage: language-tables CHARACTER-SETS RESOURCE-BASE OUTPUT");
    PutConversionTables(argv[1]);
    PutCaseTables(0, Lower, Upper);
    for (int32_t turkic : {1055, 1068}) PutCaseTables(turkic, TurkicLower, TurkicUpper);
    PutWordCharacters(std::stoi(argv[2]));
    PutLanguages();
    std::ofstream output(argv[3], std::ios::binary);
    output << gResources.Write();
    // The destructor would hide a failed write, so the stream is flushed and tested here. A file
    // that could not be opened shows up here too.
    if (!output.flush()) throw std::runtime_error(std::string("can't write ") + argv[3]);
    return 0;
} catch (const std::exception& error) {
    std::fprintf(stderr, "language-tables: %s\n", error.what());
    return 1;
}
