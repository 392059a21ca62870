/*
 * Checks the text store against a plain string that gets the same random replacements, and checks
 * its size limit. The fixed seed repeats the same edits in each run.
 */
#include "text/xVergoTextStore.h"

#include <gtest/gtest.h>

#include <random>
#include <string>

TEST(TextStore, IsTheTextThatItWasMadeInto) {
    std::mt19937 random(1);
    xVergoTextStore store;
    std::u16string text;
    for (int i = 0; i < 3000; i++) {
        // Takes away at most a quarter of what follows from, so that the text can grow.
        const size_t from = random() % (text.size() + 1), to = from + random() % (text.size() - from + 1) / 4;
        const std::u16string inserted(random() % 40, char16_t('a' + i % 26));
        ASSERT_TRUE(store.Replace(int32_t(from), int32_t(to), inserted));
        text.replace(from, to - from, inserted);
        ASSERT_EQ(store.GetSize(), int32_t(text.size()));
        const size_t begin = random() % (text.size() + 1), end = begin + random() % (text.size() - begin + 1);
        ASSERT_EQ(store.Get(int32_t(begin), int32_t(end)), std::u16string_view(text).substr(begin, end - begin));
    }
    EXPECT_EQ(store.Get(0, store.GetSize()), text);
}

TEST(TextStore, WhatHasNoRoomChangesNothing) {
    xVergoTextStore store;
    store.SetMaxSize(5);
    EXPECT_TRUE(store.Replace(0, 0, u"abcd"));
    // Three units for one would make 6, more than the 5 allowed. Three for two make exactly 5 and
    // fit.
    EXPECT_FALSE(store.Replace(1, 2, u"xyz"));
    EXPECT_EQ(store.Get(0, 4), u"abcd");
    EXPECT_TRUE(store.Replace(1, 3, u"xyz"));
    EXPECT_EQ(store.Get(0, 5), u"axyzd");
}
