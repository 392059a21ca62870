// Documents and clipboard data as RTF.
#pragma once

#include "document/xVergoDocument.h"

int32_t ExportRTF(xVergoDocument& inDocument, oldpack::VStream& ioStream, bool inSelectionOnly = false);
