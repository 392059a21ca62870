// Styled text on its way between documents: the data that the clipboard and drags carry, with the fonts and style
// sheets that the text uses; and rulers, the formatting of a paragraph alone.
#pragma once

#include "document/xVergoDocument.h"

std::vector<uint8_t> ExportNative(xVergoDocument& inDocument, const xVergoTextRange& inRange); // of the current text
// In place of the selection. When asked, data of a part of a paragraph bring the formatting of that, and computed
// objects get the values that they have here.
int32_t ImportNative(xVergoDocument& ioDocument, std::span<const uint8_t> inData, bool inWithParagraph = false,
                     bool inComputed = false);
// Styled text in place of the selection. Below a table at the end of all text, writing goes on as it would have.
int32_t InsertReceived(xVergoEngine& ioText, std::u16string_view inText);

xVergoFormat GetFirstFormat(const xVergoEngine& inText, const xVergoTextRange& inRange); // in force where it begins

std::vector<uint8_t> ExportRuler(const xVergoEngine& inText);
int32_t ImportRuler(xVergoEngine& ioText, std::span<const uint8_t> inData); // with undo
