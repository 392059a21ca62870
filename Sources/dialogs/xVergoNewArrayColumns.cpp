// The columns of a new table: how wide they are, and what their cells hold.
#include "dialogs/xVergoDialogNewArray.h"
#include "host/VEngine.h"
#include "host/VEngineObjectDialog.h"
#include "text/xVergoResources.h"

#include <algorithm>

using namespace oldpack;

void xVergoDialogNewArray::ShowColumn() {
    const xVergoTableColumn& column = Column();
    // The list is built anew, since the number of columns can change: from 5 down to 3, items 4
    // and 5 must go.
    ClearObjectList("droColumn");
    for (int32_t number = 1; number <= fTable.GetColumnCount(); number++) {
        VStr<15> text;
        text.FromLongFormatted(number, 0);
        SetObjectListItem("droColumn", number, text);
    }
    // Items count from 1 and fColumn from 0.
    SetObjectLong("droColumn", fColumn + 1);
    SetObjectLong("droAlignment", column.alignment);
    SetObjectLong("ckFixedWidth", column.isFixed);
    SetObjectMinValue("vWidth", fDocument.GetParams().GetSmallestLength());
    ShowLength("vWidth", column.width);
    SetObjectEnabled("vWidth", column.isFixed);
    ShowContent();
}

void xVergoDialogNewArray::ShowContent() {
    using Column = xVergoTableColumn;
    const Column& column = this->Column();
    static constexpr std::pair<std::string_view, Column::Content> kContents[] = {
        {"rbValue1", Column::kNothing}, {"rbValue2", Column::kNumbers}, {"rbValue3", Column::kField}};
    for (const auto& [name, content] : kContents) SetObjectLong(name, column.content == content);
    SetIntegerField("vStartValue", column.numbers.start, column.content == Column::kNumbers);
    SetObjectLong("droPredefined", column.numbers.style + 1);

    SetObjectText("vField", column.reference ? VText(column.reference->object.GetName()) : VText());
    SetObjectLong("nbrecs", GetRecordCount(column));
    for (const char* name : {"vField", "nbrecsHolder"}) SetObjectVisible(name, fTakesFields);
    for (const char* name : {"rbValue3", "butQoField"}) SetObjectEnabled(name, fTakesFields);
    // Records can be searched and sorted only while the column shows a field; a reference alone
    // may remain from an earlier choice.
    for (const char* name : {"butFind", "butSort"})
        SetObjectEnabled(name, column.reference && column.content == Column::kField);
}

void xVergoDialogNewArray::ChangeColumn(std::string_view inName) {
    // This is the column from before a droColumn event; the other names edit it, and one event has
    // only one name.
    xVergoTableColumn& column = Column();
    if (inName == "droColumn") fColumn = GetObjectLong(inName) - 1;
    if (inName == "rbValue1") column.content = xVergoTableColumn::kNothing;
    // Choosing a number style also makes the column a numbered one.
    if (inName == "rbValue2" || inName == "droPredefined") column.content = xVergoTableColumn::kNumbers;
    if (inName == "rbValue3") column.content = xVergoTableColumn::kField;
    if (inName == "droPredefined") column.numbers.style = GetObjectLong(inName) - 1;
    if (inName == "vStartValue") column.numbers.start = GetObjectLong(inName);
    if (inName == "droAlignment") column.alignment = xVergoTab::Kind(GetObjectLong(inName));
    if (inName == "ckFixedWidth") column.isFixed = GetObjectLong(inName) != 0;
    if (inName == "vWidth") column.width = GetLength(inName);
    // FitColumns looks at the table with the new width already stored; if it answers false, the
    // user is told.
    if ((inName == "ckFixedWidth" || inName == "vWidth") && !fTable.FitColumns(false))
        ShowPlugInAlert(kColumnsTooWideAlert);
    if (inName == "butColumnText") EditText(column);
    if (inName == "butQoField") ChooseField();
    if (inName == "butFind" || inName == "butSort") SelectRecords(inName == "butSort");
}

// ---- Fields of the host ----

static int16_t GetHostTable(const xVergoTableColumn& inColumn) {
    // Both stay 0 without a reference, and callers take table 0 as no field of the host.
    int16_t table = 0, field = 0;
    if (inColumn.reference) inColumn.reference->object.GetFieldNumbers(table, field);
    return table;
}

int32_t xVergoDialogNewArray::GetRecordCount(const xVergoTableColumn& inColumn) {
    const int16_t table = GetHostTable(inColumn);
    return table ? gEngine->GetRecordCount(table) : 0;
}

bool xVergoDialogNewArray::HasLineForEachRecord() const {
    // Only the first GetColumnCount columns are looked at, whatever else fTable.columns holds.
    const std::span shown(fTable.columns.data(), size_t(fTable.GetColumnCount()));
    return std::ranges::any_of(shown, [&](const xVergoTableColumn& column) {
        // With 40 records and 40 data lines this column has a line for each. 0 and 0 match too,
        // but ChangeLine then has nothing to keep.
        return column.content == xVergoTableColumn::kField && GetRecordCount(column) == fTable.GetDataLineCount();
    });
}

void xVergoDialogNewArray::OfferRecords() {
    const int32_t count = GetRecordCount(Column());
    // Nothing to offer for a table without records or one that already fits them.
    if (!count || count == fTable.GetDataLineCount()) return;
    bool isWanted = false;
    WhileHidden([&] { isWanted = VDialQo(fDocument.GetOwner().GetFrame(), "vgResizeArray").DoModal(); });
    if (isWanted) fTable.SetDataLineCount(count);
}

void xVergoDialogNewArray::ChooseField() {
    // The host's dialog edits a copy, so that cancelling leaves the column's own reference as it
    // was.
    auto reference = Column().reference ? std::make_unique<xVergoHostReference>(Column().reference->Save())
                                        : std::make_unique<xVergoHostReference>();
    bool isChosen = false;
    WhileHidden([&] { isChosen = EditEngineObject(fDocument.GetOwner().GetFrame(), reference->object); });
    if (!isChosen) return;
    const auto hasField = [](const xVergoTableColumn& column) {
        return column.content == xVergoTableColumn::kField && column.reference;
    };
    // Asked before this column gets its field, which would otherwise count. A column that already
    // held one makes this false, so a change of field brings no offer.
    const bool isFirst = std::ranges::none_of(fTable.columns, hasField);
    Column().reference = std::move(reference);
    Column().content = xVergoTableColumn::kField;
    if (isFirst) OfferRecords();
}

void xVergoDialogNewArray::SelectRecords(bool inSort) {
    const int16_t table = GetHostTable(Column());
    if (!table) return;
    const int32_t before = GetRecordCount(Column());
    WhileHidden([&] { inSort ? gEngine->SortDialog(table) : gEngine->QueryDialog(table); });
    // The offer comes only when the host's dialog left another number of records selected.
    if (GetRecordCount(Column()) != before) OfferRecords();
}
