// Follows the mouse from a press until the button is released. Each kind of drag derives from it and says what happens
// on the way:
//
//     bool MouseDown(VClic& ioClick) override {
//         MarkDragger dragger(*this, ioClick);
//         dragger.SetAutoScroll(view);
//         if (dragger.Run()) SetMark(dragger.GetMark());
//         return true;
//     }
#pragma once

#include "controls/VClic.h"
#include "views/VFrame.h"

namespace oldpack {

class VScrolledView;

class VDragger {
public:
    VDragger(VFrame& inSource, const VClic& inClick); // in the source's coordinates
    virtual ~VDragger() = default;
    VDragger(const VDragger&) = delete;
    VDragger& operator=(const VDragger&) = delete;

    // A view that scrolls while the mouse is outside: by lines near its edge, by pages further away.
    void SetAutoScroll(VScrolledView& inView, bool inAcross = true, bool inDown = true);
    void SetCursor(int32_t inID) { fCursorID = inID; } // while it runs

    bool Run(); // false when the source was gone before the end

    // The mouse, on the desktop and in the coordinates of a frame (of its content, when it scrolls).
    VPoint GetStartPoint() const { return fStart; }
    VPoint GetCurrentPoint() const { return fCurrent; }
    VPoint GetPointIn(const VFrame& inFrame) const { return inFrame.FromScreen(fCurrent); }
    VFrame* GetTarget() const { return fTarget.Get(); } // the frame under the mouse, in any window; may be null

protected:
    virtual void BeginDrag() {}
    virtual void DragTo(int32_t inDX, int32_t inDY) {} // the mouse has moved, or the view under it has
    virtual void EndDrag() {}
    // Draws in a way that a second time undoes, as inverting does. It is undone before DragTo and before anything
    // scrolls, and drawn again afterwards.
    virtual void DrawFeedback() {}
    static void SetFeedbackPen(VPainter& ioPainter, int32_t inWidth = 1); // dotted, and inverts

private:
    void Follow(const VPoint& inMouse);
    void FindTarget();
    VPoint GetScrollStep(const VPoint& inMouse);

    VFrameRef fSource, fTarget, fScrolledView;
    VPoint fStart, fCurrent;
    int32_t fCursorID;
    int64_t fNextScroll = 0; // in ticks
    bool fScrollsAcross = false, fScrollsDown = false;
};

} // namespace oldpack
