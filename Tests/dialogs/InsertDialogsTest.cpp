// The dialogs that search, insert and preview, opened by their commands and used by host programs.
#include "dialogs/DialogFixture.h"

#include <filesystem>

// Runs the dialogs that search, replace, insert, count, preview and correct, and compares the text
// and the selection they leave with what is expected. Tests start with a short text of two
// paragraphs and its second word selected, so that inserting has something to replace and
// searching has matches on both sides. The functions `text` and `selected` give the scripts both
// results as strings. One table of cases goes through Check, which undoes each row; the other
// tests run scripts of their own, in which one function often answers several dialogs and tells
// them apart by `d.form`.
class InsertDialogsTest : public DialogTest {
protected:
    InsertDialogsTest() {
        // The word "two" is at 4 to 7, "one" at 8 to 11, and the second paragraph starts at 13.
        // Nearly every expected position and text below is counted from this, so a change here
        // reaches most of the tests. `selected` joins start and end, as in "4-7". `text` reads no
        // further than position 1000; a test with a longer text has to call GetTextRange itself.
        Run(R"(
            InsertText(area, "One two one.\rTwo")
            SetSelection(area, 4, 7)
            function text() return GetTextRange(area, 0, 1000) end
            function selected() return table.concat({GetSelection(area)}, "-") end
        )");
        // Besides serving Check, this makes CountsAndFreesMemory find only the step it makes
        // itself.
        Document().GetUndo().Clear();
        Document().GetFiling().SetModified(false);
    }
};

// Links, dates and other inserted things take up one position however long the text is that they
// show. That is why many checks select 4 to 5 to open the dialog for what was just inserted. It
// also explains the row about a paragraph's end: with "two" turned into a link, the first
// paragraph is two positions shorter, and 0 to 11 takes in its return. The paragraph count must
// still be 2 afterwards.
TEST_F(InsertDialogsTest, DoWhatIsChosen) {
    // What is set in the search dialog is kept from row to row, and the order matters. "One" is
    // found at 0 to 3 only because the row before it asked for matching case; otherwise the "one"
    // at 8 would come first. The row that sets all three boxes again is there for those behind it.
    // In tables each cell adds a tab and each line a return, so two columns with an empty first
    // line begin with two tabs and a return, and the numbering starts in the line below. Settings
    // for the last line move with it: made for one line, they are found in the second once there
    // are two.
    static constexpr DialogCase cases[] = {
        // Searching goes on behind the selection, and at the end from the start.
        {208, "d.cboFindList = 'one'", "expect(selected(), '8-11')"},
        {208, "d.cboFindList = 'one' d.chkCaseSensitive = true d.chkFullWord = true", "expect(selected(), '8-11')"},
        {208, "d.cboFindList = 'One'", "expect(selected(), '0-3')"},
        {208, "d.cboFindList = 'One' d.chkWrap = false", "expect(selected(), '4-7')"},
        {208, "d.chkWrap = true d.chkCaseSensitive = false d.chkFullWord = false expect(#d:items('cboFindList'), 1)",
         ""},
        {210, "d.cboFindList = 'one' d.cboReplaceList = 'three'", "expect(text(), 'One two three.\\rTwo')"},
        {807, "d.vPage = 7 expect(d.vPage, 1)", "expect(selected(), '0-0')"},
        // Inserting takes the place of the selection.
        {402, "d.droNumberOrTotal = 2 d.droFormat = 'I, II, III'", "expect(text(), 'One I one.\\rTwo')"},
        {401, "d.ListDate = 1 d.ListHour = 1 expect(d.vPreview, '')", "expect(text(), 'One two one.\\rTwo')"},
        {401, "d.ListDate = 2 d.ListHour = 3 shown = d.vPreview", "expect(text(), 'One ' .. shown .. ' one.\\rTwo')"},
        {401, "d.chkAutoUpdate = true shown = d.vPreview",
         "expect(text(), 'One ' .. shown .. ' one.\\rTwo') show(802, function(d) expect(d.vNbDateTime, '1') end) "
         "SetSelection(area, 4, 5) show(401, function(d) expect(d.chkAutoUpdate, true) d.ListHour = 3 end) "
         "show(802, function(d) expect(d.vNbDateTime, '1') end)"},
        {413,
         "expect(d.vTitle, 'two') d.rb2 = true expect(d.vURL, 'http://www.') d.vURL = 'http://a.example' "
         "d.rb3 = true expect(d.vURL, '') d.rb2 = true expect(d.vURL, 'http://a.example')",
         "expect(text(), 'One two one.\\rTwo') SetSelection(area, 4, 5) "
         "show(413, function(d) expect(d.rb2, true) expect(d.vURL, 'http://a.example') return false end)"},
        {413, "expect(d.rb1, true) d.vMethode = 'Order' d.vRef = 7 d.vTitle = 'buy'",
         "expect(text(), 'One buy one.\\rTwo') SetSelection(area, 4, 5) "
         "show(413, function(d) expect(d.vMethode, 'Order') expect(d.vRef, 7) return false end)"},
        {413,
         "if d.form == 'File' then d.path = letter return end "
         "d.rb3 = true d:click('butLocate') assert(d.vPath:find('letter'))",
         "SetSelection(area, 4, 5) show(413, function(d) expect(d.rb3, true) return false end)"},
        // What has no text shows its address; what has neither is none.
        {413, "d.vTitle = '' d.rb2 = true d.vURL = 'http://a.example'",
         "expect(text(), 'One http://a.example one.\\rTwo')"},
        {413, "d.vTitle = '' d.rb2 = true", "expect(text(), 'One two one.\\rTwo')"},
        // A copied address is pasted behind what is there.
        {413, "d.vTitle = '' d.rb2 = true d.vURL = d.vURL .. 'https://a.example'",
         "expect(text(), 'One https://a.example one.\\rTwo')"},
        {413, "d.vTitle = '' d.rb2 = true d.vURL = d.vURL .. 'www.a.example'",
         "expect(text(), 'One http://www.a.example one.\\rTwo')"},
        {413, "d.vTitle = '' d.rb2 = true d.vURL = d.vURL .. 'a.example/in?next=https://b.example'",
         "expect(text(), 'One http://www.a.example/in?next=https://b.example one.\\rTwo')"},
        {413, "d.rb2 = true",
         "SetSelection(area, 4, 5) show(413, function(d) expect(d.vTitle, 't') d.rb2 = true d.vURL = 'a' end) "
         "SetSelection(area, 4, 5) show(413, function(d) d.vURL = '' end) expect(text(), 'One two one.\\rTwo') "
         "SetSelection(area, 4, 5) show(413, function(d) expect(d.vURL, '') end)"},
        {413, "d.rb2 = true d.vURL = 'a'", // in front of it
         "SetSelection(area, 4, 4) show(413, function(d) expect(d.vURL, 'a') d.vURL = 'b' end) "
         "expect(text(), 'One two one.\\rTwo')"},
        // A paragraph keeps its end.
        {413, "d.rb2 = true d.vURL = 'a'",
         "SetSelection(area, 0, 11) show(413, function(d) d.rb2 = true d.vURL = 'a' end) expect(CmdCount(area, 2), 2)"},
        {414, "d.vTitle = ''", "expect(text(), 'One two one.\\rTwo')"},
        {414, "d.vTitle = '<hr>'",
         "SetSelection(area, 4, 5) show(414, function(d) expect(d.vTitle, '<hr>') return false end)"},
        {414, "d.vTitle = '<hr>'", // emptied, it goes, and not a picture that is selected on the page
         "SetSelection(area, 4, 5) CmdInsertPicture(area, CmdGetPageImage(area, 0), 1, 1, 1, 0, 0) "
         "CmdSelectPagePicture(area, 1) show(414, function(d) d.vTitle = '' end) expect(CmdCount(area, 13), 1) "
         "expect(text(), 'One  one.\\rTwo')"},
        // Characters are collected by the mouse and the keys.
        {409,
         "d.vCurText = '' d.droSubset = 0 d.droSubset = 'Greek and Coptic' expect(d.vUnicode, 'U+0370') d:click(30, "
         "95) d:click(54, "
         "95) "
         "d:key('right') expect(#d.vCurText > 1, true) d.vCurText = 'αβ'",
         "expect(text(), 'One αβ one.\\rTwo')"},
        // A table stands in paragraphs of its own.
        {409, "d:click(30, 95) d:click(54, 95)", "expect(text(), 'One 89 one.\\rTwo')"},
        {408,
         "d.vNumColumn = 2 d.vNumLine = 3 d.droTemplate = 'Plain' d.tabSettings = 'Columns' d.rbValue2 = true "
         "d.tabSettings = 'Lines' d.ckLeaveEmpty = true",
         "expect(text(), 'One \\r\\t\\t\\r\\t1\\t\\r\\t2\\t\\r one.\\rTwo')"},
        {408,
         "d.vNumColumn = 0 expect(d.vNumColumn, 1) d.vNumLine = 1 d.droTemplate = 'Plain' d.tabSettings = 'Lines' "
         "d.droLine = 'Last line' d.rbLineValue2 = true d.droLinePredefined = 'A, B, C' d.vLineStartValue = 3",
         "expect(text(), 'One \\r\\tC\\r one.\\rTwo')"},
        // Columns and looks come back as their user had them.
        {408,
         "d.vNumColumn = 2 d.vNumLine = 1 d.droTemplate = 'Plain' d.tabSettings = 'Columns' d.droColumn = 2 "
         "d.rbValue2 = true d.vStartValue = 7 d.tabSettings = 'Table' d.vNumColumn = 1 d.vNumColumn = 2 "
         "d.ckSeparator = true d.droTemplate = 'Striped' expect(d.ckSeparator, false) d.droTemplate = 'Plain' "
         "expect(d.ckSeparator, true) d.ckSeparator = false",
         "expect(text(), 'One \\r\\t\\t7\\r one.\\rTwo')"},
        {408,
         "d.vNumLine = 1 d.droTemplate = 'Plain' d.tabSettings = 'Columns' d.droColumn = 2 d.droAlignment = 3 "
         "d.tabSettings = 'Lines' d.droLine = 'Last line' d.vInterline = 2 "
         "d.tabSettings = 'Table' d.vNumColumn = 9 d.vNumLine = 2",
         "SelectByKind(area, 2, 3, 3) expect(select(2, CmdGetTab(area, 2)), 3) expect(CmdGetTextProperty(area, 33), "
         "2)"},
        {407, "d.vTab = 'Expression' d.vFormula = 'customer'", "show(802, function(d) expect(d.vNbObjects, '1') end)"},
    };
    // The example letter is found from the place of this source file. A relative `__FILE__` is
    // resolved against the current directory, so the tests must then run where the compiler did.
    const std::filesystem::path here = std::filesystem::absolute(__FILE__).parent_path();
    // Rows use both names: the one that looks for a file gives `letter` to the file dialog, and
    // the last one inserts the variable `customer` as an expression. They must exist before Check
    // begins, and undoing a row leaves them alone.
    Run("variables.customer = 'Ada' letter = \"" + here.string() + "/../../Examples/letter.rtf\"");
    Check(cases);
}

// Two clicks in one place are a double click, which inserts the character alone. Clicks on two
// neighbours, 24 apart, only collect them, as the row that gives "89" shows.
TEST_F(InsertDialogsTest, ADoubleClickInsertsACharacter) {
    Run("show(409, function(d) d.vCurText = '' d:click(30, 95) d:click(30, 95) end) expect(text(), 'One 8 "
        "one.\\rTwo')");
}

TEST_F(InsertDialogsTest, ReplacesAllAndSaysHowMany) {
    // The alert opens while `butAll` is being clicked, so the same function is called again for it
    // and notes its text. "two" is found twice, since "Two" counts as well; "one." is found once,
    // because the "One" at the start has no period. Where nothing matches there is no alert, and
    // `replace` returns nil.
    Run(R"(
        local function replace(old, new)
            local said
            show(210, function(d)
                if d.form == "Alert" then said = d.text return end
                d.cboFindList, d.cboReplaceList = old, new
                d:click("butAll")
            end)
            return said
        end
        expect(replace("two", "2"), "2 replacements were made.")
        expect(text(), "One 2 one.\r2")
        expect(replace("one.", "1"), "One replacement was made.")
        expect(replace("three", "3"), nil)
        expect(text(), "One 2 1\r2")
    )");
}

// Return goes on to the next match, and never reaches the text.
TEST_F(InsertDialogsTest, ReturnGoesFromMatchToMatch) {
    // The search starts at 4 to 7, so "one" is found at 8, then from the start at 0, and again at
    // 8. Cancelling the dialog keeps the selection where the search had come to. The replace
    // dialog still knows the word, and its first Return goes on from 8 to 11, so the match at the
    // start is replaced before the other one. Accepting the dialog at the end finds nothing more
    // to replace.
    Run(R"(
        show(208, function(d)
            d.cboFindList = "one"
            for _, place in ipairs{"8-11", "0-3", "8-11"} do
                d:key("return")
                expect(selected(), place)
            end
            return false
        end)
        expect(selected(), "8-11")
        show(210, function(d)
            expect(d.cboFindList, "one")
            d.cboReplaceList = "1"
            d:key("return")
            expect(text(), "1 two one.\rTwo")
            d:key("return")
        end)
        expect(text(), "1 two 1.\rTwo")
    )");
}

// Formatting is sought and given through the dialogs for it.
TEST_F(InsertDialogsTest, FindsAndReplacesFormatting) {
    // `butNone` first makes every attribute in the font dialog undecided, so that only the one set
    // after it is sought or given; without it, the size and the font would count too. The bold
    // that was sought with command 208 is still set when 210 opens, and no text is entered in
    // either dialog. `use` has no way out for a form it doesn't know: an unexpected dialog makes
    // the script fail where `nil` is called.
    Run(R"(
        CmdSetTextProperty(area, 0, 1) -- "two" is bold
        SetSelection(area, 0, 0)
        local function use(dialogs) return function(d) return dialogs[d.form](d) end end
        show(208, use{
            vgFind = function(d) d:click("butFindCharacters") assert(d.txtFind:find("Bold")) end,
            vgChooseFont = function(d) d:click("butNone") d.chkBold = true end,
        })
        expect(selected(), "4-7")
        show(210, use{
            vgReplace = function(d) d:click("butReplaceCharacters") d:click("butAll") end,
            vgChooseFont = function(d) d:click("butNone") d.chkItalic = true end,
            Alert = function() end,
        })
        SetSelection(area, 4, 7)
        expect(text(), "One two one.\rTwo")
        expect((CmdGetTextProperty(area, 1)), 1)
    )");
}

TEST_F(InsertDialogsTest, FindsTextOfAStyleSheet) {
    // `choose` opens the list of style sheets from the search dialog and first compares what is
    // chosen there, which shows what was kept from the time before. A cancelled choice of "Normal"
    // isn't kept: nothing is found, and the next dialog starts empty again. An accepted one moves
    // the selection and is still there for the last dialog, where `bNone` clears it and the
    // selection stays at 0.
    Run(R"(
        SetSelection(area, 0, 0)
        local function choose(before, use) return function(d)
            if d.form == "vgFind" then return d:click("butFindStyleSheet") end
            expect(d.ListStyleSheet, before)
            return use(d)
        end end
        show(208, choose("", function(d) d.ListStyleSheet = "Normal" return false end))
        expect(selected(), "0-0")
        show(208, choose("", function(d) d.ListStyleSheet = "Normal" end))
        assert(selected() ~= "0-0")
        SetSelection(area, 0, 0)
        show(208, choose("Normal", function(d) d:click("bNone") expect(d.ListStyleSheet, "") end))
        expect(selected(), "0-0")
    )");
}

TEST_F(InsertDialogsTest, PreviewsAndPrintsWhatItShows) {
    // Four page breaks make five pages. The preview starts on the first, so `butPrevious` can't be
    // clicked and `pcall` returns false. Page 2 is shown when `butPrint` is clicked, and the print
    // dialog, which the same function answers and cancels, must propose that page as its first.
    // Entering page 99 leads to 5, where `butNext` can't be clicked any more.
    Run(R"(
        for page = 2, 5 do CmdExecuteMenuCommand(area, 406) InsertText(area, "Page " .. page) end
        show(107, function(d)
            if d.form ~= "vgPrintPreview" then expect(d.firstPage, 2) return false end
            expect(d.p2, "5")
            expect(pcall(d.click, d, "butPrevious"), false)
            d:click("butNext")
            expect(d.p1, 2)
            d:key("pagedown")
            expect(d.p1, 3)
            d:key("pageup")
            expect(d.p1, 2)
            d.ddZoom = "200 %"
            d:click("butPrint")
            d.p1 = 99
            expect(d.p1, 5)
            expect(pcall(d.click, d, "butNext"), false)
        end)
    )");
}

TEST_F(InsertDialogsTest, CountsAndFreesMemory) {
    // The inserted "2" replaces the selected word, which leaves four words in two paragraphs and
    // gives the undo buffer something to hold. Without that step its size would be "0" from the
    // beginning, and clearing it would show nothing.
    Run(R"(
        InsertText(area, "2")
        show(802, function(d)
            expect(d.vNbWords, "4")
            expect(d.vNbParagraphs, "2")
            assert(d.vUndoBuffer ~= "0")
            d:click("bClearUndoBuffer")
            expect(d.vUndoBuffer, "0")
        end)
        expect(variables.OK, 1)
    )");
    // The dialog's own figure might be reset alone; this asks the document itself.
    EXPECT_FALSE(Document().GetUndo().CanUndo());
}

// Size and place of pictures; the proportions are kept unless the user lets them go.
TEST_F(InsertDialogsTest, PicturesAreSizedAndPlaced) {
    // The picture is 100 by 80 points, so a width of 50 gives a height of 40. With `cbRelative`
    // the same height reads 50, as percent, and 150 then makes 150 by 120. A height of 600 is cut
    // to the room there is, 472 by 377, still in proportion. `CmdGetPictureSize` gives the present
    // size and then the original one. For a picture from a variable, a size to be kept must
    // outlast the time without a value, saving and loading included: the width is 0 while `logo`
    // is nil and 10 again after it returns.
    Run(R"(
        CmdSetDocumentProperty(area, 21, 2) -- lengths in points
        local small = NewOffscreenArea()
        CmdSetDocumentProperty(small, 21, 2)
        CmdSetDocumentProperty(small, 37, 100)
        CmdSetDocumentProperty(small, 38, 80)
        picture = CmdGetPageImage(small, 0)
        CmdInsertPicture(area, picture, 0, 0, 0, 0, 0)
        SetSelection(area, 4, 5)
        local function size() return table.concat({CmdGetPictureSize(area)}, " ") end
        show(757, function(d)
            expect(d.vWidth, 100)
            d.vWidth = 50
            expect(d.vHeight, 40)
            d.cbRelative = true
            expect(d.vHeight, 50)
            d.vHeight = 150
        end)
        expect(size(), "150.0 120.0 100.0 80.0")
        show(757, function(d) d.vWidth = 0 expect(d.vWidth, 1) return false end)
        show(757, function(d) d.vWidth = 10 d.droMode = 1 return false end)
        show(757, function(d) d.vHeight = 600 expect(d.vWidth, 472) expect(d.vHeight, 377) return false end)
        expect(size(), "150.0 120.0 100.0 80.0")
        show(757, function(d) d.cbProportionnal = false d.vWidth = 20 end)
        expect(size(), "20.0 120.0 100.0 80.0")

        -- One that a variable gives may go onto a page.
        variables.logo = picture
        local function use(place) return function(d)
            if d.form == "EditEngineObject" then d.vTab = "Expression" d.vFormula = "logo" end
            if d.form == "vgPastePicture" then d[place] = true end
        end end
        SetSelection(area, 0, 0)
        local before = text()
        show(407, function(d) use("aWhere2")(d) return d.form ~= "vgPastePicture" end)
        expect(text(), before)
        show(407, use("aWhere2"))
        show(407, use("aWhere1"))
        SetSelection(area, 0, 1)
        show(757, function(d)
            if d.form == "EditEngineObject" then expect(d.vFormula, "logo") return end
            d.vWidth = 10
            d:click("butEdit")
            expect(d.vWidth, 10)
        end)
        expect((CmdGetPictureSize(area)), 10)

        -- A size that is to be kept waits for the next picture.
        show(757, function(d) d.cbKeepSize = true end)
        variables.logo = nil
        RecomputeExpressions(area)
        expect((CmdGetPictureSize(area)), 0)
        CmdLoadFromHandle(area, CmdSaveToHandle(area, 0))
        variables.logo = picture
        RecomputeExpressions(area)
        SetSelection(area, 0, 1)
        expect((CmdGetPictureSize(area)), 10)

        CmdInsertPicture(area, picture, 1, 10, 10, 0, 0)
        CmdSelectPagePicture(area, 2)
        show(757, function(d)
            expect(d.form, "vgEditPictureInPage")
            expect(d.bpage1, true)
            d.vLeft = 30
            d.cbBehind = true
            d.bpage2 = true
            expect(d.vPage, "")
        end)
        expect((select(4, CmdGetPagePicture(area, 2))), 30)
        show(802, function(d) expect(d.vPicturesInPage, "2") expect(d.vNbObjects, "1") end)
    )");
}

TEST_F(InsertDialogsTest, TablesTakeNothingFromTheirPlace) {
    const std::filesystem::path here = std::filesystem::absolute(__FILE__).parent_path();
    // The letter replaces the short text of the constructor and has to be loaded before the next
    // script, which looks for one of its lines.
    Run("OpenDocumentFile(area, \"" + here.string() + "/../../Examples/letter.rtf\", 'RTF ')");
    // The table is put in place of the whole line, its tab, the expression and the return
    // included, so it could inherit that line's indent and stops. An indent of 0 rules out the
    // first. For the second, asking for a third tab stop has to fail: error 1084 tells that the
    // line has only its own two. GetLastError is read directly after that call, before another one
    // can change it.
    Run(R"(
        FindText(area, "Orders this quarter", 0, 1) -- in a line with an indent and a tab stop
        local start, behind = GetSelection(area)
        SetSelection(area, start, behind + #"\t[Orders]\r")
        show(408, function(d) d.vNumColumn = 1 d.vNumLine = 1 d.droTemplate = "Plain" end)
        SetSelection(area, start, start)
        expect(CmdGetTextProperty(area, 35), 0)
        expect(CmdGetTab(area, 1) < 100, true)
        CmdGetTab(area, 3) -- its own are where the text begins, and where the cell ends
        expect(GetLastError(area), 1084)
    )");
}

TEST_F(InsertDialogsTest, TablesGiveNothingToWhatFollows) {
    // `butAllText` opens the font dialog on top of the one for tables, and the function, called
    // for both, asks for that form first. When the table has been inserted the caret is inside it,
    // so the bold chosen for its text can be read there without selecting anything.
    Run(R"(
        SetSelection(area, 100, 100)
        show(408, function(d)
            if d.form == "vgChooseFont" then d.chkBold = true return end
            d.droTemplate = "Grid"
            d:click("butAllText")
        end)
        expect(CmdGetTextProperty(area, 0), 1)
        SetSelection(area, 1000, 1000)
        InsertText(area, "behind")
        SelectByKind(area, 2, 2, 2)
        expect(CmdGetTextProperty(area, 0), 0)
        expect(CmdGetTextProperty(area, 41), 0)
    )");
}

// The look chosen there, not that of the heading above.
TEST_F(InsertDialogsTest, TextBelowATableLooksAsChosen) {
    // The text is "Heading", bold and 18 points large, with an empty paragraph below it. The look
    // chosen there, not bold and 11 points, has no characters to hold on to when the table takes
    // its place, and the heading is the nearest text that could give its look instead. "below" is
    // in the third paragraph, behind the heading and the single line of the table.
    Run(R"(
        SetSelection(area, 0, 1000)
        InsertText(area, "Heading")
        SetSelection(area, 0, 7)
        CmdSetTextProperty(area, 0, 1)
        CmdSetTextProperty(area, 8, 18)
        SetSelection(area, 7, 7)
        InsertText(area, "\r")
        CmdSetTextProperty(area, 0, 0)
        CmdSetTextProperty(area, 8, 11)
        show(408, function(d) d.vNumColumn = 2 d.vNumLine = 1 end)
        SetSelection(area, 1000, 1000)
        InsertText(area, "below")
        SelectByKind(area, 2, 3, 3)
        expect(CmdGetTextProperty(area, 0), 0)
        expect(CmdGetTextProperty(area, 8), 11)
    )");
}

TEST_F(InsertDialogsTest, WritingGoesOnInTheFirstCellOfATable) {
    // No selection is set between the table and "Ada", so the text goes where the dialog has left
    // the caret: behind the first tab, in the first cell. A line of "Grid" has four tabs for two
    // columns, where one of "Plain" has two. The borders are then looked for in the second
    // paragraph, which was the first before the table came.
    Run(R"(
        SetSelection(area, 0, 0)
        show(408, function(d) d.vNumColumn = 2 d.vNumLine = 1 d.droTemplate = "Grid" end)
        InsertText(area, "Ada")
        expect(text(), "\tAda\t\t\t\rOne two one.\rTwo")
        SelectByKind(area, 2, 2, 2) -- what follows is no part of it
        for _, border in ipairs{41, 42, 43, 44, 46, 47} do expect(CmdGetTextProperty(area, border), 0) end
    )");
}

TEST_F(InsertDialogsTest, PicturesArePastedAsLargeAsThereIsRoom) {
    // The image of a whole page is copied with command 4 and pasted with 5. It is as large as the
    // paper and so wider than the text, which means it has to be made smaller to fit. The first
    // paste goes into the text: the width may not exceed property 59, and the proportions have to
    // be those of the paper to within 0.01. The second goes onto the page, where it is picture 2
    // beside the one that was copied, and must lie within the paper's edges.
    Run(R"(
        CmdSetDocumentProperty(area, 21, 2) -- points
        CmdInsertPicture(area, CmdGetPageImage(area, 0), 1, 0, 0, 0, 0)
        CmdSelectPagePicture(area, 1)
        CmdExecuteMenuCommand(area, 4)
        local paperWidth, paperHeight = CmdGetDocumentProperty(area, 37), CmdGetDocumentProperty(area, 38)

        SetSelection(area, 0, 0)
        show(5, function(d) end)
        SelectByKind(area, 4, 1, 1)
        local width, height = CmdGetPictureSize(area)
        expect(width > 100 and width <= CmdGetDocumentProperty(area, 59), true)
        expect(math.abs(width / height - paperWidth / paperHeight) < 0.01, true)

        show(5, function(d) d.aWhere2 = true end)
        expect(CmdCount(area, 13), 2)
        local _, _, _, left, top, width, height = CmdGetPagePicture(area, 2)
        expect(left + width <= paperWidth and top + height <= paperHeight, true)
    )");
}

TEST_F(InsertDialogsTest, TablesOfTheHost) {
    // The two tables ask for the same thing in opposite orders, because setting up lines and
    // filling a column with records affect each other. Three records make three lines between the
    // empty first one and, in the second table, a last line numbered 1. Passing 1 to
    // CmdEnableMenuCommand takes command 407 away, which blocks `butQoField`, and 0 gives it back
    // before the last table needs it. Printing goes to a file: it stays empty when the mailing is
    // cancelled and is filled when it is accepted. The last table reads up to 99999, since `text`
    // would stop long before record 1500.
    Run(R"(
        local people = host.table("People", {"Name alpha", "Born date"})
        for _, name in ipairs{"Ada", "Bob", "Cleo"} do people:add{Name=name} end
        people:select()
        SetSelection(area, 100, 100)
        -- A table with a line for each record, and one line above them.
        show(408, function(d)
            if d.form == "vgNewArray" then
                d.vNumColumn = 1
                d.droTemplate = "Plain"
                d.tabSettings = "Lines"
                d.ckLeaveEmpty = true
                d.tabSettings = "Columns"
                d:click("butQoField")
            end
            if d.form == "EditEngineObject" then d.vFields = "[People]Name" end
        end)
        expect(text(), "One two one.\rTwo\r\t\r\tAda\r\tBob\r\tCleo\r")

        -- So it is where somebody says later that lines hold no records.
        show(408, function(d)
            if d.form == "vgNewArray" then
                d.vNumColumn = 1
                d.droTemplate = "Plain"
                d.tabSettings = "Columns"
                d:click("butQoField")
                d.tabSettings = "Lines"
                d.ckLeaveEmpty = true
                d.droLine = 4
                d.rbLineValue2 = true
            end
            if d.form == "EditEngineObject" then d.vFields = "[People]Name" end
        end)
        expect(text():find("\t\r\tAda\r\tBob\r\tCleo\r\t1\r", 1, true) ~= nil, true)

        -- Where the host program takes expressions out of the menus, tables have none.
        CmdEnableMenuCommand(area, 407, 1)
        show(408, function(d)
            d.tabSettings = "Columns"
            expect(pcall(d.click, d, "butQoField"), false)
            return false
        end)

        local pages = os.tmpname()
        host.printTo(pages)
        show(109, function(d) return false end)
        expect(#host.readFile(pages), 0)
        show(109, function(d)
            if d.form == "vgMailing" then d.ListTables = "People" expect(d.nbrecs, "3") end
        end)
        expect(#host.readFile(pages) > 0, true)
        os.remove(pages)

        -- All records have a line, however many there are.
        CmdEnableMenuCommand(area, 407, 0)
        for i = 1, 1500 do people:add{Name=i} end
        show(408, function(d)
            if d.form == "vgNewArray" then
                d.vNumColumn = 1
                d.droTemplate = "Plain"
                d.tabSettings = "Columns"
                d:click("butQoField")
            end
            if d.form == "EditEngineObject" then d.vFields = "[People]Name" end
        end)
        expect(GetTextRange(area, 0, 99999):find("\t1499\r\t1500\r", 1, true) ~= nil, true)
    )");
}

TEST_F(InsertDialogsTest, WordsAreCorrected) {
    // The loop answers two words within one call for the dialog. `butChangeAll` corrects both
    // places with "hous", so the word after it is "smal" and not the second "hous"; that one is
    // ignored and stays as it was. Other forms that open on the way are accepted by the early
    // return.
    Run(R"(
        SetSelection(area, 0, 100)
        InsertText(area, "The hous is smal and the hous is old")
        local words = {}
        show(805, function(d)
            if d.form ~= "Spelling" then return end
            for _ = 1, 2 do
                words[#words + 1] = d.vWrongWord
                if d.vWrongWord == "hous" then d.vCorrectWord = "house" d:click("butChangeAll") else d:click("butIgnore") end
            end
        end)
        expect(table.concat(words, " "), "hous smal")
        expect(text(), "The house is smal and the house is old")
    )");
}

// A program goes on while the user looks at a word.
TEST_F(InsertDialogsTest, CorrectionsFollowTheirWords) {
    // `write` changes the text while the dialog shows its first word, and `written` keeps it from
    // doing so again if the dialog asks once more. The word is at 2 to 9. Text put in before it,
    // as "12:30 " at 0, moves it, and the correction must move along; text directly at either end
    // must not become part of it. Where the word itself has been replaced, nothing is corrected.
    // In the last case deleting the space at 9 joins two words, and "receive" must not be put in
    // for a word the dialog had not shown.
    Run(R"(
        local function correct(before, write, after)
            SetSelection(area, 0, 100)
            InsertText(area, before)
            local words, written = {}, false
            show(805, function(d)
                if d.form ~= "Spelling" then return end
                if not written then write() end
                written = true
                words[#words + 1] = d.vWrongWord
                d.vCorrectWord = "receive"
                d:click("butChange")
            end)
            expect(text(), after)
        end
        local function at(first, last, new)
            return function() SetSelection(area, first, last) InsertText(area, new) end
        end
        correct("I recieve it", at(0, 0, "12:30 "), "12:30 I receive it")
        correct("I recieve it", at(12, 12, ", 12:30"), "I receive it, 12:30")
        correct("I recieve it", at(2, 2, "never "), "I never receive it")
        correct("I recieve", at(9, 9, " it"), "I receive it")
        correct("I recieve it", at(2, 9, "take"), "I take it")
        correct("I recieve it", at(0, 12, "No"), "No")
        correct("I will re cieve", at(9, 10, ""), "I will recieve") -- another word, which comes next
    )");
}

// Return on a word for which there is no other leaves it alone.
TEST_F(InsertDialogsTest, AMissingCorrectionDeletesNothing) {
    // Return, a blank and an empty correction all have to leave the dialog at the first word;
    // going on would mean that the word had been replaced by nothing. Only a word that is typed
    // moves it along: "The" replaces the first, and "very" takes the place of the proposal for
    // "hous", which shows that typing overwrites it and doesn't add to it.
    Run(R"(
        SetSelection(area, 0, 100)
        InsertText(area, "Xqzzvkwq hous end")
        show(805, function(d)
            if d.form == "Alert" then return end
            expect(d.vCorrectWord, "")
            d:key("return")
            expect(d.vWrongWord, "Xqzzvkwq")
            for _, nothing in ipairs{" ", ""} do
                d.vCorrectWord = nothing
                d:click("butChangeAll")
                expect(d.vWrongWord, "Xqzzvkwq")
            end
            for _, word in ipairs{"The", "very"} do -- each in place of what is proposed
                d:type(word)
                d:key("return")
            end
        end)
        expect(text(), "The very end")
    )");
}
