#include "controls/VPushButton.h"

#include "ControlResource.h"
#include "controls/VClic.h"
#include "controls/VKeySwitch.h"
#include "system/VSystem.h"
#include "views/VCursor.h"

#include <algorithm>

namespace oldpack {

VPushButton::VPushButton(VView* inParent, VResourceFile& inFile, int16_t inID, int32_t inCommand) : VControl(inParent) {
    enum Flags { kRepeats = 0x8000, kStaysDown = 0x4000, kSmallTitle = 0x2000, kNoFace = 0x1000, kIconList = 0x0800 };
    const ControlResource resource(*this, inFile, "XBUT"_code, inID, inCommand);
    if (!resource) {
        SetBoundsRect({0, 0, 60, 20});
        return;
    }
    const int32_t flags = resource.GetWord(56);
    fRepeats = flags & kRepeats;
    fStaysDown = flags & kStaysDown;
    fSmallTitle = flags & kSmallTitle;
    fHasFace = !(flags & kNoFace);
    if (const int16_t icon = resource.GetWord(52)) LoadIcons(inFile, icon, flags & kIconList);

    constexpr int32_t iconMargin = 4, titleMargin = 16, smallest = 16;
    int32_t width = 0, height = 0;
    if (const VIcon* icon = GetIcon(kNormalIcon)) width = icon->width + iconMargin, height = icon->height + iconMargin;
    VStr<255> title;
    resource.GetText(title, 20);
    if (!title.IsEmpty()) {
        SetTitle(title);
        ControlMeasure measure(*this, kControlFont);
        width += measure.WidthOf(title) + titleMargin;
        height = std::max<int32_t>(height, measure.GetFontLineHeight() + 4);
    }
    const VRect bounds = resource.GetBounds();
    SetBoundsRect({bounds.left, bounds.top, std::max({bounds.width, width, smallest}),
                   std::max({bounds.height, height, smallest})});
}

VPushButton::~VPushButton() {
    if (fGroup.command) fGroup.command->DetachItem(fGroup);
}

void VPushButton::CopyFrom(const VFrame& inSource, VPainter* inPainter) {
    VControl::CopyFrom(inSource, inPainter);
    const auto& source = static_cast<const VPushButton&>(inSource);
    fIcons = source.fIcons;
    fRepeats = source.fRepeats, fStaysDown = source.fStaysDown, fRollover = source.fRollover;
    fHasFace = source.fHasFace, fSmallTitle = source.fSmallTitle;
    JoinGroup(source.fGroup.command);
}

void VPushButton::LoadIcons(VResourceFile& inFile, int16_t inID, bool inIsList) {
    std::array<int16_t, 4> ids{inID};
    if (inIsList) {
        const StResource list(inFile, "XIC#"_code, inID);
        if (list.Size() < 2 * ids.size()) return;
        for (size_t i = 0; i < ids.size(); i++) ids[i] = platform::GetI16(list.Data() + 2 * i);
    }
    auto icons = std::make_unique<Icons>();
    for (size_t i = 0; i < ids.size(); i++)
        if (ids[i]) (*icons)[i] = std::make_unique<VIcon>(ids[i], &inFile);
    fIcons = std::move(icons);
}

// ---- Drawing ----

int32_t VPushButton::GetDrawnState() const {
    if (!IsUsable()) return kDisabledState;
    const int32_t value = std::clamp(GetValue(), 0, 2);
    if (fPressed) return value == 1 ? kPressedOnState : value == 2 ? kPressedMixedState : kPressedState;
    return fUnderMouse ? kHotState + value : value;
}

void VPushButton::Draw(VPainter& ioPainter) {
    const int32_t state = GetDrawnState();
    const VIcon* icon = GetIcon(kNormalIcon);
    ioPainter.SetFont(fSmallTitle ? kSmallControlFont : kControlFont);
    if (fHasFace) {
        const int32_t face = fRollover ? kFlatButtonElement : kButtonElement;
        DrawFramedTextBox(ioPainter, face, state, icon ? nullptr : &GetTitle());
    }
    if (!icon) return;
    DrawIcon(ioPainter, state);
    const int32_t left = icon->width + 4;
    if (!GetTitle().IsEmpty())
        DrawFramedTextBoxInRect(ioPainter, kButtonLabelElement, state, {left, 0, GetWidth() - left, GetHeight()},
                                &GetTitle());
}

void VPushButton::DrawIcon(VPainter& ioPainter, int32_t inState) {
    const auto [role, otherwise] = [&]() -> std::pair<IconRole, VIconMode> {
        switch (inState) {
        case kDisabledState: return {kDisabledIcon, kFadedIcon};
        case kMixedState:
        case kHotMixedState:
        case kPressedMixedState: return {kMixedIcon, kDarkenedIcon};
        case kPressedState:
        case kPressedOnState:
        case kOnState: return {kDownIcon, kPlainIcon};
        default: return {kNormalIcon, kPlainIcon};
        }
    }();
    const VIcon& icon = GetIcon(role) ? *GetIcon(role) : *GetIcon(kNormalIcon);
    const int32_t x = GetTitle().IsEmpty() ? (GetWidth() - icon.width) / 2 : 2, y = (GetHeight() - icon.height) / 2;
    ioPainter.PushOrigin(x, y);
    ioPainter.DrawIcon(icon, GetIcon(role) ? kPlainIcon : otherwise);
    ioPainter.PopOrigin();
}

void VPushButton::MouseMoved(const VPoint& inPoint, bool inEntered) {
    VControl::MouseMoved(inPoint, inEntered);
    if (fRollover && !std::exchange(fUnderMouse, true)) Redraw(kRedrawLater);
}

void VPushButton::MouseLeft() {
    VControl::MouseLeft();
    if (std::exchange(fUnderMouse, false)) Redraw(kRedrawLater);
}

// ---- Presses ----

void VPushButton::ShowPressed(bool inPressed) {
    if (std::exchange(fPressed, inPressed) != inPressed) Redraw(kRedrawNow);
}

bool VPushButton::MouseDown(VClic&) {
    EndTip();
    if (!IsUsable()) return true;
    if (fGroup.command)
        PressGroup();
    else if (fRepeats)
        PressRepeatedly();
    else if (TrackPress([this](bool inside) { ShowPressed(inside); }))
        Push();
    return true;
}

VFrame::KeyAnswer VPushButton::KeyDown(VKeySwitch& ioKey) {
    if (ioKey.GetKeyCode() != kSpaceKey || !IsUsable()) return kKeyPassedOn;
    EndTip();
    Push();
    return kKeyHandled;
}

void VPushButton::Push() {
    if (fGroup.command) return Choose();
    if (fStaysDown) GetBoundCommand()->SetValueLong(GetValue() != 1, kRedrawLater);
    SendCommand();
}

// At once, and again as long as it is held after the time of a double click.
void VPushButton::PressRepeatedly() {
    const VFrameRef self(*this);
    const int64_t start = gSystem->GetTicks();
    SendCommand();
    while (gSystem->StillDown(true) && self.Get()) {
        const bool isInside = ContainsLocalPoint(GetMouseLocal());
        ShowPressed(isInside);
        if (isInside && gSystem->GetTicks() - start > gSystem->GetDoubleClickTime()) SendCommand();
    }
    if (self.Get()) ShowPressed(false);
}

// ---- Groups ----

void VPushButton::SetGroupCommand(int32_t inNumber) { JoinGroup(inNumber ? GetCommand(inNumber) : nullptr); }

void VPushButton::JoinGroup(VCommand* inCommand) {
    if (fGroup.command) fGroup.command->DetachItem(fGroup);
    fGroup.command = inCommand;
    if (!fGroup.command) return;
    fGroup.command->AttachItem(fGroup);
    if (fGroup.command->IsValueNull() && GetBoundCommand())
        fGroup.command->SetValueLong(GetBoundCommand()->GetNumber(), kRedrawLater);
    FollowGroup(kRedrawLater);
}

void VPushButton::FollowGroup(VRedraw inWhen) {
    constexpr int32_t mixed = 2;
    const int32_t chosen = fGroup.command->GetValueLong();
    if (VCommand* own = GetBoundCommand())
        own->SetValueLong(chosen == VCommand::kMixed ? mixed : chosen == own->GetNumber(), inWhen);
    CommandValueChanged(inWhen);
}

void VPushButton::Choose() {
    VCommand& group = *fGroup.command;
    const int32_t chosen = GetBoundCommand()->GetNumber();
    if (group.GetValueLong() == chosen) return;
    group.SetValueLong(chosen, kRedrawNow);
    ReceiveMessage(this, group.GetNumber(), chosen);
}

VPushButton* VPushButton::FindInGroup(const VPoint& inInParent) const {
    for (VFrame* child : GetParent()->GetChildren()) {
        auto* button = dynamic_cast<VPushButton*>(child);
        if (button && button->fGroup.command == fGroup.command && button->IsUsable() && button->Contains(inInParent))
            return button;
    }
    return nullptr;
}

// The mouse can go on to another button before it is released, and leave them all and come back.
void VPushButton::PressGroup() {
    const VFrameRef self(*this);
    VFrameRef pressed(*this);
    ShowPressed(true);
    while (gSystem->StillDown(true) && self.Get()) {
        auto* before = static_cast<VPushButton*>(pressed.Get());
        VPushButton* now = FindInGroup(GetParent()->GetMouseLocal());
        if (now == before) continue;
        if (before) before->ShowPressed(false);
        if (now) now->ShowPressed(true);
        pressed = now ? VFrameRef(*now) : VFrameRef();
    }
    auto* chosen = static_cast<VPushButton*>(pressed.Get());
    if (!chosen) return;
    chosen->ShowPressed(false);
    chosen->Choose();
}

} // namespace oldpack
