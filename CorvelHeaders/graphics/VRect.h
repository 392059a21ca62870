// Points and rectangles in 32-bit coordinates: y grows downwards, one unit is one point.
#pragma once

#include "core/VObject.h"

namespace oldpack {

class VPoint {
public:
    VPoint() = default;
    VPoint(int32_t inX, int32_t inY) : x(inX), y(inY) {}
    bool operator==(const VPoint&) const = default;

    int32_t x = 0, y = 0;
};

class VRect {
public:
    VRect() = default;
    VRect(int32_t inLeft, int32_t inTop, int32_t inWidth, int32_t inHeight)
        : left(inLeft), top(inTop), width(inWidth), height(inHeight) {}
    bool operator==(const VRect&) const = default;

    int32_t GetRight() const { return left + width; }
    int32_t GetBottom() const { return top + height; }
    bool IsEmpty() const { return width <= 0 || height <= 0; }

    int32_t left = 0, top = 0, width = 0, height = 0;
};

} // namespace oldpack
