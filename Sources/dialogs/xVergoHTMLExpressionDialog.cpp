// Text that goes into HTML files as it stands.
#include "dialogs/xVergoDocumentDialog.h"
#include "dialogs/xVergoInsertCommands.h"
#include "document/xVergoEditing.h"
#include "text/xVergoObjects.h"

class xVergoHTMLExpressionDialog : public xVergoDocumentDialog {
public:
    explicit xVergoHTMLExpressionDialog(xVergoDocument& ioDocument)
        : xVergoDocumentDialog(ioDocument, "vgHTMLexpression") {}

    // Filled by the caller before the dialog runs and read after it; a cancelled dialog leads to
    // no edit.
    oldpack::VText expression;

private:
    bool LoadValues() override {
        SetObjectText("vTitle", expression);
        return true;
    }
    void SaveValues() override { GetObjectText("vTitle", expression); }
};

int32_t ChooseHTMLExpression(xVergoDocument& ioDocument) {
    xVergoHTMLExpressionDialog dialog(ioDocument);
    // The text of a selected HTML object becomes the starting value, so the same command inserts
    // and edits.
    GetSelectedObjectExpression(ioDocument.GetEngine(), kHTMLObject, dialog.expression);
    if (!dialog.RunCommand()) return kDone;
    // The insertion runs inside Edit, whose code is the answer of the command.
    return Edit(ioDocument,
                [&](xVergoEngine& text) { return InsertExpressionText(text, kHTMLObject, dialog.expression); });
}
