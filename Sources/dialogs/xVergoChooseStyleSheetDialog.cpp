/*
 * Keeps the style sheet picked in a list in fFormat, where a false state means none.
 */
#include "dialogs/xVergoChooseStyleSheetDialog.h"

using namespace oldpack;

bool xVergoChooseStyleSheetDialog::FillLists() {
    ShowStyleSheetNames("ListStyleSheet");
    const auto id = int16_t(fFormat.properties.GetProperty(PROP_STYLE_SHEET));
    const int32_t item = fFormat.Has(PROP_STYLE_SHEET) ? fDocument.GetStyleSheets().FindStyleSheetIndex(id) : 0;
    // A style sheet that isn't found shows as item 0, like none.
    SetObjectLong("ListStyleSheet", std::max(item, 0));
    return true;
}

void xVergoChooseStyleSheetDialog::ObjectEvent(std::string_view inName, int32_t) {
    // Only moves the list; the code below then reads it as after any other event.
    if (inName == "bNone") SetObjectLong("ListStyleSheet", 0);
    int16_t id;
    if (fDocument.GetStyleSheets().GetStyleSheetId(GetObjectLong("ListStyleSheet"), id))
        fFormat.Set(PROP_STYLE_SHEET, id);
    else
        fFormat.states[PROP_STYLE_SHEET] = false;
}
