// Host programs that close a form from within one of its own events. Nothing crashes, and nothing is lost.
#include "DocumentWindow.h"
#include "Platform/desktop/Clipboard.h"
#include "Platform/desktop/Clock.h"
#include "Platform/desktop/scripted/ScriptedDesktop.h"
#include "support/Folders.h"
#include "support/OlderDocument.h"

#include <gtest/gtest.h>

// Each pass attaches a method to one event that counts its calls and closes the form, then sets
// that event off. The form thus goes away while its own event is being handled. Afterwards the
// method must have run once, and the words must be in the record.
TEST(Closing, FromWithinAnyEvent) {
    const struct {
        int32_t event;
        const char* action;
    } cases[] = {
        {0, "form:type('a')"},
        {0, "form:key('return')"},
        {1, "form:click(200, 200) form:click(200, 200)"},
        {2, "form:click(200, 200)"},
        {2, "form:drag(200, 200, 40, 140)"},
        {3, "form:click(200, 200) form:click(200, 200) form:click(200, 200)"},
        {4, "form:click(200, 200, 'control')"},
        {5, "form:click(200, 500)"},
        {5, "CmdExecuteMenuCommand(form.letter, 20) form:key('w', 'command')"},
        {8, "form:drag(300, 98, 340, 98)"}, // a tab stop on the ruler
        {12, "form:drop(200, 200, 'greeting')"},
        {12, "SetSelection(form.letter, 0, 5) form:drag(35, 118, 90, 118)"},
        {13, "host.idle(100)"},
    };
    for (const auto& [event, action] : cases) {
        // The new record is read before the window is made, since the form's letter shows the
        // field of the current record. The form opened at the end of the pass finds the same one.
        host::StandInHost::Current()->GetLanguage().Run(
            "notes = host.table('Notes', {'Text_ blob'}) notes:add{} notes:read(notes:select())");
        DocumentWindow window("{width=600, height=600, areas={letter={0, 0, 600, 400}, other={0, 400, 600, 600}}, "
                              "fields={letter='Notes.Text'}}");
        window.Run(R"(
            variables = {greeting = "Dear Ada"}
            InsertText(form.letter, "Some words to work with")
            closed = 0
            function close() closed = closed + 1 form:close() return true end
        )");
        window.Run("CmdSetOption(form.letter, 17, 1, '') SetEventMethod(form.letter, " + std::to_string(event) +
                   ", 'close') " + action);
        EXPECT_EQ(window.Evaluate("closed"), "1") << event << ": " << action;
        EXPECT_EQ(window.FindArea(), nullptr);
        // Only the first ten characters are compared, as typing or dropping may have added
        // something behind them before the form closed.
        window.Run("form = host.form{areas={letter={0, 0, 600, 400}}, fields={letter='Notes.Text'}}");
        EXPECT_EQ(window.GetText().substr(0, 10), "Some words");
    }
}

TEST(Closing, WhileAMenuOrListIsOpen) {
    using platform::Event;
    DocumentWindow window;
    window.Run("form:type('Dear Ada') asked = 0 host.answer(function() asked = asked + 1 return false end)");
    const platform::Rect& bounds = window.GetWindow().GetBounds();
    const platform::Point menu{bounds.left + 35, bounds.top + 10}, fonts{bounds.left + 280, bounds.top + 72};
    const Event shortcut{.kind = Event::kKeyDown, .modifiers = platform::kCommandModifier, .key = 13, .text = u"w"};
    const Event closeBox{.kind = Event::kCloseRequested, .window = window.GetWindow().GetRef()};
    // The click and the request to close are posted together, so the request is already waiting
    // when the menu or list opens. The answer false keeps the form for the next round. Two places
    // and two ways of closing make four questions, none lost and none asked twice.
    for (const platform::Point where : {menu, fonts})
        for (const Event& close : {shortcut, closeBox}) {
            auto& user = static_cast<platform::ScriptedDesktop&>(platform::Desktop::Current());
            for (const Event::Kind kind : {Event::kMouseDown, Event::kMouseUp})
                user.Post({.kind = kind, .where = where});
            user.Post(close);
            window.Run("host.idle(60)");
        }
    EXPECT_EQ(window.Evaluate("asked"), "4");
    window.Run("host.answer(nil)");
}

// Two forms show one record: whoever changed nothing writes nothing, and each shows what was written on the other.
TEST(Closing, FormsOnOneRecordKeepEachOthersChanges) {
    DocumentWindow window;
    window.Run(R"(
        notes = host.table("Shared Notes", {"Text_ blob"})
        notes:add{}
        function open() return host.form{areas={text={0, 0, 600, 400}}, fields={text="Shared Notes.Text"}} end
        function text(of) return GetTextRange(of.text, 0, 99) end
    )");
    // b was opened on the empty letter and closes last. Its closing must not put that back over
    // what a has written.
    window.Run("a, b = open(), open() a:type('Dear ') a:close() b:close() a = open()");
    EXPECT_EQ(window.Evaluate("text(a)"), "Dear ");
    window.Run("b = open() CmdExecuteMenuCommand(a.text, 101) a:close() b:close() a = open()"); // New
    EXPECT_EQ(window.Evaluate("text(a)"), "");
    // The words come in order only if each change of form stores the one left and refreshes the
    // one entered. Otherwise two or three would be added to an older text.
    window.Run(
        "b = open() a:type('one ') b:key('end', 'command') b:type('two ') a:key('end', 'command') a:type('three')");
    window.Run("a:close() b:close() a = open()");
    EXPECT_EQ(window.Evaluate("text(a)"), "one two three");
}

// Somebody comes back to a letter that has changed since, and goes on at his words.
TEST(Closing, FormsOnOneRecordKeepTheirUsersPlace) {
    DocumentWindow window;
    // In come(), a writes 13 characters and leaves its caret at place, then the user goes to b and
    // replaces a range there. The bar that a types on its return shows where the caret has got to.
    // The key to b comes first, so that b is in use when the range is set.
    window.host.GetLanguage().Run(R"(
        notes = host.table("Followed Notes", {"Text_ blob"})
        notes:add{}
        function open() return host.form{areas={text={0, 0, 600, 400}}, fields={text="Followed Notes.Text"}} end
        function text() return GetTextRange(a.text, 0, 99) end
        a, b = open(), open()
        function come(place, from, to, new)
            a:key("a", "command")
            a:type("one two three")
            SetSelection(a.text, place, place)
            b:key("left")
            SetSelection(b.text, from, to)
            b:type(new)
            a:type("|")
            return text()
        end
    )");
    // Text put in before the caret moves it along, from 7 to 12 for zero, and text inserted
    // exactly at 13 counts as before it. A change behind it leaves it at 7. Where it stands in the
    // replaced range or at its end, it goes behind the new text.
    const std::pair<const char*, const char*> cases[] = {
        {"13, 0, 0, 'zero '", "zero one two three|"},
        {"13, 13, 13, ' four'", "one two three four|"},
        {"7, 0, 0, 'zero '", "zero one two| three"},
        {"7, 8, 13, 'four'", "one two| four"},
        {"7, 4, 7, '2'", "one 2| three"},
        {"3, 0, 13, 'other'", "other|"},
    };
    for (const auto& [change, text] : cases)
        EXPECT_EQ(window.Evaluate("come(" + std::string(change) + ")"), text) << change;

    // The letter's own window is such a place, too.
    window.Run("CmdExecuteMenuCommand(a.text, 20)");
    const platform::WindowRef own = platform::Desktop::Current().GetActiveWindow()->GetRef();
    window.Run("b = open() b:key('a', 'command') b:type('new')");
    platform::Desktop::Current().FindWindow(own)->BringToFront();
    window.Run("host.idle(1)");
    EXPECT_EQ(window.Evaluate("text()"), "new");
    window.Run("CmdExecuteMenuCommand(a.text, 20)");

    // So is a header.
    window.Run("CmdExecuteMenuCommand(a.text, 322) a:type('Page') b:type('er') a:type('|')");
    EXPECT_EQ(window.Evaluate("text()"), "Page|");
    window.Run("CmdSelectArea(a.text, 0)");
    EXPECT_EQ(window.Evaluate("text()"), "newer");
}

// Whoever goes to another form is asked on the way whether his older letter may be converted, and writes on there.
TEST(Closing, FormsOnOneOlderRecordKeepEachOthersChanges) {
    DocumentWindow window;
    const TemporaryFolder folder;
    const std::vector<uint8_t> older = MakeOlderDocument("document(para('Dear Ada'))");
    WriteContents(folder.Path("older"), std::string(older.begin(), older.end()));
    window.Run("older = host.readFile('" + folder.Path("older") + "')");
    // The answer function only notes the names of the dialogs, and asked is not emptied in
    // between, so it tells how often the question came up altogether. Three changes of form on the
    // first record bring it up once.
    window.host.GetLanguage().Run(R"(
        notes = host.table("Older Notes", {"Text_ blob"})
        asked = ""
        host.answer(function(dialog) asked = asked .. dialog.form .. " " end)
        function open() return host.form{areas={text={0, 0, 600, 400}}, fields={text="Older Notes.Text"}} end
        function add(form, word) form:key("end", "command") form:type(word) end
        function text() return GetTextRange(a.text, 0, 99) end
        notes:add{Text_ = {blob = older}}
        a, b = open(), open()
        add(a, " one") add(b, " two") add(a, " three")
    )");
    EXPECT_EQ(window.Evaluate("text()"), "Dear Ada one two three");
    EXPECT_EQ(window.Evaluate("asked"), "vgConvert ");

    // So it is with the letter's own window, but not on the way to that.
    window.Run("notes:add{Text_ = {blob = older}} add(a, ' one') CmdExecuteMenuCommand(a.text, 20) host.idle(1)");
    // Typing on the second record and opening its own window has added no question. That comes
    // with the change to b, which makes the final count two.
    EXPECT_EQ(window.Evaluate("asked"), "vgConvert ");
    const platform::WindowRef own = platform::Desktop::Current().GetActiveWindow()->GetRef();
    window.Run("b = open() add(b, ' two')");
    platform::Desktop::Current().FindWindow(own)->BringToFront();
    window.Run("host.idle(1) add(a, ' three')");
    EXPECT_EQ(window.Evaluate("text()"), "Dear Ada one two three");
    EXPECT_EQ(window.Evaluate("asked"), "vgConvert vgConvert ");
    window.Run("CmdExecuteMenuCommand(a.text, 20) host.answer(nil)");
}

// A form stores when its user pauses, and now and then while he goes on, but only what he has written.
TEST(Closing, IsntAwaitedForStoring) {
    platform::SetClock({2020, 1, 1}); // a busy machine would be late
    DocumentWindow window;
    window.Run(R"(
        notes = host.table("Paused Notes", {"Text_ blob"})
        notes:add{}
        function open() return host.form{areas={text={0, 0, 600, 400}}, fields={text="Paused Notes.Text"}} end
        a = open()
        function go(pauses, ticks) for i = 1, pauses do a:type("x") host.idle(ticks) end end
    )");
    const int32_t table = std::stoi(window.Evaluate("notes.number"));
    // Returns how often the record was stored since the last call: before lives on in the lambda,
    // and exchange hands out its old value while it takes the new one. Each expectation therefore
    // depends on the calls before it, and some calls only move that mark.
    auto count = [&, before = int64_t(0)](const std::string& action) mutable {
        window.Run(action);
        const int64_t now = window.host.GetTables().CountStored(table, 1);
        return now - std::exchange(before, now);
    };
    EXPECT_EQ(count("host.idle(600)"), 0);
    // Sixty ticks are a second, as the 60 times 20 below make 20 seconds. The 50 of this line
    // aren't a pause yet; the next line goes beyond that, and the letter is stored.
    EXPECT_EQ(count("go(1, 30)"), 0); // and each line takes 20
    EXPECT_EQ(count("host.idle(20)"), 1);
    EXPECT_EQ(count("go(60, 20)"), 2); // in 20 seconds
    EXPECT_EQ(count("host.idle(600)"), 1);
    EXPECT_EQ(window.Evaluate("select(5, GetStatistics(a.text))"), "1"); // it isn't in a file
    EXPECT_EQ(count("a:key('z', 'command') host.idle(70)"), 1);
    EXPECT_EQ(window.Evaluate("GetTextRange(a.text, 0, 99)"), "");
    EXPECT_EQ(window.Evaluate("notes:select('Text_ IS NULL')"), "1"); // as it was
    window.Run("notes:select() notes:read(1)");

    // Only what was selected is forgotten: the next key of whoever comes back replaces nothing.
    window.Run(
        "a:type('x') a:key('a', 'command') host.idle(70) a:key('end', 'command') a:close() a = open() a:type('y')");
    EXPECT_EQ(window.Evaluate("GetTextRange(a.text, 0, 99)"), "xy");

    // Looking writes nothing: he is where he was when the letter was stored.
    count("host.idle(70)");
    // Moving the caret isn't stored, so the reopened letter has it where it was at the last store,
    // behind xy, and w goes there. The w itself still waits for its pause, hence 0.
    EXPECT_EQ(count("a:key('home', 'command') a:close() a = open() a:type('w')"), 0);
    EXPECT_EQ(window.Evaluate("GetTextRange(a.text, 0, 99)"), "xyw");
    count("host.idle(70)");

    // What could be read only in part, or not at all, stays as it is while its user is told and looks at it.
    window.Run(R"(
        other = NewOffscreenArea()
        InsertText(other, "Dear Ada")
        bytes = CmdSaveToHandle(other, 0)
        newer = bytes:gsub("0109", "0209", 1)
        rtf = "{\\rtf1 Dear Ada}"
        for _, letter in ipairs{bytes:sub(1, -6), bytes:sub(1, #bytes // 2), newer, rtf} do notes:add{Text_ = letter} end
        told = 0
        host.answer(function() told = told + 1 host.idle(70) return false end)
    )");
    // The four letters are one without its last five bytes, one cut in half, one with its first
    // 0109 changed, and RTF. The answer idles for 70 ticks, long enough for a pause, so a store
    // made behind the open question would be counted.
    for (const char* record : {"2", "3", "4", "5"})
        EXPECT_EQ(count("notes:read(" + std::string(record) + ") host.idle(70)"), 0) << record;
    EXPECT_EQ(window.Evaluate("told"), "4");
    for (const char* record : {"3", "4", "5"}) { // none of these is replaced
        EXPECT_EQ(count("notes:read(" + std::string(record) + ") go(1, 70)"), 0) << record;
        // What was typed can't go into this record, so the program isn't let go to another one.
        // The undo after it takes the typing back; without that the next pass couldn't read its
        // record.
        EXPECT_EQ(window.Evaluate("pcall(notes.read, notes, 1)"), "false") << record;
        window.Run("a:key('z', 'command')");
    }
    window.Run("notes:read(1) host.answer(nil)");
    platform::RunClock();
}

// BLOBs don't keep values. Documents that do are other ones when these change, and a method may write, too.
TEST(Closing, ComputingValuesIsNoChangeOfALetterInABlob) {
    DocumentWindow window;
    // compute() returns the value shown, whether a is modified, whether b could close, and the
    // number of dialogs. The text is read from 6, behind five characters and the date, which takes
    // one place. In 70 ticks the seconds of the date change, too. b writes last, and whether it
    // can close shows if a has stored.
    window.host.GetLanguage().Run(R"(
        notes = host.table("Computed Notes", {"Text_ blob", "Page_ picture"})
        notes:add{}
        told = 0
        host.answer(function() told = told + 1 return false end)
        function open(field) return host.form{areas={text={0, 0, 600, 400}}, fields={text="Computed Notes." .. field}} end
        function modified(of) return select(5, GetStatistics(of)) end
        function Write(area, shift, option, command, event, text) if text == 0 then InsertText(area, "more") end end
        function compute(field, method)
            variables.sum = 1
            a = open(field)
            InsertText(a.text, "Now: ")
            CmdInsertDateTime(a.text, 0, 1) -- with seconds
            InsertVariable(a.text, "sum", "", 0, 0)
            a:close()
            a, b = open(field), open(field)
            SetEventMethod(a.text, 9, method)
            variables.sum = 2
            host.idle(70)
            RecomputeExpressions(a.text)
            shown = GetTextRange(a.text, 6, 99)
            changed = modified(a.text)
            host.idle(70)
            InsertText(b.text, "from b")
            told = 0
            kept = b:close()
            a:close()
            return shown .. " " .. changed .. " " .. tostring(kept) .. told
        end
    )");
    // In a BLOB the new 2 is shown but is no change, so b closes without a question. In the
    // picture field a counts as modified by the same recomputation, and b is refused with one
    // dialog.
    EXPECT_EQ(window.Evaluate("compute('Text', '')"), "2 0 true0");
    EXPECT_EQ(window.Evaluate("compute('Page', '')"), "2 1 false1");
    // gsub gives the number of replacements as its second result, so 1 means that the whole
    // pattern fitted: with the method's more, the letter in the BLOB is a changed one.
    EXPECT_EQ(window.Evaluate("select(2, compute('Text', 'Write'):gsub('2more.* 1 false1', ''))"), "1");
    window.Run("host.answer(nil) InsertVariable(form.letter, 'sum', '', 0, 0) CmdSetOption(form.letter, 3, 0, '') "
               "variables.sum = 3 RecomputeExpressions(form.letter)");
    EXPECT_EQ(window.Evaluate("modified(form.letter)"), "1");
}

// What people copy from one to the other names whom it is for. All else stays as it was copied.
TEST(Closing, LettersNameTheirOwnRecord) {
    DocumentWindow window;
    // The letter is copied while day is Monday and pasted after it has become Tuesday. Monday in a
    // result thus means that the copied values stayed, and Tuesday that they were computed anew.
    // In paste(), y picks the area: notes below 400, the letter above.
    window.host.GetLanguage().Run(R"(
        friends = host.table("Named Friends", {"Name text", "Letter_ blob", "Notes_ blob"})
        for _, name in ipairs{"Ada", "Bob", "Cy", "Di"} do friends:add{Name = name} end
        friends:read(1)
        both = host.form{width=600, height=800, areas={letter={0, 0, 600, 400}, notes={0, 400, 600, 800}},
                         fields={letter="Named Friends.Letter", notes="Named Friends.Notes"}}
        variables.day = "Monday"
        InsertText(both.letter, "To ")
        InsertField(both.letter, friends.number, friends.fields.Name, "", 0, 0)
        InsertText(both.letter, " on ")
        InsertVariable(both.letter, "day", "", 0, 0)
        both:click(300, 300)
        both:key("a", "command")
        both:key("c", "command")
        variables.day = "Tuesday"

        function paste(on, y)
            on:click(300, y)
            on:key("end", "command")
            on:key("v", "command")
            return GetTextRange(y > 400 and on.notes or on.letter, 0, 99)
        end
        function pasteByProgram()
            CmdExecuteMenuCommand(both.letter, 5)
            return GetTextRange(both.letter, 0, 99)
        end
    )");
    // Changes the first byte of the clipboard's data, so that it passes for a copy from elsewhere,
    // and takes that back with true. It relies on the copy made above having left data of this
    // type.
    const auto mark = [&](bool isOwn) { // another program's records are others, whatever they are called
        constexpr uint32_t type = 0x78526563;
        std::vector<uint8_t> data = platform::Clipboard::Current().Get(type).value();
        data[0] = uint8_t(data[0] + (isOwn ? -1 : 1));
        platform::Clipboard::Current().Put(type, data);
    };
    EXPECT_EQ(window.Evaluate("paste(both, 300)"), "To Ada on MondayTo Ada on Monday");
    EXPECT_EQ(window.Evaluate("paste(both, 700)"), "To Ada on Monday");
    EXPECT_EQ(window.Evaluate("paste(form, 300)"), "To Ada on Monday");
    window.Run("friends:read(2)");
    // Bob is in the same table but isn't the record copied from, so both the name and the day are
    // computed again.
    EXPECT_EQ(window.Evaluate("paste(both, 300)"), "To Bob on Tuesday");
    window.Run("both:key('z', 'command')");
    // A program that pastes gets the values as they were copied, even on Bob's record. The undo
    // before it has emptied the letter.
    EXPECT_EQ(window.Evaluate("pasteByProgram()"), "To Ada on Monday");
    window.Run("friends:read(3)");
    mark(false);
    EXPECT_EQ(window.Evaluate("paste(both, 300)"), "To Ada on Monday");
    window.Run("friends:read(4)");
    mark(true);
    EXPECT_EQ(window.Evaluate("paste(both, 300)"), "To Di on Tuesday");
    window.Run("both:key('a', 'command') CmdExecuteMenuCommand(both.letter, 4) friends:add{Name = 'Ed'}");
    EXPECT_EQ(window.Evaluate("paste(both, 300)"), "To Di on Tuesday"); // which a program has copied
}

TEST(Closing, LettersBeginWithThePaperOfTheirArea) {
    DocumentWindow window;
    // The A5 that the answer sets stays with the first letter: record 2 has the first height
    // again. The 300 set by program on record 2 reaches the empty record 3, but not record 1. The
    // parentheses in height() cut the call down to its first result, as Lua would pass on others,
    // too.
    window.Run(R"(
        notes = host.table("Notes on Paper", {"Text_ blob"})
        for _ = 1, 4 do notes:add{} end
        notes:read(1)
        a = host.form{areas={text={0, 0, 600, 400}}, fields={text="Notes on Paper.Text"}}
        function height() return (CmdGetPrintParameter(a.text, 1)) end
        first = height()
        host.answer(function(dialog) dialog.paper = "A5" end)
        a:type("envelope")
        CmdExecuteMenuCommand(a.text, 106)
        host.answer(nil)
        envelope = height()
        notes:read(2)
        assert(first ~= envelope and height() == first)
        CmdSetPrintParameter(a.text, 1, 300, 200, "")
        notes:read(1)
        assert(height() == envelope)
        notes:read(3)
    )");
    EXPECT_EQ(window.Evaluate("height()"), "300.0");
}

// Programs look at the record, and write it back with another name, while its letter is being written.
TEST(Closing, ProgramsLeaveWhatIsWrittenMeanwhile) {
    DocumentWindow window;
    // record holds the fields from before two was inserted. Written back, it may change the name
    // but not the letter, so only fields that differ from the last read or write count. That is
    // also why Ada is written later, although the record was first read with that name. Record 2
    // is another one and gets the old letter with the rest. The merge looks up row 1, yet more is
    // stored in record 2, whose BLOB ends up longer.
    window.Run(R"(
        notes = host.table("Read Notes", {"Name text", "Born date", "Text_ blob"})
        notes:add{Name = "Ada", Born = {day=10, month=12, year=1815}} notes:add{}
        notes:read(1)
        a = host.form{areas={text={0, 0, 600, 400}}, fields={text="Read Notes.Text"}}
        function text() return GetTextRange(a.text, 0, 99) end
        a:type("one ")
        record = notes:read()
        InsertText(a.text, "two")
        record.Name = "Grete"
        notes:write(record)
        assert(text() == "one two" and notes:read().Name == "Grete")
        notes:read(1) notes:select()
        a:key("z", "command")
        assert(text() == "one ")

        record.Name, record.Born.day = "Ada", 11 -- as it was read first, but not last written
        notes:write(record)
        assert(notes:read().Name == "Ada" and notes:read().Born.day == 11)
        notes:read(2)
        notes:write(record) -- another record gets all of it
        assert(text() == "one " and notes:read().Name == "Ada")

        -- Who looks for records to merge a letter with stays in that letter's.
        InsertText(a.text, "more ")
        function find(dialog) if not found then found = true dialog:click("butFind") end end
        function ask(dialog) if dialog.form == "Query" then dialog.condition = "rowid = 1" else find(dialog) end end
        host.answer(ask)
        PrintMergeRecords(a.text, 0, 0)
        assert(found and a:close())
        notes:select()
        assert(#notes:read(2).Text_.blob > #notes:read(1).Text_.blob)
        host.answer(nil)
    )");
}

// A size is typed, and the form closed before it was confirmed.
TEST(Closing, TakesWhatWasTypedIntoABox) {
    DocumentWindow window;
    // The click at 328, 72 goes into the size box, where 30 is still unconfirmed when the shortcut
    // closes the form. It has to reach the eight characters that were selected, which the reopened
    // form is asked about.
    window.Run(R"(
        host.table("Sized Notes", {"Text_ blob"}):add{}
        function open() return host.form{areas={text={0, 0, 600, 400}}, fields={text="Sized Notes.Text"}} end
        a = open()
        a:type("Dear Ada")
        a:key("a", "command")
        a:click(328, 72)
        a:type("30")
        a:key("w", "command")
        a = open()
        SetSelection(a.text, 0, 8)
    )");
    EXPECT_EQ(window.Evaluate("CmdGetTextProperty(a.text, 8)"), "30.0");
}

// A method that hears its user leave may write into another area, on this form or the next one. That is stored, and
// written once, whichever way the form closes; where it stays, he is back.
TEST(Closing, StoresWhatIsWrittenWhenItsUserLeaves) {
    DocumentWindow window;
    // Event 5 brings 1 when the user arrives and 0 when he leaves; event 10 brings 0, and there
    // the text written is archived. On 0 the text goes into this form's letter and into the copy
    // form. For urgent, Hear first opens and closes a form of its own, so another form comes up in
    // the middle of the leaving.
    window.host.GetLanguage().Run(R"(
        form:close()
        notes = host.table("Left Notes", {"Letter_ blob", "Remark_ blob", "Copy_ blob"})
        copy = host.form{areas={copy={0, 0, 600, 400}}, fields={copy="Left Notes.Copy"}}
        function Hear(area, _, _, _, event, value)
            said = said .. event .. ":" .. value .. " "
            local text = event == 5 and GetTextRange(area, 0, 99) or "archived"
            if text == "urgent" then host.form{}:close() end -- to ask something
            if value == 0 then InsertText(form.letter, text) InsertText(copy.copy, text) end
        end
        function open()
            said = ""
            form = host.form{height=600, areas={letter={0, 0, 600, 200}, remark={0, 200, 600, 400}, free={0, 400, 600, 600}},
                             fields={letter="Left Notes.Letter", remark="Left Notes.Remark"}}
            SetEventMethod(form.remark, 5, "Hear")
        end
    )");
    for (const char* close : {"form:close()", "form:key('w', 'command')", "host.idle(70) form:key('w', 'command')"}) {
        window.Run(
            "notes:add{} open() form:click(300, 350) form:type('urgent') SetEventMethod(form.remark, 10, 'Hear')");
        window.Run(close);
        EXPECT_EQ(window.Evaluate("said"), "5:1 5:0 10:0 ") << close;
        // The copy form stays open and gets both texts. Of the closing form, the record has only
        // what event 5 wrote; what event 10 puts into its letter isn't kept.
        EXPECT_EQ(window.Evaluate("GetTextRange(copy.copy, 0, 99)"), "urgentarchived");
        window.Run("open()");
        EXPECT_EQ(window.Evaluate("GetTextRange(form.letter, 0, 99) .. GetTextRange(form.remark, 0, 99)"),
                  "urgenturgent");
        window.Run("form:close()");
    }
    // The free area belongs to no record, so closing raises a question, and the answer refuses.
    // The user has left the remark by then. The second 5:1 is his return, and two goes on where
    // one stopped.
    window.Run(R"(
        notes:add{}
        open()
        InsertText(form.free, "in no record")
        form:click(300, 350)
        form:type("one ")
        host.answer(function() return false end)
        assert(not form:close())
        form:type("two")
        host.answer(nil)
    )");
    EXPECT_EQ(window.Evaluate("said"), "5:1 5:0 5:1 ");
    EXPECT_EQ(window.Evaluate("GetTextRange(form.remark, 0, 99)"), "one two");

    // A form that he goes to isn't taken for the one that asks him something.
    window.Run("form:key('a', 'command') form:type('urgent') other = host.form{areas={text={0, 0, 600, 400}}}");
    EXPECT_EQ(window.Evaluate("GetTextRange(other.text, 0, 99)"), "");
}

// Two have changed the same record. The first one's words are in the record; the other one is told, and his stay on his
// form until he has kept them elsewhere.
TEST(Closing, WhoeverIsOutdoneLosesNoWord) {
    const TemporaryFolder folder;
    DocumentWindow window;
    window.Run("path = '" + folder.Path("mine.qvr") + "'");
    // b's word is stored when the user turns to a. By then a has been changed by a program, so its
    // text is the one refused. told counts the refusals by the dialog's name, so other dialogs
    // don't matter.
    window.Run(R"(
        notes = host.table("Contested Notes", {"Text_ blob"})
        notes:add{} notes:add{} notes:read(1)
        function open() return host.form{areas={text={0, 0, 600, 400}}, fields={text="Contested Notes.Text"}} end
        function text(of) return GetTextRange(of.text, 0, 99) end
        told = 0
        host.answer(function(dialog) told = told + (dialog.form == "vgRecordRefused" and 1 or 0) end)
        b, a = open(), open()
        b:type("mine") -- comes first, also where a slow machine makes a pause
        InsertText(a.text, "a program's")
        a:type("!") -- coming back to it
    )");
    EXPECT_EQ(window.Evaluate("text(a) .. '|' .. text(b)"), "a program's!|mine");
    EXPECT_EQ(window.Evaluate("#notes:read().Text_.blob > 0"), "true"); // a program reads what forms show
    window.Run("closed = a:close() moved = pcall(notes.read, notes, 2)");
    EXPECT_EQ(window.Evaluate("tostring(closed) .. tostring(moved) .. (told > 0 and 'told' or '')"), "falsefalsetold");
    // Once the words are in a file, the form no longer holds on to them. The record changes
    // without a dialog, and both letters are empty like record 2, so the 0 of told is all that is
    // left in the result.
    window.Run("SaveDocumentFile(a.text, path, '') told = 0 notes:read(2)");
    EXPECT_EQ(window.Evaluate("told .. text(a) .. text(b)"), "0");

    // What is written on the next record is no longer that file's.
    window.Run("a:type('next') b:close() CmdExecuteMenuCommand(a.text, 103) a:close()");
    window.Run("kept = NewOffscreenArea() OpenDocumentFile(kept, path, '')");
    EXPECT_EQ(window.Evaluate("GetTextRange(kept, 0, 99)"), "a program's!");
    window.Run("notes:read(1) b = open()");
    EXPECT_EQ(window.Evaluate("text(b)"), "mine");

    // He can also keep a copy, or give up what he wrote; then he has the record as it is.
    window.Run(R"(
        b:close()
        host.answer(function(dialog) if dialog.form == "File" then dialog.path = copy else dialog:click(way) end end)
        copy = path:gsub("mine", "copy")
        function write(each) InsertText(a.text, each) InsertText(b.text, "but " .. each) end
        function both(each) way, a, b = each, open(), open() write(each) assert(a:close() and b:close()) end
        both("butYes") both("butNo")
        OpenDocumentFile(kept, copy, "")
        b = open()
    )");
    // In both(), a closes first, so b is refused, and way is the button clicked for it. butYes
    // saves b's text to the copy, and butNo drops it. The record gains a's words alone: mine, then
    // minebutYes, then minebutYesbutNo.
    EXPECT_EQ(window.Evaluate("GetTextRange(kept, 0, 99) .. '|' .. text(b)"), "minebut butYes|minebutYesbutNo");
    window.Run("host.answer(nil)");
}

// Letter and notes of a customer, in two windows: the question about the letter comes over that, and he is there then.
TEST(Closing, AsksWhereTheRefusedDocumentIs) {
    DocumentWindow window;
    // Record 1 holds a letter that isn't one, so x is refused while y goes into the notes. The
    // user is on the Notes form when the program tries to leave the record, but the Letter form
    // has to come to the front for the question.
    window.Run(R"(
        customers = host.table("Refused Customers", {"Letter_ blob", "Notes_ blob"})
        customers:add{Letter_ = "something else"} customers:add{} customers:read(1)
        function setup(name) return {title=name, areas={text={0, 0, 600, 400}}, fields={text="Refused Customers." .. name}} end
        shared = setup("Letter") -- shows the notes, too
        shared.areas.notes, shared.fields.notes = {0, 400, 600, 800}, "Refused Customers.Notes"
        letter, notes = host.form(shared), host.form(setup("Notes"))
        letter:type("x") notes:type("y")
        host.answer(function() return false end)
        assert(not pcall(customers.read, customers, 2))
        host.answer(nil)
        host.idle(5)
    )");
    EXPECT_EQ(platform::Desktop::Current().FindFrontWindow()->GetTitle(), u"Letter");
    EXPECT_EQ(window.Evaluate("GetTextRange(letter.notes, 0, 99)"), "y");
}

// Whoever goes on writing sees that the record doesn't take it, wherever he writes.
TEST(Closing, TitlesTellWhatIsNotStored) {
    DocumentWindow window;
    window.Run(R"(
        customers = host.table("Told Customers", {"Letter_ blob"})
        customers:add{Letter_ = "something else"} customers:add{} customers:read(1)
        form = host.form{title="Letter", areas={letter={0, 0, 600, 400}}, fields={letter="Told Customers.Letter"}}
    )");
    // The steps build on each other, so their order matters. After 200 ticks a refused store isn't
    // shown yet, after 400 it is. Undo leaves nothing to store and clears the title. The 30 keys
    // take 1200 ticks without a gap longer than 40, and are told all the same. The asterisk and
    // the name To Ada belong to the letter's own window and go with it.
    const std::pair<const char*, const char16_t*> steps[] = {
        {"host.idle(400)", u"Letter"},
        {"form:type('x') host.idle(200)", u"Letter"}, // others may keep the record for a moment
        {"host.idle(200)", u"Letter (not stored)"},
        {"form:key('z', 'command') host.idle(70)", u"Letter"},
        {"for i = 1, 30 do form:type('x') host.idle(40) end", u"Letter (not stored)"}, // without a pause
        {"CmdExecuteMenuCommand(form.letter, 20) host.idle(70)", u"*Letter (not stored)"},
        {"CmdSetOption(form.letter, 7, 1, 'To Ada')", u"*To Ada (not stored)"},
        {"CmdExecuteMenuCommand(form.letter, 20) host.idle(70)", u"Letter (not stored)"},
        {"host.answer(function(dialog) dialog:click('butNo') end) customers:read(2)", u"Letter"},
    };
    for (const auto& [program, title] : steps) {
        window.Run(program);
        EXPECT_EQ(platform::Desktop::Current().FindFrontWindow()->GetShownTitle(), title) << program;
    }
    window.Run("host.answer(nil)");
}

// What was taken back isn't written: it outdoes nobody.
TEST(Closing, WhoeverTookHisChangesBackIsNotAsked) {
    const TemporaryFolder folder;
    DocumentWindow window;
    window.Run("path = '" + folder.Path("letter.qvr") + "'");
    // b has undone its no, so it has nothing to be refused, and a's yes stays in the record. The
    // file holds Dear Ada: undoing the later typing leads to that saved state, undoing once more
    // is a change again, and redo leads back. modified is taken at that middle point, hence the 1
    // in the result.
    window.Run(R"(
        asked = 0
        host.answer(function() asked = asked + 1 return false end)
        host.table("Regretted Notes", {"Text_ blob"}):add{}
        function open() return host.form{areas={text={0, 0, 600, 400}}, fields={text="Regretted Notes.Text"}} end
        a, b = open(), open()
        b:type("no")
        InsertText(a.text, "yes")
        b:key("z", "command")
        assert(a:close() and b:close())
        b = open()
        shown = GetTextRange(b.text, 0, 99)

        -- A file's document, too, is closed without a question where it was saved, whatever came and went since.
        form:type("Dear Ada")
        SaveDocumentFile(form.letter, path, "")
        form:type(", yours")
        form:key("z", "command")
        assert(select(5, GetStatistics(form.letter)) == 0)
        form:key("z", "command")
        modified = select(5, GetStatistics(form.letter))
        form:key("z", "command shift")
        closed = form:close()
    )");
    EXPECT_EQ(window.Evaluate("asked .. shown .. modified .. tostring(closed)"), "0yes1true");
    window.Run("host.answer(nil)");
}

TEST(Closing, WhileItsUserIsAskedAboutChanges) {
    DocumentWindow window;
    // The answer function tries to close the form that is just being asked about. That inner call
    // returns false and raises no second question; the outer one succeeds once butNo is clicked.
    window.Run(R"(
        form:type("Dear Ada")
        asked = 0
        host.answer(function(d) asked = asked + 1 again = form:close() d:click("butNo") end)
        closed = form:close()
    )");
    EXPECT_EQ(window.Evaluate("asked .. tostring(again) .. tostring(closed)"), "1falsetrue");
}

// A program that ends leaves its forms no way to stay. Records have what was written, and other documents are asked
// about, again when nothing came of the first answer.
TEST(Closing, AtTheEndOfTheProgram) {
    const TemporaryFolder folder;
    // Taken from the host and not from the window, as the script is still needed after the inner
    // block, at the end of which the window goes away and the questions come.
    host::Language& language = host::StandInHost::Current()->GetLanguage();
    {
        DocumentWindow window;
        language.Run("path = '" + folder.Path("letter.qvr") + "'");
        // At the first file dialog asked has 17 characters, not more than 20, so the answer is
        // false and the question comes again. At the second it has 34, and the file is saved. The
        // form on the record adds no question, as its text is stored there.
        language.Run(R"(
            form:type("Dear Ada")
            notes = host.table("Last Notes", {"Text_ blob"})
            notes:add{}
            host.form{areas={text={0, 0, 600, 400}}, fields={text="Last Notes.Text"}}:type("Dear Bob")
            asked = ""
            host.answer(function(dialog)
                asked = asked .. dialog.form .. " "
                if dialog.form == "vgCanDelete" then dialog:click("butYes") return end
                if dialog.form == "File" then dialog.path = path end
                return #asked > 20
            end)
        )");
    }
    EXPECT_EQ(language.Evaluate("asked"), "vgCanDelete File vgCanDelete File ");
    EXPECT_EQ(language.Evaluate("#host.readFile(path) > 0 and #notes:read().Text_.blob > 0"), "true");

    // What a record didn't take is asked about, too.
    {
        DocumentWindow window;
        // The answer function is still the one from above, and only asked begins anew. With
        // vgRecordRefused in front it has 33 characters at the first file dialog, which is
        // therefore accepted at once.
        language.Run(R"(
            form:close()
            local function open() return host.form{areas={text={0, 0, 600, 400}}, fields={text="Last Notes.Text"}} end
            local a, b = open(), open()
            InsertText(a.text, "one")
            InsertText(b.text, "two")
            asked = ""
        )");
    }
    EXPECT_EQ(language.Evaluate("asked"), "vgRecordRefused vgCanDelete File ");
    language.Run("host.answer(nil)");
}

// An area that is too small for text shows its caption. It takes no keys, and keeps none from the others.
TEST(Closing, SmallAreasLeaveTheKeysToOthers) {
    DocumentWindow window;
    window.Run("form:close() host.table('Small Notes', {'First_ blob', 'Second_ blob'}):add{}");
    // The small area is 40 high, the letter below it takes the rest. Both are bound to the record
    // just added, so the small one is a text area like the other except for its size.
    window.Run("form = host.form{width=600, height=600, areas={small={0, 0, 600, 40}, letter={0, 40, 600, 600}}, "
               "fields={small='Small Notes.First', letter='Small Notes.Second'}}");
    window.Run("CmdSetOption(form.small, 9, 100, '')");
    window.Run("form:click(300, 300) form:type('a')");
    EXPECT_EQ(window.GetText(), "a");
}
