// The library's bridge against the stand-in host.
#pragma once

#include "Host/StandInHost.h"
#include "core/VString.h"
#include "host/VEngine.h"
#include "system/VIntlMgr.h"
#include "system/VSystem.h"

#include <gmock/gmock.h>

// Writes any value out: {2, 3, [0]=1, current=2}.
constexpr const char* kShow = R"(
function show(value)
    if type(value) == "string" then return string.format("%q", value) end
    if type(value) ~= "table" then return tostring(value) end
    local parts, names = {}, {}
    for _, item in ipairs(value) do parts[#parts + 1] = show(item) end
    for name in pairs(value) do
        if type(name) == "string" then names[#names + 1] = name end
    end
    table.sort(names)
    for _, name in ipairs(names) do parts[#parts + 1] = name .. "=" .. show(value[name]) end
    return "{" .. table.concat(parts, ", ") .. "}"
end
)";

// Each test gets a host, an engine and a system of its own, and the library's globals point to
// them while the test lives.
class BridgeTest : public testing::Test {
protected:
    // The members are already built when this body runs, so the globals never point to unfinished
    // objects.
    BridgeTest() {
        oldpack::VIntlManagerRoot::Create(-2);
        oldpack::gHostFormats = oldpack::gEngine = &engine;
        oldpack::gSystem = &system;
        host.GetLanguage().Run(kShow);
    }
    // Runs before the members are destroyed, so the globals are cleared while their targets still
    // exist.
    ~BridgeTest() override {
        oldpack::gSystem = nullptr;
        oldpack::gHostFormats = oldpack::gEngine = nullptr;
        oldpack::VIntlManagerRoot::Shutdown();
    }

    void Run(const std::string& program) { host.GetLanguage().Run(program); }
    std::string Show(const std::string& expression) { return host.GetLanguage().Evaluate("show(" + expression + ")"); }

    // Has to stay before the engine, which is built from the host's start block and is destroyed
    // before it.
    host::StandInHost host;
    oldpack::VEngine engine{host.StartBlock()};
    oldpack::VSystem system;
};

// Index -1 means the value itself; the items of an array count from 1.
inline std::string TextOf(const oldpack::VValue& inValue, int32_t inIndex = -1) {
    oldpack::VText text;
    inValue.GetString(text, nullptr, inIndex);
    return text.ToUTF8();
}
