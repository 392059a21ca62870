// Draws documents: in views, on paper and into pictures.
#pragma once

#include "document/xVergoDocument.h"

namespace oldpack {
class VPainter;
class VPictData;
} // namespace oldpack

// The selected picture, as a view drew it last: its frame and what it can be pulled by, in the view's content.
struct xVergoPictureFrame {
    oldpack::VRect frame;
    std::array<oldpack::VRect, 8> handles; // corners from top left in reading order; then top, bottom, left, right
    bool hasTopAndBottom = false, hasLeftAndRight = false;
    xVergoAreaNumber area = kBody; // whose text it stands in
};

// The part of a view that lies in a rectangle of its content.
struct xVergoViewDrawing {
    oldpack::VRect update;
    int32_t pageLeft = 0;        // where pages begin; the text of normal view has its margin behind it
    bool hasFocus = false;       // the colour of the selection
    bool selectionImage = false; // nothing but the selected text, for a drag
    std::optional<xVergoPictureFrame>* picture = nullptr; // which the view keeps for clicks; null: without handles
};
void DrawPage(xVergoDocument& ioDocument, oldpack::VPainter& ioPainter, const xVergoViewDrawing& inDrawing);

// One page as it is printed, its paper's corner at the origin.
void PrintPage(xVergoDocument& ioDocument, oldpack::VPainter& ioPainter, int32_t inPage);
std::unique_ptr<oldpack::VPictData> MakePagePicture(xVergoDocument& ioDocument, int32_t inPage); // -1: blank paper

xVergoPictureFrame DrawPictureHandles(oldpack::VPainter& ioPainter, const oldpack::VRect& inPicture);
