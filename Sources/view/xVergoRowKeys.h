// What Tab and Return do in the row of a table, where they would break it.
#pragma once

#include "document/xVergoDocument.h"
#include "text/xVergoRow.h"

// To the next cell, then to the next row. Where a document ends with a table, writing goes on below it.
void GoToNextCell(xVergoDocument& ioDocument, const xVergoRow& inRow);

// To the same cell of the row below, which the last row gets. At the very beginning of a document, it makes room above
// the table.
void GoToCellBelow(xVergoDocument& ioDocument, const xVergoRow& inRow);
