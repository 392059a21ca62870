// The pages as they will be printed, one at a time, and a way to print them.
#include "dialogs/xVergoDialogCommands.h"
#include "dialogs/xVergoDocumentDialog.h"
#include "dialogs/xVergoFormView.h"
#include "dialogs/xVergoPageDisplayer.h"
#include "document/xVergoPrintSettings.h"
#include "document/xVergoPrinting.h"
#include "graphics/VPicture.h"
#include "system/VSystem.h"

#include <algorithm>

using namespace oldpack;

// GoTo() is where fPage changes, so the buttons, the page field and the displayer's keys and wheel
// all pass through its limits.
class xVergoPrintPreviewDialog : public xVergoDocumentDialog {
public:
    explicit xVergoPrintPreviewDialog(xVergoDocument& ioDocument);

private:
    bool FillLists() override;
    bool LoadValues() override;
    std::unique_ptr<VArea> CreateUserArea(std::string_view inName, const QoAreaBlock& inBlock) override {
        return MakeFormView(inBlock, kBothBars, fDisplayer, fDocument,
                            [this](int32_t inPages) { GoTo(fPage + inPages); });
    }
    void ObjectEvent(std::string_view inName, int32_t inPage) override;
    int32_t GetPageCount() const { return fDocument.GetPages().GetPageCount(); }
    void GoTo(int32_t inPage);
    void ChangeZoom();

    // Null until FillLists() has installed the preview area. GoTo() and ChangeZoom() rely on it,
    // so LoadValues() has to come later.
    xVergoPageDisplayer* fDisplayer = nullptr;
    int32_t fPage = 0; // that shows, from 0
};

xVergoPrintPreviewDialog::xVergoPrintPreviewDialog(xVergoDocument& ioDocument)
    : xVergoDocumentDialog(ioDocument, "vgPrintPreview") {
    constexpr int32_t besidePage = 100, abovePage = 170; // what else the window has
    const VRect& paper = ioDocument.GetParams().paperRect;
    const VRect screen = gSystem->GetMainScreenRect();
    // The window wants the paper at full size but stays within the screen. Paper of 595 x 842 on a
    // screen of 1440 x 900 gives a width of 695 and a height of 820 instead of 1012, placed at
    // 372, 50.
    const int32_t width = std::min(paper.width + besidePage, screen.width - 60);
    const int32_t height = std::min(paper.height + abovePage, screen.height - 80);
    SetGrows(true);
    SetWindowRect(
        {screen.left + (screen.width - width) / 2, screen.top + (screen.height - height) / 2 + 10, width, height});
}

bool xVergoPrintPreviewDialog::FillLists() {
    InstallUserObject("usrPreview");
    return true;
}

bool xVergoPrintPreviewDialog::LoadValues() {
    constexpr int32_t wholePageItem = 5;
    // The form shows page numbers as the document counts them. With a first number of 5 and three
    // pages, p1 accepts 5 to 7, while fPage runs from 0 to 2.
    const int32_t first = fDocument.GetParams().firstPageNumber, last = first + GetPageCount() - 1;
    SetObjectLong("ddZoom", wholePageItem);
    SetObjectMinValue("p1", first);
    SetObjectMaxValue("p1", last);
    SetObjectLong("p2", last);
    GoTo(0);
    return true;
}

void xVergoPrintPreviewDialog::GoTo(int32_t inPage) {
    // Callers may ask for pages beyond either end; Home and End do so on purpose. The document
    // must have at least one page, or the upper limit would fall below the lower.
    fPage = std::clamp(inPage, 0, GetPageCount() - 1);
    ShowCount("p1", fDocument.GetParams().firstPageNumber + fPage);
    SetObjectEnabled("butPrevious", fPage > 0);
    SetObjectEnabled("butNext", fPage + 1 < GetPageCount());
    fDisplayer->ShowPage(fPage);
}

// An item begins with its number; one without a number shows whole pages.
void xVergoPrintPreviewDialog::ChangeZoom() {
    VText text;
    GetObjectText("ddZoom", text);
    // Text without a number has to give 0 here, which is the value of kWholePage.
    fDisplayer->SetZoom(text.GetLong());
}

void xVergoPrintPreviewDialog::ObjectEvent(std::string_view inName, int32_t) {
    if (inName == "ddZoom") ChangeZoom();
    if (inName == "p1") GoTo(GetObjectLong(inName) - fDocument.GetParams().firstPageNumber);
    if (inName == "butPrevious") GoTo(fPage - 1);
    if (inName == "butNext") GoTo(fPage + 1);
    // Print() counts pages from 1 and fPage from 0. Both ends of the range are the page that
    // shows, so just that one is offered.
    if (inName == "butPrint") Print(fDocument, true, fPage + 1, fPage + 1);
}

int32_t PrintPreview(xVergoDocument& ioDocument) {
    SetPrintPage(ioDocument);
    // The printer's metrics must be in place before the dialog is built, as it measures the paper
    // and makes its pictures from the document. They are taken back afterwards if this call was
    // the one that changed them, so a document that already used them keeps them.
    const bool hasChanged = SetPrinterMetrics(ioDocument, true);
    xVergoPrintPreviewDialog(ioDocument).RunCommand();
    if (hasChanged) SetPrinterMetrics(ioDocument, false);
    return kDone;
}
