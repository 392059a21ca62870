/*
 * Checks that property sets, tab lists and packed tab values hold what they are given within their
 * limits. Properties are set and read back, so a value too wide for its field shows as a cut one.
 * Tab lists are built through AddTab, which inserts, replaces or removes by position, and
 * FindNextStop then chooses between a stored, an implicit and a default stop.
 */
#include "text/xVergoFormat.h"

#include <gtest/gtest.h>

// A size keeps eight bits without a sign, so 300 returns as 300 - 256 = 44. Line spacing keeps
// eight with a sign, so 200 returns as -56. Ids 20 and PROP_TAB hold nothing here and read as 0.
TEST(Properties, KeepWhatTheyCanHold) {
    const struct {
        int32_t id, value, kept;
    } cases[] = {{PROP_BOLD, 2, 0},
                 {PROP_SIZE, 300, 44},
                 {PROP_TEXT_COLOR, -1, 0xFFFFFF},
                 {PROP_BACK_COLOR, -1, -1},
                 {PROP_LEFT_INDENT, -7, -7},
                 {PROP_LINE_SPACING, 200, -56},
                 {PROP_BULLET, 0xF06C, 0xF06C},
                 {PROP_USER_VALUE, INT32_MIN, INT32_MIN},
                 {20, 5, 0},
                 {PROP_TAB, 5, 0}};
    for (const auto& [id, value, kept] : cases) {
        xVergoProperties properties;
        properties.SetProperty(id, value);
        EXPECT_EQ(properties.GetProperty(id), kept) << id;
    }
}

TEST(Tabs, StayInOrderAndAreReplacedAndRemoved) {
    xVergoTabs tabs;
    for (const int16_t position : {72, 36, 108}) tabs.AddTab({.position = position});
    tabs.AddTab({.position = 72, .kind = xVergoTab::kRight});
    ASSERT_EQ(tabs.GetCount(), 3);
    EXPECT_EQ(tabs.GetTab(0).position, 36);
    EXPECT_EQ(tabs.GetTab(1).kind, xVergoTab::kRight);
    tabs.AddTab({.position = 72, .kind = xVergoTab::kRemoved});
    EXPECT_EQ(tabs.GetCount(), 2);
    for (int16_t i = 0; i < 300; i++) tabs.AddTab({.position = i});
    EXPECT_EQ(tabs.GetCount(), xVergoTabs::kMaxCount);
    // The upper 16 bits are the signed position (0x0048 is 72, 0xFFFE is -2), then one byte for
    // the leader (0x2E is '.') and one for the kind.
    EXPECT_EQ(xVergoTab::FromValue(0x00482E03), (xVergoTab{72, '.', xVergoTab::kRight}));
    EXPECT_EQ((xVergoTab{-2, '.', 1}.ToValue()), int32_t(0xFFFE2E01));
}

TEST(Tabs, LeadToTheNextStop) {
    xVergoTabs tabs;
    tabs.AddTab({.position = 50});
    tabs.AddTab({.position = 100});
    // A stop must lie behind the start: from 50 the tab at 50 no longer counts. From 60 the tab at
    // 100 lies beyond the limit of 80, so the default at 72 is taken. An implicit stop wins when
    // it comes before the stored one, as 20 does before 50.
    const struct {
        double from;
        int32_t implicit, position;
        bool isDefault;
    } cases[] = {{10, 0, 50, false}, {60, 0, 72, true}, {50, 0, 72, true}, {10, 20, 20, true}, {10, 60, 50, false}};
    for (const auto& [from, implicit, position, isDefault] : cases) {
        const auto stop = tabs.FindNextStop(from, 80, implicit, 72);
        EXPECT_EQ(stop.tab.position, position) << from;
        EXPECT_EQ(stop.isDefault, isDefault) << from;
    }
}
