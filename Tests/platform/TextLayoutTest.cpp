/*
 * Shapes texts into glyph runs and checks their carets, widths and fonts, and finally what is
 * drawn. Shaped makes the run, with Sans as its usual font. The first tests ask the run for
 * numbers; the drawing tests put it on an image port and look at the pixels, or send it through
 * PrintedText to a PDF file. Reading that file back needs the commands pdftotext and pdfimages,
 * and many expectations hold only if the named font families are there.
 */
#include "Platform/text/TextLayout.h"
#include "Platform/text/FontFaces.h"
#include "Platform/text/Fonts.h"
#include "Platform/text/Shaping.h"
#include "Platform/text/Unicode.h"

#include "support/Folders.h"
#include "support/Pixels.h"
#include "support/RunCommand.h"

#include <cairo-pdf.h>
#include <cairo.h>
#include <gtest/gtest.h>

namespace platform {

static const Font& Sans(double inSize = 20, uint8_t inStyle = 0) {
    return Font::Get(FontNumber(u"DejaVu Sans"), inSize, inStyle);
}

static GlyphRun Shaped(std::u16string_view inText, const Font& inFont = Sans()) {
    GlyphRun run;
    run.Shape(inText, inFont);
    return run;
}

struct CaretCase {
    const char* name;
    std::u16string_view text;
    std::vector<size_t> places;
    bool rightToLeft = false;
};

class CaretTest : public testing::TestWithParam<CaretCase> {};

TEST_P(CaretTest, StandsOnlyBetweenWhatIsOneCharacterToTheReader) {
    const CaretCase& wanted = GetParam();
    const GlyphRun run = Shaped(wanted.text);
    std::vector<size_t> places;
    // An offset is a place of its own when its x leads back to it. One inside a cluster comes back
    // as another offset and is left out.
    for (size_t i = 0; i <= wanted.text.size(); i++)
        if (run.OffsetAt(run.CaretAt(i)) == i) places.push_back(i);
    EXPECT_EQ(places, wanted.places);
    EXPECT_EQ(run.IsRightToLeft(), wanted.rightToLeft);
    // Text that runs to the left begins at the right edge of the run, so its offset 0 lies at the
    // full width.
    EXPECT_FLOAT_EQ(run.CaretAt(0), wanted.rightToLeft ? run.Width() : 0);
    EXPECT_FLOAT_EQ(run.CaretAt(wanted.text.size()), wanted.rightToLeft ? 0 : run.Width());
}

// Places skip whatever reads as one: e with its accent has two units and a with two marks three,
// hence {0, 2, 5}. The family is three emoji of two units and two joiners, 8 in all; a flag is two
// letters of two units each, 4. Half a surrogate pair still has a place on either side, and the
// Arabic ligature has one inside. The first two Devanagari syllables have 3 and 4 units, hence 0,
// 3, 7 and 8.
INSTANTIATE_TEST_SUITE_P(
    Texts, CaretTest,
    testing::Values(CaretCase{"Nothing", u"", {0}}, CaretCase{"Ligature", u"fix", {0, 1, 2, 3}},
                    CaretCase{"CombiningMark", u"e\u0301a\u0323\u0302", {0, 2, 5}},
                    CaretCase{"SurrogatePair", u"a😀b", {0, 1, 3, 4}},
                    CaretCase{"Family", u"👩‍👩‍👧x", {0, 8, 9}}, CaretCase{"Flags", u"🇩🇪🇫🇷", {0, 4, 8}},
                    CaretCase{"SkinTone", u"👍🏽", {0, 4}}, CaretCase{"HalfAPair", u"a\xD83D", {0, 1, 2}},
                    CaretCase{"Control", u"a\tb", {0, 1, 3}}, CaretCase{"Hebrew", u"שלום", {0, 1, 2, 3, 4}, true},
                    CaretCase{"ArabicLigature", u"سلام", {0, 1, 2, 3, 4}, true},
                    CaretCase{"Devanagari", u"क्षत्रिय", {0, 3, 7, 8}}),
    [](const auto& inInfo) { return inInfo.param.name; });

TEST(TextLayout, PlacesInALigatureAreEven) {
    const GlyphRun run = Shaped(u"fi", Font::Get(FontNumber(u"DejaVu Serif"), 20, 0));
    // Unless the font makes one glyph of both letters, there is no ligature to divide.
    ASSERT_EQ(run.Glyphs().size(), 1u);
    EXPECT_FLOAT_EQ(run.CaretAt(1), run.Width() / 2);
}

TEST(TextLayout, CaretBetweenDirectionsStaysWithTheDirectionOfTheRun) {
    const GlyphRun run = Shaped(u"ab אב cd");
    // The Hebrew letters are offsets 3 and 4 in a run that goes to the right as a whole. So the
    // caret at 3 stands left of the Hebrew and the one at 5 right of it, although the first letter
    // is drawn at the right; the caret at 4 stands that letter's width before the right edge.
    const double before = MeasureText(u"ab ", Sans()), after = before + MeasureText(u"אב", Sans());
    EXPECT_NEAR(run.CaretAt(3), before, 0.001);
    EXPECT_NEAR(run.CaretAt(5), after, 0.001);
    EXPECT_NEAR(run.CaretAt(4), after - MeasureText(u"א", Sans()), 0.001);
}

TEST(TextLayout, AWidthDoesNotDependOnTheWayTaken) {
    const GlyphRun mixed = Shaped(u"AVATAR office हिन्दी");
    ASSERT_GT(mixed.Parts().size(), 1u);
    EXPECT_FLOAT_EQ(mixed.CaretAt(13), MeasureText(u"AVATAR office", Sans()));
    // Widths grow evenly with the size, so 72 gives 8 times the width of 9; rounding to pixels on
    // the way would show here.
    EXPECT_NEAR(MeasureText(u"AVATAR", Sans(72)), MeasureText(u"AVATAR", Sans(9)) * 8, 1e-9);
    EXPECT_EQ(MeasureText(u"AVATAR", Sans(0)), 0);
}

// Runs are put together from words that were shaped before: it doesn't show.
TEST(TextLayout, WordsStandAsInTextThatIsShapedWhole) {
    // Kerning pairs, letters beside spaces, ligatures and doubled or trailing spaces are where
    // words shaped apart could differ from the whole.
    constexpr std::u16string_view kText =
        u"To A. Vater: AVATAR  \u201CTyre\u201D - office, 1 / 2 fl\u00FCffig (V) Yes Wo  T  ";
    for (const char16_t* family : {u"Liberation Serif", u"Liberation Sans", u"DejaVu Sans", u"DejaVu Serif"}) {
        // The plus signs make numbers of the constants, so that all elements of the list have one
        // type.
        for (const uint8_t style : {0, +kBold, +kItalic, kCondensed | kItalic}) {
            const Font& font = Font::Get(FontNumber(family), 20, style);
            const GlyphRun run = Shaped(kText, font);
            const FontFace& face = font.Face();
            const double scale = 20 / face.unitsPerEm;
            std::vector<Glyph> glyphs;
            std::vector<float> carets(kText.size());
            // The whole text is shaped in one call with the script of "a". The face's stretch goes
            // into the first scale only, so letters get wider or narrower but not taller.
            const double width = ShapeText(face, {kText, 0, kText.size(), ScriptTag(face.ScriptOf('a'))},
                                           scale * face.stretch, scale, glyphs, carets.data());
            EXPECT_NEAR(run.Width(), width, 0.001);
            // The loop indexes both lists, so it can't go on with different counts.
            ASSERT_EQ(run.Glyphs().size(), glyphs.size());
            for (size_t i = 0; i < glyphs.size(); i++) {
                EXPECT_EQ(run.Glyphs()[i].index, glyphs[i].index);
                EXPECT_EQ(run.Glyphs()[i].character, glyphs[i].character);
                EXPECT_NEAR(run.Glyphs()[i].x, glyphs[i].x, 0.001) << i;
            }
            for (size_t i = 0; i < carets.size(); i++) EXPECT_NEAR(run.CaretAt(i), carets[i], 0.001) << i;
        }
    }
}

// Whichever fonts have the mark: one that has the letter, too, draws both.
TEST(TextLayout, AMarkStaysWithItsLetterInAnotherFont) {
    for (const std::u16string_view text : {u"ax\u0300y", u"ax\u20D7y", u"ax\u20D7\u0300y"}) {
        const GlyphRun run = Shaped(text, Font::Get(FontNumber(u"Liberation Mono"), 20, 0));
        for (const GlyphRun::Part& part : run.Parts()) {
            // A part may begin at 0, at the letter x (1) or at y, the last unit. Any other
            // beginning would cut a mark off from its letter.
            EXPECT_TRUE(part.begin <= 1 || part.begin == text.size() - 1) << ToUTF8(text);
            for (const Glyph& glyph : run.Glyphs().subspan(part.firstGlyph, part.endGlyph - part.firstGlyph))
                EXPECT_NE(glyph.index, part.face->missingGlyph) << ToUTF8(text);
        }
    }
}

TEST(TextLayout, AHyphenThatDoesNotBreakIsOne) {
    for (const char16_t* family : {u"Liberation Serif", u"DejaVu Sans"}) {
        const Font& font = Font::Get(FontNumber(family), 20, 0);
        EXPECT_FLOAT_EQ(MeasureText(u"a\u2011b", font), MeasureText(u"a-b", font));
    }
}

TEST(Fonts, SameRequestAnswersTheSameFont) {
    EXPECT_EQ(&Sans(12, kBold), &Sans(12, kBold));
    EXPECT_NE(&Sans(12, kBold), &Sans(12));
}

TEST(Fonts, MissingStylesAreMade) {
    const auto width = [](const char16_t* inFamily, uint8_t inStyle) {
        return MeasureText(u"Hamburg", Font::Get(FontNumber(inFamily), 20, inStyle));
    };
    const int16_t hindi = FontNumber(u"Lohit Devanagari"); // has no bold
    // A bold that is made is wider than the plain face, so the width shows that it was applied.
    EXPECT_GT(MeasureText(u"नमन", Font::Get(hindi, 20, kBold)), MeasureText(u"नमन", Font::Get(hindi, 20, 0)));
    EXPECT_LT(width(u"Liberation Serif", kCondensed), width(u"Liberation Serif", 0));
    EXPECT_GT(width(u"Liberation Serif", kExtended), width(u"Liberation Serif", 0));
    // The two styles cancel out, to exactly the plain width.
    EXPECT_EQ(width(u"Liberation Serif", kExtended | kCondensed), width(u"Liberation Serif", 0));
}

TEST(Fonts, OldFamiliesHaveFittingSubstitutes) {
    const auto isFixed = [](const char16_t* inFamily) {
        const Font& font = Font::Get(FontNumber(inFamily), 20, 0);
        return MeasureText(u"i", font) == MeasureText(u"W", font);
    };
    EXPECT_TRUE(isFixed(u"Monaco"));
    EXPECT_TRUE(isFixed(u"Courier"));
    EXPECT_EQ(Font::Get(FontNumber(u"Arial"), 20, 0).Face().family, "Liberation Sans");
    EXPECT_EQ(Font::Get(FontNumber(u"Arial CE"), 20, 0).Face().family, "Liberation Sans");
    for (const char16_t* name : {u"Times New Roman Cyr", u"Times New Roman CYR"})
        EXPECT_EQ(Font::Get(FontNumber(name), 20, 0).Face().family, "Liberation Serif");
    for (const char16_t* family : {u"Geneva", u"Times", u"New York", u"Nobody Has This"}) EXPECT_FALSE(isFixed(family));
}

TEST(Fonts, SymbolFontsAreReadByCharacterCode) {
    const auto text = [](const char16_t* inFamily, std::u16string_view inText) {
        return std::u16string(Shaped(inText, Font::Get(FontNumber(inFamily), 20, 0)).Text());
    };
    // Codes count alike with and without F000 added: \xF0B7 gives the bullet, and \x00A3 gives ≤.
    EXPECT_EQ(text(u"Symbol", u"abW \xF0B7 \x00A3"), u"αβΩ • ≤");
    EXPECT_EQ(text(u"Zapf Dingbats", u"lnuv4\x00C0"), u"●■◆❖✔➀");
    EXPECT_EQ(text(u"Wingdings", u"\xF0FC\x00FElJ(\x00E0\x0081"), u"✔☑●☺☎→➀");
    EXPECT_EQ(text(u"%Menu", u"\x02\x28\x30"), u"⌘\x28✓");
}

// Draws each text on a line of its own, and answers what a reader of PDF files says.
static std::string PrintedText(const std::vector<std::u16string_view>& inTexts, const std::string& inCommand) {
    const TemporaryFolder folder;
    const std::string path = folder.Path("text.pdf");
    cairo_surface_t* page = cairo_pdf_surface_create(path.c_str(), 600, 800);
    cairo_t* context = cairo_create(page);
    double y = 100;
    // y grows before it is used, so the first baseline is at 150. The scale of 1.5 makes 30 points
    // of the usual 20.
    for (std::u16string_view text : inTexts) DrawRun(context, Shaped(text), 50, y += 50, 1.5);
    cairo_destroy(context);
    // The PDF is complete only when its surface is gone, which must come before the command reads
    // it. The folder lasts until this function returns, after the output has been taken.
    cairo_surface_destroy(page);
    return RunCommand(inCommand + " < '" + path + "'");
}

TEST(TextDrawing, PrintedTextCanBeReadBack) {
    const std::vector<std::u16string_view> texts{u"office waffle", u"שלום עולם",     u"مرحبا بالعالم", u"हिन्दी",
                                                 u"a😀b🎉",          u"a\u0323\u0302", u"b \u0301c"};
    std::u16string printed = ToUTF16(PrintedText(texts, "pdftotext - -"));
    std::erase_if(printed, [](char16_t c) { return c >= 0x202A && c <= 0x202E; }); // marks of direction around lines
    for (std::u16string_view text : texts) EXPECT_NE(printed.find(text), std::u16string::npos) << ToUTF8(text);
}

TEST(TextDrawing, PrintedEmojiAreSharp) {
    const std::string images = PrintedText({u"😀"}, "pdfimages -list -");
    // In the list, the width and the height follow the word "image". If it isn't found the stream
    // is empty and no number is read, so the check fails and shows the output instead of throwing.
    std::istringstream first(images.substr(std::min(images.find("image "), images.size())));
    std::string kind;
    int width = 0, height = 0;
    first >> kind >> width >> height;
    EXPECT_GT(std::min(width, height), 100) << images; // on 30 points
}

// Whatever stands in a text, the rest of the page is printed.
TEST(TextDrawing, CodesThatAreNoCharactersPrintAsOne) {
    // The pair \xD83F\xDFFE is one code, so four units give three replacement characters. The lone
    // half of a pair has a line of its own, and the line after it proves that the page goes on.
    const std::string printed = PrintedText({u"a\xFFFF\xFDD0\xD83F\xDFFEz", u"\xD83D", u"next"}, "pdftotext - -");
    EXPECT_NE(printed.find("a\uFFFD\uFFFD\uFFFDz"), std::string::npos) << printed;
    EXPECT_NE(printed.find("next"), std::string::npos);
}

TEST(TextDrawing, PrintedTextIsAsWideAsMeasured) {
    // Without spaces the letters are reported as one word with one box.
    const std::string boxes = PrintedText({u"AVATARofficeToday"}, "pdftotext -bbox - -");
    const auto number = [&](const char* inName) {
        const size_t place = boxes.find(inName, boxes.find("<word"));
        return place == std::string::npos ? 0 : std::stod(boxes.substr(place + std::string(inName).size()));
    };
    EXPECT_NEAR(number("xMin=\""), 50, 0.01);
    const GlyphRun run = Shaped(u"AVATARofficeToday");
    const double unit = 30 / 1000.0; // a page rounds the widths of glyphs to thousandths of the size
    // Each glyph may be off by a thousandth of 30 points, 0.03, so the allowance grows with their
    // number.
    EXPECT_NEAR(number("xMax=\"") - number("xMin=\""), 1.5 * run.Width(), unit * double(run.Glyphs().size()));
}

TEST(TextDrawing, GlyphsStandWhereTheyWereMeasured) {
    const GlyphRun run = Shaped(u"HxxxxxxxxxH", Sans(10));
    const double bearing = MeasureText(u"H", Sans(10)) * 0.13; // beside each stem
    for (double scale : {1.0, 1.5, 4.0}) {
        const auto port = NewImagePort(500, 100);
        port->DrawGlyphs(run, 20, 80, 0, Transfer::kOr, scale);
        const Rect ink = InkOf(*port);
        EXPECT_NEAR(ink.left, 20 + bearing * scale, 1) << scale;
        EXPECT_NEAR(ink.right, 20 + (run.Width() - bearing) * scale, 1.2) << scale;
        EXPECT_EQ(ink.bottom, 80) << scale;
    }
}

// Even letters on whole pixels: each stem of a row is as dark as the next one's distance tells.
TEST(TextDrawing, LettersStandBetweenPixels) {
    const GlyphRun run = Shaped(u"llllllll", Font::Get(FontNumber(u"Liberation Serif"), 12, 0));
    const auto port = NewImagePort(60, 20);
    port->DrawGlyphs(run, 4, 15, 0, Transfer::kOr);
    // Weighs each column of row 10 by its darkness, so a stem spread over two pixels has its
    // centre between them. If nothing is dark the result is not a number and fails the comparison.
    const auto centre = [&](double from, double to) { // of what is dark
        double sum = 0, weight = 0;
        for (auto x = int32_t(from); x < int32_t(std::ceil(to)); x++) {
            const double dark = 255 - double(PixelAt(*port, x, 10) & 255);
            sum += dark * (x + 0.5);
            weight += dark;
        }
        return sum / weight;
    };
    const double step = run.Width() / 8, first = centre(4, 4 + step);
    // Letters moved to whole pixels could be off by up to half a pixel, more than the 0.3 allowed.
    for (int i = 1; i < 8; i++) EXPECT_NEAR(centre(4 + i * step, 4 + (i + 1) * step), first + i * step, 0.3) << i;
}

TEST(TextDrawing, ACharacterThatNoFontHasLeavesABox) {
    for (const char16_t* family : {u"Liberation Serif", u"Liberation Sans", u"DejaVu Sans", u"Lohit Devanagari"}) {
        const auto port = NewImagePort(60, 60);
        port->DrawGlyphs(Shaped(u"\uE123", Font::Get(FontNumber(family), 40, 0)), 10, 50, 0, Transfer::kOr);
        EXPECT_GT(InkOf(*port).Height(), 15) << ToUTF8(family);
    }
}

TEST(TextDrawing, LettersMayBeLargerThanTheirPort) {
    const auto port = NewImagePort(100, 100);
    const GlyphRun run = Shaped(u"I", Sans(32000));
    // The baseline lies far below the port and the stem is centred on it, so the port shows only
    // the inside of the letter and must be wholly dark.
    port->DrawGlyphs(run, 50 - run.Width() / 2, 10000, 0, Transfer::kOr);
    EXPECT_EQ(InkOf(*port), port->Bounds());
}

TEST(TextDrawing, TurnedTextRunsUpwards) {
    const auto port = NewImagePort(100, 100);
    // Turned by 90 degrees the run starts at y 90 and goes up. The feet of the letters point
    // right, so the baseline becomes the right edge of the ink, at 50.
    port->DrawGlyphs(Shaped(u"HHH"), 50, 90, 0, Transfer::kOr, 1, 90);
    const Rect ink = InkOf(*port);
    EXPECT_NEAR(ink.right, 50, 1);
    EXPECT_GT(ink.Height(), 2 * ink.Width());
    EXPECT_LE(ink.bottom, 90);
}

TEST(TextDrawing, SlantIsMadeForAFaceThatHasNone) {
    const Font& hindi = Font::Get(FontNumber(u"Lohit Devanagari"), 40, 0);
    const Font& italic = Font::Get(FontNumber(u"Lohit Devanagari"), 40, kItalic);
    const auto port = NewImagePort(100, 60), slanted = NewImagePort(100, 60);
    port->DrawGlyphs(Shaped(u"ा", hindi), 30, 50, 0, Transfer::kOr); // an upright stem
    slanted->DrawGlyphs(Shaped(u"ा", italic), 30, 50, 0, Transfer::kOr);
    EXPECT_GT(InkOf(*slanted).right, InkOf(*port).right + 2);
}

TEST(TextDrawing, OutlinesAndShadowsLeaveLettersHollow) {
    const auto plain = NewImagePort(100, 100), outlined = NewImagePort(100, 100), shadowed = NewImagePort(100, 100);
    plain->DrawGlyphs(Shaped(u"I", Sans(96)), 20, 90, 0, Transfer::kOr);
    outlined->DrawGlyphs(Shaped(u"I", Sans(96, kOutline)), 20, 90, 0, Transfer::kOr);
    shadowed->DrawGlyphs(Shaped(u"I", Sans(96, kShadow)), 20, 90, 0, Transfer::kOr);
    const Rect ink = InkOf(*plain);
    const int32_t middle = (ink.left + ink.right) / 2;
    EXPECT_EQ(PixelAt(*plain, middle, 50), 0u);
    // Both leave the inside of the stem white and its left edge dark; five pixels to the right of
    // it only the shadow is dark.
    for (const Port* port : {outlined.get(), shadowed.get()}) {
        EXPECT_EQ(PixelAt(*port, middle, 50), 0xFFFFFFu);
        EXPECT_EQ(PixelAt(*port, ink.left, 50), 0u);
    }
    EXPECT_EQ(PixelAt(*outlined, ink.right + 5, 50), 0xFFFFFFu);
    EXPECT_EQ(PixelAt(*shadowed, ink.right + 5, 50), 0u);
}

TEST(TextDrawing, InvertingTwiceRestores) {
    const auto port = NewImagePort(100, 30, 0x336699);
    const std::string before = Picture(*port);
    for (int i = 0; i < 2; i++) port->DrawGlyphs(Shaped(u"Twice"), 5, 20, 0, Transfer::kXor);
    EXPECT_EQ(Picture(*port), before);
}

TEST(TextDrawing, UnderlinesOfNeighboursJoin) {
    const auto port = NewImagePort(100, 30);
    // At 13.3 the width of the run is no whole number, so the two lines meet inside a pixel. Two
    // partial coverings would leave it grey.
    const GlyphRun run = Shaped(u"xx", Sans(13.3, kUnderline));
    port->DrawGlyphs(run, 5, 20, 0, Transfer::kOr);
    port->DrawGlyphs(run, 5 + run.Width(), 20, 0, Transfer::kOr);
    // An x has no descender, so the lowest row of ink belongs to the line.
    const int32_t row = InkOf(*port).bottom - 1;
    for (int32_t x = 5; x < int32_t(5 + 2 * run.Width()); x++) EXPECT_EQ(PixelAt(*port, x, row), 0u) << x;
}

} // namespace platform
