#include "document/xVergoFileFormats.h"

#include <vector>

static std::vector<std::span<const xVergoFileFormat>>& GetFormats() {
    static std::vector<std::span<const xVergoFileFormat>> formats;
    return formats;
}

void AddFileFormats(std::span<const xVergoFileFormat> inFormats) { GetFormats().push_back(inFormats); }

const xVergoFileFormat* FindFileFormat(oldpack::VCode inKind) {
    for (const auto formats : GetFormats())
        for (const xVergoFileFormat& format : formats)
            if (format.kind == inKind) return &format;
    return nullptr;
}
