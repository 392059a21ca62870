#include "Platform/drawing/PagePort.h"

#include <cairo.h>

namespace platform {

PagePort::PagePort(cairo_surface_t* inPage, const Rect& inBounds, double inLeft, double inTop, double inScale)
    : CairoPort(cairo_surface_reference(inPage), inBounds) {
    cairo_translate(fContext, inLeft, inTop);
    cairo_scale(fContext, inScale, inScale);
    fClip = {}; // a page reaches further than its port
    SetClip(Region(inBounds));
}

} // namespace platform
