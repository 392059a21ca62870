// The dialogs that insert what the host knows, go through the text, and tell about it.
#include "dialogs/DialogFixture.h"
#include "support/Folders.h"
#include "support/RunCommand.h"

using ToolDialogsTest = DialogTest;

// A cancelled dialog must leave the area empty, and from then on every step changes the item that
// the step before left. Debt 1234.5 appears as 1234.50 through the format 0.00, and the format is
// dropped when the field changes to a date. The last handler serves two forms: clicking bEdit
// calls it again for the Expression form, and once that returns, the outer dialog must already
// have the new formula.
TEST_F(ToolDialogsTest, FieldsAndExpressionsOfTheHostAreInsertedAndChanged) {
    Run(R"(
        local people = host.table("People", {"Name text", "Born date", "Debt real"})
        people:add{Name = "Ada", Born = {day = 10, month = 12, year = 1815}, Debt = 1234.5}
        variables.guests = 3
        local function text() return GetTextRange(area, 0, 100) end

        show(407, function(d) d.vFields = "[People]Name" return false end)
        expect(text(), "")
        show(407, function(d)
            expect(d.vTab, "Field")
            d.vFields = "[People]Debt"
            d.vFormats = "0.00"
            expect(d.vFormat, "0.00")
        end)
        expect(text(), "1234.50")

        -- The selected one is changed; dates have formats of their own.
        CmdExecuteMenuCommand(area, 7)
        show(407, function(d)
            expect(d.vFields, "[People]Debt")
            expect(d.vFormat, "0.00")
            d.vFields = "[People]Born"
            expect(d.vFormat, "")
            d.vFormats = "Short, two-digit year"
        end)
        assert(text():find("15") and not text():find("1815"), text())

        CmdExecuteMenuCommand(area, 7)
        show(407, function(d)
            expect(d.vFormat, "Short, two-digit year")
            d.vTab = 2
            d.vFormula = "guests + 1"
        end)
        expect(text(), "4")

        -- The host's own editor, on top of this dialog.
        CmdExecuteMenuCommand(area, 7)
        local asked
        show(407, function(d)
            if d.form == "Expression" then
                asked = true
                expect(d.expression, "guests + 1")
                expect(d.value, "4")
                d.expression = "guests * 2"
                expect(d.value, "6")
                return
            end
            expect(d.vTab, "Expression")
            d:click("bEdit")
            expect(d.vFormula, "guests * 2")
        end)
        expect(asked, true)
        expect(text(), "6")
    )");
}

// The inserted expression takes one position, however long its source is. After the change the
// selection made by command 7 still ends at 1, so the new expression has replaced the old one. The
// last dialog is cancelled, as it is there to read the stored source back.
TEST_F(ToolDialogsTest, HTMLExpressionsAreWrittenAndChanged) {
    Run(R"(
        show(414, function(d) d.vTitle = "<hr>" end)
        CmdExecuteMenuCommand(area, 7)
        expect(select(2, GetSelection(area)), 1)
        show(414, function(d)
            expect(d.vTitle, "<hr>")
            d.vTitle = "<br>"
        end)
        CmdExecuteMenuCommand(area, 7)
        expect(select(2, GetSelection(area)), 1)
        show(414, function(d) expect(d.vTitle, "<br>") return false end)
    )");
}

// The first page has the number 10, so the dialog takes numbers from 10 to 14 and sets others to
// the nearer end. A page holds "page" and a break, five characters: page 12 starts at 2 * 5 = 10,
// page 14 at 4 * 5 = 20.
TEST_F(ToolDialogsTest, PagesAreFoundByTheirNumbers) {
    Run(R"(
        for page = 1, 4 do
            InsertText(area, "page")
            CmdExecuteMenuCommand(area, 406)
        end
        CmdSetDocumentProperty(area, 0, 10) -- the number of the first page
        for _, case in ipairs{{12, 12, 10}, {3, 10, 0}, {99, 14, 20}} do
            show(807, function(d)
                d.vPage = case[1]
                expect(d.vPage, case[2])
            end)
            expect(GetSelection(area), case[3])
        end
    )");
}

// Command 404 adds the one soft hyphen at the end of the text, where it must not count as a word
// of its own. The undo buffer is emptied by the click itself, so the dialog has to show 0 while it
// is still open.
TEST_F(ToolDialogsTest, StatisticsCountAndFree) {
    Run(R"(
        InsertText(area, "one two\rthree")
        CmdExecuteMenuCommand(area, 404)
        show(802, function(d)
            expect(d.vNbWords, "3")
            expect(d.vNbParagraphs, "2")
            expect(d.vNbSoftHyphens, "1")
            assert(tonumber(d.vUndoBuffer) > 0)
            d:click("bClearUndoBuffer")
            expect(d.vUndoBuffer, "0")
        end)
    )");
}

// The buttons differ in how far they reach. Changing all "helo" also corrects the third word, so
// the dialog doesn't stop there, while changing "wrld" once leaves the later one to be found
// again. The function take notes the wrong word before it clicks, because the click moves on to
// the next one. For "catt", choosing the second suggestion copies it to vCorrectWord, and the
// typed "cat" then replaces it. The handler is called for other forms too, and exactly one of
// those must appear.
TEST_F(ToolDialogsTest, SpellingStopsAtEachWrongWord) {
    Run(R"(
        InsertText(area, "helo wrld, helo Grbl and wrld catt")
        local words, alerts = {}, 0
        show(805, function(d)
            if d.form ~= "Spelling" then
                alerts = alerts + 1
                return
            end
            local function take(button, text)
                words[#words + 1] = d.vWrongWord
                if text then d.vCorrectWord = text end
                d:click(button)
            end
            expect(d.vCorrectWord, d:items("ListSuggestions")[1])
            take("butChangeAll", "hello")
            take("butChange", "world")
            take("butIgnore")
            take("butIgnoreAll")
            d.ListSuggestions = 2
            expect(d.vCorrectWord, d:items("ListSuggestions")[2])
            take("butChange", "cat")
        end)
        expect(table.concat(words, " "), "helo wrld Grbl wrld catt")
        expect(GetTextRange(area, 0, 100), "hello world, hello Grbl and wrld cat")
        expect(alerts, 1)
    )");
}

TEST_F(ToolDialogsTest, ATableIsChosenForLetters) {
    const TemporaryFolder folder;
    const std::string path = folder.Path("letters.pdf");
    // The path goes into a global variable, since the raw string below can't take in C++ values
    // and a local would end with this chunk.
    Run("path = '" + path + "'");
    // Choosing a table shows its number of selected records: 0 for Nobody, 3 for Friends. The
    // click on butFind opens the Query form, which this same handler fills in, and the search for
    // names beginning with A leaves Ada and Amy. Printing goes to the file until printTo(nil) ends
    // that.
    Run(R"(
        host.table("Nobody", {"Name text"})
        local friends = host.table("Friends", {"Name text"})
        for _, name in ipairs{"Ada", "Bob", "Amy"} do friends:add{Name = name} end
        friends:select()
        InsertText(area, "Dear ")
        InsertField(area, friends.number, friends.fields.Name, "", 0, 0)
        host.printTo(path)
        show(109, function(d)
            if d.form == "Query" then
                d.comparison = "begins with"
                d.value = "A"
                return
            end
            if d.form ~= "vgMailing" then return end
            d.ListTables = "Nobody"
            expect(d.nbrecs, "0")
            d.ListTables = "Friends"
            expect(d.nbrecs, "3")
            d:click("butFind")
            expect(d.nbrecs, "2")
        end)
        host.printTo(nil)
    )");
    // Page and line breaks are squeezed into single spaces, so the comparison doesn't depend on
    // the layout. Bob must be missing, as the letters follow the records found in the dialog.
    EXPECT_EQ(RunCommand("pdftotext '" + path + "' - | tr -s '\\f\\n' ' '"), "Dear Ada Dear Amy ");
}
