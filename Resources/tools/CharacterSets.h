// The character sets described in languages/CharacterSets.txt, in both directions.
#pragma once

#include <cstdint>
#include <istream>
#include <map>
#include <string>

// Codes are one byte, or two with the first one high. ASCII is not in the maps: it stands for itself.
struct CharacterSet {
    std::map<uint16_t, char16_t> characters;
    std::map<char16_t, uint16_t> codes;
};

struct Encoding {
    CharacterSet mac, windows;
};

// Throws std::runtime_error for a description that can't be understood.
std::map<int, Encoding> ReadEncodings(std::istream& inDescription);
