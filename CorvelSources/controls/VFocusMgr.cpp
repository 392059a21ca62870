/*
 * Keeps track of which frame gets the keys and which manager is the active one, held in gActive.
 * Changes start here through MoveTo, or begin at a frame and arrive as FocusTaken, FocusGivenUp or
 * FrameGone. Frames and listeners can therefore change fFocus in the middle of a method, which is
 * why it is tested again after calls to them. fChain gives the order for Tab, fDefault the frame
 * that the focus falls back to.
 */
#include "controls/VFocusMgr.h"

#include "controls/VKeySwitch.h"
#include "core/VTools.h"
#include "views/VView.h"

#include <algorithm>

namespace oldpack {

static VFocusMgr* gActive = nullptr;

VFocusMgr* VFocusMgr::GetActive() { return gActive; }

VFocusMgr::~VFocusMgr() {
    if (gActive == this) gActive = nullptr;
}

// Adding a member twice keeps its old place, so the Tab order is that of the first registration.
// Removing one that is not there does nothing.
static void SetMember(std::vector<VFrame*>& ioFrames, VFrame& inFrame, bool inIsMember) {
    const bool isMember = std::ranges::count(ioFrames, &inFrame);
    if (isMember && !inIsMember) std::erase(ioFrames, &inFrame);
    if (!isMember && inIsMember) ioFrames.push_back(&inFrame);
}

void VFocusMgr::SetFocusable(VFrame& inFrame, bool inFocusable) { SetMember(fChain, inFrame, inFocusable); }
void VFocusMgr::SetFocusListener(VFrame& inFrame, bool inListening) { SetMember(fListeners, inFrame, inListening); }

void VFocusMgr::TakeOver(VFocusMgr& ioOther) {
    // The other manager's lists are emptied before the loop, and its frames are appended behind
    // those already here in their old order.
    for (VFrame* frame : std::exchange(ioOther.fChain, {})) SetFocusable(*frame, true);
    for (VFrame* frame : std::exchange(ioOther.fListeners, {})) SetFocusListener(*frame, true);
}

// Listeners may stop listening, or end, while others are told.
void VFocusMgr::NotifyFocusChange(VFrame* inOld, VFrame* inNew) {
    // The loop runs over a copy, since a listener may change the list. Looking each one up in the
    // real list skips those that have left meanwhile.
    for (VFrame* listener : std::vector(fListeners))
        if (std::ranges::count(fListeners, listener)) listener->FocusChanged(inOld, inNew);
}

// ---- Moving ----

void VFocusMgr::MoveTo(VFrame* inFrame) {
    // The reference turns null if the new frame ends while listeners or the old focus react. The
    // focus is then simply empty. Passing null clears the focus on purpose.
    const VFrameRef next = inFrame ? VFrameRef(*inFrame) : VFrameRef();
    NotifyFocusChange(fFocus, inFrame);
    if (fFocus) fFocus->LoseFocus(next.Get());
    fFocus = next.Get();
    if (fFocus) fFocus->GainFocus();
}

bool VFocusMgr::Request(VFrame& inFrame) {
    fOwner->FocusWillChange();
    if (fFocus == &inFrame) return true;
    // The present focus can refuse to leave, and then nothing moves.
    if (!fOwner->MayTakeFocus() || !CanFocusLeave()) return false;
    MoveTo(&inFrame);
    // GainFocus may already have sent the focus elsewhere, so success is read from the result.
    return fFocus == &inFrame;
}

VFrame* VFocusMgr::FindNext(bool inBackwards) const {
    const int64_t count = std::ssize(fChain);
    // Going back is a step of count - 1 modulo count: with 4 frames, index 1 leads to (1 + 3) % 4
    // = 0, then to 3. Without a focus the start is chosen so that the first step lands on index 0
    // forwards or on the last one backwards. The present focus is tried last, so it can be the
    // answer itself.
    const int64_t step = inBackwards ? count - 1 : 1;
    const int64_t start = std::ranges::find(fChain, fFocus) - fChain.begin();
    int64_t at = start == count ? (inBackwards ? 0 : count - 1) : start; // without a focus from either end
    for (int64_t i = 0; i < count; i++) {
        at = (at + step) % count;
        if (fChain[size_t(at)]->CanTakeFocus()) return fChain[size_t(at)];
    }
    return nullptr;
}

bool VFocusMgr::FocusNextIn(const VView& inView, bool inBackwards) {
    std::vector<VFrame*> frames = fChain;
    if (inBackwards) std::ranges::reverse(frames);
    const auto focus = std::ranges::find(frames, fFocus);
    // The search starts at the focus and does not wrap round. If the focus is not in the chain, it
    // starts at the end and finds nothing.
    const auto next = std::find_if(focus, frames.end(), [&](const VFrame* frame) {
        return frame != fFocus && inView.IsAncestorOf(*frame) && frame->CanTakeFocus();
    });
    if (next == frames.end()) return false;
    // A focus that refuses to leave still gives true: there was a next frame, so Tab must not lead
    // out of the view.
    if (CanFocusLeave()) MoveTo(*next);
    return true;
}

bool VFocusMgr::FocusNext(bool inBackwards) {
    if (!CanFocusLeave()) return false;
    // If the focused frame belongs to another manager, that one knows the order around it and does
    // the move.
    if (fFocus)
        if (VFocusMgr* manager = fFocus->GetFocusManager(); manager && manager != this)
            return manager->FocusNext(inBackwards);
    VFrame* next = FindNext(inBackwards);
    if (next == fFocus) return false;
    MoveTo(next);
    return true;
}

void VFocusMgr::HandOver(const VView& inFrom, VFrame& inTo) {
    if (fDefault && inFrom.IsAncestorOf(*fDefault)) fDefault = &inTo;
    if (fFocus && inFrom.IsAncestorOf(*fFocus)) inTo.GainFocus();
}

// What was typed where nobody sees it any more is handed over.
void VFocusMgr::EnsureFocus() {
    if (VFrame* const hidden = fFocus; hidden && hidden != fDefault && !hidden->IsShown()) {
        // Asked only for its effect, the handing over; the answer is ignored because a hidden
        // frame cannot keep the focus.
        hidden->CanFocusLeave();
        if (fFocus == hidden) hidden->LoseFocus(nullptr);
    }
    if (fFocus) return;
    if (!fDefault) {
        FocusNext();
        return;
    }
    NotifyFocusChange(nullptr, fDefault);
    if (!fFocus && fDefault) fDefault->GainFocus();
}

void VFocusMgr::Settle() {
    if (IsActive()) EnsureFocus();
}

void VFocusMgr::ReturnFocus() {
    if (fDefault && fFocus != fDefault) Request(*fDefault);
}

// From whoever had them.
void VFocusMgr::TakeKeys() {
    if (gActive && gActive != this) gActive->Deactivate();
    gActive = this;
}

void VFocusMgr::Activate() {
    TakeKeys();
    // Without a default frame the manager takes the keys but focuses nothing by itself.
    if (fDefault) EnsureFocus();
}

void VFocusMgr::Deactivate() {
    if (gActive == this) gActive = nullptr;
    if (!fFocus) return;
    NotifyFocusChange(fFocus, nullptr);
    if (fFocus) fFocus->LoseFocus(nullptr); // which reports it
}

// ---- Keys ----

VFrame::KeyAnswer VFocusMgr::HandleKeyDown(VKeySwitch& ioKey, bool inCycles) {
    if (fFocus)
        if (const VFrame::KeyAnswer answer = fFocus->KeyDown(ioKey); answer != VFrame::kKeyPassedOn) return answer;
    // The key is read only after the focused frame had it, as that frame may have turned it into a
    // Tab: a masked field does so when the caret runs out of places.
    if (ioKey.GetKeyCode() != kTabKey) return VFrame::kKeyPassedOn;
    const bool backwards = ioKey.GetModifiers() & VKeySwitch::kShift;
    if (inCycles) return FocusNext(backwards) ? VFrame::kKeyHandled : VFrame::kKeyPassedOn;
    if (!CanFocusLeave()) return VFrame::kKeyPassedOn;
    // Where Tab does not cycle, the focus is given up here, and the answer tells the caller in
    // which direction to go on.
    Deactivate();
    return backwards ? VFrame::kShiftTabLeaves : VFrame::kTabLeaves;
}

void VFocusMgr::SendKeyUp() {
    if (fFocus) fFocus->KeyUp();
}

void VFocusMgr::MarkFocusModified() {
    if (fFocus) fFocus->MarkModified();
}

// ---- Reports ----

void VFocusMgr::FocusTaken(VFrame& inFrame) {
    fOwner->FocusWillChange();
    if (fFocus && fFocus != &inFrame) {
        NotifyFocusChange(fFocus, &inFrame);
        if (fFocus) fFocus->LoseFocus(&inFrame);
    }
    // Any other manager loses its focus before this one records the new frame, so the keys have
    // one receiver.
    TakeKeys();
    fFocus = &inFrame;
}

void VFocusMgr::FocusGivenUp(VFrame& inFrame) {
    fOwner->FocusWillChange();
    if (fFocus != &inFrame) return;
    NotifyFocusChange(&inFrame, nullptr);
    fFocus = nullptr;
}

void VFocusMgr::FrameGone(VFrame& inFrame) {
    // LoseFocus is not called on a frame that is ending. Listeners hear of it first, then each
    // pointer to the frame is dropped: focus, default, chain and listeners.
    if (fFocus == &inFrame) {
        NotifyFocusChange(&inFrame, nullptr);
        fFocus = nullptr;
    }
    if (fDefault == &inFrame) fDefault = nullptr;
    SetFocusable(inFrame, false);
    SetFocusListener(inFrame, false);
}

} // namespace oldpack
