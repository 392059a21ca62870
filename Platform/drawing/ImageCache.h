// Images that were unpacked from their data. Unpacking takes long, and a page that scrolls, or the next letter of many,
// draws them again. The last ones are kept.
#pragma once

#include "Platform/drawing/Port.h"

#include <functional>

namespace platform {

// Names bytes by what they are.
struct ContentHash {
    ContentHash() = default;
    explicit ContentHash(std::span<const uint8_t> inBytes) { Add(inBytes); }
    void Add(std::span<const uint8_t> inBytes);
    template <typename T>
    void AddNumber(T inNumber) {
        Add({reinterpret_cast<const uint8_t*>(&inNumber), sizeof inNumber});
    }
    auto operator<=>(const ContentHash&) const = default;

    uint64_t first = 0x9E3779B97F4A7C15, second = 0xC2B2AE3D27D4EB4F;
};

struct UnpackedImage {
    std::shared_ptr<cairo_surface_t> image; // null: there are none, which isn't kept
    size_t size = 0;                        // of its data
};
UnpackedImage FindImage(const ContentHash& inName, const std::function<UnpackedImage()>& inUnpack);

void ForgetLargeImages(); // they are unpacked again when somebody draws them

// A part of one as small as a port shows it. Photos have many more pixels than that, and it takes long to look at all.
UnpackedImage FindShrunkImage(const ContentHash& inName, const Rect& inPart, const Rect& inShown, int32_t inScale,
                              const std::function<UnpackedImage()>& inFind);

// So that a document that is printed takes an image once, however often it is drawn.
void NameImage(cairo_surface_t* ioImage);

} // namespace platform
