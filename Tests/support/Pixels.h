// Small drawings as text: a line for each row, "#" for black, "." for white, "r", "g", "b" for the pure colours.
#pragma once

#include "Platform/drawing/Port.h"

#include <cairo.h>

// Cairo keeps red in the highest of the three colour bytes and Color in the lowest, so the outer
// two change places: 0xFF0000 becomes 0x0000FF. The top byte is dropped. The position is not
// checked and has to lie within the image.
inline platform::Color PixelAt(const platform::Port& inPort, int32_t inX, int32_t inY) {
    const uint8_t* data = cairo_image_surface_get_data(inPort.Image());
    const auto* row =
        reinterpret_cast<const uint32_t*>(data + ptrdiff_t(inY) * cairo_image_surface_get_stride(inPort.Image()));
    const uint32_t pixel = row[inX];
    return (pixel & 0xFF) << 16 | (pixel & 0xFF00) | (pixel >> 16 & 0xFF);
}

// Any other colour, such as a grey at a smoothed edge, gives a question mark.
inline std::string Picture(const platform::Port& inPort) {
    std::string text;
    for (int32_t y = 0; y < inPort.Bounds().bottom; y++) {
        for (int32_t x = 0; x < inPort.Bounds().right; x++) {
            const platform::Color color = PixelAt(inPort, x, y);
            text += color == 0          ? '#'
                    : color == 0xFFFFFF ? '.'
                    : color == 0x0000FF ? 'r'
                    : color == 0x00FF00 ? 'g'
                    : color == 0xFF0000 ? 'b'
                                        : '?';
        }
        text += '\n';
    }
    return text;
}

// Ends each row with a line break, as Picture() does, so that the two can be compared.
inline std::string Rows(std::initializer_list<const char*> inRows) {
    std::string text;
    for (const char* row : inRows) (text += row) += '\n';
    return text;
}

// The rectangle of all pixels that are not white.
inline platform::Rect InkOf(const platform::Port& inPort) {
    platform::Rect ink;
    for (int32_t y = 0; y < inPort.Bounds().bottom; y++)
        for (int32_t x = 0; x < inPort.Bounds().right; x++)
            if (PixelAt(inPort, x, y) != 0xFFFFFF) ink = platform::Union(ink, {x, y, x + 1, y + 1});
    // An image all in white leaves the default rectangle.
    return ink;
}
