// Where keys and clicks take the insertion point, and the free end of a selection.
#pragma once

#include "document/xVergoDocument.h"

// Each answers the place that lies next to one, backwards or forwards.
int32_t NextCharacter(const xVergoEngine& inText, int32_t inFrom, bool inBackwards);
int32_t PlaceOfBackspace(const xVergoEngine& inText, int32_t inFrom); // what lies behind it goes
int32_t NextWord(const xVergoEngine& inText, int32_t inFrom, bool inBackwards);
int32_t NextParagraph(const xVergoEngine& inText, int32_t inFrom, bool inBackwards);
int32_t NextLineEnd(const xVergoDocument& inDocument, int32_t inFrom, bool inBackwards);

void SelectWord(xVergoDocument& ioDocument); // those around the selection, with the space behind, and never the return
void SelectParagraph(xVergoDocument& ioDocument);
