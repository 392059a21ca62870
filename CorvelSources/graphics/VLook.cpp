#include "graphics/VLook.h"

#include "host/VEngine.h"

#include <array>

namespace oldpack {

namespace {

// White, a ramp of greys, black; and nothing but plain boxes.
class VPlainLook : public VLookHandler {
public:
    bool DrawElement(VPainter&, int32_t, int32_t, int32_t, int32_t, int32_t, int32_t, const VString*,
                     intptr_t) override {
        return false;
    }
    uint32_t GetColor(int32_t inIndex) const override {
        return inIndex >= 0 && inIndex < 10 ? 0x010101u * uint32_t(255 - inIndex * 255 / 10) : 0;
    }
    bool GetFont(int16_t, VLookFont&) const override { return false; }
    int32_t GetMetric(int32_t) const override { return 16; }
};

constexpr size_t kLooks = 7, kOtherLooks = 6;
std::array<std::unique_ptr<VLookHandler>, kLooks + 1> gLooks; // by kind

} // namespace

VLookHandler& GetLookHandler(int32_t inKind) {
    std::unique_ptr<VLookHandler>& look =
        gLooks[inKind >= 1 && inKind <= int32_t(kLooks) ? size_t(inKind) : kOtherLooks];
    if (!look) look = std::make_unique<VPlainLook>();
    return *look;
}

VLookHandler& GetHostLook() { return GetLookHandler(gEngine->GetCurrentPort()); }

void DeinitLooks() { gLooks = {}; }

} // namespace oldpack
