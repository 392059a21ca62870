// One value for the room between lines.
#include "dialogs/xVergoDocumentDialog.h"
#include "dialogs/xVergoFormatCommands.h"
#include "document/xVergoEditing.h"

class xVergoInterlineDialog : public xVergoDocumentDialog {
public:
    xVergoInterlineDialog(xVergoDocument& ioDocument, int32_t inTenths)
        : xVergoDocumentDialog(ioDocument, "vgInterlineSize"), tenths(inTenths) {}

    int32_t tenths;

private:
    bool LoadValues() override {
        ShowLineSpacing("vInterline", tenths);
        return true;
    }
    void SaveValues() override { tenths = GetLineSpacing("vInterline"); }
};

int32_t ChooseLineSpacing(xVergoDocument& ioDocument) {
    xVergoInterlineDialog dialog(ioDocument, ioDocument.GetEngine().GetCurrentProperty(PROP_LINE_SPACING));
    return dialog.RunCommand() ? ApplyProperty(ioDocument, PROP_LINE_SPACING, dialog.tenths) : int32_t(kDone);
}
