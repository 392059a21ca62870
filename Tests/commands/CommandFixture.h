// Host programs against the package, in the library of the test program. They have `area`, an empty document, and
// `expect(value, wanted)`.
#pragma once

#include "Host/PlugIn.h"
#include "area/xVergoMain.h"
#include "area/xVergoPlugIn.h"
#include "support/Package.h"
#include "support/Preferences.h"

#include <gtest/gtest.h>

class CommandTest : public testing::Test {
protected:
    CommandTest() {
        host.GetServices().Offer(kQoFreeStack, [this](QoCallExBlock& block) { block.param2 = freeStack; });
        Run(R"(
            area = NewOffscreenArea()
            function expect(value, wanted)
                if value ~= wanted then error(tostring(wanted) .. " expected, got " .. tostring(value), 2) end
            end
            function expectCode(wanted) expect(GetLastError(area), wanted) end
        )");
        Document().GetUndo().Resume(); // as on a form
    }

    void Run(const std::string& inProgram) {
        try {
            host.GetLanguage().Run(inProgram);
        } catch (const host::ProgramError& error) {
            FAIL() << error.what();
        }
    }

    // A global variable of the program holds the reference.
    xVergoPlugIn& AddArea(const std::string& inName) {
        auto area = std::make_unique<xVergoPlugIn>();
        xVergoPlugIn& added = *area;
        Run(inName + " = " + std::to_string(Package().AddArea(std::move(area))));
        return added;
    }

    xVergoMain& Package() { return static_cast<xVergoMain&>(*oldpack::gPackage); }

    // That of `area`.
    xVergoDocument& Document() {
        const auto area = QoAreaRef(std::stoi(host.GetLanguage().Evaluate("area")));
        return dynamic_cast<xVergoPlugIn*>(Package().FindArea(area))->GetDocument();
    }

    int32_t freeStack = 16000;
    Preferences preferences;
    host::StandInHost& host = *host::StandInHost::Current();
    host::PlugIn plugIn{host, EnterPackage};

private:
};
