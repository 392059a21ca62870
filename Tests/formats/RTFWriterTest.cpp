#include "formats/FormatDocuments.h"

#include "core/VScalars.h"
#include "formats/rtf/xVergoExportRTF.h"
#include "graphics/VPicture.h"
#include "text/xVergoTextPictures.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace oldpack;
using testing::HasSubstr;
using testing::Not;

static std::string SaveRTF(xVergoDocument& ioDocument, bool inSelectionOnly = false) {
    return Save([&](VStream& stream) { return ExportRTF(ioDocument, stream, inSelectionOnly); });
}

static std::u16string PageNumber(uint32_t inStyle) {
    std::u16string text;
    xVergoComputedObject{.tag = kPageNumberObject, .reference = {0, 0, 0, uint8_t(inStyle)}}.AppendTo(text);
    return text;
}

static std::string ToHex(std::span<const uint8_t> inBytes) {
    std::string hex;
    for (const uint8_t byte : inBytes) {
        char digits[3];
        snprintf(digits, sizeof digits, "%02x", byte);
        hex += digits;
    }
    return hex;
}

// The code of one plain paragraph.
static std::string Paragraph(const Styled& inText) {
    xVergoDocument document;
    inText.Fill(document);
    const std::string rtf = SaveRTF(document), start = "\\ri0", end = "\\par}";
    EXPECT_TRUE(rtf.ends_with(end));
    const size_t from = rtf.rfind(start) + start.size();
    return rtf.substr(from, rtf.size() - end.size() - from);
}

TEST(RTFWriter, WritesCharactersAndObjects) {
    const struct {
        Styled text;
        std::string_view code;
    } cases[] = {
        {Styled() << u"a b", " a b"},
        {Styled() << u"{\\}", "\\{\\\\\\}"},
        {Styled() << u"é", "\\u233\\'e9"},
        {Styled() << u"x\u0416日", " x\\u1046\\'3f\\u26085\\'3f"},
        {Styled() << u"\uF06E😀", "\\u-3986\\'3f\\u-10179\\'3f\\u-8704\\'3f"},
        {Styled() << u"\u00A0a\u0007b", "\\~ab"},
        {(Styled() << u"ab").SoftHyphen() << u"cd", " ab\\-cd"},
        {Styled().Tab() << u"1", "\\tab 1"},
        {(Styled() << u"a").Set(PROP_BOLD, 1) << u"b", " a\\b b"},
        {(Styled() << u"a").Set(PROP_BOLD, 1).Set(PROP_BOLD, 0) << u"-b", " a-b"},
        {(Styled() << u"a").Set(PROP_CAPS, 2) << u"b", " a\\caps0\\scaps b"},
        {Styled() << PageNumber(3), "{\\field{\\*\\fldinst{ PAGE \\\\* roman }}{\\fldrslt{i}}}"},
    };
    for (const auto& [text, code] : cases) EXPECT_EQ(Paragraph(text), code);
}

TEST(RTFWriter, WritesObjectsThatOnlyTheHostKnowsAsText) {
    xVergoDocument document;
    xVergoEngine& engine = document.GetEngine();
    xVergoHyperlink link;
    link.SetKind(xVergoHyperlink::kDocument);
    link.SetTarget(VText(u"Disk:Letter"));
    link.SetLabel(VText(u"see there"));
    InsertHyperlink(engine, link, false);
    std::u16string expression;
    xVergoComputedObject{.tag = kExpressionObject, .value = u"value", .label = u"[Table]Field"}.AppendTo(expression);
    engine.InsertObject(expression);
    InsertExpressionText(engine, kRTFObject, VText(u"{\\b é}\\i"));
    engine.InsertText(u"x");
    const std::string rtf = SaveRTF(document);
    EXPECT_THAT(rtf, HasSubstr("{\\cf3\\ul see there}value{\\b \\u233\\'e9}\\i x"));
    EXPECT_THAT(rtf, Not(HasSubstr("Field")));
}

TEST(RTFWriter, WritesDatesInTheUsersOrder) {
    xVergoDocument document;
    VDate date;
    VHour time;
    date.FromToday();
    InsertDateTime(document.GetEngine(), date, time, 2 << 8 | 7, false);
    VText today;
    FormatDateTime(date, time, 7, today);
    const std::string rtf = SaveRTF(document);
    EXPECT_THAT(rtf, HasSubstr("{\\*\\fldinst{ TIME \\\\@ \"MM/dd/yyyy HH:mm\" }}"));
    EXPECT_THAT(rtf, HasSubstr("{\\fldrslt{" + today.ToUTF8() + " "));
}

// ---- There and back ----

static std::string Describe(xVergoDocument& inDocument, const xVergoFormat& inFormat) {
    const auto get = [&](int32_t id) { return inFormat.properties.GetProperty(id); };
    std::ostringstream text;
    VText font;
    inDocument.GetFonts().GetFontName(get(PROP_FONT), font);
    text << font.ToUTF8();
    const bool hasBorder = get(PROP_BORDER_LEFT) || get(PROP_BORDER_TOP);
    const auto add = [&](int32_t first, int32_t last) {
        for (int32_t id = first; id <= last; id++)
            if (id != PROP_FONT && get(id) != xVergoProperties().GetProperty(id)) text << ' ' << id << '=' << get(id);
    };
    add(PROP_BOLD, PROP_BACK_COLOR);
    add(PROP_ALIGNMENT, PROP_PARA_BACK_COLOR);
    if (hasBorder) add(PROP_BORDER_COLOR, PROP_BORDER_BOTTOM);
    for (const xVergoTab& tab : inFormat.tabs.GetTabs()) text << " tab " << tab.ToValue();
    return text.str();
}

static std::string Describe(xVergoDocument& inDocument, xVergoAreaNumber inArea) {
    const xVergoEngine& engine = inDocument.GetArea(inArea).engine;
    xVergoFormat format;
    std::string text, last;
    for (xVergoTextCursor cursor = engine.Walk(0, engine.GetDataSize()); cursor.Next();) {
        if (cursor.IsProperty()) {
            format.Apply(cursor.GetTag(), cursor.GetValue());
            continue;
        }
        const std::string now = Describe(inDocument, format);
        if (now != last) text += "\n<" + now + ">";
        last = now;
        if (cursor.IsText()) {
            text += VText(cursor.GetText()).ToUTF8();
        } else {
            text += "[" + std::to_string(cursor.GetTag());
            if (const auto object = xVergoComputedObject::Read(cursor.GetObject())) text += ToHex(object->reference);
            if (const auto picture = xVergoPictureObject::Read(cursor.GetObject()))
                text += " " + std::to_string(picture->width) + "x" + std::to_string(picture->height);
            text += "]";
        }
    }
    return text;
}

TEST(RTFWriter, TextComesBackAsItWas) {
    xVergoDocument document;
    const int32_t mono = document.GetFonts().GetFontNumber(VStr<63>("DejaVu Sans Mono"));
    Styled text;
    text << u"Plain, ";
    for (int32_t id = PROP_BOLD; id <= PROP_CAPS; id++)
        for (int32_t value = id == PROP_UNDERLINE ? 4 : id > PROP_UNDERLINE ? 2 : 1; value >= 0; value--)
            text.Set(id, value) << u"look ";
    text.Set(PROP_FONT, mono).Set(PROP_SIZE, 33) << u"é日😀";
    text.Set(PROP_TEXT_COLOR, 0x123456).Set(PROP_BACK_COLOR, 0xCCFFFF) << u"colours\r";
    text.Set(PROP_FONT, 1).Set(PROP_TEXT_COLOR, 0).Set(PROP_BACK_COLOR, -1);
    for (int32_t alignment = 3; alignment >= 0; alignment--) text.Set(PROP_ALIGNMENT, alignment) << u"aligned\r";
    text.Set(PROP_LEFT_INDENT, 40).Set(PROP_FIRST_INDENT, -20).Set(PROP_RIGHT_INDENT, 7).Set(PROP_LINE_SPACING, 15);
    for (const xVergoTab tab : {xVergoTab{50, '.', xVergoTab::kRight}, xVergoTab{90, 0, xVergoTab::kLeft},
                                xVergoTab{150, '_', xVergoTab::kCentred}, xVergoTab{200, 0, xVergoTab::kDecimal}})
        text.Set(PROP_TAB, tab.ToValue());
    text.Tab() << u"a\r";
    text.Tab() << u"b\r";
    text.Set(PROP_TAB, xVergoTab{90, 0, xVergoTab::kRemoved}.ToValue()).Set(PROP_PARA_BACK_COLOR, 0xABCDEF) << u"c\r";
    text.Set(PROP_PARA_BACK_COLOR, -1).Set(PROP_BORDER_SPACING, 9).Set(PROP_BORDER_COLOR, 0x654321);
    for (const int32_t side : {PROP_BORDER_LEFT, PROP_BORDER_TOP, PROP_BORDER_BOTTOM}) text.Set(side, 1);
    for (int32_t style = 0; style < 12; style++) text.Set(PROP_BORDER_STYLE, style) << u"in a frame\rand another\r";
    for (const int32_t side : {PROP_BORDER_LEFT, PROP_BORDER_TOP, PROP_BORDER_BOTTOM}) text.Set(side, 0);
    text << u"\r\rsoft";
    text.SoftHyphen() << u"hyphen" << PageNumber(2);
    text.Break(kColumnBreakObject) << u"column";
    text.Break(kPageBreakObject).Set(PROP_ALIGNMENT, 1);
    text << StoreTextPicture(Drawing(), {.width = 30, .height = 50}) << u" picture\rend";
    text.Fill(document);

    xVergoHyperlink link;
    link.SetKind(xVergoHyperlink::kURL);
    link.SetTarget(VText(u"http://example.org/{a}"));
    link.SetLabel(VText(u"a link"));
    VDate date;
    date.FromToday();
    InsertHyperlink(document.GetEngine(), link, false);
    InsertDateTime(document.GetEngine(), date, VHour(), 5, false);
    (Styled().Set(PROP_TEXT_COLOR, 0x030201) << u"header").Fill(document, kDefaultHeader);
    (Styled().Set(PROP_ALIGNMENT, 1) << u"left\rfooter").Fill(document, kLeftFooter);
    (Styled() << u"first").Fill(document, kFirstHeader);

    xVergoDocParams& page = document.GetParams();
    page.viewMode = xVergoDocParams::kPageView;
    page.leftRightDifferent = page.firstPageSpecial = page.columnSeparator = true;
    page.columnCount = 2;
    page.leftMargin = 90;
    page.firstPageNumber = 4;
    document.UpdateMeasuring();

    xVergoDocument copy;
    ASSERT_EQ(OpenRTF(copy, SaveRTF(document)), kDone);
    for (const xVergoAreaNumber area : kAreaOrder) EXPECT_EQ(Describe(copy, area), Describe(document, area));
    const xVergoDocParams& read = copy.GetParams();
    for (const auto field :
         {&xVergoDocParams::leftMargin, &xVergoDocParams::rightMargin, &xVergoDocParams::topMargin,
          &xVergoDocParams::bottomMargin, &xVergoDocParams::columnSpacing, &xVergoDocParams::firstPageNumber,
          &xVergoDocParams::headerTopMargin, &xVergoDocParams::footerBodyBottom})
        EXPECT_EQ(read.*field, page.*field);
    for (const auto flag : {&xVergoDocParams::leftRightDifferent, &xVergoDocParams::firstPageSpecial,
                            &xVergoDocParams::columnSeparator, &xVergoDocParams::facingPages})
        EXPECT_EQ(read.*flag, page.*flag);
    EXPECT_EQ(read.columnCount, page.columnCount);
    EXPECT_EQ(read.paperRect, page.paperRect);
}

TEST(RTFWriter, TheSelectionIsFormattedAsItStands) {
    xVergoDocument document;
    Styled text;
    text.Set(PROP_ALIGNMENT, 1).Set(PROP_ITALIC, 1) << u"one two\r";
    text.Set(PROP_ALIGNMENT, 2).Set(PROP_ITALIC, 0) << u"three four";
    text.Fill(document);
    (Styled() << u"header").Fill(document, kDefaultHeader);
    document.GetEngine().Select(4, 13);

    const std::string rtf = SaveRTF(document, true);
    EXPECT_THAT(rtf, Not(HasSubstr("header ")));
    xVergoDocument copy;
    copy.GetEngine().SetText(u"<>");
    copy.GetEngine().Select(1, 1);
    ASSERT_EQ(OpenRTF(copy, rtf, true), kDone);
    EXPECT_EQ(TextOf(copy.GetEngine()), "<two\nthree>");
    EXPECT_EQ(PropertyAt(copy.GetEngine(), 2, PROP_ITALIC), 1);
    EXPECT_EQ(PropertyAt(copy.GetEngine(), 2, PROP_ALIGNMENT), 1);
    EXPECT_EQ(PropertyAt(copy.GetEngine(), 6, PROP_ITALIC), 0);
}

// ---- What other programs take from it ----

TEST(RTFWriter, BulletsHangBeforeTheirText) {
    xVergoDocument document;
    Styled text;
    text.Set(PROP_LEFT_INDENT, 30).Set(PROP_BULLET, 'l') << u"a\r";
    text.Set(PROP_FIRST_INDENT, 10).Set(PROP_BULLET, 'n') << u"b";
    text.Fill(document);
    const std::string rtf = SaveRTF(document);
    EXPECT_THAT(rtf, testing::ContainsRegex("\\\\li600.*\\\\fi-[0-9]+\\{\\\\u8226\\\\'95\\\\tab\\}a"));
    EXPECT_THAT(rtf, testing::ContainsRegex("\\\\fi-?[0-9]+\\\\tx800\\{\\\\f1 n\\\\tab\\}b"));
    EXPECT_THAT(rtf, HasSubstr("{\\f1\\fnil Zapf Dingbats;}}"));
}

TEST(RTFWriter, StyleSheetsSayWhatTheyGive) {
    xVergoDocument document;
    xVergoStyleSheet title, emphasis;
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
    EXPECT_THAT(rtf, HasSubstr("{\\s" + number + "\\qc\\tqr\\tldot\\tx2000\\fs40 Title;}"));
    EXPECT_THAT(rtf, HasSubstr("\\i Emphasis;}"));
    EXPECT_THAT(rtf, HasSubstr("\\pard\\s" + number + "\\ql"));
    EXPECT_THAT(rtf, HasSubstr("\\par\\pard\\s1\\ql"));
}

TEST(RTFWriter, PicturesKeepTheirData) {
    const VPictData drawing = Drawing();
    const std::string jpeg = *platform::ExportImage(drawing.GetData(), "JPEG"_code);
    VPictData photo;
    photo.ImportData(jpeg.data(), uint32_t(jpeg.size()), kJpegImage);
    const uint8_t bytes[] = {1, 0, 0, 0, 0xFE};
    const VEmfData metafile(bytes, sizeof bytes);
    const std::span<const uint8_t> jpegBytes(reinterpret_cast<const uint8_t*>(jpeg.data()), jpeg.size());
    Styled text;
    for (const VValue* picture : std::initializer_list<const VValue*>{&drawing, &photo, &metafile})
        text << StoreTextPicture(*picture, {.width = 10, .height = 20});
    xVergoDocument document;
    text.Fill(document);
    const std::string rtf = SaveRTF(document);
    EXPECT_THAT(rtf, HasSubstr("\\picwgoal200\\pichgoal400\\macpict " + ToHex(drawing.GetData()) + "}"));
    EXPECT_THAT(rtf, HasSubstr("\\jpegblip " + ToHex(jpegBytes) + "}"));
    EXPECT_THAT(rtf, HasSubstr("\\emfblip 01000000fe}"));
}

TEST(RTFWriter, PicturesStandOnTheirPages) {
    xVergoDocument document;
    document.GetParams().leftRightDifferent = true;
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
        at = rtf.find(part, at);
        ASSERT_NE(at, rtf.npos) << part;
    }
}

TEST(RTFWriter, HiddenHeadersStayHidden) {
    xVergoDocument document;
    (Styled() << u"header").Fill(document, kDefaultHeader);
    document.GetParams().hasHeader = false;
    EXPECT_THAT(SaveRTF(document), HasSubstr("{\\header\\v"));
}

TEST(RTFWriter, TellsOfWhatCouldNotBeWritten) {
    xVergoDocument document;
    VPtrStream full("", 0);
    full.DoOpenReading();
    EXPECT_EQ(ExportRTF(document, full), kNotWritten);
}
