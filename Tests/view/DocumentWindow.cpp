/*
 * Runs host programs one line at a time against a form and checks the window's pixels after each.
 * Run hands a line to the host language, then CheckPixels copies the window's image, has
 * everything redrawn and compares the two copies. The lookups go through the script variable form,
 * which the constructor sets, so programs must keep it pointing at the form.
 */
#include "DocumentWindow.h"

#include "Host/Scripts.h"
#include "support/Package.h"

#include "text/xVergoTextExtraction.h"

#include <cairo.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <sstream>

using namespace oldpack;
using platform::Desktop;

// Going through Run means that the first drawing of the form is checked too. A line break in
// inForm would split the statement, as Run takes each line by itself.
DocumentWindow::DocumentWindow(const std::string& inForm) : fPlugIn(host, EnterPackage) {
    Run("form = host.form" + inForm);
}

xVergoPlugIn* DocumentWindow::FindArea(const char* inName) {
    const std::string ref = Evaluate(std::string("form.") + inName);
    // std::stoi throws if the form gives no number under this name; an area of another type comes
    // back as null.
    return dynamic_cast<xVergoPlugIn*>(gPackage->FindArea(std::stoi(ref)));
}

std::string DocumentWindow::GetText(const char* inName) {
    VText text;
    WritePlainText(GetDocument(inName).GetEngine(), text, false, false);
    std::string lines = text.ToUTF8();
    std::ranges::replace(lines, '\r', '\n');
    return lines;
}

platform::Window& DocumentWindow::GetWindow() {
    return *Desktop::Current().GetWindows().front(); // the form's lies behind all others
}

void DocumentWindow::Resize(int32_t inWidth, int32_t inHeight) {
    const platform::Rect& old = GetWindow().GetBounds();
    GetWindow().SetBounds({old.left, old.top, old.left + inWidth, old.top + inHeight});
    host::Script().Post({.kind = platform::Event::kResized, .window = GetWindow().GetRef()});
}

// The surface borrows the bytes of ioPixels, which must have the format, size and stride of
// inLike.
static void WritePicture(const char* inPath, std::string& ioPixels, cairo_surface_t* inLike) {
    cairo_surface_t* const image = cairo_image_surface_create_for_data(
        reinterpret_cast<unsigned char*>(ioPixels.data()), cairo_image_surface_get_format(inLike),
        cairo_image_surface_get_width(inLike), cairo_image_surface_get_height(inLike),
        cairo_image_surface_get_stride(inLike));
    cairo_surface_write_to_png(image, inPath);
    cairo_surface_destroy(image);
}

std::string ReadPixels(const platform::Port& inPort) {
    cairo_surface_t* const image = inPort.Image();
    // Cairo may still hold drawing back; flushing brings it into the memory read below.
    cairo_surface_flush(image);
    return {reinterpret_cast<const char*>(cairo_image_surface_get_data(image)),
            size_t(cairo_image_surface_get_stride(image) * cairo_image_surface_get_height(image))};
}

std::string DocumentWindow::GetPixels() { return ReadPixels(GetWindow().GetPort()); }

// Soft edges of shapes, and large letters, that are drawn in parts can be a shade off along the cut.
static bool LookAlike(const char* inPixel, const char* inOther) {
    constexpr int32_t shade = 16;
    return std::equal(inPixel, inPixel + 4, inOther, [](char one, char other) {
        // Through uint8_t, since char may be signed: 127 and 128 would otherwise lie 255 apart,
        // not 1.
        return std::abs(int32_t(uint8_t(one)) - int32_t(uint8_t(other))) <= shade;
    });
}

// Leaves the window freshly drawn, so old pixels from one step are not blamed on the next.
void CheckPixels(platform::Window& inWindow, const std::string& inAfter) {
    const platform::Port& port = inWindow.GetPort();
    std::string shown = ReadPixels(port);
    inWindow.Invalidate(platform::Region(port.Bounds()));
    for (platform::Event event; Desktop::Current().NextEvent(event, 0);) Desktop::Current().Dispatch(event);
    std::string drawn = ReadPixels(port);
    if (drawn == shown) return;
    const auto stride = size_t(cairo_image_surface_get_stride(port.Image()));
    platform::Rect wrong;
    int32_t count = 0;
    for (size_t i = 0; i < shown.size(); i += 4)
        if (!LookAlike(&shown[i], &drawn[i])) {
            // With a stride of 2400, byte 4808 is x 2, y 2.
            const auto x = int32_t(i % stride / 4), y = int32_t(i / stride);
            wrong = Union(wrong, {x, y, x + 1, y + 1});
            count++;
        }
    constexpr int32_t kTouchingLetters = 6; // blend in one way or another, as their clip is
    if (count <= kTouchingLetters) return;
    WritePicture("shown.png", shown, port.Image());
    WritePicture("drawn.png", drawn, port.Image());
    ADD_FAILURE() << inAfter << "\nleaves old pixels at " << wrong.left << ", " << wrong.top << " to " << wrong.right
                  << ", " << wrong.bottom;
}

void DocumentWindow::Run(const std::string& inProgram) {
    std::istringstream lines(inProgram);
    for (std::string line; std::getline(lines, line);) {
        if (line.find_first_not_of(' ') == std::string::npos) continue;
        // The idle call has its own line, so that a comment ending the program's line can't
        // swallow it.
        host.GetLanguage().Run(line + "\nhost.idle(20)", line);
        EXPECT_EQ(host.GetLanguage().TakeMethodError(), "") << line;
        // The line may have closed the last window, and GetWindow needs one.
        if (!Desktop::Current().GetWindows().empty()) CheckPixels(GetWindow(), line);
    }
}
