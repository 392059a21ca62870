/*
 * Tells frames when the pointer enters, moves over and leaves them. fUnder remembers who has the
 * mouse between calls, and it is asked anew each time.
 */
#include "views/VMouseTracker.h"

#include "controls/VClic.h"
#include "views/VCursor.h"

namespace oldpack {

static VClic In(const VFrame& inFrame, const VClic& inInWindow) {
    VClic click = inInWindow;
    const VPoint where = inFrame.FromWindow(inInWindow);
    click.SetPosition(where.x, where.y);
    return click;
}

void VMouseTracker::Move(VFrame& ioRoot, const VClic& inInWindow, bool inIsDown) {
    // Found without a new search, so a drag goes on reaching its frame when the pointer is outside
    // it.
    if (VFrame* under = fUnder.Get(); under && inIsDown && under->TracksMouseWhileDown()) {
        VClic click = In(*under, inInWindow);
        under->MouseDragged(click);
        return;
    }
    const VClic inRoot = In(ioRoot, inInWindow);
    const bool isInside = ioRoot.ContainsLocalPoint(inRoot);
    VFrame* const target = isInside ? ioRoot.FindTarget(inRoot, false) : nullptr;
    const bool entered = target != fUnder.Get();
    if (entered) {
        Leave();
        if (!target) return;
        fUnder = VFrameRef(*target);
        gCursor->Set(VCursor::kKeep); // whoever had the mouse before may have set another one
    }
    if (target) target->MouseMoved(In(*target, inInWindow), entered);
}

void VMouseTracker::CatchUp(VFrame& ioRoot) {
    VClic now = VClic::Now();
    const VPoint window = ioRoot.GetWindowPosition();
    // A pointer at (130, 70) with the window at (100, 50) becomes (30, 20), which is what Move
    // expects.
    now.SetPosition(now.x - window.x, now.y - window.y);
    if (now.IsUp()) Move(ioRoot, now, false);
}

void VMouseTracker::Leave() {
    // Emptied before the call, so a MouseLeft that leads back here finds nobody to notify twice.
    VFrame* const left = std::exchange(fUnder, {}).Get();
    if (left) left->MouseLeft();
}

} // namespace oldpack
