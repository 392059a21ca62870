// Reading and writing Vergo's own documents; formats/native does the work.
#pragma once

#include "document/xVergoReading.h"

bool WriteNativeDocument(xVergoDocument& ioDocument, oldpack::VStream& ioStream);

// Into an empty document; see xVergoReading.h. What depends on the day or the host is computed anew.
int32_t ReadNativeDocument(xVergoDocument& ioDocument, oldpack::VStream& ioStream);

// The chunks of a stored document, without its text.
int32_t ReadNativeContainer(oldpack::VStream& ioStream, std::vector<uint8_t>& outImage);

// The older format (type 'QVR6'), which is read only; into an empty document, too.
class xVergoV2import {
public:
    static int32_t Import(xVergoDocument& ioDocument, oldpack::VStream& ioStream);
};

// Whichever of the two it is, in place of what the document holds; tells whether that is the older one.
int32_t ReadStoredDocument(xVergoDocument& ioDocument, oldpack::VStream& ioStream, bool* outIsOlder = nullptr,
                           xVergoRemains inOfDamaged = xVergoRemains::kStandIn);
