/*
 * Edits a control's value as text inside that control. The text comes from the command through
 * LoadFromCommand, and an optional filter shapes it, gets the keys first and corrects changes
 * under a mask. Focus is the control's business, and undo reloads the command's value instead of
 * stepping back through edits.
 */
#include "views/VNatifEditFrame.h"

#include "controls/VControl.h"
#include "controls/VInputFilter.h"
#include "controls/VKeySwitch.h"
#include "system/VIntlMgr.h"

namespace oldpack {

VNatifEditFrame::VNatifEditFrame(VControl& inControl, const VRect& inBounds)
    : VFrameTextEdit(&inControl, inBounds, {.rightToLeft = gIntl && gIntl->IsRightToLeft()}), fControl(inControl) {
    LoadFromCommand();
}

void VNatifEditFrame::LoadFromCommand() {
    VText text;
    fControl.GetCommandValueText(text);
    if (fFilter) fFilter->SetEditText(text);
    SetText(text);
    // Cleared after SetText, because GetEditCommandsMask offers undo by this flag and a freshly
    // loaded text has nothing to undo.
    SetModified(false);
}

// Pasting and dropping know nothing of a mask.
void VNatifEditFrame::Changed() {
    if (fFilter && !fFilter->GetMask().empty()) {
        VText text, fitting;
        GetText(text);
        fitting = text;
        fFilter->SetEditText(fitting);
        // Text that already fits is left alone, so it does not go through SetText again.
        if (fitting.CreateCFString() != text.CreateCFString()) SetText(fitting);
    }
    VFrameTextEdit::Changed();
}

bool VNatifEditFrame::HasFocus() const { return fControl.HasFocus(); }
bool VNatifEditFrame::RequestFocus() { return fControl.IsUsable() && fControl.RequestFocus(); }

// The tip is the control's, the cursor its own.
void VNatifEditFrame::MouseMoved(const VPoint& inPoint, bool inEntered) {
    // The control expects its own coordinates: (3, 4) in a frame at (10, 5) is passed on as (13,
    // 9).
    fControl.MouseMoved({inPoint.x + GetBounds().left, inPoint.y + GetBounds().top}, inEntered);
    VFrameTextEdit::MouseMoved(inPoint, inEntered);
}

void VNatifEditFrame::MouseLeft() { fControl.MouseLeft(); }

bool VNatifEditFrame::MouseDown(VClic& ioClick) {
    VFrameTextEdit::MouseDown(ioClick);
    if (fFilter) fFilter->AdjustSelection(*this);
    return true;
}

VFrame::KeyAnswer VNatifEditFrame::KeyDown(VKeySwitch& ioKey) {
    return fFilter ? fFilter->HandleKey(ioKey, *this) : HandleKey(ioKey);
}

// The command key makes shortcuts of all keys but those that move or erase by words.
VFrame::KeyAnswer VNatifEditFrame::HandleKey(VKeySwitch& ioKey) {
    const bool isShortcut = ioKey.GetModifiers() & VKeySwitch::kCommand && ioKey.GetCharacter();
    if (isShortcut || !HasFocus() || !IsShown()) return kKeyPassedOn;
    switch (ioKey.GetKeyCode()) {
    case kTabKey:
    case kReturnKey:
    case kEnterKey:
    case kUpKey:
    case kDownKey: return kKeyPassedOn;
    default: return VFrameTextEdit::KeyDown(ioKey);
    }
}

intptr_t VNatifEditFrame::ReceiveMessage(VFrame* inSender, int32_t inCode, intptr_t inArgument) {
    switch (inCode) {
    case VCommandMgr::kUndo:
        LoadFromCommand();
        SelectAll();
        return 1;
    case VCommandMgr::kRedo: return 1;
    // The base gets kClear with the whole text selected, whatever was selected before.
    case VCommandMgr::kClear: SelectAll(); [[fallthrough]];
    default: return VFrameTextEdit::ReceiveMessage(inSender, inCode, inArgument);
    }
}

uint32_t VNatifEditFrame::GetEditCommandsMask() const {
    // The base's answers for these three are dropped: clear depends on there being text, undo on
    // the modified flag, and redo is not offered.
    uint32_t commands = VFrameTextEdit::GetEditCommandsMask() & ~uint32_t(kCanUndo | kCanRedo | kCanClear);
    if (GetField().GetLength()) commands |= kCanClear;
    return IsModified() ? commands | kCanUndo : commands;
}

} // namespace oldpack
