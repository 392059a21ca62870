/*
 * Builds RTF by appending to one string, with a flag that tells whether the string ends in a
 * control word. Control words set the flag, while braces, symbols and hex bytes clear it. Text and
 * ready code go through EndWord first, which adds a space only where the next character would be
 * read as part of the word. Whatever appends to the string has to leave the flag right for the
 * next call.
 */
#include "formats/rtf/xVergoRTFOutput.h"

#include "Platform/Geometry.h"
#include "system/VIntlMgr.h"
#include "text/xVergoBlocks.h"

#include <algorithm>
#include <charconv>

constexpr char kDigits[] = "0123456789abcdef";

// ---- Words ----

void xVergoRTFOutput::WriteControlWord(std::string_view inWord) {
    fCode += '\\';
    fCode += inWord;
    fAfterWord = true;
}

void xVergoRTFOutput::WriteControlWordNumber(std::string_view inWord, int32_t inNumber) {
    WriteControlWord(inWord);
    // Twelve characters hold the longest number, -2147483648, which has eleven. No zero is written
    // behind the digits, so the returned pointer marks their end.
    char digits[12];
    fCode.append(digits, std::to_chars(digits, std::end(digits), inNumber).ptr);
}

void xVergoRTFOutput::WriteLength(std::string_view inWord, int32_t inPoints) {
    constexpr int64_t twips = 20;
    // The product has 64 bits, so it can't overflow before it is limited: 72 points give 1440.
    WriteControlWordNumber(inWord, platform::Limited(inPoints * twips));
}

void xVergoRTFOutput::WriteSymbol(char inChar) {
    fCode += '\\';
    fCode += inChar;
    fAfterWord = false;
}

static bool MayBelongToWord(char16_t inChar) {
    // Digits and a minus would be read as the word's number. A space counts too, because readers
    // swallow one behind a word, so a space of the text needs another before it.
    return inChar == ' ' || inChar == '-' || (inChar >= '0' && inChar <= '9') ||
           ((inChar | 0x20) >= 'a' && (inChar | 0x20) <= 'z');
}

void xVergoRTFOutput::EndWord(char16_t inNext) {
    if (fAfterWord && MayBelongToWord(inNext)) fCode += ' ';
    fAfterWord = false;
}

// ---- Text ----

static bool IsPlain(char16_t inChar) {
    return inChar >= ' ' && inChar < 0x7F && inChar != '\\' && inChar != '{' && inChar != '}';
}

void xVergoRTFOutput::WriteString(std::u16string_view inText) {
    // Each round copies a run of plain characters at once and hands the one behind it to
    // WriteChar: of "ab{c", "ab" is copied, the brace escaped, and "c" left for the next round.
    while (!inText.empty()) {
        const auto special = std::ranges::find_if_not(inText, IsPlain);
        const auto plain = size_t(special - inText.begin());
        if (plain > 0) {
            EndWord(inText[0]);
            const size_t at = fCode.size();
            fCode.resize(at + plain);
            std::transform(inText.begin(), special, fCode.begin() + ptrdiff_t(at), [](char16_t c) { return char(c); });
        }
        if (special == inText.end()) return;
        WriteChar(*special);
        inText.remove_prefix(plain + 1);
    }
}

// What readers without Unicode show instead: one byte.
static uint8_t GetFallback(char16_t inChar) {
    const oldpack::UniChar* source = &inChar;
    uint8_t bytes[8] = {};
    uint8_t* end = bytes;
    oldpack::gIntl->UnicodeToWinStep(source, end, std::end(bytes));
    return end == bytes + 1 ? bytes[0] : '?';
}

void xVergoRTFOutput::WriteChar(char16_t inChar) {
    switch (inChar) {
    case '\\':
    case '{':
    case '}': return WriteSymbol(char(inChar));
    case '\t': return WriteControlWord("tab");
    case '\r': fCode += "\r\n"; return WriteControlWord("par");
    case kNoBreakSpace: return WriteSymbol('~');
    default: break;
    }
    if (inChar <= 0x7F) return; // control characters mean nothing
    // RTF gives these numbers with a sign, so those from 0x8000 turn negative: 0xFB01 is written
    // as -1279. The fallback begins with a backslash, which ends the number.
    WriteControlWordNumber("u", int16_t(inChar));
    WriteByte(GetFallback(inChar));
}

void xVergoRTFOutput::WriteByte(uint8_t inByte) {
    fCode += "\\'";
    fCode += kDigits[inByte >> 4];
    fCode += kDigits[inByte & 15];
    fAfterWord = false;
}

void xVergoRTFOutput::WriteCode(std::string_view inCode) {
    if (inCode.empty()) return;
    EndWord(char16_t(inCode[0]));
    fCode += inCode;
}

void xVergoRTFOutput::WriteCode(std::u16string_view inCode) {
    if (inCode.empty()) return;
    EndWord(inCode[0]);
    const size_t start = fCode.size();
    for (const char16_t c : inCode) {
        if (c <= 0x7F)
            fCode += char(c);
        else
            WriteChar(c);
    }
    // The code ends in a word if its last backslash was added here and only letters, digits or
    // minus signs follow: "\fs24" does, "\b x" and "\'e9" don't.
    const size_t word = fCode.rfind('\\');
    fAfterWord = word != fCode.npos && word >= start &&
                 std::all_of(fCode.begin() + ptrdiff_t(word) + 1, fCode.end(),
                             [](char c) { return c != ' ' && MayBelongToWord(char16_t(c)); });
}

void xVergoRTFOutput::WriteHexData(std::span<const uint8_t> inBytes) {
    // Hex digits could all be read as part of the word before them, so a space is asked for
    // whatever the first digit is.
    EndWord(' ');
    size_t at = fCode.size();
    fCode.resize(at + 2 * inBytes.size());
    for (const uint8_t byte : inBytes) {
        fCode[at++] = kDigits[byte >> 4];
        fCode[at++] = kDigits[byte & 15];
    }
}

void xVergoRTFOutput::Repeat(size_t inFrom, size_t inTo) {
    fCode.append(fCode, inFrom, inTo - inFrom);
    // Set without a look at what was copied, so the part has to end in a control word. Behind
    // anything else, the space that EndWord may add would count as text.
    fAfterWord = true;
}
