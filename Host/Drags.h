// Drags that pass through the host. Each carries a scrap: data in several flavours, put there by whoever began it.
#pragma once

#include "Host/Services.h"
#include "Platform/Registry.h"

#include <map>
#include <string>

namespace host {

struct Drag {
    std::map<std::u16string, std::string, std::less<>> flavours;
    int32_t allowed = 3; // 1 moving, 2 copying, 3 both
    int32_t action = 0;  // what the target has chosen
};

class Drags {
public:
    explicit Drags(Services& services);

    // A drag's number stands for its scrap too.
    int32_t Begin(Drag drag = {}) { return fDrags.Add(std::move(drag)); }
    Drag* Find(int32_t drag) { return fDrags.Find(drag); }
    Drag End(int32_t drag) { return fDrags.Remove(drag); }

private:
    platform::Registry<Drag> fDrags;
};

} // namespace host
