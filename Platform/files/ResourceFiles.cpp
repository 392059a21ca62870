/*
 * Keeps the list of open resource files for the whole process, each with its contents in memory
 * and the keys changed since the last save. Callers edit the map that ResourcesOf hands out and
 * then report each change with ResourceChanged. Saving reads the stored file afresh, lays the
 * reported changes over it and replaces the file. Closing saves too, and drops the entry with its
 * last use.
 */
#include "Platform/files/Resources.h"

#include <algorithm>
#include <memory>
#include <set>

namespace platform {

struct OpenResources {
    ResourceFileRef reference;
    FileRef file;
    ResourceMap map;
    int uses = 1;
    // Holds keys alone: one still in the map was changed, one missing from it was removed.
    std::set<std::pair<uint32_t, int16_t>> changed = {}; // or removed, and not saved yet
};

using OpenFiles = std::vector<std::unique_ptr<OpenResources>>;

// Entries are held by pointer, so the address of a map stays the same when other files open or
// close.
static OpenFiles& Files() { // newest first
    static OpenFiles files;
    return files;
}

static ResourceFileRef gCurrentFile = -1;

static OpenFiles::iterator FindOpen(ResourceFileRef inFile) {
    return std::find_if(Files().begin(), Files().end(), [&](const auto& file) { return file->reference == inFile; });
}

static OpenResources* Open(ResourceFileRef inFile) {
    const auto found = FindOpen(inFile);
    return found == Files().end() ? nullptr : found->get();
}

static ResourceFileRef NewReference() {
    static ResourceFileRef last = 0;
    // Runs from 1 to 32767 and starts over at 1, past those still open; 0 and -1 are not given
    // out.
    do last = last == INT16_MAX ? 1 : last + 1;
    while (Open(last));
    return last;
}

ResourceFileRef OpenResourceFile(const FileRef& inFile, bool inCreate) {
    for (const auto& file : Files())
        if (file->file == inFile) {
            file->uses++;
            return gCurrentFile = file->reference;
        }
    std::string bytes;
    FileError error = ReadWholeFile(inFile, bytes);
    if (error == kFileNotFound && inCreate) error = CreateFile(inFile, {});
    if (error) return -1;
    ResourceMap map;
    // A file of no bytes would fail in Read, so it skips that and opens with an empty map.
    if (!bytes.empty() && !map.Read({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()})) return -1;
    gCurrentFile = NewReference();
    Files().insert(Files().begin(),
                   std::make_unique<OpenResources>(OpenResources{gCurrentFile, inFile, std::move(map)}));
    return gCurrentFile;
}

// Replaces the map, so Resource pointers taken from it before are dead afterwards. When the file
// can't be read or parsed, as when it is still empty, the map stays as it is.
void RefreshResourceFile(ResourceFileRef inFile) {
    OpenResources* file = Open(inFile);
    std::string bytes;
    ResourceMap stored;
    if (!file || ReadWholeFile(file->file, bytes) ||
        !stored.Read({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()}))
        return;
    for (const auto& [type, id] : file->changed)
        if (Resource* own = file->map.Find(type, id))
            stored.Put(std::move(*own));
        else
            stored.Remove(type, id);
    file->map = std::move(stored);
}

FileError SaveResourceFile(ResourceFileRef inFile) {
    OpenResources* file = Open(inFile);
    if (!file) return kFileNotFound;
    if (file->changed.empty()) return kNoError;
    RefreshResourceFile(inFile);
    const std::string bytes = file->map.Write();
    if (bytes.empty()) return kDiskFull;
    const FileError error = ReplaceFile(file->file, bytes.data(), bytes.size());
    // After a failure the keys stay, and the next save tries them again.
    if (!error) file->changed.clear();
    return error;
}

FileError CloseResourceFile(ResourceFileRef inFile) {
    const FileError error = SaveResourceFile(inFile);
    const auto file = FindOpen(inFile);
    if (file == Files().end() || --(*file)->uses) return error;
    Files().erase(file);
    if (gCurrentFile == inFile) gCurrentFile = Files().empty() ? -1 : Files().front()->reference;
    return error;
}

ResourceFileRef CurrentResourceFile() { return gCurrentFile; }

void UseResourceFile(ResourceFileRef inFile) {
    if (Open(inFile)) gCurrentFile = inFile;
}

ResourceMap* ResourcesOf(ResourceFileRef inFile) {
    OpenResources* file = Open(inFile);
    return file ? &file->map : nullptr;
}

// A change that isn't reported here is lost at the next refresh.
void ResourceChanged(ResourceFileRef inFile, uint32_t inType, int16_t inID) {
    if (OpenResources* file = Open(inFile)) file->changed.emplace(inType, inID);
}

std::vector<ResourceFileRef> ResourceChain(ResourceFileRef inFile) {
    std::vector<ResourceFileRef> chain;
    for (auto file = FindOpen(inFile); file != Files().end(); ++file) chain.push_back((*file)->reference);
    return chain;
}

int16_t FindFreeResourceID(uint32_t inType, const std::vector<ResourceFileRef>& inFiles) {
    // Counts in 32 bits, since an int16_t could not pass 32767 to end the loop. Each reference
    // must be open, for its map is used without a null check.
    for (int32_t id = 128; id <= INT16_MAX; id++)
        if (std::ranges::none_of(inFiles,
                                 [&](ResourceFileRef file) { return ResourcesOf(file)->Find(inType, int16_t(id)); }))
            return int16_t(id);
    return -1;
}

} // namespace platform
