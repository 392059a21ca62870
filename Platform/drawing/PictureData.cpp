/*
 * Reads the parts of a picture that are more than plain numbers, from regions and colour tables to
 * rows of pixels, and writes regions back. Everything is read in sequence through a PictureInput,
 * so the order of calls is the format: ReadPixelMap takes the description, the caller reads what
 * stands between, and ReadPixels takes the rows with that same map. RowReader decides how rows are
 * packed, checks the map, then unpacks one row at a time into Cairo's pixels. Truncated input is
 * remembered in the PictureInput's damage flag, which callers test afterwards.
 */
#include "Platform/drawing/PictureData.h"

#include "Platform/drawing/CairoPort.h"

#include <cairo.h>

#include <bit>
#include <map>

namespace platform {

// ---- Regions ----
//
// A size, the bounds, and for what is no rectangle its lines: where each begins, and the places from which on it
// differs from the line above.

constexpr int16_t kLineEnd = 0x7FFF;
// The size word itself and the four 16-bit coordinates of the bounds: 2 + 8 bytes.
constexpr size_t kRectRegionSize = 10;
constexpr size_t kMostRects = 1 << 18;

// The size counts its own two bytes, so size - 2 bytes follow. They go into an input of their own,
// which keeps a bad region from reading past its end and leaves the outer input just behind it.
// With nothing after the bounds the region is that rectangle.
Region PictureInput::GetRegion() {
    const size_t size = Word();
    if (size < kRectRegionSize) SetDamaged();
    PictureInput data(Take(std::max(size, kRectRegionSize) - 2));
    const Rect bounds = data.GetRect();
    if (data.IsDamaged() || !data.Left()) return Region(bounds);

    std::vector<Rect> rects;
    // The sorted places where the current line changes between outside and inside; each pair
    // encloses a run. Lines {0: 10 20}, {5: 15 20}, {9: 10 15} give the edges 10 20, then 10 15,
    // then none, and so the rectangles 10 to 20 for rows 0 to 5 and 10 to 15 for rows 5 to 9.
    std::vector<int16_t> edges;
    int32_t top = bounds.top;
    for (int16_t y; !data.IsDamaged() && (y = data.Short()) != kLineEnd;) {
        // The edges still are those of the line above, and hold from top down to y. They must be
        // turned into rectangles before the changes of y are applied.
        for (size_t i = 1; i < edges.size(); i += 2) rects.push_back({edges[i - 1], top, edges[i], y});
        // Bounds the memory that a small but hostile-looking run of lines could ask for; the
        // damage ends both loops.
        if (rects.size() > kMostRects) data.SetDamaged();
        top = y;
        std::vector<int16_t> changes, line;
        for (int16_t x; !data.IsDamaged() && (x = data.Short()) != kLineEnd;) changes.push_back(x);
        std::sort(changes.begin(), changes.end());
        // A place in both lists cancels out, one in either list stays. Both lists must be sorted
        // for this, hence the sort above; the result is sorted again.
        std::set_symmetric_difference(edges.begin(), edges.end(), changes.begin(), changes.end(),
                                      std::back_inserter(line));
        edges = std::move(line);
    }
    // The inner input has a flag of its own, so its damage must be handed on.
    if (data.IsDamaged()) SetDamaged();
    return Region(rects);
}

// Each rectangle marks its left and right at its top and again at its bottom, and marks that
// coincide cancel in pairs. Rectangles 0 to 10 above row 5 and 0 to 20 below it give 0 0 10 20 at
// row 5, which leaves the changes 10 20. GetRegion undoes this.
bool PictureOutput::PutRegion(const Region& inRegion) {
    // The upper limit is one less than kLineEnd, so that no coordinate can be taken for the end of
    // a line.
    const auto limit = [](int32_t value) { return int16_t(std::clamp(value, -32768, 32766)); };
    std::map<int16_t, std::vector<int16_t>> lines; // each place where a rectangle begins or ends
    if (!inRegion.IsRect()) {
        for (const Rect& rect : inRegion.Rects()) {
            for (const int16_t y : {limit(rect.top), limit(rect.bottom)}) {
                lines[y].push_back(limit(rect.left));
                lines[y].push_back(limit(rect.right));
            }
        }
    }
    PictureOutput data;
    for (auto& [y, places] : lines) {
        std::sort(places.begin(), places.end());
        std::vector<int16_t> changes; // what begins where another ends is no change
        for (const int16_t x : places) {
            if (!changes.empty() && changes.back() == x)
                changes.pop_back();
            else
                changes.push_back(x);
        }
        // Rectangles of equal width that touch leave no change between them, so the line is left
        // out.
        if (changes.empty()) continue;
        data.Word(y);
        for (const int16_t x : changes) data.Word(x);
        data.Word(kLineEnd);
    }
    // A rectangle gets no end mark either, and its size stays at 10, by which readers know it.
    if (!lines.empty()) data.Word(kLineEnd);

    const size_t size = kRectRegionSize + data.Data().size();
    // Tested before the first byte is written, so that a refusal leaves the output as it was.
    if (size > 0x7FFE) return false;
    Word(int32_t(size));
    PutRect(inRegion.Bounds());
    Bytes(data.Data());
    return true;
}

// Consumes the same 24 bytes whether or not they hold a fine frame, so the caller can read the
// next opcode either way. Input that ends early gives zeros, and with them no frame.
std::optional<FineFrame> ReadFineFrame(PictureInput& ioInput) {
    const uint16_t version = ioInput.Word();
    ioInput.Take(2);
    const double x = ioInput.Fixed(), y = ioInput.Fixed();
    const Rect frame = ioInput.GetRect();
    ioInput.Take(4);
    if (version != 0xFFFE || frame.IsEmpty()) return {};
    return FineFrame{frame, {x, y}};
}

// ---- Pixels ----

constexpr uint32_t kOpaque = 0xFF000000, kWhite = 0xFFFFFFFF;

static std::vector<uint32_t> ReadColors(PictureInput& ioInput, uint16_t inDepth) {
    ioInput.Take(4);
    const bool inOrder = ioInput.Word() & 0x8000;
    // The stored number is one less than the count: 255 stands for 256 colours.
    const size_t count = size_t(ioInput.Word()) + 1;
    // The table always has a place for each value a pixel of up to 8 bits can take, and IsSound
    // relies on that. Places that the picture doesn't name stay black.
    std::vector<uint32_t> colors(size_t(1) << std::min<uint16_t>(inDepth, 8), kOpaque);
    for (size_t i = 0; i < count && !ioInput.IsDamaged(); i++) {
        const size_t index = ioInput.Word();
        const Color color = ioInput.GetColor();
        const size_t place = inOrder ? i : index;
        // A Color has red in its lowest byte, Cairo has blue there, so the two change places:
        // 0x0000FF becomes 0xFFFF0000. Entries beyond the table are read but dropped.
        if (place < colors.size()) colors[place] = kOpaque | (color & 0xFF) << 16 | (color & 0xFF00) | color >> 16;
    }
    return colors;
}

PixelMap ReadPixelMap(PictureInput& ioInput, bool inDirect) {
    PixelMap map;
    if (inDirect) ioInput.Take(4);
    const uint16_t rowBytes = ioInput.Word();
    map.rowBytes = rowBytes & 0x7FFF;
    map.bounds = ioInput.GetRect();
    // The top bit of the row size tells a pixel map from a bit map. The latter ends here, with a
    // depth of 1 and no colours, which the caller has to supply before ReadPixels.
    if (!inDirect && !(rowBytes & 0x8000)) return map;

    ioInput.Take(2);
    map.packing = ioInput.Word();
    ioInput.Take(14);
    map.depth = ioInput.Word();
    map.components = ioInput.Word();
    ioInput.Take(10);
    // The number is read first in the condition, so that it is consumed whatever the depth.
    map.hasAlpha = ioInput.Long() == kAlphaMark && map.depth == 32 && map.components == 4;
    if (!inDirect) map.colors = ReadColors(ioInput, map.depth);
    return map;
}

Region FindPixels(cairo_surface_t* inImage, const Rect& inPart, uint32_t inOther) {
    // Cairo must finish pending drawing before its memory is read directly.
    cairo_surface_flush(inImage);
    std::vector<Rect> runs;
    for (int32_t y = inPart.top; y < inPart.bottom; y++) {
        const auto* row = reinterpret_cast<const uint32_t*>(cairo_image_surface_get_data(inImage) +
                                                            ptrdiff_t(y) * cairo_image_surface_get_stride(inImage));
        for (int32_t x = inPart.left; x < inPart.right; x++) {
            if (row[x] == inOther) continue;
            const int32_t begin = x;
            while (x < inPart.right && row[x] != inOther) x++;
            // Here x is at the right edge or on a pixel equal to inOther, so the loop's own step
            // may pass over it.
            runs.push_back({begin, y, x, y + 1});
        }
    }
    return Region(runs);
}

// Runs of equal units and runs of different ones. Answers how much of the row they filled.
static size_t Unpack(std::span<const uint8_t> inPacked, size_t inUnit, std::span<uint8_t> outRow) {
    PictureInput input(inPacked);
    size_t to = 0;
    while (to < outRow.size() && input.Left()) {
        // A negative code repeats one unit, any other copies units: -3 gives one unit four times,
        // 2 gives three units. -128 does nothing.
        const int8_t code = int8_t(input.Byte());
        if (code == -128) continue;
        const size_t repeat = code < 0 ? size_t(1 - code) : 1;
        const auto units = input.Take(code < 0 ? inUnit : inUnit * (size_t(code) + 1));
        for (size_t i = 0; i < repeat * units.size() && to < outRow.size(); i++) outRow[to++] = units[i % units.size()];
    }
    return to;
}

namespace {

// How the rows of a map are stored, and how a pixel is taken from one.
class RowReader {
public:
    RowReader(const PixelMap& inMap, PixelPacking inPacking)
        : fMap(inMap), fPacking(inPacking), fWidth(size_t(inMap.bounds.Width())), fRow(RowSize(inMap, inPacking)) {}

    // Rows shorter than 8 bytes are stored as they are, even under a packed opcode.
    static PixelPacking PackingOf(const PixelMap& inMap, bool inPacked) {
        if (!inPacked || inMap.rowBytes < 8) return kUnpacked;
        if (!inMap.IsDirect()) return kPackedComponents;
        if (inMap.packing == kUnpacked) return kUnpacked;
        if (inMap.depth == 16) return kPackedWords;
        return inMap.packing == kWithoutPadding ? kWithoutPadding : kPackedComponents;
    }

    // The unpacked length of a row. For 100 pixels of 32 bits it is 300 bytes without padding and
    // 400 with four packed components; otherwise the map's own row size counts.
    static size_t RowSize(const PixelMap& inMap, PixelPacking inPacking) {
        const size_t width = size_t(inMap.bounds.Width());
        if (inMap.depth == 32 && inPacking == kWithoutPadding) return width * 3;
        if (inMap.depth == 32 && inPacking == kPackedComponents) return width * inMap.components;
        return inMap.rowBytes;
    }

    // Must hold before a RowReader is used, since PixelAt indexes the row and the colours without
    // a check. An indexed map needs a depth of 1, 2, 4 or 8 and a full table; a row must hold all
    // its bits, so 9 pixels of depth 1 need 2 bytes.
    static bool IsSound(const PixelMap& inMap, PixelPacking inPacking) {
        if (inMap.bounds.IsEmpty() || inMap.bounds.Area() > kMostPixels) return false;
        if (inMap.depth == 32 && inPacking != kUnpacked)
            return inPacking == kWithoutPadding || inMap.components == 3 || inMap.components == 4;
        const bool knownDepth =
            inMap.IsDirect() ? inMap.depth == 16 || inMap.depth == 32
                             : std::has_single_bit(inMap.depth) && inMap.colors.size() == size_t(1) << inMap.depth;
        return knownDepth && size_t(inMap.rowBytes) * 8 >= size_t(inMap.bounds.Width()) * inMap.depth;
    }

    bool Read(PictureInput& ioInput, uint32_t* outPixels) {
        if (fPacking == kUnpacked || fPacking == kWithoutPadding) {
            const auto row = ioInput.Take(fRow.size());
            if (row.empty()) return false;
            std::copy(row.begin(), row.end(), fRow.begin());
        } else {
            // The length before a packed row is a word for rows above 250 bytes and a byte for
            // others.
            const auto packed = ioInput.Take(fMap.rowBytes > 250 ? ioInput.Word() : ioInput.Byte());
            // Below 32 bits just the bytes that hold pixels must be there; padding at the end of a
            // row may be missing.
            const size_t needed = fMap.depth == 32 ? fRow.size() : (fWidth * fMap.depth + 7) / 8;
            if (Unpack(packed, fPacking == kPackedWords ? 2 : 1, fRow) < needed) return false;
        }
        for (size_t x = 0; x < fWidth; x++) outPixels[x] = PixelAt(x);
        return true;
    }

private:
    uint32_t PixelAt(size_t inX) const {
        if (!fMap.IsDirect()) {
            const size_t bit = inX * fMap.depth;
            // Pixels start at the high bits. With depth 2, pixel 5 begins at bit 10: byte 1,
            // shifted right by 4, masked with 3.
            return fMap.colors[fRow[bit / 8] >> (8 - fMap.depth - bit % 8) & ((1 << fMap.depth) - 1)];
        }
        if (fMap.depth == 16) {
            const uint32_t pixel = GetU16(&fRow[inX * 2]);
            const auto component = [pixel](int shift) { return (pixel >> shift & 31) * 255 / 31; };
            return kOpaque | component(10) << 16 | component(5) << 8 | component(0);
        }
        const bool inPlanes = fPacking == kPackedComponents;
        const size_t step = inPlanes ? fWidth : 1;
        // Planes follow one another across the row, and with four components the first is skipped
        // here. In unpacked pixels of four bytes the first byte is skipped.
        const size_t first = inPlanes                      ? inX + (fMap.components - 3u) * fWidth
                             : fPacking == kWithoutPadding ? inX * 3
                                                           : inX * 4 + 1;
        if (fMap.hasAlpha && inPlanes) {
            const uint32_t alpha = fRow[inX];
            // Takes the white out again: a stored 200 with alpha 100 becomes 200 + 100 - 255 = 45.
            // That is already multiplied by alpha, as Cairo wants it, and can't exceed alpha.
            const auto part = [&](size_t i) {
                return uint32_t(std::max(int(fRow[first + i * step] + alpha) - 255, 0));
            };
            return alpha << 24 | part(0) << 16 | part(1) << 8 | part(2);
        }
        return kOpaque | uint32_t(fRow[first]) << 16 | uint32_t(fRow[first + step]) << 8 | fRow[first + 2 * step];
    }

    // Held by reference, so the map must outlive the reader.
    const PixelMap& fMap;
    const PixelPacking fPacking;
    const size_t fWidth;
    std::vector<uint8_t> fRow;
};

} // namespace

ImagePtr ReadPixels(PictureInput& ioInput, const PixelMap& inMap, bool inPacked) {
    const PixelPacking packing = RowReader::PackingOf(inMap, inPacked);
    if (!RowReader::IsSound(inMap, packing)) {
        ioInput.SetDamaged();
        return nullptr;
    }
    RowReader rows(inMap, packing);
    const Rect& bounds = inMap.bounds;
    ImagePtr image(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, bounds.Width(), bounds.Height()));
    uint8_t* data = cairo_image_surface_get_data(image.get());
    if (!data) return nullptr;
    const int stride = cairo_image_surface_get_stride(image.get());
    for (int32_t y = 0; y < bounds.Height(); y++, data += stride) {
        auto* pixels = reinterpret_cast<uint32_t*>(data);
        // After the first row that fails, the input stays damaged and no further row is read.
        if (!ioInput.IsDamaged() && !rows.Read(ioInput, pixels)) ioInput.SetDamaged();
        if (ioInput.IsDamaged()) std::fill_n(pixels, bounds.Width(), kWhite);
    }
    cairo_surface_mark_dirty(image.get());
    return image;
}

} // namespace platform
