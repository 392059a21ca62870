// Lines around paragraphs and between them, and what lies behind their text.
#pragma once

#include "dialogs/xVergoFormatDialog.h"

class xVergoBorderDialog : public xVergoFormatDialog {
public:
    xVergoBorderDialog(xVergoDocument& ioDocument, const xVergoFormatChoice& inFormat);

    // Lines between the paragraphs of a selection, which aren't a property. Nothing: they are left alone.
    const std::optional<bool>& GetInside() const { return fInside; }

private:
    void ShowOthers() override;
    bool ChangeOther(std::string_view inName) override;
    void Revert() override;
    void ShowSide(const std::string& inSide, const std::optional<bool>& inIsOn);
    std::optional<bool> GetAllSides() const;

    std::optional<bool> fInside;
};
