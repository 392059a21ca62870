// The handles of a view splitter: an area at the start of a scroll bar, which is dragged into the view to split it, and
// the bar between two panes. What happens with them, the splitter does.
#pragma once

#include "graphics/VRect.h"
#include "views/VDragger.h"
#include "views/VFrame.h"

namespace oldpack {

class VViewSplitter;

enum VSplit : uint8_t { kSideBySide, kStacked }; // how panes lie
inline int32_t Along(VSplit inSplit, const VPoint& inPoint) { return inSplit == kSideBySide ? inPoint.x : inPoint.y; }

constexpr int32_t kSplitThickness = 5; // of areas and bars

class VSplitArea : public VFrame {
public:
    VSplitArea(VViewSplitter& inSplitter, VSplit inSplit);

    VSplit GetSplit() const { return fSplit; }
    void Draw(VPainter& ioPainter) override;
    bool MouseDown(VClic& ioClick) override;

private:
    VViewSplitter& fSplitter;
    VSplit fSplit;
};

class VSplitBar : public VFrame {
public:
    VSplitBar(VViewSplitter& inSplitter, VSplit inSplit);

    void Draw(VPainter& ioPainter) override;
    bool MouseDown(VClic& ioClick) override; // a double click removes the split

private:
    VViewSplitter& fSplitter;
    VSplit fSplit;
};

// Drags a handle: a band moves across the view, within limits, and shows where the handle would go.
class VSplitDragger : public VDragger {
public:
    // Positions are the view's, along the axis in which the panes lie.
    VSplitDragger(VView& inView, VFrame& inHandle, const VClic& inClick, VSplit inSplit, int32_t inStart,
                  int32_t inMinimum, int32_t inMaximum);

    int32_t GetDistance() const { return fPosition - fStart; }

protected:
    void DragTo(int32_t inDX, int32_t inDY) override;
    void DrawFeedback() override;

private:
    VView& fView;
    VSplit fSplit;
    int32_t fStart, fPosition, fMinimum, fMaximum;
};

} // namespace oldpack
