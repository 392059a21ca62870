// Font, size, style and colours of characters, with a sample.
#pragma once

#include "dialogs/xVergoFormatDialog.h"

class xVergoFontDialog : public xVergoFormatDialog {
public:
    xVergoFontDialog(xVergoDocument& ioDocument, const xVergoFormatChoice& inFormat);

private:
    bool FillLists() override;
    void ShowOthers() override;
    bool ChangeOther(std::string_view inName) override;
    void ChangeFont(const oldpack::VString& inName);
    void ChangeSize(const oldpack::VString& inText);
};
