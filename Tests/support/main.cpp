// The frame of every test program: a failed consistency check ends it.
#include "core/VMemoryMgr.h"

#include <gtest/gtest.h>

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    oldpack::StopAtFailedChecks(true);
    oldpack::VMemoryMgr_Slot memory;
    oldpack::gMemory = &memory;
    return RUN_ALL_TESTS();
}
