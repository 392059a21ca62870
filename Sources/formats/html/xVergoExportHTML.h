// Documents as web pages.
#pragma once

#include "document/xVergoDocument.h"

enum class xVergoHTMLDialect : uint8_t { kStyled, kPlain }; // HTML 4.01 with a style sheet; HTML 3.2

// Pictures go into a folder beside the file; without a file they are left out.
int32_t ExportHTML(xVergoDocument& inDocument, oldpack::VStream& ioStream, const oldpack::VFile* inFile = nullptr,
                   xVergoHTMLDialect inDialect = xVergoHTMLDialect::kStyled);
