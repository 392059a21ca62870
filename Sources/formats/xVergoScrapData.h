// What documents give to the clipboard and to drags, and take from them: the selection in as many forms as there are,
// and the best one of them that another program offers.
#pragma once

#include "document/xVergoEditing.h"
#include "system/VScrap.h"

void RegisterScrapFlavours(); // of documents; once for each area
void UnregisterScrapFlavours();

void CopyToScrap(xVergoDocument& ioDocument, oldpack::VScrap& ioScrap);
// What a person then pastes into the letter of another record shows what that has.
void MarkRecord(const xVergoDocument& inDocument, oldpack::VScrap& ioScrap);
// In place of the selection. Answer kNotExchangeData when there was nothing that a document takes.
int32_t PasteFromScrap(xVergoDocument& ioDocument, oldpack::VScrap& ioScrap,
                       xVergoAsker inAsker = xVergoAsker::kProgram);
int32_t PasteValue(xVergoDocument& ioDocument, const oldpack::VValue& inValue, // a picture, or whatever has a text
                   xVergoAsker inAsker);

void CopyRulerToScrap(xVergoDocument& ioDocument, oldpack::VScrap& ioScrap);
bool PasteRuler(xVergoDocument& ioDocument, oldpack::VScrap& ioScrap);
