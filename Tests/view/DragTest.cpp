// Text that is dragged within a document, between documents, and from the host.
#include "DocumentWindow.h"
#include "document/xVergoGeometry.h"

#include <gtest/gtest.h>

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
        xVergoPlugIn& plugIn = *window.FindArea(area);
        const xVergoLineSpot spot = LocateLine(plugIn.GetDocument(), character);
        const double x = Measure(plugIn.GetDocument(), spot).MeasureToOffset(character).x;
        return std::to_string(int32_t(x) + 28 + 1) + "," + std::to_string(plugIn.GetBounds().top + 24 + 10);
    };
    const auto drag = [&](const std::string& from, const std::string& to, const char* modifiers = "") {
        window.Run("host.idle(60)"); // or it would be a double click
        window.Run("form:drag(" + from + "," + to + ", '" + modifiers + "')");
    };

    drag(at(5), at(14)); // after its removal, the place lies further left
    EXPECT_EQ(window.GetText(), "one three two four");
    window.Run("form:key('z', 'command')");
    EXPECT_EQ(window.GetText(), "one two three four"); // in one step
    drag(at(5), at(6));
    EXPECT_EQ(window.GetText(), "one two three four"); // onto itself
    drag(at(5), at(0), "option");
    EXPECT_EQ(window.GetText(), "two one two three four");

    window.Run("SetSelection(form.letter, 4, 8)");
    drag(at(5), at(6, "other"));
    EXPECT_EQ(window.GetText(), "two two three four");
    EXPECT_EQ(window.GetText("other"), "here: one ");

    // A host program may refuse.
    window.Run(R"(
        function refuse(area, shift, option, command, event) return event == 12 end
        SetEventMethod(form.other, 12, "refuse")
    )");
    window.Run("SetSelection(form.letter, 4, 8)");
    drag(at(5), at(6, "other"));
    EXPECT_EQ(window.GetText(), "two two three four");
    EXPECT_EQ(window.GetText("other"), "here: one ");

    // A click on the selection is a click.
    window.Run("host.idle(60)\nform:click(" + at(5) + ")");
    EXPECT_EQ(window.Evaluate("select(2, GetSelection(form.letter))"), "5");
}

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
    )");
    EXPECT_EQ(window.GetText(), "Dear Ada36");
}

TEST(Drags, LeaveNoTraceOnButtons) {
    DocumentWindow window;
    const auto drawBars = [&] {
        window.Run("form:click(300, 300) host.idle(10)");
        return window.GetPixels().substr(0, window.GetPixels().size() / 5);
    };
    window.Run("form:type('Dear Ada')");
    const std::string before = drawBars();
    window.Run("form:drag(30, 130, 120, 35)");
    EXPECT_TRUE(drawBars() == before);
}
