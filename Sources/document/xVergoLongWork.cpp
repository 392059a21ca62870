/*
 * Makes the callback by which long work reports progress and Escape stops it. Offscreen areas get
 * none; while hidden or not stoppable, they get only the bar's own.
 */
#include "document/xVergoLongWork.h"

#include "Platform/desktop/Events.h"
#include "system/VSystem.h"

using namespace oldpack;

VProgressCallBack xVergoLongWork::NewProgress(xVergoProgressText inText, int32_t inTotal) {
    constexpr int64_t patience = 15, round = 6; // ticks: nobody stops what is over in a moment
    if (fOwner.IsOffscreen()) return nullptr;
    const auto show = fOwner.GetAreaBars().NewProgress(inText, inTotal);
    if (!fIsStoppable || !fOwner.IsShown()) return show;
    return [this, show, next = gSystem->GetTicks() + patience](int32_t inDone) mutable {
        if (show) show(inDone);
        const int64_t now = gSystem->GetTicks();
        // Escape is first looked for after 15 ticks, then at least 6 apart.
        if (now < next || !fIsStoppable) return;
        next = now + round;
        gCursor->Set(VCursor::kWatch);
        if (platform::Desktop::Current().TakeEscape()) throw Stopped();
    };
}
