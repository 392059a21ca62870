/*
 * Makes documents of the older format from short descriptions, imports them from memory and checks
 * the text, properties and page settings that result. Import runs the reader inside ReadContents,
 * as opening a file would, and Show and GetProperty look at the outcome. One document serves
 * several imports within a test, each replacing what the one before left.
 */
#include "document/xVergoNativeFile.h"
#include "document/xVergoReading.h"

#include "support/OlderDocument.h"
#include "text/xVergoChunks.h"
#include "text/xVergoObjects.h"
#include "text/xVergoResults.h"

#include <gtest/gtest.h>

using namespace oldpack;

struct V2import : testing::Test {
    // The order is '>' for high bytes first and '<' for low bytes first. A result of -1 means that
    // the reader was never called.
    int32_t Import(const std::string& inContent, char inOrder = '>', const std::string& inSettings = "") {
        const std::vector<uint8_t> bytes = MakeOlderDocument(inContent, inOrder, inSettings);
        int32_t result = -1;
        ReadFromMemory(bytes, [&](VStream& stream) {
            result = ReadContents(document, [&] { return xVergoV2import::Import(document, stream); });
            // Always true, since the outcome is kept in result.
            return true;
        });
        return result;
    }

    // Characters; "#" for objects, "|" for page breaks.
    std::string Show(xVergoAreaNumber inArea = kBody) {
        const xVergoEngine& text = document.GetArea(inArea).engine;
        std::string shown;
        for (auto cursor = text.Walk(0, text.GetDataSize()); cursor.Next();) {
            // Tabs, pictures and references all show as "#", so a test has to tell them apart by
            // their properties.
            if (cursor.IsObject()) shown += cursor.GetTag() == kPageBreakObject ? '|' : '#';
            if (cursor.IsText())
                for (const char16_t c : cursor.GetText()) shown += c == kReturn ? '\n' : char(c);
        }
        return shown;
    }
    // Moves the selection to the character and leaves it there.
    int32_t GetProperty(int32_t inCharacter, int32_t inID) {
        document.GetEngine().Select(inCharacter, inCharacter + 1);
        return document.GetEngine().GetCurrentProperty(inID);
    }

    xVergoDocument document;
};

TEST_F(V2import, ReadsTextsInBothByteOrders) {
    for (const char order : {'>', '<'}) {
        SCOPED_TRACE(order);
        ASSERT_EQ(Import("document(ruler(36, 20, 480, 1, 2, 0x5048), "
                         "para('one two', run(21, 14, 1, (1, 2, 3), 0), run(21, 0, 0x24, (0, 0, 0), 4)), "
                         "ruler(0, 0, 500, 0, 0), para('\\tthree', run(21, 12, 4, (0, 0, 0), 0)))",
                         order),
                  kDone);
        EXPECT_EQ(Show(), "one two\n#three");
        EXPECT_EQ(GetProperty(0, PROP_STYLE_SHEET), 2);
        // The red of 1 ends up in the lowest byte.
        EXPECT_EQ(GetProperty(0, PROP_TEXT_COLOR), 0x030201);
        EXPECT_EQ(GetProperty(0, PROP_LEFT_INDENT), 36);
        // The older first line counts from the margin and the new one from the left indent: 20 -
        // 36 is -16.
        EXPECT_EQ(GetProperty(0, PROP_FIRST_INDENT), -16);
        EXPECT_EQ(GetProperty(0, PROP_RIGHT_INDENT), 20);
        EXPECT_EQ(GetProperty(0, PROP_LINE_SPACING), 20);
        // Read at the selection, which the calls above have left on character 0.
        EXPECT_EQ(document.GetEngine().GetCurrentTab(0), (xVergoTab{72, '.', xVergoTab::kRight}));
        VStr<63> font;
        document.GetFonts().GetFontName(GetProperty(0, PROP_FONT), font);
        EXPECT_EQ(font.ToUTF8(), "Nowhere Sans");
        EXPECT_EQ(GetProperty(4, PROP_STYLE_SHEET), 1);
        // The second run has a size of 0, which is read as 12.
        EXPECT_EQ(GetProperty(4, PROP_SIZE), 12);
        EXPECT_EQ(GetProperty(4, PROP_VERTICAL), 1);
        EXPECT_EQ(GetProperty(8, PROP_UNDERLINE), 0); // the tab
        EXPECT_EQ(GetProperty(9, PROP_UNDERLINE), 1);
        EXPECT_EQ(GetProperty(9, PROP_LEFT_INDENT), 0);
    }
}

TEST_F(V2import, ReadsPageBreaksAndPictures) {
    ASSERT_EQ(Import("document(para('one'), picture(-1), picture(-1), picture(7, 30, 20), para('two'))"), kDone);
    // Pictures numbered -1 are page breaks and take the place of the return behind "one", while a
    // real picture gets a paragraph of its own. That puts it at 5 and the t of "two" at 7.
    EXPECT_EQ(Show(), "one||#\ntwo");
    EXPECT_EQ(GetProperty(5, PROP_LEFT_INDENT), 20);
    EXPECT_EQ(GetProperty(7, PROP_LEFT_INDENT), 0);
    EXPECT_TRUE(document.GetEngine().CheckConsistency());
}

TEST_F(V2import, PutsReferencesInPlaceOfText) {
    // A mark gives its paragraph, start and end. The "0" at 3 and the one at 8 each turn into an
    // object, counted in the text as it was before. The mark at 900 lies beyond the end and is
    // added there, which makes the last "##". The first mark, with a 1 at its end, leaves "kept"
    // as text.
    ASSERT_EQ(Import("document(para('on 0 of 0'), para('kept'), form('MARK', mark(1, 0, 4, 'x', 1), "
                     "mark(0, 3, 4, 'Page number(1)'), mark(0, 8, 9, 'variable'), mark(0, 900, 901, 'other')))"),
              kDone);
    EXPECT_EQ(Show(), "on # of ##\nkept");
    document.GetEngine().Select(3, 4);
    uint32_t format;
    EXPECT_TRUE(GetSelectedPageNumberFormat(document.GetEngine(), format));
    // An empty range replaces nothing, so the object is put in before the text.
    ASSERT_EQ(Import("document(para('text'), form('MARK', mark(0, 0, 0, 'variable')))"), kDone);
    EXPECT_EQ(Show(), "#text");
    EXPECT_EQ(GetProperty(0, PROP_ITALIC), 1); // as the mark says
    ASSERT_EQ(Import("document(picture(7, 30, 20), form('MARK', mark(0, 0, 0, 'variable')))"), kDone);
    EXPECT_EQ(Show(), "#"); // in place of the picture
}

TEST_F(V2import, ReadsHeadersAndPages) {
    const std::string content = "document(para('body'), chunk('HIDR', word(8, 0, 0, 25) + document(para('header'))))";
    ASSERT_EQ(Import(content, '<'), kDone);
    xVergoDocParams params = document.GetParams();
    EXPECT_EQ(Show(kDefaultHeader), "header");
    EXPECT_EQ(params.paperRect, VRect(0, 0, 600, 800));
    EXPECT_EQ(document.GetPrintableRect(), VRect(30, 40, 500, 700));
    // The printable area begins at 40 and the header adds its 25.
    EXPECT_EQ(params.topMargin, 65);
    EXPECT_EQ(params.footerBodyBottom, 110);
    EXPECT_FALSE(params.hasFooter);
    EXPECT_EQ(params.viewMode, xVergoDocParams::kNormalView);
    EXPECT_EQ(params.unit, xVergoDocParams::kCentimetres);
    EXPECT_TRUE(params.framesShown);

    ASSERT_EQ(Import(content, '>', "2, 1, 0, 2"), kDone);
    // The params are a copy, so they are fetched again after the second import.
    params = document.GetParams();
    EXPECT_EQ(Show(kFirstHeader), "header");
    EXPECT_EQ(Show(kDefaultHeader), "");
    EXPECT_EQ(params.unit, xVergoDocParams::kPoints);
    EXPECT_TRUE(params.firstPageSpecial && params.firstPage.hasHeader && !params.hasHeader);
    // Only the first page has the header now, so the general margin stays at 40 without the 25.
    EXPECT_EQ(params.topMargin, 40);
}

TEST_F(V2import, RefusesWhatIsDamaged) {
    // Text of its own shows whether a failed import has touched the document.
    document.GetEngine().ReplaceData(0, 0, u"mine");
    EXPECT_EQ(Import("b'plain text, and more of it'"), kWrongKind);
    EXPECT_EQ(Import("form('OTHR')"), kWrongKind);
    EXPECT_EQ(Show(), "mine");
    // The kind is recognised before anything is replaced, but damage only shows during reading. By
    // then the old text is gone, and the half-read one is dropped as well.
    EXPECT_EQ(Import("document(para('text'))[:-3]"), kDamaged);
    EXPECT_EQ(Show(), "");
    EXPECT_EQ(Import("document(para('text'), chunk('FUTR', bytes(20)))"), kDamaged);
    EXPECT_EQ(Show(), "");
    // A short block in front of the document doesn't hinder reading.
    EXPECT_EQ(Import("word(6, 0, 0) + document(para('text'))"), kDone);
    EXPECT_EQ(Show(), "text");
}
