// Menu and tool bar commands, and the host's methods that take them over.
#include "Host/Forms.h"
#include "commands/CommandFixture.h"
#include "commands/xVergoCommandResults.h"

using MenuCommandsTest = CommandTest;

// The rows run in order on one selection, each building on the last, so they can't be reordered.
// Command 502 switches property 0 to 1 and, run again, back to 0. Choices share a property: once
// 507 has set property 5 to 2, the mark of 506 is 0. A menu's own command answers with the chosen
// item, as 520 gives 524 when property 4 is 3.
TEST_F(MenuCommandsTest, FormatsOfTheSelectionAreSwitchedAndChosen) {
    // A mark of 2 stands for a mixed selection: only characters 0 to 3 got 502, so widening to 0
    // to 7 gives 2 until 501 evens them out. At the end one paragraph has 1012 and the other 1021,
    // and selecting 0 to 9 reaches into both.
    Run(R"(
        InsertText(area, "one two")
        SetSelection(area, 0, 3)
        for _, case in ipairs{
            -- command; property, its value then; the mark of a command then
            {502, 0, 1, 502, 1}, {502, 0, 0, 502, 0}, {506, 5, 1, 506, 1}, {507, 5, 2, 506, 0}, {507, 5, 0, 507, 0},
            {524, 4, 3, 520, 524}, {530, 4, 1, 530, 1}, {530, 4, 0, 520, 521}, {522, 4, 1, 520, 522}, {522, 4, 0, 520, 521}, {603, 9, 0xFF0000, 601, 603}, {628, 10, -1, 615, 628},
            {713, 32, 2, 710, 713}, {722, 33, 1.5, 720, 722}, {1012, 34, 108, 1020, 1024}, {1012, 34, 108, 1012, 1},
            {1022, 34, 110, 1012, 1}, {1005, 41, 1, 1005, 1},
        } do
            CmdExecuteMenuCommand(area, case[1])
            expectCode(0)
            expect(CmdGetTextProperty(area, case[2]), case[3] + 0.0)
            expect(CmdGetMenuCommandInfo(area, case[4]), case[5])
        end
        CmdExecuteMenuCommand(area, 502)
        SetSelection(area, 0, 7)
        expect(CmdGetMenuCommandInfo(area, 502), 2)
        expect(CmdGetMenuCommandInfo(area, 501), 2)
        CmdExecuteMenuCommand(area, 501)
        expect(CmdGetMenuCommandInfo(area, 501), 1)
        InsertText(area, "plain\rwith a bullet")
        CmdExecuteMenuCommand(area, 1012)
        SetSelection(area, 0, 0)
        CmdExecuteMenuCommand(area, 1021)
        SetSelection(area, 0, 9)
        expect(CmdGetMenuCommandInfo(area, 1012), 2)
    )");
}

// An area without a window has its commands from then on.
TEST_F(MenuCommandsTest, StayAsTheyWereSetBeforeSomebodyLooks) {
    // The command is disabled before anything asks for its state, so the setting has to outlast
    // the first look. An argument of 1 disables, which the fourth result tells as 0; 104 was left
    // alone and still gives 1.
    Run(R"(
        CmdEnableMenuCommand(area, 108, 1)
        expect(select(4, CmdGetMenuCommandInfo(area, 108)), 0)
        expect(select(4, CmdGetMenuCommandInfo(area, 104)), 1)
    )");
}

TEST_F(MenuCommandsTest, TextIsChangedUndoneAndSearched) {
    // Command 7 selects everything, which 222 and 6 need to work on. The three counts are weighted
    // by 100, 10 and 1, so 111 means one of each. Numbers below, between and above the known
    // commands end in 1092 instead of being passed over.
    Run(R"(
        local function run(command) CmdExecuteMenuCommand(area, command) expectCode(0) end
        InsertText(area, "one two")
        run(7)
        run(222)
        expect(GetSelectedText(area), "ONE TWO")
        run(1)
        expect(GetTextRange(area, 0, 99), "one two")
        run(2)
        run(7)
        run(6)
        expect(GetTextRange(area, 0, 99), "")
        run(404) run(405) run(406) run(415) run(411) run(412)
        expect(CmdCount(area, 5) * 100 + CmdCount(area, 6) * 10 + CmdCount(area, 9), 111)
        run(209) run(211) run(212) -- for nothing
        run(49) run(11)
        run(322)
        expect(CmdGetCurrentArea(area), 1)
        run(321)
        expect(CmdGetCurrentArea(area), 0)
        run(101)
        expect(CmdCount(area, 0), 0)
        for _, command in ipairs{-1, 0, 12, 1091, 2147483647} do
            CmdExecuteMenuCommand(area, command)
            expectCode(1092)
        end
    )");
}

TEST_F(MenuCommandsTest, CheckingADocumentMendsItsText) {
    Run("InsertText(area, 'text')");
    xVergoEngine& text = Document().GetEngine();
    std::u16string wrong;
    AppendProperty(wrong, PROP_ALIGNMENT, 7);
    // Goes straight to the engine, replacing nothing at position 0, so the value 7 gets into the
    // text without a command that could refuse it.
    text.ReplaceData(0, 0, wrong);
    // The first check answers 1097 because it had something to mend: property 32 reads 0
    // afterwards, while the text and the selected "e" stay. The second finds nothing left and
    // answers 0.
    Run(R"(
        SetSelection(area, 1, 2)
        CmdExecuteMenuCommand(area, 49)
        expectCode(1097)
        expect(GetTextRange(area, 0, 9), "text")
        expect(GetSelectedText(area), "e")
        expect(CmdGetTextProperty(area, 32), 0.0)
        CmdExecuteMenuCommand(area, 49)
        expectCode(0)
    )");
    // A program learns of the mending by the code alone. This must be looked at before the next
    // command, so that the one alert counted below is that command's.
    EXPECT_TRUE(host.TakeAlerts().empty());
    AddArea("shown").ExecuteCommand(49); // a person is told
    EXPECT_EQ(host.TakeAlerts().size(), 1);
}

TEST_F(MenuCommandsTest, WhatIsShownFollowsAndCanBeDisabled) {
    // Each command is paired with the document property it flips, which is 0 or 1, so 1 - before
    // is the other state, and mark and property must agree before and after. Command 303 comes
    // first because 312 can't be used after 302, as its fourth result of 0 shows. Enabling or
    // disabling numbers that aren't commands, such as -5 and 2000, is passed over without an
    // error.
    Run(R"(
        local function info(command) return table.concat({CmdGetMenuCommandInfo(area, command)}, "|") end
        CmdExecuteMenuCommand(area, 303)
        for _, case in ipairs{{311, 2}, {312, 4}, {314, 16}, {315, 6}, {316, 15}, {317, 3}, {318, 7}, {319, 8}} do
            local before = CmdGetDocumentProperty(area, case[2])
            expect(CmdGetMenuCommandInfo(area, case[1]), math.tointeger(before))
            CmdExecuteMenuCommand(area, case[1])
            expect(CmdGetDocumentProperty(area, case[2]), 1 - before)
            expect(CmdGetMenuCommandInfo(area, case[1]), math.tointeger(1 - before))
        end
        for bar = 331, 338 do -- which an area without a window doesn't have
            CmdExecuteMenuCommand(area, bar)
            expectCode(0)
        end
        expect(info(302), "0|0|Normal|1")
        CmdExecuteMenuCommand(area, 302)
        expect(info(302), "1|1|Normal|1")
        expect(info(312), "0|0|Header|0")
        CmdExecuteMenuCommand(area, 303)

        expect(info(702), "0||Paste Ruler|0")
        CmdExecuteMenuCommand(area, 701)
        expect(info(702), "0||Paste Ruler|1")

        CmdEnableMenuCommand(area, 312, 1)
        expect(select(4, CmdGetMenuCommandInfo(area, 312)), 0)
        CmdEnableMenuCommand(area, 312, 0)
        expect(select(4, CmdGetMenuCommandInfo(area, 312)), 1)
        CmdEnableMenuCommand(area, -5, 1)
        CmdEnableMenuCommand(area, 2000, 1)
        expectCode(0)
        expect(info(2000), "0|||0")
    )");
}

TEST_F(MenuCommandsTest, MethodsOfTheHostDoWhatTheUserChose) {
    xVergoPlugIn& chosen = AddArea("chosen");
    // Area 0 sets the method for areas that have none of their own. CmdExecuteMenuCommand inside
    // Own runs the command directly; if it asked the method again, Own would call itself without
    // end.
    Run(R"(
        InsertText(chosen, "text")
        SetSelection(chosen, 0, 4)
        function Own(from, command)
            asked = command
            assert(from == chosen)
            CmdExecuteMenuCommand(chosen, command) -- asks nobody
        end
        function All() asked = "all" end
        CmdSetCommandMethod(0, "All")
    )");
    // The method counts as having handled the command: the result is kDone, though All formats
    // nothing and property 0 stays 0.
    EXPECT_EQ(chosen.ExecuteCommand(502), kDone);
    Run(R"(
        expect(asked, "all")
        expect(CmdGetTextProperty(chosen, 0), 0.0)
        CmdSetCommandMethod(chosen, "Own")
    )");
    // The area's own method now goes before the common one, so asked holds 502 and not "all", and
    // Own itself carries the command out.
    chosen.ExecuteCommand(502);
    Run(R"(
        expect(asked, 502)
        expect(CmdGetTextProperty(chosen, 0), 1.0)
    )");
    // Both runs go through Own, yet still act as the user's: the first 1012 puts the bullet on,
    // the second takes it off.
    for (int32_t time = 0; time < 2; time++) chosen.ExecuteCommand(1012);
    Run(R"(
        expect(CmdGetTextProperty(chosen, 34), 0.0) -- for a program, the second time would change nothing
        CmdSetCommandMethod(0, "")
        CmdSetCommandMethod(chosen, "")
    )");
    // No method is left to ask, so the command acts by itself and switches property 0 from 1 back
    // to 0.
    chosen.ExecuteCommand(502);
    Run("expect(CmdGetTextProperty(chosen, 0), 0.0)");
}

TEST_F(MenuCommandsTest, AMethodMayDeleteItsArea) {
    // Command 803 calls the method of event 9 while it is still running, and that method deletes
    // the area under it. The command must come back without touching the area again, and the
    // program gets 1022.
    Run(R"(
        function Delete(from) DeleteOffscreenArea(from) end
        SetEventMethod(area, 9, "Delete")
        InsertText(area, "text")
        CmdExecuteMenuCommand(area, 803)
        expectCode(1022)
    )");
}

TEST_F(MenuCommandsTest, EditCommandsAreToldAsTheyAre) {
    host::Forms forms{host, plugIn};
    // Each digit is the fourth result of commands 1 to 7. "0000100" is an empty area with only
    // pasting possible; typing adds 1 and 7, and a selection adds 3, 4 and 6. Cutting the "x" both
    // fills the clipboard and empties the first area, so that the area without a window and the
    // one on the form start alike.
    Run(R"(
        function states(area)
            local found = ""
            for command = 1, 7 do found = found .. select(4, CmdGetMenuCommandInfo(area, command)) end
            return found
        end
        InsertText(area, "x")
        SetSelection(area, 0, 1)
        CmdExecuteMenuCommand(area, 3) -- something to paste
        CmdSetOption(area, 2, 0, "")
        CmdSetOption(area, 2, 1, "") -- nothing to undo
        form = host.form{areas={letter={0, 0, 600, 400}}}
        for _, each in ipairs{area, form.letter} do
            expect(states(each), "0000100")
            InsertText(each, "text")
            expect(states(each), "1000101")
            SetSelection(each, 0, 4)
            CmdExecuteMenuCommand(each, 4)
            expect(states(each), "1011111")
            CmdExecuteMenuCommand(each, 1)
            expect(states(each):sub(1, 2), "01")
            expect(select(3, CmdGetMenuCommandInfo(each, 2)), "Redo Insertion")
        end
    )");
}
