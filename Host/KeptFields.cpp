// What people are writing into records, kept beside them in the database.
#include "Host/Tables.h"

#include "Host/StandInHost.h"

#include <fstream>
#include <sstream>
#include <unistd.h>

namespace host {

// A process: another one that gets its number later began at another time.
static std::string NameProcess(const std::string& number) {
    // Without such a process nothing is read and the start stays empty: the result is then "123 ",
    // which differs from any name taken while that process ran.
    std::ifstream file("/proc/" + number + "/stat");
    std::string state, start;
    std::getline(file, state, '\0');
    // Field 22 of the line is the start time. The number and the name are fields 1 and 2, so it is
    // the 20th value after the last ')'.
    constexpr int kStart = 20; // behind the name, which may hold anything
    std::istringstream values(state.substr(std::min(state.rfind(')') + 1, state.size())));
    for (int i = 0; i < kStart; i++) values >> start;
    return number + " " + start;
}

void Tables::Keep(int32_t table, const std::function<void()>& store) {
    if (IsAway(table) || !fDatabase.IsFile()) return;
    fKeeps = true;
    fDatabase.SetPatient(false); // its user goes on writing: there is another time
    store();
    fDatabase.SetPatient(true);
    fKeeps = false;
}

void Tables::WriteKept(const Table& table, const Field& field, const HostValue& value, int64_t version) {
    if (!fHasKept)
        fDatabase.Run("CREATE TABLE IF NOT EXISTS host_kept (value, name, field, record, version, writer, "
                      "UNIQUE (name, field, record, writer))");
    fHasKept = true;
    // The unique key leaves one row per field, record and writer: keeping again replaces the
    // value, while another process has a row of its own.
    Statement keep = fDatabase.Prepare("INSERT OR REPLACE INTO host_kept VALUES (?, ?, ?, ?, ?, ?)");
    Bind(keep, {{field.name, value}});
    keep.Bind(2, table.name);
    keep.Bind(3, field.name);
    keep.Bind(4, table.current.value());
    keep.Bind(5, version);
    keep.Bind(6, NameProcess(std::to_string(getpid())));
    keep.Step();
}

void Tables::ForgetKept(int32_t number, int32_t field) {
    const Table& table = Find(number);
    if (!fHasKept || !table.current) return;
    Statement forget =
        fDatabase.Prepare("DELETE FROM host_kept WHERE name = ? AND field = ? AND record = ? AND writer = ?");
    forget.Bind(1, table.name);
    forget.Bind(2, FindField(table, field).name);
    forget.Bind(3, *table.current);
    forget.Bind(4, NameProcess(std::to_string(getpid())));
    forget.Step();
}

// Of programs that were killed: into the records where nobody has changed the field since.
void Tables::PutKeptBack() {
    if (!fDatabase.Prepare("SELECT 1 FROM sqlite_schema WHERE name = 'host_kept'").Step()) return;
    Statement kept = fDatabase.Prepare("SELECT rowid, name, field, writer FROM host_kept WHERE writer NOTNULL");
    while (kept.Step()) {
        const std::string writer = kept.Bytes(3);
        // A number that now belongs to a process begun later gives another name, so its entry
        // counts as left behind.
        if (NameProcess(writer.substr(0, writer.find(' '))) == writer) continue; // it still writes
        // When the database itself refuses, the entry keeps its writer and is tried again at the
        // next call.
        try {
            PutBack(kept.Number(0), Quoted(kept.Bytes(1)), Quoted(kept.Bytes(2)));
        } catch (const std::exception& error) { // others may read all the same
            PrintError("What was written into " + kept.Bytes(1) +
                       " before a program was killed stays in host_kept: " + error.what());
        }
    }
}

// Both names come quoted, since they become part of the statement's text, where nothing can be
// bound in their place.
void Tables::PutBack(int64_t entry, const std::string& table, const std::string& field) {
    const std::string which = " WHERE host_kept.rowid = " + std::to_string(entry);
    const std::string old = table + "." + field;
    // The value goes in if the record holds it already, if the kept version is 0, or if version()
    // still gives the kept one. RETURNING yields a row just when a record was updated.
    Statement put = fDatabase.Prepare("UPDATE " + table + " SET " + field + " = host_kept.value FROM host_kept" +
                                      which + " AND " + table + ".rowid = host_kept.record AND (" + old +
                                      " = host_kept.value OR "
                                      "host_kept.version IN (0, version(host_kept.record, " +
                                      old + "))) RETURNING 1");
    const bool isBack = put.Step();
    // The first step stopped at the returned row; this one lets the statement end before host_kept
    // is changed.
    put.Step();
    // An entry without a writer keeps its value for people to find, but PutKeptBack passes over it
    // from now on.
    fDatabase.Run(((isBack ? "DELETE FROM host_kept" : "UPDATE host_kept SET writer = NULL") + which).c_str());
    if (!isBack) throw ProgramError("the record has changed since");
}

} // namespace host
