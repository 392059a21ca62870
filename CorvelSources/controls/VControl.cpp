/*
 * Ties a view to a command: the control redraws itself when the command changes, sends the
 * command's number when pressed, and shows its name as a tip. The tip goes from none to waiting
 * when the mouse enters, to shown once it has rested, and to done after a press or a long time;
 * leaving starts afresh. A control marked kNever stays out of all this.
 */
#include "controls/VControl.h"

#include "controls/VClic.h"
#include "controls/VKeySwitch.h"
#include "system/VSystem.h"
#include "views/VTip.h"

namespace oldpack {

VControl::VControl(VView* inParent, int32_t inCommand) : VView(inParent) {
    if (inCommand) SetCommand(inCommand);
}

VControl::~VControl() {
    // Neither the tip nor the command may keep hold of a control that has ended.
    if (fTip == Tip::kShown) gTip->Hide();
    if (fCommand) fCommand->DetachItem(*this);
}

void VControl::SetCommand(int32_t inNumber) { Bind(inNumber ? GetCommand(inNumber) : nullptr); }

void VControl::Bind(VCommand* inCommand) {
    if (fCommand) fCommand->DetachItem(*this);
    fCommand = inCommand;
    if (fCommand) fCommand->AttachItem(*this);
    Redraw(kRedrawLater);
}

void VControl::CopyFrom(const VFrame& inSource, VPainter* inPainter) {
    VView::CopyFrom(inSource, inPainter);
    Bind(static_cast<const VControl&>(inSource).fCommand);
}

void VControl::CommandValueChanged(VRedraw inWhen) {
    if (IsShown()) Redraw(inWhen);
}

void VControl::CommandStateChanged(uint8_t, VRedraw inWhen) {
    if (IsShown()) Redraw(inWhen);
}

void VControl::CommandGone() {
    // Doesn't detach, since the command is just going through its observers for the last time.
    fCommand = nullptr;
    Redraw(kRedrawLater);
}

void VControl::GetCommandValueText(VString& outText) const {
    outText.ClearText(false);
    if (fCommand) fCommand->GetValueString(outText);
}

void VControl::SetVisible(bool inVisible) {
    if (inVisible == IsVisible()) return;
    VView::SetVisible(inVisible);
    CommandValueChanged(kRedrawLater);
}

// ---- Presses ----

bool VControl::MouseDown(VClic&) {
    EndTip();
    if (IsUsable()) SendCommand();
    return true;
}

intptr_t VControl::SendCommand(intptr_t inArgument) {
    return fCommand ? ReceiveMessage(this, fCommand->GetNumber(), inArgument) : 0;
}

bool VControl::TrackPress(const std::function<void(bool)>& inShow) {
    // The control may end while the button is held, so this is asked before each use of it.
    const VFrameRef self(*this);
    bool isInside = true;
    inShow(true);
    while (gSystem->StillDown(true)) {
        if (!self.Get()) return false;
        const bool wasInside = std::exchange(isInside, ContainsLocalPoint(GetMouseLocal()));
        if (isInside != wasInside) inShow(isInside);
    }
    if (!self.Get()) return false;
    // Outside, the last crossing has already shown it as released.
    if (isInside) inShow(false);
    return isInside;
}

// ---- The tip ----

void VControl::MouseMoved(const VPoint& inPoint, bool inEntered) {
    VView::MouseMoved(inPoint, inEntered);
    if (inEntered && fTip == Tip::kNone) fTip = Tip::kWaiting;
    if (fTip != Tip::kWaiting) return;
    // Each move starts the wait anew. If a tip was visible just before, the start lies one delay
    // back: at tick 1000 with a delay of 30 it is 970, and the next idle call can show the tip at
    // once.
    fTipStart = gSystem->GetTicks() - (gTip->WasJustVisible() ? gSystem->GetTipDelay() : 0);
}

void VControl::MouseLeft() {
    if (fTip == Tip::kShown) gTip->Hide();
    if (fTip != Tip::kNever) fTip = Tip::kNone;
}

void VControl::EndTip() {
    if (fTip == Tip::kShown) gTip->Hide();
    if (fTip != Tip::kNever) fTip = Tip::kDone;
}

void VControl::Idle(bool) {
    const int64_t rested = gSystem->GetTicks() - fTipStart, delay = gSystem->GetTipDelay();
    if (fTip == Tip::kWaiting && rested >= delay && !gSystem->EventButtonStillDown(false)) ShowTip();
    // Counted from the start of the rest, not from the showing: with a delay of 30, the tip ends
    // after 300 ticks.
    if (fTip == Tip::kShown && rested > 10 * delay) EndTip();
}

void VControl::ShowTip() {
    if (!fCommand || !IsEnabled()) return;
    VStr<255> text(fCommand->GetName());
    if (const VShortcut* shortcut = GetShortcutForCommand(fCommand->GetNumber())) {
        VStr<255> keys;
        shortcut->GetText(keys);
        text.AppendUniCString(u" (");
        text.AppendString(keys);
        text.AppendUniChar(u')');
    }
    // Without a text the tip stays waiting, and Idle will ask again.
    if (text.IsEmpty()) return;
    gTip->Show(*this, text);
    fTip = Tip::kShown;
}

} // namespace oldpack
