/*
 * Draws and works a check box or a radio button, whose value is that of its command: 0 is off, 1
 * on and 2 mixed. A click that ends inside and the space key both lead to TakeNextValue, which
 * sets the command's value and then sends the command.
 */
#include "controls/VCheckBox.h"

#include "ControlResource.h"
#include "controls/VKeySwitch.h"

namespace oldpack {

VCheckRadioButton::VCheckRadioButton(VView* inParent, bool inIsRadio, int32_t inCommand)
    : VControl(inParent, inCommand), fIsRadio(inIsRadio) {
    SetDrawThroughParent(true);
}

VCheckRadioButton::VCheckRadioButton(VView* inParent, bool inIsRadio, VResourceFile& inFile, int16_t inID,
                                     int32_t inCommand)
    : VCheckRadioButton(inParent, inIsRadio, 0) {
    constexpr int32_t boxWidth = 24, usualWidth = 120, usualHeight = 20;
    const ControlResource resource(*this, inFile, "XCHK"_code, inID, inCommand);
    VRect bounds = resource.GetBounds();
    VStr<255> title;
    resource.GetText(title, 20);
    if (!title.IsEmpty()) {
        SetTitle(title);
        // Widens the bounds to the title and its box, but doesn't narrow them: a title of 130 in
        // bounds of 100 makes 154.
        bounds.width = std::max(bounds.width, ControlMeasure(*this, kControlFont).WidthOf(title) + boxWidth);
    }
    if (bounds.width <= 0) bounds.width = usualWidth;
    if (bounds.height <= 0) bounds.height = usualHeight;
    // The highest bit of this word allows the mixed state.
    fThreeStates = resource.GetWord(54) & 0x8000;
    SetBoundsRect(bounds);
}

void VCheckRadioButton::CopyFrom(const VFrame& inSource, VPainter* inPainter) {
    VControl::CopyFrom(inSource, inPainter);
    fThreeStates = static_cast<const VCheckRadioButton&>(inSource).fThreeStates;
}

void VCheckRadioButton::Draw(VPainter& ioPainter) {
    static constexpr int32_t kStates[][3] = {{kNormalState, kOnState, kMixedState},
                                             {kPressedState, kPressedOnState, kPressedMixedState},
                                             {kDisabledState, kDisabledOnState, kDisabledMixedState}};
    // The row is chosen by use, the column by value; the clamp keeps other values inside the
    // table, so 5 is drawn as mixed.
    const int32_t state = kStates[!IsUsable() ? 2 : fPressed][std::clamp(GetValue(), 0, 2)];
    DrawFramedTextBox(ioPainter, fIsRadio ? kRadioButtonElement : kCheckBoxElement, state, &GetTitle());
    if (HasFocus()) DrawFramedTextBox(ioPainter, kFocusRingElement, kNormalState);
}

bool VCheckRadioButton::MouseDown(VClic&) {
    EndTip();
    if (!IsUsable()) return true;
    const auto show = [this](bool inside) {
        fPressed = inside;
        Redraw(kRedrawNow);
    };
    // False also if the control has ended during the press, so nothing of it is touched then.
    if (TrackPress(show)) TakeNextValue();
    return true;
}

VFrame::KeyAnswer VCheckRadioButton::KeyDown(VKeySwitch& ioKey) {
    if (ioKey.GetKeyCode() != kSpaceKey || !IsUsable()) return kKeyPassedOn;
    TakeNextValue();
    return kKeyHandled;
}

int32_t VCheckRadioButton::GetNextValue() const {
    // Off goes to on, and mixed to off. From on, three states lead to mixed, a plain check box
    // goes off, and a radio button stays on.
    if (GetValue() != 1) return GetValue() == 2 ? 0 : 1;
    return fThreeStates ? 2 : fIsRadio;
}

void VCheckRadioButton::TakeNextValue() {
    const int32_t next = GetNextValue();
    if (next == GetValue()) return;
    // Set before the command is sent, so that its receiver finds the new value.
    GetBoundCommand()->SetValueLong(next, kRedrawLater);
    SendCommand();
}

} // namespace oldpack
