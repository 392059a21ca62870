// Designs a table and inserts it: how many columns and lines, what they look like, and what their cells hold. The form
// has a page for the table, one for its lines and one for its columns; each has a file of its own.
#pragma once

#include "dialogs/xVergoTable.h"

class xVergoDialogNewArray : public xVergoDocumentDialog {
public:
    xVergoDialogNewArray(xVergoDocument& ioDocument, std::vector<xVergoTableTemplate>& ioTemplates);

    const xVergoTable& GetTable() const { return fTable; }

private:
    bool FillLists() override;
    bool LoadValues() override;
    void ObjectEvent(std::string_view inName, int32_t inPage) override;
    void SetIntegerField(std::string_view inName, int32_t inNumber, bool inEnabled);
    void ShowPreview();

    // The table.
    void ShowTable();
    void ChangeTable(std::string_view inName);
    void EditAllText();

    // The kind of lines that is chosen.
    xVergoTableLine& Line() { return fTable.lines[size_t(fLine)]; }
    void ShowLine();
    void ChangeLine(std::string_view inName);
    void EditBorders();
    void ChooseColor(std::string_view inMenu, int32_t inProperty, std::span<const int32_t> inColors);

    // The column that is chosen.
    xVergoTableColumn& Column() { return fTable.columns[size_t(fColumn)]; }
    void ShowColumn();
    void ShowContent();
    void ChangeColumn(std::string_view inName);

    // Its field of the host, and the records of that.
    void ChooseField();
    void SelectRecords(bool inSort);
    static int32_t GetRecordCount(const xVergoTableColumn& inColumn);
    void OfferRecords(); // a line for each
    bool HasLineForEachRecord() const;

    void EditText(xVergoTableLook& ioLook); // of a line or column

    std::vector<xVergoTableTemplate>& fTemplates;
    xVergoTable fTable;
    const bool fTakesFields;                       // the host program may keep them out of its documents
    int32_t fTemplate = 0, fLine = 0, fColumn = 0; // those that show
};
