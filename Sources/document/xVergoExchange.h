// Styled text on its way between documents: the data that the clipboard and drags carry, with the fonts and style
// sheets that the text uses; and rulers, the formatting of a paragraph alone.
#pragma once

#include "document/xVergoDocument.h"

std::vector<uint8_t> ExportNative(xVergoDocument& inDocument);                     // the selection
int32_t ImportNative(xVergoDocument& ioDocument, std::span<const uint8_t> inData); // in its place
int32_t ImportNativeWithUndo(xVergoDocument& ioDocument, std::span<const uint8_t> inData);

xVergoFormat GetFirstFormat(const xVergoEngine& inText); // in force where the selection begins

std::vector<uint8_t> ExportRuler(const xVergoEngine& inText);
int32_t ImportRuler(xVergoEngine& ioText, std::span<const uint8_t> inData); // with undo
