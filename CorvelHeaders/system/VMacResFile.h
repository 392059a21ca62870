// A resource file on disk, or the chain of open resource files from one down.
#pragma once

#include "Platform/files/Resources.h"
#include "system/VResourceFile.h"

#include <map>
#include <vector>

namespace oldpack {

class VMacResFile : public VResourceFile {
public:
    static constexpr VResult kNotOpen = 401; // what Save answers without a file

    // Over a file that is open already and stays so, or over a file of its own. A file that can't be opened leaves an
    // object that answers every question with nothing.
    explicit VMacResFile(platform::ResourceFileRef inFile) : fRefNum(inFile) {}
    VMacResFile(const VString& inPath, bool inCreate);
    ~VMacResFile() override; // saves
    VMacResFile(const VMacResFile&) = delete;
    VMacResFile& operator=(const VMacResFile&) = delete;

    // Lookups go through this file only, unless they are told to go on through the files opened before it.
    void SetSearchChain(bool inSearch) { fSearchChain = inSearch; }
    platform::ResourceFileRef GetRefNum() const { return fRefNum; }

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
    bool SetResourceSize(VBlockID inResource, uint32_t inSize) override;
    void WriteResource(VBlockID inResource) override;
    VResult Save() override;
    void Refresh() override { platform::RefreshResourceFile(fRefNum); }

    bool IsOpen() const override { return platform::ResourcesOf(fRefNum) != nullptr; }
    int32_t CountResources(VCode inType) override;
    bool ResourceExists(VCode inType, int16_t inID) override { return Find(inType, inID).resource != nullptr; }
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
    int16_t GetUniqueID(VCode inType) override; // in no file of the chain

    void BeginUse() override;
    void EndUse() override;

private:
    struct Found {
        platform::ResourceFileRef file = -1;
        platform::Resource* resource = nullptr;
    };
    struct Loaded {
        platform::ResourceFileRef file;
        VCode type;
        int16_t id;
        int32_t uses;
        bool changed;
    };

    std::vector<platform::ResourceFileRef> GetSearchedFiles() const;
    std::vector<Found> FindAll(VCode inType) const;
    Found Find(VCode inType, int16_t inID) const;
    Found FindByIndex(VCode inType, int32_t inIndex) const;
    VBlockID Load(const Found& inFound);
    VBlockID FindLoaded(platform::ResourceFileRef inFile, VCode inType, int16_t inID) const; // 0 when not loaded
    platform::Resource* GetStored(const Loaded& inLoaded) const;
    void Store(VBlockID inResource, Loaded& ioLoaded);
    void Forget(VCode inType, int16_t inID);

    platform::ResourceFileRef fRefNum;
    bool fOwnsFile = false;
    bool fSearchChain = false;
    std::map<VBlockID, Loaded> fLoaded;
    std::vector<platform::ResourceFileRef> fUseStack;
};

} // namespace oldpack
