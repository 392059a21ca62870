// What the commands do that search, insert and preview with a dialog. Each answers a code; a dialog that is cancelled
// changes nothing.
#pragma once

#include "document/xVergoFindReplace.h"

int32_t ShowFindDialog(xVergoDocument& ioDocument, xVergoFindReplace& ioSearch);
int32_t ShowReplaceDialog(xVergoDocument& ioDocument, xVergoFindReplace& ioSearch);
int32_t ShowGotoPageDialog(xVergoDocument& ioDocument);
int32_t CheckSpelling(xVergoDocument& ioDocument); // by the host's service, if it has one

int32_t ShowNewArrayDialog(xVergoDocument& ioDocument);   // a table
int32_t InsertHostExpression(xVergoDocument& ioDocument); // a field or variable of the host
int32_t ShowSelectCharDialog(xVergoDocument& ioDocument); // special characters
int32_t ShowPageNumberDialog(xVergoDocument& ioDocument);
int32_t ShowDateTimeDialog(xVergoDocument& ioDocument);
int32_t EditHyperlink(xVergoDocument& ioDocument);
int32_t ShowHTMLExpressionDialog(xVergoDocument& ioDocument);

int32_t PrintPreview(xVergoDocument& ioDocument);
int32_t ShowStatisticsDialog(xVergoDocument& ioDocument);

bool ShowSymbolDialog(xVergoDocument& ioDocument, int32_t& ioCode); // of "Zapf Dingbats", for a bullet
