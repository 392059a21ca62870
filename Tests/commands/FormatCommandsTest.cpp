// The look of text and paragraphs, and style sheets.
#include "commands/CommandFixture.h"
#include "document/xVergoEditing.h"

using namespace oldpack;

using FormatCommandsTest = CommandTest;

// Bits add up: 37 is 1 + 4 + 32. Sizes 0 and 255 and the value -1 leave things as they are, which
// is why the size stays 24 throughout. ChangeStyleBits first takes what to clear, then what to
// set: 18 without 2 and with 1 is 17. Bits 32 and 64 exclude each other, so setting 64 on 49 gives
// 81, and clearing 32 removes 64 as well, back to 17. Each case builds on the one before. Where a
// selection is mixed, -1 is returned.
TEST_F(FormatCommandsTest, CharacterStyles) {
    Run(R"(
        local font = GetFontNumber(GetFontList()[1])
        InsertText(area, "plain styled")
        SetSelection(area, 6, 12)
        SetCharacterStyle(area, font, 24, 37, 0xFF8000) -- bold, underlined, superscript
        expectCode(0)
        expect(table.concat({GetCharacterStyle(area)}, " "), font .. " 24 37 " .. 0xFF8000)

        for _, case in ipairs{
            {"SetCharacterStyle", {-1, 0, -1, -1}, 37}, {"SetCharacterStyle", {-1, 255, 32, -1}, 32},
            {"SetCharacterStyle", {-1, 0, 18, -1}, 18}, {"ChangeStyleBits", {2, 1}, 17},
            {"ChangeStyleBits", {0, 32}, 49}, {"ChangeStyleBits", {0, 64}, 81}, {"ChangeStyleBits", {32, 0}, 17},
        } do
            _G[case[1]](area, table.unpack(case[2]))
            expectCode(0)
            local _, size, bits = GetCharacterStyle(area)
            expect(size, 24)
            expect(bits, case[3])
        end

        SetSelection(area, 0, 12)
        local font, size, bits, color = GetCharacterStyle(area)
        expect(size, -1)
        expect(bits, -1)
        expect(color, -1)
    )");
}

// Size, bits and color change in one call, so one undo brings all of them back, and the next one
// already takes away the text.
TEST_F(FormatCommandsTest, StylesAreOneStepToUndo) {
    Run(R"(
        InsertText(area, "text")
        SetSelection(area, 0, 4)
        before = table.concat({GetCharacterStyle(area)}, " ")
        SetCharacterStyle(area, -1, 36, 3, 255)
    )");
    Document().GetUndo().Undo();
    Run(R"(expect(table.concat({GetCharacterStyle(area)}, " "), before))");
    Document().GetUndo().Undo();
    Run(R"(expect(GetTextRange(area, 0, 9), ""))");
}

TEST_F(FormatCommandsTest, Indents) {
    // Paper of 500 less two margins of 50 leaves 400, the right indent that a new paragraph
    // reports.
    Document().ChangeParams([](auto& p) { p.leftMargin = p.rightMargin = 50, p.paperRect.width = 500; });
    Document().UpdateMeasuring();
    // Indents are given as left, first line and right, and negative values keep what is there. The
    // first line keeps its distance from the left indent: from 100 and 120, a new left of 10 gives
    // 30. At least 50 must remain up to the right, so with 390 the value 340 is accepted and 341
    // is not. After 20, 0, 400 a left of 10 would put the first line at -10, which gives 1004.
    // Refused values change nothing, or the later cases would not add up.
    Run(R"(
        InsertText(area, "text\rmore")
        expect(table.concat({GetIndents(area)}, " "), "0 0 400")
        for _, case in ipairs{
            {100, 80, 390, 0, "100 80 390"}, {-1, -1, -1, 0, "100 80 390"}, {-1, 120, -1, 0, "100 120 390"},
            {341, -1, -1, 1003}, {10, -5, -1, 0, "10 30 390"}, {340, 340, -1, 0, "340 340 390"},
            {0, 341, -1, 1005}, {0, 0, 49, 1003},
        } do
            SetIndents(area, case[1], case[2], case[3])
            expectCode(case[4])
            if case[5] then expect(table.concat({GetIndents(area)}, " "), case[5]) end
        end
        SetIndents(area, 20, 0, 400)
        SetIndents(area, 10, -1, -1)
        expectCode(1004)
        SetSelection(area, 0, 9) -- both paragraphs: the first one counts
        expect(table.concat({GetIndents(area)}, " "), "0 0 400")
    )");
}

// Line spacing goes from 0 to 17 and alignment from 0 to 3. The values just outside give 1055 and
// leave the last good pair in place.
TEST_F(FormatCommandsTest, SpacingAndAlignment) {
    Run(R"(
        InsertText(area, "text")
        for _, case in ipairs{{0, 0}, {17, 3}} do
            SetLineSpacing(area, case[1])
            SetAlignment(area, case[2])
            expect(table.concat({GetParagraphFormat(area)}, " "), table.concat(case, " "))
        end
        for _, case in ipairs{{SetLineSpacing, 18}, {SetLineSpacing, -1}, {SetAlignment, 4}, {SetAlignment, -1}} do
            case[1](area, case[2])
            expectCode(1055)
        end
        expect(table.concat({GetParagraphFormat(area)}, " "), "17 3")
    )");
}

// ChangeTab takes the old position, the new one, the leader and the kind, while tabs() prints
// position, kind and leader. An old position of -1 adds a tab, and so does one where no tab
// stands, like 7; a new position of -1 removes the old tab. Tabs come back in order of position.
// Two tabs and nine more would be eleven, but ten is the most a paragraph has: the count stops
// there without an error, and 90 is still the last.
TEST_F(FormatCommandsTest, TabStops) {
    Run(R"(
        local function tabs()
            local positions, kinds, leaders = table.unpack(GetTabs(area))
            local found = {}
            for i = 1, positions[0] do
                found[i] = ("%d/%d/%d"):format(positions[i], kinds[i], leaders[i])
            end
            return table.concat(found, " ")
        end
        expect(tabs(), "")
        for _, case in ipairs{
            {-1, 100, 0, 0, "100/0/0"}, {-1, 50, 1, 2, "50/2/1 100/0/0"}, {100, 80, 42, 3, "50/2/1 80/3/42"},
            {7, 90, 3, 1, "50/2/1 80/3/42 90/1/3"}, {50, -1, 0, 0, "80/3/42 90/1/3"},
        } do
            ChangeTab(area, table.unpack(case, 1, 4))
            expectCode(0)
            expect(tabs(), case[5])
        end
        for _, case in ipairs{{-1, -1, 0, 0}, {-1, 32000, 0, 0}, {32000, 10, 0, 0}, {-1, 10, 0, 4}, {-1, 10, 0, -1}} do
            ChangeTab(area, table.unpack(case))
            expectCode(1006)
        end
        for i = 1, 9 do ChangeTab(area, -1, i, 0, 0) end
        expectCode(0)
        expect(GetTabs(area)[1][0], 10)
        expect(GetTabs(area)[1][10], 90)
    )");
}

// The language always gives a grid of the right size.
TEST_F(FormatCommandsTest, TabStopsNeedTheirGrid) {
    constexpr int32_t getTabs = 17;
    auto area = QoAreaRef(std::stoi(host.GetLanguage().Evaluate("area")));
    std::array<HostValue, 4> rows;
    // One column fewer and one more than the ten that tab stops need.
    for (const int32_t columns : {9, 11}) {
        // Element 0 comes on top of the size, and elements take two bytes, hence columns + 1 times
        // 2. For the same reason there are four rows in a grid of size 3.
        for (HostValue& row : rows)
            row = {.type = kHostIntegerArray, .handle = platform::NewHandle(size_t(columns + 1) * 2), .size = columns};
        // The grid's handle gets a copy of the row values, which point to the rows' own handles.
        // Rows and grid are therefore disposed of separately, and only after the call.
        HostValue grid{.type = kHostArrays, .handle = platform::NewHandle(rows.data(), sizeof rows), .size = 3};
        void* const parameters[] = {&area, &grid};
        // Goes past the language straight to the command, since a script cannot pass such a grid.
        gPackage->Dispatch(getTabs, const_cast<void**>(parameters), nullptr);
        Run("expectCode(1007)");
        for (const HostValue& row : rows) platform::DisposeHandle(row.handle);
        platform::DisposeHandle(grid.handle);
    }
}

// The number says where a sheet goes. Creating at 1 twice leaves "First" at 1 and puts "Second" at
// 2, while 0 and a number that leaves a gap, such as 4 after two sheets, give 1038. Deleting 0 has
// a code of its own, 1094, unlike -1 and 3, which name no sheet at all.
TEST_F(FormatCommandsTest, StyleSheets) {
    Run(R"(
        expect(CountStyleSheets(area), 0)
        local font = GetFontNumber(GetFontList()[1])
        CreateStyleSheet(area, 0, "First", font, 12, 0, 0)
        expectCode(1038)
        CreateStyleSheet(area, 1, "First", font, 12, 0, 0)
        CreateStyleSheet(area, 1, "Second", font, 300, 34, 0x102030)
        expectCode(0)
        expect(CountStyleSheets(area), 2)
        CreateStyleSheet(area, 4, "Fourth", font, 12, 0, 0)
        expectCode(1038)

        expect(table.concat({GetStyleSheet(area, 1)}, " "), "First " .. font .. " 12 0 0")
        local name, _, _, bits, color = GetStyleSheet(area, 2)
        expect(name, "Second")
        expect(bits, 34)
        expect(color, 0x102030)
        ModifyStyleSheet(area, 1, "Other", font, 36, 69, 0xFFFFFF)
        expect(table.concat({GetStyleSheet(area, 1)}, " "), "Other " .. font .. " 36 69 " .. 0xFFFFFF)
        for _, index in ipairs{-1, 3} do
            GetStyleSheet(area, index)
            expectCode(1038)
            ModifyStyleSheet(area, index, "", font, 12, 0, 0)
            expectCode(1038)
            DeleteStyleSheet(area, index)
            expectCode(1038)
        end
        DeleteStyleSheet(area, 0)
        expectCode(1094)
        expect(CountStyleSheets(area), 2)
    )");
}

TEST_F(FormatCommandsTest, TextKeepsItsLookWithoutItsStyleSheet) {
    Run(R"(
        CreateStyleSheet(area, 1, "Large", GetFontNumber(GetFontList()[1]), 48, 1, 0)
        InsertText(area, "text")
        SetSelection(area, 0, 4)
    )");
    int16_t id;
    // Sheets count from the default one here, so what scripts call 1 is number 2. The id is not
    // set before, so the test must not go on without it.
    ASSERT_TRUE(Document().GetStyleSheets().GetStyleSheetId(2, id));
    // Applies to the selection that the script left, all four characters.
    ASSERT_EQ(ApplyStyleSheet(Document(), id), 0);
    Run(R"(
        DeleteStyleSheet(area, 1)
        expect(CountStyleSheets(area), 0)
        expect(select(2, GetCharacterStyle(area)), 48)
    )");
    // The text keeps size 48 as its own look, but its link must not point to a sheet that is gone,
    // so it falls back to the default.
    EXPECT_EQ(Document().GetEngine().GetCurrentProperty(PROP_STYLE_SHEET), xVergoStyleSheets::kDefault);
}
