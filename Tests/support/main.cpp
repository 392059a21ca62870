// The frame of every test program: a failed consistency check ends it, and a test fails when it leaves behind something
// that host and plug-in passed to each other.
#include "core/VMemoryMgr.h"

#include "Host/StandInHost.h"
#include "Platform/Memory.h"

#include <gtest/gtest.h>

class BorderGuard : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override { fHandles = platform::CountHandles(); }
    void OnTestEnd(const testing::TestInfo&) override {
        for (const std::string& complaint : host::StandInHost::TakeComplaints()) ADD_FAILURE() << complaint;
        EXPECT_EQ(fHandles, platform::CountHandles()) << "handles are left";
    }

    size_t fHandles = 0;
};

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    oldpack::StopAtFailedChecks(true);
    oldpack::VMemoryMgr_Slot memory;
    oldpack::gMemory = &memory;
    testing::UnitTest::GetInstance()->listeners().Append(new BorderGuard);
    return RUN_ALL_TESTS();
}
