// qohost as its users run it.
#include "support/Folders.h"
#include "support/PrintServer.h"
#include "support/RunCommand.h"

#include <filesystem>
#include <gmock/gmock.h>

TEST(Program, AnswersWithItsOutputAndExitCode) {
    const TemporaryFolder folder;
    const std::string program = folder.Path("program.lua");
    // Programs and the end of what they print, with both outputs merged and the exit code last. A
    // mistake in the program itself gives 1, one in an event method is told but leaves 0. Bytes
    // that aren't UTF-8 and the escape character come out as a replacement character.
    const struct {
        const char* text;
        const char* output; // error output and exit code included
    } cases[] = {
        {"print(arg[1], GetErrorText(999) == '')", "hi\ttrue\n0\n"},
        {"host.writeFile(arg[0] .. '.txt', 'a\\0b') print(#host.readFile(arg[0] .. '.txt'))", "3\n0\n"},
        {"\nGetFontName('x')", "program.lua:2: GetFontName, value 1: whole number expected, got string\n1\n"},
        {"host.form{}:click('left', 1)", "program.lua:1: number expected, got string\n1\n"},
        {"host.form{widht = 100}", "program.lua:1: a form has no widht\n1\n"},
        {"host.form{areas = {a = {0, 0, 99, 99}}, fields = {b = 'C.D'}}", "program.lua:1: the form has no area b\n1\n"},
        {"host.form{}:key('a', 'contrl')",
         "program.lua:1: there is no modifier contrl, only command, shift, option and control\n1\n"},
        {"host.form{areas = {a = {0, 0, 99, 99}}, fields = {a = 'C.D'}}",
         "program.lua:1: there is no table C with a field D_ for the area a\n1\n"},
        {"host.form{fields = 'C.D'}", "program.lua:1: fields are a table, got string\n1\n"},
        {"host.writeFile(arg[0])", "program.lua:1: text expected, got nil\n1\n"},
        {"host.table('People', {'Name alpha'}):select('Name = ?')",
         "program.lua:1: the condition takes 1 values, not 0\n1\n"},
        {"host.answer(function(dialog)\n dialog:click('butNone') end) CmdExecuteMenuCommand(NewOffscreenArea(), 408)",
         "program.lua:2: vgNewArray has no object \"butNone\"\n1\n"},
        {"host.table('People', {'Born date'}):add{Born = '1.1.2020'}",
         "program.lua:1: Born takes a value of the type date\n1\n"},
        {"local t = host.table('People', {'Name alpha'}) t:add{Name = 'M\u00FCller'} t:add{Name = 'M\\xFCller'}",
         "program.lua:1: text in UTF-8 expected, got M\uFFFDller\n1\n"},
        {"host.table('People', {'Letter blob'}):add{Leter = '\\0\\xFC'}", "program.lua:1: table People has no column named Leter\n1\n"},
        {"host.table('People', {'Born date'}):add{Born = {day = 1.5, month = 3, year = 2020}}",
         "program.lua:1: day takes a whole number\n1\n"},
        {"local t = host.table('People', {'Age integer'}) t:add{Age = 7.0} t:add{Age = 1.5}",
         "program.lua:1: Age takes a value of the type integer\n1\n"},
        {"SetEventMethod(0, 9, 'Nope') local a = NewOffscreenArea() SetEventMethod(a, 9, 'Nope') "
         "RecomputeExpressions(a)",
         "program.lua:1: there is no method Nope\n0\n"},
        {"local a = NewOffscreenArea() SetEventMethod(a, 9, '\x1B[2J') RecomputeExpressions(a)",
         "program.lua:1: there is no method \uFFFD[2J\n0\n"}, // nothing that a terminal obeys
        {"function OnError()\n error('in the method') end SetErrorMethod('OnError') GetSelection(5) print('on')",
         "program.lua:2: in the method\n1\n"},
        // Methods begin afresh after one that failed, and whoever typed hears of that.
        {R"(form = host.form{areas = {a = {0, 0, 600, 400}}}
            function Key(area, _, _, _, _, key)
                if key == 33 then error("broke") end
                if key == 64 then InsertText(area, "one") InsertText(area, "two") return 1 end
            end
            SetEventMethod(form.a, 0, "Key")
            print(select(2, pcall(form.type, form, "a!b@c@")))
            print(GetTextRange(form.a, 0, 99)))",
         "program.lua:3: broke\na!bonetwoconetwo\n0\n"},
        {R"(local people = host.table("People", {"Code alpha"})
            for _, code in ipairs{"007", "008", "009"} do people:add{Code = code} end
            function Prepare() if people:read().Code == "008" then error("no balance") end end
            local a = NewOffscreenArea()
            SetEventMethod(a, 9, "Prepare")
            host.printTo(arg[0] .. ".pdf")
            print(select(2, pcall(PrintMergeRecords, a, people.number, 0)))
            print(GetLastError(a), GetPrintingPage()))",
         "program.lua:3: no balance\n1081\t2\n0\n"},
        {R"(local people, a = host.table("People", {"Code alpha"}), NewOffscreenArea()
            people:add{Code = "007"}
            SetEventMethod(a, 9, "Prepaer")
            host.printTo(arg[0] .. ".pdf")
            PrintMergeRecords(a, people.number, 0)
            print(GetLastError(a), GetPrintingPage()))",
         "program.lua:5: there is no method Prepaer\n1081\t1\n0\n"},
    };
    // In the row with the method Key, typing a!b@c@ fails at ! (33), which is still typed; each @
    // (64) inserts one and two and returns 1, so it isn't typed itself: a!bonetwoconetwo. In the
    // row with Prepare, the record 008 fails, and printing ends with error 1081 at page 2, before
    // 009.
    for (const auto& [text, output] : cases) {
        WriteContents(program, text);
        // Compares only the end, because messages begin with the path of the program, which lies
        // in a temporary folder. hi becomes arg[1].
        EXPECT_THAT(RunCommand("./qohost " + program + " hi 2>&1; echo $?"), testing::EndsWith(output)) << text;
    }
    EXPECT_THAT(RunCommand("./qohost 2>&1; echo $?"),
                testing::AllOf(testing::StartsWith("qohost "), testing::EndsWith("\n1\n")));
}

// However the program is named, and wherever it is started and has its data.
TEST(Program, FindsTheFilesBesideIt) {
    const TemporaryFolder folder;
    for (const char* name : {"own/program", "own/real/deep", "data", "start"})
        std::filesystem::create_directories(folder.Path(name));
    // Through the link, ../link/../d.txt means own/real/d.txt. Shortening the path as text,
    // without asking the file system, would lead to own/d.txt instead.
    std::filesystem::create_symlink("real/deep", folder.Path("own/link"));
    // Saves each path as the text of its own document, opens it again by variables.Document and
    // compares, then selects all so that the next one replaces it. The folder missing doesn't
    // exist, and saving there gives error 1012. A run in which the asserts hold prints nothing.
    WriteContents(folder.Path("own/program/run.lua"), R"(
        local area = NewOffscreenArea()
        for _, path in ipairs{"a.txt", "./b.txt", "../c.txt", "../link/../d.txt"} do
            InsertText(area, path)
            SaveDocumentFile(area, path, "RTF ")
            assert(GetLastError(area) == 0)
            SetSelection(area, 0, 99)
            OpenDocumentFile(area, variables.Document, "")
            assert(GetLastError(area) == 0 and GetTextRange(area, 0, 99) == path)
            SetSelection(area, 0, 99)
        end
        SaveDocumentFile(area, "missing/e.txt", "RTF ")
        assert(GetLastError(area) == 1012)
        CmdSetPrintParameter(area, 9, 2, 0, "f.pdf")
        PrintDocument(area, 0, 1)
        assert(GetLastError(area) == 0)
    )");
    const std::string host = std::filesystem::absolute("qohost");
    for (const char* program : {"run.lua", "./run.lua", "../program/run.lua", ".././/program/./run.lua"}) {
        const std::string start = "cd " + folder.Path("own/program") + " && \"" + host + '"';
        // With the second, the database lies in another folder, which must not draw the documents
        // there.
        for (const char* options : {" ", " --database ../../data/x.db "}) {
            EXPECT_EQ(RunCommand(start + options + program + " 2>&1"), "") << program;
            // remove() is true only for a file that was there, so this checks the places and
            // clears them for the next round.
            for (const char* file :
                 {"own/program/a.txt", "own/program/b.txt", "own/c.txt", "own/real/d.txt", "own/program/f.pdf"})
                EXPECT_TRUE(std::filesystem::remove(folder.Path(file))) << program << ' ' << file;
        }
    }
}

// Documents that forms keep in records, while programs and a full disk get in their way.
TEST(Program, FormsLoseNoDocument) {
    const TemporaryFolder folder;
    const std::string program = folder.Path("program.lua"), database = folder.Path("letters.db");
    const std::string run = "./qohost --database " + database + " " + program + " 2>&1";
    WriteContents(program, "host.table('Letters', {'Name text', 'Body_ blob'}):add{Name = 'Ada'} "
                           "host.table('Letters'):add{Name = 'Grete'}");
    EXPECT_EQ(RunCommand(run), "");
    // The trigger stands for the full disk: it refuses an update whose Body_ is longer than
    // 100000. The program later inserts long 50000 times, 200000 characters, which is too much,
    // and deletes them again so that the form can close.
    RunPython("import sqlite3\nsqlite3.connect('" + database +
              "').executescript(\"create trigger full before update on Letters when length(new.Body_) > 100000 "
              "begin select raise(fail, 'full'); end\")");
    // Going to another record stores what stands in the area, and coming back shows it. A document
    // that the program writes itself replaces the text in the area, while writing only Name leaves
    // it. When the record refuses the text, read fails, close returns false, and the area stays
    // with its record and its words.
    WriteContents(program, R"(
        letters = host.table("Letters")
        letters:read(1)
        form = host.form{areas={body={0, 0, 600, 400}}, fields={body="Letters.Body"}}
        function text() return GetTextRange(form.body, 0, 9) end
        InsertText(form.body, "Dear Ada")
        letters:read(2)
        assert(text() == "")
        InsertText(form.body, "To Grete")
        PrintMergeRecords(form.body, letters.number, 0) -- wherever that goes
        assert(letters:read().Name == "Grete")
        letters:read(1)
        assert(text() == "Dear Ada")

        -- What a program writes is shown, and not written over.
        local other = NewOffscreenArea()
        InsertText(other, "new")
        letters:write{Body_ = CmdSaveToHandle(other, 0)}
        assert(text() == "new")
        letters:write{Name = "Ada W."}
        letters:read(2)
        letters:read(1)
        assert(text() == "new")

        -- Nobody leaves what can't be stored.
        SetSelection(form.body, 0, 3)
        InsertText(form.body, string.rep("long", 50000))
        assert(not pcall(letters.read, letters, 2) and not form:close())
        assert(text() == "longlongl" and letters:read().Name == "Ada W.")
        SetSelection(form.body, 0, 200000)
        DeleteBackward(form.body)
        assert(form:close())
        print("kept")
    )");
    EXPECT_THAT(RunCommand(run), testing::HasSubstr("kept\n"));
}

TEST(Program, FormsStoreNothingOverWhatTheyCouldNotRead) {
    const TemporaryFolder folder;
    const std::string other = folder.Path("other.py"), program = folder.Path("program.lua");
    const std::string database = folder.Path("letters.db");
    WriteContents(other, "import sqlite3, sys\nsqlite3.connect('" + database + "').executescript(sys.argv[1])");
    // The record is deleted before the form opens, so there is nothing the form could read. Then
    // another one takes the same number, with the byte 2A, a *. The x typed into the form must not
    // be stored over it: the * is still there after idling, and the form refuses to close.
    WriteContents(program, R"(
        local letters = host.table("Letters", {"Body_ blob"})
        local function change(sql) assert(os.execute("/usr/bin/python3 " .. arg[1] .. " \"" .. sql .. "\"")) end
        letters:add{}
        change "DELETE FROM Letters"
        local form = host.form{areas={body={0, 0, 600, 400}}, fields={body="Letters.Body"}}
        print("opened")
        change "INSERT INTO Letters SELECT x'2A'" -- a new record has the same number
        form:type("x")
        host.idle(70)
        assert(letters:read().Body_.blob == "*" and not form:close())
    )");
    const std::string told = RunCommand("./qohost --database " + database + " " + program + " " + other + " 2>&1");
    EXPECT_THAT(told, testing::MatchesRegex("The record could not be read: .*\nopened\n.*"));
    // The message of a failed assert contains this word, so its absence tells that the last line
    // of the program held.
    EXPECT_THAT(told, testing::Not(testing::HasSubstr("assert")));
}

// Somebody comes back to a letter while another program works in the same record. He sees what that has stored there,
// and keeps all else: his words, and what he can take back.
TEST(Program, FormsShowWhatOthersHaveStored) {
    const TemporaryFolder folder;
    const std::string other = folder.Path("other.py"), program = folder.Path("program.lua");
    const std::string database = folder.Path("letters.db");
    WriteContents(other, "import sqlite3, sys\nsqlite3.connect('" + database + "').executescript(sys.argv[1])");
    // Each step types, lets the other process change the file, goes to the window beside and back
    // twice, and compares. Through step 5, idle(70) gives the form time to store first; from step
    // 6 on the change meets words that aren't stored yet. Step 2, for example, makes two into
    // two!, which stays since only Name was changed, and undo in step 3 takes back just the !, not
    // the text that came from outside.
    WriteContents(program, R"(
        local letters = host.table("Letters", {"Name text", "Body_ blob"})
        for _, text in ipairs{"one", "two"} do
            local area = NewOffscreenArea()
            InsertText(area, text)
            letters:add{Body_ = CmdSaveToHandle(area, 0)}
        end
        letters:select()
        local form = host.form{areas={body={0, 0, 600, 400}}, fields={body="Letters.Body"}}
        local beside = host.form{areas={text={0, 0, 600, 400}}}
        host.answer(function(dialog) print(dialog.form) return false end)
        function Look(area, _, _, _, event, value) if value == 1 then pcall(letters.read, letters) end end
        SetEventMethod(form.body, 5, "Look")
        local two = "UPDATE Letters SET Body_ = (SELECT Body_ FROM Letters WHERE rowid = 2) WHERE rowid = 1"
        local steps = { -- what he types, what others do then, and what he sees when he comes back
            {"", two, "two"},
            {"!", "UPDATE Letters SET Name = 'Ada'", "two!"},
            {"undo", "INSERT INTO Letters DEFAULT VALUES", "two"},
            {"!", "UPDATE Letters SET Body_ = x'2A' WHERE rowid = 1", "two!"}, -- nobody can read that
            {"", two, "two"},
            {" mine", "UPDATE Letters SET Body_ = NULL WHERE rowid = 1", "two mine"}, -- he is asked when he leaves it
            {"", "UPDATE Letters SET Body_ = x'2A' WHERE rowid = 1", "two mine"},
            {"undo", two, "two"},
            {"", "DELETE FROM Letters WHERE rowid = 1", "two"},
        }
        for i, step in ipairs(steps) do
            if step[1] == "undo" then form:key("z", "command") else form:type(step[1]) end
            if i < 6 then host.idle(70) end -- later, he comes back before anything is stored
            assert(os.execute("/usr/bin/python3 " .. arg[1] .. " \"" .. step[2] .. "\""))
            for _ = 1, 2 do beside:key("left") form:key("end", "command") end
            local text = GetTextRange(form.body, 0, 99)
            if text ~= step[3] then print(i, text) end
        end
        print("kept")
    )");
    // A step that went wrong prints its number and text before kept, and so does a dialog that
    // comes up too early. What follows kept isn't checked.
    EXPECT_THAT(RunCommand("./qohost --database " + database + " " + program + " " + other + " 2>&1"),
                testing::StartsWith("kept\n"));
}

// Whatever ends it, what was typed is there when the next one begins.
TEST(Program, EndsWithoutLoss) {
    const TemporaryFolder folder;
    const std::string program = folder.Path("program.lua");
    const std::string run = "./qohost --database " + folder.Path("letters.db") + " " + program + " 2>&1; echo $?";
    // Adds a record only while there is none, so later runs open the same letter, and prints what
    // the run before has left. The process number is the first thing in /proc/self/stat; it is
    // read here because the shell that os.execute starts has a number of its own.
    const std::string start = R"(
        letters = host.table("Letters", {"Name text", "Body_ blob"})
        if letters:select() == 0 then letters:add{Name = "Ada"} end
        form = host.form{areas = {body = {0, 0, 600, 400}}, fields = {body = "Letters.Body"}}
        me = io.open("/proc/self/stat"):read("n")
        function kill(signal) os.execute("kill -" .. signal .. " " .. me) end
        print(GetTextRange(form.body, 0, 99))
    )";
    // Codes above 128 are 128 and the number of the signal: 129 for HUP, 137 for KILL and 143 for
    // TERM. KILL can't be caught, so those rows idle first, until the letter is stored. The x
    // typed in row b calls Quit and isn't in the letter afterwards.
    const struct {
        const char *typed, *end, *exit;
    } endings[] = {
        {"a", "os.exit(3)", "3"},
        {"b", "function Quit() os.exit(4) end SetEventMethod(form.body, 0, 'Quit') form:type('x')", "4"},
        {"c", "kill('TERM') while true do end", "143"},
        {"d", "kill('HUP ' .. me) host.idle(60)", "129"}, // twice, as a terminal does that closes
        {"e", "host.idle(70) kill('KILL')", "137"},
        {"f", "host.idle(70) form:key('z', 'command') host.idle(70) kill('KILL')", "137"}, // taken back, and stays so
        {"g", "function Go() letters:add{} end SetEventMethod(form.body, 5, 'Go')", "0"},
        {"h", "function Go() form:close() end SetEventMethod(form.body, 5, 'Go') kill('TERM') while true do end",
         "143"},
        {"i", "", "0"},
    };
    std::string before;
    for (const auto& [typed, end, exit] : endings) {
        WriteContents(program, start + "SetSelection(form.body, 99, 99) form:type('" + typed + "') " + end);
        // What an ending has kept shows only in the next run, which prints the text so far.
        EXPECT_THAT(RunCommand(run),
                    testing::AllOf(testing::HasSubstr(before + "\n"), testing::EndsWith(std::string(exit) + "\n")))
            << end;
        // The f was taken back by Command-Z before the kill, so it must not turn up again.
        if (*typed != 'f') before += typed;
    }
    WriteContents(program, start);
    EXPECT_EQ(RunCommand(run), "abcdeghi\n0\n");

    // Whoever is asked about what the record doesn't take can stay.
    WriteContents(program, start + R"(
        local other = host.form{areas = {body = {0, 0, 600, 400}}, fields = {body = "Letters.Body"}}
        for _, each in ipairs{form, other} do InsertText(each.body, "x") end
        host.answer(function(dialog) print(dialog.form) return false end)
        kill("TERM")
        host.idle(1)
        print("goes on")
        kill("KILL")
    )");
    // Both forms have changes for the same record. The dialog vgRecordRefused comes up, and the
    // answer false lets the program live on after TERM, until KILL ends it.
    EXPECT_THAT(RunCommand(run), testing::StartsWith("abcdeghi\nvgRecordRefused\ngoes on\n"));
}

TEST(Program, RecordsAreSharedAtOnceAndOutliveIt) {
    const TemporaryFolder folder;
    const std::string program = folder.Path("program.lua"), database = folder.Path("people.db");
    const std::string run = "./qohost --database " + database + " " + program + " 2>&1";
    // With timeout=0 SQLite gives up at once on a locked file, so this succeeds only if the host
    // has finished writing Ada and holds no lock when os.execute runs.
    WriteContents(folder.Path("other.py"), "import sqlite3\nwith sqlite3.connect('" + database +
                                               "', timeout=0) as people:\n"
                                               "    people.execute('INSERT INTO People VALUES (\"Grete\")')\n");
    // The copy takes the main file alone, without what SQLite may keep beside it, so it is
    // complete only if all records have got there during idle(60). kill -9 then leaves the program
    // no time to tidy up.
    WriteContents(program, "people = host.table('People', {'Name text'}) people:add{Name = 'Ada'} "
                           "assert(os.execute('/usr/bin/python3 " +
                               folder.Path("other.py") + "')) people:add{Name = 'Lise'} host.idle(60) os.execute('cp " +
                               database + " " + folder.Path("copy.db") +
                               "') "
                               "os.execute('kill -9 ' .. io.open('/proc/self/stat'):read('n'))");
    RunCommand(run);
    WriteContents(program,
                  "people = host.table('People') for i = 1, people:select() do print(people:read(i).Name) end");
    EXPECT_EQ(RunCommand(run), "Ada\nGrete\nLise\n");
    EXPECT_EQ(RunCommand("./qohost --database " + folder.Path("copy.db") + " " + program), "Ada\nGrete\nLise\n");

    // Who may only read does.
    const std::string host = std::filesystem::absolute("qohost");
    if (InOtherProcess([&] { return access(host.c_str(), X_OK) == 0; }, true) == 0)
        GTEST_SKIP() << "others can't enter the folder of the program";
    // Others may then enter and read the folder but write nothing in it, and listing the records
    // has to work all the same.
    platform::SetPermissionMode(folder.Ref(), 0755);
    EXPECT_EQ(InOtherProcess([&] { return RunCommand(run).ends_with("Ada\nGrete\nLise\n") ? 0 : 1; }, true), 0);
}

// Programs that copy the file, or show it, open and close it while others write.
TEST(Program, LooksIntoItsDatabaseWithoutHarm) {
    const TemporaryFolder folder;
    WriteContents(folder.Path("other.py"), R"(
import sqlite3, sys
with sqlite3.connect(sys.argv[1]) as people:
    people.executemany('INSERT INTO People VALUES (?)', [["x" * 5000]] * 60)
)");
    // Under POSIX, closing any handle to a file drops the record locks that the process has on it,
    // those of SQLite too. io.open runs in the host's own process, so opening and closing these
    // files right before another process writes puts that to the test. Three rounds of one record
    // and sixty give 183.
    WriteContents(folder.Path("program.lua"), R"(
        local people = host.table("People", {"Name text"})
        for _ = 1, 3 do
            people:add{Name = "Ada"}
            for _, part in ipairs{"", "-wal", "-shm"} do io.open(arg[1] .. part):close() end
            assert(os.execute("/usr/bin/python3 " .. arg[2] .. " " .. arg[1]))
        end
        print(people:select())
    )");
    const std::string database = folder.Path("people.db");
    EXPECT_EQ(RunCommand("./qohost --database " + database + " " + folder.Path("program.lua") + " " + database + " " +
                         folder.Path("other.py") + " 2>&1"),
              "183\n");
    // Counts again from another process and has SQLite check the structure of the file.
    EXPECT_EQ(RunPython("import sqlite3\nprint(*sqlite3.connect('" + database +
                        "').execute('SELECT count(*), (SELECT * FROM pragma_integrity_check) FROM People').fetchone())")
                  .str(),
              "183 ok\n");
}

// Numbers have gaps, lists have none.
TEST(Program, OffersTheFieldsThatAreLeft) {
    const TemporaryFolder folder;
    const std::string database = folder.Path("people.db"), program = folder.Path("program.lua");
    const std::string run = "./qohost --database " + database + " " + program + " 2>&1";
    WriteContents(program, R"(
        host.table("Old", {"x text"})
        host.table("People", {"Name text", "Fax text", "City text"}):add{Fax = "123"}
    )");
    RunCommand(run);
    RunPython("import sqlite3\nsqlite3.connect('" + database +
              "').executescript('DROP TABLE Old; ALTER TABLE People DROP Name')");
    // People is still table 2 but its field 1 is gone, so InsertField gives error 1047. The
    // dialogs list just what is left. Query is filled in to read its condition and isn't accepted;
    // only EditEngineObject is, and the area then shows 123, the value of Fax, now the first
    // field.
    WriteContents(program, R"(
        local area = NewOffscreenArea()
        InsertField(area, 2, 1, "", 0, 0)
        print(GetLastError(area))
        host.answer(function(dialog)
            if dialog.form == "vgMailing" then dialog:click("butFind") end
            if dialog.form == "Query" then
                dialog.field, dialog.value = "City", "London"
                print(dialog.condition)
            end
            return dialog.form == "EditEngineObject"
        end)
        for _, command in ipairs{407, 109} do CmdExecuteMenuCommand(area, command) end
        print((GetTextRange(area, 0, 9)))
    )");
    EXPECT_EQ(RunCommand(run), "1047\n\"City\" = 'London'\n123\n");
}

TEST(Program, LeavesNothingThatChangesACopyPutBackAfterACrash) {
    const TemporaryFolder folder;
    const std::string database = folder.Path("people.db"), program = folder.Path("program.lua");
    // idle(60) brings Ada into the main file before it is copied. Grete is added after the copy,
    // and kill -9 ends the program before it can tidy up, as a crash would.
    WriteContents(program, R"(
        local people = host.table("People", {"Name text"})
        people:add{Name = "Ada"}
        host.idle(60)
        os.execute("cp " .. arg[1] .. " " .. arg[1] .. ".copy")
        people:add{Name = "Grete"}
        host.idle(600)
        os.execute("kill -9 " .. io.open("/proc/self/stat"):read("n"))
    )");
    RunCommand("./qohost --database " + database + " " + program + " " + database + " 2>&1");
    // Puts the copy in place of the main file but leaves whatever lies beside it. If a file there
    // still held Grete's record, SQLite could apply it to the older file, and the result would not
    // be Ada alone.
    RunCommand("cp " + database + ".copy " + database);
    EXPECT_EQ(
        RunPython("import sqlite3\nprint(*sqlite3.connect('" + database + "').execute('SELECT * FROM People'))").str(),
        "('Ada',)\n");
}

// Letters are for people, who may write commas.
TEST(Program, WritesNumbersWithAPointInEveryCountry) {
    const TemporaryFolder folder;
    // Builds the German locale in the test's folder, where LOCPATH lets the program find it, so
    // the machine needn't have it installed.
    RunCommand("localedef -i de_DE -f UTF-8 " + folder.Path("de_DE.UTF-8") + " 2>&1");
    // Numbers joined to a condition need a point: with a comma, Owed IN (12,5) would look for 12
    // and 5 and count 0 instead of 1. The string.format inside the inserted variable is for
    // readers and does write 12,50.
    WriteContents(folder.Path("program.lua"), R"(
        local people, area = host.table("People", {"Owed real"}), NewOffscreenArea()
        people:add{Owed = 12.5}
        variables.owed = 12.5
        InsertVariable(area, [[string.format('%.2f €', owed)]], "", 0, 0)
        print(people:select("Owed > " .. 4.5), people:select("Owed IN (" .. 12.5 .. ')'), GetTextRange(area, 0, 8))
        os.exit()
    )");
    // Without a window, with one on a virtual display, and asked for one where there is no
    // display: the output is the same.
    for (const char* start : {"./qohost ", "xvfb-run -a ./qohost --window ", "env -u DISPLAY ./qohost --window "})
        EXPECT_EQ(RunCommand("LC_ALL=de_DE.UTF-8 LOCPATH=" + folder.Path("") + " ASAN_OPTIONS=detect_leaks=0 " + start +
                             folder.Path("program.lua") + " 2>/dev/null"),
                  "1\t1\t12,50 €\n")
            << start;
}

// Only who leaves what he has written has to wait for others who write.
TEST(Program, GoesOnWhileAnotherOneWrites) {
    const TemporaryFolder folder;
    // The UPDATE is stored at once, since isolation_level=None leaves out Python's own
    // transactions. BEGIN IMMEDIATE then takes the write lock, which is held until the input ends.
    // The file named after the person is made only after that, as a sign that the lock is held.
    WriteContents(folder.Path("other.py"), R"(
import sqlite3, sys
letters = sqlite3.connect(sys.argv[1] + "/x.db", isolation_level=None)
letters.execute("UPDATE Letters SET Body_ = 'theirs' WHERE Name = ?", sys.argv[2:])
letters.execute("BEGIN IMMEDIATE")
open(sys.argv[1] + "/" + sys.argv[2], "w")
sys.stdin.read()
)");
    // write waits for that sign, so what follows happens under the lock. With nobody no record is
    // changed: reading goes on, and the y waits in the form until close() frees the file. With
    // Grete the record has changed under the word mine, and going to the window beside and back
    // must not wait either. Less than 5 seconds tells that nothing hung on the lock.
    WriteContents(folder.Path("program.lua"), R"(
        local function write(name)
            local other = io.popen("/usr/bin/python3 " .. arg[1] .. "/other.py " .. arg[1] .. " " .. name, "w")
            while not io.open(arg[1] .. "/" .. name) do os.execute("sleep 0.01") end
            return other, os.time()
        end
        local letters = host.table("Letters", {"Name text", "Body_ blob"})
        for _, name in ipairs{"Ada", "Grete"} do letters:add{Name = name} end
        letters:select()
        local beside = host.form{areas = {text = {0, 0, 600, 400}}}
        local form = host.form{areas = {body = {0, 0, 600, 400}}, fields = {body = "Letters.Body"}}
        form:type("x")
        host.idle(70)
        local other, start = write("nobody")
        print(letters:read(2).Name)
        letters:read(1)
        form:type("y")
        host.idle(600)
        print(os.time() - start < 5)
        other:close()
        host.idle(70)
        letters:read(2)
        form:type("mine")
        other, start = write("Grete")
        beside:key("left")
        form:key("left")
        print(os.time() - start < 5)
        os.execute("kill -9 " .. io.open("/proc/self/stat"):read("n"))
    )");
    const std::string run = "./qohost --database " + folder.Path("x.db") + " " + folder.Path("program.lua") + " " +
                            folder.Path("") + " 2>&1";
    EXPECT_THAT(RunCommand(run), testing::StartsWith("Grete\ntrue\ntrue\n"));
    WriteContents(folder.Path("program.lua"), "local letter = host.table('Letters'):read(1).Body_ "
                                              "print(GetTextRange(NewAreaFromData(letter), 0, 9))");
    // The y that was typed under the lock was stored once the lock was gone.
    EXPECT_EQ(RunCommand(run), "xy\n");
}

TEST(Program, AsksBeforeItPrintsOnOtherPaper) {
    const TemporaryFolder folder;
    const std::string program = folder.Path("program.lua");
    // The area's first paper is smaller than the printer's. With 510 and 340 set, printerPaper
    // answers larger and A4, and the dialog OtherPaper comes up, accepted or not by the argument
    // of the run. GetLastError is 0 both times, so declining isn't an error.
    WriteContents(program, R"(
        local people = host.table("People", {"Name text"})
        people:add{Name = "Ada"}
        people:select()
        local area = NewOffscreenArea()
        assert(host.printerPaper(CmdGetPrintParameter(area, 1)) == "smaller") -- Letter is wider
        CmdSetPrintParameter(area, 1, 510, 340, "")
        print(host.printerPaper(CmdGetPrintParameter(area, 1)))
        host.answer(function(dialog)
            if dialog.form == "OtherPaper" then print(dialog.paper) return arg[1] == "print" end
        end)
        PrintMergeRecords(area, people.number, 1)
        assert(GetLastError(area) == 0)
    )");
    PrintServer server;
    for (const std::string answer : {"print", "cancel"}) {
        EXPECT_THAT(RunCommand("./qohost " + program + " " + answer + " 2>&1"),
                    testing::HasSubstr("larger\tA4\nThe pages are printed on A4, in their own size.\n"));
        EXPECT_EQ(server.TakeJob().document.empty(), answer == "cancel");
    }
}

// Where a printer prints on both sides, a blank page lies between two of them.
TEST(Program, NoLetterBeginsOnTheBackOfAnother) {
    // Passed on as HOME, so that the print options come from here and not from whoever runs the
    // tests.
    const TemporaryFolder home;
    std::filesystem::create_directory(home.Path(".cups"));
    const std::string program = home.Path("program.lua"), file = home.Path("letters.pdf");
    // The letter to Bo has 71 lines and takes two pages, the others one: ABBCD without blank
    // pages. The arguments are the first page, the last page and a file; 0 as the last page means
    // up to the end.
    WriteContents(program, R"(
        local people, area = host.table("People", {"Name text"}), NewOffscreenArea()
        for _, name in ipairs{"Ada", "Bo" .. ("\rBo"):rep(70), "Cy", "Di"} do people:add{Name = name} end
        InsertField(area, people.number, people.fields.Name, "", 0, 0)
        CmdSetPrintParameter(area, 6, tonumber(arg[1]), 0, "")
        CmdSetPrintParameter(area, 7, tonumber(arg[2]), 0, "")
        if arg[3] then host.printTo(arg[3]) end
        PrintMergeRecords(area, people.number, 0)
        print(GetLastError(area), GetPrintingPage())
    )");
    // Blank pages, shown as -, come only where both sides are printed. The user's options outweigh
    // the printer's, and Duplex outweighs sides. A file gets none. The number told is one more
    // than the pages of letters printed, without the blanks: 5 give 6, and pages 3 to 4 give 3.
    const struct {
        const char *sides, *options; // of the printer, and its user's
        std::string range;
        const char *told, *pages; // their first letters
    } cases[] = {
        {"one-sided", "", "1 0", "0\t6\n", "ABBCD"},
        {"two-sided-long-edge", "", "1 0", "0\t6\n", "A-BBC-D"},
        {"two-sided-long-edge", "", "3 4", "0\t3\n", "B-C"},
        {"two-sided-long-edge", "", "1 0 " + file, "0\t6\n", "ABBCD"},
        {"two-sided-long-edge", "sides=one-sided", "1 0", "0\t6\n", "ABBCD"},
        {"one-sided", "sides=one-sided Duplex=DuplexTumble", "1 0", "0\t6\n", "A-BBC-D"},
        {"two-sided-long-edge", "sides=two-sided-long-edge Duplex=None", "1 0", "0\t6\n", "ABBCD"},
    };
    PrintServer server;
    for (const auto& [sides, options, range, told, pages] : cases) {
        SCOPED_TRACE(std::string(sides) + ' ' + options + ' ' + range);
        server.SetSides(sides);
        WriteContents(home.Path(".cups/lpoptions"), std::string("Default Office ") + options + "\n");
        EXPECT_EQ(RunCommand("HOME=" + home.Path("") + " ./qohost " + program + " " + range + " 2>&1"), told);
        // A job for the printer replaces the file. Where the program has printed to the file
        // itself, no job comes and it stays as it is.
        if (const std::string printed = server.TakeJob().document; !printed.empty()) WriteContents(file, printed);
        std::istringstream text(RunCommand("pdftotext " + file + " -"));
        std::string shown;
        // pdftotext ends each page with a form feed, so an empty piece is a blank page.
        for (std::string page; std::getline(text, page, '\f');) shown += page.empty() ? '-' : page[0];
        EXPECT_EQ(shown, pages);
    }
}
