/*
 * Tests the string classes, which differ in encoding and in whether their capacity is fixed,
 * behind the common VString interface. The parameterized tests run the same edits, searches and
 * transfers on each class, created by its code from 1 to 6, and compare the results as UTF-8. The
 * remaining tests take up what depends on the kind: capacity, byte encodings, buffers of limited
 * size, damaged streams, null and comparison. Positions count from 1 throughout. The last test
 * takes the library's global services away and puts them back, so it must run to its end.
 */
#include "core/VHostFormats.h"
#include "core/VMemoryMgr.h"
#include "core/VMemoryStreams.h"
#include "core/VScalars.h"
#include "core/VString.h"
#include "system/VIntlMgr.h"
#include "system/VSystem.h"

#include <cstring>
#include <gtest/gtest.h>

using namespace oldpack;

// Every kind of string, by class code.
class StringKindsTest : public testing::TestWithParam<int32_t> {
protected:
    // Creates the class under test and fills it from UTF-8, so one literal serves narrow and wide
    // kinds alike.
    std::unique_ptr<VString> Make(std::string_view inText) {
        std::unique_ptr<VString> text = CreateString(GetParam());
        text->FromUTF8(inText);
        return text;
    }
};
// The end of Range is excluded: the codes are 1 to 6.
INSTANTIATE_TEST_SUITE_P(, StringKindsTest, testing::Range(1, 7));

TEST_P(StringKindsTest, Edits) {
    // One argument is a Mac string and the other a wide one, so the edits have to convert between
    // kinds as well.
    const VMacStr<8> dash("--");
    const VText accent(u"é");
    // Positions outside the text mostly change nothing, but Insert moves them to the nearest end:
    // -5 is the front, 100 the back. InsertUniChar accepts 7, just behind six letters, and ignores
    // 9. A string may be its own argument: inserting "ménage" into itself at 3 gives
    // "méménagenage", and replacing the first 11 of those 12 letters by the whole leaves one more
    // "e" at the end.
    const struct {
        void (*edit)(VString&, const VString&, const VString&);
        const char* expected;
    } cases[] = {
        {[](VString& t, auto&, auto&) { t.Substring(2, 3); }, "éna"},
        {[](VString& t, auto&, auto&) { t.Substring(4, 100); }, "age"},
        {[](VString& t, auto&, auto&) { t.Substring(7, 1); }, ""},
        {[](VString& t, auto&, auto&) { t.Substring(0, 2); }, "ménage"},
        {[](VString& t, auto&, auto&) { t.Remove(2, 100); }, "m"},
        {[](VString& t, auto&, auto&) { t.Remove(0, 2), t.Remove(3, -1), t.Remove(7, 1); }, "ménage"},
        {[](VString& t, auto&, auto&) { t.InsertUniChar(u'è', 1); }, "èménage"},
        {[](VString& t, auto&, auto&) { t.InsertUniChar(u'x', 7), t.InsertUniChar(u'y', 9); }, "ménagex"},
        {[](VString& t, auto& d, auto&) { t.Insert(d, -5); }, "--ménage"},
        {[](VString& t, auto& d, auto& e) { t.Insert(d, 100), t.Insert(e, 2); }, "méénage--"},
        {[](VString& t, auto& d, auto&) { t.Replace(d, 2, 4); }, "m--e"},
        {[](VString& t, auto&, auto& e) { t.Replace(e, 6, 100); }, "ménagé"},
        {[](VString& t, auto& d, auto&) { t.Replace(d, 7, 1), t.Replace(d, 0, 1); }, "ménage"},
        {[](VString& t, auto&, auto&) { t.Insert(t, 3), t.Replace(t, 1, 11); }, "méménagenagee"},
        {[](VString& t, auto&, auto&) { t.AppendString(t); }, "ménageménage"},
        {[](VString& t, auto& d, auto& e) { t.ReplaceAll(e, d); }, "m--nag--"}, // marks don't count
        {[](VString& t, auto& d, auto& e) { t.ReplaceAll(e, d, 3), t.ReplaceAll(VStr<4>(), d); }, "ménag--"},
        {[](VString& t, auto& d, auto& e) { t.ReplaceAll(e, d, 1, 1); }, "m--nage"},
        {[](VString& t, auto&, auto&) { t.SetUniCharAt(2, u'à'), t.SetUniCharAt(0, u'x'), t.SetUniCharAt(7, u'x'); },
         "mànage"},
        {[](VString& t, auto&, auto&) { t.RemoveLeadingChar(u'x'), t.RemoveLeadingChar(u'm'); }, "énage"},
        {[](VString& t, auto&, auto&) { t.FromString(t), t.Clear(), t.AppendUniChar(u'ö'); }, "ö"},
    };
    for (const auto& each : cases) {
        const auto text = Make("ménage");
        each.edit(*text, dash, accent);
        EXPECT_EQ(text->ToUTF8(), each.expected) << &each - cases;
        // Each edit must leave a zero behind the last character, wherever the text now ends.
        EXPECT_EQ(StStringChars(*text).Bytes()[text->GetLength() * text->GetCharSize()], 0) << &each - cases;
    }
}

TEST_P(StringKindsTest, FindsWithAndWithoutCase) {
    const auto text = Make("Noël, noel, NOEL");
    // Option 0 ignores case and accents, so "NOEL" matches "Noël" at 1; option 1 wants the exact
    // letters and finds 13. A start below 1 means the front. A trailing @ does not match at the
    // very end: "NOEL@" from 12 finds nothing, although NOEL stands at 13.
    const struct {
        const char16_t* pattern;
        int32_t start, options, expected;
    } cases[] = {{u"NOEL", 1, 0, 1}, {u"NOEL", 2, 0, 7},   {u"NOEL", 1, 1, 13}, {u"noel", -3, 1, 7},
                 {u"noel", 8, 1, 0}, {u"noel", 17, 0, 0},  {u", n@", 1, 0, 5},  {u", n@", 1, 1, 5},
                 {u"EL@", 1, 0, 3},  {u"NOEL@", 12, 0, 0}, {u"@", 1, 0, 0},     {u"ë", 1, 1, 3}};
    for (const auto& each : cases)
        EXPECT_EQ(text->Find(VText(each.pattern), each.start, each.options), each.expected) << &each - cases;
    EXPECT_TRUE(text->BeginsWith(VMacStr<8>("noe")) && text->EndsWith(VStr<8>("noel")) && text->EndsWith(VStr<8>()));
    EXPECT_FALSE(text->BeginsWith(VStr<8>("noe"), 1) || text->EndsWith(VStr<40>("more than there is, much more")));
    EXPECT_EQ(text->FindUniChar(u'ë'), 3);
    // Searching backwards still minds case: from the end it passes the N at 13 and stops at 7, and
    // from 6 it does not accept the N at 1.
    EXPECT_EQ(text->FindUniChar(u'n', text->GetLength(), true), 7);
    EXPECT_EQ(text->FindUniChar(u'n', 6, true), 0);
}

TEST_P(StringKindsTest, IsStoredAndReadByEveryOtherKind) {
    for (const std::string& words : {std::string("ménage"), std::string(200, 'x')}) {
        VBlockID block = 0;
        ASSERT_EQ(Make(words)->SaveToHandle(block), VE_OK);
        // The stored form names its own encoding, so any class can load what another has saved.
        for (int32_t code = 1; code <= 6; code++) {
            const std::unique_ptr<VString> text = CreateString(code);
            EXPECT_EQ(text->LoadFromHandle(block), VE_OK);
            EXPECT_EQ(text->ToUTF8(), words) << code;
        }
        gMemory->DisposeHandle(block);
    }
    // 16-bit elements keep the buffer aligned for wide characters.
    uint16_t raw[300];
    const auto source = Make("ménage"), copy = Make("");
    // Both calls return the address just behind the stored text. The space of the empty copy is
    // the fixed part, to which the characters are added.
    EXPECT_EQ(source->WriteToPtr(raw), copy->GetSpace() + source->GetLength() * source->GetCharSize() + (char*)raw);
    EXPECT_EQ(copy->LoadFromPtr(raw), source->GetSpace() + (char*)raw);
    EXPECT_EQ(copy->ToUTF8(), "ménage");
    EXPECT_EQ(static_cast<VString&>(*source->Clone()).ToUTF8(), "ménage");
}

TEST(String, FixedCapacityCutsWhatIsAppendedAndRefusesReplacing) {
    const std::string many(300, 'x');
    EXPECT_EQ(VStr<255>(many.c_str()).GetLength(), 255);
    // A count byte and 255 characters fill 0 to 255, so the closing zero is at 256.
    EXPECT_EQ(VMacStr<255>(many.c_str()).GetPString()[256], 0);
    EXPECT_EQ(VStr<4>("capital").ToUTF8(), "capi");

    VStr<10> text("abcdefghij");
    // One character for five would need 14 places of 10, so nothing is replaced; a single
    // character is not inserted into a full string either.
    text.Replace(VStr<8>("12345"), 1, 1);
    text.InsertUniChar(u'x', 1);
    EXPECT_EQ(text.ToUTF8(), "abcdefghij");
    // Insert behaves differently: it pushes the tail out and cuts the new text to what fits, here
    // "12" in place of "ij".
    text.Insert(VStr<8>("123"), 9);
    EXPECT_EQ(text.ToUTF8(), "abcdefgh12");
    text.Insert(VStr<10>("0123456789"), 3);
    EXPECT_EQ(text.ToUTF8(), "ab01234567");

    VText held(u"held");
    // While this object holds the characters, edits are refused, since they could move or change
    // the memory it points to.
    const StStringChars chars(held);
    held.AppendUniChar(u'x');
    held.Remove(1, 2);
    EXPECT_EQ(held.ToUTF8(), "held");
}

TEST(String, BytesAreReadInTheKindTheyAreSaidToBe) {
    // A wide string has no bytes of its own to speak of here, so kOwnChars is read as Mac. Bytes
    // that are not valid UTF-8 are taken as ANSI: 0xA5 alone becomes "¥".
    const struct {
        int32_t code, kind;
        const char *bytes, *expected;
    } cases[] = {{2, kMacChars, "\xA5", "•"}, {2, kAnsiChars, "\xA5", "¥"}, {2, kOwnChars, "\xA5", "•"},
                 {4, kOwnChars, "\xA5", "•"}, {4, kAnsiChars, "\xA5", "¥"}, {4, kUTF8Chars, "\xA5", "¥"},
                 {6, kOwnChars, "\x80", "€"}, {6, kMacChars, "\x80", "Ä"},  {6, kUTF8Chars, "\x80", "€"}};
    for (const auto& each : cases) {
        const std::unique_ptr<VString> text = CreateString(each.code);
        text->AppendCString(each.bytes, each.kind);
        // A single character must be decoded like a string, so each expected sign appears twice.
        text->AppendChar(uint8_t(*each.bytes), each.kind);
        EXPECT_EQ(text->ToUTF8(), std::string(each.expected) + each.expected) << &each - cases;
    }
    VText text(u"old");
    // Three bytes make no whole number of 16-bit characters, and the text stays as it was.
    text.FromBytes("new", 0, 3, kUniChars);
    text.FromBytes("new", 0, 3, kOwnChars);
    text.FromBytes("\xF5\x90\x90\x90", 0, 4, kUTF8Chars); // beyond Unicode
    EXPECT_EQ(text.ToUTF8(), "old");
    text.FromBytes("..\xC3\xA9", 2, 2, kUTF8Chars);
    EXPECT_EQ(text.GetUniCharAt(1), u'é');
    // The letter and its combining accent are joined into a single é.
    text.FromCFString(u"e\u0301");
    EXPECT_EQ(text.GetLength(), 1);

    const std::string longText(2000, '\x8E');
    text.FromCString(longText.c_str(), kMacChars);
    EXPECT_EQ(VAnsiText(text).GetLength(), 2000);
    EXPECT_EQ(VAnsiText(text).GetUniCharAt(2000), u'é');
}

TEST(String, CopyingOutStaysInItsBuffer) {
    const std::u16string many(300, u'x');
    // Room for the count, 255 characters and a zero.
    uint8_t counted[257];
    VMacText(many).ToPString(counted, 255, kMacChars);
    EXPECT_EQ(counted[0], 255);
    // The wide text has to be converted and gets one character less than the Mac text under the
    // same limit.
    VText(many).ToPString(counted, 255, kMacChars);
    EXPECT_EQ(counted[0], 254);
    VMacText(many).ToPString(counted, 1000, kMacChars);
    EXPECT_EQ(counted[0], 255);

    const VText accents(u"éàü");
    char bytes[8] = "1234567";
    accents.ToCString(bytes, 3, kMacChars);
    EXPECT_STREQ(bytes, "\x8E\x88");
    // With no room at all, not even a terminator is written, so the earlier bytes remain.
    accents.ToCString(bytes, 0, kMacChars);
    EXPECT_STREQ(bytes, "\x8E\x88");
    // Each accent takes two bytes in UTF-8; the third would need bytes 5 and 6, so it is left out
    // whole.
    EXPECT_EQ(VMacText(accents).ToBytes(bytes, 5, kUTF8Chars), 4); // no half characters
    UniChar units[5] = {9, 9, 9, 9, 9};
    // The count and two characters are written and no zero: the fourth unit is still 9, which is
    // the tab in the expected text.
    accents.ToUniPString(units, 2);
    EXPECT_EQ(std::u16string_view(units, 4), u"\2éà\t");
    // Here the limit of 3 includes the zero, leaving two characters and again an untouched fourth
    // unit.
    VMacText(accents).ToUniChars(units, 3);
    EXPECT_EQ(std::u16string_view(units, 4), std::u16string_view(u"éà\0\t", 4));

    const VBlockID block = accents.ToNewBlock(kAnsiChars, true);
    // Three ANSI bytes and the terminator; below, the same three characters in their own 16-bit
    // form without one take 6.
    EXPECT_EQ(gMemory->GetHandleSize(block), 4u);
    EXPECT_EQ(std::memcmp(VBlockLock(block).Data(), "\xE9\xE0\xFC", 4), 0);
    accents.ToBlock(block, kOwnChars, false);
    EXPECT_EQ(gMemory->GetHandleSize(block), 6u);
    gMemory->DisposeHandle(block);

    char text[4];
    PStringToCString(reinterpret_cast<const uint8_t*>("\5abcde"), text, 4);
    EXPECT_STREQ(text, "abc");
    CStringToPString(std::string(300, 'x').c_str(), counted, 257);
    EXPECT_EQ(counted[0], 255);
}

// What a stream of these bytes gives, and what is left behind it.
TEST(String, DamagedAndOversizedStreamsAreSurvived) {
    using namespace std::string_literals;
    // 0x12C = 300 wide characters and a terminator are 301 * 2 = 602 bytes.
    const std::string words(602, 'x');
    // A length of 0 or below ends the value at once, without an encoding behind it. A text too
    // long for its class is refused and the old one kept, but its bytes are still passed over, so
    // the next value reads as 7. When the length claims more than there is, a class that can grow
    // keeps what arrived and reports the end of the stream.
    const struct {
        int32_t code;
        std::string data;
        VResult result;
        const char* text;
        int32_t next;
    } cases[] = {
        {1, "\0\0\0\0\0\0\0\7"s, VString::kEmptyText, "", 7},
        {2, "\xFF\xFF\xFF\xFF\0\0\0\7"s, VString::kEmptyText, "", 7},
        {1, "\0\0\1\x2C\0\0\0\2"s + words + "\0\0\0\7"s, VE_NO_MEMORY, "old", 7},
        {3, "\0\0\1\x2C\0\0\0\2"s + words + "\0\0\0\7"s, VE_NO_MEMORY, "old", 7},
        {2, "\0\0\0\2\0\0\0\2\0a\0b\0!\0\0\0\7"s, VE_OK, "ab", 7}, // its end is no 0
        {2, "\x7F\xFF\xFF\xFF\0\0\0\2\0a\0b"s, VE_STREAM_EOF, "ab", 0},
        {4, "\x7F\xFF\xFF\xFF\0\0\0\2\0a\0b"s, VE_STREAM_EOF, "ab", 0},
        {2, "\x7F\xFF\xFF\xFF\0\0\0\0ab"s, VE_STREAM_EOF, "ab", 0},
        {1, "\x7F\xFF\xFF\xFF\0\0\0\2"s + words, VE_NO_MEMORY, "old", 0},
        {2, "\0\0"s, VE_STREAM_EOF, "old", 0},
    };
    for (const auto& each : cases) {
        VPtrStream stream(each.data.data(), uint32_t(each.data.size()));
        stream.DoOpenReading();
        const std::unique_ptr<VString> text = CreateString(each.code);
        // The old text shows whether a failed read left the string alone.
        text->FromMacCString("old");
        EXPECT_EQ(text->ReadFromStream(stream), each.result) << &each - cases;
        EXPECT_EQ(text->ToUTF8(), each.text) << &each - cases;
        EXPECT_EQ(stream.GetLong(), each.next) << &each - cases;
    }
}

TEST(String, NullIsNoEmptyText) {
    VText text(u"kept"), null;
    null.SetNull(true);
    EXPECT_EQ(null.CompareText(VStr<4>()), -1);
    EXPECT_EQ(text.CompareText(null), 1);
    // Null is passed on without the text: "kept" stays underneath. Assigning characters does not
    // end the null state, while FromValue with a value that is not null does.
    text.FromString(null);
    EXPECT_TRUE(text.IsNull());
    EXPECT_TRUE(text.Clone()->IsNull());
    EXPECT_EQ(text.ToUTF8(), "kept");
    text.FromMacCString("still null");
    EXPECT_TRUE(text.IsNull());
    text.FromValue(VLong(12));
    EXPECT_FALSE(text.IsNull());
    EXPECT_EQ(text.CompareTo(VLong(12)), 0);
}

TEST(String, Compares) {
    EXPECT_EQ(VStr<8>("Word").CompareText(VMacStr<8>("wORD")), 0);
    EXPECT_EQ(VStr<8>("Word").CompareText(VMacStr<8>("word"), 1), -1);
    // A trailing @ matches any ending here; with the option off it is an ordinary character, which
    // sorts before the "t" it meets.
    EXPECT_EQ(VStr<8>("writer").CompareText(VStr<8>("wri@")), 0);
    EXPECT_EQ(VStr<8>("writer").CompareTextOptionOff(VStr<8>("wri@")), 1);
    EXPECT_EQ(VStr<8>("writer").CompareToCString("WRITER", kOwnChars), 0);
    EXPECT_EQ(VAnsiText(u"é").CompareToPString(reinterpret_cast<const uint8_t*>("\1\xE9"), kOwnChars, 1), 0);
    VAnsiText text(u"Où est-il ?");
    text.ToUpperCase();
    EXPECT_EQ(text.ToUTF8(), "OÙ EST-IL ?");
    text.ToLowerCase();
    EXPECT_EQ(text.ToUTF8(), "où est-il ?");
}

TEST(EarlyString, WorksBeforeTheLibraryHasStarted) {
    // From here to the end, use EXPECT and never ASSERT: leaving early would keep these pointers
    // null for the tests that follow.
    const auto intl = std::exchange(gIntl, nullptr);
    const auto host = std::exchange(gHostFormats, nullptr);
    const auto system = std::exchange(gSystem, nullptr);
    VMacStr<31> text("Caf\x8E 12.5");
    EXPECT_EQ(text.ToUTF8(), "Café 12.5");
    EXPECT_EQ(text.GetReal(), 12.5);
    EXPECT_EQ(text.Find(VStr<8>("CAF")), 1);
    EXPECT_EQ(text.CompareToCString("caf\x8E 12.5", kMacChars), 0);
    // Writing a date needs the host's formats, so the text ends up empty, whereas numbers, case
    // and plain times such as 1:30 still work.
    text.FromDate({1, 2, 2003});
    EXPECT_TRUE(text.IsEmpty());
    text.FromBoolean(true);
    EXPECT_TRUE(text.GetBoolean());
    text.ToUpperCase();
    EXPECT_EQ(text.ToUTF8(), "TRUE");
    EXPECT_EQ(VText(u"1:30").GetHour(), 5400);
    gIntl = intl;
    gHostFormats = host;
    gSystem = system;
}
