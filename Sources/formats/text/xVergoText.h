// Plain text, as files and as clipboard data.
#pragma once

#include "document/xVergoDocument.h"
#include "formats/text/xVergoTextCharset.h"

// Of a kind that names the character set, or of any other. Inserted text takes the place of the selection.
class xVergoImportTEXT {
public:
    static int32_t Import(xVergoDocument& ioDocument, oldpack::VStream& ioStream, oldpack::VCode inKind,
                          bool inInsert = false);
};

struct xVergoTextExport {
    bool selectionOnly = false;
    bool withMark = true; // at the start of Unicode text
    bool withTerminator = false;
};
class xVergoExportTEXT {
public:
    // kContentLeft: written, but with a question mark for each character that the set doesn't have.
    static int32_t Export(xVergoDocument& inDocument, oldpack::VStream& ioStream, oldpack::VCode inKind,
                          const xVergoTextExport& inOptions = {});
};
