/*
 * Checks that ended or unknown registry ids find nothing, and that a handle keeps its bytes when
 * it grows and leaves the count of handles when it is disposed of.
 */
#include "Platform/Memory.h"
#include "Platform/Registry.h"

#include <gtest/gtest.h>

using namespace platform;

TEST(Registry, AnEndedIdFindsNothingAfterItsSlotIsUsedAgain) {
    Registry<int> registry;
    const int32_t first = registry.Add(1);
    EXPECT_EQ(registry.Remove(first), 1);
    const int32_t second = registry.Add(2);
    EXPECT_NE(first, second);
    EXPECT_EQ(registry.Find(first), nullptr);
    EXPECT_EQ(*registry.Find(second), 2);
    for (int32_t id : {0, -1, second + 1, 0x7FFFFFFF}) EXPECT_EQ(registry.Find(id), nullptr) << id;
}

TEST(Handles, KeepTheirBytesAndShowZerosWhereTheyGrow) {
    const size_t before = CountHandles();
    const Handle handle = NewHandle("abc", 3);
    ASSERT_TRUE(SetHandleSize(handle, 5));
    // The length of 5 keeps both zeros in the expected string, which would otherwise end after
    // abc.
    EXPECT_EQ(std::string(reinterpret_cast<char*>(HandleData(handle)), 5), std::string("abc\0\0", 5));
    DisposeHandle(handle);
    EXPECT_EQ(HandleData(handle), nullptr);
    EXPECT_EQ(CountHandles(), before);
}
