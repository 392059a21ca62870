// Reading and writing Vergo's own documents; formats/native does the work.
#pragma once

#include "document/xVergoDocument.h"

bool WriteNativeDocument(xVergoDocument& ioDocument, oldpack::VStream& ioStream);

// kDone, kRepaired, or why it can't be read. kWrongKind leaves the document untouched; after any other failure it is
// empty. What depends on the day or the host is computed anew, unless it is to stay as it was.
int32_t ReadNativeDocument(xVergoDocument& ioDocument, oldpack::VStream& ioStream, bool inKeepFile,
                           bool inRecompute = true);

// The chunks of a stored document, without its text.
int32_t ReadNativeContainer(oldpack::VStream& ioStream, std::vector<uint8_t>& outImage);

// The older format (type 'QVR6'), which is read only. The same holds for its answers.
class xVergoV2import {
public:
    static int32_t Import(xVergoDocument& ioDocument, oldpack::VStream& ioStream, bool inKeepFile);
};

// Whichever of the two it is; tells whether that is the older one.
int32_t ReadStoredDocument(xVergoDocument& ioDocument, oldpack::VStream& ioStream, bool inKeepFile,
                           bool* outIsOlder = nullptr);
