// What users wrote outlives damaged files, undone changes and programs that do things in an odd order.
#include "commands/CommandFixture.h"

#include "Host/Areas.h"

// Global script functions save the tests from repeating themselves. modified and text look at area
// when they are called, so they follow a test that puts another area there. damaged returns the
// first half of the saved bytes, which fails to load and leaves nothing to show. reopened saves
// and reads the file into a new area, whose error is left for the caller to check.
class KeptWorkTest : public CommandTest {
protected:
    KeptWorkTest() {
        // Double brackets take the path literally, whatever backslashes or quotes it has.
        Run("folder = [[" + preferences.folder.Ref().Path() + "]]");
        Run(R"(
            function modified(of) return select(5, GetStatistics(of or area)) == 1 end
            function text(of) return GetTextRange(of or area, 0, 999) end
            function damaged()
                local bytes = CmdSaveToHandle(area, 0)
                return bytes:sub(1, #bytes // 2)
            end
            function save(path)
                SaveDocumentFile(area, path, "")
                expectCode(0)
            end
            function reopened(path)
                save(path)
                local copy = NewOffscreenArea()
                OpenDocumentFile(copy, path, "")
                return copy
            end
        )");
    }
};

// After a failed load the document is empty. If it were still tied to letter.qvr, command 103
// would write that emptiness over the good file. Having no file, it asks for one instead, nobody
// answers, and the letter can still be opened. Command 101 then clears the area for the next way
// of loading.
TEST_F(KeptWorkTest, AFailedLoadUntiesTheDocumentFromItsFile) {
    Run(R"(
        local file = folder .. "/letter.qvr"
        for _, load in ipairs{CmdLoadFromPicture, LoadDocumentData, CmdLoadFromHandle} do
            InsertText(area, "Dear Ada")
            save(file)
            load(area, damaged())
            assert(GetLastError(area) ~= 0)
            expect(text(), "")
            CmdExecuteMenuCommand(area, 103) -- nobody chooses another file
            expectCode(0)
            OpenDocumentFile(area, file, "")
            expectCode(0)
            expect(text(), "Dear Ada")
            CmdExecuteMenuCommand(area, 101)
        end
    )");
}

// An area may replace what its record holds only after it could read it. Here the field starts
// with bytes that are no document, so saving is refused with 1012, whatever is typed or loaded
// into the area meanwhile.
TEST_F(KeptWorkTest, RecordsKeepWhatCannotBeRead) {
    Run(R"(
        letters = host.table("Kept Letters", {"Body_ blob"})
        InsertText(area, "new")
        new = CmdSaveToHandle(area, 0)
        good = damaged()
        letters:add{Body_ = "something else"}
    )");
    const auto table = int16_t(std::stoi(host.GetLanguage().Evaluate("letters.number")));
    // Made after the record was added, so the area meets the unreadable field right away.
    host::Area bound(plugIn, host::Area::kForInput, {.name = u"Body", .table = table, .bounds = {0, 0, 400, 300}});
    host.TakeAlerts();
    Run("area = " + std::to_string(bound.GetRef()));
    // Even a perfectly good document loaded by command does not entitle the area to overwrite the
    // field. Only the script itself, writing to the record directly, replaces it at the end.
    Run(R"(
        SaveDocument(area)
        expectCode(1012)
        expect(letters:read().Body_.blob, "something else")

        LoadDocumentData(area, new) -- whatever is there now
        SaveDocument(area)
        expectCode(1012)
        expect(letters:read().Body_.blob, "something else")
        letters:write{Body_ = new}
    )");
    // The record was changed behind the area's back. Reading it again, with success this time, is
    // what lets the area store into it from now on.
    bound.Load();
    host.TakeAlerts();
    // Loading damaged data blocks saving once more, or the empty result would wipe out the stored
    // letter. Typing and undoing leaves the document as empty as before, so the block holds. Only
    // text that stays, "newer", lifts it, and then the record takes the new document.
    Run(R"(
        local stored = letters:read().Body_
        expect(text(area), "new")

        LoadDocumentData(area, good) -- damaged: what the record has stays
        SaveDocument(area)
        expectCode(1012)
        expect(letters:read().Body_.blob, stored.blob)
        InsertText(area, "a slip")
        CmdExecuteMenuCommand(area, 1) -- and nothing is here again
        SaveDocument(area)
        expectCode(1012)
        expect(letters:read().Body_.blob, stored.blob)
        InsertText(area, "newer")
        SaveDocument(area)
        expectCode(0)
        expect(text(NewAreaFromData(letters:read().Body_)), "newer")
    )");
}

// The second name is longer than 31 characters and begins like the third, so names that are cut or
// compared by their start would get mixed up. The caret goes back by 2 to land in the paragraph
// just typed: "First" and its end make 6, and 4 is inside. Sheet 1 is "Normal", so 2 and 5 are the
// first and last of the four. A new sheet made after the deletion must not take over the old one's
// text on undo. Deleting 2 twice removes the first two names, as the next sheet moves up.
TEST_F(KeptWorkTest, DeletedStyleSheetsComeBackWithTheirText) {
    Run(R"(
        local names = {"First", "見出し、本文より大きい文字で書かれたもの、三十一文字より長い名前", "見出しの二", "Last"}
        for i, name in ipairs(names) do
            InsertText(area, name .. "\r")
            local sheet = CmdCreateStyleSheet(area, name, 1, "")
            SetSelection(area, select(2, GetSelection(area)) - 2, select(2, GetSelection(area)) - 2)
            CmdApplyStyleSheet(area, sheet)
            CmdSelectArea(area, 0)
            SetSelection(area, CmdCount(area, 0), CmdCount(area, 0))
        end
        local function sheets(of)
            local found, start = {}, 0
            for i = 1, 4 do
                SetSelection(of, start, start)
                local index = CmdGetTextProperty(of, 15)
                found[i] = index < 1 and "?" or (CmdGetStyleSheetInfo(of, math.tointeger(index)))
                start = select(2, CmdGetParagraphBounds(of)) + 1
            end
            return table.concat(found, "|")
        end
        expect(sheets(area), table.concat(names, "|"))
        for _, deleted in ipairs{2, 5} do
            CmdDeleteStyleSheet(area, deleted)
            local new = CmdCreateStyleSheet(area, "New " .. deleted, 1, "")
            CmdExecuteMenuCommand(area, 1)
            expect(sheets(area), table.concat(names, "|"))
            local copy = reopened(folder .. "/styles.qvr")
            expect(GetLastError(copy), 0)
            expect(sheets(copy), table.concat(names, "|"))
        end
        -- and between documents, whatever their names have in common
        SetSelection(area, 0, CmdCount(area, 0))
        local other = NewOffscreenArea()
        CmdInsertNativeData(other, CmdCopyAsNativeData(area))
        expect(sheets(other), table.concat(names, "|"))

        for i = 2, 3 do CmdDeleteStyleSheet(area, 2) end -- for good: their text has the first one
        local copy = reopened(folder .. "/styles.qvr")
        expect(GetLastError(copy), 0)
        expect(sheets(copy), "Normal|Normal|" .. names[3] .. "|" .. names[4])
    )");
}

// The order of the changes matters. Each one has to differ from the state before it: the lock is
// set before it is lifted, the view mode starts at 1 so that 0 is new, and the print settings were
// taken before scale and direction changed. The sheet is likewise made, modified and deleted in
// turn. Saving in between clears the flag, and i tells which change failed. Setting a property to
// the value it has is no change.
TEST_F(KeptWorkTest, WhateverIsStoredCountsAsAChange) {
    Run(R"(
        InsertText(area, "text")
        local settings = GetPrintSettings(area)
        SetViewMode(area, 1, -1, -1)
        local changes = {
            function() CmdSetDocumentProperty(area, 21, 2) end, function() CmdSetDocumentProperty(area, 29, 90) end,
            function() CmdSetDocumentProperty(area, 24, 2) end, function() CmdSetDocumentProperty(area, 37, 500) end,
            function() CmdSetPrintParameter(area, 3, 80, 0, "") end, function() CmdSetPrintParameter(area, 2, 2, 0, "") end,
            function() SetPrintSettings(area, settings) end, function() CmdSetLocked(area, 1) end,
            function() CmdSetLocked(area, 0) end, function() SetViewMode(area, 0, -1, -1) end,
            function() CmdExecuteMenuCommand(area, 303) end, function() CmdExecuteMenuCommand(area, 312) end,
            function() CreateStyleSheet(area, 1, "Old", 1, 12, 0, 0) end,
            function() ModifyStyleSheet(area, 1, "Older", 1, 12, 0, 0) end, function() DeleteStyleSheet(area, 1) end,
        }
        for i, change in ipairs(changes) do
            save(folder .. "/changes.qvr")
            assert(not modified(), i)
            change()
            expectCode(0)
            assert(modified(), i)
        end
        save(folder .. "/changes.qvr")
        CmdSetDocumentProperty(area, 24, CmdGetDocumentProperty(area, 24)) -- to what it is
        assert(not modified())
    )");
}

// Nine columns do not fit into a width of 300 and are refused with 1080. A width of 50 is kept,
// however, and reading the document back must not widen it to what a printer could manage. The
// extra parentheses keep only the first of the values returned.
TEST_F(KeptWorkTest, PagesComeBackAsTheyWereMade) {
    Run(R"(
        CmdSetDocumentProperty(area, 21, 2) -- lengths in points
        CmdSetDocumentProperty(area, 37, 300)
        CmdSetDocumentProperty(area, 24, 9) -- columns without any room
        expectCode(1080)
        CmdSetPrintParameter(area, 3, 80, 0, "")
        CmdSetDocumentProperty(area, 37, 50) -- narrower than what a printer leaves blank
        local copy = NewAreaFromData(CmdSaveToHandle(area, 0))
        expect(GetLastError(copy), 0)
        expect((CmdGetPrintParameter(copy, 3)), 80)
        expect(CmdGetDocumentProperty(copy, 37), 50)
    )");
}

// Printing for each record puts other pictures and names into the fields for a while. Afterwards
// the typed "PS" must still be the last step to undo, and undoing it must lead back to the state
// that was saved, hence not modified. The second round does the same after command 314.
TEST_F(KeptWorkTest, LettersWithPicturesCanBeFollowedByUndo) {
    Run(R"(
        local friends = host.table("Friends with Faces", {"Name text", "Face picture"})
        for _, name in ipairs{"Ada", "Grete"} do
            InsertText(area, name)
            friends:add{Name = name, Face = CmdGetPageImage(area, 1)}
        end
        friends:read(friends:select())
        host.printTo(folder .. "/faces.pdf")
        for shown = 0, 1 do
            local letter = NewOffscreenArea()
            CmdSetOption(letter, 2, 1, "")
            for _, field in pairs(friends.fields) do InsertField(letter, friends.number, field, "", 0, 0) end
            if shown == 1 then CmdExecuteMenuCommand(letter, 314) end
            SaveDocumentFile(letter, folder .. "/faces" .. shown, "")
            InsertText(letter, "PS")
            PrintMergeRecords(letter, friends.number, 0)
            expectCode(0)
            CmdExecuteMenuCommand(letter, 1)
            assert(not text(letter):find("PS"))
            assert(not modified(letter))
        end
        host.printTo(nil)
    )");
}

// The method called open swaps the whole document while a command is still at work on it. isLong
// starts as nil, so the long text comes first and then the two take turns, which makes the page
// count grow or shrink midway. The command has to finish without an error on what is there now.
// The undo steps of the old document must be gone as well: after "after" is undone, a second undo
// finds nothing and must not bring back "before".
TEST_F(KeptWorkTest, MethodsMayOpenAnotherDocumentMeanwhile) {
    Run(R"(
        local friends = host.table("Friends to Write To", {"Name text"})
        for _, name in ipairs{"Ada", "Grete"} do friends:add{Name = name} end
        friends:read(friends:select())
        host.printTo(folder .. "/meanwhile.pdf")
        InsertText(area, string.rep("a page of its own\r", 100))
        local long = CmdSaveToHandle(area, 0)
        CmdExecuteMenuCommand(area, 101)
        InsertField(area, friends.number, friends.fields.Name, "", 0, 0)
        local letter = CmdSaveToHandle(area, 0)
        function open() CmdLoadFromHandle(area, isLong and letter or long) isLong = not isLong end
        local function recompute() RecomputeExpressions(area) end
        local function print() PrintDocument(area, 0, 1) end
        local function merge() PrintMergeRecords(area, friends.number, 0) end
        for _, case in ipairs{{7, print}, {7, merge}, {9, recompute}, {9, merge}} do
            InsertText(area, "before")
            SetEventMethod(area, case[1], "open")
            case[2]()
            SetEventMethod(area, case[1], "")
            expectCode(0)
            local now = text()
            assert(not now:find("before"))
            InsertText(area, "after")
            for i = 1, 2 do -- there is but one step
                CmdExecuteMenuCommand(area, 1)
                expect(text(), now)
            end
        end
        host.printTo(nil)
    )");
}

// The lock is stored with the document, so loading a locked one takes bold away and loading a free
// one gives it back. The fourth value of CmdGetMenuCommandInfo is 1 while a command can be used.
// LockInterface is a separate lock: switching it on and off must not lift the document's own.
TEST_F(KeptWorkTest, LocksComeAndGoWithTheirDocument) {
    Run(R"(
        local bold = 502
        local function canEdit(of) return select(4, CmdGetMenuCommandInfo(of, bold)) == 1 end
        InsertText(area, "text")
        local free = CmdSaveToHandle(area, 0)
        CmdSetLocked(area, 1)
        local locked = CmdSaveToHandle(area, 0)
        local other = NewOffscreenArea()
        assert(canEdit(other))
        CmdLoadFromHandle(other, locked)
        assert(not canEdit(other))
        LockInterface(other, 1)
        LockInterface(other, 0)
        assert(not canEdit(other))
        CmdLoadFromHandle(other, free)
        assert(canEdit(other))
    )");
}

// Native and RTF contents are each opened under fitting, wrong and missing extensions, and with no
// kind, a right one or a wrong one. What is in the file decides every time. The kind also goes
// into the file name, so no case reads what another has written.
TEST_F(KeptWorkTest, FilesAreWhatTheyHoldNotWhatTheyAreCalled) {
    Run(R"(
        InsertText(area, "Dear Ada")
        save(folder .. "/native.qvr")
        SaveDocumentFile(area, folder .. "/rtf.rtf", "RTF ")
        local native, rtf = host.readFile(folder .. "/native.qvr"), host.readFile(folder .. "/rtf.rtf")
        for _, case in ipairs{{"a.rtf", native}, {"a.txt", native}, {"b.qvr", rtf}, {"c.txt", rtf}, {"d", rtf}, {"e", native}} do
            for _, kind in ipairs{"", "RTF ", "TEXT"} do
                local file, other = folder .. "/" .. kind .. case[1], NewOffscreenArea()
                host.writeFile(file, case[2])
                OpenDocumentFile(other, file, kind)
                expect(GetLastError(other), 0)
                expect(text(other), "Dear Ada")
            end
        end
    )");
}

// The text lies at the end of the bytes with two for each character. Six bytes less cost three
// characters and leave "Dear " with its space; a seventh splits the next one, which is dropped
// whole, leaving "Dear". The loss is told with 1097 while the rest can still be used.
TEST_F(KeptWorkTest, DocumentsThatWereCutOffSaySo) {
    Run(R"(
        InsertText(area, "Dear Ada")
        local bytes = CmdSaveToHandle(area, 0)
        for _, case in ipairs{{0, "Dear Ada", 0}, {6, "Dear ", 1097}, {7, "Dear", 1097}} do
            local copy = NewAreaFromData(bytes:sub(1, #bytes - case[1]))
            expect(GetLastError(copy), case[3])
            expect(text(copy), case[2])
        end
    )");
}

// The second area opened the file before the first one saved it again, so its own save would throw
// away ", yours". Command 103 must notice that the file has changed since and ask for another one.
// With no answer nothing is written, and the second document stays modified, so its text is not
// taken for saved.
TEST_F(KeptWorkTest, FilesThatOthersHaveChangedAreNotReplaced) {
    Run(R"(
        local file, other = folder .. "/letter.qvr", NewOffscreenArea()
        InsertText(area, "Dear Ada")
        save(file)
        OpenDocumentFile(other, file, "")
        InsertText(area, ", yours")
        CmdExecuteMenuCommand(area, 103)
        CmdExecuteMenuCommand(area, 101) -- it has done with the file
        InsertText(other, "Mine: ")
        CmdExecuteMenuCommand(other, 103) -- nobody chooses another file
        assert(modified(other))
        OpenDocumentFile(area, file, "")
        expect(text(), "Dear Ada, yours")
    )");
    // One alert in all, for the save that was held back; the first area's save of its own file
    // raises none.
    EXPECT_EQ(host.TakeAlerts().size(), 1u);
}
