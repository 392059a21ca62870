#include "Platform/desktop/Printers.h"

#include "Platform/text/Unicode.h"

#include <cups/cups.h>
#include <memory>

namespace platform {

using Server = std::unique_ptr<http_t, decltype(&httpClose)>;

// Null when there is none. One that doesn't answer is given up after seconds.
static Server Connect() {
    constexpr int seconds = 3;
    Server server(
        httpConnect2(cupsServer(), ippPort(), nullptr, AF_UNSPEC, cupsEncryption(), 1, seconds * 1000, nullptr),
        httpClose);
    if (server)
        httpSetTimeout(
            server.get(), seconds, [](http_t*, void*) { return 0; }, nullptr);
    return server;
}

std::vector<Printer> FindPrinters() {
    const Server server = Connect();
    if (!server) return {};
    cups_dest_t* found = nullptr;
    const int count = cupsGetDests2(server.get(), &found);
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
    const Server server = Connect();
    if (!server) return std::nullopt;
    const auto freePrinter = [](cups_dest_t* printer) { cupsFreeDests(1, printer); };
    const std::unique_ptr<cups_dest_t, decltype(freePrinter)> printer(
        cupsGetNamedDest(server.get(), inPrinter.empty() ? nullptr : inPrinter.c_str(), nullptr), freePrinter);
    if (!printer) return std::nullopt;
    const std::unique_ptr<cups_dinfo_t, decltype(&cupsFreeDestInfo)> info(cupsCopyDestInfo(server.get(), printer.get()),
                                                                          cupsFreeDestInfo);
    cups_size_t size{};
    if (!info || !cupsGetDestMediaBySize(server.get(), printer.get(), info.get(), inWidth, inHeight,
                                         CUPS_MEDIA_FLAGS_DEFAULT, &size))
        return std::nullopt;
    return UnprintableEdges{size.left, size.top, size.right, size.bottom};
}

} // namespace platform
