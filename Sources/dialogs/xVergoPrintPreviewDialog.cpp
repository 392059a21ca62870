// The pages as they will be printed, one or several beside each other, and a way to print them.
#include "dialogs/xVergoDocumentDialog.h"
#include "dialogs/xVergoFormView.h"
#include "dialogs/xVergoInsertCommands.h"
#include "dialogs/xVergoPageDisplayer.h"
#include "document/xVergoPrintSettings.h"
#include "document/xVergoPrinting.h"
#include "graphics/VPicture.h"
#include "system/VSystem.h"

#include <algorithm>

using namespace oldpack;

class xVergoPrintPreviewDialog : public xVergoDocumentDialog {
public:
    explicit xVergoPrintPreviewDialog(xVergoDocument& ioDocument);

private:
    bool FillLists() override;
    bool LoadValues() override;
    std::unique_ptr<VArea> CreateUserArea(std::string_view inName, const QoAreaBlock& inBlock) override {
        return MakeFormView(inBlock, kBothBars, fDisplayer, fDocument, [this](int32_t inPages) { Turn(inPages); });
    }
    void ObjectEvent(std::string_view inName, int32_t inPage) override;
    int32_t GetPageCount() const { return fDocument.GetPages().GetPageCount(); }
    int32_t GetShownCount() const { return std::min(fBeside, GetPageCount() - fPage); }
    void GoTo(int32_t inPage);
    void Turn(int32_t inPages) {
        if (inPages < 0 || fPage + fBeside < GetPageCount()) GoTo(fPage + inPages);
    }
    void ChangeZoom();

    xVergoPageDisplayer* fDisplayer = nullptr;
    int32_t fPage = 0;   // the first that shows
    int32_t fBeside = 1; // how many, as far as there are any
};

xVergoPrintPreviewDialog::xVergoPrintPreviewDialog(xVergoDocument& ioDocument)
    : xVergoDocumentDialog(ioDocument, "vgPrintPreview") {
    constexpr int32_t besidePages = 100, abovePages = 170; // what else the window has
    const VRect& paper = ioDocument.GetParams().paperRect;
    const VRect screen = gSystem->GetMainScreenRect();
    const int32_t width = std::min(2 * paper.width + besidePages, screen.width - 60);
    const int32_t height = std::min(paper.height + abovePages, screen.height - 80);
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
    const int32_t first = fDocument.GetParams().firstPageNumber, last = first + GetPageCount() - 1;
    SetObjectLong("ddZoom", wholePageItem);
    SetObjectLong("ddPages", fBeside);
    SetObjectMinValue("p1", first);
    SetObjectMaxValue("p1", last);
    SetObjectLong("p2", last);
    GoTo(0);
    return true;
}

void xVergoPrintPreviewDialog::GoTo(int32_t inPage) {
    fPage = std::clamp(inPage, 0, GetPageCount() - 1);
    SetObjectLong("p1", fDocument.GetParams().firstPageNumber + fPage);
    SetObjectEnabled("butPrevious", fPage > 0);
    SetObjectEnabled("butNext", fPage + fBeside < GetPageCount());
    fDisplayer->ShowPages(fPage, GetShownCount());
}

// An item begins with its number; one without a number shows whole pages.
void xVergoPrintPreviewDialog::ChangeZoom() {
    VText text;
    GetObjectText("ddZoom", text);
    fDisplayer->SetZoom(text.GetLong());
}

void xVergoPrintPreviewDialog::ObjectEvent(std::string_view inName, int32_t) {
    if (inName == "ddZoom") ChangeZoom();
    if (inName == "ddPages") fBeside = GetObjectLong(inName);
    if (inName == "ddPages") GoTo(fPage);
    if (inName == "p1") GoTo(GetObjectLong(inName) - fDocument.GetParams().firstPageNumber);
    if (inName == "butPrevious") Turn(-fBeside);
    if (inName == "butNext") Turn(fBeside);
    if (inName == "butPrint") Print(fDocument, true, fPage + 1, fPage + GetShownCount());
}

int32_t PrintPreview(xVergoDocument& ioDocument) {
    SetPrintPage(ioDocument);
    const bool hasChanged = SetPrinterMetrics(ioDocument, true);
    xVergoPrintPreviewDialog(ioDocument).RunCommand();
    if (hasChanged) SetPrinterMetrics(ioDocument, false);
    return kDone;
}
