// Where text stands, and how much there is of everything.
#include "commands/CommandFixture.h"

using PlaceCommandsTest = CommandTest;

TEST_F(PlaceCommandsTest, WordsAndParagraphsAroundTheSelection) {
    // "two" starts at 4, "three" at 8 and "four" at 14. A word's bounds take in the space after
    // it, so "one" is 0 to 4 with a third result of 1, while "two" is 4 to 7 with 0. A paragraph
    // includes its return, and a selection across two gives the start of the first and the end of
    // the second.
    Run(R"(
        InsertText(area, "one two\rthree\rfour")
        for _, case in ipairs{{1, 1, "0 4 1", "0 8"}, {5, 5, "4 7 0", "0 8"}, {2, 10, nil, "0 14"}, {18, 18, "14 18 0", "14 18"}} do
            SetSelection(area, case[1], case[2])
            if case[3] then expect(table.concat({CmdGetWordBounds(area)}, " "), case[3]) end
            expect(table.concat({CmdGetParagraphBounds(area)}, " "), case[4])
            expectCode(0)
        end
    )");
}

TEST_F(PlaceCommandsTest, TheCaretGoesToPlacesOfPages) {
    // The break splits the text before "three", and "four" typed after it makes a line of nine
    // characters, so a character number far too large stops at 10, behind the last. Column 0 and
    // line -1 are taken as 1. Pages, columns and lines that don't exist are refused, and the caret
    // stays at the start, where each round puts it.
    Run(R"(
        InsertText(area, "one\rtwo\rthree")
        SetSelection(area, 8, 8)
        ExecutePageBreak = 406
        CmdExecuteMenuCommand(area, ExecutePageBreak)
        InsertText(area, "four")
        CmdSetDocumentProperty(area, 0, 5) -- number of the first page
        expect(CmdCount(area, 11), 2)

        for _, case in ipairs{
            -- page, column, line, character; code; caret
            {5, 1, 0, 1, 0, "5 1 1 1"}, {5, 1, 2, 3, 0, "5 1 2 3"}, {6, 0, -1, 3, 0, "6 1 1 3"},
            {5, 1, 9, 1, 1088, "5 1 1 1"}, {6, 1, 1, 2147483647, 0, "6 1 1 10"},
            {4, 1, 1, 1, 1086, "5 1 1 1"}, {7, 1, 1, 1, 1086, "5 1 1 1"}, {-2147483648, 1, 1, 1, 1086, "5 1 1 1"},
            {5, 2, 1, 1, 1087, "5 1 1 1"},
        } do
            SetSelection(area, 0, 0)
            CmdSelectPagePosition(area, case[1], case[2], case[3], case[4])
            expectCode(case[5])
            expect(table.concat({CmdGetCaretPosition(area)}, " "), case[6])
        end
    )");
}

TEST_F(PlaceCommandsTest, CoordinatesAreMeasuredFromThePaperInTheDocumentsUnit) {
    // Properties 29 and 31 put the text 100 from the left and 120 from the top, which is where the
    // first caret must be. With 4 to 7 selected the answer is for the end of the selection, one
    // line height lower.
    Run(R"(
        CmdSetDocumentProperty(area, 21, 2)
        CmdSetDocumentProperty(area, 29, 100)
        CmdSetDocumentProperty(area, 31, 120)
        InsertText(area, "one\rtwo")
        SetSelection(area, 0, 0)
        expectCode(0)
        local x, y, height = CmdGetCaretCoordinates(area)
        expect(x, 100.0)
        expect(y, 120.0)
        SetSelection(area, 4, 7)
        local right, below = CmdGetCaretCoordinates(area)
        assert(right > 110 and below == 120 + height)
        expect(table.concat({CmdGetCaretCoordinates(0)}, " "), "0.0 0.0 0.0")
    )");
}

TEST_F(PlaceCommandsTest, EverythingIsCounted) {
    // Even an empty area counts 1 for number 2. In the joined string the place of a count is its
    // number from 0: number 11 gives 2 because command 406 began another page, and 16 gives the
    // two HTML expressions. Numbers outside 0 to 16 give 0 and 1090.
    Run(R"(
        expect(CmdCount(area, 2), 1)
        InsertText(area, "one two\rthree\u{AD}\tfour\r")
        CmdInsertDateTime(area, 3, 0)
        CmdInsertPageNumber(area, 0, 0)
        CmdInsertHyperlink(area, 1, 1, "http://a", "a", 0)
        CmdInsertRTFExpression(area, "\\b")
        CmdInsertHTMLExpression(area, "<b>")
        CmdInsertHTMLExpression(area, "</b>")
        CmdExecuteMenuCommand(area, 406)
        local counts = {}
        for what = 0, 16 do counts[#counts + 1] = CmdCount(area, what) expectCode(0) end
        expect(table.concat(counts, " "), "19 4 3 0 0 1 1 0 1 1 4 2 1 0 1 1 2")
        for _, what in ipairs{-1, 17} do
            expect(CmdCount(area, what), 0)
            expectCode(1090)
        end
    )");
}

TEST_F(PlaceCommandsTest, HeadersAndFootersAreSelectedByNumber) {
    // Once area 1 is selected, property 4 reads 1, the property that command 312, "Header", flips.
    // A refused number leaves the current area as it was, and what was typed into the header
    // doesn't reach the body.
    Run(R"(
        InsertText(area, "body")
        CmdSelectArea(area, 1)
        expectCode(0)
        expect(CmdGetCurrentArea(area), 1)
        InsertText(area, "header")
        expect(CmdGetDocumentProperty(area, 4), 1.0)
        for _, number in ipairs{-1, 3, 5, 7} do
            CmdSelectArea(area, number)
            expectCode(1091)
            expect(CmdGetCurrentArea(area), 1)
        end
        CmdSelectArea(area, 0)
        expect(GetTextRange(area, 0, 99), "body")
    )");
}
