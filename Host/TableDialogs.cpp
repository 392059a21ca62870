// Dialogs about the tables: which records, in which order; and the objects on forms in which tables and fields are
// chosen.
#include "Host/Dialogs.h"
#include "Host/Tables.h"
#include "Platform/text/Unicode.h"

namespace host {

// Within the quotes of a text in SQL.
static std::string Escaped(std::string text) {
    for (size_t at = 0; (at = text.find('\'', at)) != text.npos; at += 2) text.insert(at, 1, '\'');
    return text;
}

// The database compares with numbers where the field has some.
static std::string Condition(const std::string& field, int32_t comparison, const std::string& value) {
    static constexpr std::pair<const char*, const char*> kComparisons[] = {
        {" = '", "'"},     {" <> '", "'"}, {" LIKE '%", "%'"}, // contains
        {" LIKE '", "%'"}, {" > '", "'"},  {" < '", "'"}};
    const auto& [before, after] = kComparisons[comparison - 1];
    return Quoted(field) + before + Escaped(value) + after;
}

void Tables::OfferDialogs(Services& services) {
    services.Offer(kQoQueryDialog, [this](QoCallExBlock& block) { AskForRecords(Find(block.table)); });
    services.Offer(kQoSortDialog, [this](QoCallExBlock& block) { AskForOrder(Find(block.table)); });
}

static std::string Text(const FormWindow& dialog, const char* object) {
    return platform::ToUTF8(dialog.At(object).GetText());
}

// Forms go on with the record that they show: its letter may be the one to be merged.
void Tables::ChangeSelection(Table& table, const std::function<void()>& change) {
    const std::optional<int64_t> before = table.current;
    change();
    if (fObserver && before) table.current = before;
}

void Tables::AskForRecords(Table& table) {
    const auto fill = [&](FormWindow& dialog) {
        dialog.At("table").SetText(platform::ToUTF16(table.name));
        for (const Field& field : table.fields)
            dialog.At("field").GetItems()->push_back({platform::ToUTF16(field.name)});
        dialog.At("field").SetNumber(1);
        dialog.At("comparison").SetNumber(1);
    };
    const auto follow = [](FormWindow& dialog, const std::string& object) {
        if (object != "field" && object != "comparison" && object != "value") return;
        const auto comparison = int32_t(dialog.At("comparison").GetNumber());
        if (!comparison) return; // none is chosen
        const std::string condition = Condition(Text(dialog, "field"), comparison, Text(dialog, "value"));
        dialog.At("condition").SetText(platform::ToUTF16(condition));
    };
    const auto read = [&](FormWindow& dialog) {
        ChangeSelection(table, [&] { Select(table, Text(dialog, "condition")); });
    };
    fDialogs.Ask("Query", {fill, read, follow});
}

void Tables::AskForOrder(Table& table) {
    const auto fill = [&](FormWindow& dialog) {
        dialog.At("table").SetText(platform::ToUTF16(table.name));
        for (const Field& field : table.fields)
            dialog.At("order").GetItems()->push_back({platform::ToUTF16(field.name)});
        dialog.At("order").SetNumber(1);
    };
    const auto read = [&](FormWindow& dialog) {
        const std::string order = Text(dialog, "order");
        const bool isField = dialog.At("order").GetNumber() != 0;
        const std::string direction = dialog.At("descending").GetNumber() != 0 ? " DESC" : "";
        ChangeSelection(table, [&] { Sort(table, isField ? Quoted(order) + direction : order); });
    };
    fDialogs.Ask("Sort", {fill, read});
}

// ---- For the dialogs of plug-ins ----

static std::u16string FullName(const std::string& table, const std::string& field) {
    return platform::ToUTF16("[" + table + "]" + field);
}

void Tables::OfferChoosers(Services& services) {
    services.Offer(kQoFillListWithTables, [this](QoCallExBlock& block) {
        std::vector<FormItem>& items = fDialogs.ItemsOf(block.param1, block.objectName);
        items.clear();
        for (const Table& table : fTables) items.push_back({platform::ToUTF16(table.name)});
    });
    services.Offer(kQoSetUpFieldChooser, [this](QoCallExBlock& block) {
        std::vector<FormItem>& items = fDialogs.ItemsOf(block.param1, block.objectName);
        items.clear();
        for (const Table& table : fTables)
            for (const Field& field : table.fields) items.push_back({FullName(table.name, field.name)});
    });
    services.Offer(kQoReleaseFieldChooser,
                   [this](QoCallExBlock& block) { fDialogs.ItemsOf(block.param1, block.objectName).clear(); });
    services.Offer(kQoSelectField, [this](QoCallExBlock& block) {
        const Table& table = Find(block.table);
        fDialogs.Find(block.param1, block.objectName).SetText(FullName(table.name, FindField(table, block.field).name));
    });
    services.Offer(kQoGetChosenField, [this](QoCallExBlock& block) {
        const std::u16string name = fDialogs.Find(block.param1, block.objectName).GetText();
        if (name.empty()) return;
        const auto [table, field] = FindByName(platform::ToUTF8(name));
        block.table = int16_t(table);
        block.field = int16_t(field);
    });
}

} // namespace host
