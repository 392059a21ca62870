// What a document says of itself.
#pragma once

#include "core/VScalars.h"
#include "core/VString.h"

#include <array>

namespace oldpack {
class VResourceFile;
}

class xVergoDocInfos : public oldpack::VObject {
public:
    xVergoDocInfos() { Reset(); }
    void Reset(); // empty, made today

    bool WriteChunk(oldpack::VResourceFile& ioContainer); // which modifies it today
    bool ReadChunk(oldpack::VResourceFile& inContainer);  // false, and nothing has changed: none, or damaged

    oldpack::VDate creationDate, modificationDate;
    oldpack::VHour creationTime, modificationTime;
    oldpack::VStr<255> title, subject, author, company;
    oldpack::VText notes;
    bool locked = false;

private:
    std::array<oldpack::VString*, 5> GetTexts() { return {&title, &subject, &author, &company, &notes}; }
};
