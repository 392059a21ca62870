// Clicks on the selected picture, in a text or on a page: it is moved, resized, or its dialog opens.
#pragma once

#include "document/xVergoPageDrawing.h"

namespace oldpack {
class VClic;
}

// Lets the mouse pull a picture's frame by two of its edges: 1 left, 3 right, or 0; 2 top, 4 bottom, or 0. Both 0:
// moves it as a whole. False when nothing came of it.
using xVergoPictureTracker =
    std::function<bool(int32_t inHorizontalEdge, int32_t inVerticalEdge, oldpack::VRect& ioFrame)>;

int32_t EditSelectedPicture(xVergoDocument& ioDocument); // in its dialog

// The picture as the view drew it that was clicked. False: the click is not for the picture.
bool EditPicture(xVergoDocument& ioDocument, const oldpack::VClic& inClick,
                 const std::optional<xVergoPictureFrame>& inPicture, const xVergoPictureTracker& inTrack);
