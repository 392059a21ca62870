/*
 * Saves documents through two HTML exporters, one that writes classes and style rules and one that
 * writes tags for old browsers, and checks the pages they make. Small styled texts are compared
 * with the exact body or searched for a single rule. One document with text of every kind goes
 * through the external program tidy, which must find nothing to complain about, and its picture
 * files are looked at on disk. At the end a saved page is read back by the importer, so the two
 * sides are also held to each other.
 */
#include "formats/FormatDocuments.h"

#include "formats/html/xVergoExportHTML.h"
#include "formats/html/xVergoExportHTML32.h"
#include "formats/html/xVergoImportHTML.h"
#include "support/Folders.h"
#include "support/RunCommand.h"
#include "system/VFile.h"
#include "text/xVergoObjects.h"
#include "text/xVergoRow.h"
#include "text/xVergoTextPictures.h"

#include <gmock/gmock.h>

using namespace oldpack;
using namespace std::string_literals;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;

using Export = decltype(&xVergoExportHTML::Export); // or the one for old browsers

// Tests whose pages have pictures hand in the page's file, since the pictures are written beside
// it; the others leave it null.
static std::string SavePage(xVergoDocument& ioDocument, Export inExport, const VFile* inFile = nullptr) {
    return Save([&](VStream& stream) { return inExport(ioDocument, stream, inFile); });
}

// In 12-point Times, as browsers have it.
static std::string BodyOf(const Styled& inText, Export inExport) {
    xVergoDocument document;
    // With these two values as the base, the old exporter needs no <font> around plain text, so
    // the expected bodies show only what a case sets itself.
    const int32_t times = document.GetFonts().GetFontNumber(VText(u"Times"));
    (Styled().Set(PROP_FONT, times).Set(PROP_SIZE, 12) << inText.text).Fill(document);
    const std::string page = SavePage(document, inExport), start = "<body>\r\n";
    const size_t from = page.find(start) + start.size();
    // Takes what lies between the body tags and drops each \r, so expected bodies are written with
    // \n alone.
    std::string body = page.substr(from, page.find("</body>") - from);
    std::erase(body, '\r');
    return body;
}

TEST(HTMLWriter, WritesTagsForOldBrowsers) {
    // Borders are what makes cells out of tabs: "a", a tab and "b" give a table row with them, and
    // "a b" in one paragraph without.
    const auto framed = [](Styled text) {
        for (const int32_t id : {PROP_BORDER_LEFT, PROP_BORDER_TOP, PROP_BORDER_BOTTOM}) text.Set(id, 1);
        return text;
    };
    const auto row = [](Styled text) { // the first of a table: the others have no line above them
        static constexpr xVergoColumn columns[] = {{0, 100, xVergoTab::kLeft, true}, {100, 200}};
        const xVergoTabs stops = xVergoRow::MakeStops(columns, 5, false);
        // Columns are kept as tab stops of the paragraph, so a row is built here by setting each
        // stored stop as a property.
        for (const xVergoTab& tab : stops.GetStored()) text.Set(PROP_TAB, tab.ToValue());
        for (const int32_t id : {PROP_BORDER_LEFT, PROP_BORDER_RIGHT, PROP_BORDER_TOP, PROP_BORDER_EACH_BOTTOM})
            text.Set(id, 1);
        return text;
    };
    const std::string table = "<table width=\"100%\" border=\"1\" cellspacing=\"0\" cellpadding=\"0\">",
                      line = "<tr bordercolor=\"#000000\">";
    // Spaces that a browser would drop or merge become &nbsp;: one at the start, and the first of
    // two. A character outside ASCII becomes one number, even if it takes two UTF-16 units. Where
    // bold ends before italic, </i> comes first and <i> is opened again, so that tags stay nested.
    // An indent of 74 makes two nested lists and 37 makes one. When the top border ends, the
    // framed d leaves its table, but c, with column stops of its own, remains a row.
    const struct {
        Styled text;
        std::string body;
    } cases[] = {
        {Styled(), ""},
        {Styled() << u"\r", "<p>&nbsp;</p>\n"},
        {Styled() << u" a  b & \"é😀\"\r\rc", "<p>&nbsp;a &nbsp;b &amp; &quot;&#233;&#128512;&quot;</p>\n"
                                             "<p>&nbsp;</p>\n<p>c</p>\n"},
        {((Styled().Set(PROP_BOLD, 1) << u"a").Set(PROP_ITALIC, 1) << u"b").Set(PROP_BOLD, 0) << u"c",
         "<p><b>a<i>b</i></b><i>c</i></p>\n"},
        {Styled().Set(PROP_SIZE, 18).Set(PROP_TEXT_COLOR, 0x563412) << u"a",
         "<p><font size=\"5\" color=\"#123456\">a</font></p>\n"},
        {Styled().Set(PROP_CAPS, 2) << u"aé", "<p>A&#201;</p>\n"},
        {Styled().Set(PROP_PARA_BACK_COLOR, 0x800000).Set(PROP_BACK_COLOR, 0) << u"a",
         "<p style=\"background: #000080\"><span style=\"background: #000000\">a</span></p>\n"},
        {(framed(Styled().Set(PROP_PARA_BACK_COLOR, 0x800000).Set(PROP_BORDER_COLOR, 0x123456)) << u"a").Tab() << u"b",
         table + "<tr bgcolor=\"#000080\" bordercolor=\"#563412\"><td>a</td><td>b</td></tr>\n</table>"},
        {(Styled().Set(PROP_ALIGNMENT, 1) << u"a").Tab() << u"b", "<p align=\"center\">a b</p>\n"},
        {((Styled().Set(PROP_BULLET, 'o') << u"a\rb\r").Set(PROP_BULLET, 0) << u"c"),
         "<ul><li type=\"square\">a</li>\n<li type=\"square\">b</li>\n</ul><p>c</p>\n"},
        {(Styled().Set(PROP_LEFT_INDENT, 74) << u"a\r").Set(PROP_LEFT_INDENT, 37) << u"b",
         "<dl><dd><dl><dd><p>a</p>\n</dd></dl><p>b</p>\n</dd></dl>"},
        {((framed(Styled()) << u"a").Tab() << u"b\rc\r").Set(PROP_BORDER_TOP, 0) << u"d",
         table + line + "<td>a</td><td>b</td></tr>\n" + line + "<td>c</td></tr>\n</table><p>d</p>\n"},
        {((((row({}).Tab() << u"a").Tab().Tab() << u"b").Tab() << u"\r").Set(PROP_BORDER_TOP, 0).Tab() << u"c")
             .Tab()
             .Tab()
             .Tab(),
         table + line + "<td>a</td><td>b</td></tr>\n" + line + "<td>c</td><td></td></tr>\n</table>"},
    };
    for (const auto& [text, body] : cases) EXPECT_EQ(BodyOf(text, xVergoExportHTML32::Export), body);
}

TEST(HTMLWriter, WritesClassesForFormats) {
    // Classes are numbered as formats first appear and then shared: é, the empty paragraph and c
    // all use f2.
    EXPECT_EQ(
        BodyOf((Styled() << u"a").Set(PROP_BOLD, 1) << u"é\r\rc", xVergoExportHTML::Export),
        "<p class=\"p1\"><font class=\"f1\">a</font><font class=\"f2\">é</font></p>\n"
        "<p class=\"p1\"><font class=\"f2\">&nbsp;</font></p>\n<p class=\"p1\"><font class=\"f2\">c</font></p>\n");
    // The break belongs to this one paragraph, so it is written as a style on the item and not
    // into class p2, which others could share.
    EXPECT_EQ(
        BodyOf((Styled() << u"a").Break(kPageBreakObject).Set(PROP_BULLET, 'l') << u"b", xVergoExportHTML::Export),
        "<p class=\"p1\"><font class=\"f1\">a</font></p>\n<ul>\n"
        "<li class=\"p2\" style=\"page-break-before: always\"><font class=\"f1\">b</font></li>\n</ul>\n");

    // Columns of a field are as wide as those that somebody has typed, on each of its lines.
    std::u16string columns;
    for (const char16_t* cell : {u"a", u"a longer one", u"b",
                                 u"and words that go on on the next line of the page, "
                                 u"where there is a column, too, behind them",
                                 u"c"}) {
        columns += cell;
        AppendTab(columns);
    }
    std::u16string field;
    // The field's value is the same text as the typed one, tabs included, so both must give the
    // same body.
    xVergoComputedObject{.tag = kExpressionObject, .value = columns + u"d"}.AppendTo(field);
    const std::string typed = BodyOf(Styled() << columns << u"d", xVergoExportHTML::Export);
    // Makes sure that tabs are written as spans at all; without this, two bodies that both lacked
    // them would pass the comparison below.
    EXPECT_THAT(typed, HasSubstr("</span>a longer one<span class=\"tab\""));
    EXPECT_EQ(BodyOf(Styled() << field, xVergoExportHTML::Export), typed);

    const auto heightOf = [](const Styled& text) {
        xVergoDocument document;
        (Styled(text) << u"x").Fill(document);
        const std::string page = SavePage(document, xVergoExportHTML::Export);
        // Seventeen characters hold "line-height: " and the four after it, enough to compare two
        // heights.
        return page.substr(page.find("line-height"), 17);
    };
    EXPECT_EQ(heightOf(Styled().Set(PROP_VERTICAL, 1)), heightOf(Styled()));

    // At alignment 3 a Hebrew letter turns the direction round, so the left indent comes out as
    // margin-right. Superscript is written as a smaller size: 18 points become 12. The font name
    // loses the characters that could end the string or the style element, which makes 'A/style B'
    // of the first one below.
    const std::pair<Styled, std::string> rules[] = {
        {Styled().Set(PROP_ALIGNMENT, 2), ".p1 {text-align: right; "},
        {Styled().Set(PROP_LEFT_INDENT, 20).Set(PROP_FIRST_INDENT, -5), "margin-left: 20pt; text-indent: -5pt"},
        {Styled().Set(PROP_ALIGNMENT, 3).Set(PROP_LEFT_INDENT, 20) << u"ש", "direction: rtl; margin-right: 20pt"},
        {Styled().Set(PROP_BORDER_LEFT, 1).Set(PROP_BORDER_STYLE, 6), "border-left: 3px double #000000"},
        {Styled().Set(PROP_STRIKE, 1).Set(PROP_UNDERLINE, 3), "text-decoration: line-through underline"},
        {Styled().Set(PROP_BACK_COLOR, 0xFFFFFF), "background-color: #ffffff"},
        {Styled().Set(PROP_FONT, 2), "font-family: 'A/style B', sans-serif"},
        {Styled().Set(PROP_FONT, 3), "font-family: 'Courier New', monospace"},
        {Styled().Set(PROP_SIZE, 18).Set(PROP_VERTICAL, 1), "font-size: 12pt}\r\n</style>"},
    };
    for (const auto& [text, rule] : rules) {
        xVergoDocument document;
        // The order matters, because the rules above name these fonts by the numbers 2 and 3 that
        // they get here.
        for (const char16_t* font : {u"A</style '\\B", u"Courier New"}) document.GetFonts().GetFontNumber(VText(font));
        (Styled(text) << u"x").Fill(document);
        EXPECT_THAT(SavePage(document, xVergoExportHTML::Export), HasSubstr(rule));
    }
}

// Text of every kind, with what stands in it.
static void FillWithEverything(xVergoDocument& ioDocument) {
    const xVergoProperties plain;
    Styled text;
    // One paragraph for each property, which is set back to its default right after it, so that no
    // paragraph carries the value of another.
    for (int32_t id = 0; id < kEndOfParagraphProperties; id++) {
        if (!IsCharacterProperty(id) && !IsParagraphProperty(id)) continue;
        // 1 will do for most properties, but sizes and line spacing need a sensible measure, and a
        // bullet needs a character.
        const int32_t value = id == PROP_SIZE || id == PROP_LINE_SPACING ? 15 : id == PROP_BULLET ? 'm' : 1;
        (text.Set(id, value) << u"a <b>\r").Set(id, plain.GetProperty(id));
    }
    text.Break(kColumnBreakObject).Tab() << u"tab\r";
    text.Fill(ioDocument);
    xVergoEngine& engine = ioDocument.GetEngine();
    // With the selection at the end, each insertion below goes behind the one before.
    engine.Select(engine.GetNbChars(), engine.GetNbChars());
    xVergoHyperlink link;
    link.SetKind(xVergoHyperlink::kURL);
    link.SetTarget(VText(u"http://a.b/?c=\"&d=é"));
    link.SetLabel(VText(u"a & b"));
    InsertHyperlink(engine, link);
    // The same drawing twice: once small, and once wider than any line, so the exporter has to
    // limit its width to that of the text.
    for (const int32_t width : {40, 4000}) engine.Insert(StoreTextPicture(Drawing(), {.width = width, .height = 20}));
    InsertObject(engine, MakePageNumber(0));
    InsertObject(engine, MakeObjectExpression(kHTMLObject, VText(u"<em>é</em>")));
}

TEST(HTMLWriter, WritesPagesThatOthersAccept) {
    const TemporaryFolder folder;
    xVergoDocument document;
    FillWithEverything(document);
    for (const auto& [dialect, name] :
         {std::pair(&xVergoExportHTML::Export, "a b.html"), std::pair(&xVergoExportHTML32::Export, "OLD.HTM")}) {
        const VFile file(folder.File(name));
        const std::string page = SavePage(document, dialect, &file);
        // tidy reads the page from disk, so it has to be written before the command runs.
        WriteContents(folder.Path(name), page);
        EXPECT_THAT(page, HasSubstr("<a href=\"http://a.b/?c=%22&amp;d=%C3%A9\">a &amp; b</a>"));
        EXPECT_THAT(page, HasSubstr("<em>é</em>"));
        const int32_t line = document.GetParams().GetTextWidth(false);
        EXPECT_THAT(page, HasSubstr("width=\"" + std::to_string(line) + "\""))
            << "as the page shows the second picture";
        // tidy has to be installed. With -quiet and -errors it prints nothing for a page without
        // errors or warnings, and 2>&1 catches what it writes to the error stream.
        EXPECT_EQ(RunCommand("tidy -quiet -errors '" + folder.Path(name) + "' 2>&1"), "") << page;
    }
    // A picture file is named after the page, without its ending, and a number: "a b.html" leads
    // to "a b001.jpg".
    const std::string jpeg = Contents(folder.Path("images/a b001.jpg"));
    EXPECT_TRUE(jpeg.starts_with("\xFF\xD8"));
    EXPECT_EQ(Contents(folder.Path("images/OLD001.jpg")), jpeg);
    EXPECT_FALSE(folder.File("images/OLD002.jpg").Exists()) << "the second picture is the same";
}

TEST(HTMLWriter, IsUnderstoodByTheReader) {
    const TemporaryFolder folder;
    const VFile file(folder.File("page.html"));
    xVergoDocument document;
    (((Styled() << u"AT&T x  <y>\u00A0é😀\r\r").Set(PROP_BULLET, 'l') << u"one\rtwo").Tab() << u"x").Fill(document);
    document.GetEngine().Select(0, 0);
    // The picture goes in front of the text, at the selection set just above.
    document.GetEngine().Insert(StoreTextPicture(Drawing()));
    document.UpdateMeasuring();
    for (const auto& [dialect, tab] :
         {std::pair(&xVergoExportHTML::Export, '\t'), std::pair(&xVergoExportHTML32::Export, ' ')}) {
        // Saving with the file also writes the picture beside it, where the importer then looks
        // for it; the page itself passes through memory.
        const std::string page = SavePage(document, dialect, &file);
        xVergoDocument copy;
        VPtrStream stream(page.data(), uint32_t(page.size()));
        stream.DoOpenReading();
        ASSERT_EQ(xVergoImportHTML::Import(copy, stream, &file), kDone);
        // The second of two spaces comes back as a no-break space, as the exporter has written it
        // to keep it. A tab survives as such only in the newer dialect and becomes a space in the
        // other.
        EXPECT_EQ(TextOf(copy.GetEngine()), "AT&T x \u00A0<y>\u00A0é😀\n\none\ntwo"s + tab + 'x');
        // The picture doesn't show in the text compared above, so it is this count that tells
        // whether it was lost on the way.
        EXPECT_EQ(copy.GetEngine().GetNbChars(), document.GetEngine().GetNbChars());
        EXPECT_EQ(PropertyAt(copy.GetEngine(), copy.GetEngine().GetNbChars() - 1, PROP_BULLET), 'l');
    }
}
