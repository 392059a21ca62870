// How many columns a document has, how wide they are and what is between them, with a picture of the page.
#include "dialogs/xVergoDialogCommands.h"
#include "dialogs/xVergoPageDialog.h"
#include "text/xVergoTextExtraction.h"

#include <algorithm>

class xVergoColumnsDialog : public xVergoPageDialog {
public:
    explicit xVergoColumnsDialog(xVergoDocument& ioDocument) : xVergoPageDialog(ioDocument, "vgColumns") {}

private:
    void ShowValues() override;
    void Change(std::string_view inName) override;
};

void xVergoColumnsDialog::ShowValues() {
    const bool isDivided = fParams.columnCount > 1;
    SetObjectLong("droNbColumns", fParams.columnCount);
    // With one column the box shows off, but fParams keeps the setting, so it returns with a
    // second column.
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

void xVergoColumnsDialog::Change(std::string_view inName) {
    int32_t min, max;
    // Afterwards this name ends in the last branch below and returns, as a separator has no effect
    // on the spacing.
    if (inName == "VerticalSeparator") fParams.columnSeparator = GetObjectLong(inName) != 0;
    if (inName == "droNbColumns") {
        fParams.columnCount = int16_t(std::clamp(GetObjectLong(inName), 1, xVergoDocParams::kMaxColumns));
    } else if (inName == "vColSpacing") {
        fParams.columnSpacing = GetLength(inName);
    } else if (inName == "vColWidth") {
        // The width isn't stored: it is held within its limits, then turned into the spacing that
        // yields it on this paper.
        fParams.GetColumnWidthLimits(min, max);
        const int32_t width = std::clamp(GetLength(inName), min, max);
        fParams.columnSpacing = fParams.GetColumnSpacingForWidth(fParams.paperRect.width, width);
    } else {
        return;
    }
    // Every column stays wider than the widest indents of the text.
    fParams.GetColumnSpacingRange(GetMaxIndentation(fDocument.GetText(kBody)), min, max);
    // A new column count comes through here too, so a spacing that suited fewer columns is brought
    // into the new range. The same clamp can correct a typed spacing or width, and the user then
    // sees a value other than the one entered.
    fParams.columnSpacing = std::clamp(fParams.columnSpacing, min, max);
}

int32_t ShowColumnsDialog(xVergoDocument& ioDocument) {
    xVergoColumnsDialog dialog(ioDocument);
    // Nothing is applied unless the dialog was confirmed; the command answers kDone either way.
    if (dialog.RunCommand()) dialog.Apply();
    return kDone;
}
