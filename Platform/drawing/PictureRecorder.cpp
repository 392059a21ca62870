/*
 * Records drawing as a picture: the recorder hands out a port that appends opcodes to one output
 * instead of painting. A drawing call first brings the clip and whatever else it depends on up to
 * date through Set, which writes only what has changed. Then comes its own opcode, directly
 * followed by that opcode's data; a setting written in between would break the data apart. Images
 * go in as the photo they came from or as packed rows of pixels. EndRecording finally puts the
 * header in front and the end opcode behind.
 */
#include "Platform/drawing/PictureData.h"
#include "Platform/drawing/Pictures.h"
#include "Platform/text/Fonts.h"
#include "Platform/text/TextLayout.h"
#include "Platform/text/Unicode.h"

#include <cairo.h>

#include <map>

namespace platform {

namespace {

// Coordinates in a picture have 16 bits, so a larger frame is cut to what they can hold.
Rect ToShortRect(const Rect& inRect) {
    const auto limit = [](int32_t value) { return std::clamp(value, -32768, 32767); };
    return {limit(inRect.left), limit(inRect.top), limit(inRect.right), limit(inRect.bottom)};
}

// Keeps what is drawn as opcodes. What a shape is drawn with is written before it where it has changed.
class RecordingPort : public Port {
public:
    RecordingPort(const Rect& inFrame, const Resolution& inResolution)
        : fFrame(ToShortRect(inFrame)), fResolution(inResolution) {
        fClip = Region(fFrame);
    }

    PortKind Kind() const override { return PortKind::kPicture; }
    Rect Bounds() const override { return fFrame; }

    void FillRect(const Rect& inRect, const Ink& inInk) override {
        if (!inRect.IsEmpty()) DrawRect(kOpRect + kPaint, inRect, inInk);
    }
    void FrameRect(const Rect& inRect, double inPen, const Ink& inInk) override {
        SetPen(inPen);
        DrawRect(kOpRect + kFrame, inRect, inInk);
    }
    void DrawLine(Point inFrom, Point inTo, double inPen, const Ink& inInk) override {
        SetPen(inPen);
        Begin(kOpLine, inInk);
        fData.PutPoint(inFrom);
        fData.PutPoint(inTo);
    }
    void FillPolygon(std::span<const Point> inPoints, const Ink& inInk) override {
        DrawPolygon(kOpPolygon + kPaint, inPoints, inInk);
    }
    void FramePolygon(std::span<const Point> inPoints, double inPen, const Ink& inInk) override {
        SetPen(inPen);
        DrawPolygon(kOpPolygon + kFrame, inPoints, inInk);
    }
    void FillRegion(const Region& inRegion, const Ink& inInk) override {
        // The region goes into a buffer of its own first, since the opcode can't be taken back
        // once Begin has written it. A region that PutRegion refuses is filled rectangle by
        // rectangle.
        PictureOutput data;
        if (inRegion.IsEmpty()) return;
        if (!data.PutRegion(inRegion)) { // too complex
            for (const Rect& rect : inRegion.Rects()) FillRect(rect, inInk);
            return;
        }
        Begin(kOpRegion + kPaint, inInk);
        fData.Bytes(data.Data());
    }
    void FrameRegion(const Region& inRegion, double inPen, const Ink& inInk) override {
        FillRegion(inRegion.Border(PenPixels(inPen)), inInk);
    }
    void FillArc(const Rect& inRect, double inStart, double inSweep, const Ink& inInk) override {
        DrawArc(kPaint, inRect, inStart, inSweep, inInk);
    }
    void FrameArc(const Rect& inRect, double inStart, double inSweep, double inPen, const Ink& inInk) override {
        SetPen(inPen);
        DrawArc(kFrame, inRect, inStart, inSweep, inInk);
    }
    void FillRoundRect(const Rect& inRect, int32_t inOvalWidth, int32_t inOvalHeight, const Ink& inInk) override {
        SetOval(inOvalWidth, inOvalHeight);
        DrawRect(kOpRoundRect + kPaint, inRect, inInk);
    }
    void FrameRoundRect(const Rect& inRect, int32_t inOvalWidth, int32_t inOvalHeight, double inPen,
                        const Ink& inInk) override {
        SetPen(inPen);
        SetOval(inOvalWidth, inOvalHeight);
        DrawRect(kOpRoundRect + kFrame, inRect, inInk);
    }

    void DrawGlyphs(const GlyphRun& inRun, double inX, double inY, Color inColor, Transfer inTransfer, double inScale,
                    double inDegrees) override;
    void CopyImage(cairo_surface_t* inImage, const Rect& inFrom, const Rect& inTo,
                   const CopyOptions& inOptions) override;

    PictureData EndRecording();

private:
    template <typename F>
    void Set(uint16_t inOpcode, F inPut);
    void SetClipOpcode();
    void SetPen(double inPen);
    void SetOval(int32_t inWidth, int32_t inHeight);
    void SetFont(const Font& inFont, double inSize);

    // Replay skips a byte at odd positions, so this has to pad in the same way. The header that
    // EndRecording puts in front has 40 bytes, an even number, so what is aligned here stays
    // aligned in the picture.
    void Opcode(uint16_t inOpcode) { fData.Align(), fData.Word(inOpcode); }
    void Begin(uint16_t inOpcode, const Ink& inInk);
    void DrawRect(uint16_t inOpcode, const Rect& inRect, const Ink& inInk);
    void DrawPolygon(uint16_t inOpcode, std::span<const Point> inPoints, const Ink& inInk);
    void DrawArc(uint16_t inVerb, const Rect& inRect, double inStart, double inSweep, const Ink& inInk);
    void DrawWords(const GlyphRun& inRun, double inX, double inY, Color inColor, Transfer inTransfer, double inScale);
    void DescribeText(const GlyphRun& inRun, double inX, double inY, double inSize, double inDegrees);
    void PutPhoto(cairo_surface_t* inImage, const Rect& inTo);
    void PutPixels(cairo_surface_t* inImage, const Rect& inFrom, const Rect& inTo, const CopyOptions& inOptions);
    void PutPixelRows(cairo_surface_t* inImage, const Rect& inFrom, bool inAlpha, bool inLong);

    const Rect fFrame;
    const Resolution fResolution;
    PictureOutput fData;
    std::map<uint16_t, std::vector<uint8_t>> fState; // what was last written with each opcode
};

// ---- What things are drawn with ----

template <typename F>
void RecordingPort::Set(uint16_t inOpcode, F inPut) {
    // The data are built aside and compared with what this opcode wrote last; nothing is stored
    // for it at first, so its first data are written. A second rectangle with the same clip and
    // ink adds only 2 bytes of opcode and 8 of rectangle.
    PictureOutput data;
    inPut(data);
    std::vector<uint8_t>& old = fState[inOpcode];
    if (old == data.Data()) return;
    Opcode(inOpcode);
    fData.Bytes(data.Data());
    old = std::move(data.Data());
}

void RecordingPort::SetClipOpcode() {
    Region clip = fClip;
    clip.Intersect(Region(fFrame));
    Set(kOpClip, [&](PictureOutput& data) {
        if (!data.PutRegion(clip)) data.PutRegion(Region(clip.Bounds()));
    });
}

// Transparent and blend have mode numbers of their own. The others are counted from inFirst, which
// is kModePattern for shapes and 0 for text and images.
uint16_t ModeOf(Transfer inTransfer, uint16_t inFirst) {
    if (inTransfer == Transfer::kTransparent) return kModeTransparent;
    if (inTransfer == Transfer::kBlend) return kModeBlend;
    return uint16_t(inFirst + uint16_t(inTransfer));
}

void RecordingPort::SetPen(double inPen) {
    // The pen opcode holds whole pixels, so a comment carries the true width as a fraction. If a
    // pen of 0.5 takes 1 pixel, 500 over 1000 is written, and the reader's PenWidth multiplies by
    // 0.5 again. Without pixels the ratio is 1, as there is nothing to divide by.
    const int32_t pixels = PenPixels(inPen);
    const double ratio = pixels ? std::min(inPen, 32767.0) / pixels : 1;
    Set(kOpPenSize, [&](PictureOutput& data) { data.PutPoint({pixels, pixels}); });
    Set(kOpLongComment, [&](PictureOutput& data) {
        data.Word(kCommentLineWidth);
        data.Word(4);
        data.Word(int32_t(std::round(ratio * 1000)));
        data.Word(1000);
    });
}

void RecordingPort::SetOval(int32_t inWidth, int32_t inHeight) {
    Set(kOpOvalSize, [&](PictureOutput& data) { data.PutPoint({inWidth, inHeight}); });
}

void RecordingPort::Begin(uint16_t inOpcode, const Ink& inInk) {
    // Everything that Set may write comes before the opcode. On return the output stands right
    // behind it, and the caller must add the opcode's data next.
    SetClipOpcode();
    Set(kOpForeColor, [&](PictureOutput& data) { data.PutColor(inInk.fore); });
    Set(kOpBackColor, [&](PictureOutput& data) { data.PutColor(inInk.back); });
    Set(kOpPenPattern, [&](PictureOutput& data) { data.Bytes(inInk.pattern); });
    Set(kOpPenMode, [&](PictureOutput& data) { data.Word(ModeOf(inInk.transfer, kModePattern)); });
    Opcode(inOpcode);
}

// ---- Shapes ----

void RecordingPort::DrawRect(uint16_t inOpcode, const Rect& inRect, const Ink& inInk) {
    Begin(inOpcode, inInk);
    fData.PutRect(inRect);
}

void RecordingPort::DrawPolygon(uint16_t inOpcode, std::span<const Point> inPoints, const Ink& inInk) {
    // The size word counts itself, 8 bytes of bounds and 4 for each point, so a triangle takes 10
    // + 12 = 22. Within 0x7FFF there is room for 8189 points, or 32766 bytes; further points are
    // dropped.
    constexpr size_t kMostPoints = (0x7FFF - 10) / 4;
    if (inPoints.empty()) return;
    inPoints = inPoints.first(std::min(inPoints.size(), kMostPoints));
    // Starts inside out, so that the first point sets all four edges. An empty list would leave it
    // so, and has returned above.
    Rect bounds{INT32_MAX, INT32_MAX, INT32_MIN, INT32_MIN};
    for (Point point : inPoints)
        bounds = {std::min(bounds.left, point.x), std::min(bounds.top, point.y), std::max(bounds.right, point.x),
                  std::max(bounds.bottom, point.y)};
    Begin(inOpcode, inInk);
    fData.Word(int32_t(10 + inPoints.size() * 4));
    fData.PutRect(bounds);
    for (Point point : inPoints) fData.PutPoint(point);
}

void RecordingPort::DrawArc(uint16_t inVerb, const Rect& inRect, double inStart, double inSweep, const Ink& inInk) {
    // No sweep at all, or a full turn and more, is recorded as the whole oval, without angles.
    if (!inSweep || std::abs(inSweep) >= 360) return DrawRect(uint16_t(kOpOval + inVerb), inRect, inInk);
    DrawRect(uint16_t(kOpArc + inVerb), inRect, inInk);
    fData.Coordinate(int32_t(std::lround(std::fmod(inStart, 360))));
    fData.Coordinate(int32_t(std::lround(inSweep)));
}

// ---- Text ----

void RecordingPort::SetFont(const Font& inFont, double inSize) {
    const int16_t family = inFont.Family();
    // The name goes with the number, so that a reader can find the font by name. The size word
    // counts 2 bytes of number, 1 of length and the name, so 9 for six letters. One byte of length
    // allows 255.
    Set(kOpFontName, [&](PictureOutput& data) {
        std::string name;
        ToMacRoman(FontName(family), name);
        name.resize(std::min<size_t>(name.size(), 255));
        data.Word(int32_t(name.size() + 3));
        data.Word(family);
        data.Byte(int32_t(name.size()));
        data.Bytes({reinterpret_cast<const uint8_t*>(name.data()), name.size()});
    });
    Set(kOpTextFont, [&](PictureOutput& data) { data.Word(family); });
    Set(kOpTextFace, [&](PictureOutput& data) { data.Byte(inFont.Style()); });
    Set(kOpTextSize, [&](PictureOutput& data) { data.Coordinate(int32_t(std::lround(inSize))); });
}

void RecordingPort::DescribeText(const GlyphRun& inRun, double inX, double inY, double inSize, double inDegrees) {
    // The limits keep the size within 16 bits: 22 + 2 * (255 + 30000) = 60532. The 22 are 4 bytes
    // of mark, 16 of position, size and angle, and 2 of the font's length. The text has no length
    // of its own, as it fills the rest.
    const std::u16string_view text = inRun.Text().substr(0, 30000);
    const std::u16string font = FontName(inRun.GetFont().Family()).substr(0, 255);
    // Written without Set, so that fState keeps the last line width under this opcode and SetPen
    // still compares with that.
    Opcode(kOpLongComment);
    fData.Word(kCommentApplication);
    fData.Word(int32_t(22 + 2 * (font.size() + text.size())));
    fData.Long(kTextComment);
    for (const double number : {inX, inY, inSize, inDegrees}) fData.Fixed(number);
    fData.Word(int32_t(font.size()));
    for (const char16_t unit : font) fData.Word(unit);
    for (const char16_t unit : text) fData.Word(unit);
}

// Each word of a justified line at its own place: whoever shows the picture knows only how wide spaces are by
// themselves.
void RecordingPort::DrawWords(const GlyphRun& inRun, double inX, double inY, Color inColor, Transfer inTransfer,
                              double inScale) {
    // With widened spaces at 5 and 11 in a run of 16, the pieces are 0 to 6, 6 to 12 and 12 to 16.
    // Right to left they are 0 to 5, 5 to 11 and 11 to 16, since there a space must begin its
    // piece to lie at the right.
    size_t begin = 0;
    const auto drawTo = [&](size_t end) { // its space, if it has one, at the right
        if (end == begin) return;
        const double left = std::min(inRun.CaretAt(begin), inRun.CaretAt(end));
        // DrawGlyphs sends runs with widened spaces here, so a piece must have none, or the two
        // would call each other without end.
        DrawGlyphs(GlyphRun(inRun, begin, end), inX + left * inScale, inY, inColor, inTransfer, inScale, 0);
        begin = end;
    };
    for (const uint32_t space : inRun.Widened()) drawTo(space + !inRun.IsRightToLeft());
    drawTo(inRun.Length());
}

void RecordingPort::DrawGlyphs(const GlyphRun& inRun, double inX, double inY, Color inColor, Transfer inTransfer,
                               double inScale, double inDegrees) {
    if (!inRun.Widened().empty()) return DrawWords(inRun, inX, inY, inColor, inTransfer, inScale);
    const double size = inRun.GetFont().Size() * inScale;
    std::string text;
    const auto isWhole = [](double number) { return number == std::round(number); };
    // ToMacRoman has to come first, because it fills the text whose size is tested next. What is
    // plain can be said by the text opcode alone; its position and size are whole numbers, and it
    // knows no angle.
    const bool isPlain = ToMacRoman(inRun.Text(), text) && text.size() <= 255 && isWhole(inX) && isWhole(inY) &&
                         isWhole(size) && !inDegrees;
    if (text.empty()) return;
    text.resize(std::min<size_t>(text.size(), 255));

    SetClipOpcode();
    Set(kOpForeColor, [&](PictureOutput& data) { data.PutColor(inColor); });
    Set(kOpTextMode, [&](PictureOutput& data) { data.Word(ModeOf(inTransfer, 0)); });
    SetFont(inRun.GetFont(), size);
    // Goes directly before the text opcode, since the reader's fTextIsDrawn is about the next
    // text. The text below is then only the nearest that the opcode can say, rounded and cut to
    // 255 bytes.
    if (!isPlain) DescribeText(inRun, inX, inY, size, inDegrees);
    Opcode(kOpLongText);
    fData.PutPoint({int32_t(std::clamp(std::round(inX), -32768.0, 32767.0)),
                    int32_t(std::clamp(std::round(inY), -32768.0, 32767.0))});
    fData.Byte(int32_t(text.size()));
    fData.Bytes({reinterpret_cast<const uint8_t*>(text.data()), text.size()});
}

// ---- Images ----

// Runs of equal bytes and runs of different ones.
void Pack(std::span<const uint8_t> inRow, std::vector<uint8_t>& outPacked) {
    // A run of n equal bytes becomes 257 - n and the byte; n different ones become n - 1 and the
    // bytes. AA AA AA AA BB CC thus packs to 253 AA 1 BB CC. With n at most 128, the first byte
    // tells the two apart: from 129 up it is a run.
    outPacked.clear();
    for (size_t i = 0; i < inRow.size();) {
        size_t same = 1;
        while (same < 128 && i + same < inRow.size() && inRow[i + same] == inRow[i]) same++;
        if (same > 2) {
            outPacked.push_back(uint8_t(257 - same));
            outPacked.push_back(inRow[i]);
            i += same;
            continue;
        }
        const size_t begin = i;
        // Stops before three equal bytes, which the next round takes as a run; the last two bytes
        // have no third to compare and go along. The first byte gets through, since a run there
        // was taken above, so the outer loop moves on.
        while (i < inRow.size() && i - begin < 128 &&
               (i + 2 >= inRow.size() || inRow[i] != inRow[i + 1] || inRow[i] != inRow[i + 2]))
            i++;
        outPacked.push_back(uint8_t(i - begin - 1));
        outPacked.insert(outPacked.end(), inRow.begin() + ptrdiff_t(begin), inRow.begin() + ptrdiff_t(i));
    }
}

const uint32_t* RowOf(cairo_surface_t* inImage, int32_t inY) {
    return reinterpret_cast<const uint32_t*>(cairo_image_surface_get_data(inImage) +
                                             ptrdiff_t(inY) * cairo_image_surface_get_stride(inImage));
}

// Where an image shows anything; nothing for one that shows everywhere.
std::optional<Region> FindShape(cairo_surface_t* inImage, const Rect& inPart) {
    if (cairo_image_surface_get_format(inImage) != CAIRO_FORMAT_ARGB32) return {};
    Region shape = FindPixels(inImage, inPart, 0);
    if (shape == Region(inPart)) return {};
    return shape;
}

bool HasHalfClearPixels(cairo_surface_t* inImage, const Rect& inPart) {
    if (cairo_image_surface_get_format(inImage) != CAIRO_FORMAT_ARGB32) return false;
    // Clear pixels are left to the mask and opaque ones need nothing, so only alpha from 1 to 254
    // asks for a component of its own.
    const auto isHalfClear = [](uint32_t pixel) { return pixel >> 24 != 0 && pixel >> 24 != 255; };
    for (int32_t y = inPart.top; y < inPart.bottom; y++)
        if (const uint32_t* row = RowOf(inImage, y); std::any_of(row + inPart.left, row + inPart.right, isHalfClear))
            return true;
    return false;
}

void RecordingPort::CopyImage(cairo_surface_t* inImage, const Rect& inFrom, const Rect& inTo,
                              const CopyOptions& inOptions) {
    const Rect bounds{0, 0, cairo_image_surface_get_width(inImage), cairo_image_surface_get_height(inImage)};
    const Rect from = Intersection(inFrom, bounds);
    if (from.IsEmpty() || inTo.IsEmpty()) return;
    // Where the part reaches past the image, the target shrinks with it. Of 0 to 200 in an image
    // 100 wide, shown at 0 to 50, there remains 0 to 100, shown at 0 to 25.
    const Rect to = from == inFrom ? inTo : MapRect(from, inFrom, inTo);
    SetClipOpcode();
    // The photo's own bytes serve only when it is copied whole and without a mask, since PutPhoto
    // takes neither a part nor options.
    if (!JpegBytes(inImage).empty() && from == bounds && inOptions.transfer == Transfer::kCopy && !inOptions.mask)
        PutPhoto(inImage, to);
    else
        PutPixels(inImage, from, to, inOptions);
}

void RecordingPort::PutPhoto(cairo_surface_t* inImage, const Rect& inTo) {
    const auto bytes = JpegBytes(inImage);
    const Rect bounds = PhotoBounds(inImage);
    const int32_t width = bounds.Width(), height = bounds.Height();
    Opcode(kOpPhoto);
    // The size counts everything after itself. The fields below take 68 bytes up to the
    // description and 86 within it, so the two constants have to change along with them.
    fData.Long(int64_t(kPhotoHeaderSize + kPhotoDescriptionSize + bytes.size()));
    fData.Word(0);
    for (const double number : {double(inTo.Width()) / width, 0.0, 0.0, 0.0, double(inTo.Height()) / height, 0.0,
                                double(inTo.left), double(inTo.top)})
        fData.Fixed(number);
    fData.Long(0x40000000); // 1, with two bits before the point
    fData.Long(0);
    fData.PutRect({});
    fData.Word(0);
    fData.PutRect({0, 0, width, height});
    fData.Long(0x200);
    fData.Long(0);

    fData.Long(kPhotoDescriptionSize);
    fData.Long("jpeg"_type);
    fData.Bytes(std::array<uint8_t, 8>{});
    fData.Long(0x00010001);
    fData.Long(0);
    fData.Long(0);
    fData.Long(0x200);
    fData.Coordinate(width);
    fData.Coordinate(height);
    fData.Fixed(72);
    fData.Fixed(72);
    fData.Long(int64_t(bytes.size()));
    fData.Word(1);
    std::array<uint8_t, 32> name{12, 'P', 'h', 'o', 't', 'o', ' ', '-', ' ', 'J', 'P', 'E', 'G'};
    fData.Bytes(name);
    fData.Word(24);
    fData.Word(-1);
    fData.Bytes(bytes);
}

// Direct pixels. An image that is too wide, or whose shape is too complex, goes in pieces.
void RecordingPort::PutPixels(cairo_surface_t* inImage, const Rect& inFrom, const Rect& inTo,
                              const CopyOptions& inOptions) {
    // At 4 bytes a pixel a row takes at most 16380, which stays clear of the 0x8000 that is added
    // to it below.
    constexpr int32_t kWidest = 4095;
    std::optional<Region> mask = FindShape(inImage, inFrom);
    // From here on the mask is in the target's coordinates, like the one in inOptions.
    if (mask) mask->Map(inFrom, inTo);
    if (inOptions.mask) {
        if (!mask) mask = Region(inTo);
        mask->Intersect(*inOptions.mask);
    }
    PictureOutput maskData;
    const bool fits = !mask || maskData.PutRegion(*mask);
    // Width is halved first: 10000 pixels become 5000 and then 2500, four pieces in all. A single
    // row is not halved in height any more, so the recursion ends.
    if (inFrom.Width() > kWidest || (!fits && inFrom.Height() > 1)) {
        const bool across = inFrom.Width() > kWidest;
        Rect first = inFrom, second = inFrom;
        if (across)
            first.right = second.left = inFrom.left + inFrom.Width() / 2;
        else
            first.bottom = second.top = inFrom.top + inFrom.Height() / 2;
        for (const Rect& part : {first, second}) PutPixels(inImage, part, MapRect(part, inFrom, inTo), inOptions);
        return;
    }
    if (mask && mask->IsEmpty()) return;

    if (inOptions.transfer == Transfer::kTransparent)
        Set(kOpBackColor, [&](PictureOutput& data) { data.PutColor(inOptions.back); });
    // A blend of 128 is written as 0x808080, the same in each component, so the reader can take
    // just the lowest byte.
    if (inOptions.transfer == Transfer::kBlend)
        Set(kOpBlendColor, [&](PictureOutput& data) { data.PutColor(inOptions.blend * Color(0x010101)); });
    Opcode(uint16_t(kOpDirectBits + (mask ? 1 : 0)));
    const bool hasAlpha = HasHalfClearPixels(inImage, inFrom);
    const int32_t rowBytes = std::max(inFrom.Width() * 4, 8); // shorter rows would not be packed
    const Rect bounds{0, 0, inFrom.Width(), inFrom.Height()};
    fData.Long(0xFF);
    fData.Word(0x8000 | rowBytes);
    fData.PutRect(bounds);
    fData.Word(0);
    fData.Word(kPackedComponents);
    fData.Long(0);
    fData.Fixed(72);
    fData.Fixed(72);
    // Direct, bits of a pixel, components, their bits.
    for (const int32_t number : {16, 32, hasAlpha ? 4 : 3, 8}) fData.Word(number);
    fData.Bytes(std::array<uint8_t, 8>{});
    fData.Long(hasAlpha ? kAlphaMark : 0);
    fData.PutRect(bounds);
    fData.PutRect(inTo);
    fData.Word(ModeOf(inOptions.transfer, 0));
    fData.Bytes(maskData.Data());
    // The packed size of a row is a word when the row has more than 250 bytes, else a byte. At
    // worst 250 bytes pack to 252, which a byte still holds.
    PutPixelRows(inImage, inFrom, hasAlpha, rowBytes > 250);
}

// Each component of a row by itself, and packed. White shines through what is clear, for those who know of no alpha.
void RecordingPort::PutPixelRows(cairo_surface_t* inImage, const Rect& inFrom, bool inAlpha, bool inLong) {
    const size_t width = size_t(inFrom.Width()), components = inAlpha ? 4 : 3;
    const bool opaque = cairo_image_surface_get_format(inImage) == CAIRO_FORMAT_RGB24;
    std::vector<uint8_t> row(width * components), packed;
    // The components lie one after another, alpha first if it is there. For a width of 10 with
    // alpha, red starts at 10, green at 20 and blue at 30; without it red starts at 0.
    uint8_t* const colors = &row[width * (components - 3)];
    for (int32_t y = inFrom.top; y < inFrom.bottom; y++) {
        const uint32_t* pixels = RowOf(inImage, y) + inFrom.left;
        for (size_t x = 0; x < width; x++) {
            // Cairo keeps colours multiplied by alpha, so adding 255 - alpha lays them on white:
            // red 64 at alpha 128 gives 64 + 127 = 191. No component is above its alpha, so the
            // sum stays within 255. The top byte of an RGB24 pixel is undefined and must not be
            // used.
            const uint32_t white = opaque ? 0 : 255 - (pixels[x] >> 24);
            for (size_t i = 0; i < 3; i++) colors[x + i * width] = uint8_t((pixels[x] >> (16 - 8 * i)) + white);
            if (inAlpha) row[x] = uint8_t(pixels[x] >> 24);
        }
        Pack(row, packed);
        inLong ? fData.Word(int32_t(packed.size())) : fData.Byte(int32_t(packed.size()));
        fData.Bytes(packed);
    }
}

// ---- The whole ----

PictureData RecordingPort::EndRecording() {
    PictureOutput picture;
    picture.Word(0); // the size, when it fits
    // The front frame is in 72nds of an inch, so 300 pixels at 300 to the inch give 72. A single
    // one would round to 0, and ReadHeader refuses an empty frame, so at least 1 is kept.
    const auto shown = [](int32_t length, double resolution) {
        return length > 0 ? std::max(int32_t(std::lround(length * 72 / resolution)), 1) : 0;
    };
    picture.PutRect({fFrame.left, fFrame.top, fFrame.left + shown(fFrame.Width(), fResolution.x),
                     fFrame.top + shown(fFrame.Height(), fResolution.y)});
    picture.Long(kSecondVersion);
    picture.Word(kOpHeader);
    picture.Long(0xFFFE0000);
    picture.Fixed(fResolution.x);
    picture.Fixed(fResolution.y);
    // The frame in the units that the recorded coordinates use. The reader changes over to it in
    // SetExtendedHeader, before anything is drawn.
    picture.PutRect(fFrame);
    picture.Long(0);
    Opcode(kOpEnd);
    picture.Bytes(fData.Data());
    // Only now is the size known. Of 70000 the low 16 bits remain, 4464; ReadHeader skips this
    // word.
    PutBE(picture.Data().data(), uint16_t(picture.Data().size()));
    return std::move(picture.Data());
}

// The port is a member, so the reference from GetPort lasts as long as the recorder does.
class Recorder : public PictureRecorder {
public:
    Recorder(const Rect& inFrame, const Resolution& inResolution) : fPort(inFrame, inResolution) {}
    Port& GetPort() override { return fPort; }
    PictureData EndRecording() override { return fPort.EndRecording(); }

private:
    RecordingPort fPort;
};

} // namespace

std::unique_ptr<PictureRecorder> RecordPicture(const Rect& inFrame, const Resolution& inResolution) {
    return std::make_unique<Recorder>(inFrame, inResolution);
}

} // namespace platform
