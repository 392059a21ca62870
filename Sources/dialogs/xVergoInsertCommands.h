// What the commands do that search, insert and preview with a dialog. Each answers a code; a dialog that is cancelled
// changes nothing.
#pragma once

#include "document/xVergoFindReplace.h"

int32_t FindWithDialog(xVergoDocument& ioDocument, xVergoFindReplace& ioSearch);
int32_t ReplaceWithDialog(xVergoDocument& ioDocument, xVergoFindReplace& ioSearch);
int32_t GoToPageWithDialog(xVergoDocument& ioDocument);

int32_t ChoosePageNumber(xVergoDocument& ioDocument);
int32_t ChooseDateTime(xVergoDocument& ioDocument);
int32_t ChooseHyperlink(xVergoDocument& ioDocument);
int32_t ChooseHTMLExpression(xVergoDocument& ioDocument);

int32_t ShowStatistics(xVergoDocument& ioDocument);
