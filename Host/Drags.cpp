#include "Host/Drags.h"

#include "Platform/Memory.h"
#include "Platform/text/Unicode.h"

#include <stdexcept>

namespace host {

QoHandle Source::NewPointer() const {
    if (variable.empty() && !table) return 0;
    QoPointerRecord record{.field = field, .table = table};
    record.nameLength = uint8_t(platform::ToUTF8(variable).copy(record.name, sizeof record.name));
    return platform::NewHandle(&record, sizeof record);
}

// ---- On the desktop, where flavours have codes ----

Drag Drags::FromDesktop(const platform::Drag& drag) {
    Drag passed{.allowed = drag.allowed};
    for (const auto& [type, data] : drag.flavours) {
        const char16_t name[] = {char16_t(type >> 24), char16_t(type >> 16 & 0xFF), char16_t(type >> 8 & 0xFF),
                                 char16_t(type & 0xFF)};
        passed.flavours[std::u16string(name, 4)].assign(data.begin(), data.end());
    }
    return passed;
}

int32_t Drags::Carry(int32_t number, const Carrier& carry) {
    const Drag& drag = *Find(number);
    const auto carried = std::make_shared<platform::Drag>();
    carried->allowed = uint8_t(drag.allowed);
    for (const auto& [name, data] : drag.flavours) {
        if (name.size() != 4) continue;
        const uint32_t type = uint32_t(name[0]) << 24 | uint32_t(name[1]) << 16 | uint32_t(name[2]) << 8 | name[3];
        carried->flavours[type].assign(data.begin(), data.end());
    }
    const auto before = std::exchange(fCarried, carried);
    const int32_t numberBefore = std::exchange(fCarriedNumber, number);
    const int32_t result = carry(carried);
    fCarried = before;
    fCarriedNumber = numberBefore;
    return result;
}

// ---- For the plug-in ----

Drags::Drags(Services& services) {
    const auto offer = [&](QoCallSelector selector, void (*service)(Drag&, QoCallBlock&)) {
        services.Offer(selector, [this, service](QoCallBlock& block) {
            Drag* drag = Find(block.object2);
            if (!drag) throw std::invalid_argument("there is no drag " + std::to_string(block.object2));
            service(*drag, block);
        });
    };
    offer(kQoHasFlavour, [](Drag& drag, QoCallBlock& block) { block.param2 = drag.flavours.contains(block.text); });
    offer(kQoGetFlavourSize, [](Drag& drag, QoCallBlock& block) {
        const auto found = drag.flavours.find(block.text);
        block.param2 = found == drag.flavours.end() ? 0 : int32_t(found->second.size());
    });
    offer(kQoGetFlavourData, [](Drag& drag, QoCallBlock& block) {
        const auto found = drag.flavours.find(block.text);
        if (found != drag.flavours.end())
            block.handle = platform::NewHandle(found->second.data(), found->second.size());
    });
    offer(kQoPutFlavourData, [](Drag& drag, QoCallBlock& block) {
        const auto* data = static_cast<const char*>(block.pointer);
        drag.flavours[block.text] = std::string(data, data + std::max(block.param2, 0));
    });
    offer(kQoGetDragScrap, [](Drag&, QoCallBlock& block) { block.object3 = block.object2; });
    offer(kQoGetDragActions, [](Drag& drag, QoCallBlock& block) { block.param2 = drag.allowed; });
    offer(kQoSetDragAction, [](Drag& drag, QoCallBlock& block) { drag.action = block.param2; });
    services.Offer(kQoSetAreaMarkers, [this](QoCallExBlock& block) {
        constexpr std::string_view object = "__OBJECTQo__"; // of this host's
        const QoHandle markers = block.value->handle;
        const std::string_view texts(reinterpret_cast<const char*>(platform::HandleData(markers)),
                                     platform::HandleSize(markers));
        if (block.param2 == 2) fTakesObjects[block.param1] = texts.find(object) != texts.npos;
    });
    services.Offer(kQoSetAreaOption, [](QoCallExBlock&) {}); // it has none
    services.Offer(kQoCanAcceptDrag, [this](QoCallExBlock& block) {
        const Drag* drag = Find(block.param2);
        const auto told = fTakesObjects.find(block.param1);
        const bool takesObjects = told == fTakesObjects.end() || told->second;
        block.param3 = takesObjects && drag && (drag->value.table || !drag->value.variable.empty());
    });
}

} // namespace host
