#include "controls/VInputFilter.h"

#include "controls/VKeySwitch.h"
#include "system/VSystem.h"
#include "views/VNatifEditFrame.h"

namespace oldpack {

std::shared_ptr<const VInputFilter> VNumberInputFilter::Make(int16_t inKind) {
    if (inKind < kPositiveReal || inKind > kInteger) return nullptr;
    return std::make_shared<VNumberInputFilter>(Kind(inKind));
}

bool VNumberInputFilter::AcceptChar(UniChar& ioChar, int32_t inPosition) const {
    if (ioChar >= u'0' && ioChar <= u'9') return true;
    const bool isSigned = fKind == kInteger || fKind == kReal, isReal = fKind == kReal || fKind == kPositiveReal;
    if (inPosition <= 0) return isSigned && ioChar == u'-';
    return ioChar == gSystem->GetThousandsSeparator() || (isReal && ioChar == gSystem->GetDecimalSeparator());
}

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
