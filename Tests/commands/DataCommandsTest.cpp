// Documents that host programs keep, and areas without a window.
#include "commands/CommandFixture.h"
#include "support/RunCommand.h"

#include "system/VPrinting.h"

using namespace oldpack;

using DataCommandsTest = CommandTest;

// The fifth value of GetStatistics is the modified flag. Asking for a picture with
// GetDocumentPicture leaves it at 1, while SaveDocumentPicture clears it as a save does. Each of
// the three ways to a copy has to end with the same text, size 30 on what SelectByKind selects, no
// error and an unmodified document.
TEST_F(DataCommandsTest, DocumentsTravelInPicturesAndBytes) {
    Run(R"(
        InsertText(area, "first\rsecond")
        SelectByKind(area, 2, 1, 1)
        SetCharacterStyle(area, -1, 30, 1, -1)
        expect(select(5, GetStatistics(area)), 1)
        local picture = GetDocumentPicture(area)
        expect(select(5, GetStatistics(area)), 1)

        local copies = {NewAreaFromData(picture), NewAreaFromData(CmdSaveToHandle(area, 0)), NewOffscreenArea()}
        LoadDocumentData(copies[3], SaveDocumentPicture(area))
        expect(select(5, GetStatistics(area)), 0)
        for i, copy in ipairs(copies) do
            expect(GetLastError(copy), 0)
            expect(GetTextRange(copy, 0, 99), "first\rsecond")
            expect(select(5, GetStatistics(copy)), 0)
            SelectByKind(copy, 2, 1, 1)
            expect(select(2, GetCharacterStyle(copy)), 30)
        end
    )");
}

// One document goes into a blob field as bytes and into a picture field as a picture, and
// NewAreaFromData takes either field's value as it comes from the record. CmdLoadFromHandle
// replaces the text and does not add to it, so "a letter" is there exactly once.
TEST_F(DataCommandsTest, DocumentsLiveInRecords) {
    Run(R"(
        InsertText(area, "a letter")
        local letters = host.table("Letters", {"Data blob", "Preview picture"})
        letters:add{Data = {blob = CmdSaveToHandle(area, 0)}, Preview = GetDocumentPicture(area)}
        local record = letters:read()
        for _, copy in ipairs{NewAreaFromData(record.Data), NewAreaFromData(record.Preview)} do
            expect(GetTextRange(copy, 0, 99), "a letter")
        end
        CmdDeleteSelection(area)
        CmdLoadFromHandle(area, record.Data)
        expectCode(0)
        expect(GetTextRange(area, 0, 99), "a letter")
    )");
}

// Empty data give 1017 and foreign bytes 1032, and neither touches "kept". A new area made from
// such data still exists to carry its error, so it has to be deleted. The area is looked at before
// the data: area 0 with empty data gives 1022, not 1017. Damaged documents differ: inserting adds
// what can be read, here "kep" of "kept", while loading half of the bytes leaves an empty
// document.
TEST_F(DataCommandsTest, OtherDataLeaveTheDocumentAsItIs) {
    Run(R"(
        InsertText(area, "kept")
        for _, case in ipairs{{"", 1017}, {"some text", 1032}} do
            LoadDocumentData(area, case[1])
            expectCode(case[2])
            CmdLoadFromHandle(area, case[1])
            expectCode(case[2])
            expect(InsertDocumentData(area, case[1], 1), case[2])
            expectCode(case[2])
            expect(GetTextRange(area, 0, 99), "kept")

            local new = NewAreaFromData(case[1])
            expect(GetLastError(new), case[2])
            DeleteOffscreenArea(new)
            expect(GetLastError(new), 1022)
        end
        expect(InsertDocumentData(0, "", 1), 1022)

        local bytes = CmdSaveToHandle(area, 0)
        expect(InsertDocumentData(area, bytes:sub(1, -2), 1), 1097) -- damaged: what there is
        expectCode(1097)
        expect(GetTextRange(area, 0, 99), "kept\rkep")
        LoadDocumentData(area, bytes:sub(1, #bytes // 2)) -- damaged: gone
        assert(GetLastError(area) ~= 0)
        expect(GetTextRange(area, 0, 99), "")
    )");
}

// With a last argument of 0 the selection is replaced, here the space from 6 to 7, and paragraph
// ends are put on both sides. So x stands at 7, y at 9, and the caret comes to 11, before "after".
// With 1 the document goes to the end: "after" is still selected then, yet it stays, and the caret
// moves to 16 + 4 = 20. Style bits must not leak into the text around, hence the 0, 1, 0.
TEST_F(DataCommandsTest, DocumentsAreInsertedAsParagraphsOfTheirOwn) {
    Run(R"(
        other = NewOffscreenArea()
        CreateStyleSheet(other, 1, "Large", GetFontNumber(GetFontList()[1]), 48, 1, 0)
        InsertText(other, "x\ry")
        SetSelection(other, 0, 3)
        SetCharacterStyle(other, -1, 40, 1, -1)

        InsertText(area, "before after")
        SetSelection(area, 6, 7)
        expect(InsertDocumentData(area, CmdSaveToHandle(other, 0), 0), 0)
        expect(GetTextRange(area, 0, 99), "before\rx\ry\rafter")
        expect(table.concat({GetSelection(area)}, " "), "11 11")
        for _, case in ipairs{{0, 6, 0}, {7, 10, 1}, {11, 16, 0}} do
            SetSelection(area, case[1], case[2])
            expect(select(3, GetCharacterStyle(area)), case[3])
        end
        expect(InsertDocumentData(area, CmdSaveToHandle(other, 0), 1), 0)
        expect(GetTextRange(area, 0, 99), "before\rx\ry\rafter\rx\ry")
        expect(table.concat({GetSelection(area)}, " "), "20 20")
    )");
    // Each insertion is a single step, with the paragraph ends it brought along.
    Document().GetUndo().Undo();
    Run(R"(expect(GetTextRange(area, 0, 99), "before\rx\ry\rafter"))");
    Document().GetUndo().Undo();
    Run(R"(expect(GetTextRange(area, 0, 99), "before after"))");
}

// The variables settings, other and area are global because later scripts use them. From the end
// of this script on, area is the new document and other the one whose scale is 75.
TEST_F(DataCommandsTest, PrintSettingsGoToOtherDocuments) {
    Run(R"(
        CmdSetPrintParameter(area, 3, 75, 0, "")
        CmdSetPrintParameter(area, 2, 2, 0, "") -- across
        settings = GetPrintSettings(area)
        expect(settings:sub(1, 8), "QVPS\0\0\0\1")
        other = area
        area = NewOffscreenArea()
    )");
    // Taken once and read twice: the session has to stay the same object while settings are
    // refused and then accepted.
    const VPrintSession& session = Document().GetPrintSession();
    // Nothing at all, a different number after the four letters, and settings cut off after 20
    // bytes are each refused with 1074.
    Run(R"(
        for _, unreadable in ipairs{"", "QVPS\0\0\0\2" .. settings:sub(9), settings:sub(1, 20)} do
            SetPrintSettings(area, unreadable)
            expectCode(1074)
        end
    )");
    EXPECT_EQ(session.GetScale(), 100);
    // The other document lies across, so its lines are wider until the settings have been carried
    // over.
    Run(R"(
        local function width(of) return CmdGetDocumentProperty(of, 37) end
        assert(width(area) < width(other))
        SetPrintSettings(area, settings)
        expectCode(0)
        expect(width(area), width(other))
    )");
    EXPECT_EQ(session.GetScale(), 75);
}

// RTF measures in twentieths of a point, so 11900 by 16840 is a page of 595 by 842 points. Giving
// a document its own settings back must not move properties 30 to 38, even though the page came
// from a file and not from a printer.
TEST_F(DataCommandsTest, PrintSettingsAreThoseOfThePage) {
    Run("file = [[" + preferences.folder.Ref().Path() + "/page.rtf]]");
    Run(R"(
        host.writeFile(file, "{\\rtf1\\paperw11900\\paperh16840\\margl1400 a}")
        OpenDocumentFile(area, file, "RTF ")
        local height, width = CmdGetPrintParameter(area, 1)
        assert(math.abs(height - 842) <= 1 and math.abs(width - 595) <= 1)
        local function page()
            local values = {}
            for i = 30, 38 do values[#values + 1] = CmdGetDocumentProperty(area, i) end
            return table.concat(values, " ")
        end
        local before = page()
        SetPrintSettings(area, GetPrintSettings(area))
        expect(page(), before)
    )");
}

// At half the size twice as much text fits on a line.
TEST_F(DataCommandsTest, PrintScaleChangesWhatIsOnTheSheet) {
    const std::string path = preferences.folder.Path("scaled.pdf");
    Run("printed = [[" + path + "]]");
    Run(R"(
        host.printTo(printed)
        InsertText(area, "Hamburg")
        CmdSetPrintParameter(area, 3, 50, 0, "")
        PrintDocument(area, 0, 1)
        expectCode(0)
        host.printTo(nil)
    )");
    const std::string words = RunCommand("pdftotext -bbox '" + path + "' -");
    // Reads the number after name=" at or behind the given offset; the 2 skips the equals sign and
    // the quote.
    const auto number = [&](const std::string& name, size_t from) {
        return std::stod(words.substr(words.find(name + "=\"", from) + name.size() + 2));
    };
    const size_t word = words.find("<word");
    // Without a word the searches below would start at npos, find nothing and read a number from
    // the wrong place, so the test stops here and shows the output.
    ASSERT_NE(word, words.npos) << words;
    // The scale applies to the text and not to the paper, which keeps its full width.
    EXPECT_NEAR(number("width", 0), 612, 20); // paper
    EXPECT_LT(number("yMax", word) - number("yMin", word), 8);
}

// Deleting an area twice does no harm to others: the second call finds nothing under that number,
// and the other area still answers without an error.
TEST_F(DataCommandsTest, AreasWithoutAWindowLiveUntilTheyAreDeleted) {
    Run(R"(
        area = NewOffscreenArea()
        assert(area ~= 0 and GetLastError(area) == 0)
        local other = NewOffscreenArea()
        DeleteOffscreenArea(area)
        assert(GetLastError(area) == 1022 and GetLastError(other) == 0)
        DeleteOffscreenArea(area)
        assert(GetLastError(other) == 0)
    )");
    // With this little stack left no area is made. The caller gets 0 and the user one alert.
    freeStack = 15999;
    Run("assert(NewOffscreenArea() == 0)");
    EXPECT_EQ(host.TakeAlerts().size(), 1);
}
