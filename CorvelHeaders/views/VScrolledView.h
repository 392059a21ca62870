// A view whose content is larger than its frame. It shows a part of it, from a scroll position on, and draws and takes
// clicks in the coordinates of the content; what it holds is placed in these too.
//
//     struct Table : VScrolledView {
//         void Draw(VPainter& ioPainter) override; // draws what the painter's clip shows of the content
//     };
//     auto& scroller = window.Make<VViewScroller>(kVerticalBar);
//     auto& table = scroller.Make<Table>();
//     scroller.SetUserFrame(&table);
//     table.SetContentHeight(20 * rows);
//
// The scroller around it has the bars. Scrolling moves the pixels that stay, and draws the others at once.
#pragma once

#include "views/VView.h"

namespace oldpack {

class VViewScroller;

class VScrolledView : public VView {
public:
    static constexpr int32_t kAsFrame = -1; // as wide or as high as the frame, whatever that is

    using VView::VView;
    ~VScrolledView() override;

    void SetContentSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw = kRedrawLater);
    void SetContentWidth(int32_t inWidth, VRedraw inRedraw = kRedrawLater) {
        SetContentSize(inWidth, fContentHeight, inRedraw);
    }
    void SetContentHeight(int32_t inHeight, VRedraw inRedraw = kRedrawLater) {
        SetContentSize(fContentWidth, inHeight, inRedraw);
    }
    int32_t GetContentWidth() const { return fContentWidth == kAsFrame ? GetWidth() : fContentWidth; }
    int32_t GetContentHeight() const { return fContentHeight == kAsFrame ? GetHeight() : fContentHeight; }

    // The content's point at the top left corner. It stays where the content still fills the frame, if it is that
    // large.
    VPoint GetScrollOffset() const override { return fScrolled; }
    void SetScrollPosition(int32_t inX, int32_t inY,
                           VRedraw inRedraw = kRedrawNow); // as near as it can; the bars follow
    void SetHorizontalScroll(int32_t inX, VRedraw inRedraw = kRedrawNow) {
        SetScrollPosition(inX, fScrolled.y, inRedraw);
    }
    void SetVerticalScroll(int32_t inY, VRedraw inRedraw = kRedrawNow) {
        SetScrollPosition(fScrolled.x, inY, inRedraw);
    }
    VPoint GetScrollLimit() const;
    // What the content allows of a step.
    int32_t ClampHorizontalStep(int32_t inStep) const;
    int32_t ClampVerticalStep(int32_t inStep) const;
    VPoint ClampStep(const VPoint& inStep) const {
        return {ClampHorizontalStep(inStep.x), ClampVerticalStep(inStep.y)};
    }
    VPoint GetAllowedStep(const VPoint& inStep) const;

    // How far the arrows of a bar go, and a click beside its thumb.
    virtual int32_t GetHorizontalLineStep(bool inBackwards) const { return 20; }
    virtual int32_t GetVerticalLineStep(bool inBackwards) const { return 20; }
    virtual int32_t GetHorizontalPageStep(bool inBackwards) const { return GetWidth() - 10; }
    virtual int32_t GetVerticalPageStep(bool inBackwards) const { return GetHeight() - 10; }
    bool HandleScrollKey(const VKeySwitch& inKey); // arrows, Page Up and Down, Home and End; false for others

    void SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) override;
    VFrame* Clone(VView& inParent, VPainter* inPainter) const override;

protected:
    virtual int32_t FilterVerticalStep(int32_t inStep) const { return inStep; } // to whole lines, say

    void CopyFrom(const VFrame& inSource, VPainter* inPainter) override;

private:
    friend class VViewScroller;

    void StayWithinContent(VRedraw inRedraw);
    void ScrollContent(const VPoint& inStep, VRedraw inRedraw); // by no more than ClampStep allows

    VViewScroller* fScroller = nullptr; // whose user frame it is
    VPoint fScrolled;
    int32_t fContentWidth = kAsFrame, fContentHeight = kAsFrame;
};

} // namespace oldpack
