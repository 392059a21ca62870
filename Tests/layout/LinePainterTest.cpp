/*
 * Paints laid-out text into an offscreen image and reads pixels back to check where ink and
 * colours fall. Draw lays out a styled text, makes an image as large as the layout times the zoom
 * and hands the lines to the painter from top to bottom. Tests then take the bounds of the ink or
 * count pixels of a colour in a row. What a test puts into style and params stays for its later
 * calls of Draw, and lines always describes the text drawn last.
 */
#include "layout/xVergoLinePainter.h"

#include "graphics/VPainter.h"
#include "graphics/VPicture.h"
#include "layout/LineFixture.h"
#include "support/Pixels.h"
#include "text/xVergoTextPictures.h"

using namespace oldpack;

struct LinePainter : LineFixture {
    // The text area begins at the left edge of the image.
    std::unique_ptr<VOffscreenPainter> Draw(const Styled& inText) {
        // Has to come first, as the height of the image is taken from the lines of this text.
        SetText(inText);
        auto painter = std::make_unique<VOffscreenPainter>(int32_t(settings.GetTextWidth() * style.zoom),
                                                           int32_t(lines.GetTotalHeight() * style.zoom));
        xVergoLinePainter drawer(*painter, settings, style);
        // The place of a line carries sums over the lines before it: the units and characters tell
        // where its text begins, the height how far down it goes. Only the height is zoomed here,
        // for the painter is given style and zooms the rest itself.
        for (auto line = lines.GetLine(0); line; lines.GetList().Next(line))
            drawer.DrawLine(engine, {*line, line.before.units, line.before.characters}, {}, 0,
                            line.before.height * style.zoom);
        return painter;
    }

    // How many pixels of a row have a colour, from one place to another.
    static int32_t Count(VPainter& inPainter, platform::Color inColor, int32_t inY, int32_t inLeft, int32_t inRight) {
        // A comparison adds 1 or 0, and the pixel at inRight is no longer counted.
        int32_t count = 0;
        for (int32_t x = inLeft; x < inRight; x++) count += PixelAt(inPainter.GetPort(), x, inY) == inColor;
        return count;
    }

    xVergoLineStyle style;
};

TEST_F(LinePainter, DrawsTextWhereItIsMeasured) {
    for (const double zoom : {1.0, 2.5}) {
        style.zoom = zoom;
        // The text ends at the right edge of a width of 400, so at a zoom of 2.5 its ink should
        // end near 1000 and begin as far before that as the letters measure, times 2.5.
        const auto painter = Draw(Styled().Set(PROP_ALIGNMENT, 2).Set(PROP_SIZE, 30).Text(u"HIH"));
        const platform::Rect ink = InkOf(painter->GetPort());
        EXPECT_NEAR(ink.left, (400 - Width(u"HIH", 30)) * zoom, 2 * zoom);
        EXPECT_NEAR(ink.right, 400 * zoom, 2 * zoom);
        // None of these letters goes below the baseline, so the ink ends where the ascent of the
        // line does.
        EXPECT_NEAR(ink.bottom, lines.GetLine(0)->ascent * zoom, 1.5);
    }
}

TEST_F(LinePainter, UnderlinesText) {
    // Where the space begins, where the second word begins and where it ends, in whole pixels.
    const auto space = int32_t(Width(u"aa")), next = int32_t(Width(u"aa ")), end = int32_t(Width(u"aa aa"));
    const struct {
        int32_t style, rows;
        bool inSpace;
    } cases[] = {{0, 0, false}, {1, 1, true}, {2, 1, false}, {3, 2, true}};
    // Style 1 gives one row through words and space, 2 leaves the space out and 3 gives two rows
    // through all.
    for (const auto& [underline, rows, inSpace] : cases) {
        const auto painter =
            Draw(Styled().Set(PROP_UNDERLINE_COLOR, 0x0000FF).Set(PROP_UNDERLINE, underline).Text(u"aa aa"));
        int32_t found = 0;
        for (int32_t y = 0; y < lines.GetTotalHeight(); y++) {
            // Rows without the colour are passed over, so for style 0 nothing in the loop is
            // checked and the count behind it decides.
            if (!Count(*painter, 0x0000FF, y, 0, 400)) continue;
            found++;
            EXPECT_EQ(Count(*painter, 0x0000FF, y, 0, space), space) << underline;
            EXPECT_EQ(Count(*painter, 0x0000FF, y, space, next), inSpace ? next - space : 0) << underline;
            EXPECT_EQ(Count(*painter, 0x0000FF, y, next, 400), end - next) << underline;
        }
        EXPECT_EQ(found, rows) << underline;
    }
}

// As high in its letters whatever else the line holds.
TEST_F(LinePainter, StrikesTextThroughItsMiddle) {
    // Finds the topmost row of the strike within the first 20 pixels, which belong to the struck
    // letters. The height is taken from the baseline, because a tall neighbour raises the ascent
    // and moves all rows down.
    const auto findHeight = [&](int32_t vertical, const Styled& neighbour) { // above the baseline
        const auto painter = Draw(Styled()
                                      .Set(PROP_STRIKE_COLOR, 0x0000FF)
                                      .Set(PROP_STRIKE, 1)
                                      .Set(PROP_VERTICAL, vertical)
                                      .Text(u"mmm")
                                      .Set(PROP_STRIKE, 0)
                                      .Set(PROP_VERTICAL, 0)
                                      .Text(neighbour));
        // If there is no strike, y ends at the total height and the result is not above zero,
        // which no case expects.
        int32_t y = 0;
        while (y < lines.GetTotalHeight() && !Count(*painter, 0x0000FF, y, 0, 20)) y++;
        return lines.GetLine(0)->ascent - y;
    };
    const Styled tall = Styled().Set(PROP_SIZE, 60).Text(u"H");
    EXPECT_EQ(findHeight(0, Styled(u"m")), 4);
    // The larger H gives the line more ascent, yet the strike stays 4 pixels above the baseline.
    EXPECT_EQ(findHeight(0, tall), 4);
    EXPECT_EQ(findHeight(1, tall), 5);
}

TEST_F(LinePainter, FramesParagraphs) {
    // There are only properties and no letters: even an empty paragraph has a line to be framed
    // and filled.
    const auto painter = Draw(Styled()
                                  .Set(PROP_BORDER_COLOR, 0xFF0000)
                                  .Set(PROP_BORDER_STYLE, 6)
                                  .Set(PROP_BORDER_LEFT, 1)
                                  .Set(PROP_BORDER_RIGHT, 1)
                                  .Set(PROP_BORDER_TOP, 1)
                                  .Set(PROP_BORDER_BOTTOM, 1)
                                  .Set(PROP_PARA_BACK_COLOR, 0x00FF00)
                                  .Set(PROP_SIZE, 1));
    const platform::Port& port = painter->GetPort();
    const int32_t bottom = lines.GetTotalHeight() - 1;
    EXPECT_EQ(Picture(port).substr(0, 6), "bbbbbb");
    // Steps inwards on the diagonal of each corner: pixels 0 and 2 are the red lines, 1 is the gap
    // and 3 the inside, both in the green of the paragraph.
    for (int32_t i = 0; i < 4; i++) // each corner alike, from the outside in: two lines with a gap
        for (const auto& [x, y] : {std::pair(i, i), {399 - i, i}, {i, bottom - i}, {399 - i, bottom - i}})
            EXPECT_EQ(PixelAt(port, x, y), i == 0 || i == 2 ? 0xFF0000u : 0x00FF00u) << x << ' ' << y;
}

TEST_F(LinePainter, ALinkHasALookOfItsOwn) {
    params.linkColor1 = 0x0000FF;
    const auto painter =
        Draw(Styled().Set(PROP_SIZE, 60).Set(PROP_HIGHLIGHT, 1).Text(u"I").Set(PROP_HIGHLIGHT, 0).Text(u"I"));
    // A row 20 pixels above the baseline cuts through the stems of both letters; second is where
    // the plain one begins.
    const int32_t middle = lines.GetLine(0)->ascent - 20, second = int32_t(Width(u"I", 60));
    EXPECT_GT(Count(*painter, 0x0000FF, middle, 0, second), 3);
    EXPECT_GT(Count(*painter, 0, middle, second, 400), 3);
}

TEST_F(LinePainter, AnImageOfTheSelectionHasNothingElse) {
    style.selectionImage = true;
    style.selectionStart = 1;
    style.selectionEnd = 2;
    // Only the middle H is selected. The paragraph's black background would count as ink over the
    // whole width if it were drawn, so the bounds would show it.
    const auto painter = Draw(Styled().Set(PROP_SIZE, 40).Set(PROP_PARA_BACK_COLOR, 0).Text(u"HHH"));
    const platform::Rect ink = InkOf(painter->GetPort());
    EXPECT_NEAR(ink.left, Width(u"H", 40), 2);
    EXPECT_NEAR(ink.right, Width(u"HH", 40), 2);
}

TEST_F(LinePainter, DrawsPictures) {
    VPictureRecorder recorder(0, 0, 40, 20);
    recorder.SetFillColorDirect(0x0000FF);
    recorder.FillRect(0, 0, 40, 20);
    // The recorded picture becomes text, so it is laid out and selected like a character.
    const Styled text(StoreTextPicture(*recorder.GetPictData()));
    EXPECT_EQ(InkOf(Draw(text)->GetPort()), (platform::Rect{0, 0, 40, 20}));
    EXPECT_GT(engine.GetPictureCacheSize(), 0);

    // Now the selection holds the picture and the letter behind it.
    style.selectionEnd = 2; // with a letter: it shows half its colour
    const auto among = Draw(Styled(text).Text(u"a"));
    const platform::Color tinted = PixelAt(among->GetPort(), 5, 10);
    EXPECT_NE(tinted, 0x0000FFu);
    EXPECT_EQ(Count(*among, tinted, 10, 0, 40), 40);
    // Just right of the picture, at its top, the bare colour of the selection shows. The blue of
    // the tinted picture lies halfway: with 0x81 in the selection it would be (255 + 129) / 2 =
    // 192.
    EXPECT_NEAR(int32_t(tinted & 0xFF), (0xFF + int32_t(PixelAt(among->GetPort(), 41, 0) & 0xFF)) / 2, 2);

    VRect selected;
    // With the picture alone selected, the painter reports its box in zoomed pixels: 40 by 20 at
    // zoom 2 is 80 by 40.
    style.pictureSelected = [&](const VRect& inBox) { selected = inBox; };
    style.selectionEnd = 1;
    style.zoom = 2;
    params.picturesShown = false; // a crossed frame in its place
    const auto painter = Draw(text);
    EXPECT_EQ(selected, VRect(0, 0, 80, 40));
    // Six of the 80 pixels in this row are not white: there the sides of the frame and the two
    // lines of the cross pass through.
    EXPECT_EQ(Count(*painter, 0xFFFFFF, 10, 0, 80), 74);
}
