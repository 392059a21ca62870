// The frame of every test program: the library runs in a stand-in host, unless the program tests what lies below it. A
// failed consistency check ends the program, and a test fails when it leaves behind something that host and plug-in
// passed to each other.
#include "Host/StandInHost.h"
#include "Platform/Memory.h"
#include "Platform/desktop/Settings.h"
#include "core/VMemoryMgr.h"
#include "system/VLibrary.h"

#include <cstdlib>
#include <filesystem>
#include <gtest/gtest.h>

class BorderGuard : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override { fHandles = platform::CountHandles(); }
    void OnTestEnd(const testing::TestInfo&) override {
        for (const std::string& complaint : host::StandInHost::TakeComplaints()) ADD_FAILURE() << complaint;
        EXPECT_EQ(fHandles, platform::CountHandles()) << "handles are left";
    }

    size_t fHandles = 0;
};

#ifdef TESTS_MAKE_THEIR_HOST
class Frame {
public:
    Frame() { oldpack::gMemory = &fMemory; }

private:
    oldpack::VMemoryMgr_Slot fMemory;
};
#else
class Frame {
public:
    Frame() {
        platform::SetSettings({}); // whatever the machine's are
        oldpack::InitLibrary(fHost.StartBlock(), 1033);
    }
    ~Frame() { oldpack::DeinitLibrary(); }

private:
    host::StandInHost fHost;
};
#endif

// What a machine and its user have set up doesn't count: language, formats, fonts, printers, nor the folder they are
// in.
static void UseOwnSettings() {
    const auto program = std::filesystem::read_symlink("/proc/self/exe"), folder = program.parent_path();
    std::filesystem::current_path(folder);
    setenv("FONTCONFIG_FILE", (folder / "fonts.conf").c_str(), 1);
    setenv("XDG_CACHE_HOME", (folder / "cache").c_str(), 1);                             // of fonts
    setenv("XDG_CONFIG_HOME", (folder / "preferences" / program.filename()).c_str(), 1); // tests clear it
    setenv("CUPS_SERVER", "/none", 1);                                                   // nobody wants this on paper
    setenv("HOME", "/", 0); // a user without an account may have none
    setenv("LC_ALL", "C.UTF-8", 1);
}

int main(int argc, char** argv) {
    UseOwnSettings();
    testing::InitGoogleTest(&argc, argv);
    oldpack::StopAtFailedChecks(true);
    const Frame frame;
    testing::UnitTest::GetInstance()->listeners().Append(new BorderGuard);
    return RUN_ALL_TESTS();
}
