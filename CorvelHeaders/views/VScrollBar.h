// A scroll bar. It belongs to a view that scrolls, which tells it how much there is and what of it shows. What the user
// does with it, it asks of that view, which moves its content and then the thumb.
#pragma once

#include "Platform/drawing/Theme.h"
#include "views/VView.h"

namespace oldpack {

enum VScrollBars : uint8_t { kNoBars = 0, kVerticalBar = 1, kHorizontalBar = 2, kBothBars = 3 };

// A view with scroll bars. They scroll it with RequestScroll.
class VScrollingView : public VView {
public:
    using VView::VView;

    // How far the arrows of a bar go, a click beside its thumb, and a step that was asked for.
    virtual VPoint GetBarLineStep(bool inBackwards) const = 0;
    virtual VPoint GetBarPageStep(bool inBackwards) const = 0;
    virtual VPoint GetBarStep(const VPoint& inStep) const = 0;
};

class VScrollBar : public VFrame {
public:
    VScrollBar(VScrollingView& inScroller, bool inHorizontal, bool inSmall = false);

    int32_t GetThickness() const; // as its look has it

    // What shows begins at the value, which ends at the maximum. With a maximum of 0 there is nothing to scroll.
    void SetRange(int32_t inValue, int32_t inMaximum, int32_t inVisible, VRedraw inRedraw);
    int32_t GetMaximum() const { return fMaximum; }
    int32_t GetValue() const { return fValue; }

    // One that isn't active looks as if there were nothing to scroll, and takes no clicks.
    void SetActive(bool inActive);

    void Draw(VPainter& ioPainter) override;
    bool MouseDown(VClic& ioClick) override;
    void Activate(bool inActive) override { Redraw(kRedrawLater); }

private:
    platform::Rect GetBox() const { return {0, 0, GetWidth(), GetHeight()}; }
    int32_t Along(const VPoint& inPoint) const { return fHorizontal ? inPoint.x : inPoint.y; }
    int32_t Across(const VPoint& inPoint) const { return fHorizontal ? inPoint.y : inPoint.x; }
    platform::ThemeScrollBar GetState() const;
    void DrawParts(VPainter& ioPainter, int32_t inState) const;
    void ShowPressed(platform::ScrollPart inPart);
    bool IsNearer(int64_t inValue) const; // than the value that it has, once the view has scrolled there
    void DragThumb(const VPoint& inStart);
    void RepeatSteps(platform::ScrollPart inPart);
    void Step(platform::ScrollPart inPart);
    void ScrollTo(int64_t inValue);

    VScrollingView& fScroller;
    int32_t fMaximum = 0, fValue = 0, fShows = 0;
    platform::ScrollPart fPressed = platform::ScrollPart::kNone;
    bool fHorizontal, fSmall;
    bool fActive = true;
};

} // namespace oldpack
