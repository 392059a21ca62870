// What can be drawn on. A port is an image in memory (a window's or an offscreen one), a page of a print job, a picture
// that is being recorded, or nothing at all (for measuring); drawing code need not know which.
//
// Coordinates grow to the right and downwards; one unit is one pixel on an image and one point on paper. Shapes cover
// whole pixels, text is antialiased. A port keeps a clip and nothing else: every call says what to draw with.
#pragma once

#include "Platform/Geometry.h"
#include "Platform/drawing/Region.h"

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>

typedef struct _cairo_surface cairo_surface_t;

namespace platform {

class GlyphRun;

using Color = uint32_t; // 0x00BBGGRR

// How new pixels meet old ones.
enum class Transfer : uint8_t {
    kCopy,
    kOr,  // only where the source is set
    kXor, // inverts; doing it twice restores every pixel
    kClear,
    kNotCopy,
    kNotOr,
    kNotXor,
    kNotClear,
    kTransparent, // all but the pixels in the background colour
    kBlend,       // by a level from 0 (keeps the old) to 255 (copies)
};

using Pattern = std::array<uint8_t, 8>; // a byte a row, the top bit leftmost; set bits take the foreground colour
constexpr Pattern kSolid = {255, 255, 255, 255, 255, 255, 255, 255};

struct DestroySurface {
    void operator()(cairo_surface_t* inSurface) const;
};
using ImagePtr = std::unique_ptr<cairo_surface_t, DestroySurface>;

// Pixels row by row, as an image.
constexpr Color kNoColor = 0xFF000000; // transparent
ImagePtr NewImage(int32_t inWidth, std::span<const Color> inPixels);
struct Resolution { // in dots an inch
    double x = 72, y = 72;
    bool operator==(const Resolution&) const = default;
};
// An image in one of the formats of the world. That of a JPEG carries the file's bytes with it, so that a page or a
// recorded picture can take them as they are.
ImagePtr DecodeImage(std::span<const uint8_t> inBytes, Resolution* outResolution = nullptr);
void SwapLightAndDark(cairo_surface_t* ioImage); // for dark grounds; hues stay
void TurnInkWhite(cairo_surface_t* ioImage);     // for strong colours below, which show through what was light

struct Ink {
    Color fore = 0;
    Color back = 0xFFFFFF;
    Pattern pattern = kSolid;
    Transfer transfer = Transfer::kCopy;
};

struct CopyOptions {
    Transfer transfer = Transfer::kCopy;
    Color back = 0xFFFFFF; // kTransparent leaves it out
    uint8_t blend = 128;
    const Region* mask = nullptr; // in the destination's coordinates
};

// Pens are as wide as asked for on paper, and whole pixels elsewhere.
constexpr int32_t PenPixels(double inPen) { return inPen > 0 ? int32_t(std::min(inPen, 32767.0) + 0.99) : 0; }

enum class PortKind : uint8_t { kImage, kMeasuring, kPrinter, kPicture };

class Port {
public:
    virtual ~Port() = default;

    virtual PortKind Kind() const = 0;
    virtual Rect Bounds() const = 0;

    const Region& Clip() const { return fClip; }
    virtual void SetClip(const Region& inClip) { fClip = inClip; }

    virtual void FillRect(const Rect& inRect, const Ink& inInk) = 0;
    virtual void FrameRect(const Rect& inRect, double inPen, const Ink& inInk) = 0;
    virtual void DrawLine(Point inFrom, Point inTo, double inPen,
                          const Ink& inInk) = 0; // the pen hangs right and below
    virtual void FillPolygon(std::span<const Point> inPoints, const Ink& inInk) = 0;
    virtual void FramePolygon(std::span<const Point> inPoints, double inPen, const Ink& inInk) = 0;
    virtual void FillRegion(const Region& inRegion, const Ink& inInk) = 0;
    virtual void FrameRegion(const Region& inRegion, double inPen, const Ink& inInk) = 0;
    // Angles in degrees, clockwise from the top; 0 and 360 is the whole oval.
    virtual void FillArc(const Rect& inRect, double inStart, double inSweep, const Ink& inInk) = 0;
    virtual void FrameArc(const Rect& inRect, double inStart, double inSweep, double inPen, const Ink& inInk) = 0;
    virtual void FillRoundRect(const Rect& inRect, int32_t inOvalWidth, int32_t inOvalHeight, const Ink& inInk) = 0;
    virtual void FrameRoundRect(const Rect& inRect, int32_t inOvalWidth, int32_t inOvalHeight, double inPen,
                                const Ink& inInk) = 0;

    // Text that was laid out (Platform/Text layout), its baseline beginning at a point that need not be whole;
    // the scale enlarges glyphs and distances alike. Degrees turn it counter-clockwise about that point.
    virtual void DrawGlyphs(const GlyphRun& inRun, double inX, double inY, Color inColor, Transfer inTransfer,
                            double inScale = 1, double inDegrees = 0) = 0;

    // Pixels of an image, scaled from one rectangle to the other. Source and destination may be one port.
    virtual void CopyImage(cairo_surface_t* inImage, const Rect& inFrom, const Rect& inTo,
                           const CopyOptions& inOptions) = 0;
    // Moves pixels within a rectangle; what is uncovered takes the background colour.
    virtual void Scroll(const Rect& inRect, int32_t inDX, int32_t inDY, Color inBack) {}

    // The pixels of an image port, null for any other.
    virtual cairo_surface_t* Image() const { return nullptr; }
    virtual int32_t Scale() const { return 1; } // pixels in a unit

    // Draws a picture (see Pictures.h) into a rectangle. A recording port may take it over as it stands.
    virtual void DrawPicture(std::span<const uint8_t> inPicture, const Rect& inTo);

protected:
    Region fClip;
};

// Null when memory is out. The depth is always 32 bits.
// On a fine screen a unit has several pixels.
std::unique_ptr<Port> NewImagePort(int32_t inWidth, int32_t inHeight, Color inBack = 0xFFFFFF, int32_t inScale = 1);
std::unique_ptr<Port> NewMeasuringPort();

bool WritePNG(const Port& inPort, const std::string& inPath);

} // namespace platform
