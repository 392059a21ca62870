#include "Platform/drawing/PagePort.h"
#include "support/Folders.h"
#include "support/Pixels.h"
#include "support/RunCommand.h"

#include <cairo-pdf.h>
#include <gtest/gtest.h>

using namespace platform;

TEST(PagePort, DrawsFineLinesAtItsPlaceOnThePage) {
    const auto paper = NewImagePort(12, 10);
    {
        PagePort page(paper->Image(), {0, 0, 5, 4}, 1, 2, 2); // two pixels a point, from (1, 2)
        page.FillRect({-5, 3, 9, 9}, {.fore = 0x0000FF});
        page.DrawLine({0, 0}, {3, 0}, 0.5, {});
        page.FrameRect({1, 1, 4, 3}, 0.5, {});
        page.DrawLine({4, 2}, {4, 1}, 0.5, {.fore = 0x00FF00});
    }
    EXPECT_EQ(Picture(*paper), Rows({"............", "............", ".#######....", "............", "...######g..",
                                     "...#....#g..", "...#....#g..", "...######...", ".rrrrrrrrrr.", ".rrrrrrrrrr."}));
}

// What the operators and objects of a PDF page say.
static std::string PageContent(const std::string& inPath) {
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
    EXPECT_NE(content.find("82 92 100 30 re"), std::string::npos) << content;
    EXPECT_NE(content.find(" c "), std::string::npos) << content; // curves
}
