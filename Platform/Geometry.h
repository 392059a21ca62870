// Places on the desktop and in ports: y grows downwards, one unit is one point.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace platform {

// A coordinate that stops at the ends of its range.
constexpr int32_t Limited(int64_t inValue) { return int32_t(std::clamp<int64_t>(inValue, INT32_MIN, INT32_MAX)); }

struct Point {
    int32_t x = 0, y = 0;
    bool operator==(const Point&) const = default;
};

// The right and bottom edges lie outside.
struct Rect {
    int32_t left = 0, top = 0, right = 0, bottom = 0;

    int32_t Width() const { return Limited(int64_t(right) - left); }
    int32_t Height() const { return Limited(int64_t(bottom) - top); }
    bool IsEmpty() const { return right <= left || bottom <= top; }
    int64_t Area() const { return IsEmpty() ? 0 : int64_t(Width()) * Height(); }
    bool Contains(Point inPoint) const {
        return inPoint.x >= left && inPoint.x < right && inPoint.y >= top && inPoint.y < bottom;
    }
    bool operator==(const Rect&) const = default;
};

inline Rect Intersection(const Rect& inA, const Rect& inB) {
    const Rect both{std::max(inA.left, inB.left), std::max(inA.top, inB.top), std::min(inA.right, inB.right),
                    std::min(inA.bottom, inB.bottom)};
    return both.IsEmpty() ? Rect{} : both;
}

// Where a rectangle comes to lie when the space around it is scaled from one rectangle to another, not an empty one.
inline Rect MapRect(const Rect& inRect, const Rect& inFrom, const Rect& inTo) {
    const auto map = [](int32_t value, int32_t from, int32_t fromEnd, int32_t to, int32_t toEnd) {
        const double scale = (double(toEnd) - to) / (double(fromEnd) - from);
        return int32_t(std::clamp(std::round((double(value) - from) * scale) + to, -1e9, 1e9));
    };
    return {map(inRect.left, inFrom.left, inFrom.right, inTo.left, inTo.right),
            map(inRect.top, inFrom.top, inFrom.bottom, inTo.top, inTo.bottom),
            map(inRect.right, inFrom.left, inFrom.right, inTo.left, inTo.right),
            map(inRect.bottom, inFrom.top, inFrom.bottom, inTo.top, inTo.bottom)};
}

// The smallest rectangle around both; an empty one adds nothing.
inline Rect Union(const Rect& inA, const Rect& inB) {
    if (inA.IsEmpty()) return inB;
    if (inB.IsEmpty()) return inA;
    return {std::min(inA.left, inB.left), std::min(inA.top, inB.top), std::max(inA.right, inB.right),
            std::max(inA.bottom, inB.bottom)};
}

} // namespace platform
