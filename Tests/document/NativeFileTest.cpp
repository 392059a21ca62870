/*
 * Saves documents in the native format and opens them again, also after their bytes were turned to
 * the other order, put behind other data or damaged. Fill builds one known document, and
 * ExpectFilled builds a second one with it to compare against, so a change to Fill has to be
 * matched by the fixed values that ExpectFilled checks besides. The damage test needs the offsets
 * that ReadsBackWhole establishes in the saved bytes.
 */
#include "document/xVergoNativeFile.h"

#include "DocumentChecks.h"
#include "Platform/Bytes.h"
#include "support/RunCommand.h"
#include "system/VMemResFile.h"
#include "text/xVergoChunks.h"
#include "text/xVergoResults.h"

#include <gtest/gtest.h>

#include <random>

using namespace oldpack;

using Bytes = std::vector<uint8_t>;

// The update stays open until the function returns, so all these changes belong to it. The last
// selection made in the body is part of what ExpectFilled checks.
static void Fill(xVergoDocument& ioDocument) {
    const xVergoUpdate update(ioDocument);
    xVergoEngine& body = ioDocument.GetEngine();
    body.Insert(u"one\rtwo");
    // Characters 4 to 7 are "two", so the indent and the font concern the second paragraph.
    body.Select(4, 7);
    body.SetProperty(PROP_LEFT_INDENT, 36);
    body.SetProperty(PROP_FONT, ioDocument.GetFonts().GetFontNumber(VStr<31>("Nowhere Sans")));
    // Nothing is selected here, so the size is set at the caret. Both the place and the size have
    // to survive saving.
    body.Select(2, 2);
    body.SetProperty(PROP_SIZE, 30);
    ioDocument.GetArea(kLeftFooter).engine.Insert(u"footer");
    ioDocument.GetInfos().title.FromCString("Title", kMacChars);
    ioDocument.ChangeParams([&](auto& p) { p.defaultTab = 40; });
    // 73 points are 25.75 millimetres; rounding to 26 would bring back 74.
    ioDocument.ChangeParams([&](auto& p) { p.leftMargin = 73; }); // no whole millimetres
}

static void ExpectFilled(xVergoDocument& ioDocument) {
    xVergoDocument filled;
    Fill(filled);
    for (const xVergoAreaNumber area : kAreaOrder)
        EXPECT_EQ(ioDocument.GetArea(area).engine.GetData(), filled.GetArea(area).engine.GetData()) << area;
    EXPECT_EQ(ioDocument.GetEngine().GetSelectionStart(), 2);
    EXPECT_EQ(ioDocument.GetEngine().GetCurrentProperty(PROP_SIZE), 30);
    EXPECT_EQ(ioDocument.GetInfos().title.ToUTF8(), "Title");
    EXPECT_EQ(ioDocument.GetParams().defaultTab, 40);
    EXPECT_EQ(ioDocument.GetParams().leftMargin, 73);
    EXPECT_EQ(ioDocument.GetFonts().CountFonts(), 2);
    EXPECT_EQ(ioDocument.GetLines().GetNbLines(), 2);
    // The chunks that carry text and properties in a file must not stay behind in the container
    // once they are read.
    for (const VCode type : {"wENG"_code, "wPRO"_code}) EXPECT_EQ(ioDocument.GetContainer().CountResources(type), 0);
}

TEST(NativeFile, ReadsBackWhole) {
    xVergoDocument source, target;
    Fill(source);
    const Bytes bytes = SaveNative(source);
    EXPECT_EQ(source.GetContainer().CountResources("wENG"_code), 0);
    EXPECT_EQ(platform::GetU32(&bytes[0]), 0x8F8Eu);
    // The length at 4 runs from offset 12 to the end of the block whose own length n stands at 33.
    // That block begins at 37, so the length is 37 + n - 12 = 25 + n.
    EXPECT_EQ(platform::GetU32(&bytes[4]), 25 + platform::GetU32(&bytes[33]));
    EXPECT_EQ(platform::GetU32(&bytes[8]), platform::GetU32(&bytes[4]));
    EXPECT_EQ(std::string(&bytes[12], &bytes[20]), "wENG0109");

    ASSERT_EQ(OpenNative(target, bytes), kDone);
    ExpectFilled(target);
    // A second round shows that a document which was read can be saved again without loss.
    xVergoDocument again;
    ASSERT_EQ(OpenNative(again, SaveNative(target)), kDone);
    ExpectFilled(again);
}

// Two digits for each byte, with a leading zero where needed, since the readers take the digits in
// pairs. The third place in the buffer is for the terminating zero.
static std::string ToHex(const Bytes& inBytes) {
    std::string hex;
    for (const uint8_t byte : inBytes) {
        char digits[3];
        std::snprintf(digits, sizeof digits, "%02x", byte);
        hex += digits;
    }
    return hex;
}

static Bytes FromHex(const std::string& inHex) {
    Bytes bytes;
    for (size_t i = 0; i < inHex.size(); i += 2) bytes.push_back(uint8_t(std::stoi(inHex.substr(i, 2), nullptr, 16)));
    return bytes;
}

// As a little-endian machine writes it: Python turns the numbers, of which the text has none but units and values.
TEST(NativeFile, IsReadInTheOtherOrder) {
    xVergoDocument source, target;
    Fill(source);
    std::string swapped;
    // Swaps each number by its own width: two of 16 bits, seven of 32 from offset 4, then the
    // length at 33. The byte at 32 and the n bytes from 37 are copied as they are. After them come
    // 16-bit units, where a unit of 0 is followed by a 16-bit and a 32-bit number, eight bytes in
    // all.
    RunPython("from struct import pack, unpack_from\nd = bytes.fromhex('" + ToHex(SaveNative(source)) + R"(')
n, = unpack_from('>I', d, 33)
out = pack('<HH', *unpack_from('>HH', d)) + pack('<7I', *unpack_from('>7I', d, 4)) + d[32:33] + pack('<I', n) + d[37:37 + n]
at = 37 + n
while at < len(d):
    unit, = unpack_from('>H', d, at)
    out += pack('<H', unit)
    at += 2
    if unit == 0:
        out += pack('<HI', *unpack_from('>HI', d, at))
        at += 6
print(out.hex()))") >>
        swapped;
    ASSERT_EQ(OpenNative(target, FromHex(swapped)), kDone);
    ExpectFilled(target);
}

TEST(NativeFile, MayStandBehindOtherData) {
    xVergoDocument source, target;
    Fill(source);
    Bytes bytes(1000, 7);
    // The first word holds 1000, the offset at which the document begins. The six bytes added
    // behind it must not disturb reading.
    platform::PutU16(bytes.data(), 1000);
    const Bytes document = SaveNative(source);
    bytes.insert(bytes.end(), document.begin(), document.end());
    bytes.insert(bytes.end(), 6, 7);
    ASSERT_EQ(OpenNative(target, bytes), kDone);
    ExpectFilled(target);
}

TEST(NativeFile, DamageLeavesADocumentUntouchedOrEmpty) {
    xVergoDocument source, target;
    Fill(source);
    const Bytes whole = SaveNative(source);
    target.GetEngine().Insert(u"stays");
    // Data of another kind is refused before the target is changed, so the five characters of
    // "stays" remain.
    for (const Bytes& other : {Bytes{0, 0}, Bytes(70000, 'a'), Bytes(200000, 0)}) {
        EXPECT_EQ(OpenNative(target, other), kWrongKind);
        EXPECT_EQ(target.GetEngine().GetNbChars(), 5);
    }

    // Numbers are stored with the high byte first. Flipping the top bit at 7 changes the length at
    // 4 by 128, which is tolerated, while at 4 it changes it by 2^31. Offsets 12 and 19 lie in
    // "wENG0109", and 33 is the high byte of the inner length.
    const struct {
        size_t offset;
        int32_t result;
    } cases[] = {{7, kDone},           {4, kDamaged},  {12, kBadTextHeader},
                 {19, kBadTextHeader}, {33, kDamaged}, {40, kRepaired}};
    for (const auto& [offset, result] : cases) {
        Bytes bytes = whole;
        bytes[offset] ^= 0x80;
        EXPECT_EQ(OpenNative(target, bytes), result) << offset;
        // An opened or repaired document has the seven characters of "one\rtwo"; one that failed
        // is left empty.
        EXPECT_EQ(target.GetEngine().GetNbChars(), result == kDone || result == kRepaired ? 7 : 0) << offset;
    }
    const size_t container = 37 + platform::GetU32(&whole[33]);
    for (size_t size = 4; size < container; size += 23)
        EXPECT_GT(OpenNative(target, std::span(whole).first(size)), kDone) << size;
    EXPECT_EQ(OpenNative(target, std::span(whole).first(whole.size() - 1)), kRepaired);

    // A fixed seed gives the same damage on each run. What opening returns doesn't matter here,
    // but the text of each area must stay consistent, also when the target still holds what the
    // round before left.
    std::mt19937 random(4);
    for (int i = 0; i < 500; i++) {
        Bytes bytes = whole;
        for (int changes = 0; changes < 3; changes++) bytes[random() % bytes.size()] = uint8_t(random());
        OpenNative(target, bytes);
        for (const xVergoAreaNumber area : kAreaOrder) EXPECT_TRUE(target.GetArea(area).engine.CheckConsistency());
    }
}
