// Pages as other programs describe them become pages of ours, whose headers and footers have a room of their own.
#pragma once

#include "document/xVergoDocument.h"

#include <bitset>

// Puts right what a file says of paper, margins and columns, so that text has room in any case.
void FitToPaper(xVergoDocParams& ioParams);

// For formats that place headers by their first line and footers by their last, and let the text of the page make room
// for them. When the texts have been read; the first page has the same lengths then. Those whose text is all hidden are
// switched off.
void MakeRoomForHeadersAndFooters(xVergoDocument& ioDocument, const std::bitset<kAreaCount>& inHidden);

// Headers and footers without text get a line in the margin as it is. When pictures have found their places by them.
void LeaveRoomToWrite(xVergoDocument& ioDocument);
