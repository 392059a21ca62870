// Menus keep what they promise.
#include "Platform/desktop/scripted/ScriptedDesktop.h"
#include "dialogs/DialogFixture.h"

using MenuDialogsTest = DialogTest;

TEST_F(MenuDialogsTest, WhatHasThreeDotsAsks) {
    dynamic_cast<platform::ScriptedDesktop&>(platform::Desktop::Current()).AnswerColors([this](uint32_t) {
        Run("asksForColor = true");
        return std::nullopt;
    });
    Run(R"(
        InsertText(area, "Teh text")
        SetSelection(area, 0, 3)
        local files, bars = {[102] = true, [104] = true}, 33 -- which the desktop and the library ask for
        local count = 0
        for command = 1, 1090 do
            local _, _, name, isEnabled = CmdGetMenuCommandInfo(area, command)
            if name:find("%.%.%.$") and isEnabled == 1 and not files[command] and command ~= bars then
                asksForColor = false
                local opened = asked(function() CmdExecuteMenuCommand(area, command) end, function() return false end)
                if not opened and not asksForColor then error(command .. " asks nothing") end
                expect(GetTextRange(area, 0, 100), "Teh text")
                count = count + 1
            end
        end
        assert(count > 30, count)
    )");
}

TEST_F(MenuDialogsTest, TemplatesAreForAreasOfTables) {
    Run(R"(
        expect(select(4, CmdGetMenuCommandInfo(area, 110)), 0)
        host.table("Letters", {"Letter_ blob"}):add{}
        local bound = host.form{areas={letter={0, 0, 600, 400}}, fields={letter="Letters.Letter"}}
        expect(select(4, CmdGetMenuCommandInfo(bound.letter, 110)), 1)
    )");
}
