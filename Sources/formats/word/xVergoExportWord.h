// Documents as Word 97 keeps them.
#pragma once

#include "document/xVergoDocument.h"

class xVergoExportWord {
public:
    // kContentLeft: written, but without the pictures on pages, which have no place there.
    static int32_t Export(xVergoDocument& inDocument, oldpack::VStream& ioStream);
};
