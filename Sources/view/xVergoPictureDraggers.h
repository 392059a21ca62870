// Follow the mouse with a picture's frame, which is drawn on the way.
#pragma once

#include "views/VDragger.h"

class xVergoFrame;

class xVergoPictureDragger : public oldpack::VDragger {
public:
    xVergoPictureDragger(xVergoFrame& ioView, const oldpack::VClic& inClick, const oldpack::VRect& inFrame);

    const oldpack::VRect& GetFinalRect() const { return fRect; } // in the content, as the frame is given

protected:
    oldpack::VPoint GetWay() const; // that the mouse has gone

    xVergoFrame& fView;
    const oldpack::VRect fOriginal;
    oldpack::VRect fRect;

private:
    void DrawFeedback() override;

    const oldpack::VPoint fPress;
};

// Moves it.
class xVergoPagePictDragger : public xVergoPictureDragger {
public:
    using xVergoPictureDragger::xVergoPictureDragger;

private:
    void DragTo(int32_t inDX, int32_t inDY) override;
};

// Pulls it by an edge or a corner. With the shift key it keeps its proportions.
class xVergoPictResizeDragger : public xVergoPictureDragger {
public:
    // Edges: 1 left, 3 right, or 0; 2 top, 4 bottom, or 0.
    xVergoPictResizeDragger(xVergoFrame& ioView, const oldpack::VClic& inClick, const oldpack::VRect& inFrame,
                            int32_t inHorizontalEdge, int32_t inVerticalEdge)
        : xVergoPictureDragger(ioView, inClick, inFrame), fHorizontalEdge(inHorizontalEdge),
          fVerticalEdge(inVerticalEdge) {}

private:
    void DragTo(int32_t inDX, int32_t inDY) override;

    int32_t fHorizontalEdge, fVerticalEdge;
};
