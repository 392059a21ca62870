/*
 * Prints small pages into PDF files or to a print server run by the test, then checks what came
 * out. Files are judged from outside: pdftoppm turns a page into pixels, while pdftotext and
 * pdfinfo tell its text and its properties, so these programs must be installed. Jobs without a
 * file go to a printer, and the server hands back the document and the options it received. A job
 * sends or writes its pages when it is finished, so each test calls Finish before it looks.
 */
#include "Platform/desktop/PrintJob.h"

#include "Platform/desktop/PageFiles.h"
#include "Platform/drawing/Pictures.h"
#include "Platform/text/Fonts.h"
#include "Platform/text/TextLayout.h"
#include "support/Folders.h"
#include "support/Pixels.h"
#include "support/PrintServer.h"
#include "support/RunCommand.h"

#include <gmock/gmock.h>

#include <chrono>
#include <filesystem>
#include <map>
#include <set>

using namespace platform;
using namespace std::string_literals;

// Renders a single page as a PNG file, decodes it and copies it to a port of 40 by 20 pixels. At
// 72 pixels per inch a point is one pixel, so a page of 40 by 20 points fills the port exactly; at
// lower resolutions the rest stays white. The result is null when no image could be decoded.
static std::unique_ptr<Port> Shown(const std::string& inPath, const std::string& inPage, int32_t inPixelsPerInch) {
    const TemporaryFolder folder;
    RunCommand("pdftoppm -png -singlefile -r " + std::to_string(inPixelsPerInch) + " -f " + inPage + " '" + inPath +
               "' '" + folder.Path("shown") + "'");
    const std::string image = Contents(folder.Path("shown.png"));
    const ImagePtr pixels = DecodeImage({reinterpret_cast<const uint8_t*>(image.data()), image.size()});
    auto shown = NewImagePort(40, 20);
    if (pixels) shown->CopyImage(pixels.get(), shown->Bounds(), shown->Bounds(), {});
    return pixels ? std::move(shown) : nullptr;
}

// The set is empty when the page couldn't be shown. A loop over it would then check nothing, so
// callers also need a check that fails on an empty set.
static std::set<Color> ShownColors(const std::string& inPath, const std::string& inPage, int32_t inPixelsPerInch) {
    const auto shown = Shown(inPath, inPage, inPixelsPerInch);
    std::set<Color> colors;
    for (int32_t i = 0; shown && i < 800; i++) colors.insert(PixelAt(*shown, i % 40, i / 40));
    return colors;
}

TEST(PrintJob, FilesCanBeWithoutColours) {
    constexpr Color kRed = 0x0000FF;
    const TemporaryFolder folder;
    const std::string path = folder.Path("grey.pdf");
    const struct {
        int32_t copies;
        bool adds;
        const char* page;
    } cases[] = {{1, false, "1"}, {2, false, "1"}, {1, true, "3"}};
    // The cases share one file and must run in this order: the two copies of the second job are
    // pages 1 and 2, so the page that the third one adds is number 3.
    for (const auto& [copies, adds, number] : cases) {
        PrintJob job(folder.File("grey.pdf"), {.width = 40, .height = 20},
                     {.copies = copies, .colored = false, .adds = adds});
        Port* page = job.NewPage();
        page->FillRect({0, 0, 20, 20}, {.fore = kRed});
        GlyphRun run;
        // Both characters lie beyond 16 bits and take two units each in UTF-16. They must still be
        // found as text in the file, not just be seen.
        run.Shape(u"😀🎉", Font::Get(kSystemFont, 12, 0));
        page->DrawGlyphs(run, 22, 15, kRed, Transfer::kOr);
        ASSERT_EQ(job.Finish(), kNoError);
        const std::string text = RunCommand(std::string("pdftotext -f ") + number + " '" + path + "' -");
        EXPECT_TRUE(text.starts_with("😀🎉")) << text;

        const std::set<Color> colors = ShownColors(path, number, 72);
        // A colour is grey when its three bytes are equal: 0x4D times 0x10101 is 0x4D4D4D.
        for (const Color color : colors) EXPECT_EQ(color, (color & 0xFF) * 0x10101);
        // Red counts for about 0.3 of the brightness, and 0.3 * 255 is about 77. The margin of 3
        // allows for rounding on the way through the file and the renderer.
        const auto isAsBrightAsRed = [](Color color) { return std::abs(int32_t(color & 0xFF) - 77) <= 3; };
        EXPECT_TRUE(std::ranges::any_of(colors, isAsBrightAsRed));
        EXPECT_TRUE(colors.contains(0xFFFFFF));
    }
}

// Upright photos in grey, or in red, green and blue, go into a file as they are. All others are seen, too.
TEST(PrintJob, PhotosStayWhatTheyAre) {
    constexpr Color kRed = 0x0000FF, kBlue = 0xFF0000, kWhite = 0xFFFFFF;
    const auto drawn = NewImagePort(160, 80, kBlue);
    drawn->FillRect({0, 0, 80, 80}, {.fore = kRed});
    const auto recorder = RecordPicture(drawn->Bounds());
    recorder->GetPort().CopyImage(drawn->Image(), drawn->Bounds(), drawn->Bounds(), {});
    const std::string photo = ExportImage(recorder->EndRecording(), 0x4A504547).value(); // JPEG
    std::string turned = photo;
    // The block goes behind the two bytes that open every JPEG file. It asks for a half turn,
    // which swaps red and blue. The literal is split because the E of Exif would otherwise count
    // as a digit of \x22, and it needs the suffix s because it contains zeros.
    turned.insert(2, "\xFF\xE1\0\x22"
                     "Exif\0\0MM\0*\0\0\0\x08\0\1\1\x12\0\3\0\0\0\1\0\3\0\0\0\0\0\0"s);
    std::string damaged = photo; // in a mark, so that Cairo doesn't understand it
    damaged[3] = '\xD0';
    // The pictures are found beside this source file, wherever the test is run from.
    const auto pictures = std::filesystem::path(__FILE__).parent_path() / "pictures";
    const struct {
        const char* name;
        std::string file;
        Color left, right;
        bool isKept = true;
    } cases[] = {
        {"coloured", photo, kRed, kBlue},
        {"grey", Contents(pictures / "grey.jpg"), 0, kWhite},
        {"turned by the camera", turned, kBlue, kRed, false},
        {"for a press", Contents(pictures / "press.jpg"), kRed, kBlue, false},
        {"cut off", photo.substr(0, photo.size() - 9), kRed, kBlue},
        {"damaged", damaged, kRed, kBlue, false},
    };
    const TemporaryFolder folder;
    const std::string path = folder.Path("photos.pdf");
    PrintJob job(folder.File("photos.pdf"), {.width = 40, .height = 20}, {.copies = 2});
    for (const auto& each : cases) {
        const PictureData picture =
            ImportImage({reinterpret_cast<const uint8_t*>(each.file.data()), each.file.size()}).value();
        Port* const page = job.NewPage();
        // Each page shows its picture twice, side by side, and the job makes two copies.
        for (const int32_t left : {0, 20}) page->DrawPicture(picture, {left, 0, left + 20, 10});
    }
    ASSERT_EQ(job.Finish(), kNoError);
    const std::string printed = Contents(path);
    const auto count = [&](const std::string& text) {
        int32_t number = 0;
        for (size_t place = 0; (place = printed.find(text, place)) != printed.npos; place++) number++;
        return number;
    };
    // A picture is stored once however often it is used: 6 pictures drawn twice on each of two
    // copies make 24 uses but only 6 images.
    EXPECT_EQ(count("/Subtype /Image"), int32_t(std::size(cases)));
    for (size_t page = 0; page < 2 * std::size(cases); page++) {
        // Copies follow each other as whole sets, so with 6 cases page 6, counted from 0, shows
        // case 0 again.
        const auto& [name, file, left, right, isKept] = cases[page % std::size(cases)];
        // A picture was kept if all the bytes of its file stand in the PDF unchanged.
        EXPECT_EQ(count(file) > 0, isKept) << name;
        const auto shown = Shown(path, std::to_string(page + 1), 72);
        ASSERT_TRUE(shown);
        // Columns 4 and 15 lie in the left and right halves of the first picture, 24 and 35 in
        // those of the second. The wide margin of 40 allows for the losses of JPEG and for
        // converted colours.
        for (const auto& [x, color] : {std::pair(4, left), {15, right}, {24, left}, {35, right}})
            for (int shift = 0; shift < 24; shift += 8)
                EXPECT_NEAR(PixelAt(*shown, x, 4) >> shift & 0xFF, color >> shift & 0xFF, 40) << name << ' ' << x;
    }
}

TEST(PrintJob, PatternsKeepTheirColourWhenTheyAreShownSmall) {
    const TemporaryFolder folder;
    PrintJob job(folder.File("dots.pdf"), {.width = 40, .height = 20});
    job.NewPage()->FillRect(
        {0, 0, 40, 20},
        {.fore = 0x0000FF, .pattern = {0xAA, 0x55, 0xAA, 0x55, 0xAA, 0x55, 0xAA, 0x55}, .transfer = Transfer::kOr});
    ASSERT_EQ(job.Finish(), kNoError);
    // At 50 pixels per inch several dots of the pattern share a pixel. Red and white both have
    // 0xFF in their red byte, so every mixture of them has it too; a lower value would mean that
    // something darker got in.
    const std::set<Color> colors = ShownColors(folder.Path("dots.pdf"), "1", 50);
    EXPECT_FALSE(colors.empty());
    for (const Color color : colors) EXPECT_EQ(color & 0xFF, 0xFFu) << color;
}

TEST(PrintJob, AddsToFilesThatItUnderstands) {
    const TemporaryFolder folder;
    PrintJob job(folder.File("title.pdf"), {.width = 40, .height = 20}, {.title = u"Letters"});
    job.NewPage();
    ASSERT_EQ(job.Finish(), kNoError);
    const std::string added = Contents(folder.Path("title.pdf"));
    std::string grown = added;
    // AddPages returns only what has to be appended, so the old bytes stay as they are. One page
    // and two additions make the 3 pages expected below, and the title of the first file survives.
    for (int i = 0; i < 2; i++) grown += AddPages(grown, added);
    WriteContents(folder.Path("title.pdf"), grown);
    const std::string told = RunCommand("pdfinfo '" + folder.Path("title.pdf") + "'");
    EXPECT_THAT(told, testing::ContainsRegex("Title: *Letters"));
    EXPECT_THAT(told, testing::ContainsRegex("Pages: *3"));

    // The first two numbers are at or near the top of 64 bits, where counting on from them would
    // overflow. The third change puts a reference where a plain number stood. Each must be refused
    // with an empty result.
    const std::pair<std::string_view, std::string_view> changes[] = {{"/Size ", "/Size 9223372036854775807 "},
                                                                     {"xref\n0 ", "xref\n9223372036854775800 "},
                                                                     {"/Count 1", "/Count 1 0 R"}};
    for (const auto& [old, changed] : changes) {
        std::string other = added;
        other.replace(other.find(old), old.size(), changed);
        // The longer count pushes the table four bytes back. The end of the file is written anew
        // with the right place, so that the refusal is due to the count and not to a table that
        // can't be found.
        if (const size_t place = other.find("\nxref"); old[1] == 'C') // its table has moved
            other.replace(other.rfind("startxref"), other.npos,
                          "startxref\n" + std::to_string(place + 1) + "\n%%EOF\n");
        EXPECT_EQ(AddPages(other, added), "") << changed;
    }
}

// Prints one blank page without naming a file. The title starts with a dash and contains a blank,
// a quote and an umlaut, so it arrives whole only if nothing on the way takes it for an option or
// cuts it up.
static FileError PrintOnce(double inWidth, double inHeight, const std::string& inPrinter = "") {
    PrintJob job({}, {.width = inWidth, .height = inHeight},
                 {.title = u"-a b'ü", .copies = 3, .colored = false, .printer = inPrinter});
    job.NewPage();
    return job.Finish();
}

TEST(Printers, TakeJobsOnTheirPapers) {
    struct Case {
        double width, height;
        std::initializer_list<const char*> papers; // beside A4
        const char *media, *scaling;
    };
    // A page on its side asks for the upright paper, 595 by 842. 340 by 510 points are about 120
    // by 180 mm, within the custom range of the second case; without such a range the job falls
    // back to A4, unscaled because the page is smaller. The last page is larger than A4 and has to
    // be fitted.
    const Case cases[] = {
        {842, 595, {}, "Custom.595x842", ""},
        {340, 510, {"custom_min_50x50mm", "custom_max_300x400mm"}, "Custom.340x510", ""},
        {340, 510, {"na_letter_8.5x11in"}, "Custom.595x842", ""},
        {842, 1191, {"na_letter_8.5x11in"}, "Custom.595x842", "fit"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.media);
        PrintServer server;
        server.AddPapers(c.papers);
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

TEST(Printers, AreToldApartWithTheirUsersOptions) {
    const TemporaryFolder home;
    std::filesystem::create_directory(home.Path(".cups"));
    WriteContents(home.Path(".cups/lpoptions"), "Dest Office\nDest Office/draft sides=two-sided-long-edge\n");
    // The value is copied before setenv, which may invalidate the pointer that getenv returned.
    // The checks in the loop are EXPECTs, so a failure still reaches the line that puts HOME back.
    const std::string usual = getenv("HOME");
    setenv("HOME", home.Ref().Path().c_str(), 1);
    PrintServer server;
    std::map<std::u16string, std::string> sides;
    for (const Printer& printer : FindPrinters()) {
        EXPECT_EQ(PrintOnce(595, 842, printer.name), kNoError);
        sides[printer.title] = server.TakeJob().options["sides"];
    }
    setenv("HOME", usual.c_str(), 1);
    EXPECT_THAT(sides, testing::ElementsAre(testing::Pair(u"Laser (Office)", ""),
                                            testing::Pair(u"Laser (Office/draft)", "two-sided-long-edge")));
}

// What failed is never printed, and what is printed hasn't failed. A server that begins to answer may fall silent.
TEST(Printers, SilentServersAreGivenUp) {
    // The server would wait an hour before it answers, so the limit of 60 seconds at the end holds
    // only if the calls give up by themselves.
    const auto start = std::chrono::steady_clock::now();
    {
        PrintServer server;
        EXPECT_FALSE(FindPrinters().empty());
        server.WaitBefore(IPP_OP_CUPS_GET_PRINTERS, std::chrono::hours(1));
        EXPECT_TRUE(FindPrinters().empty());
    }
    for (const ipp_op_t silentAt : {IPP_OP_CREATE_JOB, IPP_OP_SEND_DOCUMENT}) {
        SCOPED_TRACE(ippOpString(silentAt));
        // If the server is silent when the job is created, nothing has been sent and the job
        // fails. Once the document is on its way it may well be printed, so a missing answer must
        // not be reported as an error.
        const bool prints = silentAt == IPP_OP_SEND_DOCUMENT;
        PrintServer server;
        server.WaitBefore(silentAt, std::chrono::hours(1));
        EXPECT_EQ(PrintOnce(595, 842), prints ? kNoError : kIOError);
        EXPECT_EQ(server.TakeJob().document.starts_with("%PDF"), prints);
    }
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(60));
}
