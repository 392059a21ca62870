// What the commands do that search, insert and preview with a dialog. Each answers a code; a dialog that is cancelled
// changes nothing.
#pragma once

#include "document/xVergoDocument.h"

int32_t GoToPageWithDialog(xVergoDocument& ioDocument);
int32_t CheckSpelling(xVergoDocument& ioDocument); // by the host's service, if it has one

int32_t ChooseExpression(xVergoDocument& ioDocument); // a field or variable of the host
int32_t ChooseHTMLExpression(xVergoDocument& ioDocument);

int32_t ShowStatistics(xVergoDocument& ioDocument);
