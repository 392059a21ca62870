// The print session of a document and its page: each takes from the other.
#pragma once

#include "document/xVergoDocument.h"
#include "system/VPrinting.h"

// The page takes what can be printed from the session, and on demand its paper and margins. Lengths that are the same
// to the millimetre stay, since a session has no finer ones.
void ApplyPrintSettings(xVergoDocument& ioDocument, bool inPaper, bool inMargins);
// What a dialog has set: the page takes it. False when its user stops that: the session has the page from before then.
bool TakePageSetup(xVergoDocument& ioDocument, const oldpack::PageSetupRecord& inBefore);
void SetPrintPage(xVergoDocument& ioDocument);                  // the session takes paper and margins from the page
oldpack::VPageSize GetPaperInTwips(xVergoDocument& ioDocument); // for others, who know papers by their exact size

// That of one document, with which others can begin.
struct xVergoPaper {
    explicit xVergoPaper(const xVergoDocument& inDocument);
    void GiveTo(xVergoDocument& ioDocument) const;

    oldpack::PageSetupRecord setup;
    oldpack::VRect whole, printable;
};

bool SetPrinterMetrics(xVergoDocument& ioDocument, bool inOn); // whether that is a change
bool IsLandscape(const xVergoDocument& inDocument);

bool WritePrintRecord(xVergoDocument& ioDocument);
bool ReadPrintRecord(xVergoDocument& ioDocument, bool inOlderForm); // and what can be printed follows
