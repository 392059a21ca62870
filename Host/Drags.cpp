/*
 * Keeps drags by number and passes their data between plug-ins and the desktop. In the host a
 * flavour has a name, on the desktop a code of four characters; NameOf and CodeOf turn one into
 * the other. A promised flavour has an empty entry among the flavours and a writer beside it,
 * until FindFlavour is asked for the data and has it written. Carry needs the number of a
 * registered drag.
 */
#include "Host/Drags.h"

#include "Platform/Memory.h"
#include "Platform/text/Unicode.h"

#include <stdexcept>

namespace host {

QoHandle Source::NewPointer() const {
    if (variable.empty() && !table) return 0;
    QoPointerRecord record{.field = field, .table = table};
    // Cut to the room in the record; the length counts bytes of UTF-8, not characters.
    record.nameLength = uint8_t(platform::ToUTF8(variable).copy(record.name, sizeof record.name));
    return platform::NewHandle(&record, sizeof record);
}

// ---- On the desktop, where flavours have codes ----

static std::u16string NameOf(uint32_t type) {
    // The highest byte comes first: 0x54455854 becomes "TEXT", and CodeOf makes the same number of
    // it again.
    return {char16_t(type >> 24), char16_t(type >> 16 & 0xFF), char16_t(type >> 8 & 0xFF), char16_t(type & 0xFF)};
}

static uint32_t CodeOf(const std::u16string& name) {
    return name.size() != 4 ? 0 : uint32_t(name[0]) << 24 | uint32_t(name[1]) << 16 | uint32_t(name[2]) << 8 | name[3];
}

const std::string* Drag::FindFlavour(const std::u16string& name) {
    // The promise is taken out before its writer runs, so it is kept once, even if the writer asks
    // for the same flavour. From then on the data comes from flavours.
    if (const auto promise = promised.extract(name)) {
        const std::vector<uint8_t> data = promise.mapped()(CodeOf(name));
        flavours[name].assign(data.begin(), data.end());
    }
    const auto found = flavours.find(name);
    return found == flavours.end() ? nullptr : &found->second;
}

Drag Drags::FromDesktop(const platform::Drag& drag) {
    Drag passed{.allowed = drag.allowed};
    for (const auto& [type, data] : drag.flavours.GetAll())
        passed.flavours[NameOf(type)].assign(data.begin(), data.end());
    return passed;
}

int32_t Drags::Carry(int32_t number, const Carrier& carry) {
    const Drag& drag = *Find(number);
    const auto carried = std::make_shared<platform::Drag>();
    carried->allowed = uint8_t(drag.allowed);
    std::vector<uint32_t> types;
    // A name that isn't four characters long has the code 0 and isn't offered. Promised flavours
    // are found here through their empty entries.
    for (const auto& [name, data] : drag.flavours)
        if (const uint32_t type = CodeOf(name)) types.push_back(type);
    // Holds the number, not the drag: if the desktop asks after the drag has ended, it gets no
    // data.
    carried->flavours.Promise(types, [this, number](uint32_t type) {
        Drag* const asked = Find(number);
        const std::string* const data = asked ? asked->FindFlavour(NameOf(type)) : nullptr;
        return data ? std::vector<uint8_t>(data->begin(), data->end()) : std::vector<uint8_t>();
    });
    // Put back afterwards, since another drag may be carried during this one.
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
        // This writes a promised flavour, whose size isn't known before.
        const std::string* const data = drag.FindFlavour(block.text);
        block.param2 = data ? int32_t(data->size()) : 0;
    });
    offer(kQoGetFlavourData, [](Drag& drag, QoCallBlock& block) {
        const std::string* const data = drag.FindFlavour(block.text);
        if (data) block.handle = platform::NewHandle(data->data(), data->size());
    });
    offer(kQoPutFlavourData, [](Drag& drag, QoCallBlock& block) {
        const auto* data = static_cast<const char*>(block.pointer);
        drag.flavours[block.text] = std::string(data, data + std::max(block.param2, 0));
        // Else FindFlavour would write the old promise over this data.
        drag.promised.erase(block.text);
    });
    offer(kQoPromiseFlavour, [](Drag& drag, QoCallBlock& block) {
        // The empty entry lets kQoHasFlavour and Carry count the flavour before it is written.
        drag.flavours[block.text].clear();
        drag.promised[block.text] = *static_cast<const platform::OfferedFlavours::Writer*>(block.pointer);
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
        // An area that has told nothing counts as taking objects. An unknown drag, or one whose
        // value has neither table nor variable, is refused without an error.
        const auto told = fTakesObjects.find(block.param1);
        const bool takesObjects = told == fTakesObjects.end() || told->second;
        block.param3 = takesObjects && drag && (drag->value.table || !drag->value.variable.empty());
    });
}

} // namespace host
