// Documents of Word 6, 95, 97 and later. Answers kFromWord for one that is protected by a password, kWrongKind for a
// file of another kind; the document is then as it was. What can't be kept is told in the warnings.
#pragma once

#include "document/xVergoDocument.h"

class xVergoImportWord {
public:
    static int32_t Import(xVergoDocument& ioDocument, oldpack::VStream& ioStream, oldpack::VString& ioWarnings,
                          const oldpack::VFile* inFile = nullptr); // pictures may lie beside it
};
