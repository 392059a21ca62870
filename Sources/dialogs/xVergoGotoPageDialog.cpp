/*
 * Asks for a page by the number that the pages show and goes there. The numbers start at the
 * document's first page number, so the range and the starting value are shifted by it.
 */
#include "dialogs/xVergoDialogCommands.h"
#include "dialogs/xVergoDocumentDialog.h"
#include "document/xVergoGeometry.h"
#include "text/xVergoResources.h"

// The number of a page, as the pages show it.
class xVergoGotoPageDialog : public xVergoDocumentDialog {
public:
    explicit xVergoGotoPageDialog(xVergoDocument& ioDocument)
        : xVergoDocumentDialog(ioDocument, "vgGotoPage"), fFirst(ioDocument.GetParams().firstPageNumber),
          fPage(fFirst + GetCaretPosition(ioDocument).page) {}

    int32_t GetPage() const { return fPage; }

private:
    bool LoadValues() override {
        SetObjectMinValue("vPage", fFirst);
        // With a first number of 5 and 10 pages, 5 to 14 can be entered.
        SetObjectMaxValue("vPage", fFirst + fDocument.GetPages().GetPageCount() - 1);
        ShowCount("vPage", fPage);
        return true;
    }
    void SaveValues() override { fPage = GetObjectLong("vPage"); }

    // Has to stay declared before fPage, whose initializer uses it.
    const int32_t fFirst;
    int32_t fPage;
};

int32_t ShowGotoPageDialog(xVergoDocument& ioDocument) {
    xVergoGotoPageDialog dialog(ioDocument);
    if (!dialog.RunCommand()) return kDone;
    const int32_t result = GoToPage(ioDocument, dialog.GetPage());
    if (result) ShowPlugInError(result);
    return result;
}
