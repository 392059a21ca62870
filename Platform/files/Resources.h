// Resource files in the published classic layout, kept in ordinary files: typed, numbered, named pieces of data.
// Open files form a chain, newest first; a search begins at the current file. Stored bytes are big-endian.
#pragma once

#include "Platform/Memory.h"
#include "Platform/files/Files.h"

#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <vector>

namespace platform {

struct Resource {
    uint32_t type = 0;
    int16_t id = 0;
    uint8_t attributes = 0;
    std::u16string name;
    std::string data;
};

// The contents of one file, in memory. The resource compiler and the open files below stand on it.
class ResourceMap {
public:
    // False, and an empty map, for bytes that are no resource file; damaged entries are left out.
    bool Read(std::span<const uint8_t> inBytes);
    std::string Write() const; // empty when the contents exceed what the layout can hold (16 MB of data)

    Resource* Find(uint32_t inType, int16_t inID);
    Resource* Find(uint32_t inType, std::u16string_view inName); // without regard to case
    void Put(Resource inResource);                               // replaces the one of the same type and number
    bool Remove(uint32_t inType, int16_t inID);

    std::vector<uint32_t> Types() const;
    std::vector<Resource*> OfType(uint32_t inType); // by number

private:
    std::map<std::pair<uint32_t, int16_t>, Resource> fResources;
};

using ResourceFileRef = int16_t; // -1 is none

// Makes the file the current one. An empty file opens as one without resources; a file of another kind does not open.
// A file that is open already answers the same reference again and is closed by the last one to close it.
ResourceFileRef OpenResourceFile(const FileRef& inFile, bool inCreate);
// Several programs may have it open: saving writes what was changed here into what the file holds now. It replaces the
// file safely, and does nothing when nothing was changed.
FileError SaveResourceFile(ResourceFileRef inFile);
void RefreshResourceFile(ResourceFileRef inFile);    // takes in what the others have saved
FileError CloseResourceFile(ResourceFileRef inFile); // saves first

ResourceFileRef CurrentResourceFile();
void UseResourceFile(ResourceFileRef inFile);

// The open file's contents; null for a reference that is not open. Say so when you change them.
ResourceMap* ResourcesOf(ResourceFileRef inFile);
void ResourceChanged(ResourceFileRef inFile, uint32_t inType, int16_t inID);

// The files of a search that begins at the given one, in order.
std::vector<ResourceFileRef> ResourceChain(ResourceFileRef inFile);

// A number from 128 on that no resource of the type has in these files; -1 when all are taken.
int16_t FindFreeResourceID(uint32_t inType, const std::vector<ResourceFileRef>& inFiles);

} // namespace platform
