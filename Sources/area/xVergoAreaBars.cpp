/*
 * Turns bar numbers into resource numbers behind the plug-in's base, and shows, hides and locks
 * the area's bars. ShowBar and SetLocked share fHidden, the bars that the lock has hidden and that
 * unlocking brings back.
 */
#include "area/xVergoAreaBars.h"

#include "controls/VStatusBar.h"
#include "text/xVergoResources.h"

using namespace oldpack;

// Behind the base of the plug-in's resources.
constexpr int32_t kMenuBarResource = 1, kFirstToolBarResource = 2, kToolBarCount = 4;

// With a base of 12000, resource 12004 gives bar 2, while the menu bar, 12001, falls below 0 and
// gives -1.
int32_t GetToolBarNumber(int32_t inResource) {
    const int32_t bar = inResource - GetResourceBase() - kFirstToolBarResource;
    return bar >= 0 && bar < kToolBarCount ? bar : -1;
}

VDockBar* xVergoAreaBars::FindMenuToolBar() const { return fArea.FindBar(GetResourceBase() + kMenuBarResource); }
VDockBar* xVergoAreaBars::FindToolBar(int32_t inBar) const {
    return fArea.FindBar(GetResourceBase() + kFirstToolBarResource + inBar);
}

void xVergoAreaBars::ShowBar(VDockBar* ioBar, bool inShow) {
    if (!ioBar || (inShow && fIsLocked)) return;
    // A bar that is hidden by request during the lock leaves the list, or unlocking would bring it
    // back.
    std::erase(fHidden, ioBar);
    fArea.ShowBar(*ioBar, inShow);
}

bool xVergoAreaBars::IsStatusBarShown() const {
    const VStatusBar* bar = fArea.GetStatusBar();
    return bar && bar->IsVisible();
}

void xVergoAreaBars::ShowStatusBar(bool inShow) {
    if (fArea.GetStatusBar() && !(inShow && fIsLocked)) fArea.ShowStatusBar(inShow);
}

void xVergoAreaBars::SetLocked(bool inLocked) {
    if (fIsLocked == inLocked) return;
    fIsLocked = inLocked;
    if (inLocked)
        for (VDockBar* bar : fArea.GetBars())
            if (bar->IsVisible()) fHidden.push_back(bar);
    // Calls the area directly, because the class's own ShowBar erases from fHidden, which this
    // loop is walking.
    for (VDockBar* bar : fHidden) fArea.ShowBar(*bar, !inLocked);
    if (!inLocked) fHidden.clear();
}

VProgressCallBack xVergoAreaBars::NewProgress(xVergoProgressText inText, int32_t inTotal) {
    VStatusBar* bar = fArea.GetStatusBar();
    if (!bar || !bar->IsShown()) return nullptr;
    VStr<255> label;
    GetPlugInText(kProgressTexts, inText, label);
    // Copies of the callback share one indicator, which lives until the last copy is gone.
    return [progress = std::make_shared<VStatusBarProgressIndicator>(bar, label, inTotal)](int32_t done) {
        progress->SetDone(done);
    };
}
