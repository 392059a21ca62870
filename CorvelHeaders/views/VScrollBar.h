// A scroll bar. It belongs to a scroller, which tells it how much there is and what of it shows. What the user does
// with it, it asks of the scroller, which moves its content and then the thumb.
#pragma once

#include "graphics/VLook.h"
#include "views/VFrame.h"

namespace platform {
struct ThemeScrollBar;
enum class ScrollPart : uint8_t;
} // namespace platform

namespace oldpack {

class VViewScroller;

class VScrollBar : public VFrame {
public:
    VScrollBar(VViewScroller& inScroller, bool inHorizontal, bool inSmall = false);

    bool IsHorizontal() const { return fHorizontal; }
    int32_t GetThickness() const { return fHorizontal ? GetHeight() : GetWidth(); }

    // What can be scrolled by, and how much shows. With a maximum of 0 there is nothing to scroll.
    void SetRange(int32_t inMaximum, int32_t inVisible, VRedraw inRedraw);
    void SetValue(int32_t inValue, VRedraw inRedraw); // from 0 to the maximum
    int32_t GetMaximum() const { return fMaximum; }
    int32_t GetValue() const { return fValue; }

    // A frozen bar looks as if there were nothing to scroll, and takes no clicks.
    void SetFrozen(bool inFrozen);
    bool IsFrozen() const { return fFrozen; }

    void SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) override; // its look knows the thickness
    void Draw(VPainter& ioPainter) override;
    bool MouseDown(VClic& ioClick) override;
    void Activate(bool inActive) override { Redraw(kRedrawLater); }

private:
    platform::ThemeScrollBar GetState() const;
    platform::ScrollPart FindPart(const VPoint& inPoint) const;
    void DrawParts(VPainter& ioPainter);
    void Press(platform::ScrollPart inPart);
    void DragThumb(const VPoint& inStart);
    void RepeatSteps(platform::ScrollPart inPart);
    void Step(platform::ScrollPart inPart);
    void Ask(int32_t inDistance);

    VViewScroller& fScroller;
    int32_t fMaximum = 0, fValue = 0, fVisibleLength = 0;
    platform::ScrollPart fPressed{};
    bool fHorizontal, fSmall;
    bool fFrozen = false;
};

} // namespace oldpack
