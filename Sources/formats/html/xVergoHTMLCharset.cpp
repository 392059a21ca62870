/*
 * Turns the bytes of a page into text. A byte order mark decides first, then the character set
 * that the page declares, and last a guess from the bytes. A declared set is used only if it
 * agrees with how the declaration was read and the whole page converts.
 */
#include "formats/html/xVergoHTMLCharset.h"

#include "Platform/text/Unicode.h"
#include "formats/html/xVergoHTMLScanner.h"
#include "formats/text/xVergoTextCharset.h"

#include <algorithm>

// What stands behind "charset=" or "encoding=", without quotes, in lower case.
static std::string GetNamedCharset(std::u16string_view inText, std::u16string_view inWord) {
    std::u16string text(inText);
    std::ranges::transform(text, text.begin(), ToHTMLLower);
    size_t at = text.find(inWord);
    if (at == text.npos) return {};
    std::string name;
    // Spaces, equals signs and quotes are skipped until the name begins; after that, the first
    // character that can't be part of it ends it. From text/html; charset="UTF-8" comes utf-8.
    // Anything else in front of the name gives an empty one.
    for (at += inWord.size(); at < text.size(); at++) {
        const char16_t c = text[at];
        const bool isPart = (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9') || c == '-' || c == '_' || c == ':';
        if (isPart)
            name += char(c);
        else if (!name.empty() || !(IsHTMLSpace(c) || c == '=' || c == '"' || c == '\''))
            break;
    }
    return name;
}

static std::string FindDeclaredCharset(std::string_view inBytes) {
    constexpr size_t longestHead = 1 << 14;
    inBytes = inBytes.substr(0, longestHead);
    std::u16string head(inBytes.size(), u'\0'); // the declaration itself is ASCII in any set
    // Each byte becomes one character. The cast keeps bytes above 127 from turning negative and
    // widening to other values.
    std::ranges::transform(inBytes, head.begin(), [](char c) { return char16_t(uint8_t(c)); });
    if (head.starts_with(u"<?xml"))
        if (const std::string name = GetNamedCharset(head.substr(0, head.find(u'>')), u"encoding"); !name.empty())
            return name;
    for (xVergoHTMLScanner scanner(head); scanner.Next();) {
        if (!scanner.IsOpeningTag()) continue;
        // Scripts and styles may hold text that looks like a meta tag, so what is in them is
        // passed over.
        if (scanner.GetName() == "script" || scanner.GetName() == "style") scanner.SkipElement();
        if (scanner.GetName() != "meta") continue;
        // The equals sign is put in front so that GetNamedCharset finds its word. This attribute
        // settles the matter, even when it yields no name.
        if (const auto name = scanner.GetAttributeValue("charset")) return GetNamedCharset(u"=" + *name, u"=");
        // Other meta tags, such as a description, usually give no name here, and the search goes
        // on.
        const std::string name = GetNamedCharset(scanner.GetAttributeValue("content").value_or(u""), u"charset");
        if (!name.empty()) return name;
    }
    return {};
}

// Pages say the smaller set and mean the larger one.
static std::string GetMeantCharset(const std::string& inName) {
    // Names arrive in lower case and are compared as such, so new rows must be lower case too.
    // What isn't listed stays as it is.
    static constexpr struct {
        std::string_view said, meant;
    } kRows[] = {{"ascii", "windows-1252"},
                 {"us-ascii", "windows-1252"},
                 {"latin1", "windows-1252"},
                 {"iso-8859-1", "windows-1252"},
                 {"iso8859-1", "windows-1252"},
                 {"iso-8859-9", "windows-1254"},
                 {"iso-8859-11", "windows-874"},
                 {"tis-620", "windows-874"},
                 {"gb2312", "gb18030"},
                 {"gbk", "gb18030"},
                 {"shift_jis", "windows-31j"},
                 {"x-sjis", "windows-31j"},
                 {"euc-kr", "windows-949"},
                 {"ks_c_5601-1987", "windows-949"},
                 {"utf-16", "utf-8"}, // or the declaration could not be read
                 {"utf8", "utf-8"}};
    for (const auto& [said, meant] : kRows)
        if (said == inName) return std::string(meant);
    return inName;
}

std::u16string DecodeHTMLPage(std::string_view inBytes) {
    using enum xVergoTextCharset;
    // The mark outweighs whatever the page declares.
    if (inBytes.starts_with("\xEF\xBB\xBF")) return DecodeText(inBytes, kUTF8);
    if (inBytes.starts_with("\xFE\xFF") || inBytes.starts_with("\xFF\xFE")) return DecodeText(inBytes, kUTF16);
    const std::string name = GetMeantCharset(FindDeclaredCharset(inBytes));
    if (name == "utf-8") return DecodeText(inBytes, kUTF8);
    // The declaration was found by reading bytes as ASCII. A set in which this byte isn't the same
    // character, such as EBCDIC, can't be the page's own, and the guess below takes over. So it
    // does when the conversion gives nothing.
    if (platform::FromCharset("<", name) == u"<") // or it isn't that in which the name was read
        if (auto text = platform::FromCharset(inBytes, name)) return std::move(*text);
    const xVergoTextCharset found = RecognizeTextCharset(inBytes);
    // A guess of Mac Roman is read as the Windows set instead.
    return DecodeText(inBytes, found == kMacRoman ? kWindows : found);
}
