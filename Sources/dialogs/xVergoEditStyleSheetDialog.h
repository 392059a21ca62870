// One style sheet: its name and key, what it gives to text, through a dialog for each kind of format, and a sample.
#pragma once

#include "dialogs/xVergoDocumentDialog.h"

class xVergoEditStyleSheetDialog : public xVergoDocumentDialog {
public:
    xVergoEditStyleSheetDialog(xVergoDocument& ioDocument, const xVergoStyleSheet& inStyleSheet,
                               const oldpack::VString& inName)
        : xVergoDocumentDialog(ioDocument, "vgEditStyle"), fStyleSheet(inStyleSheet), fInitial(inStyleSheet),
          fName(inName), fInitialName(inName) {}

    const xVergoStyleSheet& GetStyleSheet() const { return fStyleSheet; }
    const oldpack::VString& GetName() const { return fName; }

private:
    bool LoadValues() override;
    void ObjectEvent(std::string_view inName, int32_t inPage) override;
    bool CanValidate(std::string_view inName, int32_t inPage) override;

    bool Change(std::string_view inName); // whether all has to be shown anew
    template <typename Dialog>
    void EditFormat();
    void EditTabs();
    void ChangeName();
    void SetIsParagraph(bool inIsParagraph);

    xVergoStyleSheet fStyleSheet;
    const xVergoStyleSheet fInitial;
    oldpack::VText fName;
    const oldpack::VText fInitialName;
};
