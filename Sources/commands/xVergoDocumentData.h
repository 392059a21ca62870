// Documents that host programs keep: as bytes, or as a picture of the first page that carries them.
#pragma once

#include "Interface/QoHost.h"
#include "commands/xVergoCall.h"
#include "document/xVergoDocument.h"

std::vector<uint8_t> SaveDocumentData(xVergoDocument& ioDocument); // empty when there is no memory for them

// What a command answers, a picture or a handle. Both count as saving when they clear what was modified. 0: no memory.
QoPicture SaveToPicture(xVergoDocument& ioDocument, bool inClearModified, bool inDrawFirstPage);
QoHandle SaveToHandle(xVergoDocument& ioDocument, bool inClearModified);

// Puts the data in place of the document and shows it. Data that are no document leave it as it was.
int32_t LoadDocumentData(xVergoDocument& ioDocument, std::span<const uint8_t> inData);
int32_t ReadDocumentData(xVergoDocument& ioDocument, std::span<const uint8_t> inData); // without showing it
