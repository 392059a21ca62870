/*
 * Runs a drag in a loop of its own, until the button comes up or the source frame is gone.
 * Positions are kept in desktop coordinates, so the target may lie in another window. DrawFeedback
 * is called in pairs around each change, which suits the inverting pen of SetFeedbackPen: a second
 * drawing at the same place takes the first away.
 */
#include "views/VDragger.h"

#include "graphics/VPainter.h"
#include "system/VSystem.h"
#include "views/VCursor.h"
#include "views/VScrolledView.h"
#include "views/VWindow.h"

namespace oldpack {

VDragger::VDragger(VFrame& inSource, const VClic& inClick) : fSource(inSource), fCursorID(gCursor->GetCurrentID()) {
    const VPoint origin = inSource.GetScreenOrigin(), scrolled = inSource.GetScrollOffset();
    // The click counts from the source's scrolled content, so the scroll offset comes off before
    // the screen origin is added.
    fStart = fCurrent = {origin.x + inClick.x - scrolled.x, origin.y + inClick.y - scrolled.y};
}

void VDragger::SetAutoScroll(VScrolledView& inView, bool inAcross, bool inDown) {
    fScrolledView = VFrameRef(inView);
    fScrollsAcross = inAcross;
    fScrollsDown = inDown;
}

bool VDragger::Run() {
    const int32_t cursor = gCursor->GetCurrentID();
    gCursor->Set(fCursorID);
    FindTarget();
    BeginDrag();
    DrawFeedback();
    while (gSystem->StillDown(true) && fSource.Get()) Follow(gSystem->GetGlobalMouse());
    // Once the source is gone, neither the last DrawFeedback nor EndDrag is called.
    if (!fSource.Get()) return false;
    DrawFeedback();
    EndDrag();
    if (VFrame* target = GetTarget())
        target->AdjustCursor(GetPointIn(*target));
    else
        gCursor->Set(cursor);
    return fSource.Get();
}

void VDragger::Follow(const VPoint& inMouse) {
    const VPoint step = GetScrollStep(inMouse);
    // A mouse at rest still counts as long as there is something to scroll.
    if (inMouse == fCurrent && step == VPoint()) return;
    DrawFeedback();
    if (VFrame* view = fScrolledView.Get(); view && step != VPoint()) view->RequestScroll(step.x, step.y);
    // FindTarget looks at fCurrent, so the new place must be stored first; the old one gives the
    // distance for DragTo.
    const VPoint before = std::exchange(fCurrent, inMouse);
    FindTarget();
    DragTo(inMouse.x - before.x, inMouse.y - before.y);
    VFrame* const source = fSource.Get();
    if (!source) return;
    // Waiting updates are drawn while the feedback is off. Painted over inverted pixels, they
    // would make the next inversion leave marks.
    if (VWindow* window = source->GetParentWindow()) window->DrawWaiting();
    DrawFeedback();
}

void VDragger::SetFeedbackPen(VPainter& ioPainter, int32_t inWidth) {
    ioPainter.SetLineColor(kBlackColor);
    ioPainter.SetFillColor(kBlackColor);
    ioPainter.SetLinePattern(kDottedPattern);
    ioPainter.SetFillPattern(kDottedPattern);
    ioPainter.SetLineWidth(inWidth);
    ioPainter.SetDrawingMode(kInvertMode);
}

static VFrame* FindFrameAt(const VPoint& inOnDesktop) {
    const platform::Window* over = platform::Desktop::Current().FindWindowAt({inOnDesktop.x, inOnDesktop.y});
    VWindow* window = over ? VWindow::Find(over->GetRef()) : nullptr;
    return window ? window->HitTest(window->FromScreen(inOnDesktop)) : nullptr;
}

void VDragger::FindTarget() {
    VFrame* const target = FindFrameAt(fCurrent);
    fTarget = target ? VFrameRef(*target) : VFrameRef();
}

// How far the mouse is beyond an edge, as a direction: 1 near it, 2 further away.
static int32_t GetReach(int32_t inPlace, int32_t inStart, int32_t inLength) {
    // With a start of 100 and a length of 200, place 90 gives -1, 60 gives -2, 300 gives 0 and 340
    // gives 2.
    constexpr int32_t near = 32;
    const int32_t before = inStart - inPlace, behind = inPlace - inStart - inLength;
    if (before > 0) return before > near ? -2 : -1;
    return behind <= 0 ? 0 : behind > near ? 2 : 1;
}

// It scrolls on while the mouse stays outside, no matter how often it moves.
VPoint VDragger::GetScrollStep(const VPoint& inMouse) {
    constexpr int64_t linePause = 2, pagePause = 12; // ticks
    const auto* view = static_cast<const VScrolledView*>(fScrolledView.Get());
    const int64_t now = gSystem->GetTicks();
    if (!view || now < fNextScroll) return {};
    const VPoint origin = view->GetScreenOrigin();
    const int32_t across = fScrollsAcross ? GetReach(inMouse.x, origin.x, view->GetWidth()) : 0;
    const int32_t down = fScrollsDown ? GetReach(inMouse.y, origin.y, view->GetHeight()) : 0;
    const auto step = [](int32_t reach, int32_t line, int32_t page) {
        const int32_t size = std::abs(reach) == 2 ? page : reach ? line : 0;
        return reach < 0 ? -size : size;
    };
    const VPoint allowed = view->GetAllowedStep(
        {step(across, view->GetHorizontalLineStep(across < 0), view->GetHorizontalPageStep(across < 0)),
         step(down, view->GetVerticalLineStep(down < 0), view->GetVerticalPageStep(down < 0))});
    // The pause begins only when something can scroll. The larger reach sets it for both
    // directions: 1 across and -2 down wait 12 ticks.
    if (allowed != VPoint())
        fNextScroll = now + (std::max(std::abs(across), std::abs(down)) == 2 ? pagePause : linePause);
    return allowed;
}

} // namespace oldpack
