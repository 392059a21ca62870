/*
 * Tries the shapes that drawing is built on: rectangles, lines, regions, polygons and icons.
 * Rectangles and regions are moved, resized and combined, and then asked for their bounds and for
 * single points. Polygons and icons are also read from bytes laid out by hand, including damaged
 * or shortened ones, which must be refused as a whole.
 */
#include "core/VMemoryStreams.h"
#include "graphics/VIcon.h"
#include "graphics/VPolygon.h"
#include "graphics/VRegion.h"
#include "support/Pixels.h"
#include "system/VMemResFile.h"

#include <gtest/gtest.h>

using namespace oldpack;

TEST(Shapes, KeepTheirBoxes) {
    // The constructor turns negative sizes positive and leaves the corner where it is. The
    // rectangle covers 10 to 14 across and 10 to 16 down, as its right and bottom edges lie
    // outside.
    VRect rect(10, 10, -5, -7);
    EXPECT_EQ(rect, VRect(10, 10, 5, 7));
    EXPECT_TRUE(rect.Contains({14, 16}));
    EXPECT_FALSE(rect.Contains({15, 16}));
    EXPECT_TRUE(rect.Intersects(VRect(15, 0, 5, 50))); // they touch
    rect.Intersect(VRect(15, 0, 5, 50));
    EXPECT_EQ(rect, VRect());
    // Unlike the constructor, SetSize doesn't make a rectangle of 5 by 7 from this.
    rect.SetSize(-5, -7);
    EXPECT_TRUE(rect.IsEmpty());

    VLine line;
    line.SetSize(30, -12);
    EXPECT_EQ(line.height, 12);
    EXPECT_FALSE(line.IsDown());
}

TEST(Regions, MoveAndScaleWithoutLosingTheirOutline) {
    VRegion region = VRect(100000, 100000, 30, 20);
    // Cuts a notch of 15 by 10 out of the top left corner, by which the outline can be followed
    // through all that comes. Local points count from the corner of the bounds, so moving doesn't
    // change them.
    region.Difference(VRect(100000, 100000, 15, 10));
    region.SetPosition(-70000, 5);
    EXPECT_EQ(region.GetBounds(), VRect(-70000, 5, 30, 20));
    EXPECT_TRUE(region.ContainsLocal({15, 0}));
    EXPECT_FALSE(region.ContainsLocal({14, 9}));
    // Twice the size makes the notch 30 by 20: row 19 is still in it, row 20 is below it.
    region.SetSize(60, 40);
    EXPECT_FALSE(region.ContainsLocal({29, 19}));
    EXPECT_TRUE(region.ContainsLocal({29, 20}));
    // Inset scales the outline instead of trimming its edges, so the notch is 15 by 10 again.
    region.Inset(15, 10); // half the size again
    EXPECT_EQ(region.GetBounds(), VRect(-69985, 15, 30, 20));
    EXPECT_FALSE(region.ContainsLocal({14, 9}));
    region.Union(VRect(0, 0, 10, 10));
    region.Intersect(VRect(5, 5, 100, 100));
    EXPECT_EQ(region, VRegion(VRect(5, 5, 5, 5)));
}

struct PolygonTest : testing::Test {
    // Frees the block even if an ASSERT ends the test early. The lock in the test's body is
    // released before this runs.
    ~PolygonTest() override { gMemory->DisposeHandle(block); }
    VBlockID block = 0;
};

TEST_F(PolygonTest, StoresItsPointsAndRefusesOtherData) {
    VPolygon polygon;
    polygon.AddPoint(10, 10);
    polygon.AddPoint(30, 10);
    polygon.AddPoint(20, 40);
    polygon.Close();
    ASSERT_EQ(polygon.SaveToHandle(block), VE_OK);
    // After the name come the number of points in 2 bytes and x and y in 4 bytes each, high byte
    // first. There are 4 points, since Close repeats the first.
    const uint8_t stored[] = {'P', 'O', 'L', 'Y', 0, 4, 0,  0, 0, 10, 0,  0, 0, 10, 0,  0, 0, 30, 0,
                              0,   0,   10,  0,   0, 0, 20, 0, 0, 0,  40, 0, 0, 0,  10, 0, 0, 0,  10};
    const VBlockLock lock(block);
    EXPECT_EQ(std::vector<uint8_t>(lock.Bytes().begin(), lock.Bytes().end()),
              std::vector<uint8_t>(std::begin(stored), std::end(stored)));

    VPolygon read;
    // This point must survive both refused loads.
    read.AddPoint(1, 2);
    uint8_t other[sizeof stored];
    std::copy(std::begin(stored), std::end(stored), other);
    other[0] = 'p';
    EXPECT_EQ(read.LoadFromMemory(other, sizeof other), VE_NOT_FOUND);
    EXPECT_EQ(read.LoadFromMemory(stored, sizeof stored - 1), VE_STREAM_EOF);
    EXPECT_EQ(read.GetPoints().size(), 1u);
    EXPECT_EQ(read.LoadFromMemory(stored, sizeof stored), VE_OK);
    EXPECT_EQ(read.GetPoints(), polygon.GetPoints());

    read.SetPosition(0, 0);
    // The width goes from 20 to 40, so the tip, 10 from the left, moves to 20.
    read.SetSize(40, 30);
    EXPECT_EQ(read.GetPoints(), (std::vector<VPoint>{{0, 0}, {40, 0}, {20, 30}, {0, 0}}));
    for (size_t i = 0; i < 2 * VPolygon::kMostPoints; i++) read.AddPoint(5, 5);
    EXPECT_EQ(read.GetPoints().size(), VPolygon::kMostPoints);
}

// A colour icon of 3 by 2 pixels in 2 bits each: red, green and blue over white.
static std::vector<uint8_t> IconData() {
    std::vector<uint8_t> data(82);
    // Writes the low bytes only, which is enough for such small numbers; top and left stay 0.
    const auto putRecord = [&](size_t at, uint8_t rowBytes) {
        data[at + 5] = rowBytes;
        data[at + 11] = 2; // bottom
        data[at + 13] = 3; // right
    };
    putRecord(0, 2);
    data[4] = 0x80;
    data[33] = 2;
    putRecord(50, 2);
    putRecord(64, 1);
    for (uint8_t byte : {0xE0, 0, 0xA0, 0}) data.push_back(byte); // mask
    for (uint8_t byte : {0x40, 0x00}) data.push_back(byte);       // black and white
    for (uint8_t byte : {0, 0, 0, 0, 0, 0, 0, 3}) data.push_back(byte);
    const uint8_t colors[4][3] = {{255, 255, 255}, {255, 0, 0}, {0, 255, 0}, {0, 0, 255}};
    // Each entry is its index and three parts of 16 bits, made by doubling the byte: 255 becomes
    // 0xFFFF. The pixels after the table are such indices, 01, 10 and 11 for the upper row.
    for (uint8_t i = 0; i < 4; i++) {
        data.insert(data.end(), {0, i});
        for (uint8_t part : colors[i]) data.insert(data.end(), {part, part});
    }
    for (uint8_t byte : {0b01101100, 0, 0b00000000, 0}) data.push_back(byte);
    return data;
}

TEST(Icons, AreReadFromColourIconResources) {
    const VBlockID image = gMemory->NewHandle();
    {
        VMemResFile file(image, true);
        const std::vector<uint8_t> data = IconData();
        const VStr<31> name("Arrow");
        file.AddResource("cicn"_code, 128, &name, data.data(), uint32_t(data.size()));
        const VIcon icon("Arrow", &file);
        EXPECT_EQ(icon.GetID(), 128);
        EXPECT_EQ(VRect(icon), VRect(0, 0, 3, 2));
        std::string colors, mask, bits;
        for (const VIcon::Pixel& pixel : icon.GetPixels()) {
            colors += pixel.color == 0xFF ? 'r' : pixel.color == 0xFF00 ? 'g' : pixel.color == 0xFF0000 ? 'b' : '.';
            mask += pixel.covered ? '#' : '.';
            bits += pixel.set ? '#' : '.';
        }
        EXPECT_EQ(colors, "rgb...");
        EXPECT_EQ(mask, "####.#");
        EXPECT_EQ(bits, ".#....");

        // Tries all lengths from 0 to 131 bytes; none may give part of an icon.
        for (uint32_t size = 0; size < data.size(); size++) { // whatever is cut off
            const int16_t id = file.AddResource("cicn"_code, -1, nullptr, data.data(), size);
            EXPECT_TRUE(VIcon(id, &file).IsEmpty()) << size;
        }
        EXPECT_EQ(VIcon("Missing", &file).GetID(), -1);
    }
    gMemory->DisposeHandle(image);
}
