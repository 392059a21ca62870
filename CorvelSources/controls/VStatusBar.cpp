#include "controls/VStatusBar.h"

#include "BarItems.h"
#include "controls/VSmallControls.h"
#include "graphics/VPainter.h"
#include "system/VResourceFile.h"
#include "system/VSystem.h"

#include <algorithm>

namespace oldpack {

constexpr int32_t kStatusMargin = 4, kStatusTop = 3;
constexpr size_t kStatusItems = 42; // in the resource

VStatusBar::VStatusBar(VView* inDock, VResourceFile& inLayout, VResourceFile& inParts, int16_t inID) : VView(inDock) {
    constexpr int32_t margins = 5, smallest = 26;
    SetResourceID(inID);
    const StResource resource(inLayout, "XBAR"_code, inID);
    int32_t height = 0;
    if (resource.Size() > kStatusItems) {
        std::vector<VFrame*>* group = &fLeft;
        for (const BarItemRecord& record : ReadBarItems(resource.Bytes().subspan(kStatusItems))) {
            if (record.type == "XTAB"_code) group = &fRight;
            VFrame* item = CreateItem(*this, inLayout, inParts, record);
            if (!item) continue;
            if (auto* text = dynamic_cast<VTextBox*>(item)) text->SetHasFrame(false); // the bar is theirs
            group->push_back(item);
            height = std::max(height, item->GetHeight() + margins);
        }
        SetVisible(resource.Data()[1] & 0x80);
    }
    SetSize(inDock->GetWidth(), height ? height : smallest, kNoRedraw);
}

void VStatusBar::RemoveChild(VFrame& inChild) {
    std::erase(fLeft, &inChild);
    std::erase(fRight, &inChild);
    VView::RemoveChild(inChild);
}

// The right ones have their room first.
void VStatusBar::LayoutItems() {
    int32_t tallest = 0, right = GetWidth() - kStatusMargin, left = kStatusMargin;
    for (const auto* group : {&fLeft, &fRight})
        for (const VFrame* item : *group) tallest = std::max(tallest, item->GetHeight());
    const auto place = [&](VFrame& item, int32_t x, bool fits) {
        item.SetVisible(fits);
        item.SetPosition(x, (tallest - item.GetHeight()) / 2 + kStatusTop, kRedrawLater);
    };
    for (VFrame* item : fRight) {
        const int32_t x = right - item->GetWidth();
        place(*item, x, x >= kStatusMargin);
        right = x - kStatusMargin;
    }
    for (VFrame* item : fLeft) {
        const bool isCovered = fProgress && item != fProgress;
        place(*item, left, !isCovered && left + item->GetWidth() <= right);
        left += item->GetWidth() + kStatusMargin;
    }
}

void VStatusBar::SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) {
    VView::SetSize(inWidth, inHeight, kNoRedraw);
    LayoutItems();
    Redraw(inRedraw);
}

void VStatusBar::Draw(VPainter& ioPainter) {
    DrawFramedTextBox(ioPainter, kBackgroundElement, kNormalState);
    ioPainter.SetLineColor(kEdgeColor);
    ioPainter.DrawLine(0, 0, GetWidth(), 0);
}

// ---- Progress ----

void VStatusBar::BeginProgress(const VString& inLabel, int32_t inTotal) {
    constexpr int32_t height = 16;
    EndProgress();
    fProgress = &Make<VProgressIndicator>(inLabel, inTotal);
    fProgress->SetSize(fProgress->GetWidth(), height, kNoRedraw);
    fLeft.insert(fLeft.begin(), fProgress);
    LayoutItems();
    Redraw(kRedrawNow);
}

void VStatusBar::AdvanceProgress(int32_t inBy) {
    if (fProgress) fProgress->Advance(inBy);
}

void VStatusBar::EndProgress() {
    if (!fProgress) return;
    delete std::exchange(fProgress, nullptr);
    LayoutItems();
    Redraw(kRedrawLater);
}

VStatusBarProgressIndicator::VStatusBarProgressIndicator(VStatusBar* inBar, const VString& inLabel, int32_t inTotal)
    : fLabel(inLabel), fTotal(inTotal), fShowsAt(gSystem->GetTicks() + kDelay) {
    if (inBar && inBar->IsShown()) fBar = VFrameRef(*inBar);
}

VStatusBarProgressIndicator::~VStatusBarProgressIndicator() {
    auto* bar = static_cast<VStatusBar*>(fBar.Get());
    if (bar && fShown >= 0) bar->EndProgress();
}

void VStatusBarProgressIndicator::SetDone(int32_t inDone) {
    auto* bar = static_cast<VStatusBar*>(fBar.Get());
    if (!bar || (fShown < 0 && gSystem->GetTicks() < fShowsAt)) return;
    if (fShown < 0) {
        bar->BeginProgress(fLabel, fTotal);
        fShown = 0;
    }
    bar->AdvanceProgress(inDone - std::exchange(fShown, inDone));
}

} // namespace oldpack
