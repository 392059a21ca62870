/*
 * Reads and edits the resources of one file, or of the chain that starts with it, through handles
 * of gMemory. Load copies a resource into a handle and enters it in fLoaded, where a count of uses
 * lets several readers share it. Changed handles go back into the resource map through Store, and
 * Save then has the platform write the file. With fSearchChain set, reading goes through the
 * chain, but adding and removing concern the file of fRefNum alone.
 */
#include "system/VMacResFile.h"

#include "core/VArrays.h"
#include "core/VMemoryMgr.h"

namespace oldpack {

using platform::Resource;
using platform::ResourceFileRef;

VMacResFile::VMacResFile(const VString& inPath, bool inCreate) {
    // The current file is put back afterwards, so that opening one does not redirect other code's
    // searches.
    const ResourceFileRef current = platform::CurrentResourceFile();
    fRefNum = platform::OpenResourceFile(platform::FromColonPath(inPath.CreateCFString()), inCreate);
    fOwnsFile = fRefNum != -1;
    platform::UseResourceFile(current);
}

// Save has to come first, because Store reads the handles that are disposed of next.
VMacResFile::~VMacResFile() {
    if (IsOpen()) Save();
    for (const auto& [block, loaded] : fLoaded) gMemory->DisposeHandle(block);
    if (fOwnsFile) platform::CloseResourceFile(fRefNum);
}

// The empty list of a file that is not open makes the searches below find nothing, without a test
// of their own.
std::vector<ResourceFileRef> VMacResFile::GetSearchedFiles() const {
    if (!IsOpen()) return {};
    return fSearchChain ? platform::ResourceChain(fRefNum) : std::vector{fRefNum};
}

std::vector<VMacResFile::Found> VMacResFile::FindAll(VCode inType) const {
    std::vector<Found> all;
    for (ResourceFileRef file : GetSearchedFiles())
        for (Resource* resource : platform::ResourcesOf(file)->OfType(inType)) all.push_back({file, resource});
    return all;
}

VMacResFile::Found VMacResFile::Find(VCode inType, int16_t inID) const {
    for (ResourceFileRef file : GetSearchedFiles())
        if (Resource* resource = platform::ResourcesOf(file)->Find(inType, inID)) return {file, resource};
    return {};
}

// Indexes start at 1 and run through the files in search order: with three resources, 1 to 3 are
// good, while 0 and 4 give an empty Found.
VMacResFile::Found VMacResFile::FindByIndex(VCode inType, int32_t inIndex) const {
    const std::vector<Found> all = FindAll(inType);
    return inIndex < 1 || size_t(inIndex) > all.size() ? Found() : all[size_t(inIndex) - 1];
}

// The file is part of the match, because two files of the chain may hold the same type and number.
VBlockID VMacResFile::FindLoaded(ResourceFileRef inFile, VCode inType, int16_t inID) const {
    for (const auto& [block, loaded] : fLoaded)
        if (loaded.file == inFile && loaded.type == inType && loaded.id == inID) return block;
    return 0;
}

// Looked up afresh each time instead of keeping a pointer, since the resource may have been
// removed or replaced after it was loaded.
Resource* VMacResFile::GetStored(const Loaded& inLoaded) const {
    platform::ResourceMap* map = platform::ResourcesOf(inLoaded.file);
    return map ? map->Find(inLoaded.type, inLoaded.id) : nullptr;
}

void VMacResFile::Store(VBlockID inResource, Loaded& ioLoaded) {
    // Cleared even if the resource is gone, so that later saves do not try again.
    ioLoaded.changed = false;
    Resource* resource = GetStored(ioLoaded);
    if (!resource) return;
    VBlockLock data(inResource);
    resource->data.assign(reinterpret_cast<const char*>(data.Data()), data.Size());
    platform::ResourceChanged(ioLoaded.file, ioLoaded.type, ioLoaded.id);
}

// What is about to leave the file leaves memory too.
void VMacResFile::Forget(VCode inType, int16_t inID) {
    // Done before the search, so that a handle given back along with the cache is not found here.
    if (inType == "STR#"_code) DropStringCache();
    const VBlockID block = FindLoaded(fRefNum, inType, inID);
    if (!block) return;
    fLoaded.erase(block);
    gMemory->DisposeHandle(block);
}

// Adding and removing.

int16_t VMacResFile::GetUniqueID(VCode inType) {
    return IsOpen() ? platform::FindFreeResourceID(inType, platform::ResourceChain(fRefNum)) : int16_t(-1);
}

// An inID of -1 asks for a free number; a number already taken in this file has its resource
// replaced. Returns 0 if the file is not open and -1 if no number is free.
int16_t VMacResFile::AddResource(VCode inType, int16_t inID, const VString* inName, const void* inData,
                                 uint32_t inSize) {
    if (!IsOpen()) return 0;
    const int16_t id = inID == -1 ? platform::FindFreeResourceID(inType, GetSearchedFiles()) : inID;
    if (id == -1) return -1;
    Resource resource{inType, id, 0, inName ? inName->CreateCFString().substr(0, 255) : std::u16string(), {}};
    if (inData)
        resource.data.assign(static_cast<const char*>(inData), inSize);
    else
        resource.data.resize(inSize);
    // Disposes of the handle of the replaced resource whatever its count of uses, so nobody may go
    // on using it.
    Forget(inType, id);
    platform::ResourcesOf(fRefNum)->Put(std::move(resource));
    platform::ResourceChanged(fRefNum, inType, id);
    return id;
}

bool VMacResFile::RemoveResource(VCode inType, int16_t inID) {
    if (!IsOpen() || !platform::ResourcesOf(fRefNum)->Find(inType, inID)) return false;
    Forget(inType, inID);
    platform::ResourceChanged(fRefNum, inType, inID);
    return platform::ResourcesOf(fRefNum)->Remove(inType, inID);
}

bool VMacResFile::RemoveNamedResource(VCode inType, const VString& inName) {
    return RemoveResource(inType, GetIDFromName(inType, inName));
}

// A handle that came from another file of the chain is refused. Type and number are passed by
// value, which matters because Forget erases the entry they come from.
bool VMacResFile::RemoveResourceHandle(VBlockID inResource) {
    const auto found = fLoaded.find(inResource);
    return found != fLoaded.end() && found->second.file == fRefNum &&
           RemoveResource(found->second.type, found->second.id);
}

bool VMacResFile::RemoveAllResources(VCode inType) {
    if (!IsOpen()) return false;
    for (Resource* resource : platform::ResourcesOf(fRefNum)->OfType(inType)) RemoveResource(inType, resource->id);
    return true;
}

// Reading.

VBlockID VMacResFile::Load(const Found& inFound) {
    if (!inFound.resource) return 0;
    const auto& [type, id, attributes, name, data] = *inFound.resource;
    // A second request shares the handle, and sees changes that are not stored yet.
    if (const VBlockID block = FindLoaded(inFound.file, type, id)) {
        fLoaded[block].uses++;
        return block;
    }
    const VBlockID block = gMemory->NewHandleFromData(data.data(), uint32_t(data.size()));
    // The first use is counted here. A failed allocation is not entered, so 0 is never a key of
    // fLoaded.
    if (block) fLoaded[block] = {inFound.file, type, id, 1, false};
    return block;
}

VBlockID VMacResFile::GetResource(VCode inType, int16_t inID) { return Load(Find(inType, inID)); }
VBlockID VMacResFile::GetIndResource(VCode inType, int32_t inIndex) { return Load(FindByIndex(inType, inIndex)); }

// Only the last release stores changes and disposes of the handle: after two calls of GetResource
// the first release leaves one use, the second none.
void VMacResFile::ReleaseResourceHandle(VBlockID inResource) {
    const auto found = fLoaded.find(inResource);
    if (found == fLoaded.end() || --found->second.uses > 0) return;
    if (found->second.changed) Store(inResource, found->second);
    fLoaded.erase(found);
    gMemory->DisposeHandle(inResource);
}

// If nothing is found or loaded, FindLoaded gives 0 and the release does nothing.
void VMacResFile::ReleaseResource(VCode inType, int16_t inID) {
    ReleaseResourceHandle(FindLoaded(Find(inType, inID).file, inType, inID));
}

// The handle returned belongs to the caller, who must dispose of it. Changes not yet stored do not
// reach the file this way; WriteResource has to come first for that.
VBlockID VMacResFile::DetachResource(VBlockID inResource) {
    auto found = fLoaded.find(inResource);
    if (found == fLoaded.end()) return 0;
    if (found->second.type == "STR#"_code) DropStringCache();
    // Dropping the cache may have released a use or the whole entry, so the old iterator cannot be
    // relied on.
    found = fLoaded.find(inResource);
    if (found == fLoaded.end()) return 0;
    if (found->second.uses > 1) { // others still read it
        found->second.uses--;
        return gMemory->DuplicateHandle(inResource);
    }
    fLoaded.erase(found);
    return inResource;
}

void* VMacResFile::LoadResource(VBlockID inResource) { return gMemory->LockHandle(inResource); }
void VMacResFile::UnlockResource(VBlockID inResource) { gMemory->UnlockHandle(inResource); }
uint32_t VMacResFile::GetResourceDataSize(VBlockID inResource) { return gMemory->GetHandleSize(inResource); }

// Resizing marks the resource as changed by itself; bytes edited through LoadResource need
// WriteResource.
bool VMacResFile::SetResourceSize(VBlockID inResource, uint32_t inSize) {
    if (!gMemory->SetHandleSize(inResource, inSize)) return false;
    if (const auto found = fLoaded.find(inResource); found != fLoaded.end()) found->second.changed = true;
    return true;
}

// Updates the resource map at once, without waiting for the last release. The file itself is
// written by Save.
void VMacResFile::WriteResource(VBlockID inResource) {
    if (const auto found = fLoaded.find(inResource); found != fLoaded.end()) Store(inResource, found->second);
}

// Changed handles must be in the resource map before the platform writes it out.
VResult VMacResFile::Save() {
    if (!IsOpen()) return kNotOpen;
    for (auto& [block, loaded] : fLoaded)
        if (loaded.changed) Store(block, loaded);
    return platform::SaveResourceFile(fRefNum);
}

// Questions.

int32_t VMacResFile::CountResources(VCode inType) { return int32_t(FindAll(inType).size()); }

uint32_t VMacResFile::GetResourceSize(VCode inType, int16_t inID) {
    const Resource* resource = Find(inType, inID).resource;
    return resource ? uint32_t(resource->data.size()) : 0;
}

// The first file of the search that knows the name decides; -1 means that none does.
int16_t VMacResFile::GetIDFromName(VCode inType, const VString& inName) {
    const std::u16string name = inName.CreateCFString();
    for (ResourceFileRef file : GetSearchedFiles())
        if (const Resource* resource = platform::ResourcesOf(file)->Find(inType, name)) return resource->id;
    return -1;
}

int16_t VMacResFile::GetIDByIndex(VCode inType, int32_t inIndex) {
    const Resource* resource = FindByIndex(inType, inIndex).resource;
    return resource ? resource->id : int16_t(-1);
}

int16_t VMacResFile::GetResourceInfo(VBlockID inResource) {
    const auto found = fLoaded.find(inResource);
    return found == fLoaded.end() ? int16_t(-1) : found->second.id;
}

// Clearing first gives an empty name, not the old one, when there is no resource.
static void SetName(VString& outName, const Resource* inResource) {
    outName.ClearText(false);
    if (inResource) outName.FromCFString(inResource->name);
}

// The name comes from the resource map, so it is empty once the resource has been removed.
void VMacResFile::GetHandleName(VString& outName, VBlockID inResource) {
    const auto found = fLoaded.find(inResource);
    SetName(outName, found == fLoaded.end() ? nullptr : GetStored(found->second));
}

void VMacResFile::GetResourceName(VString& outName, VCode inType, int16_t inID) {
    SetName(outName, Find(inType, inID).resource);
}

// Renames the resource in whichever searched file holds it first, and marks that file, which need
// not be the one of fRefNum. Names are cut to 255 characters.
void VMacResFile::SetResourceInfo(VCode inType, int16_t inID, const VString& inName) {
    const Found found = Find(inType, inID);
    if (!found.resource) return;
    found.resource->name = inName.CreateCFString().substr(0, 255);
    platform::ResourceChanged(found.file, inType, inID);
}

// Null means that the file is not open; an open one without resources gives an empty array. A type
// present in several files is listed once.
std::unique_ptr<VArrayLong> VMacResFile::GetResourceTypes() {
    if (!IsOpen()) return nullptr;
    auto types = std::make_unique<VArrayLong>();
    for (ResourceFileRef file : GetSearchedFiles())
        for (VCode type : platform::ResourcesOf(file)->Types())
            if (types->Find(int32_t(type)) < 1) types->AppendLong(int32_t(type));
    return types;
}

// Goes through FindAll just as GetResourceIDs does, so the same position in both arrays belongs to
// the same resource.
std::unique_ptr<VArrayString> VMacResFile::GetResourceNames(VCode inType) {
    if (!IsOpen()) return nullptr;
    auto names = std::make_unique<VArrayString>();
    VStr<255> name;
    for (const Found& found : FindAll(inType)) {
        SetName(name, found.resource);
        names->AppendString(name);
    }
    return names;
}

std::unique_ptr<VArrayWord> VMacResFile::GetResourceIDs(VCode inType) {
    if (!IsOpen()) return nullptr;
    auto ids = std::make_unique<VArrayWord>();
    for (const Found& found : FindAll(inType)) ids->AppendWord(found.resource->id);
    return ids;
}

// Uses may be nested: each call remembers the file that was current, and needs its own EndUse, in
// reverse order.
void VMacResFile::BeginUse() {
    fUseStack.push_back(platform::CurrentResourceFile());
    platform::UseResourceFile(fRefNum);
}

void VMacResFile::EndUse() {
    // An EndUse too many changes nothing.
    if (fUseStack.empty()) return;
    platform::UseResourceFile(fUseStack.back());
    fUseStack.pop_back();
}

} // namespace oldpack
