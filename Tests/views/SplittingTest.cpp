#include "Squares.h"
#include "views/VViewSplitter.h"

namespace {

struct Splitting : testing::Test {
    Splitting() {
        squares.SetContentSize(500, 1000);
        splitter.SetUserFrame(&squares);
        squares.SetFocusable(true);
        window.SetVisible(true);
        squares.GainFocus();
        splitter.ShowSplitArea(kStacked, true);
        splitter.ShowSplitArea(kSideBySide, true);
        user.Work();
    }
    ~Splitting() override {
        user.Work();
        ExpectComplete(window, user);
    }

    VPoint OffsetIn(int32_t inPane) const { return splitter.GetPane(inPane)->GetUserFrame()->GetScrollOffset(); }

    DesktopUser user;
    VWindow window{nullptr, {.bounds = {0, 0, 315, 215}}};
    VViewSplitter& splitter = window.Make<VViewSplitter>();
    Squares& squares = splitter.Make<Squares>();
};

} // namespace

TEST_F(Splitting, IsDoneByDraggingAnArea) {
    user.Drag({305, 2}, {250, 92});
    ASSERT_TRUE(splitter.IsSplit());
    const VViewSplitter &first = *splitter.GetPane(0), &second = *splitter.GetPane(1);
    EXPECT_EQ(first.GetBounds(), VRect(0, 0, 315, 90));
    EXPECT_EQ(second.GetBounds(), VRect(0, 95, 315, 120));
    EXPECT_EQ(first.GetUserFrame(), &squares);
    EXPECT_EQ(OffsetIn(1), VPoint(0, 90));
    EXPECT_EQ(window.GetFocusManager()->GetFocus(), &squares);
    ExpectComplete(window, user);

    user.Wheel({50, 150}, -1);
    user.Drag({2, 82}, {102, 82}); // splits the first pane once more
    EXPECT_EQ(OffsetIn(1), VPoint(0, 138));
    ASSERT_TRUE(first.IsSplit());
    EXPECT_EQ(first.GetPane(1)->GetBounds(), VRect(105, 0, 210, 90));
    window.SetSize(515, 405, kRedrawLater);
    EXPECT_EQ(second.GetBounds(), VRect(0, 176, 515, 229));
}

TEST_F(Splitting, EndsWhenAPaneIsPushedAway) {
    ASSERT_TRUE(splitter.Split(kStacked, 90));
    auto* const copy = splitter.GetPane(1)->GetUserFrame();
    user.Drag({100, 92}, {100, 62});
    EXPECT_EQ(splitter.GetPane(0)->GetHeight(), 60);
    user.Drag({100, 62}, {100, 5});
    EXPECT_FALSE(splitter.IsSplit());
    EXPECT_EQ(splitter.GetUserFrame(), copy);
    EXPECT_EQ(copy->GetBounds(), VRect(0, 0, 300, 200));
    EXPECT_TRUE(copy->HasFocus());

    ASSERT_TRUE(splitter.Split(kSideBySide, 90));
    user.Work();
    user.Click({92, 50});
    user.Click({92, 50});
    user.Work();
    EXPECT_FALSE(splitter.IsSplit());
}

TEST_F(Splitting, NeedsRoomForTwo) {
    splitter.SetMinimumPaneSize(80, 110);
    EXPECT_FALSE(splitter.Split(kStacked, 100));
    user.Drag({305, 2}, {305, 92}); // scrolls by an arrow, in place of the area
    EXPECT_FALSE(splitter.IsSplit());
    ASSERT_TRUE(splitter.Split(kSideBySide, 20));
    EXPECT_EQ(splitter.GetPane(0)->GetWidth(), 80);
    splitter.MoveSplit(500);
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
    EXPECT_EQ(squares.GetBounds(), VRect(24, 20, 276, 180));
    EXPECT_EQ(ruler.GetBounds(), VRect(24, 0, 276, 20));
    EXPECT_EQ(side.GetBounds(), VRect(0, 20, 24, 180));
    EXPECT_EQ(corner.GetBounds(), VRect(0, 0, 24, 20));
    splitter.RequestScroll(500, 100);
    EXPECT_EQ(squares.GetScrollOffset(), VPoint(224, 100));
    EXPECT_EQ(ruler.GetScrollOffset(), VPoint(224, 0));

    splitter.SetCornerRule(kTopLeftCorner, VCornerRule::kWithHorizontal);
    splitter.ShowSideFrame(kLeftSideFrame, false);
    EXPECT_EQ(corner.GetBounds(), VRect(0, 0, 20, 20));
    EXPECT_EQ(ruler.GetBounds(), VRect(20, 0, 280, 20));
    EXPECT_EQ(squares.GetBounds(), VRect(0, 20, 300, 180));
    user.Work();

    ASSERT_TRUE(splitter.Split(kStacked, 100));
    VFrame* const copied = splitter.GetPane(1)->GetSideFrame(kTopSideFrame);
    ASSERT_TRUE(copied);
    EXPECT_EQ(copied->GetBounds(), ruler.GetBounds());
    EXPECT_EQ(splitter.GetPane(0)->GetSideFrame(kTopSideFrame), &ruler);
    user.Work();
}
