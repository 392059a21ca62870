// Chooses a style sheet as a part of some formatting, such as what is sought; or none.
#pragma once

#include "dialogs/xVergoFormatDialog.h"

class xVergoChooseStyleSheetDialog : public xVergoDocumentDialog {
public:
    xVergoChooseStyleSheetDialog(xVergoDocument& ioDocument, const xVergoFormatChoice& inFormat)
        : xVergoDocumentDialog(ioDocument, "vgChooseStyle"), fFormat(inFormat) {}

    const xVergoFormatChoice& GetFormat() const { return fFormat; }

private:
    bool FillLists() override;
    void ObjectEvent(std::string_view inName, int32_t inPage) override;

    xVergoFormatChoice fFormat;
};
