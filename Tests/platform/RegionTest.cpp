/*
 * Checks regions against a plain model, one bit per pixel of a square with sides of 24, by doing
 * the same random operations to both. Borders, scaling and far coordinates are then checked
 * against fixed results.
 */
#include "Platform/drawing/Region.h"

#include <gtest/gtest.h>

#include <bitset>
#include <random>

using namespace platform;

constexpr int32_t kSide = 24;
using Mask = std::bitset<kSide * kSide>;

static Mask MaskOf(const Region& inRegion) {
    Mask mask;
    for (int32_t i = 0; i < kSide * kSide; i++) mask[size_t(i)] = inRegion.Contains({i % kSide, i / kSide});
    return mask;
}

TEST(Region, CombinesLikeSetsOfPixels) {
    // The fixed seed repeats the same steps in every run. Remainders are used because the standard
    // distributions may differ between libraries.
    std::mt19937 random(7);
    const auto below = [&](int32_t limit) { return int32_t(random() % uint32_t(limit)); };
    Region region, other;
    Mask mask, otherMask;
    for (int i = 0; i < 2000; i++) {
        const int32_t left = below(kSide), top = below(kSide);
        // Right and bottom stay below 24, so the mask misses nothing. Widths and heights of 0
        // occur and test empty rectangles.
        const Rect rect{left, top, left + below(kSide - left), top + below(kSide - top)};
        Mask rectMask;
        for (int32_t y = rect.top; y < rect.bottom; y++)
            for (int32_t x = rect.left; x < rect.right; x++) rectMask[size_t(y * kSide + x)] = true;

        EXPECT_EQ(region.Intersects(rect), (mask & rectMask).any());
        switch (below(4)) {
        case 0: region.Unite(Region(rect)), mask |= rectMask; break;
        case 1: region.Subtract(Region(rect)), mask &= ~rectMask; break;
        case 2: region.Intersect(other), mask &= otherMask; break;
        case 3: std::swap(region, other), std::swap(mask, otherMask); break;
        }
        ASSERT_EQ(MaskOf(region), mask);
        ASSERT_EQ(region.IsEmpty(), mask.none());
        // Regions with the same pixels must be equal however they came about.
        ASSERT_EQ(region == other, mask == otherMask);
    }
}

TEST(Region, HasABorderAsWideAsThePen) {
    Region ring({0, 0, 20, 20});
    ring.Subtract(Region({9, 9, 10, 10})); // a hole thinner than the pen
    const Region border = ring.Border(3);
    for (int32_t y = 0; y < 20; y++) {
        for (int32_t x = 0; x < 20; x++) {
            const bool nearEdge = x < 3 || y < 3 || x > 16 || y > 16;
            // Three pixels on each side of the hole at 9 give 6 to 12; the hole itself is no
            // border.
            const bool nearHole = x >= 6 && x < 13 && y >= 6 && y < 13 && (x != 9 || y != 9);
            ASSERT_EQ(border.Contains({x, y}), nearEdge || nearHole) << x << ' ' << y;
        }
    }
}

TEST(Region, ScalesItsOutlineAndReachesFar) {
    Region region({10, 10, 20, 20});
    region.Subtract(Region({10, 10, 15, 15}));
    // Widths grow fourfold and heights stay, so the cut corner at (15, 15) moves to (20, 5).
    region.Map({10, 10, 20, 20}, {0, 0, 40, 10});
    EXPECT_EQ(region.Rects(), (std::vector<Rect>{{20, 0, 40, 5}, {0, 5, 40, 10}}));

    region.Offset(1000000, -1000000);
    EXPECT_EQ(region.Bounds(), (Rect{1000000, -1000000, 1000040, -999990}));
    // The width of this rectangle doesn't fit into 32 bits.
    EXPECT_TRUE(Region({INT32_MIN, INT32_MIN, INT32_MAX, INT32_MAX}).Contains({-1000000, 1000000}));
}
