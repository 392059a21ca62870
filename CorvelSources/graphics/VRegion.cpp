/*
 * Places, sizes and tests a region by its bounding rectangle: moves are offsets from the present
 * corner, and size changes map the old bounds onto the new.
 */
#include "graphics/VRegion.h"

namespace oldpack {

bool VRegion::ContainsLocal(const VPoint& inPoint) const {
    const VRect bounds = GetBounds();
    return Contains({bounds.left + inPoint.x, bounds.top + inPoint.y});
}

void VRegion::SetPosition(int32_t inLeft, int32_t inTop) {
    const VRect bounds = GetBounds();
    Offset(inLeft - bounds.left, inTop - bounds.top);
}

void VRegion::SetSize(int32_t inWidth, int32_t inHeight) {
    const VRect bounds = GetBounds();
    fRegion.Map(bounds.ToPlatform(), VRect(bounds.left, bounds.top, inWidth, inHeight).ToPlatform());
}

void VRegion::Inset(int32_t inDX, int32_t inDY) {
    VRect bounds = GetBounds();
    const platform::Rect before = bounds.ToPlatform();
    bounds.Inset(inDX, inDY);
    // The shape is scaled into the smaller bounds, not trimmed along its outline: with bounds 0 to
    // 100 and an inset of 10, an inner edge at 20 goes to 26.
    if (bounds.IsEmpty())
        SetEmpty();
    else
        fRegion.Map(before, bounds.ToPlatform());
}

} // namespace oldpack
