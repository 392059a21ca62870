// The library, running in a stand-in host: for whatever is measured that needs it.
#pragma once

#include "Host/StandInHost.h"
#include "system/VLibrary.h"

struct StartedLibrary {
    StartedLibrary() {
        static host::StandInHost host;
        oldpack::InitLibrary(host.StartBlock(), 1033); // once
    }
};
