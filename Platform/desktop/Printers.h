// The printers that this machine's user can print on. A print server that is silent holds nobody up for more than
// seconds.
#pragma once

#include "Platform/files/Files.h"

#include <cstdint>
#include <cstdio>
#include <optional>
#include <string>
#include <vector>

namespace platform {

struct Printer {
    std::string name; // for PrintOptions
    std::u16string title;
    bool isDefault = false;
};

std::vector<Printer> FindPrinters();

// In hundredths of a millimetre, on paper that stands upright. A printer leaves these edges white.
struct UnprintableEdges {
    int32_t left = 0, top = 0, right = 0, bottom = 0;
};

// What a printer prints sheets of some size on.
struct PrinterPaper {
    enum Fit { kSame, kLarger, kSmaller }; // the sheet stands in the middle, or is made smaller

    int32_t width = 0, height = 0;
    UnprintableEdges edges{};
    Fit fit = kSame;
};
std::optional<PrinterPaper> FindPrinterPaper(const std::string& inPrinter, int32_t inWidth, int32_t inHeight);
bool PrintsOnBothSides(const std::string& inPrinter); // as its user has it

struct PrinterJob {
    std::string printer{}, title{}; // an empty printer is the user's usual one
    int32_t copies = 1;
    bool colored = true;
    int32_t width = 0, height = 0; // of its sheets, in hundredths of a millimetre
};

// Prints a PDF file, which it closes. What fails is not printed later: a server that becomes silent gets the end of the
// document no more. One that has all of it may take its time to confirm it. The user may press Escape before.
FileError SendToPrinter(const PrinterJob& inJob, std::FILE* inDocument);

} // namespace platform
