// Text that goes into HTML files as it stands.
#include "dialogs/xVergoDialogCommands.h"
#include "dialogs/xVergoDocumentDialog.h"
#include "document/xVergoWriting.h"
#include "text/xVergoObjects.h"

class xVergoHTMLexpressionDialog : public xVergoDocumentDialog {
public:
    explicit xVergoHTMLexpressionDialog(xVergoDocument& ioDocument)
        : xVergoDocumentDialog(ioDocument, "vgHTMLexpression") {}

    // Carries the text both ways between the command and the form's "vTitle" object.
    oldpack::VText expression;

private:
    bool LoadValues() override {
        SetObjectText("vTitle", expression);
        return true;
    }
    void SaveValues() override { GetObjectText("vTitle", expression); }
};

int32_t ShowHTMLExpressionDialog(xVergoDocument& ioDocument) {
    xVergoHTMLexpressionDialog dialog(ioDocument);
    // The call comes first because it also fills the dialog's text; the length check then makes
    // sure the object alone is selected.
    const bool isSelected = GetSelectedObjectExpression(ioDocument.GetEngine(), kHTMLObject, dialog.expression) &&
                            ioDocument.GetEngine().GetSelectionLength() == 1;
    if (!dialog.RunCommand()) return kDone;
    // Without a selected object, an empty text leaves nothing to insert or delete.
    if (dialog.expression.IsEmpty() && !isSelected) return kDone;
    const StRoomToWrite room(ioDocument);
    // Emptying the text of a selected object removes it; any other text is inserted as a new
    // object.
    return dialog.expression.IsEmpty() ? DeleteSelection(ioDocument)
                                       : InsertObject(ioDocument, MakeObjectExpression(kHTMLObject, dialog.expression));
}
