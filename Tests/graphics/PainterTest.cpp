/*
 * Draws with painters on small image ports and compares the pixels with pictures written as rows
 * of letters. The fixture Painting owns a window and a painter for it, and Frame stands in for a
 * view with a place and a scroll offset. Between them the tests follow a drawing from the
 * painter's origin, pen, colours and mode through clipping and buffering to the window. Origins,
 * clips and pen positions are stacks, so what is pushed holds until it is popped. Some tests need
 * no pixels: they look at computed places, or at a painter that has no port.
 */
#include "graphics/VPainter.h"
#include "graphics/VPolygon.h"
#include "support/Pixels.h"
#include "views/VFrame.h"

#include <gtest/gtest.h>

using namespace oldpack;

namespace {

class Frame : public VFrame {
public:
    Frame(int32_t inLeft, int32_t inTop, int32_t inWidth, int32_t inHeight, VPoint inScrolled = {})
        : VFrame(nullptr, {0, 0, inWidth, inHeight}), fScrolled(inScrolled) {
        // With no parent to place it, the frame is given its place in the window by hand.
        fOrigin = {inLeft, inTop};
    }
    VPoint GetScrollOffset() const override { return fScrolled; }

private:
    VPoint fScrolled;
};

struct Painting : testing::Test {
    explicit Painting(int32_t inWidth = 10, int32_t inHeight = 6)
        : window(platform::NewImagePort(inWidth, inHeight)), painter(window.get()) {}

    // The window must stay ahead of the painter: members are made in this order, and the painter
    // takes the window's pointer when it is made.
    std::unique_ptr<platform::Port> window;
    VScreenPainter painter;
};

} // namespace

TEST(Painter, CentresThickLines) {
    // Straight lines include both ends, so 0 to 20 covers 21 pixels, whichever way they are drawn.
    // A width of 2.5 covers three rows like 3, and the odd pixel of width 2 lies to the left: 4
    // and 5 for a line at 5.
    const struct {
        int32_t x1, y1, x2, y2;
        double width;
        platform::Rect covered;
    } cases[] = {
        {0, 10, 20, 10, 1, {0, 10, 21, 11}}, {0, 10, 20, 10, 3, {0, 9, 21, 12}}, {20, 10, 0, 10, 2.5, {0, 9, 21, 12}},
        {5, 0, 5, 20, 3, {4, 0, 7, 21}},     {5, 20, 5, 0, 2, {4, 0, 6, 21}},    {10, 10, 20, 20, 3, {9, 9, 20, 20}},
        {7, 3, 8, 3, 1, {7, 3, 9, 4}},
    };
    for (const auto& line : cases) {
        const auto port = platform::NewImagePort(24, 24);
        VPainter painter(port.get());
        painter.SetLineWidth(line.width);
        painter.DrawLine(line.x1, line.y1, line.x2, line.y2);
        platform::Rect covered;
        for (int32_t i = 0; i < 24 * 24; i++) {
            const int32_t x = i % 24, y = i / 24;
            if (PixelAt(*port, x, y) == 0) covered = platform::Union(covered, {x, y, x + 1, y + 1});
        }
        EXPECT_EQ(covered, line.covered) << line.x1 << ' ' << line.y1 << ' ' << line.x2 << ' ' << line.y2;
    }
}

TEST_F(Painting, DrawsFromItsOriginWithTheStateThatIsSet) {
    painter.PushOrigin(1, 2);
    // Origins add up: 1, 2 and 1, -1 make 2, 1, so the first rectangle begins at column 2 of row
    // 1.
    painter.PushOrigin(1, -1);
    painter.SetFillPattern(10);
    // An unknown number leaves the pattern before it in force, as the diagonal in the picture
    // shows.
    painter.SetFillPattern(13); // there is none
    painter.FillRect(0, 0, 8, 3);
    painter.FillRect(0, 4, -5, 1);
    painter.SetFillPattern(6);
    painter.SetFillColorDirect(0x0000FF);
    painter.SetLineColorDirect(0xFF0000);
    VPolygon triangle;
    triangle.AddPoint(0, 3);
    triangle.AddPoint(4, 3);
    triangle.AddPoint(0, 5);
    painter.FillPolygon(triangle);
    // The points are steps, each from the one before: from 7, 4 in the window to 9, 4 and then to
    // 9, 5.
    painter.DrawLines(5, 3, {{2, 0}, {0, 1}});
    painter.SetPixel(4, 4, 0x00FF00);
    painter.PopOrigin();
    painter.EraseRect(VRect(1, 0, 1, 1));
    EXPECT_EQ(Picture(*window),
              Rows({"..........", ".........#", "........#.", ".......#..", "..rrr..bbb", "..r...g..b"}));
    painter.PopOrigin();
    // One pop more than there were pushes must do no harm.
    painter.PopOrigin();
    EXPECT_EQ(painter.GetOrigin(), VPoint());
}

TEST_F(Painting, MovesItsPenInWholeStepsAcross) {
    double x = 0, y = 0;
    painter.MoveTo(1, 2);
    painter.PushPenPosition();
    // MoveBy drops the fraction across but keeps it down: 1 - 2.9 ends at -1 and 2 + 1.5 at 3.5.
    // AdvancePen keeps fractions across, which gives -0.75.
    painter.MoveBy(-2.9, 1.5);
    painter.AdvancePen(0.25);
    painter.GetPenPosition(x, y);
    EXPECT_EQ(std::pair(x, y), std::pair(-0.75, 3.5));
    painter.PopPenPosition();
    painter.GetPenPosition(x, y);
    EXPECT_EQ(std::pair(x, y), std::pair(1.0, 2.0));
}

TEST_F(Painting, DrawsDiagonalsAndErasesRegions) {
    VLine line;
    for (const bool down : {true, false}) {
        // A negative height keeps the box and turns the diagonal, which then begins at the bottom
        // left.
        line.SetBounds(1, 0, 4, down ? 4 : -4);
        painter.EraseRect(0, 0, 10, 6);
        painter.DrawLineObject(line);
        EXPECT_EQ(PixelAt(*window, 1, 0) == 0, down);
        EXPECT_EQ(PixelAt(*window, 1, 4) == 0, !down);
    }
    painter.PushOrigin(2, 1);
    painter.FillRect(-2, -1, 10, 6);
    VRegion region = VRect(0, 0, 3, 3);
    region.Difference(VRect(1, 1, 1, 1));
    painter.EraseRegion(region);
    EXPECT_EQ(Picture(*window),
              Rows({"##########", "##...#####", "##.#.#####", "##...#####", "##########", "##########"}));
}

TEST_F(Painting, RestoresWhatItInvertsTwice) {
    painter.FillRect(2, 1, 5, 3);
    const std::string before = Picture(*window);
    // In this mode drawing inverts what is there. The shapes overlap, but a pixel that one round
    // inverts three times is inverted six times in two, and an even number brings it back.
    painter.SetDrawingMode(2);
    painter.SetLinePattern(3);
    painter.SetLineWidth(2);
    VRegion corner = VRect(1, 1, 8, 5);
    corner.Difference(VRect(1, 1, 4, 2));
    for (int i = 0; i < 2; i++) {
        painter.DrawLine(0, 5, 9, 0);
        painter.FrameRect(0, 0, 9, 6);
        painter.FrameRegion(corner);
        painter.FillRect(3, 0, 3, 6);
        if (i == 0) {
            EXPECT_NE(Picture(*window), before);
        }
    }
    EXPECT_EQ(Picture(*window), before);
}

TEST_F(Painting, ClipsToFramesRectanglesAndRegions) {
    const Frame frame(2, 1, 6, 4, {0, 10});
    // The frame shows its rows 10 to 13 in window rows 1 to 4. Column 1 and row 11 of the part
    // thus lie at 3, 2 in the window, and the frame cuts off what reaches below row 4.
    const VRect part(1, 11, 3, 9);
    painter.PushOrigin(5, 5); // frames stand in their window, whatever the origin
    painter.PushClip(false);
    painter.ClipToRect(frame, nullptr, false);
    painter.ClipToRect(frame, &part, true);
    // From the origin this covers window columns 0 to 2 and only touches the clip, which begins at
    // column 3. The next one is a pixel wider and counts as visible.
    EXPECT_FALSE(painter.IsRectObjectVisible({-5, -5, 3, 6}));
    EXPECT_TRUE(painter.IsRectObjectVisible({-5, -5, 4, 3}));
    EXPECT_FALSE(painter.IsFrameVisible(Frame(0, 0, 3, 9)));
    painter.FillRect(-50, -50, 100, 100);
    EXPECT_EQ(Picture(*window),
              Rows({"..........", "..........", "...###....", "...###....", "...###....", ".........."}));

    painter.PushClip(true);
    painter.SetClipRect({-5, -5, 1, 1}, true);
    VRegion region = VRect(0, 0, 2, 6);
    region.Difference(VRect(1, 1, 1, 9));
    // False replaces the clip, even the single pixel set just before, where true would narrow it.
    // The region is taken in the window's coordinates, without the origin.
    painter.ClipToRegion(region, false);
    // Erasing everything must leave the block in the middle alone, as it lies outside the clip.
    painter.EraseRect(-50, -50, 100, 100);
    painter.FillRect(-50, -50, 100, 100);
    painter.PopClip();
    painter.PopClip();
    painter.PopClip(); // nothing left
    EXPECT_EQ(window->Clip(), platform::Region(window->Bounds()));
    EXPECT_EQ(Picture(*window),
              Rows({"##........", "#.........", "#..###....", "#..###....", "#..###....", "#........."}));
}

TEST_F(Painting, ShowsWhatIsBufferedOnlyWhereItWasFlushed) {
    const Frame frame(2, 1, 6, 4, {0, 10});
    painter.FillRect(0, 0, 10, 2);
    const std::string before = Picture(*window);
    painter.SetFillColorDirect(0x0000FF);
    painter.PushOrigin(2, 1);

    painter.BeginBuffering(frame);
    painter.BeginBuffering(Frame(0, 0, 1, 1)); // has no effect
    EXPECT_EQ(painter.GetOrigin(), VPoint(2, 1));
    EXPECT_EQ(painter.GetOriginStackTop(), VPoint(2, 1));
    // Goes to the buffer and stays out of the window until a flush, which shows no more than the
    // part it is given.
    painter.FillRect(1, 0, 4, 3);
    EXPECT_EQ(Picture(*window), before);
    painter.FlushBufferRect({1, 11, 2, 5}, true); // in the scrolled frame's coordinates
    EXPECT_EQ(Picture(*window),
              Rows({"##########", "##########", "...rr.....", "...rr.....", "..........", ".........."}));
    VRegion region = VRect(0, 10, 6, 2);
    region.Difference(VRect(0, 10, 4, 1));
    // Column 7 of row 1 is flushed as well but stays black: the buffer began with what the window
    // showed.
    painter.FlushBufferRegion(region, true);
    EXPECT_EQ(Picture(*window),
              Rows({"##########", "######r###", "...rrrr...", "...rr.....", "..........", ".........."}));

    window->SetClip(platform::Region({0, 0, 6, 6})); // holds for what is shown
    // With false the flush also ends the buffering. Column 6 of row 3 stays white because the
    // window's clip ends before it.
    painter.FlushBuffer(false);
    EXPECT_FALSE(painter.IsBuffering());
    EXPECT_EQ(Picture(*window),
              Rows({"##########", "###rrrr###", "...rrrr...", "...rrr....", "..........", ".........."}));
    EXPECT_EQ(painter.GetOriginStackTop(), VPoint());

    const std::string shown = Picture(*window);
    painter.BeginBuffering(frame);
    painter.FillRect(0, 0, 6, 4);
    // Ends without a flush, so what was drawn since is thrown away.
    painter.EndBuffering();
    EXPECT_EQ(Picture(*window), shown);
    EXPECT_EQ(painter.GetOrigin(), VPoint(2, 1));
    painter.SetPixel(0, 4, 0x00FF00);
    EXPECT_EQ(PixelAt(*window, 2, 5), 0x00FF00u);
}

struct LargePainting : Painting {
    LargePainting() : Painting(40, 30) {}
};

TEST_F(LargePainting, ShowsTheGrowIconWithTheNextFlush) {
    const std::string empty = Picture(*window);
    painter.BeginBuffering(Frame(0, 0, 5, 5));
    painter.DrawGrowIcon();
    EXPECT_EQ(Picture(*window), empty);
    painter.FlushBuffer(true);
    const std::string shown = Picture(*window);
    EXPECT_NE(shown, empty);
    // A row takes 41 characters with its line end, so nothing may be drawn above row 15. The icon
    // thus lies far outside the buffered frame and is still shown by its flush.
    EXPECT_GE(shown.find_first_not_of(".\n"), 41u * 15); // in the corner
    painter.EndBuffering();
    painter.EraseRect(0, 0, 40, 30);
    painter.DrawGrowIcon();
    EXPECT_EQ(Picture(*window), shown);
}

TEST_F(Painting, ScrollsOverTheOldAndTheNewPlace) {
    painter.SetFillColorDirect(0x0000FF);
    painter.FillRect(2, 3, 4, 1);
    painter.SetBackColorDirect(0x00FF00);
    // The six columns from 1 and the two rows from 3 move to column 2 and row 1. Both places
    // together span columns 1 to 7 and rows 1 to 4, and what the moved pixels don't cover there
    // gets the back colour.
    painter.ScrollRect({1, 3, 6, 2}, 1, -2);
    EXPECT_EQ(Picture(*window),
              Rows({"..........", ".g.rrrr...", ".g........", ".ggggggg..", ".ggggggg..", ".........."}));
}

TEST(Painter, PlacesPicturesInTheirBoxes) {
    VPainter painter;
    painter.PushOrigin(100, 200);
    // Mode 1 keeps the size, 2 centres, 4 fits the picture into the box, 5 stretches it and 6 fits
    // and centres. Centring is rounded down before scaling: (41 - 100) / 2 gives -30, doubled -60,
    // so the picture begins at 110 - 60 = 50. The origin itself isn't scaled.
    const struct {
        VRect box;
        int32_t width, height, mode;
        double scale;
        platform::Rect picture;
    } cases[] = {
        {{10, 20, 40, 40}, 100, 50, 1, 1, {110, 220, 210, 270}},
        {{10, 20, 40, 40}, 100, 50, 2, 1, {80, 215, 180, 265}},
        {{10, 20, 41, 40}, 100, 50, 2, 2, {50, 210, 250, 310}},
        {{10, 20, 40, 40}, 100, 50, 4, 1, {110, 220, 150, 240}},
        {{10, 20, 40, 40}, 100, 50, 6, 1, {110, 230, 150, 250}},
        {{10, 20, 40, 40}, 50, 100, 6, 2, {130, 220, 170, 300}},
        {{10, 20, 40, 40}, 100, 50, 5, 1.5, {110, 220, 170, 280}},
        {{10, 20, 40, 40}, 0, 0, 4, 1, {110, 220, 150, 260}}, // it can't say its size
    };
    for (const auto& each : cases) {
        const auto rects = painter.ComputePictureRects(each.box, each.width, each.height, each.mode, each.scale);
        EXPECT_EQ(rects.picture, each.picture) << each.mode << ' ' << each.scale;
        EXPECT_EQ(rects.frame.left, 110);
        EXPECT_EQ(rects.frame.Width(), int32_t(each.box.width * each.scale));
    }
}

TEST(Painter, DrawsNothingWithoutAPort) {
    VScreenPainter painter(nullptr);
    painter.BeginBuffering(Frame(0, 0, 5, 5));
    EXPECT_FALSE(painter.IsBuffering());
    painter.PushClip(true);
    painter.SetClipRect({0, 0, 5, 5}, true);
    // The clip is kept even without a port. The calls after this have nothing to show and must
    // simply return.
    EXPECT_FALSE(painter.IsRectObjectVisible({6, 6, 1, 1}));
    painter.FillAndFrameRect(VRect(0, 0, 5, 5));
    painter.FillRectChecked({0, 0, 5, 5});
    painter.ScrollRect({0, 0, 5, 5}, 1, 1);
    painter.DrawGrowIcon();
    painter.FlushBuffer(false);
    painter.PopClip();

    VOffscreenPainter tooLarge(100000, 100000);
    EXPECT_FALSE(tooLarge.HasPort());
    tooLarge.FillRect(0, 0, 5, 5);
    // The port is made 8 by 1, while the painter goes on reporting the width of 5 that was asked
    // for.
    VOffscreenPainter small(5, 0);
    EXPECT_EQ(small.GetPort().Bounds(), (platform::Rect{0, 0, 8, 1}));
    EXPECT_EQ(small.GetOffscreenWidth(), 5);
}

TEST_F(Painting, StartsAnewOnEachPort) {
    painter.PushOrigin(3, 3);
    painter.SetFillColorDirect(0x0000FF);
    painter.SetDrawingMode(2);
    painter.SetLook(2);
    EXPECT_EQ(painter.GetLook(), 3);
    painter.SetLook(-2);
    EXPECT_EQ(painter.GetLook(), 3);
    painter.BeginBuffering(Frame(0, 0, 5, 5));
    const auto page = platform::NewImagePort(2, 1);
    // A new port resets the origin, the colour, the mode and the buffering, or the pixel wouldn't
    // be black in the corner. Only the look is carried over.
    painter.AttachPort(page.get());
    painter.FillRect(0, 0, 1, 1);
    EXPECT_EQ(Picture(*page), "#.\n");
    EXPECT_EQ(painter.GetLook(), 3);
}
