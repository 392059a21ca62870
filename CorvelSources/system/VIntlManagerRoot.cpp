#include "system/VIntlMgr.h"

#include "Platform/Text.h"

#include <algorithm>

namespace oldpack {

VIntlManagerRoot* gIntlRoot = nullptr;
VIntlMgr* gIntl = nullptr;

void VIntlManagerRoot::Create(int32_t inLanguage) {
    if (!gIntlRoot) new VIntlManagerRoot(inLanguage); // registers itself
    gIntl = gIntlRoot->fManagers[0].get();
}

void VIntlManagerRoot::Shutdown() {
    gIntl = nullptr;
    delete gIntlRoot;
}

VIntlManagerRoot::VIntlManagerRoot(int32_t inLanguage) {
    gIntlRoot = this;
    VRef<VIntlMgr> manager = VRef<VIntlMgr>::Adopt(new VIntlMgr);
    if (manager->Init(inLanguage) == VIntlMgr::kMissingTable) manager->Init(1033);
    fManagers[0] = manager;
}

VIntlManagerRoot::~VIntlManagerRoot() { gIntlRoot = nullptr; }

void VIntlManagerRoot::Init() { SelectLanguage(0, false); }

void VIntlManagerRoot::SelectLanguage(int32_t inLanguage, bool inForce) { fCurrent = GetManager(inLanguage); }

VRef<VIntlMgr> VIntlManagerRoot::GetManager(int32_t inLanguage) {
    VRef<VIntlMgr>& manager = fManagers[inLanguage];
    if (!manager) {
        manager = VRef<VIntlMgr>::Adopt(new VIntlMgr);
        if (manager->Init(inLanguage) == VIntlMgr::kMissingTable) manager->Init(fManagers[0]->GetLanguage());
    }
    return manager;
}

VRef<VIntlConverterData> VIntlManagerRoot::GetConverterData(int32_t inEncodingCode) {
    if (inEncodingCode < 0 || inEncodingCode >= int32_t(fConverterData.size())) return {};
    VRef<VIntlConverterData>& data = fConverterData[size_t(inEncodingCode)];
    if (!data) data = VRef<VIntlConverterData>::Adopt(new VIntlConverterData(inEncodingCode));
    return data;
}

int32_t VIntlManagerRoot::ComposeUnicode(UniChar* ioChars, int32_t inByteCount) {
    const std::u16string composed = platform::Compose({ioChars, size_t(inByteCount / 2)});
    const int32_t byteCount = int32_t(composed.size() * 2);
    if (byteCount > inByteCount) return inByteCount; // a few characters grow; there is no room for that
    std::copy(composed.begin(), composed.end(), ioChars);
    return byteCount;
}

} // namespace oldpack
