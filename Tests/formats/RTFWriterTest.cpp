/*
 * Checks the RTF that documents are saved as, and what comes back when it is opened again. A test
 * fills an xVergoDocument, mostly through Styled, or puts objects straight into its engine, then
 * has SaveRTF turn it into a string. Some tests look for exact pieces of code in that string,
 * since other programs depend on them; others pass it to OpenRTF with a second document and
 * compare the two. Lengths are given in the document's own units and expected in RTF's twips, 20
 * to the unit.
 */
#include "formats/SampleDocument.h"

#include "core/VScalars.h"
#include "formats/xVergoFields.h"
#include "formats/xVergoFormatPictures.h"
#include "graphics/VPicture.h"
#include "text/xVergoTextPictures.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace oldpack;
using testing::HasSubstr;
using testing::Not;

// The code of one plain paragraph.
static std::string Paragraph(const Styled& inText) {
    xVergoDocument document;
    inText.Fill(document);
    // The last \ri0 ends the paragraph codes, so what follows it up to the closing \par} is the
    // text with its own codes. The space that ends a control word stays in the result: "a b" gives
    // " a b", while "{" gives "\{" without one, as the backslash already ends \ri0.
    const std::string rtf = SaveRTF(document), start = "\\ri0", end = "\\par}";
    EXPECT_TRUE(rtf.ends_with(end));
    const size_t from = rtf.rfind(start) + start.size();
    return rtf.substr(from, rtf.size() - end.size() - from);
}

TEST(RTFWriter, WritesCharactersAndObjects) {
    // The object's value is a Hebrew letter. Typed as text, such a letter makes the paragraph
    // \rtlpar; as the value of a field it must leave the direction alone.
    std::u16string field;
    xVergoComputedObject{.tag = kExpressionObject, .value = u"\u05D0"}.AppendTo(field);
    const struct {
        Styled text;
        std::string_view code;
    } cases[] = {
        {Styled() << u"a b", " a b"},
        {Styled() << u"{\\}", "\\{\\\\\\}"},
        {Styled() << u"é", "\\u233\\'e9"},
        {Styled() << u"x\u0416日", " x\\u1046\\'3f\\u26085\\'3f"},
        {Styled() << u"\uF06E😀", "\\u-3986\\'3f\\u-10179\\'3f\\u-8704\\'3f"},
        {Styled() << u"1 \u05D0a", "\\rtlpar 1 \\u1488\\'3fa"},
        {Styled() << field << u"a", "\\u1488\\'3fa"}, // which turns nothing
        {Styled() << u"\u00A0a\u0007b", "\\~ab"},
        {(Styled() << u"ab").SoftHyphen() << u"cd", " ab\\-cd"},
        {Styled().Tab() << u"1", "\\tab 1"},
        {Styled().Tab() << u"\u05D0", "\\tab\\u1488\\'3f"}, // a column that counts from the left
        {(Styled() << u"a").Set(PROP_BOLD, 1) << u"b", " a\\b b"},
        {(Styled() << u"a").Set(PROP_BOLD, 1).Set(PROP_BOLD, 0) << u"-b", " a-b"},
        {(Styled() << u"a").Set(PROP_CAPS, 2) << u"b", " a\\caps0\\scaps b"},
        {Styled() << PageNumber(3), "{\\field{\\*\\fldinst{ PAGE \\\\* roman }}{\\fldrslt{i}}}"},
    };
    for (const auto& [text, code] : cases) EXPECT_EQ(Paragraph(text), code);

    // The font codes stand before the part that Paragraph cuts out, so the whole file is searched
    // here.
    xVergoDocument document;
    (Styled() << u"1 \u05D0").Fill(document);
    EXPECT_THAT(SaveRTF(document), HasSubstr("\\rtlch\\af0\\ltrch\\f0")); // others take any font without it
}

TEST(RTFWriter, WritesObjectsThatOnlyTheHostKnowsAsText) {
    xVergoDocument document;
    xVergoEngine& engine = document.GetEngine();
    xVergoHyperlink link;
    link.SetKind(xVergoHyperlink::kDocument);
    link.SetTarget(VText(u"Disk:Letter"));
    link.SetLabel(VText(u"see there"));
    InsertHyperlink(engine, link);
    // Both value and label are set, to show that the value is what gets written and the label,
    // with its field name, stays out.
    std::u16string expression;
    xVergoComputedObject{.tag = kExpressionObject, .value = u"value", .label = u"[Table]Field"}.AppendTo(expression);
    engine.Insert(expression);
    // This object holds RTF code, so its braces and backslashes go out as they are, and just the é
    // is recoded. It ends in \i, which needs a space before the x that follows, or the two would
    // be read as one control word \ix.
    InsertObject(engine, MakeObjectExpression(kRTFObject, VText(u"{\\b é}\\i")));
    engine.Insert(u"x");
    const std::string rtf = SaveRTF(document);
    EXPECT_THAT(rtf, HasSubstr("{\\cf3\\ul see there}value{\\b \\u233\\'e9}\\i x"));
    EXPECT_THAT(rtf, Not(HasSubstr("Field")));
}

TEST(RTFWriter, NotesOfTheDocumentStayOnOneLine) { // or others take them for text
    xVergoDocument document;
    // Return, tab and no-break space each become a plain space. Braces are written as hex bytes
    // here, not as \{ and \} like in the text.
    document.GetInfos().notes.FromUTF8("a\rb\tc\u00A0{d}");
    EXPECT_THAT(SaveRTF(document), HasSubstr("{\\doccomm a b c \\'7bd\\'7d}"));
}

TEST(RTFWriter, WritesDatesInTheUsersOrder) {
    xVergoDocument document;
    VDate date;
    VHour time;
    date.FromToday();
    // The format is 2 << 8 | 7, or 519: the low byte 7 is the date format, the same 7 that
    // FormatDateTime gets below, and the 2 above it goes with the time HH:mm.
    InsertObject(document.GetEngine(), MakeDateTime(date, time, 2 << 8 | 7));
    VText today;
    FormatDateTime(date, time, 7, today);
    const std::string rtf = SaveRTF(document);
    EXPECT_THAT(rtf, HasSubstr("{\\*\\fldinst{ TIME \\\\@ \"MM/dd/yyyy HH:mm\" }}"));
    EXPECT_THAT(rtf, HasSubstr("{\\fldrslt{" + today.ToUTF8() + " "));

    EXPECT_EQ(GetFieldDatePicture(3), u"dddd, MMMM d, yyyy");
    EXPECT_EQ(GetFieldTimePicture(4), u"H 'hour' m 'minutes'");
    // Opening a file has to find the format from its picture, so two formats with the same picture
    // would fail here.
    for (int16_t format = 2; format <= 7; format++) EXPECT_EQ(GetFieldDateFormat(GetFieldDatePicture(format)), format);
}

// ---- There and back ----

TEST(RTFWriter, TextComesBackAsItWas) {
    xVergoDocument document;
    static constexpr int32_t borders[] = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11};
    Styled text = MakeSample(document, borders);
    text.SoftHyphen() << u"hyphen\r";
    text.Set(PROP_TAB, xVergoTab{157, 0, xVergoTab::kBar}.ToValue()) << u"cells";
    text.Fill(document);

    xVergoHyperlink link;
    link.SetKind(xVergoHyperlink::kURL);
    // Braces open and close groups in RTF, so this target comes back whole only if they are
    // escaped on the way out and restored on the way in.
    link.SetTarget(VText(u"http://example.org/{a}"));
    link.SetLabel(VText(u"a link"));
    VDate date;
    date.FromToday();
    InsertHyperlink(document.GetEngine(), link);
    InsertObject(document.GetEngine(), MakeDateTime(date, VHour(), 5));
    xVergoDocument copy;
    ASSERT_EQ(OpenRTF(copy, SaveRTF(document)), kDone);
    ExpectSameDocument(copy, document);
}

TEST(RTFWriter, TheSelectionIsFormattedAsItStands) {
    xVergoDocument document;
    Styled text;
    text.Set(PROP_BORDER_BOTTOM, 1).Set(PROP_BORDER_STYLE, 6).Set(PROP_BORDER_SPACING, 3);
    text.Set(PROP_ALIGNMENT, 1).Set(PROP_ITALIC, 1) << u"one two\r";
    text.Set(PROP_ALIGNMENT, 2).Set(PROP_ITALIC, 0) << u"three four";
    text.Fill(document);
    (Styled() << u"header").Fill(document, kDefaultHeader);
    // Characters 4 to 13 of "one two\rthree four" are "two\rthree": the selection starts and ends
    // inside a paragraph.
    document.GetEngine().Select(4, 13);

    const std::string rtf = SaveRTF(document, true);
    EXPECT_THAT(rtf, Not(HasSubstr("header ")));
    xVergoDocument copy;
    copy.GetEngine().SetText(u"<>");
    copy.GetEngine().Select(1, 1);
    ASSERT_EQ(OpenRTF(copy, rtf, true), kDone);
    EXPECT_EQ(TextOf(copy.GetEngine()), "<two\nthree>");
    // In "<two\nthree>" position 2 is the w and position 6 the h, so each paragraph is asked about
    // its own formatting. The first keeps its border and alignment although its beginning was not
    // selected.
    EXPECT_EQ(PropertyAt(copy.GetEngine(), 2, PROP_ITALIC), 1);
    EXPECT_EQ(PropertyAt(copy.GetEngine(), 2, PROP_BORDER_STYLE), 6);
    EXPECT_EQ(PropertyAt(copy.GetEngine(), 2, PROP_BORDER_SPACING), 3);
    EXPECT_EQ(PropertyAt(copy.GetEngine(), 2, PROP_ALIGNMENT), 1);
    EXPECT_EQ(PropertyAt(copy.GetEngine(), 6, PROP_ITALIC), 0);
}

// ---- What other programs take from it ----

TEST(RTFWriter, TableRowsKeepTheLinesBetweenThem) { // for others, like paragraphs stand in one frame
    const std::string rtf = [] {
        xVergoDocument document;
        (Styled().Set(PROP_BORDER_BOTTOM, 1) << u"x\ry").Fill(document);
        return SaveRTF(document);
    }();
    // The backslash at the end matters: \brdrb alone would also be found inside \brdrbtw, and the
    // bottom line would seem to be there when just the line between is.
    EXPECT_THAT(rtf, HasSubstr("\\brdrb\\"));
    EXPECT_THAT(rtf, HasSubstr("\\brdrbtw\\"));
}

TEST(RTFWriter, BulletsHangBeforeTheirText) {
    xVergoDocument document;
    Styled text;
    // The left indent of 30 becomes \li600. The second paragraph keeps it and adds a first indent
    // of 10, so its text starts at 40, which is the tab stop \tx800 after the bullet. The size of
    // \fi is left open in both patterns.
    text.Set(PROP_LEFT_INDENT, 30).Set(PROP_BULLET, 'l') << u"a\r";
    text.Set(PROP_FIRST_INDENT, 10).Set(PROP_BULLET, 'n') << u"b";
    text.Fill(document);
    const std::string rtf = SaveRTF(document);
    EXPECT_THAT(rtf, testing::ContainsRegex("\\\\li600.*\\\\fi-[0-9]+\\{\\\\u8226\\\\'95\\\\tab\\}a"));
    EXPECT_THAT(rtf, testing::ContainsRegex("\\\\fi-?[0-9]+\\\\tx800\\{\\\\u9632\\\\'..\\\\tab\\}b"));
}

TEST(RTFWriter, StyleSheetsSayWhatTheyGive) {
    xVergoDocument document;
    xVergoStyleSheet title, emphasis;
    // The states mark which properties a style sheet gives.
    for (const int32_t id : {PROP_SIZE, PROP_ALIGNMENT, PROP_TAB}) title.states[id] = true;
    title.format.properties.SetProperty(PROP_SIZE, 20);
    title.format.properties.SetProperty(PROP_ALIGNMENT, 1);
    title.format.tabs.AddTab({100, '.', xVergoTab::kRight});
    emphasis.isParagraph = false;
    emphasis.states[PROP_ITALIC] = true;
    emphasis.format.properties.SetProperty(PROP_ITALIC, 1);
    const int16_t id = document.GetStyleSheets().AddResource(title, VStr<63>("Title"));
    document.GetStyleSheets().AddResource(emphasis, VStr<63>("Emphasis"));
    (Styled().Set(PROP_STYLE_SHEET, id) << u"a\r").Set(PROP_STYLE_SHEET, 1).Fill(document);
    const std::string rtf = SaveRTF(document), number = std::to_string(id);
    // The size is written in half points, so 20 becomes \fs40, while the tab at 100 becomes
    // \tx2000.
    EXPECT_THAT(rtf, HasSubstr("{\\s" + number + "\\sb0\\sa0\\qc\\tqr\\tldot\\tx2000\\fs40 Title;}"));
    EXPECT_THAT(rtf, HasSubstr("\\i Emphasis;}"));
    // Setting PROP_STYLE_SHEET alone does not change the paragraph's own alignment, so \ql is
    // written beside a style that centres.
    EXPECT_THAT(rtf, HasSubstr("\\pard\\ltrpar\\s" + number + "\\ql"));
    EXPECT_THAT(rtf, HasSubstr("\\par\\pard\\ltrpar\\s1\\ql"));
}

TEST(RTFWriter, PicturesKeepTheirData) {
    const VPictData drawing = Drawing();
    const std::string jpeg = *platform::ExportImage(drawing.GetData(), "JPEG"_code);
    VPictData photo;
    photo.ImportData(jpeg.data(), uint32_t(jpeg.size()), kJpegImage);
    const std::string png = *platform::ExportImage(drawing.GetData(), "PNGf"_code);
    VPictData pixels;
    pixels.ImportData(png.data(), uint32_t(png.size()), kPngImage);
    const uint8_t bytes[] = {1, 0, 0, 0, 0xFE};
    const VEmfData metafile(bytes, sizeof bytes);
    // The length is given because the data contains zeros, which would end a plain C string.
    const auto hosts = MakeFormatPicture({"\1\0\x09\0\0\3", 6}, kHostImage);
    const std::span<const uint8_t> jpegBytes(reinterpret_cast<const uint8_t*>(jpeg.data()), jpeg.size());
    Styled text;
    for (const VValue* picture :
         std::initializer_list<const VValue*>{&drawing, &photo, &pixels, &metafile, hosts.get()})
        text << StoreTextPicture(*picture, {.width = 10, .height = 20});
    xVergoDocument document;
    text.Fill(document);
    const std::string rtf = SaveRTF(document);
    EXPECT_THAT(rtf, HasSubstr("\\picwgoal200\\pichgoal400\\macpict " + ToHex(drawing.GetData()) + "}"));
    EXPECT_THAT(rtf, HasSubstr("\\jpegblip " + ToHex(jpegBytes) + "}"));
    EXPECT_THAT(rtf, HasSubstr("\\pngblip 89504e47"));
    EXPECT_THAT(rtf, HasSubstr("\\emfblip 01000000fe}"));
    EXPECT_THAT(rtf, HasSubstr("\\wmetafile8 010009000003}"));
}

TEST(RTFWriter, PicturesStandOnTheirPages) {
    xVergoDocument document;
    document.ChangeParams([&](auto& p) { p.leftRightDifferent = true; });
    // Pages -2 and -1 are the headers of left and right pages, 0 and 1 the first two pages. Each
    // picture's left edge carries its page: page -2 gives 98, written as 1960, and its right edge
    // 2760 is 40 units further.
    for (const int32_t page : {-1, -2, 0, 1}) {
        xVergoPictureInPage place;
        place.left = 100 + page;
        place.pageCode = page;
        document.GetPicturesInPage().AddPicture(Drawing(), place);
    }
    ((Styled() << u"one").Break(kPageBreakObject) << u"two").Fill(document);
    const std::string rtf = SaveRTF(document);
    const char* order[] = {"{\\headerl",    "\\shpleft1960\\shptop0\\shpright2760\\shpbottom400",
                           "{\\headerr",    "\\shpleft1980\\shptop0",
                           "\\shpleft2000", "one\\page",
                           "\\shpleft2020", "two"};
    size_t at = 0;
    for (const char* part : order) {
        // Each search starts where the last part was found, so the parts must come in this order
        // and not merely exist.
        at = rtf.find(part, at);
        ASSERT_NE(at, rtf.npos) << part;
    }

    xVergoDocument copy;
    // Undo is resumed before the file is opened, so that the checks of CanUndo say something about
    // the opening itself.
    copy.GetUndo().Resume();
    ASSERT_EQ(OpenRTF(copy, rtf), kDone);
    EXPECT_FALSE(copy.GetUndo().CanUndo());
    const xVergoPicturesInPage& pictures = copy.GetPicturesInPage();
    ASSERT_EQ(pictures.GetCount(), 4);
    for (int32_t i = 0; i < pictures.GetCount(); i++) {
        const xVergoPictureInPage& picture = pictures.GetPicture(i);
        // The left edge is checked against the picture's own page code, so the order in which the
        // pictures were read does not matter.
        EXPECT_EQ(picture.left, 100 + picture.pageCode);
        EXPECT_EQ(std::pair(picture.width, picture.height), std::pair(40, 20));
    }
    EXPECT_FALSE(copy.GetUndo().CanUndo());
}

TEST(RTFWriter, HiddenHeadersStayHidden) {
    xVergoDocument document;
    (Styled() << u"header").Fill(document, kDefaultHeader);
    // Switching the header off does not drop its text: it is still written, marked as hidden by
    // \v.
    document.ChangeParams([&](auto& p) { p.hasHeader = false; });
    EXPECT_THAT(SaveRTF(document), HasSubstr("{\\header\\v"));
}

TEST(RTFWriter, HeadersOfLeftPagesStayOff) {
    xVergoDocument document;
    // The left footer is filled again below with four lines, which replace these two. The footers
    // thus differ in height, and the margins must still come back unchanged.
    for (const xVergoAreaNumber area : {kDefaultFooter, kLeftFooter}) (Styled() << u"a\rb").Fill(document, area);
    (Styled() << u"a\rb\rc\rd").Fill(document, kLeftFooter);
    for (const bool isOn : {false, true}) {
        document.ChangeParams([&](auto& p) { p.leftRightDifferent = isOn; });
        xVergoDocument copy;
        ASSERT_EQ(OpenRTF(copy, SaveRTF(document)), kDone);
        EXPECT_EQ(copy.GetParams().leftRightDifferent, isOn);
        // The left footer's text has to survive even while left and right pages are alike and it
        // is not in use.
        EXPECT_EQ(TextOf(copy.GetText(kLeftFooter)), "a\nb\nc\nd");
        EXPECT_EQ(copy.GetParams().footerBodyBottom, document.GetParams().footerBodyBottom);
        EXPECT_EQ(copy.GetParams().bottomMargin, document.GetParams().bottomMargin);
    }
}

TEST(RTFWriter, TellsOfWhatCouldNotBeWritten) {
    xVergoDocument document;
    // A stream over no bytes has no room for the file. Export is called directly because SaveRTF
    // hands back the text and not a result code.
    VPtrStream full("", 0);
    full.DoOpenReading();
    EXPECT_EQ(xVergoExportRTF::Export(document, full), kNotWritten);
}
