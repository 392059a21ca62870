// Writes compound files (xVergoOleFile.h): streams by their names, all in one storage, and empty storages beside them.
#pragma once

#include "core/VStream.h"
#include "formats/word/xVergoOleFile.h"

#include <string>
#include <vector>

class xVergoWordBytes;

class xVergoOleWriter {
public:
    // The class of the whole, as it is stored: 16 bytes.
    explicit xVergoOleWriter(std::string_view inClassID) : fClassID(inClassID) {}

    void CreateStream(std::u16string_view inName, std::string inData) {
        fEntries.push_back({inName, std::move(inData)});
    }
    void CreateStorage(std::u16string_view inName) { fEntries.push_back({inName, {}, kOleStorage}); }

    bool Write(oldpack::VStream& ioStream); // false when the stream met an error

private:
    struct Entry {
        std::u16string_view name; // up to 31 characters
        std::string data;
        xVergoOleType type = kOleStream;
        uint32_t left = kOleFree, right = kOleFree;
        uint32_t start = 0;

        bool IsShort() const { return data.size() < kOleCutoff; }
    };

    uint32_t LinkByName();
    void CreateRootEntry(xVergoWordBytes& ioDirectory, uint32_t inMiniStream, uint32_t inMiniSize);
    std::string MakeDirectory(uint32_t inMiniStream, uint32_t inMiniSize);

    std::string_view fClassID;
    std::vector<Entry> fEntries;
};
