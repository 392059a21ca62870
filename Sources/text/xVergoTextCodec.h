// The stored forms of styled text: in documents, and in the data that the clipboard and drags carry. Both are written
// big-endian and read in either order; what lies in memory is never stored as it is.
#pragma once

#include "text/xVergoChunks.h"

#include <optional>
#include <string>

// Exchange data: the text with all its blocks. None: the blocks don't fit together.
std::vector<uint8_t> EncodeExchangeText(std::u16string_view inText);
std::optional<std::u16string> DecodeExchangeText(std::span<const uint8_t> inBytes, xVergoByteOrder inOrder);

// Documents: lengths in twentieths of a point, no spelling marks, expressions without their texts.
std::vector<uint8_t> EncodeDocumentText(std::u16string_view inText);

// What a document's text may refer to.
struct xVergoTextLimits {
    int32_t fontCount = 1;
    std::vector<int16_t> styleSheets; // their ids
};
struct xVergoDecodedText {
    std::u16string text;
    bool repaired = false; // something in it was wrong, and is mended or gone
};

// Reads, mends and upgrades the text of a document of any version ("0103" to "0110", as a number).
constexpr int32_t kTextVersion = 109; // of texts that are written
xVergoDecodedText DecodeDocumentText(std::span<const uint8_t> inBytes, xVergoByteOrder inOrder, int32_t inVersion,
                                     const xVergoTextLimits& inLimits);
