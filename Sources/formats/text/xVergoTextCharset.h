// The character sets of text files.
#pragma once

#include "core/VTypes.h"

#include <string>
#include <string_view>

enum class xVergoTextCharset : uint8_t {
    kMacRoman,
    kWindows, // the set of the user's language
    kUTF16,   // big-endian, unless a mark or the text itself tells otherwise
    kUTF8,
};

// For the kind of a file. Other kinds than the four with a set of their own have the one of their content.
xVergoTextCharset GetTextCharset(oldpack::VCode inKind, std::string_view inBytes);
xVergoTextCharset RecognizeTextCharset(std::string_view inBytes);

// Pictures, archives and programs are none.
bool IsText(std::string_view inBytes);

std::u16string DecodeText(std::string_view inBytes, xVergoTextCharset inCharset); // without the mark
std::string EncodeText(std::u16string_view inText, xVergoTextCharset inCharset);
