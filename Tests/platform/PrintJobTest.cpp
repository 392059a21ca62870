#include "Platform/desktop/PrintJob.h"

#include "support/Folders.h"

#include <gtest/gtest.h>

using namespace platform;

// A printer that keeps what it is given.
TEST(PrintJob, ThePrinterMakesTheCopies) {
    const TemporaryFolder folder;
    const std::string oldPath = std::getenv("PATH");
    WriteContents(folder.Path("lp"), "#!/bin/sh\ncd '" + folder.Ref().Path() +
                                         "'\nprintf '%s|' \"$@\" > arguments\ncat > printed\ntest ! -e broken\n");
    SetPermissionMode(folder.File("lp"), 0755);
    setenv("PATH", (folder.Ref().Path() + ":" + oldPath).c_str(), 1);
    const auto print = [] {
        PrintJob job({}, {}, {.title = u"-a b'ü", .copies = 3, .colored = false});
        job.NewPage();
        return job.Finish();
    };
    EXPECT_EQ(print(), kNoError);
    EXPECT_EQ(Contents(folder.Path("arguments")), "-s|-n|3|-t|-a b'ü|-o|print-color-mode=monochrome|");
    EXPECT_TRUE(Contents(folder.Path("printed")).starts_with("%PDF"));
    WriteContents(folder.Path("broken"), "");
    EXPECT_EQ(print(), kIOError);
    setenv("PATH", oldPath.c_str(), 1);
}
