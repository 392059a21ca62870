// The host's data: the tables of its database, each with a selection of records and a current record. Tables and their
// fields are numbered from 1, in the order in which they were made, and keep their numbers whatever the database's
// other programs do to them (see Numbers.h).
//
//   people = host.table("People", {"Name text", "Born date", "Letter blob"})   makes it when it isn't there
//   people.number, people.fields.Name      their numbers, for plug-ins
//   people:add{Name = "Ada", Born = {day=10, month=12, year=1815}}   a new record, which becomes the current one
//   {hour=14, minute=5, second=9} is a time
//   people:read(), people:write{Name = "Ada L."}                     the current one
//   record = people:read() record.Name = "Ada L." people:write(record)   writes the name: what is as it was read stays.
//                                                                  Another record gets all of it, letters, too
//   people:read(3)                                                   the third of the selection becomes it
//   people:select("Name < ? and Born > '1800-01-01'", "B"), people:select()   selects some or all; answers how many
//
// The types of fields are
//
//   text, alpha, char         texts of any length
//   integer, smallint         whole numbers of 32 and 16 bits; others, such as 1.5, are refused
//   real, boolean, date, time
//   picture, blob             they also take a text, for their bytes; those of a BLOB are people:read().Letter.blob
//
// A table that is there gets another field from SQLite. Programs know it from their next start on:
//
//   sqlite3 FILE 'ALTER TABLE People ADD COLUMN Phone text'
//
// What is new in the place of one that has gone since the last start counts as that one renamed, in letters, too. So
// let a program start in between where the last field or table is dropped and quite another one is added.
//
// A database that is in use is more than its file. This copies all of it as it is now, whoever writes meanwhile:
//
//   sqlite3 FILE 'begin; select count(*) from sqlite_schema' '.backup COPY'
//
// A copy is put back while no program runs: over an open file, it would damage that.
//
// Programs on several computers share one through the network. That holds for the computer that has the folder, too:
// who opens the file there by its own path keeps all others out.
//
// The user's dialogs, Query and Sort, are answered as all others (see Language.h): one takes a `condition` as select
// does, the other an `order` such as "Name, Born DESC".
#pragma once

#include "Host/Database.h"
#include "Host/Language.h"
#include "Host/Numbers.h"

#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace host {

// Values by the names of their fields. Those of an OwnRecord are given back at the end of the scope.
using Record = std::vector<std::pair<std::string, HostValue>>;

struct OwnRecord : Record {
    explicit OwnRecord(Values& values) : values(values) {}
    OwnRecord(const OwnRecord&) = delete;
    OwnRecord& operator=(const OwnRecord&) = delete;
    ~OwnRecord() {
        for (auto& [field, value] : *this) values.Release(value);
    }

    Values& values;
};

class Dialogs;
class FormWindow;

class Tables {
public:
    Tables(Services& services, Values& values, Language& language, Database& database, Dialogs& dialogs);

    std::pair<int32_t, int32_t> FindByName(std::string_view name) const; // table and field; throws when there is none

    bool HasRecord(int32_t table) { return Find(table).current.has_value(); } // a current one
    bool IsAway(int32_t table) { return !Find(table).kept.empty(); }          // it will return to that one
    void SwapRecords(); // with those that tables will return to, and back again

    // How often a plug-in has stored something in that field, or was found to be outdone there by another program:
    // whoever shows it, too, is behind after another time.
    int64_t CountStored(int32_t table, int32_t field) const {
        const auto found = fStored.find({table, field});
        return found == fStored.end() ? 0 : found->second.count;
    }
    void LookForOthers(); // who have stored something there; waits for nobody

    // Is told before a program reads a record of a table or leaves it for another one, and after that. False: it has
    // something that the record didn't take, and nobody leaves that.
    enum Step { kReads, kLeaves, kHasMoved };
    using Observer = std::function<bool(int32_t table, Step step)>;
    void Observe(Observer observer) { fObserver = std::move(observer); }

private:
    struct Field {
        int32_t number;
        std::string name;
        QoFieldType type;
    };
    struct Table {
        int32_t number;
        std::string name;
        std::vector<Field> fields;
        std::vector<int64_t> selection; // by the database's own numbers of records
        std::optional<int64_t> current;
        // To return to, the last one first; with the selection that is gone through until then.
        std::vector<std::pair<std::optional<int64_t>, std::vector<int64_t>>> kept;
    };

    void Load(const std::string& name);
    void KeepOrder(const std::string& name);
    int32_t Make(const std::string& name, const std::vector<std::string>& fields); // its number

    // What plug-ins keep in a field of bytes, such as a document.
    struct Stored {
        int64_t count = 0;
        std::optional<int64_t> record; // in which it was read or written last
        int64_t version = 0;           // there
    };
    void NoteVersion(const Table& table, int32_t field, int64_t version);

    static HostType ValueType(const Field& field);
    // These throw when there is none.
    Table& Find(int64_t number);
    static const Field& FindField(const Table& table, int64_t number);
    void Select(Table& table, const std::string& condition, const Record& parameters = {});
    void Sort(Table& table, const std::string& order);
    void GoTo(Table& table, const std::vector<int64_t>& selection, int64_t record);     // counted from 0
    HostValue Read(const Table& table, const Field& field, int64_t* version = nullptr); // the caller's
    void Write(const Table& table, const Record& record);
    bool Replace(const Table& table, const Field& field, const HostValue& value, int64_t& version);
    void Add(Table& table, const Record& record);
    void Bind(Statement& statement, const Record& values) const;
    static void CheckType(const Table& table, std::string_view field, const HostValue& value);
    static bool HoldsBytes(const Table& table, std::string_view field);
    void ReadFields(lua_State* lua, int index, const Table& table, OwnRecord& record, int before = 0);
    static void PushBefore(lua_State* lua, int index, const Table& table);
    void PushRecord(lua_State* lua, const Table& table);
    bool TellForms(const Table& table, Step step);

    void OfferStructure(Services& services);
    void OfferRecords(Services& services);
    void OfferSelections(Services& services);
    void OfferDialogs(Services& services);
    void OfferChoosers(Services& services); // objects on forms that list tables and fields
    void ChangeSelection(Table& table, const std::function<void()>& change);
    void AskForRecords(Table& table);
    std::string MakeCondition(const Table& table, const FormWindow& dialog);
    void AskForOrder(Table& table);
    void DefineFunctions();
    void DefineMethods();
    static void PushTable(lua_State* lua, const Table& table);
    void Move(const Table& table, const std::function<void()>& move);

    Values& fValues;
    Language& fLanguage;
    Database& fDatabase;
    Numbers fNumbers{fDatabase};
    Dialogs& fDialogs;
    std::deque<Table> fTables; // a program may make others while one is in use
    Observer fObserver;
    std::map<std::pair<int32_t, int32_t>, Stored> fStored; // by table and field
    int64_t fSeenVersion = 0;                              // of the database, when others were looked for
};

} // namespace host
