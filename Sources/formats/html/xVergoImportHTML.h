// Documents from web pages.
#pragma once

#include "document/xVergoDocument.h"

// Pictures are taken from the file's folder; without a file, from the page alone.
int32_t ImportHTML(xVergoDocument& ioDocument, oldpack::VStream& ioStream, const oldpack::VFile* inFile = nullptr);
