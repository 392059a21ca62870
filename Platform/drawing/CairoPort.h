// What ports that Cairo draws on have in common: an image covers whole pixels, a page keeps shapes as vectors.
#pragma once

#include "Platform/drawing/Port.h"
#include "Platform/text/TextLayout.h"

#include <memory>

typedef struct _cairo cairo_t;

namespace platform {

// A colour as Cairo's images have it.
constexpr uint32_t ToPixel(Color inColor) {
    return 0xFF000000 | (inColor & 0xFF) << 16 | (inColor & 0xFF00) | (inColor >> 16 & 0xFF);
}

int32_t ImageScale(cairo_surface_t* inImage);     // its pixels in a unit: several for ports on fine screens
Rect ImageBounds(cairo_surface_t* inImage);       // in units
Rect Scaled(const Rect& inRect, int32_t inScale); // from units to pixels

class CairoPort : public Port {
public:
    CairoPort(cairo_surface_t* inSurface, const Rect& inBounds); // takes the surface over
    ~CairoPort() override;
    CairoPort(const CairoPort&) = delete;
    CairoPort& operator=(const CairoPort&) = delete;

    Rect Bounds() const override { return fBounds; }
    void SetClip(const Region& inClip) override;

    void FillRect(const Rect& inRect, const Ink& inInk) override;
    void FrameRect(const Rect& inRect, double inPen, const Ink& inInk) override;
    void DrawLine(Point inFrom, Point inTo, double inPen, const Ink& inInk) override;
    void FillPolygon(std::span<const Point> inPoints, const Ink& inInk) override;
    void FramePolygon(std::span<const Point> inPoints, double inPen, const Ink& inInk) override;
    void FillRegion(const Region& inRegion, const Ink& inInk) override;
    void FrameRegion(const Region& inRegion, double inPen, const Ink& inInk) override;
    void FillArc(const Rect& inRect, double inStart, double inSweep, const Ink& inInk) override;
    void FrameArc(const Rect& inRect, double inStart, double inSweep, double inPen, const Ink& inInk) override;
    void FillRoundRect(const Rect& inRect, int32_t inOvalWidth, int32_t inOvalHeight, const Ink& inInk) override;
    void FrameRoundRect(const Rect& inRect, int32_t inOvalWidth, int32_t inOvalHeight, double inPen,
                        const Ink& inInk) override;
    void DrawGlyphs(const GlyphRun& inRun, double inX, double inY, Color inColor, Transfer inTransfer, double inScale,
                    double inDegrees) override;
    void CopyImage(cairo_surface_t* inImage, const Rect& inFrom, const Rect& inTo,
                   const CopyOptions& inOptions) override;

protected:
    virtual double PenWidth(double inPen) const { return inPen; }
    // Adds to the path what a pen covers on its way; every piece runs clockwise.
    virtual void AddLine(Point inFrom, Point inTo, double inPen);
    // Transfers that no operator of Cairo's gives exactly.
    virtual void CombineImage(cairo_surface_t* inImage, const Rect& inFrom, const Rect& inTo,
                              const CopyOptions& inOptions);

    void PaintImage(cairo_surface_t* inImage, const Rect& inFrom, const Rect& inTo, double inAlpha);

    cairo_surface_t* fSurface;
    cairo_t* fContext; // always clipped
    Rect fBounds;

private:
    void AddRects(const Region& inRegion);
    void AddRoundRect(const Rect& inRect, double inInset, double inOvalWidth, double inOvalHeight);
    void Fill(const Ink& inInk); // the path
    void NeedWhitePaper();

    void ShowPageText(); // before anything else is drawn, or the clip is another
    PageText fText;      // of one colour
    Color fTextColor = 0;
    bool fIsWhite = false; // the whole page, under what is drawn on it
};

} // namespace platform
