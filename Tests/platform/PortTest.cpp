/*
 * Draws on small image ports and compares the pixels with expected ones, usually written as rows
 * of text in which '#' is black, '.' white, 'r' red and 'b' blue. A default ink paints black, and
 * a new port starts out white. Colours keep red in their lowest byte, so 0x0000FF is red and
 * 0xFF0000 blue. Rectangles leave out their right and bottom edges. The tables of cases take a
 * fresh port for each entry, so no case sees what another has painted.
 */
#include "Platform/drawing/Port.h"
#include "support/Pixels.h"

#include <gtest/gtest.h>

using namespace platform;

// The pen's upper left corner follows the line. From (1, 1) to (3, 1) a pen of 3 covers columns 1
// to 3 + 2 = 5 and rows 1 to 3. A width of 1.5 covers two pixels, and a width of 0 draws nothing.
// Ends far outside the port must neither overflow nor shift the visible part.
TEST(ImagePort, DrawsLinesWithASquarePenBelowAndToTheRight) {
    const struct {
        Point from, to;
        double pen;
        std::string picture;
    } cases[] = {
        {{1, 1}, {5, 1}, 1, Rows({".......", ".#####.", ".......", ".......", "......."})},
        {{1, 1}, {3, 1}, 3, Rows({".......", ".#####.", ".#####.", ".#####.", "......."})},
        {{5, 0}, {5, 3}, 1.5, Rows({".....##", ".....##", ".....##", ".....##", ".....##"})},
        {{0, 0}, {4, 4}, 1, Rows({"#......", ".#.....", "..#....", "...#...", "....#.."})},
        {{4, 0}, {0, 2}, 1, Rows({"....#..", "..##...", "##.....", ".......", "......."})},
        {{3, 0}, {1, 3}, 2, Rows({"...##..", "..###..", "..##...", ".###...", ".##...."})},
        {{3, 1}, {3, 1}, 2, Rows({".......", "...##..", "...##..", ".......", "......."})},
        {{-2000000, 2}, {2000000, 2}, 1, Rows({".......", ".......", "#######", ".......", "......."})},
        {{1, 1}, {5, 1}, 0, Rows({".......", ".......", ".......", ".......", "......."})},
    };
    for (const auto& line : cases) {
        SCOPED_TRACE(line.picture);
        const auto port = NewImagePort(7, 5), reversed = NewImagePort(7, 5);
        port->DrawLine(line.from, line.to, line.pen, {});
        EXPECT_EQ(Picture(*port), line.picture);
        // Drawn backwards, a line has to cover the same pixels, also where a slanted one must
        // choose between two neighbours.
        reversed->DrawLine(line.to, line.from, line.pen, {});
        EXPECT_EQ(Picture(*reversed), line.picture);
    }
}

TEST(ImagePort, AlignsPatternsToThePortWhateverTheTransfer) {
    // The highest bit is the leftmost pixel. Row 1 of the port takes 0x55, whose bit for column 1
    // is set, so a copy starts with red there; row 2 takes 0xAA and starts with blue.
    constexpr Pattern checks = {0xAA, 0x55, 0xAA, 0x55, 0xAA, 0x55, 0xAA, 0x55};
    const struct {
        Transfer transfer;
        std::string picture; // of a red rectangle, its background blue, over a black and a white half
    } cases[] = {
        {Transfer::kCopy, Rows({"###...", "#rbrb.", "#brbr.", "###..."})},
        {Transfer::kOr, Rows({"###...", "#r#r..", "##r.r.", "###..."})},
        {Transfer::kXor, Rows({"###...", "#.##..", "##..#.", "###..."})},
        {Transfer::kClear, Rows({"###...", "#b#b..", "##b.b.", "###..."})},
        {Transfer::kNotCopy, Rows({"###...", "#brbr.", "#rbrb.", "###..."})},
        {Transfer::kNotOr, Rows({"###...", "##r.r.", "#r#r..", "###..."})},
    };
    for (const auto& each : cases) {
        const auto port = NewImagePort(6, 4);
        // Black on the left and white on the right show which transfers leave pixels alone. In row
        // 1 kOr paints red in columns 1 and 3 and keeps the black of column 2 and the white of
        // column 4, while kXor inverts columns 1 and 3 whatever the ink's colours are.
        port->FillRect({0, 0, 3, 4}, {});
        port->FillRect({1, 1, 5, 3}, {0x0000FF, 0xFF0000, checks, each.transfer});
        EXPECT_EQ(Picture(*port), each.picture) << int(each.transfer);
    }
}

TEST(ImagePort, RestoresEveryPixelThatIsInvertedTwice) {
    const auto port = NewImagePort(256, 3);
    // Each column has a colour of its own. Red rises, green falls and blue goes up in steps of 7,
    // which is odd, so all 256 values turn up in each of the three channels.
    for (int32_t x = 0; x < 256; x++)
        port->FillRect({x, 0, x + 1, 3}, {Color(x | (255 - x) << 8 | (x * 7 & 0xFF) << 16)});
    const auto before = NewImagePort(256, 3);
    before->CopyImage(port->Image(), port->Bounds(), port->Bounds(), {});
    const Ink ink{.fore = 0x123456, .transfer = Transfer::kXor};
    port->FillRect({0, 0, 256, 1}, ink);
    // The ink's fore colour must not matter: a pixel differs from its old self in all 24 bits.
    for (int32_t x = 0; x < 256; x++) ASSERT_EQ(PixelAt(*port, x, 0) ^ PixelAt(*before, x, 0), 0xFFFFFFu) << x;
    port->FillRect({0, 0, 256, 1}, ink);
    // The shapes overlap, and each is drawn once per round. A pixel comes back only if a shape
    // inverts exactly the same pixels in both rounds, and inverts them fully, with no softened
    // edges.
    for (int i = 0; i < 2; i++) {
        port->DrawLine({0, 1}, {255, 2}, 2, ink);
        port->FillArc({0, 0, 200, 3}, 0, 360, ink);
        port->FrameRegion(Region({3, 0, 90, 3}), 1, ink);
    }
    for (int32_t i = 0; i < 256 * 3; i++)
        ASSERT_EQ(PixelAt(*port, i % 256, i / 256), PixelAt(*before, i % 256, i / 256)) << i;
}

TEST(ImagePort, FramesAndFillsShapesWithinTheirBounds) {
    const struct {
        void (*draw)(Port&);
        std::string picture;
    } cases[] = {
        {[](Port& port) {
             port.FrameRect({1, 0, 7, 5}, 1, {});
         },
         Rows({".######.", ".#....#.", ".#....#.", ".#....#.", ".######."})},
        {[](Port& port) {
             // A frame grows inwards. With a pen of 2 the six columns and five rows leave a hole
             // of two columns and one row; the pen of 9 in the next case leaves none.
             port.FrameRect({1, 0, 7, 5}, 2, {});
         },
         Rows({".######.", ".######.", ".##..##.", ".######.", ".######."})},
        {[](Port& port) {
             port.FrameRect({1, 0, 7, 5}, 9, {});
         },
         Rows({".######.", ".######.", ".######.", ".######.", ".######."})},
        {[](Port& port) {
             port.FillRoundRect({0, 0, 8, 5}, 4, 4, {});
         },
         Rows({".######.", "########", "########", "########", ".######."})},
        {[](Port& port) {
             port.FillArc({0, 0, 8, 5}, 0, 90, {});
         },
         Rows({"....##..", "....####", "........", "........", "........"})},
        {[](Port& port) {
             // A pixel is filled when its centre lies inside. The slanted edge is at x = 8 - 2y,
             // so row 0, with its centre at y = 0.5, reaches x = 7 and gets seven pixels; the rows
             // below get five, three and one.
             port.FillPolygon(std::array<Point, 3>{{{0, 0}, {8, 0}, {0, 4}}}, {});
         },
         Rows({"#######.", "#####...", "###.....", "#.......", "........"})},
        {[](Port& port) {
             // The last point isn't joined to the first, so three points give two lines. The pen
             // again hangs below and to the right.
             port.FramePolygon(std::array<Point, 3>{{{1, 3}, {1, 0}, {6, 0}}}, 1, {});
         },
         Rows({".######.", ".#......", ".#......", ".#......", "........"})},
        {[](Port& port) {
             Region corner({0, 0, 8, 5});
             // With the upper right cut away, the border has to follow the inner corner as well.
             // Pixel (3, 2) belongs to it though it touches the outside only diagonally, at (4,
             // 1).
             corner.Subtract(Region({4, 0, 8, 2}));
             port.FrameRegion(corner, 1, {});
         },
         Rows({"####....", "#..#....", "#..#####", "#......#", "########"})},
    };
    for (const auto& shape : cases) {
        const auto port = NewImagePort(8, 5);
        shape.draw(*port);
        EXPECT_EQ(Picture(*port), shape.picture);
    }
}

TEST(ImagePort, DrawsAndScrollsWithinItsClip) {
    const auto port = NewImagePort(6, 4);
    Region corner({0, 0, 6, 4});
    corner.Subtract(Region({3, 0, 6, 2}));
    port->SetClip(corner);
    port->FillRect({-5, -5, 50, 50}, {0x0000FF});
    EXPECT_EQ(Picture(*port), Rows({"rrr...", "rrr...", "rrrrrr", "rrrrrr"}));

    port->FillRect({0, 2, 6, 3}, {});
    // Pixels move one to the right and one up. The black row 2 arrives in row 1 behind a blue
    // pixel, and row 3, which nothing moves into, turns blue throughout. The notch outside the
    // clip stays white.
    port->Scroll({0, 0, 6, 4}, 1, -1, 0xFF0000);
    EXPECT_EQ(Picture(*port), Rows({"brr...", "b##...", "brrrrr", "bbbbbb"}));
}

TEST(ImagePort, CombinesCopiedPixels) {
    const auto source = NewImagePort(4, 2);
    source->FillRect({1, 0, 3, 2}, {});
    source->FillRect({3, 0, 4, 1}, {0x0000FF});
    const struct {
        Transfer transfer;
        std::string picture; // over an upper half in black and a lower one in white
    } cases[] = {
        {Transfer::kCopy, Rows({"####", ".##r", ".##.", "...."})},
        {Transfer::kOr, Rows({"####", "####", ".##.", "...."})},
        {Transfer::kXor, Rows({"####", "#..?", ".##.", "...."})},
        {Transfer::kClear, Rows({"####", "#..?", "....", "...."})},
        {Transfer::kNotCopy, Rows({"####", "#..?", "#..#", "...."})},
        {Transfer::kTransparent, Rows({"####", "###r", ".##.", "...."})},
    };
    for (const auto& each : cases) {
        const auto port = NewImagePort(4, 4);
        port->FillRect({0, 0, 4, 2}, {});
        // The source rows are ".##r" and ".##."; the first lands on black, the second on white.
        // Under kXor black source pixels invert and white ones change nothing. Red gives a colour
        // without a letter there, hence the '?'. kTransparent skips white pixels only.
        port->CopyImage(source->Image(), {0, 0, 4, 2}, {0, 1, 4, 3}, {.transfer = each.transfer});
        EXPECT_EQ(Picture(*port), each.picture) << int(each.transfer);
    }

    const auto port = NewImagePort(8, 4);
    Region mask({0, 0, 8, 4});
    mask.Subtract(Region({0, 0, 3, 1}));
    // Everything doubles in size, so source columns 1 and 2, both black, fill columns 0 to 3.
    // Column 4 lies outside the source and would fill columns 6 and 7, which therefore keep their
    // white.
    port->CopyImage(source->Image(), {1, 0, 5, 4}, {0, 0, 8, 8}, {.transfer = Transfer::kBlend, .mask = &mask});
    EXPECT_EQ(PixelAt(*port, 0, 0), 0xFFFFFFu); // masked
    EXPECT_EQ(PixelAt(*port, 0, 2), 0x7F7F7Fu); // half black
    EXPECT_EQ(PixelAt(*port, 6, 0), 0xFFFFFFu); // beyond the source

    port->CopyImage(port->Image(), {0, 0, 7, 4}, {1, 0, 8, 4}, {}); // onto itself
    EXPECT_EQ(PixelAt(*port, 1, 2), 0x7F7F7Fu);
}

TEST(Ports, ExistOnlyWhereMemoryDoes) {
    // Ten thousand million pixels are refused with a null pointer, as is a negative width. A
    // measuring port takes drawing calls but has no image to show for them.
    EXPECT_EQ(NewImagePort(100000, 100000), nullptr);
    EXPECT_EQ(NewImagePort(-1, 5), nullptr);
    const auto port = NewMeasuringPort();
    port->FillRect({0, 0, 5, 5}, {});
    EXPECT_EQ(port->Image(), nullptr);
}
