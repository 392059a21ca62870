// Colours that no menu has.
#include "dialogs/xVergoDialogCommands.h"
#include "document/xVergoDocument.h"
#include "document/xVergoEditing.h"
#include "system/VSystem.h"

int32_t ChooseColor(xVergoDocument& ioDocument, int32_t inProperty) {
    auto color = uint32_t(ioDocument.GetEngine().GetCurrentProperty(inProperty));
    if (color == UINT32_MAX) color = uint32_t(ioDocument.GetEngine().GetCurrentProperty(PROP_TEXT_COLOR));
    const bool isChosen = oldpack::gSystem->PickColor(color);
    ioDocument.SetStatusVariable(isChosen);
    return isChosen ? ApplyProperty(ioDocument, inProperty, int32_t(color)) : int32_t(kDone);
}
