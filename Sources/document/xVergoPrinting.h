// Printing of documents: their pages once, or once for each record of a table of the host. The host hears how it went
// in its status variable.
#pragma once

#include "document/xVergoDocument.h"

// Both answer kDone also when the user cancels a dialog. Pages count from 1, and 0 leaves one end of the range to the
// document's print session. A range that was given or chosen holds for this once.
int32_t Print(xVergoDocument& ioDocument, bool inWithDialog, int32_t inFirstPage = 0, int32_t inLastPage = 0);
// Letters: what the document refers to is read anew for each selected record. The range counts the pages of all
// letters.
int32_t PrintMerge(xVergoDocument& ioDocument, bool inAskForTable, bool inWithDialog, int32_t inTable);

void PageSetup(xVergoDocument& ioDocument); // the user chooses paper and margins

int32_t GetPrintingPage(); // counts the pages of a run, from 1
