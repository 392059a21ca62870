// Draws documents: in views, on paper and into pictures.
#pragma once

#include "document/xVergoDocument.h"

namespace oldpack {
class VPainter;
class VPictData;
} // namespace oldpack

// The part of a view that lies in a rectangle of its content.
struct xVergoViewDrawing {
    oldpack::VRect update;
    int32_t pageLeft = 0;        // where pages begin; the text of normal view has its margin behind it
    bool hasFocus = false;       // the colour of the selection
    bool selectionImage = false; // nothing but the selected text, for a drag
};
void DrawPage(xVergoDocument& ioDocument, oldpack::VPainter& ioPainter, const xVergoViewDrawing& inDrawing);

// One page as it is printed, its paper's corner at the origin.
void PrintPage(xVergoDocument& ioDocument, oldpack::VPainter& ioPainter, int32_t inPage);
std::unique_ptr<oldpack::VPictData> MakePagePicture(xVergoDocument& ioDocument, int32_t inPage); // -1: blank paper

// The frame and handles of the selected picture, which the document remembers.
void DrawPictureHandles(xVergoDocument& ioDocument, oldpack::VPainter& ioPainter, const oldpack::VRect& inPicture);
