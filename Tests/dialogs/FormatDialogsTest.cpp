// The dialogs that format, opened by their commands and used by host programs.
#include "dialogs/DialogFixture.h"
#include "support/RestartedLibrary.h"

#include "document/xVergoDocumentProperties.h"

// Opens the formatting dialogs by their menu commands, answers them from Lua, and then reads
// properties of the text, the document or its style sheets to see what came of it. The constructor
// leaves two unlike paragraphs selected, so a dialog starts with mixed values wherever they
// differ. The Lua functions it defines are global and stay for the later scripts of the same test.
// Rows of simple cases go through Check, which undoes each one; tests in which one dialog opens
// another tell them apart by `d.form`, often through `open`. The German tests below start from
// DialogTest and have none of this text.
class FormatDialogsTest : public DialogTest {
protected:
    FormatDialogsTest() {
        // "Bold" takes positions 0 to 4 and "Plain" 5 to 10, each with a return behind it, so
        // `at(0, …)` reads the first paragraph and `at(5, …)` the second. `at` leaves the
        // character it read selected; a script that then wants a dialog for both paragraphs must
        // select 0 to 10 again. The parentheses in it cut the results to the first one. In `open`,
        // a form without an answer gets nil back, which accepts its dialog just as an empty
        // function does.
        Run(R"(
            -- "Bold" is bold and 18 points large, "Plain" isn't; each is a paragraph.
            InsertText(area, "Bold\rPlain\r")
            SetSelection(area, 0, 4)
            CmdSetTextProperty(area, 0, 1)
            CmdSetTextProperty(area, 8, 18)
            CmdSetTextProperty(area, 32, 1)
            SetSelection(area, 0, 10)

            function at(position, property)
                SetSelection(area, position, position + 1)
                return (CmdGetTextProperty(area, property))
            end
            -- With an answer for each dialog, by its form.
            function open(command, answers)
                show(command, function(d) if answers[d.form] then return answers[d.form](d) end end)
            end
        )");
        // Check undoes until nothing is left to undo. With the steps from above still there, its
        // first row would take the text away as well, and LookingChangesNothing would find steps
        // that no dialog made.
        Document().GetUndo().Clear();
        // Check expects an unmodified document after the first cancelled dialog, so the text
        // inserted above must not count as a change.
        Document().GetFiling().SetModified(false);
    }
};

// Each `use` runs twice, cancelled and then accepted, and what it expects of the dialog must hold
// both times. In the row with four clicks, bold starts mixed and goes true, false, mixed, true,
// while italic starts false and goes true, mixed, false, true; both end as true, which is what the
// check then finds in the text.
TEST_F(FormatDialogsTest, DoWhatIsChosen) {
    // Many rows enter a value out of range and expect the nearest one that is allowed: size 300
    // becomes 255, first page -4 becomes 1, and a first indent of -3 becomes -2 because the left
    // indent is 2. Check doesn't itself put document properties back, so rows that change the unit
    // or the first page reset them at the end of their check, and the last row for the columns
    // sets their number to 1 again. Keep that when adding or moving rows, since later ones count
    // on centimetres and one column.
    static constexpr DialogCase cases[] = {
        // Characters. What is mixed stays, and so does what was only looked at.
        {751, "", "expect(at(0, 0), 1) expect(at(5, 0), 0) expect(at(0, 8), 18) expect(at(5, 8), 12)"},
        {751, "expect(d.chkBold, 'mixed') expect(d.vSize, '') d.chkItalic = true",
         "expect(at(0, 1), 1) expect(at(5, 1), 1) expect(at(0, 0), 1) expect(at(5, 0), 0)"},
        {751,
         "local states = {} for i = 1, 4 do d:click('chkBold') d:click('chkItalic') states[i] = "
         "tostring(d.chkBold) .. ' ' .. tostring(d.chkItalic) end "
         "expect(table.concat(states, ', '), 'true true, false mixed, mixed false, true true')",
         "expect(at(5, 0), 1) expect(at(0, 1), 1)"},
        {751, "d.rbSuperScript = true d.rbSubScript = true expect(d.rbSuperScript, false)", "expect(at(0, 5), 2)"},
        {751, "d.vSize = 300", "expect(at(5, 8), 255)"},
        {751, "d.ListSize = '24' expect(d.vSize, '24')", "expect(at(5, 8), 24)"},
        {751, "d.vFont = 'liberation sans' expect(d.ListFont, 'Liberation Sans')", "expect(at(0, 7), at(5, 7))"},
        {751, "d.vFont = 'No Such Font' expect(d.vFont, '')", "expect(at(0, 7), 1)"},
        {751, "d.droUnderline = 'Double Underline' d.popTextColor = 'Red'",
         "expect(at(5, 4), 3) expect(at(5, 9), 0xFF0000)"},
        {751, "d.chkItalic = true d:click('butRevert') expect(d.chkItalic, false) expect(d.chkBold, 'mixed')",
         "expect(at(0, 1), 0) expect(at(0, 0), 1) expect(at(5, 0), 0)"},
        {751, "d.chkItalic = true d:click('butNone') expect(d.chkItalic, 'mixed')", "expect(at(0, 1), 0)"},
        {751, "d:click('butDefault')", "expect(at(0, 0), 0) expect(at(0, 8), 12)"},
        // Paragraphs.
        {752, "expect(d.useAlignment, false) d.vInterline = 1.5",
         "expect(at(0, 32), 1) expect(at(5, 32), 0) "
         "expect(at(0, 33), 1.5)"},
        {752, "d.useAlignment = true d.droAlignment = 'Justified' d.droBullet = 'Dot'",
         "expect(at(5, 32), 3) expect(at(0, 34), 108)"},
        {752, "d.vLeftIndent = 2 d.vFirstIndent = -3 expect(d.vFirstIndent, -2) d.vRightIndent = 1000",
         "expect(at(0, 35), 2) expect(at(5, 36), -2) expect(at(5, 37) < 20, true)"},
        {752, "d.useIndent = false expect(d.vLeftIndent, '') d.useIndent = true expect(d.vLeftIndent, 0)", ""},
        {724, "d.vInterline = 2", "expect(at(5, 33), 2)"},
        {724, "d.vInterline = 0", "expect(at(5, 33), 1)"},
        {724, "d.vInterline = ''", "expect(at(5, 33), 1)"},
        // Borders.
        {754, "d.chkAll = true d.chkInside = true d.ls3 = true d.vBorderSpacing = 100",
         "expect(at(0, 41), 1) expect(at(5, 42), 1) expect(at(0, 46), 1) expect(at(5, 46), 0) expect(at(5, 47), 1) "
         "expect(at(0, 40), 2)"},
        {754, "d.chkLeft = true expect(d.chkAll, 'mixed')", "expect(at(0, 41), 1) expect(at(0, 42), 0)"},
        {754, "d.chkAll = true d:click('butNone')", "expect(at(0, 41), 0)"},
        {754, "d.chkAll = true",
         "SetSelection(area, 0, 99) InsertText(area, 'a\\rb\\r') local function choose(on) SetSelection(area, 0, 4) "
         "show(754, function(d) d.chkAll = true d.chkAll = on end) SetSelection(area, 4, 4) "
         "return (CmdGetTextProperty(area, 47)) end expect(choose(true), 1) expect(choose(false), 0)"},
        // Tab stops: the next one stands behind the last, a moved one keeps what it is like.
        {753,
         "d:click('butAdd') d:click('butAdd') d.arbDecimal = true d.brbDotted = true d.vPosition = 5 d:click('butSet') "
         "expect(#d:items('ListTabs'), 2) d.vPosition = 1 d:click('butSet') expect(d.arbLeft, true)",
         "local place, kind, leader = CmdGetTab(area, 2) expect(place, 5) expect(kind, 4) expect(leader, '.')"},
        {753, "d:click('butAdd') d.brbCustom = true d.vLeader = 'ab' d.vPosition = 900 d:click('butSet')",
         "local place, kind, leader = CmdGetTab(area, 1) expect(leader, 'a') expect(place < 20, true)"},
        // One that was typed is meant, whether a button takes it or not.
        {753, "d:type('3') d:click('butAdd') d:type('4') d:click('butAdd') d:type('5')",
         "for tab = 1, 3 do expect(CmdGetTab(area, tab), tab + 2) end"},
        {753, "d:type('0')", "expect(CmdGetTab(area, 1), 0)"},
        // Columns.
        {756, "expect(d.vColWidth, '') d.droNbColumns = 3 d.VerticalSeparator = true d.vColSpacing = 900",
         "expect(CmdGetDocumentProperty(area, 24), 3) expect(CmdGetDocumentProperty(area, 17), 1)"},
        {756, "d.droNbColumns = 2 d.vColWidth = 0.1 expect(d.vColWidth > 1.7, true)",
         "expect(CmdGetDocumentProperty(area, 25) > 5, true)"},
        {756,
         "d.droNbColumns = 2 d.vColSpacing = 900 local wide = d.vColSpacing d.droNbColumns = 4 "
         "expect(d.vColSpacing < wide, true)",
         "expect(CmdGetDocumentProperty(area, 24), 4)"},
        {756, "d.droNbColumns = 2 d.VerticalSeparator = true d.droNbColumns = 1 expect(d.VerticalSeparator, false)",
         "expect(CmdGetDocumentProperty(area, 24), 1)"},
        {756, "d.droNbColumns = 3", "CmdSetTextProperty(area, 35, 2)"}, // and then it is only looked at
        {756, "", "expect(CmdGetDocumentProperty(area, 25) > 0.9, true) CmdSetDocumentProperty(area, 24, 1)"},
        // The document.
        {801, "d.vTitle = 'Letter' d.vNotes = 'a\\rb'",
         "local title, _, _, _, notes = CmdGetDocumentInfo(area) expect(title, 'Letter') expect(notes, 'a\\rb')"},
        {105, "d.droUnit = 'Inches' d.vDefTab = 0.5 d.ckbOppositePages = true",
         "expect(CmdGetDocumentProperty(area, 21), 1) expect(CmdGetDocumentProperty(area, 22), 0.5) "
         "expect(CmdGetDocumentProperty(area, 27), 1) CmdSetDocumentProperty(area, 21, 0)"},
        {105, "d.droUnit = 'Points' d.vDefTab = 72 d.droUnit = 'Inches' expect(d.vDefTab, 1)",
         "expect(CmdGetDocumentProperty(area, 22), 1) CmdSetDocumentProperty(area, 21, 0)"},
        {105, "d.vFirstPage = -4 expect(d.vFirstPage, 1) d.vFirstPage = 12",
         "expect(CmdGetDocumentProperty(area, 0), 12) CmdSetDocumentProperty(area, 0, 1)"},
        {106, "d.paper = 'A5' d.landscape = true",
         "expect(CmdGetDocumentProperty(area, 37) > CmdGetDocumentProperty(area, 38), true)"},
    };
    // The selection that Check restores after each row is the one it finds here, 0 to 10. That
    // brings the mixed values back although `at` has left a single character selected.
    Check(cases);
}

// The dialog shows all its values anew when it hears of the size; the box that was pressed after it stays.
TEST_F(FormatDialogsTest, WhatIsPressedAfterTypingStays) {
    // Neither dialog is told to take its last entry. In the first, 30 is still being typed when
    // the italic box is pressed by its key, and both must reach the text. In the second, the
    // dialog is accepted while 1 is still being typed, and property 36 has to be 1. `at` is called
    // only after both dialogs, because it would shrink the selection they work on.
    Run(R"(
        show(751, function(d)
            d:key("z", "option")
            d:type("30")
            d:key("i", "option")
            expect(d.chkItalic, true)
        end)
        show(752, function(d)
            d:key("e", "option")
            d:type("2")
            d:key("tab")
            d:type("1")
        end)
        expect(at(5, 36), 1)
        expect(at(5, 8), 30)
        expect(at(5, 1), 1)
    )");
}

TEST_F(FormatDialogsTest, LookingChangesNothing) {
    // The dialogs are accepted here, not cancelled, on a selection with mixed values. A dialog
    // that wrote back all its fields, and not just the changed ones, would be caught by the two
    // expectations below.
    Run("for _, command in ipairs{105, 751, 752, 753, 754, 755, 756, 801} do show(command, function() end) end");
    EXPECT_FALSE(Document().GetFiling().IsModified());
    // A step that changes nothing would also count: the user would have to undo once for having
    // looked.
    EXPECT_FALSE(Document().GetUndo().CanUndo());
}

// In a menu of a dialog, and in a menu of the area. A cancelled choice changes nothing.
TEST_F(FormatDialogsTest, ColorsAreChosen) {
    // `useOther` answers both dialogs, because choosing "Other…" opens the one for colors before
    // the assignment returns. `picked` is still nil here, so the color dialog is cancelled and the
    // menu is back at "Black" when `shown` is read. Command 613 comes to the color dialog without
    // the other one, and the same function serves it.
    Run(R"(
        function useOther(d)
            if d.form == "Color" then
                d.color = picked
                return picked ~= nil
            end
            d.popTextColor = "Other…"
            shown = d.popTextColor
        end
        show(751, useOther) expect(shown, "Black") show(613, useOther) expect(at(0, 9), 0)
    )");
    EXPECT_FALSE(Document().GetFiling().IsModified());
    // `useOther` and its globals are still there from the script above, and now that `picked` has
    // a value the color dialog is accepted. The text is selected anew before each command, since
    // `at` had left one character; reading the color at 5 after command 627 shows that the second
    // paragraph got it too.
    Run(R"(
        picked = 0x563412
        SetSelection(area, 0, 10) show(751, useOther) expect(shown, "Other…") expect(at(0, 9), 0x563412)
        SetSelection(area, 0, 10) show(627, useOther) expect(at(5, 10), 0x563412)
    )");
}

// Confirmed as the system's dialog shows it.
TEST_F(FormatDialogsTest, NoColorStaysNone) {
    // The function from `confirm` does nothing in the color dialog, so that dialog is accepted
    // with whatever color it proposes, and the property must still be -1, which is no color. The
    // first four commands open it directly and have no `menu`; this is nil for them and is never
    // used, because the form is "Color" at once.
    Run(R"(
        SetSelection(area, 0, 10)
        local function confirm(menu) return function(d)
            if d.form ~= "Color" then d[menu] = "Other…" end
        end end
        for _, case in ipairs{
            {627, 10}, {644, 11}, {658, 12}, {683, 38}, {751, 10, "popBackColor"}, {751, 11, "popStrikeOutColor"},
            {751, 12, "popUnderlineColor"}, {754, 38, "popBackBorderColor"},
        } do
            local command, property, menu = table.unpack(case)
            SetSelection(area, 0, 10)
            show(command, confirm(menu))
            expect(at(0, property), -1)
        end
    )");
}

TEST_F(FormatDialogsTest, BulletsAreAnySymbol) {
    // `choose` reads `x` when it is called, so adding 24 to it makes the second click land on the
    // next symbol: 0x70 becomes 0x71. The first symbol is chosen by way of the paragraph dialog,
    // the second straight from command 1028. That one works on the selection `at(5, 34)` left,
    // which lies in the second paragraph.
    Run(R"(
        local x = 224 -- of the first symbol that no menu has
        local function choose(d) d:click(x, 114) end
        open(752, {
            vgParagraphs = function(d)
                d.droBullet = "Other…"
                expect(d.droBullet, "Other…")
            end,
            vgSpecialChar = choose,
        })
        expect(at(5, 34), 0x70)
        x = x + 24
        open(1028, {vgSpecialChar = choose})
        expect(at(5, 34), 0x71)
    )");
}

TEST_F(FormatDialogsTest, StyleSheetsAreManaged) {
    // Each click that opens a dialog returns when that dialog has been answered, so
    // `vgStyleSheets` sees "Loud" right after `butNew`. In `vgEditStyle` the order counts:
    // `butRevert` takes back the italics chosen just before, which is why property 1 is 0, while
    // the name and the indent are set after it and stay. `edit` changes the size to 30 and the
    // text follows; then to 40, and the text keeps 30. Deleting turns property 15 of the text from
    // 2 to 1, and a single command 1 brings back both the sheet and its use.
    Run(R"(
        -- Made from the selection, named, and changed through the dialogs for its formats.
        SetSelection(area, 0, 4)
        open(755, {
            vgStyleSheets = function(d)
                expect(#d:items("ListStyles"), 1)
                expect(pcall(d.click, d, "butDelete"), false)
                d:click("butNew")
                expect(d.ListStyles, "Loud")
            end,
            vgNewStyle = function(d) d.rbChoice2 = true end,
            vgEditStyle = function(d)
                d:click("butCharacters")
                d:click("butRevert")
                d.vStyleName = "Loud"
                d.vShortcut = "l"
                d:click("butParagraphs")
                d.ckbUseTabulations = true
                d:click("butTabulations")
            end,
            vgChooseFont = function(d) expect(d.vSize, "18") d.chkItalic = true end,
            vgParagraphs = function(d) d.vLeftIndent = 1 end,
            vgTabulations = function(d) d:click("butAdd") end,
        })
        local name, paragraph, _, key = CmdGetStyleSheetInfo(area, 2)
        expect(name, "Loud") expect(paragraph, 1) expect(key, "l")
        expect(CmdGetStyleSheetProperty(area, 2, 35), 1)
        expect(CmdGetStyleSheetProperty(area, 2, 1), 0)

        -- Text follows when it is edited, unless its user says no.
        SetSelection(area, 5, 10)
        CmdApplyStyleSheet(area, 2)
        local function edit(size, follows)
            open(755, {
                vgStyleSheets = function(d) d.ListStyles = 2 d:click("butEdit") end,
                vgEditStyle = function(d) d:click("butCharacters") end,
                vgChooseFont = function(d) d.vSize = size end,
                vgStyleModified = function(d) d.rbChoice1, d.rbChoice2 = follows, not follows end,
            })
        end
        expect(at(5, 8), 18)
        edit(30, true) expect(at(5, 8), 30)
        edit(40, false) expect(at(5, 8), 30)

        -- Without it, text has the document's own again, which can't be deleted.
        open(755, {vgStyleSheets = function(d)
            d.ListStyles = 2
            d:click("butDelete")
            expect(d.ListStyles, "Normal")
        end})
        expect(at(5, 15), 1)
        CmdExecuteMenuCommand(area, 1)
        expect(at(5, 15), 2)
        expect(CmdGetStyleSheetInfo(area, 2), "Loud")
    )");
}

// Whoever switches spelling hears of wrong words at once, and with new documents, whatever becomes of the dialog.
TEST_F(FormatDialogsTest, SpellingIsSwitchedAtOnce) {
    // Returning false cancels the dialog. Other settings are dropped then, as the rows for command
    // 105 show when Check cancels them, but this one has worked from the moment the box was set.
    Run("show(105, function(d) d.ckbLineSpell = true return false end)");
    EXPECT_TRUE(Document().GetOptions().spellAsTyped);
    // The option of the package is looked at as well as that of the open document, because it is
    // the one that outlasts it.
    EXPECT_EQ(Package().GetOptionValue(xVergoOption::kSpellAsTyped), 1);
}

TEST_F(FormatDialogsTest, StyleSheetsHaveNamesOfTheirOwn) {
    // The new sheet is number 2, behind "Normal". The cases build on each other: an empty name,
    // blanks, and "normal", which differs from the first sheet only in case, are refused and leave
    // "Loud". "LOUD" is taken, because the only sheet it resembles is the one being renamed. The
    // last case starts from that name, so the order matters.
    Run(R"(
        CmdCreateStyleSheet(area, "Loud", 1, "")
        for _, case in ipairs{{"", "Loud"}, {"  ", "Loud"}, {"normal", "Loud"}, {"LOUD", "LOUD"}, {"Quiet", "Quiet"}} do
            open(755, {
                vgStyleSheets = function(d) d.ListStyles = 2 d:click("butEdit") end,
                vgEditStyle = function(d) d.vStyleName = case[1] end,
                Alert = function() end,
            })
            expect(CmdGetStyleSheetInfo(area, 2), case[2])
        end
    )");
}

TEST_F(FormatDialogsTest, InformationIsNeverCut) {
    // `told` counts alerts over both calls. A title of 255 characters is taken without one; 256
    // brings the first alert, and the title read at the end still has 255, so the longer one was
    // refused as a whole. The same function answers the alert, and has to ask for the form before
    // it sets a title.
    Run(R"(
        local told = 0
        local function enter(length)
            show(801, function(d)
                if d.form == "Alert" then told = told + 1 return end
                d.vTitle = string.rep("x", length)
            end)
        end
        enter(255) expect(told, 0)
        enter(256) expect(told, 1)
        show(801, function(d) expect(#d.vTitle, 255) return false end)
    )");
}

// What paragraphs don't share is neither shown nor touched.
TEST_F(FormatDialogsTest, TabStopsOfSeveralParagraphsStay) {
    // The paragraphs begin at 0, 4 and 8. All get a stop at 2, the first also one at 3 and the
    // second one at 4, so 2 is all they share. `bDeleteAll` removes just that one, and 6, typed
    // but not added by a button, goes to all three when the dialog is accepted. One undo then
    // restores "2.0 cm 4.0 cm", so the dialog made a single step. `tabs` cancels its dialog and
    // only reads, but it leaves the selection where it looked, and the last dialog relies on that.
    Run(R"(
        local function tabs(at)
            SetSelection(area, at, at)
            local stops = {}
            show(753, function(d) stops = d:items("ListTabs") return false end)
            return table.concat(stops, " ")
        end
        local function add(first, last, position)
            SetSelection(area, first, last)
            show(753, function(d) d:type(position) d:click("butAdd") end)
        end
        SetSelection(area, 0, 99)
        InsertText(area, "One\rTwo\rThree")
        add(0, 13, "2") add(0, 0, "3") add(5, 5, "4")
        SetSelection(area, 0, 13)
        show(753, function(d)
            expect(table.concat(d:items("ListTabs")), "2.0 cm")
            d:click("bDeleteAll")
            d:type("6")
        end)
        expect(tabs(0), "3.0 cm 6.0 cm")
        expect(tabs(5), "4.0 cm 6.0 cm")
        expect(tabs(9), "6.0 cm")
        CmdExecuteMenuCommand(area, 1)
        expect(tabs(5), "2.0 cm 4.0 cm")

        -- A position that is being typed stays when a kind is chosen.
        show(753, function(d) d.ListTabs = 1 d.vPosition = 12 d:click("arbRight") d:click("butAdd") end)
        expect(tabs(5), "2.0 cm 4.0 cm 12.0 cm")
    )");
}

TEST_F(FormatDialogsTest, ALockedDocumentCanBeFreed) {
    // The menus are asked only after `host.idle`, which gives them time to follow the change.
    // Command 801 has to open even for a locked document, or the second call could not unlock it.
    // The `select` picks the fourth result, the same one that `enabled` holds for command 502.
    Run(R"(
        local function lock(on)
            show(801, function(d) d.vLocked = on end)
            host.idle(2)
            local _, _, _, enabled = CmdGetMenuCommandInfo(area, 502)
            expect(select(4, CmdGetMenuCommandInfo(area, 106)), enabled) -- the page is the document's
            return enabled
        end
        expect(lock(true), 0)
        expect(lock(false), 1)
    )");
}

namespace {
struct GermanLibrary {
    // The lambda is called on the spot, so the library gets finished settings: a comma for
    // decimals and a point for thousands.
    RestartedLibrary library{[] {
        platform::Settings german;
        german.decimalSeparator = u',', german.thousandsSeparator = u'.';
        return german;
    }()};
};
// Bases are constructed from left to right. GermanLibrary must stay first, so that the library has
// restarted with these settings before DialogTest opens its form, and so that the form is gone
// before the library is.
struct GermanDialogsTest : GermanLibrary, DialogTest {};
} // namespace

TEST_F(GermanDialogsTest, AreShownAsTheyWereTaken) {
    // After the tab key a field must show the value that was taken, not the one that was typed.
    // 1,50 cm is about 0.59 inches and becomes 0.625; a distance of 0 becomes 0.125, and a size of
    // 10.5 or 10,5 becomes 11. A point followed by three digits means thousands in a number of
    // lines, so "1.000" is 1000, while "7.125" stays a fraction where a length is asked for.
    // Command 408 is cancelled, as it would insert a table. The last expectation shows that the
    // document holds the 0.125 its dialog showed.
    Run(R"(
        CmdSetDocumentProperty(area, 21, 1) -- lengths in inches
        for _, case in ipairs{
            {105, "vDefTab", "1,50 cm", 0.625}, {105, "vDefTab", "7.125", 7.125}, {105, "vDefTab", "0", 0.125},
            {751, "vSize", "10.5", "11"}, {408, "droSize", "14", 14}, {408, "droSize", "10,5", 11},
            {408, "vNumLine", "1.000", 1000}, {408, "vNumLine", "abc", 5},
        } do
            local command, field, typed, taken = table.unpack(case)
            show(command, function(d)
                d:click(field)
                d:type(typed)
                d:key("tab")
                expect(d[field], taken)
                return command ~= 408
            end)
        end
        expect(CmdGetDocumentProperty(area, 22), 0.125)
    )");
}

TEST_F(GermanDialogsTest, MeasuresHaveACommaOrAPoint) {
    // The point separates thousands in these settings, yet "2.5" must not turn into 25. The value
    // is compared twice, in the field while the dialog is open and in the paragraph after it was
    // accepted.
    Run(R"(
        InsertText(area, "Dear Ada")
        for _, typed in ipairs{"2,5", "2.5"} do
            show(752, function(d)
                d.vLeftIndent = typed
                expect(d.vLeftIndent, 2.5)
            end)
            expect(CmdGetTextProperty(area, 35), 2.5)
        end
    )");
}
