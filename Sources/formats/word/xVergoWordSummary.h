// What a Word document says of itself to programs that don't read it: streams of properties, as any compound file has
// them, and the name of its kind.
#pragma once

#include "document/xVergoDocument.h"

constexpr std::string_view kWordClassID("\x06\x09\x02\0\0\0\0\0\xC0\0\0\0\0\0\0\x46", 16);

std::string WriteSummary(xVergoDocument& inDocument);
std::string WriteDocumentSummary(xVergoDocument& inDocument);
std::string WriteCompObj();
