#include "Platform/desktop/Printers.h"

#include "Platform/text/Unicode.h"

#include <cups/cups.h>
#include <memory>

namespace platform {

std::vector<Printer> FindPrinters() {
    cups_dest_t* found = nullptr;
    const int count = cupsGetDests(&found);
    std::vector<Printer> printers;
    for (int i = 0; i < count; i++) {
        const char* title = cupsGetOption("printer-info", found[i].num_options, found[i].options);
        const bool isNamed = title && *title;
        printers.push_back({found[i].name, ToUTF16(isNamed ? title : found[i].name), found[i].is_default != 0});
    }
    cupsFreeDests(count, found);
    return printers;
}

std::optional<UnprintableEdges> FindUnprintableEdges(const std::string& inPrinter, int32_t inWidth, int32_t inHeight) {
    const auto freePrinter = [](cups_dest_t* printer) { cupsFreeDests(1, printer); };
    const std::unique_ptr<cups_dest_t, decltype(freePrinter)> printer(
        cupsGetNamedDest(nullptr, inPrinter.empty() ? nullptr : inPrinter.c_str(), nullptr), freePrinter);
    if (!printer) return std::nullopt;
    const std::unique_ptr<cups_dinfo_t, decltype(&cupsFreeDestInfo)> info(cupsCopyDestInfo(nullptr, printer.get()),
                                                                          cupsFreeDestInfo);
    cups_size_t size{};
    if (!info ||
        !cupsGetDestMediaBySize(nullptr, printer.get(), info.get(), inWidth, inHeight, CUPS_MEDIA_FLAGS_DEFAULT, &size))
        return std::nullopt;
    return UnprintableEdges{size.left, size.top, size.right, size.bottom};
}

} // namespace platform
