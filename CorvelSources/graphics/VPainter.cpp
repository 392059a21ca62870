/*
 * Keeps the drawing state of a port and converts between local and port coordinates. Colours,
 * patterns and the origin live in the painter and are combined into an ink when one is needed,
 * while the clip lives in the port and is saved on a stack here. Origins and clips are pushed and
 * popped in pairs. An offscreen painter owns its image and attaches itself to it.
 */
#include "graphics/VPainter.h"

#include "views/VFrame.h"

#include <bit>
#include <cmath>

namespace oldpack {

VPainter::VPainter(platform::Port* inPort) : fPort(inPort) { ResetState(); }

void VPainter::AttachPort(platform::Port* inPort) {
    // Must come before fPort changes, as the buffering belongs to the old port. A null port just
    // detaches: origin, pen and colours stay as they are.
    EndBuffering();
    fPort = inPort;
    if (!inPort) return;
    fOrigin = {};
    fPen = {};
    fTextAngle = 0;
    ResetState();
}

// Leaves the origin, the clip and the stacks alone.
void VPainter::ResetState() {
    SetBackColor(kWhiteColor);
    SetFillColor(kBlackColor);
    SetLineColor(kBlackColor);
    SetTextColor(kBlackColor);
    fFillPattern = fLinePattern = platform::kSolid;
    fLineWidth = 1;
    fDrawingMode = 0;
    SetFont(kSmallSystemFont);
    fTextMode = 1;
}

// Drops saved entries without applying them: the port keeps its present clip.
void VPainter::ResetPort() {
    fOriginStack.Clear();
    fClipStack.Clear();
    fFontStack.Clear();
    fPenStack.Clear();
    fOrigin = {};
    fTextAngle = 0;
}

void VPainter::SetLook(int32_t inKind) {
    // Kinds 2 and 3 become 3, others from -1 up become 5, and lower ones change nothing.
    if (inKind >= -1) fLookKind = inKind == 2 || inKind == 3 ? 3 : 5;
}

// The sign is kept: 725 becomes 5 and -450 becomes -90. Infinite or undefined angles become 0.
void VPainter::SetTextAngle(double inDegrees) { fTextAngle = std::isfinite(inDegrees) ? std::fmod(inDegrees, 360) : 0; }

void VPainter::MakePattern(uint32_t inIndex, platform::Pattern& outPattern) {
    static constexpr platform::Pattern kPatterns[] = {
        {},
        {},
        {0x88, 0x22, 0x88, 0x22, 0x88, 0x22, 0x88, 0x22},
        {0xAA, 0x55, 0xAA, 0x55, 0xAA, 0x55, 0xAA, 0x55},
        {0x77, 0xDD, 0x77, 0xDD, 0x77, 0xDD, 0x77, 0xDD},
        platform::kSolid,
        platform::kSolid,
        {0xFF, 0, 0, 0, 0xFF, 0, 0, 0},
        {0x88, 0x88, 0x88, 0x88, 0x88, 0x88, 0x88, 0x88},
        {0xFF, 0x88, 0x88, 0x88, 0xFF, 0x88, 0x88, 0x88},
        {0x01, 0x02, 0x04, 0x08, 0x10, 0x20, 0x40, 0x80},
        {0x80, 0x40, 0x20, 0x10, 0x08, 0x04, 0x02, 0x01},
        {0x82, 0x44, 0x28, 0x10, 0x28, 0x44, 0x82, 0x01},
    };
    // An index above 12 leaves outPattern unchanged; 5 and 6 are both solid.
    if (inIndex < std::size(kPatterns)) outPattern = kPatterns[inIndex];
}

static platform::Transfer TransferOf(int16_t inDrawingMode) {
    switch (inDrawingMode) {
    case 1:
    case 8: return platform::Transfer::kOr;
    case 2: return platform::Transfer::kXor;
    default: return platform::Transfer::kCopy;
    }
}

// Patterns begin at the origin: they stay with what is drawn when that scrolls, or is drawn again in parts.
static platform::Pattern Shift(const platform::Pattern& inPattern, const VPoint& inOrigin) {
    platform::Pattern shifted;
    // The mask also works for negative origins, where a remainder would not: with y at -1, row 0
    // moves to row 7. With x at 9 each row turns by one bit.
    for (int32_t y = 0; y < 8; y++)
        shifted[size_t((y + inOrigin.y) & 7)] = std::rotr(inPattern[size_t(y)], inOrigin.x & 7);
    return shifted;
}

platform::Ink VPainter::LineInk() const {
    return {fLineColor, fBackColor, Shift(fLinePattern, fOrigin), TransferOf(fDrawingMode)};
}
platform::Ink VPainter::FillInk() const {
    return {fFillColor, fBackColor, Shift(fFillPattern, fOrigin), TransferOf(fDrawingMode)};
}

void VPainter::SetFont(int16_t inKind) {
    VLookFont font;
    // If the look has no such font, Geneva is used with the default size and style of VLookFont.
    if (!GetLookHandler().GetFont(inKind, font)) {
        font = {};
        font.name.FromMacCString("Geneva");
    }
    fFont = {font.name, double(font.size),
             uint8_t((font.bold ? platform::kBold : 0) | (font.italic ? platform::kItalic : 0))};
}

// The stack holds the moves and not the old origins, so PopOrigin takes back the last move by
// subtracting it.
void VPainter::PushOrigin(int32_t inDX, int32_t inDY) {
    fOriginStack.Push({inDX, inDY});
    fOrigin.Offset(inDX, inDY);
}

void VPainter::PopOrigin() {
    const VPoint move = fOriginStack.Pop();
    fOrigin.Offset(-move.x, -move.y);
}

// Adds the buffer's place, so the result is the same whether or not drawing goes through a buffer.
VPoint VPainter::GetOrigin() const { return {fOrigin.x + fBufferOrigin.x, fOrigin.y + fBufferOrigin.y}; }

platform::Rect VPainter::ToPort(int32_t inLeft, int32_t inTop, int32_t inWidth, int32_t inHeight) const {
    // Added in 64 bits, as a sum near the limits would overflow 32. The right and bottom edges
    // start from the full sums, before any limiting.
    const int64_t left = int64_t(inLeft) + fOrigin.x, top = int64_t(inTop) + fOrigin.y;
    return {platform::Limited(left), platform::Limited(top), platform::Limited(left + inWidth),
            platform::Limited(top + inHeight)};
}

void VPainter::MoveBy(double inDX, double inDY) {
    // Across, the pen moves by whole units: 2.7 moves it by 2. Down, the fraction is passed on.
    fPen.x += std::trunc(inDX);
    fPen.y += inDY;
}

void VPainter::PushClip(bool inToBounds) {
    fClipStack.Push(GetPort().Clip());
    if (inToBounds) GetPort().SetClip(platform::Region(GetPort().Bounds()));
}

void VPainter::PopClip() {
    // A pop without a push leaves the clip alone.
    if (!fClipStack.IsEmpty()) GetPort().SetClip(fClipStack.Pop());
}

// Without inIntersect the region replaces the clip and can widen it.
void VPainter::Clip(const platform::Region& inRegion, bool inIntersect) {
    platform::Region clip = inRegion;
    if (inIntersect) clip.Intersect(GetPort().Clip());
    GetPort().SetClip(clip);
}

// A frame lies where its window has it, or where the buffer does, whatever the origin.
platform::Rect VPainter::PlaceInPort(const VFrame& inFrame, const VRect* inRect) const {
    VRect place = inFrame.GetWindowBounds();
    if (inRect) {
        const VPoint scrolled = inFrame.GetScrollOffset();
        // The rectangle is relative to the frame's scrolled contents: with the frame at 100, a
        // left of 50 and 30 scrolled, it lies at 120 in the window.
        place.SetBounds(place.left + inRect->left - scrolled.x, place.top + inRect->top - scrolled.y, inRect->width,
                        inRect->height);
    }
    place.Offset(-fBufferOrigin.x, -fBufferOrigin.y);
    return place.ToPlatform();
}

void VPainter::SetClipRect(const VRect& inRect, bool inIntersect) {
    Clip(platform::Region(ToPort(inRect)), inIntersect);
}

void VPainter::ClipToRect(const VFrame& inFrame, const VRect* inRect, bool inIntersect) {
    Clip(platform::Region(PlaceInPort(inFrame, inRect)), inIntersect);
}

// The region is used as it stands, without adding the origin, unlike in SetClipRect.
void VPainter::ClipToRegion(const VRegion& inRegion, bool inIntersect) { Clip(inRegion.ToPlatform(), inIntersect); }

VRect VPainter::GetClipBounds() const {
    VRect bounds(GetPort().Clip().Bounds());
    // Undoes what ToPort adds, so the bounds can be compared with local coordinates.
    bounds.Offset(-fOrigin.x, -fOrigin.y);
    return bounds;
}

bool VPainter::IsRectObjectVisible(const VRect& inRect) const { return GetPort().Clip().Intersects(ToPort(inRect)); }

bool VPainter::IsFrameVisible(const VFrame& inFrame) const {
    return GetPort().Clip().Intersects(PlaceInPort(inFrame, nullptr));
}

VOffscreenPainter::VOffscreenPainter(int32_t inWidth, int32_t inHeight)
    : fWidth(inWidth), fHeight(inHeight), fImage(platform::NewImagePort(std::max(inWidth, 8), std::max(inHeight, 1))) {
    AttachPort(fImage.get());
}

} // namespace oldpack
