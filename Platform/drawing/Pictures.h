// Pictures in the PICT format, the one currency in which the system keeps, exchanges and prints drawings: read
// (versions 1 and 2, vectors, text, packed and compressed pixels), recorded, and exchanged with the image formats of
// the world.
#pragma once

#include "Platform/drawing/Port.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace platform {

using PictureData = std::vector<uint8_t>;
constexpr size_t kPictureFileHeader = 512; // stands before the data in a file, and means nothing

std::optional<Rect> PictureFrame(std::span<const uint8_t> inPicture); // none: the bytes are no picture

// Replays a picture into a port, its frame scaled to a rectangle. Damage ends the drawing, never the program.
bool DrawPicture(std::span<const uint8_t> inPicture, Port& ioPort, const Rect& inTo);

// A port that records: shapes, text and images as such.
class PictureRecorder {
public:
    virtual ~PictureRecorder() = default;
    virtual Port& GetPort() = 0;
    virtual PictureData EndRecording() = 0; // once
};
// A picture of a finer resolution than 72 dots an inch is shown smaller than its frame.
std::unique_ptr<PictureRecorder> RecordPicture(const Rect& inFrame, const Resolution& inResolution = {});

// Image files and their bytes, as pictures. None when the format is not known or the data are damaged.
std::optional<PictureData> ImportImage(std::span<const uint8_t> inBytes);
std::optional<Rect> ImageFrame(std::span<const uint8_t> inBytes); // of that picture; pixels are not unpacked
// A format by its four-character type: 'PNGf', 'JPEG', 'TIFF', 'BMPf', 'PICT'.
std::optional<std::string> ExportImage(std::span<const uint8_t> inPicture, uint32_t inType);
std::vector<std::string> ImportableExtensions();

// The JPEG file in a picture that is nothing but a photo, else nothing. Readers that know only the oldest opcodes don't
// see the photo: what is meant for them takes this.
std::span<const uint8_t> PhotoIn(std::span<const uint8_t> inPicture);
// A PNG file from which the very same picture is made; nothing when it is more than pixels.
std::optional<std::string> PixelsIn(std::span<const uint8_t> inPicture);

} // namespace platform
