// RTF in the making: groups, control words and text. Text is escaped, and kept apart from the word before it.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

class xVergoRTFOutput {
public:
    void OpenGroup() { Mark('{'); }
    void OpenGroup(std::string_view inWord) {
        OpenGroup();
        WriteControlWord(inWord);
    }
    void CloseGroup() { Mark('}'); }

    void WriteControlWord(std::string_view inWord); // "*\" begins one that readers need not know
    void WriteControlWordNumber(std::string_view inWord, int32_t inNumber);
    void WriteLength(std::string_view inWord, int32_t inPoints);
    void WriteSymbol(char inChar); // a control word that is one character

    void WriteString(std::u16string_view inText); // returns end paragraphs
    void WriteCode(std::string_view inCode);      // RTF as it stands
    void WriteCode(std::u16string_view inCode);   // which may end with a word
    void WriteByte(uint8_t inByte);               // a character, by its code
    void WriteHexData(std::span<const uint8_t> inBytes);

    void InsertControlWord(size_t inAt, std::string_view inWord) { // behind another one
        fCode.insert(inAt, "\\" + std::string(inWord));
    }

    // Writes a part once more.
    size_t GetSize() const { return fCode.size(); }
    void Repeat(size_t inFrom, size_t inTo);

    const std::string& GetCode() const { return fCode; }

private:
    void Mark(char inBrace) {
        fCode += inBrace;
        fAfterWord = false;
    }
    void EndWord(char16_t inNext);
    void WriteChar(char16_t inChar);

    std::string fCode;
    bool fAfterWord = false; // text must not be taken for a part of it
};
