// The print session of a document and its page: each takes from the other.
#pragma once

#include "document/xVergoDocument.h"

void ApplyPrintSettings(xVergoDocument& ioDocument, bool inPaper,
                        bool inMargins);                       // the page takes them from the session
void SetPrintMargins(xVergoDocument& ioDocument);              // the session takes them from the page
bool SetPrinterMetrics(xVergoDocument& ioDocument, bool inOn); // whether that is a change
bool IsLandscape(const xVergoDocument& inDocument);

bool WritePrintRecord(xVergoDocument& ioDocument);
bool ReadPrintRecord(xVergoDocument& ioDocument, bool inOlderForm);
