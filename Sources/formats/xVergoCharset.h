// The character sets of text that has one for each font, as RTF and old Word documents do; each a Windows code page.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

constexpr int32_t kAnsiCodePage = 0; // of the user's language
constexpr int32_t kSymbolCodePage = 42, kMacCodePage = 10000;

// For the number that a font table has for a font's set; kAnsiCodePage for fonts that have the set of the document.
int32_t GetFontCodePage(int32_t inFontCharset);

// In a font for symbols, characters have the numbers of their bytes. Some programs count them from U+F000.
constexpr char16_t GetSymbolCode(char16_t inChar) {
    return inChar >= 0xF020 && inChar <= 0xF0FF ? char16_t(inChar & 0xFF) : inChar;
}

class xVergoCharset {
public:
    explicit xVergoCharset(int32_t inCodePage); // one that is not known is taken for kAnsiCodePage

    void Append(std::string_view inBytes, std::u16string& ioText) const;

private:
    std::u16string Convert(std::string_view inBytes) const;

    int32_t fCodePage;
    bool fIsMultiByte;
    std::array<char16_t, 256> fCharacters{}; // by their bytes, in a set of single ones
};
