// An area of any outline, in 32-bit coordinates. A rectangle passes for a region wherever one is asked for.
#pragma once

#include "Platform/drawing/Region.h"
#include "graphics/VRect.h"

namespace oldpack {

class VRegion {
public:
    VRegion() = default; // empty
    VRegion(const VRect& inRect) : fRegion(inRect.ToPlatform()) {}
    explicit VRegion(platform::Region inRegion) : fRegion(std::move(inRegion)) {}
    bool operator==(const VRegion&) const = default;

    bool IsEmpty() const { return fRegion.IsEmpty(); }
    VRect GetBounds() const { return VRect(fRegion.Bounds()); }
    bool Contains(const VPoint& inPoint) const { return fRegion.Contains({inPoint.x, inPoint.y}); }
    bool ContainsLocal(const VPoint& inPoint) const; // measured from the top left corner of its bounds
    bool Intersects(const VRect& inRect) const { return fRegion.Intersects(inRect.ToPlatform()); }

    void Offset(int32_t inDX, int32_t inDY) { fRegion.Offset(inDX, inDY); }
    void SetPosition(int32_t inLeft, int32_t inTop);
    void SetSize(int32_t inWidth, int32_t inHeight); // scales the outline
    void Inset(int32_t inDX, int32_t inDY);          // likewise
    void SetEmpty() { fRegion = {}; }

    void Union(const VRegion& inOther) { fRegion.Unite(inOther.fRegion); }
    void Intersect(const VRegion& inOther) { fRegion.Intersect(inOther.fRegion); }
    void Difference(const VRegion& inOther) { fRegion.Subtract(inOther.fRegion); }

    const platform::Region& ToPlatform() const { return fRegion; }

private:
    platform::Region fRegion;
};

} // namespace oldpack
