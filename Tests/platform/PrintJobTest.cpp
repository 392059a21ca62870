#include "Platform/desktop/PrintJob.h"

#include "Platform/text/Fonts.h"
#include "Platform/text/TextLayout.h"
#include "support/Folders.h"
#include "support/Pixels.h"
#include "support/PrintServer.h"
#include "support/RunCommand.h"

#include <gtest/gtest.h>

#include <chrono>
#include <set>

using namespace platform;

TEST(PrintJob, FilesCanBeWithoutColours) {
    constexpr Color kRed = 0x0000FF;
    const TemporaryFolder folder;
    const std::string path = folder.Path("grey.pdf");
    const struct {
        int32_t copies;
        bool adds;
        const char* page;
    } cases[] = {{1, false, "1"}, {2, false, "1"}, {1, true, "3"}};
    for (const auto& [copies, adds, number] : cases) {
        PrintJob job(folder.File("grey.pdf"), {.width = 40, .height = 20},
                     {.copies = copies, .colored = false, .adds = adds});
        Port* page = job.NewPage();
        page->FillRect({0, 0, 20, 20}, {.fore = kRed});
        GlyphRun run;
        run.Shape(u"Hi", Font::Get(kSystemFont, 12, 0));
        page->DrawGlyphs(run, 22, 15, kRed, Transfer::kOr);
        ASSERT_EQ(job.Finish(), kNoError);
        EXPECT_EQ(RunCommand(std::string("pdftotext -f ") + number + " '" + path + "' -").substr(0, 2), "Hi");

        RunCommand(std::string("pdftoppm -png -singlefile -r 72 -f ") + number + " '" + path + "' '" +
                   folder.Path("shown") + "'");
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

static FileError PrintOnce(double inWidth, double inHeight) {
    PrintJob job({}, {.width = inWidth, .height = inHeight}, {.title = u"-a b'ü", .copies = 3, .colored = false});
    job.NewPage();
    return job.Finish();
}

TEST(Printers, TakeJobsOnTheirPapers) {
    struct Case {
        double width, height;
        bool takesAnySize;
        const char *media, *scaling;
    };
    for (const Case& c :
         {Case{842, 595, false, "Custom.595x842", ""}, Case{340, 510, true, "Custom.340x510", ""},
          Case{340, 510, false, "Custom.595x842", ""}, Case{842, 1191, false, "Custom.595x842", "fit"}}) {
        SCOPED_TRACE(c.media);
        PrintServer server;
        if (c.takesAnySize) server.TakeAnySize();
        ASSERT_EQ(PrintOnce(c.width, c.height), kNoError);
        PrintServer::Job job = server.TakeJob();
        EXPECT_TRUE(job.document.starts_with("%PDF"));
        EXPECT_EQ(job.options["job-name"], "-a b'ü");
        EXPECT_EQ(job.options["copies"], "3");
        EXPECT_EQ(job.options["media"], c.media);
        EXPECT_EQ(job.options["print-scaling"], c.scaling);
        EXPECT_EQ(job.options["print-color-mode"], "monochrome");
    }
}

// What failed is never printed, and what is printed hasn't failed. A server that begins to answer may fall silent.
TEST(Printers, SilentServersAreGivenUp) {
    const auto start = std::chrono::steady_clock::now();
    {
        PrintServer server;
        EXPECT_EQ(FindPrinters().size(), 1u);
        server.WaitBefore(IPP_OP_CUPS_GET_PRINTERS, std::chrono::hours(1));
        EXPECT_TRUE(FindPrinters().empty());
    }
    for (const ipp_op_t silentAt : {IPP_OP_CREATE_JOB, IPP_OP_SEND_DOCUMENT}) {
        SCOPED_TRACE(ippOpString(silentAt));
        const bool prints = silentAt == IPP_OP_SEND_DOCUMENT;
        PrintServer server;
        server.WaitBefore(silentAt, std::chrono::hours(1));
        EXPECT_EQ(PrintOnce(595, 842), prints ? kNoError : kIOError);
        EXPECT_EQ(server.TakeJob().document.starts_with("%PDF"), prints);
    }
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(60));
}
