// Resource files: stores of typed, numbered and named data. VResourceFile is what callers work with; VMacResFile is a
// file on disk (or the chain of open ones), VMemResFile an image in a memory block.
//
// Handles are blocks of the memory manager. A handle belongs to the file that gave it and goes back to it, unless it is
// detached. A search that finds nothing answers 0, -1, null or an empty text, and so does a file that is not open.
#pragma once

#include "core/VArrayValue.h"
#include "core/VObject.h"
#include "core/VString.h"

#include <memory>

namespace oldpack {

class VArrayLong;
class VArrayString;
class VArrayWord;

// Converts a resource between byte orders in place: direction 1 from the other order, 0 to it. False: type not known.
using ResourceFlipProc = bool (*)(int32_t inDirection, VCode inType, uint32_t inSize, void* ioData);

class VResourceFile : public VObject {
public:
    virtual int16_t AddResource(VCode inType, int16_t inID, const VString* inName, const void* inData,
                                uint32_t inSize) = 0;
    virtual int16_t AddResourceFromBlock(VBlockID& ioBlock, VCode inType, int16_t inID, const VString* inName);
    virtual bool RemoveNamedResource(VCode inType, const VString& inName) = 0;
    virtual bool RemoveResource(VCode inType, int16_t inID) = 0;
    virtual bool RemoveResourceHandle(VBlockID inResource) = 0;
    virtual VBlockID GetResource(VCode inType, int16_t inID) = 0;
    virtual VBlockID GetResourceByNameString(VCode inType, const VString& inName);
    virtual int16_t GetIDFromName(VCode inType, const VString& inName) = 0;
    virtual int16_t GetIDFromCString(VCode inType, const char* inName);
    virtual int16_t GetIDFromPString(VCode inType, const uint8_t* inName);
    virtual int16_t GetIDByIndex(VCode inType, int32_t inIndex) = 0;
    virtual int16_t GetResourceInfo(VBlockID inResource) = 0; // its number
    virtual std::unique_ptr<VArrayLong> GetResourceTypes() = 0;
    virtual int16_t GetUniqueID(VCode inType) = 0; // -1 when all are taken
    virtual std::unique_ptr<VArrayString> GetResourceNames(VCode inType) = 0;
    virtual std::unique_ptr<VArrayWord> GetResourceIDs(VCode inType) = 0;
    virtual void ReleaseResourceHandle(VBlockID inResource) = 0;
    virtual void ReleaseResource(VCode inType, int16_t inID) = 0;
    virtual VResult Save() = 0;
    virtual void Refresh() {} // takes in what other programs have saved meanwhile
    virtual VBlockID GetIndResource(VCode inType, int32_t inIndex) = 0;
    virtual void GetHandleName(VString& outName, VBlockID inResource) = 0;
    virtual void GetResourceName(VString& outName, VCode inType, int16_t inID) = 0;
    virtual bool IsOpen() const = 0;
    virtual int32_t CountResources(VCode inType) = 0;
    virtual void* LoadResource(VBlockID inResource) = 0; // locked
    virtual void UnlockResource(VBlockID inResource) = 0;
    virtual uint32_t GetResourceDataSize(VBlockID inResource) = 0;
    virtual bool SetResourceSize(VBlockID inResource, uint32_t inSize) = 0;
    virtual VBlockID DetachResource(VBlockID inResource) = 0; // the caller's from then on
    virtual void WriteResource(VBlockID inResource) = 0;
    virtual VBlockID GetResourceByPName(VCode inType, const uint8_t* inName);
    virtual VBlockID GetResourceByCName(VCode inType, const char* inName);
    virtual uint32_t GetResourceSize(VCode inType, int16_t inID) = 0;
    virtual bool RemoveAllResources(VCode inType) = 0;
    virtual void SetResourceInfo(VCode inType, int16_t inID, const VString& inName) = 0;
    virtual bool ResourceExists(VCode inType, int16_t inID) = 0;
    virtual void BeginUse() {} // makes the file the current one
    virtual void EndUse() {}
    virtual ResourceFlipProc SetFlipProc(ResourceFlipProc inProc) { return std::exchange(fFlipProc, inProc); }

    // Texts, which are Mac Roman whatever the user's language. An index above 0 names an entry of the string list,
    // another the single string of that number.
    void GetString(VString& outText, int16_t inID, int32_t inIndex);
    void GetNamedString(VString& outText, const VString& inName, int32_t inIndex);
    void AppendStringList(VArrayString& ioTexts, int16_t inID);
    void GetStringList(VArrayString& outTexts, int16_t inID);
    std::unique_ptr<VArrayString> NewStringList(int16_t inID); // null when missing or empty
    std::unique_ptr<VArrayString> NewStringListByName(const VString& inName);
    // The text of a field that begins with its length. ":128,3" becomes entry 3 of list 128, ":129" the string 129; any
    // other text is taken as it stands.
    void ResolveStringReference(VString& outText, std::span<const uint8_t> inField);

protected:
    void DropStringCache();

    ResourceFlipProc fFlipProc = nullptr;

private:
    VBlockID fStrListHandle = 0; // the list that GetString read last
    int16_t fStrListID = -1;
};

// Reads a resource for a scope: its bytes, locked, and their size.
class StResource {
public:
    StResource(VResourceFile& inFile, VCode inType, int16_t inID)
        : StResource(inFile, inFile.GetResource(inType, inID)) {}
    StResource(VResourceFile& inFile, VBlockID inResource)
        : fFile(inFile), fResource(inResource), fData(inResource ? inFile.LoadResource(inResource) : nullptr) {}
    StResource(const StResource&) = delete;
    StResource& operator=(const StResource&) = delete;
    ~StResource() {
        if (fData) fFile.UnlockResource(fResource);
        if (fResource) fFile.ReleaseResourceHandle(fResource);
    }

    explicit operator bool() const { return fResource != 0; }
    const uint8_t* Data() const { return static_cast<const uint8_t*>(fData); }
    uint32_t Size() const { return fData ? fFile.GetResourceDataSize(fResource) : 0; }
    std::span<const uint8_t> Bytes() const { return {Data(), Size()}; }

private:
    VResourceFile& fFile;
    VBlockID fResource;
    void* fData;
};

// The first file when it has such a resource, else the other one. Whatever a resource names is sought in its own file.
inline VResourceFile& ChooseFile(VCode inType, int16_t inID, VResourceFile& inFirst, VResourceFile& inElse) {
    return inFirst.ResourceExists(inType, inID) ? inFirst : inElse;
}

extern VResourceFile* gPlugInResFile; // the plug-in's own resources

} // namespace oldpack
