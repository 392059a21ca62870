/*
 * Checks case mapping, comparison and text conversion as callers reach them through gIntl,
 * gIntlRoot and VIntlMgr. Most tests walk a table: a row holds the input and the expected results,
 * and one loop runs the call on each row. The expected case of single characters is computed by
 * Python while the test runs. The converters work on raw buffers with a given room, so their tests
 * check how much was read and written as well as the text.
 */
#include "support/RestartedLibrary.h"
#include "support/RunCommand.h"
#include "system/VIntlMgr.h"

#include "Platform/text/Unicode.h"

#include <gtest/gtest.h>

using namespace oldpack;

// Python's own Unicode tables are the reference. A character is printed when both mappings are one
// character long and at least one differs from it, so ß, whose capital is "SS" there, is left out.
TEST(Intl, ChangesCaseAsUnicodeSays) {
    std::istringstream answers =
        RunPython("for c in range(65536):\n"
                  "    u, l = chr(c).upper(), chr(c).lower()\n"
                  "    if len(u + l) == 2 and u + l != 2 * chr(c): print(c, ord(u), ord(l))\n");
    int count = 0;
    // Extraction fails at the end of the output and ends the loop, so count is the number of
    // characters compared.
    for (int character, upper, lower; answers >> character >> upper >> lower; count++) {
        UniChar up = char16_t(character), down = up;
        gIntl->ToUpperCase(&up, 1);
        gIntl->ToLowerCase(&down, 1);
        EXPECT_EQ(up, upper) << character;
        EXPECT_EQ(down, lower) << character;
    }
    // Without this the test would pass with nothing compared when Python is absent or prints
    // nothing.
    EXPECT_GT(count, 2000);
}

TEST(Intl, CaseKnowsAccentsAndDottedLetters) {
    struct Case {
        int32_t language;
        bool accents;
        std::u16string text, upper, lower;
    };
    const Case cases[] = {
        {1036, false, u"Élève ß", u"ÉLÈVE ß", u"élève ß"},
        {1036, true, u"Élève", u"ELEVE", u"eleve"},
        {1049, true, u"Йод", u"ЙОД", u"йод"},
        {1041, true, u"が", u"が", u"が"},
        {1055, false, u"Iğdır'i İ", u"IĞDIR'İ İ", u"ığdır'i i"},
    };
    for (const Case& c : cases) {
        const VRef<VIntlMgr> manager = VIntlMgr::GetManager(c.language);
        // Two copies, because each call overwrites the buffer it is given.
        std::u16string upper = c.text, lower = c.text;
        manager->ToUpperCase(upper.data(), int32_t(upper.size()), c.accents);
        manager->ToLowerCase(lower.data(), int32_t(lower.size()), c.accents);
        EXPECT_EQ(upper, c.upper);
        EXPECT_EQ(lower, c.lower);
    }
}

TEST(Intl, ComparesAllScripts) {
    struct Case {
        const char16_t *a, *b;
        int32_t loosely, exactly;
    };
    // Loosely, case and accents do not count; exactly, they do, and the first difference decides:
    // "côte" against "coté" gives 1 at ô, before the final é is looked at. Œ is not spelled out as
    // OE, which would sort before "Oz", but comes after O as a letter of its own. A shorter text
    // sorts before a longer one that begins with it.
    const Case cases[] = {
        {u"word", u"WORD", 0, 1},
        {u"Éclair", u"eclair", 0, -1},
        {u"été", u"f", -1, -1},
        {u"côte", u"coté", 0, 1},
        {u"Œuvre", u"Oz", 1, 1},
        {u"Пётр", u"ПЁТР", 0, 1},
        {u"Пётр", u"Павел", 1, 1},
        {u"漢字", u"漢語", -1, -1},
        {u"\xD83D\xDE00", u"\xD83D\xDE01", -1, -1},
        {u"", u"a", -1, -1},
        {u"ab", u"a", 1, 1},
        {u"\u2019s", u"zs", 1, 1},
        // The wildcard stands for any rest, and for itself when it is alone.
        {u"abcdef", u"abc@", 0, 0},
        {u"ab", u"abc@", -1, -1},
        {u"abc", u"@", 1, 1},
        {u"", u"@", -1, -1},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(gIntl->CompareStrings(c.a, c.b, false), c.loosely) << platform::ToUTF8(c.a);
        EXPECT_EQ(gIntl->CompareStrings(c.a, c.b, true), c.exactly) << platform::ToUTF8(c.a);
    }
    // Now @ is an ordinary character: the texts part at the fourth place, where d sorts after @,
    // so the match of before becomes 1.
    gIntl->SetWildcardOn(false);
    EXPECT_EQ(gIntl->CompareStrings(u"abcdef", u"abc@", false), 1);
}

// Every order is one: what sorts before a second and a third sorts the same way round.
TEST(Intl, ComparisonIsConsistent) {
    // Digits, letters of several scripts, punctuation, a combining accent, both surrogates and a
    // private character are mixed on purpose, since an order is most likely to break where one
    // group of characters meets another.
    constexpr std::u16string_view kSample = u"0 9AZaz[_~ÀéßæŒøłØŽžΑαάяЙйё漢がア가—’€×①Ａ\u0301\xD800\xDC00\uE000";
    for (const bool exact : {false, true})
        for (UniChar a : kSample)
            for (UniChar b : kSample) {
                // When a and b are the same character this also demands 0, the one number equal to
                // its own negative.
                EXPECT_EQ(gIntl->CompareUniChar(a, b, exact), -gIntl->CompareUniChar(b, a, exact))
                    << int(a) << ' ' << int(b);
                // Sorting and searching rely on this: if a is not after b and b not after c, then
                // a may not be after c.
                for (UniChar c : kSample)
                    if (gIntl->CompareUniChar(a, b, exact) <= 0 && gIntl->CompareUniChar(b, c, exact) <= 0)
                        EXPECT_LE(gIntl->CompareUniChar(a, c, exact), 0) << int(a) << ' ' << int(b) << ' ' << int(c);
            }
}

TEST(Intl, LineSeparatorsBecomeReturnsWithinTheRoomThereIs) {
    const std::u16string text = u"a\u2029é";
    // Takes the converter as a member pointer, so both targets share the checks. The buffer starts
    // as eight dashes; those left over show that nothing was written past dest + room. The
    // converter moves source on, and its result must say whether it got to the end of the text.
    const auto convert = [&](auto convert, int32_t room) {
        std::string bytes(8, '-');
        const UniChar* source = text.data();
        auto* dest = reinterpret_cast<uint8_t*>(bytes.data());
        const bool complete = (gIntl->*convert)(source, dest, dest + room, int32_t(text.size()));
        EXPECT_EQ(complete, source == text.data() + text.size());
        return bytes;
    };
    EXPECT_EQ(convert(&VIntlMgr::ConvertUnicodeToWin, 8), "a\r\n\xE9----");
    // The separator needs two bytes for Windows and one is left after the a, so neither half is
    // written. For the Mac, below, a single return still fits and the é is what remains.
    EXPECT_EQ(convert(&VIntlMgr::ConvertUnicodeToWin, 2), "a-------");
    EXPECT_EQ(convert(&VIntlMgr::ConvertUnicodeToMac, 8), "a\r\x8E-----");
    EXPECT_EQ(convert(&VIntlMgr::ConvertUnicodeToMac, 2), "a\r------");
}

TEST(Intl, ConvertsBytesBetweenTheSets) {
    struct Case {
        int32_t language;
        std::string mac, windows;
    };
    // Each row is converted both ways. The same byte A5 changes under 1033 and stays as it is
    // under 1041.
    const Case cases[] = {
        {1033, "\xA5\x8E\xDB", "\x95\xE9\x80"}, {1041, "\xA5", "\xA5"}, {1049, "\x8F\xDF", "\xCF\xFF"}};
    for (const Case& c : cases) {
        // The converters here are static and take no language, so the library is started again
        // with the language of the row.
        const RestartedLibrary library({}, c.language);
        const auto convert = [&](auto convert, const std::string& from) {
            // One byte becomes one byte in these sets, hence a destination of exactly the source's
            // size must do.
            std::string to(from.size(), 0);
            const auto* source = reinterpret_cast<const uint8_t*>(from.data());
            auto* dest = reinterpret_cast<uint8_t*>(to.data());
            EXPECT_TRUE(convert(source, dest, dest + to.size(), int32_t(from.size())));
            return to;
        };
        EXPECT_EQ(convert(VIntlMgr::ConvertMacToWin, c.mac), c.windows) << c.language;
        EXPECT_EQ(convert(VIntlMgr::ConvertWinToMac, c.windows), c.mac) << c.language;
    }
}

TEST(Intl, ReadsCodePagesOfWindows) {
    // The length is that of the resulting text in characters, not in bytes: four bytes of code
    // page 932 give 2. The unknown page 4711 leaves the text alone, so the result is 3, the length
    // of "old", though one byte was passed.
    const struct {
        const char* bytes;
        int32_t codePage, length;
        const char* text;
    } cases[] = {{"\x9C\xEA", 1250, 2, "śę"},
                 {"\x8A\xBF\x8E\x9A", 932, 2, "漢字"},
                 {"\xE9", 1252, 1, "é"},
                 {"a", 4711, 3, "old"}};
    for (const auto& [bytes, codePage, length, expected] : cases) {
        VText text(u"old");
        EXPECT_EQ(VIntlMgr::FromWindowsCodePage(bytes, int32_t(strlen(bytes)), codePage, text), length) << codePage;
        EXPECT_EQ(text.ToUTF8(), expected);
    }
}

TEST(Intl, ConvertsUTF8) {
    struct Case {
        std::string bytes;
        std::u16string text;
        int32_t read;
        bool fine = true;
    };
    // A sequence cut off by the end of the input is no error: it stays unread, so that a caller
    // can pass it again with the bytes that follow. A broken one inside the text becomes U+FFFD,
    // and the byte that broke it is read afresh, as the A after E2. What lies beyond U+10FFFF, or
    // starts with a byte like FC, makes the call fail, with read stopping before it.
    const Case cases[] = {
        {"\xF0\x9F\x98\x80z", u"\xD83D\xDE00z", 5},
        {"\xE2\x82", u"", 0},
        {"a\xE2\x82", u"a", 1},
        {"\xE2\x41z",
         u"\xFFFD"
         u"Az",
         3},
        {"\x80z", u"\xFFFDz", 2},
        {"\xC0\xAFz", u"\xFFFD\xFFFDz", 3},
        {"a\xF4\x90\x80\x80", u"a", 1, false},
        {"\xFC", u"", 0, false},
    };
    for (const Case& c : cases) {
        char16_t text[8];
        int32_t read, written;
        const auto* bytes = reinterpret_cast<const uint8_t*>(c.bytes.data());
        EXPECT_EQ(ConvertUTF8ToUTF16(bytes, int32_t(c.bytes.size()), read, text, 8, written), c.fine);
        EXPECT_EQ(std::u16string(text, size_t(written)), c.text);
        EXPECT_EQ(read, c.read);
    }
    char16_t pair[1];
    int32_t read, written;
    // The character needs two units and there is room for one. Nothing is read or written, and
    // this still counts as success.
    EXPECT_TRUE(ConvertUTF8ToUTF16(reinterpret_cast<const uint8_t*>("\xF0\x9F\x98\x80"), 4, read, pair, 1, written));
    EXPECT_EQ(read + written, 0);
}

TEST(Intl, ConvertsToUTF8) {
    struct Case {
        std::u16string text;
        int32_t room;
        std::string bytes;
        int32_t read;
    };
    // With room for 5 bytes, é takes 2 and the pair would need 4 more, so read stops at 1 and no
    // part of the pair is written. A high surrogate at the very end waits for its other half; one
    // followed by anything else, or a low one alone, becomes the three bytes of U+FFFD.
    const Case cases[] = {
        {u"é\xD83D\xDE00", 9, "\xC3\xA9\xF0\x9F\x98\x80", 3},
        {u"é\xD83D\xDE00", 5, "\xC3\xA9", 1},
        {u"a\xD800", 9, "a", 1},
        {u"\xD800z\xDC00", 9, "\xEF\xBF\xBDz\xEF\xBF\xBD", 3},
    };
    for (const Case& c : cases) {
        char bytes[9];
        int32_t read, written;
        EXPECT_TRUE(ConvertUTF16ToUTF8(c.text.data(), int32_t(c.text.size()), read, reinterpret_cast<uint8_t*>(bytes),
                                       c.room, written));
        EXPECT_EQ(std::string(bytes, size_t(written)), c.bytes);
        EXPECT_EQ(read, c.read);
    }
}

TEST(Intl, ManagersAreSharedAndKnowTheirLanguage) {
    // Holding this reference keeps the manager alive, so the next call has to find the same one.
    const VRef<VIntlMgr> manager = VIntlMgr::GetManager(1037);
    EXPECT_EQ(VIntlMgr::GetManager(1037).get(), manager.get());
    EXPECT_EQ(manager->GetScript(), 5);
    struct Case {
        int32_t language;
        bool twoByte, rightToLeft, complex;
    };
    // The properties are independent: 1081 is complex without running from right to left, while
    // 3073 is both.
    for (const Case& c : {Case{1033, false, false, false},
                          {2057, false, false, false},
                          {1041, true, false, false},
                          {3076, true, false, false},
                          {3073, false, true, true},
                          {1081, false, false, true}}) {
        EXPECT_EQ(VIntlMgr::IsTwoByteEncoding(c.language), c.twoByte) << c.language;
        EXPECT_EQ(VIntlMgr::IsRightToLeft(c.language), c.rightToLeft) << c.language;
        EXPECT_EQ(VIntlMgr::IsComplexScript(c.language), c.complex) << c.language;
    }
}

TEST(Intl, ComposesInPlace) {
    std::u16string text = u"e\u0301a";
    // The lengths are in bytes: three characters go in as 6 and two come out as 4. The string
    // itself is not shortened, so the old last a still stands behind the result.
    EXPECT_EQ(gIntlRoot->ComposeUnicode(text.data(), 6), 4);
    EXPECT_EQ(text, u"éaa");
    text = u"\u0958"; // composed, it would be longer
    EXPECT_EQ(gIntlRoot->ComposeUnicode(text.data(), 2), 2);
    EXPECT_EQ(text, u"\u0958");
}
