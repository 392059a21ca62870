/*
 * Checks that texts survive being encoded and decoded, with bytes packed independently by a Python
 * script as the reference. Further tests feed the decoder values it must drop or move, bytes of
 * older versions, and damaged bytes; a text that was decoded once must need no repair when it is
 * encoded and decoded again. The last test recomputes the objects of a text and looks at what they
 * show. Decoded pictures are compared without their IDs.
 */
#include "support/RunCommand.h"
#include "text/xVergoFormat.h"
#include "text/xVergoObjects.h"
#include "text/xVergoTextCodec.h"
#include "text/xVergoTextCursor.h"
#include "text/xVergoTextOwner.h"

#include <gtest/gtest.h>

#include <random>

using Bytes = std::vector<uint8_t>;

// Takes two digits for each byte. An odd digit at the end is dropped, so "0A1" gives the single
// byte 0A.
static Bytes FromHex(std::string_view inHex) {
    Bytes bytes;
    for (size_t i = 0; i + 1 < inHex.size(); i += 2)
        bytes.push_back(uint8_t(std::stoi(std::string(inHex.substr(i, 2)), nullptr, 16)));
    return bytes;
}

// Style sheets 1, 3 and 4 exist and 2 is missing. The style sheet cases of MendsDocuments depend
// on this gap.
static const xVergoTextLimits kLimits{2, {1, 3, 4}};

// Reads in the big byte order, because that is the one the encoders write.
static xVergoDecodedText Decode(std::span<const uint8_t> inBytes, int32_t inVersion = kTextVersion) {
    return DecodeDocumentText(inBytes, xVergoByteOrder::kBig, inVersion, kLimits);
}

static const uint8_t kPictureData[] = {1, 2, 3, 4};

// One of everything.
static std::u16string CodecSample() {
    std::u16string text;
    // Documents store this indent in twentieths, so 36 is packed as 720, while the position 72 of
    // the tab that follows stays 72.
    AppendProperty(text, PROP_LEFT_INDENT, 36);
    AppendProperty(text, PROP_TAB, xVergoTab{72, '.', xVergoTab::kRight}.ToValue());
    AppendProperty(text, PROP_BOLD, 1);
    text += u"caf\u00E9 \u4E2D\r";
    AppendTab(text);
    AppendSoftHyphen(text);
    AppendBreak(text, kPageBreakObject);
    xVergoPictureObject{.width = 10, .height = 20, .naturalWidth = 30, .naturalHeight = 40, .data = kPictureData}
        .AppendTo(text);
    // The reference holds its number in the big order in memory, whichever order the document has:
    // these four bytes are 80000003 in hex, and the two of the date are 5. The three of the
    // expression are no number and keep their order in both.
    xVergoComputedObject{
        .tag = kPageNumberObject, .reference = {0x80, 0, 0, 3}, .value = std::u16string(15, u'x'), .label = u"#"}
        .AppendTo(text);
    xVergoComputedObject{.tag = kDateObject, .reference = {0, 5}, .value = u"now", .label = u"date", .showsLabel = true}
        .AppendTo(text);
    xVergoComputedObject{.tag = kExpressionObject, .reference = {7, 8, 9}}.AppendTo(text);
    return text;
}

// The same as Python packs it.
constexpr char kPacked[] = R"(
from struct import pack
import sys
for e in '><':
    def text(s): return s.encode('utf-16-be' if e == '>' else 'utf-16-le')
    def block(tag, hidden, shown=b''): return pack(e + 'HHII', 0, tag, len(hidden + shown), len(hidden)) + hidden + shown
    data = pack(e + 'HHI', 0, 35, 720) + pack(e + 'HHhBB', 0, 64, 72, 46, 3) + pack(e + 'HHI', 0, 0, 1)
    data += text('caf\u00e9 \u4e2d\r') + block(16000, bytes(18)) + block(24002, text('\u00ad')) + block(24004, b'', text('\r'))
    data += block(16001, pack(e + '4iBBhI', 200, 400, 600, 800, 1, 0, 5, 0) + bytes([1, 2, 3, 4]))
    data += block(24000, pack(e + '3IBBI', 4, 30, 2, 0, 0, 0x80000003) + text('#' + 'x' * 15))
    data += block(24005, pack(e + '3IBBH', 2, 6, 8, 1, 0, 5) + text('now'), text('date'))
    data += block(24001, pack(e + '3IBB', 3, 0, 0, 0, 0) + bytes([7, 8, 9]))
    print(data.hex())
)";

// Sets the ID of every picture to 0, so that texts can be compared whatever IDs decoding gives.
// Pictures are read and appended anew; everything else is copied unit for unit from the range the
// cursor stands on.
static std::u16string WithoutPictureIDs(std::u16string inText) {
    std::u16string text;
    for (xVergoTextCursor cursor(inText); cursor.Next();) {
        auto picture = cursor.IsObject() ? xVergoPictureObject::Read(cursor.GetObject()) : std::nullopt;
        if (picture) {
            picture->id = 0;
            picture->AppendTo(text);
        } else {
            text.append(inText, size_t(cursor.GetPosition()), size_t(cursor.GetEnd() - cursor.GetPosition()));
        }
    }
    return text;
}

TEST(Codec, ReadsAndWritesWhatPythonPacks) {
    std::istringstream packed = RunPython(kPacked);
    std::string big, little;
    // The script prints one line for each byte order, the big one first.
    packed >> big >> little;
    // Encoding is compared in the big order only, as it takes no order to write in. Reading is
    // tried with both.
    EXPECT_EQ(EncodeDocumentText(CodecSample()), FromHex(big));
    for (const auto& [hex, order] : {std::pair(big, xVergoByteOrder::kBig), {little, xVergoByteOrder::kLittle}}) {
        const xVergoDecodedText read = DecodeDocumentText(FromHex(hex), order, kTextVersion, kLimits);
        EXPECT_FALSE(read.repaired);
        EXPECT_EQ(WithoutPictureIDs(read.text), CodecSample()) << hex;
    }
    const auto exchanged = DecodeExchangeText(EncodeExchangeText(CodecSample()), xVergoByteOrder::kBig);
    ASSERT_TRUE(exchanged);
    EXPECT_EQ(WithoutPictureIDs(*exchanged), CodecSample());
}

TEST(Codec, KeepsTheSizeOfAnExpressionsPicture) {
    const xVergoPictureObject asItIs{
        .width = 10, .height = 20, .naturalWidth = 10, .naturalHeight = 20, .data = kPictureData};
    xVergoPictureObject kept = asItIs, given = asItIs, resized = asItIs;
    kept.keep = given.isGiven = true;
    resized.naturalHeight = 40;
    // A picture in its natural size, with neither flag set, is left out of the expression's value,
    // which comes back empty. With keep or isGiven set, or with a natural height of 40 against a
    // height of 20, it must stay, as the value is where its size is kept.
    for (const auto& [picture, isSized] : {std::pair(asItIs, false), {kept, true}, {given, true}, {resized, true}}) {
        std::u16string value, text;
        picture.AppendTo(value);
        xVergoComputedObject{.tag = kExpressionObject, .reference = {1}, .value = value, .showsLabel = true}.AppendTo(
            text);
        const xVergoDecodedText read = Decode(EncodeDocumentText(text));
        xVergoTextCursor cursor(read.text);
        ASSERT_TRUE(cursor.Next());
        const auto object = xVergoComputedObject::Read(cursor.GetObject());
        ASSERT_TRUE(object);
        EXPECT_TRUE(object->showsLabel);
        // The value is itself a text, so a second cursor looks for the picture in it. Next()
        // returns false when the value is empty.
        xVergoTextCursor frame(object->value);
        EXPECT_EQ(frame.Next(), isSized);
        if (!isSized) continue;
        EXPECT_EQ(xVergoPictureObject::Read(frame.GetObject())->height, 20);
    }
}

// Texts with P(id, value) for a property.
static std::u16string Text(std::initializer_list<std::pair<int32_t, int32_t>> inProperties,
                           std::u16string_view inText) {
    std::u16string text;
    for (const auto& [id, value] : inProperties) AppendProperty(text, id, value);
    return text += inText;
}

TEST(Codec, PicturesHaveAPossibleSize) {
    std::u16string text;
    xVergoPictureObject{.width = -3000, .height = 2000000, .naturalWidth = 60, .naturalHeight = 70000}.AppendTo(text);
    // The negative width gives way to the natural width of 60. Neither of the two heights fits,
    // and 32767, the largest signed 16-bit number, comes out.
    const xVergoDecodedText decoded = Decode(EncodeDocumentText(text));
    EXPECT_TRUE(decoded.repaired);
    xVergoTextCursor cursor(decoded.text);
    ASSERT_TRUE(cursor.Next());
    const auto picture = xVergoPictureObject::Read(cursor.GetObject());
    EXPECT_EQ(picture->width, 60);
    EXPECT_EQ(picture->height, 32767);
}

TEST(Codec, MendsDocuments) {
    // A tab of kind 1 sets a tab at 72, and one of kind 0 removes the tab at that position.
    const int32_t tab = xVergoTab{72, 0, 1}.ToValue(), removal = xVergoTab{72, 0, 0}.ToValue();
    // Decoding divides the indents by 20 and cuts toward zero, so 671 becomes 33 and -39 becomes
    // -1. Dropping a bad value, such as a size of 0 or a line spacing of 101, counts as a repair.
    // Leaving out what is already in force, rounding, and moving a property to the start of its
    // paragraph do not count.
    const struct {
        std::u16string stored, read;
        bool repaired;
    } cases[] = {
        {u"a\u0003b", u"a?b", true},
        {Text({{PROP_SIZE, 0}, {PROP_FONT, 3}, {20, 1}, {PROP_BULLET, 5}, {PROP_BOLD, 1}}, u"a"),
         Text({{PROP_BOLD, 1}}, u"a"), true},
        {Text({{PROP_LINE_SPACING, 101}, {PROP_BORDER_SPACING, 5101}, {PROP_STYLE_SHEET, 9}}, u"a"), u"a", true},
        // What is in force already says nothing.
        {Text({{PROP_BOLD, 0}, {PROP_TAB, removal}, {PROP_TAB, tab}, {PROP_TAB, tab}}, u"a"),
         Text({{PROP_TAB, tab}}, u"a"), false},
        // Paragraph properties go to the start of their paragraph.
        {u"a\r" + Text({{PROP_BOLD, 1}, {PROP_ALIGNMENT, 2}}, u"b") + Text({{PROP_TAB, tab}}, u"c\rd"),
         u"a\r" + Text({{PROP_ALIGNMENT, 2}, {PROP_TAB, tab}, {PROP_BOLD, 1}}, u"bc\rd"), false},
        {Text({{PROP_LEFT_INDENT, 671}, {PROP_FIRST_INDENT, -39}, {PROP_HIGHLIGHT, 2}}, u"a"),
         Text({{PROP_LEFT_INDENT, 33}, {PROP_FIRST_INDENT, -1}, {PROP_HIGHLIGHT, 1}}, u"a"), false},
        // Text that was detached from its style sheet has the first one, and a leader may be no character.
        {Text({{PROP_STYLE_SHEET, 3}}, u"a") + Text({{PROP_STYLE_SHEET, 1}}, u"b"),
         Text({{PROP_STYLE_SHEET, 3}}, u"a") + Text({{PROP_STYLE_SHEET, 1}}, u"b"), false},
        {Text({{PROP_TAB, xVergoTab{72, 7, 1}.ToValue()}}, u"a"), Text({{PROP_TAB, tab}}, u"a"), false},
        // Style sheet 2 is gone, and text still has it.
        {Text({{PROP_STYLE_SHEET, 2}}, u"a") + Text({{PROP_STYLE_SHEET, 4}}, u"b"),
         u"a" + Text({{PROP_STYLE_SHEET, 4}}, u"b"), true},
        // There is no style sheet 2: text counts those behind it one too low.
        {Text({{PROP_STYLE_SHEET, 2}}, u"a") + Text({{PROP_STYLE_SHEET, 3}}, u"b") +
             Text({{PROP_STYLE_SHEET, 1}}, u"c"),
         Text({{PROP_STYLE_SHEET, 3}}, u"a") + Text({{PROP_STYLE_SHEET, 4}}, u"b") +
             Text({{PROP_STYLE_SHEET, 1}}, u"c"),
         false},
    };
    for (const auto& [stored, read, repaired] : cases) {
        const xVergoDecodedText decoded = Decode(EncodeExchangeText(stored)); // which takes values as they are
        EXPECT_EQ(decoded.text, read);
        EXPECT_EQ(decoded.repaired, repaired);
    }
}

TEST(Codec, UpgradesOldDocuments) {
    // A block starts with a 16-bit zero, its tag, its whole size and the size of its hidden part,
    // as in the Python script. The tags are in hex here: 5DC4 is 24004 and 3E81 is 16001. The last
    // case holds property 16, which reading drops.
    const struct {
        int32_t version;
        const char* bytes;
        std::u16string read;
    } cases[] = {
        {103,
         "00005DC4"
         "00000004"
         "00000000"
         "000D000D"
         "0061",
         [] {
             // The old break shows two returns (000D000D). It must become the break that
             // AppendBreak makes, which shows one.
             std::u16string text;
             AppendBreak(text, kPageBreakObject);
             return text + u'a';
         }()},
        {104,
         "00003E81"
         "00000018"
         "00000018"
         "000000C8"
         "00000190"
         "00000258"
         "00000320"
         "01FF"
         "FFFFFFFF"
         "0102",
         [] {
             // The old block has 22 bytes before the data of the picture, two fewer than the
             // script packs, so its last two bytes, 1 and 2, are the data. Sizes are in twentieths
             // here too: C8 is 200 and reads as 10.
             std::u16string text;
             xVergoPictureObject{
                 .width = 10, .height = 20, .naturalWidth = 30, .naturalHeight = 40, .data = std::span(kPictureData, 2)}
                 .AppendTo(text);
             return text;
         }()},
        {105,
         "00000010"
         "00000005"
         "0061",
         u"a"},
    };
    for (const auto& [version, bytes, read] : cases)
        EXPECT_EQ(WithoutPictureIDs(Decode(FromHex(bytes), version).text), read) << version;
}

TEST(Codec, SurvivesDamage) {
    const Bytes whole = EncodeExchangeText(CodecSample());
    for (size_t size = 0; size < whole.size(); size++) {
        const Bytes cut(whole.begin(), whole.begin() + ptrdiff_t(size)); // its end is watched
        DecodeExchangeText(cut, xVergoByteOrder::kBig);
        const xVergoDecodedText read = Decode(cut);
        // Whatever Decode made of the cut bytes must be a text that needs no repair once it is
        // written and read again.
        EXPECT_FALSE(Decode(EncodeDocumentText(read.text)).repaired);
    }
    std::mt19937 random(3);
    for (int i = 0; i < 20000; i++) {
        Bytes bytes = whole;
        for (int changes = 0; changes < 3; changes++)
            bytes[random() % bytes.size()] = uint8_t(random() % 2 ? random() % 4 : random());
        DecodeExchangeText(bytes, xVergoByteOrder(random() % 2));
        // Versions from 103 to 110 send the damaged bytes through the upgrades of old documents as
        // well.
        const xVergoDecodedText read = Decode(bytes, 103 + int32_t(random() % 8));
        EXPECT_FALSE(Decode(EncodeDocumentText(read.text)).repaired);
    }
}

// Stands for a field that the host keeps in its own byte order.
struct Field : xVergoExpression {
    std::unique_ptr<oldpack::VValue> GetValue() const override { return std::make_unique<oldpack::VLong>(42); }
    std::u16string GetLabel() const override { return u"field"; }
    std::vector<uint8_t> Save() const override { return {1, 2}; }
};
// Loads a field only when told that the bytes are swapped and when the first one is 2. The {2, 1}
// of the test is what Save writes, reversed; in any other case the result is null.
struct FieldOwner : xVergoTextOwner {
    std::unique_ptr<xVergoExpression> LoadExpression(std::span<const uint8_t> inSaved, bool inSwapped) override {
        return inSwapped && inSaved[0] == 2 ? std::make_unique<Field>() : nullptr;
    }
};

TEST(Codec, ObjectsShowWhatHoldsWhenTheyAreRead) {
    std::u16string text = u"a";
    xVergoComputedObject{.tag = kExpressionObject, .reference = {2, 1}}.AppendTo(text);
    xVergoComputedObject{.tag = kDateObject, .reference = {0, 1}, .value = u"long ago"}.AppendTo(text);
    text += u"b";
    FieldOwner owner;
    // The true says that the references are swapped. Without it FieldOwner would load nothing, and
    // the 42 could not show.
    RecomputeObjects(text, owner, true);
    std::u16string shown;
    for (xVergoTextCursor cursor(text, xVergoTextCursor::kShownText); cursor.Next();)
        if (cursor.IsText()) shown += cursor.GetText();
    oldpack::VDate today;
    oldpack::VText date;
    today.FromToday();
    // The format 1 matches the date's reference {0, 1}. The stored "long ago" must be gone.
    date.AppendDateFormatted(today.GetDate(), 1);
    EXPECT_EQ(shown, u"a42" + date.CreateCFString() + u"b");
    xVergoTextCursor cursor(text);
    // Stops at the first object, which is the expression. Its reference was {2, 1} and is now {1,
    // 2}, as Save writes it, so from here on it must not be taken for swapped again.
    while (cursor.Next() && !cursor.IsObject()) {
    }
    EXPECT_EQ(xVergoComputedObject::Read(cursor.GetObject())->reference, Bytes({1, 2}));
}
