// The international services, started for a scope with the tables that the plug-in comes with.
#pragma once

#include "Platform/Resources.h"
#include "system/VIntlMgr.h"

class Languages {
public:
    explicit Languages(int32_t inLanguage = 1033) : fTables(Open()) { oldpack::VIntlManagerRoot::Create(inLanguage); }
    Languages(const Languages&) = delete;
    ~Languages() {
        oldpack::VIntlManagerRoot::Shutdown();
        platform::CloseResourceFile(fTables);
    }

private:
    static platform::ResourceFileRef Open();

    platform::ResourceFileRef fTables;
};
