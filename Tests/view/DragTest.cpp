// Text that is dragged within a document, between documents, and from the host.
#include "DocumentWindow.h"
#include "Platform/desktop/Clock.h"
#include "Platform/desktop/scripted/ScriptedDesktop.h"
#include "document/xVergoGeometry.h"
#include "view/xVergoDragPicture.h"
#include "view/xVergoFrame.h"

#include <gtest/gtest.h>

// The steps build on one another: each block goes on with the text and the selection that the one
// before left behind, so a step that is moved or dropped changes what the later ones expect. The
// two areas lie one above the other in one form, which lets a single drag lead from one document
// into the other.
TEST(Drags, MoveAndCopySelectedText) {
    DocumentWindow window("{width=600, height=600, areas={letter={0, 0, 600, 300}, other={0, 300, 600, 600}}}");
    window.Run(R"(
        for bar = 9, 14 do for _, a in pairs{form.letter, form.other} do CmdSetDocumentProperty(a, bar, 0) end end
        InsertText(form.letter, "one two three four")
        InsertText(form.other, "here: ")
        SetSelection(form.letter, 4, 8)
    )");
    // Places of characters, as the window shows them.
    const auto at = [&](int32_t character, const char* area = "letter") {
        // Gives a place as "x,y" in the form, ready to be pasted into Lua source. The y is a fixed
        // distance below the area's top, so this works for characters in the first line of a text.
        // The area's left edge isn't added, as both areas begin at 0.
        xVergoPlugIn& plugIn = *window.FindArea(area);
        const xVergoLineSpot spot = LocateLine(plugIn.GetDocument(), character);
        const double x = Measure(plugIn.GetDocument(), spot).MeasureToOffset(character).x;
        return std::to_string(int32_t(x) + 28 + 1) + "," + std::to_string(plugIn.GetBounds().top + 24 + 10);
    };
    const auto drag = [&](const std::string& from, const std::string& to, const char* modifiers = "") {
        window.Run("host.idle(60)"); // or it would be a double click
        window.Run("form:drag(" + from + "," + to + ", '" + modifiers + "')");
    };

    // The selection from 4 to 8 is "two ". Once these four characters are gone, the place 14
    // before "four" is 10, and the text goes in there.
    drag(at(5), at(14)); // after its removal, the place lies further left
    EXPECT_EQ(window.GetText(), "one three two four");
    window.Run("form:key('z', 'command')");
    EXPECT_EQ(window.GetText(), "one two three four"); // in one step
    drag(at(5), at(6));
    EXPECT_EQ(window.GetText(), "one two three four"); // onto itself
    drag(at(5), "2000,2000");
    EXPECT_EQ(window.GetText(), "one two three four"); // nobody takes it there
    // No selection is set here: the copy needs 4 to 8 to be selected still, after the undo and
    // after two drags that changed nothing. With the option key "two " stays where it was and is
    // put in at 0 as well.
    drag(at(5), at(0), "option");
    EXPECT_EQ(window.GetText(), "two one two three four");

    // The copy has shifted the text by four, so 4 to 8 is now "one ". Place 6 in the other area is
    // the end of "here: ".
    window.Run("SetSelection(form.letter, 4, 8)");
    drag(at(5), at(6, "other"));
    EXPECT_EQ(window.GetText(), "two two three four");
    EXPECT_EQ(window.GetText("other"), "here: one ");

    // A host program may refuse.
    window.Run(R"(
        function refuse(area, shift, option, command, event) return event == 12 end
        SetEventMethod(form.other, 12, "refuse")
    )");
    // The method returns true for event 12 alone, and it is set for the area that receives. The
    // refusal has to reach the source too, which must then keep its "two ".
    window.Run("SetSelection(form.letter, 4, 8)");
    drag(at(5), at(6, "other"));
    EXPECT_EQ(window.GetText(), "two two three four");
    EXPECT_EQ(window.GetText("other"), "here: one ");

    // A click on the selection is a click.
    window.Run("host.idle(60)\nform:click(" + at(5) + ")");
    // The press lands inside the selection from 4 to 8, where a drag could begin. As the mouse is
    // released without having moved, the selection shrinks to the place that was clicked, and its
    // end goes from 8 to 5.
    EXPECT_EQ(window.Evaluate("select(2, GetSelection(form.letter))"), "5");

    // What is long is written for whoever takes it, as it was before it was taken away.
    window.Run(R"(
        SetEventMethod(form.other, 12, "")
        SetSelection(form.letter, 0, 4)
        InsertText(form.letter, "long " .. string.rep(" ", 80000))
        SetSelection(form.letter, 0, 80005)
    )");
    // "long " and 80000 spaces make the 80005 characters that are selected. They replaced the
    // first "two ", so "two three four" is what remains after the move.
    drag(at(2), at(6, "other"));
    EXPECT_EQ(window.GetText(), "two three four");
    EXPECT_EQ(window.GetText("other"), "here: long " + std::string(80000, ' ') + "one ");

    // What finds no room stays where it was.
    xVergoEngine& other = window.FindArea("other")->GetDocument().GetEngine();
    // With the limit at the present size, not one more character fits. The source may give up its
    // text only if the other side has taken it, or "two " would be lost in both.
    other.SetMaxSize(other.GetDataSize());
    window.Run("SetSelection(form.letter, 0, 4)");
    drag(at(2), at(6, "other"));
    EXPECT_EQ(window.GetText(), "two three four");

    // Half of a character goes as a whole.
    window.Run("SetSelection(form.letter, 0, 99) InsertText(form.letter, 'a😀b') SetSelection(form.letter, 0, 2)");
    // The emoji takes two places, 1 and 2, so a selection from 0 to 2 ends in its middle. It has
    // to grow to 3 before the move, which leaves "b" and puts the rest behind it.
    drag(at(0), at(4));
    EXPECT_EQ(window.GetText(), "ba😀");
}

// What a drag carries comes to the form, which is hidden then. A small area shows a caption there, and opens by a
// click.
TEST(Drags, MoveWordsInALettersOwnWindow) {
    // The click at 50, 15 in the script below lies within both areas, and in the middle of the
    // small one.
    for (const char* place : {"{0, 0, 600, 400}", "{0, 0, 100, 30}"}) {
        DocumentWindow window;
        host::Language& language = window.host.GetLanguage();
        language.Run("form:close() host.table('Dragged Notes', {'Text_ blob', 'Other_ blob'}):add{}");
        language.Run("form = host.form{width=600, height=400, areas={letter=" + std::string(place) +
                     ", other={0, 400, 600, 600}}, fields={letter='Dragged Notes.Text', other='Dragged Notes.Other'}}");
        language.Run(R"(
            CmdSetOption(form.letter, 9, 200, "")
            InsertText(form.letter, "one two three")
            form:click(50, 15)
        )");
        xVergoPlugIn& area = *window.FindArea();
        // Needed where the click has not expanded the area already. What follows measures and
        // drags in the expanded view.
        if (!area.IsExpanded()) language.Run("CmdExecuteMenuCommand(form.letter, 20)");
        auto& view = dynamic_cast<xVergoFrame&>(*area.GetFocusManager()->GetDefaultFocus());
        // Finds a character by putting the caret there and asking the view where it is. The form's
        // origin is taken off because form:drag counts from the form, even for a place in another
        // window. The point is 5 below the caret's top, so that it falls into the line.
        const auto at = [&](int32_t character) {
            const std::string place = std::to_string(character);
            language.Run("SetSelection(form.letter, " + place + ", " + place + ") host.idle(5)");
            const oldpack::VRect caret = *view.ShowSelection();
            const platform::Rect& form = window.GetWindow().GetBounds();
            return std::to_string(caret.left - form.left) + "," + std::to_string(caret.top + 5 - form.top);
        };
        // Both places must be known before the words are selected, since at() moves the selection.
        // Then "two " goes from 4 to 13, the end of the text, which gives "one three" and "two "
        // without a space between them.
        const std::string from = at(5), to = at(13);
        language.Run("SetSelection(form.letter, 4, 8) host.idle(60) form:drag(" + from + "," + to + ")");
        EXPECT_EQ(window.GetText(), "one threetwo ") << place;
        language.Run("form:close()");
    }
}

// What is dragged here is an inserted variable, not plain letters. Its value changes from Monday
// to Tuesday after it was inserted, so the text in the result tells whether it was still computed
// as a variable.
TEST(Drags, NameTheRecordWhereTheyEnd) {
    DocumentWindow window;
    window.host.GetLanguage().Run(R"(
        form:close()
        for _, name in ipairs{"Dragged Orders", "Dragged Bills"} do host.table(name, {"Letter_ blob"}):add{} end
        form = host.form{width=1000, height=600, areas={letter={0, 0, 500, 600}, other={500, 0, 1000, 600}},
                         fields={letter="Dragged Orders.Letter", other="Dragged Bills.Letter"}}
        variables.day = "Monday"
        InsertVariable(form.letter, "day", "", 0, 0)
        variables.day = "Tuesday"
        form:click(300, 200)
        form:key("a", "command")
        form:drag(40, 121, 556, 121)
    )");
    // Both texts are read as one string. A variable that was left behind as well as inserted would
    // show up twice, and one that had become fixed text could still say Monday.
    EXPECT_EQ(window.Evaluate("GetTextRange(form.letter, 0, 99) .. GetTextRange(form.other, 0, 99)"), "Tuesday");
}

TEST(Drags, GoOnInThePaneWhereTheyEnd) {
    DocumentWindow window;
    window.Run(R"(
        for bar = 9, 14 do CmdSetDocumentProperty(form.letter, bar, 0) end
        for i = 1, 30 do InsertText(form.letter, "line " .. i .. "\r") end
        form:drag(593, 2, 593, 200)
        form:click(300, 40)
        SetSelection(form.letter, 0, 6)
        form:drag(40, 34, 40, 300)
    )");
    // The pane that received the text must have the keys now, so the focus lies below the split at
    // 200.
    EXPECT_GT(window.FindArea()->GetFocusManager()->GetFocus()->GetWindowBounds().top, 200);
    window.Run("local place = GetSelection(form.letter) assert(place > 60, place)");
}

// The position of 10 is the length of "Dear ", "Ada" and "36", 5 + 3 + 2. It is asked for after
// the drop of a name that is neither field nor variable, which adds no text but still reports
// where it happened.
TEST(Drags, FieldsAndVariablesBecomeText) {
    DocumentWindow window;
    window.Run(R"(
        for bar = 9, 14 do CmdSetDocumentProperty(form.letter, bar, 0) end
        people = host.table("People", {"Name alpha", "Age integer"})
        people:add{Name = "Ada", Age = 36}
        variables = {greeting = "Dear "}
        form:drop(300, 100, "greeting")
        form:drop(300, 100, "People.Name")
        form:drop(300, 100, "People.Age")
        form:drop(300, 100, "nothing")
        area, position = CmdGetDropPosition(form.letter)
        assert(area == 0 and position == 10, position)
        assert(CmdGetDropSecondPointer(form.letter).blob == ("\0"):rep(42))
        form:drop(300, 100, "People.Name", "list")
        assert(CmdGetDropSecondPointer(form.letter).blob:sub(1, 10) == "\4\0\0\0\0\0list")
    )");
    EXPECT_EQ(window.GetText(), "Dear Ada36Ada");
}

TEST(Drags, AndWhateverMovesOnInTheTextTakeTheKeysFromAPictureOnThePage) {
    DocumentWindow window;
    window.Run(R"(
        for bar = 9, 14 do CmdSetDocumentProperty(form.letter, bar, 0) end
        CmdSetDocumentProperty(form.letter, 1, 0)
        CmdSetDocumentProperty(form.letter, 21, 2)
        form:type("x") form:key("a", "command") form:key("x", "command")
        variables = {photo = CmdGetPageImage(form.letter, 0)}
        CmdInsertPicture(form.letter, variables.photo, 1, 300, 400, 0, 0)
        CmdSetPagePicture(form.letter, 1, 1, -1, -1, -1, -1, 20, 20)
    )");
    // The drop brings a picture into the text as one character, and the paste brings the "x" that
    // was cut above. Had the keys stayed with the picture on the page, backspace would remove that
    // one and leave the character.
    for (const char* insert : {"form:drop(300, 200, 'photo')", "form:key('v', 'command')"}) {
        window.Run("CmdSelectPagePicture(form.letter, 1)");
        window.Run(insert);
        EXPECT_EQ(window.GetDocument().GetEngine().GetNbChars(), 1) << insert;
        window.Run("form:key('backspace')");
        EXPECT_EQ(window.GetDocument().GetEngine().GetNbChars(), 0) << insert;
        EXPECT_EQ(window.GetDocument().GetPicturesInPage().GetCount(), 1) << insert;
    }
    // Selecting everything must mean the text here, so that "cost" replaces "price".
    window.Run("form:type('price') CmdSelectPagePicture(form.letter, 1) form:key('a', 'command') form:type('cost')");
    EXPECT_EQ(window.GetText(), "cost");
    window.Run("CmdSelectPagePicture(form.letter, 1) CmdSetTextProperty(form.letter, 0, 1) form:type('!')");
    EXPECT_EQ(window.GetText(), "cost!");
    // What only changes by itself doesn't.
    window.Run("variables.name = 'Ada' InsertVariable(form.letter, 'name', '', 0, 0) form:type(' wrogn ') "
               "CmdSelectPagePicture(form.letter, 1) variables.name = 'Grete' host.idle(60) "
               "RecomputeExpressions(form.letter) form:key('delete')");
    EXPECT_EQ(window.GetText(), "cost!Grete wrogn ");
    EXPECT_EQ(window.GetDocument().GetPicturesInPage().GetCount(), 0);
}

TEST(Drags, ScrollTheViewWhenTheyRestAtItsEdge) {
    using platform::Event;
    DocumentWindow window;
    window.Run(R"(
        for bar = 9, 14 do CmdSetDocumentProperty(form.letter, bar, 0) end
        for i = 1, 100 do InsertText(form.letter, "line " .. i .. "\r") end
        SetSelection(form.letter, 0, 6)
    )");
    const platform::Rect& bounds = window.GetWindow().GetBounds();
    // Times count from the present tick. The cast requires the scripted desktop to be the current
    // one.
    const auto post = [&](Event::Kind kind, int32_t y, int64_t after) {
        static_cast<platform::ScriptedDesktop&>(platform::Desktop::Current())
            .Post({.kind = kind, .where = {bounds.left + 40, bounds.top + y}, .when = platform::Ticks() + after});
    };
    post(Event::kMouseDown, 34, 0);
    post(Event::kMouseMoved, 200, 1);
    // The pointer is at 378 from tick 2 to tick 200, and the view has that long to scroll beneath
    // it. The idle time of 300 below covers the release too.
    post(Event::kMouseMoved, 378, 2);
    post(Event::kMouseUp, 378, 200);
    window.Run("host.idle(300)");
    window.Run("local _, place = CmdGetDropPosition(form.letter) assert(place > 500, place)");
}

// Nothing of what stands beside it.
TEST(Drags, CarryAPictureOfTheSelection) {
    DocumentWindow window;
    // Replaces the whole text, selects three characters from the start that is given, and returns
    // the pixels of their drag picture.
    const auto draw = [&](const std::string& text, int32_t start) {
        window.Run("SetSelection(form.letter, 0, 999) InsertText(form.letter, '" + text +
                   "') SetSelection(form.letter, " + std::to_string(start) + ", " + std::to_string(start + 3) + ")");
        const auto* view = dynamic_cast<const xVergoFrame*>(window.FindArea()->GetFocusManager()->GetFocus());
        return ReadPixels(*MakeDragPicture(*view));
    };
    const std::string two = draw("two", 0);
    EXPECT_TRUE(two == draw("two three", 0));
    // The doubled backslash leaves it to Lua to make the return, which is character 0. "two" thus
    // begins at 1, in the second line.
    EXPECT_TRUE(two == draw("\\rtwo", 1));
    // Without this, pictures that are blank or all alike would pass the two comparisons above.
    EXPECT_FALSE(two == draw("owt", 0));
}

TEST(Drags, LeaveNoTraceOnButtons) {
    DocumentWindow window;
    // The click and the pause bring caret and selection into the same state before both pictures.
    // The first fifth of the pixels is compared, so changes further down don't count.
    const auto drawBars = [&] {
        window.Run("form:click(300, 300) host.idle(10)");
        return window.GetPixels().substr(0, window.GetPixels().size() / 5);
    };
    window.Run("form:type('Dear Ada')");
    const std::string before = drawBars();
    window.Run("form:drag(30, 130, 120, 35)");
    EXPECT_TRUE(drawBars() == before);
}
