/*
 * Bytes of old documents become UTF-16 here. The number of a font's set leads to a code page, and
 * an xVergoCharset for that page converts the bytes, by a table where each byte is a character.
 * Text in symbol fonts is different: its codes are kept from kFirstSymbolCode on, ReadSymbols()
 * replaces those that have an ordinary character, and AppendSymbols() gives the rest their own
 * font.
 */
#include "formats/xVergoCharset.h"

#include "Platform/text/FontFaces.h"
#include "Platform/text/Unicode.h"
#include "system/VIntlMgr.h"
#include "text/xVergoTextBuilder.h"

#include <algorithm>
#include <array>

int32_t GetFontCodePage(int32_t inFontCharset) {
    struct Row {
        int16_t charset, codePage;
    };
    static constexpr Row kRows[] = {
        {2, kSymbolCodePage}, {77, 10000}, {78, 10001}, {79, 10003}, {80, 10008}, {81, 10002}, {83, 10005}, {84, 10004},
        {85, 10006},          {86, 10081}, {87, 10021}, {88, 10029}, {89, 10007}, {128, 932},  {129, 949},  {130, 1361},
        {134, 936},           {136, 950},  {161, 1253}, {162, 1254}, {163, 1258}, {177, 1255}, {178, 1256}, {186, 1257},
        {204, 1251},          {222, 874},  {238, 1250}, {254, 437},  {255, 850}};
    const auto* row = std::ranges::find(kRows, inFontCharset, &Row::charset);
    // Numbers that are not listed, 0 among them, give kAnsiCodePage; 204 gives 1251.
    return row == std::end(kRows) ? kAnsiCodePage : row->codePage;
}

int32_t GetWesternCodePage(int32_t inDocument) {
    constexpr int32_t lastOfMacs = 10081, hebrew = 1255, arabic = 1256; // these use the fonts for their letters, too
    const bool isOfMac = inDocument >= kMacCodePage && inDocument <= lastOfMacs;
    // In these documents a font with the number 0 follows the document. In one of 1251 it doesn't,
    // and its bytes are read as 1252.
    const bool isForAll = isOfMac || inDocument == kUnicodeCodePage || inDocument == hebrew || inDocument == arabic;
    return isForAll ? kAnsiCodePage : kWesternCodePage;
}

// ---- Symbols ----

static bool IsSymbolCode(char16_t inChar) { return inChar >= 0xF020 && inChar <= 0xF0FF; }

// Most of Wingdings have no character that is quite the same: these are what lists and typing bring.
static constexpr std::array<char16_t, 256> kWingdings = [] {
    constexpr std::pair<uint8_t, char16_t> known[] = {{0x4A, u'☺'}, {0x4C, u'☹'}, {0x6C, u'●'}, {0x6E, u'■'},
                                                      {0x71, u'❑'}, {0x76, u'❖'}, {0xA7, u'▪'}, {0xA8, u'◻'},
                                                      {0xD8, u'➢'}, {0xE0, u'→'}, {0xF0, u'⇨'}, {0xFC, u'✓'}};
    std::array<char16_t, 256> symbols{};
    // A zero in this table means that there is no counterpart, so without this line spaces would
    // become codes.
    symbols[' '] = ' ';
    for (const auto& [code, character] : known) symbols[code] = character;
    return symbols;
}();

std::u16string ReadSymbols(std::u16string_view inText, std::u16string_view inFont) {
    const char16_t* symbols = inFont == u"Wingdings" ? kWingdings.data() : platform::SymbolsOf(inFont);
    std::u16string text(inText);
    for (char16_t& c : text) {
        // Codes from 0xF020 on exceed a byte as well, hence the second test. Both 0x6C and 0xF06C
        // are read as code 0x6C.
        const bool isText = c < ' ' || c > UINT8_MAX || c == kNoBreakSpace || c == kSoftHyphen;
        if (isText && !IsSymbolCode(c)) continue;
        const char16_t code = c & UINT8_MAX;
        // In Wingdings 0x6C becomes a black circle, while 0x41 has no counterpart and becomes
        // 0xF041. In a font without a table 0xF041 becomes the letter A, but a code that would
        // turn into a soft hyphen stays as it is.
        if (symbols)
            c = symbols[code] ? symbols[code] : char16_t(kFirstSymbolCode + code);
        else if (code != kSoftHyphen)
            c = code; // letters, as far as anyone can tell
    }
    return text;
}

char16_t GetBulletCharacter(char16_t inBullet) {
    // Bullets are codes of Zapf Dingbats, where this letter is a large disc; lists get the usual
    // small one. ReadSymbols() keeps the length, so there is a first character.
    return inBullet == 'l' ? u'\u2022' : ReadSymbols({&inBullet, 1}, u"Zapf Dingbats")[0];
}

void AppendSymbols(xVergoTextBuilder& ioText, std::u16string_view inText, const std::function<int32_t()>& inGetFont) {
    xVergoProperties& properties = ioText.format.properties;
    const int32_t around = properties.GetProperty(PROP_FONT);
    for (const char16_t c : inText) {
        // The font is asked for only at a symbol's code, so text without any never calls
        // inGetFont. Each character is appended by itself, as the next may need the other font.
        properties.SetProperty(PROP_FONT, IsSymbolCode(c) ? inGetFont() : around);
        ioText.Append({&c, 1});
    }
    properties.SetProperty(PROP_FONT, around);
}

// ---- Character sets ----

static bool IsMultiByte(int32_t inCodePage) {
    static constexpr int32_t kPages[] = {932, 936, 949, 950, 1361, 10001, 10002, 10003, 10008, 54936, 65001};
    // This one depends on the user's system and can't stand in the list.
    if (inCodePage == kAnsiCodePage) return oldpack::gIntl->GetConverterData().Win().IsTwoByte();
    return std::ranges::find(kPages, inCodePage) != std::end(kPages);
}

static std::u16string ConvertAnsi(std::string_view inBytes) {
    // There are at most as many characters as bytes; two-byte ones leave a rest, which is cut off
    // below.
    std::u16string text(inBytes.size(), u'\0');
    const auto* source = reinterpret_cast<const uint8_t*>(inBytes.data());
    char16_t* end = text.data();
    oldpack::gIntl->ConvertWinToUnicode(source, end, text.data() + text.size(), int32_t(inBytes.size()));
    text.resize(size_t(end - text.data()));
    return text;
}

xVergoCharset::xVergoCharset(int32_t inCodePage) : fCodePage(inCodePage), fIsMultiByte(IsMultiByte(inCodePage)) {
    for (size_t byte = 0; byte < fCharacters.size(); byte++) {
        const char c = char(byte);
        // Single bytes of a multi-byte set mean nothing alone, and Append() doesn't use the table
        // then. A byte that converts to nothing stands for itself.
        const std::u16string text = fIsMultiByte || byte < 0x80 ? std::u16string() : Convert({&c, 1});
        fCharacters[byte] = text.empty() ? char16_t(byte) : text[0];
    }
}

std::u16string xVergoCharset::Convert(std::string_view inBytes) const {
    // Only the constructor gets here with this set, one byte at a time: 0xB7 becomes 0xF0B7.
    if (fCodePage == kSymbolCodePage) return {char16_t(kFirstSymbolCode + uint8_t(inBytes[0]))};
    if (fCodePage != kAnsiCodePage)
        if (auto text = platform::FromCodePage(inBytes, fCodePage)) {
            const auto isPlain = [](char16_t c) { return c < 0x80 || c == u'\uFFFD'; };
            // The bytes of "caf" and 0xE9 are no valid UTF-8 and hold no other letter beyond
            // ASCII, so they are read as 1252, which gives "café". One valid letter of that kind
            // keeps the text as UTF-8.
            const bool isOther = fCodePage == kUnicodeCodePage && text->find(u'\uFFFD') != text->npos &&
                                 std::ranges::all_of(*text, isPlain); // with not one letter of that set
            return isOther ? *platform::FromCodePage(inBytes, kWesternCodePage) : std::move(*text);
        }
    return ConvertAnsi(inBytes);
}

void xVergoCharset::Append(std::string_view inBytes, std::u16string& ioText) const {
    // Nothing is carried over between calls, so all bytes of a character must come in the same
    // one.
    if (fIsMultiByte) {
        ioText += Convert(inBytes);
        return;
    }
    const size_t start = ioText.size();
    ioText.resize(start + inBytes.size());
    std::ranges::transform(inBytes, ioText.begin() + std::ptrdiff_t(start),
                           [this](char c) { return fCharacters[uint8_t(c)]; });
}
