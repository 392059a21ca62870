#include "Platform/desktop/PrintJob.h"

#include "Platform/text/Fonts.h"
#include "Platform/text/TextLayout.h"
#include "support/Folders.h"
#include "support/Pixels.h"
#include "support/RunCommand.h"

#include <gtest/gtest.h>

#include <set>

using namespace platform;

TEST(PrintJob, FilesCanBeWithoutColours) {
    constexpr Color kRed = 0x0000FF;
    const TemporaryFolder folder;
    const std::string path = folder.Path("grey.pdf");
    for (const int32_t copies : {1, 2}) {
        PrintJob job(folder.File("grey.pdf"), {.width = 40, .height = 20}, {.copies = copies, .colored = false});
        Port* page = job.NewPage();
        page->FillRect({0, 0, 20, 20}, {.fore = kRed});
        GlyphRun run;
        run.Shape(u"Hi", Font::Get(kSystemFont, 12, 0));
        page->DrawGlyphs(run, 22, 15, kRed, Transfer::kOr);
        ASSERT_EQ(job.Finish(), kNoError);
        EXPECT_EQ(RunCommand("pdftotext -l 1 '" + path + "' -").substr(0, 2), "Hi");

        RunCommand("pdftoppm -png -singlefile -r 72 '" + path + "' '" + folder.Path("shown") + "'");
        const std::string image = Contents(folder.Path("shown.png"));
        const ImagePtr pixels = DecodeImage({reinterpret_cast<const uint8_t*>(image.data()), image.size()});
        ASSERT_TRUE(pixels);
        const auto shown = NewImagePort(40, 20);
        shown->CopyImage(pixels.get(), shown->Bounds(), shown->Bounds(), {});
        std::set<Color> colors;
        for (int32_t i = 0; i < 800; i++) colors.insert(PixelAt(*shown, i % 40, i / 40));
        for (const Color color : colors) EXPECT_EQ(color, (color & 0xFF) * 0x10101);
        EXPECT_NEAR(double(PixelAt(*shown, 5, 5) & 0xFF), 77, 3); // as bright as red is
        EXPECT_EQ(PixelAt(*shown, 39, 0), 0xFFFFFFu);
    }
}

// A printer that keeps what it is given.
TEST(PrintJob, ThePrinterMakesTheCopies) {
    const TemporaryFolder folder;
    const std::string oldPath = std::getenv("PATH");
    WriteContents(folder.Path("lp"), "#!/bin/sh\ncd '" + folder.Ref().Path() +
                                         "'\nprintf '%s|' \"$@\" > arguments\ncat > printed\ntest ! -e broken\n");
    SetPermissionMode(folder.File("lp"), 0755);
    setenv("PATH", (folder.Ref().Path() + ":" + oldPath).c_str(), 1);
    const auto print = [] {
        PrintJob job({}, {.width = 595, .height = 420}, {.title = u"-a b'ü", .copies = 3, .colored = false});
        job.NewPage();
        return job.Finish();
    };
    EXPECT_EQ(print(), kNoError);
    EXPECT_EQ(Contents(folder.Path("arguments")),
              "-s|-n|3|-t|-a b'ü|-o|media=Custom.420x595|-o|collate=true|-o|print-color-mode=monochrome|");
    EXPECT_TRUE(Contents(folder.Path("printed")).starts_with("%PDF"));
    WriteContents(folder.Path("broken"), "");
    EXPECT_EQ(print(), kIOError);
    setenv("PATH", oldPath.c_str(), 1);
}
