/*
 * Turns space around a paragraph into wider spacing of its lines, up to kMostLineSpacing.
 */
#include "formats/xVergoLineSpace.h"

#include <algorithm>

int32_t GetUsualLineHeight(const xVergoProperties& inLook) {
    constexpr int32_t height = 115, percent = 100;
    return std::max(inLook.GetProperty(PROP_SIZE) * height / percent, 1);
}

void AddLineSpace(xVergoProperties& ioParagraph, const xVergoProperties& inLook, int32_t inSpace, int64_t inLines) {
    constexpr int64_t tenths = 10;
    // In tenths of a usual line: space as high as one line adds 10 to a single line, or 5 to each
    // of two. inLines divides, so it must not be 0.
    const int64_t extra = std::max(inSpace, 0) * tenths / (kTwips * GetUsualLineHeight(inLook) * inLines);
    const int64_t spacing = ioParagraph.GetProperty(PROP_LINE_SPACING) + extra;
    ioParagraph.SetProperty(PROP_LINE_SPACING, int32_t(std::min<int64_t>(spacing, kMostLineSpacing)));
}
