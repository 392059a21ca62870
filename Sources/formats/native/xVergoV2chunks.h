// Documents of the older format, taken apart but not yet understood: a form of chunks, with further forms for fonts,
// style sheets, paragraphs and marks. Headers and footers are documents in themselves.
#pragma once

#include "core/VTypes.h"

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

using xVergoBytes = std::span<const uint8_t>; // of the data that were read

std::u16string ToText(xVergoBytes inBytes); // of Mac Roman characters

// Numbers one after the other, in the order of the machine that wrote them. Behind the end all are 0.
class xVergoV2fields {
public:
    xVergoV2fields(xVergoBytes inBytes, bool inSwapped) : fBytes(inBytes), fSwapped(inSwapped) {}

    bool HasMore() const { return !fBytes.empty(); }
    uint8_t GetByte();
    int16_t GetWord();
    int32_t GetLong();
    xVergoBytes Get(size_t inCount); // or what is left
    xVergoBytes GetRest() { return Get(fBytes.size()); }
    std::u16string GetText(size_t inSize); // a length, and room for a text of less than that size

private:
    xVergoBytes fBytes;
    bool fSwapped;
};

// The look of characters.
struct xVergoV2face {
    void Read(xVergoV2fields& ioFields); // as it stands in runs and marks
    bool operator==(const xVergoV2face&) const = default;

    int16_t font = 0;
    uint8_t size = 0, style = 0; // bits: bold, italic, underlined, -, shadow, superscript, subscript
    std::array<uint8_t, 3> color{};
};

struct xVergoV2font {
    int16_t number;
    std::u16string name;
};

struct xVergoV2styleSheet {
    xVergoV2face face;
    std::u16string name;
};

struct xVergoV2paragraph {
    xVergoBytes record, text, runs, picture;
};

// A field or variable of the host in place of some characters.
struct xVergoV2mark {
    uint16_t paragraph, start, end;
    std::u16string name, format;
    uint8_t numberedFormat; // when there is no other; 0: none
    int16_t table, field;
    bool stays; // as text
    xVergoV2face face;
    xVergoBytes reference;
};

struct xVergoV2document {
    // The order of bytes is that of the document around it, and answered. 0, or why it can't be read.
    int32_t Read(xVergoBytes inData, bool& ioSwapped);

    xVergoBytes settings, print, header, footer;
    std::vector<xVergoV2font> fonts;
    std::vector<xVergoV2styleSheet> styleSheets;
    std::vector<xVergoV2paragraph> paragraphs;
    std::vector<xVergoV2mark> marks;

private:
    bool ReadForm(xVergoBytes inForm, bool inSwapped);
};
