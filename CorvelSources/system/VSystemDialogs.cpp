#include "Platform/Events.h"
#include "host/VEngine.h"
#include "system/VSystem.h"

namespace oldpack {

bool VSystem::PickColor(uint32_t& ioColor) {
    gEngine->BeginSystemDialog();
    const std::optional<uint32_t> color = platform::Desktop::Current().PickColor(ioColor);
    gEngine->EndSystemDialog();
    ioColor = color.value_or(ioColor);
    return color.has_value();
}

void VSystem::Alert(const VString& inText) { gEngine->Alert(inText); }

void VSystem::AlertFromResource(VResourceFile& inFile, int16_t inList, int32_t inIndex) {
    gEngine->AlertFromResource(inFile, inList, inIndex);
}

} // namespace oldpack
