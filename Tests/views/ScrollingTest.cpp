/*
 * Checks scrolling by wheel, arrows, thumb and direct calls, and that the pixels on the screen
 * stay right. Input goes through DesktopUser to the window, the scroller or its bars move the
 * Squares, and the tests read the offset back. Squares adds up the clipped area it was asked to
 * draw, which shows whether pixels were moved or drawn again. ExpectComplete then redraws the
 * whole window and compares it with what was there before.
 */
#include "Squares.h"
#include "views/VFrameTextEdit.h"
#include "views/VViewScroller.h"

#include <gtest/gtest.h>

using namespace oldpack;

namespace {

struct Scrolling : testing::Test {
    Scrolling() {
        squares.SetContentSize(500, 1000);
        scroller.SetUserFrame(&squares);
        window.SetVisible(true);
        user.Work();
        // The first drawing is over, so from here drawn counts only what a test causes.
        squares.drawn = 0;
    }

    DesktopUser user;
    VWindow window{nullptr, {.bounds = {0, 0, 215, 165}}};
    VViewScroller& scroller = window.Make<VViewScroller>(kBothBars);
    Squares& squares = scroller.Make<Squares>();
};

} // namespace

TEST_F(Scrolling, MovesPixelsAndDrawsTheRest) {
    ASSERT_EQ(squares.GetBounds(), VRect(0, 0, 200, 150));
    user.Wheel({50, 50}, -1);
    user.Work();
    EXPECT_EQ(squares.GetScrollOffset(), VPoint(0, 48));
    // Only the 48 rows that came into view are drawn, each 200 wide; the rest is copied.
    EXPECT_EQ(squares.drawn, 200 * 48);
    EXPECT_EQ(PixelAt(*window.GetWindowPort(), 5, 5), Squares::ColorAt({5, 53}));
    EXPECT_EQ(scroller.GetVerticalBar()->GetValue(), 48);
    ExpectComplete(window, user);

    user.Wheel({50, 50}, -2, platform::kShiftModifier);
    user.Work();
    EXPECT_EQ(squares.GetScrollOffset(), VPoint(96, 48));
    user.Click({10, 10});
    user.Work();
    // The click arrives in content coordinates: 10 + 96 and 10 + 48.
    EXPECT_EQ(squares.clicked, VPoint(106, 58));
    squares.RequestScroll(10000, 10000);
    // The request is cut to content less frame: 500 - 200 and 1000 - 150.
    EXPECT_EQ(squares.GetScrollOffset(), VPoint(300, 850));
    ExpectComplete(window, user);
}

TEST_F(Scrolling, TakesWhatIsNotYetDrawnAlong) {
    squares.RedrawRect({0, 100, 200, 20}, kRedrawLater);
    squares.SetScrollPosition(0, 30);
    // The 20 rows still waiting to be drawn move up with the content, from 100 to 70, and are
    // drawn there together with the 30 rows that appear at the bottom.
    EXPECT_EQ(squares.drawn, 200 * (20 + 30));
    // Covers part of the squares; copying its pixels along with them would leave traces.
    VFrame& above = window.Make<VFrame>(VRect(50, 50, 40, 40));
    user.Work();
    squares.SetScrollPosition(20, 60);
    ExpectComplete(window, user);
    above.Redraw(kRedrawNow);
    ExpectComplete(window, user);
}

TEST(TextFrames, ScrollWithTheirOwnBars) {
    DesktopUser user;
    VWindow window(nullptr, {.bounds = {0, 0, 215, 165}});
    auto& text =
        window.Make<VFrameTextEdit>(VRect(0, 0, 215, 165), platform::TextFieldOptions{.multiLine = true}, kVerticalBar);
    text.SetFocusable(true);
    window.SetVisible(true);
    std::u16string lines;
    for (int32_t i = 0; i < 100; i++) lines += u"line\r";
    text.SetText(VText(lines));
    user.Work();
    // The cast is unchecked and relies on the bar being the first child.
    const auto& bar = static_cast<const VScrollBar&>(*text.GetChildren()[0]);
    const int32_t most = text.GetField().GetTextSize().y - 165;
    EXPECT_EQ(bar.GetMaximum(), most);
    user.Click({207, 160}); // the arrow down
    user.Work();
    EXPECT_EQ(text.GetField().GetScroll().y, text.GetField().GetLineHeight());
    user.Wheel({50, 50}, -1000);
    user.Work();
    EXPECT_EQ(bar.GetValue(), most);
    user.Click({50, 50});
    text.SetSelection(0, 4);
    user.Work();
    EXPECT_EQ(bar.GetValue(), 0);
}

TEST_F(Scrolling, FollowsTheThumb) {
    const VRect bar = scroller.GetVerticalBar()->GetWindowBounds();
    ASSERT_EQ(bar, VRect(200, 0, 15, 150));
    // The thumb can travel 94 pixels for 850 of scrolling, so 47 pixels give 425.
    const int32_t x = bar.left + 5, free = 150 - 2 * 15 + 2 - 28;
    user.Press({x, 20});
    user.Move({x, 20 + free / 2});
    user.Move({x - 100, 0}); // far away it stays
    user.Release({x - 100, 0});
    user.Work();
    EXPECT_EQ(squares.GetScrollOffset(), VPoint(0, 425));
    ExpectComplete(window, user);
    user.Drag({x, 20 + free / 2}, {x, 500});
    EXPECT_EQ(squares.GetScrollOffset(), VPoint(0, 850));
}

TEST_F(Scrolling, RepeatsStepsUntilTheThumbComes) {
    const int32_t x = 205;
    const auto hold = [&](int32_t y, int64_t ticks) {
        user.Press({x, y});
        user.Wait(ticks);
        user.Release({x, y});
        user.Work();
        return squares.GetScrollOffset().y;
    };
    EXPECT_EQ(hold(145, 5), 20);
    // The longer hold adds four steps of 20 to the first one.
    EXPECT_EQ(hold(145, 14), 20 + 4 * 20);
    EXPECT_EQ(hold(5, 3), 80);
    EXPECT_EQ(hold(120, 3), 80 + 140);
    // Paging moves by 140. It stops at 360 despite the long hold: the thumb has then travelled
    // about 40 of its 94 pixels and lies under the mouse at 70.
    EXPECT_EQ(hold(70, 600), 80 + 2 * 140);
}

TEST_F(Scrolling, StaysWhereTheContentFillsTheFrame) {
    squares.SetScrollPosition(300, 850);
    window.SetSize(315, 265, kRedrawLater);
    // The frame is now 300 by 250, so the offset falls back to the new limits, 500 - 300 and 1000
    // - 250.
    EXPECT_EQ(squares.GetScrollOffset(), VPoint(200, 750));
    squares.SetContentSize(VScrolledView::kAsFrame, 400);
    EXPECT_EQ(squares.GetScrollOffset(), VPoint(0, 150));
    EXPECT_EQ(scroller.GetHorizontalBar()->GetMaximum(), 0);
    user.Work();
    scroller.ShowHorizontalBar(false);
    EXPECT_EQ(squares.GetBounds(), VRect(0, 0, 300, 265));
    user.Work();
    ExpectComplete(window, user);
}
