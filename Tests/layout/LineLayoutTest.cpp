/*
 * Checks where the parts of a line stand and which place in the text a point on the line leads to.
 * The tests put a styled text into the fixture, which breaks it into lines, then measure a line
 * into a layout and compare its edges, pieces, carets and hits with widths measured apart from it.
 * Places are counted in two ways: offsets and positions count units of the text with its property
 * blocks and objects, characters leave the blocks out and take an object as one. Texts read from
 * the right are held to the same rules as others, with their beginning at the right.
 */
#include "Platform/text/Unicode.h"
#include "layout/LineFixture.h"

#include <map>

struct LineLayout : LineFixture {
    // inOffset counts from the start of the line, property blocks included; line.before.units
    // makes it an offset into the whole text, as MeasureToOffset wants it.
    double Caret(int32_t inLine, int32_t inOffset) {
        const auto line = lines.GetLine(inLine);
        return lines.Measure(line).MeasureToOffset(line.before.units + inOffset).x;
    }
    // Looks at the first line alone. 0 is the left edge of the text, not of the paper.
    xVergoLineLayout::Hit Hit(double inX) { return lines.Measure(lines.GetLine(0)).MeasureLine(inX); }
};

TEST_F(LineLayout, AlignsText) {
    const double width = Width(u"abc def");
    // The text is 400 wide, so alignment 1 centres the words and 2 moves them to the right edge. A
    // left indent of 30 and a first indent of -10 add up to 20 for this line.
    const struct {
        Styled text;
        double left;
    } cases[] = {{Styled(), 0},
                 {Styled().Set(PROP_ALIGNMENT, 1), (400 - width) / 2},
                 {Styled().Set(PROP_ALIGNMENT, 2), 400 - width},
                 {Styled().Set(PROP_ALIGNMENT, 3), 0}, // it ends the paragraph
                 {Styled().Set(PROP_LEFT_INDENT, 30).Set(PROP_FIRST_INDENT, -10), 20},
                 {Styled().Set(PROP_BORDER_LEFT, 1), 8}};
    for (const auto& [start, left] : cases) {
        // Text changes the object it is called on, so it works on a copy of the constant case.
        SetText(Styled(start).Text(u"abc def"));
        const xVergoLineLayout layout = lines.Measure(lines.GetLine(0));
        EXPECT_NEAR(layout.GetLeft(), left, 0.01);
        EXPECT_NEAR(layout.GetRight(), left + width, 0.01);
        // Offset 0 lies in front of the property blocks, and its caret still stands where the
        // letters begin.
        EXPECT_NEAR(layout.MeasureToOffset(0).x, left, 0.01);
    }
}

// Letters stand closer to some marks and spaces than to others.
TEST_F(LineLayout, MarksOfSpellingMoveNothing) {
    Styled marked;
    // The marks cut the text just where kerning is likely, between a word and its comma.
    for (const char16_t* word : {u"Wave", u"y", u"To", u"AV"})
        marked.Set(PROP_SPELL_MARK, 1).Text(word).Set(PROP_SPELL_MARK, 0).Text(u", ");
    marked.Text(u"end");
    const std::u16string_view plain = u"Wave, y, To, AV, end";
    // Leaves no more room than the plain text needs, so any width gained by cutting it into pieces
    // would show as a second line.
    SetTextWidth(std::ceil(Width(plain)));
    SetText(marked);
    ASSERT_EQ(lines.GetNbLines(), 1);
    // Read again after the plain text has replaced this one, so the test counts on a layout
    // keeping its own pieces and glyphs.
    const xVergoLineLayout layout = lines.Measure(lines.GetLine(0));
    SetText(plain);
    const xVergoLineLayout expected = lines.Measure(lines.GetLine(0));
    EXPECT_NEAR(layout.GetRight(), expected.GetRight(), 0.01);
    // piece.character leaves out the property blocks, so it can serve as an offset into the plain
    // text, which has none.
    for (const xVergoPiece& piece : layout.GetPieces()) {
        EXPECT_NEAR(piece.x, expected.MeasureToOffset(piece.character).x, 0.01);
        // One glyph for each character: neither text may contain a ligature if this is to hold.
        EXPECT_EQ(piece.run.Glyphs().size(), piece.run.Length());
    }
}

TEST_F(LineLayout, JustifiedLinesReachTheirEdge) {
    // Narrow enough for several lines. The first is then not the last of its paragraph, which
    // would not be stretched.
    SetTextWidth(100);
    for (const std::u16string_view text : {u"some words that take a few lines", u"שלום עולם שלום עולם שלום עולם"}) {
        SetText(Styled().Set(PROP_ALIGNMENT, 3).Text(text));
        const xVergoLineLayout layout = lines.Measure(lines.GetLine(0));
        EXPECT_NEAR(layout.GetRight(), 100, 0.01);
        // The formatting is the same throughout, so the first piece holds the whole line. The
        // reference is good as long as layout is.
        const platform::GlyphRun& run = layout.GetPieces().front().run;
        // Every space has grown alike, and each letter stands where its caret does.
        std::vector<double> spaces;
        for (const platform::Glyph& glyph : run.Glyphs()) {
            // Between two carets stands one letter. Read from the right, its first caret is the
            // right one, so the smaller of the two is its left side in both directions.
            const double left = std::min(run.CaretAt(glyph.character), run.CaretAt(glyph.character + 1));
            EXPECT_NEAR(glyph.x, left, 0.5);
            if (run.Text()[glyph.character] == ' ')
                spaces.push_back(std::abs(run.CaretAt(glyph.character + 1) - run.CaretAt(glyph.character)));
        }
        // With fewer than two spaces there would be nothing to compare, and none at all would
        // leave front() without an element.
        ASSERT_GE(spaces.size(), 2u);
        for (const double space : spaces) EXPECT_NEAR(space, spaces.front(), 0.01);
        // Shows that the spaces were stretched; equal widths alone would also be found in a line
        // that was left as it is.
        EXPECT_GT(spaces.front(), Width(u" ") + 0.5);
    }
}

TEST_F(LineLayout, WordsInTheOtherDirectionTakeTheirOwnWidth) {
    const std::u16string_view text = u"one שלום two";
    // Room for the text as measured in one go, so the Hebrew word must not be counted as wider
    // when the line is broken.
    SetTextWidth(std::ceil(Width(text)));
    SetText(text);
    EXPECT_EQ(lines.GetNbLines(), 1);

    // The same mixture, now in a first line that has to be stretched to its edge.
    SetTextWidth(100);
    SetText(Styled().Set(PROP_ALIGNMENT, 3).Text(u"one שלום two and three and four"));
    EXPECT_NEAR(lines.Measure(lines.GetLine(0)).GetRight(), 100, 0.01);
}

TEST_F(LineLayout, PlacesTabs) {
    // All four stops are at 200. The text behind the tab begins there, is centred on it, ends
    // there, or has its decimal point there, which leaves the width of 12 to the left.
    const struct {
        xVergoTab::Kind kind;
        double text; // where the text behind the tab begins
    } cases[] = {{xVergoTab::kLeft, 200},
                 {xVergoTab::kCentred, 200 - Width(u"12.5") / 2},
                 {xVergoTab::kRight, 200 - Width(u"12.5")},
                 {xVergoTab::kDecimal, 200 - Width(u"12")}};
    for (const auto& [kind, text] : cases) {
        SetText(Styled().Stop(200, kind, '.').Text(u"abc").Tab().Text(u"12.5"));
        const xVergoLineLayout layout = lines.Measure(lines.GetLine(0));
        // The pieces are abc, the tab and 12.5, in this order.
        const xVergoPiece& tab = layout.GetPieces()[1];
        EXPECT_NEAR(layout.GetPieces()[2].x, text, 0.05) << kind;
        // The leader is written as whole dots, as many as fit: with dots 3 wide, a tab of 100
        // would hold 33.
        EXPECT_EQ(tab.run.Length(), size_t(tab.width / Width(u"."))) << kind;
    }
}

// Page numbers of a table of contents stand in the right indent, and at the edge of a text that has become narrower.
TEST_F(LineLayout, RightStopsHaveRoomUpToTheEdgeOfTheText) {
    // The text ends at 400. An indent of 36 puts the right edge of the paragraph at 364, yet a
    // stop at 400 is reached; stops at 440 and 460 lie outside the text, and the number then ends
    // at 400 as well.
    const struct {
        int32_t indent;
        std::vector<int16_t> stops;
    } cases[] = {{36, {400}}, {0, {440}}, {36, {440}}, {0, {440, 460}}};
    for (const auto& [indent, stops] : cases)
        for (const bool hangs : {false, true}) {
            Styled text;
            // The two indents cancel out for the first line, which begins at 0, while 18 remains
            // as the place to which the text hangs.
            text.Set(PROP_RIGHT_INDENT, indent).Set(PROP_LEFT_INDENT, 18).Set(PROP_FIRST_INDENT, -18);
            for (const int16_t stop : stops) text.Stop(stop, xVergoTab::kRight, '.');
            if (hangs) text.Text(u"1.").Tab();
            SetText(text.Text(u"Introduction").Tab().Text(u"17"));
            ASSERT_EQ(lines.GetNbLines(), 1) << indent << ' ' << stops[0];
            const xVergoLineLayout layout = lines.Measure(lines.GetLine(0));
            EXPECT_NEAR(layout.GetRight(), 400, 0.01) << indent << ' ' << stops[0];
            // Behind the number and its tab, the third piece begins at the left indent, although
            // no stop was set there.
            if (hangs) EXPECT_NEAR(layout.GetPieces()[2].x, 18, 0.01);
        }

    Styled row; // stays on its line
    // This entry among the tabs marks the paragraph as a row of a table; the stops that follow
    // belong to its cells.
    row.Set(PROP_TAB, xVergoTab{xVergoTab::kRowMark, 1, xVergoTab::kRemoved}.ToValue()).Stop(20, xVergoTab::kLeft);
    // The three tabs lead to 20, 420 and 440. In a row, stops beyond the 400 of the text do not
    // send a cell to the next line.
    for (const int16_t stop : {420, 440, 450}) row.Stop(stop, xVergoTab::kRight);
    SetText(row.Tab().Text(u"a").Tab().Text(u"b").Tab().Text(u"c"));
    EXPECT_EQ(lines.GetNbLines(), 1);
}

// However full the cell before is. A bullet's tab belongs to none.
TEST_F(LineLayout, EachTabOfARowLeadsToItsOwnStop) {
    const auto makeRow = [](std::u16string_view before, std::u16string_view first) {
        Styled row;
        row.Set(PROP_TAB, xVergoTab{xVergoTab::kRowMark, 1, xVergoTab::kRemoved}.ToValue())
            .Stop(20, xVergoTab::kLeft)
            .Stop(100, xVergoTab::kLeft)
            .Stop(220, xVergoTab::kRight)
            .Stop(230, xVergoTab::kRight);
        // The bullet begins at 0 and its tab leads to the indent at 10, so the row has one tab
        // more than its cells need.
        if (!before.empty()) row.Set(PROP_FIRST_INDENT, -10).Set(PROP_LEFT_INDENT, 10).Text(before).Tab();
        // The lambda returns a copy: auto drops the reference that Text gives back, which would
        // otherwise outlive row.
        return row.Tab().Text(first).Tab().Text(u"b").Tab().Text(u"91");
    };
    for (const std::u16string_view first : {u"a", u"a text that reaches beyond it"})
        for (const std::u16string_view bullet : {u"", u"\u2022"}) {
            SetText(makeRow(bullet, first));
            const xVergoLineLayout layout = lines.Measure(lines.GetLine(0));
            // Counted from the end, these are b, the last tab and 91, whether or not a bullet and
            // its tab stand in front.
            const std::span<const xVergoPiece> last = layout.GetPieces().last(3);
            // The second cell begins at its stop at 100, or behind the first cell where that
            // reaches further.
            EXPECT_GE(last[0].x, std::max(100.0, 20 + Width(first) + 1)); // a little room behind it
            // 91 still ends at the third stop, so the tab before it has not skipped one because
            // the first cell ran past 100.
            EXPECT_NEAR(last[2].x + last[2].width, 220, 0.01);
        }
}

TEST_F(LineLayout, PicturesLeaveTheirLineRoomOnThePage) {
    std::u16string text = u"a";
    xVergoPictureObject{.width = 200, .height = 4000}.AppendTo(text);
    SetText(text + u"b");
    ASSERT_EQ(lines.GetNbLines(), 1);
    EXPECT_EQ(lines.GetLine(0)->height, params.GetTextHeight(1));
    // The picture keeps its proportions as it shrinks: even at the 600 of the paper it would be
    // 200 * 600 / 4000 = 30 wide, which leaves room for both letters below 50.
    EXPECT_LT(lines.Measure(lines.GetLine(0)).GetRight(), 50);
}

TEST_F(LineLayout, PicturesAreNoWiderThanTheirLine) {
    // The width is 400 less the left and right indents and a positive first indent: 400 - 40 - 20
    // = 340. A negative one adds nothing, so 30 with -30 gives 370, although the first line begins
    // at 0.
    const struct {
        int32_t left, first, right, width;
    } cases[] = {{0, 0, 0, 400}, {40, 0, 20, 340}, {0, 30, 0, 370}, {30, -30, 0, 370}};
    for (const auto& [left, first, right, width] : cases) {
        Styled text;
        text.Set(PROP_LEFT_INDENT, left).Set(PROP_FIRST_INDENT, first).Set(PROP_RIGHT_INDENT, right);
        xVergoPictureObject{.width = 1200, .height = 600}.AppendTo(text.text);
        SetText(text.Text(u"\r"));
        ASSERT_EQ(lines.GetNbLines(), 2) << width; // with the one behind the return
        // At 1200 by 600 the picture is half as high as it is wide, and must stay so when it is
        // made narrower.
        EXPECT_EQ(lines.GetLine(0)->ascent, width / 2);
        const xVergoLineLayout layout = lines.Measure(lines.GetLine(0));
        EXPECT_NEAR(layout.GetRight() - layout.GetLeft(), width, 0.01);
    }
}

TEST_F(LineLayout, IndentsGiveWayToWords) {
    constexpr xVergoTab kRowMark{xVergoTab::kRowMark, 1, xVergoTab::kRemoved};
    // At 400 the indent leaves 100 and is kept. At 349 it would leave 49, so the line begins at
    // 299 and has 50. At 200 the indent lies beyond the text, and the line begins at 100.
    for (const auto& [width, left] : {std::pair(400, 300.0), {349, 299.0}, {200, 100.0}}) {
        SetTextWidth(width);
        SetText(Styled().Set(PROP_LEFT_INDENT, 300).Text(u"Ada Wren"));
        EXPECT_NEAR(lines.Measure(lines.GetLine(0)).GetLeft(), left, 0.01) << width;
        EXPECT_EQ(lines.GetNbLines(), 1) << width;
        // A narrow table stays narrow.
        SetText(
            Styled().Set(PROP_RIGHT_INDENT, 370).Set(PROP_TAB, kRowMark.ToValue()).Stop(30, xVergoTab::kLeft).Tab());
        // Stays 30 for each width, even at 200, where the right indent of 370 is wider than the
        // text.
        EXPECT_EQ(lines.GetLine(0)->availableWidth, 30) << width;
    }
    // Stops count from the edge of the text, also where lines are read from the right.
    SetTextWidth(400);
    SetText(Styled().Set(PROP_LEFT_INDENT, 340).Set(PROP_TAB, kRowMark.ToValue()).Stop(380, xVergoTab::kLeft).Tab());
    // 400 - 340 = 60, so the line has the room behind its indent and is not cut to the 40 between
    // indent and stop.
    EXPECT_EQ(lines.GetLine(0)->availableWidth, 60);
}

TEST_F(LineLayout, PageNumbersHaveTheirRealWidth) {
    const std::vector<uint8_t> number{0, 0, 0, 4}, count{0x80, 0, 0, 0};
    SetText(Styled()
                .Stop(200, xVergoTab::kRight)
                .Object(kPageNumberObject, u"x", number)
                .Tab()
                .Object(kPageNumberObject, u"x", count));
    // The objects carry x as their value. The page passed here gives what is shown instead, so the
    // tab and the right stop have to work with widths that the text itself does not hold.
    const xVergoLineLayout layout = lines.Measure(lines.GetLine(0), {.number = 12, .count = 345});
    const std::span<const xVergoPiece> pieces = layout.GetPieces();
    ASSERT_EQ(pieces.size(), 3u);
    EXPECT_EQ(pieces[0].run.Text(), u"XII");
    EXPECT_EQ(pieces[2].run.Text(), u"345");
    // The tab begins behind XII, not behind the x.
    EXPECT_NEAR(pieces[1].x, Width(u"XII"), 0.01);
    EXPECT_NEAR(layout.GetRight(), 200, 0.01);
}

TEST_F(LineLayout, FindsCharacters) {
    // The return is the fourth character. A point far to the right must lead in front of it, hence
    // 3 and not 4.
    SetText(Styled().Set(PROP_ALIGNMENT, 2).Text(u"abc\r"));
    const double left = 400 - Width(u"abc");
    // Just left of the letters still counts as the first one, the far left as the room before the
    // text. Within a letter the nearer side wins: at 0.4 of the a it is 0, at 0.6 it is 1.
    const struct {
        double x;
        int32_t character;
        bool beforeText;
    } cases[] = {{0, 0, true},
                 {left - 3, 0, false},
                 {left + Width(u"a") * 0.4, 0, false},
                 {left + Width(u"a") * 0.6, 1, false},
                 {1000, 3, false}};
    for (const auto& [x, character, beforeText] : cases) {
        EXPECT_EQ(Hit(x).character, character) << x;
        // One property block stands in front of the letters, so the position is ahead of the
        // character by its size.
        EXPECT_EQ(Hit(x).position, character + kPropertyBlockSize) << x;
        EXPECT_EQ(Hit(x).beforeText, beforeText) << x;
    }
}

// The room beside a line selects it, but not where more of it would be written.
TEST_F(LineLayout, ALineIsSelectedFromWhereItDoesNotGoOn) {
    // At 100 the point lies left of each of these texts. That is before abc, but a Hebrew line
    // goes on to the left, and an empty line could do so too; there, only a point left of the text
    // area at -10 counts as before.
    const struct {
        std::u16string_view text;
        int32_t alignment;
        double x;
        bool beforeText;
    } cases[] = {{u"abc", 1, 100, true}, {u"abc", 2, 100, true},   {u"", 1, 100, false},     {u"", 2, 100, false},
                 {u"", 2, -10, true},    {u"שלום", 2, 100, false}, {u"שלום", 3, 100, false}, {u"שלום", 3, -10, true}};
    for (const auto& [text, alignment, x, beforeText] : cases) {
        SetText(Styled().Set(PROP_ALIGNMENT, alignment).Text(text).Text(u"\r"));
        EXPECT_EQ(Hit(x).beforeText, beforeText) << alignment << ' ' << x;
        // The end of the text, in front of the return: 4 for the Hebrew word and 0 for the empty
        // line.
        if (!beforeText) EXPECT_EQ(Hit(x).character, int32_t(text.size())) << alignment;
    }
}

TEST_F(LineLayout, MirrorsLinesThatFillFromTheRight) {
    for (const int32_t alignment : {2, 3}) {
        SetText(Styled()
                    .Set(PROP_ALIGNMENT, alignment)
                    .Set(PROP_LEFT_INDENT, 40)
                    .Set(PROP_FIRST_INDENT, -10)
                    .Set(PROP_RIGHT_INDENT, 5)
                    .Stop(200, xVergoTab::kLeft)
                    .Text(u"שלום")
                    .Tab()
                    .Text(u"עולם"));
        const xVergoLineLayout layout = lines.Measure(lines.GetLine(0));
        // Indents count from the right here: 40 - 10 = 30 are kept free at that side, and the
        // right indent of 5 does not come into it.
        EXPECT_NEAR(layout.GetRight(), 400 - 30, 0.01);
        EXPECT_NEAR(layout.GetPieces().back().GetStart(), 400 - 200, 0.01);
        // 4 letters, a tab and 4 letters make 9. The left end of the text area is where the line
        // goes on, so a point there leads behind the last letter.
        EXPECT_EQ(layout.MeasureLine(0).character, 9);
        EXPECT_FALSE(layout.MeasureLine(0).beforeText);
        EXPECT_TRUE(layout.MeasureLine(-1).beforeText);
    }
}

// Whatever fields and cells hold, from left to right as it is seen.
TEST_F(LineLayout, FieldsAndCellsTurnNothingAround) {
    // text is taken by value, so calls can be nested and a shared start such as row stays
    // unchanged.
    const auto field = [](Styled text, const char16_t* value) { return text.Object(kExpressionObject, value); };
    const Styled row = Styled()
                           .Set(PROP_TAB, xVergoTab{xVergoTab::kRowMark, 1, xVergoTab::kRemoved}.ToValue())
                           .Stop(9, xVergoTab::kLeft);
    // What is typed decides the direction: a Hebrew field before paid leaves the line running from
    // the left, and typed Hebrew turns it even behind a field with ab. With nothing but a mark
    // typed, as in the third case, the field's own letters decide.
    const struct {
        Styled text;
        std::u16string_view seen;
    } cases[] = {
        {field({}, u"אב").Text(u" paid."), u"בא paid."},
        {field({}, u"ab").Text(u" שלם."), u".םלש ab"},
        {field({}, u"אב").Text(u"!"), u"!בא"},
        {Styled().Object(kHyperlinkObject, u"אב").Text(u" paid"), u"paid בא"}, // somebody has typed that
        {field(field(Styled(u"To "), u"אב").Text(u" "), u"גד").Text(u"."), u"To דג בא."},
        {field({}, u"12\rאב").Text(u" paid."), u"בא paid."}, // the last line
        {field(Styled(row).Stop(99, xVergoTab::kLeft).Stop(199, xVergoTab::kRight).Tab(), u"سم").Tab().Text(u"030 12"),
         u"مس030 12"},
        {field(Styled(row).Stop(99, xVergoTab::kLeft).Tab(), u"אב").Text(u" paid."), u"בא paid."},
    };
    for (const auto& [text, seen] : cases) {
        SetText(text);
        const xVergoLineLayout layout = lines.Measure(lines.GetLine(lines.GetNbLines() - 1));
        // Sorted by x, the pieces come out from left to right, whatever order the layout keeps
        // them in. Those with the same x are joined.
        std::map<double, std::u16string> pieces;
        for (const xVergoPiece& piece : layout.GetPieces()) {
            std::u16string& shown = pieces[piece.x] += piece.run.Text();
            // An odd level is read from the right, while the run holds its letters in reading
            // order, so they are turned round to match what is seen.
            if (piece.level & 1) std::ranges::reverse(shown);
        }
        std::u16string all;
        for (const auto& [x, shown] : pieces) all += shown;
        EXPECT_EQ(all, seen) << platform::ToUTF8(all);
    }
}

// Each column by itself: the caret stands where its text goes on.
TEST_F(LineLayout, CaretsInColumnsFromRightToLeft) {
    const double first = Width(u"שלום"), second = Width(u"עולם");
    SetText(Styled().Stop(200, xVergoTab::kLeft).Text(u"שלום").Tab().Text(u"עולם"));
    // The position of the first piece lies behind the property block of the stop, so offsets
    // counted from it meet the letters.
    const int32_t text = lines.Measure(lines.GetLine(0)).GetPieces().front().position;
    // The second word has 4 letters and ends the text, so this is the place right behind the tab.
    const int32_t behindTab = engine.GetDataSize() - 4;
    // The columns count from the left, but a Hebrew word begins at its right side: its first caret
    // is a word's width in, and its last one is at 0.
    EXPECT_NEAR(Caret(0, text), first, 0.01);
    EXPECT_NEAR(Caret(0, text + 4), 0, 0.01);
    EXPECT_NEAR(Caret(0, behindTab), 200 + second, 0.01);
    EXPECT_NEAR(Caret(0, behindTab + 4), 200, 0.01);

    // A click between them goes to the place whose caret is the nearest.
    const xVergoLineLayout layout = lines.Measure(lines.GetLine(0));
    // first + 10 is nearest to the beginning of the first word, 190 to the end of the second one,
    // whose caret is at 200. What lies beside the tab in reading order does not matter.
    EXPECT_EQ(layout.MeasureLine(first + 10).position, text);
    EXPECT_EQ(layout.MeasureLine(190).position, behindTab + 4);
}

// Wherever columns count from, the caret stands in a cell as it does in the same text alone.
TEST_F(LineLayout, CellsHaveEdgesInTheirOwnDirection) {
    const std::u16string_view cells[] = {u"שלום עולם", u"abc def", u"12 345", u"abc שלום 12", u"שלום ", u"abc "};
    // For each cell, the distances of its carets from its first one, measured with the text alone
    // in its paragraph.
    std::vector<std::vector<double>> alone;
    for (const std::u16string_view cell : cells) {
        SetText(std::u16string(cell) + kReturn);
        // Runs until there is one caret more than there are letters, so the place behind the last
        // letter is included.
        for (alone.emplace_back(); alone.back().size() <= cell.size();)
            alone.back().push_back(Caret(0, int32_t(alone.back().size())) - Caret(0, 0));
    }
    // Each row takes three cells in turn, starting one further each time: from the last, these are
    // cells 5, 0 and 1. So each text comes to stand in each column, once for either alignment.
    for (const int32_t alignment : {0, 2})
        for (size_t first = 0; first < std::size(cells); first++) {
            Styled row;
            // For alignment 2, a right-to-left mark in front of the first tab gives the row its
            // direction, whatever its cells hold.
            row.Set(PROP_ALIGNMENT, alignment)
                .Set(PROP_TAB, xVergoTab{xVergoTab::kRowMark, 1, xVergoTab::kRemoved}.ToValue())
                .Stop(9, xVergoTab::kLeft)
                .Stop(99, xVergoTab::kLeft)
                .Stop(199, xVergoTab::kLeft)
                .Text(alignment ? u"\u200F" : u"");
            std::vector<int32_t> starts;
            for (size_t cell = first; cell < first + 3; cell++) {
                row.Tab();
                // Noted behind the tab and taken from the raw text, so the property blocks and the
                // mark are counted.
                starts.push_back(int32_t(row.text.size()));
                row.Text(cells[cell % std::size(cells)]);
            }
            SetText(row.Text(u"\r"));
            for (size_t i = 0; i < starts.size(); i++) {
                const size_t cell = (first + i) % std::size(cells);
                // Distances within the cell are compared, because the place of the cell itself
                // depends on the row.
                for (size_t at = 0; at < alone[cell].size(); at++)
                    EXPECT_NEAR(Caret(0, starts[i] + int32_t(at)) - Caret(0, starts[i]), alone[cell][at], 0.01)
                        << platform::ToUTF8(cells[cell]) << " at " << at << " in cell " << i;
            }
        }
}

TEST_F(LineLayout, LettersStayTogetherWhateverTheirLook) {
    const auto getGlyphs = [&](const Styled& text) {
        SetText(text);
        const xVergoLineLayout layout = lines.Measure(lines.GetLine(0));
        std::vector<std::pair<uint32_t, int32_t>> glyphs;
        for (const xVergoPiece& piece : layout.GetPieces())
            for (const platform::Glyph& glyph : piece.run.Glyphs())
                glyphs.emplace_back(glyph.index, int32_t(std::lround(piece.x + double(glyph.x))));
        // The cut text may give its glyphs in another order than the whole one; sorted, the two
        // can be compared. Equal indices show that the letters still take their joined forms.
        std::ranges::sort(glyphs);
        return glyphs;
    };
    EXPECT_EQ(getGlyphs(Styled(u"سم").Set(PROP_TEXT_COLOR, 255).Text(u"ك")), getGlyphs(Styled(u"سمك")));

    SetText(Styled().Set(PROP_CAPS, 2).Text(u"xe\u0301x"));
    EXPECT_EQ(lines.Measure(lines.GetLine(0)).GetPieces().size(), 1u); // the accent is no small letter
}

TEST_F(LineLayout, AnObjectIsHitAsAWhole) {
    SetText(Styled(u"ab").Object(kExpressionObject, u"a long value").Text(u"cd"));
    // The value is laid out as ordinary text, so its width tells where the object ends.
    const double left = Width(u"ab"), right = left + Width(u"a long value");
    // Behind the object, two units before the end. The object takes many units of the text but is
    // one character, so the character here is 3.
    const int32_t end = engine.GetDataSize() - 2;
    // The left half leads in front of the object, the right half behind it. 10 points in, the hit
    // also tells that it is on the object; 3 points in, it counts as beside it, so a caret can be
    // set there.
    const struct {
        double x;
        int32_t position, character;
        bool after, before;
    } cases[] = {{left + 3, 2, 2, false, false},
                 {left + 10, 2, 2, true, false},
                 {right - 10, end, 3, false, true},
                 {right - 3, end, 3, false, false},
                 {right + 50, end + 2, 5, false, false}};
    for (const auto& [x, position, character, after, before] : cases) {
        const auto hit = Hit(x);
        EXPECT_EQ(hit.position, position) << x;
        EXPECT_EQ(hit.character, character) << x;
        EXPECT_EQ(hit.onObjectAfter, after) << x;
        EXPECT_EQ(hit.onObjectBefore, before) << x;
    }
}

// An object's text may go over several lines.
TEST_F(LineLayout, LinesWithinAnObject) {
    SetTextWidth(60);
    SetText(Styled(u"ab ").Object(kExpressionObject, u"one two three four five six").Text(u" cd"));
    ASSERT_GE(lines.GetNbLines(), 3);
    std::u16string text;
    // Next moves line on and leaves it empty behind the last one, which ends the loop.
    for (auto line = lines.GetLine(0); line; lines.GetList().Next(line)) {
        const xVergoLineLayout layout = lines.Measure(line);
        for (const xVergoPiece& piece : layout.GetPieces()) text += piece.run.Text();
        EXPECT_LE(layout.GetRight(), 60);
    }
    // The spaces at the ends of lines are part of their pieces, so joining the lines gives back
    // the whole text.
    EXPECT_EQ(text, u"ab one two three four five six cd");

    // The second line lies within the object, which follows the 3 characters of its first line. A
    // hit there leads to the front of the object, not into its text.
    const auto second = lines.Measure(lines.GetLine(1)).MeasureLine(20);
    EXPECT_EQ(second.character, 3);
    EXPECT_TRUE(second.onObjectAfter);
}

TEST_F(LineLayout, TellsWhatHoldsLeftOfAPlace) {
    SetText(Styled(u"aa")
                .Set(PROP_ITALIC, 1)
                .Set(PROP_HIGHLIGHT, 1)
                .Text(u"bb")
                .Set(PROP_ITALIC, 0)
                .Set(PROP_HIGHLIGHT, 0)
                .Text(u"cc"));
    // Each change is a property block, so the place behind bb is 2 units, two blocks and 2 units
    // into the text.
    const double start = Caret(0, 2), end = Caret(0, 2 + 2 * kPropertyBlockSize + 2);
    // At an edge the text to the left decides: a little behind the start nothing is italic yet, a
    // little behind the end the properties of bb still hold. One letter further on they are gone.
    EXPECT_FALSE(Hit(start + 0.1).isItalic);
    EXPECT_TRUE(Hit(end - 0.1).isItalic);
    EXPECT_TRUE(Hit(end + 0.1).isLink);
    EXPECT_FALSE(Hit(end + Width(u"c")).isItalic);
}

TEST_F(LineLayout, CaretsAreAsHighAsTheirText) {
    SetText(Styled(u"a").Set(PROP_SIZE, 24).Text(u"b"));
    const xVergoLineLayout layout = lines.Measure(lines.GetLine(0));
    // Offset 1 is in front of the block that sets the size, so its caret goes by the small a; the
    // end of the text goes by the large b.
    const auto small = layout.MeasureToOffset(1), large = layout.MeasureToOffset(engine.GetDataSize());
    EXPECT_EQ(large.top, 0);
    EXPECT_GT(large.height, small.height + 10);
    // Both letters stand on one baseline, so the lower caret begins further down in the line.
    EXPECT_GT(small.top, 8);

    SetText(Styled(u"").Set(PROP_SIZE, 24).Text(u"b"));
    // With no letter in front, the caret at the very beginning is as high as the text that
    // follows.
    EXPECT_EQ(lines.Measure(lines.GetLine(0)).MeasureToOffset(0).height, large.height);
}

// A change of formatting, an object or a page number leaves the order as it was.
TEST_F(LineLayout, OrdersTheWholeParagraph) {
    const struct {
        std::u16string_view before, middle, after;
    } cases[] = {{u"שלום ", u"עולם", u" טוב"},          {u"مرحبا ", u"بالعالم", u" الجميل."},
                 {u"see ", u"שלום", u" עולם (12) now"}, {u"שלום ", u"Vergo", u" עולם"},
                 {u"שלום ", u"12", u" עולם"},           {u"(שלום", u" 12", u"-34) abc"}};
    constexpr double kerning = 1; // which ends with a piece of text
    const auto places = [&](std::span<const int32_t> inOffsets) {
        std::vector<double> carets;
        for (const int32_t offset : inOffsets) carets.push_back(Caret(0, offset));
        return carets;
    };
    for (const auto& [before, middle, after] : cases) {
        const std::u16string text = std::u16string(before).append(middle).append(after);
        std::vector<int32_t> plain, styled;
        // Includes the place behind the last letter, hence <=.
        for (int32_t i = 0; i <= int32_t(text.size()); i++) {
            plain.push_back(i);
            const auto first = int32_t(before.size()), second = first + int32_t(middle.size());
            // Adds the blocks that lie before the place. For see and a space, first is 4 and
            // second 8: 4 stays 4, 5 has one block before it and 9 has two. At a boundary the
            // place in front of the block is taken.
            styled.push_back(i + ((i > first) + (i > second)) * kPropertyBlockSize);
        }
        SetText(text);
        const std::vector<double> wanted = places(plain);
        const platform::Font& font = platform::Font::Get(platform::FontNumber(u"Liberation Serif"), 12, 0);
        platform::GlyphRun run;
        // Shapes the whole text as one run, without any line code, as a second opinion on the
        // plain line.
        run.Shape(text, font);
        for (size_t i = 0; i < wanted.size(); i++) EXPECT_NEAR(wanted[i], run.CaretAt(i), kerning) << i;

        SetText(Styled(std::u16string(before)).Set(PROP_STRIKE, 1).Text(middle).Set(PROP_STRIKE, 0).Text(after));
        const std::vector<double> found = places(styled);
        for (size_t i = 0; i < wanted.size(); i++) EXPECT_NEAR(found[i], wanted[i], kerning) << i;

        // A click answers the place at which the caret then stands.
        for (size_t i = 0; i < wanted.size(); i++) EXPECT_NEAR(Caret(0, Hit(found[i]).position), found[i], 0.05) << i;
    }
}
