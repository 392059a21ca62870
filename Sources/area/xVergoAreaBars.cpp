#include "area/xVergoAreaBars.h"

#include "controls/VStatusBar.h"
#include "text/xVergoResources.h"

using namespace oldpack;

// Behind the base of the plug-in's resources.
constexpr int32_t kMenuBarResource = 1, kFirstToolBarResource = 2, kToolBarCount = 4;

int32_t FindToolBar(int32_t inResource) {
    const int32_t bar = inResource - GetResourceBase() - kFirstToolBarResource;
    return bar >= 0 && bar < kToolBarCount ? bar : -1;
}

VDockBar* xVergoAreaBars::FindBar(int32_t inBar) const {
    if (inBar == kStatusBar) return nullptr;
    return fArea.FindBar(GetResourceBase() +
                         (inBar == kMenuToolBar ? kMenuBarResource : kFirstToolBarResource + inBar));
}

bool xVergoAreaBars::IsBarShown(int32_t inBar) const {
    const VView* bar = inBar == kStatusBar ? static_cast<VView*>(fArea.GetStatusBar()) : FindBar(inBar);
    return bar && bar->IsVisible();
}

void xVergoAreaBars::ShowBar(int32_t inBar, bool inShow) {
    if (inShow && fIsLocked) return;
    VDockBar* bar = FindBar(inBar);
    std::erase(fHidden, bar);
    if (bar) return fArea.ShowBar(*bar, inShow);
    if (inBar == kStatusBar && fArea.GetStatusBar()) fArea.ShowStatusBar(inShow);
}

void xVergoAreaBars::SetCustomizable(int32_t inBar, bool inCustomizable) {
    if (VDockBar* bar = FindBar(inBar)) bar->SetCustomizable(inCustomizable);
}

void xVergoAreaBars::SetLocked(bool inLocked) {
    if (fIsLocked == inLocked) return;
    fIsLocked = inLocked;
    if (inLocked)
        for (VDockBar* bar : fArea.GetBars())
            if (bar->IsVisible()) fHidden.push_back(bar);
    for (VDockBar* bar : fHidden) fArea.ShowBar(*bar, !inLocked);
    if (!inLocked) fHidden.clear();
}

VProgressCallBack xVergoAreaBars::NewProgress(int32_t inMessage, int32_t inTotal) {
    VStatusBar* bar = fArea.GetStatusBar();
    if (!bar || !bar->IsShown()) return nullptr;
    VStr<255> label;
    GetPlugInText(kProgressTexts, inMessage, label);
    return [progress = std::make_shared<VStatusBarProgressIndicator>(bar, label, inTotal)](int32_t done) {
        progress->SetDone(done);
    };
}
