// Fields and variables of the host in texts, pictures, and printing.
#include "commands/CommandFixture.h"

#include "support/RunCommand.h"

using ReferenceCommandsTest = CommandTest;

// An expression fills one character position however long its value is: the date stands at 2 and
// the city at 3, while GetTextRange gives the values in full. The selection cases rest on this.
// They also show which format numbers are kept: the 8 given for the date and the 9 for the city
// read back as 0, the 2 and the 3 unchanged.
TEST_F(ReferenceCommandsTest, FieldsAndVariablesShowTheirValues) {
    // New values reach the text through RecomputeExpressions, so it must come between the changes
    // and the second reading.
    Run(R"(
        local people = host.table("People", {"Name text", "Born date", "Letter blob"})
        people:add{Name = "Ada", Born = {day = 10, month = 12, year = 1815}}
        local fields = people.fields
        InsertField(area, people.number, fields.Name, "", 0, 0)
        expectCode(0)
        InsertText(area, " ")
        InsertField(area, people.number, fields.Born, "", 2, 8)
        variables.city = "London"
        InsertVariable(area, "city", "", 9, 3)
        expectCode(0)
        local text = GetTextRange(area, 0, 99)
        expect(text:sub(1, 4), "Ada ")
        expect(text:sub(-6), "London")
        expect(select(3, GetStatistics(area)), 3)

        for _, case in ipairs{
            {0, people.number .. " " .. fields.Name .. " [People]Name 1  0 0"}, {1, "0 0  0  0 0"},
            {2, people.number .. " " .. fields.Born .. " [People]Born 1  2 0"}, {3, "0 0 city 2  0 3"},
        } do
            SetSelection(area, case[1], case[1] + 1)
            expect(table.concat({GetSelectedExpression(area)}, " "), case[2])
            expectCode(0)
        end

        people:write{Name = "Grace"}
        variables.city = "Washington"
        RecomputeExpressions(area)
        text = GetTextRange(area, 0, 99)
        expect(text:sub(1, 6) .. text:sub(-10), "Grace Washington")

        for _, case in ipairs{
            {0, 1, 1047}, {people.number, 0, 1047}, {people.number, 4, 1047}, {99, 1, 1047}, {people.number, fields.Letter, 1069},
        } do
            InsertField(area, case[1], case[2], "", 0, 0)
            expectCode(case[3])
        end
        InsertVariable(area, "", "", 0, 0)
        expectCode(1041)
    )");
}

// The pictures sit at 2 and 4 in "a", return, picture, return, picture, return, "b". The second
// shares the return between them, so two pictures add three returns, not four.
TEST_F(ReferenceCommandsTest, PicturesStandInParagraphsOfTheirOwn) {
    // Picture commands need exactly the picture selected: 2 to 4 takes in a return and gives 1034.
    // For a picture 100 wide, an indent of width - 101 is taken and width - 100 refused, and a
    // refused indent leaves the old one in place.
    Run(R"(
        local picture = GetDocumentPicture(area)
        InsertText(area, "ab")
        SetSelection(area, 1, 1)
        InsertPicture(area, picture)
        expectCode(0)
        InsertPicture(area, picture)
        expect(CmdCount(area, 3), 2)
        expect(GetTextRange(area, 0, 2) .. GetTextRange(area, 3, 4) .. GetTextRange(area, 5, 9), "a\r\r\rb")
        InsertPicture(area, nil)
        expectCode(1065)

        for _, case in ipairs{{GetPictureInfo}, {SetPictureIndent, 0}, {SetPictureSize, 10, 10}} do
            SetSelection(area, 2, 4)
            case[1](area, table.unpack(case, 2))
            expectCode(1034)
        end
        SetSelection(area, 2, 3)
        SetPictureSize(area, 100, 50)
        expect(table.concat({GetPictureInfo(area)}, " "), "100 50 0")
        local _, _, width = GetIndents(area)
        for _, case in ipairs{{0, 0}, {width - 101, 0}, {width - 100, 1036}, {-1, 1036}} do
            SetPictureIndent(area, case[1])
            expectCode(case[2])
        end
        expect(table.concat({GetPictureInfo(area)}, " "), "100 50 " .. width - 101)
        for _, case in ipairs{{-1, 5}, {5, -1}, {width + 1, 5}, {5, 5000}} do
            SetPictureSize(area, case[1], case[2])
            expectCode(1036)
        end
    )");
}

// A given size outlasts nil, even twice in a row, and counts as given even where it equals the
// picture's own, as 9 by 6 does for across. The last line is the telling one: upright, 6 by 9 by
// nature, comes out as 9 by 6.
TEST_F(ReferenceCommandsTest, PicturesTakeOverTheSizeThatOneWasGiven) {
    Run(R"(
        local function draw(width, height)
            local page = NewOffscreenArea()
            CmdSetDocumentProperty(page, 37, width)
            CmdSetDocumentProperty(page, 38, height)
            return GetDocumentPicture(page)
        end
        local upright, across = draw(6, 9), draw(9, 6)
        local function show(picture)
            variables.photo = picture
            RecomputeExpressions(area)
            SetSelection(area, 0, 1)
            return table.concat({CmdGetPictureSize(area)}, " ", 1, 2)
        end
        InsertVariable(area, "photo", "", 0, 0)
        local size, other = show(upright), show(across)
        expect(other ~= size, true) -- nobody gave it
        show(nil)
        expect(show(upright), size)
        CmdSetPictureSize(area, 9, 6)
        expectCode(0)
        expect(show(across), other) -- by chance its own
        for _ = 1, 2 do show(nil) end
        expect(show(upright), other)
    )");
}

TEST_F(ReferenceCommandsTest, LettersAreOfTheirOwnRecordAndWhole) {
    const std::string path = preferences.folder.Path("letters.pdf");
    Run("printed = [[" + path + "]]");
    // Look copies the current guest's name to who, and the inserted expression loops for as long
    // as who equals slow. With slow set to "nobody" it ends at once for these guests.
    Run(R"(
        guests = host.table("Guests", {"Name text"})
        for _, name in ipairs{"Ada", "Grete", "Lise"} do guests:add{Name = name} end
        InsertText(area, "Dear ")
        InsertField(area, guests.number, guests.fields.Name, "", 0, 0)
        InsertVariable(area, '(function() while who == slow do end return "!" end)()', "", 0, 0)
        variables.slow = "nobody"
        function Look()
            variables.who = guests:read().Name
            look()
        end
        SetEventMethod(area, 9, "Look")
        host.printTo(printed)
    )");
    const std::string all = "Dear Ada!\n\n\fDear Grete!\n\n\fDear Lise!\n\n\f";
    // Each look disturbs the table in the middle of printing. The letters must stay the same, so
    // the merge has to keep to the records it began with.
    for (const char* look : {"guests:select('Name = ?', 'Lise') guests:select()", "guests:select('Name > ?', 'B')",
                             "guests:read(3)", "guests:add{Name = 'Zoe'}"}) {
        // The last round adds Zoe while printing, so she is kept out of the selection beforehand.
        Run("guests:select(\"Name <> 'Zoe'\") function look() " + std::string(look) + " end " +
            "PrintMergeRecords(area, guests.number, 0) expectCode(0) host.printTo(printed)");
        EXPECT_EQ(RunCommand("pdftotext '" + path + "' -"), all) << look;
    }
    // The expression now hangs at the second guest until it is stopped, which ends the merge with
    // an error that names the record.
    Run(R"(
        guests:select("Name <> 'Zoe'")
        function look() end
        variables.slow = "Grete"
        local done, message = pcall(PrintMergeRecords, area, guests.number, 0)
        expect(done, false)
        assert(message:find("record 2 of Guests: .*this takes too long"), message)
        expectCode(1081)
    )");
    // The file ends with the first letter, 12 characters including its form feed; the broken-off
    // second leaves no page.
    EXPECT_EQ(RunCommand("pdftotext '" + path + "' -"), all.substr(0, all.find('\f') + 1));
}

TEST_F(ReferenceCommandsTest, DocumentsArePrintedAsOftenAsAsked) {
    const std::string path = preferences.folder.Path("printed.pdf");
    Run("printed = [[" + path + "]]");
    // The file is removed before each round, so finding it proves that this round printed. A
    // negative count prints nothing and is still no error, while 0 prints.
    Run(R"(
        host.printTo(printed)
        variables.name = "Ada"
        InsertVariable(area, "name", "", 0, 0)
        for _, copies in ipairs{-1, 0, 1, 2} do
            os.remove(printed)
            PrintDocument(area, 0, copies)
            expectCode(0)
            expect(io.open(printed) ~= nil, copies >= 0)
        end
        expect(GetPrintingPage(), 2)
    )");
    EXPECT_NE(RunCommand("pdfinfo '" + path + "'").find("Pages:           2"), std::string::npos);
    EXPECT_EQ(RunCommand("pdftotext '" + path + "' -").substr(0, 3), "Ada");
    // With 1 as the second argument the expression itself is printed instead of its value. The
    // area keeps showing "Ada", as the next check makes sure.
    Run("PrintDocument(area, 1, 1) expectCode(0)");
    EXPECT_NE(RunCommand("pdftotext '" + path + "' -").find("name"), std::string::npos);
    Run(R"(
        expect(GetTextRange(area, 0, 9), "Ada")
        local people = host.table("Readers", {"Name text"})
        PrintMergeRecords(area, people.number, 0)
        expectCode(1023)
        people:add{Name = "Ada"}
        people:add{Name = "Grace"}
        people:select()
        InsertField(area, people.number, 1, "", 0, 0)
        PrintMergeRecords(area, people.number, 0)
        expectCode(0)
        host.printTo(nil)
    )");
    // The variable and the field stand side by side, so the second record gives "Ada" and "Grace"
    // without a space.
    EXPECT_NE(RunCommand("pdftotext '" + path + "' -").find("AdaGrace"), std::string::npos);
}
