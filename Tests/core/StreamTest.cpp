#include "core/VMemoryStreams.h"

#include <gtest/gtest.h>

using namespace oldpack;

TEST(HandleStream, ABlockGrowsWhileItIsWrittenAndTakesTheSizeOfItsData) {
    VBlockID block = 0;
    VHandleStream stream(&block);
    ASSERT_EQ(stream.DoOpenWriting(), VE_OK);
    stream.PutData("abc", 3);
    EXPECT_EQ(gMemory->GetHandleSize(block), 1027u);
    EXPECT_EQ(stream.DoCloseWriting(true), VE_OK);
    EXPECT_EQ(gMemory->GetHandleSize(block), 3u);
    gMemory->DisposeHandle(block);
}
