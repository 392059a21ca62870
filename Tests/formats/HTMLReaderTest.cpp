/*
 * Feeds pages held in memory to the HTML importer and compares the resulting document with what is
 * expected: text, character and paragraph properties, table rows, links and pictures. Pages go in
 * through one helper, which also has the engine check its own consistency, so a page that gives
 * the right text but leaves the engine in disorder still fails. Tables of cases reuse one
 * document, so reading a page has to replace what the page before it left. Positions count
 * characters from 0, and tabs, line breaks and pictures count as characters too.
 */
#include "formats/FormatDocuments.h"

#include "formats/html/xVergoImportHTML.h"
#include "support/Folders.h"
#include "system/VFile.h"
#include "text/xVergoObjects.h"
#include "text/xVergoTextPictures.h"

#include <filesystem>
#include <gtest/gtest.h>

using namespace oldpack;
using namespace std::string_literals;

// The stream gets a pointer and a length, so a page may contain zero bytes, as the UTF-16 one
// does. inFile tells the importer where the page lies, which matters for pictures with relative
// names; tests without such pictures leave it null. Both checks are EXPECTs, so after a failure
// the caller still goes on to compare the text.
static void OpenPage(xVergoDocument& ioDocument, std::string_view inPage, const VFile* inFile = nullptr) {
    VPtrStream stream(inPage.data(), uint32_t(inPage.size()));
    stream.DoOpenReading();
    EXPECT_EQ(ReadContents(ioDocument, [&] { return xVergoImportHTML::Import(ioDocument, stream, inFile); }), kDone);
    EXPECT_TRUE(ioDocument.GetEngine().CheckConsistency());
}

// Between paragraphs stands an empty one.
static void ExpectTexts(std::initializer_list<std::pair<std::string, std::string>> inCases) {
    xVergoDocument document;
    for (const auto& [page, text] : inCases) {
        OpenPage(document, page);
        EXPECT_EQ(TextOf(document.GetEngine()), text) << page;
    }
}

TEST(HTMLReader, ReadsText) {
    // Some results need counting. A <br> right before </p> adds no line, so c and d are parted by
    // the usual two breaks. A rule takes a paragraph without text of its own, hence four breaks
    // between b and c. In <pre> the break after the opening tag is dropped, \r\n counts as one,
    // and the last one merges with the end of the paragraph. An unclosed script swallows the rest
    // of the page, but an unclosed title in the body lets its text through, and a quote that is
    // never closed costs only its own tag.
    ExpectTexts({
        {"<html><head><title>T</title></head><body>\n <p> one\n  two </p>\n<p>three</p> </body></html>\n",
         "one two\n\nthree"},
        {"a <b> b </b> c<i>d</i>", "a b cd"},
        {"a<br>b<br/><br />c<br></p><p>d", "a\nb\n\nc\n\nd"},
        {"<h1>a</h1><div><p>b</p></div><hr>c", "a\n\nb\n\n\n\nc"},
        {"a<pre>\n b\r\n\n  c\td\n</pre>e", "a\n\n b\n\n  c\td\n\ne"},
        {"<form>a<input value=x>b<fieldset><legend>c</legend>d</fieldset></form>", "ab\n\nc\n\nd"},

        // What is never text.
        {"a<script>if (1</2) '<b>' </script >b<STYLE>p{}</style>c<!-- <p> > -->d<?php x ?>e<!foo>f", "abcdef"},
        {"<math><semantics><mi>a</mi><annotation>x</annotation><annotation-xml><ci>y</ci></annotation-xml></math>b",
         "ab"},
        {"a<select><option>x<option>y</select>b<script></scripty></script>c", "abc"},
        {"<![if !supportLists]>a<![endif]><o:p></o:p>b<!---->c<!-->d", "abcd"},

        // Damage.
        {"a < b <3 </ x>c<b", "a < b <3 c"},
        {"<p>a<p>b<table><td>c", "a\n\nb\n\nc"},
        {"</b></font></td></table></ul></li></a>a</p>b", "a\n\nb"},
        {"<a href=\"x>a</a>b", "ab"},
        {"a<title>b", "ab"},
        {"a<script>b", "a"},
        {"", ""},
    });
}

TEST(HTMLReader, LeavesNoSpaceWhereThePageHasNone) {
    // The last paragraph sets its own margin to zero and e stands in no paragraph, so d and e are
    // parted by one break in each case that uses this text. The classes differ in case and number
    // ('X' and 'y x') to show that both match a rule for x.
    const std::string text = "<p>a</p><p class=X>b</p><p class='y x'>c</p><p style='margin: 0 auto'>d</p>e";
    const auto style = [&](const std::string& rules) { return "<style>" + rules + "</style>" + text; };
    // An empty paragraph appears where either neighbour has a margin on the facing side. With p at
    // 0 and .x at "0 0 0.5em", b and c have space only below them: a and b touch, while b and c,
    // and c and d, are parted. A margin of .0001pt counts as none. Rules for "div p" and @page
    // must not reach these paragraphs. In the last case a paragraph with only &nbsp; becomes an
    // empty line, and <p></p> leaves nothing.
    ExpectTexts({
        {text, "a\n\nb\n\nc\n\nd\ne"},
        {style("<!-- /* p {margin: 1em} */ div, p {color: red; margin: 0cm 0cm .0001pt} -->"), "a\nb\nc\nd\ne"},
        {style("P.X {margin-top: 0; margin-bottom: 0pt}"), "a\n\nb\nc\nd\ne"},
        {style("p {margin: 0} .x {margin: 0 0 0.5em}"), "a\nb\n\nc\n\nd\ne"},
        {style("div p {margin: 0} @page {margin: 0}"), "a\n\nb\n\nc\n\nd\ne"},
        {"<style>p {margin: 0}</style><p>a</p><p>&nbsp;</p><p>&nbsp;b</p><p></p>c", "a\n\n\u00A0b\nc"},
    });
}

TEST(HTMLReader, ResolvesReferences) {
    // Names are told apart by case, and each reference is resolved once: "&amp;lt;" gives "&lt;"
    // and not "<". Old names such as copy and lt work without a semicolon, even before digits, but
    // hellip needs one and otherwise stays as typed. Half of a surrogate pair and a number too
    // large for Unicode both become U+FFFD, so the second also shows that a long number doesn't
    // wrap round to some other character.
    ExpectTexts({
        {"&eacute;&Eacute;&#233;&#xE9;&#XE9;&euro;&thetasym;&apos;", "éÉééé€ϑ'"},
        {"&amp;lt; AT&T x &unknown; &; &#; & &lt", "&lt; AT&T x &unknown; &; &#; & <"},
        {"a&nbsp;&nbsp;b&copy2004 &hellip", "a\u00A0\u00A0b©2004 &hellip"},
        {"&#128512;&#xD800;&#x99999999999;", "😀\uFFFD\uFFFD"},
        {"&#147;x&#148;&#150;", "“x”–"}, // as Windows programs write them
        {"a&shy;b", "a\u00ADb"},
    });
}

TEST(HTMLReader, TakesTheDeclaredCharacterSet) {
    // A comment with "charset=x" comes first, and the reader has to pass over it to the real
    // declaration.
    const auto meta = [](const std::string& attributes) { return "<head><!-- charset=x --><meta " + attributes + ">"; };
    const std::string type = "http-equiv=Content-Type content='text/html; charset=";
    // A byte order mark wins over a declaration, as the page declared latin1 shows. Declarations
    // of UTF-16 that can be read byte by byte cannot be true, so they are ignored, as are unknown
    // names; the bytes then count as UTF-8 if they form it and as Windows Latin text if not. Thus
    // \xE9 alone gives é under "unheard-of". ISO-8859-1 is read as the Windows set as well, which
    // makes \x80 a euro sign.
    ExpectTexts({
        {meta("charset=\"utf-8\"") + "é", "é"},
        {meta(type + "ISO-8859-1'") + "\xE9\x80", "é€"},
        {meta(type + "iso-8859-2'") + "\xB1", "ą"},
        {meta(type + "windows-1251'") + "\xCF", "П"},
        {meta(type + "Shift_JIS'") + "\x82\xA0", "あ"},
        {meta(type + "gb2312'") + "\xC4\xE3", "你"},
        {meta(type + "EUC-KR'") + "\xC7\xD1", "한"},
        {meta(type + "utf-16'") + "é", "é"},
        {meta(type + "unicode'") + "é", "é"},
        {"<?xml version=\"1.0\" encoding=\"UTF-16LE\"?>\xE9", "é"},
        {"<?xml version=\"1.0\" encoding=\"windows-1250\"?>\xB9", "ą"},
        {"\xEF\xBB\xBF" + meta("charset=latin1") + "é", "é"},
        {"\xFF\xFE<\0p\0>\0\xE9\0"s, "é"},
        {"é", "é"},
        {"\xE9t\xE9", "été"},
        {meta("charset=unheard-of") + "\xE9", "é"},
    });
}

TEST(HTMLReader, ReadsListsAndTables) {
    // The outer list starts at 4, and its count goes on with 6 after the inner one. In a table of
    // data a tab leads each row and another parts two cells, so the empty cell between c and d
    // shows as two tabs running. A table that lays out a page keeps the lines of its cells, and
    // only the last line of one cell is joined to the next, by a space and a tab. There, bullets
    // and numbers stand in the text itself, as in "▪ e" and "1. g".
    ExpectTexts({
        {"<ol value=4><li>a</li><li>b<ol type=I><li>c<li>d</ol><li><p>e</p></ol>f",
         "\t4.\ta\n\t5.\tb\n\n\tI.\tc\n\tII.\td\n\n\t6.\te\n\nf"},
        {"<ul>\n<li>a\n<li>b\n</ul><li>c", "a\nb\n\nc"},
        {"<dl><dt>a<dd>b<dt>c<dd>d</dl>", "a\nb\nc\nd"},
        {"<table><caption>t</caption><tr><th>a</th><th>b</th></tr>\n<tr><td>c<td></td><td>d</table>e",
         "t\n\n\ta\tb\t\n\tc\t\td\n\ne"},
        // Paragraphs in cells, as word processors have them, leave the row whole.
        {"<table><tr><td><p>a</p></td><td><p><br/>\n</p></td><td><p>b</p></td></tr><tr><td><p>c</p></td></tr></table>",
         "\ta\t\tb\n\tc\t\n"},
        // Tables that lay out pages.
        {"<table><tr><td><p>a<p>b</td><td><table><tr><td>c<td>d</tr></table></td><td>e</td></tr></table>",
         "a\n\nb \tc \td\ne"},
        {"<table><tr><td>a<br>b<td>c<tr><td>d<td><ul type=square><li>e<li>f</ul><td><ol><li>g</ol></table>",
         "a\nb \tc\nd \t▪ e\nf \t1. g"},
    });
    xVergoDocument document;
    OpenPage(document, "<ul type=square><li>a</ul><ul><li>b<br>c</ul>d");
    // The text is "a\n\nb\nc\n\nd", which puts a at 0, b at 3, c at 5 and d at 8. A square is
    // stored as 'o' and the usual bullet as 'l'.
    const std::pair<int32_t, int32_t> bullets[] = {{0, 'o'}, {3, 'l'}, {5, 0}, {8, 0}};
    for (const auto& [character, bullet] : bullets)
        EXPECT_EQ(PropertyAt(document.GetEngine(), character, PROP_BULLET), bullet);
    // The line after <br> has no bullet of its own but still belongs to the item, so it keeps the
    // indent; d, after the list, has to lose it.
    EXPECT_GT(PropertyAt(document.GetEngine(), 5, PROP_LEFT_INDENT), 0);
    EXPECT_EQ(PropertyAt(document.GetEngine(), 8, PROP_LEFT_INDENT), 0);
}

// As wide as the page says, or as their text needs; a cell may reach over several.
TEST(HTMLReader, MakesRowsOfTablesOfData) {
    xVergoDocument document;
    OpenPage(document, "<table border=1 width=300><tr><th width=100>a<th width=200>b<th></tr>"
                       "<tr><td colspan=2 align=right><b><u>c</td>\n<td><p align=center>d</table>");
    xVergoEngine& engine = document.GetEngine();
    // Each cell has a tab before its text and one after it. Three cells make six tabs in the first
    // row, though the last is empty, and two cells make four in the second. That puts c at 10 and
    // the tab behind it at 11.
    EXPECT_EQ(TextOf(engine), "\ta\t\tb\t\t\t\n\tc\t\td\t\n");
    const auto first = xVergoRow::FindAt(engine, 1), second = xVergoRow::FindAt(engine, 11);
    // What follows dereferences both rows, so the test has to stop here if one isn't found.
    ASSERT_TRUE(first && second);
    const std::vector<xVergoColumn> wide = first->GetColumns(), merged = second->GetColumns();
    // The cell with colspan=2 counts as one column of its row, so the second row has two where the
    // first has three.
    ASSERT_EQ(std::pair(wide.size(), merged.size()), std::pair(size_t(3), size_t(2)));
    // The page asks for 100 and 200. The right edge of the first column stands in for its width,
    // which works as the table begins at the left edge, and a difference of 2 allows for rounding.
    EXPECT_NEAR(wide[1].right - wide[1].left, 2 * wide[0].right, 2);
    EXPECT_EQ(merged[0].right, wide[1].right);
    EXPECT_EQ(std::pair(merged[0].alignment, merged[1].alignment), std::pair(xVergoTab::kRight, xVergoTab::kCentred));
    EXPECT_TRUE(merged[0].hasRule);
    EXPECT_EQ(PropertyAt(engine, 10, PROP_UNDERLINE), 1);
    EXPECT_EQ(PropertyAt(engine, 11, PROP_UNDERLINE), 0); // the way to the next cell
}

TEST(HTMLReader, FormatsText) {
    // Colours are stored with red in the lowest byte: #123456 becomes 0x563412, and #1bc is first
    // widened to #11bbcc and then becomes 0xCCBB11. As a background, -1 means none. Sizes follow
    // the steps of <font>, where 3 is 12 points: +2 leads to step 5, which is 18 points, and -1
    // within step 5 leads to step 4, which is 14. A step of 99 ends at the largest, 36 points.
    const struct {
        std::string_view page; // its last character counts
        int32_t id, value;
    } cases[] = {
        {"<b>a</b>x", PROP_BOLD, 0},
        {"<b><i>a</b>x</i>", PROP_ITALIC, 1},
        {"<b><i>a</b>x</i>", PROP_BOLD, 0},
        {"<p><b>a</p><p>x", PROP_BOLD, 1}, // as in browsers
        {"<table><td><b>a<td>x", PROP_BOLD, 0},
        {"<h1>a</h2>x", PROP_SIZE, 12},
        {"<h1>x", PROP_SIZE, 24},
        {"<font size=+2>x", PROP_SIZE, 18},
        {"<font size=5><font size=-1>x", PROP_SIZE, 14},
        {"<font size=99>x", PROP_SIZE, 36},
        {"</font></big>x", PROP_SIZE, 12},
        {"<font color = 'RED'>x", PROP_TEXT_COLOR, 0x0000FF},
        {"<font color=#123456>x", PROP_TEXT_COLOR, 0x563412},
        {"<font color=#1bc>x", PROP_TEXT_COLOR, 0xCCBB11},
        {"<font color=LightGrey>x", PROP_TEXT_COLOR, 0xD3D3D3},
        {"<font color=nothing>x", PROP_TEXT_COLOR, 0},
        {"<body text=white bgcolor=black>x", PROP_BACK_COLOR, 0},
        {"<table bgcolor=red><tr><td>x", PROP_BACK_COLOR, 0x0000FF},
        {"<table bgcolor=red><tr><td>a</table>x", PROP_BACK_COLOR, -1},
        {"<p style='background: #123456'>x", PROP_PARA_BACK_COLOR, 0x563412},
        {"<ul><li style='background: red'>a<li>x", PROP_PARA_BACK_COLOR, -1},
        {"<span style='background: red'><span>a</span>x", PROP_BACK_COLOR, 0x0000FF},
        {"<span style='background: red'>a</span>x", PROP_BACK_COLOR, -1},
        {"<p style='background: black; color: white'>x", PROP_PARA_BACK_COLOR, 0},
        {"<h1 style='margin: 0; BACKGROUND:#123456'>x", PROP_PARA_BACK_COLOR, 0x563412},
        {"<p style='margin: 0; background: #cc0000'>x", PROP_TEXT_COLOR, 0xFFFFFF},
        {"<p style='background: #6699cc'>x", PROP_TEXT_COLOR, 0}, // that reads better
        {"<p style='background: black'><font color=black>x", PROP_TEXT_COLOR, 0},
        {"<p style='background: #2e74b5'>x", PROP_TEXT_COLOR, 0xFFFFFF},
        {"<p>a <span style='background: maroon'>x", PROP_TEXT_COLOR, 0xFFFFFF},
        {"<font color=white>a <span style='background: white; color: navy'>x", PROP_TEXT_COLOR, 0x800000},
        {"<table><tr><td>a<td><p style='background: maroon'>x", PROP_TEXT_COLOR, 0xFFFFFF},
        {"<body text=#000000><p style='background: black'>x", PROP_TEXT_COLOR, 0xFFFFFF}, // that is for the paper
        {"<p style='background: black'>a<p>x", PROP_TEXT_COLOR, 0},
        {"<table bgcolor=white><tr><td><p style='background: maroon'>x", PROP_BACK_COLOR, -1}, // that covers the cell's
        {"<p style='background: navy'><span style='color: yellow'>x", PROP_TEXT_COLOR, 0x00FFFF},
        {"<p>a <span style='background: navy'>b <span style='color: yellow'>x", PROP_TEXT_COLOR, 0x00FFFF},
        {"<p style='background: white'><span style='color: white'>x", PROP_TEXT_COLOR, 0},
        {"<p><span style='background: red'>a<p>x", PROP_BACK_COLOR, -1},
        {"<font color=white><p style='background: white'>x", PROP_TEXT_COLOR, 0}, // that was chosen for what is around
        {"<font color=navy><p style='background: black'>x", PROP_TEXT_COLOR, 0xFFFFFF},
        {"<p style='background: white'><font color=white>x", PROP_TEXT_COLOR, 0xFFFFFF}, // and that to hide it
        {"<p style='background: orange'><span style='color: white'>x", PROP_TEXT_COLOR, 0xFFFFFF},
        {"<font color=#ffc000><span style='background: white'>x", PROP_TEXT_COLOR, 0x00C0FF},
        {"<table bgcolor=navy><tr><td>a<p style='background: black; color: white'>b</p><td style='color: white'>x",
         PROP_TEXT_COLOR, 0xFFFFFF},                   // in the line of the black one
        {"<font color=#f5f5f5>x", PROP_TEXT_COLOR, 0}, // the page has a shade that isn't read
        {"<font color=yellow>x", PROP_TEXT_COLOR, 0x00FFFF},
        {"<p style='background: black'>a <a href=y>x", PROP_BACK_COLOR, 0xFFFFFF},        // it is blue here
        {"<p style='background: black; color: white'>a <a href=y>x", PROP_TEXT_COLOR, 0}, // text in Word documents
        {"<table><tr><td>a<td><p style='background: black'><font color=white>x", PROP_BACK_COLOR, 0},
        {"<table><tr><td><p style='background: black'>a</p><td><font color=navy>x", PROP_BACK_COLOR, 0xFFFFFF},
        {"<table bgcolor=#333333><tr><td style='color: white'>x", PROP_BACK_COLOR, -1}, // it would be black on black
        {"<table bgcolor=#333333><tr><td style='color: white'><b>a</b> &nbsp;", PROP_BACK_COLOR, -1},
        {"<table bgcolor=#333333><tr><td><font color=white>a</font> <i>&nbsp;", PROP_BACK_COLOR, 0x333333},
        {"<table bgcolor=#ff9900><tr><td><font color=white>x", PROP_BACK_COLOR, 0x0099FF},
        {"<table bgcolor=#336699><tr><td>x", PROP_BACK_COLOR, 0x996633},
        {"<table bgcolor=#336699><tr><td><a href=y><font color=white>x", PROP_BACK_COLOR, -1}, // it is blue here
        {"<table bgcolor=#336699><tr><td><a href=y><font color=white>x", PROP_TEXT_COLOR, 0},
        {"<table bgcolor=white><tr><td><font color=white>x", PROP_TEXT_COLOR, 0xFFFFFF}, // it is meant to be hidden
        {"<table bgcolor=white><tr><td style='background-color: navy'><font color=white>x", PROP_TEXT_COLOR, 0},
        {"<body text=black bgcolor=#eee><div style='background: #036 url(a)'><font color=white>x", PROP_TEXT_COLOR, 0},
        {"<table bgcolor=white><tr><td style='background: rgb(0, 51, 102)'><font color=white>x", PROP_TEXT_COLOR, 0},
        {"<table bgcolor=white><tr><td style='background: transparent'><font color=white>x", PROP_TEXT_COLOR, 0xFFFFFF},
        {"<table bgcolor=#ddd><tr><td style='background: #ddd'><font color=#ddd>x", PROP_TEXT_COLOR, 0xDDDDDD},
        {"<table bgcolor=#ddd><tr><td style='background: navy!important'><font color=#ddd>x", PROP_TEXT_COLOR, 0},
        {"<table bgcolor=black><tr><td><img "
         "src='data:image/gif;base64,R0lGODlhAgABAIAAAAAAAP///ywAAAAAAgABAAACAgQKADs='>",
         PROP_BACK_COLOR, 0},
        {"a<sub>x", PROP_VERTICAL, 2},
        {"<center>x", PROP_ALIGNMENT, 1},
        {"<p align=Right>a<p>x", PROP_ALIGNMENT, 0},
        {"<div align=center><p align=justify>a</p>x", PROP_ALIGNMENT, 1},
        {"<table><tr><td><p align=center>x", PROP_ALIGNMENT, 1},
        {"<table><tr><td><p align=center>a</p></td><td>x", PROP_ALIGNMENT, 0},
        {"<center><table><tr><td>x", PROP_ALIGNMENT, 0},
        {"<center><table><tr><td>a</table>x", PROP_ALIGNMENT, 1},
    };
    xVergoDocument document;
    for (const auto& [page, id, value] : cases) {
        OpenPage(document, page);
        xVergoEngine& engine = document.GetEngine();
        // Looking at the last character lets a page say first what came before, so a case can also
        // show that a format has ended.
        EXPECT_EQ(PropertyAt(engine, engine.GetNbChars() - 1, id), value) << page;
    }
    OpenPage(document, "<table border=1><tr bgcolor=black><td style='color: white'>a<td>b</table>");
    // The tabs on both sides of the white a carry the row's black, while the letter itself carries
    // no shade.
    for (const auto& [character, shade] : {std::pair(0, 0), std::pair(1, -1), std::pair(2, 0)}) // the cell is filled
        EXPECT_EQ(PropertyAt(document.GetEngine(), character, PROP_BACK_COLOR), shade);
    // Only the first name of the list counts, and its inner quotes must not become part of the
    // font's name.
    OpenPage(document, "<font face=\"'Courier New', monospace\">x");
    VText font;
    document.GetFonts().GetFontName(PropertyAt(document.GetEngine(), 0, PROP_FONT), font);
    EXPECT_EQ(font.ToUTF8(), "Courier New");
}

TEST(HTMLReader, MakesLinks) {
    // The dash puts the link at position 1, so a link that wrongly began with the text would show.
    // In an address "&amp;" is resolved, but "&copy=2" must stay, as it is a parameter and not a
    // sign. A second <a> ends the first, and a link that runs over two paragraphs is split, so its
    // label is "x" alone. An anchor with only a name makes no link.
    const struct {
        std::string page, text, target, label; // of the link at the second character
    } cases[] = {
        {"-<a href=\"http://a.b/C?d=1&amp;e&copy=2\">x <b>y</b></a> z", "-x y z", "http://a.b/C?d=1&e&copy=2", "x y"},
        {"-<a href='#there'>x</a><a name=there>y</a>", "-xy", "#there", "x"},
        {"-<a href=1>x<a href=2>y", "-xy", "1", "x"},
        {"-<a href=1>x<p>y</a>", "-x\n\ny", "1", "x"}, // two links
        {"-<a name=x>y", "-y", "", ""},
    };
    xVergoDocument document;
    for (const auto& [page, text, target, label] : cases) {
        OpenPage(document, page);
        EXPECT_EQ(TextOf(document.GetEngine()), text);
        document.GetEngine().Select(1, 1);
        xVergoHyperlink link;
        // The call has to report a link exactly when the case names a target; without one, link
        // keeps its empty target and label, which the next two checks expect.
        ASSERT_EQ(GetSelectedHyperlink(document.GetEngine(), link), !target.empty()) << page;
        EXPECT_EQ(link.GetTarget().ToUTF8(), target);
        EXPECT_EQ(link.GetLabel().ToUTF8(), label);
    }
}

constexpr char kGif[] = "R0lGODlhAgABAIAAAAAAAP///ywAAAAAAgABAAACAgQKADs="; // two pixels

TEST(HTMLReader, TakesPicturesFromThePageAndFromFiles) {
    const TemporaryFolder folder;
    std::filesystem::create_directories(folder.Path("site/a b"));
    // The s at the end keeps the zero bytes, at the first of which a plain literal would be cut
    // off.
    const std::string gif = "GIF89a\2\0\1\0\x80\0\0\0\0\0\xFF\xFF\xFF,\0\0\0\0\2\0\1\0\0\2\2\x04\x0A\0;"s;
    for (const char* name : {"site/a b/x.gif", "above.gif"}) WriteContents(folder.Path(name), gif);
    WriteContents(folder.Path("secret.txt"), "secret");
    // The page itself is never written: its path only serves to resolve the relative names below.
    const VFile page(platform::FileRef(folder.Path("site/page.html")));
    // Where one side is given the other keeps the proportions: 2 by 1 at a width of 40 becomes 40
    // by 20. With both given, they are taken as they are, here 7 by 9. "%20" has to be decoded and
    // "?v=1" cut off before the file can be found. Text files, folders, devices and addresses on
    // the web give no picture; /dev/zero has no end, so reading it until its end would never
    // finish.
    const struct {
        std::string attributes;
        int32_t width, height; // 0: no picture
    } cases[] = {
        {"src='data:image/gif;base64,"s + kGif + "'", 2, 1},
        {"src='a%20b/x.gif?v=1' width=40", 40, 20},
        {"src='./a b/../a b/x.gif' width=7 height=9", 7, 9},
        {"src='file://" + folder.Path("site/a b/x.gif") + "'", 2, 1},
        {"src=../above.gif", 2, 1},
        {"src='" + folder.Path("above.gif") + "'", 2, 1},
        {"src='" + folder.Path("secret.txt") + "'", 0, 0},
        {"src=.", 0, 0},
        {"src=https://example.com/x.gif", 0, 0},
        {"src=/dev/zero", 0, 0},
        {"src='data:'", 0, 0},
        {"", 0, 0},
    };
    xVergoDocument document;
    for (const auto& [attributes, width, height] : cases) {
        OpenPage(document, "<img " + attributes + ">x", &page);
        xVergoEngine& engine = document.GetEngine();
        // A picture is one character before the x. Without one, the x has to stand alone, with
        // nothing left in the picture's place.
        ASSERT_EQ(engine.GetNbChars(), width ? 2 : 1) << attributes;
        if (width == 0) continue;
        engine.Select(0, 1);
        const auto picture = GetSelectedTextPictureInfo(engine);
        ASSERT_TRUE(picture);
        EXPECT_EQ(std::pair(picture->width, picture->height), std::pair(width, height)) << attributes;
    }
}

TEST(HTMLReader, BoundsDepthAndDamage) {
    xVergoDocument document;
    for (const std::string_view part :
         {"<div>", "<b>", "<table><td>", "<ul><li>", "<select>", "<!--", "<a href='", "&", "</p>", "<font face=x"}) {
        // Each part is repeated without ever being closed. "<div>" has 5 bytes, so 59,999 of them
        // follow "start" and would nest as deep if the reader set no bound.
        std::string page = "start";
        while (page.size() < 300000) page += part;
        // Only the beginning is checked, because an open comment or attribute may rightly take in
        // "end".
        OpenPage(document, page + "<p>end");
        EXPECT_TRUE(TextOf(document.GetEngine()).starts_with("start")) << part;
    }
}
