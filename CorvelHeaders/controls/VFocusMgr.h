// Decides which frame of a window or an area receives the keys. Focusable frames stand in a chain, in the order in
// which they joined it; Tab walks along it. Frames reach their manager through VFrame::GetFocusManager, and mostly
// through RequestFocus, GainFocus and LoseFocus of their own.
#pragma once

#include "views/VFrame.h"

#include <vector>

namespace oldpack {

// The window or the area that the manager works for.
class VFocusOwner {
public:
    virtual ~VFocusOwner() = default;

    virtual void FocusWillChange() {}            // also when the change is then refused
    virtual bool MayTakeFocus() { return true; } // when a frame asks for it
};

class VFocusMgr : public VObject {
public:
    explicit VFocusMgr(VFocusOwner& inOwner) : fOwner(&inOwner) {}
    ~VFocusMgr() override;
    VFocusMgr(const VFocusMgr&) = delete;
    VFocusMgr& operator=(const VFocusMgr&) = delete;

    static VFocusMgr* GetActive(); // of the active window or area; may be null
    bool IsActive() const { return GetActive() == this; }

    VFrame* GetFocus() const { return fFocus; }
    VFrame* GetDefaultFocus() const { return fDefault; } // gets the focus when no other frame has it
    void MakeDefaultFocus(VFrame* inFrame) { fDefault = inFrame; }
    void SetFocusable(VFrame& inFrame, bool inFocusable);     // joins the chain or leaves it
    void SetFocusListener(VFrame& inFrame, bool inListening); // is told of every change
    void TakeOver(VFocusMgr& ioOther);                        // its chain and listeners

    // Moving the focus.
    bool Request(VFrame& inFrame); // whether the frame has it now
    void EnsureFocus();            // a frame that nobody sees any more doesn't keep it
    void Settle();      // the same while it is active: before and after each event, so that every key finds its frame
    void ReturnFocus(); // to the default frame, when there is one
    bool FocusNextIn(const VView& inView, bool inBackwards); // not beyond its last; a focus that can't leave stays
    bool FocusNext(bool inBackwards = false);                // whether it moved
    void HandOver(const VView& inFrom, VFrame& inTo);        // what a view has of it, before the view ends
    void Activate();
    void Deactivate();
    bool CanFocusLeave() const { return !fFocus || fFocus->CanFocusLeave(); }

    // For the focused frame. Tab leaves, or goes from the last frame to the first.
    VFrame::KeyAnswer HandleKeyDown(VKeySwitch& ioKey, bool inCycles);
    void SendKeyUp();
    void MarkFocusModified();

    // What frames report of themselves.
    void FocusTaken(VFrame& inFrame);
    void FocusGivenUp(VFrame& inFrame);
    void FrameGone(VFrame& inFrame);

private:
    void NotifyFocusChange(VFrame* inOld, VFrame* inNew);
    void MoveTo(VFrame* inFrame);
    void TakeKeys();
    VFrame* FindNext(bool inBackwards) const;

    VFocusOwner* fOwner;
    VFrame* fFocus = nullptr;
    VFrame* fDefault = nullptr;
    std::vector<VFrame*> fChain, fListeners;
};

} // namespace oldpack
