/*
 * Every change passes through Change() into fParams and then refreshes the form and the preview
 * from them; Apply() hands them to the document and marks its filing modified unless
 * ChangeParams() refuses.
 */
#include "dialogs/xVergoPageDialog.h"

#include "graphics/VPicture.h"

bool xVergoPageDialog::LoadValues() {
    constexpr int32_t size = 175;
    ShowValues();
    ShowPicture("vPagePreview", fParams.MakePagePreview(size));
    return true;
}

void xVergoPageDialog::ObjectEvent(std::string_view inName, int32_t) {
    Change(inName);
    LoadValues();
}

bool xVergoPageDialog::Apply() const {
    const auto take = [this](xVergoDocParams& params) { params = fParams; };
    if (!fDocument.ChangeParams(take)) return false;
    fDocument.GetFiling().SetModified(true);
    return true;
}
