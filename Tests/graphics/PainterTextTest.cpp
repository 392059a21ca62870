/*
 * Draws text into an offscreen image and judges it by measured widths, by where the pen ends and
 * by the bounds of the inked pixels. Each test gets a fixture of its own, so a font, an angle or a
 * pen position set in one can't reach the next. The tests of boxes go through InkOfBox, and their
 * tolerances of a few pixels leave room for the blank margins around the glyphs.
 */
#include "graphics/VPainter.h"

#include "support/Pixels.h"

#include <gtest/gtest.h>

namespace oldpack {

// A painter on an image, with a font that every test machine has.
class PainterTextTest : public testing::Test {
protected:
    PainterTextTest() {
        fPainter.SetFontName(VStr<80>("DejaVu Sans"));
        fPainter.SetFontSize(10);
    }

    double PenX() const {
        double x, y;
        fPainter.GetPenPosition(x, y);
        return x;
    }

    // Erases the whole image first, so the ink found is that of this call alone. The erased area
    // has to match the painter's size below.
    platform::Rect InkOfBox(std::u16string_view inText, int32_t inHorizontal, int32_t inVertical, const VShape& inBox,
                            bool inOneLine) {
        fPainter.EraseRect(0, 0, 300, 200);
        fPainter.DrawTextInRect(VText(inText), inHorizontal, inVertical, inBox, inOneLine);
        return InkOf(fPainter.GetPort());
    }

    VOffscreenPainter fPainter{300, 200};
};

TEST_F(PainterTextTest, RunsMoveThePenByTheirWidth) {
    struct Case {
        std::u16string_view text;
        double scale;
    };
    for (const auto& [text, scale] :
         std::initializer_list<Case>{{u"AVATAR", 1}, {u"AVATAR", 1.5}, {u"שלום", 1}, {u"a😀", 3}, {u"", 1}}) {
        fPainter.MoveTo(10, 20);
        fPainter.DrawTextRun(text, scale);
        // The pen starts at 10, so its new x less 10 is the width of the run, scale included.
        EXPECT_DOUBLE_EQ(PenX(), 10 + fPainter.MeasureTextRun(text, scale));
        EXPECT_DOUBLE_EQ(fPainter.MeasureTextRun(text, scale), fPainter.MeasureTextRun(text) * scale);
    }
}

TEST_F(PainterTextTest, TurnedRunsLeaveThePen) {
    fPainter.SetTextAngle(90);
    fPainter.MoveTo(50, 100);
    fPainter.DrawTextRun(u"HHHH");
    EXPECT_EQ(PenX(), 50);
    EXPECT_GT(InkOf(fPainter.GetPort()).Height(), InkOf(fPainter.GetPort()).Width());
    // The letters stand on the vertical line at x 50 with their tops to the left, so the ink may
    // pass that line by one pixel at most.
    EXPECT_LE(InkOf(fPainter.GetPort()).right, 51);
}

TEST_F(PainterTextTest, StringsOfEveryKindMeasureAlike) {
    const double width = fPainter.MeasureTextRun(u"Größe");
    EXPECT_EQ(fPainter.GetStringWidth(VText(u"Größe")), width);
    EXPECT_EQ(fPainter.GetStringWidth(VMacText(VText(u"Größe"))), width);
    EXPECT_EQ(fPainter.GetStringWidth(VAnsiText(VText(u"Größe"))), width);
    EXPECT_EQ(fPainter.GetStringWidth(VText()), 0);
    EXPECT_NEAR(fPainter.MeasureCharPositions(u"Größe").back(), width, 0.001);
}

TEST_F(PainterTextTest, FontsComeBackWithAllTheirSettings) {
    fPainter.SetFontBold(true);
    const platform::Font& bold = fPainter.GetFont();
    fPainter.PushFont();
    fPainter.SetFontName(VStr<80>("Nobody Has This"));
    fPainter.SetFontSize(30);
    fPainter.SetFontBold(false);
    EXPECT_NE(&fPainter.GetFont(), &bold);
    fPainter.PopFont();
    // Compares addresses: the very font object from before the push has to come back, not one with
    // equal settings.
    EXPECT_EQ(&fPainter.GetFont(), &bold);
}

TEST_F(PainterTextTest, BoxesAlignTheirText) {
    const VShape box(20, 20, 200, 100);
    for (bool oneLine : {false, true}) {
        const platform::Rect topLeft = InkOfBox(u"Hx", 0, 0, box, oneLine),
                             centre = InkOfBox(u"Hx", 1, 1, box, oneLine),
                             bottomRight = InkOfBox(u"Hx", 2, 2, box, oneLine);
        EXPECT_NEAR(topLeft.left, 20, 2);
        EXPECT_NEAR(topLeft.top, 20, 4);
        // Left plus right is twice the centre: the box runs from 20 to 220, so its centre is 120.
        // Vertically it runs from 20 to 120, with the centre at 70.
        EXPECT_NEAR(centre.left + centre.right, 2 * 120, 3);
        EXPECT_NEAR(centre.top + centre.bottom, 2 * 70, 5);
        EXPECT_NEAR(bottomRight.right, 220, 2);
        EXPECT_NEAR(bottomRight.bottom, 120, 5);
        EXPECT_EQ(InkOfBox(u"Hx", 3, 3, box, oneLine), centre);
    }
    EXPECT_TRUE(InkOfBox(u"Hx", 0, 0, {20, 20, 0, 50}, false).IsEmpty());
}

TEST_F(PainterTextTest, BoxesWrapTheirText) {
    const int32_t line = fPainter.GetFontLineHeight();
    const auto lines = [&](std::u16string_view inText, int32_t inHeight) {
        const platform::Rect ink = InkOfBox(inText, 0, 0, {10, 10, 60, inHeight}, false);
        EXPECT_LE(ink.right, 70);
        // Rounds up, because the last line's ink is lower than a full line. With lines of 12 and
        // ink 20 high, (20 + 11) / 12 gives 2.
        return (ink.Height() + line - 1) / line;
    };
    EXPECT_EQ(lines(u"HHHH HHHH HHHH", 150), 3);
    EXPECT_EQ(lines(u"HHHH HHHH HHHH", 2 * line), 1); // has to be higher than two lines for a second one
    // A word without spaces is broken inside when it is wider than the box.
    EXPECT_EQ(lines(u"HHHHHHHHHHHHHHHH", 150), 3);
    EXPECT_EQ(lines(u"H\rH", 150), 2);
    // Six words need a line each, as above, but only three lines are drawn at this height.
    EXPECT_EQ(lines(u"HHHH HHHH HHHH HHHH HHHH HHHH", 3 * line), 3);
}

TEST_F(PainterTextTest, LinesAreCutToFit) {
    for (std::u16string_view text : {u"HHHHHHHHHHHHHHHHHHHH", u"אבגדהוזחטיאבגדהוזחטי"}) {
        const platform::Rect ink = InkOfBox(text, 0, 0, {10, 10, 60, 20}, true);
        EXPECT_LE(ink.right, 70);
        // The cut has to leave the box nearly full: the ink ends after 55, while the box ends at
        // 70.
        EXPECT_GT(ink.right, 55);
    }
}

} // namespace oldpack
