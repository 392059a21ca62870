/*
 * Couples a control's bound command with an editable text field laid inside the control. Text goes
 * from the command into the field when the value or the filter changes, and Commit carries it back
 * when the user has typed. Keys go to the field first; what it passes on comes to EndTyping, where
 * Return, Enter or Escape finishes the entry and Tab moves along the bar. Edit commands, focus and
 * scrap questions are forwarded to the field, so a control without one does nothing for them or
 * answers no.
 */
#include "controls/VEditBox.h"

#include "ControlResource.h"
#include "controls/VClic.h"
#include "controls/VFocusMgr.h"
#include "controls/VKeySwitch.h"

namespace oldpack {

// ---- Controls with a field ----

void VEditControl::SetHasField(bool inHas) {
    if (inHas == (fField != nullptr)) return;
    if (inHas)
        fField = new VNatifEditFrame(*this, GetContentRect());
    else
        delete fField;
}

// The pointer is cleared here and nowhere else: SetHasField deletes the field without resetting
// fField and counts on this call. A stale pointer would make the control believe it still has a
// field.
void VEditControl::RemoveChild(VFrame& inChild) {
    if (&inChild == fField) fField = nullptr;
    VControl::RemoveChild(inChild);
}

void VEditControl::CopyFrom(const VFrame& inSource, VPainter* inPainter) {
    VControl::CopyFrom(inSource, inPainter);
    // The cast is unchecked, so the source must be a VEditControl too. Its field, or the lack of
    // one, is mirrored here, and the filter object is shared rather than cloned.
    const VNatifEditFrame* field = static_cast<const VEditControl&>(inSource).fField;
    SetHasField(field);
    if (!field) return;
    SetInputFilter(field->GetInputFilter());
}

// Without a field the filter is dropped, so SetHasField(true) has to come first. The text is
// loaded again because a filter can change how the same value is shown.
void VEditControl::SetInputFilter(std::shared_ptr<const VInputFilter> inFilter) {
    if (!fField) return;
    fField->SetInputFilter(std::move(inFilter));
    fField->LoadFromCommand();
}

void VEditControl::CommandValueChanged(VRedraw inWhen) {
    if (fField) fField->LoadFromCommand();
    VControl::CommandValueChanged(inWhen);
}

void VEditControl::SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) {
    VControl::SetSize(inWidth, inHeight, inRedraw);
    if (fField) fField->SetBoundsRect(GetContentRect(), inRedraw);
}

void VEditControl::DrawFrame(VPainter& ioPainter) {
    // The look is handed over at each drawing, so the field follows a change of the usable state
    // without being told separately.
    if (fField) fField->TakeLook(!IsUsable());
    const int32_t state = IsUsable() ? kNormalState : kDisabledState;
    DrawFramedTextBox(ioPainter, kEditFieldElement, state);
    if (HasFocus()) DrawFramedTextBox(ioPainter, kFocusRingElement, kNormalState);
}

// ---- Handing over what was typed ----

bool VEditControl::Commit() {
    // Answers true when there is nothing to hand over: no field, no typing or no command. Only a
    // refusal by SendCommand gives false, and then the old value is put back into the command.
    EndTip();
    if (!fField || !fField->IsModified() || !GetBoundCommand()) return true;
    VText before, typed;
    GetCommandValueText(before);
    fField->GetText(typed);
    // A mask with no place filled in becomes an empty text here, so its bare underscores never
    // reach the command.
    if (fField->GetInputFilter()) fField->GetInputFilter()->GetEditText(typed);
    fField->SetModified(false); // carrying it out may move the focus, which commits
    GetBoundCommand()->SetValue(typed, kRedrawLater, this);
    const VFrameRef self(*this);
    const bool isAccepted = SendCommand();
    // Carrying out the command may end this control. From here on members may be touched only if
    // the reference still answers.
    if (!self.Get()) return true;
    if (!isAccepted && GetBoundCommand()) GetBoundCommand()->SetValue(before, kRedrawLater, this);
    if (fField) fField->LoadFromCommand(); // which may have been written in another way
    if (fField && HasFocus()) fField->SelectAll();
    return isAccepted;
}

VFrame::KeyAnswer VEditControl::EndTyping(const VKeySwitch& inKey) {
    const uint16_t code = inKey.GetKeyCode();
    // Tab commits nothing in this method; it only tries to move the focus. Passed on, it reaches
    // the focus manager, which can look beyond the bar.
    if (code == kTabKey) return LeaveBy(inKey) ? kKeyHandled : kKeyPassedOn;
    const bool isReturn = code == kReturnKey || code == kEnterKey;
    if (inKey.GetModifiers() & VKeySwitch::kCommand || !(isReturn || code == kEscapeKey)) return kKeyPassedOn;
    if (!isReturn && !GetFocusManager()->GetDefaultFocus()) return kKeyPassedOn; // it may close a dialog
    const VFrameRef self(*this);
    // Escape first loads the command's value over the typed text, then takes the same way out as
    // Return.
    if (!isReturn && fField) fField->LoadFromCommand();
    if (Commit() && self.Get()) GetFocusManager()->ReturnFocus();
    return kKeyHandled;
}

// To the next control of its bar; behind the last one, Tab leads further away.
bool VEditControl::LeaveBy(const VKeySwitch& inTab) {
    // The search covers the frames below this control's parent; Shift turns its direction round.
    return GetFocusManager()->FocusNextIn(*GetParent(), inTab.GetModifiers() & VKeySwitch::kShift);
}

// ---- For the field ----

void VEditControl::GainFocus() {
    VControl::GainFocus();
    if (fField) {
        fField->GainFocus();
        fField->SelectAll();
    }
    Redraw(kRedrawLater);
}

// The click that gives the focus selects all, unless the mouse has selected a part: most people type something new.
bool VEditControl::DispatchClick(VClic& ioClick) {
    const VFrameRef self(*this);
    // This must be read before the click is dispatched, as the click itself may bring the focus. A
    // release counts as having had it, so it never selects all.
    const bool hadFocus = HasFocus() || ioClick.IsUp();
    const bool handled = VControl::DispatchClick(ioClick);
    if (self.Get() && !hadFocus && fField && !(fField->GetEditCommandsMask() & kCanCopy)) fField->SelectAll();
    return handled;
}

void VEditControl::LoseFocus(VFrame* inNext) {
    if (fField) fField->LoseFocus(inNext);
    VControl::LoseFocus(inNext);
    Redraw(kRedrawLater);
}

intptr_t VEditControl::ReceiveMessage(VFrame* inSender, int32_t inCode, intptr_t inArgument) {
    const bool isForField = inCode >= VCommandMgr::kUndo && inCode <= VCommandMgr::kSelectAll;
    // Edit commands from others go down to the field. One sent by the field itself goes to the
    // base class instead, or it would come straight back.
    if (fField && isForField && inSender != fField) return fField->ReceiveMessage(inSender, inCode, inArgument);
    return VControl::ReceiveMessage(inSender, inCode, inArgument);
}

void VEditControl::ComposeText(const VString& inText, int32_t inCaret) {
    if (fField) fField->ComposeText(inText, inCaret);
}

void VEditControl::MarkModified() {
    if (fField) fField->MarkModified();
}

bool VEditControl::AcceptsScrapFlavour(VCode inType) const { return fField && fField->AcceptsScrapFlavour(inType); }
uint32_t VEditControl::GetEditCommandsMask() const { return fField ? fField->GetEditCommandsMask() : 0; }
bool VEditControl::HandlesUndo() const { return fField && fField->HandlesUndo(); }

// ---- The edit box ----

VEditBox::VEditBox(VView* inParent, int32_t inCommand) : VEditControl(inParent, inCommand) {
    SetHasField(true);
    SetFocusable(true);
}

VEditBox::VEditBox(VView* inParent, VResourceFile& inFile, int16_t inID, int32_t inCommand) : VEditBox(inParent) {
    const ControlResource resource(*this, inFile, "XEDT"_code, inID, inCommand);
    // Without the resource the box still gets a usable size of 60 by 20. The word at 54 picks the
    // filter: -1 gives signed whole numbers, and a value unknown to Make gives no filter.
    SetBoundsRect(resource ? resource.GetBounds() : VRect(0, 0, 60, 20));
    VStr<255> title;
    resource.GetText(title, 20);
    SetTitle(title);
    SetInputFilter(VInputFilter::Make(resource.GetWord(54)));
}

void VEditBox::Draw(VPainter& ioPainter) { DrawFrame(ioPainter); }

VFrame::KeyAnswer VEditBox::KeyDown(VKeySwitch& ioKey) {
    if (!HasFocus() || !IsShown()) return kKeyPassedOn;
    EndTip();
    const KeyAnswer answer = GetField()->KeyDown(ioKey);
    // The key is passed by reference, so the field may have changed it. EndTyping judges the key
    // as it is now, not as it came in.
    return answer == kKeyPassedOn ? EndTyping(ioKey) : answer;
}

} // namespace oldpack
