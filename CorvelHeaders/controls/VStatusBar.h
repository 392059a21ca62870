// The bar below a dock view's content: items from the left and from the right, and in place of the left ones the
// progress of long work.
//
//     VStatusBarProgressIndicator progress(dock.GetStatusBar(), label, pages);
//     for (int32_t page = 0; page < pages; progress.SetDone(++page)) Print(page);
#pragma once

#include "core/VString.h"
#include "views/VView.h"

namespace oldpack {

class VProgressIndicator;
class VResourceFile;

class VStatusBar : public VView {
public:
    VStatusBar(VView* inDock, VResourceFile& inLayout, VResourceFile& inParts, int16_t inID); // from an 'XBAR'

    void BeginProgress(const VString& inLabel, int32_t inTotal); // ends the one before
    void AdvanceProgress(int32_t inBy);
    void EndProgress();

    VCode GetKindCode() const override { return "XBAR"_code; }
    void SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) override;
    void Draw(VPainter& ioPainter) override;
    bool DispatchClick(VClic&) override { return true; } // its items only show something

protected:
    void RemoveChild(VFrame& inChild) override;

private:
    void LayoutItems();

    std::vector<VFrame*> fLeft, fRight;
    VProgressIndicator* fProgress = nullptr; // the first on the left while there is one
};

// Shows itself once the work has lasted a while: short work is done without.
class VStatusBarProgressIndicator {
public:
    static constexpr int64_t kDelay = 120; // ticks

    VStatusBarProgressIndicator(VStatusBar* inBar, const VString& inLabel,
                                int32_t inTotal); // null or hidden: shows nothing
    ~VStatusBarProgressIndicator();
    VStatusBarProgressIndicator(const VStatusBarProgressIndicator&) = delete;
    VStatusBarProgressIndicator& operator=(const VStatusBarProgressIndicator&) = delete;

    void SetDone(int32_t inDone); // of the total

private:
    VFrameRef fBar;
    VStr<255> fLabel;
    int32_t fTotal;
    int64_t fShowsAt;    // in ticks
    int32_t fShown = -1; // as much as the bar knows; -1 before it knows anything
};

} // namespace oldpack
