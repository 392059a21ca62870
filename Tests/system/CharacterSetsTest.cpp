// Every character set against Python's codecs, and the layouts that tables may have.
#include "Platform/Bytes.h"
#include "host/VEngine.h"
#include "support/Folders.h"
#include "support/RunCommand.h"
#include "system/VIntlMgr.h"

#include <filesystem>
#include <gtest/gtest.h>

using namespace oldpack;

// Relies on set.Decode moving source and dest on at each call. The text starts with one unit a
// byte, enough as long as no code gives more units than it has bytes, and is then cut to what was
// filled.
static std::u16string Decode(const VCharSet& set, std::string_view bytes) {
    std::u16string text(bytes.size(), 0);
    const auto* source = reinterpret_cast<const uint8_t*>(bytes.data());
    const uint8_t* end = source + bytes.size();
    char16_t* dest = text.data();
    while (source < end) set.Decode(source, end, dest);
    text.resize(size_t(dest - text.data()));
    return text;
}

// Makes room for two bytes a character and cuts off what is left. For "aЖ" in a two-byte set that
// is 4 bytes, of which 3 are used and 1 goes. A character that the set lacks must count as a
// success too: the tests below expect a question mark for it.
static std::string Encode(const VCharSet& set, std::u16string_view text) {
    std::string bytes(2 * text.size(), 0);
    auto* dest = reinterpret_cast<uint8_t*>(bytes.data());
    const uint8_t* end = dest + bytes.size();
    for (char16_t character : text) EXPECT_TRUE(set.Encode(character, dest, end));
    bytes.resize(bytes.size() - size_t(end - dest));
    return bytes;
}

// Lines of a codec, a code and its character.
static constexpr const char* kCodecs = R"(
for codec in ('mac_roman cp1252 mac_arabic cp1256 cp1255 mac_greek cp1253 mac_cyrillic cp1251 mac_latin2 cp1250 '
              'mac_croatian mac_iceland mac_romanian cp874 cp1258 mac_turkish cp1254 cp932 cp936 cp949 cp950').split():
    for a in range(128, 256):
        for code in [bytes([a])] + [bytes([a, b]) for b in range(0x40, 256) if codec[2:3] == '9']:
            try: text = code.decode(codec)
            except UnicodeError: continue
            if len(text) == 1: print(codec, int.from_bytes(code, 'big'), ord(text))
)";

// Private use and control codes: where one side has them, the other may have nothing, or something else.
static bool IsUnsettled(std::u16string_view text) {
    // A text of two characters doesn't count as unsettled, so a code that wrongly falls apart into
    // two still fails the comparison.
    return text.size() == 1 && ((text[0] >= 0x80 && text[0] < 0xA0) || (text[0] >= 0xE000 && text[0] < 0xF900));
}

TEST(CharacterSets, AgreeWithPython) {
    struct Codec {
        int encoding;
        // Points to the method that picks the set, Mac or Win, so that one loop can check both
        // kinds.
        const VCharSet& (VIntlConverterData::*set)() const;
        int count = 0;
    };
    constexpr auto mac = &VIntlConverterData::Mac, windows = &VIntlConverterData::Win;
    std::map<std::string, Codec> codecs = {
        {"mac_roman", {0, mac}},    {"cp1252", {0, windows}},    {"cp932", {1, windows}},  {"cp950", {2, windows}},
        {"cp936", {3, windows}},    {"cp949", {4, windows}},     {"mac_arabic", {5, mac}}, {"cp1256", {5, windows}},
        {"cp1255", {6, windows}},   {"mac_greek", {7, mac}},     {"cp1253", {7, windows}}, {"mac_cyrillic", {8, mac}},
        {"cp1251", {8, windows}},   {"mac_latin2", {9, mac}},    {"cp1250", {9, windows}}, {"mac_croatian", {10, mac}},
        {"mac_iceland", {11, mac}}, {"mac_romanian", {13, mac}}, {"cp874", {14, windows}}, {"cp1258", {15, windows}},
        {"mac_turkish", {16, mac}}, {"cp1254", {16, windows}},
    };
    // The program tries pairs of bytes just for names with a 9 in third place, which are cp932,
    // cp936, cp949 and cp950. A pair comes as one number with the lead byte on top.
    std::istringstream answers = RunPython(kCodecs);
    std::string name;
    for (int code, character; answers >> name >> code >> character;) {
        // A name that the map lacks throws here, so the list in the program and this one must
        // agree.
        Codec& codec = codecs.at(name);
        codec.count++;
        const VCharSet& set = ((*gIntlRoot->GetConverterData(codec.encoding)).*codec.set)();
        // 0x8ABF becomes the bytes 8A and BF, while 0xE9 stays one byte.
        const std::string bytes = code > 0xFF ? std::string{char(code >> 8), char(code)} : std::string{char(code)};
        const std::u16string text(1, char16_t(character)), decoded = Decode(set, bytes);
        if (IsUnsettled(text) || IsUnsettled(decoded)) continue;
        ASSERT_EQ(decoded, text) << name << ' ' << std::hex << code;
        // Compares characters and not bytes after the way back, since some sets have two codes for
        // one character, and Encode can give just one of them.
        ASSERT_EQ(Decode(set, Encode(set, text)), text) << name << ' ' << std::hex << code;
    }
    // Without this the test would pass if Python didn't run or lacked a codec, as the loop would
    // have nothing to compare. Unsettled codes are in the count, too.
    for (const auto& [codec, expected] : codecs) EXPECT_GT(expected.count, 90) << codec;
}

TEST(CharacterSets, CarryTheTextsOfTheirLanguages) {
    struct Case {
        int encoding;
        std::u16string text;
        std::string mac;
    };
    // The first text is split after 82, or the letter a would be read as a further hexadecimal
    // digit. In the last case the set has no 漢, which turns into a question mark, but it has the
    // sign after it.
    const Case cases[] = {
        {0, u"Ça coûte 5 €",
         "\x82"
         "a co\x9Ete 5 \xDB"},
        {1, u"漢字①™", "\x8A\xBF\x8E\x9A\x85\x40\xFE"},
        {2, u"漢字", "\xBA\x7E\xA6\x72"},
        {3, u"汉字", "\xBA\xBA\xD7\xD6"},
        {4, u"한글", "\xC7\xD1\xB1\xDB"},
        {5, u"سلام", "\xD3\xE4\xC7\xE5"},
        {6, u"שלום 3", "\xF9\xEC\xE5\xED 3"},
        {14, u"ไทย", "\xE4\xB7\xC2"},
        {0, u"漢\x2260", "?\xAD"},
    };
    for (const Case& c : cases) {
        const VRef<VIntlConverterData> data = gIntlRoot->GetConverterData(c.encoding);
        EXPECT_EQ(Encode(data->Mac(), c.text), c.mac) << c.encoding;
        // The question mark can't lead back to the character it replaced, so that case goes one
        // way.
        if (c.mac[0] != '?') EXPECT_EQ(Decode(data->Mac(), c.mac), c.text) << c.encoding;
    }
    // A lead byte that the end or a plain letter cuts off costs itself only.
    EXPECT_EQ(Decode(gIntlRoot->GetConverterData(4)->Mac(), "\xC7\xD1\xC7|a\xC7"), u"한|a");
}

// A conversion file whose sets know one character each, 0xE9 for the letter given.
static std::string ConversionFile(int encoding, bool twoByte, char16_t letter) {
    const size_t code = twoByte ? 0xE9E9 : 0xE9;
    // Both tables begin with 12 bytes. To Unicode, 256 characters of two bytes follow, or, for
    // two-byte sets, 512 bytes and then 65536 characters. From Unicode, there is an entry of one
    // or two bytes for each of 65536 characters.
    std::string toUnicode(twoByte ? 524 + 0x20000 : 12 + 512, 0), fromUnicode(12 + 0x10000 * (twoByte ? 2 : 1), 0);
    toUnicode[9] = fromUnicode[9] = twoByte ? 2 : 1;
    if (twoByte) toUnicode[12 + 0xE9] = 1;
    // With one byte the letter stands at 12 + 2 * 233 = 478. In the other direction Ж, 0x416, has
    // its code at 12 + 1046 = 1058, or at 12 + 2092 = 2104 when entries have two bytes.
    platform::PutU16(&toUnicode[(twoByte ? 524 : 12) + 2 * code], letter);
    if (twoByte)
        platform::PutU16(&fromUnicode[12 + 2 * letter], uint16_t(code));
    else
        fromUnicode[12 + letter] = char(code);
    std::string file(44, 0);
    platform::PutU32(&file[0], "UCVT"_code);
    platform::PutU32(&file[8], uint32_t(encoding));
    // Two pairs of offsets name the same two tables, so the Mac and the Windows set of the file
    // are alike. With one byte the second table starts at 44 + 524 = 568.
    for (size_t where : {12, 20}) platform::PutU32(&file[where], 44);
    for (size_t where : {16, 24}) platform::PutU32(&file[where], uint32_t(44 + toUnicode.size()));
    return file + toUnicode + fromUnicode;
}

// Points into the string, which must therefore last until the call that reads the bytes is over. A
// temporary one does, to the end of its statement.
static VTableBytes Bytes(const std::string& bytes) {
    return {reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()};
}

// The number between 0 and 16 that the map of codecs above leaves out.
constexpr int kUnusedEncoding = 12;

TEST(CharacterSets, ReadConversionFilesOrRefuseThem) {
    for (const bool twoByte : {false, true}) {
        const std::string file = ConversionFile(kUnusedEncoding, twoByte, u'Ж');
        VIntlConverterData data(kUnusedEncoding);
        // Cuts the file to nothing, inside its header, right behind it, inside the tables and one
        // byte before the end. The same object reads the whole file afterwards, so a refusal must
        // not spoil it.
        for (size_t size : {size_t(0), size_t(43), size_t(44), size_t(60), size_t(600), file.size() - 1})
            EXPECT_FALSE(data.ReadFile(Bytes(std::string(file, 0, size)))) << size;
        // A sound file, but for encoding 0 and not for that of the object.
        EXPECT_FALSE(data.ReadFile(Bytes(ConversionFile(0, twoByte, u'Ж'))));
        ASSERT_TRUE(data.ReadFile(Bytes(file)));
        EXPECT_EQ(data.IsTwoByte(), twoByte);
        // The letter a comes through although the tables have no entry for it; Й has none either
        // and becomes a question mark.
        EXPECT_EQ(Encode(data.Mac(), u"aЖЙ"), twoByte ? "a\xE9\xE9?" : "a\xE9?");
        EXPECT_EQ(Decode(data.Win(), twoByte ? "a\xE9\xE9" : "a\xE9"), u"aЖ");
    }
}

TEST(CharacterSets, RefuseDamagedTables) {
    // The lengths are given because a zero byte would otherwise end the text. The fine table has
    // 0x0416, which is Ж, twice, and then its code E9.
    const std::string fine("\0\1\0\1\4\x16\4\x16\xE9\0", 10), characters = std::string("\0\1", 2) + std::string(512, 1);
    EXPECT_TRUE(VCharSet().ReadSearched(Bytes(characters), Bytes(fine)));
    const std::string damaged[] = {
        "",
        std::string("\0\3\0\0", 4),
        fine.substr(0, 9),
        std::string("\0\1\0\1\4\x16\0\0", 8),
        std::string("\0\1\xFF\xFF\0\0\xFF\xFF", 8),
    };
    for (const std::string& table : damaged) EXPECT_FALSE(VCharSet().ReadSearched(Bytes(characters), Bytes(table)));
    EXPECT_FALSE(VCharSet().ReadSearched(Bytes(std::string("\0\2\xFF\xFF\4\x16", 6)), Bytes(fine)));
}

TEST(CharacterSets, ComeFromTheHostThenFromFiles) {
    namespace fs = std::filesystem;
    const fs::path extensions = fs::read_symlink("/proc/self/exe").parent_path().parent_path() / "Qo Extensions";
    fs::create_directories(extensions / "Language Support");
    const auto put = [&](const char* name, char16_t letter) {
        WriteContents(extensions / "Language Support" / name, ConversionFile(kUnusedEncoding, false, letter));
    };
    // Makes a new converter at each call, so that nothing read earlier is still in it.
    const auto letter = [] { return Decode(VIntlConverterData(kUnusedEncoding).Mac(), "\xE9"); };
    // Three files for one encoding. The one with the number in its name wins, though it is written
    // neither first nor last.
    put("any", u'A');
    put("Mac_12", u'B');
    put("mac_", u'C');
    EXPECT_EQ(letter(), u"B");

    // Static, because a lambda that captures nothing can still use them, and one that captures
    // can't become the plain function pointer needed below.
    static int lent = 0, givenBack = 0;
    const QoCallExEntry host = QoCallEx;
    QoCallEx = [](int16_t selector, QoCallExBlock* block) {
        // Lives on after the call, as the tables lent out point into it.
        static const std::string file = ConversionFile(kUnusedEncoding, false, u'H');
        const QoTable in{&file[44], 12 + 512}, out{&file[44 + 12 + 512], 12 + 0x10000};
        // The increment stands last in the condition, so it counts just the requests for this
        // encoding.
        if (selector == kQoGetConverterTables && block->param1 == kUnusedEncoding && ++lent)
            *static_cast<QoConverterTables*>(block->pointer) = {true, in, out, out, in};
        if (selector == kQoReleaseConverterTables) givenBack++;
        return 0;
    };
    // The files are still there and would say B: the host comes first.
    EXPECT_EQ(letter(), u"H");
    EXPECT_EQ(lent, 1);
    EXPECT_EQ(givenBack, 1);
    QoCallEx = host;
    fs::remove_all(extensions);
}
