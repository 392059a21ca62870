#include "dialogs/xVergoDialogs.h"

#include "area/xVergoMain.h"
#include "dialogs/xVergoConfirmations.h"
#include "document/xVergoDocument.h"
#include "document/xVergoDocumentFiles.h"

// A failed or cancelled save keeps the document open.
bool xVergoDialogs::CanClose() {
    if (!fDocument.GetOptions().askToSave || !fDocument.IsModified()) return true;
    fDocument.SetStatusVariable(false);
    xVergoThreeWayDialog dialog(&fArea, "vgCanDelete", true);
    switch (dialog.Ask(xVergoThreeWayDialog::kNo)) {
    case xVergoThreeWayDialog::kYes: fDocument.SetStatusVariable(true); return SaveDocument(fDocument);
    case xVergoThreeWayDialog::kNo: return true;
    default: return false;
    }
}

void xVergoDialogs::AskRepair() {
    static bool asks = true;
    if (!asks) return;
    xVergoNoticeDialog dialog(&fArea, "vgRepair", "ckbAlwaysRepair");
    if (dialog.DoModal() && dialog.IsAlways()) asks = false;
}

bool xVergoDialogs::AskConversion() {
    xVergoMain& package = xVergoMain::Current();
    if (!package.AsksBeforeConverting()) return true;
    xVergoNoticeDialog dialog(&fArea, "vgConvert", "ckbAlwaysConvert");
    const bool agrees = dialog.DoModal();
    if (agrees && dialog.IsAlways()) package.StopAskingBeforeConverting();
    return agrees || !dialog.WasShown();
}

xVergoQuestions::PaperAnswer xVergoDialogs::AskPaperChange() {
    xVergoThreeWayDialog dialog(&fArea, "vgPaperSize", true);
    switch (dialog.Ask(xVergoThreeWayDialog::kYes)) {
    case xVergoThreeWayDialog::kYes: return PaperAnswer::kUse;
    case xVergoThreeWayDialog::kNo: return PaperAnswer::kKeep;
    default: return PaperAnswer::kCancel;
    }
}
