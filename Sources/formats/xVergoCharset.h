// The character sets of text that has one for each font, as RTF and old Word documents do; each a Windows code page.
#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

class xVergoTextBuilder;

constexpr int32_t kAnsiCodePage = 0; // of the user's language
constexpr int32_t kSymbolCodePage = 42, kWesternCodePage = 1252, kMacCodePage = 10000, kUnicodeCodePage = 65001;

// For the number that a font table has for a font's set; kAnsiCodePage for fonts that have the set of the document.
int32_t GetFontCodePage(int32_t inFontCharset);
int32_t GetWesternCodePage(int32_t inDocument); // of those with the number 0, in documents of that set

// Text in a font for symbols has codes of that font, most of them counted from here. This is what they stand for in any
// font. What only their own can show stays a code.
constexpr char16_t kFirstSymbolCode = 0xF000;
std::u16string ReadSymbols(std::u16string_view inText, std::u16string_view inFont);
char16_t GetBulletCharacter(char16_t inBullet); // what other programs have in place of a paragraph's bullet

// Text that was read so: codes in their font, whose number is asked for then, and all else in that of the text around.
void AppendSymbols(xVergoTextBuilder& ioText, std::u16string_view inText, const std::function<int32_t()>& inGetFont);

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
