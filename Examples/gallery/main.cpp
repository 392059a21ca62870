// vergo-gallery FOLDER: writes the gallery's pages there.
#include "Gallery.h"
#include "Host/StandInHost.h"
#include "Platform/desktop/scripted/ScriptedDesktop.h"
#include "Platform/text/Unicode.h"
#include "system/VLibrary.h"
#include "system/VPrinting.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <string>
#include <vector>

using namespace oldpack;

// The pages are static objects of several files, built before main in an order that nobody
// promises. A vector inside a function is made when the first of them asks for it, so it exists in
// time.
static std::vector<const Page*>& Pages() {
    static std::vector<const Page*> pages;
    return pages;
}

// Only the pointer is kept, so a page has to live as long as the list is used, as static ones do.
Page::Page(const char* inName, void (*inDraw)(VPainter&)) : name(inName), draw(inDraw) { Pages().push_back(this); }

// Leaves its font, size, colour and pen position in the painter; callers set their own again
// afterwards.
void DrawNote(VPainter& ioPainter, int32_t inX, int32_t inY, std::u16string_view inText, double inSize) {
    ioPainter.SetFont(kSystemFont);
    ioPainter.SetFontSize(inSize);
    ioPainter.SetTextColorDirect(GetThemeColor(platform::ThemeColor::kGlyph));
    ioPainter.MoveTo(inX, inY);
    ioPainter.DrawTextRun(inText);
}

static void DrawPage(VPainter& ioPainter, const Page& inPage) {
    const std::u16string name = platform::ToUTF16(inPage.name);
    DrawNote(ioPainter, Page::kMargin, 52, name, 22);
    // Otherwise the page would start with the font, size and colour of its title.
    ioPainter.ResetState();
    inPage.draw(ioPainter);
}

static void WriteImage(const Page& inPage, const std::filesystem::path& inFolder, int32_t inScale) {
    // Asked for at each call, as WriteThemed changes the theme between calls.
    const uint32_t ground = GetThemeColor(platform::ThemeColor::kMenuBackground);
    const auto image = platform::NewImagePort(Page::kWidth, Page::kHeight, ground, inScale);
    VPainter painter(image.get());
    DrawPage(painter, inPage);
    platform::WritePNG(*image, inFolder / (std::string(inPage.name) + ".png"));
}

// What shows the desktop's theme, and the forms, as another desktop has them.
static bool WriteThemed(const std::filesystem::path& inForms, const std::filesystem::path& inFolder,
                        const platform::Theme& inTheme, int32_t inScale) {
    std::filesystem::create_directories(inFolder);
    // Throws std::bad_cast if the desktop is not a scripted one, as only that can change its theme
    // and scale here.
    auto& desktop = dynamic_cast<platform::ScriptedDesktop&>(platform::Desktop::Current());
    const platform::Theme usual = platform::CurrentTheme();
    desktop.ChangeTheme(inTheme);
    desktop.SetScale(inScale);
    for (const Page* page : Pages()) {
        // A string_view compares the characters, where == on the bare pointers would compare
        // addresses. The prefixes let longer names in, too, such as one that begins with "Looks 1"
        // and goes on.
        const std::string_view name = page->name;
        if (name == "Controls" || name.starts_with("Looks 1") || name.starts_with("Menus 5"))
            WriteImage(*page, inFolder, inScale);
    }
    // The result is kept until the scale and the theme are set back, so that this happens also
    // when the forms fail.
    const bool done = DrawForms(inForms, inFolder / "forms");
    desktop.SetScale(1);
    desktop.ChangeTheme(usual);
    return done;
}

// Draws each page twice, into an image of its own and onto a page of one PDF. When the document
// can't be begun, it returns before the first image is written.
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
        WriteImage(*page, inFolder, 1);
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
    // The order of the list depends on how the files were linked; sorting by name gives the PDF
    // the same order each time.
    std::sort(Pages().begin(), Pages().end(),
              [](const Page* a, const Page* b) { return std::string_view(a->name) < b->name; });

    host::StandInHost host;
    InitLibrary(host.StartBlock());
    // The link leads to the running program, so the forms are found beside it from any working
    // directory: for /opt/x/vergo-gallery, it is /opt/x/Forms.
    const std::filesystem::path forms = std::filesystem::read_symlink("/proc/self/exe").replace_filename("Forms");
    // Stops at the first step that fails; the steps after it write nothing.
    const bool done = Write(folder) && DrawForms(forms, folder / "forms") &&
                      WriteThemed(forms, folder / "dark", {.isDark = true}, 1) &&
                      WriteThemed(forms, folder / "fine", {}, 2);
    DeinitLibrary();
    if (!done) std::fprintf(stderr, "the gallery in %s is incomplete\n", argv[1]);
    return done ? 0 : 1;
}
