/*
 * Puts a document's questions to its user in modal dialogs and turns each outcome into the answer
 * that the caller acts on. Where Yes means saving, the save has to succeed as well before the
 * caller may go on. A dialog may turn out not to have been shown, which WasShown tells once it has
 * run; refusal, conversion and placing a picture each have their own way on in that case. CanClose
 * and CanReplace also set the document's status variable, and CanReplace hands over to CanClose
 * when the record has no letter.
 */
#include "dialogs/xVergoDialogs.h"

#include "dialogs/xVergoConfirmations.h"
#include "dialogs/xVergoEditPictureDialog.h"
#include "dialogs/xVergoMailingDialog.h"
#include "dialogs/xVergoPlacePictureDialog.h"
#include "dialogs/xVergoPreferences.h"
#include "document/xVergoDocument.h"
#include "document/xVergoDocumentFiles.h"
#include "views/VWindow.h"

// A failed or cancelled save keeps the document open. Where it can't stay, there is another chance.
bool xVergoDialogs::CanClose(bool inMayStay) {
    // Without a question the status variable keeps its value.
    if (!fDocument.GetOptions().askToSave || !fDocument.GetFiling().IsModified()) return true;
    // Only a save that fails or is cancelled uses up a chance. When the document can't stay, three
    // such saves in a row end the loop with false; No or Cancel ends it at once.
    for (int32_t chances = inMayStay ? 1 : 3; chances > 0; chances--) {
        // The variable tells whether saving was chosen, not whether closing goes on: after No it
        // stays false though the result is true.
        fDocument.SetStatusVariable(false);
        const auto answer = xVergoCanDeleteDialog(&fArea, inMayStay).Ask(xVergoThreeWayDialog::kNo);
        if (answer != xVergoThreeWayDialog::kYes) return answer == xVergoThreeWayDialog::kNo;
        fDocument.SetStatusVariable(true);
        if (SaveDocument(fDocument) == xVergoSaved::kYes) return true;
    }
    return false;
}

// Words in any text, or a picture.
static bool HasContent(const xVergoDocument& inDocument) {
    // Spaces and returns count as nothing, so a text of three empty paragraphs has no content.
    const auto isSeen = [](UniChar character) { return !IsSpace(character) && character != kReturn; };
    for (int32_t area = 0; area < kAreaCount; area++) {
        const xVergoEngine& text = inDocument.GetText(xVergoAreaNumber(area));
        // One visible character or one picture settles it, and the walk stops there. Other objects
        // don't count.
        for (auto cursor = text.Walk(0, text.GetDataSize(), xVergoTextCursor::kShownText); cursor.Next();)
            if (cursor.IsObject() ? cursor.GetTag() == kPictureObject
                                  : cursor.IsText() && std::ranges::any_of(cursor.GetText(), isSeen))
                return true;
    }
    // Pictures on pages belong to no text, so the walks above can't meet them.
    return inDocument.GetPicturesInPage().GetCount() > 0;
}

// The question is about the letter, not about changes: a copy that was saved before is no reason not to ask it, and the
// new one gets a name of its own.
bool xVergoDialogs::CanReplace(xVergoAsker inAsker) {
    if (!fDocument.GetOwner().GetRecord().HasLetter()) return CanClose(true);
    // HasContent comes last because it may walk through all the texts; the cheaper tests spare
    // that.
    if (inAsker == xVergoAsker::kProgram || fDocument.GetFiling().IsInOrigin() || !HasContent(fDocument)) return true;
    const auto answer = xVergoReplaceLetterDialog(&fArea).Ask(xVergoThreeWayDialog::kNo);
    // Yes alone isn't enough: if the user cancels the save that follows, the letter stays and the
    // result is false.
    const bool isReplaced = answer == xVergoThreeWayDialog::kNo ||
                            (answer == xVergoThreeWayDialog::kYes && SaveAsDialog(fDocument) == xVergoSaved::kYes);
    fDocument.SetStatusVariable(isReplaced);
    return isReplaced;
}

// A record can be left while another window is in front of its document's.
static void ShowWindow(const oldpack::VFrame& inArea) {
    // The area may have no parent window. One that takes no input at the moment is left where it
    // is.
    const oldpack::VWindow* const parent = inArea.GetParentWindow();
    platform::Window* const window = parent ? parent->GetDesktopWindow() : nullptr;
    if (window && platform::Desktop::Current().TakesInput(*window)) window->BringToFront();
}

bool xVergoDialogs::AskRefused(xVergoAlert inReason) {
    ShowWindow(fArea);
    xVergoRecordRefusedDialog dialog(&fArea, inReason);
    const auto answer = dialog.Ask(xVergoThreeWayDialog::kCancel);
    // The user still learns the reason when the dialog couldn't open.
    if (!dialog.WasShown()) ShowPlugInAlert(inReason);
    return answer == xVergoThreeWayDialog::kNo ||
           (answer == xVergoThreeWayDialog::kYes && SaveAsDialog(fDocument) == xVergoSaved::kYes);
}

void xVergoDialogs::AskRepair() {
    xVergoPreferences& preferences = xVergoPreferences::Current();
    if (!preferences.tellsOfRepairs) return;
    xVergoRepairDialog dialog(&fArea);
    // The notice is switched off only when the dialog is confirmed with its box ticked; closing it
    // otherwise keeps it for next time.
    if (dialog.DoModal() && dialog.IsAlways()) preferences.tellsOfRepairs = false;
}

bool xVergoDialogs::AskConversion() {
    xVergoPreferences& preferences = xVergoPreferences::Current();
    if (!preferences.AsksBeforeConverting()) return true;
    ShowWindow(fArea);
    xVergoCanConvertDialog dialog(&fArea);
    const bool agrees = dialog.DoModal();
    // A tick that comes with a refusal is ignored, or later conversions would go ahead unasked.
    if (agrees && dialog.IsAlways()) preferences.StopAskingBeforeConverting();
    // A dialog that never showed counts as consent; one that was shown and cancelled doesn't.
    return agrees || !dialog.WasShown();
}

xVergoQuestions::PaperAnswer xVergoDialogs::AskPaperChange() {
    xVergoPaperChangeDialog dialog(&fArea, true);
    switch (dialog.Ask(xVergoThreeWayDialog::kYes)) {
    case xVergoThreeWayDialog::kYes: return PaperAnswer::kUse;
    case xVergoThreeWayDialog::kNo: return PaperAnswer::kKeep;
    default: return PaperAnswer::kCancel;
    }
}

int32_t xVergoDialogs::ChooseMergeTable() {
    xVergoMailingDialog dialog(fDocument);
    // 0 stands for no table, as after Cancel.
    return dialog.DoModal() ? dialog.GetTable() : 0;
}

// ---- Pictures ----

bool xVergoDialogs::EditPicture(xVergoPictureObject& ioPicture, std::unique_ptr<xVergoExpression>& ioExpression) {
    // The dialog works on the caller's own picture and expression, so both may have changed even
    // when the result is false.
    return xVergoEditPictureDialog(fDocument, ioPicture, ioExpression).DoModal();
}

bool xVergoDialogs::EditPicture(xVergoPictureInPage& ioPicture, std::unique_ptr<xVergoExpression>& ioExpression) {
    return xVergoEditPictureInPageDialog(fDocument, ioPicture, ioExpression).DoModal();
}

// Without anybody to ask, it goes into the text.
bool xVergoDialogs::PlacePicture(xVergoPictureInPage& ioPlace, bool& ioInText) {
    xVergoPlacePictureDialog dialog(fDocument);
    const bool isWanted = dialog.DoModal();
    // Here neither argument is touched, so the value that the caller gave ioInText decides. After
    // a shown dialog both are filled in, even on Cancel.
    if (!dialog.WasShown()) return true;
    ioPlace = dialog.GetPlace();
    ioInText = dialog.IsInText();
    return isWanted;
}
