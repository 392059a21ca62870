/*
 * Makes a click out of the present state of mouse and keys, and has the system count repeated
 * ones.
 */
#include "controls/VClic.h"

#include "system/VSystem.h"

namespace oldpack {

VClic VClic::Now() {
    uint16_t modifiers = 0;
    if (gSystem->IsCommandKeyDown()) modifiers |= platform::kCommandModifier;
    if (gSystem->IsShiftKeyDown()) modifiers |= platform::kShiftModifier;
    if (gSystem->IsOptionKeyDown()) modifiers |= platform::kOptionModifier;
    // The secondary button stands for the Control modifier; the key itself isn't asked about.
    if (gSystem->EventSecondaryButtonStillDown(false)) modifiers |= platform::kControlModifier;
    return {gSystem->GetGlobalMouse(), gSystem->GetTicks(), !gSystem->EventButtonStillDown(false), modifiers};
}

void VClic::UpdateClickCount() { fClickCount = gSystem->IsMultipleClick(*this, fTime, fUp); }

} // namespace oldpack
