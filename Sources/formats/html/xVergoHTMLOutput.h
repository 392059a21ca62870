// HTML in the making: tags as they stand, and text, which is escaped and keeps its spaces.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

class xVergoHTMLOutput {
public:
    // For readers that know ASCII alone, other characters are written as references.
    explicit xVergoHTMLOutput(bool inIsASCII = false) : fIsASCII(inIsASCII) {}

    void WriteCode(std::string_view inCode) { fCode += inCode; }
    void WriteLine(std::string_view inCode) { (fCode += inCode) += "\r\n"; }
    void WriteString(std::u16string_view inText);
    void WriteSpaces(int32_t inCount); // that no reader squeezes
    void BeginLine() { fAfterSpace = true; }

    // Behind the name of an opening tag.
    void WriteAttribute(std::string_view inName, std::u16string_view inValue);
    void WriteNumberAttribute(std::string_view inName, int32_t inNumber);

    const std::string& GetCode() const { return fCode; }

private:
    void WriteEscapedChar(char16_t inChar);
    void WriteOthers(std::u16string_view inOthers); // than those of ASCII

    std::string fCode;
    bool fIsASCII;
    bool fAfterSpace = true; // where another one would be squeezed away
};

// What no address may have in it, and in a file's name what means something there.
std::u16string EscapeAddress(std::string_view inText, bool inIsWhole);
