// The host's tables as plug-ins and programs reach them.
#include "Host/Tables.h"

#include "Platform/Memory.h"
#include "Platform/text/Unicode.h"

#include <algorithm>

namespace host {

Tables::Tables(Services& services, Values& values, Language& language, Database& database, Dialogs& dialogs)
    : fValues(values), fLanguage(language), fDatabase(database), fDialogs(dialogs) {
    fNumbers.Update();
    fDatabase.Run("BEGIN"); // other programs may drop some meanwhile
    // The list can name tables that the database no longer has. They are skipped, which leaves
    // gaps in the numbers.
    for (const std::string& table : fNumbers.ListTables())
        if (fDatabase.HasTable(table)) Load(table);
    fDatabase.Run("COMMIT");
    for (const Table& table : fTables) KeepOrder(table.name);
    OfferStructure(services);
    OfferRecords(services);
    OfferSelections(services);
    OfferDialogs(services);
    OfferChoosers(services);
    DefineFunctions();
}

// ---- For plug-ins ----

// There are gaps for what has gone.
static int32_t Highest(const auto& list) {
    // With the numbers 1, 2 and 5 the answer is 5 and not 3, so that a plug-in counting up to it
    // reaches the last one. An empty list gives 0.
    int32_t highest = 0;
    for (const auto& each : list) highest = std::max(highest, each.number);
    return highest;
}

void Tables::OfferStructure(Services& services) {
    services.Offer(kQoCountTables, [this](QoCallExBlock& block) { block.param1 = Highest(fTables); });
    services.Offer(kQoCountFields, [this](QoCallExBlock& block) { block.param1 = Highest(Find(block.table).fields); });
    services.Offer(kQoGetTableName,
                   [this](QoCallExBlock& block) { CopyName(platform::ToUTF16(Find(block.table).name), block.name); });
    services.Offer(kQoGetFieldProperties, [this](QoCallExBlock& block) {
        const Field& field = FindField(Find(block.table), block.field);
        CopyName(platform::ToUTF16(field.name), block.name);
        block.param1 = field.type;
    });
    services.Offer(kQoGetFieldName, [this](QoCallBlock& block) {
        CopyName(platform::ToUTF16(FindField(Find(block.table), block.field).name), block.text);
    });
    services.Offer(kQoFindField, [this](QoCallExBlock& block) {
        const auto [table, field] = FindByName(platform::ToUTF8(block.name));
        block.table = int16_t(table);
        block.field = int16_t(field);
    });
    services.Offer(kQoTranslatesNumbers, [](QoCallExBlock&) {}); // all see the same
}

// In a block, a value has the place that its type has in a HostValue.
void Tables::OfferRecords(Services& services) {
    services.Offer(kQoGetFieldValue, [this](QoCallBlock& block) {
        const Table& table = Find(block.table);
        const Field& field = FindField(table, block.field);
        // Told by an error code and not thrown; the value's places in the block aren't touched.
        if (!table.current) return void(block.error = kQoNoRecord);
        // Read also fills in the block's version. A plug-in that leaves it there and stores the
        // field later lets Replace see whether somebody else has changed it meanwhile.
        const HostValue value = Read(table, field, &block.version);
        if (HoldsBytes(table, field.name)) NoteVersion(table, field.number, block.version);
        block.param1 = field.type;
        // All places are filled, whatever the type, so those that don't belong to it are
        // overwritten too.
        block.textValue = value.text;
        block.object = value.picture;
        block.real = value.real;
        block.date = value.date;
        block.number = value.number;
        block.blobHandle = value.handle;
        // Stands for the size of the handle itself. kQoSetFieldValue reads a negative size in the
        // same way, so a block can go back as it came.
        block.blobSize = -1;
    });
    services.Offer(kQoSetFieldValue, [this](QoCallBlock& block) {
        const Table& table = Find(block.table);
        const Field& field = FindField(table, block.field);
        // A size of 0 or more is taken as given, and a negative one is replaced by the handle's
        // own.
        const int32_t size = block.blobSize < 0 ? int32_t(platform::HandleSize(block.blobHandle)) : block.blobSize;
        const HostValue value = {.type = ValueType(field),
                                 .number = block.number,
                                 .real = block.real,
                                 .date = block.date,
                                 .text = block.textValue,
                                 .picture = block.object,
                                 .handle = block.blobHandle,
                                 .size = size};
        // When the field has changed meanwhile, nothing is counted in fStored below.
        if (!Replace(table, field, value, block.version)) return void(block.error = kQoChangedMeanwhile);
        Stored& stored = fStored[{table.number, field.number}];
        // Each successful storing raises the count for this table and field, even when record and
        // version are the same as before. The first one starts from a new entry.
        stored = {stored.count + 1, table.current, block.version};
    });
}

void Tables::OfferSelections(Services& services) {
    services.Offer(kQoCountRecords,
                   [this](QoCallExBlock& block) { block.param1 = int32_t(Find(block.table).selection.size()); });
    services.Offer(kQoGoToRecord, [this](QoCallExBlock& block) {
        Table& table = Find(block.table);
        // While a record is kept, numbers refer to the selection as it was when kQoKeepRecord was
        // last called. A method that selects other records in between thus doesn't change which
        // record comes next.
        GoTo(table, table.kept.empty() ? table.selection : table.kept.back().second, block.record);
        fLanguage.RenewExpressionTime();
        // Records are counted from 0 in the block and from 1 in the text: 0 gives "record 1 of".
        if (block.flag2) fLanguage.SetLetter("record " + std::to_string(block.record + 1) + " of " + table.name);
    });
    services.Offer(kQoKeepRecord, [this](QoCallExBlock& block) {
        Table& table = Find(block.table);
        // The selection is copied. Calls can be nested, and each needs its own kQoReturnToRecord.
        table.kept.emplace_back(table.current, table.selection);
    });
    services.Offer(kQoReturnToRecord, [this](QoCallExBlock& block) {
        Table& table = Find(block.table);
        if (table.kept.empty()) throw NotFound(table.name + " keeps no record");
        // Only the current record comes back. The kept selection is dropped, and the table goes on
        // with the selection that it has now.
        table.current = table.kept.back().first;
        table.kept.pop_back();
        fLanguage.RenewExpressionTime();
        fLanguage.SetLetter("");
    });
    services.Offer(kQoGetRecordName, [this](QoCallExBlock& block) {
        const Table& table = Find(block.table);
        if (!table.current) return;
        // Record 17 of table 3 is named "3.17". Without a current record, the block's name stays
        // as it was.
        const std::string name = std::to_string(table.number) + '.' + std::to_string(*table.current);
        std::ranges::copy(name, block.name);
    });
    // Whatever a method looks up, letters go on with their own record.
    services.Offer(kQoRunMethod, [this](QoCallBlock& block) {
        std::vector<std::optional<int64_t>> before;
        for (const Table& table : fTables) before.push_back(table.current);
        fLanguage.RunMethod(block);
        // The loop goes by position and ends at before.size(), because a method can make tables,
        // for which nothing was noted. Tables that aren't away keep the record that the method
        // went to.
        for (size_t i = 0; i < before.size(); i++)
            if (IsAway(fTables[i].number)) fTables[i].current = before[i];
    });
}

// ---- For programs ----

static void PushCopy(lua_State* lua, int index) {
    // Plain values can't be changed in place, so only tables are copied, and those one level deep:
    // a table inside is shared.
    if (!lua_istable(lua, index)) return lua_pushvalue(lua, index);
    // A relative index would mean something else after the next push.
    index = lua_absindex(lua, index);
    lua_newtable(lua);
    for (lua_pushnil(lua); lua_next(lua, index);) {
        // lua_rawset takes key and value off the stack, but lua_next needs the key to go on. So
        // the key is doubled and its copy moved below the value.
        lua_pushvalue(lua, -2);
        lua_insert(lua, -2);
        lua_rawset(lua, -4);
    }
}

// Plain values, and tables of them such as dates and BLOBs.
static bool IsEqual(lua_State* lua, int a, int b) {
    if (!lua_istable(lua, a) || !lua_istable(lua, b)) return lua_rawequal(lua, a, b);
    a = lua_absindex(lua, a), b = lua_absindex(lua, b);
    // Counts the keys of b, from which each key of a is then taken. With three in b and two in a,
    // 1 remains and the tables differ, even if both of a's values match. A key that only a has is
    // compared with nil and fails.
    int64_t more = 0;
    for (lua_pushnil(lua); lua_next(lua, b); lua_pop(lua, 1)) more++;
    bool isEqual = true;
    for (lua_pushnil(lua); lua_next(lua, a); lua_pop(lua, 1)) {
        lua_pushvalue(lua, -2);
        lua_rawget(lua, b);
        isEqual &= lua_rawequal(lua, -1, -2) != 0;
        lua_pop(lua, 1);
        more--;
    }
    return isEqual && !more;
}

static bool IsUnchanged(lua_State* lua, int before, const std::string& name) {
    // Expects the new value on top of the stack, which is at -2 after this push. A field that the
    // older table lacks gives nil and counts as changed.
    lua_getfield(lua, before, name.c_str());
    const bool isEqual = IsEqual(lua, -1, -2);
    lua_pop(lua, 1);
    return isEqual;
}

// The values of a program's table, by the names of its keys, without those that are as in another one. Fields that hold
// bytes take those of a text as they are.
void Tables::ReadFields(lua_State* lua, int index, const Table& table, OwnRecord& record, int before) {
    if (!lua_istable(lua, index)) throw ProgramError("a table of fields expected");
    // lua_next passes over keys whose value is nil, so a field that a program sets to nil isn't
    // written.
    for (lua_pushnil(lua); lua_next(lua, index); lua_pop(lua, 1)) {
        const std::string name = ReadBytes(lua, -2);
        // before is 0 when there is nothing to compare with, as for a new record; then every field
        // is taken.
        if (before && IsUnchanged(lua, before, name)) continue;
        const bool isBytes = lua_type(lua, -1) == LUA_TSTRING && HoldsBytes(table, name);
        try {
            record.emplace_back(name, isBytes ? ReadBlob(lua, -1) : ReadValue(lua, -1, record.values));
            CheckType(table, name, record.back().second);
        } catch (const ProgramError&) { // perhaps because of a wrong name: that is told first
            // This statement is only prepared and not run. If the table has no such field, the
            // database's own error leaves from here; if it has one, the first error goes on.
            fDatabase.Prepare("INSERT INTO " + Quoted(table.name) + " (" + Quoted(name) + ") VALUES (NULL)");
            throw;
        }
    }
}

// Its metatable remembers which record it is, and the values as they were read.
void Tables::PushRecord(lua_State* lua, const Table& table) {
    lua_newtable(lua);
    lua_newtable(lua);
    for (const Field& field : table.fields) {
        OwnRecord record(fValues);
        record.emplace_back(field.name, Read(table, field));
        PushValue(lua, record[0].second, fValues);
        // The second table gets a copy. Otherwise a program that changes a date within its record
        // would change the remembered one too, and the change would go unnoticed.
        PushCopy(lua, -1);
        // Two equal calls with different targets: the first takes the copy off the stack and sets
        // it in the remembered table, after which -3 is the record.
        lua_setfield(lua, -3, field.name.c_str());
        lua_setfield(lua, -3, field.name.c_str());
    }
    lua_createtable(lua, 0, 3);
    lua_insert(lua, -2);
    lua_setfield(lua, -2, "read");
    lua_pushinteger(lua, table.number);
    lua_setfield(lua, -2, "table");
    // 0 stands for no current record, here and in PushBefore, which compares the two.
    lua_pushinteger(lua, table.current.value_or(0));
    lua_setfield(lua, -2, "record");
    lua_setmetatable(lua, -2);
}

// What the current record had when it was read into that table; nil for any other table.
void Tables::PushBefore(lua_State* lua, int index, const Table& table) {
    const auto has = [&](const char* name, int64_t number) {
        const bool is = lua_getfield(lua, -1, name) == LUA_TNUMBER && lua_tointeger(lua, -1) == number;
        lua_pop(lua, 1);
        return is;
    };
    if (!lua_getmetatable(lua, index)) return lua_pushnil(lua);
    // The metatable is on top here, where has looks. If the table has gone to another record since
    // the reading, the answer is nil, and the caller then writes every field.
    if (has("table", table.number) && has("record", table.current.value_or(0)))
        lua_getfield(lua, -1, "read");
    else
        lua_pushnil(lua);
    // Takes out the metatable below, so that exactly one value is left on each way.
    lua_remove(lua, -2);
}

// Forms store what they show of the old record, and show the new one.
void Tables::Move(const Table& table, const std::function<void()>& move) {
    // Asked before anything moves: if a form can't store its contents, the table stays where it
    // is. The answer to kHasMoved isn't looked at, since the move is done by then.
    if (!TellForms(table, kLeaves)) throw ProgramError("what a form shows of " + table.name + " could not be stored");
    move();
    fLanguage.RenewExpressionTime();
    TellForms(table, kHasMoved);
}

// While letters are merged, forms stay with the record that the table will return to.
bool Tables::TellForms(const Table& table, Step step) {
    // True also when there is nobody to ask, so callers can go on.
    return !fObserver || IsAway(table.number) || fObserver(table.number, step);
}

// A program's own table for one of these, with its number and those of its fields.
void Tables::PushTable(lua_State* lua, const Table& table) {
    lua_newtable(lua);
    lua_pushinteger(lua, table.number);
    lua_setfield(lua, -2, "number");
    lua_newtable(lua);
    for (const Field& field : table.fields) {
        lua_pushinteger(lua, field.number);
        lua_setfield(lua, -2, field.name.c_str());
    }
    lua_setfield(lua, -2, "fields");
    // The methods are found through this metatable, whose __index is itself. It must exist before
    // the first table is pushed, which DefineFunctions sees to.
    lua_getglobal(lua, "host");
    lua_getfield(lua, -1, "Table");
    lua_setmetatable(lua, -3);
    lua_pop(lua, 1);
}

void Tables::DefineFunctions() {
    fLanguage.Run("host.Table = {} host.Table.__index = host.Table", "tables");
    fLanguage.Define("host.table", [this](lua_State* lua, int) {
        std::vector<std::string> fields;
        // The list of fields is optional; without a table as second argument the count is 0.
        for (lua_Integer i = 1, count = lua_istable(lua, 2) ? lua_rawlen(lua, 2) : 0; i <= count; i++) {
            lua_rawgeti(lua, 2, i);
            fields.push_back(ReadBytes(lua, -1));
            lua_pop(lua, 1);
        }
        PushTable(lua, Find(Make(ReadBytes(lua, 1), fields)));
        return 1;
    });
    DefineMethods();
}

void Tables::DefineMethods() {
    const auto define = [this](const char* name, auto method) {
        fLanguage.Define(std::string("host.Table.") + name, [=, this](lua_State* lua, int given) {
            if (!lua_istable(lua, 1) || lua_getfield(lua, 1, "number") != LUA_TNUMBER)
                throw ProgramError("a table of the host expected");
            // The table is looked up by its number at each call, and no reference to it is kept in
            // Lua.
            Table& table = Find(lua_tointeger(lua, -1));
            lua_pop(lua, 1);
            return method(lua, given, table);
        });
    };
    define("add", [this](lua_State* lua, int, Table& table) {
        OwnRecord record(fValues);
        // Read before the move, so that a wrong field or value is told before any form has to
        // store something.
        ReadFields(lua, 2, table, record);
        Move(table, [&] { Add(table, record); });
        return 0;
    });
    define("write", [this](lua_State* lua, int, Table& table) {
        OwnRecord record(fValues);
        // Brings the stack to exactly two values, so that what PushBefore adds is at 3, the index
        // used from here on.
        lua_settop(lua, 2);
        PushBefore(lua, 2, table);
        const bool wasRead = lua_istable(lua, 3);
        ReadFields(lua, 2, table, record, wasRead ? 3 : 0);
        const auto holdsBytes = [&](const auto& field) { return HoldsBytes(table, field.first); };
        if (std::ranges::any_of(record, holdsBytes)) // a document, perhaps, that a form shows
            Move(table, [&] { Write(table, record); });
        else
            Write(table, record);
        // What was written becomes what was read, so writing the same table again sends only later
        // changes. This comes after the writing, as a failed one must leave the old values for the
        // next try.
        for (const auto& [field, value] : record) {
            if (!wasRead) break;
            lua_getfield(lua, 2, field.c_str());
            PushCopy(lua, -1);
            lua_setfield(lua, 3, field.c_str());
        }
        return 0;
    });
    define("read", [this](lua_State* lua, int given, Table& table) {
        // Programs count records from 1 and GoTo from 0: read(1) goes to 0. Without a number the
        // current record is read again.
        if (given > 1)
            Move(table, [&] { GoTo(table, table.selection, lua_tointeger(lua, 2) - 1); });
        else
            TellForms(table, kReads); // it has what forms show of it
        PushRecord(lua, table);
        return 1;
    });
    define("select", [this](lua_State* lua, int given, Table& table) {
        OwnRecord parameters(fValues);
        // The table is argument 1 and the condition 2, so parameters begin at 3: select("a = ?",
        // 5) has one. They go by their order and have no names.
        for (int i = 3; i <= given; i++) parameters.emplace_back("", ReadValue(lua, i, fValues));
        Move(table, [&] { Select(table, given > 1 ? ReadBytes(lua, 2) : "", parameters); });
        // The program gets the number of records found.
        lua_pushinteger(lua, lua_Integer(table.selection.size()));
        return 1;
    });
}

} // namespace host
