// Follows the mouse while it moves a picture's frame, or pulls it by an edge or a corner. With the shift key the frame
// keeps its proportions.
#pragma once

#include "views/VDragger.h"

class xVergoFrame;

class xVergoPictureDragger : public oldpack::VDragger {
public:
    // Edges: 1 left, 3 right, or 0; 2 top, 4 bottom, or 0. Both 0: the picture moves. The frame is in the content.
    xVergoPictureDragger(xVergoFrame& ioView, const oldpack::VClic& inClick, int32_t inHorizontalEdge,
                         int32_t inVerticalEdge, const oldpack::VRect& inFrame);

    const oldpack::VRect& GetFrame() const { return fFrame; }

private:
    void DragTo(int32_t inDX, int32_t inDY) override;
    void DrawFeedback() override;

    xVergoFrame& fView;
    int32_t fHorizontalEdge, fVerticalEdge;
    oldpack::VPoint fPress; // in the content
    const oldpack::VRect fOriginal;
    oldpack::VRect fFrame;
};
