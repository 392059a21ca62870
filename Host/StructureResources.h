// The resources of the host's structure: those in the file beside its database. A plug-in reaches them through services
// only. Each one is in memory once, for as long as somebody holds it.
#pragma once

#include "Host/Services.h"
#include "Host/Values.h"
#include "Platform/files/Resources.h"

#include <map>
#include <string>

namespace host {

class StructureResources {
public:
    StructureResources(Services& services, Values& values, const std::string& database); // empty: there are none
    ~StructureResources();
    StructureResources(const StructureResources&) = delete;
    StructureResources& operator=(const StructureResources&) = delete;

private:
    struct Loaded {
        uint32_t type = 0;
        int16_t id = 0;
        int holds = 0; // one for the loading, for each answer and for each lock
    };

    void AddStructureResource(QoCallExBlock& block);
    void RemoveStructureResource(QoCallExBlock& block);
    void GetStructureResource(QoCallExBlock& block);
    void GetIndexedStructureResource(QoCallExBlock& block);
    void ReleaseStructureResource(QoCallExBlock& block);
    void ReleaseLoadedHandle(QoCallExBlock& block);
    void DetachStructureResource(QoCallExBlock& block);
    void WriteStructureResource(QoCallExBlock& block);
    void CountStructureResources(QoCallExBlock& block);
    void GetStructureResourceInfo(QoCallExBlock& block);
    void SetStructureResourceInfo(QoCallExBlock& block);
    void LoadStructureResource(QoCallExBlock& block);
    void SetStructureResourceLoading(QoCallExBlock& block);
    void GetStructureResourceIDs(QoCallExBlock& block);
    void GetStructureResourceNames(QoCallExBlock& block);
    void GetStructureResourceTypes(QoCallExBlock& block);
    void SaveStructureResources(QoCallExBlock& block);
    void GetUniqueStructureResourceID(QoCallExBlock& block);

    platform::ResourceMap& Map() { return *platform::ResourcesOf(fFile); }
    platform::Resource& Find(const QoCallExBlock& block); // by its handle, its name or its number
    QoHandle FindLoaded(uint32_t type, int16_t id) const; // 0: it isn't in memory
    void Hand(const platform::Resource& resource, QoCallExBlock& block);
    void Release(QoHandle handle);
    void Forget(uint32_t type, int16_t id);

    Values& fValues;
    platform::ResourceFileRef fFile = -1;
    std::map<QoHandle, Loaded> fLoaded;
    bool fLoads = true; // what is asked for
};

} // namespace host
