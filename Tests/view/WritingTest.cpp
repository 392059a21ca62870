// A person writes in a document.
#include "DocumentWindow.h"
#include "Platform/desktop/scripted/ScriptedDesktop.h"

#include "view/xVergoFrame.h"
#include "views/VCursor.h"

#include <filesystem>
#include <gtest/gtest.h>

using namespace oldpack;

// Typing, moving, clipboard and undo in one go. End and command+left put the caret before "fox",
// and command+shift+left selects "brown ", which "red " replaces. The copy of everything is then
// pasted into a new line. The first undo takes the pasted text away, the second the line end, and
// the redo brings back that line end alone, which is why the expected text ends with an empty
// line.
TEST(Writing, TextGoesWhereThePersonClicks) {
    DocumentWindow window;
    window.Run(R"(
        form:click(100, 100)
        form:type("The quick brown fox")
        form:key("z", "option") -- of no menu
        form:key("return")
        form:type("jumps over the lazy dog")
        form:key("home")
        form:type("and ")
        form:key("up")
        form:key("end")
        form:key("left", "command")
        form:key("left", "command shift")
        form:type("red ")
        form:key("a", "command")
        form:key("c", "command")
        form:key("end", "command")
        form:key("return")
        form:key("v", "command")
        form:key("z", "command")
        form:key("z", "command")
        form:key("z", "command shift")
    )");
    EXPECT_EQ(window.GetText(), "The quick red fox\nand jumps over the lazy dog\n");
}

// From the start of the document, the first End stops behind "one". The second finds the caret at
// the end of a line already and goes on to the end of the next, so the mark comes behind "two".
TEST(Writing, EndGoesFromLineToLine) {
    DocumentWindow window;
    window.Run(R"(
        form:type("one\ntwo\n")
        form:key("home", "command")
        form:key("end") form:key("end")
        form:type("!")
    )");
    EXPECT_EQ(window.GetText(), "one\ntwo!\n");
}

TEST(Writing, SelectionsAreWhatThePersonChose) {
    DocumentWindow window;
    // write replaces the whole text, as 999 is more than any case holds. Its pause keeps the
    // clicks of one case from making a double click with those of the case before.
    window.Run(R"(
        for bar = 9, 14 do CmdSetDocumentProperty(form.letter, bar, 0) end
        function write(text) SetSelection(form.letter, 0, 999) InsertText(form.letter, text) host.idle(60) end
    )");
    // Two cases show which end of a selection moves. In "one two", shift+left selects backwards
    // from 7 to 6, but command+a then selects 0 to 7 anew, so the next shift+left draws in the
    // end: 0 to 6 are replaced and "xo" is left. Likewise, SetSelection from 0 to 3 forgets the
    // backward one before it, and shift+right extends the end to 4, which leaves "xtwo".
    const struct {
        const char *text, *use, *expected;
    } cases[] = {
        // A click beside a line selects it, on whichever side its reading begins.
        {"one\\rtwo", "form:click(5, 34) form:type('x')", "xtwo"},
        {"אחד\\rשתיים", "form:click(5, 34) form:type('x')", "xשתיים"},
        {"one\\rאחד", "form:click(5, 48) form:type('x')", "one\nx"},
        {"one\\rtwo\\rsix", "form:key('up') form:key('end') form:click(5, 34, 'shift') form:type('x')", "x\nsix"},
        // What is selected is deleted, and nothing beside it.
        {"one two six", "SetSelection(form.letter, 4, 7) form:key('backspace', 'command')", "one  six"},
        {"one two six", "SetSelection(form.letter, 4, 7) form:key('delete', 'command')", "one  six"},
        {"one two", "form:key('backspace', 'command') form:key('z', 'command') form:type('x')", "one twox"},
        {"one,\\rtwo", "form:click(200, 34) form:click(200, 34) form:type('x')", "one,x\ntwo"},
        {"ที่", "form:key('backspace') form:type('x')", "ทีx"}, // a tone mark alone
        {"one ❤️", "form:key('backspace', 'command') form:type('x')", "one x"},
        {"❤️, one", "form:click(32, 34) form:click(32, 34) form:type('x')", "x, one"},
        // What is inserted again isn't selected.
        {"one", "form:key('z', 'command') form:key('z', 'command shift') form:type('x')", "onex"},
        // Arrows point to where the caret goes.
        {"אחד", "form:key('right') form:type('x')", "אחxד"},
        {"אחד", "form:key('right', 'shift') form:key('left') form:type('x')", "אחדx"},
        // Only a selection that was made backwards is extended at its start.
        {"one two", "form:key('left', 'shift') form:key('a', 'command') form:key('left', 'shift') form:type('x')",
         "xo"},
        {"one two",
         "form:key('left', 'shift') SetSelection(form.letter, 0, 3) form:key('right', 'shift') form:type('x')", "xtwo"},
    };
    for (const auto& [text, use, expected] : cases) {
        // The text goes into a Lua string in single quotes, where \r becomes a line end that
        // GetText gives back as \n. A case with a single quote in its text would break the script.
        // The caret is put at the end before the keys or clicks of the case, so they can rely on
        // that place.
        window.Run(std::string("write('") + text + "') SetSelection(form.letter, 999, 999) " + use);
        EXPECT_EQ(window.GetText(), expected) << text << ": " << use;
    }
}

TEST(Writing, ArrowsPassPicturesAndLinksThatEndTheirLines) {
    DocumentWindow window;
    // The checks are asserts in Lua, with the place or the number of words as their message. A
    // link of 20 to 40 words has 100 to 200 letters, so its end falls at other places of a line in
    // each round, also right at the end of one. Nine arrows are meant to be more than there are
    // lines: up has to arrive at 0, and down has to get beyond 100 instead of sticking at the
    // link.
    window.host.GetLanguage().Run(R"(
        area = form.letter
        local page = CmdGetPageImage(area, 0)
        for _ = 1, 3 do CmdInsertPicture(area, page, 0, 0, 0, 0, 0) end
        form:key("end", "command")
        for _ = 1, 3 do form:key("up") end
        assert(GetSelection(area) == 0, GetSelection(area))
        for words = 20, 40 do
            SetSelection(area, 0, 9999)
            CmdInsertHyperlink(area, 2, 1, "http://a.example", ("word "):rep(words), 0)
            form:type(("text "):rep(30))
            for _ = 1, 9 do form:key("up") end
            assert(GetSelection(area) == 0, words)
            for _ = 1, 9 do form:key("down") end
            assert(GetSelection(area) > 100, words)
        end
    )");
}

TEST(Writing, AClickBesideAPictureSelectsNone) {
    DocumentWindow window;
    window.Run(R"(
        for bar = 9, 14 do CmdSetDocumentProperty(form.letter, bar, 0) end
        CmdSetDocumentProperty(form.letter, 21, 2)
        for _ = 1, 3 do CmdInsertPicture(form.letter, CmdGetPageImage(form.letter, 0), 0, 0, 0, 0, 0) end
        form:click(590, 100)
    )");
    // A selected picture would be a range of its own, while a caret is none. So this holds only if
    // the click at the far right chose a place between the pictures.
    EXPECT_FALSE(window.GetDocument().GetEngine().HasRangeSelected());
}

// Two pictures of the same window are compared, one with the caret and one without. Where they
// differ the caret was drawn, and there the picture without it has to be nearly white; a darker
// value would belong to a letter under the caret.
TEST(Writing, TheCaretCutsNoLetter) {
    for (const std::string text : {"the end", "שלום", "שלום ל"}) {
        DocumentWindow window;
        window.Run("form:type('" + text + "')");
        const std::string with = window.GetPixels();
        std::string without = with;
        // The caret blinks, so short waits are repeated until the picture changes, ten times at
        // most.
        for (int32_t i = 0; i < 10 && with == without; i++) {
            window.Run("host.idle(10)"); // until it goes
            without = window.GetPixels();
        }
        // Without this, two equal pictures would pass the loop below with nothing compared.
        ASSERT_TRUE(with != without);
        // char may be signed, and white would then be -1 and less than 0xF0; hence the cast.
        for (size_t i = 0; i < with.size(); i++)
            if (with[i] != without[i]) ASSERT_GE(uint8_t(without[i]), 0xF0) << text; // smoothed edges begin there
    }
}

TEST(Writing, ClicksBesideALineStayOnIt) {
    DocumentWindow window("{width=300, height=400, areas={letter={0, 0, 300, 400}}}");
    window.Run(R"(
        for bar = 9, 14 do CmdSetDocumentProperty(form.letter, bar, 0) end
        CmdSetTextProperty(form.letter, 37, 12) -- a narrow column
        form:type("some words that go on in other lines") -- the first ends before "other"
        form:click(280, 34)
        form:type("!")
    )");
    // The first line holds "some words that go on in" and a space. The click to the right of it
    // has to choose 24, behind "in", and not 25 behind the space, since that place is also the
    // start of the next line and the caret would be drawn there.
    EXPECT_EQ(window.GetText(), "some words that go on in! other lines");
}

// A line that is half in sight scrolls when it is clicked, and what comes under the mouse isn't selected by that.
TEST(Writing, ClicksThatScrollSelectNothing) {
    // The height is chosen together with the range of y below, so that some of the clicks meet a
    // line that is cut off at the lower edge. Whoever changes one of them has to look at the
    // other.
    DocumentWindow window("{width=600, height=405, areas={letter={0, 0, 600, 405}}}");
    // A hand that moves by one point may select one letter, so a selection counts only when it is
    // longer than that. The heights at which it happened are collected in one string, and a
    // failure names them all instead of stopping at the first.
    window.host.GetLanguage().Run(R"(
        for bar = 9, 14 do CmdSetDocumentProperty(form.letter, bar, 0) end
        InsertText(form.letter, ("The quick brown fox jumps over the dog.\r"):rep(80))
        selected = ""
        for y = 360, 390 do
            SetSelection(form.letter, 0, 0)
            host.idle(60) -- no double click
            form:drag(300, y, 301, y) -- by a hand that trembles
            local first, last = GetSelection(form.letter)
            if last > first + 1 then selected = selected .. " " .. y end
        end
    )");
    EXPECT_EQ(window.Evaluate("selected"), "");
}

// What is typed while a method of the host waits comes behind it.
TEST(Writing, LettersKeepTheirOrder) {
    DocumentWindow window;
    // The method is given by its name, so wait has to be a global function. While it idles, the
    // desktop goes on handling events, and the next letter may arrive before the one before it is
    // done. Letters that were put in at once would then change places.
    window.Run(R"(
        function wait() host.idle(20) end
        SetEventMethod(form.letter, 0, "wait")
        form:type("Dear Ada")
    )");
    EXPECT_EQ(window.GetText(), "Dear Ada");
}

TEST(Writing, CheckedTextIsNotSelected) {
    DocumentWindow window("{width=900, height=700, areas={letter={0, 0, 900, 700}}}");
    // The example is found from the place of the running program, not from the source or the
    // working folder. The link under /proc exists on Linux, and the program has to lie in a folder
    // two steps below the one that holds Examples.
    const std::string folder = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    window.Run("OpenDocumentFile(form.letter, \"" + folder + "/../../Examples/letter.rtf\", 'RTF ')");
    window.Run(R"(
        SetSelection(form.letter, 0, 0) host.idle(20)
        host.answer(function() end)
        form:key("f7")
        host.idle(20)
    )");
    // select gives the second value, the end of the selection. It can't lie before the start, so 0
    // tells that the caret still stands at the start with nothing selected.
    EXPECT_EQ(window.Evaluate("select(2, GetSelection(form.letter))"), "0");
}

TEST(Writing, LinksOpenWhereverTheyAreClicked) {
    DocumentWindow window;
    window.Run(R"(
        for bar = 9, 14 do CmdSetDocumentProperty(form.letter, bar, 0) end
        CmdInsertHyperlink(form.letter, 1, 1, "https://harbour.example/plan", "the plan of the harbour", 0)
        InsertText(form.letter, " is here")
    )");
    // Four clicks, but three openings: the last one, at 180, lands on " is here" behind the link.
    // The pause before each makes them single clicks.
    for (const char* x : {"40", "80", "120", "180"}) window.Run(std::string("host.idle(60) form:click(") + x + ", 34)");
    EXPECT_EQ(window.host.TakeOpened().size(), 3u);
}

// Also the first one after something was typed in a bar.
TEST(Writing, ClicksPlaceTheCaret) {
    // Home puts the caret before the text, so the comma can only come behind it if the click at
    // 500, 200 has placed the caret; otherwise it would be ",Dear Ada". "Courier" is typed in the
    // bar and never confirmed, and must not get into the document either.
    DocumentWindow window;
    window.Run(R"(
        form:type("Dear Ada")
        form:key("home")
        form:click(220, 72)
        form:key("a", "command")
        form:type("Courier")
        form:click(500, 200)
        form:type(",")
    )");
    EXPECT_EQ(window.GetText(), "Dear Ada,");
}

// A click that comes from another field gives the focus, and changes nothing else.
TEST(Writing, OtherFieldsKeepTheirCaret) {
    // The caret of the first field stands behind "Ada" when the other one is clicked. The click
    // back gives only the focus, so "!" still goes to the end. After the pause, the same click
    // comes to a field that has the focus and moves the caret to the start, where "?" goes.
    DocumentWindow window("{width=600, height=600, areas={letter={0, 0, 600, 300}, other={0, 300, 600, 600}}}");
    window.Run(R"(
        for _, a in pairs{form.letter, form.other} do for bar = 9, 14 do CmdSetDocumentProperty(a, bar, 0) end end
        form:type("Ada")
        form:click(300, 400)
        form:type("Ben")
        form:click(30, 34)
        form:type("!")
        host.idle(60)
        form:click(30, 34)
        form:type("?")
    )");
    EXPECT_EQ(window.GetText(), "?Ada!");
}

TEST(Writing, ThePointerTellsWhatAClickWouldDo) {
    DocumentWindow window;
    window.Run(R"(
        for bar = 9, 14 do CmdSetDocumentProperty(form.letter, bar, 0) end
        CmdSetDocumentProperty(form.letter, 1, 0) -- pages
        CmdSetDocumentProperty(form.letter, 21, 2) -- points
        picture = CmdGetPageImage(form.letter, 0)
        CmdInsertPicture(form.letter, picture, 1, 0, 0, 0, 0)
        CmdSetPagePicture(form.letter, 1, 1, 0, 0, 10, 10, 40, 40)
        CmdInsertPicture(form.letter, picture, 0, 0, 0, 0, 0)
        SetSelection(form.letter, 0, 0)
    )");
    // The cast to a reference throws when something else has the focus, so the test fails here and
    // not in the loop.
    auto& view = dynamic_cast<xVergoFrame&>(*window.FindArea()->GetFocusManager()->GetFocus());
    const xVergoDocParams& params = window.GetDocument().GetParams();
    const struct {
        double x, y;
        int32_t cursor;
    } cases[] = {
        {30, 30, VCursor::kPlus},
        {params.leftMargin + 50.0, params.topMargin + 50.0, VCursor::kPlus},
        {params.leftMargin - 20.0, params.topMargin + 50.0, VCursor::kLine},
    };
    // AdjustCursor takes a place in the content, so the points of the window are converted first.
    // The result is read from gCursor, which is shared and keeps its last shape. The third case
    // wants another shape than the two before it, which shows that it is really set each time.
    for (const auto& [x, y, cursor] : cases) {
        view.AdjustCursor(view.ToContent(x, y));
        EXPECT_EQ(gCursor->GetCurrentID(), cursor) << x << ", " << y;
    }
}

TEST(Writing, TablesAreFilledByHand) {
    DocumentWindow window;
    // In the "Grid" look each cell has a tab before and behind its text. An empty row of three is
    // six tabs and a line end, with its cells at 1, 3 and 5. That is why put fills them from the
    // last to the first: no text moves a place that is still needed. press types a single
    // character and takes anything longer as a key, with one modifier before a plus. insert,
    // press, put, area and look are global, as the scripts further down use them.
    window.host.GetLanguage().Run(R"(
        area = form.letter
        for bar = 9, 14 do CmdSetDocumentProperty(area, bar, 0) end
        function put(character, text) SetSelection(area, character, character) InsertText(area, text) end
        function insert()
            SetSelection(area, 0, 999) InsertText(area, "")
            host.answer(function(d)
                d.vNumColumn = 3 d.vNumLine = 2 d.droTemplate = look or "Grid"
                d.tabSettings = "Columns" d.droColumn = 2 d.droAlignment = 2
            end)
            CmdExecuteMenuCommand(area, 408)
            host.answer(nil)
        end
        function press(keys)
            for key in keys:gmatch("%S+") do
                if #key == 1 then form:type(key) else form:key(key:match("%a+$"), key:match("^(%a+)%+")) end
            end
        end

        -- Wherever one clicks in a row, the letter comes into the cell there, and goes again with one step back.
        insert() put(5, "three") put(3, "two") put(1, "one")
        local whole = GetTextRange(area, 0, 99)
        wrong = ""
        for x = 30, 590, 4 do
            host.idle(60) -- no double click
            form:click(x, 34) form:type("@") host.idle(2)
            local cell = x < 186 and 1 or x < 342 and 2 or 3
            local row = "^" .. ("\t%a*\t"):rep(cell - 1) .. "\t%a*@%a*\t" .. ("\t%a*\t"):rep(3 - cell) .. "\r"
            if not GetTextRange(area, 0, 99):match(row) then wrong = wrong .. " " .. x end
            form:key("z", "command") host.idle(2)
            if GetTextRange(area, 0, 99) ~= whole then wrong = wrong .. " undo " .. x end
        end
    )");
    // The string holds each x at which the letter came into another cell than the one there, or at
    // which one undo didn't bring back the whole text. The cells are taken to meet at 186 and 342.
    EXPECT_EQ(window.Evaluate("wrong"), "");

    // Each case starts with an empty table and the caret in its first cell. In "tab 2 return 5
    // return 7 tab 8", the first return goes down to the same column. The second is pressed in the
    // last row, so it adds a row and starts at its first cell, where 7 is typed. Backspace and
    // delete at the edge of a cell must not take its tabs, or the row would fall apart.
    const struct {
        const char *keys, *expected; // "#" is a tab
    } cases[] = {
        {"1 tab 2 tab 3 tab 4", "#1##2##3#\n#4#####\n"},
        {"1 down 4 end 6 up 3 home 0", "#01####3#\n#4####6#\n"},
        {"1 right 2 left left 0 right delete backspace", "#10#####\n######\n"},
        {"tab 2 return 5 return 7 tab 8", "###2###\n###5###\n#7##8###\n"},
        {"return a", "a\n######\n######\n"}, // above the table
        {"return command+home shift+down tab", "#\n######\n######\n"},
        {"1 tab 2 shift+left shift+left shift+left shift+left delete 3", "#3#####\n######\n"},
        {"1 tab 2 command+home shift+end command+x 3", "#3#####\n######\n"},
        {"command+end a home backspace", "######\n######\na"},
        {"1 tab 2 down 3 up command+home shift+down command+c command+end command+up command+v",
         "#1##2###\n#1##2###\n###3###\n###3###\n"},
        {"1 command+return 2", "\n#12#####\n######\n"}, // on the next page
        // Copied cells go into free ones, or together into one. What replaces cells leaves their row whole.
        {"1 tab 2 command+home shift+end command+c left left down command+v 3", "#1##2###\n#1##23###\n"},
        {"1 tab 2 command+home shift+end command+c left left down tab 4 left left command+v", "#1##2###\n#1 2##4###\n"},
        {"1 tab 2 shift+left command+c command+home shift+end command+v 3", "#23#####\n######\n"},
        // All of a document that ends with a table.
        {"return a command+a 1", "1"},
        {"return a command+a return 1", "a\n#1#####\n######\n"}, // to the first cell
        {"return a shift+left command+x command+a command+v", "a"},
    };
    for (const auto& [keys, expected] : cases) {
        window.Run(std::string("insert() press('") + keys + "')");
        std::string text = window.GetText();
        // Only tabs are replaced, so that rows can be read in the cases; line ends stay as they
        // are.
        std::ranges::replace(text, '\t', '#');
        EXPECT_EQ(text, expected) << keys;
    }

    // A whole row, by a click beside it.
    window.Run("insert() press('1') form:click(5, 34) press('delete 2')");
    // The click selects the first row with its line end. After delete one row is left, and the
    // caret stands in its first cell, so 2 lands there.
    EXPECT_EQ(window.GetText(), "\t2\t\t\t\t\t\n");

    window.Run("insert() press('1 down 2') host.idle(60) form:click(5, 34) press('command+c home command+v 3')");
    // The copied row is put in above the row with the caret. That one keeps the caret, so 3 is
    // written before its 1 and not into the new row.
    EXPECT_EQ(window.GetText(), "\t1\t\t\t\t\t\n\t31\t\t\t\t\t\n\t2\t\t\t\t\t\n");

    window.Run("insert() press('1 down 2') host.idle(60) form:click(5, 34) press('3')");
    // A letter typed over a whole row takes the place of its tabs, too, and becomes a line of its
    // own above the rest of the table.
    EXPECT_EQ(window.GetText(), "3\n\t2\t\t\t\t\t\n");

    // Without it, the caret stands in a cell of the next one.
    window.Run("insert() press('1 down 2') host.idle(60) form:click(5, 34) press('delete')");
    // Place 1 is behind the first tab of the row that is left, inside its first cell; 0 would be
    // before the table.
    EXPECT_EQ(window.Evaluate("GetSelection(area)"), "1");

    // What is cut from above a table comes back there.
    window.Run("insert() press('return a') SetSelection(area, 0, 2) press('command+x command+v')");
    // The range from 0 to 2 is "a" with its line end. Were the line end lost on the way, the
    // letter would run into the first row.
    EXPECT_EQ(window.GetText(), "a\n\t\t\t\t\t\t\n\t\t\t\t\t\t\n");

    // Return makes room above a table where nobody could write otherwise.
    window.Run(
        "insert() SetSelection(area, 0, 0) CmdExecuteMenuCommand(area, 406) press('return a')"); // at the top of a page
    EXPECT_EQ(window.GetText(), "\na\n\t\t\t\t\t\t\n\t\t\t\t\t\t\n");

    // The caret goes through rows that need several lines.
    window.Run("insert() put(1, ('long '):rep(40)) press('command+home down down down a')");
    // The long text has 200 letters. Only the end is compared, where the last row must have the
    // letter in its first cell.
    EXPECT_TRUE(window.GetText().ends_with("\n\ta\t\t\t\t\t\n")) << window.GetText();

    // Buttons show how the cells of several rows are aligned.
    window.Run("insert() press('shift+down command+r')");
    EXPECT_EQ(window.Evaluate("CmdGetMenuCommandInfo(area, 710)"), "713");

    // What follows a table isn't drawn into it.
    window.Run("insert() press('1 command+home shift+down command+c command+end command+v a')");
    EXPECT_EQ(window.Evaluate("CmdGetTextProperty(area, 64) + CmdGetTextProperty(area, 41)"), "0.0");

    // Programs may put the caret between cells, and their text.
    window.Run("insert() SetSelection(area, 3, 3) press('2')");
    // Place 3 is behind the opening tab of the second cell, so the letter is simply written in it.
    EXPECT_EQ(window.GetText(), "\t\t\t2\t\t\t\n\t\t\t\t\t\t\n");
    // Place 2 is between the tab that closes the first cell and the one that opens the second.
    // InsertText leaves the text just there and doesn't move it into a cell.
    window.Run("insert() put(2, '2')");
    EXPECT_EQ(window.GetText(), "\t\t2\t\t\t\t\n\t\t\t\t\t\t\n");

    // A word is deleted in its own cell alone, also where a single tab lies before it.
    window.Run("look = 'Plain' insert() press('1 tab command+backspace left command+delete')");
    // In this look a single tab opens each cell, and none closes it. Deleting a word backwards
    // from the empty second cell must spare that tab and the 1 before it, and deleting forwards
    // from the end of the first cell must spare it again.
    EXPECT_EQ(window.GetText(), "\t1\t\t\n\t\t\t\n");

    // A row with a stop more is copied as it stands.
    window.Run("look = nil insert() press('1') CmdAddTab(area, 1, 1, '') "
               "SetSelection(area, 0, 8) press('command+c command+end command+v')");
    // The row is 8 characters long: six tabs, the 1 and the line end. look is nil again, so insert
    // goes back to "Grid".
    EXPECT_EQ(window.GetText(), "\t1\t\t\t\t\t\n\t\t\t\t\t\t\n\t1\t\t\t\t\t\n");
}

TEST(Writing, TablesBelowEachOtherStayWhatTheyAre) {
    DocumentWindow window;
    window.host.GetLanguage().Run(R"(
        area = form.letter
        function add(columns)
            host.answer(function(d) d.vNumColumn, d.vNumLine, d.droTemplate = columns, 1, "Plain" end)
            CmdExecuteMenuCommand(area, 408)
            host.answer(nil)
            form:type("a") form:key("end", "command")
        end
        form:type("x\n") add(1) add(2)
        SetSelection(area, 6, 6) form:key("return") -- it goes down, below a wide title, too
    )");
    // The text is x and a line end, then the first table from 2 to 5 and the second from 5 on.
    // Place 6 is in the first cell of the last row, so return adds a row with two cells, as the
    // second table has, and not with one.
    EXPECT_EQ(window.GetText(), "x\n\ta\n\ta\t\n\t\t\n");
    window.host.GetLanguage().Run(R"(
        SetSelection(area, 2, 5) form:key("c", "command")
        SetSelection(area, 1, 1) form:key("v", "command")
    )");
    // The copied range from 2 to 5 is the whole first table. It is pasted at the end of the line
    // with x and begins on a line of its own. The line end that stood behind x becomes the empty
    // line after it, which keeps the two tables apart.
    EXPECT_EQ(window.GetText(), "x\n\ta\n\n\ta\n\ta\t\n\t\t\n");
}

TEST(Writing, NobodySelectsHalvesOfRows) {
    DocumentWindow window;
    // shown writes the selection as brackets in the text, with # for a tab and | for a line end.
    // The outer parentheses drop the count that gsub returns as well. whole is the text as it was
    // made, and later checks compare with it. try puts the caret at a place, presses the keys and
    // returns what is then selected.
    window.host.GetLanguage().Run(R"(
        area = form.letter
        for bar = 9, 14 do CmdSetDocumentProperty(area, bar, 0) end
        function shown()
            local from, to = GetSelection(area)
            local text = GetTextRange(area, 0, 99)
            return ((text:sub(1, from) .. "[" .. text:sub(from + 1, to) .. "]" .. text:sub(to + 1)):gsub("%c", {["\t"] = "#", ["\r"] = "|"}))
        end
        form:type("Ada,\n")
        host.answer(function(d) d.vNumColumn, d.vNumLine, d.droTemplate = 3, 2, "Plain" end)
        CmdExecuteMenuCommand(area, 408)
        host.answer(nil)
        form:type("aa\tb\t\td")
        form:key("end", "command")
        form:type("end")
        whole = GetTextRange(area, 0, 99)
        function press(keys)
            for key in keys:gmatch("%S+") do form:key(key:match("%a+$"), key:match("^(%a+)%+")) end
        end
        function try(place, keys)
            SetSelection(area, place, place)
            press(keys)
            return shown()
        end
    )");
    // Within one cell, letters are selected one by one. Once a selection reaches another cell, it
    // takes whole cells: from 7, between the two letters of "aa", two steps to the right give 6 to
    // 10. Once it leaves the row, it takes whole rows, as 5 to 17 by shift+down. The place where
    // it began is kept, so going back ends at 7 with nothing selected.
    const struct {
        int32_t place;
        const char *keys, *selected;
    } cases[] = {
        {6, "shift+right", "Ada,|#[a]a#b#|#d##|end"},
        {7, "shift+right shift+right", "Ada,|#[aa#b]#|#d##|end"},
        {7, "shift+right shift+right shift+left shift+left", "Ada,|#a[]a#b#|#d##|end"},
        {10, "shift+right", "Ada,|#aa#[b#]|#d##|end"},
        {9, "shift+left", "Ada,|#[aa#b]#|#d##|end"},
        {7, "shift+down", "Ada,|[#aa#b#|#d##|]end"},
        {7, "shift+down shift+down shift+up shift+up", "Ada,|#a[]a#b#|#d##|end"},
        {7, "shift+down command+b shift+up", "Ada,|#a[]a#b#|#d##|end"},
        {2, "shift+down", "Ad[a,|#aa#b#|]#d##|end"},
        {2, "shift+down shift+up", "Ad[]a,|#aa#b#|#d##|end"},
        {2, "shift+right shift+right", "Ad[a,]|#aa#b#|#d##|end"},
        {0, "shift+down", "[Ada,|]#aa#b#|#d##|end"},
        {2, "shift+end shift+right", "Ad[a,|]#aa#b#|#d##|end"},
        {2, "shift+down shift+down shift+down", "Ad[a,|#aa#b#|#d##|end]"},
        {17, "shift+up", "Ada,|#aa#b#|[#d##|]end"},
    };
    for (const auto& [place, keys, selected] : cases) {
        const std::string use = "try(" + std::to_string(place) + ", '" + keys + "')";
        EXPECT_EQ(window.Evaluate(use), selected) << use;
        // With nothing selected there is nothing to cut.
        if (std::string_view(selected).find("[]") != std::string_view::npos) continue;
        // It comes back where it was cut, and the letter doesn't grow inside.
        const int32_t size = window.GetDocument().GetEngine().GetDataSize();
        // Each round has to leave the text as it was, or the next one and the cases after it would
        // start from another. try selects the same range again for the next cut.
        for (int32_t time = 0; time < 3; time++) {
            window.Run("press('command+x command+v')");
            EXPECT_EQ(window.Evaluate("GetTextRange(area, 0, 99) == whole"), "true") << use;
            window.Run("try(" + std::to_string(place) + ", '" + keys + "')");
        }
        // The size is taken anew for each case. Three rounds may add less than half of it, so
        // anything of weight that each paste left behind would show.
        EXPECT_LT(window.GetDocument().GetEngine().GetDataSize(), size * 3 / 2) << use;
    }

    // By the mouse, from cell to cell and out of the table.
    window.Run("press('command+home') form:drag(32, 48, 200, 48)");
    EXPECT_EQ(window.Evaluate("shown()"), "Ada,|#[aa#b]#|#d##|end");
    window.Run("host.idle(60) press('command+home') form:drag(32, 48, 40, 80)");
    // The mouse leaves the table downwards, so both rows are taken whole, while the line below is
    // selected only as far as the mouse, up to "en".
    EXPECT_EQ(window.Evaluate("shown()"), "Ada,|[#aa#b#|#d##|en]d");

    // Another table takes their place.
    window.Run("host.answer(function(d) d.vNumColumn, d.vNumLine, d.droTemplate = 1, 1, 'Plain' end)"
               "SetSelection(area, 5, 12) CmdExecuteMenuCommand(area, 408) host.answer(nil)");
    // The range from 5 to 12 is the first row with its line end. A table with one cell takes its
    // place, and the caret stands in that cell. This relies on the cases above having left the
    // text unchanged.
    EXPECT_EQ(window.Evaluate("shown()"), "Ada,|#[]|#d##|end");
}

// What an input method shows leaves nothing behind, when it was given up.
TEST(Writing, ComposedTextGivesWayToWhatIsMeant) {
    using platform::Event;
    DocumentWindow window("{width=900, height=400, areas={letter={300, 0, 900, 400}}}");
    window.Run("form:type('Dear ')");
    // The event is only posted; the short wait lets it be handled before the text is read. The
    // cast needs the scripted desktop to be the current one.
    const auto compose = [&](Event::Kind kind, const char16_t* text) {
        static_cast<platform::ScriptedDesktop&>(platform::Desktop::Current()).Post({.kind = kind, .text = text});
        window.Run("host.idle(2)");
        return window.GetText();
    };
    // Each composed text replaces the one before it, and an empty one takes it away without
    // leaving a step to redo.
    EXPECT_EQ(compose(Event::kCompose, u"ni"), "Dear ni");
    EXPECT_EQ(compose(Event::kCompose, u"\u4F60\u597D"), "Dear \u4F60\u597D");
    EXPECT_EQ(compose(Event::kCompose, u""), "Dear ");
    EXPECT_FALSE(window.GetDocument().GetUndo().CanRedo());
    compose(Event::kCompose, u"ni");
    EXPECT_EQ(compose(Event::kText, u"\u4F60"), "Dear \u4F60");
    // The chosen letter is one step and "Dear " another. What was only composed adds none, so two
    // undos reach the empty document.
    window.Run("form:key('z', 'command') form:key('z', 'command')");
    EXPECT_EQ(window.GetText(), "");

    compose(Event::kCompose, u"ni");
    window.Run("InsertText(form.letter, '!')");
    // InsertText by a program ends the composing and keeps "ni" as text. The empty text that comes
    // later has nothing left to replace.
    EXPECT_EQ(compose(Event::kCompose, u""), "ni!");

    window.Run("form:key('b', 'command')");
    compose(Event::kCompose, u"\u00B4");
    compose(Event::kText, u"\u00E9");
    window.Run("SetSelection(form.letter, 3, 4)");
    // Bold was switched on with nothing selected, so it waits for the next letter. The composed
    // accent mustn't use it up: the final letter, from 3 to 4 behind "ni!", still has to get it.
    EXPECT_EQ(window.Evaluate("CmdGetTextProperty(form.letter, 0)"), "1.0"); // bold
}

TEST(Writing, GoesOnInSightWhenADialogHasMovedTheCaret) {
    DocumentWindow window;
    window.Run("CmdExecuteMenuCommand(form.letter, 303) for page = 1, 3 do form:key('enter') end");
    window.Run("function run(area, command) CmdExecuteMenuCommand(area, command) end");
    // The second round sends the command through run, which only passes it on. The view has to
    // follow the caret in both.
    for (const char* method : {"", "run"}) { // of the program, which may take part in it
        window.Run("CmdSetCommandMethod(form.letter, '" + std::string(method) + "')");
        window.Run(R"(
            form:key('home', 'command')
            host.answer(function(dialog) dialog.vPage = 4 end)
            form:key('g', 'command')
            host.answer(nil))");
        const VFrame& view = *window.FindArea()->GetFocusManager()->GetDefaultFocus();
        // Three page heights lie above page four. Its top is in sight once the offset and the
        // height of the view together are more than that.
        EXPECT_GT(view.GetScrollOffset().y, 3 * window.GetDocument().GetParams().paperRect.height - view.GetHeight())
            << method;
    }

    // A program leaves a window as it is whose reader is at another one.
    const VFrame& view = *window.FindArea()->GetFocusManager()->GetDefaultFocus();
    // The view is still at page four here, so following the caret to the start would change this
    // value.
    const int32_t before = view.GetScrollOffset().y;
    window.Run("other = host.form{areas={letter={0, 0, 600, 400}}} SetSelection(form.letter, 0, 0)");
    EXPECT_EQ(view.GetScrollOffset().y, before);
}

TEST(Writing, ComposedTextKeepsRowsWhole) {
    using platform::Event;
    DocumentWindow window;
    window.Run(R"(
        host.answer(function(dialog) dialog.vNumColumn = 2 dialog.vNumLine = 2 end)
        CmdExecuteMenuCommand(form.letter, 408)
        host.answer(nil)
        form:type('ab') form:key('tab') form:type('cd'))");
    const std::string before = window.GetText();
    const auto compose = [&](Event::Kind kind, const char16_t* text) {
        static_cast<platform::ScriptedDesktop&>(platform::Desktop::Current()).Post({.kind = kind, .text = text});
        window.Run("host.idle(2)");
        return window.GetText();
    };
    // The text begins with a tab, "ab", two tabs, "cd" and a tab, so 2 to 6 is "b", the two tabs
    // between the cells and "c". Only the letters give way to the composed text and the tabs stay.
    // Giving up brings both letters back, and after a final letter a single undo does the same.
    window.Run("SetSelection(form.letter, 2, 6)");
    EXPECT_EQ(compose(Event::kCompose, u"n"), "\tan\t\td\t\n\t\t\t\t\n");
    EXPECT_EQ(compose(Event::kCompose, u"ni"), "\tani\t\td\t\n\t\t\t\t\n");
    EXPECT_EQ(compose(Event::kCompose, u""), before);
    compose(Event::kCompose, u"ni");
    EXPECT_EQ(compose(Event::kText, u"x"), "\tax\t\td\t\n\t\t\t\t\n");
    window.Run("form:key('z', 'command')");
    EXPECT_EQ(window.GetText(), before);
}

TEST(Writing, WhatReplacesCellsIsOneStepWithItsName) {
    DocumentWindow window;
    window.Run(R"(
        host.answer(function(dialog) dialog.vNumColumn = 2 dialog.vNumLine = 2 end)
        CmdExecuteMenuCommand(form.letter, 408)
        host.answer(nil)
        form:type('ab') form:key('tab') form:type('cd')
        function name(n) host.idle(60) return (select(3, CmdGetMenuCommandInfo(form.letter, n))) end)");
    const std::string before = window.GetText();
    // Each round ends with the undo, so the same range can be selected in the next. The one step
    // has to bring back everything that was replaced, and its name has to move from the undo
    // command to the redo command.
    for (const auto& [use, name] : {std::pair("form:type('xy')", "Typing"), std::pair("form:key('delete')", "Deletion"),
                                    std::pair("form:key('return', 'command')", "Page Break")}) {
        window.Run(std::string("SetSelection(form.letter, 2, 6) ") + use);
        EXPECT_EQ(window.Evaluate("name(1)"), std::string("Undo ") + name) << use;
        window.Run("form:key('z', 'command')");
        EXPECT_EQ(window.GetText(), before) << use;
        EXPECT_EQ(window.Evaluate("name(2)"), std::string("Redo ") + name) << use;
    }
}

TEST(Writing, ClicksInTwoWindowsAreNoDoubleClickAndModifiersAreLetGo) {
    DocumentWindow window;
    window.Run(R"(
        InsertText(form.letter, "words words words words words words words")
        other = host.form{width=600, height=400, areas={letter={0, 0, 600, 400}}}
        InsertText(other.letter, "words words words words words words words")
        form:click(200, 200, "shift")
        other:click(200, 200)
        first, last = GetSelection(other.letter)
        form:key("a", "command shift")
    )");
    // Both clicks are at the same point and follow each other without a pause, but in different
    // windows. As a double click they would select a word, and a shift that was still held from
    // the first would extend the selection; either way the two ends would differ.
    EXPECT_EQ(window.Evaluate("first - last"), "0");
    const auto& keys = platform::Desktop::Current().Input().keys;
    EXPECT_FALSE(keys[platform::kCommandKey] || keys[platform::kShiftKey]);
    // Closing the changed document asks a question, so the answer has to be ready before.
    window.Run("host.answer(function(d) d:click('butNo') end) other:close() host.answer(nil)");
}
