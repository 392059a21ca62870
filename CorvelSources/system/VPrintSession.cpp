#include "Platform/desktop/PrintJob.h"
#include "graphics/VPainter.h"
#include "host/VEngine.h"
#include "system/VPath.h"
#include "system/VPrinting.h"

#include <limits>

namespace oldpack {

VPrintSession::VPrintSession(bool inAcquire) : fAcquiredAtCreation(inAcquire && AcquirePrinter()) {}

VPrintSession::~VPrintSession() {
    EndDocument();
    if (fAcquiredAtCreation) ReleasePrinter();
    if (!VCHECK(fOwned == 0)) gEngine->ReleaseHostPrinter();
}

bool VPrintSession::AcquirePrinter() {
    if (!fOwned) {
        bool hostPrints = false;
        if (!gEngine->AcquireHostPrinter(true, hostPrints)) return false;
        fJob = hostPrints ? gEngine->GetHostPrintJob() : nullptr;
        if (hostPrints && !fJob) return false;
    }
    fOwned++;
    return true;
}

void VPrintSession::ReleasePrinter() {
    if (!fOwned || (fOwned == 1 && !VCHECK(!fPainter))) return;
    if (--fOwned) return;
    fJob = nullptr;
    gEngine->ReleaseHostPrinter();
}

// ---- Dialogs ----

bool VPrintSession::DoPageSetupDialog() { return RunDialog(platform::PrintDialog::kPageSetup); }

bool VPrintSession::DoPrintDialog() {
    gEngine->BeginPrintDialog();
    return RunDialog(platform::PrintDialog::kPrint);
}

bool VPrintSession::RunDialog(platform::PrintDialog inDialog) {
    if (fPainter) return false;
    const VPageSize sheet = GetScaledPaperSize();
    platform::PrintChoices choices = {.paper = GetPaperCode(),
                                      .width = sheet.width,
                                      .height = sheet.height,
                                      .landscape = IsLandscape(),
                                      .scale = GetScale(),
                                      .firstPage = GetFirstPage(),
                                      .lastPage = GetLastPage(),
                                      .pageCount = GetPageCount(),
                                      .copies = GetCopies(),
                                      .printer = fPrinter};
    if (!platform::RunPrintDialog(inDialog, choices)) return false;
    if (choices.paper != GetPaperCode()) UsePaper(choices.paper);
    SetOrientation(choices.landscape);
    SetScale(choices.scale);
    SetFirstPage(choices.firstPage);
    SetLastPage(choices.lastPage);
    SetCopies(choices.copies);
    fPrinter = choices.printer;
    if (const auto& edges = choices.edges) SetUnprintable({edges->left, edges->top, edges->right, edges->bottom});
    return true;
}

// ---- Documents ----

VPrinterPainter* VPrintSession::BeginDocument(const VString* inJobName) {
    if (fPainter || !AcquirePrinter()) return nullptr;
    if (inJobName) SetJobName(*inJobName);
    if (!fJob) fJob = (fOwnJob = NewJob()).get();
    const int64_t pages = int64_t(GetLastPage()) - GetFirstPage() + 1;
    fPagesLeft = GetLastPage() < 0 ? std::numeric_limits<int64_t>::max() : pages;
    fPainter = std::make_unique<VPrinterPainter>();
    if (fJob && ShowPage()) return fPainter.get();
    EndDocument();
    return nullptr;
}

// Null when the host has no place for it.
std::unique_ptr<platform::PrintJob> VPrintSession::NewJob() {
    VText asked, path;
    const int32_t destination = GetDestination(asked);
    bool adds = false;
    if (!gEngine->GetPrintFile(destination, asked, path, adds)) return nullptr;
    const platform::FileRef file = platform::FromColonPath(path.CreateCFString());
    if (!path.IsEmpty() && !file.IsSet()) return nullptr;
    const VPageSize sheet = GetScaledPaperSize();
    constexpr double kPerPoint = 2540 / 72.0;
    const platform::PageFormat format = {sheet.width / kPerPoint, sheet.height / kPerPoint, GetScale() / 100.0};
    const bool colored = GetColorMode() != kBlackAndWhite && GetColorMode() != kGray;
    const platform::PrintOptions options = {GetJobName().CreateCFString(), GetCopies(), colored, fPrinter, adds};
    return std::make_unique<platform::PrintJob>(file, format, options);
}

bool VPrintSession::ShowPage() {
    fPainter->AttachPort(fJob->NewPage());
    return fPainter->HasPort();
}

bool VPrintSession::NextPage(bool inOnNewSheet) {
    if (!fPainter) return false;
    fPainter->AttachPort(nullptr);
    fJob->EndPage();
    if (--fPagesLeft <= 0) return false;
    if (inOnNewSheet) fJob->EndSheet();
    return ShowPage();
}

VResult VPrintSession::EndDocument() {
    if (!fPainter) return VE_OK;
    fPainter.reset();
    if (fJob) fJob->EndPage();
    const VResult result = fOwnJob ? MakeError(fOwnJob->Finish()) : VE_OK;
    CloseJob();
    return result;
}

void VPrintSession::CancelDocument() {
    if (!fPainter) return;
    fPainter.reset();
    CloseJob();
}

void VPrintSession::CloseJob() {
    if (fOwnJob) fJob = nullptr;
    fOwnJob.reset();
    ReleasePrinter();
}

} // namespace oldpack
