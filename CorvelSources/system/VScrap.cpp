#include "system/VScrap.h"

#include "Platform/Bytes.h"
#include "Platform/desktop/Clipboard.h"
#include "Platform/text/Unicode.h"
#include "core/VMemoryMgr.h"
#include "graphics/VPicture.h"
#include "host/VEngine.h"

#include <algorithm>

namespace oldpack {

VClipScrap* gClipScrap = nullptr;

static std::optional<std::vector<uint8_t>> TakeData(VScrap& ioScrap, VCode inType) {
    const VBlockID block = ioScrap.GetFlavorData(inType);
    if (!block) return std::nullopt;
    std::vector<uint8_t> data;
    {
        const VBlockLock lock(block);
        data.assign(lock.Data(), lock.Data() + lock.Size());
    }
    gMemory->DisposeHandle(block);
    return data;
}

// ---- Texts and pictures ----

bool VScrap::PutText(const VString& inText) {
    const std::u16string text = inText.CreateCFString();
    std::vector<uint8_t> units(text.size() * 2);
    for (size_t i = 0; i < text.size(); i++) platform::PutU16(&units[i * 2], text[i]);
    std::string bytes;
    platform::ToMacRoman(text, bytes);
    const bool putUnits = PutFlavor("utxt"_code, units.data(), uint32_t(units.size()));
    const bool putBytes = PutFlavor("TEXT"_code, bytes.data(), uint32_t(bytes.size()));
    return putUnits || putBytes;
}

bool VScrap::GetText(VString& outText) {
    if (const auto units = TakeData(*this, "utxt"_code)) {
        std::u16string text;
        for (size_t i = 0; i + 1 < units->size(); i += 2) text += char16_t(platform::GetU16(&(*units)[i]));
        outText.FromString(VText(text));
        return true;
    }
    const auto bytes = TakeData(*this, "TEXT"_code);
    if (bytes) outText.FromString(VText(platform::FromMacRoman(std::string(bytes->begin(), bytes->end()))));
    return bytes.has_value();
}

std::unique_ptr<VString> VScrap::NewText() {
    auto text = std::make_unique<VText>();
    return GetText(*text) ? std::move(text) : nullptr;
}

bool VScrap::PutPicture(const VImageData& inPicture) {
    const platform::PictureData data = inPicture.ToPict();
    return !data.empty() && PutFlavor("PICT"_code, data.data(), uint32_t(data.size()));
}

std::unique_ptr<VImageData> VScrap::GetPicture() {
    auto data = TakeData(*this, "PICT"_code);
    return data ? std::make_unique<VPictData>(std::move(*data)) : nullptr;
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
    const auto data = platform::Clipboard::Current().Get(inType);
    return data ? uint32_t(data->size()) : 0;
}

bool VClipScrap::PutFlavor(VCode inType, const void* inData, uint32_t inSize) {
    return platform::Clipboard::Current().Put(inType, {static_cast<const uint8_t*>(inData), inSize});
}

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
    if (found == fFlavors.end()) found = fFlavors.insert(found, {inType});
    found->uses++;
}

void VClipScrap::UnregisterFlavor(VCode inType) {
    const auto found = Find(inType);
    if (found != fFlavors.end() && --found->uses < 1) fFlavors.erase(found);
}

int32_t VClipScrap::UpdateFlavors() {
    for (Flavor& flavor : fFlavors) flavor.present = HasFlavor(flavor.type);
    return int32_t(std::ranges::count(fFlavors, true, &Flavor::present));
}

VCode VClipScrap::GetPresentFlavor(int32_t inIndex) const {
    for (const Flavor& flavor : fFlavors)
        if (flavor.present && --inIndex == 0) return flavor.type;
    return 0;
}

} // namespace oldpack
