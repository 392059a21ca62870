/*
 * Checks where a text is broken into lines, and how high a line becomes. A table pairs each text
 * with a width and the lines expected from it; the loop sets the width, then the text, which lays
 * the lines out anew, and compares their character counts and flags. Many widths are measured from
 * a piece of the text, so a case tells how far the first line could reach, and the count shows how
 * far the break had to go back.
 */
#include "layout/LineFixture.h"

struct LineBreaker : LineFixture {};

// Where lines end, and how.
TEST_F(LineBreaker, EndsLinesWhereTheyMay) {
    // One picture object counts as a single character: photo, aa and photo make 4.
    std::u16string photo;
    xVergoPictureObject{.width = 100, .height = 50}.AppendTo(photo);
    const struct {
        const char* name;
        Styled text;
        // SetTextWidth drops the fraction, so std::ceil gives the measured piece its full room.
        // Without it, as for well-kn, the width may end just short of that piece, which leaves the
        // break behind the hyphen where it is.
        double width;
        // Counts are in UTF-16 units, so the emoji makes 2. Spaces, soft hyphens, tabs and returns
        // count, property blocks do not: the Thai text has 5 + 6 units around such a block, and
        // its lines hold 7 + 4. An empty line behind a final return or break is expected too, with
        // 0 characters.
        std::vector<std::pair<int32_t, int32_t>> lines; // characters and flags
    } cases[] = {
        {"behind a space",
         {u"aaa bbb ccc"},
         Width(u"aaa bbb cc"),
         {{8, kFirstOfParagraph | kBrokenAfterSpace}, {3, kLastOfText}}},
        {"not before a space that has no room",
         {u"aaa bbb ccc"},
         std::ceil(Width(u"aaa bbb")),
         {{4, kFirstOfParagraph | kBrokenAfterSpace}, {7, kLastOfText}}},
        {"behind a hyphen",
         {u"well-known"},
         Width(u"well-kn"),
         {{5, kFirstOfParagraph | kBrokenAfterHyphen}, {5, kLastOfText}}},
        {"behind the space that follows a dash",
         {u"aaa — bbb"},
         std::ceil(Width(u"aaa —")),
         {{6, kFirstOfParagraph | kBrokenAfterSpace}, {3, kLastOfText}}},
        {"not before the return behind such a space",
         {u"aaa- \r"},
         std::ceil(Width(u"aaa-")),
         {{6, kFirstOfParagraph | kLastOfParagraph}, {0, kFirstOfParagraph | kLastOfText}}},
        {"not within a word that has letters written as one",
         {u"aaa oﬃce"},
         std::ceil(Width(u"aaa oﬃ")),
         {{4, kFirstOfParagraph | kBrokenAfterSpace}, {4, kLastOfText}}},
        {"not within a word of syllables",
         {u"ሰላም ለሁሉም"},
         std::ceil(Width(u"ሰላም ለሁ")),
         {{4, kFirstOfParagraph | kBrokenAfterSpace}, {4, kLastOfText}}},
        {"within a long word",
         {u"mmmmm"},
         std::ceil(Width(u"mmm")),
         {{3, kFirstOfParagraph | kBrokenAnywhere}, {2, kBeginsInWord | kLastOfText}}},
        {"behind a letter that is wider than the line",
         {u"mm"},
         4,
         {{1, kFirstOfParagraph | kBrokenAnywhere}, {1, kBeginsInWord | kLastOfText}}},
        {"never within a character",
         {u"m\U0001F600"},
         std::ceil(Width(u"m") + 3),
         {{1, kFirstOfParagraph | kBrokenAnywhere}, {2, kBeginsInWord | kLastOfText}}},
        {"never between a syllable and its mark",
         {u"\u304B\u3099\u304B\u3099"},
         std::ceil(Width(u"\u304B\u3099")),
         {{2, kFirstOfParagraph | kBrokenAfterHyphen}, {2, kLastOfText}}},
        {"not before a mark that ends a sentence",
         {u"漢字漢字。漢"},
         std::ceil(Width(u"漢字漢字")),
         {{3, kFirstOfParagraph | kBrokenAfterHyphen}, {3, kLastOfText}}},
        {"not before a closing quote",
         {u"漢字漢字”漢"},
         std::ceil(Width(u"漢字漢字")),
         {{3, kFirstOfParagraph | kBrokenAfterHyphen}, {3, kLastOfText}}},
        {"not behind an opening bracket",
         {u"漢字「漢字"},
         std::ceil(Width(u"漢字「")),
         {{2, kFirstOfParagraph | kBrokenAfterHyphen}, {3, kLastOfText}}},
        {"between words that have no spaces",
         Styled(u"ภาษาไ").Set(PROP_STRIKE, 1).Text(u"ทยง่าย"),
         std::ceil(Width(u"ภาษาไทยง่า")),
         {{7, kFirstOfParagraph | kBrokenAfterHyphen}, {4, kLastOfText}}},
        {"at a soft hyphen",
         Styled(u"aaa").SoftHyphen().Text(u"bbb"),
         std::ceil(Width(u"aaa-")),
         {{4, kFirstOfParagraph | kBrokenAtSoftHyphen}, {3, kBeginsInWord | kLastOfText}}},
        {"not at a soft hyphen when all fits",
         Styled(u"aaa").SoftHyphen().Text(u"bbb"),
         std::ceil(Width(u"aaabbb")),
         {{7, kFirstOfParagraph | kLastOfText}}},
        {"behind a picture rather than within the word beside it",
         Styled(photo + u"aa" + photo + u"bbb"),
         std::ceil(Width(u"aabb")) + 200,
         {{4, kFirstOfParagraph | kBrokenAnywhere}, {3, kBeginsInWord | kLastOfText}}},
        {"before a picture that has no room",
         Styled(photo + u"aa" + photo),
         std::ceil(Width(u"aa")) + 150,
         {{3, kFirstOfParagraph | kBrokenAnywhere}, {1, kBeginsInWord | kLastOfText}}},
        {"before a tab that leads too far",
         Styled(u"aaaaaa").Tab().Text(u"b"),
         40,
         {{6, kFirstOfParagraph | kBrokenAnywhere}, {2, kBeginsInWord | kLastOfText}}},
        {"at breaks",
         Styled(u"a").Break(kPageBreakObject).Text(u"b").Break(kColumnBreakObject),
         400,
         {{2, kFirstOfParagraph | kLastOfParagraph | kEndsWithPageBreak},
          {2, kFirstOfParagraph | kLastOfParagraph | kEndsWithColumnBreak},
          {0, kFirstOfParagraph | kLastOfText}}},
        {"not within the number of a page",
         Styled().Object(kPageNumberObject, u"x", {0, 0, 0, 0}),
         8,
         {{1, kFirstOfParagraph | kLastOfText | kHasPageNumber}}},
    };
    for (const auto& [name, text, width, expected] : cases) {
        SCOPED_TRACE(name);
        // The width comes first because SetText lays out the lines; set afterwards, it would take
        // effect with the next case.
        SetTextWidth(width);
        SetText(text);
        // A wrong count ends the whole test here, so the loop below does not ask for a line that
        // is not there.
        ASSERT_EQ(lines.GetNbLines(), int32_t(expected.size()));
        for (size_t i = 0; i < expected.size(); i++) {
            EXPECT_EQ(lines.GetLine(int32_t(i))->nbChars, expected[i].first) << i;
            EXPECT_EQ(lines.GetLine(int32_t(i))->flags, expected[i].second) << i;
        }
    }
}

TEST_F(LineBreaker, ComputesHeights) {
    SetText(u"a");
    // Taken from a plain line, so that the cases hold whatever height the font has.
    const int32_t height = lines.GetLine(0)->height;
    // Line spacing counts in tenths, and the part that is added or taken away is rounded down:
    // from a height of 14, a spacing of 15 gives 14 + 7 = 21, and 8 gives 14 - 28 / 10 = 12.
    const struct {
        int32_t id, value, height;
    } cases[] = {{PROP_LINE_SPACING, 15, height + height / 2},
                 {PROP_LINE_SPACING, 8, height - 2 * height / 10},
                 {PROP_BORDER_TOP, 1, height + 8},
                 {PROP_BORDER_EACH_BOTTOM, 1, height + 16}};
    for (const auto& [id, value, expected] : cases) {
        SetText(Styled().Set(id, value).Text(u"a"));
        EXPECT_EQ(lines.GetLine(0)->height, expected) << id;
    }
}
