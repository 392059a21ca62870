// How the lines of paragraphs are aligned, spaced and indented, and the bullet before them, with a sample. Each has a
// box that says whether it is set.
#pragma once

#include "dialogs/xVergoFormatDialog.h"

class xVergoParagraphDialog : public xVergoFormatDialog {
public:
    xVergoParagraphDialog(xVergoDocument& ioDocument, const xVergoFormatChoice& inFormat);

private:
    bool FillLists() override;
    bool LoadValues() override;
    void ShowOthers() override;
    bool ChangeOther(std::string_view inName) override;
    bool ChooseOther(const xVergoFormatMenu& inMenu, int32_t& ioValue) override;
};
