// Scraps: sets of flavours by which data are copied and dragged. VScrap puts and gets texts and pictures through the
// flavours of whatever kind of scrap it is; VClipScrap is the clipboard, gClipScrap its one instance.
//
// Flavours hold their stored form (see Platform/desktop/Clipboard.h): the UTF-16 of 'utxt' is big-endian.
#pragma once

#include "core/VString.h"

#include <functional>
#include <memory>
#include <span>
#include <vector>

namespace oldpack {

class VImageData;

class VScrap : public VObject {
public:
    virtual int32_t UpdateFlavors() = 0; // looks which there are, and counts them
    virtual bool HasFlavor(VCode inType) = 0;
    virtual VBlockID GetFlavorData(VCode inType) = 0; // a new block; 0 for none
    virtual uint32_t GetFlavorSize(VCode inType) = 0;
    virtual bool PutFlavor(VCode inType, const void* inData, uint32_t inSize) = 0;
    // To be written when somebody asks for them; false where data have to be put at once.
    using Writer = std::function<std::vector<uint8_t>(VCode inType)>;
    virtual bool PromiseFlavors(std::span<const VCode> inTypes, Writer inWrite) { return false; }

    // A text goes out as 'utxt' and 'TEXT', and comes from the first of them that there is.
    bool PutText(const VString& inText); // false when neither could be put
    std::unique_ptr<VString> NewText();  // null for none
    bool GetText(VString& outText);

    virtual bool PutPicture(const VImageData& inPicture); // false for what has no form as a picture
    std::unique_ptr<VImageData> GetPicture();             // null for none
    std::vector<std::unique_ptr<VImageData>> GetPictures();
};

class VClipScrap : public VScrap {
public:
    VClipScrap(); // registers 'TEXT' and 'PICT'

    void Clear(); // before a new set of flavours is put

    int32_t UpdateFlavors() override; // of those that are registered
    bool HasFlavor(VCode inType) override;
    VBlockID GetFlavorData(VCode inType) override;
    uint32_t GetFlavorSize(VCode inType) override;
    bool PutFlavor(VCode inType, const void* inData, uint32_t inSize) override;
    bool PromiseFlavors(std::span<const VCode> inTypes, Writer inWrite) override;
    void KeepPromises(); // before those who made them end
    bool PutPicture(const VImageData& inPicture) override;

    // The flavours that someone cares about. A type that was registered twice stays until it was unregistered twice.
    void RegisterFlavor(VCode inType);
    void UnregisterFlavor(VCode inType);
    VCode GetPresentFlavor(int32_t inIndex) const; // from 1, as UpdateFlavors found them; 0 outside

private:
    struct Flavor {
        VCode type;
        int32_t uses = 0;
        bool present = false;
    };

    std::vector<Flavor>::iterator Find(VCode inType);

    std::vector<Flavor> fFlavors;
};

extern VClipScrap* gClipScrap;

} // namespace oldpack
