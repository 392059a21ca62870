// vergo-gallery FOLDER: writes the gallery's pages there.
#include "Gallery.h"
#include "Host/StandInHost.h"
#include "Platform/text/Unicode.h"
#include "system/VLibrary.h"
#include "system/VPrinting.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <string>
#include <vector>

using namespace oldpack;

static std::vector<const Page*>& Pages() {
    static std::vector<const Page*> pages;
    return pages;
}

Page::Page(const char* inName, void (*inDraw)(VPainter&)) : name(inName), draw(inDraw) { Pages().push_back(this); }

void DrawNote(VPainter& ioPainter, int32_t inX, int32_t inY, std::u16string_view inText, double inSize,
              uint32_t inColor) {
    ioPainter.SetFont(kSystemFont);
    ioPainter.SetFontSize(inSize);
    ioPainter.SetTextColorDirect(inColor);
    ioPainter.MoveTo(inX, inY);
    ioPainter.DrawTextRun(inText);
}

static void DrawPage(VPainter& ioPainter, const Page& inPage) {
    const std::u16string name = platform::ToUTF16(inPage.name);
    DrawNote(ioPainter, Page::kMargin, 52, name, 22, 0x202020);
    ioPainter.ResetState();
    inPage.draw(ioPainter);
}

static bool Write(const std::filesystem::path& inFolder) {
    VPrintSession session;
    session.SetOrientation(true);
    session.SetLastPage(int32_t(Pages().size()));
    session.SetPaperSizeInPoints(Page::kWidth, Page::kHeight);
    session.SetDestination(VPrintSession::kToFile,
                           VText(std::filesystem::absolute(inFolder / "gallery.pdf").u16string()));
    const VStr<31> title("Gallery");
    VPrinterPainter* printer = session.BeginDocument(&title);
    if (!printer) return false;
    for (const Page* page : Pages()) {
        const auto image = platform::NewImagePort(Page::kWidth, Page::kHeight);
        VPainter painter(image.get());
        DrawPage(painter, *page);
        platform::WritePNG(*image, inFolder / (std::string(page->name) + ".png"));
        DrawPage(*printer, *page);
        session.NextPage();
    }
    return session.EndDocument() == VE_OK;
}

int main(int argc, char** argv) {
    if (argc != 2) {
        std::fprintf(stderr, "usage: %s FOLDER\n", argv[0]);
        return 2;
    }
    const std::filesystem::path folder = argv[1];
    std::filesystem::create_directories(folder);
    std::sort(Pages().begin(), Pages().end(),
              [](const Page* a, const Page* b) { return std::string_view(a->name) < b->name; });

    host::StandInHost host;
    InitLibrary(host.StartBlock());
    const std::filesystem::path forms = std::filesystem::read_symlink("/proc/self/exe").replace_filename("Forms");
    const bool done = Write(folder) && DrawForms(forms, folder / "forms");
    DeinitLibrary();
    if (!done) std::fprintf(stderr, "the gallery in %s is incomplete\n", argv[1]);
    return done ? 0 : 1;
}
