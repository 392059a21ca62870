/*
 * Keeps unpacked images in one list, each under a hash that tells it from others, with the one
 * used last in front. FindImage looks there first, runs the caller's unpacking function on a miss,
 * and then lets go of what exceeds its limit. FindShrunkImage uses the same list, under names that
 * also hold the part and the size, and may ask itself for an image of half the size on the way.
 * NameImage puts the same kind of hash on a surface as its unique id. Nothing locks the list, so
 * calls belong on one thread.
 */
#include "Platform/drawing/ImageCache.h"

#include "Platform/drawing/PictureData.h"

#include <cairo.h>

#include <bit>
#include <cstring>
#include <list>

namespace platform {

void ContentHash::Add(std::span<const uint8_t> inBytes) {
    const auto mix = [this](uint64_t word) {
        first = std::rotl((first ^ word) * 0xFF51AFD7ED558CCD, 29);
        second = std::rotl((second + word) * 0xC4CEB9FE1A85EC53, 31) ^ first;
    };
    // The last word is filled up with zeros: without the length, the byte 1 and the bytes 1, 0
    // would get the same hash.
    mix(inBytes.size());
    for (uint64_t word; inBytes.size() >= sizeof word; inBytes = inBytes.subspan(sizeof word)) {
        std::memcpy(&word, inBytes.data(), sizeof word);
        mix(word);
    }
    uint64_t rest = 0;
    if (!inBytes.empty()) std::memcpy(&rest, inBytes.data(), inBytes.size());
    mix(rest);
}

// One pixel that stands for a photo counts with its file, and for the time that it takes to pass it by.
static int64_t PixelCount(cairo_surface_t* inImage) {
    // A photo file of 2,000,000 bytes counts as 500,000 pixels, one of 100,000 bytes as kLeast,
    // 32,768.
    constexpr int64_t kLeast = 1 << 15, kBytesOfPixel = 4;
    const int64_t count = int64_t(cairo_image_surface_get_width(inImage)) * cairo_image_surface_get_height(inImage);
    return count > 1 ? count : std::max(int64_t(JpegBytes(inImage).size()) / kBytesOfPixel, kLeast);
}

struct ImageEntry {
    ContentHash name;
    UnpackedImage unpacked;
};
static std::list<ImageEntry> gEntries; // the last one used is in front

void ForgetLargeImages() {
    constexpr int64_t kLarge = 1 << 21;
    // Only the list's share goes; whoever still holds such an image keeps it alive.
    std::erase_if(gEntries, [](const ImageEntry& entry) { return PixelCount(entry.unpacked.image.get()) > kLarge; });
}

UnpackedImage FindImage(const ContentHash& inName, const std::function<UnpackedImage()>& inUnpack) {
    constexpr int64_t kMostKept = kMostPixels / 2;
    const auto found = std::ranges::find(gEntries, inName, &ImageEntry::name);
    if (found != gEntries.end()) {
        gEntries.splice(gEntries.begin(), gEntries, found);
        return gEntries.front().unpacked;
    }
    // This may come back here and change the list, as FindShrunkImage's function does, so no
    // position found before is used after it.
    const UnpackedImage unpacked = inUnpack();
    if (!unpacked.image) return unpacked;
    gEntries.push_front({inName, unpacked});
    int64_t kept = 0;
    // What is erased stays in the sum: with a limit of 100, entries of 60, 50 and 10 leave only
    // the first. An image above the limit by itself isn't kept either, but the caller gets it.
    for (auto entry = gEntries.begin(); entry != gEntries.end();) {
        kept += PixelCount(entry->unpacked.image.get());
        entry = kept > kMostKept ? gEntries.erase(entry) : std::next(entry);
    }
    return unpacked;
}

static ImagePtr Shrink(cairo_surface_t* inImage, const Rect& inPart, int32_t inWidth, int32_t inHeight) {
    ImagePtr shrunk(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, inWidth, inHeight));
    cairo_t* const context = cairo_create(shrunk.get());
    cairo_scale(context, double(inWidth) / inPart.Width(), double(inHeight) / inPart.Height());
    // The offset is in units of the part, as the scale is already set.
    cairo_set_source_surface(context, inImage, -inPart.left, -inPart.top);
    cairo_pattern_set_filter(cairo_get_source(context), CAIRO_FILTER_GOOD);
    cairo_pattern_set_extend(cairo_get_source(context), CAIRO_EXTEND_PAD); // no soft edges
    cairo_paint(context);
    cairo_destroy(context);
    return shrunk;
}

// What is far smaller is made from one of half the size, which will do for other sizes, too.
UnpackedImage FindShrunkImage(const ContentHash& inName, const Rect& inPart, const Rect& inShown, int32_t inScale,
                              const std::function<UnpackedImage()>& inFind) {
    const int32_t width = inShown.Width() * inScale, height = inShown.Height() * inScale;
    ContentHash name = inName;
    name.AddNumber(inPart);
    name.AddNumber(width);
    name.AddNumber(height);
    return FindImage(name, [&]() -> UnpackedImage {
        const Rect half{0, 0, inPart.Width() / 2, inPart.Height() / 2};
        // A part 4000 by 3000 shown at 300 by 225 is made from one of 2000 by 1500. That call asks
        // for exactly the half, so it goes no deeper.
        const bool isFarSmaller = width * 2 <= half.Width() && height * 2 <= half.Height();
        const UnpackedImage from = isFarSmaller ? FindShrunkImage(inName, inPart, half, 1, inFind) : inFind();
        if (!from.image) return from;
        ImagePtr shrunk = Shrink(from.image.get(), isFarSmaller ? half : inPart, width, height);
        cairo_surface_set_device_scale(shrunk.get(), inScale, inScale);
        return {std::move(shrunk), from.size};
    });
}

void NameImage(cairo_surface_t* ioImage) {
    const unsigned char* name = nullptr;
    unsigned long size = 0;
    cairo_surface_get_mime_data(ioImage, CAIRO_MIME_TYPE_UNIQUE_ID, &name, &size);
    if (name) return;

    const int32_t width = cairo_image_surface_get_width(ioImage), height = cairo_image_surface_get_height(ioImage);
    ContentHash hash;
    hash.AddNumber(cairo_image_surface_get_format(ioImage));
    hash.AddNumber(width);
    const auto photo = JpegBytes(ioImage); // which one pixel may stand for
    hash.Add(photo);
    // Without the padding that may follow a row. A photo's file has been added instead, so no row
    // is.
    for (int32_t y = 0; y < height && photo.empty(); y++)
        hash.Add({cairo_image_surface_get_data(ioImage) + ptrdiff_t(y) * cairo_image_surface_get_stride(ioImage),
                  size_t(width) * 4});
    auto* id = new ContentHash(hash);
    const auto release = [](void* hash) { delete static_cast<ContentHash*>(hash); };
    // The surface now owns the hash and deletes it through release; if it refuses, the hash is
    // still ours.
    if (cairo_surface_set_mime_data(ioImage, CAIRO_MIME_TYPE_UNIQUE_ID, reinterpret_cast<unsigned char*>(id),
                                    sizeof *id, release, id))
        delete id;
}

} // namespace platform
