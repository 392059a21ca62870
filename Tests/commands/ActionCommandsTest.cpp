// Actions, and who may use them.
#include "commands/CommandFixture.h"

using ActionCommandsTest = CommandTest;

// The rows build on each other, as the selection stays the same: 402 sets bit 1, which lasts until
// 401 clears it, while the colour of 9902 stays to the end. Before a style sheet exists 9804
// succeeds without changing anything; afterwards it applies the sheet's size 7. Growing stops at
// 255. Fonts are numbered from 301, so 300 itself is refused with 1016, both for executing and for
// asking the state.
TEST_F(ActionCommandsTest, ActionsFormatTheSelection) {
    Run(R"(
        local fonts = GetFontList()
        InsertText(area, "text")
        SetSelection(area, 0, 4)
        for _, case in ipairs{
            -- action; size, style bits and colour then
            {415, 24, 0, 0}, {420, 25, 0, 0}, {421, 24, 0, 0}, {402, 24, 1, 0}, {9905, 24, 1, 0x0099FF},
            {9906, 24, 1, 0xFF0099}, {9902, 24, 1, 0xFF0000}, {401, 24, 0, 0xFF0000}, {405, 24, 0, 0xFF0000},
            {702, 24, 0, 0xFF0000}, {9804, 24, 0, 0xFF0000}, {201, 24, 1, 0xFF0000},
        } do
            ExecuteAction(area, case[1])
            expectCode(0)
            local _, size, bits, color = GetCharacterStyle(area)
            expect(case[1] .. ": " .. size .. " " .. bits .. " " .. color,
                   case[1] .. ": " .. case[2] .. " " .. case[3] .. " " .. case[4])
        end
        SetCharacterStyle(area, -1, 254, -1, -1)
        for _, case in ipairs{{420, 255}, {420, 255}, {410, 9}, {421, 8}} do
            ExecuteAction(area, case[1])
            expect(select(2, GetCharacterStyle(area)), case[2])
        end

        ExecuteAction(area, 300 + #fonts)
        expect(GetCharacterStyle(area), GetFontNumber(fonts[#fonts]))
        expect(table.concat({GetActionState(area, 300 + #fonts)}, "|"), "1|1|" .. fonts[#fonts])
        CreateStyleSheet(area, 1, "Small", GetFontNumber(fonts[1]), 7, 0, 0)
        ExecuteAction(area, 9804)
        expect(select(2, GetCharacterStyle(area)), 7)

        for _, action in ipairs{0, 99, 300, 9800, 9850, -1} do
            for _, command in ipairs{ExecuteAction, GetActionState} do
                command(area, action)
                expectCode(1016)
            end
        end
    )");
}

// os.tmpname may already create a file, which has to go before mkdir can use the name. The folder
// is removed after the first save, so action 103 fails with 1012.
TEST_F(ActionCommandsTest, AnActionThatFailsSaysSo) {
    Run(R"(
        local folder = os.tmpname()
        os.remove(folder)
        os.execute("mkdir " .. folder)
        SaveDocumentFile(area, folder .. "/letter.qvr", "")
        expectCode(0)
        InsertText(area, "text")
        os.execute("rm -r " .. folder)
        ExecuteAction(area, 103)
        expectCode(1012)
    )");
    // The failure is also shown to the user, once, besides the error code.
    EXPECT_EQ(host.TakeAlerts().size(), 1);
}

// Each case names the action to disable, those that must go with it and those that must stay. 402
// stands alone, while 400 takes 401 to 423 along but not 504. 300 is valid here as the group of
// all fonts, although a single font such as 301 is refused with 1016.
TEST_F(ActionCommandsTest, ActionsAreDisabledAloneAndInGroups) {
    Run(R"(
        local function enabled(action) return select(2, GetActionState(area, action)) end
        expect(table.concat({GetActionState(area, 402)}, "|"), "0|1|Bold")
        for _, case in ipairs{
            {402, {402}, {403, 418}}, {400, {401, 402, 404, 423}, {101, 504}}, {300, {301}, {402}}, {701, {703, 711}, {704}},
        } do
            DisableAction(area, case[1], 1)
            expectCode(0)
            for _, action in ipairs(case[2]) do expect(enabled(action), 0) end
            for _, action in ipairs(case[3]) do expect(enabled(action), 1) end
            DisableAction(area, case[1], 0)
            for _, action in ipairs(case[2]) do expect(enabled(action), 1) end
        end
        DisableAction(area, 415, 1)
        expectCode(0)
        for _, action in ipairs{301, 800, 0, 12345} do
            DisableAction(area, action, 1)
            expectCode(1016)
        end
        DisablePictureCommand(area, 1)
        expect(enabled(701), 0)
        DisablePictureCommand(area, 0)
        expect(enabled(701), 1)
    )");
}

// states() gives one digit for each command, 1 if enabled. The flag 1 of CmdEnableMenuCommand
// leaves 502 at 0, and the flag 0 leaves 501 at 1. Setting 501 does not break through the lock,
// and locks are not counted: one release ends both rounds of the loop. CmdSetLocked takes away
// only 501.
TEST_F(ActionCommandsTest, ALockDisablesWhatIsNotDisabledAlready) {
    Run(R"(
        local function states()
            local found = {}
            for i, command in ipairs{101, 103, 311, 312, 501, 502} do
                found[i] = select(4, CmdGetMenuCommandInfo(area, command))
            end
            return table.concat(found)
        end
        SetViewMode(area, 1, -1, -1)
        CmdEnableMenuCommand(area, 502, 1)
        for _ = 1, 2 do
            LockInterface(area, 1)
            expect(states(), "010000")
            CmdEnableMenuCommand(area, 501, 0)
            expect(states(), "010000")
        end
        LockInterface(area, 0)
        expect(states(), "111110")
        expectCode(0)
        CmdSetLocked(area, 1)
        expect(states(), "111100")
        CmdSetLocked(area, 0)
        expect(states(), "111110")
    )");
}

TEST_F(ActionCommandsTest, TheHostHearsOfActions) {
    xVergoPlugIn& chosen = AddArea("chosen");
    Run(R"(
        function Action(from, action, modifiers)
            expect(from, chosen)
            heard = (heard or "") .. action .. "/" .. modifiers .. " "
            ExecuteAction(chosen, action) -- asks nobody
        end
        function Command(from, command) heard = heard .. "command " .. command end
        SetActionMethod(0, "Action")
        InsertText(chosen, "text")
        SetSelection(chosen, 0, 4)
    )");
    // The action method hears 701 here, not the command's own number.
    chosen.ExecuteCommand(407); // the first action that stands for it
    chosen.ExecuteCommand(502);
    chosen.ExecuteCommand(503);
    chosen.ExecuteCommand(505); // no action
    Run(R"(
        expect(heard, "701/0 402/0 403/0 ")
        expect(select(3, GetCharacterStyle(chosen)), 3)
        expect(CmdGetTextProperty(chosen, 3), 1.0)
        heard = ""
        CmdSetCommandMethod(0, "Command")
    )");
    // The action method comes first and the command method hears 502 as well. Bold is switched off
    // on the way, so the style bits go from 3 to 2.
    chosen.ExecuteCommand(502);
    Run(R"(expect(heard, "402/0 command 502"))");

    // One below the fixture's 16000, which is too little stack to call a method. Command 503 is
    // then dropped rather than carried out unasked: the bits stay 2, and an alert appears.
    freeStack = 15999;
    Run(R"(CmdSetCommandMethod(0, "") heard = "")");
    chosen.ExecuteCommand(503);
    Run(R"(
        expect(heard, "")
        expect(select(3, GetCharacterStyle(chosen)), 2)
    )");
    EXPECT_EQ(host.TakeAlerts().size(), 1);
}
