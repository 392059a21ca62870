/*
 * Checks two ways of splitting a scrolled view: VViewSplitter, whose panes can be split again, and
 * VPaneSplitter, a grid whose columns and rows scroll together. A split starts from a drag on a
 * small area beside a scroll bar or from a direct call, and the new pane gets a user frame of its
 * own. The tests then compare bounds and offsets, where a split bar takes 5 pixels and a scroll
 * bar 15. Window sizes are chosen so that the expected numbers follow from these.
 */
#include "Squares.h"
#include "views/VPaneSplitter.h"

namespace {

struct Splitting : testing::Test {
    Splitting() {
        squares.SetContentSize(500, 1000);
        splitter.SetUserFrame(&squares);
        squares.SetFocusable(true);
        window.SetVisible(true);
        squares.GainFocus();
        splitter.SetVerticalSplitArea(true);
        splitter.SetHorizontalSplitArea(true);
        user.Work();
    }
    // Runs after each test of this fixture, while window and user still exist, so every split
    // layout is also checked for pixels left undrawn. It uses neither squares nor a pane, since a
    // test may have replaced them.
    ~Splitting() override {
        user.Work();
        ExpectComplete(window, user);
    }

    // Follows the pointers unchecked: the splitter must be split and the pane must have a user
    // frame.
    VPoint OffsetIn(int32_t inPane) const { return splitter.GetPane(inPane)->GetUserFrame()->GetScrollOffset(); }

    DesktopUser user;
    VWindow window{nullptr, {.bounds = {0, 0, 315, 215}}};
    VViewSplitter& splitter = window.Make<VViewSplitter>();
    Squares& squares = splitter.Make<Squares>();
};

} // namespace

TEST_F(Splitting, IsDoneByDraggingAnArea) {
    // The mouse moves from 2 to 92, which puts the bar at 90; 90 + 5 + 120 fill the height of 215.
    user.Drag({305, 2}, {250, 92});
    ASSERT_TRUE(splitter.IsSplit());
    const VViewSplitter &first = *splitter.GetPane(0), &second = *splitter.GetPane(1);
    EXPECT_EQ(first.GetBounds(), VRect(0, 0, 315, 90));
    EXPECT_EQ(second.GetBounds(), VRect(0, 95, 315, 120));
    EXPECT_EQ(first.GetUserFrame(), &squares);
    // The first pane shows 90 - 15 = 75 rows above its own horizontal bar, and the second goes on
    // from there.
    EXPECT_EQ(OffsetIn(1), VPoint(0, 75));
    EXPECT_EQ(window.GetFocusManager()->GetFocus(), &squares);
    ExpectComplete(window, user);

    user.Wheel({50, 150}, -1);
    user.Drag({2, 82}, {102, 82}); // splits the first pane once more
    // 75 and one wheel step of 48. The first pane's split leaves this offset alone.
    EXPECT_EQ(OffsetIn(1), VPoint(0, 123));
    ASSERT_TRUE(first.IsSplit());
    EXPECT_EQ(first.GetPane(1)->GetBounds(), VRect(105, 0, 210, 90));
    window.SetSize(515, 405, kRedrawLater);
    // Both panes grow in proportion: of the 400 pixels beside the bar, 90 / 210 gives 171 to the
    // first, so the second starts at 176 and keeps 229.
    EXPECT_EQ(second.GetBounds(), VRect(0, 176, 515, 229));
}

TEST_F(Splitting, EndsWhenAPaneIsPushedAway) {
    ASSERT_TRUE(splitter.Split(kStacked, 90));
    auto* const copy = splitter.GetPane(1)->GetUserFrame();
    user.Drag({100, 92}, {100, 62});
    EXPECT_EQ(splitter.GetPane(0)->GetHeight(), 60);
    user.Drag({100, 62}, {100, 5});
    EXPECT_FALSE(splitter.IsSplit());
    // The pane pushed away was the one with the original frame, so the splitter goes on with the
    // copy, which also takes over the focus. From here on squares is no longer the splitter's user
    // frame.
    EXPECT_EQ(splitter.GetUserFrame(), copy);
    EXPECT_EQ(copy->GetBounds(), VRect(0, 0, 300, 200));
    EXPECT_TRUE(copy->HasFocus());

    ASSERT_TRUE(splitter.Split(kSideBySide, 90));
    user.Work();
    // Two clicks in a row on the bar, which lies at 90 to 95, undo the split.
    user.Click({92, 50});
    user.Click({92, 50});
    user.Work();
    EXPECT_FALSE(splitter.IsSplit());
}

TEST_F(Splitting, NeedsRoomForTwo) {
    splitter.SetMinimumPaneSize(80, 110);
    // Two panes of 110 and the bar need 225, but the height is 215. Side by side, 80 + 5 + 80 fit
    // into 315.
    EXPECT_FALSE(splitter.Split(kStacked, 100));
    user.Drag({305, 2}, {305, 92}); // scrolls by an arrow, in place of the area
    EXPECT_FALSE(splitter.IsSplit());
    ASSERT_TRUE(splitter.Split(kSideBySide, 20));
    // A position too near the edge is moved to the minimum rather than refused; the same holds for
    // the far edge below.
    EXPECT_EQ(splitter.GetPane(0)->GetWidth(), 80);
    splitter.MoveSplitBar(500);
    EXPECT_EQ(splitter.GetPane(1)->GetWidth(), 80);
    user.Work();
}

TEST_F(Splitting, KeepsSideFramesAroundAndScrollsThem) {
    Squares& ruler = splitter.Make<Squares>(VRect(0, 0, 10, 20));
    VFrame& side = splitter.Make<VFrame>(VRect(0, 0, 24, 10));
    VFrame& corner = splitter.Make<VFrame>(VRect());
    splitter.SetSideFrame(kTopSideFrame, &ruler);
    splitter.SetSideFrame(kLeftSideFrame, &side);
    splitter.SetSideFrame(kTopLeftCorner, &corner);
    // The top frame keeps its height of 20 and the left one its width of 24. Their other sizes are
    // stretched to fit, and the squares get what is left of 300 by 200.
    EXPECT_EQ(squares.GetBounds(), VRect(24, 20, 276, 180));
    EXPECT_EQ(ruler.GetBounds(), VRect(24, 0, 276, 20));
    EXPECT_EQ(side.GetBounds(), VRect(0, 20, 24, 180));
    EXPECT_EQ(corner.GetBounds(), VRect(0, 0, 24, 20));
    splitter.RequestScroll(500, 100);
    // 500 is cut to 500 - 276 = 224. The top frame follows across only.
    EXPECT_EQ(squares.GetScrollOffset(), VPoint(224, 100));
    EXPECT_EQ(ruler.GetScrollOffset(), VPoint(224, 0));

    splitter.SetCornerRule(kTopLeftCorner, VCornerRule::kWithHorizontal);
    splitter.ShowSideFrame(kLeftSideFrame, false);
    // With the left frame hidden the corner stays, now 20 by 20, and still pushes the top frame
    // aside, while the squares take the full width.
    EXPECT_EQ(corner.GetBounds(), VRect(0, 0, 20, 20));
    EXPECT_EQ(ruler.GetBounds(), VRect(20, 0, 280, 20));
    EXPECT_EQ(squares.GetBounds(), VRect(0, 20, 300, 180));
    user.Work();

    ASSERT_TRUE(splitter.Split(kStacked, 100));
    // The second pane gets a top frame of its own; the original stays with the first.
    VFrame* const copied = splitter.GetPane(1)->GetSideFrame(kTopSideFrame);
    ASSERT_TRUE(copied);
    EXPECT_EQ(copied->GetBounds(), ruler.GetBounds());
    EXPECT_EQ(splitter.GetPane(0)->GetSideFrame(kTopSideFrame), &ruler);
    user.Work();
}

TEST(PaneGrid, ScrollsItsColumnsAndRowsTogether) {
    DesktopUser user;
    VWindow window(nullptr, {.bounds = {0, 0, 415, 315}});
    VPaneSplitter& grid = window.Make<VPaneSplitter>();
    VSplittedPane& pane = grid.FindPane(0, 0);
    Squares& squares = pane.Make<Squares>();
    pane.SetUserFrame(&squares);
    squares.SetContentSize(1000, 1000);
    pane.SetHorizontalSplitArea(true);
    pane.SetVerticalSplitArea(true);
    window.SetVisible(true);
    user.Work();
    // Lists the offsets row by row, from left to right.
    const auto offsets = [&] {
        std::vector<VPoint> all;
        for (int32_t row = 0; row < grid.Count(kStacked); row++)
            for (int32_t column = 0; column < grid.Count(kSideBySide); column++)
                all.push_back(grid.FindPane(column, row).GetUserFrame()->GetScrollOffset());
        return all;
    };

    user.Drag({2, 307}, {102, 307}); // the area before the horizontal bar
    user.Drag({407, 2}, {407, 102});
    ASSERT_EQ(grid.Count(kSideBySide), 2);
    ASSERT_EQ(grid.Count(kStacked), 2);
    // New panes are put in before the old one, so the first pane ends up at the lower right.
    EXPECT_EQ(&grid.FindPane(1, 1), &pane);
    EXPECT_EQ(pane.GetBounds(), VRect(105, 105, 310, 210));
    // The old pane starts at 105 and its offset is 105 as well, so its content has not moved on
    // the screen.
    EXPECT_EQ(offsets(), (std::vector<VPoint>{{0, 0}, {105, 0}, {0, 105}, {105, 105}}));
    ExpectComplete(window, user);

    user.Wheel({50, 50}, -1);
    user.Wheel({200, 200}, -1, platform::kShiftModifier);
    user.Work();
    // The first wheel step moves both panes of the upper row down by 48, the second both panes of
    // the right column across by 48.
    EXPECT_EQ(offsets(), (std::vector<VPoint>{{0, 48}, {153, 48}, {0, 105}, {153, 105}}));
    ExpectComplete(window, user);

    window.SetSize(515, 315, kRedrawLater);
    EXPECT_EQ(pane.GetBounds(), VRect(129, 105, 386, 210)); // 100 and 310 share what was added
    user.Work();
    user.Drag({126, 50}, {3, 50});
    EXPECT_EQ(grid.Count(kSideBySide), 1);
    // The right column is left and keeps its offsets. Its upper pane has the vertical bar but no
    // horizontal one, which belongs to the bottom row.
    EXPECT_EQ(offsets(), (std::vector<VPoint>{{153, 48}, {153, 105}}));
    EXPECT_TRUE(grid.FindPane(0, 0).GetVerticalBar());
    EXPECT_FALSE(grid.FindPane(0, 0).GetHorizontalBar());
    ExpectComplete(window, user);
}

TEST(PaneGrid, KeepsFixedColumns) {
    VPaneSplitter grid(nullptr);
    grid.SetSize(310, 100, kNoRedraw);
    VSplittedPane& pane = grid.FindPane(0, 0);
    pane.SetUserFrame(&pane.Make<Squares>());
    // 306 and the 5 of the bar exceed 310. With a minimum of 160, two columns and the bar would
    // need 325.
    EXPECT_FALSE(grid.InsertBar(kSideBySide, 0, 306));
    pane.SetMinimumPaneSize(160, 0);
    EXPECT_FALSE(grid.InsertBar(kSideBySide, 0, 100));
    pane.SetMinimumPaneSize(0, 0);
    ASSERT_TRUE(grid.InsertBar(kSideBySide, 0, 100, true));
    // The position counts from the start of column 1, which is 205 wide: 100, the bar and another
    // 100.
    ASSERT_TRUE(grid.InsertBar(kSideBySide, 1, 100));
    grid.SetSize(410, 100, kNoRedraw);
    EXPECT_EQ(grid.FindPane(0, 0).GetWidth(), 100);
    // The first column was inserted as fixed, so the 100 added pixels go to the other two in equal
    // parts.
    EXPECT_EQ(grid.FindPane(1, 0).GetWidth(), 150);
    EXPECT_EQ(pane.GetBounds(), VRect(260, 0, 150, 100));
}
