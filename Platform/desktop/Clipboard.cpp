#include "Platform/desktop/Clipboard.h"

namespace platform {

static std::unique_ptr<Clipboard>& CurrentClipboard() {
    static std::unique_ptr<Clipboard> clipboard = std::make_unique<ScriptedClipboard>();
    return clipboard;
}

Clipboard& Clipboard::Current() { return *CurrentClipboard(); }
void Clipboard::SetCurrent(std::unique_ptr<Clipboard> inClipboard) { CurrentClipboard() = std::move(inClipboard); }

bool ScriptedClipboard::Put(uint32_t inType, std::span<const uint8_t> inData) {
    fFlavours[inType].assign(inData.begin(), inData.end());
    return true;
}

std::optional<std::vector<uint8_t>> ScriptedClipboard::Get(uint32_t inType) {
    const auto found = fFlavours.find(inType);
    if (found == fFlavours.end()) return std::nullopt;
    return found->second;
}

} // namespace platform
