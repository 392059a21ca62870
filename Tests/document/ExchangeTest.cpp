/*
 * Copies text between two documents in the native exchange form and paragraph formatting within
 * one document as a ruler. Most tests prepare a source, export its selection, import the bytes at
 * the selection of a target and compare the text and the format of each character. Font and style
 * sheet numbers belong to one document, so the tests look them up by name on the other side.
 * Truncated data have to be refused without a trace in the target.
 */
#include "document/xVergoExchange.h"

#include <gtest/gtest.h>

using namespace oldpack;

// A text and how each of its characters looks.
struct Styled {
    std::u16string text;
    // As long as the text: formats[i] belongs to text[i].
    std::vector<xVergoFormat> formats;
};

// Walks through the data and keeps a running format. A property changes that format for the
// characters after it, and a piece of text is added whole, with resize giving a copy of the
// current format to just the new characters.
static Styled Describe(const xVergoEngine& inText) {
    Styled styled;
    xVergoFormat format;
    for (xVergoTextCursor cursor = inText.Walk(0, inText.GetDataSize()); cursor.Next();) {
        if (cursor.IsProperty()) format.Apply(cursor.GetTag(), cursor.GetValue());
        if (!cursor.IsText()) continue;
        styled.text += cursor.GetText();
        styled.formats.resize(styled.text.size(), format);
    }
    return styled;
}

static void Insert(xVergoDocument& ioDocument, std::u16string_view inText) {
    const xVergoUpdate update(ioDocument);
    // Selecting everything first makes the insertion replace the old text.
    ioDocument.GetEngine().SelectAll();
    ioDocument.GetEngine().Insert(inText);
}

static void Set(xVergoEngine& ioText, int32_t inFrom, int32_t inTo, int32_t inID, int32_t inValue) {
    // The selection stays where it is put here. Callers go on from it or select anew before they
    // export.
    ioText.Select(inFrom, inTo);
    ioText.SetProperty(inID, inValue);
}

TEST(Exchange, TakesTheLookOfCharactersAlong) {
    xVergoDocument source, target;
    Insert(source, u"plain bold\rend");
    Set(source.GetEngine(), 0, 10, PROP_BOLD, 1);
    Set(source.GetEngine(), 0, 0, PROP_ALIGNMENT, 1);
    source.GetEngine().Select(2, 5);

    Insert(target, u"abcd");
    target.GetEngine().Select(1, 3);
    // "ain" replaces "bc", which makes "a" + "ain" + "d".
    ASSERT_EQ(ImportNative(target, ExportNative(source, source.GetEngine().GetSelectedRange())), kDone);
    const Styled styled = Describe(target.GetEngine());
    EXPECT_EQ(styled.text, u"aaind");
    for (size_t i = 0; i < styled.text.size(); i++) {
        EXPECT_EQ(styled.formats[i].properties.GetProperty(PROP_BOLD), i > 0 && i < 4) << i;
        // The alignment of the source belongs to its paragraph, and just a part of that paragraph
        // was copied.
        EXPECT_EQ(styled.formats[i].properties.GetProperty(PROP_ALIGNMENT), 0) << i;
    }
    // The insertion point ends up behind the three characters that came in at 1.
    EXPECT_EQ(target.GetEngine().GetSelectionStart(), 4);
    EXPECT_EQ(target.GetEngine().GetSelectionEnd(), 4);
}

TEST(Exchange, TakesWholeParagraphsAlong) {
    xVergoDocument source, target;
    Insert(source, u"one\rtwo\rthree\rfour");
    // The paragraphs begin at 4 and 8, so they get alignments 1 and 2 and tabs at 40 and 80.
    for (const int32_t paragraph : {4, 8}) {
        Set(source.GetEngine(), paragraph, paragraph, PROP_ALIGNMENT, paragraph / 4);
        source.GetEngine().SetProperty(PROP_TAB, xVergoTab{.position = int16_t(paragraph * 10)}.ToValue());
    }
    // Takes "two" and "three" with their returns, ten characters in all.
    source.GetEngine().Select(4, 14);

    Insert(target, u"first\rlast");
    Set(target.GetEngine(), 0, 0, PROP_TAB, xVergoTab{.position = 99}.ToValue());
    Set(target.GetEngine(), 6, 6, PROP_LEFT_INDENT, 9);
    const Styled before = Describe(target.GetEngine());
    target.GetEngine().Select(6, 6);
    ASSERT_EQ(ImportNative(target, ExportNative(source, source.GetEngine().GetSelectedRange())), kDone);

    const Styled after = Describe(target.GetEngine()), copied = Describe(source.GetEngine());
    EXPECT_EQ(after.text, u"first\rtwo\rthree\rlast");
    // The ten new characters stand at 6 to 15. There i - 2 leads back to the source, where they
    // began at 4, and after them i - 10 leads to the old place in the target. So "last" has to
    // keep its indent of 9 although whole paragraphs came in before it.
    for (size_t i = 0; i < after.text.size(); i++)
        EXPECT_EQ(after.formats[i], i < 6    ? before.formats[i]
                                    : i < 16 ? copied.formats[i - 2]
                                             : before.formats[i - 10])
            << i;
}

TEST(Exchange, BringsFontsAndStyleSheetsByName) {
    xVergoDocument source, target;
    const auto addStyle = [](xVergoDocument& document, const char* name, const char* font) {
        xVergoStyleSheet styleSheet;
        styleSheet.format.properties.SetProperty(PROP_FONT, document.GetFonts().GetFontNumber(VStr<31>(font)));
        return document.GetStyleSheets().AddResource(styleSheet, VStr<31>(name));
    };
    // No text uses this style sheet, so it must not travel: the count in the target may grow by
    // one, for "New".
    addStyle(source, "Unused", "Unused Font");
    const int16_t known = addStyle(source, "Known", "Liberation Mono"), fresh = addStyle(source, "New", "Nowhere Sans");
    // Has the name of a source style sheet but another font. The text that comes in has to take
    // this one, and no second "Known" may appear.
    const int16_t own = addStyle(target, "Known", "Liberation Sans");

    Insert(source, u"abc");
    Set(source.GetEngine(), 0, 1, PROP_STYLE_SHEET, known);
    Set(source.GetEngine(), 1, 2, PROP_STYLE_SHEET, fresh);
    // Gives "c" a font without a style sheet, so the font has to be carried over by itself.
    Set(source.GetEngine(), 1, 3, PROP_FONT, source.GetFonts().GetFontNumber(VStr<31>("Nowhere Sans")));
    source.GetEngine().SelectAll();
    const int32_t styles = target.GetStyleSheets().CountStyleSheets();
    ASSERT_EQ(ImportNative(target, ExportNative(source, source.GetEngine().GetSelectedRange())), kDone);

    const Styled styled = Describe(target.GetEngine());
    ASSERT_EQ(styled.text, u"abc");
    EXPECT_EQ(styled.formats[0].properties.GetProperty(PROP_STYLE_SHEET), own);
    EXPECT_EQ(styled.formats[2].properties.GetProperty(PROP_STYLE_SHEET), 1);
    EXPECT_EQ(target.GetStyleSheets().CountStyleSheets(), styles + 1);
    VText name;
    target.GetStyleSheets().GetStyleSheetName(int16_t(styled.formats[1].properties.GetProperty(PROP_STYLE_SHEET)), name,
                                              false);
    EXPECT_EQ(name.ToUTF8(), "New");
    target.GetFonts().GetFontName(styled.formats[2].properties.GetProperty(PROP_FONT), name);
    EXPECT_EQ(name.ToUTF8(), "Nowhere Sans");
}

TEST(Exchange, DamagedDataChangeNothing) {
    xVergoDocument source, target;
    Insert(source, u"one\rtwo");
    source.GetEngine().SelectAll();
    const std::vector<uint8_t> data = ExportNative(source, source.GetEngine().GetSelectedRange());
    Insert(target, u"stays");
    // Cleared after the insertion, so that a change made by one of the refused imports would show.
    target.GetFiling().SetModified(false);
    // Tries every shorter length, from no bytes at all to all but the last.
    for (size_t size = 0; size < data.size(); size++) {
        const std::vector<uint8_t> cut(data.begin(), data.begin() + ptrdiff_t(size));
        EXPECT_EQ(ImportNative(target, cut), kNotExchangeData);
    }
    EXPECT_EQ(Describe(target.GetEngine()).text, u"stays");
    EXPECT_FALSE(target.GetFiling().IsModified());
}

TEST(Exchange, RulersFormatParagraphs) {
    xVergoDocument document;
    Insert(document, u"one\rtwo\rthree");
    xVergoEngine& engine = document.GetEngine();
    Set(engine, 0, 0, PROP_ALIGNMENT, 2);
    Set(engine, 0, 0, PROP_TAB, xVergoTab{.position = 50}.ToValue());
    Set(engine, 0, 3, PROP_BOLD, 1);
    engine.Select(0, 0);
    const std::vector<uint8_t> ruler = ExportRuler(engine);
    // Position 5 lies inside "two", which begins at 4. The ruler applies to the whole paragraph,
    // so its first character is checked.
    engine.Select(5, 5);
    ASSERT_EQ(ImportRuler(engine, ruler), kDone);
    const Styled styled = Describe(engine);
    EXPECT_EQ(styled.formats[4].properties.GetProperty(PROP_ALIGNMENT), 2);
    // The ruler carries alignment and tabs but not the bold of the characters it was taken from.
    EXPECT_EQ(styled.formats[4].properties.GetProperty(PROP_BOLD), 0);
    EXPECT_EQ(styled.formats[4].tabs.GetCount(), 1);
    // "three" begins at 8 and was not selected, so it keeps the default format.
    EXPECT_EQ(styled.formats[8], xVergoFormat());
    EXPECT_EQ(ImportRuler(engine, std::span(ruler).first(20)), kNotExchangeData);
}
