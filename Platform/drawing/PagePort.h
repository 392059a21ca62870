// A page of a print job, or of any other vector surface: shapes stay vectors, text stays text, pens are as wide as
// asked for.
#pragma once

#include "Platform/drawing/CairoPort.h"

namespace platform {

class PagePort : public CairoPort {
public:
    // The surface stays its owner's, who shows the page when the port is gone. The port's origin lies at a point of the
    // page, in the surface's units (points, for a PDF file); the scale enlarges all that is drawn.
    PagePort(cairo_surface_t* inPage, const Rect& inBounds, double inLeft = 0, double inTop = 0, double inScale = 1);

    PortKind Kind() const override { return PortKind::kPrinter; }
};

} // namespace platform
