/*
 * Checks the stored form of properties, property states, tabs and style sheets. The helpers turn
 * hex digits into bytes and run a part's Write or Read on a stream in memory. The tests compare
 * bytes with values in both directions, then change or cut the bytes to see what is accepted and
 * what is left in the part after a refusal.
 */
#include "text/xVergoChunks.h"
#include "text/xVergoStyleSheet.h"

#include <gtest/gtest.h>

using namespace oldpack;

static std::vector<uint8_t> StoredBytes(std::string_view inHex) {
    std::vector<uint8_t> bytes;
    // At a space the step back by one turns the step of two into one, so pairs may be grouped
    // freely, but a space must not split a pair.
    for (size_t i = 0; i < inHex.size(); i += 2)
        if (inHex[i] == ' ')
            i--;
        else
            bytes.push_back(uint8_t(std::stoi(std::string(inHex.substr(i, 2)), nullptr, 16)));
    return bytes;
}

template <typename Part>
static std::vector<uint8_t> Store(const Part& inPart) {
    return WriteToMemory([&](VStream& stream) { inPart.Write(stream); });
}

template <typename Part>
static bool Load(std::span<const uint8_t> inBytes, Part& outPart) {
    return ReadFromMemory(inBytes, [&](VStream& stream) { return outPart.Read(stream); });
}

TEST(StoredProperties, HaveLengthsInTwentiethsOfAPoint) {
    xVergoProperties properties;
    properties.SetProperty(PROP_LEFT_INDENT, 33);
    properties.SetProperty(PROP_BACK_COLOR, -1);
    std::vector<uint8_t> bytes = Store(properties);
    const int32_t paragraph = 8 + 1 + kCharacterProperties * 4 + 1,
                  indent = paragraph + (PROP_LEFT_INDENT - kFirstParagraphProperty) * 4;
    ASSERT_EQ(bytes.size(), size_t(paragraph + (kEndOfParagraphProperties - kFirstParagraphProperty) * 4));
    // 33 points are 33 * 20 = 660 twentieths, which is 0x0294.
    EXPECT_EQ(std::vector(bytes.begin() + indent, bytes.begin() + indent + 4), StoredBytes("00 00 02 94"));

    // Now 671 twentieths, or 33.55 points. It still reads as 33, so the fraction is dropped;
    // rounding would give 34. The bold set below must be overwritten by what is read.
    bytes[size_t(indent) + 3] += 11;
    xVergoProperties read;
    read.SetProperty(PROP_BOLD, 1);
    ASSERT_TRUE(Load(bytes, read));
    EXPECT_EQ(read, properties);

    // Changes the last of the eight bytes at the start, after which the data is refused. The
    // properties read before must not remain: they return to their defaults.
    bytes[7]++;
    EXPECT_FALSE(Load(bytes, read));
    EXPECT_EQ(read, xVergoProperties());
}

TEST(StoredStates, LeaveWhatTheyDoNotKnow) {
    // The head announces 0x46 = 70 states, more than are known here.
    std::vector<uint8_t> bytes = StoredBytes("77535454 30313031 00000046");
    bytes.resize(12 + 70, 1);
    xVergoPropertiesStates states;
    // The position 77 is 12 bytes of head and 65 states, so the remaining 5 bytes are left unread.
    EXPECT_TRUE(ReadFromMemory(bytes, [&](VStream& stream) { return states.Read(stream) && stream.DoGetPos() == 77; }));
    EXPECT_EQ(states, xVergoPropertiesStates(true));
}

TEST(StoredTabs, AreReadInAllVersionsAndBothOrders) {
    // Positions are in twentieths in version 0102 (0x0294 is 33) but in whole points and two bytes
    // in 0101 (0x0021 is 33). In the reversed order the leader and kind, 2E03, keep their places,
    // being single bytes. After a refusal no tab remains, even if one had been complete.
    const struct {
        const char* bytes;
        bool read;
    } cases[] = {
        {"77544142 30313032 00000002 00000294 2E03 00000014 0001", true},
        {"42415477 32303130 02000000 94020000 2E03 14000000 0001", true},
        {"77544142 30313031 00000002 0021 2E03 0001 0001", true},
        {"77544142 30313033 00000000", false},          // a later version
        {"77544142 30313032 FFFFFFFF", false},          // no count
        {"77544142 30313032 00000002 00000294", false}, // cut
    };
    for (const auto& [bytes, read] : cases) {
        xVergoTabs tabs;
        EXPECT_EQ(Load(StoredBytes(bytes), tabs), read) << bytes;
        ASSERT_EQ(tabs.GetCount(), read ? 2 : 0) << bytes;
        if (!read) continue;
        EXPECT_EQ(tabs.GetTab(0), (xVergoTab{1, 0, xVergoTab::kLeft})) << bytes;
        EXPECT_EQ(tabs.GetTab(1), (xVergoTab{33, '.', xVergoTab::kRight})) << bytes;
        // Whichever form was read, the tabs are written as version 0102 with the high byte first,
        // sorted by position.
        EXPECT_EQ(Store(tabs), StoredBytes("77544142 30313032 00000002 00000014 0001 00000294 2E03")) << bytes;
    }
}

TEST(StoredStyleSheet, ReadsBackWholeOrStopsWhereItIsDamaged) {
    xVergoStyleSheet styleSheet;
    styleSheet.isParagraph = false;
    styleSheet.shortcut = 'b';
    styleSheet.format.properties.SetProperty(PROP_BOLD, 1);
    styleSheet.states[PROP_BOLD] = true;
    styleSheet.format.tabs.AddTab({.position = 72});
    styleSheet.fontName.FromCString("Courier", kMacChars);
    styleSheet.name = VStr<255>(u"見出し");

    std::vector<uint8_t> bytes = Store(styleSheet);
    xVergoStyleSheet read;
    ASSERT_TRUE(Load(bytes, read));
    EXPECT_EQ(read.format, styleSheet.format);
    EXPECT_EQ(read.states, styleSheet.states);
    EXPECT_EQ(read.shortcut, 'b');
    EXPECT_EQ(read.fontName.ToUTF8(), "Courier");
    EXPECT_EQ(read.name.ToUTF8(), "見出し");
    EXPECT_TRUE(read.Gives(PROP_BOLD));

    const size_t withoutName = bytes.size() - 16; // as older programs write it
    // Any cut must make reading fail, save for the one that removes the name as a whole: that is a
    // valid older form.
    for (size_t size = 0; size < bytes.size(); size++)
        EXPECT_EQ(Load(std::span(bytes).first(size), read), size == withoutName) << size;
    // Lowers the last byte of the count of states. Init clears the font name of the earlier read
    // first, so the empty name shows that reading stopped before it.
    bytes[12 + 146 + 11] = 60; // fewer states than there are
    read.Init();
    EXPECT_FALSE(Load(bytes, read));
    EXPECT_TRUE(read.fontName.IsEmpty());
}
