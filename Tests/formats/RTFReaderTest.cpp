/*
 * Reads small RTF documents written out as strings and checks what the reader makes of them: plain
 * text, properties of characters and paragraphs, tables, fields, pictures and the page. Most tests
 * are tables of cases run through one loop, where OpenRTF fills a document and the result is read
 * back from its engine, its parameters or its measured pages. A plain call of OpenRTF replaces
 * what the document held, so many loops share one document; a third argument of true inserts at
 * the selection instead. Measures in RTF are twentieths of a point, and expected values are mostly
 * whole points, so 1440 is expected as 72. The last test looks up control words directly, without
 * a document.
 */
#include "formats/FormatDocuments.h"

#include "core/VScalars.h"
#include "document/xVergoWriting.h"
#include "formats/rtf/xVergoRTFWords.h"
#include "formats/xVergoFields.h"
#include "text/xVergoObjects.h"
#include "text/xVergoTextPictures.h"

#include <gtest/gtest.h>

using namespace oldpack;
using namespace std::string_literals;

// The blank behind 1252 ends that control word and is swallowed with it, so a body may begin with
// a letter or a digit and lose nothing. The brace added at the end closes the document, so a body
// has to close the groups it opens, or the result would be kRepaired rather than kDone. A body may
// hold zero bytes, since its length comes from the view.
static std::string Document(std::string_view inBody) {
    return "{\\rtf1\\ansi\\ansicpg1252 " + std::string(inBody) + "}";
}

// Paragraph ends show as \n and cells as tabs in the expected text. A single \par at the very end
// adds nothing, as in "d\\par", because it closes the paragraph that is already there.
TEST(RTFReader, ReadsText) {
    const struct {
        std::string_view body, text;
    } cases[] = {
        {"a\\par b\\line c\\\nd\\par", "a\nb\nc\nd"}, // the last end is not a paragraph of its own
        {"a\\tab b\tc\r\nd", "a\tb\tcd"},
        {"\\{\\}\\\\\\~x\\_\\emdash\\par-x", "{}\\\u00A0x\u2011\u2014\n-x"},
        {"a\\cell b\\cell\\row c", "a\tb\t\nc"},
        {"a\\par\\sect b\\sect c", "a\nb\nc"},
        {"{\\listtext\\pard\\plain\\tab}a\\par{\\listtext 1.\\tab}b\\tab", "a\n1.\tb\t"},

        // Characters with what stands for them.
        {"\\u233\\'e9t\\u233 ?", "été"},
        {"\\uc2\\u233 ##t{\\uc0\\u233}\\u233 ##!", "étéé!"},
        {"{\\u233}?\\u-10179?\\u-8704?", "é?😀"},
        {"\\u233\\{x", "éx"},
        {"\\u x", "x"},
        {"\\u8364\\tab 100\\u8364\\par 100", "€\t100€\n100"}, // which stand for nothing else
        {"a\\'01\\'1f\\'00b\\'09c\\'0dd\\u7?e{\\fonttbl{\\f1 A\\'02;}}", "ab\tc\nde"},

        // Character sets: of the document, and of fonts.
        {"\\'80\\'93", "€“"},
        {"\\mac x", "x"},
        {"{\\fonttbl{\\f0\\fcharset204 A;}{\\f1\\fcharset128 B;}{\\f2\\cpg1253 C;}}\\f0\\'cf{\\f1\\'82\\'a0\\'83A}"
         "\\'cf\\f2\\'e1",
         "ПあアПα"},
        {"{\\fonttbl{\\f0\\fcharset78 A;}{\\f1\\fcharset79 B;}{\\f2\\fcharset80 C;}{\\f3\\fcharset81 D;}}"
         "\\f0\\'82\\'a0\\f1\\'b0\\'a1\\f2\\'b0\\'a1\\f3\\'a4\\'40",
         "あ가啊一"}, // of Macs

        // Groups of no interest, and of every interest.
        {"a{\\*\\unknown b{c}\\}d}e{\\unknown f}g", "aefg"},
        {"a{\\info{\\title b}}{\\*\\generator c;}d", "ad"},
        {"{a\\*\\cs7 b\\zwnj c}{\\*\\cs7 d}", "ab\u200Ccd"},
        {"1\\rtlmark a\\u1488?\\rtlmark", "1aא\u200F"}, // where no such letter stands, it would turn the paragraph
        {"a{\\shp{\\*\\shpinst{\\sp{\\sn pib}{\\sv {\\pict\\pngblip 00}}}}}b{\\sp{\\sn x}{\\sv {\\pict 00}}}c", "abc"},
        {"a{\\pict{\\*\\blipuid 00ff}\\picw1 0}b", "ab"},
        {"a{\\field{\\*\\fldinst{ FILENAME \\\\p}}{\\fldrslt{b}}}c", "abc"},
        {"{\\field{\\*\\fldinst SYMBOL 149 \\\\f \"Arial\" \\\\s 10}{\\fldrslt\\fs20}}a", "•a"},
        {"{\\fonttbl{\\f0\\fcharset2 Symbol;}{\\f1 Symbol;}}\\f0\\u61523?\\'b4\\f1 m\\\\\\'ad\\~", "Σ×µ∴↑\u00A0"},
        {"{\\fonttbl{\\f0\\fcharset2 Wingdings;}}\\f0\\'fc\\'b9", "✓\uF0B9"}, // nothing else is quite that clock
        {"{\\listtext\\u61623?\\tab}a", "•\ta"},                              // without its font
        {"a{\\field{\\*\\fldinst TIME}{\\fldrslt 12:00}}b", "a12:00b"},
        {"a\\pgnucrm\\chpgn{\\deleted\\chpgn}b", "aIb"},
        {"a{\\field{\\*\\fldinst{IF {\\field{\\*\\fldinst PAGE}{\\fldrslt 1}} = 1}}{\\fldrslt b}}c", "abc"},
        {"a\\bin3 }{\\b", "ab"},

        // Without a result, a part of the instruction is shown.
        {"a{\\field{\\*\\fldinst{ MACROBUTTON x [Go {\\deleted up}{\\v back}on]}}{\\fldrslt{ }}}b", "a[Go on]b"},
        {"{\\field{\\*\\fldinst MACROBUTTON x a \\\\* MERGEFORMAT}{\\fldrslt b}}", "b"},
        {"{\\field{\\*\\fldinst GOTOBUTTON x \\\\* MERGEFORMAT ({\\field{\\*\\fldinst{PAGEREF x}}{\\fldrslt 2}})}}",
         "(2)"},
        {"{\\field{\\*\\fldinst EQ \\\\* \"Font:A B\" \\\\O\\\\ad(\\\\s\\\\up 9(x,y),1,234)}{\\fldrslt}}", "1,234"},
        {"{\\field{\\*\\fldinst EQ \\\\o(\\u9675?;1)}{\\fldrslt}}{\\field{\\*\\fldinst EQ \\\\f(a,b)}{\\fldrslt}}",
         "1"},
        {"a{\\field{\\*\\fldinst SET x 5}{\\fldrslt 5}}b", "ab"},

        // What was chosen in a form.
        {"{\\field{\\*\\fldinst FORMDROPDOWN {\\*\\formfield{{\\*\\ffl "
         "a}{\\*\\ffl\\'e9}\\ffres1\\ffdefres0}}}{\\fldrslt}}",
         "é"},
        {"{\\field{\\*\\fldinst FORMCHECKBOX {\\*\\formfield{\\ffres25\\ffdefres1}}}{\\fldrslt}}", "☑"},
        {"{\\field{\\*\\fldinst FORMCHECKBOX {\\*\\formfield{\\ffres25}}}{\\fldrslt}}", "☐"},
        {"a{\\ffl{\\fldinst{}}b}c", "ac"},

        // A paragraph that would begin from the left gets a mark that turns it.
        {"\\rtlpar 1 a\\par\\u1488?b\\par\\par\\ltrpar c\\par\\rtlpar\\pard d", "\u200F1 a\nאb\n\nc\nd"},

        // Tracked changes are taken as they would be.
        {"a{\\deleted b\\tab\\u233?\\'e9\\par}c{\\revised d}", "acd"},
        {"a\\deleted b\\deleted0 c\\deleted d\\plain e", "ace"},
        {"a{\\deleted{\\field{\\*\\fldinst PAGE}{\\fldrslt 1}}{\\field{\\*\\fldinst HYPERLINK \"b\"}{\\fldrslt c}}}d",
         "ad"},
    };
    // The document is shared by the cases on purpose: a character set, a font or a skip count that
    // outlived its reading would show up in the next case.
    xVergoDocument document;
    for (const auto& [body, text] : cases) {
        // A failed EXPECT lets the loop go on, so one run names each body that went wrong, which
        // is printed behind the failure.
        EXPECT_EQ(OpenRTF(document, Document(body)), kDone) << body;
        EXPECT_EQ(TextOf(document.GetEngine()), text) << body;
        // The text can be right while the runs and paragraphs beneath it don't add up, so the
        // engine checks itself after each case.
        EXPECT_TRUE(document.GetEngine().CheckConsistency());
    }
}

// A page can begin because of \page, \sect or \pagebb, and two of them at the same place must not
// leave an empty page between them: "a\\page\\pard\\pagebb b" makes two pages, not three.
TEST(RTFReader, BreaksPagesBeforeParagraphs) {
    const struct {
        std::string_view body;
        // Counting characters shows how a break was stored. In the first case a, b and c with two
        // paragraph ends make 5, so \pagebb itself adds no character. In the third, \page takes
        // the place of a paragraph end: a, the break and b make 3. What is computed, such as a
        // page number, counts as one.
        int32_t pages, characters;
    } cases[] = {{"a\\par\\pard\\pagebb b\\par\\pard c", 2, 5},
                 {"\\pagebb a\\par\\pard\\pagebb0 b", 1, 3},
                 {"a\\page\\pard\\pagebb b", 2, 3},
                 {"{\\header a\\par\\pagebb b}c", 1, 1},
                 {"\\sectd a\\par\\sect\\sectd b\\sect c", 3, 5},
                 {"\\sectd\\sbknone a\\sect b\\sect\\sectd\\sbknone c\\sect", 1, 5},
                 {"a\\page\\sect\\sectd b", 2, 3},
                 {"a\\sect\\sectd{\\field{\\*\\fldinst PAGE}}", 2, 3},
                 {"a\\sect\\sectd\\trowd\\cellx4000\\intbl\\chpgn\\cell\\row", 2, 5},
                 {"a\\sect\\sectd{\\field{\\*\\fldinst SYMBOL 149 \\\\f \"Arial\"}}", 2, 3}};
    xVergoDocument document;
    for (const auto& [body, pages, characters] : cases) {
        // ASSERT leaves the whole test at the first failure, since counting pages of a document
        // that wasn't read would only add noise.
        ASSERT_EQ(OpenRTF(document, Document(body)), kDone) << body;
        // Pages come out of the layout, so measuring has to be done before they are counted.
        document.UpdateMeasuring();
        EXPECT_EQ(document.GetPages().GetPageCount(), pages) << body;
        EXPECT_EQ(document.GetEngine().GetNbChars(), characters) << body;
        EXPECT_TRUE(document.GetEngine().CheckConsistency());
    }
}

// These cases write their own headers instead of using Document, which would fix the character set
// to 1252.
TEST(RTFReader, TakesTheDocumentsCharacterSet) {
    // Font 0 claims the western set and font 1 the Japanese one, and the \f0 at the end leaves
    // font 0 chosen for what is appended. The byte e9 tells the sets apart: it is é in 1252 but й
    // in 1251. So behind \ansicpg1251 an é proves that the font's set was used, and a й that the
    // document's was.
    const std::string western = "{\\fonttbl{\\f0\\fcharset0 A;}{\\f1\\fcharset128 B;}}\\f0";
    const struct {
        // These are strings rather than views because most are put together while the table is
        // built; a view of such a sum would outlive it.
        std::string data, text;
    } cases[] = {{"{\\rtf1\\mac \\'8e}", "é"},
                 {"{\\rtf1\\ansi \\'e9}", "é"},
                 {"{\\rtf1\\ansi\\ansicpg932 \\'82\\'a0}", "あ"},
                 {"{\\rtf1\\ansi\\ansicpg99999 \\'e9}", "é"},
                 // Western fonts have their own.
                 {"{\\rtf1\\ansi\\ansicpg932" + western + "\\'e9\\'92\\f1\\'82\\'a0}", "é’あ"},
                 {"{\\rtf1\\ansi\\ansicpg1251" + western + "\\'e9}", "é"},
                 {"{\\rtf1\\ansi\\ansicpg1255" + western + "\\'f9}", "ש"}, // which has its letters there, too
                 {"{\\rtf1\\ansi\\ansicpg1251\\deff0" + western + "\\plain\\'e9}", "é"},
                 {"{\\rtf1\\ansi\\ansicpg1251\\deff5" + western + "\\plain\\'e9}", "й"}, // there is no such font
                 {"{\\rtf1\\ansi\\ansicpg1251{\\fonttbl{\\f0\\fcharset0 Arial Cyr;}}\\f0\\'e9}", "й"},
                 {"{\\rtf1\\mac" + western + "\\'8e}", "é"},
                 {"{\\rtf1\\ansi\\ansicpg65001" + western + "\\'c3\\'a9{\\b\\'e9}}", "éé"},
                 {"{\\rtf1\\ansi\\ansicpg65001" + western + "\\'c3\\'a9\\'c3}", "é\uFFFD"}};
    xVergoDocument document;
    for (const auto& [data, text] : cases) {
        // Bytes that make no character are no damage to the file: a lone c3 in UTF-8 becomes
        // U+FFFD, and the result is still kDone.
        EXPECT_EQ(OpenRTF(document, data), kDone);
        EXPECT_EQ(TextOf(document.GetEngine()), text) << data;
    }
}

// The document ends with the brace that closes its first group, and what follows is ignored, be it
// text, a zero byte or another brace. A zero byte inside the document is skipped and doesn't end
// it.
TEST(RTFReader, KnowsWhereTheDocumentEnds) {
    const struct {
        // The s behind some literals keeps their zero bytes; as plain literals they would end at
        // the first one, and the case would test something else.
        std::string data;
        // kDone needs the closing brace. When the data stops early or a hex number is broken, the
        // result is kRepaired if some text was read and kDamaged if none was. Data that doesn't
        // begin like RTF is kWrongKind. The million opening braces check that depth is limited:
        // the b inside them is dropped, and the reader has to come back at all.
        int32_t result;
        std::string text;
    } cases[] = {{"{\\rtf1 a}\0{b}"s, kDone, "a"},
                 {"{\\rtf1 a\0b}"s, kDone, "ab"},
                 {"{\\rtf1 a}}b", kDone, "a"},
                 {"\xEF\xBB\xBF\r\n{\\rtf1 a}", kDone, "a"},
                 {"{\\ansi a\\pict\\pngblip 00}b", kDone, "ab"},
                 // What was read of damaged data stays.
                 {"{\\rtf1 a", kRepaired, "a"},
                 {"{\\rtf1 a{\\b b\\par c", kRepaired, "ab\nc"},
                 {"{\\rtf1 a\\", kRepaired, "a"},
                 {"{\\rtf1 a{\\*\\x b}", kRepaired, "a"},
                 {"{\\rtf1 a{\\pict\\pngblip 00", kRepaired, "a"},
                 {"{\\rtf1 a{\\pict\\pngblip\\bin9999999 00}}", kRepaired, "a"},
                 {"{\\rtf1 a\\'4x b}", kRepaired, "a4x b"},
                 {"{\\rtf1 a\\'e9\\'", kRepaired, "aé"},
                 {"{\\rtf1 a" + std::string(1000000, '{') + "b", kRepaired, "a"},
                 {"{\\rtf1", kDamaged, ""},
                 {"{\\rtf1" + std::string(1000000, '{'), kDamaged, ""},
                 {"a", kWrongKind, ""}};
    for (const auto& [data, result, text] : cases) {
        // Each case gets a new document here, since some expect an empty text: after a reading
        // that fails, text from the case before could otherwise still be there.
        xVergoDocument document;
        // Only the beginning is printed, as some of the data is a million characters long.
        EXPECT_EQ(OpenRTF(document, data), result) << data.substr(0, 40);
        EXPECT_EQ(TextOf(document.GetEngine()), text);
    }
}

TEST(RTFReader, FormatsCharacters) {
    // Colours are numbered from the empty entry before the first semicolon, which is 0, so \cf1 is
    // black and \cf2 is 255, 1, 2. Font 2 has groups before and behind its name, and neither may
    // end up in it.
    const std::string tables = "{\\fonttbl{\\f0 Times;}{\\f2\\froman{\\*\\panose 02}Courier New{\\*\\falt x};}}"
                               "{\\colortbl;\\red0\\green0\\blue0;\\red255\\green1\\blue2;}";
    const struct {
        std::string_view body;
        // Colours hold red in the lowest byte, so 255, 1, 2 is 0x0201FF. Sizes are given in half
        // points: \fs200 is 100. A size of 0 falls back to 12, and \fs99999 is held at 255.
        // Numbers beyond the colour table give the default, 0 for text and -1 for its background.
        int32_t id, value;
    } cases[] = {{"\\b x", PROP_BOLD, 1},
                 {"\\b\\b0 x", PROP_BOLD, 0},
                 {"{\\b y}x", PROP_BOLD, 0},
                 {"\\b\\plain x", PROP_BOLD, 0},
                 {"\\uldb x", PROP_UNDERLINE, 3},
                 {"\\up6 x", PROP_VERTICAL, 1},
                 {"\\up0 x", PROP_VERTICAL, 0},
                 {"\\scaps1 x", PROP_CAPS, 2},
                 {"\\striked x", PROP_STRIKE, 1},
                 {"\\striked1\\striked0 x", PROP_STRIKE, 0},
                 {"\\strike\\striked0 x", PROP_STRIKE, 1}, // once, not twice
                 {"\\fs200 x", PROP_SIZE, 100},
                 {"\\fs0 x", PROP_SIZE, 12},
                 {"\\fs99999 x", PROP_SIZE, 255},
                 {"\\cf2 x", PROP_TEXT_COLOR, 0x0201FF},
                 {"\\cf3 x", PROP_TEXT_COLOR, 0},
                 {"\\cf2\\v x", PROP_TEXT_COLOR, 0xCCCCCC}, // hidden
                 {"\\v\\cf2\\v0 x", PROP_TEXT_COLOR, 0x0201FF},
                 {"\\cf-1 x", PROP_TEXT_COLOR, 0},
                 {"\\highlight2 x", PROP_BACK_COLOR, 0x0201FF},
                 {"\\highlight2\\chcbpat1 x", PROP_BACK_COLOR, 0x0201FF},
                 {"\\highlight300 x", PROP_BACK_COLOR, -1},
                 {"\\chcbpat1 x", PROP_TEXT_COLOR, 0xFFFFFF}, // white on black
                 {"\\cbpat2 x", PROP_PARA_BACK_COLOR, 0x0201FF},
                 // Labels behind what formats their paragraph look like that; others stand before it.
                 {"\\pard\\plain\\fs16\\pagebb{\\listtext\\pard\\plain 1}", PROP_SIZE, 8},
                 {"\\pard\\plain\\fs48 x\\par{\\listtext\\pard\\plain 1}", PROP_SIZE, 12}};
    xVergoDocument document;
    for (const auto& [body, id, value] : cases) {
        ASSERT_EQ(OpenRTF(document, Document(tables + std::string(body))), kDone);
        // The last character is the one looked at, so a case may put other text first: in "{\\b
        // y}x" the x shows that the bold ended with its group.
        const int32_t last = document.GetEngine().GetNbChars() - 1;
        EXPECT_EQ(PropertyAt(document.GetEngine(), last, id), value) << body;
    }
    ASSERT_EQ(OpenRTF(document, Document(tables + "\\f2 x")), kDone);
    VText font;
    // The property is a number in the document's own list of fonts, not the 2 of the RTF, so the
    // name is what can be compared.
    document.GetFonts().GetFontName(PropertyAt(document.GetEngine(), 0, PROP_FONT), font);
    EXPECT_EQ(font.ToUTF8(), "Courier New");
}

// RTF gives a run two looks, one for letters from left to right and one for those from right to
// left, and each character has to take the one that suits it.
TEST(RTFReader, HebrewHasALookOfItsOwn) {
    // Here \rtlch\afs48 gives Hebrew and Arabic 24 points and \ltrch\fs20 gives the rest 10. The
    // cases then change one of the two and check that the other stays.
    const std::string office = "\\pard\\plain\\rtlch\\afs48\\af9\\ltrch\\fs20",
                      page = "{\\field{\\*\\fldinst PAGE}{\\fldrslt 1}}";
    // The second string has an entry for each character: its size, with a b if it is bold. In the
    // second case "1a" is 10 10, the Hebrew letter 24, and the digit and the page number behind it
    // are 24 as well, because they go with the Hebrew before them. The digit isn't bold, as its \b
    // was meant for the other look. The last a is 10 again.
    const std::pair<std::string, std::string_view> cases[] = {
        {office + "{\\u1488?}{\\loch\\b a}{\\ltrch\\rtlch\\ab\\u1575?}", "24 10b 24b"},
        {office + "{\\loch 1a}{\\u1488?}{\\loch\\b 1}" + page + "{\\loch a}", "10 10 24 24 24 10"},
        {office + "{\\rtlch\\ab\\ltrch a\\u1488?}{\\b\\fs60\\u1488?}\\plain\\u1488?", "10 24b 30b 12"},
        // Others say without an a what the next text has.
        {"\\fs20{\\rtlch\\fcs1\\ab\\ltrch\\fcs0\\u1488?}{\\ltrch\\fcs1\\ab0\\rtlch\\fcs0\\b\\u1488?}", "10 10b"},
        {office + "{\\ltrch\\ab0\\rtlch\\b\\fs30\\u1488?}", "15b"},
        {"\\b\\fs20\\rtlch\\u1488?\\ltrch a", "10b 10b"}};
    for (const auto& [body, looks] : cases) {
        xVergoDocument document;
        ASSERT_EQ(OpenRTF(document, Document(body)), kDone);
        EXPECT_EQ(LooksOf(document.GetEngine()), looks) << body;
    }
}

// Paragraph properties hold for the whole paragraph, even when their word comes behind its text,
// as in "x\\qc\\par y", and they go on into the next one until \pard or the end of the group.
TEST(RTFReader, FormatsParagraphs) {
    const struct {
        std::string_view body;
        // The properties are read at characters 0 and 2, with the paragraph end between them at 1.
        // Where there is a label, as in "{\\listtext 1\\tab}{\\fs40 x}", 0 is the label, 1 its tab
        // and 2 the text. Line spacing is in tenths of a line of 240: 360 gives 15, 100 would give
        // 4 and is raised to 10, and 4800 would give 200 and is held at 100. An indent too large
        // for its field becomes INT16_MAX.
        int32_t id, first, second; // in the paragraphs "x" and "y"
    } cases[] = {{"\\qc x\\par y", PROP_ALIGNMENT, 1, 1},
                 {"x\\qc\\par y", PROP_ALIGNMENT, 1, 1},
                 {"{\\qr x\\par}y", PROP_ALIGNMENT, 2, 0},
                 {"\\ql\\phmrg\\posxr x\\par\\pard y", PROP_ALIGNMENT, 2, 0}, // a frame
                 {"\\qj x\\par\\pard y", PROP_ALIGNMENT, 3, 0},
                 {"\\li1440\\fi-360 x\\par\\li99999999 y", PROP_LEFT_INDENT, 72, INT16_MAX},
                 {"\\li1440\\fi-360 x\\par\\fi1 y", PROP_FIRST_INDENT, -18, 0},
                 {"\\rtlpar\\qr\\li20\\lin40\\u1488?\\par\\ql y", PROP_LEFT_INDENT, 2, 0},
                 // A label that has no look of its own, and its text.
                 {"\\pard\\plain\\fs24{\\listtext\\pard\\plain  1\\tab}{\\fs40 x}", PROP_SIZE, 20, 20},
                 {"\\pard\\plain\\fs24{\\listtext\\pard\\plain  1\\tab}{\\fs40 x}y", PROP_SIZE, 12, 20},
                 {"\\pard\\plain\\fs24{\\listtext 1\\tab}{\\fs40 x}", PROP_SIZE, 12, 20},
                 {"\\pard\\plain\\fs24{\\listtext\\plain 1\\tab}{\\rtlch\\afs40\\u1488?}", PROP_SIZE, 12, 20},
                 {"\\sl-360 x\\par\\sl360 y", PROP_LINE_SPACING, 15, 15},
                 {"\\sl100 x\\par\\sl4800 y", PROP_LINE_SPACING, 10, 100},
                 {"\\brdrb x\\par y", PROP_BORDER_BOTTOM, 1, 0},
                 {"\\brdrb\\brdrnone x\\par\\brdrb\\brdrs\\clbrdrb\\brdrnone y", PROP_BORDER_BOTTOM, 0, 1},
                 {"\\brdrs\\brdrw15 x\\par\\brdrw30 y", PROP_BORDER_STYLE, 0, 1},
                 {"\\brdrs\\brdrw45 x\\par\\brdrdot\\brdrw45 y", PROP_BORDER_STYLE, 2, 5}};
    xVergoDocument document;
    for (const auto& [body, id, first, second] : cases) {
        ASSERT_EQ(OpenRTF(document, Document(body)), kDone);
        EXPECT_EQ(PropertyAt(document.GetEngine(), 0, id), first) << body;
        EXPECT_EQ(PropertyAt(document.GetEngine(), 2, id), second) << body;
    }

    // \tqr and \tldot belong to the next \tx alone, so the stop at 400 is a plain one again. \pard
    // drops both stops, and y is left with its own at 600, which is 30 points.
    ASSERT_EQ(OpenRTF(document, Document("\\tqr\\tldot\\tx200\\tx400 x\\par\\pard\\tx600 y")), kDone);
    xVergoEngine& engine = document.GetEngine();
    // Tab stops are those of the paragraph with the selection, so each paragraph is selected
    // before its stops are read.
    engine.Select(0, 1);
    ASSERT_EQ(engine.GetCurrentTabCount(), 2);
    EXPECT_EQ(engine.GetCurrentTab(0), (xVergoTab{10, '.', xVergoTab::kRight}));
    EXPECT_EQ(engine.GetCurrentTab(1), (xVergoTab{20, 0, xVergoTab::kLeft}));
    engine.Select(2, 3);
    ASSERT_EQ(engine.GetCurrentTabCount(), 1);
    EXPECT_EQ(engine.GetCurrentTab(0), (xVergoTab{30, 0, xVergoTab::kLeft}));
}

// A row is a paragraph with tab stops where its cells are: one for the text, and with rules, one where the cell ends.
TEST(RTFReader, ShowsTables) {
    xVergoDocument document;
    // Two cells of 100 points each, with 5 points between their edges and their text. The second
    // has a rule at its left, which needs a tab stop of its own at 100, and one below.
    const std::string_view row = "\\trowd\\trgaph100\\cellx2000\\clbrdrl\\brdrs\\brdrw10\\clbrdrb\\brdrs\\cellx4000";
    ASSERT_EQ(OpenRTF(document, Document(std::string(row) +
                                         "\\pard\\intbl a\\cell\\pard\\intbl\\qr b\\par{\\field{\\*\\fldinst "
                                         "PAGE}}\\cell{" +
                                         std::string(row) + "\\row}\\pard\\qc after")),
              kDone);
    xVergoEngine& engine = document.GetEngine();
    // In the first line the tabs lead to the text of the first cell, to the rule and to the text
    // of the second cell. The second cell has two paragraphs, so a second line follows in which
    // the first cell is empty. The second \trowd, before \row, repeats the definition and must not
    // start another row.
    EXPECT_EQ(TextOf(engine), "\ta\t\tb\n\t\t\t1\nafter");
    EXPECT_EQ(PropertyAt(engine, 1, PROP_BORDER_BOTTOM), 0); // the cell goes on
    // The \qr of the second cell must not reach the row's paragraph, which also holds the first
    // cell. It shows in the kind of that cell's tab stop instead.
    EXPECT_EQ(PropertyAt(engine, 1, PROP_ALIGNMENT), 0);
    ASSERT_EQ(engine.GetCurrentTabCount(), 4);
    EXPECT_EQ(engine.GetCurrentTab(0), (xVergoTab{5, 0, xVergoTab::kLeft}));
    EXPECT_EQ(engine.GetCurrentTab(1), (xVergoTab{100, 0, xVergoTab::kBar}));
    // Text aligned to the right ends at the cell's right edge less the gap: 200 - 5 = 195.
    EXPECT_EQ(engine.GetCurrentTab(2), (xVergoTab{195, 0, xVergoTab::kRight}));
    // Character 7 is a tab in the second line, where the cell ends and its lower rule belongs.
    // Character 12 is in "after", where neither the rule nor anything else of the table may go on,
    // and its own \qc counts.
    EXPECT_EQ(PropertyAt(engine, 7, PROP_BORDER_BOTTOM), 1);
    EXPECT_EQ(PropertyAt(engine, 12, PROP_BORDER_BOTTOM), 0);
    EXPECT_EQ(PropertyAt(engine, 12, PROP_ALIGNMENT), 1);
    EXPECT_TRUE(engine.CheckConsistency());
}

// Its cells are counted from the right, whatever letters they begin with.
TEST(RTFReader, ShowsTablesFromRightToLeft) {
    xVergoDocument document;
    ASSERT_EQ(OpenRTF(document, Document("\\trowd\\rtlrow\\trgaph100\\cellx2000\\cellx4000\\cellx9000"
                                         "\\pard\\intbl a\\cell\\qr\\u1488?\\cell\\qc c\\cell\\row\\pard b")),
              kDone);
    xVergoEngine& engine = document.GetEngine();
    // The mark at the beginning turns the paragraph; the a that the row begins with would
    // otherwise set it from left to right.
    EXPECT_EQ(TextOf(engine), "\u200F\ta\tא\tc\nb");
    EXPECT_EQ(PropertyAt(engine, 1, PROP_ALIGNMENT), 2);
    ASSERT_EQ(engine.GetCurrentTabCount(), 4);
    // Distances run from the right edge. The first cell reaches from 0 to 100, and its text is
    // aligned to the left, the far side, so the stop is at 100 - 5 = 95.
    EXPECT_EQ(engine.GetCurrentTab(0), (xVergoTab{95, 0, xVergoTab::kRight})); // at the left of its cell
    // The second cell is aligned to the right, which is its near side here: 100 + 5.
    EXPECT_EQ(engine.GetCurrentTab(1), (xVergoTab{105, 0, xVergoTab::kLeft}));
    // The third cell lies between 200 and 450, and its middle is 325.
    EXPECT_EQ(engine.GetCurrentTab(2), (xVergoTab{325, 0, xVergoTab::kCentred}));
    // The caret stands behind the a, in the middle of the row. Typing a return there may not tear
    // the cells apart; the row below gets the mark and the tabs, but no text.
    engine.Select(3, 3);
    TypeReturn(document);
    EXPECT_EQ(TextOf(engine), "\u200F\ta\tא\tc\n\u200F\t\t\t\nb"); // another such row
    // Aligned, a row stands where it would in either direction.
    const std::pair<const char*, bool> sides[] = {{"", false}, {"\\trqr", false}, {"\\trql", true}};
    for (const auto& [word, isAway] : sides) {
        // With a single cell 100 points wide, the row leaves most of the line free, so it matters
        // at which side it stands.
        const std::string row = "\\trowd\\rtlrow" + std::string(word) + "\\cellx2000\\pard\\intbl a\\cell\\row";
        ASSERT_EQ(OpenRTF(document, Document(row)), kDone);
        EXPECT_EQ(PropertyAt(document.GetEngine(), 1, PROP_LEFT_INDENT) > 0, isAway) << word; // counted from the right
    }
}

// Each line of a row is one paragraph whose tabs lead from cell to cell. So what a cell contains
// may add no tabs of its own and no breaks that would upset this order.
TEST(RTFReader, KeepsCellsWhole) {
    const std::string row = "\\trowd\\cellx2000\\cellx4000\\pard\\intbl ";
    // A table within a cell has no place of its own: its cells are joined with blanks and its rows
    // become lines of the outer cell. The \par in \nonesttables is for readers that don't know
    // nested tables, and taking it as well would add an empty line.
    const std::string nested =
        "c\\nestcell d\\nestcell{\\*\\nesttableprops\\trowd\\cellx9\\nestrow}{\\nonesttables\\par}";
    // The tab that ends a label would lead to the next cell, so it becomes a blank, as "1. b"
    // shows. A label that is nothing but a tab leaves nothing.
    const std::string label = "{\\listtext\\pard\\plain 1.\\tab}", noLabel = "{\\listtext\\pard\\plain \\tab}";
    const std::pair<std::string, std::string> cases[] = {
        {"a\\cell " + label + "b\\par " + label + "c\\cell\\row", "\ta\t1. b\n\t\t1. c"},
        {"a\\cell " + noLabel + "b\\tab c\\cell\\row", "\ta\tb c"},
        {nested + "\\cell b\\cell\\row", "\tc d \tb"},
        {"a\\cell " + nested + nested + "\\cell\\row", "\ta\tc d \n\t\tc d "},
        {"a\\cell\\pagebb b\\page c\\cell\\row", "\ta\tb\n\t\tc"},
        {"\\trowd\\cellx2000\\clbrdrl\\brdrs\\cellx4000 a\\par\\par b\\cell c\\cell\\row",
         "\ta\t\t\n\t\t\t\n\tb\t\tc"}, // the rule goes through
    };
    xVergoDocument document;
    for (const auto& [cells, text] : cases) {
        ASSERT_EQ(OpenRTF(document, Document(row + cells)), kDone);
        EXPECT_EQ(TextOf(document.GetEngine()), text + "\n") << cells; // there is a line below
        document.UpdateMeasuring();
        // A page break inside a cell only begins a new line there, and \pagebb does nothing, so
        // the table stays on one page.
        EXPECT_EQ(document.GetPages().GetPageCount(), 1) << cells;
    }
    // A row may be defined behind its first cell.
    ASSERT_EQ(OpenRTF(document, Document("\\intbl " + nested + nested + "\\cell" + row + "b\\cell\\row")), kDone);
    // The first cell is closed before a \trowd says where its edges are. Its two nested rows still
    // have to end up as two lines, with the b in the second cell of the last one.
    EXPECT_EQ(TextOf(document.GetEngine()), "\tc d \t\n\tc d \tb\n");
    // What marks a text ends with it.
    ASSERT_EQ(OpenRTF(document, Document(row + "{\\ul\\strike a\\cell b}\\cell\\row")), kDone);
    // The characters are a tab, a, a tab and b. The group that underlines and strikes out runs
    // across \cell, yet the tabs have to stay bare, or lines would be drawn through the space
    // between the cells.
    const std::pair<int32_t, int32_t> marked[] = {{0, 0}, {1, 1}, {2, 0}, {3, 1}};
    for (const auto& [character, isMarked] : marked)
        for (const int32_t id : {PROP_UNDERLINE, PROP_STRIKE})
            EXPECT_EQ(PropertyAt(document.GetEngine(), character, id), isMarked) << character;
}

// Where they differ; a shade that all have belongs to the paragraph.
TEST(RTFReader, ShadesCells) {
    // Blue is in the highest byte, so a blue of 128 is 0x800000; -1 means no colour.
    constexpr int32_t dark = 0x800000, none = -1;
    const std::string start = "{\\fonttbl{\\f0 A;}}{\\colortbl;\\red0\\green0\\blue128;}\\trowd\\clcbpat1\\cellx2000",
                      cells = "\\pard\\intbl a\\cell b{\\field{\\*\\fldinst PAGE}}\\cell\\row\\pard c\\par";
    const struct {
        // What is put before the second \cellx. When it is empty, only the first cell is shaded,
        // and the colour goes to its characters and to the tabs on both sides of its text. With
        // the same shade for both cells, the characters stay bare and the paragraph takes the
        // colour.
        std::string second;
        std::vector<int32_t> shades; // of a tab, "a", a tab, "b", the number, perhaps a tab, the end, "c"
        int32_t paragraph;
    } cases[] = {{"", {dark, dark, dark, none, none, none, none}, none},
                 {"\\clcbpat1", {none, none, none, none, none, none, none}, dark}};
    for (const auto& [second, shades, paragraph] : cases) {
        xVergoDocument document;
        ASSERT_EQ(OpenRTF(document, Document(start + second + "\\cellx4000" + cells)), kDone);
        for (size_t i = 0; i < shades.size(); i++)
            EXPECT_EQ(PropertyAt(document.GetEngine(), int32_t(i), PROP_BACK_COLOR), shades[i]) << i;
        EXPECT_EQ(PropertyAt(document.GetEngine(), 0, PROP_PARA_BACK_COLOR), paragraph);
    }
}

TEST(RTFReader, RowsAreAsHighAsTheySay) {
    xVergoDocument document;
    // An EXPECT is used in here because ASSERT returns nothing when it fails, which a lambda that
    // returns a height can't do.
    const auto getHeight = [&](const std::string& cells) {
        const std::string row = "{\\fonttbl{\\f0 Times;}}\\trowd\\trrh-1600\\cellx2000\\cellx9000\\pard\\intbl ";
        EXPECT_EQ(OpenRTF(document, Document(row + cells + "\\cell\\row")), kDone);
        document.UpdateMeasuring();
        const xVergoLines& lines = document.GetArea(kBody).lines;
        // The last line is the empty one below the table, so the height before it is that of the
        // row, in however many lines the row was set.
        return lines.GetLine(lines.GetNbLines() - 1).before.height; // above the line below
    };
    // The row asks for 1600, which is 80 points. The lines of a cell share that height: two
    // paragraphs or a larger letter must not make it more. The 8 points either way allow for the
    // fonts at hand.
    for (const std::string cells : {"a\\cell b", "a\\par b\\cell c", "a\\fs60\\cell b"})
        EXPECT_NEAR(getHeight(cells), 80, 8) << cells;
    // The height given is a least one, even though it is written as a negative number: eight lines
    // need more, and the row grows rather than cutting them off.
    EXPECT_GT(getHeight("a\\par b\\par c\\par d\\par e\\par f\\par g\\par h"), 100);
}

TEST(RTFReader, MakesLinks) {
    const struct {
        // The label is that of the first link alone. A link can't go across a paragraph end, so
        // "text\\par more" becomes one link labelled "text" and another for the rest. A field
        // without a result shows nothing and makes no link.
        std::string_view result, label, text;
    } cases[] = {{"{\\fldrslt text}", "text", "text"},
                 {"{\\fldrslt{\\ul\\cf2 te}{xt}}", "text", "text"},
                 {"{\\fldrslt text\\par more}", "text", "text\nmore"}, // two links
                 {"", "", ""}};
    for (const auto& [result, label, text] : cases) {
        xVergoDocument document;
        // The address has a capital and a question mark, which have to come through unchanged
        // although the name of the instruction can be written in either case.
        const std::string field = "{\\field{\\*\\fldinst{HYPERLINK \"http://a.b/C?d\" }}" + std::string(result) + "}";
        ASSERT_EQ(OpenRTF(document, Document("<" + field + ">")), kDone);
        EXPECT_EQ(TextOf(document.GetEngine()), "<" + std::string(text) + ">");
        // The angle brackets around the field show that nothing beside it is swallowed. Position 1
        // is right behind the first one, where the link begins.
        document.GetEngine().Select(1, 1);
        xVergoHyperlink link;
        ASSERT_EQ(GetSelectedHyperlink(document.GetEngine(), link), !label.empty());
        if (label.empty()) continue;
        EXPECT_EQ(link.GetKind(), xVergoHyperlink::kURL);
        EXPECT_EQ(link.GetTarget().ToUTF8(), "http://a.b/C?d");
        EXPECT_EQ(link.GetLabel().ToUTF8(), label);
    }
}

TEST(RTFReader, LinesOfContentsAreText) {
    xVergoDocument document;
    ASSERT_EQ(OpenRTF(document, Document("{\\field{\\*\\fldinst HYPERLINK \"#_Toc1\"}{\\fldrslt One\\tab 1}}")), kDone);
    // O, n, e, the tab and the 1 make five characters: the tab that leads to the page number has
    // to stay a tab.
    EXPECT_EQ(document.GetEngine().GetNbChars(), 5);
}

// Fields the program can compute are stored as one character that follows the document, and their
// old result is dropped.
TEST(RTFReader, ComputesPageNumbersAndTimes) {
    const struct {
        std::string_view instruction;
        // \pgnucltr sets format 2 for the document, which a field takes unless it names its own.
        // \* MERGEFORMAT names none. Case doesn't matter in PAGE but does in the format: roman is
        // 3 and ROMAN is 4. The flag marks a count of pages instead of a page number.
        uint32_t format;
    } pages[] = {{" PAGE ", 2},
                 {"PAGE \\\\* MERGEFORMAT", 2},
                 {"page \\\\* arabic", 0},
                 {"PAGE\\\\* roman", 3},
                 {" NUMPAGES \\\\* ROMAN ", kPageCountFlag | 4},
                 {" NBPAGES ", kPageCountFlag | 2}}; // in French
    const auto field = [](std::string_view instruction) {
        return Document("\\pgnucltr{\\field{\\*\\fldinst{" + std::string(instruction) + "}}{\\fldrslt{old}}}");
    };
    xVergoDocument document;
    for (const auto& [instruction, expected] : pages) {
        ASSERT_EQ(OpenRTF(document, field(instruction)), kDone);
        EXPECT_EQ(document.GetEngine().GetNbChars(), 1);
        // No case expects 99, so a call that returned true without setting the format would be
        // noticed.
        uint32_t format = 99;
        EXPECT_TRUE(GetSelectedPageNumberFormat(document.GetEngine(), format)) << instruction;
        EXPECT_EQ(format, expected) << instruction;
    }

    // The program's own pictures of times are turned into an instruction here, so that what it
    // writes is known to be found again.
    const auto picture = [](int16_t time) { return VText(std::u16string_view(GetFieldTimePicture(time))).ToUTF8(); };
    // The high byte is the format of the time and the low byte that of the date, with 0 for the
    // part that isn't there. "DD/MM/YY" is 4, with no time; "dd/MM/yyyy HH:MM" is 2 << 8 | 7,
    // where MM behind the hours has to be taken as minutes.
    const std::pair<std::string, uint16_t> times[] = {
        {"dd/MM/yyyy HH:MM", 2 << 8 | 7}, {"DD/MM/YY", 4},      {"dddd d MMMM yyyy hh:mm:ss", 1 << 8 | 3},
        {"h:mm am/pm", 5 << 8},           {picture(3), 3 << 8}, {picture(4), 4 << 8}};
    for (const auto& [argument, expected] : times) {
        ASSERT_EQ(OpenRTF(document, field("TIME \\\\@ \"" + argument + "\"")), kDone);
        uint16_t format = 0;
        EXPECT_TRUE(GetSelectedDateFormat(document.GetEngine(), format)) << argument;
        EXPECT_EQ(format, expected) << argument;
    }
}

TEST(RTFReader, TimesThatAreLockedStay) {
    const auto field = [](std::string_view marks, std::string_view instruction, std::string_view result) {
        return "{\\field" + std::string(marks) + "{\\*\\fldinst{ " + std::string(instruction) + " }}{\\fldrslt{" +
               std::string(result) + "}}}";
    };
    constexpr std::string_view time = "TIME \\\\@ \"HH:mm\"";
    // The results are all "old", so 3 characters mean that the text was kept and 1 that the field
    // is computed. In the third case the brackets, a locked time and a free one make 1 + 3 + 1 + 1
    // = 6. In the fourth the outer field is locked, and that holds for the time inside it too: 1 +
    // 3 + 1 = 5. A page number is computed even when it is locked.
    const std::pair<std::string, int32_t> cases[] = {
        // one character for what is computed
        {field("\\fldlock", time, "old"), 3},
        {field("\\flddirty\\fldedit\\fldlock", time, "old") + field("", time, "old"), 4},
        {field("", "QUOTE", "<" + field("\\fldlock", time, "old") + field("", time, "old") + ">"), 6},
        {field("\\fldlock", "QUOTE", "<" + field("", time, "old") + ">"), 5},
        {field("\\fldlock", "PAGE", "old"), 1}};
    xVergoDocument document;
    for (const auto& [body, characters] : cases) {
        ASSERT_EQ(OpenRTF(document, Document(body)), kDone);
        EXPECT_EQ(document.GetEngine().GetNbChars(), characters) << body;
    }
}

constexpr std::string_view kPng = // one pixel
    "89504e470d0a1a0a0000000d4948445200000001000000010802000000907753de0000000c4944415408d763f8cfc0000003010100"
    "18dd8db00000000049454e44ae426082";

TEST(RTFReader, KeepsPictures) {
    std::string bytes;
    // Two hex digits make a byte. The bytes are needed for \bin, whose number says how many of
    // them follow; among them may be zeros, braces and backslashes, which mean nothing there.
    for (size_t i = 0; i < kPng.size(); i += 2) bytes += char(std::stoi(std::string(kPng.substr(i, 2)), nullptr, 16));
    const std::string digits(kPng);
    const struct {
        std::string picture;
        // The goal size is scaled in percent: 1440 is 72 points, and half of that is 36. Without a
        // goal the picture's own size counts, 1 by 1. A picture that doesn't say its kind, or has
        // no data, is left out.
        int32_t width, height; // 0: none is left
    } cases[] = {
        {"\\pngblip\\picwgoal1440\\pichgoal720\\picscalex50\\picscaley50 " + digits, 36, 18},
        {"\\picwgoal1440\\pichgoal720\\pngblip\\bin" + std::to_string(bytes.size()) + ' ' + bytes, 72, 36},
        {"\\pngblip{\\*\\blipuid 0123}\r\n" + digits.substr(0, 60) + "\r\n" + digits.substr(60), 1, 1},
        {"\\wmetafile8\\picwgoal200\\pichgoal100 010009000003", 10, 5}, // which nobody here can draw
        {"\\picwgoal1440\\pichgoal720 " + digits, 0, 0},
        {"\\pngblip", 0, 0},
    };
    for (const auto& [picture, width, height] : cases) {
        xVergoDocument document;
        // The same picture is given twice, in \shppict and in \nonshppict for readers that don't
        // know the first. Taking both would give one character too many.
        ASSERT_EQ(
            OpenRTF(document, Document("{\\*\\shppict{\\pict" + picture + "}}{\\nonshppict{\\pict\\wmetafile 00}}END")),
            kDone);
        xVergoEngine& engine = document.GetEngine();
        // The picture is one character and END is three.
        ASSERT_EQ(engine.GetNbChars(), width ? 4 : 3) << picture.substr(0, 60);
        EXPECT_TRUE(TextOf(engine).ends_with("END"));
        if (width == 0) continue;
        engine.Select(0, 1);
        const auto info = GetSelectedTextPictureInfo(engine);
        ASSERT_TRUE(info);
        EXPECT_EQ(info->width, width);
        EXPECT_EQ(info->height, height);
    }
}

// The next cells go on beside the text, if that is on one line and has room.
TEST(RTFReader, ReturnsPushNoCellsDown) {
    // The width is appended to the photo: 1800 is 90 points, which leaves room in a cell of 100,
    // and 2100 is 105, which doesn't. The row is left open, so that a case can define it again in
    // its own words.
    const std::string photo = "{\\pict\\pngblip\\pichgoal200\\picwgoal", row = "\\trowd\\cellx2000";
    const std::pair<std::string, std::string> cases[] = {
        {"a\\par\\cell b\\par\\cell c\\par\\cell", "\ta\tb\tc\n\t\t\t"},
        {"\\par\\par\\cell\\par\\cell c\\cell", "\t\t\tc\n\t\t\t\n\t\t\t"}, // as many as one cell has
        {"a\\par\\cell b\\par c\\cell d\\cell", "\ta\tb\t\n\t\tc\td"},
        {"a\\par b\\cell c\\par\\cell d\\cell", "\ta\t\t\n\tb\tc\t\n\t\t\td"},
        {"a\\par{\\ul  }\\cell b\\cell c\\cell", "\ta\t\t\n\t \tb\tc"}, // room for a name
        {"a\\par{\\strike  }\\cell b\\cell c\\cell", "\ta\t\t\n\t \tb\tc"},
        {"a\\par  \\cell b\\cell c\\cell", "\ta\tb\tc\n\t\t\t"},
        {"Some more words\\par\\cell b\\cell c\\cell", "\tSome more words\tb\tc\n\t\t\t"},
        {"{\\fs40 Some more words}\\par\\cell b\\cell c\\cell", "\tSome more words\t\t\n\t\tb\tc"},
        {"{\\fs40 Some more words}\\cell b\\par\\cell c\\cell", "\tSome more words\tb\t\n\t\t\tc"},
        {photo + "1800 " + std::string(kPng) + "}\\par\\cell b\\cell c\\cell", "\t\tb\tc\n\t\t\t"},
        {photo + "2100 " + std::string(kPng) + "}\\par\\cell b\\cell c\\cell", "\t\t\t\n\t\tb\tc"},
        {row + "\\clmrg\\cellx4000\\cellx6000 a\\par\\cell b\\cell c\\cell", "\ta\t\n\tb\tc"},
        {row + "\\clmrg\\cellx4000\\cellx6000 a\\par\\cell\\cell c\\cell", "\ta\tc\n\t\t"},
    };
    xVergoDocument document;
    for (const auto& [cells, text] : cases) {
        // Three cells of 100 points each. The font is named because the cases depend on whether
        // words fit: "Some more words" does at the usual size and doesn't at \fs40.
        const std::string start = "{\\fonttbl{\\f0 Times;}}" + row + "\\cellx4000\\cellx6000\\pard\\intbl\\f0 ";
        ASSERT_EQ(OpenRTF(document, Document(start + cells + "\\row")), kDone);
        EXPECT_EQ(TextOf(document.GetEngine()), text + "\n") << cells;
        EXPECT_TRUE(document.GetEngine().CheckConsistency());
    }
    // Returns don't change how their cell is aligned, and are as high as they were.
    ASSERT_EQ(
        OpenRTF(document, Document(row + "\\cellx4000\\pard\\intbl\\qr a\\fs80\\par\\ql\\cell\\fs20 b\\cell\\row")),
        kDone);
    // The return behind a goes into a line below both cells, and so b stands beside a.
    EXPECT_EQ(TextOf(document.GetEngine()), "\ta\tb\n\t\t\n");
    // Character 6 is a tab in the line below. It has the 40 points of the \fs80 that was set
    // before the return, so the empty line stays as high as it was written.
    EXPECT_EQ(PropertyAt(document.GetEngine(), 6, PROP_SIZE), 40);
    document.GetEngine().Select(0, 1);
    // The \ql comes behind the return, where there is no text left in the cell; a keeps the \qr it
    // was given.
    EXPECT_EQ(document.GetEngine().GetCurrentTab(0).kind, xVergoTab::kRight);
}

// The shape lies 10 points from the left and 20 from the top, and is 50 wide and 100 high. The
// words are added behind these numbers, so a case can set an edge again, and the last one counts.
// The picture is given without its first backslash.
static std::string Shape(const std::string& inWords, const std::string& inPicture = "pngblip " + std::string(kPng)) {
    return "{\\shp{\\*\\shpinst\\shpleft200\\shptop400\\shpright1200\\shpbottom2400" + inWords +
           "{\\sp{\\sn pib}{\\sv {\\pict\\" + inPicture + "}}}}}";
}

// The pictures are strung together without anything between them, so a case with two pictures
// expects both places in one string, in the order of the list.
static std::string GetPlaces(const xVergoPicturesInPage& inPictures) {
    std::string places;
    for (int32_t i = 0; i < inPictures.GetCount(); i++) {
        const xVergoPictureInPage& p = inPictures.GetPicture(i);
        places += std::to_string(p.left) + ',' + std::to_string(p.top) + (p.behind ? " behind" : " before") + " page " +
                  std::to_string(p.pageCode);
    }
    return places;
}

TEST(RTFReader, PlacesPicturesOfShapes) {
    // The page has margins of 50 points and its header begins at 30, so the same shape is at 10,20
    // when counted from the paper, at 60,70 from the text and at 60,50 from the first paragraph of
    // a header. The properties posrelh and posrelv overrule the older words, as the case with text
    // and onPaper shows.
    const std::string text = "\\shpbxcolumn\\shpbypara", over = "\\shpwr3", fills = "\\shpright12000\\shpbottom16000",
                      tall = "\\shpbottom3500", behind = "{\\sp{\\sn fBehindDocument}{\\sv 1}}",
                      onPaper = "{\\sp{\\sn posrelh}{\\sv 1}}{\\sp{\\sn posrelv}{\\sv 1}}";
    const struct {
        // The place is "text" when the picture became a character of its text, a position when it
        // lies on the paper, and empty when it was left out. The page is its number from 0, or
        // less than 0 for pictures of headers and footers that come again: -1 with \header, -2
        // with \headerl.
        std::string area, words, properties, place;
    } cases[] = {
        {"", "", "", "10,20 before page 0"},
        {"", "", behind, "10,20 behind page 0"},
        {"", text, onPaper, "10,20 before page 0"},
        {"", "\\shpbxpage\\shpbypage", "{\\sp{\\sn posrelv}{\\sv 2}}", "text"},
        {"", "\\shpbypara", "", "text"},
        {"", text + over, "", "text"},
        {"", text + over + fills, "", ""},
        {"", text + fills, "", "text"},
        {"", text + over, behind, "60,70 behind page 0"},
        {"", "\\shpbxmargin\\shpbymargin", behind, "60,70 behind page 0"},
        {"", "\\shpwr4", behind, "10,20 behind page 0"},
        {"header", text + "\\shpwr2", behind, "60,50 behind page -1"},
        {"header", "", "", "10,20 behind page -1"},
        {"header", "\\shpfblwtxt0", "", "10,20 before page -1"},
        {"header", text, "", "text"},
        {"header", text + tall, "", "60,50 behind page -1"},
        {"header", text + over, "", "60,50 behind page -1"},
        {"header", "\\shpbypara" + over, behind, "10,50 behind page -1"},
        {"header", over, "{\\sp{\\sn posrelh}{\\sv 3}}", "60,50 behind page -1"},
        {"headerl", "", "", "10,20 behind page -2"},
        {"headerf", "", "", "10,20 behind page 0"},
        {"footer", "", "", "10,20 behind page -1"},
        {"footer", text + over, "", "text"},
        {"footer", text + tall, "", ""},
        {"footer", text, behind, "60,721 behind page -1"},
    };
    for (const auto& [area, words, properties, place] : cases) {
        const std::string picture = Shape(words + properties);
        xVergoDocument document;
        ASSERT_EQ(OpenRTF(document, Document("\\paperw12000\\paperh16000\\margl1000\\margt1000\\headery600\\titlepg" +
                                             (area.empty() ? picture : "{\\" + area + picture + "}x"))),
                  kDone);
        std::string found;
        // The body has an x of its own when the picture is in a header or footer, so there it
        // counts as holding the picture only with more than one character; the comparison is with
        // 1 in that case and with 0 otherwise.
        for (const xVergoAreaNumber number : kAreaOrder)
            if (document.GetText(number).GetNbChars() > (number == kBody && !area.empty())) found += "text";
        const xVergoPicturesInPage& pictures = document.GetPicturesInPage();
        for (int32_t i = 0; i < pictures.GetCount(); i++) {
            const xVergoPictureInPage& p = pictures.GetPicture(i);
            // With \shpbottom3500 the height is (3500 - 400) / 20 = 155. The shapes that fill the
            // paper never get here, as they leave no picture on the page.
            EXPECT_EQ(std::pair(p.width, p.height), std::pair(50, words.ends_with(tall) ? 155 : 100));
        }
        EXPECT_EQ(found + GetPlaces(pictures), place) << area << words << properties;
    }

    // What is pasted has no paper. What follows a shape for older programs is the same picture. Those of a group have
    // no places in the text.
    xVergoDocument document;
    const auto count = [&](const std::string& body, bool isPasted) {
        // Pasting inserts and doesn't replace, so the text of the last call has to go first, or it
        // would be counted again.
        document.GetEngine().SetText(u"");
        EXPECT_EQ(OpenRTF(document, Document("{" + body + "{\\shprslt x}}"), isPasted), kDone);
        return document.GetEngine().GetNbChars();
    };
    // Pasted, the picture goes into the text even if its place was on the paper, and the x that
    // stands for it is dropped. That makes one character.
    for (const std::string& words : {std::string(), text}) EXPECT_EQ(count(Shape(words), true), 1) << words;
    // Opened as a document, the same shape lies on the paper, so neither it nor the x is in the
    // text.
    EXPECT_EQ(count(Shape(""), false), 0);
    // Where a picture is in that, it moves with the text, as a signature should; with it comes the x.
    for (const auto& [properties, size] : {std::pair(behind, 2), {behind + tall, 0}, {onPaper + behind, 0}}) {
        std::string signature = Shape(text + properties);
        // The result has to be inside the shape's group, so it goes in before the last brace.
        signature.insert(signature.size() - 1, "{\\shprslt{\\pict\\wmetafile8 0100}}");
        EXPECT_EQ(count(signature, false), size) << properties;
        if (size == 0) continue;
        document.GetEngine().Select(0, 1);
        const auto shown = GetSelectedTextPicture(document.GetEngine());
        // The shape's own picture has to be shown and not the metafile of its result. A cast to a
        // reference throws if it is of another class, so a picture of the wrong kind fails the
        // test as well.
        EXPECT_GT(dynamic_cast<const VImageData&>(*shown).GetWidth(), 0);
    }
    EXPECT_EQ(count("{\\shpgrp{\\*\\shpinst" + text + Shape("") + "}}", false), 1); // the x
}

TEST(RTFReader, PicturesOnThePaperHideNoWords) {
    // With no margins at the left and the top, words begin in the corner of the paper and run into
    // the shape, which reaches from 10 to 60 across and from 20 to 120 down. The banner begins at
    // 110.
    const std::string text = "\\shpbxcolumn\\shpbypara\\shpfblwtxt1", row = "\\trowd\\cellx4000\\cellx8000\\intbl ",
                      words = "\\pard\\fs40 word\\par and more words", metafile = "wmetafile8 010009000003",
                      wide = "\\shpright11000", banner = "\\shpwr3\\shptop2200\\shpbottom3000";
    const struct {
        // A picture that words run into goes behind them, unless it asks to lie over them. With
        // \fs10 the word ends above 20, and with \li1300 it begins at 65, right of the shape, so
        // the picture may stay before the text. It also stays there when the words are shaded,
        // since the shade would cover it. With a paper of 100 points the picture fills the height
        // and is moved up to 0.
        std::string name, body, places;
    } cases[] = {
        {"words", Shape("") + words, "10,20 behind page 0"},
        {"it is to lie over them", Shape("\\shpwr3") + words, "10,20 before page 0"},
        {"words elsewhere", Shape("") + "\\fs10 word", "10,20 before page 0"},
        {"of a header, words on the second page", "{\\header" + Shape("\\shpfblwtxt0") + "}x\\page" + words,
         "10,20 behind page -1"},
        {"words beside it", Shape("") + "\\li1300" + words.substr(5), "10,20 before page 0"},
        {"a paragraph's shade", Shape("") + words + "\\cbpat1", "10,20 before page 0"},
        {"shaded letters", Shape("") + "{\\chcbpat1 " + words + "}", "10,20 before page 0"},
        {"of a later page", "x\\page x\\par " + Shape(text) + "x", "10,34 behind page 1"},
        {"of a cell", row + "a\\par b\\cell " + Shape(text) + "c\\cell\\row", "210,21 behind page 0"},
        {"at the end of the paper", "\\paperh2000 " + Shape(text) + "x", "10,0 behind page 0"},
        {"can't be drawn", Shape(text.substr(0, 21), metafile) + words, "10,20 before page 0"},
        {"can't be drawn, in the margin",
         "\\margt3000 " + Shape("\\shpbxcolumn\\shpbypara\\shpwr1\\shptop-2800\\shpbottom0", metafile) + words,
         "10,10 before page 0"},
        // These are in the text, which Word lets flow around them, too, or which doesn't stand beside them.
        {"a photo", Shape(text + "\\shpwr2") + words, ""},
        {"a photo that would push words onto others", Shape(text + "\\shpwr2") + Shape(banner + wide) + words,
         "10,20 behind page 0" + std::string("10,110 before page 0")},
        {"one that would push fewer words", Shape(text + "\\shpwr2") + Shape(banner) + words, "10,110 before page 0"},
        {"a wide diagram", Shape(text + "\\shpwr2" + wide, metafile) + words, ""},
        {"a diagram between lines", Shape(text + "\\shpwr1", metafile) + words, ""},
        {"over a page", Shape(text.substr(0, 21) + "\\shpwr3" + wide, metafile) + words, "10,20 behind page 0"},
        {"across the paper", Shape("\\shpwr1" + wide, metafile) + words, "10,20 behind page 0"},
        {"can't be drawn, far from its paragraph",
         Shape("\\shpbxcolumn\\shpbypara\\shpwr1\\shptop9000\\shpbottom9900", metafile) + words,
         "10,450 before page 0"},
    };
    for (const auto& [name, body, places] : cases) {
        xVergoDocument document;
        const std::string start = "{\\colortbl;\\red200\\green200\\blue200;}\\margl0\\margr2000\\margt0\\headery0 ";
        // The right margin of 100 points makes the lines end well before the edge of the paper.
        ASSERT_EQ(OpenRTF(document, Document(start + body)), kDone);
        EXPECT_EQ(GetPlaces(document.GetPicturesInPage()), places) << name;
        // Reading a header moves to another text for a while; afterwards the body has to be the
        // one that is edited.
        EXPECT_TRUE(document.IsBodyCurrent());
        // Other programs draw what isn't seen here, and make room for it.
        const std::string saved = SaveRTF(document);
        EXPECT_EQ(saved.find("\\shpwr2") != saved.npos, name.starts_with("can't be drawn"));
        ASSERT_EQ(OpenRTF(document, saved), kDone);
        // Places have to survive saving and opening again, or pictures would wander a little each
        // time.
        EXPECT_EQ(GetPlaces(document.GetPicturesInPage()), places) << name;
    }
}

TEST(RTFReader, SetsThePage) {
    xVergoDocument document;
    // The numbers differ from one another after division by 20, so that a value put in the wrong
    // field shows. They also differ from the defaults where it matters, as with \widowctrl0.
    ASSERT_EQ(OpenRTF(document, Document("\\paperw12000\\paperh16000\\margl1000\\margr1200\\margt2000\\margb1800"
                                         "\\headery600\\footery400\\gutter100\\cols2\\colsx400\\linebetcol\\deftab500"
                                         "\\pgnstart5\\titlepg\\margmirror\\widowctrl0\\viewkind4 x")),
              kDone);
    const xVergoDocParams& p = document.GetParams();
    EXPECT_EQ(p.paperRect, (VRect{0, 0, 600, 800}));
    EXPECT_EQ(document.GetPrintableRect(), p.paperRect);
    EXPECT_EQ(std::tuple(p.leftMargin, p.rightMargin, p.topMargin, p.bottomMargin), std::tuple(50, 60, 100, 90));
    // The header begins 30 points down the page, and the space for it reaches to the top margin of
    // 100.
    EXPECT_EQ(std::tuple(p.headerTopMargin, p.headerBodyTop, p.footerBottomMargin), std::tuple(30, 100, 20));
    // The space for the footer is its distance of 20 and the height of its lines, and that is
    // measured because it depends on the font.
    EXPECT_EQ(p.footerBodyBottom, 20 + document.GetArea(kDefaultFooter).lines.GetTotalHeight());
    EXPECT_EQ(std::tuple(p.binding, p.columnCount, p.columnSpacing, p.defaultTab), std::tuple(5, 2, 20, 25));
    EXPECT_TRUE(p.columnSeparator && p.firstPageSpecial && p.facingPages && !p.widowControl);
    EXPECT_EQ(p.firstPageNumber, 5);
    EXPECT_EQ(p.viewMode, xVergoDocParams::kNormalView);
    // \titlepg gives the first page its own settings, which have to begin with the same margin.
    EXPECT_EQ(p.firstPage.topMargin, p.topMargin);
}

TEST(RTFReader, TakesThePageOfTheFirstSection) {
    xVergoDocument document;
    ASSERT_EQ(
        OpenRTF(document, Document("\\margl1800\\margr1800\\sectd\\pgwsxn12000\\pghsxn16000\\marglsxn1000\\margtsxn2000"
                                   "\\margbsxn1800\\guttersxn100 a\\sect\\sectd\\pgwsxn9000\\margrsxn0 b")),
        kDone);
    const xVergoDocParams& p = document.GetParams();
    EXPECT_EQ(p.paperRect, (VRect{0, 0, 600, 800}));
    // The section sets three margins and not the right one, so that comes from the document: 1800
    // is 90. What the second section says about width and right margin must have no effect.
    EXPECT_EQ(std::tuple(p.leftMargin, p.rightMargin, p.topMargin, p.bottomMargin), std::tuple(50, 90, 100, 90));
    // No \deftab is given, and the default of 720 makes 36 points.
    EXPECT_EQ(std::tuple(p.binding, p.defaultTab), std::tuple(5, 36));
}

TEST(RTFReader, LeavesRoomForTextOnAnyPage) {
    // Sizes that are zero, negative, as large as the type allows, or margins wider than the paper.
    // The footer of two paragraphs takes room from the body as well.
    for (const std::string_view page :
         {"\\paperw0\\paperh0", "\\paperw2147483647\\paperh-2147483648", "\\margl999999\\margr999999",
          "\\margt999999\\margb999999\\footery999999", "\\cols0\\deftab0\\gutter999999", "\\cols99\\colsx99999"}) {
        xVergoDocument document;
        ASSERT_EQ(OpenRTF(document, Document(std::string(page) + "{\\footer a\\par b}some text\\par x")), kDone);
        document.UpdateMeasuring();
        // At least 24 points each way have to be left for the text, whatever the numbers say.
        // Without that, lines could find no place and the pages would run on, which the limit of
        // two pages below would catch.
        EXPECT_GE(document.GetParams().GetTextWidth(false), 24) << page;
        EXPECT_GE(document.GetParams().GetTextHeight(0), 24) << page;
        EXPECT_LE(document.GetPages().GetPageCount(), 2) << page;
    }
}

TEST(RTFReader, ReadsHeadersAndFooters) {
    xVergoDocument document;
    // The headers stand amid the text, and \headerr belongs to the default one because \facingp
    // tells left and right pages apart. Their last \par adds no empty line. The \header behind
    // \sect comes too late to replace H.
    ASSERT_EQ(OpenRTF(document, Document("\\facingp\\margt720\\headery720 a{\\headerr\\qc H\\par}{\\footerf F\\par}"
                                         "{\\headerl{\\b L}}\\sect{\\header\\i later}b")),
              kDone);
    EXPECT_TRUE(document.IsBodyCurrent());
    EXPECT_EQ(TextOf(document.GetEngine()), "a\nb");
    EXPECT_EQ(TextOf(document.GetArea(kDefaultHeader).engine), "H"); // not that of the next section
    EXPECT_EQ(TextOf(document.GetArea(kLeftHeader).engine), "L");
    EXPECT_EQ(TextOf(document.GetArea(kFirstFooter).engine), "F");
    EXPECT_EQ(PropertyAt(document.GetArea(kDefaultHeader).engine, 0, PROP_ALIGNMENT), 1);
    // The \qc was set inside the header's group and may not reach the body.
    EXPECT_EQ(PropertyAt(document.GetEngine(), 2, PROP_ALIGNMENT), 0);
    EXPECT_TRUE(document.GetParams().leftRightDifferent);
    // Both the margin and the header's distance are 36 points, so the header begins where the body
    // would. The margin has to grow by the height of the header, or they would lie on top of each
    // other.
    EXPECT_GT(document.GetParams().topMargin, 36); // below the header
}

TEST(RTFReader, LeavesRoomToWriteInNarrowMargins) {
    const struct {
        std::string header;
        bool isMoved;
        const char* pictures;
    } cases[] = {
        {"", true, ""},
        {"\\par", true, ""},
        {"\\brdrt\\brdrs\\par", false, ""},
        {Shape("\\shpbypara\\shpwr3") + "\\par", true, "10,55 behind page -1"}, // as far below it as it was
    };
    for (const auto& [header, isMoved, pictures] : cases) {
        xVergoDocument document;
        // 720 is 36 points and 708 is 35.4, which becomes 35. So a single point is left for the
        // header, less than a line.
        ASSERT_EQ(OpenRTF(document, Document("\\margt720\\headery708{\\header" + header + "}x")), kDone);
        const xVergoDocParams& p = document.GetParams();
        // The height of a line depends on the fonts at hand, so it is measured instead of being
        // written into the cases.
        const int32_t line = document.GetArea(kFirstHeader).lines.GetTotalHeight();
        // The top margin stays at 36. An empty header is moved up until its line ends there, at 36
        // - line. One with a rule is something to see, so it stays at 35.
        EXPECT_EQ(std::pair(p.topMargin, p.headerTopMargin), std::pair(36, isMoved ? 36 - line : 35)) << header;
        EXPECT_EQ(GetPlaces(document.GetPicturesInPage()), pictures);
    }
}

TEST(RTFReader, InsertsAtTheSelection) {
    xVergoDocument document;
    // Undo is switched on before the text is set, as the test later takes the insertion back.
    document.GetUndo().Resume();
    xVergoEngine& engine = document.GetEngine();
    engine.SetText(u"one two three");
    engine.Select(4, 7);
    // A copy, to compare with after the insertion: the paper size, the margin and the header of
    // what is pasted belong to another document and must be ignored.
    const xVergoDocParams params = document.GetParams();
    ASSERT_EQ(OpenRTF(document, Document("\\paperw9999\\margt0{\\header no}\\brdrdb {\\b new}\\par text"), true),
              kDone);
    EXPECT_EQ(TextOf(engine), "one new\ntext three");
    EXPECT_EQ(document.GetParams(), params);
    // "one new" and the paragraph end are 8 characters and "text" is 4, so the caret is at 12,
    // right behind what was inserted.
    EXPECT_EQ(engine.GetSelectionStart(), 12);
    EXPECT_EQ(engine.GetSelectionEnd(), 12);
    EXPECT_EQ(PropertyAt(engine, 4, PROP_BOLD), 1);
    EXPECT_EQ(PropertyAt(engine, 9, PROP_BOLD), 0);
    // The last paragraph inserted joins the one that was there, " three" included, so the double
    // border may not reach it.
    EXPECT_EQ(PropertyAt(engine, 9, PROP_BORDER_STYLE), 0);
    document.GetUndo().Undo();
    EXPECT_EQ(TextOf(engine), "one two three");
    // The whole insertion is one step, and setting the text before it was none.
    EXPECT_FALSE(document.GetUndo().CanUndo());

    engine.Select(4, 7);
    // Nothing could be read here, so the selected word has to stay, and the selection too: the
    // next call replaces "two" without selecting it again.
    EXPECT_EQ(OpenRTF(document, "{\\rtf1 ", true), kDamaged);
    EXPECT_EQ(TextOf(engine), "one two three");
    EXPECT_EQ(OpenRTF(document, "{\\rtf1 2", true), kRepaired);
    EXPECT_EQ(TextOf(engine), "one 2 three");
}

// Words are looked up in both directions, by name when reading and by what they mean when writing.
TEST(RTFWords, AreFoundByNameAndByMeaning) {
    for (const std::string_view name : {"par", "*", "'", "brdrtnthtnsg", "xe", "\\"})
        EXPECT_EQ(FindRTFWord(name)->name, name);
    // A name has to match as a whole, so neither the beginning of a word nor a longer one is
    // found. A byte above 127, which is negative where char is signed, has to be handled like any
    // other unknown name.
    for (const std::string_view name : {"", "pa", "parx", "\xFF"}) EXPECT_EQ(FindRTFWord(name), nullptr);
    EXPECT_EQ(GetRTFWord(xVergoRTFMeaning::kCharacterProperty, PROP_UNDERLINE, 3), "uldb");
    // A value without a word gives an empty string, so a caller has to check for that before
    // writing a backslash.
    EXPECT_EQ(GetRTFWord(xVergoRTFMeaning::kCharacterProperty, PROP_UNDERLINE, 9), "");
}
