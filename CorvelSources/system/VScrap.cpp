/*
 * Moves texts, pictures and raw flavours in and out of a scrap, and ties one kind of scrap to the
 * platform's clipboard. VScrap builds its text and picture calls on PutFlavor and GetFlavorData,
 * leaving the choice of flavours for a text to the platform. VClipScrap answers those two from the
 * current clipboard. It also keeps a counted list of registered flavours, which UpdateFlavors
 * marks as present or absent and GetPresentFlavor then reads.
 */
#include "system/VScrap.h"

#include "Platform/desktop/Clipboard.h"
#include "core/VMemoryMgr.h"
#include "graphics/VPicture.h"
#include "host/VEngine.h"

#include <algorithm>

namespace oldpack {

VClipScrap* gClipScrap = nullptr;

static std::optional<std::vector<uint8_t>> TakeData(VScrap& ioScrap, VCode inType) {
    // The handle is ours to dispose of once its bytes are copied. A flavour with a handle but no
    // bytes gives an empty vector, not nullopt, so callers can tell it from a missing one.
    const VBlockID block = ioScrap.GetFlavorData(inType);
    if (!block) return std::nullopt;
    std::vector<uint8_t> data;
    {
        // The inner block ends the lock before the handle is disposed of.
        const VBlockLock lock(block);
        data.assign(lock.Data(), lock.Data() + lock.Size());
    }
    gMemory->DisposeHandle(block);
    return data;
}

// ---- Texts and pictures ----

bool VScrap::PutText(const VString& inText) {
    bool isPut = false;
    // Each flavour is tried even if an earlier one was refused; one that is taken is enough for
    // true.
    for (const auto& [type, data] : platform::FlavoursOfText(inText.CreateCFString()))
        isPut |= PutFlavor(type, data.data(), uint32_t(data.size()));
    return isPut;
}

bool VScrap::GetText(VString& outText) {
    const auto text = platform::TextOfFlavours([this](uint32_t type) { return TakeData(*this, type); });
    // outText keeps its old contents when no flavour yields a text.
    if (text) outText.FromString(VText(*text));
    return text.has_value();
}

std::unique_ptr<VString> VScrap::NewText() {
    auto text = std::make_unique<VText>();
    return GetText(*text) ? std::move(text) : nullptr;
}

bool VScrap::PutPicture(const VImageData& inPicture) {
    const platform::PictureData data = inPicture.ToPict();
    // A picture that has no PICT form is refused here, before the scrap is touched.
    return !data.empty() && PutFlavor("PICT"_code, data.data(), uint32_t(data.size()));
}

std::unique_ptr<VImageData> VScrap::GetPicture() {
    auto data = TakeData(*this, "PICT"_code);
    return data ? std::make_unique<VPictData>(std::move(*data)) : nullptr;
}

std::vector<std::unique_ptr<VImageData>> VScrap::GetPictures() {
    std::vector<std::unique_ptr<VImageData>> pictures;
    for (auto& data : platform::PicturesOfFlavours([this](uint32_t type) { return TakeData(*this, type); }))
        pictures.push_back(std::make_unique<VPictData>(std::move(data)));
    return pictures;
}

// ---- The clipboard ----

VClipScrap::VClipScrap() {
    RegisterFlavor("TEXT"_code);
    RegisterFlavor("PICT"_code);
}

void VClipScrap::Clear() { platform::Clipboard::Current().Clear(); }
bool VClipScrap::HasFlavor(VCode inType) { return platform::Clipboard::Current().Has(inType); }

VBlockID VClipScrap::GetFlavorData(VCode inType) {
    const auto data = platform::Clipboard::Current().Get(inType);
    return data ? gMemory->NewHandleFromData(data->data(), uint32_t(data->size())) : 0;
}

uint32_t VClipScrap::GetFlavorSize(VCode inType) {
    // The data is fetched whole just to measure it. An absent flavour and an empty one both give
    // 0.
    const auto data = platform::Clipboard::Current().Get(inType);
    return data ? uint32_t(data->size()) : 0;
}

bool VClipScrap::PutFlavor(VCode inType, const void* inData, uint32_t inSize) {
    return platform::Clipboard::Current().Put(inType, {static_cast<const uint8_t*>(inData), inSize});
}

bool VClipScrap::PromiseFlavors(std::span<const VCode> inTypes, Writer inWrite) {
    platform::Clipboard::Current().Promise(inTypes, std::move(inWrite));
    return true;
}

void VClipScrap::KeepPromises() { platform::Clipboard::Current().KeepPromises(); }

// The host may keep more of its own pictures than a PICT can hold.
bool VClipScrap::PutPicture(const VImageData& inPicture) {
    return inPicture.GetImageKind() == kHostImage ? gEngine->PutPictureInHostScrap(inPicture)
                                                  : VScrap::PutPicture(inPicture);
}

std::vector<VClipScrap::Flavor>::iterator VClipScrap::Find(VCode inType) {
    return std::ranges::find(fFlavors, inType, &Flavor::type);
}

void VClipScrap::RegisterFlavor(VCode inType) {
    auto found = Find(inType);
    // New types go to the end, so the order of registration is the order in which GetPresentFlavor
    // counts.
    if (found == fFlavors.end()) found = fFlavors.insert(found, {inType});
    found->uses++;
}

void VClipScrap::UnregisterFlavor(VCode inType) {
    const auto found = Find(inType);
    // An entry goes with its last use, so each registration needs one call of this. Unknown types
    // are ignored.
    if (found != fFlavors.end() && --found->uses < 1) fFlavors.erase(found);
}

int32_t VClipScrap::UpdateFlavors() {
    // The marks are a snapshot: GetPresentFlavor reads them and not the clipboard, so call this
    // again after the clipboard has changed.
    for (Flavor& flavor : fFlavors) flavor.present = HasFlavor(flavor.type);
    return int32_t(std::ranges::count(fFlavors, true, &Flavor::present));
}

VCode VClipScrap::GetPresentFlavor(int32_t inIndex) const {
    // inIndex starts at 1 and counts present flavours alone: with TEXT absent and PICT next in the
    // list and present, 1 gives PICT. An index out of range gives 0.
    for (const Flavor& flavor : fFlavors)
        if (flavor.present && --inIndex == 0) return flavor.type;
    return 0;
}

} // namespace oldpack
