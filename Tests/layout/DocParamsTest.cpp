/*
 * Tests how document parameters are read from a "wPRM" chunk, repaired and written back, and the
 * measures computed from them. Python packs the chunk, so the expected layout does not depend on
 * the C++ writer; the tests therefore need a Python they can run. Store puts the bytes into a
 * resource file in memory, and Read fills params from there and notes in repaired whether values
 * had to be replaced. Chunks measure in twips and params in points, 20 twips to the point.
 */
#include "layout/xVergoDocParams.h"

#include "support/RunCommand.h"
#include "system/VMemResFile.h"
#include "text/xVergoChunks.h"

#include <gtest/gtest.h>

using namespace oldpack;

struct DocParams : testing::Test {
    DocParams() : container(std::make_unique<VMemResFile>(block, true)) { params.paperRect = {0, 0, 595, 841}; }
    ~DocParams() override {
        // The container works on the block, so it has to go before the block is disposed of; left
        // to the member destructors, it would go after.
        container = nullptr;
        gMemory->DisposeHandle(block);
    }

    void Store(std::span<const uint8_t> inBytes) {
        // Tests store several chunks in turn under the same ID, so the previous one is taken out
        // first.
        container->RemoveResource("wPRM"_code, 0);
        container->AddResource("wPRM"_code, 0, nullptr, inBytes.data(), uint32_t(inBytes.size()));
    }
    // A chunk as Python packs it.
    void Store(const std::string& inVersion, char inOrder, const std::string& inChanges = "") {
        // inChanges is Python code that runs after the defaults are set and before anything is
        // packed, so it can alter start, later or zoom. Each version appends to the one before: 94
        // bytes for version 0, 130 for 1, then 131, 132 and 140. Naming the byte order makes
        // struct pack without padding.
        Store(GetBytesFromPython(R"(
from struct import pack
o, version = ')" + std::string(1, inOrder) +
                                 "', " + inVersion + R"(
start = dict(width=12000, height=16000, counter=3, first=5, view=0, flags=[1,0,1,0,1,0,1,0,1,0,1,0,1], unit=1,
             language=1031, columns=3, lengths=[200, 100, 400], facing=1, margins=[20 * n for n in range(71, 79)])
later = dict(flags=[0, 1], margins=[20 * n for n in range(81, 87)], colors=[0x112233, 0xFFFFFFFF], split=[0, 1])
zoom = 1.5
)" + inChanges + R"(
s = start
data = pack(o + 'IIiiIih', 0x7750524D, 0x30313030 + version, s['width'], s['height'], s['counter'], s['first'], s['view'])
data += pack(o + '13Biih3iB8i', *s['flags'], s['unit'], s['language'], s['columns'], *s['lengths'], s['facing'], *s['margins'])
if version > 0: data += pack(o + '2B6i2I2B', *later['flags'], *later['margins'], *later['colors'], *later['split'])
if version > 1: data += pack('B', 0)
if version > 2: data += pack('B', 0)
if version > 3: data += pack(o + 'd', zoom)
print(data.hex())
)"));
    }
    bool Read(bool inRestoreZoom = true) { return params.ReadChunk(*container, inRestoreZoom, repaired); }

    // Has to stay above container, whose initialiser uses it; members are initialised in the order
    // of declaration.
    VBlockID block = gMemory->NewHandle();
    std::unique_ptr<VMemResFile> container;
    xVergoDocParams params;
    bool repaired = false;
};

TEST_F(DocParams, AreReadInAllVersionsAndBothByteOrders) {
    const xVergoDocParams before = params;
    for (const char order : {'>', '<'})
        for (const int32_t version : {0, 1, 2, 3, 4}) {
            SCOPED_TRACE(std::string(1, order) + std::to_string(version));
            // Older versions leave some fields untouched, so values from the previous round would
            // otherwise show through.
            params = before;
            Store(std::to_string(version), order);
            ASSERT_TRUE(Read());
            EXPECT_FALSE(repaired);
            EXPECT_EQ(params.paperRect.width, 600);
            EXPECT_EQ(params.language, 1031);
            EXPECT_TRUE(params.widowControl);
            EXPECT_FALSE(params.leftRightDifferent);
            EXPECT_EQ(params.defaultTab, 20);
            EXPECT_EQ(params.footerBottomMargin, 78);
            // Version 0 has no margins for the first page, which then takes the general one, 78.
            // From version 1 on it has its own, 86.
            EXPECT_EQ(params.firstPage.footerBottomMargin, version > 0 ? 86 : 78);
            EXPECT_EQ(params.firstPage.hasFooter, version > 0);
            EXPECT_EQ(params.linkColor1, version > 0 ? 0x112233u : before.linkColor1);
            EXPECT_EQ(params.firstPageRight, version < 2);
            EXPECT_EQ(params.printerMetrics, version < 3);
            EXPECT_EQ(params.zoom, version < 4 ? 1 : 1.5);
        }
}

TEST_F(DocParams, AreWrittenAsTheyWereRead) {
    Store("4", '>');
    ASSERT_TRUE(Read());
    std::vector<uint8_t> original;
    {
        const StResource chunk(*container, "wPRM"_code, 0);
        original.assign(chunk.Bytes().begin(), chunk.Bytes().end());
    }
    ASSERT_TRUE(params.WriteChunk(*container));
    const StResource chunk(*container, "wPRM"_code, 0);
    EXPECT_EQ(original, std::vector<uint8_t>(chunk.Bytes().begin(), chunk.Bytes().end()));
    EXPECT_EQ(original.size(), 140u);
}

TEST_F(DocParams, KeepZoomAndCutTwips) {
    Store("4", '>', "start['margins'][0] = -30");
    ASSERT_TRUE(Read(false));
    EXPECT_EQ(params.zoom, 1);
    // -30 twips are -1.5 points, and the fraction is cut towards zero. The zoom stays 1 although
    // the chunk says 1.5, because Read was told not to restore it.
    EXPECT_EQ(params.leftMargin, -1);
}

TEST_F(DocParams, RepairWhatNoDocumentCanHave) {
    Store("4", '>', R"(
zoom = float('nan')
start.update(width=-20, view=7, unit=3, columns=11, lengths=[200, 0x7FFFFFFF, 0])
)");
    // Impossible values do not make reading fail: each is replaced on its own and good neighbours
    // stay, such as the column spacing of 200 twips, or 10 points.
    ASSERT_TRUE(Read());
    EXPECT_TRUE(repaired);
    const xVergoDocParams usual;
    // The width set by the fixture, which was in params before reading.
    EXPECT_EQ(params.paperRect.width, 595);
    EXPECT_EQ(params.viewMode, usual.viewMode);
    EXPECT_EQ(params.unit, usual.unit);
    EXPECT_EQ(params.columnCount, 1);
    EXPECT_EQ(params.columnSpacing, 10);
    EXPECT_EQ(params.binding, 0);
    EXPECT_EQ(params.defaultTab, usual.defaultTab);
    EXPECT_EQ(params.zoom, 1);
}

TEST_F(DocParams, LeaveRoomForText) {
    // Each change alone leaves no sensible text area on a page of 600 by 800 points. Column
    // spacing of 9000 twips, for example, is 450 points, and three columns have two such gaps, 900
    // in all. The last one, a hugely negative margin, would make the text wider than the paper.
    for (const char* change :
         {"start['margins'][0] = 20000", "start['margins'][1] = 12000", "start['lengths'][1] = 12000",
          "start['margins'][2] = 16000", "later['margins'][1] = 320000", "start['lengths'][0] = 9000",
          "start['margins'][0] = -400000"}) {
        Store("4", '>', change);
        ASSERT_TRUE(Read());
        EXPECT_TRUE(repaired) << change;
        EXPECT_GT(params.GetTextWidth(false), 0) << change;
        EXPECT_LT(params.GetTextWidth(true), params.paperRect.width) << change;
        for (const int32_t page : {0, 1}) EXPECT_GT(params.GetTextHeight(page), 0) << change;
    }
}

TEST_F(DocParams, StayAsTheyWereWhenTheChunkIsNone) {
    const xVergoDocParams before = params;
    EXPECT_FALSE(Read());
    // Version 5 is newer than the reader knows, so the chunk is refused as a whole.
    Store("5", '>');
    EXPECT_FALSE(Read());
    // The start and version 4 are in order, but only 2 of the 132 bytes after them are there.
    // Nothing of such a chunk may reach params.
    const uint8_t cut[] = {'w', 'P', 'R', 'M', '0', '1', '0', '4', 0, 0};
    Store(cut);
    EXPECT_FALSE(Read());
    EXPECT_EQ(params, before);
}

// Stops of half an inch, a centimetre and one and a quarter, in whole points.
TEST_F(DocParams, TabsStandAsFarApartAsTheyShould) {
    // A width of 28 stands for a centimetre, 28.35 points, and each stop is cut from the exact
    // multiple: three make 85.04, so 85 and not 3 * 28 = 84. Likewise 35 stands for 35.43.
    const std::pair<int32_t, std::vector<int32_t>> cases[] = {
        {36, {36, 72, 108, 144, 180}}, {28, {28, 56, 85, 113, 141}}, {35, {35, 70, 106, 141, 177}}};
    for (const int32_t unit : {xVergoDocParams::kCentimetres, xVergoDocParams::kInches, xVergoDocParams::kPoints})
        for (const auto& [width, stops] : cases) {
            params.unit = unit;
            params.defaultTab = width;
            int32_t from = 0;
            for (const int32_t stop : stops) {
                // Starting on a stop must lead to the next one. After 56, the exact second stop at
                // 56.69 still lies ahead, yet the answer has to be 85.
                EXPECT_EQ(params.GetDefaultTabStop(from), stop) << width;
                EXPECT_EQ(params.GetDefaultTabStop(stop - 0.5), stop) << width;
                from = stop;
            }
        }
}

TEST_F(DocParams, FormatMeasuresInTheirUnit) {
    VText format;
    for (const auto& [unit, text] : {std::pair(0, "###0.0 cm"), std::pair(1, "###0.0## in"), std::pair(2, "###0 pt")}) {
        params.unit = unit;
        // The same text object is used for all units, so each call has to replace what the last
        // one left.
        params.GetUnitFormat(format);
        EXPECT_EQ(format.ToUTF8(), text);
    }
}
