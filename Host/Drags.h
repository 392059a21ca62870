// Drags that pass through the host. Each carries a scrap: data in several flavours, put there by whoever began it.
#pragma once

#include "Host/Services.h"
#include "Platform/Registry.h"
#include "Platform/desktop/Events.h"

#include <map>
#include <string>

namespace host {

// A variable of the host, or a field of the current record.
struct Source {
    int16_t table = 0, field = 0;
    std::u16string variable{};

    QoHandle NewPointer() const; // to it, as a record of the host's language; 0 for none
};

struct Drag {
    const std::string* FindFlavour(const std::u16string& name); // null for none

    std::map<std::u16string, std::string, std::less<>> flavours{};
    std::map<std::u16string, platform::OfferedFlavours::Writer> promised{}; // to be written when somebody asks
    int32_t allowed = 3;                                                    // 1 moving, 2 copying, 3 both
    int32_t action = 0;                                                     // what the target has chosen

    // Where it comes from: an area, or something of the host's own, with the variable that showed it to the user.
    QoAreaRef area = 0;
    Source value{}, shownBy{};
};

class Drags {
public:
    explicit Drags(Services& services);

    // A drag's number stands for its scrap too.
    int32_t Begin(Drag drag = {}) { return fDrags.Add(std::move(drag)); }
    Drag* Find(int32_t drag) { return fDrags.Find(drag); }
    Drag End(int32_t drag) { return fDrags.Remove(drag); }

    // Has the desktop carry a drag, and answers what became of it. The windows under it find its number by what they
    // are told of.
    using Carrier = std::function<int32_t(const std::shared_ptr<platform::Drag>&)>;
    int32_t Carry(int32_t drag, const Carrier& carry);
    int32_t FindCarried(const platform::Drag& drag) const { return &drag == fCarried.get() ? fCarriedNumber : 0; }
    static Drag FromDesktop(const platform::Drag& drag); // of another program

private:
    platform::Registry<Drag> fDrags;
    std::shared_ptr<platform::Drag> fCarried;
    int32_t fCarriedNumber = 0;
    std::map<QoAreaRef, bool> fTakesObjects; // of areas that have told
};

} // namespace host
