// Numbered properties of text, documents and style sheets, and tab stops.
#include "commands/CommandFixture.h"

using PropertyCommandsTest = CommandTest;

TEST_F(PropertyCommandsTest, OfTheSelectedText) {
    // A refused value leaves the old one: 256 for property 8 gives 1076 and 30 stays, which itself
    // came from 30.9 by dropping the fraction. Not-a-number is refused like a value out of range.
    // Property 64 can be read but not set, hence its exception when the code is checked after
    // reading. Property 0 differs between the first three characters and the rest, while 35 holds
    // for the whole paragraph and so is uniform.
    Run(R"(
        CmdSetDocumentProperty(area, 21, 2)
        InsertText(area, "one two")
        SetSelection(area, 0, 3)
        for _, case in ipairs{
            -- property, value; code, what it is then
            {0, 1, 0, 1}, {4, 5, 1076, 0}, {8, 30.9, 0, 30}, {8, 256, 1076, 30}, {9, 0xFF8000, 0, 0xFF8000}, {10, -1, 0, -1},
            {15, 9, 1076, 1}, {31, 1, 1075, 0}, {33, 1.5, 0, 1.5}, {35, 20, 0, 20}, {35, 100000, 1076, 20},
            {63, 0, 1075, 0}, {64, 0, 1075, 0}, {65, 0, 1075, 0}, {-1, 0, 1075, 0}, {0, 0/0, 1076, 1}, {35, 0/0, 1076, 20},
        } do
            local property = case[1]
            CmdSetTextProperty(area, property, case[2])
            expectCode(case[3])
            local value, uniform = CmdGetTextProperty(area, property)
            expect(value, case[4] + 0.0)
            expectCode(case[3] == 1075 and property ~= 64 and 1075 or 0)
        end
        SetSelection(area, 0, 7)
        expect(select(2, CmdGetTextProperty(area, 0)), 0)
        expect(select(2, CmdGetTextProperty(area, 35)), 1)
    )");
}

TEST_F(PropertyCommandsTest, FontsMustBeInstalled) {
    // Takes the first listed font that isn't the current one, so at least two must be installed. A
    // font that isn't there is refused for text and style sheets alike and the old one stays. A
    // style sheet may also have no font, which is how a new one starts and what it can be set back
    // to.
    Run(R"(
        InsertText(area, "one two")
        SetSelection(area, 0, 3)
        local old, uniform = CmdGetTextFont(area)
        expect(uniform, 1)
        CmdSetTextFont(area, "No Such Font")
        expectCode(1077)
        expect(CmdGetTextFont(area), old)
        for _, font in ipairs(GetFontList()) do
            if font ~= old then new = font break end
        end
        CmdSetTextFont(area, new)
        expectCode(0)
        expect(CmdGetTextFont(area), new)
        SetSelection(area, 0, 7)
        expect(select(2, CmdGetTextFont(area)), 0)

        local index = CmdCreateStyleSheet(area, "Sheet", 1, "")
        expect(CmdGetStyleSheetFont(area, index), "")
        CmdSetStyleSheetFont(area, index, "No Such Font")
        expectCode(1077)
        for _, font in ipairs{new, ""} do
            CmdSetStyleSheetFont(area, index, font)
            expectCode(0)
            expect(CmdGetStyleSheetFont(area, index), font)
        end
    )");
    // The font the text began with and the one it was given: refused names never got into the
    // document's list.
    EXPECT_EQ(Document().GetFonts().CountFonts(), 2);
}

TEST_F(PropertyCommandsTest, OfTheDocument) {
    // A number that can't be set gives 1079, a value out of range 1080, and the old value stays,
    // as 100 does after -5. The code is always that of the latest call, so the good reading in the
    // last round clears the 1080 before it.
    Run(R"(
        for _, case in ipairs{
            {21, 2, 0, 2}, {31, 100, 0, 100}, {31, -5, 1080, 100}, {24, 11, 1080, 1}, {39, 5, 1079, nil}, {60, 1, 1079, 0},
            {-1, 1, 1079, 0}, {0, 1e300, 1080, 1},
        } do
            CmdSetDocumentProperty(area, case[1], case[2])
            expectCode(case[3])
            if case[4] then expect(CmdGetDocumentProperty(area, case[1]), case[4] + 0.0) end
        end
        expectCode(0)
        CmdGetDocumentProperty(area, 60)
        expectCode(1079)
    )");
}

TEST_F(PropertyCommandsTest, TabStops) {
    // The rows build on each other. Tab stops are kept in order of position, so their numbers
    // change: moving number 1 from 20 to 60 makes it number 2. Adding at a taken position replaces
    // the stop there, kind 0 becomes 1 when adding, and in CmdSetTab a position of -1 or a kind of
    // 0 keeps what was set. One stop is left at 60; 255 more, at 61 to 315, fill all 256 places,
    // and the next gives 1066.
    Run(R"(
        CmdSetDocumentProperty(area, 21, 2)
        width = CmdGetDocumentProperty(area, 59)
        function tabs()
            local all = {}
            for i = 1, math.tointeger(CmdGetTextProperty(area, 64)) do
                local position, kind, leader = CmdGetTab(area, i)
                all[i] = math.tointeger(position) .. ":" .. kind .. leader
            end
            return table.concat(all, " ")
        end
        for _, case in ipairs{
            {CmdAddTab, {50, 0, "."}, 0, "50:1."}, {CmdAddTab, {20, 3, " "}, 0, "20:3 50:1."},
            {CmdAddTab, {20, 4, "é"}, 0, "20:4 50:1."}, {CmdAddTab, {-1, 9, ""}, 1067}, {CmdAddTab, {width + 1, 1, ""}, 1067},
            {CmdAddTab, {30, 6, ""}, 1068}, {CmdAddTab, {30, -1, ""}, 1068},
            {CmdSetTab, {1, -1, 2, "-"}, 0, "20:2- 50:1."}, {CmdSetTab, {1, 60, 0, ""}, 0, "50:1. 60:2"},
            {CmdSetTab, {2, 70, 7, ""}, 1068}, {CmdSetTab, {2, 1e9, 1, ""}, 1067}, {CmdSetTab, {0, 1, 1, ""}, 1084},
            {CmdSetTab, {3, 1, 1, ""}, 1084}, {CmdDeleteTab, {3}, 1084}, {CmdDeleteTab, {1}, 0, "60:2"},
        } do
            local before = tabs()
            case[1](area, table.unpack(case[2]))
            expectCode(case[3])
            expect(tabs(), case[4] or before)
        end
        expect(table.concat({CmdGetTab(area, 2)}, " "), "0.0 0 ")
        expectCode(1084)

        for i = 1, 255 do CmdAddTab(area, i + 60, 1, "") end
        CmdAddTab(area, 10, 1, "")
        expectCode(1066)
    )");
    // Takes back the last stop that was accepted, from 256 to 255; the refused one at 10 left no
    // step to undo.
    Document().GetUndo().Undo();
    Run("expect(CmdGetTextProperty(area, 64), 255.0)");
}

TEST_F(PropertyCommandsTest, TabStopsOfStyleSheets) {
    // Here tabs() reads on until 1084 says there are no more, without relying on a count; property
    // 64 is compared with it only at the end. Unlike in the text, setting number 1 to 70 leaves
    // the stop at 50 and gives a second one, which is why number 3 is the first that doesn't
    // exist. A stop at the full width is already refused, and an unknown sheet gives 1038.
    Run(R"(
        CmdSetDocumentProperty(area, 21, 2)
        local width = CmdGetDocumentProperty(area, 59)
        local sheet = CmdCreateStyleSheet(area, "Sheet", 1, "")
        local function tabs()
            local all, i = {}, 1
            while true do
                local position, kind, leader = CmdGetStyleSheetTab(area, sheet, i)
                if GetLastError(area) == 1084 then return table.concat(all, " ") end
                all[i], i = math.tointeger(position) .. ":" .. kind .. leader, i + 1
            end
        end
        expect(tabs(), "")
        for _, case in ipairs{
            {CmdAddStyleSheetTab, {sheet, 50, 0, "."}, 0, "50:1."}, {CmdAddStyleSheetTab, {sheet, 60, 9, ""}, 1068},
            {CmdAddStyleSheetTab, {sheet, 1e9, 1, ""}, 1067}, {CmdAddStyleSheetTab, {99, 50, 1, ""}, 1038},
            {CmdSetStyleSheetTab, {sheet, 1, 70, 2, ""}, 0, "50:1. 70:2"}, {CmdSetStyleSheetTab, {sheet, 3, 70, 2, ""}, 1084},
            {CmdSetStyleSheetTab, {sheet, 1, width, 2, ""}, 1067}, {CmdSetStyleSheetTab, {sheet, 1, 5, 6, ""}, 1068},
            {CmdSetStyleSheetTab, {0, 1, 5, 1, ""}, 1038}, {CmdDeleteStyleSheetTab, {sheet, 0}, 1084},
            {CmdDeleteStyleSheetTab, {99, 1}, 1038}, {CmdDeleteStyleSheetTab, {sheet, 1}, 0, "70:2"},
        } do
            local before = tabs()
            case[1](area, table.unpack(case[2]))
            expectCode(case[3])
            expect(tabs(), case[4] or before)
        end
        expect(CmdGetStyleSheetProperty(area, sheet, 64), 1.0)
        CmdGetStyleSheetTab(area, 99, 1)
        expectCode(1038)
    )");
}

TEST_F(PropertyCommandsTest, StyleSheetsAreListedMadeAndDeleted) {
    // In CmdSetStyleSheetInfo an empty name and -1 keep what was there, but the shortcut is always
    // taken over, so an empty one removes it. Only the first character of a shortcut counts:
    // "Bold" becomes "B". Names are compared without regard to case, yet a sheet may take its own
    // name in other letters. That is why "louder" is left out of the renaming: it would be
    // accepted. Sheet 1 can't be deleted, and it is the one left at the end.
    Run(R"(
        local function info(index) return table.concat({CmdGetStyleSheetInfo(area, index)}, "|") end
        expect(info(0), "|0|0|")
        expectCode(1038)
        expect(CmdCreateStyleSheet(area, "", 1, ""), -1)
        expectCode(1038)
        local sheet = CmdCreateStyleSheet(area, "Loud", 0, "Bold")
        expectCode(0)
        expect(info(sheet), "Loud|0|0|B")
        CmdSetStyleSheetInfo(area, sheet, "", -1, "")
        expectCode(0)
        expect(info(sheet), "Loud|0|0|")
        CmdSetStyleSheetInfo(area, sheet, "Louder", 1, "x")
        expect(info(sheet), "Louder|1|0|x")
        CmdSetStyleSheetInfo(area, sheet, "LOUDER", 1, "x") -- its own name
        expectCode(0)
        for _, name in ipairs{"  ", "louder", "Normal"} do -- people know them by their names
            expect(CmdCreateStyleSheet(area, name, 1, ""), -1)
            expectCode(1038)
            CreateStyleSheet(area, 1, name, 1, 12, 0, 0)
            expectCode(1038)
            if name ~= "louder" then
                CmdSetStyleSheetInfo(area, sheet, name, 1, "")
                expectCode(1038)
                ModifyStyleSheet(area, 1, name, 1, 12, 0, 0)
                expectCode(1038)
            end
        end
        expect(info(sheet), "LOUDER|1|0|x")
        CmdSetStyleSheetInfo(area, 99, "", 1, "")
        expectCode(1038)

        CmdDeleteStyleSheet(area, 1)
        expectCode(1094)
        CmdDeleteStyleSheet(area, sheet)
        expectCode(0)
        CmdDeleteStyleSheet(area, sheet)
        expectCode(1038)
        expect(CmdCount(area, 12), 1)
    )");
}

TEST_F(PropertyCommandsTest, TextFollowsItsStyleSheetWhenItIsGivenAgain) {
    // With only a caret in "one" the sheet is applied to the whole paragraph and the caret stays.
    // Changing the sheet from 40 to 50 doesn't touch text that has it until it is applied again.
    // Deleting it leaves the text at 50 but puts it under sheet 1. Position 5 is in "two", which
    // never had the sheet, so its size must still be below 40.
    Run(R"(
        InsertText(area, "one\rtwo")
        local sheet = CmdCreateStyleSheet(area, "Large", 1, "")
        for _, case in ipairs{
            -- property, value, defined; code, then value and defined
            {8, 40, 1, 0, 40, 1}, {8, 999, 1, 1076, 40, 1}, {20, 1, 1, 1075, 0, 0}, {14, 0, 0, 1075, 0, 0}, {99, 0, 0, 1075, 0, 0},
            {0, 1, 1, 0, 1, 1}, {0, 0, 0, 1038, 1, 0},
        } do
            CmdSetStyleSheetProperty(area, sheet, case[1], case[2], case[3])
            expectCode(case[4])
            local value, defined = CmdGetStyleSheetProperty(area, sheet, case[1])
            expect(value, case[5] + 0.0)
            expect(defined, case[6])
        end
        SetSelection(area, 1, 1)
        CmdApplyStyleSheet(area, 99)
        expectCode(1078)
        CmdApplyStyleSheet(area, sheet)
        expectCode(0)
        expect(table.concat({GetSelection(area)}, " "), "1 1")
        expect(CmdGetTextProperty(area, 8), 40.0)
        expect(CmdGetTextProperty(area, 15), sheet + 0.0)

        CmdSetStyleSheetProperty(area, sheet, 8, 50, 1)
        expect(CmdGetTextProperty(area, 8), 40.0)
        CmdReapplyStyleSheet(area, 99)
        expectCode(1038)
        CmdReapplyStyleSheet(area, sheet)
        expectCode(0)
        expect(CmdGetTextProperty(area, 8), 50.0)
        CmdDeleteStyleSheet(area, sheet)
        expect(CmdGetTextProperty(area, 8), 50.0)
        expect(CmdGetTextProperty(area, 15), 1.0)
        SetSelection(area, 5, 5)
        assert(CmdGetTextProperty(area, 8) < 40)
    )");
}
