/*
 * Gives tables and fields numbers that outlast renaming and removal, and keeps them in the
 * database itself. Update compares the schema with the names known from the last time, takes some
 * changes by their position for renames, and stores what differs. Lookups answer from memory, so
 * an Update must come before them.
 */
#include "Host/Numbers.h"

#include <algorithm>

namespace host {

using Texts = std::vector<std::string>;

static auto FindName(auto& names, std::string_view name) {
    return std::ranges::find_if(names, [&](const auto& each) { return IsSame(each.name, name); });
}

Numbers::Name& Numbers::Take(Names& names, const std::string& name) {
    if (const auto found = FindName(names, name); found != names.end()) return *found;
    // No name is ever removed and the list is sorted by number, so the last has the highest and no
    // number is given twice. The reference holds until the next name is added.
    return names.emplace_back(Name{names.empty() ? 1 : names.back().number + 1, name, 0});
}

// As many new names as have gone between the same neighbours are those renamed. At the end, there may be more of them.
void Numbers::Follow(Names& names, const Texts& now) {
    const auto findAt = [&](size_t place) { return std::ranges::find(names, int32_t(place), &Name::place); };
    const auto isLeft = [&](const Name& name) {
        return std::ranges::any_of(now, [&](const std::string& each) { return IsSame(each, name.name); });
    };
    for (size_t first = 0, end; first < now.size(); first = end + 1) { // each stretch of new names
        for (end = first; end < now.size() && FindName(names, now[end]) == names.end();) end++;
        // With A, B, C known at places 1 to 3 and A, X, C there now, X begins at place 2 and C is
        // still behind it at 3: B becomes X and keeps its number. With only A, X there now, C is
        // left over at 3, so X counts as new.
        const size_t place = first ? size_t(FindName(names, now[first - 1])->place) + 1 : 1; // the last time
        const auto behind = findAt(place + end - first);
        const bool fits =
            end == now.size() ? behind == names.end() : behind != names.end() && IsSame(behind->name, now[end]);
        for (size_t i = first; fits && i < end; i++)
            if (const auto last = findAt(place + i - first); last != names.end() && !isLeft(*last)) last->name = now[i];
    }

    // What has gone keeps its number with place 0, which the search by place, from 1 on, doesn't
    // find.
    for (Name& each : names) each.place = 0;
    for (size_t i = 0; i < now.size(); i++) {
        Name& name = Take(names, now[i]);
        name = {name.number, now[i], int32_t(i) + 1};
    }
}

bool Numbers::Read(std::string_view asked) {
    std::map<int32_t, Names> stored{{0, {}}};
    Statement isOwn = fDatabase.Prepare("SELECT group_concat(name) = 'parent,number,name,place' "
                                        "FROM pragma_table_info('host_numbers')");
    // The rows below are read by column position, so a table with other columns is left alone.
    if (isOwn.Step() && isOwn.Number(0)) {
        Statement rows = fDatabase.Prepare("SELECT * FROM host_numbers ORDER BY parent, number");
        while (rows.Step())
            stored[int32_t(rows.Number(0))].push_back(
                {int32_t(rows.Number(1)), rows.Bytes(2), int32_t(rows.Number(3))});
    }
    if (stored != fStored) fNames = fStored = stored; // else what could not be written goes on

    Texts tables;
    std::map<std::string, Texts> fields;
    Statement schema = fDatabase.Prepare(
        "SELECT s.name, f.name, t.type = 'table' AND NOT t.wr AND s.name NOT GLOB 'sqlite_*' "
        "AND s.name NOT GLOB 'host_*' AS own FROM sqlite_schema s JOIN pragma_table_list t ON t.name = s.name "
        "AND t.schema = 'main' CROSS JOIN pragma_table_info(s.name) f WHERE own OR s.name = ? COLLATE NOCASE "
        "ORDER BY s.rowid, f.cid");
    schema.Bind(1, asked);
    while (schema.Step()) {
        const std::string table = schema.Bytes(0);
        if (schema.Number(2) && (tables.empty() || tables.back() != table)) tables.push_back(table);
        fields[table].push_back(schema.Bytes(1));
    }
    // Tables go first, so that a renamed one has its old number when its fields are looked up
    // under it. One that was only asked for gets place 0 from Take and so stays out of ListTables.
    Follow(fNames[0], tables);
    for (const auto& [table, names] : fields) Follow(fNames[Take(fNames[0], table).number], names);
    return fNames != fStored;
}

void Numbers::Write() {
    fDatabase.Run("CREATE TABLE IF NOT EXISTS host_numbers (parent INT, number INT, name TEXT, place INT, "
                  "PRIMARY KEY (parent, number))");
    for (const auto& [parent, names] : fNames) {
        const auto stored = fStored.find(parent);
        for (const Name& each : names) {
            // Only changed rows are written. The primary key lets a renamed one replace its old
            // row.
            if (stored != fStored.end() && std::ranges::count(stored->second, each)) continue;
            Statement write = fDatabase.Prepare(
                "INSERT OR REPLACE INTO host_numbers (parent, number, name, place) VALUES (?, ?, ?, ?)");
            write.Bind(1, int64_t(parent));
            write.Bind(2, int64_t(each.number));
            write.Bind(3, each.name);
            write.Bind(4, int64_t(each.place));
            write.Step();
        }
    }
}

// Another program may have written since.
void Numbers::Update(std::string_view asked) {
    if (!Read(asked)) return;
    fDatabase.TryToChange([&] {
        if (Read(asked)) Write();
    });
}

Texts Numbers::ListTables() const {
    Texts tables;
    for (const Name& table : fNames.at(0))
        if (table.place) tables.push_back(table.name);
    return tables;
}

// A name that has gone still answers its number; 0 means that it was never known.
int32_t Numbers::FindField(int32_t table, std::string_view name) const {
    const auto names = fNames.find(table);
    if (names == fNames.end()) return 0;
    const auto found = FindName(names->second, name);
    return found == names->second.end() ? 0 : found->number;
}

} // namespace host
