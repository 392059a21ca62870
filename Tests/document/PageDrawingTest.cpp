/*
 * Draws document pages offscreen and prints them to PDF, then checks where things land. Screen
 * tests compare pixels, either of a part against the whole view or against known colours and
 * places. Print tests go through Print, which has pdftotext report the words and their boxes, so
 * positions are judged by a reader that shares no code with the drawing. The fixture's small page
 * and its margins are the source of most expected numbers.
 */
#include "document/xVergoPageDrawing.h"

#include "Platform/drawing/PagePort.h"
#include "document/xVergoGeometry.h"
#include "graphics/VPainter.h"
#include "graphics/VPicture.h"
#include "support/Folders.h"
#include "support/Pixels.h"
#include "support/RunCommand.h"

#include <cairo-pdf.h>
#include <gtest/gtest.h>

#include <random>

using namespace oldpack;

// A page of 400 by 300 points. The body runs from 60 to 240, the header begins at 20 and the
// footer's text at 300 - 50 = 250. The side margins keep their usual 70.
struct PageDrawing : testing::Test {
    PageDrawing() {
        document.ChangeParams([](xVergoDocParams& params) {
            params.paperRect = {0, 0, 400, 300};
            params.viewMode = xVergoDocParams::kPageView;
            params.topMargin = params.bottomMargin = 60;
            params.headerTopMargin = params.footerBottomMargin = 20;
            params.headerBodyTop = params.footerBodyBottom = 50;
        });
    }

    // The update ends when this returns. That matters because DrawPage paints nothing while one is
    // open.
    void SetText(xVergoAreaNumber inArea, std::u16string_view inText) {
        const xVergoUpdate update(document);
        document.GetArea(inArea).engine.SetText(inText);
    }
    // The characters that stand for a page number in a text. Each page shows its own value for
    // them.
    static std::u16string PageNumber() {
        std::u16string text;
        xVergoComputedObject object;
        object.tag = kPageNumberObject;
        object.reference = {0, 0, 0, 0};
        object.AppendTo(text);
        return text;
    }
    static std::unique_ptr<VPictData> RedPicture(int32_t inWidth, int32_t inHeight) {
        VPictureRecorder recorder(0, 0, inWidth, inHeight);
        recorder.SetFillColorDirect(0x0000FF);
        recorder.FillRect(0, 0, inWidth, inHeight);
        return recorder.GetPictData();
    }

    // Places are in points from the top left corner of the page.
    struct Word {
        std::string text; // "page" where one begins
        double left = 0, top = 0, right = 0;
    };
    std::vector<Word> Print(); // as another program reads it

    xVergoDocument document;
};

// Prints all pages into a temporary PDF of the fixture's paper size and returns its words in the
// order pdftotext lists them. A "page" entry with zero coordinates goes before the words of each
// page.
std::vector<PageDrawing::Word> PageDrawing::Print() {
    const TemporaryFolder folder;
    const std::string path = folder.Path("pages.pdf");
    cairo_surface_t* surface = cairo_pdf_surface_create(path.c_str(), 400, 300);
    for (int32_t page = 0; page < document.GetPages().GetPageCount(); page++) {
        platform::PagePort port(surface, {0, 0, 400, 300});
        VPrinterPainter painter(&port);
        PrintPage(document, painter, page);
        cairo_surface_show_page(surface);
    }
    // Finishes the file, which has to be complete before pdftotext opens it.
    cairo_surface_destroy(surface);

    std::istringstream lines =
        RunPython("import re, subprocess\n"
                  "text = subprocess.run(['pdftotext', '-bbox', '" +
                  path +
                  "', '-'], capture_output=True, text=True).stdout\n"
                  "for line in text.splitlines():\n"
                  "    if '<page' in line: print('page', 0, 0, 0)\n"
                  "    word = re.search(r'xMin=\"(.*?)\" yMin=\"(.*?)\" xMax=\"(.*?)\".*>(.*)</word>', line)\n"
                  "    if word: print(word[4], word[1], word[2], word[3])\n");
    std::vector<Word> words;
    // Fields are split at white space, in the order the script prints them. The loop ends at the
    // first line that doesn't give all four.
    for (Word word; lines >> word.text >> word.left >> word.top >> word.right;) words.push_back(word);
    return words;
}

// Whatever part of a view is drawn, it shows what is there when everything is drawn.
TEST_F(PageDrawing, PartsMatchTheWhole) {
    // The seed is fixed, so a failing part comes up again in the next run.
    std::mt19937 random(3);
    std::u16string text;
    // On average one piece in twelve ends a paragraph, the others add words.
    for (int i = 0; i < 400; i++) text += random() % 12 ? u"some words " : u"end\r";
    SetText(kBody, text);
    SetText(kDefaultHeader, u"a header\rof too\rmany lines");
    SetText(kDefaultFooter, u"page " + PageNumber());
    document.GetPicturesInPage().AddPicture(*RedPicture(70, 30), {.left = 150, .top = 40, .behind = true});
    // The long selection, the picture behind the text and the computed page number give the parts
    // different things to cut through.
    document.GetEngine().Select(50, 900);
    for (const auto mode : {xVergoDocParams::kPageView, xVergoDocParams::kNormalView})
        for (const double zoom : {1.0, 1.3}) {
            document.ChangeParams([&](xVergoDocParams& params) {
                params.columnSeparator = true;
                params.viewMode = mode;
                params.zoom = zoom;
                params.columnCount = zoom == 1 ? 1 : 2;
            });
            constexpr int32_t width = 600, height = 1200;
            // Paints into a fresh image, with the clip and the requested update set to the same
            // part.
            const auto draw = [&](const VRect& part) {
                auto painter = std::make_unique<VOffscreenPainter>(width, height);
                painter->SetClipRect(part, true);
                DrawPage(document, *painter, {.update = part, .pageLeft = 30});
                return painter;
            };
            const auto whole = draw({0, 0, width, height});
            for (int round = 0; round < 20; round++) {
                // Parts are at least 1 by 1 and stay inside the image: the right edge is at most
                // 499 + 100 = 599 of 600, the bottom at most 1099 + 100 = 1199 of 1200.
                const VRect part(int32_t(random() % 500), int32_t(random() % 1100), int32_t(random() % 100) + 1,
                                 int32_t(random() % 100) + 1);
                const auto drawn = draw(part);
                int32_t different = 0;
                // Only pixels inside the part are compared, since nothing was asked for outside
                // it.
                for (int32_t y = part.top; y < part.GetBottom(); y++)
                    for (int32_t x = part.left; x < part.GetRight(); x++)
                        different += PixelAt(drawn->GetPort(), x, y) != PixelAt(whole->GetPort(), x, y);
                ASSERT_EQ(different, 0) << part.left << ' ' << part.top << ' ' << part.width << ' ' << part.height
                                        << " in mode " << mode << " at " << zoom;
            }
        }
}

TEST_F(PageDrawing, NothingIsDrawnInAnUpdate) {
    SetText(kBody, u"text");
    VOffscreenPainter painter(400, 300);
    // Still open when DrawPage runs. The text itself was set in an update that has already ended.
    const xVergoUpdate update(document);
    DrawPage(document, painter, {.update = {0, 0, 400, 300}});
    EXPECT_TRUE(InkOf(painter.GetPort()).IsEmpty());
}

// Words on paper, as another program reads them.
TEST_F(PageDrawing, PrintsPages) {
    document.ChangeParams([](auto& p) { p.columnCount = 2; });
    std::u16string text(u"one");
    AppendBreak(text, kColumnBreakObject);
    text += u"two";
    AppendBreak(text, kPageBreakObject);
    SetText(kBody, text + u"three");
    SetText(kDefaultHeader, u"header");
    // No space before the page number, so that pdftotext reads both as one word, "number1" on the
    // first page.
    SetText(kDefaultFooter, u"number" + PageNumber());

    const std::vector<Word> words = Print();
    const int32_t second = document.GetParams().GetColumnLeft(0, 1);
    // Left is the margin of 70, or the second column for "two". The tops are those of header, body
    // and footer in the fixture. They get a tolerance of 3 because the box of a word needn't begin
    // exactly where its line does.
    const struct {
        std::string word;
        int32_t x, y;
    } expected[] = {{"page", 0, 0}, {"header", 70, 20}, {"one", 70, 60},   {"number1", 70, 250}, {"two", second, 60},
                    {"page", 0, 0}, {"header", 70, 20}, {"three", 70, 60}, {"number2", 70, 250}};
    ASSERT_EQ(words.size(), std::size(expected));
    for (size_t i = 0; i < words.size(); i++) {
        EXPECT_EQ(words[i].text, expected[i].word);
        EXPECT_NEAR(words[i].left, expected[i].x, 1) << expected[i].word;
        EXPECT_NEAR(words[i].top, expected[i].y, 3) << expected[i].word;
    }
}

// Paragraphs with indents and tab stops in the second of two columns, whose text begins at 215 points.
TEST_F(PageDrawing, PrintsTextWhereIndentsAndTabStopsPutIt) {
    document.ChangeParams([](auto& p) { p.columnCount = 2, p.columnSpacing = 30; });
    // Between the margins are 400 - 140 = 260 points. Less the spacing of 30 that leaves 115 for
    // each column, so the second begins at 70 + 115 + 30 = 215.
    constexpr double column = 215;
    std::u16string text;
    // Leaves the first column empty, so everything that follows is laid out in the second.
    AppendBreak(text, kColumnBreakObject);
    // Appends a property that holds for the text after it. Values therefore have to be set back
    // before the next paragraph.
    const auto set = [&](int32_t id, int32_t value) { AppendProperty(text, id, value); };
    set(PROP_LEFT_INDENT, 20);
    set(PROP_FIRST_INDENT, 10);
    text += u"first indented paragraph that wraps\r";
    set(PROP_LEFT_INDENT, 0);
    set(PROP_FIRST_INDENT, 0);
    set(PROP_ALIGNMENT, 2);
    set(PROP_RIGHT_INDENT, 15);
    text += u"flush\r";
    set(PROP_ALIGNMENT, 0);
    set(PROP_RIGHT_INDENT, 0);
    const struct {
        xVergoTab::Kind kind;
        const char16_t* word;
        double place; // of the stop in the word: 0 its left edge, 1 its right one
    } stops[] = {{xVergoTab::kLeft, u"left", 0},
                 {xVergoTab::kCentred, u"middle", 0.5},
                 {xVergoTab::kRight, u"right", 1},
                 {xVergoTab::kDecimal, u"12", 1}};
    // One paragraph for each kind of stop, all at 60 points from the column's edge.
    for (const auto& [kind, word, place] : stops) {
        set(PROP_TAB, xVergoTab{60, 0, uint8_t(kind)}.ToValue());
        AppendTab(text);
        (text += word) += kReturn;
    }
    SetText(kBody, text);

    const std::vector<Word> words = Print();
    // A missing word gives an empty one at 0, so the comparison fails and the test can go on.
    const auto find = [&](const std::string& word) {
        const auto found = std::ranges::find(words, word, &Word::text);
        return found == words.end() ? Word{} : *found;
    };
    EXPECT_EQ(document.GetParams().GetColumnLeft(0, 1), column);
    // The first line adds its indent to the left one, 20 + 10; the next lines have 20 alone.
    EXPECT_NEAR(find("first").left, column + 30, 1);
    EXPECT_NEAR(find("paragraph").left, column + 20, 1); // begins the second line
    EXPECT_NEAR(find("flush").right, 400 - 70 - 15, 1);
    for (const auto& [kind, text16, place] : stops) {
        const Word word = find(VText(text16).ToUTF8());
        // The point of the word that should lie on the stop: for "middle" its left edge plus half
        // its width. "12" has no decimal point, so its right edge meets the decimal stop.
        EXPECT_NEAR(word.left + place * (word.right - word.left), column + 60, 1) << word.text;
    }
}

TEST_F(PageDrawing, ASelectedPictureHasHandles) {
    xVergoPicturesInPage& pictures = document.GetPicturesInPage();
    ASSERT_EQ(pictures.AddPicture(*RedPicture(20, 40), {.left = 100, .top = 100}), kDone);
    pictures.Select(0);
    std::optional<xVergoPictureFrame> picture;
    for (const double zoom : {1.0, 2.0}) {
        document.ChangeParams([&](auto& p) { p.zoom = zoom; });
        VOffscreenPainter painter(900, 700);
        DrawPage(document, painter, {.update = {0, 0, 900, 700}, .pageLeft = 10, .picture = &picture});
        ASSERT_TRUE(picture);
        // At zoom 2 the frame is 210, 208, 40, 80. The page's left offset of 10 isn't zoomed, but
        // the 4 above the page is.
        const auto& frame = *picture;
        EXPECT_EQ(frame.frame,
                  VRect(int32_t(100 * zoom) + 10, int32_t(104 * zoom), int32_t(20 * zoom), int32_t(40 * zoom)));
        // A frame 20 wide has no handles at top and bottom, one 40 wide does. Heights of 40 and 80
        // both leave room at the sides.
        EXPECT_EQ(frame.hasTopAndBottom, zoom == 2);
        EXPECT_TRUE(frame.hasLeftAndRight);
        // Handles begin 4 pixels before the edge they sit on.
        EXPECT_EQ(frame.handles[3].left + 4, frame.frame.GetRight());
        EXPECT_EQ(PixelAt(painter.GetPort(), frame.frame.left + 10, frame.frame.top + 10), 0x0000FFu);
    }
    pictures.Deselect();
    VOffscreenPainter painter(400, 300);
    // The frame found in the last round is still in the variable, and drawing without a selection
    // has to clear it.
    DrawPage(document, painter, {.update = {0, 0, 400, 300}, .picture = &picture});
    EXPECT_FALSE(picture);
}

TEST_F(PageDrawing, PreviewsFitTheirSize) {
    xVergoDocParams params = document.GetParams();
    for (const bool facing : {false, true}) {
        params.facingPages = facing;
        const auto preview = params.MakePagePreview(175);
        EXPECT_NEAR(preview->width, 175, 1);
        // A single page gives 300 * 175 / 400 = 131. Facing pages are 860 wide together, which
        // gives 61.
        EXPECT_NEAR(preview->height, 300 * 175 / (facing ? 860 : 400), 1);
        VOffscreenPainter painter(180, 180);
        painter.DrawPicture(*preview, 1);
        const platform::Rect ink = InkOf(painter.GetPort());
        // The ink has to reach both far edges, so the page fills the preview and doesn't merely
        // fit in it.
        EXPECT_NEAR(ink.right, preview->width, 1);
        EXPECT_NEAR(ink.bottom, preview->height, 1);
    }
}
