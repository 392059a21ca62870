// Selecting, reading, changing and searching text.
#include "Host/Forms.h"
#include "commands/CommandFixture.h"

#include "document/xVergoEditing.h"
#include "text/xVergoResources.h"

using namespace oldpack;

using TextCommandsTest = CommandTest;

// Going to 99 first puts the caret behind the last of the 13 characters. A negative number or an
// end before the start leads to 13 13 without an error, while an end too far out is cut: 2 to 99
// becomes 2 to 13.
TEST_F(TextCommandsTest, SelectionsAreCutToTheText) {
    Run(R"(
        InsertText(area, "one two three")
        for _, case in ipairs{{5, 2, 13, 13}, {-1, 5, 13, 13}, {2, -5, 13, 13}, {2, 99, 2, 13}, {3, 3, 3, 3}} do
            SetSelection(area, 99, 99)
            SetSelection(area, case[1], case[2])
            expectCode(0)
            local first, last = GetSelection(area)
            expect(first, case[3])
            expect(last, case[4])
        end
    )");
}

// Text is tidied on its way in: a return with line feed becomes one return, the control character
// 1 vanishes, and U+F041 turns into "A", which is 41 in hexadecimal. Tabs, soft hyphens and the
// emoji stay.
TEST_F(TextCommandsTest, TextGoesInAndComesOut) {
    // A range may end beyond the text but not start there or below 0, and an end before the start
    // fails as well; an empty range inside the text is no error. Inserting over the selection 2 to
    // 5 leaves the caret behind the new character, at 3.
    Run(R"(
        InsertText(area, "a\r\nb\tc\u{AD}d\u{1}e\u{F041}😀")
        expectCode(0)
        expect(GetTextRange(area, 0, 99), "a\rb\tc\u{AD}deA😀")
        expect(GetTextRange(area, 2, 2), "")
        expectCode(0)
        for _, case in ipairs{{-1, 2}, {3, 2}, {99, 99}} do
            expect(GetTextRange(area, case[1], case[2]), "")
            expectCode(1013)
        end
        SetSelection(area, 2, 5)
        expect(GetSelectedText(area), "b\tc")
        expect(GetTextRange(area, 0, 1), "a")
        expect(table.concat({GetSelection(area)}, " "), "2 5")

        InsertText(area, "-")
        expect(GetTextRange(area, 0, 4), "a\r-\u{AD}")
        expect(table.concat({GetSelection(area)}, " "), "3 3")
    )");
}

// The text has 16 characters: the first paragraph covers 0 to 8, the soft hyphens are at 13 and
// 14. The style given to "one" splits it into two runs, 0 to 3 and 3 to 16, which kind 5 counts
// from 1.
TEST_F(TextCommandsTest, ThingsAreSelectedByTheirNumber) {
    // The fourth entry of a case is either the expected selection, a string, or the expected
    // error, an integer. After an error the selection must still be 1 1, so a failed call moves
    // nothing.
    Run(R"(
        InsertText(area, "one two\rthree\u{AD}\u{AD}\r")
        SetSelection(area, 0, 3)
        SetCharacterStyle(area, -1, -1, 1, -1)
        for _, case in ipairs{
            {0, 2, 5, "2 5"}, {0, 5, 2, 1028}, {0, 4, 4, "4 4"},
            {2, 1, 1, "0 8"}, {2, 1, 2, "0 16"}, {2, 0, 1, 1028}, {2, 9, 9, 1028},
            {5, 1, 0, "0 3"}, {5, 2, 0, "3 16"}, {5, 3, 0, 1028},
            {9, 2, 0, "14 15"}, {9, 3, 0, 1028}, {9, 0, 0, 1028}, {4, 1, 0, 1028}, {14, 1, 0, 1028},
            {-1, 0, 0, 1055}, {15, 0, 0, 1055},
        } do
            SetSelection(area, 1, 1)
            SelectByKind(area, case[1], case[2], case[3])
            local failed = math.type(case[4]) == "integer"
            expectCode(failed and case[4] or 0)
            expect(table.concat({GetSelection(area)}, " "), failed and "1 1" or case[4])
        end

        SetSelection(area, 1, 2)
        SelectByKind(area, 6, 0, 0)
        expect(GetSelectedText(area), "one")
        SetSelection(area, 5, 5)
        SelectByKind(area, 6, 0, 0)
        expect(GetSelectedText(area), "two")
    )");
}

// An emoji takes two positions, and neither an insertion nor a deletion may split it. With the
// caret at 4, between the halves, the soft hyphen goes in at 3, and deleting backward from 5
// removes both halves.
TEST_F(TextCommandsTest, CharactersAndSoftHyphensAreDeletedAtTheCaret) {
    // DeleteBackward has nothing to do at the start of the text and reports no error, whereas
    // DeleteSoftHyphen gives 1072 if there is none at the caret. It removes one hyphen per call,
    // and with the caret at 0 it takes the one that follows.
    Run(R"(
        DeleteBackward(area)
        expectCode(0)
        DeleteSoftHyphen(area)
        expectCode(1072)
        expect(HasSoftHyphen(area), 0)

        InsertText(area, "abc😀")
        expect(GetTextRange(area, 0, 4), "abc😀")
        SetSelection(area, 4, 4) -- between its halves
        InsertSoftHyphen(area)
        expect(GetTextRange(area, 3, 99), "\u{AD}😀")
        DeleteSoftHyphen(area)
        SetSelection(area, 5, 5)
        DeleteBackward(area)
        expect(GetTextRange(area, 0, 99), "abc")
        SetSelection(area, 1, 3)
        DeleteBackward(area)
        expect(GetTextRange(area, 0, 99), "a")
        SetSelection(area, 0, 0)
        DeleteBackward(area)
        expect(GetTextRange(area, 0, 99), "a")

        InsertSoftHyphen(area)
        InsertSoftHyphen(area)
        InsertText(area, "b")
        SetSelection(area, 1, 1)
        expect(HasSoftHyphen(area), 1)
        for _, caret in ipairs{1, 0} do
            SetSelection(area, caret, caret)
            DeleteSoftHyphen(area)
            expectCode(0)
        end
        expect(GetTextRange(area, 0, 99), "ba")
        DeleteSoftHyphen(area)
        expectCode(1072)
        expect(table.concat({GetSelection(area)}, " "), "0 0")
    )");
}

// A search starts at the selection and does not wrap: from 12, the end, "tea" is not found and the
// caret stays. The first switch asks for whole words, so "eam" is not found in "team"; the second
// asks for the same case, which moves the hit from 0 to 4.
TEST_F(TextCommandsTest, SearchesGoFromTheSelectionOnwards) {
    // Replacing starts at the selection too, so the "Tea" in front of 3 survives even when the
    // last argument asks for all. Replacing "i" by "il" counts 2, since what was just put in is
    // not searched again.
    Run(R"(
        InsertText(area, "Tea tea team")
        expect(FindText(area, "tea", 0, 0), 0)
        expectCode(0)
        expect(table.concat({GetSelection(area)}, " "), "12 12")
        for _, case in ipairs{
            {"tea", 0, 0, "0 3"}, {"tea", 0, 1, "4 7"}, {"team", 1, 0, "8 12"}, {"eam", 1, 0, nil}, {"", 0, 0, nil},
        } do
            SetSelection(area, 0, 0)
            expect(FindText(area, case[1], case[2], case[3]), case[4] and 1 or 0)
            expect(table.concat({GetSelection(area)}, " "), case[4] or "0 0")
        end
        expect(CmdFind(area, "Tea", 0, 1, 1), 1)

        SetSelection(area, 3, 3)
        expect(ReplaceText(area, "tea", "milk", 0, 0, 0), 1)
        expect(GetTextRange(area, 0, 99), "Tea milk team")
        expect(ReplaceText(area, "tea", "milk", 0, 0, 1), 1)
        expect(GetTextRange(area, 0, 99), "Tea milk milkm")
        expect(ReplaceText(area, "tea", "milk", 0, 0, 1), 0)
        expect(CmdReplace(area, "i", "il", 0, 0, 1, 1), 2)
        expect(ReplaceText(area, "", "x", 0, 0, 1), 0)
        expect(GetTextRange(area, 0, 99), "Tea millk millkm")
        expectCode(0)
    )");
}

// An empty text already has one paragraph and one page. Five characters then go in and 4 are
// counted.
TEST_F(TextCommandsTest, StatisticsAndPages) {
    // Page numbers exist in view mode 1, where a position far behind the text belongs to the last
    // page; in mode 0 the answer is -1.
    Run(R"(
        expect(table.concat({GetStatistics(area)}, " "), "0 1 0 0 0 1")
        InsertText(area, "a\tb\r\u{AD}")
        expect(table.concat({GetStatistics(area)}, " "), "4 2 0 0 1 1")

        InsertText(area, ("line\r"):rep(200))
        SetViewMode(area, 1, -1, -1)
        expect(GetPageOfCharacter(area, 0), 1)
        local pages = select(6, GetStatistics(area))
        assert(pages > 1)
        expect(GetPageOfCharacter(area, 9999), pages)
        SetViewMode(area, 0, -1, -1)
        expect(GetPageOfCharacter(area, 0), -1)

        expect(table.concat({CharacterAtPoint(area, 10, 10)}, " "), "0 0 0") -- nothing is shown
        expectCode(0)
    )");
}

// Clicks find the same.
TEST_F(TextCommandsTest, CharactersAreFoundUnderAPoint) {
    // An area that is not shown finds nothing under a point, so this test needs a form with a real
    // place for the area.
    host::Forms forms(host, plugIn);
    // The area begins 50 to the right in the form, so a click at x + 50 hits the same spot as x in
    // CharacterAtPoint. Both must agree over the whole grid. Positions 3 to 9 are the letters and
    // 11 is the picture; math.max keeps a 1 once any point there reports a picture.
    Run(R"(
        form = host.form{areas={letter={50, 0, 650, 400}}}
        shown = form.letter
        InsertText(shown, "\r\r\r" .. ("m"):rep(7) .. "\r")
        InsertPicture(shown, GetDocumentPicture(area))
        SetSelection(shown, 11, 12)
        SetPictureSize(shown, 60, 60)
        local function at(x, y) return table.concat({CharacterAtPoint(shown, x, y)}, " ") end
        expect(at(50, 20), "0 0 0") -- in a menu
        for _, view in ipairs{0, 1} do
            SetViewMode(shown, view, -1, -1)
            local found = {}
            for x = 40 + 70 * view, 560, 10 do
                for y = 160, 350, 10 do
                    form:click(x + 50, y)
                    local start, behind = GetSelection(shown)
                    local isPicture, first, last = CharacterAtPoint(shown, x, y)
                    expect(first .. " " .. last, start .. " " .. behind)
                    found[first] = math.max(isPicture, found[first] or 0)
                end
            end
            assert(found[5] == 0 and found[7] == 0 and found[11] == 1, view)
        end
    )");
}

TEST_F(TextCommandsTest, EveryChangeHasANameToUndo) {
    Run("InsertText(area, 'text') SetSelection(area, 0, 4)");
    // The cases run one after another on the same document, so a later one meets what the earlier
    // ones left behind.
    static constexpr std::pair<const char*, const char*> cases[] = {
        {"InsertText(area, 'x')", "Insertion"},
        {"CmdSetTextProperty(area, 14, 1)", "Link Style"},
        {"CmdSetTextProperty(area, 16, 1)", "User Value"},
        {"CmdAddTab(area, 3, 1, '.')", "Tab Change"},
        {"ChangeTab(area, -1, 40, 0, 0)", "Tab Change"},
        {"InsertSoftHyphen(area)", "Soft Hyphen"},
        {"CmdInsertPageNumber(area, 0, 0)", "Page Number"},
        {"CmdInsertDateTime(area, 1, 0)", "Date and Time"},
        {"InsertVariable(area, 'name', '', 0, 0)", "Expression"},
        {"CmdInsertHTMLExpression(area, '1')", "HTML Expression"},
        {"CmdInsertRTFExpression(area, '1')", "RTF Expression"},
        {"CmdInsertHyperlink(area, 1, 1, 'https://example.org', 'x', 0)", "Hyperlink"},
        {"CmdExecuteMenuCommand(area, 406)", "Page Break"},
        {"CmdExecuteMenuCommand(area, 410)", "Column Break"},
    };
    for (const auto& [change, expected] : cases) {
        Run(change);
        // The undo step gives a list and an item instead of a text; GetPlugInText turns the two
        // into the name.
        const auto [list, item] = Document().GetUndo().GetUndoText();
        VStr<31> name;
        GetPlugInText(list, item, name);
        EXPECT_EQ(name.ToUTF8(), expected) << change;
        // Changes move the selection, so it is set again for the next one. An end too far out is
        // cut: after the first case just "x" is left and 0 to 4 becomes 0 to 1.
        Run("SetSelection(area, 0, 4)");
    }
}
