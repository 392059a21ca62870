// The host's database, an SQLite file or, without one, memory that ends with the host.
//
//     Statement find = database.Prepare("SELECT data FROM t WHERE name = ?");
//     find.Bind(1, name);
//     if (find.Step()) use(find.Bytes(0));
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <sqlite3.h>
#include <string>
#include <string_view>

namespace host {

class Statement {
public:
    int CountPlaces() const { return sqlite3_bind_parameter_count(fStatement.get()); }
    void Bind(int place, std::string_view text); // places count from 1
    void Bind(int place, int64_t number);
    void Bind(int place, double number);
    void BindBytes(int place, std::string_view bytes);

    bool Step(); // whether there is a row; throws what went wrong

    std::string Bytes(int column) const; // columns count from 0
    int64_t Number(int column) const { return sqlite3_column_int64(fStatement.get(), column); }
    double Real(int column) const { return sqlite3_column_double(fStatement.get(), column); }

private:
    friend class Database;
    struct Finalizer {
        void operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }
    };

    std::unique_ptr<sqlite3_stmt, Finalizer> fStatement;
};

std::string Quoted(std::string_view name);           // as SQL writes names
bool IsSame(std::string_view a, std::string_view b); // as it compares them

class Database {
public:
    explicit Database(const std::string& path); // empty: memory

    // It may ask for the version(rowid, value) of what it finds, and compare texts as folded(text) or COLLATE alphabet.
    Statement Prepare(std::string_view sql);
    void Run(const char* sql);
    bool HasTable(std::string_view name);
    void SetPatient(bool patient); // while another program writes
    int64_t GetVersion();          // another one when others have written; throws where they keep the file just now

    // All of it or nothing, as where the file can only be read, or another program writes just now.
    void TryToChange(const std::function<void()>& change);

    // What changed goes from the log into the file itself, which can then be copied. Costs nothing when nothing did.
    // After some seconds without changes, the log is empty: after a crash, it would change a copy that is put back.
    void WriteBack();
    void EndLog(); // as when it is closed

private:
    struct Closer {
        void operator()(sqlite3* database) const;
        void EndLog(sqlite3* database) const;
        bool hadNoLog;
    };

    bool DoWithoutLog(); // on drives that computers share; false: it can only be read
    bool IsLogLeft();

    std::unique_ptr<sqlite3, Closer> fDatabase;
    int64_t fWrittenBack = 0; // of all changes
    std::filesystem::file_time_type fLogged;
    int64_t fLullEnd = 0; // in ticks
};

} // namespace host
