// The style sheets of a document: a list to apply, create, edit and delete them. What is done here is done at once.
#include "dialogs/xVergoDialogCommands.h"
#include "dialogs/xVergoEditStyleSheetDialog.h"
#include "dialogs/xVergoNewStyleSheetDialog.h"
#include "document/xVergoDocumentFiles.h"
#include "document/xVergoEditing.h"
#include "system/VSystem.h"

using namespace oldpack;

// Asks whether text follows a style sheet that was edited.
class xVergoApplyStyleSheetDialog : public xVergoDocumentDialog {
public:
    explicit xVergoApplyStyleSheetDialog(xVergoDocument& ioDocument)
        : xVergoDocumentDialog(ioDocument, "vgStyleModified") {}

    // True agrees with the first choice, which LoadValues turns on. Edit also reads it when the
    // question wasn't asked, and then the change is applied.
    bool isApplied = true;

private:
    bool LoadValues() override {
        SetObjectLong("rbChoice1", 1);
        return true;
    }
    void ObjectEvent(std::string_view, int32_t) override { isApplied = GetObjectLong("rbChoice1") == 1; }
};

// Each button acts on the document from ObjectEvent, which ends in LoadValues to bring the
// description and the buttons up to date. Actions that change the list fill it again through List,
// with the item to select; they work with ids, as items shift when style sheets come and go.
class xVergoStyleSheetDialog : public xVergoDocumentDialog {
public:
    explicit xVergoStyleSheetDialog(xVergoDocument& ioDocument) : xVergoDocumentDialog(ioDocument, "vgStyleSheets") {}

private:
    bool FillLists() override;
    bool LoadValues() override;
    void ObjectEvent(std::string_view inName, int32_t inPage) override;

    void List(int32_t inSelected);
    void Import();
    void Create();
    void Edit(int16_t inID);
    void Delete(int16_t inID);
};

// ---- Showing ----

void xVergoStyleSheetDialog::List(int32_t inSelected) {
    ShowStyleSheetNames("ListStyles");
    SetObjectLong("ListStyles", inSelected);
}

bool xVergoStyleSheetDialog::FillLists() {
    List(1);
    return true;
}

bool xVergoStyleSheetDialog::LoadValues() {
    int16_t id;
    xVergoStyleSheet styleSheet;
    // The id has a meaning only when this succeeds, so isSelected is tested before the id is used.
    const bool isSelected = fDocument.GetStyleSheets().GetStyleSheetId(GetObjectLong("ListStyles"), id);
    if (isSelected && fDocument.GetStyleSheets().LoadResource(id, styleSheet)) ShowStyleSheet(styleSheet);
    for (const char* name : {"butApply", "butEdit"}) SetObjectEnabled(name, isSelected);
    SetObjectEnabled("butDelete", isSelected && !styleSheet.isDefault);
    return true;
}

// ---- What the buttons do ----

void xVergoStyleSheetDialog::ObjectEvent(std::string_view inName, int32_t) {
    int16_t id;
    if (inName == "butImport") Import();
    if (inName == "butNew") Create();
    // Without a selected style sheet there is no id, and the three actions below are passed over.
    if (fDocument.GetStyleSheets().GetStyleSheetId(GetObjectLong("ListStyles"), id)) {
        if (inName == "butApply") UpdateStyleSheetUsers(fDocument, id);
        if (inName == "butEdit") Edit(id);
        if (inName == "butDelete") Delete(id);
    }
    // Follows every event, also a click in the list, so that the buttons suit what is selected
    // now.
    LoadValues();
}

void xVergoStyleSheetDialog::Import() {
    // The import gives no result here; whether the mark of the last change moved tells if anything
    // came in. If not, the document isn't marked as modified and the selection stays.
    const uint32_t before = fDocument.GetStyleSheets().GetLastChange();
    ImportStyleSheetsFromFile(fDocument);
    if (fDocument.GetStyleSheets().GetLastChange() == before) return;
    fDocument.GetFiling().SetModified(true);
    List(1);
}

void xVergoStyleSheetDialog::Create() {
    constexpr int32_t maximum = 256;
    if (fDocument.GetStyleSheets().CountStyleSheets() >= maximum) return gSystem->Beep();
    // Two dialogs in a row: the first gives the style sheet to start from, the second edits it
    // under a new name. Cancelling either adds nothing.
    WhileHidden([this] {
        xVergoNewStyleSheetDialog origin(fDocument);
        if (!origin.DoModal()) return;
        VText name;
        // The counter for new names belongs to the document's parameters, so the name is made
        // inside ChangeParams.
        fDocument.ChangeParams(
            [&](xVergoDocParams& p) { fDocument.GetStyleSheets().MakeNewStyleSheetName(p.styleSheetCounter, name); });
        xVergoEditStyleSheetDialog editor(fDocument, origin.GetStyleSheet(), name);
        if (!editor.DoModal()) return;
        const int16_t id = AddStyleSheet(fDocument, editor.GetStyleSheet(), editor.GetName());
        // With -1 there is no new style sheet to select, and the list stays as it is.
        if (id != -1) List(fDocument.GetStyleSheets().FindStyleSheetIndex(id));
    });
}

void xVergoStyleSheetDialog::Edit(int16_t inID) {
    VText name;
    xVergoStyleSheet styleSheet;
    fDocument.GetStyleSheets().GetStyleSheetName(inID, name, false);
    if (!fDocument.GetStyleSheets().LoadResource(inID, styleSheet)) return;
    WhileHidden([&] {
        xVergoEditStyleSheetDialog editor(fDocument, styleSheet, name);
        if (!editor.DoModal()) return;
        xVergoApplyStyleSheetDialog question(fDocument);
        // Asked only when the style sheet is in use. The answer decides whether text follows; the
        // style sheet itself changes in both cases.
        if (UsesPropertyValue(fDocument, PROP_STYLE_SHEET, inID)) question.DoModal();
        ChangeStyleSheet(fDocument, inID, editor.GetStyleSheet(), editor.GetName(), question.isApplied);
        // The item is looked up again from the id, so the selection stays with this style sheet
        // wherever it is listed now.
        List(fDocument.GetStyleSheets().FindStyleSheetIndex(inID));
    });
}

// The document's own one stays.
void xVergoStyleSheetDialog::Delete(int16_t inID) {
    xVergoStyleSheet styleSheet;
    if (!fDocument.GetStyleSheets().LoadResource(inID, styleSheet) || styleSheet.isDefault) return;
    const int32_t item = GetObjectLong("ListStyles");
    RemoveStyleSheet(fDocument, inID);
    // The selection keeps its place: with item 3 of 5 deleted, item 3 is now the one that came
    // after it; with item 5 deleted, the new last item 4 is selected.
    List(std::min(item, fDocument.GetStyleSheets().CountStyleSheets()));
}

int32_t ShowStyleSheetDialog(xVergoDocument& ioDocument) {
    xVergoStyleSheetDialog(ioDocument).RunCommand();
    return kDone;
}
