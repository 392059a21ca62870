/*
 * Keeps areas as cairo regions and combines them in place. A null pointer stands for the empty
 * area, so the methods test for it before they call cairo, and the set operations settle the null
 * cases themselves. Map and Border work on lists of rectangles instead and build a new region from
 * the result.
 */
#include "Platform/drawing/Region.h"

#include <cairo.h>

namespace platform {

// Far beyond anything drawn, and small enough for widths to fit.
constexpr int32_t kFarthest = 0x3FFFFFFF;

// Edges are clamped before they are subtracted: from INT32_MIN to INT32_MAX the width would
// overflow, but clamped it is 2 * 0x3FFFFFFF = 2147483646, which still fits.
static cairo_rectangle_int_t ToCairo(const Rect& inRect) {
    const auto limit = [](int32_t value) { return std::clamp(value, -kFarthest, kFarthest); };
    const int32_t left = limit(inRect.left), top = limit(inRect.top);
    return {left, top, limit(inRect.right) - left, limit(inRect.bottom) - top};
}

static Rect FromCairo(const cairo_rectangle_int_t& inRect) {
    return {inRect.x, inRect.y, inRect.x + inRect.width, inRect.y + inRect.height};
}

void Region::Destroy::operator()(cairo_region_t* inRegion) const { cairo_region_destroy(inRegion); }

Region::Region(const Rect& inRect) {
    if (inRect.IsEmpty()) return;
    const cairo_rectangle_int_t rect = ToCairo(inRect);
    fRegion.reset(cairo_region_create_rectangle(&rect));
}

Region::Region(const std::vector<Rect>& inRects) {
    std::vector<cairo_rectangle_int_t> rects;
    for (const Rect& rect : inRects)
        if (!rect.IsEmpty()) rects.push_back(ToCairo(rect));
    // The rectangles may overlap, as cairo merges them. With none left the pointer stays null.
    if (!rects.empty()) fRegion.reset(cairo_region_create_rectangles(rects.data(), int(rects.size())));
}

Region::Region(const Region& inOther) : fRegion(inOther.fRegion ? cairo_region_copy(inOther.fRegion.get()) : nullptr) {}

// The parameter is already a copy or a moved region, so assigning a region to itself does no harm.
Region& Region::operator=(Region inOther) noexcept {
    fRegion = std::move(inOther.fRegion);
    return *this;
}

// Emptiness has two forms: null, and a cairo region whose last rectangle was taken away by
// Subtract or Intersect.
bool Region::IsEmpty() const { return !fRegion || cairo_region_is_empty(fRegion.get()); }

bool Region::IsRect() const { return !fRegion || cairo_region_num_rectangles(fRegion.get()) <= 1; }

Rect Region::Bounds() const {
    if (IsEmpty()) return {};
    cairo_rectangle_int_t bounds;
    cairo_region_get_extents(fRegion.get(), &bounds);
    return FromCairo(bounds);
}

bool Region::Contains(Point inPoint) const {
    return fRegion && cairo_region_contains_point(fRegion.get(), inPoint.x, inPoint.y);
}

bool Region::Intersects(const Rect& inRect) const {
    if (!fRegion || inRect.IsEmpty()) return false;
    const cairo_rectangle_int_t rect = ToCairo(inRect);
    return cairo_region_contains_rectangle(fRegion.get(), &rect) != CAIRO_REGION_OVERLAP_OUT;
}

std::vector<Rect> Region::Rects() const {
    std::vector<Rect> rects(fRegion ? size_t(cairo_region_num_rectangles(fRegion.get())) : 0);
    for (size_t i = 0; i < rects.size(); i++) {
        cairo_rectangle_int_t rect;
        cairo_region_get_rectangle(fRegion.get(), int(i), &rect);
        rects[i] = FromCairo(rect);
    }
    return rects;
}

void Region::Unite(const Region& inOther) {
    if (!fRegion)
        *this = inOther;
    else if (inOther.fRegion)
        cairo_region_union(fRegion.get(), inOther.fRegion.get());
}

void Region::Intersect(const Region& inOther) {
    if (!inOther.fRegion)
        fRegion.reset();
    else if (fRegion)
        cairo_region_intersect(fRegion.get(), inOther.fRegion.get());
}

void Region::Subtract(const Region& inOther) {
    if (fRegion && inOther.fRegion) cairo_region_subtract(fRegion.get(), inOther.fRegion.get());
}

void Region::Offset(int32_t inDX, int32_t inDY) {
    if (fRegion) cairo_region_translate(fRegion.get(), inDX, inDY);
}

void Region::Map(const Rect& inFrom, const Rect& inTo) {
    if (IsEmpty() || inFrom.IsEmpty() || inFrom == inTo) return;
    std::vector<Rect> rects = Rects();
    // Rectangles are mapped one by one and may then overlap or vanish; the constructor merges them
    // and drops the empty ones.
    for (Rect& rect : rects) rect = MapRect(rect, inFrom, inTo);
    *this = Region(rects);
}

Region Region::Border(int32_t inWidth) const {
    if (IsEmpty() || inWidth < 1) return {};
    const auto grow = [inWidth](const Rect& rect) {
        return Rect{rect.left - inWidth, rect.top - inWidth, rect.right + inWidth, rect.bottom + inWidth};
    };
    // Growing the bounds leaves a margin outside even a plain rectangle. For 0..10 both ways and a
    // width of 2, that margin runs from -2 to 12; its pieces, grown by 2 again, reach 2 into the
    // region, and Intersect keeps just that frame. Holes count as outside too.
    Region outside(grow(Bounds()));
    outside.Subtract(*this);
    std::vector<Rect> reach = outside.Rects();
    for (Rect& rect : reach) rect = grow(rect);
    Region border(reach);
    border.Intersect(*this);
    return border;
}

bool Region::operator==(const Region& inOther) const {
    // Settled before cairo compares, so that null equals a region that was emptied later.
    if (IsEmpty() || inOther.IsEmpty()) return IsEmpty() == inOther.IsEmpty();
    return cairo_region_equal(fRegion.get(), inOther.fRegion.get());
}

} // namespace platform
