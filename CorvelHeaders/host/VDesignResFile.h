// The resources of the host's structure file. The host alone opens that file: every operation is a service of it, and
// the handles are its own. Without a structure file all questions are answered with nothing.
#pragma once

#include "host/VEngine.h"
#include "system/VResourceFile.h"

#include <set>
#include <vector>

namespace oldpack {

class VDesignResFile : public VResourceFile {
public:
    VDesignResFile();

    // Replaces a resource of the same type and number.
    int16_t AddResource(VCode inType, int16_t inID, const VString* inName, const void* inData,
                        uint32_t inSize) override;
    bool RemoveNamedResource(VCode inType, const VString& inName) override;
    bool RemoveResource(VCode inType, int16_t inID) override;
    bool RemoveResourceHandle(VBlockID inResource) override;
    bool RemoveAllResources(VCode inType) override;

    VBlockID GetResource(VCode inType, int16_t inID) override;
    VBlockID GetIndResource(VCode inType, int32_t inIndex) override;
    void ReleaseResourceHandle(VBlockID inResource) override;
    void ReleaseResource(VCode inType, int16_t inID) override;
    VBlockID DetachResource(VBlockID inResource) override;

    void* LoadResource(VBlockID inResource) override;
    void UnlockResource(VBlockID inResource) override;
    uint32_t GetResourceDataSize(VBlockID inResource) override;
    bool SetResourceSize(VBlockID inResource, uint32_t inSize) override; // kept by WriteResource only
    void WriteResource(VBlockID inResource) override;
    VResult Save() override;

    bool IsOpen() const override { return fReference != -1; }
    int32_t CountResources(VCode inType) override;
    bool ResourceExists(VCode inType, int16_t inID) override;
    uint32_t GetResourceSize(VCode inType, int16_t inID) override;
    int16_t GetIDFromName(VCode inType, const VString& inName) override;
    int16_t GetIDByIndex(VCode inType, int32_t inIndex) override;
    int16_t GetResourceInfo(VBlockID inResource) override;
    void GetHandleName(VString& outName, VBlockID inResource) override;
    void GetResourceName(VString& outName, VCode inType, int16_t inID) override;
    void SetResourceInfo(VCode inType, int16_t inID, const VString& inName) override;
    std::unique_ptr<VArrayLong> GetResourceTypes() override;
    std::unique_ptr<VArrayString> GetResourceNames(VCode inType) override;
    std::unique_ptr<VArrayWord> GetResourceIDs(VCode inType) override;
    int16_t GetUniqueID(VCode inType) override;

    void BeginUse() override;
    void EndUse() override;

private:
    QoCallExBlock AskFile(QoCallExSelector inSelector, QoCallExBlock inBlock = {}) const;
    bool Remove(const QoCallExBlock& inResource);
    VBlockID Take(const QoCallExBlock& inAnswer);
    void GiveBack(QoHandle inResource);

    int16_t fReference;                // the host's, -1 for none
    std::vector<int16_t> fUseStack;    // what was current before each use
    std::set<QoHandle> fLoadedHandles; // that the host loaded for this object
};

} // namespace oldpack
