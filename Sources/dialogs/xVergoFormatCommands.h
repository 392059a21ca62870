// What the commands with dialogs do. Each answers a code; a dialog that is cancelled changes nothing.
#pragma once

#include "document/xVergoDocument.h"

int32_t FormatCharacters(xVergoDocument& ioDocument);
int32_t FormatParagraphs(xVergoDocument& ioDocument);
int32_t FormatBorders(xVergoDocument& ioDocument);
int32_t FormatTabs(xVergoDocument& ioDocument, int32_t inPosition); // of the stop to begin with
int32_t FormatColumns(xVergoDocument& ioDocument);
int32_t ChooseLineSpacing(xVergoDocument& ioDocument);
int32_t ChooseBullet(xVergoDocument& ioDocument);
int32_t ChooseColor(xVergoDocument& ioDocument, int32_t inProperty); // for a property of the text
int32_t ManageStyleSheets(xVergoDocument& ioDocument);
int32_t EditDocumentInformation(xVergoDocument& ioDocument);
int32_t EditPreferences(xVergoDocument& ioDocument);
