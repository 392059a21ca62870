#include "controls/VInputFilter.h"

#include "controls/VKeySwitch.h"
#include "system/VSystem.h"
#include "views/VNatifEditFrame.h"

namespace oldpack {

std::shared_ptr<const VInputFilter> VInputFilter::Make(int16_t inKind) {
    switch (inKind) {
    case -1: return std::make_shared<VIntegerInputFilter>();
    case -2: return std::make_shared<VPositiveIntegerInputFilter>();
    case -3: return std::make_shared<VRealInputFilter>();
    case -4: return std::make_shared<VPositiveRealInputFilter>();
    default: return nullptr;
    }
}

// ---- Numbers ----

static bool IsSign(UniChar inChar, int32_t inPosition) { return inChar == u'-' && inPosition <= 0; }

bool VPositiveIntegerInputFilter::AcceptChar(UniChar& ioChar, int32_t inPosition) const {
    return (ioChar >= u'0' && ioChar <= u'9') || (inPosition > 0 && ioChar == gSystem->GetThousandsSeparator());
}

bool VIntegerInputFilter::AcceptChar(UniChar& ioChar, int32_t inPosition) const {
    return IsSign(ioChar, inPosition) || VPositiveIntegerInputFilter::AcceptChar(ioChar, inPosition);
}

bool VPositiveRealInputFilter::AcceptChar(UniChar& ioChar, int32_t inPosition) const {
    return (inPosition > 0 && ioChar == gSystem->GetDecimalSeparator()) ||
           VPositiveIntegerInputFilter::AcceptChar(ioChar, inPosition);
}

bool VRealInputFilter::AcceptChar(UniChar& ioChar, int32_t inPosition) const {
    return IsSign(ioChar, inPosition) || VPositiveRealInputFilter::AcceptChar(ioChar, inPosition);
}

// ---- Keys ----

VFrame::KeyAnswer VInputFilter::HandleKey(VKeySwitch& ioKey, VNatifEditFrame& ioField) const {
    if (HasMask()) return HandleMaskedKey(ioKey, ioField);
    UniChar character = ioKey.GetCharacter();
    if (!character || ioKey.GetModifiers() & VKeySwitch::kCommand) return ioField.HandleKey(ioKey);
    if (!AcceptChar(character, ioField.GetField().GetSelection().begin)) return VFrame::kKeyPassedOn;
    ioKey.SetCharacter(character);
    return ioField.HandleKey(ioKey);
}

// ---- With a mask, the one selected character is the caret ----

static bool SelectChar(VNatifEditFrame& ioField, int32_t inPosition) {
    if (inPosition >= 0) ioField.SetSelection(inPosition, inPosition + 1);
    return inPosition >= 0;
}

VFrame::KeyAnswer VInputFilter::HandleMaskedKey(VKeySwitch& ioKey, VNatifEditFrame& ioField) const {
    const int32_t caret = ioField.GetField().GetSelection().begin;
    const auto erase = [&](int32_t position) {
        if (!SelectChar(ioField, position)) return VFrame::kKeyPassedOn;
        ioField.InsertText(VText(u"_"));
        SelectChar(ioField, position);
        return VFrame::kKeyHandled;
    };
    switch (ioKey.GetKeyCode()) {
    case kLeftKey:
        return SelectChar(ioField, PreviousEditablePosition(caret - 1)) ? VFrame::kKeyHandled : VFrame::kShiftTabLeaves;
    case kRightKey:
        return SelectChar(ioField, NextEditablePosition(caret + 1)) ? VFrame::kKeyHandled : VFrame::kTabLeaves;
    case kBackspaceKey: return erase(caret);
    case kForwardDeleteKey: return erase(NextEditablePosition(caret + 1));
    default: break;
    }
    UniChar character = ioKey.GetCharacter();
    if (!character || ioKey.GetModifiers() & VKeySwitch::kCommand) return ioField.HandleKey(ioKey);
    if (!AcceptChar(character, caret)) return VFrame::kKeyPassedOn;
    ioField.InsertText(VText(std::u16string_view(&character, 1)));
    return SelectChar(ioField, NextEditablePosition(caret + 1)) ? VFrame::kKeyHandled : VFrame::kTabLeaves;
}

void VInputFilter::AdjustSelectionAfterClick(VNatifEditFrame& ioField) const {
    if (HasMask()) SelectChar(ioField, NextEditablePosition(ioField.GetField().GetSelection().begin));
}

} // namespace oldpack
