// A small colour picture of the interface, from a 'cicn' resource. It is looked for in the given file, in the host's
// structure and in the plug-in's own resources; one that can't be found or read stays empty and draws nothing.
//
// The plug-in's own icons can have soft edges, and more pixels for fine screens.
#pragma once

#include "graphics/VRect.h"

#include "Platform/drawing/Port.h"

#include <array>
#include <memory>
#include <span>
#include <vector>

namespace oldpack {

class VResourceFile;

class VIcon : public VShape {
public:
    explicit VIcon(const char* inName, VResourceFile* inFile = nullptr);
    explicit VIcon(int16_t inID, VResourceFile* inFile = nullptr);

    int16_t GetID() const { return fID; } // -1 when there is no such resource

    // One entry a pixel, row by row.
    struct Pixel {
        uint32_t color; // 0x00BBGGRR
        bool covered;   // by the mask
        bool set;       // in its black and white form
    };
    const std::vector<Pixel>& GetPixels() const { return fPixels; }
    enum Ground : uint8_t { kOnLight, kOnDark, kOnSelection };
    cairo_surface_t* GetSoftImage(bool inIsFine, Ground inGround) const; // twice as large when it is fine; or null

private:
    void Read(std::span<const uint8_t> inData);

    int16_t fID = -1;
    bool fIsOwn = false;                                                 // of the plug-in
    mutable std::array<std::shared_ptr<cairo_surface_t>, 6> fSoftImages; // once they were asked for
    std::vector<Pixel> fPixels;
};

} // namespace oldpack
