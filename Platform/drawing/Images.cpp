// Pictures from and to the image formats that GdkPixbuf knows.
#include "Platform/drawing/CairoPort.h"
#include "Platform/drawing/ImageCache.h"
#include "Platform/drawing/PictureData.h"
#include "Platform/drawing/Pictures.h"

#include <cairo.h>
#include <gdk-pixbuf/gdk-pixbuf.h>
#include <zlib.h>

#include <cmath>
#include <cstring>
#include <list>

namespace platform {

namespace {

// Gives back one reference, so what goes into such a pointer must be a reference of its own.
struct Unref {
    void operator()(void* inObject) const { g_object_unref(inObject); }
};
using PixbufPtr = std::unique_ptr<GdkPixbuf, Unref>;

// How many pixels a drawing has in a unit: as many as look sharp on paper, unless it is large. Small ones are often
// enlarged.
int FinenessOf(int64_t inArea) {
    // An area of 100 by 100 gets 16, as 2,560,000 pixels are within kMostOfSmall. 300 by 300 is
    // too much for 16 and 8 and gets 4, 2000 by 2000 gets 2, and 3000 by 3000 stays at 1.
    constexpr int64_t kMost = 1 << 24, kMostOfSmall = 1 << 22;
    for (const int fineness : {16, 8, 4, 2})
        if (inArea * fineness * fineness <= (fineness > 4 ? kMostOfSmall : kMost)) return fineness;
    return 1;
}

// Refuses what would not fit into memory before anything of it is unpacked.
void CheckSize(GdkPixbufLoader* ioLoader, gint inWidth, gint inHeight, gpointer inFineness) {
    // Runs while the loader emits its signal, the only time at which a size can still be set. The
    // product is taken in 64 bits, as two large sides would overflow an int.
    const int64_t area = int64_t(inWidth) * inHeight;
    if (area > kMostPixels) return gdk_pixbuf_loader_set_size(ioLoader, 0, 0);
    GdkPixbufFormat* const format = gdk_pixbuf_loader_get_format(ioLoader);
    // Without a place for the fineness, only the head is wanted, and a drawing keeps its own size.
    if (!inFineness || !format || !gdk_pixbuf_format_is_scalable(format)) return;
    // Also goes back to Load, which needs it for the resolution.
    const int fineness = *static_cast<int*>(inFineness) = FinenessOf(area);
    gdk_pixbuf_loader_set_size(ioLoader, inWidth * fineness, inHeight * fineness);
}

// For its head alone, no more is read than that takes, and the pixels mean nothing.
PixbufPtr Load(std::span<const uint8_t> inBytes, bool inHeadOnly = false) {
    if (inBytes.empty()) return nullptr;
    int fineness = 1;
    const std::unique_ptr<GdkPixbufLoader, Unref> loader(gdk_pixbuf_loader_new());
    g_signal_connect(loader.get(), "size-prepared", G_CALLBACK(CheckSize), inHeadOnly ? nullptr : &fineness);
    // For the head, pieces of 4096 bytes go in until the loader has a pixbuf; otherwise everything
    // goes in at once.
    const size_t step = inHeadOnly ? 4096 : inBytes.size();
    bool written = true;
    while (written && !inBytes.empty() && !(inHeadOnly && gdk_pixbuf_loader_get_pixbuf(loader.get()))) {
        const std::span<const uint8_t> next = inBytes.first(std::min(step, inBytes.size()));
        written = gdk_pixbuf_loader_write(loader.get(), next.data(), next.size(), nullptr);
        inBytes = inBytes.subspan(next.size());
    }
    // A loader has to be closed before its last reference goes. For a head this mostly fails, as
    // the rest of the file is missing, and so the result counts only for whole files.
    const bool closed = gdk_pixbuf_loader_close(loader.get(), nullptr);
    if (!inHeadOnly && (!written || !closed)) return nullptr;
    GdkPixbuf* pixbuf = gdk_pixbuf_loader_get_pixbuf(loader.get());
    // A drawing 100 units wide at fineness 16 has 1600 pixels. With 1152 dots per inch it is still
    // 100 units wide at 72.
    if (pixbuf && fineness > 1)
        for (const char* option : {"x-dpi", "y-dpi"})
            gdk_pixbuf_set_option(pixbuf, option, std::to_string(72 * fineness).c_str());
    // The pixbuf belongs to the loader, which goes at the end of this function; the reference
    // added here keeps it.
    return PixbufPtr(pixbuf ? GDK_PIXBUF(g_object_ref(pixbuf)) : nullptr);
}

// GdkPixbuf keeps colours apart from alpha, byte by byte; Cairo wants them multiplied by it, in
// one word of the machine's order. A component of 200 at alpha 128 becomes 100.
ImagePtr ToImage(const GdkPixbuf* inPixbuf) {
    const int width = gdk_pixbuf_get_width(inPixbuf), height = gdk_pixbuf_get_height(inPixbuf);
    ImagePtr image(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height));
    uint8_t* data = cairo_image_surface_get_data(image.get());
    // There is no data if Cairo could not make the surface, for instance because a side is too
    // long for it.
    if (!data) return nullptr;
    const bool hasAlpha = gdk_pixbuf_get_has_alpha(inPixbuf);
    for (int y = 0; y < height; y++) {
        // Each row is found by its stride, since rows may be padded. The offset is computed in
        // ptrdiff_t so that large images don't overflow an int.
        const uint8_t* from = gdk_pixbuf_read_pixels(inPixbuf) + ptrdiff_t(y) * gdk_pixbuf_get_rowstride(inPixbuf);
        auto* to = reinterpret_cast<uint32_t*>(data + ptrdiff_t(y) * cairo_image_surface_get_stride(image.get()));
        for (int x = 0; x < width; x++, from += hasAlpha ? 4 : 3) {
            const uint32_t alpha = hasAlpha ? from[3] : 255;
            const auto component = [&](int i) { return (from[i] * alpha + 127) / 255; };
            to[x] = alpha << 24 | component(0) << 16 | component(1) << 8 | component(2);
        }
    }
    // Cairo has to be told of pixels that were written behind its back.
    cairo_surface_mark_dirty(image.get());
    return image;
}

// What is drawn on white and on black alike is opaque; the more they differ, the clearer it is. The second image may be
// missing.
PixbufPtr ToPixbuf(cairo_surface_t* inOnWhite, cairo_surface_t* inOnBlack) {
    const int width = cairo_image_surface_get_width(inOnWhite), height = cairo_image_surface_get_height(inOnWhite);
    PixbufPtr pixbuf(gdk_pixbuf_new(GDK_COLORSPACE_RGB, inOnBlack != nullptr, 8, width, height));
    if (!pixbuf) return nullptr;
    const auto rowOf = [](cairo_surface_t* image, int y) {
        return reinterpret_cast<const uint32_t*>(cairo_image_surface_get_data(image) +
                                                 ptrdiff_t(y) * cairo_image_surface_get_stride(image));
    };
    for (int y = 0; y < height; y++) {
        // Without a second image, white is compared with itself, so alpha comes out as 255
        // everywhere.
        const uint32_t *white = rowOf(inOnWhite, y), *black = inOnBlack ? rowOf(inOnBlack, y) : white;
        uint8_t* to = gdk_pixbuf_get_pixels(pixbuf.get()) + ptrdiff_t(y) * gdk_pixbuf_get_rowstride(pixbuf.get());
        for (int x = 0; x < width; x++) {
            // Green alone is compared. Red at alpha 128 has a green of 127 on white and 0 on
            // black: 255 - 127 + 0 gives 128.
            const int alpha = std::min(255 - int(white[x] >> 8 & 255) + int(black[x] >> 8 & 255), 255);
            // On black, a component is the colour times alpha with nothing of the paper in it, so
            // dividing by alpha gives the colour back: 128 at alpha 128 becomes 255. Rounding
            // might go beyond that, hence the limit, and alpha 0 must not divide.
            const uint32_t from = alpha == 255 ? white[x] : black[x];
            for (int shift = 16; shift >= 0; shift -= 8)
                *to++ = uint8_t(alpha ? std::min((int(from >> shift & 255) * 255 + alpha / 2) / alpha, 255) : 0);
            if (inOnBlack) *to++ = uint8_t(alpha);
        }
    }
    return pixbuf;
}

// Both must have the same stride and height; only the first one is asked for them.
bool HasSamePixels(cairo_surface_t* inImage, cairo_surface_t* inOther) {
    const int stride = cairo_image_surface_get_stride(inImage), height = cairo_image_surface_get_height(inImage);
    return !std::memcmp(cairo_image_surface_get_data(inImage), cairo_image_surface_get_data(inOther),
                        size_t(stride) * size_t(height));
}

// Options are pairs of C strings, a key and its value, which go through a variable argument list
// that ends with a null. Other types, such as std::string, can't be passed. The result is empty if
// saving fails.
template <typename... Options>
std::string Save(GdkPixbuf* inPixbuf, const char* inFormat, Options... inOptions) {
    gchar* bytes = nullptr;
    gsize size = 0;
    if (!gdk_pixbuf_save_to_buffer(inPixbuf, &bytes, &size, inFormat, nullptr, inOptions..., nullptr)) return {};
    std::string saved(bytes, size);
    g_free(bytes);
    return saved;
}

bool IsJpeg(std::span<const uint8_t> inBytes) {
    return inBytes.size() > 3 && inBytes[0] == 0xFF && inBytes[1] == 0xD8 && inBytes[2] == 0xFF;
}

// Other marks, which stand among pixels, have no size behind them.
bool BeginsSegment(uint8_t inMark) { return inMark > 1 && (inMark < 0xD0 || inMark > 0xD9) && inMark != 0xFF; }

// Without what tells where a photo was taken, and by whose phone, and without another image, or a film, behind its end.
std::vector<uint8_t> TakePhotoAlone(std::span<const uint8_t> inJpeg) {
    // Walks from mark to mark and copies all but the segments listed in kTelling. These are passed
    // over by their length, so an end mark inside one, as a small preview has, doesn't end the
    // photo.
    constexpr uint8_t kMark = 0xFF, kEnd = 0xD9, kTelling[] = {0xE1, 0xED, 0xFE};
    std::vector<uint8_t> photo;
    photo.reserve(inJpeg.size());
    const auto add = [&](std::span<const uint8_t> part) { photo.insert(photo.end(), part.begin(), part.end()); };
    // With four bytes left, a mark and the length behind it can be read without a further check.
    while (inJpeg.size() > 3) {
        const uint8_t kind = inJpeg[0] == kMark ? inJpeg[1] : 0;
        if (kind == kEnd) {
            add(inJpeg.first(2));
            return photo;
        }
        // Of two such bytes in a row the first is dropped, and the second may begin a real mark.
        if (kind == kMark) { // which only fills
            inJpeg = inJpeg.subspan(1);
            continue;
        }
        // The length counts its own two bytes but not the mark: FF E1 00 10 is 18 bytes long. It
        // is cut to what is left in a damaged file. The search for the next mark starts one byte
        // on, so that each round gets ahead.
        const size_t size = BeginsSegment(kind) // else pixels, up to the next mark
                                ? std::min(size_t(2) + GetU16(&inJpeg[2]), inJpeg.size())
                                : size_t(std::find(inJpeg.begin() + 1, inJpeg.end(), kMark) - inJpeg.begin());
        if (std::ranges::find(kTelling, kind) == std::end(kTelling)) add(inJpeg.first(size));
        inJpeg = inJpeg.subspan(size);
    }
    // Up to three bytes are left. A file with nothing behind its end mark arrives here with that
    // mark, and one that was cut off without any.
    add(inJpeg);
    return photo;
}

// The surface refers to the bytes without copying them, so they live in a vector of their own
// until release deletes it. If the surface refuses them, the vector is deleted here.
void AttachJpeg(cairo_surface_t* ioImage, std::span<const uint8_t> inBytes) {
    auto* copy = new std::vector<uint8_t>(TakePhotoAlone(inBytes));
    const auto release = [](void* bytes) { delete static_cast<std::vector<uint8_t>*>(bytes); };
    if (cairo_surface_set_mime_data(ioImage, CAIRO_MIME_TYPE_JPEG, copy->data(), copy->size(), release, copy))
        delete copy;
}

} // namespace

// The bytes still belong to the surface and are valid only as long as it keeps them. Empty if it
// carries no JPEG.
std::span<const uint8_t> JpegBytes(cairo_surface_t* inImage) {
    const unsigned char* bytes = nullptr;
    unsigned long size = 0;
    cairo_surface_get_mime_data(inImage, CAIRO_MIME_TYPE_JPEG, &bytes, &size);
    return {bytes, bytes ? size : 0};
}

// The segment of a JPEG that tells of its pixels: a byte, their rows and columns, and how many components each has.
// Nothing for kinds that nobody unpacks, and where marks are damaged: others would lose their way.
static std::span<const uint8_t> FrameSegment(std::span<const uint8_t> inJpeg) {
    if (!IsJpeg(inJpeg)) return {};
    PictureInput data(inJpeg.subspan(2));
    while (data.Left()) {
        const uint16_t marker = data.Word(), size = data.Word();
        // The size counts its own two bytes, so less than 2 is damage, and would make the
        // subtraction below wrap around.
        if (marker < 0xFF00 || !BeginsSegment(uint8_t(marker)) || size < 2) return {};
        const auto segment = data.Take(size - 2u);
        // A result that isn't empty has at least six bytes, so callers read the rows at 1, the
        // columns at 3 and the components at 5 without a check. It points into inJpeg, which must
        // outlive it.
        if (marker >= 0xFFC0 && marker <= 0xFFC2) return segment.size() > 5 ? segment : std::span<const uint8_t>();
    }
    return {};
}

// Loaders make room for all pixels before they tell anything. For the two kinds that large files mostly have, this copy
// tells of a single one. Empty for others.
struct ShrunkFile {
    std::vector<uint8_t> bytes;
    int32_t width = 0, height = 0; // in truth
};

// Sizes are taken over as the file states them; ReadHead holds them against the limit.
static ShrunkFile Shrink(std::span<const uint8_t> inBytes) {
    constexpr size_t kPngHead = 12, kPngSize = 16, kPngCheck = 29;
    // Long enough for the whole first chunk with its check, which takes the bytes 29 to 32.
    const bool isPng = inBytes.size() > kPngCheck + 4 && GetU32(&inBytes[kPngHead]) == "IHDR"_type;
    const auto segment = FrameSegment(inBytes);
    if (!isPng && segment.empty()) return {};
    ShrunkFile file{{inBytes.begin(), inBytes.end()}};
    if (isPng) {
        uint8_t* const head = &file.bytes[kPngHead];
        uint8_t* const size = &file.bytes[kPngSize];
        file.width = int32_t(GetU32(size));
        file.height = int32_t(GetU32(size + 4));
        PutU32(size, 1);
        PutU32(size + 4, 1);
        // The check covers the chunk's name and data, bytes 12 to 28, and so the sizes, too. It
        // has to be computed after they are changed, or the loader would refuse the copy.
        PutU32(&file.bytes[kPngCheck], uint32_t(crc32(0, head, kPngCheck - kPngHead)));
    } else {
        // The segment lies in inBytes, so its place is carried over to the copy. One byte precedes
        // the sizes, and rows come before columns, unlike in a PNG.
        uint8_t* const size = &file.bytes[size_t(segment.data() - inBytes.data()) + 1];
        file.height = GetU16(size);
        file.width = GetU16(size + 2);
        PutU16(size, 1);
        PutU16(size + 2, 1);
    }
    return file;
}

static Resolution ResolutionOf(GdkPixbuf* inPixbuf) {
    constexpr double kLeast = 36, kMost = 4800; // of what scanners, screens and printers have
    // A number that is missing, no number or out of range becomes 72, each direction by itself:
    // 300 and 0 give 300 by 72.
    const auto dots = [&](const char* option) {
        const char* text = gdk_pixbuf_get_option(inPixbuf, option);
        const double number = text ? std::atof(text) : 0;
        return number >= kLeast && number <= kMost ? number : 72;
    };
    return {dots("x-dpi"), dots("y-dpi")};
}

struct ImageHead {
    // As the file stores it, before the orientation is applied.
    Rect frame;
    Resolution resolution;
    int orientation = 1; // upright; as cameras number them
};

// With a pixel, that is unpacked, too: what is wrong with the file's tables shows there.
static std::optional<ImageHead> ReadHead(std::span<const uint8_t> inBytes, bool inWithPixel = false) {
    const ShrunkFile shrunk = Shrink(inBytes);
    const PixbufPtr head = Load(shrunk.bytes.empty() ? inBytes : shrunk.bytes, !inWithPixel);
    if (!head) return {};
    Rect frame{0, 0, gdk_pixbuf_get_width(head.get()), gdk_pixbuf_get_height(head.get())};
    // The loader saw only the single pixel of the copy, so the true size comes from what Shrink
    // read.
    if (!shrunk.bytes.empty()) frame = {0, 0, shrunk.width, shrunk.height};
    // CheckSize could not refuse a large file whose copy claims one pixel, so the limit is applied
    // here as well.
    if (frame.IsEmpty() || frame.Area() > kMostPixels) return {};
    const char* const orientation = gdk_pixbuf_get_option(head.get(), "orientation");
    return ImageHead{frame, ResolutionOf(head.get()), orientation ? std::atoi(orientation) : 1};
}

static std::string SaveWithResolution(GdkPixbuf* inPixbuf, const char* inFormat, const Resolution& inResolution) {
    const auto dots = [](double number) { return std::to_string(std::lround(number)); };
    // The bmp format is saved without these options, and the usual resolution needs none.
    if (inResolution == Resolution() || !std::strcmp(inFormat, "bmp")) return Save(inPixbuf, inFormat);
    // The strings made here live until the call has ended, which is as long as their pointers are
    // used.
    return Save(inPixbuf, inFormat, "x-dpi", dots(inResolution.x).c_str(), "y-dpi", dots(inResolution.y).c_str());
}

// Photos that lie on their side are turned, and those in the colours of a press become red, green and blue, also in
// their bytes: few readers of pictures would do it.
ImagePtr DecodeImage(std::span<const uint8_t> inBytes, Resolution* outResolution) {
    const PixbufPtr pixbuf = Load(inBytes);
    if (!pixbuf) return nullptr;
    // If nothing has to be turned, this is another reference to the same pixbuf, which the
    // comparison below relies on.
    const PixbufPtr upright(gdk_pixbuf_apply_embedded_orientation(pixbuf.get()));
    const Resolution resolution = ResolutionOf(pixbuf.get());
    if (outResolution) *outResolution = resolution;
    ImagePtr image = ToImage(upright.get());
    if (!image || !IsJpeg(inBytes)) return image;
    constexpr uint8_t kPressColors = 4;
    const auto segment = FrameSegment(inBytes);
    // The file's own bytes will do if they show the same as the pixels: not turned, and not in
    // four components. A kind that FrameSegment doesn't know is taken as it is.
    if (upright == pixbuf && (segment.empty() || segment[5] != kPressColors)) {
        AttachJpeg(image.get(), inBytes);
    } else {
        // Encoded from the same pixels that the image was made from, so that both agree.
        const std::string changed = Save(upright.get(), "jpeg", "quality", "95");
        AttachJpeg(image.get(), {reinterpret_cast<const uint8_t*>(changed.data()), changed.size()});
    }
    return image;
}

// Makes a surface of one pixel that carries the photo's file, which saves unpacking it now. Null
// means that the photo has to go through DecodeImage, because it is turned, has other components,
// is too large or is damaged. The resolution may have been set even then; ImportImage lets
// DecodeImage set it again.
ImagePtr StandForPhoto(std::span<const uint8_t> inFile, Resolution* outResolution) {
    constexpr uint8_t kGrey = 1, kColours = 3, kEnd[] = {0xFF, 0xD9};
    const auto segment = FrameSegment(inFile);
    if (segment.empty() || (segment[5] != kGrey && segment[5] != kColours)) return nullptr;
    const std::optional<ImageHead> head = ReadHead(inFile, true);
    // Cairo's images can't have longer sides than this.
    if (!head || head->orientation != 1 || std::max(head->frame.right, head->frame.bottom) > INT16_MAX) return nullptr;
    if (outResolution) *outResolution = head->resolution;
    ImagePtr pixel(cairo_image_surface_create(CAIRO_FORMAT_RGB24, 1, 1));
    AttachJpeg(pixel.get(), inFile);
    const auto photo = JpegBytes(pixel.get());
    // A file that was cut off lacks the end mark. This looks at the attached copy, as in inFile
    // something else may follow the photo.
    return photo.size() > 2 && std::ranges::equal(photo.last(2), kEnd) ? std::move(pixel) : nullptr;
}

// A single pixel that stands for a photo would be 1 by 1 in ImageBounds, so the size is read from
// the JPEG where there is one.
Rect PhotoBounds(cairo_surface_t* inImage) {
    const auto segment = FrameSegment(JpegBytes(inImage));
    return segment.empty() ? ImageBounds(inImage) : Rect{0, 0, GetU16(&segment[3]), GetU16(&segment[1])};
}

// Each pixel from its alpha, red, green and blue.
template <typename Change>
static void ChangePixels(cairo_surface_t* ioImage, Change inChange) {
    // Drawing that Cairo still holds back must reach the pixels before they are read, and it must
    // learn of the change afterwards. As colours are multiplied by alpha, inChange must return
    // none above it.
    cairo_surface_flush(ioImage);
    const int width = cairo_image_surface_get_width(ioImage), height = cairo_image_surface_get_height(ioImage);
    uint8_t* row = cairo_image_surface_get_data(ioImage);
    for (int y = 0; y < height; y++, row += cairo_image_surface_get_stride(ioImage))
        for (uint32_t& pixel : std::span(reinterpret_cast<uint32_t*>(row), size_t(width)))
            pixel = inChange(int(pixel >> 24), int(pixel >> 16 & 0xFF), int(pixel >> 8 & 0xFF), int(pixel & 0xFF));
    cairo_surface_mark_dirty(ioImage);
}

void SwapLightAndDark(cairo_surface_t* ioImage) {
    constexpr int darkGrey = 40; // that white becomes
    ChangePixels(ioImage, [](int alpha, int red, int green, int blue) {
        const auto [darkest, lightest] = std::minmax({red, green, blue});
        // Adding the same to all parts keeps their differences, and so the hue, while the darkest
        // and the lightest trade places. White comes to 0 and is then raised to 40; black becomes
        // 255; pure red has a change of 0 and becomes 255, 40, 40. No part exceeds alpha.
        const int change = alpha - darkest - lightest;
        const auto swap = [&](int part) { return part + change + (alpha - part - change) * darkGrey / 255; };
        return uint32_t(alpha << 24 | swap(red) << 16 | swap(green) << 8 | swap(blue));
    });
}

void TurnInkWhite(cairo_surface_t* ioImage) {
    ChangePixels(ioImage, [](int alpha, int red, int green, int blue) {
        // How much darker than white the pixel is, with green counting most. An opaque grey of 155
        // has 100, which is raised to 150 so that thin strokes stay visible; from 170 on ink is
        // fully opaque, and white paper vanishes.
        const int darkness = alpha - (3 * red + 6 * green + blue) / 10;
        // The multiplication puts the same byte into alpha, red, green and blue, which is white at
        // that alpha.
        return uint32_t(std::clamp(darkness * 3 / 2, 0, alpha)) * 0x01010101;
    });
}

std::optional<PictureData> ImportImage(std::span<const uint8_t> inBytes) {
    // Pictures come first, bare or behind a file header, and are taken over without being drawn
    // again. Only other data goes to the image loaders.
    if (PictureFrame(inBytes)) return PictureData(inBytes.begin(), inBytes.end());
    if (inBytes.size() > kPictureFileHeader && PictureFrame(inBytes.subspan(kPictureFileHeader)))
        return PictureData(inBytes.begin() + kPictureFileHeader, inBytes.end());
    Resolution resolution;
    std::shared_ptr<cairo_surface_t> image = StandForPhoto(inBytes, &resolution);
    if (!image) {
        image = DecodeImage(inBytes, &resolution);
        if (!image) return {};
        // The name comes from the JPEG that the image carries, not from inBytes, which may differ:
        // segments are left out, or the photo was encoded anew.
        if (const auto photo = JpegBytes(image.get()); !photo.empty())
            FindImage(ContentHash(photo), [&] { return UnpackedImage{image}; }); // to be drawn soon
    }
    const Rect frame = PhotoBounds(image.get());
    const auto recorder = RecordPicture(frame, resolution);
    // For a photo of 6000 by 4000 that one pixel stands for, this goes from 1 by 1 to the whole
    // frame.
    recorder->GetPort().CopyImage(image.get(), ImageBounds(image.get()), frame, {});
    return recorder->EndRecording();
}

std::optional<Rect> ImageFrame(std::span<const uint8_t> inBytes) {
    if (const auto frame = PictureFrame(inBytes)) return frame;
    if (inBytes.size() > kPictureFileHeader)
        if (const auto frame = PictureFrame(inBytes.subspan(kPictureFileHeader))) return frame;
    const std::optional<ImageHead> head = ReadHead(inBytes);
    if (!head) return {};
    // From this number on, width and height trade places: 4000 by 3000 becomes 3000 by 4000.
    constexpr int firstOnItsSide = 5;
    Rect frame = head->frame;
    if (head->orientation >= firstOnItsSide) std::swap(frame.right, frame.bottom);
    // An empty picture is recorded just for its frame, so that resolution affects it as it does in
    // ImportImage.
    return PictureFrame(RecordPicture(frame, head->resolution)->EndRecording());
}

// As fine as the picture is.
static FineFrame FinestFrameOf(std::span<const uint8_t> inPicture, const Rect& inFrame) {
    // The header opcode is looked for only directly behind these bytes. Without it, or without a
    // fine frame in it, the picture's own frame and the default resolution are used.
    constexpr size_t kHeadSize = 14;
    PictureInput data(inPicture);
    data.Take(kHeadSize);
    if (data.Word() == kOpHeader)
        if (const auto fine = ReadFineFrame(data)) return *fine;
    return {inFrame, {}};
}

std::optional<std::string> ExportImage(std::span<const uint8_t> inPicture, uint32_t inType) {
    const std::optional<Rect> frame = PictureFrame(inPicture);
    if (!frame) return {};
    if (inType == "PICT"_type) {
        // The file begins with a header of zeros, which ImportImage passes over again.
        std::string file(kPictureFileHeader, '\0');
        return file.append(inPicture.begin(), inPicture.end());
    }
    // A photo leaves with the bytes it came with, as encoding it again would lose quality.
    if (const auto photo = PhotoIn(inPicture); inType == "JPEG"_type && !photo.empty())
        return std::string(photo.begin(), photo.end());
    static constexpr struct {
        uint32_t type;
        const char* name;
        bool canBeClear = false; // and is read so: TIFF files would come back darker
    } kFormats[] = {{"PNGf"_type, "png", true}, {"JPEG"_type, "jpeg"}, {"TIFF"_type, "tiff"}, {"BMPf"_type, "bmp"}};
    const auto format =
        std::find_if(std::begin(kFormats), std::end(kFormats), [&](auto& f) { return f.type == inType; });
    if (format == std::end(kFormats)) return {};

    const FineFrame fine = FinestFrameOf(inPicture, *frame);
    // Null if there is no port of that size or the picture can't be drawn.
    const auto draw = [&](Color back) {
        auto port = NewImagePort(fine.frame.Width(), fine.frame.Height(), back);
        return port && DrawPicture(inPicture, *port, port->Bounds()) ? std::move(port) : nullptr;
    };
    // The second drawing is needed only to find out what is clear, so formats that can't show that
    // do without it.
    const auto onWhite = draw(0xFFFFFF), onBlack = format->canBeClear && onWhite ? draw(0) : nullptr;
    if (!onWhite) return {};
    // If both drawings are alike, nothing is clear, and the file gets no alpha.
    const bool isClear = onBlack && !HasSamePixels(onWhite->Image(), onBlack->Image());
    const PixbufPtr pixbuf = ToPixbuf(onWhite->Image(), isClear ? onBlack->Image() : nullptr);
    std::string bytes = pixbuf ? SaveWithResolution(pixbuf.get(), format->name, fine.resolution) : std::string();
    if (bytes.empty()) return {};
    return bytes;
}

// Gives a PNG only if importing it yields the same picture again, byte for byte; whoever keeps the
// file instead of the picture loses nothing.
std::optional<std::string> PixelsIn(std::span<const uint8_t> inPicture) {
    constexpr int64_t densest = 64; // that equal bytes are packed to
    const std::optional<Rect> frame = PictureFrame(inPicture);
    // A cheap test before the picture is drawn, packed and read back: 1000 by 1000 pixels take at
    // least 15,625 bytes, so a shorter picture can't hold them.
    if (!frame || int64_t(inPicture.size()) < frame->Area() / densest) return {}; // a drawing
    std::optional<std::string> file = ExportImage(inPicture, "PNGf"_type);
    if (!file) return {};
    const auto again = ImportImage({reinterpret_cast<const uint8_t*>(file->data()), file->size()});
    return again && std::ranges::equal(*again, inPicture) ? std::move(file) : std::nullopt;
}

std::vector<std::string> ImportableExtensions() {
    // These two are read by ImportImage itself, whatever GdkPixbuf knows.
    std::vector<std::string> extensions{"pict", "pct"};
    GSList* formats = gdk_pixbuf_get_formats();
    for (GSList* format = formats; format; format = format->next) {
        gchar** names = gdk_pixbuf_format_get_extensions(static_cast<GdkPixbufFormat*>(format->data));
        for (gchar** name = names; *name; name++) extensions.push_back(*name);
        g_strfreev(names);
    }
    // Only the list is ours; the formats in it belong to GdkPixbuf. The names were copied before
    // their array was freed.
    g_slist_free(formats);
    return extensions;
}

} // namespace platform
