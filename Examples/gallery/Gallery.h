// Pages that show what the library draws. To add one, write a function in a file of this folder and name it:
//
//     static void DrawShapes(oldpack::VPainter& ioPainter) { ... }
//     static const Page kShapes("Shapes", DrawShapes);
//
// vergo-gallery writes every page as an image and all of them as one PDF file, and each form of a dialog as an image.
// What shows controls is drawn again in a dark theme and for a fine screen.
#pragma once

#include "graphics/VPainter.h"

#include <filesystem>

class Page {
public:
    static constexpr int32_t kWidth = 842, kHeight = 595; // A4, lying
    static constexpr int32_t kMargin = 36;
    static constexpr int32_t kTop = 80; // where the page's own part begins, below its title

    Page(const char* inName, void (*inDraw)(oldpack::VPainter&));

    const char* name;
    void (*draw)(oldpack::VPainter&);
};

// Text as a page's own remarks are written: small, from the baseline, in one line.
void DrawNote(oldpack::VPainter& ioPainter, int32_t inX, int32_t inY, std::u16string_view inText, double inSize = 9);

bool DrawForms(const std::filesystem::path& inForms, const std::filesystem::path& inFolder);
