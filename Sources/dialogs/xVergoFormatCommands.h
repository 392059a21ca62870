// What the commands with dialogs do. Each answers a code; a dialog that is cancelled changes nothing.
#pragma once

#include "document/xVergoDocument.h"

int32_t ShowFontDialog(xVergoDocument& ioDocument);
int32_t ShowParagraphDialog(xVergoDocument& ioDocument);
int32_t ShowBorderDialog(xVergoDocument& ioDocument);
int32_t ShowTabulationsDialog(xVergoDocument& ioDocument, int32_t inPosition); // of the stop to begin with
int32_t ShowColumnsDialog(xVergoDocument& ioDocument);
int32_t ShowInterlineDialog(xVergoDocument& ioDocument);
int32_t ChooseBullet(xVergoDocument& ioDocument);
int32_t ChooseColor(xVergoDocument& ioDocument, int32_t inProperty); // for a property of the text
int32_t ShowStyleSheetDialog(xVergoDocument& ioDocument);
int32_t ShowInformationsDialog(xVergoDocument& ioDocument);
int32_t ShowPreferencesDialog(xVergoDocument& ioDocument);
