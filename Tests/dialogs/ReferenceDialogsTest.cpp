// What is chosen in the dialog for fields and expressions, and how far pages can be reached.
#include "dialogs/DialogFixture.h"

using ReferenceDialogsTest = DialogTest;

// The dialogs build on each other: command 7 selects what the last one inserted, so the next one
// replaces it, and text() compares the whole content to show that nothing was added beside it.
// Choosing from vFormats fills vFormat, and choosing another field empties it. With guests at 3
// the expressions give 4 and then 6. The handler also runs for the Expression form, inside the
// click on bEdit; asked proves that it did, as its checks would otherwise be skipped unnoticed.
TEST_F(ReferenceDialogsTest, FieldsAndExpressionsOfTheHostAreInsertedAndChanged) {
    Run(R"(
        local guests = host.table("Guests", {"Name text", "Born date", "Debt real"})
        guests:add{Name = "Ada", Born = {day = 10, month = 12, year = 1815}, Debt = 1234.5}
        variables.guests = 3
        local function text() return GetTextRange(area, 0, 100) end

        show(407, function(d) d.vFields = "[Guests]Name" return false end)
        expect(text(), "")
        show(407, function(d)
            expect(d.vTab, "Field")
            d.vFields = "[Guests]Debt"
            d.vFormats = "0.00"
            expect(d.vFormat, "0.00")
        end)
        expect(text(), "1234.50")

        -- The selected one is changed; dates have formats of their own.
        CmdExecuteMenuCommand(area, 7)
        show(407, function(d)
            expect(d.vFields, "[Guests]Debt")
            expect(d.vFormat, "0.00")
            d.vFields = "[Guests]Born"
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

// Each round adds four letters and a page break, five characters in all, so the five pages start
// at 0, 5, 10, 15 and 20 and are numbered 10 to 14. Page 12 is the third and starts at 10. Numbers
// out of range go to the nearest page: 3 becomes 10, and 99 becomes 14, the empty page at the end.
TEST_F(ReferenceDialogsTest, PagesAreFoundByTheirNumbers) {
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
