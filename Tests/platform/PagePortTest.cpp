/*
 * Draws through a PagePort onto an image or into a PDF file and checks what arrives there. Pixels
 * are compared where the result can be seen directly. For PDF files, PageContent unpacks the
 * page's operators as text, and PrintAndShow has pdftoppm turn the pages back into ports, so that
 * they can be compared with the same drawing made on an image. In each case the port ends before
 * its surface is read, shown or destroyed.
 */
#include "Platform/drawing/PagePort.h"
#include "Platform/drawing/Pictures.h"
#include "support/Folders.h"
#include "support/Pixels.h"
#include "support/RunCommand.h"

#include <cairo-pdf.h>
#include <functional>
#include <gtest/gtest.h>

using namespace platform;

TEST(PagePort, DrawsFineLinesAtItsPlaceOnThePage) {
    const auto paper = NewImagePort(12, 10);
    {
        PagePort page(paper->Image(), {0, 0, 5, 4}, 1, 2, 2); // two pixels a point, from (1, 2)
        // Reaches beyond the page on three sides, so only {0, 3, 5, 4} is painted: pixels 1 to 10
        // across and 8 to 9 down.
        page.FillRect({-5, 3, 9, 9}, {.fore = 0x0000FF});
        // Half a point is one pixel here, and the pen adds its own width at the end: 3 points give
        // 3 * 2 + 1 = 7 pixels.
        page.DrawLine({0, 0}, {3, 0}, 0.5, {});
        page.FrameRect({1, 1, 4, 3}, 0.5, {});
        page.DrawLine({4, 2}, {4, 1}, 0.5, {.fore = 0x00FF00});
    }
    EXPECT_EQ(Picture(*paper), Rows({"............", "............", ".#######....", "............", "...######g..",
                                     "...#....#g..", "...#....#g..", "...######...", ".rrrrrrrrrr.", ".rrrrrrrrrr."}));
}

// What the operators and objects of a PDF page say.
static std::string PageContent(const std::string& inPath) {
    // Counts /Image in the raw bytes, then prints each stream that zlib can unpack and passes over
    // the others. The count comes first, which lets a test look for it at the start of the text.
    return RunPython("import re, zlib\n"
                     "data = open('" +
                     inPath +
                     "', 'rb').read()\n"
                     "print('images', data.count(b'/Image'))\n"
                     "for stream in re.findall(rb'stream\\r?\\n(.*?)endstream', data, re.S):\n"
                     "    try: print(zlib.decompress(stream).decode('latin-1'))\n"
                     "    except zlib.error: pass\n")
        .str();
}

TEST(PagePort, KeepsShapesAsVectors) {
    const TemporaryFolder folder;
    const std::string path = folder.Path("page.pdf");
    cairo_surface_t* file = cairo_pdf_surface_create(path.c_str(), 595, 842);
    {
        PagePort page(file, {0, 0, 400, 600}, 72, 72);
        page.FillRect({10, 20, 110, 50}, {.fore = 0x0000FF});
        page.FillArc({0, 0, 90, 90}, 0, 270, {});
        page.DrawLine({0, 0}, {300, 200}, 0.25, {});
    }
    cairo_surface_show_page(file);
    cairo_surface_destroy(file);
    const std::string content = PageContent(path);
    EXPECT_NE(content.find("images 0"), std::string::npos) << content;
    // The origin of 72 points is added to the corner and the size stays: 10 + 72, 20 + 72, 110 -
    // 10, 50 - 20.
    EXPECT_NE(content.find("82 92 100 30 re"), std::string::npos) << content;
    EXPECT_NE(content.find(" c "), std::string::npos) << content; // curves
}

// The pages of a drawing, as a reader of PDF files shows them, at one pixel a point.
static std::vector<std::unique_ptr<Port>> PrintAndShow(const Rect& inPage, int32_t inPages,
                                                       const std::function<void(Port&)>& inDraw,
                                                       std::string* outContent = nullptr) {
    const TemporaryFolder folder;
    const std::string path = folder.Path("page.pdf");
    cairo_surface_t* file = cairo_pdf_surface_create(path.c_str(), inPage.right, inPage.bottom);
    for (int32_t i = 0; i < inPages; i++) {
        { // the port ends before its page
            PagePort page(file, inPage);
            inDraw(page);
        }
        cairo_surface_show_page(file);
    }
    // Destroying the surface completes the file, so it has to come before anything reads it.
    cairo_surface_destroy(file);
    if (outContent) *outContent = PageContent(path);

    std::vector<std::unique_ptr<Port>> shown;
    for (int32_t i = 1; i <= inPages; i++) {
        const std::string number = std::to_string(i);
        // With -singlefile the name gets no page number, so each page replaces the shown.png of
        // the one before and must be decoded in the same round.
        RunCommand("pdftoppm -png -singlefile -r 72 -f " + number + " -l " + number + " '" + path + "' '" +
                   folder.Path("shown") + "'");
        const std::string image = Contents(folder.Path("shown.png"));
        const ImagePtr pixels = DecodeImage({reinterpret_cast<const uint8_t*>(image.data()), image.size()});
        shown.push_back(NewImagePort(inPage.right, inPage.bottom));
        // A page that can't be decoded stays as NewImagePort made it, and the comparison in the
        // test reports it.
        if (pixels) shown.back()->CopyImage(pixels.get(), inPage, inPage, {});
    }
    return shown;
}

TEST(PagePort, CombinesAsImagesDo) {
    constexpr Rect page{0, 0, 90, 40};
    const auto draw = [](Port& port) {
        const auto image = NewImagePort(8, 8);
        image->FillRect({0, 0, 4, 8}, {});
        port.FillRect({0, 20, 90, 40}, {.fore = 0});
        // Each of the eight transfers is drawn twice, at y = 4 above the black band and at y = 28
        // on it, from an image whose left half alone was filled.
        for (int32_t i = 0; i < 8; i++)
            for (const int32_t y : {4, 28})
                port.CopyImage(image->Image(), image->Bounds(), {i * 10 + 2, y, i * 10 + 10, y + 8},
                               {.transfer = Transfer(i)});
        port.FillRect({82, 10, 88, 30}, {.transfer = Transfer::kXor});
    };
    const auto direct = NewImagePort(page.right, page.bottom);
    draw(*direct);
    const auto printed = std::move(PrintAndShow(page, 1, draw).front());
    // The columns i * 10 + 4 and i * 10 + 8 lie in the middle of an image's two halves. The ninth
    // round, at 84 and 88, looks inside the kXor rectangle and just beside it.
    for (int32_t i = 0; i < 9; i++) // readers don't agree on the edges of images
        for (const int32_t x : {i * 10 + 4, i * 10 + 8})
            for (const int32_t y : {2, 8, 15, 24, 32})
                EXPECT_EQ(PixelAt(*printed, x, y), PixelAt(*direct, x, y)) << x << ", " << y;
}

// Whatever its kind, and whatever it is drawn from.
TEST(PagePort, HoldsAnImageOnce) {
    const auto record = [](bool inHole) {
        const auto image = NewImagePort(16, 8);
        image->FillRect({2, 2, 9, 7}, {.fore = 0x3366CC});
        Region mask(image->Bounds());
        if (inHole) mask.Subtract(Region(Rect{4, 3, 6, 5}));
        const auto recorder = RecordPicture(image->Bounds());
        recorder->GetPort().CopyImage(image->Image(), image->Bounds(), image->Bounds(), {.mask = &mask});
        return recorder->EndRecording();
    };
    for (const bool hole : {false, true}) {
        const PictureData picture = record(hole);
        std::string content;
        // Five pages show the picture at its own size and at twice that. Each call gets a fresh
        // copy of the bytes, so the image can't be recognised by the address of its data.
        PrintAndShow(
            {0, 0, 40, 40}, 5,
            [&](Port& port) {
                port.DrawPicture(PictureData(picture), {0, 0, 16, 8});
                port.DrawPicture(PictureData(picture), {0, 20, 32, 36});
            },
            &content);
        EXPECT_TRUE(content.starts_with(hole ? "images 2" : "images 1")) << content.substr(0, 20); // and its mask
    }
}
