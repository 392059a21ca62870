/*
 * Opens a list of choices on a press or a key and carries the answer back to the bound command.
 * MouseDown and KeyDown meet in PopUpList, which runs a VDropWindow until it ends, then takes the
 * choice, commits typed text or restores the old text. While the list is open, it calls back into
 * TypeInField, FindTyped and ApplyListSelection. Rows count from 1, and 0 stands for none. Running
 * the list or sending a command may destroy the control, so a VFrameRef is checked before members
 * are touched again.
 */
#include "controls/VDropDown.h"

#include "VDropWindow.h"
#include "controls/VFocusMgr.h"
#include "core/VArrays.h"

namespace oldpack {

void VDropDown::CopyFrom(const VFrame& inSource, VPainter* inPainter) {
    VEditControl::CopyFrom(inSource, inPainter);
    fVisibleLines = static_cast<const VDropDown&>(inSource).fVisibleLines;
}

bool VDropDown::HasList() const {
    const VArrayValue* choices = GetBoundCommand() ? GetBoundCommand()->GetChoiceList() : nullptr;
    return choices && choices->GetCount() > 0;
}

// ---- Drawing ----

VRect VDropDown::GetArrowRect() const {
    const int32_t width = GetLookHandler().GetMetric(kDropDownArrowWidth);
    // With a width of 100 and an arrow of 20, the arrow covers 80 to 98, and the content next to
    // it 6 to 78.
    return {GetWidth() - width, 2, width - 2, GetHeight() - 4};
}

VRect VDropDown::GetContentRect() const { return {6, 2, GetArrowRect().left - 8, GetHeight() - 4}; }

void VDropDown::Draw(VPainter& ioPainter) {
    DrawFrame(ioPainter);
    const VRect arrow = GetArrowRect();
    DrawFramedTextBoxInRect(ioPainter, kDropDownArrowElement,
                            !IsUsable() ? kDisabledState
                            : fIsOpen   ? kPressedState
                                        : kNormalState,
                            arrow);
    if (!GetField() && GetBoundCommand()) DrawContent(ioPainter, {0, 0, arrow.left, GetHeight()});
}

// ---- The list ----

bool VDropDown::MouseDown(VClic&) {
    EndTip();
    // Read before RequestFocus changes it: after a cancel, PopUpList gives the focus back unless
    // it was here before or the user goes on in the field.
    const bool hadFocus = HasFocus();
    if (IsUsable() && RequestFocus() && HasList()) OpenList(hadFocus);
    return true;
}

// What ended it may end the form, too.
void VDropDown::OpenList(bool inHadFocus, const VKeySwitch* inFirst) {
    // Dispatched once the window and the locals of PopUpList are gone; nothing here touches a
    // member afterwards.
    if (const auto last = PopUpList(inHadFocus, inFirst)) platform::Desktop::Current().Dispatch(*last);
}

std::optional<platform::Event> VDropDown::PopUpList(bool inHadFocus, const VKeySwitch* inFirst) {
    const VFrameRef self(*this);
    // The list keeps a bare reference to the choices, so this share must outlive it, even if the
    // control goes.
    const std::shared_ptr<VArrayValue> choices = GetBoundCommand()->GetSharedChoiceList();
    const bool wasModified = GetField() && GetField()->IsModified();
    VText before;
    if (GetField()) GetField()->GetText(before);

    fIsOpen = true;
    Redraw(kRedrawNow);
    // An edited text is matched by its beginning, an unedited value as a whole.
    VDropWindow list(*this, *choices, wasModified ? FindTyped() : FindShown());
    if (inFirst) list.PressKey(*inFirst);
    const VDropWindow::Answer answer = list.Run();
    if (!self.Get()) return answer.last;
    fIsOpen = false;
    Redraw(kRedrawLater);

    if (answer.isTyping) return answer.last;
    if (answer.cancelled && GetField()) {
        GetField()->SetText(before);
        GetField()->SetModified(wasModified);
        GetField()->SelectAll();
    }
    if (answer.choice) TakeChoice(answer.choice);
    if (!self.Get()) return answer.last;
    // Choice 0 without a cancel stands for the typed text, and a failed Commit leaves the focus
    // where it is.
    const bool isRefused = !answer.cancelled && !answer.choice && !Commit();
    if (!self.Get() || isRefused) return answer.last;
    if (answer.leftBy && LeaveBy(*answer.leftBy)) return answer.last;
    const bool stays = answer.cancelled && GetField() && (inHadFocus || answer.byField);
    if (!stays) GetFocusManager()->ReturnFocus();
    return answer.last;
}

void VDropDown::TakeChoice(int32_t inChoice) {
    VText text;
    GetBoundCommand()->GetChoiceList()->GetString(text, nullptr, inChoice);
    // Cleared first, so that neither SetValue nor SendCommand finds the typed text still marked as
    // an edit.
    if (GetField()) GetField()->SetModified(false);
    GetBoundCommand()->SetValue(text, kRedrawLater);
    const VFrameRef self(*this);
    SendCommand();
    if (self.Get() && GetField()) GetField()->SelectAll();
}

void VDropDown::ApplyListSelection(int32_t inChoice) {
    // Row 0 leaves the text alone. Otherwise just the field changes; the command gets its value in
    // TakeChoice.
    if (!GetField() || !inChoice) return;
    VText text;
    GetBoundCommand()->GetChoiceList()->GetString(text, nullptr, inChoice);
    GetField()->SetText(text);
    GetField()->SelectAll();
}

// ---- Typing ----

int32_t VDropDown::FindShown() const {
    VText shown, text;
    GetCommandValueText(shown);
    const VArrayValue& choices = *GetBoundCommand()->GetChoiceList();
    for (int32_t i = 1; i <= choices.GetCount(); i++) {
        choices.GetString(text, nullptr, i);
        if (text.CompareTextOptionOff(shown) == 0) return i;
    }
    return 0;
}

int32_t VDropDown::FindTyped() const {
    VText typed, text;
    GetField()->GetText(typed);
    // An empty field gives 0, not the first row. Among Arial, Tahoma and Times, Ti gives 3.
    const VArrayValue* choices = HasList() && !typed.IsEmpty() ? GetBoundCommand()->GetChoiceList() : nullptr;
    for (int32_t i = 1; choices && i <= choices->GetCount(); i++) {
        choices->GetString(text, nullptr, i);
        if (text.BeginsWith(typed)) return i;
    }
    return 0;
}

// A word that is typed at the end is completed; numbers aren't, for 1 is as good as 10.
VFrame::KeyAnswer VDropDown::TypeInField(VKeySwitch& ioKey) {
    VNatifEditFrame& field = *GetField();
    // The field takes the key first, so that FindTyped sees the text with it.
    const KeyAnswer answer = field.KeyDown(ioKey);
    const int32_t length = field.GetField().GetLength();
    const bool isAtEnd = field.GetField().GetSelection().begin == length;
    if (answer != kKeyHandled || !ioKey.GetCharacter() || !isAtEnd || field.GetInputFilter()) return answer;
    const int32_t found = FindTyped();
    if (!found) return answer;
    VText text;
    GetBoundCommand()->GetChoiceList()->GetString(text, nullptr, found);
    field.GetField().Complete(text.CreateCFString());
    field.Redraw(kRedrawNow);
    return answer;
}

// Keys that move in a list open it; what isn't typed into is looked up there.
bool VDropDown::OpensList(const VKeySwitch& inKey) const {
    if (inKey.GetModifiers() & VKeySwitch::kCommand || !HasList()) return false;
    switch (inKey.GetKeyCode()) {
    case kUpKey:
    case kDownKey:
    case kPageUpKey:
    case kPageDownKey: return true;
    case kHomeKey:
    case kEndKey: return !GetField();
    default: return !GetField() && inKey.GetCharacter();
    }
}

VFrame::KeyAnswer VDropDown::KeyDown(VKeySwitch& ioKey) {
    if (!HasFocus() || !IsShown() || !IsUsable()) return kKeyPassedOn;
    EndTip();
    if (OpensList(ioKey)) {
        // A space or a key without a character just opens the list; any other is passed on as the
        // list's first key.
        const bool isTyped = ioKey.GetCharacter() && ioKey.GetKeyCode() != kSpaceKey;
        OpenList(true, isTyped ? &ioKey : nullptr);
        return kKeyHandled;
    }
    const KeyAnswer answer = GetField() ? TypeInField(ioKey) : kKeyPassedOn;
    return answer == kKeyPassedOn ? EndTyping(ioKey) : answer;
}

} // namespace oldpack
