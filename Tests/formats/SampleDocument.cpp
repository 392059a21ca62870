/*
 * Builds a document with many kinds of formatting and checks whether a copy of it still has them.
 * MakeSample puts headers, footers and page settings straight into the document, but returns the
 * body as a Styled for the caller to fill in. To compare two documents, their areas are walked and
 * turned into strings of looks, text and objects, so that a failed test shows readable
 * differences; page settings are compared field by field.
 */
#include "formats/SampleDocument.h"

#include "document/xVergoPrintSettings.h"
#include "system/VPrinting.h"
#include "text/xVergoTextPictures.h"

#include <gtest/gtest.h>

using namespace oldpack;

// The style is cut to eight bits and goes into the last reference byte, so style 2 gives {0, 0, 0,
// 2}. AppendTo writes the object as characters, which lets MakeSample stream it like other text.
std::u16string PageNumber(uint32_t inStyle) {
    std::u16string text;
    xVergoComputedObject{.tag = kPageNumberObject, .reference = {0, 0, 0, uint8_t(inStyle)}}.AppendTo(text);
    return text;
}

std::string ToHex(std::span<const uint8_t> inBytes) {
    std::string hex;
    for (const uint8_t byte : inBytes) {
        char digits[3];
        snprintf(digits, sizeof digits, "%02x", byte);
        hex += digits;
    }
    return hex;
}

// ---- The sample ----

Styled MakeSample(xVergoDocument& ioDocument, std::span<const int32_t> inBorders) {
    (Styled().Set(PROP_TEXT_COLOR, 0x030201) << u"header").Fill(ioDocument, kDefaultHeader);
    (Styled().Set(PROP_ALIGNMENT, 1).Set(PROP_TEXT_COLOR, 0x0000FF) << u"left\rfooter").Fill(ioDocument, kLeftFooter);
    (Styled() << u"first").Fill(ioDocument, kFirstHeader);

    ioDocument.ChangeParams([](xVergoDocParams& page) {
        page.viewMode = xVergoDocParams::kPageView;
        page.leftRightDifferent = page.firstPageSpecial = page.columnSeparator = true;
        page.hasFooter = page.widowControl = false;
        page.columnCount = 2;
        page.leftMargin = 90;
        page.firstPageNumber = 4;
    });

    // The number belongs to this document's font table. Another document may number the font
    // otherwise, which is why Describe writes names.
    const int32_t mono = ioDocument.GetFonts().GetFontNumber(VStr<63>("DejaVu Sans Mono"));
    Styled text;
    text << u"Plain";
    text.SoftHyphen() << u"ly, ";
    // Underline runs from 4 to 0, the properties after it from 2 to 0 and those before it from 1
    // to 0. Ending at 0 switches each one off before the next begins. This relies on consecutive
    // ids in that order.
    for (int32_t id = PROP_BOLD; id <= PROP_CAPS; id++)
        for (int32_t value = id == PROP_UNDERLINE ? 4 : id > PROP_UNDERLINE ? 2 : 1; value >= 0; value--)
            text.Set(id, value) << u"look ";
    text.Set(PROP_FONT, mono).Set(PROP_SIZE, 33) << u"é日😀";
    text.Set(PROP_TEXT_COLOR, 0x123456).Set(PROP_BACK_COLOR, 0xCCFFFF) << u"colours\r";
    text.Set(PROP_FONT, 1).Set(PROP_TEXT_COLOR, 0).Set(PROP_BACK_COLOR, -1);
    for (int32_t alignment = 3; alignment >= 0; alignment--) text.Set(PROP_ALIGNMENT, alignment) << u"aligned\r";
    text.Set(PROP_LEFT_INDENT, 40).Set(PROP_FIRST_INDENT, -20).Set(PROP_RIGHT_INDENT, 7).Set(PROP_LINE_SPACING, 15);
    for (const xVergoTab tab :
         {xVergoTab{50, '.', xVergoTab::kRight}, xVergoTab{90, 0, xVergoTab::kLeft}, xVergoTab{100, 0, xVergoTab::kBar},
          xVergoTab{150, '_', xVergoTab::kCentred}, xVergoTab{200, 0, xVergoTab::kDecimal}})
        text.Set(PROP_TAB, tab.ToValue());
    text.Tab() << u"a\r";
    text.Tab() << u"b\r";
    // A stop is taken away by setting one at the same position, 90, with the kind kRemoved.
    text.Set(PROP_TAB, xVergoTab{90, 0, xVergoTab::kRemoved}.ToValue()).Set(PROP_PARA_BACK_COLOR, 0xABCDEF) << u"c\r";
    text.Set(PROP_PARA_BACK_COLOR, -1);
    for (int32_t alignment = 3; alignment >= 0; alignment--) text.Set(PROP_ALIGNMENT, alignment) << u"שלום a\r";
    // The invisible right-to-left mark comes first, so by the Unicode rules the paragraph runs
    // from right to left although its first visible letter is Latin.
    text << u"\u200Fa שלום\r";
    text.Set(PROP_BORDER_SPACING, 9).Set(PROP_BORDER_COLOR, 0x654321);
    for (const int32_t side : {PROP_BORDER_LEFT, PROP_BORDER_TOP, PROP_BORDER_BOTTOM}) text.Set(side, 1);
    for (const int32_t style : inBorders) text.Set(PROP_BORDER_STYLE, style) << u"in a frame\rand another\r";
    // Style, spacing and colour are not set back with the sides; Describe leaves them out where
    // there is no left or top border.
    for (const int32_t side : {PROP_BORDER_LEFT, PROP_BORDER_TOP, PROP_BORDER_BOTTOM}) text.Set(side, 0);
    text << u"\r\r" << PageNumber(2);
    text.Break(kColumnBreakObject) << u"column";
    text.Break(kPageBreakObject).Set(PROP_ALIGNMENT, 1);
    text << StoreTextPicture(Drawing(), {.width = 30, .height = 50}) << u" picture\rend";
    return text;
}

// ---- What is in a document ----

static std::string Describe(xVergoDocument& inDocument, const xVergoFormat& inFormat) {
    const auto get = [&](int32_t id) { return inFormat.properties.GetProperty(id); };
    std::ostringstream text;
    VText font;
    inDocument.GetFonts().GetFontName(get(PROP_FONT), font);
    text << font.ToUTF8();
    const bool hasBorder = get(PROP_BORDER_LEFT) || get(PROP_BORDER_TOP);
    // Only what differs from fresh properties is written, as id=value, so a property set to its
    // default equals one that was not set. The font is skipped because its name is already there.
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
        // Property changes only update the running format. A look is written when text or an
        // object follows and it differs from the last one written, so changes that cancel out
        // before any text leave no trace.
        const std::string now = Describe(inDocument, format);
        if (now != last) text += "\n<" + now + ">";
        last = now;
        if (cursor.IsText()) {
            text += VText(cursor.GetText()).ToUTF8();
        } else {
            text += "[" + std::to_string(cursor.GetTag());
            // The reference's bytes tell computed objects with the same tag apart, such as page
            // numbers of different styles.
            if (const auto object = xVergoComputedObject::Read(cursor.GetObject())) text += ToHex(object->reference);
            if (const auto picture = xVergoPictureObject::Read(cursor.GetObject()))
                text += " " + std::to_string(picture->width) + "x" + std::to_string(picture->height);
            text += "]";
        }
    }
    return text;
}

// A failed check doesn't stop the ones after it, so one run lists the differences in all that is
// compared. The view mode is not part of that.
void ExpectSameDocument(xVergoDocument& inCopy, xVergoDocument& inDocument) {
    for (const xVergoAreaNumber area : kAreaOrder) EXPECT_EQ(Describe(inCopy, area), Describe(inDocument, area));
    const xVergoDocParams &read = inCopy.GetParams(), &page = inDocument.GetParams();
    using P = xVergoDocParams;
    for (int32_t P::*const field : std::initializer_list<int32_t P::*>{
             &P::leftMargin, &P::rightMargin, &P::topMargin, &P::bottomMargin, &P::columnSpacing, &P::firstPageNumber,
             &P::headerTopMargin, &P::footerBodyBottom})
        EXPECT_EQ(read.*field, page.*field);
    for (const auto flag :
         {&xVergoDocParams::leftRightDifferent, &xVergoDocParams::firstPageSpecial, &xVergoDocParams::columnSeparator,
          &xVergoDocParams::facingPages, &xVergoDocParams::widowControl})
        EXPECT_EQ(read.*flag, page.*flag);
    for (const bool isFirst : {false, true}) {
        EXPECT_EQ(read.GetZones(isFirst).hasHeader, page.GetZones(isFirst).hasHeader);
        EXPECT_EQ(read.GetZones(isFirst).hasFooter, page.GetZones(isFirst).hasFooter);
    }
    EXPECT_EQ(read.columnCount, page.columnCount);
    EXPECT_EQ(GetPaperInTwips(inCopy), GetPaperInTwips(inDocument));
}
