/*
 * Builds a page as one string, in which tags go out as they are and text is escaped on its way.
 * WriteString splits a text into runs that are copied, runs beyond ASCII for WriteOthers, and
 * single characters for WriteEscapedChar. They share fAfterSpace, which says whether a space
 * written now would be squeezed away by a reader. EscapeAddress stands apart and makes text fit
 * for an address.
 */
#include "formats/html/xVergoHTMLOutput.h"

#include "Platform/text/Unicode.h"

#include <unicode/utf16.h>

#include <algorithm>

static bool IsPlainHTML(char16_t c) { return c >= ' ' && c < 0x7F && c != '<' && c != '>' && c != '&' && c != '"'; }

void xVergoHTMLOutput::WriteString(std::u16string_view inText) {
    while (!inText.empty()) {
        size_t end = 0;
        for (; end < inText.size() && IsPlainHTML(inText[end]); end++) {
            const bool isSpace = inText[end] == ' ';
            // Of three spaces in a row the first is copied and the others become no-break spaces,
            // as WriteEscapedChar leaves fAfterSpace set.
            if (isSpace && fAfterSpace) break;
            fAfterSpace = isSpace;
        }
        const size_t at = fCode.size();
        fCode.resize(at + end);
        std::transform(inText.begin(), inText.begin() + ptrdiff_t(end), fCode.begin() + ptrdiff_t(at),
                       [](char16_t c) { return char(c); });
        inText.remove_prefix(end);
        if (inText.empty()) return;
        // The whole run goes to WriteOthers at once, so that no surrogate pair is torn apart.
        const auto others = size_t(std::ranges::find_if(inText, [](char16_t c) { return c < 0x80; }) - inText.begin());
        if (others > 0)
            WriteOthers(inText.substr(0, others));
        else
            WriteEscapedChar(inText[0]);
        inText.remove_prefix(std::max<size_t>(others, 1));
    }
}

void xVergoHTMLOutput::WriteEscapedChar(char16_t inChar) {
    fAfterSpace = inChar == ' ';
    switch (inChar) {
    case '<': WriteCode("&lt;"); break;
    case '>': WriteCode("&gt;"); break;
    case '&': WriteCode("&amp;"); break;
    case '"': WriteCode("&quot;"); break;
    case ' ': WriteCode("&nbsp;"); break; // behind another one
    default: break;                       // control characters mean nothing
    }
}

void xVergoHTMLOutput::WriteOthers(std::u16string_view inOthers) {
    fAfterSpace = false;
    if (!fIsASCII) {
        fCode += platform::ToUTF8(inOthers);
        return;
    }
    for (size_t i = 0; i < inOthers.size();) {
        UChar32 code;
        // A pair gives one number, 128512 for U+1F600; half a pair gives 65533.
        U16_NEXT_OR_FFFD(inOthers.data(), i, inOthers.size(), code);
        fCode += "&#" + std::to_string(code) + ';';
    }
}

void xVergoHTMLOutput::WriteSpaces(int32_t inCount) {
    for (int32_t i = 0; i < inCount; i++) WriteCode("&nbsp;");
    fAfterSpace = false;
}

void xVergoHTMLOutput::WriteAttribute(std::string_view inName, std::u16string_view inValue) {
    ((fCode += ' ') += inName) += "=\"";
    // A value is no text of the page, so the state of the text around it is put back at the end.
    const bool wasAfterSpace = fAfterSpace;
    for (size_t space; (space = inValue.find(u' ')) != inValue.npos; inValue.remove_prefix(space + 1)) {
        WriteString(inValue.substr(0, space));
        fCode += ' '; // each counts here
    }
    WriteString(inValue);
    fCode += '"';
    fAfterSpace = wasAfterSpace;
}

void xVergoHTMLOutput::WriteNumberAttribute(std::string_view inName, int32_t inNumber) {
    const std::string digits = std::to_string(inNumber);
    WriteAttribute(inName, std::u16string(digits.begin(), digits.end()));
}

std::u16string EscapeAddress(std::string_view inText, bool inIsWhole) {
    constexpr std::string_view plain = "-._~/!$&'()*+,;=:@", marks = "%?#[]";
    constexpr std::u16string_view digits = u"0123456789ABCDEF";
    std::u16string address;
    for (const char c : inText) {
        // The percent sign passes only in a whole address, where it may begin an escape that must
        // not be escaped again. In a file's name it becomes %25. Bytes above ASCII are escaped one
        // by one: C3 A9 gives %C3%A9.
        const bool isPlain = (c >= '0' && c <= '9') || ((c | 0x20) >= 'a' && (c | 0x20) <= 'z') ||
                             plain.find(c) != plain.npos || (inIsWhole && marks.find(c) != marks.npos);
        if (isPlain)
            address += char16_t(c);
        else
            address += {u'%', digits[uint8_t(c) >> 4], digits[c & 15]};
    }
    return address;
}
