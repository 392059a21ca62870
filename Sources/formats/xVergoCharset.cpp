#include "formats/xVergoCharset.h"

#include "Platform/text/Unicode.h"
#include "system/VIntlMgr.h"

#include <algorithm>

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
    return row == std::end(kRows) ? kAnsiCodePage : row->codePage;
}

static bool IsMultiByte(int32_t inCodePage) {
    static constexpr int32_t kPages[] = {932, 936, 949, 950, 1361, 10001, 10002, 10003, 10008, 54936, 65001};
    if (inCodePage == kAnsiCodePage) return oldpack::gIntl->GetConverterData().Win().IsTwoByte();
    return std::ranges::find(kPages, inCodePage) != std::end(kPages);
}

static std::u16string ConvertAnsi(std::string_view inBytes) {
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
        const std::u16string text = fIsMultiByte || byte < 0x80 ? std::u16string() : Convert({&c, 1});
        fCharacters[byte] = text.empty() ? char16_t(byte) : text[0];
    }
}

std::u16string xVergoCharset::Convert(std::string_view inBytes) const {
    if (fCodePage == kSymbolCodePage) return {}; // characters of symbol fonts have the numbers of their bytes
    if (fCodePage != kAnsiCodePage)
        if (auto text = platform::FromCodePage(inBytes, fCodePage)) return std::move(*text);
    return ConvertAnsi(inBytes);
}

void xVergoCharset::Append(std::string_view inBytes, std::u16string& ioText) const {
    if (fIsMultiByte) {
        ioText += Convert(inBytes);
        return;
    }
    const size_t start = ioText.size();
    ioText.resize(start + inBytes.size());
    std::ranges::transform(inBytes, ioText.begin() + std::ptrdiff_t(start),
                           [this](char c) { return fCharacters[uint8_t(c)]; });
}
