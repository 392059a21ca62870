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
    mix(inBytes.size());
    for (uint64_t word; inBytes.size() >= sizeof word; inBytes = inBytes.subspan(sizeof word)) {
        std::memcpy(&word, inBytes.data(), sizeof word);
        mix(word);
    }
    uint64_t rest = 0;
    if (!inBytes.empty()) std::memcpy(&rest, inBytes.data(), inBytes.size());
    mix(rest);
}

static int64_t PixelCount(cairo_surface_t* inImage) {
    return int64_t(cairo_image_surface_get_width(inImage)) * cairo_image_surface_get_height(inImage);
}

UnpackedImage FindImage(const ContentHash& inName, const std::function<UnpackedImage()>& inUnpack) {
    struct Entry {
        ContentHash name;
        UnpackedImage unpacked;
    };
    constexpr int64_t kMostKept = kMostPixels / 2;
    static std::list<Entry> gEntries; // the last one used is in front

    const auto found = std::ranges::find(gEntries, inName, &Entry::name);
    if (found != gEntries.end()) {
        gEntries.splice(gEntries.begin(), gEntries, found);
        return gEntries.front().unpacked;
    }
    const UnpackedImage unpacked = inUnpack();
    if (!unpacked.image) return unpacked;
    gEntries.push_front({inName, unpacked});
    int64_t kept = 0;
    for (auto entry = gEntries.begin(); entry != gEntries.end();) {
        kept += PixelCount(entry->unpacked.image.get());
        entry = kept > kMostKept ? gEntries.erase(entry) : std::next(entry);
    }
    return unpacked;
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
    for (int32_t y = 0; y < height; y++)
        hash.Add({cairo_image_surface_get_data(ioImage) + ptrdiff_t(y) * cairo_image_surface_get_stride(ioImage),
                  size_t(width) * 4});
    auto* id = new ContentHash(hash);
    const auto release = [](void* hash) { delete static_cast<ContentHash*>(hash); };
    if (cairo_surface_set_mime_data(ioImage, CAIRO_MIME_TYPE_UNIQUE_ID, reinterpret_cast<unsigned char*>(id),
                                    sizeof *id, release, id))
        delete id;
}

} // namespace platform
