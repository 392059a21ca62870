// What the commands with dialogs do. Each answers a code; a dialog that is cancelled changes nothing.
#pragma once

#include "document/xVergoFindReplace.h"

// Searching and checking.
int32_t ShowFindDialog(xVergoDocument& ioDocument, xVergoFindReplace& ioSearch);
int32_t ShowReplaceDialog(xVergoDocument& ioDocument, xVergoFindReplace& ioSearch);
int32_t ShowGotoPageDialog(xVergoDocument& ioDocument);
int32_t CheckSpelling(xVergoDocument& ioDocument); // by the host's service, if it has one

// Inserting.
int32_t ShowNewArrayDialog(xVergoDocument& ioDocument);   // a table
int32_t InsertHostExpression(xVergoDocument& ioDocument); // a field or variable of the host
int32_t ShowSelectCharDialog(xVergoDocument& ioDocument); // special characters
int32_t ShowPageNumberDialog(xVergoDocument& ioDocument);
int32_t ShowDateTimeDialog(xVergoDocument& ioDocument);
int32_t EditHyperlink(xVergoDocument& ioDocument);
int32_t ShowHTMLExpressionDialog(xVergoDocument& ioDocument);

// Formatting.
int32_t ShowFontDialog(xVergoDocument& ioDocument);
int32_t ShowParagraphDialog(xVergoDocument& ioDocument);
int32_t ShowBorderDialog(xVergoDocument& ioDocument);
int32_t ShowTabulationsDialog(xVergoDocument& ioDocument, int32_t inPosition); // of the stop to begin with
int32_t ShowColumnsDialog(xVergoDocument& ioDocument);
int32_t ShowInterlineDialog(xVergoDocument& ioDocument);
int32_t ChooseBullet(xVergoDocument& ioDocument);
bool ShowSymbolDialog(xVergoDocument& ioDocument, int32_t& ioCode);  // of "Zapf Dingbats", for a bullet
int32_t ChooseColor(xVergoDocument& ioDocument, int32_t inProperty); // for a property of the text
int32_t ShowStyleSheetDialog(xVergoDocument& ioDocument);

// The document.
int32_t PrintPreview(xVergoDocument& ioDocument);
int32_t ShowStatisticsDialog(xVergoDocument& ioDocument);
int32_t ShowInformationsDialog(xVergoDocument& ioDocument);
int32_t ShowPreferencesDialog(xVergoDocument& ioDocument);
