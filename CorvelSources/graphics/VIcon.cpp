/*
 * Loads colour icons from resources and unpacks them into one array that holds a colour, a mask
 * bit and a bitmap bit for each pixel. Both constructors try the files in a fixed order, stop at
 * the first that has the icon, and give its bytes to Read. Data that doesn't hold together leaves
 * the icon without pixels. Icons from the plug-in's own file can also have soft images, which
 * GetSoftImage decodes on first use and keeps.
 */
#include "graphics/VIcon.h"

#include "Platform/Bytes.h"
#include "host/VEngine.h"

#include <array>

namespace oldpack {

using platform::GetI16;
using platform::GetU16;

constexpr VCode kIconType = "cicn"_code;

// The files to look into, in order.
static std::array<VResourceFile*, 3> FilesFor(VResourceFile* inFile) {
    return {inFile, gEngine ? gEngine->GetDesignResFile() : nullptr, gPlugInResFile};
}

VIcon::VIcon(const char* inName, VResourceFile* inFile) {
    for (VResourceFile* file : FilesFor(inFile)) {
        // Needs fID to start as -1: a null file leaves it unchanged, and the next line then skips
        // that file.
        if (file) fID = file->GetIDFromCString(kIconType, inName);
        if (fID == -1) continue;
        fIsOwn = file == gPlugInResFile;
        Read(StResource(*file, kIconType, fID).Bytes());
        return;
    }
}

VIcon::VIcon(int16_t inID, VResourceFile* inFile) : fID(inID) {
    for (VResourceFile* file : FilesFor(inFile)) {
        if (!file) continue;
        const StResource resource(*file, kIconType, inID);
        if (!resource) continue;
        fIsOwn = file == gPlugInResFile;
        Read(resource.Bytes());
        return;
    }
}

cairo_surface_t* VIcon::GetSoftImage(bool inIsFine, Ground inGround) const {
    // Two slots for each ground, so ground 1 in the fine form is slot 3. Each needs its own
    // decoded image, as recolouring changes it in place. The icon keeps ownership of what it
    // returns.
    std::shared_ptr<cairo_surface_t>& image = fSoftImages[size_t(inIsFine + 2 * inGround)];
    if (!image && fIsOwn)
        if (const StResource resource(*gPlugInResFile, inIsFine ? "icn2"_code : "icn1"_code, fID); resource) {
            image = platform::DecodeImage(resource.Bytes());
            if (image && inGround == kOnDark) platform::SwapLightAndDark(image.get());
            if (image && inGround == kOnSelection) platform::TurnInkWhite(image.get());
        }
    return image.get();
}

namespace {

// One of the images in the data: where its bounds and row length stand, and its rows.
struct Rows {
    // The top bit of the row length is a flag and is masked off. The bounds follow as top, left,
    // bottom, right.
    explicit Rows(const uint8_t* inRecord)
        : rowBytes(GetU16(inRecord + 4) & 0x7FFF), width(GetI16(inRecord + 12) - GetI16(inRecord + 8)),
          height(GetI16(inRecord + 10) - GetI16(inRecord + 6)) {}

    // Takes the rows from the front of the data; false when there is less, or a row is too short.
    bool Take(std::span<const uint8_t>& ioData, int32_t inDepth) {
        depth = inDepth;
        if (width < 0 || height < 0 || int64_t(width) * depth > int64_t(rowBytes) * 8) return false;
        const size_t size = size_t(height) * rowBytes;
        if (size > ioData.size()) return false;
        bytes = ioData.first(size);
        ioData = ioData.subspan(size);
        return true;
    }

    uint32_t At(int32_t inX, int32_t inY) const {
        // A mask or bitmap smaller than the icon counts as 0 outside its bounds.
        if (inX >= width || inY >= height) return 0;
        const size_t bit = size_t(inX) * depth;
        const uint8_t byte = bytes[size_t(inY) * rowBytes + bit / 8];
        // The leftmost pixel is in the highest bits. At depth 4, x = 3 starts at bit 12: byte 1,
        // shift 0, the lower half.
        return uint32_t(byte >> (8 - depth - bit % 8)) & ((1u << depth) - 1);
    }

    size_t rowBytes;
    int32_t width, height;
    uint32_t depth = 1;
    std::span<const uint8_t> bytes;
};

} // namespace

void VIcon::Read(std::span<const uint8_t> inData) {
    constexpr size_t kPixMap = 0, kMask = 50, kBitMap = 64, kData = 82, kColorTable = 8, kColor = 8;
    // The three headers lie within these first bytes, so they can be read without further tests.
    if (inData.size() < kData) return;
    Rows pixels(&inData[kPixMap]), mask(&inData[kMask]), bitMap(&inData[kBitMap]);
    const uint16_t depth = GetU16(&inData[32]);
    // With these depths a pixel never crosses a byte, and its value stays below the 256 colours.
    if (depth != 1 && depth != 2 && depth != 4 && depth != 8) return;
    std::span<const uint8_t> rest = inData.subspan(kData);
    // Each Take moves rest forward, so the calls must follow the data: mask, bitmap, colour table,
    // pixels.
    if (!mask.Take(rest, 1) || !bitMap.Take(rest, 1) || rest.size() < kColorTable) return;

    // The table stores its count less one: 15 means 16 entries.
    const size_t colorCount = size_t(GetU16(&rest[6])) + 1;
    if ((rest.size() - kColorTable) / kColor < colorCount) return;
    const bool inOrder = GetU16(&rest[4]) & 0x8000;
    std::array<uint32_t, 256> colors{};
    for (size_t i = 0; i < colorCount; i++) {
        const uint8_t* entry = &rest[kColorTable + i * kColor];
        // With the flag set, entries count by position; otherwise each brings its own number, and
        // numbers not listed stay 0.
        const size_t value = inOrder ? i : GetU16(entry);
        // Components have 16 bits, of which the high byte is kept; red goes lowest, as SplitRGB
        // expects.
        if (value < colors.size()) colors[value] = uint32_t(entry[2] | entry[4] << 8 | entry[6] << 16);
    }
    rest = rest.subspan(kColorTable + colorCount * kColor);
    if (!pixels.Take(rest, depth)) return;

    // The icon is changed only from here on, after the checks have passed.
    SetSize(pixels.width, pixels.height);
    fPixels.reserve(size_t(width) * size_t(height));
    for (int32_t y = 0; y < height; y++)
        for (int32_t x = 0; x < width; x++)
            fPixels.push_back({colors[pixels.At(x, y)], mask.At(x, y) != 0, bitMap.At(x, y) != 0});
}

} // namespace oldpack
