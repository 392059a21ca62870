// What holds for every document, as tests check it.
#pragma once

#include "document/xVergoDocument.h"

// Selections, lines and pages are as if they had been made at one go.
void CheckDocument(xVergoDocument& inDocument);

// Stored in memory.
std::vector<uint8_t> SaveNative(xVergoDocument& ioDocument);
int32_t OpenNative(xVergoDocument& ioDocument, std::span<const uint8_t> inBytes);

void ExpectSameDocument(xVergoDocument& inA, xVergoDocument& inB); // in all that is stored
