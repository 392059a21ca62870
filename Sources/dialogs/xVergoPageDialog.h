// A dialog that changes the page of a document, and shows a picture of it. It works on parameters of its own until it
// is accepted.
#pragma once

#include "dialogs/xVergoDocumentDialog.h"

class xVergoPageDialog : public xVergoDocumentDialog {
public:
    bool Apply() const; // to the document; whether that changes it

protected:
    xVergoPageDialog(xVergoDocument& ioDocument, std::string_view inForm)
        : xVergoDocumentDialog(ioDocument, inForm), fParams(ioDocument.GetParams()) {}

    virtual void ShowValues() = 0; // after every change
    virtual void Change(std::string_view inName) = 0;

    // Lengths in the unit that is being chosen.
    void ShowLength(std::string_view inName, int32_t inPoints) {
        xVergoDocumentDialog::ShowLength(inName, inPoints, fParams);
    }
    int32_t GetLength(std::string_view inName) { return fParams.ConvertToPoints(GetObjectReal(inName)); }

    xVergoDocParams fParams;

private:
    bool LoadValues() override;
    void ObjectEvent(std::string_view inName, int32_t inPage) override;
};
