// Computed objects and pictures, in the text and on pages.
#include "commands/CommandFixture.h"

// Gives each test an area measured in points, a picture of known size and two helpers that join
// results into one string, so that whole answers can be compared at once.
class ObjectCommandsTest : public CommandTest {
protected:
    ObjectCommandsTest() {
        // The unit is set before the page size, so 100 and 80 are points and the image of that
        // page measures 100.0 by 80.0, the numbers the tests expect. The names are global because
        // the tests' own scripts, run later, use them.
        Run(R"(
            CmdSetDocumentProperty(area, 21, 2) -- lengths in points
            small = NewOffscreenArea()
            CmdSetDocumentProperty(small, 21, 2)
            CmdSetDocumentProperty(small, 37, 100)
            CmdSetDocumentProperty(small, 38, 80)
            picture = CmdGetPageImage(small, 0)
            function answers(...) return table.concat({...}, " ") end
            function place(number) return answers(CmdGetPagePicture(area, number)) end
        )");
    }
};

TEST_F(ObjectCommandsTest, DatesPageNumbersLinksAndExpressions) {
    // Selecting 99 to 99 lands at the end, so each accepted object takes the next position, 0 to
    // 6, and the "p" of "plain" is at 7. A refused one that left anything behind would shift all
    // later answers. Asking for the format of an object that isn't there gives -1 or nothing and
    // no error, but asking for a link gives 1041. A link without a label shows its address, as
    // "shown" at position 4 does.
    Run(R"(
        local function text() return GetTextRange(area, 0, 99) end
        for _, case in ipairs{
            {CmdInsertDateTime, {7, 5}, 0}, {CmdInsertDateTime, {256, 1}, 0}, {CmdInsertDateTime, {9, 9}, 1054},
            {CmdInsertDateTime, {0, 6}, 1055}, {CmdInsertPageNumber, {16, 1}, 0}, {CmdInsertPageNumber, {5, 0}, 1085},
            {CmdInsertPageNumber, {21, 0}, 1085}, {CmdInsertHyperlink, {1, 1, "http://a/é", "label", 7}, 0},
            {CmdInsertHyperlink, {3, 0, "shown", "", 0}, 0},
            {CmdInsertHyperlink, {1, 1, " ", "", 0}, 1073}, {CmdInsertHTMLExpression, {"<b>"}, 0}, {CmdInsertRTFExpression, {"\\b"}, 0},
        } do
            local before = GetStatistics(area)
            SetSelection(area, 99, 99)
            case[1](area, table.unpack(case[2]))
            expectCode(case[3])
        end
        InsertText(area, "plain")

        local seen = {}
        for position = 0, 7 do
            SetSelection(area, position, position + 1)
            seen[#seen + 1] = answers(CmdGetDateTimeFormat(area)) .. "|" .. answers(CmdGetPageNumberFormat(area)) .. "|" ..
                CmdGetHTMLExpression(area) .. "|" .. CmdGetRTFExpression(area)
            expectCode(0)
        end
        expect(table.concat(seen, "\n"), "7 5|-1 -1||\n0 1|-1 -1||\n-1 -1|0 1||\n-1 -1|-1 -1||\n-1 -1|-1 -1||\n-1 -1|-1 -1|<b>|\n" ..
            "-1 -1|-1 -1||\\b\n-1 -1|-1 -1||")

        for position, link in pairs{[3] = "1 1 http://a/é label 7", [4] = "-1 0 shown shown 0", [5] = "-1 0   0"} do
            SetSelection(area, position, position + 1)
            expect(answers(CmdGetHyperlink(area)), link)
            expectCode(position == 5 and 1041 or 0)
        end
    )");
}

TEST_F(ObjectCommandsTest, PicturesInTheTextAreScaledWithinIt) {
    // The size can be asked and set only while the picture, at 1 to 2, is selected; with a mere
    // caret both end in 1034. The tallest size allowed is the page height less properties 31 and
    // 32 and another 20 points: height - 20 passes, height - 19 gives 1035. Refused sizes change
    // nothing, and the last two results keep the original 100 by 80. The list of pictures to
    // refuse holds false, since ipairs would stop at nil; "none or nil" turns it back.
    Run(R"(
        InsertText(area, "a")
        CmdInsertPicture(area, picture, 0, 0, 0, 0, 0)
        expectCode(0)
        expect(CmdCount(area, 3), 1)
        expect(answers(CmdGetPictureSize(area)), "0.0 0.0 0.0 0.0")
        expectCode(1034)
        CmdSetPictureSize(area, 10, 10)
        expectCode(1034)

        SetSelection(area, 1, 2)
        expect(answers(CmdGetPictureSize(area)), "100.0 80.0 100.0 80.0")
        local height = CmdGetDocumentProperty(area, 38) - CmdGetDocumentProperty(area, 31) - CmdGetDocumentProperty(area, 32)
        for _, case in ipairs{{50, 20, 0}, {-1, 20, 1035}, {5000, 20, 1035}, {50, height - 19, 1035}, {50, height - 20, 0}} do
            CmdSetPictureSize(area, case[1], case[2])
            expectCode(case[3])
        end
        expect(answers(CmdGetPictureSize(area)), answers(50.0, height - 20, 100.0, 80.0))

        local copy, number = CmdGetSelectedPicture(area)
        expect(number, 0)
        CmdInsertPicture(area, copy, 0, 0, 0, 0, 0)
        expectCode(0)
        SetSelection(area, 0, 1)
        copy, number = CmdGetSelectedPicture(area)
        expect(copy, nil)
        expect(number, -1)
        expectCode(1034)
        local scans = host.table("Scans", {"Scan picture"})
        scans:add{Scan = "no picture at all"}
        for _, none in ipairs{false, scans:read().Scan} do
            CmdInsertPicture(area, none or nil, 0, 0, 0, 0, 0)
            expectCode(1065)
            InsertPicture(area, none or nil)
            expectCode(1065)
        end
    )");
}

TEST_F(ObjectCommandsTest, PicturesArePlacedOnPages) {
    // The only page has number 5, so 4 and 6 don't exist, and -4 ends up on 5 as well. Five rows
    // are accepted, hence 0 and 6 are the numbers just outside the list. In CmdSetPagePicture a
    // length of -1 keeps the old one, and a refused length doesn't hold back the others: with
    // width + 1 as left the code is 1036 and left stays 30, yet top becomes 7 and width 20.
    // Deleting closes the gap, so after 2 and then 1 are gone, the former third picture is number
    // 1.
    Run(R"(
        CmdSetDocumentProperty(area, 0, 5)
        local sizes = " 100.0 80.0 100.0 80.0"
        local count = 0
        for _, case in ipairs{
            -- page, left, top; code, place
            {5, 10, 20, 0, "5 1 -1 10.0 20.0"}, {-4, 0, 0, 0, "5 1 -1 0.0 0.0"}, {-11, 0, 0, 0, "-11 1 -1 0.0 0.0"},
            {-1, 0, 0, 0, "-11 1 -1 0.0 0.0"}, {-3, 0, 0, 0, "-12 1 -1 0.0 0.0"}, {-5, 0, 0, 1082}, {6, 0, 0, 1082}, {4, 0, 0, 1082},
            {5, -1, 0, 1036}, {5, 0, 1e300, 1036}, {5, 0/0, 0, 1036},
        } do
            CmdInsertPicture(area, picture, case[1], case[2], case[3], 1, 0)
            expectCode(case[4])
            if case[5] then
                count = count + 1
                expect(place(count), case[5] .. sizes)
            end
            expect(CmdCount(area, 13), count)
        end
        for _, number in ipairs{0, 6} do
            for _, call in ipairs{CmdGetPagePicture, CmdDeletePagePicture, CmdSelectPagePicture} do
                call(area, number)
                expectCode(1083)
            end
            CmdSetPagePicture(area, number, 5, 0, 0, 0, 0, 0, 0)
            expectCode(1083)
        end

        local width = CmdGetDocumentProperty(area, 37)
        for _, case in ipairs{
            {{-1, 0, 1, 30, 40, 50, 60}, 0, "4 0 1 30.0 40.0 50.0 60.0"}, {{9, -1, -1, -1, -1, -1, -1}, 0, "4 0 1 30.0 40.0 50.0 60.0"},
            {{5, 1, 0, width + 1, 7, 20, -1}, 1036, "5 1 0 30.0 7.0 20.0 60.0"}, {{-12, 1, 0, -1, -1, width, 1}, 1035, "-12 1 -1 30.0 7.0 20.0 1.0"},
        } do
            CmdSetPagePicture(area, 1, table.unpack(case[1]))
            expectCode(case[2])
            expect(place(1), case[3] .. " 100.0 80.0")
        end

        CmdSelectPagePicture(area, 2)
        expect(select(2, CmdGetSelectedPicture(area)), 2)
        CmdDeleteSelection(area)
        expect(CmdCount(area, 13), 4)
        CmdDeletePagePicture(area, 1)
        expect(place(1), "-11 1 -1 0.0 0.0" .. sizes)
    )");
    // No text was typed here, yet the document counts as changed.
    EXPECT_TRUE(Document().GetFiling().IsModified());
}

TEST_F(ObjectCommandsTest, PagesBecomePictures) {
    // Pages are asked for by their printed number, which starts at 5 here; 0 is accepted too,
    // while 4 and 6 give nil and 1086. From the eighth result on comes the picture's original
    // size. It can be compared with the page size of the other area only because both measure in
    // points.
    Run(R"(
        CmdSetDocumentProperty(area, 0, 5)
        for page, code in pairs{[0] = 0, [5] = 0, [4] = 1086, [6] = 1086} do
            expect(CmdGetPageImage(area, page) ~= nil, code == 0)
            expectCode(code)
        end
        CmdInsertPicture(small, CmdGetPageImage(area, 5), 1, 0, 0, 0, 0)
        local size = {select(8, CmdGetPagePicture(small, 1))}
        expect(size[1], CmdGetDocumentProperty(area, 37))
        expect(size[2], CmdGetDocumentProperty(area, 38))
    )");
}
