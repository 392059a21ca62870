// The table of the host whose selected records a document is printed for. They can be selected and sorted from here.
#pragma once

#include "dialogs/xVergoDocumentDialog.h"

class xVergoMailingDialog : public xVergoDocumentDialog {
public:
    explicit xVergoMailingDialog(xVergoDocument& ioDocument) : xVergoDocumentDialog(ioDocument, "vgMailing") {}

    int16_t GetTable() const { return fTable; }

private:
    bool FillLists() override;
    bool LoadValues() override;
    void ObjectEvent(std::string_view inName, int32_t inPage) override;
    void SelectTable(); // the one that is chosen in the list
    void UpdateRecordCount();

    int16_t fTable = 0;
};
