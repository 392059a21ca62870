/*
 * Looks a kind up in gFileFormats; the first row that lists it among its four kinds is the answer.
 */
#include "document/xVergoFileFormats.h"

#include <algorithm>

const xVergoFileFormat* FindFileFormat(oldpack::VCode inKind) {
    if (!inKind) return nullptr; // unused places in a row
    const auto found = std::ranges::find_if(
        gFileFormats, [&](const xVergoFileFormat& format) { return std::ranges::count(format.kinds, inKind) > 0; });
    return found == gFileFormats.end() ? nullptr : &*found;
}
