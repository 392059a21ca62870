// Documents as Word 97 keeps them.
#pragma once

#include "document/xVergoDocument.h"

int32_t ExportWord(xVergoDocument& inDocument, oldpack::VStream& ioStream); // kDone, or kNotWritten
