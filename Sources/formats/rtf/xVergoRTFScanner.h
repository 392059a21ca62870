// Takes RTF apart: braces, control words with their numbers, and the text between them. Line ends and other control
// characters mean nothing and are passed over.
#pragma once

#include <cstdint>
#include <string_view>

class xVergoRTFScanner {
public:
    explicit xVergoRTFScanner(std::string_view inData) : fData(inData) {}

    enum Kind : uint8_t { kEnd, kText, kWord, kOpen, kClose };
    Kind Next();

    // Bytes of text, or the name of a word. Control symbols are words of one character.
    std::string_view GetText() const { return fText; }
    bool HasNumber() const { return fHasNumber; }
    int32_t GetNumber() const { return fNumber; }

    size_t GetPosition() const { return fPosition; }
    int32_t GetDepth() const { return fDepth; } // of the groups that are open

    // What follows some words.
    int32_t TakeHexByte();                       // -1: no two digits
    std::string_view TakeBytes(int32_t inCount); // as many as there are
    void SkipGroup();                            // what is left of it, but for the brace that closes it

    // The brace that closed a group comes again.
    void PutBackBrace() { fPosition--, fDepth++; }

private:
    void ReadControlWord();
    void ReadNumber();

    std::string_view fData, fText;
    size_t fPosition = 0;
    int32_t fDepth = 0, fNumber = 0;
    bool fHasNumber = false;
};
