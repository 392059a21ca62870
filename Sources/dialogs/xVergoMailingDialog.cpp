/*
 * Turns the table name chosen in the list into fTable, on which the record count, the buttons and
 * the host's query and sort dialogs all depend.
 */
#include "dialogs/xVergoMailingDialog.h"

#include "host/VEngine.h"

using namespace oldpack;

bool xVergoMailingDialog::FillLists() {
    SetObjectListToTables("ListTables", true);
    return true;
}

bool xVergoMailingDialog::LoadValues() {
    SetObjectLong("ListTables", 1);
    SelectTable();
    return true;
}

void xVergoMailingDialog::SelectTable() {
    VText name;
    GetObjectText("ListTables", name);
    // The host looks a table up by its name in brackets, as [Clients].
    VStr<63> reference(u"[");
    reference.AppendString(name);
    reference.AppendUniChar(']');
    int16_t field;
    gEngine->FindFieldByName(reference, fTable, field, true);
    gEngine->ResolveFieldNumbers(fTable, field);
    UpdateRecordCount();
    for (const char* button : {"butFind", "butSort", "butOK"}) SetObjectEnabled(button, fTable > 0);
}

void xVergoMailingDialog::UpdateRecordCount() { SetObjectLong("nbrecs", fTable ? gEngine->GetRecordCount(fTable) : 0); }

void xVergoMailingDialog::ObjectEvent(std::string_view inName, int32_t) {
    // The host's dialogs can change the selection, so the count is read again below.
    if (inName == "butFind") WhileHidden([this] { gEngine->QueryDialog(fTable); });
    if (inName == "butSort") WhileHidden([this] { gEngine->SortDialog(fTable); });
    if (inName == "ListTables")
        SelectTable();
    else
        UpdateRecordCount();
}
