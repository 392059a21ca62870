// What a new style sheet begins with: nothing, the selected text, or another style sheet.
#pragma once

#include "dialogs/xVergoDocumentDialog.h"

class xVergoNewStyleSheetDialog : public xVergoDocumentDialog {
public:
    explicit xVergoNewStyleSheetDialog(xVergoDocument& ioDocument) : xVergoDocumentDialog(ioDocument, "vgNewStyle") {}

    const xVergoStyleSheet& GetStyleSheet() const { return fStyleSheet; }

private:
    bool FillLists() override;
    bool LoadValues() override;
    void ObjectEvent(std::string_view inName, int32_t inPage) override;

    xVergoStyleSheet fStyleSheet;
};
