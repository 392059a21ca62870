// How many columns a document has, how wide they are and what is between them, with a picture of the page.
#include "dialogs/xVergoDialogCommands.h"
#include "dialogs/xVergoPageDialog.h"
#include "document/xVergoGeometry.h"

#include <algorithm>

class xVergoColumnsDialog : public xVergoPageDialog {
public:
    explicit xVergoColumnsDialog(xVergoDocument& ioDocument) : xVergoPageDialog(ioDocument, "vgColumns") {}

private:
    void ShowValues() override;
    void Change(std::string_view inName) override;
    void LimitSpacing();
};

void xVergoColumnsDialog::ShowValues() {
    const bool isDivided = fParams.columnCount > 1;
    SetObjectLong("droNbColumns", fParams.columnCount);
    SetObjectLong("VerticalSeparator", isDivided && fParams.columnSeparator);
    SetObjectEnabled("VerticalSeparator", isDivided);
    if (!isDivided) {
        ShowNothing("vColWidth");
        ShowNothing("vColSpacing");
        return;
    }
    ShowLength("vColWidth", fParams.GetTextWidth(false));
    ShowLength("vColSpacing", fParams.columnSpacing);
}

// Every column stays wider than the widest indents of the text.
void xVergoColumnsDialog::LimitSpacing() {
    int32_t min, max;
    fParams.GetColumnSpacingRange(GetMaxIndentation(fDocument), min, max);
    fParams.columnSpacing = std::clamp(fParams.columnSpacing, min, max);
}

void xVergoColumnsDialog::Change(std::string_view inName) {
    if (inName == "VerticalSeparator") fParams.columnSeparator = GetObjectLong(inName) != 0;
    if (inName == "droNbColumns")
        fParams.columnCount = int16_t(std::clamp(GetObjectLong(inName), 1, xVergoDocParams::kMaxColumns));
    if (inName == "vColSpacing") fParams.columnSpacing = GetLength(inName);
    if (inName == "vColWidth") {
        int32_t min, max;
        fParams.GetColumnWidthLimits(min, max);
        const int32_t width = std::clamp(GetLength(inName), min, max);
        fParams.columnSpacing = fParams.GetColumnSpacingForWidth(fParams.paperRect.width, width);
    }
    LimitSpacing();
}

int32_t ShowColumnsDialog(xVergoDocument& ioDocument) {
    xVergoColumnsDialog dialog(ioDocument);
    if (dialog.RunCommand()) dialog.Apply();
    return kDone;
}
