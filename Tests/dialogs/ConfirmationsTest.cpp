/*
 * Checks the questions asked before a document is replaced, closed, converted, repaired or printed
 * on other paper. Most tests run Lua scripts, and a global set by one Run, such as folder or
 * older, serves the next Run of the same test. In the scripts, asked(action, answer) runs the
 * action, hands each dialog to answer and gives the name of the first form, or nil if none came;
 * show does the like for a command number. An answer clicks a button, sets fields, or returns
 * false to dismiss the dialog. Lua's error as the answer stands where no dialog may appear.
 */
#include "dialogs/DialogFixture.h"
#include "dialogs/xVergoConfirmations.h"
#include "support/OlderDocument.h"

#include <gmock/gmock.h>

// Closing a form, New and Open ask whether changes are saved.
TEST_F(DialogTest, ChangesAreNotLostWithoutAQuestion) {
    // Command 101 begins a new document, so text() tells afterwards whether the old one was given
    // up. When closing, butYes alone doesn't suffice: it leads to the File dialog, and dismissing
    // that leaves the form open. The global closed therefore stays false until butNo is clicked.
    Run(R"(
        local function close() closed = form:close() end
        local function new() CmdExecuteMenuCommand(area, 101) end
        local function text() return GetTextRange(area, 0, 100) end

        expect(asked(new, error), nil) -- nothing was changed
        InsertText(area, "Dear Ada")
        expect(asked(new, function(d) d:click("butCancel") end), "vgCanDelete")
        expect(text(), "Dear Ada")
        expect(asked(new, function(d) d:click("butNo") end), "vgCanDelete")
        expect(text(), "")

        InsertText(area, "Dear Ada")
        expect(asked(close, function(d) return false end), "vgCanDelete")
        expect(closed, false)
        asked(close, function(d)
            if d.form == "File" then return false end
            d:click("butYes")
        end)
        expect(closed, false)
        asked(close, function(d) d:click("butNo") end)
        expect(closed, true)
    )");
}

// A record stores what takes its letter's place, and nobody could undo that. Programs mean what they say.
TEST_F(DialogTest, ALetterIsntReplacedWithoutAQuestion) {
    // Both scripts use this folder. The second opens the offer files that the first saved, and a
    // letter may go without a question as long as its file still has it. An edit brings the
    // question back, even if SaveDocumentFile has written a copy, but saving with the s key
    // settles it. So does a copy without an edit, while rewriting the file behind the letter's
    // back brings the question again. Answering butYes saves copy1.qvr and copy2.qvr, which are
    // read back at the end to show that the words were kept.
    const TemporaryFolder folder;
    // A raw string can't take in a C++ value, so the path reaches the scripts as a global.
    Run("folder = '" + folder.Path("") + "'");
    // Each case has an edit, an action and whether vgReplaceLetter must come. Case 1 works on
    // record 2, as record 1 was added before the loop; going to record 1 and back stores the edit,
    // so no question can be due to unsaved changes. Words in any area and pictures count as a
    // letter, blanks alone don't. Keys ask and a program's own command 101 doesn't, even when a
    // key set it off, as in BeginAnew. PassOn hands on the very command that the key gave, and so
    // it asks.
    Run(R"(
        local letters = host.table("Kept Letters", {"Letter_ blob"})
        letters:add{}
        form = host.form{areas = {letter = {0, 0, 600, 400}}, fields = {letter = "Kept Letters.Letter"}}
        area = form.letter
        file = folder .. "/offer.qvr"
        function text() return GetTextRange(area, 0, 100) end
        function write(words) return function() InsertText(area, words) end end
        function new() form:key("n", "command") end
        function open() form:key("o", "command") end
        function run() CmdExecuteMenuCommand(area, 101) end
        function byMethod(method, press)
            return function()
                CmdSetCommandMethod(area, method)
                press()
                CmdSetCommandMethod(area, "")
            end
        end
        function PassOn(of, command) CmdExecuteMenuCommand(of, command) end
        function BeginAnew(of) CmdExecuteMenuCommand(of, 101) end
        local function inText(number)
            return function()
                CmdSelectArea(area, number)
                InsertText(area, "Harbour Works")
                CmdSelectArea(area, 0)
            end
        end
        local function picture(page) return function() CmdInsertPicture(area, CmdGetPageImage(area, 1), page, 2, 2, 0, 0) end end
        InsertText(area, "Our offer")
        SaveDocumentFile(area, file, "")
        SaveDocumentFile(area, folder .. "/offer.rtf", "RTF ")

        local function nothing() end
        for number, case in ipairs{
            {write "Dear Ada", new, true}, {write "Dear Ada", open, true}, {inText(1), new, true}, {inText(2), new, true},
            {picture(0), new, true}, {picture(1), new, true}, {nothing, new, false}, {write " \r\t\r", new, false},
            {write "Dear Ada", run, false}, {write "Dear Ada", byMethod("PassOn", new), true},
            {write "Dear Ada", byMethod("BeginAnew", open), false},
        } do
            letters:add{}
            case[1]()
            letters:read(1)
            letters:read(number + 1) -- nothing is unsaved
            local before, question = text()
            variables.OK = nil
            asked(case[2], function(d)
                if d.form == "File" then d.path = file return end
                question = d.form
                d:click("butCancel")
            end)
            expect(question, case[3] and "vgReplaceLetter" or nil)
            if question then expect(text(), before) end
            if case[2] ~= new and case[2] ~= open and question then expect(variables.OK, 0) end
        end
    )");
    // Whoever has it in the file that he opened isn't asked, nor is anybody's copy lost.
    Run(R"(
        local copies = 0
        local function take(button, path)
            return function(d)
                if d.form ~= "File" then d:click(button) return end
                if d.saving then copies = copies + 1 end
                d.path = d.saving and folder .. "/copy" .. copies .. ".qvr" or path
            end
        end
        local function save() form:key("s", "command") end
        local function copy() SaveDocumentFile(area, folder .. "/saved.qvr", "") end
        local function another() os.remove(file) host.writeFile(file, "another one") end
        for _, path in ipairs{file, folder .. "/offer.rtf"} do
            asked(new, take "butNo")
            expect(asked(open, take("butNo", path)), "File")
            expect(text(), "Our offer")
            host.idle(70) -- it is in the record
            expect(asked(new, error), nil)
        end
        for _, steps in ipairs{
            {write "My words", "vgReplaceLetter"}, {write "My words", copy, "vgReplaceLetter"},
            {write "My words", save, nil}, {copy, nil}, {another, "vgReplaceLetter"},
        } do
            asked(open, take("butNo", file))
            local wanted
            for _, step in ipairs(steps) do
                if type(step) == "function" then step() else wanted = step end
            end
            expect(asked(new, take "butNo"), wanted)
            expect(text(), "")
        end
        for _, words in ipairs{"Dear Ada", "Dear Bob"} do
            InsertText(area, words)
            SaveDocumentFile(area, folder .. "/saved.qvr", "")
            expect(asked(new, take "butYes"), "vgReplaceLetter")
            expect(text(), "")
        end
        for number, words in ipairs{"Dear Ada", "Dear Bob"} do
            OpenDocumentFile(area, folder .. "/copy" .. number .. ".qvr", "")
            expect(text(), words)
        end
        InsertText(area, "!")
        asked(new, function(d) return d.form ~= "File" end) -- who gives the copy no name keeps the letter
        expect(text(), "Dear Bob!")
        expect(asked(run, error), nil) -- a program is asked nothing, whatever has changed
        expect(text(), "")
    )");
}

TEST_F(DialogTest, ALinkToAFileAsksBeforeItReplacesALetter) {
    const TemporaryFolder folder;
    Run("path = '" + folder.Path("prices.qvr") + "'");
    // The click at 60, 121 follows the link. Before it, idling gets the bound letter into its
    // record, so the question is about replacing it and not about unsaved changes. butCancel keeps
    // the link's own text, butNo lets the file's text take its place.
    Run(R"(
        InsertText(area, "Our prices")
        SaveDocumentFile(area, path, "")
        host.table("Linked Letters", {"Letter_ blob"}):add{}
        local bound = host.form{areas = {letter = {0, 0, 600, 400}}, fields = {letter = "Linked Letters.Letter"}}
        CmdInsertHyperlink(bound.letter, 2, 1, path, "all of our prices", 0)
        for _, case in ipairs{{"butCancel", "all of our prices"}, {"butNo", "Our prices"}} do
            host.idle(70)
            expect(asked(function() bound:click(60, 121) end, function(d) d:click(case[1]) end), "vgReplaceLetter")
            expect(GetTextRange(bound.letter, 0, 100), case[2])
        end
    )");
}

// Its shortcuts close a window, or the host with all of them. One that stays keeps the host.
TEST_F(DialogTest, TheHostAsksForEveryWindow) {
    // press sends a key to the second window and gives each question the next button; comparing
    // the counts shows that no question was left out or added. In the last press butNo gives up
    // the second window and butCancel keeps the first. Hence a further key to the closed window
    // raises an error, for which pcall gives false, while the first still has its text.
    Run(R"(
        local other = host.form{areas={letter={0, 0, 600, 400}}}
        InsertText(area, "Dear Ada")
        InsertText(other.letter, "Dear Bob")
        local function press(key, ...)
            local buttons, count = {...}, 0
            asked(function() other:key(key, "command") end, function(d)
                expect(d.form, "vgCanDelete")
                count = count + 1
                d:click(buttons[count])
            end)
            expect(count, #buttons)
        end
        press("w", "butCancel")
        press("q", "butCancel")
        press("q", "butNo", "butCancel")
        expect(pcall(other.key, other, "a"), false)
        expect(GetTextRange(area, 0, 100), "Dear Ada")
    )");
}

// A document that can't be written where its user wants it stays open.
TEST_F(DialogTest, AFailedSaveKeepsTheWindow) {
    // Three dialogs follow one another: the question, the File dialog, which gets a path in a
    // folder that doesn't exist, and the alert about the failure. told stays nil unless the alert
    // comes, so its type is what proves that the user heard of it.
    Run(R"(
        InsertText(area, "Dear Ada")
        local told
        asked(function() expect(form:close(), false) end, function(d)
            if d.form == "vgCanDelete" then d:click("butYes") end
            if d.form == "File" then d.path = "/no/such/folder/letter.qvr" end
            if d.form == "Alert" then told = d.text end
        end)
        expect(type(told), "string")
        expect(GetTextRange(area, 0, 100), "Dear Ada")
    )");
}

// A program without anybody behind it isn't kept from closing.
TEST_F(DialogTest, NobodyIsAsked) { Run("InsertText(area, 'Dear Ada') expect(form:close(), true)"); }

// Whoever can't be asked, because the host's files have gone, stays.
TEST_F(DialogTest, AQuestionWithoutItsFormKeepsTheWindow) {
    using Question = xVergoThreeWayDialog;
    // Both rounds offer kNo to Ask. It comes back when the host's answer is nil, but with an
    // answer to call, the missing form turns it into kCancel, which keeps the window.
    for (const auto& [answer, expected] : {std::pair("error", Question::kCancel), {"nil", Question::kNo}}) {
        // The answer is pasted in without quotes, so error means Lua's function and not a text.
        Run(std::string("host.answer(") + answer + ")");
        EXPECT_EQ(Question(nullptr, "vgGone", true).Ask(Question::kNo), expected) << answer;
    }
    // The missing form must be reported too; Contains allows other complaints beside it.
    EXPECT_THAT(host::StandInHost::TakeComplaints(), testing::Contains("service -449: there is no form vgGone"));
}

TEST_F(DialogTest, TellsItsVersion) {
    Run(R"(show(10, function(d)
        expect(d.vVersion, "1.0")
        assert(#d.vPrefFile > 0)
    end))");
}

TEST_F(DialogTest, TellsOfRepairsUntilItsUserHasHeardEnough) {
    const TemporaryFolder folder;
    // The group's closing brace is missing, which is the damage to repair; the text itself is
    // whole.
    WriteContents(folder.Path("cut.rtf"), "{\\rtf1 Dear Ada");
    Run("path = '" + folder.Path("cut.rtf") + "'");
    // The file is opened three times but the repair is told of only twice. At the second notice
    // told is 2, so the check box is set, and the third opening repairs in silence. The text has
    // to arrive each time, told or not. The question about changes may come in between and is
    // answered with butNo, so that the next opening can go on.
    Run(R"(
        local told = 0
        for _ = 1, 3 do
            show(102, function(d)
                if d.form == "File" then d.path = path end
                if d.form == "vgCanDelete" then d:click("butNo") end
                if d.form ~= "vgRepair" then return end
                told = told + 1
                d.ckbAlwaysRepair = told == 2
            end)
            expect(GetTextRange(area, 0, 100), "Dear Ada")
        end
        expect(told, 2)
    )");
}

// A record keeps its document of the older format until its user agrees to another one.
TEST_F(DialogTest, OlderDocumentsAreConvertedWithLeave) {
    const TemporaryFolder folder;
    const std::vector<uint8_t> older = MakeOlderDocument("document(para('Dear Ada'))");
    WriteContents(folder.Path("older"), std::string(older.begin(), older.end()));
    // The bytes go through a file because they may include quotes or zeros, which can't simply be
    // pasted into a script.
    Run("older = host.readFile('" + folder.Path("older") + "')");
    Run("OpenDocumentFile(form.letter, '" + folder.Path("older") + "', 'QVR7')"); // as files of both are called
    Run("expect(GetTextRange(form.letter, 0, 100), 'Dear Ada')");
    // edit binds a form to a record and adds words, so that something has to be stored;
    // expectClose closes it and compares the stored blob with the older one. Dismissing vgConvert
    // leaves the blob alone: reading the record again then asks nothing, but closing asks anew and
    // the form stays. Only giving up the words at vgRecordRefused closes it with the older blob
    // intact. Once ckbAlwaysConvert is set for record 1, record 2 is converted without a question.
    Run(R"(
        local letters = host.table("Letters", {"Letter_ blob"})
        for _ = 1, 2 do letters:add{Letter_ = {blob = older}} end
        local function edit(record)
            letters:read(record)
            local bound = host.form{areas={letter={0, 0, 600, 400}}, fields={letter="Letters.Letter"}}
            expect(GetTextRange(bound.letter, 0, 100), "Dear Ada")
            InsertText(bound.letter, "My ")
            return bound
        end
        local function expectClose(bound, answer, form, isOlder)
            expect(asked(function() expect(bound:close(), true) end, answer), form)
            expect(letters:read().Letter_.blob == older, isOlder)
        end
        local bound = edit(1)
        expect(asked(function() letters:read() end, function() return false end), "vgConvert") -- or it lacks his words
        expect(asked(function() letters:read() end, error), nil)
        expect(asked(function() expect(bound:close(), false) end, function() return false end), "vgConvert")
        expect(GetTextRange(bound.letter, 0, 100), "My Dear Ada") -- who refuses stays, or gives it up
        local function discard(d) return d.form == "vgRecordRefused" and d:click("butNo") end
        expectClose(bound, discard, "vgConvert", true)
        expectClose(edit(1), function(d) d.ckbAlwaysConvert = true end, "vgConvert", false)
        expectClose(edit(2), error, nil, false)

        letters:add{Letter_ = {blob = older}}
        bound = host.form{areas={letter={0, 0, 600, 400}}, fields={letter="Letters.Letter"}}
        InsertText(bound.letter, "My ")
    )");
    // Evaluate gives text, while CountStored wants the table's number as an integer.
    const int32_t table = std::stoi(host.GetLanguage().Evaluate("host.table('Letters').number"));
    // The count may include what was stored earlier, so only its growth is compared.
    const int64_t before = host.GetTables().CountStored(table, 1);
    // The script ended with unsaved words in a third older record. The pause has to store them
    // once, and needs no question because converting was agreed to for good.
    Run("host.idle(70)"); // a pause
    EXPECT_EQ(host.GetTables().CountStored(table, 1), before + 1);
}

// Nobody is asked about a new letter because the one before was older, or couldn't be read.
TEST_F(DialogTest, OnlyOlderDocumentsAreConverted) {
    const TemporaryFolder folder;
    const std::vector<uint8_t> older = MakeOlderDocument("document(para('Dear Ada'))");
    WriteContents(folder.Path("older"), std::string(older.begin(), older.end()));
    Run("older = host.readFile('" + folder.Path("older") + "')");
    // Each round binds a form to a record that is older or unreadable, then adds an empty one, to
    // which the form moves on. Opening may bring up a dialog, so it is wrapped in asked with an
    // answer that does nothing. What is typed afterwards belongs to the new record and must be
    // stored on closing without any dialog; the length of the blob proves that it was.
    Run(R"(
        local letters = host.table("Mixed Letters", {"Letter_ blob"})
        for _, stored in ipairs{{blob = older}, {blob = "neither of them"}} do
            letters:add{Letter_ = stored}
            local bound
            asked(function() bound = host.form{areas={letter={0, 0, 600, 400}}, fields={letter="Mixed Letters.Letter"}} end,
                  function() end)
            letters:add{}
            InsertText(bound.letter, "New")
            expect(asked(function() expect(bound:close(), true) end, error), nil)
            assert(#letters:read().Letter_.blob > 0)
        end
    )");
}

// A file of pages is never proposed in the document's own place.
TEST_F(DialogTest, PagesGoIntoAFileOfTheirOwn) {
    const TemporaryFolder folder;
    Run("folder = '" + folder.Path("") + "'");
    // proposed notes the name in the File dialog and dismisses it, so no pages are written. Only
    // the part after the last dot is exchanged: "Dr. Wren.qvr" gives "Dr. Wren.pdf", with the dot
    // after "Dr" kept. Once the option is set to an empty text, the document's name no longer
    // counts and "Document.pdf" is proposed.
    Run(R"(
        form:close()
        form = host.form{areas = {letter = {0, 0, 600, 400}}}
        InsertText(form.letter, "Dear Ada")
        SaveDocumentFile(form.letter, folder .. "Dr. Wren.qvr", "")
        InsertText(form.letter, "!")
        local function proposed()
            local name
            asked(function() CmdExecuteMenuCommand(form.letter, 108) end, function(d)
                name = d.name
                return d.form ~= "File"
            end)
            return name
        end
        expect(proposed(), "Dr. Wren.pdf")
        CmdSetOption(form.letter, 7, 1, "")
        expect(proposed(), "Document.pdf")
    )");
}

// Asks for A5 in the print dialog, which the document doesn't have, and tries each answer to the
// question that follows: print nothing, print and keep the document's paper, or print and take
// over the new one.
TEST_F(DialogTest, OtherPaperIsTakenKeptOrRefused) {
    const TemporaryFolder folder;
    Run("pages = '" + folder.Path("pages.pdf") + "'");
    // print removes the file first, so that being able to read it afterwards shows that this very
    // round printed; after butCancel pcall gives false. The height is read in points: A5 is 210 mm
    // high, and 210 / 25.4 * 72 is about 595. butYes has to come last, because it changes the
    // height that the other two answers are compared with. printTo(nil) ends the printing into the
    // file.
    Run(R"(
        host.printTo(pages)
        InsertText(area, "Dear Ada")
        CmdSetDocumentProperty(area, 21, 2) -- lengths in points
        local function height() return CmdGetDocumentProperty(area, 38) end
        local before = height()
        local function print(button)
            os.remove(pages)
            show(108, function(d)
                if d.form == "Print" then d.paper = "A5" end
                if d.form == "vgPaperSize" then d:click(button) end
            end)
            return pcall(host.readFile, pages)
        end
        expect(print("butCancel"), false) expect(height(), before)
        expect(print("butNo"), true)      expect(height(), before)
        expect(print("butYes"), true)     expect(height(), 595)
        host.printTo(nil)
    )");
}
