// Styled text as the Mac's clipboard has it: characters in Mac Roman, and a table of their styles beside them ("TEXT"
// and "styl"). It knows fonts, sizes, colours and the simplest looks of characters.
#pragma once

#include "document/xVergoDocument.h"

class xVergoImportMacStyledText {
public:
    // In place of the selection.
    static int32_t Import(xVergoDocument& ioDocument, oldpack::VStream& ioText, oldpack::VStream& ioStyles);
};

class xVergoExportMacStyledText {
public:
    static bool Export(xVergoDocument& inDocument, oldpack::VStream& ioText, oldpack::VStream& ioStyles,
                       bool inSelectionOnly = true);
};
