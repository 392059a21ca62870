// An area of any outline, on whole coordinates: clips, update areas, masks.
#pragma once

#include "Platform/Geometry.h"

#include <memory>
#include <vector>

namespace platform {

class Region {
public:
    Region() = default; // empty
    explicit Region(const Rect& inRect);

    bool IsEmpty() const;
    Rect Bounds() const;
    bool Contains(Point inPoint) const;
    bool Intersects(const Rect& inRect) const;
    std::vector<Rect> Rects() const;

    void Unite(const Region& inOther);
    void Intersect(const Region& inOther);
    void Subtract(const Region& inOther);
    void Offset(int32_t inDX, int32_t inDY);
    void Map(const Rect& inFrom, const Rect& inTo); // scales the outline

    bool operator==(const Region& inOther) const;

private:
    std::vector<Rect> fRects; // in bands from top to bottom, each band from left to right, none touching
};

} // namespace platform
