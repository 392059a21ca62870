// Documents as Word 97 keeps them.
#pragma once

#include "document/xVergoDocument.h"

class xVergoExportWord {
public:
    static int32_t Export(xVergoDocument& inDocument,
                          oldpack::VStream& ioStream); // kContentLeft: without pictures on pages
};
