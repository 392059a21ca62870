/*
 * Divides an extent into bands in two directions, side by side and stacked, with a bar of fixed
 * thickness between neighbours. Lengths are kept as fractions and turned into whole positions in
 * one place, from which band lengths and the hit test are derived, so neighbours meet without
 * gaps. Indices must name existing bands.
 */
#include "views/VSplitGrid.h"

#include <algorithm>
#include <cmath>

namespace oldpack {

int32_t VSplitGrid::GetStart(VSplit inSplit, int32_t inIndex) const {
    double start = 0;
    for (int32_t i = 0; i < inIndex; i++) start += fBands[inSplit][size_t(i)].length;
    // The sum is rounded, not the single lengths, so errors do not pile up: three bands of 33.4
    // end at 100, not 99.
    return int32_t(std::lround(start)) + inIndex * kSplitThickness;
}

int32_t VSplitGrid::GetLength(VSplit inSplit, int32_t inIndex) const {
    return std::max(GetStart(inSplit, inIndex + 1) - kSplitThickness - GetStart(inSplit, inIndex), 0);
}

void VSplitGrid::AddBar(VSplit inSplit, int32_t inIndex, int32_t inPosition, bool inFixed) {
    auto& bands = fBands[inSplit];
    bands[size_t(inIndex)].length = GetLength(inSplit, inIndex) - inPosition - kSplitThickness;
    bands.insert(bands.begin() + inIndex, {double(inPosition), inFixed});
}

void VSplitGrid::DeleteBar(VSplit inSplit, int32_t inIndex) {
    auto& bands = fBands[inSplit];
    bands[size_t(inIndex)].length += bands[size_t(inIndex) + 1].length + kSplitThickness;
    bands.erase(bands.begin() + inIndex + 1);
}

void VSplitGrid::MoveBar(VSplit inSplit, int32_t inIndex, int32_t inPosition) {
    const int32_t both = GetLength(inSplit, inIndex) + GetLength(inSplit, inIndex + 1);
    fBands[inSplit][size_t(inIndex)].length = inPosition;
    fBands[inSplit][size_t(inIndex) + 1].length = both - inPosition;
}

void VSplitGrid::Fit(VSplit inSplit, int32_t inExtent) {
    auto& bands = fBands[inSplit];
    double room = inExtent - kSplitThickness * (Count(inSplit) - 1), shared = 0;
    // Fixed bands come off the room and the others share the rest in proportion: with 400 left,
    // bands of 50 and 150 become 100 and 300.
    for (const Band& band : bands) (band.isFixed ? room : shared) += band.isFixed ? -band.length : band.length;
    if (std::ranges::all_of(bands, &Band::isFixed))
        bands.back().length = std::max(bands.back().length + room, 0.0);
    else
        for (Band& band : bands)
            if (!band.isFixed) band.length = std::max(shared > 0 ? band.length * room / shared : room, 0.0);
}

std::optional<VSplitGrid::Bar> VSplitGrid::FindBar(const VPoint& inPoint) const {
    for (const VSplit split : {kSideBySide, kStacked})
        for (int32_t next = 1; next < Count(split); next++) {
            // A bar lies just before the start of the band after it, so it is hit at distances
            // from 1 to its thickness.
            const int32_t distance = GetStart(split, next) - Along(split, inPoint);
            if (distance > 0 && distance <= kSplitThickness) return Bar{split, next - 1};
        }
    return std::nullopt;
}

} // namespace oldpack
