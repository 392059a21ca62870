// The bytes of a picture, as its reader and its recorder share them: numbers, points, areas and opcodes.
#pragma once

#include "Platform/Bytes.h"
#include "Platform/drawing/Pictures.h"
#include "Platform/drawing/Port.h"

#include <initializer_list>
#include <memory>
#include <optional>
#include <span>
#include <vector>

namespace platform {

constexpr uint32_t kSecondVersion = 0x001102FF; // says so, behind the frame

// The opcodes that are written, or that need a name where they are read.
enum PictureOpcode : uint16_t {
    kOpClip = 0x01,
    kOpTextFont = 0x03,
    kOpTextFace = 0x04,
    kOpTextMode = 0x05,
    kOpPenSize = 0x07,
    kOpPenMode = 0x08,
    kOpPenPattern = 0x09,
    kOpOvalSize = 0x0B,
    kOpTextSize = 0x0D,
    kOpForeColor = 0x1A,
    kOpBackColor = 0x1B,
    kOpBlendColor = 0x1F,
    kOpLine = 0x20,
    kOpLongText = 0x28,
    kOpFontName = 0x2C,
    kOpRect = 0x30,
    kOpRoundRect = 0x40,
    kOpOval = 0x50,
    kOpArc = 0x60,
    kOpPolygon = 0x70,
    kOpRegion = 0x80,
    kOpDirectBits = 0x9A,
    kOpLongComment = 0xA1,
    kOpEnd = 0xFF,
    kOpHeader = 0x0C00,
    kOpPhoto = 0x8200,
};

// What is done with a shape; added to the shape's opcode.
constexpr uint16_t kFrame = 0, kPaint = 1, kErase = 2, kInvert = 3, kFill = 4;

// Transfer modes: those from 0 on for pixels and text, from 8 on for patterns, and two that have numbers of their own.
enum PictureMode : uint16_t { kModePattern = 8, kModeBlend = 32, kModeTransparent = 36 };

enum PictureComment : uint16_t {
    kCommentApplication = 100,
    kCommentLineWidth = 182, // a ratio by which later pens are wider, on paper
};

// Stands before the text that it describes fully: the place (x, y), size and angle as fixed-point numbers, then the
// characters in UTF-16. Readers that know it leave out the text behind it.
constexpr uint32_t kTextComment = 0x55545854; // "UTXT"

constexpr uint32_t kAlphaMark = 0x616C7068; // "alph", in a field of pixel maps that means nothing to others

// A compressed photo: where it is drawn, then what it is, then its file.
constexpr uint32_t kPhotoHeaderSize = 68, kPhotoDescriptionSize = 86;

constexpr uint32_t operator""_type(const char* inText, size_t) {
    return uint32_t(inText[0]) << 24 | uint32_t(inText[1]) << 16 | uint32_t(inText[2]) << 8 | uint32_t(inText[3]);
}

// Bytes read one after the other. Beyond the end there are zeros, and the data count as damaged.
class PictureInput {
public:
    explicit PictureInput(std::span<const uint8_t> inBytes = {}) : fBytes(inBytes) {}

    std::span<const uint8_t> Take(size_t inCount) {
        if (inCount > Left()) {
            fDamaged = true;
            fPosition = fBytes.size();
            return {};
        }
        fPosition += inCount;
        return fBytes.subspan(fPosition - inCount, inCount);
    }
    uint8_t Byte() { return Number<uint8_t>(); }
    uint16_t Word() { return Number<uint16_t>(); }
    int16_t Short() { return Number<int16_t>(); }
    uint32_t Long() { return Number<uint32_t>(); }
    double Fixed() { return Number<int32_t>() / 65536.0; }
    Point GetPoint() {
        const int16_t y = Short();
        return {Short(), y};
    }
    Rect GetRect() {
        const Point from = GetPoint(), to = GetPoint();
        return {from.x, from.y, to.x, to.y};
    }
    Color GetColor() { // 16 bits a component
        const auto component = [this] { return Color(Word() + 128) / 257; };
        const Color red = component(), green = component(), blue = component();
        return red | green << 8 | blue << 16;
    }
    Region GetRegion();

    std::span<const uint8_t> Rest() const { return fBytes.subspan(fPosition); }
    size_t Position() const { return fPosition; }
    size_t Left() const { return fBytes.size() - fPosition; }
    bool IsDamaged() const { return fDamaged; }
    void SetDamaged() { fDamaged = true; }

private:
    template <typename T>
    T Number() {
        const auto bytes = Take(sizeof(T));
        return bytes.empty() ? T{} : GetBE<T>(bytes.data());
    }

    std::span<const uint8_t> fBytes;
    size_t fPosition = 0;
    bool fDamaged = false;
};

// Coordinates beyond 16 bits stop at the limits.
class PictureOutput {
public:
    template <typename T>
    void Put(T inNumber) {
        fBytes.resize(fBytes.size() + sizeof(T));
        PutBE<T>(&fBytes[fBytes.size() - sizeof(T)], inNumber);
    }
    void Byte(int32_t inNumber) { Put(uint8_t(inNumber)); }
    void Word(int32_t inNumber) { Put(uint16_t(inNumber)); }
    void Long(int64_t inNumber) { Put(uint32_t(inNumber)); }
    void Fixed(double inNumber) { Put(int32_t(std::clamp(std::round(inNumber * 65536), -2147483648.0, 2147483647.0))); }
    void Coordinate(int32_t inNumber) { Put(int16_t(std::clamp(inNumber, -32768, 32767))); }
    void PutPoint(Point inPoint) { Coordinate(inPoint.y), Coordinate(inPoint.x); }
    void PutRect(const Rect& inRect) { PutPoint({inRect.left, inRect.top}), PutPoint({inRect.right, inRect.bottom}); }
    void PutColor(Color inColor) {
        for (int shift = 0; shift < 24; shift += 8) Word(int32_t(inColor >> shift & 0xFF) * 257);
    }
    bool PutRegion(const Region& inRegion); // false, and nothing written, when it is too complex
    void Bytes(std::span<const uint8_t> inBytes) { fBytes.insert(fBytes.end(), inBytes.begin(), inBytes.end()); }
    void Align() { fBytes.resize((fBytes.size() + 1) & ~size_t(1)); }

    std::vector<uint8_t>& Data() { return fBytes; }

private:
    std::vector<uint8_t> fBytes;
};

// What a picture says behind its first opcode, when it has coordinates of its own.
struct FineFrame {
    Rect frame;
    Resolution resolution;
};
std::optional<FineFrame> ReadFineFrame(PictureInput& ioInput);

enum PixelPacking : uint16_t { kDefaultPacking, kUnpacked, kWithoutPadding, kPackedWords, kPackedComponents };

// What a picture says of pixels before they follow.
struct PixelMap {
    Rect bounds;
    uint32_t rowBytes = 0;
    uint16_t packing = 0, depth = 1, components = 1;
    // How clear each pixel is comes before its colours, which have white mixed in for others, who don't know of it.
    bool hasAlpha = false;
    std::vector<uint32_t> colors; // as Cairo has them; a bit map comes without

    bool IsDirect() const { return depth > 8; }
};

PixelMap ReadPixelMap(PictureInput& ioInput, bool inDirect);
// Null when there are none. Damage leaves the rest of the image white.
ImagePtr ReadPixels(PictureInput& ioInput, const PixelMap& inMap, bool inPacked);

// The pixels of an image that are not the one given.
Region FindPixels(cairo_surface_t* inImage, const Rect& inPart, uint32_t inOther);

constexpr int64_t kMostPixels = 1 << 26;

std::span<const uint8_t> JpegBytes(cairo_surface_t* inImage); // empty without

// A photo that goes into a page or a picture as it is needs no unpacking: one pixel stands for it and carries its file.
// Null for what isn't upright, whole, and in grey or red, green and blue. Whoever needs pixels must not take it.
ImagePtr StandForPhoto(std::span<const uint8_t> inFile, Resolution* outResolution = nullptr);
Rect PhotoBounds(cairo_surface_t* inImage); // of such a photo, or of any image

} // namespace platform
