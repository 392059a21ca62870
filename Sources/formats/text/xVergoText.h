// Plain text, as files and as clipboard data.
#pragma once

#include "document/xVergoDocument.h"
#include "formats/text/xVergoTextCharset.h"

// Of a kind that names the character set, or of any other. Inserted text takes the place of the selection.
int32_t ImportText(xVergoDocument& ioDocument, oldpack::VStream& ioStream, oldpack::VCode inKind,
                   bool inInsert = false);

struct xVergoTextExport {
    bool selectionOnly = false;
    bool withMark = true; // at the start of Unicode text
    bool withTerminator = false;
};
bool ExportText(xVergoDocument& inDocument, oldpack::VStream& ioStream, oldpack::VCode inKind,
                const xVergoTextExport& inOptions = {});
