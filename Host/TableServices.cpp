// The host's tables as plug-ins and programs reach them.
#include "Host/Tables.h"

#include "Platform/Memory.h"
#include "Platform/text/Unicode.h"

#include <algorithm>

namespace host {

Tables::Tables(Services& services, Values& values, Language& language, Database& database, Dialogs& dialogs)
    : fValues(values), fLanguage(language), fDatabase(database), fDialogs(dialogs) {
    Statement tables = fDatabase.Prepare(
        "SELECT s.name FROM sqlite_schema s JOIN pragma_table_list t ON t.name = s.name AND t.schema = 'main' "
        "WHERE t.type = 'table' AND NOT t.wr AND s.name NOT GLOB 'sqlite_*' AND s.name NOT GLOB 'host_*' "
        "ORDER BY s.rowid");
    while (tables.Step()) Load(tables.Bytes(0));
    OfferStructure(services);
    OfferRecords(services);
    OfferSelections(services);
    OfferDialogs(services);
    OfferChoosers(services);
    DefineFunctions();
}

// ---- For plug-ins ----

void Tables::OfferStructure(Services& services) {
    services.Offer(kQoCountTables, [this](QoCallExBlock& block) { block.param1 = int32_t(fTables.size()); });
    services.Offer(kQoCountFields,
                   [this](QoCallExBlock& block) { block.param1 = int32_t(Find(block.table).fields.size()); });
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
        const HostValue value = Read(table, field, &block.version);
        block.param1 = field.type;
        block.textValue = value.text;
        block.object = value.picture;
        block.real = value.real;
        block.date = value.date;
        block.number = value.number;
        block.blobHandle = value.handle;
        block.blobSize = -1;
    });
    services.Offer(kQoSetFieldValue, [this](QoCallBlock& block) {
        const Table& table = Find(block.table);
        const Field& field = FindField(table, block.field);
        const int32_t size = block.blobSize < 0 ? int32_t(platform::HandleSize(block.blobHandle)) : block.blobSize;
        const HostValue value = {.type = ValueType(field),
                                 .number = block.number,
                                 .real = block.real,
                                 .date = block.date,
                                 .text = block.textValue,
                                 .picture = block.object,
                                 .handle = block.blobHandle,
                                 .size = size};
        if (Replace(table, field, value, block.version))
            fStored[{block.table, block.field}]++;
        else
            block.error = kQoChangedMeanwhile;
    });
}

void Tables::OfferSelections(Services& services) {
    services.Offer(kQoCountRecords,
                   [this](QoCallExBlock& block) { block.param1 = int32_t(Find(block.table).selection.size()); });
    services.Offer(kQoGoToRecord, [this](QoCallExBlock& block) { GoTo(Find(block.table), block.record); });
    services.Offer(kQoKeepRecord, [this](QoCallExBlock& block) {
        Table& table = Find(block.table);
        table.kept.push_back(table.current);
    });
    services.Offer(kQoReturnToRecord, [this](QoCallExBlock& block) {
        Table& table = Find(block.table);
        if (table.kept.empty()) throw NotFound(table.name + " keeps no record");
        table.current = table.kept.back();
        table.kept.pop_back();
    });
}

// ---- For programs ----

// The values of a program's table, by the names of its keys. Fields that hold bytes take those of a text as they are.
void Tables::ReadFields(lua_State* lua, int index, const Table& table, OwnRecord& record) {
    if (!lua_istable(lua, index)) throw ProgramError("a table of fields expected");
    for (lua_pushnil(lua); lua_next(lua, index); lua_pop(lua, 1)) {
        const std::string name = ReadBytes(lua, -2);
        const bool isBytes = lua_type(lua, -1) == LUA_TSTRING && HoldsBytes(table, name);
        record.emplace_back(name, isBytes ? ReadBlob(lua, -1) : ReadValue(lua, -1, record.values));
        CheckType(table, name, record.back().second);
    }
}

// Forms store what they show of the old record, and show the new one.
void Tables::Move(const Table& table, const std::function<void()>& move) {
    if (fObserver && !fObserver(table.number, false))
        throw ProgramError("what a form shows of " + table.name + " could not be stored");
    move();
    if (fObserver) fObserver(table.number, true);
}

// A program's own table for one of these, with its number and those of its fields.
void Tables::PushTable(lua_State* lua, const Table& table) {
    lua_newtable(lua);
    lua_pushinteger(lua, table.number);
    lua_setfield(lua, -2, "number");
    lua_newtable(lua);
    for (const Field& field : table.fields) {
        lua_pushinteger(lua, lua_Integer(&field - table.fields.data()) + 1);
        lua_setfield(lua, -2, field.name.c_str());
    }
    lua_setfield(lua, -2, "fields");
    lua_getglobal(lua, "host");
    lua_getfield(lua, -1, "Table");
    lua_setmetatable(lua, -3);
    lua_pop(lua, 1);
}

void Tables::DefineFunctions() {
    fLanguage.Run("host.Table = {} host.Table.__index = host.Table", "tables");
    fLanguage.Define("host.table", [this](lua_State* lua, int) {
        std::vector<std::string> fields;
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
            Table& table = Find(lua_tointeger(lua, -1));
            lua_pop(lua, 1);
            return method(lua, given, table);
        });
    };
    define("add", [this](lua_State* lua, int, Table& table) {
        OwnRecord record(fValues);
        ReadFields(lua, 2, table, record);
        Move(table, [&] { Add(table, record); });
        return 0;
    });
    define("write", [this](lua_State* lua, int, Table& table) {
        OwnRecord record(fValues);
        ReadFields(lua, 2, table, record);
        const auto holdsBytes = [&](const auto& field) { return HoldsBytes(table, field.first); };
        if (std::ranges::any_of(record, holdsBytes)) // a document, perhaps, that a form shows
            Move(table, [&] { Write(table, record); });
        else
            Write(table, record);
        return 0;
    });
    define("read", [this](lua_State* lua, int given, Table& table) {
        if (given > 1)
            Move(table, [&] { GoTo(table, lua_tointeger(lua, 2) - 1); });
        else if (fObserver)
            fObserver(table.number, false); // it has what forms show of it
        lua_newtable(lua);
        for (const Field& field : table.fields) {
            OwnRecord record(fValues);
            record.emplace_back(field.name, Read(table, field));
            PushValue(lua, record[0].second, fValues);
            lua_setfield(lua, -2, field.name.c_str());
        }
        return 1;
    });
    define("select", [this](lua_State* lua, int given, Table& table) {
        OwnRecord parameters(fValues);
        for (int i = 3; i <= given; i++) parameters.emplace_back("", ReadValue(lua, i, fValues));
        Move(table, [&] { Select(table, given > 1 ? ReadBytes(lua, 2) : "", parameters); });
        lua_pushinteger(lua, lua_Integer(table.selection.size()));
        return 1;
    });
}

} // namespace host
