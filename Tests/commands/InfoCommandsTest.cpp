// What is known about a document, its print parameters, and text that host programs carry about.
#include "commands/CommandFixture.h"

using namespace oldpack;

using InfoCommandsTest = CommandTest;

// Five texts come first, then a date, a time in seconds since midnight and another date; the tenth
// value is the lock. An empty text keeps its place among the others, 500 characters are not cut,
// and any lock other than 0, here 5, reads back as 1.
TEST_F(InfoCommandsTest, DocumentsHaveTextsAndDates) {
    Run(R"(
        CmdSetDocumentInfo(area, "Title", "", "Zoë", "Firm", ("long "):rep(100))
        expectCode(0)
        CmdSetLocked(area, 5)
        local info = {CmdGetDocumentInfo(area)}
        expect(table.concat(info, "|", 1, 4), "Title||Zoë|Firm")
        expect(#info[5], 500)
        assert(info[6].year > 2000 and info[6].day > 0 and info[8].month > 0)
        assert(info[7] >= 0 and info[7] < 86400)
        expect(info[10], 1)
        CmdSetLocked(area, 0)
        expect(select(10, CmdGetDocumentInfo(area)), 0)
    )");
}

// What is read is not always what was set: 0 for number 4 becomes 1, number 7 knows just 1 and -1,
// and number 12 takes values without an error but reads as 0.
TEST_F(InfoCommandsTest, PrintParameters) {
    Run(R"(
        for _, case in ipairs{{3, 75, 0, "75.0 0.0"}, {4, 0, 0, "1.0 0.0"}, {2, 2, 0, "2.0 0.0"}, {12, 5, 5, "0.0 0.0"},
                            {7, 1, 0, "1.0 0.0"}, {7, 3, 0, "1.0 0.0"}, {7, 0, 0, "-1.0 0.0"}, {7, -1, 0, "-1.0 0.0"}} do
            CmdSetPrintParameter(area, case[1], case[2], case[3], "")
            expectCode(0)
            local first, second, text = CmdGetPrintParameter(area, case[1])
            expect(first .. " " .. second, case[4])
            expect(text, "")
            expectCode(0)
        end
    )");
}

// CmdInsertNativeData returns 0 even when it fails, so the area's last error is what tells.
// CmdSaveToHandle with 1 clears the modified flag first; bad bytes must neither set it again, nor
// change the text, nor raise an alert.
TEST_F(InfoCommandsTest, SelectionsTravelAsBytes) {
    Run(R"(
        InsertText(area, "one two")
        SetSelection(area, 0, 3)
        CmdSetTextProperty(area, 8, 40)
        local bytes = CmdCopyAsNativeData(area)
        expectCode(0)
        local other = NewOffscreenArea()
        expect(CmdInsertNativeData(other, bytes), 0)
        expect(GetLastError(other), 0)
        expect(GetTextRange(other, 0, 99), "one")
        SetSelection(other, 0, 3)
        expect(CmdGetTextProperty(other, 8), 40.0)
        local alerts = 0
        host.answer(function() alerts = alerts + 1 end)
        CmdSaveToHandle(other, 1)
        for _, bad in ipairs{"", "text", bytes:sub(1, #bytes // 2)} do
            expect(CmdInsertNativeData(other, bad), 0)
            expect(GetLastError(other), 1074)
            expect(GetTextRange(other, 0, 99), "one")
            expect(select(5, GetStatistics(other)), 0) -- it isn't modified
        end
        expect(alerts, 0)
    )");
}

// Positions count from 0, so "Team" is at 4 behind the tab at 3. With a fourth argument of 1 case
// matters, and "team" is not found: -1. Data that are no document give -2. No area is involved, so
// the error reaches the error method with 0 as its sender.
TEST_F(InfoCommandsTest, StoredDocumentsAreSearched) {
    Run(R"(
        InsertText(area, "tea\tTeam")
        local bytes, code = CmdSaveToHandle(area, 0), 0
        function OnError(from, error) code = error assert(from == 0) end
        SetErrorMethod("OnError")
        for _, case in ipairs{
            {bytes, "team", 0, 0, 4, 0}, {bytes, "team", 0, 1, -1, 0}, {bytes, "tea", 1, 0, 0, 0}, {bytes, "\tT", 0, 1, 3, 0},
            {"abc", "a", 0, 0, -2, 1074}, {"", "a", 0, 0, -2, 1074},
        } do
            code = 0
            expect(CmdFindInDocumentData(table.unpack(case, 1, 4)), case[5])
            expect(code, case[6])
        end
    )");
}

TEST_F(InfoCommandsTest, DropsAreToldInTheStatusVariable) {
    Run(R"(
        for _, call in ipairs{CmdGetDropFirstPointer, CmdGetDropSecondPointer} do
            expect(call(area).blob, ("\0"):rep(42))
            expectCode(0)
        end
        expect(table.concat({CmdGetDropPosition(area)}, " "), "-1 0")
    )");
    // Set by hand, as no drop happens here. The footer reads as 2; the first header has no number
    // of its own and reads as -1, the same as no drop at all, but its position is still told.
    Document().GetPresentation().lastDrop = {kDefaultFooter, 7};
    Run(R"(expect(table.concat({CmdGetDropPosition(area)}, " "), "2 7"))");
    Document().GetPresentation().lastDrop = {kFirstHeader, 7};
    Run(R"(expect(table.concat({CmdGetDropPosition(area)}, " "), "-1 7"))");
}
