// An area of any outline, on whole coordinates: clips, update areas, masks.
#pragma once

#include "Platform/Geometry.h"

#include <memory>
#include <vector>

typedef struct _cairo_region cairo_region_t;

namespace platform {

class Region {
public:
    Region() = default; // empty
    explicit Region(const Rect& inRect);
    explicit Region(const std::vector<Rect>& inRects); // their union
    Region(const Region& inOther);
    Region(Region&& inOther) noexcept = default;
    Region& operator=(Region inOther) noexcept;
    ~Region() = default;

    bool IsEmpty() const;
    bool IsRect() const; // or empty
    Rect Bounds() const;
    bool Contains(Point inPoint) const;
    bool Intersects(const Rect& inRect) const;
    std::vector<Rect> Rects() const; // in bands from top to bottom, each band from left to right, none touching

    void Unite(const Region& inOther);
    void Intersect(const Region& inOther);
    void Subtract(const Region& inOther);
    void Offset(int32_t inDX, int32_t inDY);
    void Map(const Rect& inFrom, const Rect& inTo); // scales the outline

    // What lies within that distance of the outline, inside it.
    Region Border(int32_t inWidth) const;

    bool operator==(const Region& inOther) const;

private:
    struct Destroy {
        void operator()(cairo_region_t* inRegion) const;
    };

    std::unique_ptr<cairo_region_t, Destroy> fRegion; // null is empty
};

} // namespace platform
