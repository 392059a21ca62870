/*
 * Builds character sets from a description, each based on one that ICU publishes or one described
 * earlier. ReadEncodings goes through the lines: a set line copies its base and makes the copy
 * current, lines that begin with a code change the current set through ReadChanges and Replace,
 * and an encoding line pairs two sets. The order of lines matters, because an encoding copies its
 * sets as they are at that point.
 */
#include "CharacterSets.h"

#include <memory>
#include <sstream>
#include <stdexcept>
#include <unicode/ucnv.h>
#include <unicode/utf16.h>

// Clears the error as well, since ICU's functions do nothing when they are handed one that is set.
// Otherwise the first unassigned code would make the rest fail.
static bool Failed(UErrorCode& ioError) {
    const bool failed = U_FAILURE(ioError);
    ioError = U_ZERO_ERROR;
    return failed;
}

static CharacterSet PublishedSet(const std::string& inName) {
    UErrorCode error = U_ZERO_ERROR;
    const std::unique_ptr<UConverter, decltype(&ucnv_close)> converter(ucnv_open(inName.c_str(), &error), ucnv_close);
    if (Failed(error)) throw std::runtime_error("no character set is called " + inName);
    // Makes unassigned codes and characters fail in both directions; by default ICU would put
    // substitutes into the maps.
    ucnv_setToUCallBack(converter.get(), UCNV_TO_U_CALLBACK_STOP, nullptr, nullptr, nullptr, &error);
    ucnv_setFromUCallBack(converter.get(), UCNV_FROM_U_CALLBACK_STOP, nullptr, nullptr, nullptr, &error);

    CharacterSet set;
    const auto decode = [&](const std::string& bytes, uint16_t code) {
        char16_t character[4];
        const int32_t length =
            ucnv_toUChars(converter.get(), character, 4, bytes.data(), int32_t(bytes.size()), &error);
        const bool one = !Failed(error) && length == 1;
        if (one) set.characters[code] = character[0];
        return one;
    };
    for (int lead = 0x80; lead < 0x100; lead++) {
        // A byte that is a character by itself can't lead a pair. Otherwise it is tried with each
        // trail: 0x81 and 0x40 make the code 0x8140.
        if (decode({char(lead)}, uint16_t(lead))) continue;
        for (int trail = 0x40; trail < 0x100; trail++) decode({char(lead), char(trail)}, uint16_t(lead << 8 | trail));
    }
    // The way back is asked for separately, because several codes can stand for one character and
    // the converter prefers one of them.
    for (int character = 0x80; character < 0x10000; character++) {
        const char16_t unit = char16_t(character);
        char bytes[8];
        const int32_t length = U_IS_SURROGATE(unit) ? 0 : ucnv_fromUChars(converter.get(), bytes, 8, &unit, 1, &error);
        // Leaves out what the maps can't hold: codes of three bytes or more, and those that begin
        // with an ASCII byte. Surrogates arrive here with length 0.
        if (Failed(error) || length < 1 || length > 2 || uint8_t(bytes[0]) < 0x80) continue;
        set.codes[unit] = length == 1 ? uint8_t(bytes[0]) : uint16_t(uint8_t(bytes[0]) << 8 | uint8_t(bytes[1]));
    }
    return set;
}

static void Replace(CharacterSet& ioSet, uint16_t inCode, char16_t inCharacter, bool inReadOnly) {
    if (const auto old = ioSet.characters.find(inCode); old != ioSet.characters.end()) {
        const auto code = ioSet.codes.find(old->second);
        // Another code may be the one that is written for the old character, and then that link
        // must stay.
        if (code != ioSet.codes.end() && code->second == inCode) ioSet.codes.erase(code);
        ioSet.characters.erase(old);
    }
    if (!inCharacter) return;
    ioSet.characters[inCode] = inCharacter;
    // A code that is only read gets its character, but the character keeps the code it was written
    // with, if it had one.
    if (!inReadOnly && inCharacter >= 0x80) ioSet.codes[inCharacter] = inCode;
}

// The first word of a line that changes a set is a code; the others are as the description explains them.
static void ReadChanges(CharacterSet& ioSet, uint32_t inCode, std::istream& inLine) {
    const auto hex = [](const std::string& digits) { return char16_t(std::stoul(digits, nullptr, 16)); };
    for (std::string word; inLine >> word;) {
        if (word[0] == '-') {
            // A lone - removes one code, -3 removes three.
            for (int count = word.size() > 1 ? std::stoi(word.substr(1)) : 1; count > 0; count--)
                Replace(ioSet, uint16_t(inCode++), 0, false);
            continue;
        }
        const bool readOnly = word[0] == '~';
        if (readOnly) word.erase(0, 1);
        const size_t dash = word.find('-');
        // From code 80 on, the words 00C4-00C6 ~00A0 give 80 to 82 to the range, and 83 to 00A0
        // for reading only. The start of a range needs no cutting, as stoul stops at the dash.
        const char16_t last = hex(dash == word.npos ? word : word.substr(dash + 1));
        for (char16_t character = hex(word); character <= last; character++)
            Replace(ioSet, uint16_t(inCode++), character, readOnly);
    }
}

std::map<int, Encoding> ReadEncodings(std::istream& inDescription) {
    std::map<std::string, CharacterSet> sets;
    // Sets of the description come before published ones of the same name. A published set is read
    // once and kept.
    const auto find = [&](const std::string& name) -> const CharacterSet& {
        const auto found = sets.find(name);
        return found != sets.end() ? found->second : sets[name] = PublishedSet(name);
    };
    std::map<int, Encoding> encodings;
    CharacterSet* current = nullptr;
    for (std::string text; std::getline(inDescription, text);) {
        std::istringstream line(text);
        std::string word, name, second;
        if (!(line >> word) || word[0] == '#') continue;
        if (word == "set" && line >> name >> second) {
            const CharacterSet base = find(second);
            current = &(sets[name] = base);
        } else if (int number; word == "encoding" && line >> number >> name >> second) {
            encodings[number] = {find(name), find(second)};
        } else if (current && word.find_first_not_of("0123456789ABCDEF") == word.npos) {
            // Only capitals count as hexadecimal digits. A change before the first set line has
            // nothing to apply to and is refused below.
            ReadChanges(*current, uint32_t(std::stoul(word, nullptr, 16)), line);
        } else {
            throw std::runtime_error("not understood: " + text);
        }
    }
    return encodings;
}
