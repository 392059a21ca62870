// Points, boxes and lines in 32-bit coordinates: y grows downwards, one unit is one point. The right and bottom edges
// lie just outside.
#pragma once

#include "Platform/Geometry.h"

#include <cstdlib>

namespace oldpack {

class VPoint {
public:
    constexpr VPoint() = default;
    constexpr VPoint(int32_t inX, int32_t inY) : x(inX), y(inY) {}
    constexpr bool operator==(const VPoint&) const = default;

    void SetPosition(int32_t inX, int32_t inY) { x = inX, y = inY; }
    void Offset(int32_t inDX, int32_t inDY) { x += inDX, y += inDY; }

    int32_t x = 0, y = 0;
};

// The box that every shape has.
class VShape {
public:
    constexpr VShape() = default;
    constexpr VShape(int32_t inLeft, int32_t inTop, int32_t inWidth, int32_t inHeight) // negative sizes turn positive
        : left(inLeft), top(inTop), width(inWidth < 0 ? -inWidth : inWidth),
          height(inHeight < 0 ? -inHeight : inHeight) {}
    constexpr bool operator==(const VShape&) const = default;

    int32_t GetRight() const { return platform::Limited(int64_t(left) + width); }
    int32_t GetBottom() const { return platform::Limited(int64_t(top) + height); }
    bool IsEmpty() const { return width < 1 || height < 1; }

    void SetPosition(int32_t inLeft, int32_t inTop) { left = inLeft, top = inTop; }
    void SetSize(int32_t inWidth, int32_t inHeight) { width = inWidth, height = inHeight; } // as they are
    void SetBounds(int32_t inLeft, int32_t inTop, int32_t inWidth, int32_t inHeight) {
        SetPosition(inLeft, inTop);
        SetSize(inWidth, inHeight);
    }
    void SetEmpty() { SetBounds(0, 0, 0, 0); }
    void Offset(int32_t inDX, int32_t inDY) { left += inDX, top += inDY; }
    void Inset(int32_t inDX, int32_t inDY) { SetBounds(left + inDX, top + inDY, width - 2 * inDX, height - 2 * inDY); }

    bool Contains(const VPoint& inPoint) const { return ContainsLocal({inPoint.x - left, inPoint.y - top}); }
    bool ContainsLocal(const VPoint& inPoint) const { // measured from the top left corner
        return inPoint.x >= 0 && inPoint.x < width && inPoint.y >= 0 && inPoint.y < height;
    }
    bool Intersects(const VShape& inOther) const { // boxes that merely touch do
        return left <= inOther.GetRight() && inOther.left <= GetRight() && top <= inOther.GetBottom() &&
               inOther.top <= GetBottom();
    }

    int32_t left = 0, top = 0, width = 0, height = 0;
};

class VRect : public VShape {
public:
    using VShape::VShape;
    constexpr explicit VRect(const VShape& inShape) : VShape(inShape) {}
    explicit VRect(const platform::Rect& inRect) : VShape(inRect.left, inRect.top, inRect.Width(), inRect.Height()) {}

    platform::Rect ToPlatform() const { return {left, top, GetRight(), GetBottom()}; }

    // Keeps what lies in both; all 0 when nothing does.
    void Intersect(const VRect& inOther) { *this = VRect(Intersection(ToPlatform(), inOther.ToPlatform())); }
};

// A diagonal of its box.
class VLine : public VShape {
public:
    // A negative height makes the line rise.
    void SetSize(int32_t inWidth, int32_t inHeight) {
        fDown = inHeight >= 0;
        VShape::SetSize(inWidth, std::abs(inHeight));
    }
    void SetBounds(int32_t inLeft, int32_t inTop, int32_t inWidth, int32_t inHeight) {
        SetPosition(inLeft, inTop);
        SetSize(inWidth, inHeight);
    }
    bool IsDown() const { return fDown; } // from the top left corner to the bottom right one

private:
    bool fDown = false;
};

} // namespace oldpack
