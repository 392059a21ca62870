// The printers that this machine's user can print on.
#pragma once

#include <cstdint>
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
std::optional<UnprintableEdges> FindUnprintableEdges(const std::string& inPrinter, int32_t inWidth, int32_t inHeight);

} // namespace platform
