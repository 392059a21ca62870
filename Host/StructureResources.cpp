/*
 * Answers a plug-in's calls for the resources of one file, which the constructor opens and the
 * destructor closes. A resource that is handed out gets one entry in fLoaded, keyed by its handle,
 * with a count of its holders. The handle goes when that count falls to 0, when the resource is
 * replaced or removed, or at the end. The file's resource map has the bytes that count: what a
 * plug-in changes in a handle gets there only through WriteStructureResource. Edits of the map are
 * reported with ResourceChanged, and SaveStructureResources asks for the file to be saved.
 */
#include "Host/StructureResources.h"

#include <filesystem>

namespace host {

StructureResources::StructureResources(Services& services, Values& values, const std::string& database)
    : fValues(values) {
    // The ending is added, not exchanged: "a.db" leads to "a.db.rsrc". Without a database fFile
    // stays -1, which the services in the table below refuse.
    if (!database.empty())
        fFile = platform::OpenResourceFile(platform::FileRef(std::filesystem::absolute(database + ".rsrc")), false);
    // Opens nothing: it tells the number of the file that is open already, or -1. The lambdas keep
    // this, so the object must be there for as long as the services can be called.
    services.Offer(kQoOpenStructureResources, [this](QoCallExBlock& block) { block.table = fFile; });
    // The block gets back the file that was current before, so a second call with the same block
    // restores it.
    services.Offer(kQoUseStructureResources, [](QoCallExBlock& block) {
        const platform::ResourceFileRef before = platform::CurrentResourceFile();
        platform::UseResourceFile(block.table);
        block.table = before;
    });

    constexpr std::pair<QoCallExSelector, void (StructureResources::*)(QoCallExBlock&)> kServices[] = {
        {kQoAddStructureResource, &StructureResources::AddStructureResource},
        {kQoRemoveStructureResource, &StructureResources::RemoveStructureResource},
        {kQoGetStructureResource, &StructureResources::GetStructureResource},
        {kQoGetIndexedStructureResource, &StructureResources::GetIndexedStructureResource},
        {kQoReleaseStructureResource, &StructureResources::ReleaseStructureResource},
        {kQoReleaseLoadedHandle, &StructureResources::ReleaseLoadedHandle},
        {kQoDetachStructureResource, &StructureResources::DetachStructureResource},
        {kQoWriteStructureResource, &StructureResources::WriteStructureResource},
        {kQoCountStructureResources, &StructureResources::CountStructureResources},
        {kQoGetStructureResourceInfo, &StructureResources::GetStructureResourceInfo},
        {kQoSetStructureResourceInfo, &StructureResources::SetStructureResourceInfo},
        {kQoLoadStructureResource, &StructureResources::LoadStructureResource},
        {kQoSetStructureResourceLoading, &StructureResources::SetStructureResourceLoading},
        {kQoGetStructureResourceIDs, &StructureResources::GetStructureResourceIDs},
        {kQoGetStructureResourceNames, &StructureResources::GetStructureResourceNames},
        {kQoGetStructureResourceTypes, &StructureResources::GetStructureResourceTypes},
        {kQoSaveStructureResources, &StructureResources::SaveStructureResources},
        {kQoGetUniqueStructureResourceID, &StructureResources::GetUniqueStructureResourceID},
    };
    // run is a copy, because service refers to an element of the local kServices, which ends with
    // the constructor.
    for (const auto& [selector, service] : kServices)
        services.Offer(selector, [this, run = service](QoCallExBlock& block) {
            // The test for -1 is needed too: without a file, a block with -1 in table would equal
            // fFile and get as far as Map().
            if (fFile == -1 || block.table != fFile) throw std::invalid_argument("these are not the structure's");
            (this->*run)(block);
        });
}

StructureResources::~StructureResources() {
    // Handles that are still held end here, whatever their count.
    for (const auto& [handle, loaded] : fLoaded) platform::DisposeHandle(handle);
    platform::CloseResourceFile(fFile);
}

// ---- In memory ----

platform::Resource& StructureResources::Find(const QoCallExBlock& block) {
    // A handle from fLoaded decides alone, and name and number are ignored. A handle that isn't
    // there finds nothing, even when the block also has a valid type and number. Only without a
    // handle does the name count, and the number only when the name is empty.
    const auto loaded = fLoaded.find(block.handle);
    platform::Resource* found = nullptr;
    if (loaded != fLoaded.end())
        found = Map().Find(loaded->second.type, loaded->second.id);
    else if (!block.handle)
        found = block.name[0] ? Map().Find(uint32_t(block.param1), block.name)
                              : Map().Find(uint32_t(block.param1), int16_t(block.param2));
    if (!found) throw NotFound("there is no such resource");
    return *found;
}

QoHandle StructureResources::FindLoaded(uint32_t type, int16_t id) const {
    for (const auto& [handle, loaded] : fLoaded)
        if (loaded.type == type && loaded.id == id) return handle;
    return 0;
}

void StructureResources::Hand(const platform::Resource& resource, QoCallExBlock& block) {
    // The first request makes an entry with 1 hold and raises it to 2, one for the loading and one
    // for the answer; the next request finds the handle, sets flag1 and makes it 3. With loading
    // off, the block gets the handle if there is one and otherwise 0, and no hold is added.
    block.handle = FindLoaded(resource.type, resource.id);
    block.flag1 = block.handle != 0;
    if (!fLoads) return;
    if (!block.handle) {
        block.handle = platform::NewHandle(resource.data.data(), resource.data.size());
        // This comes before the entry is made, since an entry under 0 would look to FindLoaded's
        // callers like a resource that isn't in memory.
        if (!block.handle) throw std::bad_alloc();
        fLoaded[block.handle] = {resource.type, resource.id, 1};
    }
    fLoaded[block.handle].holds++;
}

void StructureResources::Release(QoHandle handle) {
    const auto loaded = fLoaded.find(handle);
    // Unknown handles, 0 among them, are ignored. A count of 2 becomes 1 and the handle stays; 1
    // becomes 0 and it goes.
    if (loaded == fLoaded.end() || --loaded->second.holds) return;
    fLoaded.erase(loaded);
    platform::DisposeHandle(handle);
}

// What leaves the file leaves memory too.
void StructureResources::Forget(uint32_t type, int16_t id) {
    // The count isn't asked: handles that a plug-in still has for this resource are invalid
    // afterwards, and releasing them later does nothing, as their entry is gone.
    const QoHandle handle = FindLoaded(type, id);
    fLoaded.erase(handle);
    platform::DisposeHandle(handle);
}

void StructureResources::GetStructureResource(QoCallExBlock& block) { Hand(Find(block), block); }

void StructureResources::GetIndexedStructureResource(QoCallExBlock& block) {
    const auto all = Map().OfType(uint32_t(block.param1));
    // Counted from 1: of three resources, 3 gives all[2] and 4 throws. A 0 must be caught here, or
    // the subtraction below would wrap around.
    if (block.param2 < 1 || size_t(block.param2) > all.size()) throw NotFound("there are not so many resources");
    Hand(*all[size_t(block.param2) - 1], block);
}

void StructureResources::ReleaseStructureResource(QoCallExBlock& block) {
    // A resource that isn't in memory gives 0, which Release ignores, so this is no error.
    Release(block.handle ? block.handle : FindLoaded(uint32_t(block.param1), int16_t(block.param2)));
}

void StructureResources::ReleaseLoadedHandle(QoCallExBlock& block) { Release(block.handle); }

void StructureResources::LoadStructureResource(QoCallExBlock& block) {
    // With flag1 a hold is added, without it one is dropped. Only the first complains of an
    // unknown handle, and neither reads anything from the file.
    if (!block.flag1) return Release(block.handle);
    const auto loaded = fLoaded.find(block.handle);
    if (loaded == fLoaded.end()) throw NotFound("there is no such resource");
    loaded->second.holds++;
}

// The block gets the former setting, so the same call again brings it back.
void StructureResources::SetStructureResourceLoading(QoCallExBlock& block) { std::swap(fLoads, block.flag1); }

void StructureResources::DetachStructureResource(QoCallExBlock& block) {
    if (!fLoaded.contains(block.handle)) throw NotFound("there is no such resource");
    // The copy has no entry in fLoaded: it belongs to the caller, and the services here no longer
    // know it. The holds on the old handle remain, so a caller who wants to release that must have
    // kept it, as the block now has the new one.
    block.handle = platform::NewHandle(platform::HandleData(block.handle), platform::HandleSize(block.handle));
    if (!block.handle) throw std::bad_alloc();
}

// ---- In the file ----

void StructureResources::AddStructureResource(QoCallExBlock& block) {
    // The free number is put in param2, where the next lines and afterwards the caller read it.
    if (block.flag1) GetUniqueStructureResourceID(block);
    const auto type = uint32_t(block.param1);
    const auto id = int16_t(block.param2);
    const auto* data = static_cast<const char*>(block.pointer);
    platform::Resource resource{type, id, 0, block.name, std::string(data, size_t(block.param3))};
    Forget(type, id); // which may hold the data
    Map().Put(std::move(resource));
    platform::ResourceChanged(fFile, type, id);
}

void StructureResources::RemoveStructureResource(QoCallExBlock& block) {
    const platform::Resource& resource = Find(block);
    // Copies, since the resource that the reference means is gone after Remove, and
    // ResourceChanged still needs both.
    const auto [type, id] = std::pair(resource.type, resource.id);
    Forget(type, id);
    Map().Remove(type, id);
    platform::ResourceChanged(fFile, type, id);
}

void StructureResources::WriteStructureResource(QoCallExBlock& block) {
    const uint8_t* data = platform::HandleData(block.handle);
    platform::Resource& resource = Find(block);
    // The resource takes the handle's present size, larger or smaller than before. A detached copy
    // doesn't get this far, because Find doesn't know its handle.
    resource.data.assign(data, data + platform::HandleSize(block.handle));
    platform::ResourceChanged(fFile, resource.type, resource.id);
}

void StructureResources::SaveStructureResources(QoCallExBlock& block) {
    // A failed save is told in the block's error.
    block.error = int16_t(platform::SaveResourceFile(fFile));
}

void StructureResources::GetStructureResourceInfo(QoCallExBlock& block) {
    const platform::Resource& resource = Find(block);
    block.param2 = resource.id;
    // The size is that in the map. A handle that has grown in memory counts only once it is
    // written.
    block.param3 = int32_t(resource.data.size());
    CopyName(resource.name, block.name);
}

void StructureResources::SetStructureResourceInfo(QoCallExBlock& block) {
    // Find would not do here: the block's name is the new one, and Find would look for a resource
    // that has it already.
    platform::Resource* resource = Map().Find(uint32_t(block.param1), int16_t(block.param2));
    if (!resource) throw NotFound("there is no such resource");
    resource->name = block.name;
    platform::ResourceChanged(fFile, resource->type, resource->id);
}

void StructureResources::GetUniqueStructureResourceID(QoCallExBlock& block) {
    // Only this file is searched, so the number may be in use in another one.
    block.param2 = platform::FindFreeResourceID(uint32_t(block.param1), {fFile});
    if (block.param2 == -1) throw NotFound("all numbers are taken");
}

void StructureResources::CountStructureResources(QoCallExBlock& block) {
    block.param3 = int32_t(Map().OfType(uint32_t(block.param1)).size());
}

// An array's first element is no item of it.
template <typename T, typename Items, typename F>
static void FillArray(HostValue& array, HostType type, const Items& items, F element) {
    // The numbers 5 and 7 become the elements 0, 5, 7 with a size of 2: the size leaves out the
    // first element, the handle includes it.
    std::vector<T> elements(1);
    for (const auto& item : items) elements.push_back(element(item));
    array = {.type = type,
             .handle = platform::NewHandle(elements.data(), elements.size() * sizeof(T)),
             .size = int32_t(items.size())};
}

void StructureResources::GetStructureResourceIDs(QoCallExBlock& block) {
    FillArray<int16_t>(*block.value, kHostIntegerArray, Map().OfType(uint32_t(block.param1)),
                       [](const platform::Resource* resource) { return resource->id; });
}

void StructureResources::GetStructureResourceNames(QoCallExBlock& block) {
    FillArray<HostText>(*block.value, kHostTextArray, Map().OfType(uint32_t(block.param1)),
                        [&](const platform::Resource* resource) { return fValues.NewText(resource->name); });
}

void StructureResources::GetStructureResourceTypes(QoCallExBlock& block) {
    // A type with its highest bit set becomes a negative number; cast back to uint32_t, it is the
    // same type again.
    FillArray<int32_t>(*block.value, kHostLongArray, Map().Types(), [](uint32_t type) { return int32_t(type); });
}

} // namespace host
