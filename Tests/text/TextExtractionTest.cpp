/*
 * Checks what goes into an engine's text and what readers get out of it: plain text coming in,
 * then plain, mapped and spelling text, counts and indents going out. Each test builds a
 * TextSample from its bracket notation and compares results with written-out values. Places in
 * them count characters, where an object takes one and a property none. The test of counts asks
 * the wc program through Python instead, and needs both on the machine.
 */
#include "text/xVergoTextExtraction.h"

#include "TextSample.h"
#include "support/RunCommand.h"
#include "text/xVergoObjects.h"

#include <gtest/gtest.h>

using namespace oldpack;

// Each row is converted without and with controls kept. CR, LF and CR LF become one return each,
// but LF CR becomes two, as 4||5 shows. U+0003 is dropped, or becomes the bell character where
// controls are kept. Private characters from U+F000 go by their low byte: U+F041 is A, U+F00D a
// return.
TEST(TextExtraction, PlainCharactersBecomeStyledText) {
    const struct {
        std::u16string_view plain;
        const char *text, *withControls;
    } cases[] = {
        {u"a\tb", "a[16000]b", "a[16000]b"},
        {u"soft\u00ADhyphen", "soft[24002]hyphen", "soft[24002]hyphen"},
        {u"1\r2\n3\r\n4\n\r5", "1|2|3|4||5", "1|2|3|4||5"},
        {u"\uFEFFa\u0003b", "ab", "a\ab"},
        {std::u16string_view(u"a\0b", 3), "ab", "ab"},
        {u"\uF041\uF00D\uF00A\uF009\uF000\uF0AD", "A|[16000][24002]", "A|[16000][24002]"},
    };
    for (const auto& [plain, text, withControls] : cases)
        for (const bool keep : {false, true}) {
            TextSample sample;
            sample.engine.SetText(ConvertTextToData(plain, keep));
            EXPECT_EQ(sample.Describe(), keep ? withControls : text);
        }
}

// An insertion at each place, and what readers of characters get.
TEST(TextExtraction, ReadersGetCharacters) {
    TextSample sample("<0=1>a[16000]b|c[24002]d[24004]");
    xVergoEngine& text = sample.engine;
    text.Select(text.GetNbChars(), text.GetNbChars());
    InsertObject(text, MakePageNumber(3));
    text.Insert(u"\u00E9");

    VText all, lines, selected;
    WritePlainText(text, all, false, false);
    EXPECT_EQ(all.CreateCFString(), u"a\tb\rc\u00ADd\ri\u00E9");
    WritePlainText(text, lines, false, true);
    EXPECT_EQ(lines.CreateCFString(), u"a\tb\r\nc\u00ADd\r\ni\u00E9");
    text.Select(2, 5);
    WritePlainText(text, selected, true, false);
    EXPECT_EQ(selected.CreateCFString(), u"b\rc");
}

TEST(TextExtraction, MapsObjectsToCharacters) {
    TextSample sample("a[24004]b[24003][24002][24001][24006][24007]c");
    xVergoEngine& text = sample.engine;
    InsertObject(text, MakePageNumber(0));
    text.Insert(u"\u00A0");
    // The page number inserted in front stays outside the selection, so the first mapped character
    // is the no-break space, written as _.
    text.Select(1, text.GetNbChars());
    xVergoObjectCharacters characters{'P', 'C', '-', '_', 'p'};
    xVergoMappedText mapped = WriteMappedText(text, characters);
    EXPECT_EQ(mapped.text, u"_aPbC-valuevaluec");
    EXPECT_TRUE(mapped.objects.empty());
    characters.expression = 'E';
    characters.pageNumber = '#';
    text.SelectAll();
    mapped = WriteMappedText(text, characters);
    EXPECT_EQ(mapped.text, u"#_aPbC-Evaluec");
    ASSERT_EQ(mapped.objects.size(), 2u);
    EXPECT_EQ(mapped.objects[0].position, 0);
    // Places count in the mapped text: E stands at 7, behind #_aPbC-. Breaks and the soft hyphen
    // are replaced without being listed.
    EXPECT_EQ(mapped.objects[1].position, 7);
    EXPECT_EQ(mapped.objects[1].character, 'E');
}

TEST(TextExtraction, SpellingGetsWordsWithTheirPlaces) {
    TextSample sample("one|a[24002]b [24005] wxrd [24004]next");
    xVergoEngine& text = sample.engine;
    text.Select(11, 11);
    const xVergoSpellingText paragraph = GetSpellingText(text, true);
    EXPECT_EQ(paragraph.text, "ab value wxrd \r");
    // Start and end of the object's value in the text handed out. The soft hyphen is dropped from
    // that, so these offsets, like the word's 9 to 13, differ from places in the engine.
    EXPECT_EQ(paragraph.objects, (std::vector<int32_t>{3, 8}));
    EXPECT_EQ(paragraph.wordStart, 9);
    EXPECT_EQ(paragraph.wordEnd, 13);
    EXPECT_EQ(GetSpellingText(text, false).text, "one\rab value wxrd \rnext");
    text.Select(4, 5);
    EXPECT_EQ(GetSpellingText(text, false).text, "a");
    // Spelling text has one Mac Roman byte a character: U+00E9 is 8E, the fi ligature DE, and what
    // that set lacks becomes a question mark.
    text.Insert(u"\u00E9\u4E2D\uFB01");
    text.Select(4, 7);
    EXPECT_EQ(GetSpellingText(text, false).text, "\x8E?\xDE");
}

TEST(TextExtraction, CountsAsWcDoes) {
    const std::string plain = "two  words\r\rand\tthree more\rlast";
    // wc counts line feeds, so the returns are handed over as such. It finds 3 of them, but the
    // text has 4 paragraphs, as the last one ends without a return.
    std::istringstream expected =
        RunPython("import subprocess\n"
                  "text = b'two  words\\n\\nand\\tthree more\\nlast'\n"
                  "print(subprocess.run(['wc', '-lwm'], input=text, capture_output=True).stdout.decode())");
    int32_t lines, words, characters;
    expected >> lines >> words >> characters;
    TextSample sample;
    sample.engine.SetText(ConvertTextToData(VText(std::u16string(plain.begin(), plain.end())).CreateCFString()));
    const xVergoStatistics counts = CountStatistics(sample.engine);
    EXPECT_EQ(counts.paragraphs, lines + 1);
    EXPECT_EQ(counts.words, words);
    EXPECT_EQ(counts.characters, characters);

    sample.engine.SetText(
        TextSample::Parse("a[24004]b[24003][24000][24001][24001][24005][24006][24007][24008][24002]"));
    const xVergoStatistics objects = CountStatistics(sample.engine);
    EXPECT_EQ(objects.words, 2);
    EXPECT_EQ(objects.expressions, 2);
    for (const int32_t count :
         {objects.pageBreaks, objects.columnBreaks, objects.pageNumbers, objects.dates, objects.hyperlinks,
          objects.htmlExpressions, objects.rtfExpressions, objects.softHyphens})
        EXPECT_EQ(count, 1);
}

TEST(TextExtraction, TellsIndentsInUse) {
    // Left, first line, right of three paragraphs.
    TextSample sample("<35=10><36=-5><37=30>a|<35=20><36=15><37=0>b<8=20>c|<35=40><36=0>d");
    xVergoEngine& text = sample.engine;
    using enum xVergoIndents;
    // Each pair is added up by paragraph, and the largest sum counts. A negative first line adds
    // nothing: the first paragraph gives 10 and 30, not 5 and 25. In 0 to 3, the 20 + 15 of the
    // second wins over 10. The range 1 to 2 ends where the second begins and leaves it out.
    const struct {
        int32_t start, end, firstAndLeft, firstAndRight, leftAndRight, smallestFirst;
    } cases[] = {{0, 0, 10, 30, 40, -5},
                 {1, 2, 10, 30, 40, -5},
                 {0, 3, 35, 30, 40, -5},
                 {3, 3, 35, 15, 20, 15},
                 {5, 6, 40, 0, 40, 0}};
    for (const auto& [start, end, firstAndLeft, firstAndRight, leftAndRight, smallestFirst] : cases) {
        text.Select(start, end);
        EXPECT_EQ(GetSelectedIndentation(text, kFirstAndLeft), firstAndLeft) << start;
        EXPECT_EQ(GetSelectedIndentation(text, kFirstAndRight), firstAndRight) << start;
        EXPECT_EQ(GetSelectedIndentation(text, kLeftAndRight), leftAndRight) << start;
        EXPECT_EQ(GetPropertyExtreme(text, PROP_FIRST_INDENT, true, false), smallestFirst) << start;
    }
    EXPECT_EQ(GetMaxIndentation(text), 40);
    // b has the default size 12 and c has 20. The third argument limits the search to the
    // selection; without it the left indent found is the last paragraph's 40, not the selected 20.
    text.Select(2, 4);
    EXPECT_EQ(GetPropertyExtreme(text, PROP_SIZE, true, true), 20);
    EXPECT_EQ(GetPropertyExtreme(text, PROP_SIZE, true, false), 12);
    EXPECT_EQ(GetPropertyExtreme(text, PROP_LEFT_INDENT, false, true), 40);
    EXPECT_TRUE(UsesPropertyValue(text, PROP_SIZE, 20));
    EXPECT_TRUE(UsesPropertyValue(text, PROP_SIZE, 12));
    EXPECT_FALSE(UsesPropertyValue(text, PROP_SIZE, 21));
}
