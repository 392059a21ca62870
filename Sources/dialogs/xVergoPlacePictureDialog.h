// Where a new picture goes: into the text, or onto pages, in front of the text or behind it.
#pragma once

#include "dialogs/xVergoPictureDialog.h"

class xVergoPlacePictureDialog : public xVergoPictureDialog {
public:
    explicit xVergoPlacePictureDialog(xVergoDocument& ioDocument) : xVergoPictureDialog(ioDocument, "vgPastePicture") {}

    bool IsInText() const { return fInText; }
    const xVergoPictureInPage& GetPlace() const { return fPlace; }

private:
    bool LoadValues() override;
    void ObjectEvent(std::string_view inName, int32_t inPage) override;
    void SaveValues() override;
    std::unique_ptr<oldpack::VPicture> MakePreview() const;

    bool fInText = true;
    xVergoPictureInPage fPlace{.left = 50, .top = 50, .pageCode = 0, .mode = 5};
};
