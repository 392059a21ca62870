// What the commands do that search, insert and preview with a dialog. Each answers a code; a dialog that is cancelled
// changes nothing.
#pragma once

#include "document/xVergoFindReplace.h"

int32_t FindWithDialog(xVergoDocument& ioDocument, xVergoFindReplace& ioSearch);
int32_t ReplaceWithDialog(xVergoDocument& ioDocument, xVergoFindReplace& ioSearch);
int32_t GoToPageWithDialog(xVergoDocument& ioDocument);
int32_t CheckSpelling(xVergoDocument& ioDocument); // by the host's service, if it has one

int32_t ChooseTable(xVergoDocument& ioDocument);
int32_t ChooseExpression(xVergoDocument& ioDocument); // a field or variable of the host
int32_t ChooseCharacters(xVergoDocument& ioDocument);
int32_t ChoosePageNumber(xVergoDocument& ioDocument);
int32_t ChooseDateTime(xVergoDocument& ioDocument);
int32_t ChooseHyperlink(xVergoDocument& ioDocument);
int32_t ChooseHTMLExpression(xVergoDocument& ioDocument);

int32_t PrintPreview(xVergoDocument& ioDocument);
int32_t ShowStatistics(xVergoDocument& ioDocument);

bool ChooseSymbol(xVergoDocument& ioDocument, int32_t& ioCode); // of "Zapf Dingbats", for a bullet
