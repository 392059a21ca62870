// One value for the room between lines.
#include "dialogs/xVergoDialogCommands.h"
#include "dialogs/xVergoDocumentDialog.h"
#include "dialogs/xVergoFormatDialog.h"
#include "document/xVergoEditing.h"

class xVergoInterlineDialog : public xVergoDocumentDialog {
public:
    xVergoInterlineDialog(xVergoDocument& ioDocument, std::optional<int32_t> inTenths)
        : xVergoDocumentDialog(ioDocument, "vgInterlineSize"), tenths(inTenths) {}

    std::optional<int32_t> tenths; // none for paragraphs that differ, as long as nothing is typed

private:
    bool LoadValues() override {
        ShowLineSpacing("vInterline", tenths.value_or(10));
        // Paragraphs that differ show an empty field, not the 10 that was put in for them.
        if (!tenths) ClearObjectText("vInterline");
        return true;
    }
    void SaveValues() override {
        oldpack::VText typed;
        GetObjectText("vInterline", typed);
        // An empty field keeps tenths as it was, so a mixed value stays mixed and a known one,
        // such as 15, stays 15.
        if (!typed.IsEmpty()) tenths = GetLineSpacing("vInterline");
    }
};

int32_t ShowInterlineDialog(xVergoDocument& ioDocument) {
    const xVergoFormatChoice selected = GetSelectedFormat(ioDocument);
    std::optional<int32_t> before;
    if (selected.Has(PROP_LINE_SPACING)) before = selected.properties.GetProperty(PROP_LINE_SPACING);
    xVergoInterlineDialog dialog(ioDocument, before);
    // An unchanged value writes nothing. This also catches tenths without a value, since it can
    // only be so if before was too, and the next line may read it.
    if (!dialog.RunCommand() || dialog.tenths == before) return kDone;
    return ApplyProperty(ioDocument, PROP_LINE_SPACING, *dialog.tenths);
}
