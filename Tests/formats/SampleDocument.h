// A document with a bit of everything that formats can keep, and what is in one.
#pragma once

#include "formats/FormatDocuments.h"
#include "text/xVergoObjects.h"

#include <span>

std::u16string PageNumber(uint32_t inStyle);
std::string ToHex(std::span<const uint8_t> inBytes);

// Its text, with borders of these styles, still has to be filled in; the rest is there.
Styled MakeSample(xVergoDocument& ioDocument, std::span<const int32_t> inBorders);

void ExpectSameDocument(xVergoDocument& inCopy, xVergoDocument& inDocument); // texts, formatting and page
