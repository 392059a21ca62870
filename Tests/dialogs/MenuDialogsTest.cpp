// Menus keep what they promise.
#include "dialogs/DialogFixture.h"

using MenuDialogsTest = DialogTest;

// Goes through the command numbers 1 to 1090 and runs each enabled command whose name ends in
// three dots, with a handler that returns false. A command that opens nothing fails by its number,
// and the text has to be the same after each one. The final count must exceed 30, so the test
// can't pass by finding hardly any commands.
TEST_F(MenuDialogsTest, WhatHasThreeDotsAsks) {
    Run(R"(
        InsertText(area, "Teh text")
        SetSelection(area, 0, 3)
        local bars = 33 -- which the library asks for
        local count = 0
        for command = 1, 1090 do
            local _, _, name, isEnabled = CmdGetMenuCommandInfo(area, command)
            if name:find("%.%.%.$") and isEnabled == 1 and command ~= bars then
                local opened = asked(function() CmdExecuteMenuCommand(area, command) end, function() return false end)
                if not opened then error(command .. " asks nothing") end
                expect(GetTextRange(area, 0, 100), "Teh text")
                count = count + 1
            end
        end
        assert(count > 30, count)
    )");
}

// Option 3 serves as the changed flag: it is set to 0 right before each dialog and must still be 0
// after it. The text has seven characters and the picture adds one at position 3, so 0 to 8
// selects everything and 3 to 4 the picture alone. Commands that are disabled for a selection are
// passed over.
TEST_F(MenuDialogsTest, AcceptedAsTheyStandTheyChangeNothing) {
    Run(R"(
        InsertText(area, "One\rTwo")
        SetSelection(area, 0, 3)
        CmdSetTextProperty(area, 33, 2) -- line spacing, which differs then
        SetSelection(area, 3, 3)
        CmdInsertPicture(area, CmdGetPageImage(area, 1), 0, 0, 0, 0, 0)
        for _, selected in ipairs{{0, 8}, {3, 4}} do
            for _, command in ipairs{105, 106, 724, 751, 752, 753, 754, 755, 756, 757, 801} do
                SetSelection(area, table.unpack(selected))
                CmdSetOption(area, 3, 0, "")
                if select(4, CmdGetMenuCommandInfo(area, command)) == 1 then show(command, function() end) end
                if CmdGetOption(area, 3) ~= 0 then error(command .. " has changed something") end
            end
        end
    )");
}

// The round trip through a file comes first: 104 saves "Dear Ada", the text is overwritten with
// "gone", and 102 must bring the old text back. The handler for 102 gives the path to the file
// dialog and clicks butNo on whatever other form comes up. In the loop at the end, OK starts at
// the opposite of the expected result, 0 before accepting and 1 before cancelling, so a command
// that leaves the variable alone fails. Cancelling must not count as an error either.
TEST_F(MenuDialogsTest, ProgramsChooseFilesAndColours) {
    Run(R"(
        InsertText(area, "Dear Ada")
        SetSelection(area, 0, 4)
        expect(show(613, function(d) expect(d.color, 0) d.color = 0x3366CC end), "Color")
        expect(CmdGetTextProperty(area, 9), 0x3366CC)

        local path = os.tmpname() .. ".qvr"
        CmdSetOption(area, 7, 1, "To Dr. Wren")
        expect(show(104, function(d)
            assert(d.saving and #d.types > 3)
            expect(d.name, "To Dr. Wren")
            d.path = path
        end), "File")
        SetSelection(area, 0, 8)
        InsertText(area, "gone")
        host.answer(function(d) if d.form == "File" then d.path = path else d:click("butNo") end end)
        CmdExecuteMenuCommand(area, 102)
        expect(GetTextRange(area, 0, 100), "Dear Ada")
        os.remove(path)

        for _, command in ipairs{102, 104, 613} do
            for _, accepts in ipairs{true, false} do
                variables.OK = accepts and 0 or 1
                show(command, function(d)
                    if d.form == "File" then d.path = path end
                    return accepts
                end)
                expect(GetLastError(area), 0)
                expect(variables.OK, accepts and 1 or 0)
            end
        end
        os.remove(path)
    )");
}

// Command 110 is disabled in the plain area and enabled in one that is bound to a blob field of a
// table.
TEST_F(MenuDialogsTest, TemplatesAreForAreasOfTables) {
    Run(R"(
        expect(select(4, CmdGetMenuCommandInfo(area, 110)), 0)
        host.table("Letters", {"Letter_ blob"}):add{}
        local bound = host.form{areas={letter={0, 0, 600, 400}}, fields={letter="Letters.Letter"}}
        expect(select(4, CmdGetMenuCommandInfo(bound.letter, 110)), 1)
    )");
}
