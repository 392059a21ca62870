// Indents, tab stops and margins that are dragged on the rulers, in a document in centimetres.
#include "DocumentWindow.h"

#include <gtest/gtest.h>

TEST(Rulers, MarksFollowTheMouse) {
    DocumentWindow window;
    window.Run(R"(
        for bar = 9, 14 do CmdSetDocumentProperty(form.letter, bar, 0) end
        CmdSetDocumentProperty(form.letter, 21, 0)
        InsertText(form.letter, "some text")
        function indent(id) return ("%g"):format((CmdGetTextProperty(form.letter, id))) end
    )");
    const xVergoEngine& text = window.GetDocument().GetEngine();
    const struct {
        const char* drag;
        const char* indents; // left, first line, right
    } cases[] = {
        {"28, 18, 86, 18", "2 0 0"},   // the first line comes along
        {"84, 13, 112, 13", "3 -1 0"}, // or stays
        {"84, 4, 140, 4", "3 1 0"},
        {"112, 13, 115, 13", "3 1 0"}, // not far enough for the next place
    };
    for (const auto& [drag, indents] : cases) {
        window.Run(std::string("form:drag(") + drag + ") host.idle(60)");
        EXPECT_EQ(window.Evaluate("indent(35) .. ' ' .. indent(36) .. ' ' .. indent(37)"), indents) << drag;
    }

    window.Run("form:click(300, 17) host.idle(60)");
    ASSERT_EQ(text.GetCurrentTabCount(), 1);
    EXPECT_NEAR(text.GetCurrentTab(0).position, 272, 4);
    window.Run("form:drag(299, 17, 350, 17) host.idle(60)");
    ASSERT_EQ(text.GetCurrentTabCount(), 1);
    EXPECT_NEAR(text.GetCurrentTab(0).position, 322, 4);
    window.Run("form:drag(349, 17, 349, 60) host.idle(60)"); // off the ruler
    EXPECT_EQ(text.GetCurrentTabCount(), 0);
    window.Run("form:key('z', 'command')");
    EXPECT_EQ(text.GetCurrentTabCount(), 1);

    // All of them are on the other side where lines begin at the right.
    window.Run(R"(
        for id = 35, 37 do CmdSetTextProperty(form.letter, id, 0) end
        form:key('a', 'command') InsertText(form.letter, "שלום") CmdSetTextProperty(form.letter, 32, 2)
    )");
    const int32_t end = 28 + window.GetDocument().GetParams().GetTextWidth(true);
    const auto drag = [&](int32_t from, int32_t to, int32_t y) {
        const std::string height = ", " + std::to_string(y);
        window.Run("form:drag(" + std::to_string(end - from) + height + ", " + std::to_string(end - to) + height + ")");
    };
    drag(0, 56, 18);
    EXPECT_EQ(window.Evaluate("indent(35) .. ' ' .. indent(36) .. ' ' .. indent(37)"), "2 0 0");
    drag(272, 322, 17);
    EXPECT_NEAR(text.GetCurrentTab(0).position, 322, 4);
    window.Run("CmdSetTextProperty(form.letter, 32, 0)");

    // On a page, its margins.
    window.Run("CmdSetDocumentProperty(form.letter, 1, 0)");
    const xVergoDocParams& params = window.GetDocument().GetParams();
    const int32_t left = params.leftMargin, top = params.topMargin;
    const std::string edge = std::to_string(28 + left), above = std::to_string(28 + top);
    window.Run("CmdSetTextProperty(form.letter, 35, 0) CmdSetTextProperty(form.letter, 36, 0)"); // marks stand there
    window.Run("form:drag(" + edge + ", 9, " + edge + " + 28, 9)");
    window.Run("form:drag(8, " + above + ", 8, " + above + " + 28)");
    EXPECT_NEAR(params.leftMargin, left + 28, 4);
    EXPECT_NEAR(params.topMargin, top + 28, 4);
}
