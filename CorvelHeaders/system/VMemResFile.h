// Resources held in one memory block, the image; documents keep their parts in one. The image is read and rewritten as
// a whole, its data only when they are asked for.
//
// Image: the tag "VRES", a version, the count of entries; then each entry: a mark, type (4 bytes), name (32, its length
// first), size (4), number (2), attributes (2), the data, padded to a multiple of 4. All numbers are big-endian; an
// image of the other order shows its tag as "SERV" and is converted.
#pragma once

#include "core/VMemoryMgr.h"
#include "system/VResourceFile.h"

#include <map>
#include <string>

namespace oldpack {

class VMemResFile : public VResourceFile {
public:
    static constexpr VResult kNotOpen = 400; // what Save answers without an image

    // The block stays the caller's, who keeps it until the file has ended. With inCreate its content is ignored and a
    // new image is begun.
    VMemResFile(VBlockID inImage, bool inCreate);
    ~VMemResFile() override; // saves
    VMemResFile(const VMemResFile&) = delete;
    VMemResFile& operator=(const VMemResFile&) = delete;

    // Never replaces: a number that is taken, or -1, becomes a free one. Names are cut at 31 characters.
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
    bool SetResourceSize(VBlockID inResource, uint32_t inSize) override; // takes WriteResource to be saved
    void WriteResource(VBlockID inResource) override;
    VResult Save() override;

    bool IsOpen() const override { return fOpen; }
    int32_t CountResources(VCode inType) override;
    bool ResourceExists(VCode inType, int16_t inID) override { return fEntries.contains({inType, inID}); }
    uint32_t GetResourceSize(VCode inType, int16_t inID) override;
    int16_t GetIDFromName(VCode inType, const VString& inName) override;
    int16_t GetIDByIndex(VCode inType, int32_t inIndex) override;
    int16_t GetResourceInfo(VBlockID inResource) override;
    void GetHandleName(VString& outName, VBlockID inResource) override;
    void GetResourceName(VString& outName, VCode inType, int16_t inID) override;
    void SetResourceInfo(VCode inType, int16_t inID, const VString& inName) override;
    std::unique_ptr<VArrayLong> GetResourceTypes() override;               // null when there are none
    std::unique_ptr<VArrayString> GetResourceNames(VCode inType) override; // null when there are none
    std::unique_ptr<VArrayWord> GetResourceIDs(VCode inType) override;     // null when there are none
    int16_t GetUniqueID(VCode inType) override;

private:
    struct VMemResource {
        std::string name; // Mac Roman
        uint32_t size = 0;
        uint16_t attributes = 0;
        uint32_t offset = 0; // of the data in the image, when there is no block
        VBlockID block = 0;
        int32_t uses = 0;
        bool keep = false;        // the block holds the only copy
        bool unconverted = false; // the block's data are in the other order: nobody knows their type
    };
    using Entries = std::map<std::pair<VCode, int16_t>, VMemResource>;

    void ReadImage();
    bool IsImageThere() const { return gMemory->GetHandleSize(fImage) == fImageSize; }
    bool ReadEntry(std::span<const uint8_t> inImage, uint64_t& ioPosition);
    bool BuildImage(bool inSwapped, std::string& outImage, std::vector<uint32_t>& outOffsets);
    bool AppendData(const VMemResource& inEntry, VCode inType, bool inSwapped, std::string& ioImage);
    bool Convert(int32_t inDirection, VCode inType, void* ioData, uint32_t inSize) const;

    std::pair<Entries::iterator, Entries::iterator> GetRange(VCode inType);
    Entries::iterator FindHandle(VBlockID inResource);
    void Remove(Entries::iterator inEntry);
    void Release(Entries::iterator inEntry);

    VBlockID fImage;
    uint32_t fImageSize;
    bool fOpen = false;
    bool fChanged = false;
    bool fSwapped = false; // the image is in the other order
    uint32_t fVersion = "0000"_code;
    Entries fEntries;
    std::map<VBlockID, Entries::iterator> fLoaded;
};

} // namespace oldpack
