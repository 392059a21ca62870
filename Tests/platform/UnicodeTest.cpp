/*
 * Checks conversion between UTF-8, UTF-16 and code pages, the composing of characters and the
 * reach of a backspace by comparing results for fixed text.
 */
#include "Platform/text/Unicode.h"

#include <gtest/gtest.h>

using namespace platform;

TEST(Text, BrokenSequencesCostOnlyThemselves) {
    // A sequence cut short gives one U+FFFD, not one for each byte: E2 82 becomes a single FFFD,
    // and the z behind it survives.
    EXPECT_EQ(ToUTF16("a\xE2\x82z\xFF\xF0\x9F\x98\x80"), u"a\xFFFDz\xFFFD\xD83D\xDE00");
    EXPECT_EQ(ToUTF8(u"\xD83D\xDE00\xD800x"), "\xF0\x9F\x98\x80\xEF\xBF\xBDx");
}

TEST(Text, ComposesCanonically) { EXPECT_EQ(Compose(u"e\u0301A\u030A\u1112\u1161\u11AB"), u"éÅ한"); }

TEST(Text, BackspaceTakesWhatWasTypedLast) {
    const struct {
        const char16_t* text;
        // The offset in UTF-16 units where the deletion starts: the accented e is two units behind
        // the x, so 3 becomes 1.
        size_t left;
    } cases[] = {
        {u"ที่", 2},                // Thai vowel and tone mark
        {u"क्षि", 3},              // a Hindi syllable
        {u"שָׁ", 2},                // Hebrew points
        {u"بَّ", 2},                // Arabic vowels
        {u"𞤀𞥄", 2},         // both halves of a mark outside the basic plane
        {u"xe\u0301", 1},         // an accent goes with its letter
        {u"x👨\u200D👩\u200D👧", 1}, // emoji and flags go whole
        {u"x🇵🇱", 1},
        {u"x", 0},
        {u"", 0},
    };
    for (const auto& [text, left] : cases)
        EXPECT_EQ(PlaceOfBackspace(text, std::u16string_view(text).size()), left) << ToUTF8(text);
}

TEST(Text, KnowsCodePagesAndNamedSets) {
    struct Case {
        int32_t codePage;
        std::string bytes;
        std::u16string text;
    };
    // 932 follows Windows: 81 60 is the fullwidth tilde U+FF5E, not the wave dash U+301C.
    const Case cases[] = {
        {1252, "\x80", u"€"},     {1251, "\xC6", u"Ж"},     {932, "\x8A\xBF\x81\x60", u"漢～"},
        {936, "\xBA\xBA", u"汉"}, {949, "\xC7\xD1", u"한"}, {950, "\xBA\x7E", u"漢"},
        {874, "\xA1", u"ก"},      {437, "\x82", u"é"},      {850, "\x9B", u"ø"},
        {10000, "\x8E", u"é"},    {28592, "\xB1", u"ą"},    {65001, "\xC3\xA9", u"é"},
    };
    for (const Case& c : cases) EXPECT_EQ(FromCodePage(c.bytes, c.codePage), c.text) << c.codePage;
    EXPECT_EQ(FromCharset("\xB1", "iso-8859-2"), u"ą");
    EXPECT_EQ(FromCharset("a", "no such set"), std::nullopt);
    EXPECT_EQ(FromCodePage("a", 4711), std::nullopt);
}
