/*
 * Checks the block manager through a fresh instance for each test. Blocks are known by id: a test
 * asks LockHandle for the address before it touches bytes, and reads the reason for a refusal from
 * GetLastError. Ids, sizes and locks are thus checked through the same calls that other code would
 * make.
 */
#include "core/VMemoryMgr.h"

#include <gtest/gtest.h>

using namespace oldpack;

struct MemoryMgr : testing::Test {
    VMemoryMgr_Slot memory;
};

TEST_F(MemoryMgr, ABlockThatEndedGivesItsIdToTheNext) {
    EXPECT_EQ(memory.NewHandle(), 0x7FFFFFFEu);
    const VBlockID second = memory.NewHandle(), third = memory.NewHandle();
    memory.DisposeHandle(third);
    memory.DisposeHandle(second);
    // third was disposed of first, so a plain stack of freed ids would give second here.
    EXPECT_EQ(memory.NewHandle(), third); // the one that was made last comes first
    EXPECT_EQ(memory.NewHandle(), second);
    // 0xFFFFFFFE is the first id with its top bit set; masking that bit away would reach a live
    // block.
    for (VBlockID none : {0u, 0x7FFFFFFFu, 0xFFFFFFFEu, third - 1}) {
        EXPECT_FALSE(memory.SetHandleSize(none, 1));
        EXPECT_EQ(memory.GetLastError(), VE_BAD_BLOCK) << none;
    }
}

TEST_F(MemoryMgr, BlocksPassToThePlatformAndBackWithTheirBytes) {
    const VBlockID block = memory.NewHandle(3, 16);
    memory.CopyBlock("abc", memory.LockHandle(block), 3);
    // The lock taken for the copy is still held and does not hinder detaching.
    const platform::Handle handle = memory.DetachHandle(block);
    EXPECT_EQ(platform::HandleSize(handle), 3u);
    EXPECT_EQ(memory.LockHandle(block), nullptr);
    const VBlockID again = memory.AttachHandle(handle);
    EXPECT_FALSE(platform::IsHandle(handle));
    EXPECT_EQ(memory.GetHandleSize(again), 3u);
    EXPECT_EQ(*static_cast<char*>(memory.LockHandle(again)), 'a');
}

TEST_F(MemoryMgr, ALockedBlockKeepsItsSizeAndAnEmptyOneCannotBeLocked) {
    const VBlockID block = memory.NewHandle();
    EXPECT_EQ(memory.LockHandle(block), nullptr);
    EXPECT_FALSE(memory.IsLocked(block));
    ASSERT_TRUE(memory.SetHandleSize(block, 8));
    memory.LockHandle(block);
    memory.LockHandle(block);
    // Two locks need two unlocks: after this one the block still refuses a new size.
    memory.UnlockHandle(block);
    EXPECT_FALSE(memory.SetHandleSize(block, 4));
    EXPECT_EQ(memory.GetLastError(), VE_BLOCK_LOCKED);
    EXPECT_EQ(memory.GetHandleSize(block), 8u);
    memory.UnlockHandle(block);
    EXPECT_TRUE(memory.SetHandleSize(block, 4));
}

TEST_F(MemoryMgr, ClearedGrowthShowsNothingOfAnEarlierUse) {
    const VBlockID block = memory.NewHandle(20, 64);
    memory.FillBlock(memory.LockHandle(block), 20, 0xAA);
    memory.UnlockHandle(block);
    ASSERT_TRUE(memory.SetHandleSize(block, 10));
    // Bytes 10 to 19 held 0xAA before the shrink, so the growth has to overwrite them.
    ASSERT_TRUE(memory.SetHandleSizeClear(block, 20));
    const auto* bytes = static_cast<uint8_t*>(memory.LockHandle(block));
    EXPECT_EQ(bytes[9], 0xAA);
    for (int i = 10; i < 20; i++) EXPECT_EQ(bytes[i], 0) << i;
}
