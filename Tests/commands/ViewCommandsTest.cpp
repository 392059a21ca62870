// What areas show.
#include "commands/CommandFixture.h"

using ViewCommandsTest = CommandTest;

// The values are taken from left to right, and -1 leaves one as it is. From "2 1 2", the modes 0,
// 5, 0 set the first, stop at the 5 with 1056 and never reach the third, which gives "0 1 2".
TEST_F(ViewCommandsTest, ViewModesAreSetUpToTheFirstBadValue) {
    Run(R"(
        for _, case in ipairs{
            {0, 0, 0, 0, "0 0 0"}, {1, 1, 1, 0, "1 1 1"}, {2, 2, 2, 0, "2 1 2"}, {-1, -1, 3, 0, "2 1 2"},
            {7, 0, 0, 1055, "2 1 2"}, {0, 5, 0, 1056, "0 1 2"}, {1, 0, 4, 1057, "1 0 2"},
        } do
            SetViewMode(area, table.unpack(case, 1, 3))
            expectCode(case[4])
            expect(table.concat({GetViewMode(area)}, " "), case[5])
        end
    )");
}

TEST_F(ViewCommandsTest, BarsAreRememberedWithoutAWindow) {
    Run(R"(
        for _, show in ipairs{1, 0} do
            ShowScrollBars(area, show)
            expect(GetScrollBarsShown(area), show)
            HideRulersAndBars(area, 1 - show)
            HideMenuToolBar(area, show)
            expectCode(0)
        end
        for _, command in ipairs{RedrawNow, RefreshCaret} do
            command(area)
            expectCode(0)
        end
    )");
    // The last round hides with 1 - 0, that is 1, and the document remembers it without a window.
    EXPECT_FALSE(Document().GetParams().marginsShown);
}

TEST_F(ViewCommandsTest, DrawingWaitsForTheEnd) {
    // RedrawNow must not end the waiting; turning automatic redrawing on again does.
    Run("SetAutoRedraw(area, 0) RedrawNow(area)");
    EXPECT_TRUE(Document().DrawsLater());
    Run("SetAutoRedraw(area, 1)");
    EXPECT_FALSE(Document().DrawsLater());
}

TEST_F(ViewCommandsTest, OptionsOfADocument) {
    // Some options are stored the other way round: 0 1 0 0 reads back as 0 1 1 1, and 1 0 1 1 as 1
    // 0 0 0. A 2 leaves an option alone.
    Run(R"(
        local function options()
            local values = {}
            for i, option in ipairs{0, 4, 1, 2} do values[i] = CmdGetOption(area, option) end
            return table.concat(values, " ")
        end
        SetOptions(area, 9, 0, 1, 0, 0)
        expect(options(), "0 1 1 1")
        SetOptions(area, 9, 1, 0, 1, 1)
        expect(options(), "1 0 0 0")
        SetOptions(area, 9, 2, 2, 2, 2)
        expect(options(), "1 0 0 0")
        CmdSetOption(area, 19, 1, "")
        expectCode(1089)
    )");
}
