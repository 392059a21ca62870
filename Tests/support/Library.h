// The parts of the library that texts rely on, started with a host that lives as long as the object.
#pragma once

#include "Host/StandInHost.h"
#include "Platform/Settings.h"
#include "host/VEngine.h"
#include "system/VIntlMgr.h"
#include "system/VSystem.h"

struct StartedLibrary {
    explicit StartedLibrary(const platform::Settings& inSettings = {}) {
        platform::SetSettings(inSettings);
        oldpack::VIntlManagerRoot::Create(1033);
        oldpack::gEngine = &engine;
        oldpack::gSystem = &system.emplace();
    }
    ~StartedLibrary() {
        oldpack::gSystem = nullptr;
        oldpack::gEngine = nullptr;
        oldpack::VIntlManagerRoot::Shutdown();
        platform::SetSettings(fOldSettings);
    }

    host::StandInHost host;
    oldpack::VEngine engine{host.StartBlock()};
    std::optional<oldpack::VSystem> system;

private:
    const platform::Settings fOldSettings = platform::CurrentSettings();
};
