// Holds a scrolled view, its user frame, and a scroll bar for each direction that it is asked for. Bars, wheels and
// keys scroll the view through it; see VScrolledView.h for how it is made.
#pragma once

#include "views/VScrollBar.h"
#include "views/VScrolledView.h"

namespace oldpack {

class VViewScroller : public VScrollingView {
public:
    struct Options {
        bool small = false, barOnLeft = false;
    };
    explicit VViewScroller(VView* inParent, VScrollBars inBars = kVerticalBar);
    VViewScroller(VView* inParent, VScrollBars inBars, const Options& inOptions);
    ~VViewScroller() override { VViewScroller::Close(); }

    // Replaces the user frame and deletes the one before. Null for none.
    void SetUserFrame(VScrolledView* inFrame);
    VScrolledView* GetUserFrame() const { return fUserFrame; }

    virtual void ShowHorizontalBar(bool inShow);
    virtual void ShowVerticalBar(bool inShow);
    VScrollBar* GetHorizontalBar() const { return fHorizontalBar; } // null when it isn't shown
    VScrollBar* GetVerticalBar() const { return fVerticalBar; }

    // Scrolls the user frame as far as it goes, and what goes with it.
    virtual void ScrollUserFrameBy(const VPoint& inStep, VRedraw inRedraw = kRedrawNow);
    void RequestScroll(int32_t inDX, int32_t inDY) override;
    VPoint GetBarLineStep(bool inBackwards) const override {
        if (!fUserFrame) return {};
        return {fUserFrame->GetHorizontalLineStep(inBackwards), fUserFrame->GetVerticalLineStep(inBackwards)};
    }
    VPoint GetBarPageStep(bool inBackwards) const override {
        if (!fUserFrame) return {};
        return {fUserFrame->GetHorizontalPageStep(inBackwards), fUserFrame->GetVerticalPageStep(inBackwards)};
    }
    VPoint GetBarStep(const VPoint& inStep) const override {
        return fUserFrame ? fUserFrame->GetAllowedStep(inStep) : VPoint();
    }

    virtual void LayoutBars(VRedraw inRedraw = kRedrawLater); // after any change of size, of the content's too
    void SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) override;
    void Draw(VPainter& ioPainter) override;

protected:
    friend class VScrolledView;

    virtual void ContentResized(VRedraw inRedraw) { UpdateBars(inRedraw); } // that of the user frame
    // Moves what shows the content, by a step that the user frame allows.
    virtual void MoveUserFrameContent(const VPoint& inStep, VRedraw inRedraw);
    void UpdateBars(VRedraw inRedraw); // to what the user frame shows
    int32_t GetBarWidth() const { return fVerticalBar ? fVerticalBar->GetThickness() : 0; }
    int32_t GetBarHeight() const { return fHorizontalBar ? fHorizontalBar->GetThickness() : 0; }
    void Adopt(VScrolledView& inFrame); // makes it the user frame, where there is none
    VScrollBars GetBars() const {
        return VScrollBars((fHorizontalBar ? kHorizontalBar : 0) | (fVerticalBar ? kVerticalBar : 0));
    }
    void SetBars(VScrollBars inBars);  // without a new layout
    VScrolledView* ReleaseUserFrame(); // without deleting it
    void RemoveChild(VFrame& inChild) override;

    VScrolledView* fUserFrame = nullptr;
    VScrollBar *fHorizontalBar = nullptr, *fVerticalBar = nullptr;

private:
    void ShowBar(VScrollBar*& ioBar, bool inHorizontal, bool inShow);

    Options fOptions;
};

} // namespace oldpack
