/*
 * Splits the data into runs of text, words and braces, one for each call of Next, and moves
 * fPosition past what it returns. fDepth follows the braces and falls below zero if there is one
 * too many. The helpers for hexadecimal digits, raw bytes and the rest of a group go on from
 * fPosition, so they have to be called before the next token is read.
 */
#include "formats/rtf/xVergoRTFScanner.h"

#include "formats/xVergoFormatData.h"

#include <algorithm>
#include <array>

static constexpr bool IsLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
static constexpr bool IsDigit(char c) { return c >= '0' && c <= '9'; }

static constexpr auto kIsText = [] {
    std::array<bool, 256> isText{};
    for (size_t byte = ' '; byte < isText.size(); byte++) isText[byte] = byte != '\\' && byte != '{' && byte != '}';
    return isText;
}();

xVergoRTFScanner::Kind xVergoRTFScanner::Next() {
    while (fPosition < fData.size()) {
        const size_t start = fPosition++;
        const char c = fData[start];
        // char may be signed; without the cast a byte from 0x80 on could give a wrong index.
        if (kIsText[uint8_t(c)]) {
            while (fPosition < fData.size() && kIsText[uint8_t(fData[fPosition])]) fPosition++;
            fText = fData.substr(start, fPosition - start);
            return kText;
        }
        switch (c) {
        case '\\': ReadControlWord(); return kWord;
        case '{': fDepth++; return kOpen;
        case '}': fDepth--; return kClose;
        case '\t':
            fText = "tab";
            fHasNumber = false;
            return kWord;
        case '\0': // behind the last group, the end
            if (fDepth == 0) fPosition = fData.size();
            break;
        default: break;
        }
    }
    return kEnd;
}

void xVergoRTFScanner::ReadControlWord() {
    const size_t start = fPosition;
    fHasNumber = false;
    while (fPosition < fData.size() && IsLetter(fData[fPosition])) fPosition++;
    // A control symbol: one character, without a number, and a space behind it stays text.
    if (fPosition == start) {
        fPosition = std::min(start + 1, fData.size());
        fText = fData.substr(start, fPosition - start);
        return;
    }
    fText = fData.substr(start, fPosition - start);
    ReadNumber();
    if (fPosition < fData.size() && fData[fPosition] == ' ') fPosition++;
}

void xVergoRTFScanner::ReadNumber() {
    const bool isNegative = fPosition + 1 < fData.size() && fData[fPosition] == '-' && IsDigit(fData[fPosition + 1]);
    fPosition += isNegative;
    int64_t number = 0;
    for (; fPosition < fData.size() && IsDigit(fData[fPosition]); fPosition++) {
        // The cap at each digit keeps number from overflowing, however many digits there are.
        number = std::min<int64_t>(number * 10 + (fData[fPosition] - '0'), INT32_MAX);
        fHasNumber = true;
    }
    fNumber = int32_t(isNegative ? -number : number);
}

int32_t xVergoRTFScanner::TakeHexByte() {
    if (fData.size() - fPosition < 2) return -1;
    const int32_t high = GetHexDigit(fData[fPosition]), low = GetHexDigit(fData[fPosition + 1]);
    if (high < 0 || low < 0) return -1;
    fPosition += 2;
    return high << 4 | low;
}

std::string_view xVergoRTFScanner::TakeBytes(int32_t inCount) {
    const std::string_view bytes = fData.substr(fPosition, size_t(std::max(inCount, 0)));
    fPosition += bytes.size();
    return bytes;
}

void xVergoRTFScanner::SkipGroup() {
    const int32_t depth = fDepth;
    for (Kind kind = Next(); kind != kEnd; kind = Next()) {
        // Raw data may hold braces, which would upset the depth.
        if (kind == kWord && fText == "bin" && fHasNumber) TakeBytes(fNumber);
        // From depth 3, an inner group goes to 4 and back to 3; the close that gives 2 ends the
        // skip, and its brace comes again for the caller.
        if (kind == kClose && fDepth < depth) return PutBackBrace();
    }
}
