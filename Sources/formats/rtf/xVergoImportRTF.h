// Documents and clipboard data in RTF. Answers kDamaged for what is not readable; a whole document is then empty, and
// text that was to be inserted has changed nothing.
#pragma once

#include "document/xVergoDocument.h"

int32_t ImportRTF(xVergoDocument& ioDocument, oldpack::VStream& ioStream,
                  bool inInsert = false); // in place of the selection, which it then is, as one undo action
