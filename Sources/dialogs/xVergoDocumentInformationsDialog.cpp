// What a document says of itself, and whether it is locked.
#include "dialogs/xVergoDialogCommands.h"
#include "dialogs/xVergoDocumentDialog.h"
#include "text/xVergoResources.h"

using namespace oldpack;

// Shows the document's own record of itself and writes it back as a whole, once the user confirms
// and if anything was changed.
class xVergoDocumentInformationsDialog : public xVergoDocumentDialog {
public:
    explicit xVergoDocumentInformationsDialog(xVergoDocument& ioDocument)
        : xVergoDocumentDialog(ioDocument, "vgDocumentInformations") {}

private:
    bool LoadValues() override;
    // Whatever object changes, the flag goes up and stays up, even if the old text is typed again.
    void DataChanged(std::string_view, int32_t) override { fIsChanged = true; }
    bool CanValidate(std::string_view inName, int32_t inPage) override;
    void SaveValues() override;
    void ShowDate(std::string_view inName, const VDate& inDate, const VHour& inTime);

    bool fIsChanged = false;
};

// Pairs each object of the form with the member it shows. Loading, checking and saving all go
// through this table, so a line added here is handled in all three. The notes are kept apart, and
// no length is checked for them.
static constexpr struct {
    std::string_view name;
    VStr<255> xVergoDocInfos::*text;
} kInformationFields[] = {
    {"vTitle", &xVergoDocInfos::title},
    {"vSubject", &xVergoDocInfos::subject},
    {"vAuthor", &xVergoDocInfos::author},
    {"vCompany", &xVergoDocInfos::company},
};

// Date and time are stored separately and share one object, joined by a comma.
void xVergoDocumentInformationsDialog::ShowDate(std::string_view inName, const VDate& inDate, const VHour& inTime) {
    VText text, time;
    inDate.GetString(text);
    inTime.GetString(time);
    text.AppendCString(", ", kMacChars);
    text.AppendString(time);
    SetObjectText(inName, text);
}

bool xVergoDocumentInformationsDialog::LoadValues() {
    const xVergoDocInfos& infos = fDocument.GetInfos();
    for (const auto& [name, text] : kInformationFields) SetObjectText(name, infos.*text);
    SetObjectText("vNotes", infos.notes);
    SetObjectLong("vLocked", infos.locked);
    ShowDate("vCreationDate", infos.creationDate, infos.creationTime);
    ShowDate("vModificationDate", infos.modificationDate, infos.modificationTime);
    return true;
}

// The members hold 255 characters, so 255 pass and 256 are refused. The first text that is too
// long raises the alert and keeps the dialog from being confirmed. SaveValues checks no lengths
// itself and relies on this.
bool xVergoDocumentInformationsDialog::CanValidate(std::string_view, int32_t) {
    constexpr int32_t maximum = 255;
    VText text;
    for (const auto& field : kInformationFields) {
        GetObjectText(field.name, text);
        if (text.GetLength() <= maximum) continue;
        ShowPlugInAlert(kInformationTooLongAlert);
        return false;
    }
    return true;
}

void xVergoDocumentInformationsDialog::SaveValues() {
    // Confirming without a change must not mark the document as modified, or closing it would ask
    // for a save.
    if (!fIsChanged) return;
    xVergoDocInfos& infos = fDocument.GetInfos();
    for (const auto& [name, text] : kInformationFields) GetObjectText(name, infos.*text);
    GetObjectText("vNotes", infos.notes);
    infos.locked = GetObjectLong("vLocked") != 0;
    fDocument.GetFiling().SetModified(true);
    fDocument.GetPresentation().Touch(); // the area locks or frees its commands
}

// The command counts as done after Cancel too; only the status variable tells the difference.
int32_t ShowInformationsDialog(xVergoDocument& ioDocument) {
    xVergoDocumentInformationsDialog(ioDocument).RunCommand();
    return kDone;
}
