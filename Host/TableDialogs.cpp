// Dialogs about the tables: which records, in which order; and the objects on forms in which tables and fields are
// chosen.
#include "Host/Dialogs.h"
#include "Host/Tables.h"
#include "Host/dialogs/Formats.h"
#include "Platform/desktop/TypedNumber.h"
#include "Platform/text/Unicode.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace host {

// Also as the database writes them: "+1e3".
static std::optional<double> ReadNumber(const std::u16string& typed) {
    // An empty text passes this test too and is left to ReadTypedNumber.
    if (std::ranges::all_of(typed, [&](char16_t c) { return platform::IsOfTypedNumber(c, u"0"); }))
        return platform::ReadTypedNumber(typed, u"0");
    const std::string text = platform::ToUTF8(typed);
    // from_chars accepts a minus but no plus, so a plus is skipped: "+1e3" is read from the 1 on
    // and gives 1000.
    const char* const start = text.data() + text.starts_with('+');
    double number;
    const auto [end, error] = std::from_chars(start, text.data() + text.size(), number);
    // The whole text must be used up, so "12 kg" is no number. from_chars also reads "inf" and
    // "nan", which isfinite keeps out.
    const bool isNumber = error == std::errc() && end == text.data() + text.size() && std::isfinite(number);
    return isNumber ? std::optional(number) : std::nullopt;
}

// What was typed, as a value of that type; a text when it is none.
static HostValue ReadTyped(const std::u16string& typed, HostType type) {
    // The value points into typed and doesn't own it: typed must outlive the value and stay
    // unchanged.
    HostValue value{.type = kHostTextValue, .text = {int32_t(typed.size()), typed.data()}};
    switch (type) {
    case kHostDate:
        value.date = ParseDate(typed);
        // Month 0 means that no date was recognized, and the value stays a text.
        if (value.date.month) value.type = type;
        break;
    case kHostTime:
        value.number = ParseTime(typed);
        // A negative number means that no time was recognized; 0 is a valid one.
        if (value.number >= 0) value.type = type;
        break;
    case kHostBoolean:
    case kHostInteger:
    case kHostLong:
    case kHostReal:
        // Booleans and whole numbers become reals as well, so callers test for kHostReal and not
        // for the type they asked for.
        if (const auto number = ReadNumber(typed)) value = {.type = kHostReal, .real = *number};
        break;
    default: break;
    }
    return value;
}

// Throws when the field has no such values. What a value contains is looked for in its text, a date as it stands there.
std::string Tables::MakeCondition(const Table& table, const FormWindow& dialog) {
    // What stands before the field, between field and value, and after them. The rows must be in
    // the order of the form's list. An empty first part marks the direct comparisons, which the
    // code below tests with *before.
    static constexpr const char* kComparisons[][3] = {{"", " = ", ""},
                                                      {"", " <> ", ""},
                                                      {"instr(folded(", "), folded(", ")) > 0"}, // contains
                                                      {"instr(folded(", "), folded(", ")) = 1"},
                                                      {"", " > ", ""},
                                                      {"", " < ", ""}};
    enum : size_t { kIs, kIsNot };
    // The form counts from 1, and 0, for nothing chosen, is taken as the first comparison.
    const size_t comparison = size_t(std::max(dialog.At("comparison").GetNumber(), 1.0)) - 1;
    const auto& [before, between, after] = kComparisons[comparison];
    const auto place = size_t(dialog.At("field").GetNumber()); // in the list, which has no gaps
    if (place < 1 || place > table.fields.size()) throw NotFound(table.name + " has no such field");
    const Field& field = table.fields[place - 1];
    std::u16string typed = dialog.At("value").GetText();
    // An empty value is compared as a text whatever the field is. So is one to be contained: 12 is
    // then looked for as the characters "12". A date is the exception, as it must first be read to
    // be written in the stored form.
    const bool isText = typed.empty() || (*before && ValueType(field) != kHostDate);
    const HostType type = isText ? kHostTextValue : ValueType(field);
    if (type != kHostTextValue) { // spaces around it mean nothing
        // This has to precede ReadTyped, whose result points into typed. Spaces alone leave an
        // empty text: npos + 1 is 0, so everything is erased.
        typed.erase(typed.find_last_not_of(u' ') + 1);
        typed.erase(0, typed.find_first_not_of(u' '));
    }
    const HostValue value = ReadTyped(typed, type);
    // A value that should be a number, date or time but was read as none is still a text here.
    // Contained values are let through, since there any text can be looked for.
    if (!*before && type != kHostTextValue && value.type == kHostTextValue) CheckType(table, field.name, value);
    // The database itself writes the value as a literal, doubling quotes inside it: O'Hara becomes
    // 'O''Hara'. The condition is thus plain text that the dialog can show.
    Statement quoted = fDatabase.Prepare("SELECT quote(?)");
    Bind(quoted, {{field.name, value}});
    quoted.Step();
    const std::string condition = before + Quoted(field.name) + between + quoted.Bytes(0) + after;
    // Without a value, a field is what programs read there: an empty text or 0.
    const bool isNothing = typed.empty() || (value.type == kHostReal && value.real == 0);
    // In SQL a comparison with NULL is never true, so missing values have to be asked for. "Is 0"
    // finds them, as they read as 0, and so does "is not 5"; "is not 0" must not.
    const bool findsMissing = isNothing ? comparison == kIs : comparison == kIsNot;
    return findsMissing ? "(" + condition + " OR " + Quoted(field.name) + " IS NULL)" : condition;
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
    // Without an observer, or when there was no current record, the one that the change has chosen
    // stays.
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
    const auto follow = [&](FormWindow& dialog, const std::string& object) {
        // Changes to the condition itself must not come further, or what the user writes there by
        // hand would be replaced.
        if (object != "field" && object != "comparison" && object != "value") return;
        std::string condition;
        try {
            condition = MakeCondition(table, dialog);
        } catch (const std::runtime_error&) { // it may not be all yet
        }
        // When no condition can be made, the text is emptied, so that one from earlier choices
        // isn't left standing.
        dialog.At("condition").SetText(platform::ToUTF16(condition));
    };
    const auto read = [&](FormWindow& dialog) {
        const std::string condition = Text(dialog, "condition");
        // Called only for what it throws; the result is dropped. With neither condition nor value,
        // Select gets an empty condition.
        if (condition.empty() && !Text(dialog, "value").empty()) MakeCondition(table, dialog); // tells why
        ChangeSelection(table, [&] { Select(table, condition); });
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
        // Not 0 when an entry of the list is chosen: its name is quoted and the direction added.
        // Otherwise the typed text is the order as it stands, and "descending" has no effect on
        // it.
        const bool isField = dialog.At("order").GetNumber() != 0;
        const std::string direction = dialog.At("descending").GetNumber() != 0 ? " DESC" : "";
        ChangeSelection(table, [&] { Sort(table, isField ? Quoted(order) + direction : order); });
    };
    fDialogs.Ask("Sort", {fill, read});
}

// ---- For the dialogs of plug-ins ----

static std::u16string FullName(const std::string& table, const std::string& field) {
    // As in "[People]Name". kQoGetChosenField hands such a text to FindByName, so the two must
    // agree on the form.
    return platform::ToUTF16("[" + table + "]" + field);
}

void Tables::OfferChoosers(Services& services) {
    services.Offer(kQoFillListWithTables, [this](QoCallExBlock& block) {
        std::vector<FormItem>& items = fDialogs.ItemsOf(block.param1, block.objectName);
        // Emptied first, so that a second call doesn't double the entries. An entry's place isn't
        // its table's number, as numbers can have gaps.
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
        // Only the text is set; the object's items stay as they are.
        fDialogs.Find(block.param1, block.objectName).SetText(FullName(table.name, FindField(table, block.field).name));
    });
    services.Offer(kQoGetChosenField, [this](QoCallExBlock& block) {
        const std::u16string name = fDialogs.Find(block.param1, block.objectName).GetText();
        // When nothing is chosen, the block keeps the table and field that it came with.
        if (name.empty()) return;
        const auto [table, field] = FindByName(platform::ToUTF8(name));
        block.table = int16_t(table);
        block.field = int16_t(field);
    });
}

} // namespace host
