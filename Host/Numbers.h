// Letters know tables and fields by number. So the database keeps the number of each name, whatever other programs do:
// a new one in the place of one that has gone since the last time is that one renamed, and what is gone gets its number
// back when it is made again.
#pragma once

#include "Host/Database.h"

#include <map>
#include <vector>

namespace host {

class Numbers {
public:
    explicit Numbers(Database& database) : fDatabase(database) {}

    // Takes over what has changed. Tables that aren't for users have numbers once somebody has asked for them.
    void Update(std::string_view asked = {});

    std::vector<std::string> ListTables() const;                                  // those for users
    int32_t FindTable(std::string_view name) const { return FindField(0, name); } // 0 for none
    int32_t FindField(int32_t table, std::string_view name) const;

private:
    struct Name {
        int32_t number;
        std::string name;
        int32_t place; // among those that there were the last time, from 1; 0 when it had gone
        bool operator==(const Name&) const = default;
    };
    using Names = std::vector<Name>; // by number

    static Name& Take(Names& names, const std::string& name);
    static void Follow(Names& names, const std::vector<std::string>& now);
    bool Read(std::string_view asked); // whether there is something to write
    void Write();

    Database& fDatabase;
    std::map<int32_t, Names> fNames, fStored; // of fields by their table, of tables under 0
};

} // namespace host
