/*
 * Links the tables of a SQLite database with values in the host's own types. Make checks the
 * wanted fields, creates the table where needed and lets Load fill a Table with its number, fields
 * and first selection. Select, Sort, GoTo and Add then decide which record is current, and Read,
 * Write and Replace work on that one by its rowid. Values go into statements through Bind and come
 * back through Read, which must agree on how dates, times and numbers are stored. NoteVersion and
 * LookForOthers compare versions of stored fields, so that a change by another program is counted.
 */
#include "Host/Tables.h"

#include "Platform/Memory.h"
#include "Platform/text/Unicode.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <unordered_set>

namespace host {

// ---- Structure ----

static constexpr struct {
    // Each word and each field type occurs once in this table, so a search by either has one
    // answer.
    std::string_view word; // as columns are declared
    QoFieldType type;
    HostType value;
} kTypes[] = {
    {"text", kQoTextField, kHostTextValue},      {"alpha", kQoAlphaField, kHostTextValue},
    {"char", kQoFixedTextField, kHostTextValue}, {"real", kQoRealField, kHostReal},
    {"integer", kQoLongField, kHostLong},        {"smallint", kQoIntegerField, kHostInteger},
    {"boolean", kQoBooleanField, kHostBoolean},  {"date", kQoDateField, kHostDate},
    {"time", kQoTimeField, kHostTime},           {"picture", kQoPictureField, kHostPicture},
    {"blob", kQoBlobField, kHostBlob},
};

// The result points into kTypes and stays good; null means that the word is none of these types.
static const auto* FindType(std::string_view word) {
    const auto found = std::ranges::find_if(kTypes, [&](const auto& type) { return IsSame(type.word, word); });
    return found == std::end(kTypes) ? nullptr : found;
}

static std::string ListTypes() {
    std::string list;
    for (const auto& type : kTypes) list += (list.empty() ? "" : ", ") + std::string(type.word);
    return list;
}

// The search has no check for a miss: Load gives fields no type but those of kTypes, and a new one
// must have its row there, too.
HostType Tables::ValueType(const Field& field) {
    return std::ranges::find(kTypes, field.type, [](const auto& type) { return type.type; })->value;
}

// Expects a name that fTables doesn't have yet. If its number is known under another name, the
// table was renamed: the entry gets the new name and fields but keeps its selection and current
// record.
void Tables::Load(const std::string& name) {
    const int32_t number = fNumbers.FindTable(name);
    const auto known = std::ranges::find(fTables, number, &Table::number);
    const bool isRenamed = known != fTables.end(); // by another program
    // If the old name is still in the database, there are two tables with one number, and taking
    // over the entry would lose the first.
    if (isRenamed && fDatabase.HasTable(known->name))
        throw ProgramError("until the next start, " + name + " has the number of " + known->name);
    // The deque grows at its end, so references to other tables stay good.
    Table& table = isRenamed ? *known : fTables.emplace_back(Table{number, {}, {}, {}, {}, {}});
    table.name = name;
    table.fields.clear();
    Statement fields = fDatabase.Prepare("SELECT name, type FROM pragma_table_info(?)");
    fields.Bind(1, name);
    while (fields.Step()) {
        const std::string declared = fields.Bytes(1);
        // Make declares an alpha field as "alpha text", so only the word before the first space
        // counts here. An unknown word makes it a text field.
        const auto* type = FindType(declared.substr(0, declared.find(' ')));   // other programs have others
        if (const int32_t field = fNumbers.FindField(number, fields.Bytes(0))) // else it has been added just now
            table.fields.push_back({field, fields.Bytes(0), type ? type->type : kQoTextField});
    }
    if (!isRenamed) Select(table, "");
}

// VACUUM gives the records of tables without any index new numbers, also under forms that show them. This one is empty.
void Tables::KeepOrder(const std::string& name) {
    const std::string index = "host_order_" + name;
    // Index names are shared by the whole database, and a renamed table takes its index along
    // under the old name. So the index counts only if it belongs to this table.
    Statement has = fDatabase.Prepare("SELECT 1 FROM sqlite_schema WHERE type = 'index' AND name = ?1 COLLATE NOCASE "
                                      "AND tbl_name = ?2 COLLATE NOCASE");
    has.Bind(1, index);
    has.Bind(2, name);
    if (has.Step()) return;
    fDatabase.TryToChange([&] {
        fDatabase.Run(("DROP INDEX IF EXISTS " + Quoted(index)).c_str()); // that of a table which had this name
        fDatabase.Run(("CREATE INDEX " + Quoted(index) + " ON " + Quoted(name) + " (0) WHERE 0").c_str());
    });
}

// Another program may make the same one at the same time.
int32_t Tables::Make(const std::string& name, const std::vector<std::string>& fields) {
    const auto isIt = [&](const Table& table) { return IsSame(table.name, name); };
    // A table that is loaded already is not made again, but the wanted fields are still checked
    // against it below.
    auto found = std::ranges::find_if(fTables, isIt);
    if (found == fTables.end() && fields.empty() && !fDatabase.HasTable(name))
        throw ProgramError("there is no table " + name + ", and no list of fields to make it");

    std::string columns;
    std::vector<std::string> names;
    // All the fields are checked before anything in the database changes.
    for (const std::string& field : fields) {
        // The last space divides name and type, so names may have spaces: "Date of birth date"
        // gives the name "Date of birth" and the type "date".
        const size_t space = field.rfind(' ');
        if (space == field.npos || !FindType(std::string_view(field).substr(space + 1)))
            throw ProgramError("a name and a type such as \"Born date\" expected, got " + field + "; the types are " +
                               ListTypes());
        names.push_back(field.substr(0, space));
        columns += (columns.empty() ? "" : ", ") + Quoted(names.back()) + field.substr(space);
        if (IsSame(std::string_view(field).substr(space + 1), "alpha")) columns += " text"; // else SQL makes 7 of 007
    }
    if (found == fTables.end()) {
        fNumbers.Update(name); // a new table isn't one that others have renamed
        if (!fields.empty()) {
            // If another program was faster, this leaves its table as it is, and the check of the
            // names below tells what that one lacks.
            fDatabase.Run(("CREATE TABLE IF NOT EXISTS " + Quoted(name) + " (" + columns + ")").c_str());
            fNumbers.Update(name);
        }
        Load(name);
        KeepOrder(name);
        // Adding to a deque makes its iterators invalid, so the table is looked up again.
        found = std::ranges::find_if(fTables, isIt);
    }
    // Only names are compared; a field that is there with another type passes.
    for (const std::string& field : names)
        if (std::ranges::none_of(found->fields, [&](const Field& known) { return IsSame(known.name, field); }))
            throw ProgramError("the table " + found->name + " is there already, without a field " + field +
                               "; SQLite adds one with ALTER TABLE");
    return found->number;
}

Tables::Table& Tables::Find(int64_t number) {
    const auto found = std::ranges::find(fTables, number, &Table::number);
    if (found == fTables.end()) throw NotFound("there is no table " + std::to_string(number));
    return *found;
}

// The field lies in the table's vector, so the reference is good only until Load fills that again.
const Tables::Field& Tables::FindField(const Table& table, int64_t number) {
    const auto found = std::ranges::find(table.fields, number, &Field::number);
    if (found == table.fields.end()) throw NotFound(table.name + " has no field " + std::to_string(number));
    return *found;
}

// SQL would take any value, and what can't be read as the field's own is lost.
void Tables::CheckType(const Table& table, std::string_view name, const HostValue& value) {
    const auto field = std::ranges::find_if(table.fields, [&](const Field& f) { return IsSame(f.name, name); });
    // Names that the table doesn't have pass here, and so do undefined values, which Bind leaves
    // as NULL.
    if (field == table.fields.end() || value.type == kHostUndefined) return;
    const auto& type = *std::ranges::find(kTypes, field->type, [](const auto& known) { return known.type; });
    // A boolean counts as a number, so true fits an integer field as 1.
    const bool isNumber = value.type == kHostBoolean || value.type == kHostLong || value.type == kHostReal;
    const double number = value.type == kHostReal ? value.real : value.number;
    // A double holds each 32-bit number exactly. 40000 fits kHostLong but not kHostInteger, 1.5
    // fits neither, and NaN fails every comparison.
    const auto isWhole = [&](double least, double most) {
        return isNumber && number >= least && number <= most && number == std::trunc(number);
    };
    bool fits = true;
    switch (type.value) {
    case kHostDate:
    case kHostTime: fits = value.type == type.value; break;
    case kHostInteger: fits = isWhole(INT16_MIN, INT16_MAX); break;
    case kHostLong: fits = isWhole(INT32_MIN, INT32_MAX); break;
    case kHostBoolean:
    case kHostReal: fits = isNumber; break;
    // Texts, pictures and blobs aren't checked here.
    default: break;
    }
    if (!fits) throw ProgramError(field->name + " takes a value of the type " + std::string(type.word));
}

bool Tables::HoldsBytes(const Table& table, std::string_view field) {
    return std::ranges::any_of(table.fields, [&](const Field& f) {
        return IsSame(f.name, field) && (f.type == kQoBlobField || f.type == kQoPictureField);
    });
}

std::pair<int32_t, int32_t> Tables::FindByName(std::string_view name) const {
    // "[People]Name" is the field Name of People, and "[People]" the table alone. Without
    // brackets, or without the closing one, the whole text is a field's name, and the first table
    // that has it wins.
    const size_t close = name.starts_with('[') ? name.find(']') : name.npos;
    const std::string_view tableName = close == name.npos ? "" : name.substr(1, close - 1);
    const std::string_view fieldName = close == name.npos ? name : name.substr(close + 1);
    for (const Table& table : fTables) {
        if (close != name.npos && !IsSame(table.name, tableName)) continue;
        // Fields are numbered from 1, so 0 stands for no field.
        if (fieldName.empty()) return {table.number, 0};
        const auto isIt = [&](const Field& field) { return IsSame(field.name, fieldName); };
        const auto field = std::ranges::find_if(table.fields, isIt);
        if (field != table.fields.end()) return {table.number, field->number};
    }
    throw NotFound("there is no field " + std::string(name));
}

// ---- Records ----

void Tables::Select(Table& table, const std::string& condition, const Record& parameters) {
    Statement records = fDatabase.Prepare("SELECT rowid FROM " + Quoted(table.name) +
                                          (condition.empty() ? "" : " WHERE " + condition) + " ORDER BY rowid");
    // SQLite takes a place without a value as NULL, and "Name < ?" would then select nothing
    // without a word.
    if (const size_t places = size_t(records.CountPlaces()); places != parameters.size())
        throw ProgramError("the condition takes " + std::to_string(places) + " values, not " +
                           std::to_string(parameters.size()));
    Bind(records, parameters);
    // Collected apart, so that an error on the way leaves the old selection and current record.
    std::vector<int64_t> selection;
    while (records.Step()) selection.push_back(records.Number(0));
    table.selection = std::move(selection);
    table.current.reset();
    if (!table.selection.empty()) table.current = table.selection[0];
}

void Tables::Sort(Table& table, const std::string& order) {
    // The inner SELECT gives each field the collation under its own name, and the outer one has
    // the table's name again. So an order such as "Name, Born DESC" or "People.Name" needs no
    // change to sort by alphabet.
    std::string fields;
    for (const Field& field : table.fields)
        fields += ", " + Quoted(field.name) + " COLLATE alphabet AS " + Quoted(field.name);
    Statement records = fDatabase.Prepare("SELECT rowid FROM (SELECT rowid" + fields + " FROM " + Quoted(table.name) +
                                          ") AS " + Quoted(table.name) + " ORDER BY " + order);
    // The query sorts the whole table, and only records selected before are kept. Those deleted
    // meanwhile drop out.
    const std::unordered_set<int64_t> selected(table.selection.begin(), table.selection.end());
    std::vector<int64_t> selection;
    while (records.Step())
        if (selected.contains(records.Number(0))) selection.push_back(records.Number(0));
    table.selection = std::move(selection);
    // With nothing selected, the current record stays as it is, unlike in Select.
    if (!table.selection.empty()) table.current = table.selection[0];
}

// The same call undoes itself, so calls must come in pairs. Only current records change places,
// not the selections.
void Tables::SwapRecords() {
    for (Table& table : fTables)
        if (!table.kept.empty()) std::swap(table.current, table.kept.front().first);
}

// The selection may be another than the table's own, which isn't changed. The index counts from 0,
// the message from 1.
void Tables::GoTo(Table& table, const std::vector<int64_t>& selection, int64_t record) {
    if (record < 0 || size_t(record) >= selection.size())
        throw NotFound(table.name + " has no record " + std::to_string(record + 1) + " selected");
    // A selection holds only numbers, and its records may have been deleted since. The current
    // record changes only after this check.
    Statement exists = fDatabase.Prepare("SELECT 1 FROM " + Quoted(table.name) + " WHERE rowid = ?");
    exists.Bind(1, selection[size_t(record)]);
    if (!exists.Step()) throw NotFound("the record is gone");
    table.current = selection[size_t(record)];
}

static int64_t Current(const std::string& table, const std::optional<int64_t>& record) {
    if (!record) throw NotFound(table + " has no current record");
    return *record;
}

// Dates and times are texts that SQL can compare: 2026-03-05 and 14:05:09.
static HostDate ReadDate(const std::string& text) {
    int year = 0, month = 0, day = 0;
    // "1815-12-10" gives day 10, month 12 and year 1815. Anything without three numbers gives an
    // empty date, as does a NULL read as an empty text.
    if (std::sscanf(text.c_str(), "%4d-%2d-%2d", &year, &month, &day) != 3) return {};
    return {int16_t(day), int16_t(month), int16_t(year)};
}

// Gives the seconds since midnight: 14:05:09 is 50400 + 300 + 9 = 50709. Parts that are missing
// count as 0, so an empty text is midnight.
static int32_t ReadTime(const std::string& text) {
    int hours = 0, minutes = 0, seconds = 0;
    std::sscanf(text.c_str(), "%4d:%2d:%2d", &hours, &minutes, &seconds);
    return hours * 3600 + minutes * 60 + seconds;
}

template <typename... Numbers>
static std::string Format(const char* format, Numbers... numbers) {
    // Longer results would be cut at 63 characters.
    char text[64];
    std::snprintf(text, sizeof text, format, numbers...);
    return text;
}

HostValue Tables::Read(const Table& table, const Field& field, int64_t* version) {
    const std::string name = Quoted(field.name);
    // The version is asked for in the same SELECT as the value, so the two belong together.
    Statement record = fDatabase.Prepare("SELECT " + name + (version ? ", version(rowid, " + name + ")" : "") +
                                         " FROM " + Quoted(table.name) + " WHERE rowid = ?");
    record.Bind(1, Current(table.name, table.current));
    if (!record.Step()) throw NotFound("the record is gone");

    if (version) *version = record.Number(1);
    // The declared type decides how the column is read, whatever SQLite has stored in it.
    HostValue value{.type = ValueType(field)};
    switch (value.type) {
    case kHostTextValue: value.text = fValues.NewText(platform::ToUTF16(record.Bytes(0))); break;
    case kHostReal: value.real = record.Real(0); break;
    case kHostBoolean: value.number = record.Number(0) != 0; break;
    // SQLite holds 64 bits, so larger numbers stop at the limit instead of wrapping: 70000 becomes
    // 32767.
    case kHostInteger: value.number = int32_t(std::clamp<int64_t>(record.Number(0), INT16_MIN, INT16_MAX)); break;
    case kHostLong: value.number = int32_t(std::clamp<int64_t>(record.Number(0), INT32_MIN, INT32_MAX)); break;
    case kHostDate: value.date = ReadDate(record.Bytes(0)); break;
    case kHostTime: value.number = ReadTime(record.Bytes(0)); break;
    case kHostPicture:
        // Empty bytes, also those of NULL, leave the value without a picture.
        if (auto picture = std::make_shared<std::string>(record.Bytes(0)); !picture->empty())
            value.picture = fValues.NewPicture(std::move(picture));
        break;
    default: {
        const std::string bytes = record.Bytes(0);
        // The new handle goes to the caller with the value, which has to be released.
        value.handle = platform::NewHandle(bytes.data(), bytes.size());
        value.size = int32_t(bytes.size());
    }
    }
    return value;
}

void Tables::Bind(Statement& statement, const Record& values) const {
    // Places count from 1 in the order of the values, so the SQL must name its fields in that
    // order. An undefined value uses up its place, too, and leaves it NULL.
    int place = 0;
    for (const auto& [field, value] : values) {
        place++;
        switch (value.type) {
        case kHostUndefined: break;
        case kHostBoolean:
        case kHostInteger:
        case kHostLong: statement.Bind(place, int64_t(value.number)); break;
        case kHostReal: // a whole number has no ".0" in a text
            // Up to 2 to the power of 53 a double holds every whole number exactly, so the cast
            // loses nothing. Infinity and NaN fail the test and stay real.
            if (std::abs(value.real) <= 0x1p53 && value.real == std::trunc(value.real))
                statement.Bind(place, int64_t(value.real));
            else
                statement.Bind(place, value.real);
            break;
        case kHostTextValue: statement.Bind(place, platform::ToUTF8(View(value.text))); break;
        case kHostDate:
            // Month 0 marks an empty date, which is stored as NULL.
            if (value.date.month)
                statement.Bind(place, Format("%04d-%02d-%02d", value.date.year, value.date.month, value.date.day));
            break;
        case kHostTime:
            // The reverse of ReadTime: 50709 / 3600 is 14, 50709 / 60 % 60 is 5 and 50709 % 60 is
            // 9, which gives 14:05:09.
            statement.Bind(place,
                           Format("%02d:%02d:%02d", value.number / 3600, value.number / 60 % 60, value.number % 60));
            break;
        case kHostPicture:
            if (const Picture picture = fValues.FindPicture(value.picture)) statement.BindBytes(place, *picture);
            break;
        case kHostBlob: {
            const auto* data = reinterpret_cast<const char*>(platform::HandleData(value.handle));
            const size_t size = platform::HandleSize(value.handle);
            if (!value.handle) break;
            // The smaller size counts: of a handle of 100 bytes with a size of 40, 40 are stored.
            // A negative size counts as 0.
            statement.BindBytes(place, {data, std::min(size, size_t(std::max(value.size, 0)))});
            break;
        }
        default: throw ProgramError("a record can't hold such a value");
        }
    }
}

void Tables::Write(const Table& table, const Record& record) {
    // An UPDATE with nothing after SET isn't valid SQL.
    if (record.empty()) return;
    std::string changes;
    for (const auto& [field, value] : record) changes += (changes.empty() ? "" : ", ") + Quoted(field) + " = ?";
    // RETURNING gives a row only if a record was changed, which is how a deleted one is noticed.
    Statement write = fDatabase.Prepare("UPDATE " + Quoted(table.name) + " SET " + changes + " WHERE rowid = " +
                                        std::to_string(Current(table.name, table.current)) + " RETURNING 1");
    Bind(write, record);
    if (!write.Step()) throw NotFound("the record is gone");
    write.Step(); // only the end tells that the disk has taken it
}

// Where the field still has that version, which becomes the new value's.
bool Tables::Replace(const Table& table, const Field& field, const HostValue& value, int64_t& version) {
    const std::string name = Quoted(field.name);
    // Comparing and writing in one statement leaves no gap for another program. Version 0 writes
    // over whatever is there.
    Statement write =
        fDatabase.Prepare("UPDATE " + Quoted(table.name) + " SET " + name + " = ?1 WHERE rowid = ?2 AND " +
                          "(?3 = 0 OR version(rowid, " + name + ") = ?3) RETURNING version(rowid, " + name + ")");
    Bind(write, {{field.name, value}});
    write.Bind(2, Current(table.name, table.current));
    write.Bind(3, version);
    // No row means that the field has another version or that the record is gone; the caller's
    // version then stays as it was.
    if (!write.Step()) return false;
    version = write.Number(0);
    write.Step(); // only the end tells that the disk has taken it
    return true;
}

// Where nobody here has stored that one, others have.
void Tables::NoteVersion(const Table& table, int32_t field, int64_t version) {
    // While a table is to return to another record, the current one is only visited and isn't
    // noted.
    if (!table.kept.empty()) return;
    Stored& stored = fStored[{table.number, field}];
    // Only another version of the same record counts. After version 5, a 7 there adds one; moving
    // to another record just notes its version.
    const bool isNew = stored.record == table.current && stored.version != version;
    stored = {stored.count + isNew, table.current, version};
}

void Tables::LookForOthers() {
    if (std::ranges::any_of(fTables, [](const Table& table) { return !table.kept.empty(); })) return;
    // From here on a locked database fails at once instead of being waited for.
    fDatabase.SetPatient(false);
    try {
        // Read before the fields, so that a change made during the loop shows as another version
        // next time.
        const int64_t version = fDatabase.GetVersion();
        for (const auto& [place, stored] : fStored) {
            const Table& table = Find(place.first);
            if (version == fSeenVersion || stored.record != table.current) continue;
            const std::string name = Quoted(FindField(table, place.second).name);
            Statement found = fDatabase.Prepare("SELECT version(rowid, " + name + ") FROM " + Quoted(table.name) +
                                                " WHERE rowid = " + std::to_string(table.current.value_or(0)));
            // The entry exists already, so NoteVersion adds nothing to the map that this loop goes
            // through.
            if (found.Step()) NoteVersion(table, place.second, found.Number(0)); // else the record is gone
        }
        // Set only after all fields were looked at; after an error the next call looks again.
        fSeenVersion = version;
    } catch (const std::runtime_error&) { // they keep the file just now: there is another time
    }
    fDatabase.SetPatient(true);
}

void Tables::Add(Table& table, const Record& record) {
    std::string fields, places;
    for (const auto& [field, value] : record) {
        fields += (fields.empty() ? "" : ", ") + Quoted(field);
        places += places.empty() ? "?" : ", ?";
    }
    // A record without fields still makes a row, from the defaults of its columns.
    const std::string values = fields.empty() ? " DEFAULT VALUES" : " (" + fields + ") VALUES (" + places + ")";
    Statement add = fDatabase.Prepare("INSERT INTO " + Quoted(table.name) + values + " RETURNING rowid");
    Bind(add, record);
    add.Step();
    const int64_t number = add.Number(0);
    add.Step();
    // Only after the statement has run to its end do the current record and the selection change.
    // The new record comes last, whatever the condition or order of the selection.
    table.current = number;
    table.selection.push_back(number);
}

} // namespace host
