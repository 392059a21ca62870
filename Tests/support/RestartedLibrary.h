// Starts the library anew under another language or other settings of the user, and under the usual ones again at the
// end of the scope. Test programs run in a started library: only tests of these need this.
#pragma once

#include "Host/StandInHost.h"
#include "Platform/desktop/Settings.h"
#include "system/VLibrary.h"

class RestartedLibrary {
public:
    explicit RestartedLibrary(const platform::Settings& inSettings = {}, int32_t inLanguage = 1033) {
        Restart(inSettings, inLanguage);
    }
    ~RestartedLibrary() { Restart({}, 1033); }

private:
    static void Restart(const platform::Settings& inSettings, int32_t inLanguage) {
        oldpack::DeinitLibrary();
        platform::SetSettings(inSettings);
        oldpack::InitLibrary(host::StandInHost::Current()->StartBlock(), inLanguage);
    }
};
