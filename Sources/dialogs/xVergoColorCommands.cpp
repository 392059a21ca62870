// Colours that no menu has.
#include "dialogs/xVergoDialogCommands.h"
#include "dialogs/xVergoDocumentDialog.h"
#include "document/xVergoEditing.h"
#include "system/VSystem.h"

// Nothing comes back when the user cancels.
std::optional<int32_t> PickColor(const xVergoProperties& inLook, int32_t inProperty) {
    constexpr int32_t white = 0xFFFFFF;
    const bool isOfLine = inProperty == PROP_UNDERLINE_COLOR || inProperty == PROP_STRIKE_COLOR;
    const int32_t color = inLook.GetProperty(inProperty);
    // kNoColor can't be shown in a picker, so a line starts with the colour of its text, and
    // anything else with white.
    const int32_t shown = color != kNoColor ? color : isOfLine ? inLook.GetProperty(PROP_TEXT_COLOR) : white;
    auto picked = uint32_t(shown);
    if (!oldpack::gSystem->PickColor(picked)) return {};
    // Confirming the colour shown returns the original value. A background without colour thus
    // stays kNoColor and doesn't turn into 0xFFFFFF.
    return int32_t(picked) == shown ? color : int32_t(picked);
}

int32_t ChooseColor(xVergoDocument& ioDocument, int32_t inProperty) {
    const std::optional<int32_t> color = PickColor(ioDocument.GetEngine().GetTypingProperties(), inProperty);
    ioDocument.SetStatusVariable(color.has_value());
    return color ? ApplyProperty(ioDocument, inProperty, *color) : int32_t(kDone);
}
