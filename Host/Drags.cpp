#include "Host/Drags.h"

#include "Platform/Memory.h"

#include <stdexcept>

namespace host {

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
}

} // namespace host
